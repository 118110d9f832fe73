// RagdollManager.h: the dead who lie in a level, and how hard they fall.
//
//     push = direction * RagdollManager::Get().forceMagnitude;
#pragma once

#include <vector>

#include "core/Singletons.h"
#include "engine/physics/PuppetController.h"
#include "flow/sessions/IGameSession.h"

class AIBrain;

/// Stands in the game's first scene. Removes the oldest of the dead, one in each frame, where there are too many. Forces are in newtons,
/// durations in seconds.
class RagdollManager final : public MonoSingleton<RagdollManager>, public IGameSession
{
    REFLECTED_OBJECT(RagdollManager)

public:
    /// Makes a usual one where no scene has any, as in tests.
    static RagdollManager& Get();

    static constexpr int frameOrder = 1000; ///< late: who has died in this frame counts

    float forceMagnitude = 5000; ///< of a shot
    float applyForceDurationMin = 0.5f;
    float applyForceDurationMax = 0.75f;

    // Of an explosion, in its middle and at its edge.
    float forcExplosiveInner = 50000; ///< outwards. Files spell these two so
    float forcExplosiveOuter = 40000;
    float forceExplosive_UpBoostInner = 5000;
    float forceExplosive_UpBoostOuter = 1000;
    float applyForceDuration_Explosive = 0.25f;
    float explosiveSplatDelay = 1.5f; ///< after that time follows what the death looks like

    float exitForce = 500; ///< of who falls out of a vehicle
    float applyForceDuration_Exit = 0.75f;

    bool dbgForceXZ = false; ///< all shots push alike, and over the ground
    ForceMode forceMode = ForceMode::Force;

    PuppetStateSettings stateSettingsBullet;
    PuppetStateSettings stateSettingsExplosion;
    PuppetStateSettings stateSettingsMelee;
    PuppetStateSettings stateSettingsForceExit;
    PuppetStateSettings stateSettingsCrouchSlowMo;
    PuppetStateSettings stateSettingsTransform;

    int maxDeadBodies = 10;          ///< that remain
    float maxDeepPenetration = 0.1f; ///< how fast they leave walls, unless the server says it

    /// Does nothing for the player, and for who lies there already.
    void RegisterDeath(AIBrain& deadBrain);
    void RemoveBrainFromDeathQueue(const AIBrain& brain);
    int CurrentDeadBodies() const { return static_cast<int>(deadQueue.size()); }

    void WhenCreated() override;
    void EachFrameLate() override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    std::vector<Ref<AIBrain>> deadQueue; ///< in the order of their deaths
};
