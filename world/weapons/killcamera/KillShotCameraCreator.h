// KillShotCameraCreator.h: lets the kill camera follow the shot that decides a mission.
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"
#include "flow/sessions/MissionOrder.h"

class AIBrain;
class Projectile;
struct RCHit;

/// If there is no such camera, the shot does at once what it was to do. A camera that has seen everything goes when the mission isn't over:
/// the player can then act again. In a match, others decide that.
class KillShotCameraCreator final : public MonoSingletonAuto<KillShotCameraCreator>, public IGameSession
{
    REFLECTED_OBJECT(KillShotCameraCreator)

public:
    static constexpr int frameOrder = MissionOrder::killCamera;

    /// The shot is on its way in that direction, and will hit that. The world stands still from now on. The projectile is null if nobody
    /// sees it. The camera begins at once or in the next frame.
    void StartupPreCriteriaEval(Projectile* projectile, const RCHit& hit, Vector3 direction, bool completionShot, bool immediate);
    /// As StartupPreCriteriaEval, for what ScenarioManager keeps of the last shot, without a projectile.
    void StartupPostCriteriaEval();
    /// In this mission, or this round of a match. The player then can't act.
    bool HasKillCamBeenTriggered() const { return killCamTriggered; }
    /// When the shot was fired: this frame if nobody knows.
    int GetProjectileInitialFrameNo() const;
    /// What the last shot was to do is done, whatever has become of it. The level counts an objective if it was to complete one.
    static void CompleteShot(bool isCompletionShot);

    void EachFrame() override;
    void OnMissionStart(SessionMission& mission) override;
    void OnSessionReleaseBegin(GameSession& session) override;
    void OnRoundStart(int round) override;

private:
    void Startup();
    void StartKillShotCamera();
    void Reset();

    bool killCamTriggered = false;
    bool requested = false; ///< the camera begins with the next frame
    bool isShown = false;
    int projectileInitialFrameNo = -1; ///< -1 if it is unknown
    Ref<Projectile> projectile;
    Ref<AIBrain> hitBrain;
    Vector3 hitPos;
    Vector3 hitDir;
    bool completionShot = false;
};
