/*
 * Looks at the current mission once a frame, logs the score while an arena match is played, and
 * writes the file when it is over. The profile also serves as the state: it is empty between
 * matches, made in the first frame of play and reset after writing.
 */
#include "devtools/ScoreRecorder.h"

#include <optional>

#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/arena/MissionScoringProfile.h"

Task<> RecordArenaScores(std::filesystem::path folder)
{
    std::optional<MissionScoringProfile> profile; // Of the match that is being played.
    for (;; co_await NextFrame{}) {
        const MissionInstance* mission = MissionManager::Current();
        const bool isPlayed = mission && mission->IsArena() && mission->missionStarted && !mission->missionEnding;
        if (isPlayed) {
            if (!profile)
                profile = MissionScoringProfile::Initialise(mission->regionHash, mission->missionHash, mission->stageHash);
            profile->LogScore(mission->missionTimer, mission->missionScore, mission->numKills, mission->numDeaths);
        } else if (profile) {
            // A copy, so that it doesn't depend on what Finalise does to the entries.
            const ScoringEntry last = profile->scoringEntries.back();
            const auto whole = [](float value) { return static_cast<int>(value); };
            // The mission may be gone already; then the profile's own maxTime counts.
            const float end = std::max(profile->maxTime, mission ? mission->missionTimer : 0);
            profile->Finalise(end, whole(last.score), whole(last.kills), whole(last.deaths));
            while (std::filesystem::exists(folder / profile->GetOutputFilename())) // Matches of commands last less than a minute.
                profile->dateTime += '+';
            profile->WriteToFile(folder);
            profile.reset();
        }
    }
}
