// MissionScoringProfile.h: how score, kills and deaths have grown while somebody played a mission in the arena. The player's opponents, of
// whom only the end is known, follow such a curve.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

/// While a play is recorded, the values are seconds and counts; in a normalised profile they are parts of what they reach at the end.
struct ScoringEntry {
    REFLECTED(ScoringEntry)

    float time = 0, score = 0, kills = 0, deaths = 0;
};

struct MissionScoringProfile {
    REFLECTED(MissionScoringProfile)

    std::string username; ///< who has played it for us
    std::string dateTime; ///< "20260314_1530", in local time
    std::string region, mission, stage;
    float maxTime = 0; ///< in seconds
    std::int32_t maxScore = 0;
    std::int32_t finalScore = 0, finalKills = 0, finalDeaths = 0;
    std::vector<ScoringEntry> scoringEntries; ///< in the order of their times
    std::vector<std::string> seStrings;       ///< the same as texts such as "12.50,1500,3,0", in place of the entries

    /// "RegionMDE_mdeArena_1"
    std::string GetMissionID() const { return region + "_" + mission + "_" + stage; }

    // ---- Recording

    /// Begins one now.
    static MissionScoringProfile Initialise(std::string region, std::string mission, std::string stage);
    /// What is new takes the place of an entry that is less than a second old.
    void LogScore(float time, int score, int kills, int deaths, bool forceAdd = false);
    void Finalise(float time, int score, int kills, int deaths);
    /// "score_RegionMDE_mdeArena_1_20260314_1530.json"
    std::string GetOutputFilename() const;
    void WriteToFile(const std::filesystem::path& folder) const;

    // ---- Reading

    /// Short plays and those with few kills or deaths grow evenly with time.
    void Normalise();
    void ConvertScoringEntriesToStrings();
    void ConvertScoringEntriesFromStrings();
    /// The last one up to that time, or the first. Null if there is none.
    const ScoringEntry* GetScoringEntryAtTime(float time) const;
};

/// Of the final scores for which a profile is the nearest.
struct MissionScoringProfileRange {
    REFLECTED(MissionScoringProfileRange)

    std::int32_t score = 0;                  ///< the profile's own
    std::int32_t minScore = 0, maxScore = 0; ///< both belong to it
};

/// Those of one mission.
struct MissionScoringProfileGroup {
    REFLECTED(MissionScoringProfileGroup)

    std::vector<MissionScoringProfile> profiles;    ///< by their final scores
    std::vector<MissionScoringProfileRange> ranges; ///< one for each

    void InitRanges();
    /// Null if there is none.
    const MissionScoringProfile* GetProfileByScore(int score) const;
};

/// All that there are, as the data file has them.
class MissionScoringProfileManager
{
    REFLECTED(MissionScoringProfileManager)

public:
    /// Of the text of that file. Throws a JsonError if it's damaged.
    static MissionScoringProfileManager Read(std::string_view json);
    /// Null for a mission that nobody has recorded.
    const MissionScoringProfile* GetScoringProfile(std::string_view missionID, int score) const;

    /// Makes the data file of all recordings in a folder and those within it, and beside them a list of how they ended. Returns its path.
    static std::filesystem::path BuildConcatenatedScoreProfilesJSON(const std::filesystem::path& recordings,
                                                                    const std::filesystem::path& output);

    std::vector<MissionScoringProfileGroup> profileGroups;
};
