/*
 * Checks challenges along the way they refer to each other: a season names sets and a reward
 * track, and a set names challenges at a certain level. Each record is checked against the file
 * one step further down, so an unknown name is reported where it is used. Tracks in turn have to
 * name existing cards and give points for each reward.
 */
#include "frontend/challenges/ChallengeData.h"
#include "standin/ContentCheck.h"

namespace
{

const RecordCheck<ChallengeDefinition> challenges("ChallengePool.JSON", [](ContentMistakes& mistakes,
                                                                           const ChallengeDefinition& challenge) {
    mistakes.id = challenge.id;
    // Both lists need exactly three entries, one for each level.
    if (challenge.values.size() != 3 || challenge.points.size() != 3)
        mistakes.Report("Values", "there are three levels");
    if (std::ranges::any_of(challenge.values, [](std::int32_t value) { return value < 1; }))
        mistakes.Report("Values", "this is complete before it begins");
    mistakes.ExpectText(challenge.textInfo);
    mistakes.ExpectText(challenge.textAction);
    mistakes.ExpectAsset("challengeIcon", challenge.challengeIcon + ".json");
    // An empty target is allowed; any other has to begin with "GOTO:".
    if (!challenge.linkTarget.empty() && !challenge.linkTarget.starts_with("GOTO:"))
        mistakes.Report("linkTarget", challenge.linkTarget + " leads nowhere");
});

const RecordCheck<ChallengeSetDefinition> sets("Challenges.JSON", [](ContentMistakes& mistakes, const ChallengeSetDefinition& set) {
    mistakes.id = set.id;
    const auto& definitions = mistakes.Read<ChallengeDefinition>("ChallengePool.JSON");
    for (const std::string& id : set.challenges) {
        const std::size_t colon = id.find(':');
        // An entry such as "headshots:2" is cut into the challenge and its level. The colon is
        // tested first, because npos + 1 is 0 and the whole id would then be taken for a level.
        mistakes.Expect(colon != std::string::npos && ChallengeInstance::FindLevel(id.substr(colon + 1)) &&
                            std::ranges::find(definitions, id.substr(0, colon), &ChallengeDefinition::id) != definitions.end(),
                        "Challenges", "challenge", id);
    }
});

const RecordCheck<ChallengeSeason> seasons("ChallengeSeason.JSON", [](ContentMistakes& mistakes, const ChallengeSeason& season) {
    mistakes.id = season.name;
    // An empty text means that the season has no fault.
    if (const std::string fault = season.FindFault(); !fault.empty())
        mistakes.Report("Date", fault);
    const auto& known = mistakes.Read<ChallengeSetDefinition>("Challenges.JSON");
    for (const auto& [field, names] : {std::pair("Daily", &season.daily), {"Season", &season.season}})
        for (const std::string& name : *names)
            mistakes.Expect(known, field, "set", name, &ChallengeSetDefinition::id);
    const auto& tracks = mistakes.Read<ChallengeRewards>("ChallengeRewards.JSON");
    mistakes.Expect(tracks, "Rewards", "track", season.rewards, &ChallengeRewards::id);
});

const RecordCheck<ChallengeRewards> rewards("ChallengeRewards.JSON", [](ContentMistakes& mistakes, const ChallengeRewards& track) {
    mistakes.id = track.id;
    // An empty name is a step without a reward. It isn't looked up but still counts below, so "a",
    // "" and "b" need three points.
    for (const auto& [field, names] : {std::pair("Rewards", &track.rewards), {"VIPRewards", &track.vipRewards}})
        for (const std::string& name : *names)
            if (!name.empty())
                mistakes.ExpectCards(field, {name}, false);
    if (track.points.size() != track.rewards.size() || track.vipPoints.size() != track.vipRewards.size())
        mistakes.Report("Points", "each reward has its points");
});

} // namespace
