// MissionObjectives.h: what a mission counts, by the words of MissionCriteria, and what its objectives make of that.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "scripting/expressions/ExpressionContext.h"

class AIBrain;
class HitInfo;
class MissionInstance;
class SMk_Player;
class SMk_Spawn;
enum class TagType : std::int32_t;
struct MissionCriteriaEntry;

class MissionObjectives
{
public:
    static constexpr int objectivesPerMission = 3; ///< the first one decides
    using States = std::array<bool, objectivesPerMission>;

    explicit MissionObjectives(MissionInstance& mission) : mission(mission) {}
    /// Reads them. Throws std::invalid_argument if nobody could win the mission because one is faulty.
    void Compile();

    // ---- Counting

    void AddToCriteria(std::span<const MissionCriteriaEntry> entries);
    /// What a hit that has killed somebody means to the mission that is played.
    static void UpdateCriteriaHit(AIBrain& brain, HitInfo& hit);
    /// Only tells it. Without a mission, too.
    static void ResolveItemHitCriteria(AIBrain& brain, HitInfo& hit, std::vector<MissionCriteriaEntry>& entries);
    /// Time, reloads, shots and misses. Before the mission is over, no objective is reached by them.
    void SetFinalCriteria(bool isOver);
    std::int64_t GetCriteriaParameterValue(std::string_view criterion) const { return criteria.GetParameterValue(criterion); }
    /// Another one each time that something may have been counted.
    int GetCountsVersion() const { return countsVersion; }
    /// Whether these would complete the mission. Then the shot that is to bring them decides it while the kill camera follows it.
    bool TestCriteriaLookAhead(std::span<const MissionCriteriaEntry> entries);

    // ---- What is reached or failed

    /// To be found out after this frame.
    void ProcessCriteria()
    {
        processCriteria = true;
        ++countsVersion;
    }
    /// The same if only the time has changed.
    void OnTimeChanged() { processCriteria = true; }
    /// After each frame: the HUD shows what has changed, and the mission may be over.
    void CheckMissionCriteria();
    /// At once.
    void UpdateCriteria();
    const States& ObjectivePass() const { return objectivePassState; }
    const States& ObjectiveFail() const { return objectiveFailState; }
    const States& ObjectiveFinalState() const { return objectiveFinalState; }
    /// Whether the mission can be lost: no longer once the last shot is fired.
    void SetObjectiveFailStateAvailable(bool available) { objectiveFailStateAvailable = available; }
    /// The index of a secondary objective that has failed since the last question, or -1. With setup, as the mission begins.
    int TestFailedSecondaries(bool setup);

    // ---- What the player sees of them

    /// In his language, with its target and, if wanted, with what he has reached of it: "Hit the targets (1/5)".
    std::string ResolvedObjectiveText(int objective, bool withTally = true) const;
    /// The key of what its loser reads: it may depend on what he has lost by.
    std::string ObjectiveFailText(int objective) const;
    /// Of a target that one of them has placed; the other is null.
    TagType ResolveTagType(const SMk_Spawn* spawn, const SMk_Player* player) const;

private:
    struct Objective {
        std::optional<DynamicExpressionEval> pass;
        std::vector<std::string> passNames; ///< of the counts that it reads
        std::optional<DynamicExpressionEval> fail;
    };

    void Count(std::span<const MissionCriteriaEntry> entries);
    void FollowLastShot();

    MissionInstance& mission;
    ExpressionContext criteria; ///< the counts
    int countsVersion = 0;
    std::array<Objective, objectivesPerMission> objectives;
    States objectivePassState{}, objectiveFailState{}, objectiveFinalState{}, failedSecondaries{};
    bool objectiveFailStateAvailable = true;
    bool processCriteria = false; ///< the counts have changed since they were last looked at
};
