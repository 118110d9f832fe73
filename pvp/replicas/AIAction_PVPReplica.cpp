/*
 * Lets a figure stand in for a player whose actions arrive as messages. The OnDeserialize methods
 * store or apply what has arrived, and BrainUpdate turns the stored part into aim, name and glint.
 * The aim goes through lookTarget, which ChooseTarget may replace with the opposing figure's head
 * or a point near one of its bones, unless a kill has fixed it. Figure and Weapon give null while
 * there is no brain or character, and most steps then do nothing. InitialiseAction registers the
 * figure and Leave takes it back.
 */
#include "pvp/replicas/AIAction_PVPReplica.h"

#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/ReplicaManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/UIPalette.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponEffects.h"

namespace
{

const AIActionRegistration<AIAction_PVPReplica> replica("player_pvpreplica");

bool IsKillCameraShowing()
{
    return CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile);
}

} // namespace

// ---- Its life

void AIAction_PVPReplica::InitialiseAction()
{
    AIBrain& brain = OwnerBrain();
    brain.weaponOwnerType = WeaponOwner::Player;
    // A figure for which this gives more than 0 begins inactive, until OnDeserializeRenderState is
    // called with true.
    if (ReplicaManager::Instance()->RegisterReplica(brain.replicaKey, AsReplica()) > 0)
        brain.spawnActive = false;
    nextGlintTime = Time::RealtimeSinceStart();
}

void AIAction_PVPReplica::PostCharacterSetup()
{
    constexpr float distance = 10; // in metres
    // Gives UpdateLook something to aim at before the first message: with the root at 0 m and the
    // head at 1.7 m, a point 10 m ahead at a height of 0.85 m.
    if (CharController* figure = Figure())
        lookTarget = (figure->GetGameRootPos() + figure->GetHeadPos()) / 2 + figure->GetTransform().GetForward() * distance;
}

void AIAction_PVPReplica::Leave()
{
    // The layers are put back first, because this walks the two lists that are cleared next.
    SetCollidersShown(true);
    colliders.clear();
    colliderLayers.clear();
    if (ReplicaManager* manager = ReplicaManager::NullableInstance())
        manager->RemoveReplica(*this);
}

CharController* AIAction_PVPReplica::Figure() const
{
    return HasBrain() ? OwnerBrain().OwnerChar() : nullptr;
}

WeaponController* AIAction_PVPReplica::Weapon() const
{
    const CharController* figure = Figure();
    return figure ? figure->GetWeapon() : nullptr;
}

const std::vector<Ref<WeaponController>>* AIAction_PVPReplica::Weapons() const
{
    const CharController* figure = Figure();
    return figure ? &figure->Weapons() : nullptr;
}

std::shared_ptr<IPVPReplica> AIAction_PVPReplica::AsReplica()
{
    return std::static_pointer_cast<AIAction_PVPReplica>(shared_from_this());
}

bool AIAction_PVPReplica::IsDead() const
{
    return !HasBrain() || OwnerBrain().IsDead();
}

void AIAction_PVPReplica::BrainUpdate()
{
    UpdateLook();
    UpdateTaggingID();
    UpdateGlint();
}

// ---- Where it aims

void AIAction_PVPReplica::OnDeserializeLook(Vector2 look)
{
    constexpr float distance = 200; // in metres
    // Rounded to hundredths, so that angles such as 0.004 count as zero, which stands for no look
    // at all.
    const auto round = [](float angle) { return std::round(angle * 100) / 100; };
    const Vector2 rounded{round(look.x), round(look.y)};
    if (rounded == Vector2::zero || !HasBrain()) // Nobody has told it yet.
        return;
    lookTarget = OwnerBrain().GetTransform().GetPosition() + Quaternion::Euler(rounded.x, rounded.y, 0) * (Vector3::forward * distance);
    // Allows ChooseTarget one new point for this message.
    isLookNew = true;
}

// Without force the target is stored for the next update. With it the figure turns, poses and aims
// within this call, so that it can fire straight afterwards.
void AIAction_PVPReplica::OnDeserializeTargetPosition(Vector3 position, bool force)
{
    constexpr float longestBlend = 0.5f; // In seconds, until his arms hold the weapon.
    lookTarget = position;
    CharController* figure = force ? Figure() : nullptr;
    if (!figure)
        return;
    AIBrain& brain = OwnerBrain();
    const Vector3 way = position - brain.GetTransform().GetPosition();
    // The height is left out to keep the body upright. A target straight above or below leaves no
    // direction to turn to, so the rotation stays.
    if (const Vector3 ahead{way.x, 0, way.z}; ahead != Vector3::zero)
        brain.GetTransform().SetRotation(Quaternion::LookRotation(ahead));
    if (Animator* animator = figure->GetAnimator())
        animator->Advance(longestBlend);
    UpdateLook();
}

void AIAction_PVPReplica::OnDeserializePosition(Vector3 position)
{
    if (CharController* figure = Figure())
        figure->GetTransform().SetPosition(position);
}

void AIAction_PVPReplica::OnDeserializeRotation(Vector3 angles)
{
    if (CharController* figure = Figure())
        figure->GetTransform().SetRotation(Quaternion::Euler(angles));
}

void AIAction_PVPReplica::UpdateLook()
{
    constexpr float rate = 0.4f, turnSpeed = 90; // The second in degrees a second.
    AIBrain& brain = OwnerBrain();
    // During the final kill shot the figure holds the point it already looks at, and new targets
    // wait. Zero means that it has no such point yet.
    if (PlayerController::finalKillShotActive && brain.GetLookAtPosition() != Vector3::zero) {
        brain.SetLookAt(brain.GetLookAtPosition(), 1);
        return;
    }
    // The choice is stored back, so it remains the target until something replaces it.
    lookTarget = ChooseTarget();
    if (brain.IsDead())
        return;
    brain.AdjustAimToTargetPoint(lookTarget, 1, rate, false, false);
    brain.AdjustFacingToTargetPoint(lookTarget, turnSpeed);
}

CharController* AIAction_PVPReplica::FindOpposite() const
{
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    const int seat = match ? match->PVPSearch()->FindSeat(OwnerBrain().replicaKey) : -1;
    // Seats face each other in pairs: 0 ^ 1 is 1, and 1 ^ 1 is 0. The check for -1 covers both a
    // missing match and a key without a seat, so the match isn't touched when it is null.
    const MetaPvPProfile* opposite = seat < 0 ? nullptr : match->PVPSearch()->Seat(seat ^ 1);
    const IPVPReplica* shown = opposite ? ReplicaManager::Instance()->ReplicaInterface(opposite->ReplicaKey()) : nullptr;
    const AIBrain* brain = shown ? shown->Brain() : nullptr;
    return brain ? brain->OwnerChar() : nullptr;
}

/// The player sees that he is aimed at, however the angles are.
Vector3 AIAction_PVPReplica::ChooseTarget()
{
    using enum AnimBoneID;
    constexpr float miss = 15; // in metres
    // A kill shot's target goes before everything else and stays in force from update to update.
    if (overrideTargetPos)
        return *overrideTargetPos;
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    const bool isVehicle = match && match->Definition()->IsVehicle();
    // Outside vehicle matches a point is drawn once for a new look; otherwise the aim would jump
    // at every update. In a vehicle match the flag isn't consumed, as the head is followed
    // continuously.
    if (!match || (!isVehicle && !std::exchange(isLookNew, false)))
        return lookTarget;
    CharController* opposite = FindOpposite();
    if (!opposite)
        return lookTarget;
    if (isVehicle)
        return opposite->GetHeadPos();
    if (boneLot.empty())
        boneLot = {Root, Spine, CameraProp, RightHand, LeftHand, RightProp, LeftProp, RightFoot, LeftFoot, Head};
    // Drawn without putting back: all ten bones come up once before the lot is filled again. The
    // index must stay below the size, so this relies on RandomInt excluding its upper bound.
    const auto drawn = boneLot.begin() + Rand::RandomInt(static_cast<std::int32_t>(boneLot.size()));
    const Transform* bone = opposite->GetAnimBone(*drawn);
    boneLot.erase(drawn);
    const Transform* camera = CameraManager::Instance()->GetCameraTransform(CameraManager::cameraMainGame);
    const Quaternion seen = camera ? camera->GetRotation() : Quaternion();
    const Vector3 aside = Inverse(seen * Quaternion::Euler(0, 0, Rand::RandomFloat(360))) * Vector3::forward;
    return (bone ? bone->GetPosition() : opposite->GetHeadPos()) + aside * miss;
}

// ---- What shows of it

void AIAction_PVPReplica::OnDeserializeRenderState(bool state)
{
    CharController* figure = Figure();
    if (!figure)
        return;
    SceneObject& object = figure->GetSceneObject();
    figure->SetSkinAndWeaponRenderState(state, state, true);
    // Hiding doesn't make the object inactive; it takes away its rendering and moves its colliders
    // to another layer.
    if (state)
        object.SetActive(true);
    // Gathered at the first call, before a layer has been changed. Gathering them again while
    // hidden would record the ignored layer as their own.
    if (colliders.empty())
        for (Collider* collider : object.GetComponentsInChildren<Collider>(true)) {
            colliders.emplace_back(collider);
            colliderLayers.push_back(collider->GetSceneObject().GetLayer());
        }
    SetCollidersShown(state);
}

void AIAction_PVPReplica::SetCollidersShown(bool shown)
{
    constexpr int ignoredByShots = 2; // The layer.
    for (std::size_t i = 0; i < colliders.size(); ++i)
        if (colliders[i])
            colliders[i]->GetSceneObject().SetLayer(shown ? colliderLayers[i] : ignoredByShots);
}

void AIAction_PVPReplica::OnDeserializeWeaponSwitch(int weapon)
{
    if (CharController* figure = Figure())
        figure->WeaponSwitch(weapon, false, true, 0);
}

void AIAction_PVPReplica::ShowTaggingID(std::string_view text, float seconds)
{
    taggingIDText = text;
    taggingIDTime = seconds;
}

void AIAction_PVPReplica::UpdateTaggingID()
{
    // A time below zero means that there is no name to show. The test comes before the
    // subtraction, so the name is still shown in the update in which the time runs out.
    if (taggingIDTime < 0)
        return;
    // Unscaled, so that slow motion doesn't lengthen the time the name is shown.
    taggingIDTime -= Time::unscaledDelta;
    GameHUDManager::Instance()->ShowEnemyName(OwnerBrain(), taggingIDText,
                                              IsKillCameraShowing() ? CameraManager::Instance()->GetCamera(CameraManager::cameraProjectile)
                                                                    : nullptr);
}

void AIAction_PVPReplica::UpdateGlint()
{
    constexpr float beforeSights = 0.45f; // in metres
    const double now = Time::RealtimeSinceStart();
    if (!isScopeZoomed || IsKillCameraShowing()) {
        // Kept at the present while the scope is down, so the first glint comes at the next update
        // after zooming in. Later ones follow after 1.5 to 4.5 s.
        nextGlintTime = now;
        return;
    }
    if (now < nextGlintTime)
        return;
    nextGlintTime = now + Rand::RandomInt(1500, 4500) / 1000.0;
    const WeaponController* weapon = Weapon();
    SceneObject* glint = weapon ? WeaponEffects::CreateVFX("PF_PVP_Glint", {}, weapon->weaponTipLocator) : nullptr;
    if (!glint)
        return;
    if (weapon->sightsLocator)
        glint->GetTransform().SetParent(weapon->sightsLocator);
    // Set last, as it is relative to the parent, which the step before may have changed from the
    // muzzle to the sights.
    glint->GetTransform().SetLocalPosition({0, 0, beforeSights});
}

// ---- Shots

void AIAction_PVPReplica::OnDeserializeShotsReceived(std::span<const MetaPvPShot> shots)
{
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    for (const MetaPvPShot& shot : shots) {
        // Asked again for each shot, as handling the one before may have cost the figure its
        // brain.
        if (!HasBrain())
            return;
        if (shot.type == MetaPvPShotType::Kill)
            OnShotKill(shot);
        else if (shot.type == MetaPvPShotType::Miss)
            OnShotMiss(match ? match->ProfilePosition(shot.shooterSeat).value_or(Vector3()) : Vector3());
        else if (shot.type == MetaPvPShotType::Hit)
            OnShotHit(shot);
    }
}

void AIAction_PVPReplica::OnDeserializeShotsTaken(std::span<const MetaPvPShot> shots)
{
    for (const MetaPvPShot& shot : shots)
        if (shot.type == MetaPvPShotType::Kill && HasBrain())
            OnTakeShotKill(shot);
}

Transform* AIAction_PVPReplica::FindBone(AIBrain& brain, int boneID, AnimBoneID otherwise)
{
    CharController* figure = brain.OwnerChar();
    const CharacterSkinInstance* skin = brain.GetSkin();
    Transform* bone = skin ? skin->BoneTransform(boneID) : nullptr;
    // The skin's own bone comes first and the given one stands in for it. The result can still be
    // null, so callers have to check it.
    return bone || !figure ? bone : figure->GetAnimBone(otherwise);
}

void AIAction_PVPReplica::OnTakeShotKill(const MetaPvPShot& shot)
{
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    const MetaPvPProfile* shooter = match ? match->PVPSearch()->Seat(shot.shooterSeat) : nullptr;
    const MetaPvPProfile* victim = match ? match->PVPSearch()->Seat(shot.targetSeat) : nullptr;
    // The player's own kill shot is left out: this turns a figure that stands for somebody else.
    if (!shooter || !victim || shooter->IsMe())
        return;
    const IPVPReplica* target = ReplicaManager::Instance()->ReplicaInterface(victim->ReplicaKey());
    AIBrain* brain = target ? target->Brain() : nullptr;
    // The bone's position is taken once, so the aim stays at that point even if the victim moves
    // on.
    if (const Transform* bone = brain ? FindBone(*brain, shot.GetData().boneID, AnimBoneID::Head) : nullptr)
        SetOverrideTargetPos(bone->GetPosition());
}

#include "pvp/replicas/AIAction_PVPReplica.described.h"
