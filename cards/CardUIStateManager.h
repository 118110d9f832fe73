// CardUIStateManager.h: which cards the player hasn't looked at yet, and how many he can unlock or upgrade, for the badges in menus.
//
// All ranks and levels of a card count as one. Their friendly ids have the same name before the first "_".
#pragma once

#include "core/Singletons.h"
#include "engine/Map.h"
#include "player/CardStore.h"
#include "ui/framework/element/UINotifyCounts.h"

class CardCatalogue;

/// Shows such a number.
class ICardBadge
{
public:
    virtual ~ICardBadge() = default;
    /// Whether the player sees it now, or would see it if it had something to show.
    virtual bool CanShow() const = 0;
    virtual void Show(const UINotifyCounts& counts) = 0;
};

class CardUIStateManager : public MonoSingletonAuto<CardUIStateManager>
{
    REFLECTED_OBJECT(CardUIStateManager)

public:
    static constexpr std::string_view specialMissionType_All = "mtALL"; ///< in place of a type of mission

    // ---- New cards. The device remembers them.

    /// Does nothing unless the player has the card, in whatever rank.
    void AddNewCard(const MetaCard& card);
    /// The player has looked at it.
    void RemoveNewCard(const MetaCard& card);
    bool GetIsNewCard(const MetaCard& card);

    /// To be called before the player gets cards. Afterwards it can be told which of them are the first of their kind.
    static void PrepareForCardRewards();
    static bool GetIsNewlyRewardedCard(const MetaCard& card);

    // ---- Cards that can be unlocked or upgraded

    /// Of that kind, which may be empty, as far as they are of use in missions of that type.
    std::int32_t GetUpgradeCount(std::string_view missionType, std::string_view cardType);
    UINotifyCounts GetNotifyCount(std::string_view missionType, std::string_view cardTypeA, std::string_view cardTypeB = {});

    /// From now on the badge shows these counts. It forgets what it showed before.
    void AddTrackedNotify(ICardBadge& badge, std::string missionType, std::string cardTypeA, std::string cardTypeB = {});
    void RemoveTrackedNotify(const ICardBadge& badge);

    void EachFrame() override;

private:
    struct CountedCard {
        SharedCard card;
        std::uint32_t missionTypes = 0; ///< in which it counts, a bit for each
        bool mayChange = false;         ///< though the card stays the same
    };
    struct Upgrades {
        std::int32_t cardsVersion = -1;
        std::shared_ptr<const CardCatalogue> catalogue;
        std::vector<CountedCard> cards; ///< in the player's order, so that only those are looked at that have changed since
        std::vector<std::pair<std::uint32_t, std::int32_t>> counts; ///< by the types of missions, a bit for each
    };
    struct Tracked {
        Ref<ICardBadge> badge;
        std::string missionType;
        std::string cardTypeA;
        std::string cardTypeB;
        std::int32_t cardsVersion = -1; ///< of what it shows
    };

    /// Null while the player has no card of that kind, as before his login.
    Set<std::string>* FindNewCards(const std::string& cardType);
    void StoreNewCards(const std::string& cardType) const;
    static CountedCard CountCard(const SharedCard& card);
    static void CountUpgrades(const std::string& cardType, Upgrades& counted);

    MetaID player;                               ///< whose new cards these are
    Map<std::string, Set<std::string>> newCards; ///< by their kinds
    Map<std::string, Upgrades> upgrades;
    std::vector<Tracked> badges;
};
