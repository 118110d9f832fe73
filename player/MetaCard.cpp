/*
 * Unpacks cards, looks up their kind by the friendly id, and computes what they have produced.
 * Production goes from the definition through GetProductionValues to ProductionValue, which
 * measures from the last collection to the server's time and changes nothing in the card. The CSV
 * functions at the end turn lists of ids into text and back.
 */
#include "player/MetaCard.h"

#include <algorithm>
#include <cmath>

#include "cards/CardDefinitionManager.h"
#include "cards/VIPManager.h"
#include "data/ZubJson.h"
#include "player/CardStore.h"
#include "server/ServerClock.h"

MetaCard MetaCard::Unwrap() const
{
    if (json.empty())
        throw JsonError("A carrier has no card.");
    return ZubJson::ToObject<MetaCard>(json, ZubJson::JsonLib::MapperJson);
}

MetaCard MetaCard::MakePlaceholder(std::string_view json)
{
    // Only the friendly id is taken over; all else keeps its default, apart from a fresh instance
    // id.
    return {.fID = ZubJson::ToObject<MetaCard>(json, ZubJson::JsonLib::MapperJson).fID, .iID = MetaID::DebugFreeID()};
}

std::string MetaCard::Type() const
{
    const CardDefinition* definition = CardDefinitionManager::CardDefinition(fID);
    return definition ? definition->cardType : "Unknown";
}

bool MetaCard::IsCommodityCard() const
{
    return Type() == CardStore::CommodityCardType;
}

bool MetaCard::IsEnergy(std::string_view friendlyID)
{
    return friendlyID == "commodityEnergy" || friendlyID == "commodityPvPEnergy" || friendlyID == "commodityEventEnergy";
}

// An upgrade that is over gives zero, not a negative span.
ServerTime::Span MetaCard::TimeTillUpgrade() const
{
    return levelUpTime ? std::max(levelUpTime->SpanToServer(), ServerTime::Span::zero()) : ServerTime::Span::zero();
}

std::optional<MetaCard::Production> MetaCard::GetProductionValues() const
{
    const CardDefinition* definition = CardDefinitionManager::CardDefinition(fID);
    if (!definition || definition->produceFID.empty())
        return std::nullopt;
    // The VIP adjustment applies to the rate alone; the cap is that of the definition.
    return Production{.rate = VIPManager::GetAdjustedProduceRate(*definition), .cap = definition->produceCap};
}

float MetaCard::ProductionValue() const
{
    const std::optional<Production> production = GetProductionValues();
    return production ? ProductionValue(production->rate, static_cast<float>(production->cap)) : 0;
}

// Adds the usual production, the boosts and the store, then limits the sum. With 24 a day, two
// days and a first boost of 3 that ended after one day, it is 48 + 24 * 2 * 1 = 96, plus the
// store.
float MetaCard::ProductionValue(float perDay, float cap) const
{
    using Days = std::chrono::duration<float, std::chrono::days::period>;

    if (!lastCollectTime)
        return 0;
    const DateTime start = lastCollectTime->Time();
    const DateTime now = ServerClock::GetServerTime();
    if (now < start)
        return valueStore; // It was collected by a clock that was ahead.

    float produced = perDay * Days(now - start).count() + valueStore;
    bool isFirst = true;
    for (const MetaCardProductionBoost& boost : pBValues) {
        // A boost that still runs counts only up to now. One that ended before the last collection
        // is skipped, and doesn't count as the first.
        const DateTime end = boost.end < UnixTimeSeconds(now) ? DateTime(std::chrono::seconds(boost.end)) : now;
        if (end <= start)
            continue;
        // Only the first takes the place of the usual production; the others come on top of it.
        const float multiplier = std::exchange(isFirst, false) ? boost.multiplier - 1 : boost.multiplier;
        produced += perDay * multiplier * Days(end - start).count();
    }
    // With a cap of 10, a player who has 7 energy can take 3, and one who has 12 nothing. Other
    // cards ignore `value`.
    const float room = IsEnergy(fID) ? std::max(cap - static_cast<float>(value), 0.f) : cap;
    return std::max(std::min(produced, room), 0.f);
}

ServerTime MetaCard::GetProductionBoostEndTime() const
{
    // The first in the list counts, even if another ends later.
    return pBValues.empty() ? ServerTime() : ServerTime::FromSeconds(pBValues.front().end);
}

std::vector<MetaID> MetaCardExtensions::CSVToStringArray(std::string_view text)
{
    std::vector<MetaID> ids;
    // Empty parts are kept: "a,,b" gives three ids, and an empty text gives one. After the last
    // part `start` is beyond the size, which ends the loop.
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find(',', start), text.size());
        ids.emplace_back(std::string(text.substr(start, end - start)));
        start = end + 1;
    }
    return ids;
}

std::string MetaCardExtensions::CSVFromStringArray(const std::vector<MetaID>& ids)
{
    std::string text;
    for (auto id = ids.begin(); id != ids.end(); ++id)
        if (std::find(ids.begin(), id, *id) == id)
            text.append(id == ids.begin() ? "" : ",").append(id->Text());
    return text;
}

#include "player/MetaCard.described.h"
