// MetaMissionData.h: a mission, as the file of its region has it: "Region….JSON".
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"
#include "engine/Reflect.h"

struct MetaMissionData;
struct MetaUserStageData;
struct MissionWeaponSpec;

/// Numbers that a mission sets for brains, weapons and drawing.
struct MissionVariables {
    static constexpr std::string_view enemyHealth = "enemyHealth", enableTorch = "enableTorch", enemyHealthPercent = "enemyHealthPercent";
    static constexpr std::array variableList{enemyHealth, enableTorch, enemyHealthPercent};

    MissionVariables() = default;
    /// Those that the mission doesn't name follow from its weapon requirement and from whether it is played against others.
    explicit MissionVariables(const MetaMissionData& mission);

    /// 0 for all other names.
    int Var(std::string_view id) const;

    Map<std::string, int> varsMap;
};

/// Never changes once its region was read: see RegionMissions. Lists of costs and rewards are such as "commodityCash:100".
struct MetaMissionData {
    REFLECTED(MetaMissionData)

    // ---- Its place. What a record lacks down to missionScene, it has from the one before it in the file; so with the fields marked so

    std::string UID;       ///< the set of missions
    std::string missionID; ///< its place in the set, from "1"
    std::string missionScene;
    std::string scenarioAsset = "sc_sn1";
    std::vector<std::string> costsb; ///< of a start; from the one before

    // ---- Its objective

    std::string objective1;                                      ///< the criterion by which it is won
    std::string objective1Text;                                  ///< "enemyKills:n|TX_Kill": what is captured for the text, and its key
    std::string objective1FailText = "TX_ObjectiveFail_Generic"; ///< the key of what its loser reads
    std::string objective1Fail;                                  ///< the criterion by which it is lost
    std::vector<std::string> reward1;                            ///< for reaching it; the others are for players of three test groups
    std::vector<std::string> reward1b;
    std::vector<std::string> reward1c;
    std::vector<std::string> reward1d;
    std::string headShotReward;  ///< for each; from the one before
    std::string multiKillReward; ///< for each; from the one before

    // ---- How it is played

    std::vector<std::string> minWeaponSpec6; ///< see MissionWeaponSpec. What these two don't name is as in the one before
    std::vector<std::string> recWeaponSpec6;
    std::vector<std::string> missionVars; ///< "enemyHealth:200"
    std::string offer;
    std::string missionAmbience;                   ///< a sound; from the one before
    std::vector<std::string> missionAudioEventMap; ///< "MissionAlert:Music/Alert"
    float challengeTimer = 0;                      ///< how many seconds it lasts; 0 for no limit
    std::string tambloEnvSwitch;                   ///< the surroundings for sounds; from the one before
    std::string extraContentPacks;                 ///< joined by '+'

    // ---- How it is shown

    std::string cardIconPath; ///< from the one before
    std::string cardIcon;     ///< from the one before
    std::string storyBossName;
    std::string storyBossImage;
    std::string storyBossImageRound;
    std::string storyIntro;
    std::string storyIntro2;
    std::string storyWin2;
    std::string storyFail;
    std::string storyUnlock;
    std::string storyUnlock2;
    std::string orders;
    std::string showCriteria; ///< criteria over the player's profile, for all bosses: they stand with the first
    std::string showCriteria2;
    std::string showCriteria3;
    std::string loadingScreenEnemy;
    std::vector<std::string> prevMissions; ///< "mdeRifle:1:3": a set with the first and the last mission, or "mdeRifle:2"

    // ---- What follows from all that

    TRANSIENT std::shared_ptr<const MissionWeaponSpec> resolvedMinSpec;
    TRANSIENT std::shared_ptr<const MissionWeaponSpec> resolvedRecommendedSpec;
    TRANSIENT MissionVariables resolvedMissionVariables;
    TRANSIENT std::string resolvedMissionType = "unknown"; ///< see MissionWords
    TRANSIENT Map<std::string, std::string> resolvedMissionAudioEventMap;
    TRANSIENT std::vector<std::string> resolvedExtraContentPacks;
    TRANSIENT bool isPVP = false;

    // ---- Its objectives. There are three, but only the first is in use: the others have none of all this.

    const std::string& GetObjective(int objective) const;
    const std::string& GetObjectiveFail(int objective) const;
    const std::string& GetObjectiveText(int objective) const;
    std::string GetObjectiveFailText(int objective) const;
    /// "enemyKills:n": the counts whose targets the text shows.
    std::vector<std::string> GetObjectiveCaptureParameters(int objective) const;
    /// Those of the player's test group.
    const std::vector<std::string>& GetObjectiveRewards(int objective) const;
    /// Whether the player has ever reached it.
    bool GetObjectiveState(int objective) const;

    // ---- What goes by the player's test groups and lessons

    std::string GetBossShowCriteria() const;
    std::string GetStoryIntro() const;
    const std::string& GetStoryUnlock() const;

    // ---- Its texts on the map, in the player's language. The region is that in whose file it stands

    /// That of its boss, or else its own name, or else "Mission 3" by its place in its strand.
    std::string ResolvedMapTitle(std::string_view region) const;
    /// Empty if it's faulty.
    std::string ResolvedMapObjective(std::string_view region) const;
    /// Empty if it has none. That of a mission for cash is "<SPECIES:...><WANTED:...>", or a part of it.
    std::string ResolvedMapStory(std::string_view region) const;

    /// Those that the record names. One that isn't "name:number" is logged and left out.
    Map<std::string, int> MissionVars() const;
};
