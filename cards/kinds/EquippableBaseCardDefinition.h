// EquippableBaseCardDefinition.h: what perks, gear and squad members have in common: they rise in levels, and by these in ranks.
#pragma once

#include "cards/CardDefinition.h"

struct MetaCard;

/// One step of such a card's chain, which begins with its base. A rank has at least two: its first level, with what it can do, and its
/// last, with the cost of the next rank. The card's value counts the levels that it has gained since its step.
struct EquippableBaseCardDefinition : CardDefinition {
    REFLECTED_OBJECT(EquippableBaseCardDefinition)

    std::string baseID; ///< all steps of a chain name its first, which names itself
    std::int32_t rank = 0;
    std::int32_t level = 0;      ///< within the rank, whose first is 1 or lower
    std::string rarity;          ///< "epic"; empty for that of the base
    std::int32_t minRegion = 0;  ///< in the base: from which, counted from 0, the card can be had
    std::string cardIcon;        ///< empty for that of the base
    std::string cardModel;       ///< which rewards show
    std::string purchaseID;      ///< in the base: the PurchaseItem that sells it
    std::string gachaID;         ///< in the base: not empty if packs and events can bring it
    std::int32_t unlockRank = 0; ///< in the base: from which the player can use it
    std::string prestigeID;      ///< there is no prestige yet
    std::string prestigeCost;
    std::vector<std::string> prestigeReward;

    /// Null without one.
    const EquippableBaseCardDefinition* GetBaseDef() const { return base; }
    const EquippableBaseCardDefinition* GetNext() const
    {
        return static_cast<const EquippableBaseCardDefinition*>(CardDefinition::GetNext());
    }

    // ---- The chain

    /// The first step of this rank. Null without one.
    const EquippableBaseCardDefinition* GetRankBaseDef() const;
    /// The highest step of this rank, from this one on.
    const EquippableBaseCardDefinition& GetLastLevelDef() const;
    std::int32_t GetMaxLevel() const { return GetLastLevelDef().level; }
    /// The last step of all.
    const EquippableBaseCardDefinition& GetMaxRankDef() const;
    std::int32_t GetMaxRank() const { return GetMaxRankDef().rank; }
    /// Whether a higher rank can be bought after this step, the last of its rank.
    bool CanBeUpgraded() const;

    /// The name alone, by which texts know the whole chain: "perkCalm" of "perkCalm_2_4".
    std::string_view GetChainName() const { return std::string_view(friendlyID).substr(0, friendlyID.find('_')); }

    /// Its icon, or that of the base.
    const std::string& GetIcon() const;
    /// Its rarity, or that of the base.
    const std::string& GetRarityName() const;

    /// That which the player's card of this step has, with the levels that it has gained since.
    std::int32_t GetLevel(const MetaCard& card) const;
    /// Whether further copies bring the player's card of this step anything: those that he has may be enough for the highest rank.
    bool NeedsCards(const MetaCard& card) const;

    // ---- Unlocking. Without a card the player's own is asked; a null one is none.

    /// 0 without a base.
    std::int32_t GetUnlockRank() const { return base ? base->unlockRank : 0; }
    bool IsUnlocked() const;
    bool IsUnlocked(const MetaCard* card) const { return base && card && rank >= base->unlockRank; }
    /// What the ranks up to the first unlocked one cost in cash: "commodityCash:100".
    std::string GetUnlockCost() const;

    struct Progress {
        std::int32_t gained = 0;
        std::int32_t needed = 0;
    };
    /// In levels. Nothing for an unlocked card.
    Progress GetUnlockProgress() const;
    Progress GetUnlockProgress(const MetaCard* card) const;

    // ---- Where it can be had. Other definitions, and null, are neither locked nor to be had.

    /// Whether the player hasn't come so far in the campaign yet, and the region that he needs.
    static bool GetIsRegionLocked(const CardDefinition* cardDef, std::int32_t* minRegion = nullptr);
    static bool GetIsRegionLocked(std::string_view friendlyID, std::int32_t* minRegion = nullptr);
    static bool GetCanBeObtained(const CardDefinition* cardDef, bool byPurchase, bool byGacha);
    static bool GetCanBeObtained(std::string_view friendlyID, bool byPurchase, bool byGacha);

private:
    friend class CardCatalogue;

    const EquippableBaseCardDefinition* base = nullptr;
};
