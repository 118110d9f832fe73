/*
 * Keeps the list of players in the game and takes each of them through his frame. EachFrame first
 * works out his own time scale, which the blends of recoil, drift and body layers depend on;
 * EachFrameLate then turns the bones, places the camera and solves the hands, in that order.
 * Controls leave their requests here and ask whether they may act, and aimed shots follow a ray
 * through the middle of the screen. A kill camera takes control away and leaves marks that
 * PoolInit clears when he starts afresh.
 */
#include "world/player/PlayerController.h"

#include "ai/brain/AIBrain.h"
#include "ai/movement/AIPathBrain.h"
#include "cards/CardServices.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "flow/FlowServices.h"
#include "flow/LessonServices.h"
#include "levelscript/BreachModeManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/MatchServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "timeline/GameTimeManager.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "vfx/EffectServices.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/characters/ik/IKController.h"
#include "world/player/actions/AIAction_AttackerGadget.h"
#include "world/player/actions/AIAction_AttackerWeaponFire.h"
#include "world/player/actions/AIAction_AttackerWeaponReload.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/killcamera/KillShotCameraCreator.h"

namespace
{

/// The first one is the player.
Global<std::vector<Ref<PlayerController>>> activePlayers;

// The answers that need him look him up at each call, since there may be no player: then the view
// is 60, time runs at 1 and there is no health. Health is given out of 100, so half of it reads
// 50.
const HookFiller<> answers[]{
    {FlowServices::isPlayer, [](const SceneObject& figure) { return figure.GetComponent<PlayerController>() != nullptr; }},
    {EffectServices::isFinalKillShot, [] { return *PlayerController::finalKillShotActive; }},
    {EffectServices::scopeFieldOfView,
     [] {
         PlayerController* player = PlayerController::GetActivePlayer();
         return player ? player->GetWeaponZoomFOV() : 60;
     }},
    {GameTimeManager::playerTimeScalar,
     [] {
         const PlayerController* player = PlayerController::GetActivePlayer();
         return player ? player->timeScalar : 1;
     }},
    {CardServices::playerHealth,
     [] {
         PlayerController* player = PlayerController::GetActivePlayer();
         const AIBrain* brain = player ? player->GetAIBrain() : nullptr;
         return brain ? std::optional(100 * brain->NormalisedHealth()) : std::nullopt;
     }},
};

} // namespace

// ---- Who he is

PlayerController* PlayerController::GetActivePlayer()
{
    return activePlayers->empty() ? nullptr : activePlayers->front().Get();
}

std::vector<PlayerController*> PlayerController::GetActivePlayers()
{
    // A copy, so a caller can go through it while players come and go.
    return {activePlayers->begin(), activePlayers->end()};
}

Camera* PlayerController::GetMainCamera()
{
    return CameraManager::Instance()->GetCamera(CameraManager::cameraMainGame);
}

bool PlayerController::IsRegistered() const
{
    return std::ranges::find(*activePlayers, this) != activePlayers->end();
}

void PlayerController::Leave()
{
    std::erase(*activePlayers, this);
    // The marker is an object of its own in the world and wouldn't go with him.
    World::Destroy(cutsceneView.marker);
}

void PlayerController::PoolInit()
{
    // A second call changes nothing. Otherwise his state is reset below, as a pooled player still
    // has the values of his last life.
    if (IsRegistered())
        return;
    activePlayers->emplace_back(this);
    playerSettings->Initialise();
    CharController::PoolInit();

    sightsZoomBlend = ikAimBlend = 0;
    ikBlend = timeScalar = 1;
    requestedWeapon = 0;
    requestedWeaponForced = killShotTaken = false;
    firePosOffset = {};
    requests = {};
    weaponSwitchEnabled = true;
    finalKillShotActive = false;
    finalKillShotByPlayer = false;
    aim = {.foundPitchRotation = aim.foundPitchRotation, .writtenPitchRotation = aim.writtenPitchRotation}; // The bone is still turned.
    spinePose.reset();
    aimOverride = {};
    cutsceneView = {};
    zoom = {};
    look = {};
    body = {};
    // After aim has been reset, or the limits would be wiped out again.
    ClearPitchAngleLimits(-1);
    if (Transform* yaw = GetYawRotationObject())
        yaw->SetLocalRotation(Quaternion::identity);
}

void PlayerController::PoolDestroy()
{
    if (!IsRegistered())
        return;
    Leave();
    CharController::PoolDestroy();
}

void PlayerController::PostSpawn()
{
    // PoolInit left 0 here; taking the selected one keeps RequestedAnyUIAction from seeing a
    // weapon change that nobody asked for.
    requestedWeapon = GetSelectedWeapon();
    CharController::PostSpawn();
    const WeaponStats* stats = FindWeaponStats();
    analyticsWeaponData = stats ? stats->AnalyticsWeaponData() : Map<std::string, std::string>();
    SetReplicaRenderState(false, true);
    ShowFPArms(true);
    SetWeaponRenderState(true);
    SetWeaponDeferKillShotMuzzleFlash(true);
}

void PlayerController::EachFrame()
{
    CharController::EachFrame();
    if (!IsRegistered()) // He has just gone.
        return;
    // Before the other updates, whose blends are measured in his time.
    UpdateTimeScalar();
    screenInfo.Update();
    UpdateWeaponRecoil();
    UpdateWeaponIKBlend();
    UpdateSightsZoom();
    UpdateAimDrift();
    aim.pitchLimits.Approach(Time::delta * timeScalar * 60); // They also hold while the level aims.
    UpdateBodyLayers();
    if (IsDead())
        aim.pitch = BlendByRate(aim.pitch, 0, 0.3f);
}

void PlayerController::EachFrameLate()
{
    // This order counts: the cutscene view may set a focus that UpdateLook follows, the camera
    // takes its place from the bones that UpdateLook has turned, and the hands are solved on the
    // finished pose.
    UpdateCutsceneView();
    UpdateLook();
    UpdateCamera();
    if (hands)
        hands->Solve();
}

// ---- His time

float PlayerController::BlendByRate(float from, float to, float rate) const
{
    // Lands on the goal once it is near, so that callers can compare with it. The rate counts for
    // a sixtieth of a second in his time.
    constexpr float closeEnough = 0.00001f;
    const float blend = Zub::Math::Interp(from, to, rate, Time::delta * timeScalar * 60);
    return std::abs(blend - to) <= closeEnough ? to : blend;
}

float PlayerController::BlendLinear(float from, float to, float seconds) const
{
    // The time given is that for a change of 1: with 0.5 seconds and a frame of 0.1 the step is
    // 0.2. Without a time the step is 1, the whole of a blend from 0 to 1.
    const float step = seconds > 0 ? Time::delta * timeScalar / seconds : 1;
    return from < to ? std::min(from + step, to) : std::max(from - step, to);
}

void PlayerController::UpdateTimeScalar()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const auto getScalar = [](float scale, float slowest, float slowestForPlayer) {
        // Gives the factor that turns the world's scale into his own pace. With a scale of 0.6, a
        // slowest of 0.2 and 0.5 for him, share is 0.5, his pace 0.75 and the result 0.75 / 0.6 =
        // 1.25. A stopped world gives 1.
        const float share = std::clamp((scale - slowest) / (1 - slowest), 0.f, 1.f);
        return scale > 0 ? Lerp(slowestForPlayer, 1, share) / scale : 1;
    };
    const float breach = GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoBreachTimeContextID);
    const float power = GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoPowerTimeContextID);
    if (breach < 1)
        timeScalar = getScalar(breach, consts.breachSlowMoScale, consts.breachSlowMoScalePlayer);
    else
        timeScalar = power < 1 ? getScalar(power, consts.powerUpSlowMoScale, consts.powerUpSlowMoScalePlayer) : 1;
    if (Animator* animator = GetAnimator()) {
        animator->speed = timeScalar;
        // The inverse of the animator's speed, so what is multiplied by it cancels his scale.
        animator->SetNumber(AttackerAnimation::animVAR_MoveSpeed, timeScalar > 0 ? 1 / timeScalar : 1);
    }
    if (WeaponController* weapon = GetWeapon())
        weapon->SetTimeScalar(timeScalar);
}

// ---- What the player asks for

template<class Action>
ControlTrigger PlayerController::Ask(bool pressed, bool held)
{
    const AIBrain* brain = GetAIBrain();
    Action* action = brain ? brain->FindAction<Action>() : nullptr;
    // Without a brain or such an action, the control can neither start anything nor show itself
    // disabled.
    return action ? action->CanTrigger(pressed, held) : ControlTrigger();
}

ControlTrigger PlayerController::SetWeaponFireRequested(bool pressed, bool held)
{
    // With neither pressed nor held the stored request stays as it is, and the call only asks what
    // the control should show.
    if (pressed || held) {
        requests.firePressed = pressed;
        requests.fireHeld = held;
        requests.any = true;
    }
    return Ask<AIAction_AttackerWeaponFire>(pressed, held);
}

ControlTrigger PlayerController::SetWeaponReloadRequested(bool pressed, bool held)
{
    if (pressed || held)
        requests.reload = requests.any = true;
    return Ask<AIAction_AttackerWeaponReload>(pressed, held);
}

bool PlayerController::RequestedAnyUIAction() const
{
    return requests.any || requestedWeapon != GetSelectedWeapon();
}

// ---- Whether he may act

bool PlayerController::IsControlEnabled(int upperbodyAnim, int checks)
{
    // A kill shot blocks everything, whatever the checks ask for.
    if (finalKillShotActive || KillShotCameraCreator::Instance()->HasKillCamBeenTriggered())
        return false;
    const MissionInstance* mission = MissionManager::Current();
    if ((checks & Mission) && mission && mission->MissionEndRequested())
        return false;
    if ((checks & Tutorial) && !LessonServices::canAim())
        return false;
    if ((checks & Aim) && aimOverride.IsActive()) {
        // While the level aims for him, only a reload or a shot can be let through, and each needs
        // the override's leave; other animations are refused.
        const bool isAllowed = upperbodyAnim == AttackerAnimation::animID_Upperbody_Reload
                                   ? aimOverride.IsWeaponReloadAvailable()
                                   : upperbodyAnim == AttackerAnimation::animID_Upperbody_Fire && aimOverride.IsWeaponFireAvailable();
        if (!isAllowed)
            return false;
    }
    // During a cutscene this settles the answer alone, which is why it comes last.
    if ((checks & Cutscene) && CutsceneManager::IsPlaying())
        return CutsceneManager::Instance()->allowPlayerControl && CameraManager::Instance()->aimWeight > 0;
    return true;
}

bool PlayerController::IsMoveFireAvailable()
{
    const AIBrain* brain = GetAIBrain();
    const auto* path = brain ? GetSceneObject().GetComponent<AIPathBrain>() : nullptr;
    // Without a path he counts as standing. On one he may fire while nearly still, or if it allows
    // both.
    return brain && (!path || path->pathSpeed <= 0.001f || path->moveAndFire);
}

bool PlayerController::IsMoving()
{
    const Animator* animator = GetAnimator();
    return animator && animator->GetNumber(AnimationConstants::animVAR_BlendIdleMove) > 0;
}

bool PlayerController::IsInBreachMode()
{
    // The breach lasts beyond its animation, as long as enemies of it are left and its slow motion
    // still runs.
    return AttackerAnimation::IsFullbodyBreach(AttackerAnimation::GetStateID(GetAnimator(), AttackerAnimation::layerID_fullbody)) ||
           (BreachModeManager::Instance()->GetNumBreachEnemies() > 0 &&
            GameTimeManager::Instance()->TimeScale(GameTimeManager::slowMoBreachTimeContextID) < 1);
}

bool PlayerController::IsImmune()
{
    return killShotTaken || GameHUDManager::Instance()->missionEndHUD == MissionEndHUD::FinalScorecard;
}

// ---- His shots

std::optional<Ray> PlayerController::GetAimRay()
{
    const Camera* camera = GetMainCamera();
    return camera ? std::optional(camera->ScreenToRay(screenInfo.size / 2)) : std::nullopt;
}

bool PlayerController::DoAimRayCast(Vector3& from, Vector3& direction, RCHit& hit)
{
    WeaponController* weapon = GetWeapon();
    const std::optional<Ray> ray = weapon ? GetAimRay() : std::nullopt;
    // All three are filled even on failure, with zeros where there is no ray.
    from = ray ? ray->origin : Vector3();
    direction = ray ? ray->direction : Vector3();
    hit = {};
    HUD_ZoomSlider* slider = weapon ? GameHUDManager::Instance()->HUDZoomSlider() : nullptr;
    if (!ray || !weapon->TestFire(from, direction, hit) || !hit.collider) {
        // GetShotTargetPosition tells a hit by its collider, so a failed test must not leave one.
        hit.collider = nullptr;
        if (slider)
            slider->HideZoomDistance();
        return false;
    }
    const WeaponStats* stats = FindWeaponStats();
    if (slider && stats)
        slider->ShowZoomDistance(hit.distance, stats->shotRange < hit.distance);
    if (hit.aiBrain)
        hit.aiBrain->OnScopeOver(Time::frameCount, slider && slider->IsZoomed(), true);
    return true;
}

Vector3 PlayerController::GetShotTargetPosition(const RCHit& aimedAt)
{
    const std::optional<Ray> ray = GetAimRay();
    if (!ray)
        return {};
    // Where nothing was hit, a point far along the ray stands for the target, so the spread below
    // still has a distance to work on.
    const Vector3 target = aimedAt.collider ? aimedAt.point : ray->GetPoint(playerSettings->aimRaycastDistance);
    const WeaponController* weapon = GetWeapon();
    const WeaponTypeSettings* settings = weapon && weapon->GetWeaponStats() ? weapon->GetWeaponStats()->weaponTypeSettings.get() : nullptr;
    if (!settings)
        return target;
    Quaternion rotation;
    Vector3 direction;
    GetLookAtRotation(ray->origin, target, rotation, direction);
    const float around = Rand::RandomFloat(Zub::Math::TWOPI);
    // Any blend above 0 already counts as aiming through the sights.
    const float away = Rand::RandomFloat(sightsZoomBlend == 0 ? settings->shotAccuracyAngleNormal : settings->shotAccuracyAngleADS);
    // The axis lies across the line of fire in a random direction, so turning about it can send
    // the shot off to any side and keeps its distance: 1 degree at 100 metres is about 1.75
    // metres.
    const Vector3 axis = rotation * Vector3{std::cos(around), std::sin(around), 0};
    return ray->origin + Quaternion::AngleAxis(away, axis) * (target - ray->origin);
}

void PlayerController::GetLookAtRotation(Vector3 from, Vector3 to, Quaternion& rotation, Vector3& direction)
{
    direction = Normalize(to - from);
    rotation = Quaternion::FromTo(Vector3::forward, direction);
}

// ---- The kill camera

void PlayerController::OnProjectileCameraActive(bool active, Projectile* projectile, AIBrain* target)
{
    if (active && !target)
        MatchServices::matchLogged->Broadcast("matchLogged", "KillShotAnomaly OnProjectileCameraActive: active==true && target==null");
    finalKillShotActive = active;
    zoom.sightsAvailable = !active;
    const AIBrain* brain = GetAIBrain();
    const AIBrain* replica = target && target->replicaKey.Valid() && brain ? MatchServices::replicaBrain(brain->replicaKey) : nullptr;
    const bool isVictim = active && replica && (target == replica || target == brain); // He sees it through the eyes of the other one.
    SetReplicaRenderState(isVictim, isVictim);
    if (isVictim)
        ShowSkinParts({"BodyFP"}, false, false);
    else
        ShowFPArms(!active);
    SetWeaponRenderState(!isVictim);
    // Ending the camera stops here: killShotTaken and finalKillShotByPlayer stay as they were, so
    // he remains immune after a kill shot.
    if (!active)
        return;

    RestoreHealth();
    const std::shared_ptr<ProjectileCore> core = projectile ? projectile->GetProjectileCore() : nullptr;
    finalKillShotByPlayer = core && core->ownerType == WeaponOwner::Player;
    WeaponController* weapon = GetWeapon();
    if (finalKillShotByPlayer && !isVictim) {
        if (weapon && weapon->GetAltWeapon() && !weapon->GetAltFire())
            weapon = weapon->GetAltWeapon();
        if (weapon)
            weapon->OnTakeKillShot(true);
    } else if (core && core->ownerWeapon) {
        core->ownerWeapon->OnTakeKillShot(false);
    }
    if (MissionInstance* mission = MissionManager::Current())
        mission->objectives.SetObjectiveFailStateAvailable(false);
    killShotTaken = true;
}

void PlayerController::RestoreHealth()
{
    AIBrain* brain = GetAIBrain();
    if (!brain)
        return;
    // The mission gets his health first, as the reset would hide what he had left.
    if (MissionInstance* mission = MissionManager::Current())
        mission->plyHealthEnd = brain->GetHealth();
    brain->ResetHealth();
}

void PlayerController::OnBreachBegin()
{
    const AIBrain* brain = GetAIBrain();
    // Nothing happens for a player without a gadget action.
    if (auto* gadget = brain ? brain->FindAction<AIAction_AttackerGadget>() : nullptr)
        gadget->OnBreachBegin();
}

#include "world/player/PlayerController.described.h"
