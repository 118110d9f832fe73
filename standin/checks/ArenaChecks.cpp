/*
 * Checks the arena matches and the schedule that refers to them. A match has to lead to an
 * existing mission of its region, use known reward kinds and have sensible ranges for its fake
 * results. A schedule item has to name such a match by its friendlyID, use known contexts, begin
 * at a real time and last longer than nothing.
 */
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "missions/play/arena/ArenaMatchDefinition.h"
#include "player/MetaMissions.h"
#include "standin/ContentCheck.h"

namespace
{

// Three things must agree: the region exists, its arenaMissions is the missionUID of the match,
// and the missions read for it contain that UID with that stage.
bool IsArenaMission(ContentMistakes& mistakes, const ArenaMatchDefinition& match)
{
    const auto& regions = mistakes.Read<MetaCampaignData>("Campaign.JSON");
    const auto region = std::ranges::find(regions, match.missionRegion, &MetaCampaignData::regionID);
    const auto missions = region == regions.end() ? nullptr : mistakes.ReadMissions(*region);
    // Without a region, missions is null. Testing it first keeps the end iterator from being
    // dereferenced.
    return missions && region->arenaMissions == match.missionUID && missions->Find(match.missionUID, match.missionStage);
}

const RecordCheck<ArenaMatchDefinition> matches("ArenaMatchDefs.JSON", [](ContentMistakes& mistakes, const ArenaMatchDefinition& match) {
    constexpr std::array<std::string_view, 6> kinds{"RANK", "WINSTREAK", "KILLINGSPREE", "ZERODEATHS", "HEADSHOTS", "PICKUPS"};

    mistakes.id = match.friendlyID;
    mistakes.Expect(IsArenaMission(mistakes, match), "missionUID", "arena mission",
                    fmt::format("{}:{}", match.missionUID, match.missionStage));
    // "RANK+HEADSHOTS" is checked as two kinds, and an empty text asks for none.
    for (const auto part : std::views::split(match.includeRewards, '+'))
        if (const std::string_view kind(part.begin(), part.end()); !match.includeRewards.empty())
            mistakes.Expect(kinds, "includeRewards", "kind", kind);
    // The first entry spells out std::tuple because the braced ones after it take their type from
    // it. Equal bounds pass; from 5 to 4 is reported at the field of the maximum.
    for (const auto& [field, from, to] : {std::tuple("fakeScoreMax", match.fakeScoreMin, match.fakeScoreMax),
                                          {"fakeKillsMax", match.fakeKillsMin, match.fakeKillsMax},
                                          {"fakeDeathsMax", match.fakeDeathsMin, match.fakeDeathsMax}})
        if (to < from)
            mistakes.Report(field, "it's less than the smallest");
    mistakes.ExpectText(fmt::format("TX_MISSION_{}_Location", match.missionRegion));
    mistakes.ExpectText(fmt::format("TX_CARTELMESSAGE_Brag_TopLeaderboard_Arena_{}:{}", match.missionUID, match.missionStage));
});

const RecordCheck<ArenaMatchScheduleItem> schedule("ArenaMatchSchedule.JSON", [](ContentMistakes& mistakes,
                                                                                 const ArenaMatchScheduleItem& item) {
    constexpr std::array<std::string_view, 3> contexts{"Arena", "ArenaOnboarding", "ArenaShowcase"};

    mistakes.id = item.matchFID;
    const auto& all = mistakes.Read<ArenaMatchDefinition>("ArenaMatchDefs.JSON");
    mistakes.Expect(all, "matchFID", "match", item.matchFID, &ArenaMatchDefinition::friendlyID);
    // Blanks aren't trimmed: "Arena, ArenaShowcase" yields " ArenaShowcase", which is none of the
    // three contexts.
    for (const auto part : std::views::split(item.contexts, ','))
        if (const std::string_view context(part.begin(), part.end()); !item.contexts.empty())
            mistakes.Expect(contexts, "contexts", "schedule", context);
    if (!SafeExtractServerTime(item.startDate, item.startTime))
        mistakes.Report("startDate", "there is no such day or hour");
    // Negative durations are caught here as well as zero.
    if (item.GetDuration() <= std::chrono::minutes::zero())
        mistakes.Report("durationMinutes", "it takes no time");
});

} // namespace
