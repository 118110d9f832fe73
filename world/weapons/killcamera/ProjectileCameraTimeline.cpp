#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/hits/AIAction_CivilianToAlien.h"
#include "core/Layers.h"
#include "core/ObjectPoolManager.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/sound/Sound.h"
#include "flow/sessions/PauseManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimelineController.h"
#include "vfx/look/PostProcess.h"
#include "world/characters/CharController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/PlatformInputManager.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/killcamera/ProjectileCameraParts.h"

namespace
{

/// What happens in the level, and stands still until the impact.
constexpr std::string_view worldSounds = "Group/Sfx_Ingame";

constexpr Vector3 aboveTarget{0, 0.5f, 0}; ///< where the camera looks in the end

constexpr std::array slowedContexts{GameTimeManager::globalTimeContextID, GameTimeManager::projectileTimeContextID,
                                    GameTimeManager::impactCameraTimeContextID};

Quaternion LookAlong(Vector3 from, Vector3 to)
{
    return Quaternion::LookRotation(to - from);
}

/// Whether nothing of the level stands between them.
bool Sees(Vector3 eye, Vector3 point)
{
    constexpr float skin = 0.3f; // In metres: somebody there may lean against something.
    const Vector3 way = point - eye;
    const float distance = Length(way);
    const auto isBlocked = [&](Vector3 from, Vector3 direction) { // By what doesn't begin around that place.
        return Physics::Cast({from, direction}, distance - skin, 1u << static_cast<int>(Layers::Default)).has_value();
    };
    const Vector3 direction = way / std::max(distance, skin);
    return distance <= skin || !(isBlocked(eye, direction) || isBlocked(point - direction * skin, -direction));
}

} // namespace

// ---- Reading its timeline

TimelineController* ProjectileCameraTimeline::FindTimeline(std::string_view timelineID) const
{
    const auto found = std::ranges::find(timelineAssets, timelineID, &ProjectileCameraTimelineAsset::name);
    return found != timelineAssets.end() ? found->timelineController.Get() : nullptr;
}

template<class T>
void ProjectileCameraTimeline::Collect(std::vector<Part<T>>& parts) const
{
    parts.clear();
    for (T* component : timeline->GetSceneObject().GetComponentsInChildren<T>(true))
        if (auto* thread = component->GetSceneObject().template GetComponent<TimelineThread>())
            parts.push_back({component, {thread->GetStartTime(), thread->GetEndTime()}});
}

void ProjectileCameraTimeline::ReadTimeline()
{
    const auto start = [](const auto& part) { return part.span.start; };
    timeline->GetTimeModifierComponent().SetInheritMethod(TimeModifier::InheritMethods::Managed);
    endTime = timeline->endTime;
    Collect(timeComponents);
    for (const auto& part : timeComponents)
        part.component->currentMinTimeScale = part.component->minTimeScale;
    Collect(cameraInterps);
    std::ranges::stable_sort(cameraInterps, {}, start);
    shake = timeline->GetSceneObject().GetComponentInChildren<ProjectileCameraShake>(true);

    std::vector<Part<ProjectileCameraTransform>> keys;
    Collect(keys);
    const auto first = std::ranges::min_element(keys, {}, start);
    firstKey = first != keys.end() ? &first->component->GetTransform() : nullptr;
    impactEventTime = firstKey ? std::min(first->span.end, endTime) : endTime;
    std::vector<Part<TimelineEvent>> events;
    Collect(events);
    for (const auto& event : events)
        if (event.component->GetName() == "ImpactMarker")
            impactEventTime = std::min(event.span.start, endTime);
    timeStepScale = impactEventTime - (firstKey ? first->span.start : 0);
}

// ---- From the shot to the impact

void ProjectileCameraTimeline::OnFire(Projectile* projectile, AIBrain* hitBrain, Vector3 hitPos, Vector3 hitDir, bool completionShot,
                                      std::string_view timelineID)
{
    timeline = FindTimeline(timelineID);
    if (!timeline)
        throw std::out_of_range(fmt::format("The kill camera has no timeline \"{}\".", timelineID));
    userRotXY = {};
    releaseComplete = postImpactEvent = false;
    firstFrame = canCameraOrbit = true;
    finalCameraOffset = {};
    globalTimeScale = 1;
    targetBrain = hitBrain;
    isCompletionShot = completionShot;
    trackingProjectile = projectile;
    targetPosition = hitPos;
    FindTargets();
    ClearPlace();
    ReadTimeline();
    FindFlight(projectile, hitDir);
    if (auto* process = GetSceneObject().GetComponent<PostProcess>())
        process->focusTransform = projectile ? &projectile->GetTransform() : hitBrain ? &hitBrain->GetTransform() : nullptr;
    GameTimeManager& times = *GameTimeManager::Instance();
    SetTime(0);
    FindFreeStart();
    times.SetTimeScale(GameTimeManager::projectileTimeContextID, IsGoverned(GameTimeManager::projectileTimeContextID) ? 0.001f : 1);
    waitForTouchRelease = PlatformInputManager::Instance()->GetKillshotOrbitControls().held;
    PlaceCamera();
    if (projectile)
        return;
    ForceSkip(true);
    ShellManager::Instance()->KillshotForceComplete();
    if (MissionInstance* mission = MissionManager::Current())
        mission->lastShot.ApplyCriteriaFailsafe();
    OnProjectileShellDestroy();
}

/// Now, as the mission may count them before they are hit.
void ProjectileCameraTimeline::FindTargets()
{
    targets.clear();
    const MissionInstance* mission = MissionManager::Current();
    if (mission && mission->IsPVP()) {
        if (targetBrain)
            targets.emplace_back(targetBrain);
    } else if (const auto expected = mission ? mission->lastShot.GetCriteriaFailsafe() : nullptr) {
        for (const MissionCriteriaUpdate::Kill& kill : expected->GetKillCamBrainsKilled(targetBrain, false))
            targets.emplace_back(kill.brain);
    }
}

/// Earlier bodies would lie inside this one, or right before the camera. Nobody sees them go, as the picture changes to the shot.
void ProjectileCameraTimeline::ClearPlace() const
{
    constexpr float distance = 5; // In metres: the camera comes as close as 4.

    const MissionInstance* mission = MissionManager::Current();
    if (!targetBrain || !mission || mission->IsPVP())
        return;
    for (AIBrain* brain : AIBrainManager::Instance()->BrainList()) {
        const bool isEarlier = brain && brain->IsDead() && brain != targetBrain &&
                               std::ranges::none_of(targets, [&](const KilledTarget& target) { return target.brain == brain; });
        if (isEarlier && !brain->IsDestructible() && brain->OwnerChar() && Distance(GetBrainTargetPos(brain), targetPosition) < distance)
            brain->SetRender(false, false);
    }
}

void ProjectileCameraTimeline::FindFlight(Projectile* projectile, Vector3 hitDir)
{
    constexpr float unseenFlight = 1 / 6.f, shortestFlight = 0.02f; // in seconds
    constexpr float unseenDistance = 10;                            // in metres

    float flight = unseenFlight;
    if (projectile) {
        trackingProjectilePosition = projectile->GetTransform().GetPosition();
        if (const float speed = projectile->ProjectileVelocity(); speed > 0)
            flight = Distance(trackingProjectilePosition, targetPosition) / speed;
    } else {
        hitDir = Normalize(Vector3{hitDir.x, 0, hitDir.z});
        trackingProjectilePosition = (targetBrain ? targetBrain->GetTransform().GetPosition() : targetPosition) -
                                     (hitDir == Vector3::zero ? Vector3::forward : hitDir) * unseenDistance;
    }
    timeStepScale /= std::max(flight, shortestFlight);
    trackingImpactPosition = trackingProjectilePosition;
    lookRotationFlight = LookAlong(trackingProjectilePosition, targetPosition);
    lookRotationImpact =
        FindFreeSide(LookAlong({trackingProjectilePosition.x, targetPosition.y, trackingProjectilePosition.z}, targetPosition));
}

Quaternion ProjectileCameraTimeline::FindFreeSide(Quaternion look) const
{
    const ProjectileCameraInterp* last = cameraInterps.empty() ? nullptr : cameraInterps.back().component.Get();
    if (!last || !last->interpTo)
        return look;
    const Vector3 offset = timeline->GetTransform().InverseTransformPoint(last->interpTo->GetTransform().GetPosition()) + aboveTarget;
    constexpr Vector3 fall{0, 0.3f, 1.2f}; // From his feet, along the shot, in metres.
    const Vector3 ground = (targetBrain ? targetBrain->GetTransform().GetPosition() : targetPosition) + look * fall;
    for (const bool seesGround : {true, false}) { // Where he will lie, if that can be seen from anywhere.
        for (const float angle : {0.f, 40.f, -40.f, 80.f, -80.f, 120.f, -120.f, 160.f, -160.f}) {
            constexpr float halfWidth = 0.5f; // Of somebody who falls, in metres.
            const Quaternion turned = Quaternion::AngleAxis(angle, Vector3::up) * look;
            const Vector3 right = turned * Vector3::right * halfWidth;
            const Vector3 eye = targetPosition + turned * offset;
            const Vector3 aside = eye + turned * Vector3::right * (0.4f * Length(offset)); // The result takes a part of the picture.
            const auto seesBeside = [&](Vector3 place) { return Sees(aside, place - right) && Sees(aside, place + right); };
            if (Sees(eye, targetPosition) && seesBeside(targetPosition) && (!seesGround || seesBeside(ground)))
                return turned;
        }
    }
    return look;
}

void ProjectileCameraTimeline::FindFreeStart()
{
    const auto core = trackingProjectile ? trackingProjectile->GetProjectileCore() : nullptr;
    AIBrain* shooter = core && core->ownerWeapon ? core->ownerWeapon->GetOwnerBrain() : nullptr;
    if (!shooter || !firstKey)
        return;
    constexpr Vector3 foot{0, 0.1f, 0};
    constexpr float shown = 1; // So many metres of its way, he is in the picture.
    const Vector3 feet = shooter->GetTransform().GetPosition() + foot, middle = GetBrainTargetPos(shooter);
    const Quaternion straight = lookRotationFlight;
    for (const bool seesFeet : {true, false}) // Not if he stands behind a wall.
        for (const float angle : {0.f, 45.f, 90.f, 135.f, 180.f}) {
            lookRotationFlight = straight * Quaternion::Euler(0, 0, angle);
            PlaceCamera();
            const auto isFree = [&](float way) {
                const Vector3 flown = straight * Vector3::forward * way, eye = GetTransform().GetPosition() + flown;
                return Sees(eye, trackingProjectilePosition + flown) && Sees(eye, middle) && (!seesFeet || Sees(eye, feet));
            };
            if (isFree(0) && isFree(shown))
                return;
        }
    lookRotationFlight = straight;
}

void ProjectileCameraTimeline::SetTime(float newTime)
{
    time = std::min(newTime, endTime);
    timeline->SetTime(time);
    timeline->DoUpdate();
}

bool ProjectileCameraTimeline::IsGoverned(std::string_view context) const
{
    return std::ranges::any_of(
        timeComponents, [&](const auto& part) { return part.component && part.component->context == context && time < part.span.end; });
}

void ProjectileCameraTimeline::ApplyTimeScales()
{
    for (const auto& [component, span] : timeComponents)
        if (component && time < span.end) {
            const float scale = std::lerp(component->currentMinTimeScale, component->maxTimeScale, component->timeScalePercent / 100);
            GameTimeManager::Instance()->SetTimeScale(component->context, globalTimeScale * scale);
        }
}

void ProjectileCameraTimeline::EachFrame()
{
    if (!timeline || PauseManager::GamePaused())
        return;
    const bool isImpactTime = std::ranges::any_of(timeComponents, [&](const auto& part) {
        return part.component && part.component->context == GameTimeManager::impactCameraTimeContextID && part.span.start <= time &&
               time < part.span.end;
    });
    const float passed = GameTimeManager::Instance()->DeltaTime(isImpactTime ? GameTimeManager::impactCameraTimeContextID
                                                                             : GameTimeManager::projectileTimeContextID);
    SetTime(time + passed * globalTimeScale * timeStepScale);
    ApplyTimeScales();
    if (time >= endTime && !std::exchange(releaseComplete, true))
        FinishAudio();
    if (!postImpactEvent && time >= impactEventTime) {
        BeginPostImpact(true);
        if (MissionInstance* mission = MissionManager::Current())
            mission->lastShot.ApplyCriteriaFailsafe();
    }
    firstFrame = false;
}

void ProjectileCameraTimeline::EachFrameLate()
{
    if (timeline && !PauseManager::GamePaused())
        PlaceCamera();
}

// ---- After the impact

/// Otherwise it is finished at once.
void ProjectileCameraTimeline::BeginPostImpact(bool visitsTargets)
{
    postImpactEvent = true;
    postImpactEventTimer = postImpactEventTimerMax = 0;
    trackingProjectile = nullptr;
    vehiclePosition.reset();
    for (const auto& part : timeComponents)
        if (part.component && part.component->changeMinScaleOnHit)
            part.component->currentMinTimeScale = part.component->minTimeScalePostHit;
    for (const std::string_view context : slowedContexts)
        if (!IsGoverned(context))
            GameTimeManager::Instance()->SetTimeScale(context, globalTimeScale);
    Sound::SetPaused(worldSounds, false);
    if (visitsTargets)
        ListTargets();
}

void ProjectileCameraTimeline::ListTargets()
{
    constexpr float normalTime = 2, firstExplosiveTime = 0.6f, laterExplosiveTime = 1.5f, settleTime = 1; // in seconds
    constexpr float vehicleTime = 2;                                                                      // More: it still rolls, or falls.

    std::erase_if(targets, [&](const KilledTarget& target) {
        return !target.brain ||
               (target.brain != targetBrain && !(target.brain->GetSceneObject().IsActive() && target.brain->IsRendering()));
    });
    const bool isExplosion = !targets.empty() && targets.front().brain->IsDestructible();
    const auto findLast = [this](std::string_view action) {
        const auto found = std::ranges::find_if(targets.rbegin(), targets.rend(),
                                                [action](const KilledTarget& target) { return target.brain->FindAIAction(action); });
        return found == targets.rend() ? nullptr : &*found;
    };
    const KilledTarget* vehicle = findLast("pathvehicle");
    if (!vehicle)
        vehicle = findLast("driver");
    for (KilledTarget& target : targets) {
        target.focusTime = postImpactEventTimerMax;
        postImpactEventTimerMax += &target == vehicle ? vehicleTime : 0;
        postImpactEventTimerMax += !isExplosion ? normalTime : &target == &targets.front() ? firstExplosiveTime : laterExplosiveTime;
    }
    postImpactEventTimerMax = std::max(postImpactEventTimerMax, targets.empty() ? normalTime : 0) + settleTime;
}

void ProjectileCameraTimeline::UpdateTargets()
{
    constexpr std::size_t fewTargets = 4; // All of them are shown, even if one has seen them in passing.
    constexpr float turnRate = 0.1f;      // of the way, in a 60th of a second

    postImpactEventTimer += Time::unscaledDelta;
    if (targets.size() < 2)
        FollowRider();
    const MissionInstance* mission = MissionManager::Current();
    if (targets.empty() || (targets.size() == 1 && (!mission || mission->IsPVP()))) // Results of missions stand beside him, where he lies.
        return;
    const Transform* moved = GetTransform().GetParent() ? GetTransform().GetParent() : &GetTransform();
    for (KilledTarget& target : targets)
        target.Update(trackingProjectilePosition + finalCameraOffset, moved->GetPosition(), moved->GetRotation(),
                      targets.size() > fewTargets);
    std::size_t shown = 0;
    for (; shown + 1 < targets.size(); ++shown) {
        const float next = targets[shown + 1].focusTime;
        if (shown > 0) {
            canCameraOrbit = false;
            if (!targets[shown].valid)
                postImpactEventTimer = std::max(postImpactEventTimer, next);
        }
        if (postImpactEventTimer < next)
            break;
    }
    KilledTarget& target = targets[shown];
    targetBrain = target.brain;
    if (!target.valid)
        return;
    target.inFocus = true;
    trackingImpactPosition = Lerp(target.targetPos, trackingImpactPosition, std::pow(1 - turnRate, 60 * Time::unscaledDelta));
}

/// The vehicle of the only victim drives on with him.
void ProjectileCameraTimeline::FollowRider()
{
    const Transform* vehicle = targetBrain ? targetBrain->GetTransform().GetParent() : nullptr;
    if (!vehicle)
        return;
    const Vector3 place = vehicle->GetPosition();
    const Vector3 way = place - vehiclePosition.value_or(place);
    vehiclePosition = place;
    trackingProjectilePosition += way;
    trackingImpactPosition += way;
}

// ---- Its place

void ProjectileCameraTimeline::PlaceCamera()
{
    if (const Projectile* projectile = trackingProjectile)
        trackingProjectilePosition = trackingImpactPosition = projectile->GetTransform().GetPosition();
    if (postImpactEvent)
        UpdateTargets();

    const Transform& origin = timeline->GetTransform();
    const auto getPlace = [&](const Transform* key) {
        return key ? std::pair(origin.InverseTransformPoint(key->GetPosition()), Inverse(origin.GetRotation()) * key->GetRotation())
                   : std::pair(Vector3(), Quaternion::identity);
    };
    auto [offset, turn] = getPlace(firstKey);
    float blend = 0, levelBlend = 0;
    const auto next = std::ranges::find_if(cameraInterps, [&](const auto& part) { return part.span.start > time; });
    if (next != cameraInterps.begin()) {
        const auto& [interp, span] = *std::prev(next);
        if (interp && interp->interpFrom && interp->interpTo) {
            blend = span.end > span.start ? std::min((time - span.start) / (span.end - span.start), 1.f) : 1;
            levelBlend = interp->interpSpaceFrom != interp->interpSpaceTo ? blend : 0;
            const auto [from, fromTurn] = getPlace(&interp->interpFrom->GetTransform());
            const auto [to, toTurn] = getPlace(&interp->interpTo->GetTransform());
            offset = Lerp(from, to + aboveTarget, blend);
            turn = Slerp(fromTurn, toTurn, blend);
        }
    }
    const Quaternion look = Quaternion::AngleAxis(userRotXY.x, Vector3::up) * Slerp(lookRotationFlight, lookRotationImpact, levelBlend);
    finalCameraOffset = look * offset;

    Transform& moved = GetTransform().GetParent() ? *GetTransform().GetParent() : GetTransform();
    const Vector3 place = trackingProjectilePosition + finalCameraOffset;
    moved.SetPosition(place);
    const Quaternion level = Quaternion::LookRotation(look * turn * Vector3::forward); // However steep the shot is.
    moved.SetRotation(Slerp(level, LookAlong(place, trackingImpactPosition), blend));
    Vector3 shift;
    MissionInstance* mission = MissionManager::Current();
    if (auto* camera = GetSceneObject().GetComponent<Camera>(); camera && mission)
        shift = mission->CalculateKillCamGlobalCameraOffset(*camera, *this);
    if (const ProjectileCameraShake* trembling = shake) {
        const Vector3 size = trembling->shakeMagnitude * trembling->shakeScale;
        const auto draw = [](float range) { return (Rand::RandomFastFloat(1) - 0.5f) * range; };
        shift += {draw(size.x), draw(size.y), draw(size.z)};
    }
    moved.SetPosition(place + shift);
}

void ProjectileCameraTimeline::UpdateCameraUser()
{
    const PlatformInputManager::Orbit input = PlatformInputManager::Instance()->GetKillshotOrbitControls();
    if (waitForTouchRelease)
        waitForTouchRelease = input.held;
    else if (input.held && !firstFrame && canCameraOrbit)
        userRotXY += input.delta;
}

// ---- Its end

void ProjectileCameraTimeline::OnProjectileShellDestroy()
{
    const MissionInstance* mission = MissionManager::Current();
    if (!isCompletionShot || (mission && (mission->IsPVP() || mission->MissionEndRequested())))
        return;
    if (ScenarioManager* scenario = ScenarioManager::Instance())
        scenario->ObjectiveComplete();
}

void ProjectileCameraTimeline::ForceSkip(bool skipToImpactEventTime)
{
    if (!timeline)
        return;
    if (postImpactEvent) {
        postImpactEventTimerMax = postImpactEventTimer;
        return;
    }
    SetTime(skipToImpactEventTime ? impactEventTime : endTime);
    if (targetBrain && targetBrain->OwnerChar())
        trackingProjectilePosition = trackingImpactPosition = GetBrainTargetPos(targetBrain);
    BeginPostImpact(skipToImpactEventTime);
}

void ProjectileCameraTimeline::ForceRelease(bool releaseProjectile)
{
    isCompletionShot = false;
    if (Projectile* projectile = trackingProjectile; projectile && releaseProjectile) {
        projectile->SetProjectileCore(nullptr); // The shot goes on unseen, or its victims would live.
        ObjectPoolManager::Destroy(&projectile->GetSceneObject());
    }
    trackingProjectile = nullptr;
    impactEventTime = time;
    postImpactEvent = true;
    postImpactEventTimer = postImpactEventTimerMax = 0;
    CameraManager::Instance()->OnProjectileCameraReleased();
}

void ProjectileCameraTimeline::WhenDisabled()
{
    if (!timeline)
        return;
    if (GameTimeManager* times = GameTimeManager::NullableInstance())
        for (const auto& part : timeComponents)
            if (part.component)
                times->SetTimeScale(part.component->context, 1);
    timeline = nullptr;
    targetBrain = nullptr;
    targets.clear();
    releaseComplete = true;
    ResumeWorld();
}

// ---- What one hears

void ProjectileCameraTimeline::StartupAudio()
{
    constexpr float fadeTime = 0.1f;

    Sound::SetPaused(worldSounds, true);
    for (const char* sound : {"Hud/Slowmo_Loop", "Hud/Breach_Loop", "Group/Music", "Group/Sfx_Amb"})
        Sound::Stop(sound);
    for (const std::string_view group : {std::string_view("Group/Music"), worldSounds}) {
        Sound::SetVolume(group, 1);
        Sound::SetPitch(group, 1);
    }
    Sound::SetLowPass("Group/Music", 22'000, fadeTime);
    Sound::SetHighPass("Group/Music", 0, fadeTime);
    Sound::AddPreset("Mute_Music");
    Sound::AddPreset("Mute_SfxWeaponsNME");
    Sound::RemovePreset("MissionFail");
    Sound::Play("Hud/Killshot_Slowmo");
    Sound::Play("Music/KillCamStart");
    Sound::SetVolume("Explosion/Barrel_KILLCAM", 1);
    Sound::SetVolume("Explosion/Suicide_KILLCAM", 1);
}

void ProjectileCameraTimeline::FinishAudio()
{
    Sound::Stop("Hud/Killshot_Slowmo");
    Sound::Stop("Music/KillCamStart");
    Sound::SetPaused(worldSounds, false);
}

void ProjectileCameraTimeline::ResumeWorld()
{
    FinishAudio();
    for (const char* preset : {"Mute_Music", "Mute_SfxWeaponsNME", "KillCam_End"})
        Sound::RemovePreset(preset);
    if (GameTimeManager* times = GameTimeManager::NullableInstance())
        for (const std::string_view context : slowedContexts)
            times->SetTimeScale(context, 1);
}

// ---- Questions

bool ProjectileCameraTimeline::RequiresTargetTransformDelay() const
{
    const auto* disguise = targetBrain ? targetBrain->FindAction<AIAction_CivilianToAlien>() : nullptr;
    return disguise && !disguise->HasTransformed();
}

Vector3 ProjectileCameraTimeline::GetBrainTargetPos(const AIBrain* brain)
{
    CharController* figure = brain ? brain->OwnerChar() : nullptr;
    if (!figure)
        return {};
    const Transform* spine = figure->GetAnimBone(AnimBoneID::Spine);
    return spine ? spine->GetPosition() : figure->GetTransform().GetPosition();
}

Vector3 ProjectileCameraTimeline::AdjustedTargetOffset() const
{
    constexpr float cutOff = 0.1f; // at the top and at the bottom

    const auto colliders = targetBrain ? targetBrain->GetSceneObject().GetComponentsInChildren<Collider>() : std::vector<Collider*>();
    if (colliders.empty())
        return {};
    float bottom = std::numeric_limits<float>::max(), top = std::numeric_limits<float>::lowest();
    for (const Collider* collider : colliders) {
        const Bounds bounds = collider->GetBounds();
        bottom = std::min(bottom, bounds.GetMinimum().y);
        top = std::max(top, bounds.GetMaximum().y);
    }
    top -= (top - bottom) * cutOff;
    bottom += (top - bottom) * cutOff;
    return {0, (bottom + top) / 2 - targetPosition.y, 0};
}

Quaternion ProjectileCameraTimeline::CameraRotation() const
{
    return firstKey ? firstKey->GetLocalRotation() : Quaternion::identity;
}

#include "world/weapons/killcamera/ProjectileCameraTimeline.described.h"
