// ProjectileCameraTimeline.h: the kill camera's way along the shot that decides a mission, and around its victims.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "flow/sessions/MissionOrder.h"
#include "world/weapons/killcamera/KilledTarget.h"

class PostProcess;
class Projectile;
class ProjectileCameraInterp;
class ProjectileCameraShake;
class ProjectileCameraTime;
class TimelineController;
class TimelineThread;

/// One of the ways that the camera can take: see ProjectileCameraParts.h.
struct ProjectileCameraTimelineAsset {
    REFLECTED(ProjectileCameraTimelineAsset)

    std::string name;
    Ref<TimelineController> timelineController;
};

/// Lies on the camera CameraManager::cameraProjectile, which starts and ends it. What moves is the camera's parent, if it has one. Once it
/// has seen all victims it stays where it is, until somebody releases it.
class ProjectileCameraTimeline final : public Component
{
    REFLECTED_OBJECT(ProjectileCameraTimeline)

public:
    static constexpr int frameOrder = MissionOrder::killCamera;

    std::vector<ProjectileCameraTimelineAsset> timelineAssets;

    /// Null if there is none of that name.
    TimelineController* FindTimeline(std::string_view timelineID) const;

    // ---- From the shot to its victims

    /// Throws std::out_of_range without such a timeline. Without a projectile it begins at the impact, and the shot arrives at once.
    void OnFire(Projectile* projectile, AIBrain* hitBrain, Vector3 hitPos, Vector3 hitDir, bool completionShot,
                std::string_view timelineID);
    void OnProjectileDestroy() { trackingProjectile = nullptr; }
    /// The shot has done all that it does.
    void OnProjectileShellDestroy();
    /// To the impact, after which it shows the victims, or over all of that.
    void ForceSkip(bool skipToImpactEventTime);
    /// It is over, and the player sees through his own eyes. The projectile, if it still flies, can go with it.
    void ForceRelease(bool releaseProjectile);
    bool IsFinished() const { return postImpactEvent && postImpactEventTimer >= postImpactEventTimerMax; }

    // ---- Questions

    /// In seconds of its timeline; 0 or less afterwards.
    float TimeToImpact() const { return impactEventTime - time; }
    /// The victim first turns into what it was in disguise.
    bool RequiresTargetTransformDelay() const;
    /// Null without one, or once it is gone.
    Projectile* TrackingProjectile() const { return trackingProjectile; }
    /// Its middle, or the origin for null.
    static Vector3 GetBrainTargetPos(const AIBrain* brain);
    /// From the height of the hit to the middle of the victim.
    Vector3 AdjustedTargetOffset() const;
    /// Of its first key, against the direction of the shot.
    Quaternion CameraRotation() const;

    // ---- Its speed, and what one hears

    /// 1 for that of its timeline. Matches let it come to a stand.
    void SetGlobalTimeScale(float scale) { globalTimeScale = scale; }
    /// Lets the player turn it, if somebody calls it in each frame.
    void UpdateCameraUser();
    static void StartupAudio();
    static void FinishAudio();
    /// All that slows or silences the world for this camera ends.
    static void ResumeWorld();

    void EachFrame() override;
    void EachFrameLate() override;
    void WhenDisabled() override;

private:
    /// Of a thread that stands beside a component, in seconds of the timeline.
    struct Span {
        float start = 0;
        float end = 0;
    };
    template<class T>
    struct Part {
        Ref<T> component;
        Span span;
    };

    template<class T>
    void Collect(std::vector<Part<T>>& parts) const;
    void ReadTimeline();
    void ClearPlace() const;
    void FindFlight(Projectile* projectile, Vector3 hitDir);
    /// That way of looking, or one turned to a side from which the victim can be seen in the end.
    Quaternion FindFreeSide(Quaternion look) const;
    /// Turns its way around the line of the shot, until who fires can be seen when it begins.
    void FindFreeStart();
    void SetTime(float newTime);
    bool IsGoverned(std::string_view context) const;
    void ApplyTimeScales();
    void BeginPostImpact(bool visitsTargets);
    void FindTargets();
    void ListTargets();
    void UpdateTargets();
    void FollowRider();
    void PlaceCamera();

    Ref<TimelineController> timeline;
    float time = 0; ///< of the timeline, in seconds
    float endTime = 0;
    float impactEventTime = 0;
    float timeStepScale = 1; ///< stretches the timeline to the flight
    float globalTimeScale = 1;
    Ref<Transform> firstKey;
    std::vector<Part<ProjectileCameraInterp>> cameraInterps; ///< by their beginning
    std::vector<Part<ProjectileCameraTime>> timeComponents;
    Ref<ProjectileCameraShake> shake;

    Ref<Projectile> trackingProjectile;
    Ref<AIBrain> targetBrain;
    Vector3 targetPosition;             ///< where it is hit
    Vector3 trackingProjectilePosition; ///< around which the camera moves
    Vector3 trackingImpactPosition;     ///< at which it looks
    Quaternion lookRotationFlight;
    Quaternion lookRotationImpact; ///< the same, but level
    Vector3 finalCameraOffset;
    bool isCompletionShot = false;
    bool releaseComplete = true; ///< the world has its sounds again

    bool postImpactEvent = false; ///< it is there
    float postImpactEventTimer = 0;
    float postImpactEventTimerMax = 0;
    std::vector<KilledTarget> targets;      ///< in the order in which it shows them
    std::optional<Vector3> vehiclePosition; ///< of the one in which the victim rides, in the last frame

    Vector2 userRotXY; ///< by which the player has turned it, in degrees
    bool firstFrame = false;
    bool waitForTouchRelease = false; ///< he still holds what he has fired with
    bool canCameraOrbit = true;
};
