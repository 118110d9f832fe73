/*
 * Loads the server's constants into one global record and calculates prices and other numbers from
 * its tables. Each load puts a fresh record in place, so the trials of its constants are gone
 * until ConcreteABTests runs again. The conversions to hard currency and health interpolate in
 * those tables and round up to whole units.
 */
#include "tuning/MetaConsts.h"

#include "core/Collections.h"
#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "core/StringHelper.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/NumberText.h"
#include "server/BootTweaks.h"
#include "server/GlobalVersion.h"

namespace
{

/// Calculated as the server does it, which may check a price.
template<class Value, class Number>
float Interpolate(Value value, const std::vector<Number>& ranges)
{
    // Looks for the first corner beyond the value; below the first x the result is the first y.
    // With 0, 0, 60, 10 and value 30, k is 2, part is (30 - 60) / (0 - 60) = 0.5 and the result 10
    // + 0.5 * (0 - 10) = 5. An odd last number is ignored.
    for (std::size_t k = 0; k + 1 < ranges.size(); k += 2) {
        const Value x = ranges[k];
        const Value y = ranges[k + 1];
        if (x <= value)
            continue;
        if (k == 0)
            return static_cast<float>(y);
        const Value lastX = ranges[k - 2];
        const Value lastY = ranges[k - 1];
        // lastX is at most the value and x is above it, so the divisor is never 0.
        const float part = (static_cast<float>(value) - static_cast<float>(x)) / static_cast<float>(lastX - x);
        return static_cast<float>(y) + part * static_cast<float>(lastY - y);
    }
    return -1;
}

std::int64_t Convert(std::int64_t value, const std::vector<std::int32_t>& ranges)
{
    // Rounds up, so 4.2 becomes 5, while the -1 for values beyond the table stays -1.
    return ToInteger<std::int64_t>(std::ceil(MetaConstsManager::PieceWiseLinear(value, ranges)));
}

std::int32_t ConvertTime(ServerTime::Span span, const std::vector<std::int32_t>& ranges)
{
    // A begun second counts as a whole one: 1.2 seconds become 2.
    const std::int64_t seconds = std::chrono::ceil<std::chrono::seconds>(span).count();
    return seconds < MetaConstsManager::metaConsts->freeUpgradeTime ? 0 : static_cast<std::int32_t>(Convert(seconds, ranges));
}

/// Throws JsonError, and changes nothing, for a file that can't be read or isn't there.
void Install(std::string_view json)
{
    auto consts = ZubJson::ToObject<std::optional<MetaConsts>>(json, ZubJson::JsonLib::MapperJson);
    if (!consts)
        throw JsonError("The server's constants are missing.");
    // What this file doesn't name goes back to the defaults of MetaConsts, not to the values of
    // the load before.
    MetaConstsManager::metaConsts = *std::move(consts);
    MetaConstsManager::isLoaded = true;
}

} // namespace

Global<MetaConsts> MetaConstsManager::metaConsts;

void MetaConstsManager::LoadData(IDataFileProvider& provider, bool cached)
{
    if (cached) {
        provider.RequestCachedDataFile(GlobalVersion::TweakFileName(), Bind([](const std::string& json) {
                                           Install(json);
                                           BootTweaks::Deserialize(json);
                                       }));
    } else {
        provider.RequestDataFile(GlobalVersion::TweakFileName(), Bind([](const std::string& json) {
                                     Install(json);
                                     // BootTweaks that are already set stay as they are, whatever
                                     // this file says.
                                     if (BootTweaks::HasOnlyDefaults())
                                         BootTweaks::Deserialize(json);
                                     // Comes last, so that listeners find the new constants in
                                     // place; if Install throws, none is called.
                                     SingletonGlobals::Broadcast<IGameFlow>([](IGameFlow& listener) { listener.OnTweakLoaded(); });
                                 }));
    }
}

void MetaConstsManager::ConcreteABTests()
{
    MetaABTest::InitAll(*reflect::TypeOf<MetaConsts>(), &*metaConsts);
}

std::int32_t MetaConstsManager::TimeToHard(ServerTime::Span span)
{
    return ConvertTime(span, metaConsts->timeToHard);
}

std::int32_t MetaConstsManager::TimeChestToHard(ServerTime::Span span)
{
    return ConvertTime(span, metaConsts->timeChestToHard);
}

std::int64_t MetaConstsManager::GoldToHard(std::int64_t value)
{
    return Convert(value, metaConsts->goldToHard);
}

std::int64_t MetaConstsManager::CashToHard(std::int64_t value)
{
    return Convert(value, metaConsts->cashToHard);
}

std::int64_t MetaConstsManager::CommodityToHard(std::string_view commodity, std::int64_t value)
{
    return commodity == "commodityCash" ? CashToHard(value) : commodity == "commodityGold" ? GoldToHard(value) : 0;
}

std::int32_t MetaConstsManager::GearPointsToPVPHealth(std::int64_t value)
{
    return static_cast<std::int32_t>(Convert(value, metaConsts->pvpGearHealth));
}

float MetaConstsManager::Lerp(float valMin, float valMax, float numMin, float numMax, float value)
{
    // valMin and valMax must differ, since their difference is the divisor.
    return numMin + (numMax - numMin) * ((value - valMin) / (valMax - valMin));
}

float MetaConstsManager::PieceWiseLinear(std::int64_t value, const std::vector<std::int32_t>& ranges)
{
    return Interpolate(value, ranges);
}

float MetaConstsManager::PieceWiseLinear(float value, const std::vector<float>& ranges)
{
    return Interpolate(value, ranges);
}

std::string MetaConstsManager::TokenizePath(std::string_view path)
{
    std::vector<std::string> tokens = metaConsts->pathTokens;
    // Filters a copy, so the constants stay whole. "abc" and ":x" are left out, having no key
    // before a colon.
    std::erase_if(tokens, [](const std::string& token) { return token.find(':') == token.npos || token.starts_with(':'); });
    std::string result(path);
    // A later token also replaces what an earlier one has put in.
    for (const auto& [token, value] : ToMap(tokens, ':'))
        StringHelper::ReplaceAll(result, token, value);
    return result;
}

#include "tuning/MetaConsts.described.h"
