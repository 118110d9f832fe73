// FriendlyIDData.h: what rewards and offers promise: "weaponRifle", "perkCalm_1:3", "commodityCash:100" or any card of a rarity.
#pragma once

#include <optional>

#include "cards/CardDefinition.h"

struct FriendlyIDData {
    REFLECTED(FriendlyIDData)

    enum class CardType : std::int32_t { Friendly = 0, Rarity = 1 };

    /// A commodity.
    struct Amount {
        std::string commodity;
        std::int64_t value = 0;
    };

    FriendlyIDData() = default;
    explicit FriendlyIDData(std::string friendlyID, bool isGuaranteed = true);
    FriendlyIDData(CardRarity rarity, std::string countAsString)
        : cardType(CardType::Rarity), cardCountAsString(std::move(countAsString)), cardRarity(rarity)
    {
    }

    /// Whether a number behind the friendly id counts the copies beyond the first, as it does for weapons, perks, gear and squad members.
    static bool HasDuplicates(const CardDefinition& definition);

    /// Reads "CardRarity:Epic:2" and "CardFID:perkCalm_1:3". Nothing for other texts.
    static std::optional<FriendlyIDData> DecodeCustomCard(std::string_view text);

    /// Nothing if it isn't a commodity with its amount.
    std::optional<Amount> GetCommodityValue() const;

    CardType cardType = CardType::Friendly;
    bool isGuaranteed = false; ///< and not a chance
    bool isExclusive = false;
    std::string originalFID;         ///< as it was written
    std::string cardID;              ///< with the amount where the card isn't one that can be had several times
    std::int64_t cardCount = 0;      ///< -1 if cardCountAsString tells it
    std::int64_t cardDuplicates = 0; ///< beyond the first
    std::string cardCountAsString;
    CardRarity cardRarity = CardRarity::Unknown; ///< if that is all that is known of the card
};
