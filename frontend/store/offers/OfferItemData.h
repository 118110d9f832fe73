// OfferItemData.h: what is offered to the player: something that the server has chosen for him, or a pack whose turn it is.
#pragma once

#include "cards/CardEventManager.h"
#include "frontend/store/offers/OfferMeta.h"

struct MetaOffer;

struct OfferItemData {
    enum class Type : std::int32_t { Unknown = 0, Gacha = 1, Offer = 2 };

    OfferItemData() = default;
    /// Rewards that are no cards are left out. It has no end until somebody sets one.
    OfferItemData(std::string offerType, const MetaOffer& offer);
    explicit OfferItemData(const CardEventManager::EventDetails& pack);

    Type type = Type::Unknown;
    std::string metaType; ///< the occasion for which the server was asked, such as "DieAmmo"; empty for packs
    std::string id;       ///< the server's, or that of a pack's purchase
    std::string cost;     ///< "commodityHard:50"
    // Only of packs: further ways to buy them.
    std::string guaranteedID;
    std::string altID;
    std::string altGuaranteedID;
    std::string altCost;
    bool useAltCost = false; ///< He has as much as that, too. What he pays first is still the cost.
    std::string metaText;    ///< as the server sent it, for keys that only one place knows
    OfferMeta meta;
    std::vector<std::string> rewards; ///< friendly ids
    std::optional<DateTime> endTime;  ///< of the sale, on the server's clock

    /// Whether it's about packs of cards.
    bool IsGacha() const { return type == Type::Gacha; }
    /// A figure speaks.
    bool IsStoryBoardOffer() const { return !meta.offerCharacterSkin.empty(); }
    bool IsFree() const;

    /// For how many hours it's sold. With 0 or less it is also sold after its end.
    std::int32_t AvailabilityHours() const;
    /// After how many hours another one may come in its place.
    std::int32_t ExpiryHours() const;

    // ---- In the player's language, with colours; empty if there is none

    std::string OfferText() const;
    /// From 1 to 5, and to 6 in the next.
    std::string FullscreenText(int number) const;
    std::string PanelText(int number) const;
    /// On the purchase button.
    std::string RosetteText() const;

    /// Those examples that the player can get where he is.
    std::vector<std::string> ExampleRewards() const;
    /// "-2" for none.
    std::string FactionID() const { return meta.factionID.empty() ? "-2" : meta.factionID; }
};
