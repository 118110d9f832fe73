// AIAction_Summon.h: calls other figures, which fly at the player like missiles.
#pragma once

#include <vector>

#include "ai/brain/AIAction.h"
#include "engine/Map.h"

class AIAction_BasicCharge;
class TimelineController;
class Transform;

/// They come from spawn points of the level, and appear at places on the figure itself. Others begin it; it ends once they are gone.
class AIAction_Summon : public AIAction
{
    REFLECTED_OBJECT(AIAction_Summon)

public:
    enum class LaunchType : std::int32_t {
        Simultaneous = 0, ///< they wait for each other
        Sequential = 1    ///< each sets off before the next one comes
    };
    enum class SummonState : std::int32_t { None = 0, Summoning = 1, Launching = 2, Complete = 3 };

    std::string summonSpawnName; ///< what the names of their spawn points have in common
    int summonCount = 1;
    // In seconds.
    float initialSummonDelay = 4; ///< before the first one
    float summonDelayMin = 1.5f;  ///< before each further one
    float summonDelayMax = 1.5f;
    float launchShotDelay = 0.2f; ///< between those that have waited for each other
    float postFireDelay = 1;      ///< after the last one is gone

    std::string summonPosPrefix;    ///< what the names of the places have in common where they appear
    std::string summonVFXPosPrefix; ///< the same for the effect
    std::string summonVFXName;
    bool useSummonerHeight = false; ///< they appear at the height of its feet
    float overrideDamage = -1;      ///< of each; below 0 they do their own
    std::string sfxSummon;          ///< until the last one has come
    std::string sfxSummon2;         ///< as they set off together
    LaunchType launchType = LaunchType::Simultaneous;
    bool useLaunchPositionRemap = false;
    TRANSIENT Map<int, std::vector<std::string>> launchPositions; ///< by their count: the places in their order, without the prefix

    std::string summonPosName = "summon"; ///< only kept, like the next ones
    bool randomSummonPos = true;
    bool summonFromAnim = true;

    /// The figure shows that it is going to summon. Below 0 the delay before the first one is initialSummonDelay.
    void ActivateSummonAnimsAndVFX(float initialDelay);
    /// "3,2,0.5,4": the count, and the delays between them, between their shots and at the end. What isn't above 0 stays as it is.
    void ActivateSummon(std::string_view parameters);
    void SetSummonState(SummonState state);
    SummonState GetSummonState() const { return summonState; }
    /// At the place where the last one appeared, if the point is null.
    void DoSummonVFX(const Transform* point);
    void DeactivateSummonVFX();

    void PostCharacterSetup() override;
    void OnDeath() override;
    void OnRemove() override;
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    std::string ActionName() override { return "AIAction_Summon"; }
    std::string ActionStatus() override;

private:
    /// One that has come in this summon.
    struct Missile {
        Ref<AIBrain> brain;
        std::shared_ptr<AIAction_BasicCharge> charge; ///< null if it has none

        bool Lives() const;
        bool IsPending() const; ///< hasn't set off yet
    };

    void UpdateSummoning();
    /// From the first free spawn point. False if nobody has come.
    bool Summon();
    void LaunchAll();
    void UpdateLaunching();
    void ShowSummoning(bool summons, bool attacks);
    void FindPoints();
    /// Where the next one appears.
    const Transform& ChoosePoint();
    const Transform* GetVFXPoint() const;

    std::vector<std::shared_ptr<class SMk_Spawn>> summonSpawnNodes;
    std::vector<Ref<Transform>> summonPositions;
    std::vector<Ref<Transform>> summonVFXPositions;
    bool initialisedSummonPositions = false;
    std::size_t summonIndex = 0;       ///< of the last place
    Ref<Transform> namedVFXPoint;      ///< null if the last place was taken in turn
    Ref<TimelineController> summonTLC; ///< of the last effect
    std::vector<Missile> missiles;
    SummonState summonState = SummonState::None;
    int animSummonCalls = 0;      ///< how many have come in this summon
    float summonDelayTimer = -1;  ///< in seconds until the next one
    float postFireDelayTimer = 0; ///< in seconds since the last one was gone
};

/// So that a figure can summon in two ways.
class AIAction_Summon2 final : public AIAction_Summon
{
    REFLECTED_OBJECT(AIAction_Summon2)

public:
    std::string ActionName() override { return "AIAction_Summon2"; }
};
