/*
 * Keeps the packs and decks of the server's files in two maps by name, and works out what a pack
 * can hold. LoadData requests both files, and their handlers fill the maps through SetGachas and
 * SetDecks; neither needs the other, so the files may come in any order. Each raw SSGachaInfo
 * becomes a GachaItem once, when it is stored, and later questions are answered from its pullItems
 * and commodities.
 */
#include "cards/GachaManager.h"

#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/GlobalState.h"
#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"

namespace
{

const BootFiles files(ProfileManager::idBoot4, &GachaManager::LoadData);

constexpr std::size_t rarityCount = 5;

Global<Map<std::string, GachaManager::GachaItem>> gachas;
Global<Map<std::string, GachaManager::GachaDeck>> gachaDecks;

template<class T>
T At(const std::vector<T>& list, std::size_t index)
{
    // The lists of a pack may be shorter than the number of rarities; places that they lack count
    // as 0.
    return index < list.size() ? list[index] : T();
}

} // namespace

const std::vector<std::string>& GachaManager::GachaDeck::GetRegionItems(std::int64_t region) const
{
    static constexpr std::array regions{&GachaDeck::region1, &GachaDeck::region2, &GachaDeck::region3,
                                        &GachaDeck::region4, &GachaDeck::region5, &GachaDeck::region6,
                                        &GachaDeck::region7, &GachaDeck::region8, &GachaDeck::region9};
    // Static, since a reference to it is returned and has to outlive the call.
    static const std::vector<std::string> none;
    return region >= 0 && region < std::ssize(regions) ? this->*regions[static_cast<std::size_t>(region)] : none;
}

std::vector<std::string> GachaManager::GachaDeck::GetCards(std::int64_t highestRegion) const
{
    std::vector<std::string> cards;
    // 8 is the last region, so higher numbers are cut to it, and a negative one gives an empty
    // list. For 1 the cards of region2 come first, then those of region1.
    for (std::int64_t region = std::min<std::int64_t>(highestRegion, 8); region >= 0; --region)
        cards.insert(cards.end(), GetRegionItems(region).begin(), GetRegionItems(region).end());
    return cards;
}

std::optional<GachaManager::CommodityItem> GachaManager::CommodityItem::Build(std::string_view entry)
{
    const auto parts = SplitAmount(entry);
    if (!parts)
        return std::nullopt;
    std::string_view low = parts->second;
    std::string_view high = low;
    // "[100-250]" gives 100 and 250, while a plain "100" is both the low and the high end. A range
    // without a dash leaves the high end empty and doesn't repeat the low one.
    if (low.size() > 2 && low.starts_with('[') && low.ends_with(']')) {
        const std::string_view range = low.substr(1, low.size() - 2);
        const std::size_t dash = range.find('-');
        low = range.substr(0, dash);
        high = dash == range.npos ? std::string_view() : range.substr(dash + 1);
    }
    const std::optional<std::int32_t> min = FromText<std::int32_t>(low);
    const std::optional<std::int32_t> max = FromText<std::int32_t>(high);
    return min && max ? std::optional(CommodityItem{std::string(parts->first), *min, *max}) : std::nullopt;
}

GachaManager::GachaItem::GachaItem(const SSGachaInfo& info)
    : name(info.name), deckOverride(info.deckOverride), cardPack(info.cardPack), randomCount(info.nRandom)
{
    for (const std::string& entry : info.commodities)
        if (std::optional<CommodityItem> item = CommodityItem::Build(entry))
            commodities.push_back(*std::move(item));
    for (std::size_t i = 0; i < rarityCount; ++i) {
        // Negative numbers count as 0, so that they can't lower the sums below.
        const std::int32_t fixed = std::max(At(info.nFixed, i), 0);
        const bool isDrawn = randomCount > 0 && At(info.random, i) > 0;
        const std::int32_t more = std::max(At(info.dups, i), 0);
        // Chance may give all its cards to one rarity, so the maximum takes the whole of
        // randomCount. With nRandom 3, a rarity with 2 fixed cards, 1 in dups and no chance has 3
        // guaranteed and at most 3; one that only chance can bring has 0 and at most 3. An entry
        // in dups alone doesn't bring a rarity into the pack.
        if (fixed > 0 || isDrawn)
            pullItems[GetRarityFromSlotIndex(i)] = {.guarenteed = fixed + (fixed > 0 ? more : 0),
                                                    .possibleMaximum = fixed + (isDrawn ? randomCount : 0) + more};
    }
}

Map<CardRarity, std::int32_t> GachaManager::GachaItem::GetFixedCardRarities() const
{
    Map<CardRarity, std::int32_t> fixed;
    for (const auto& [rarity, item] : pullItems)
        if (item.guarenteed > 0)
            fixed[rarity] = item.guarenteed;
    return fixed;
}

std::int32_t GachaManager::GachaItem::GetTotalCardsMin() const
{
    // It is certain how many cards chance adds, only not of which rarity. So 3 random cards and 3
    // guaranteed ones make at least 6.
    std::int32_t total = randomCount;
    for (const auto& [rarity, item] : pullItems)
        total += item.guarenteed;
    return total;
}

void GachaManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2("Gacha.JSON",
                              Bind([](const std::string& json) { SetGachas(ZubJson::ToRecords<SSGachaInfo>(json, "Gacha.JSON")); }));
    provider.RequestDataFile2("GachaDecks.JSON",
                              Bind([](const std::string& json) { SetDecks(ZubJson::ToRecords<GachaDeck>(json, "GachaDecks.JSON")); }));
}

void GachaManager::SetGachas(const std::vector<SSGachaInfo>& infos)
{
    // This ends the life of each item that Get has handed out, so callers mustn't keep the
    // pointers over a load.
    gachas->clear();
    // If a name comes twice, the first pack stays, since try_emplace doesn't replace.
    for (const SSGachaInfo& info : infos)
        gachas->try_emplace(info.name, info);
}

void GachaManager::SetDecks(const std::vector<GachaDeck>& decks)
{
    gachaDecks->clear();
    for (const GachaDeck& deck : decks)
        gachaDecks->try_emplace(deck.name, deck);
}

const GachaManager::GachaItem* GachaManager::Get(std::string_view name)
{
    return gachas->TryGet(name);
}

const GachaManager::GachaDeck* GachaManager::GetDeck(std::string_view name)
{
    // A pack's deckOverride may be empty; that means no deck, whatever the map holds.
    return name.empty() ? nullptr : gachaDecks->TryGet(name);
}

CardRarity GachaManager::GetRarityFromSlotIndex(std::size_t index)
{
    // Relies on CardRarity numbering the five rarities from 1 on, in the order of the lists in the
    // file. 0 is left for no rarity.
    return index < rarityCount ? static_cast<CardRarity>(index + 1) : CardRarity::Unknown;
}

#include "cards/GachaManager.described.h"
