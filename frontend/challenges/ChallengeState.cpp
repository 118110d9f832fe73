/*
 * Turns the server's JSON text into a CardChallengeData, and answers from it how far a challenge
 * is, whether it's complete and what became of its points. Reading never gives up as a whole: a
 * member that is missing or of another type leaves its own part empty. The questions look up the
 * daily set or a pool through Find, and take a missing entry as nothing done yet.
 */
#include "frontend/challenges/ChallengeState.h"

#include <algorithm>
#include <limits>

#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "frontend/challenges/ChallengeData.h"

namespace
{

/// Also of a number that is written as a text.
std::optional<std::int32_t> ReadNumber(const JsonValue& value)
{
    if (const auto* text = value.TryGet<std::string>())
        return FromText<std::int32_t>(*text);
    const auto* number = value.TryGet<std::int64_t>();
    // A number beyond 32 bits is dropped, not cut down: 3000000000 gives nothing.
    return number && std::in_range<std::int32_t>(*number) ? std::optional(static_cast<std::int32_t>(*number)) : std::nullopt;
}

Map<std::string, std::int32_t> ReadNumbers(const JsonValue* value)
{
    Map<std::string, std::int32_t> numbers;
    if (const auto* members = value ? value->TryGet<JsonValue::Members>() : nullptr)
        for (const JsonMember& member : *members)
            if (const std::optional<std::int32_t> number = ReadNumber(member.value))
                numbers[member.key] = *number;
    return numbers;
}

CardChallenges ReadChallenges(const JsonValue* value)
{
    const auto* members = value ? value->TryGet<JsonValue::Members>() : nullptr;
    return members ? CardChallenges{.progress = ReadNumbers(members->TryGet("C")), .rewards = ReadNumbers(members->TryGet("R"))}
                   : CardChallenges();
}

std::vector<std::int32_t> ReadList(const JsonValue* value)
{
    // What can't be read is skipped, so positions may shift. That does no harm to the lists of
    // claimed rewards, which are searched by value.
    std::vector<std::int32_t> numbers;
    if (const auto* list = value ? value->TryGet<JsonValue::List>() : nullptr)
        for (const JsonValue& each : *list)
            if (const std::optional<std::int32_t> number = ReadNumber(each))
                numbers.push_back(*number);
    return numbers;
}

/// Null if the server hasn't begun to count there.
const CardChallenges* Find(const CardChallengeData& state, ChallengePlace place)
{
    // Has to come first: as an unsigned index, the -1 of a daily place would become a huge number.
    if (place.IsDaily())
        return &state.daily;
    const auto pool = static_cast<std::size_t>(place.pool);
    return pool < state.pools.size() ? &state.pools[pool] : nullptr;
}

} // namespace

CardChallengeData CardChallengeData::Read(std::string_view json, std::int64_t score)
{
    constexpr std::int64_t maxScore = std::numeric_limits<std::int32_t>::max();

    CardChallengeData state;
    // Set before the text is parsed, so the score holds even when the text can't be read.
    state.score = static_cast<std::int32_t>(std::clamp<std::int64_t>(score, 0, maxScore));
    JsonValue value;
    try {
        value = JsonValue::Parse(json, "miscChallengeData");
    } catch (const JsonError& error) {
        Log::Warning(error.what());
        return state;
    }
    const auto* members = value.TryGet<JsonValue::Members>();
    if (!members)
        return state;
    state.daily = ReadChallenges(members->TryGet("DC"));
    // Each entry adds a pool, even an unreadable one, which becomes an empty one. Otherwise the
    // later pools would move up and no longer fit the index in ChallengePlace.
    if (const JsonValue* pools = members->TryGet("SC"))
        if (const auto* list = pools->TryGet<JsonValue::List>())
            for (const JsonValue& pool : *list)
                state.pools.push_back(ReadChallenges(&pool));
    state.claimedFree = ReadList(members->TryGet("NRT"));
    state.claimedPass = ReadList(members->TryGet("VRT"));
    return state;
}

bool CardChallengeData::RewardClaimed(ChallengeLine line, std::int32_t points) const
{
    const std::vector<std::int32_t>& claimed = line == ChallengeLine::Free ? claimedFree : claimedPass;
    return std::ranges::find(claimed, points) != claimed.end();
}

std::int32_t GetProgress(const CardChallengeData& state, const ChallengeInstance& challenge, ChallengePlace place)
{
    const CardChallenges* challenges = Find(state, place);
    const std::int32_t* progress = challenges ? challenges->progress.TryGet(challenge.id) : nullptr;
    return progress ? *progress : 0;
}

bool IsComplete(const CardChallengeData& state, const ChallengeInstance& challenge, ChallengePlace place)
{
    // More than needed is complete too: 12 of 10. A challenge with value 0 is complete even
    // without an entry.
    return GetProgress(state, challenge, place) >= challenge.value;
}

ChallengePoints GetPoints(const CardChallengeData& state, const ChallengeInstance& challenge, ChallengePlace place)
{
    const CardChallenges* challenges = Find(state, place);
    const std::int32_t* reward = challenges ? challenges->rewards.TryGet(challenge.id) : nullptr;
    // No entry means None and -1 Collected; any other number, such as 50 or even 0, means Waiting.
    return !reward ? ChallengePoints::None : *reward == -1 ? ChallengePoints::Collected : ChallengePoints::Waiting;
}
