// GachaManager.h: what players can know of a pack of cards before the server opens it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cards/CardDefinition.h"
#include "engine/Map.h"

class IDataFileProvider;

class GachaManager
{
public:
    /// A pack, as the server's file has it. The lists have a place for each rarity from common to mythical.
    struct SSGachaInfo {
        REFLECTED(SSGachaInfo)

        std::string name;
        std::vector<std::string> commodities;     ///< "commodityCash:100" or "commodityCash:[100-250]"
        std::vector<std::int32_t> nFixed;         ///< cards that it always has
        std::int32_t nRandom = 0;                 ///< cards that chance chooses
        std::vector<float> random;                ///< how likely each rarity is for these
        std::vector<std::int32_t> dups;           ///< more cards of rarities that it has anyway
        KEY("override") std::string deckOverride; ///< the deck that the cards come from; may be empty
        std::string cardPack;                     ///< how it looks, without "Cardpack_"; may be empty
    };

    /// The cards that packs can have. Each region that the player opens adds its own.
    struct GachaDeck {
        REFLECTED(GachaDeck)

        std::string name;
        std::vector<std::string> region1;
        std::vector<std::string> region2;
        std::vector<std::string> region3;
        std::vector<std::string> region4;
        std::vector<std::string> region5;
        std::vector<std::string> region6;
        std::vector<std::string> region7;
        std::vector<std::string> region8;
        std::vector<std::string> region9;

        /// Regions count from 0. Empty for others.
        const std::vector<std::string>& GetRegionItems(std::int64_t region) const;
        /// Those up to the player's highest region, the latest first.
        std::vector<std::string> GetCards(std::int64_t highestRegion) const;
    };

    struct CommodityItem {
        std::string type;
        std::int64_t min = 0;
        std::int64_t max = 0;

        /// Nothing for a text that is no such thing.
        static std::optional<CommodityItem> Build(std::string_view entry);
    };

    struct PullItem {
        std::int32_t guarenteed = 0;
        std::int32_t possibleMaximum = 0;
    };

    struct GachaItem {
        GachaItem() = default;
        explicit GachaItem(const SSGachaInfo& info);

        std::string name;
        std::string deckOverride;
        std::string cardPack;
        std::vector<CommodityItem> commodities;
        std::int32_t randomCount = 0;
        Map<CardRarity, PullItem> pullItems; ///< the rarities that it can have

        /// How many cards it always has, of each rarity that is among these, and of all.
        Map<CardRarity, std::int32_t> GetFixedCardRarities() const;
        std::int32_t GetTotalCardsMin() const;
    };

    /// Requests the files of packs and decks.
    static void LoadData(IDataFileProvider& provider);
    static void SetGachas(const std::vector<SSGachaInfo>& infos);
    static void SetDecks(const std::vector<GachaDeck>& decks);

    /// Null if there is none. They stay until the next load.
    static const GachaItem* Get(std::string_view name);
    static const GachaDeck* GetDeck(std::string_view name);

    /// Unknown for a place that there isn't.
    static CardRarity GetRarityFromSlotIndex(std::size_t index);
};
