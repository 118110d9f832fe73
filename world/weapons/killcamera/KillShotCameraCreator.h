// KillShotCameraCreator.h: lets the kill camera follow the shot that decides a mission.
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"
#include "flow/sessions/MissionOrder.h"

class Projectile;
struct RCHit;

class KillShotCameraCreator final : public MonoSingletonAuto<KillShotCameraCreator>, public IGameSession
{
    REFLECTED_OBJECT(KillShotCameraCreator)

public:
    static constexpr int frameOrder = MissionOrder::killCamera;

    /// The shot is on its way, and will hit that. The projectile is null if nobody sees it. The camera begins at once or in the next frame.
    void StartupPreCriteriaEval(Projectile* projectile, const RCHit& hit, bool completionShot, bool immediate);
    /// In this mission, or this round of a match.
    bool HasKillCamBeenTriggered() const { return killCamTriggered; }

    void OnMissionStart(SessionMission& mission) override;
    void OnSessionReleaseBegin(GameSession& session) override;
    void OnRoundStart(int round) override;

private:
    bool killCamTriggered = false;
};
