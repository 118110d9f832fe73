/*
 * Turns what a device tells the others about its players into JSON and back, and drops a text that
 * isn't sound. A sender fills the lists by the Add and Set methods and then calls ToJson. A
 * receiver calls Read, which parses first and checks afterwards, so that the getters can index
 * lists side by side without checks of their own. One failed check drops the whole text. The only
 * state kept between messages is the counter of sequence numbers.
 */
#include "pvp/lobby/PVPClientData.h"

#include <algorithm>
#include <cmath>

#include "data/ZubJson.h"
#include "engine/GlobalState.h"
#include "engine/NumberText.h"
#include "server/ServerTime.h"

namespace
{

constexpr std::size_t maxEntries = 64; ///< more than happens between two messages
constexpr std::size_t maxText = 200;   ///< longer than any id or name
constexpr std::int64_t ticksPerMs = 10'000;

// Make raises it before taking it, so -1 gives the first message the number 0.
Global<std::int32_t> lastSequence = -1;

// Turns an empty text and a std::exception from the parser alike into nothing, so that the Read
// methods have one way to fail.
template<class T>
std::optional<T> ReadJson(std::string_view json)
{
    if (json.empty())
        return std::nullopt;
    try {
        return ZubJson::ToObject<std::optional<T>>(json, ZubJson::JsonLib::MapperJson);
    } catch (const std::exception&) { // Base85 and times have errors of their own.
        return std::nullopt;
    }
}

bool AreFinite(const std::vector<float>& numbers)
{
    return std::ranges::all_of(numbers, [](float each) { return std::isfinite(each); });
}

bool AreSeats(const std::vector<std::int32_t>& indexes, std::size_t seats)
{
    return std::ranges::all_of(indexes, [&](std::int32_t each) { return each >= 0 && static_cast<std::size_t>(each) < seats; });
}

// Lists that describe the same entries must be equally long, as one index is used for all of them.
// With two scopeSeats and one scopeX, the second entry would reach past the end of scopeX.
template<class First, class... Others>
bool BelongTogether(const First& first, const Others&... others)
{
    return first.size() <= maxEntries && ((others.size() == first.size()) && ...);
}

// The reverse of AddMatchSync: 15,000,000 ticks divided by 10,000 are 1,500 ms after the start
// that ServerTime().Time() gives. A negative count, or a time from the year 10000 on, gives
// nothing.
std::optional<DateTime> ReadTicks(std::string_view text)
{
    const std::optional<std::int64_t> ticks = FromText<std::int64_t>(text);
    if (!ticks || *ticks < 0)
        return std::nullopt;
    const DateTime time = ServerTime().Time() + std::chrono::milliseconds(*ticks / ticksPerMs);
    if (time >= std::chrono::sys_days(std::chrono::year(10'000) / 1 / 1))
        return std::nullopt;
    return time;
}

// GetTaunts turns these seconds into a DateTime, which counts milliseconds. The bound keeps that
// multiplication by 1,000 from overflowing.
bool IsInCalendar(std::int64_t seconds)
{
    return seconds >= 0 && seconds < UnixTimeSeconds(std::chrono::sys_days(std::chrono::year(10'000) / 1 / 1));
}

// 1.2367 becomes 123.67, then 124, then 1.24. Halves go away from zero.
float RoundToCentimetres(float value)
{
    return std::round(value * 100) / 100;
}

} // namespace

// ---- Who somebody is

std::optional<PVPClientData> PVPClientData::Read(std::string_view json)
{
    std::optional<PVPClientData> data = ReadJson<PVPClientData>(json);
    if (!data)
        return std::nullopt;
    const PVPSessionBuffs& buffs = data->buffs;
    // NaN needs a test of its own, since NaN < 0 is false and would let it through.
    for (const float value : {buffs.decoyTime, buffs.missTagTime, buffs.thermalScramblerTime, buffs.laserGlowDistance, buffs.hotCold})
        if (!std::isfinite(value) || value < 0)
            return std::nullopt;
    const auto isShort = [](const std::string& text) { return text.size() <= maxText; };
    const bool areShort = data->assetIDs.size() <= maxEntries && std::ranges::all_of(data->assetIDs, isShort) && isShort(data->name.text) &&
                          isShort(data->weaponID) && isShort(data->publicID) && isShort(data->clanID) && isShort(data->bulletSkinID) &&
                          isShort(data->weaponSkinID);
    return areShort && data->health >= 0 ? data : std::nullopt;
}

std::string PVPClientData::ToJson() const
{
    return ZubJson::ToJson(*this, ZubJson::JsonLib::MapperJson);
}

// ---- What his scope has done

void PVPClientData2::AddScopeOver(int seat, int round, Vector3 distance)
{
    scopeSeats.push_back(seat);
    scopeRounds.push_back(round);
    scopeX.push_back(RoundToCentimetres(distance.x));
    scopeY.push_back(RoundToCentimetres(distance.y));
    scopeZ.push_back(RoundToCentimetres(distance.z));
}

// Only the first entry for a seat is looked at, and its round must match too. For an absent seat i
// equals the size of the list, so the test for end() has to come before scopeRounds is read.
std::optional<Vector3> PVPClientData2::FindScopeOver(int seat, int round) const
{
    const auto found = std::ranges::find(scopeSeats, seat);
    const auto i = static_cast<std::size_t>(found - scopeSeats.begin());
    if (found == scopeSeats.end() || scopeRounds[i] != round)
        return std::nullopt;
    return Vector3{scopeX[i], scopeY[i], scopeZ[i]};
}

void PVPClientData2::AddMatchSync(DateTime time)
{
    matchSyncTime = std::to_string((time - ServerTime().Time()).count() * ticksPerMs);
}

std::optional<DateTime> PVPClientData2::MatchSyncTime() const
{
    return ReadTicks(matchSyncTime);
}

std::optional<PVPClientData2> PVPClientData2::Read(std::string_view json, std::size_t seats)
{
    std::optional<PVPClientData2> data = ReadJson<PVPClientData2>(json);
    // An empty matchSyncTime is sound and means that none was told, but one with text in it must
    // be readable.
    if (!data || !BelongTogether(data->scopeSeats, data->scopeRounds, data->scopeX, data->scopeY, data->scopeZ) ||
        !AreSeats(data->scopeSeats, seats) || !AreFinite(data->scopeX) || !AreFinite(data->scopeY) || !AreFinite(data->scopeZ) ||
        (!data->matchSyncTime.empty() && !data->MatchSyncTime()))
        return std::nullopt;
    return data;
}

std::string PVPClientData2::ToJson() const
{
    return ZubJson::ToJson(*this, ZubJson::JsonLib::MapperJson);
}

// ---- What he says, and where he rides

PVPClientData3 PVPClientData3::Make()
{
    PVPClientData3 data;
    // Each call uses up a number, even if the message is then sent without this part, so a
    // receiver can meet gaps.
    data.sequence = ++*lastSequence;
    return data;
}

// Whole seconds go out, so GetTaunts on the other side returns times without their fraction.
void PVPClientData3::AddTaunts(const std::vector<PVPTauntEvent>& taunts)
{
    for (const PVPTauntEvent& taunt : taunts) {
        tauntIDs.push_back(taunt.id);
        tauntSeats.push_back(taunt.idx);
        tauntTimes.push_back(UnixTimeSeconds(taunt.time));
    }
}

std::vector<PVPTauntEvent> PVPClientData3::GetTaunts() const
{
    std::vector<PVPTauntEvent> taunts;
    for (std::size_t i = 0; i < tauntIDs.size(); ++i)
        taunts.push_back({tauntIDs[i], tauntSeats[i], DateTime(std::chrono::seconds(tauntTimes[i]))});
    return taunts;
}

// Appends, so a second call for the same owner adds a second entry.
void PVPClientData3::SetSplineFollow(int ownerSeat, const SplineFollowData& data)
{
    splineOwners.push_back(ownerSeat);
    splineIDs.push_back(data.id);
    splineA.push_back(data.a);
    splineB.push_back(data.b);
}

std::optional<PVPClientData3> PVPClientData3::Read(std::string_view json, std::size_t seats)
{
    std::optional<PVPClientData3> data = ReadJson<PVPClientData3>(json);
    if (!data || !BelongTogether(data->tauntIDs, data->tauntSeats, data->tauntTimes) ||
        !BelongTogether(data->splineOwners, data->splineIDs, data->splineA, data->splineB) || !AreSeats(data->tauntSeats, seats) ||
        !AreSeats(data->splineOwners, seats) || !AreFinite(data->splineA) || !AreFinite(data->splineB) ||
        !std::ranges::all_of(data->tauntTimes, &IsInCalendar))
        return std::nullopt;
    return data;
}

std::string PVPClientData3::ToJson() const
{
    return ZubJson::ToJson(*this, ZubJson::JsonLib::MapperJson);
}

#include "pvp/lobby/PVPClientData.described.h"
