// How a brain and the animations of its figure work together.
#include "ai/body/BrainBody.h"
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/character/BrainOverrides.h"
#include "ai/vehicles/AIAction_Passenger.h"
#include "content/GameAssetManager.h"
#include "engine/Log.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/AnimatorController.h"
#include "engine/sound/Sound.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/WeaponController.h"

// ---- Its animator

void AIBrain::SetAnimController(AnimatorController* controller)
{
    // Null or the controller already in use changes nothing, but PostAnimSetup still runs and sets
    // the animator's values again.
    if (controller && controller != body->animController) {
        body->previousAnimController = std::exchange(body->animController, controller);
        if (Animator* animator = OwnerAnim()) {
            animator->SetController(controller);
            // GetAnimFloat looks parameters up in this list, so it has to be renewed with the
            // controller.
            body->animParameters = animator->GetParameters();
        }
    }
    PostAnimSetup();
}

void AIBrain::PostAnimSetup()
{
    Animator* animator = OwnerAnim();
    if (!animator)
        return;
    animator->SetFlag(AnimationConstants::animVAR_UseStopAnims);
    const AIBrainStatus* status = BrainStatus();
    animator->SetNumber(AnimationConstants::animVAR_Alerted, status && status->IsAlert() ? 1.f : 0.f);
    // The actions come after the brain's own values, so they can overwrite them.
    ForEachAction([](AIAction& action) { action.PostAnimSetup(); });

    const auto* changed = CastTo<AnimatorOverrideController>(animator->GetController());
    if (!changed || changed->GetOverrides().empty())
        return;
    body->stopAnimRemaps.clear();
    body->stopAnimHashToName.clear();
    // Notes the name of a clip under its hash, so that a hash can be turned back into a name. Of
    // two clips with one hash, the first stays.
    const auto note = [this](const AnimationClip& clip) {
        const std::int32_t hash = Animator::HashOf(clip.GetName());
        body->stopAnimHashToName.try_emplace(hash, clip.GetName());
        return hash;
    };
    for (const AnimatorOverrideController::Override& each : changed->GetOverrides()) {
        if (!each.original)
            continue;
        const std::int32_t original = note(*each.original);
        // If "Stop_L" is replaced by "Rifle_Stop_L", the hash of the first leads to the hash of
        // the second, and both names are noted. A clip without a replacement leads to itself.
        body->stopAnimRemaps.try_emplace(original, each.replacement ? note(*each.replacement) : original);
    }
}

bool AIBrain::SetAnimController_Raw(std::string_view controller)
{
    // An empty name or one that finds nothing gives false and leaves the controller as it was. A
    // controller that is already in use gives true.
    AnimatorController* found = controller.empty() ? nullptr : GameAssetManager::Instance()->AnimController(controller);
    if (found)
        SetAnimController(found);
    return found;
}

bool AIBrain::SetAnimController(std::string_view controller)
{
    // The name is translated for the weapon in hand, so the same name can lead to another
    // controller after a change of weapon.
    return !controller.empty() && SetAnimController_Raw(GetAnimControllerNameByWeaponType(controller));
}

bool AIBrain::SetAnimController()
{
    std::string wanted;
    // Each name found overwrites the one before, so the last action that has one wins.
    ForEachAction([&](AIAction& action) {
        if (std::string name = action.GetOverrideAnim(); !name.empty())
            wanted = std::move(name);
    });
    // For the set "Guard" it tries "GuardB" and then "Guard". A name from an action has no such
    // second try.
    return wanted.empty() ? SetAnimController(overrides->animSet + "B") || SetAnimController(overrides->animSet)
                          : SetAnimController(wanted);
}

std::string AIBrain::GetAnimControllerNameByWeaponType(std::string_view controller) const
{
    const WeaponController* weapon = GetWeapon();
    if (!weapon)
        return std::string(controller);
    WeaponOwner owner = WeaponOwner::Enemy;
    // The prefix is checked first, so a menu figure counts as UI even if its marker is a player's.
    if (controller.starts_with("EnemyUI"))
        owner = WeaponOwner::UI;
    else if (!isEnemy && std::dynamic_pointer_cast<SMk_Player>(MarkUpSpawner()))
        owner = WeaponOwner::Player;
    const std::string name = weapon->GetAnimSetName(owner, controller);
    // If the weapon has no set for this owner, the name stays as it was given.
    return name.empty() ? std::string(controller) : name;
}

void AIBrain::ReturnToPreviousAnimController()
{
    // Just notes the request; the animator keeps its controller during this call. After a change
    // from A to B, the request is for A.
    body->requestedAnimController = body->previousAnimController;
}

float AIBrain::GetAnimFloat(std::int32_t parameter, float otherwise)
{
    const Animator* animator = OwnerAnim();
    // A parameter that the controller doesn't have gives the fallback, without the animator being
    // asked for it.
    const bool hasIt = animator && std::ranges::find(body->animParameters, parameter) != body->animParameters.end();
    return hasIt ? animator->GetNumber(parameter) : otherwise;
}

std::string AIBrain::GetAnimationValues()
{
    struct Part {
        std::string_view heading;
        std::vector<std::string_view> parameters;
    };
    static const std::array<Part, 4> parts{{
        {"ALERT", {"alerted"}},
        {"TURNING & AIMING", {"awakeTurn", "CurveAimWeight", "aimWeight", "turnMult", "turnMultiplier"}},
        {"BLEND", {"blendToTarget", "blendWalkRun", "moveBlend", "walkSprint"}},
        {"START STOP", {"setOffAngle", "startStopAngle"}},
    }};
    std::string text = "<color=cyan>ANIMATION VALUES</color>\n";
    for (const Part& part : parts) {
        text += fmt::format("<color=cyan>{}</color>\n", part.heading);
        // A parameter that the current controller lacks is shown as 0.000, like one that is really
        // 0.
        for (const std::string_view parameter : part.parameters)
            text += fmt::format("{}: <color=white>{:.3f}</color>\n", parameter, GetAnimFloat(Animator::HashOf(parameter), 0));
    }
    return text;
}

// ---- How it moves

void AIBrain::SetAnimatorMovement(Vector3 movement, Quaternion rotation)
{
    // Setting applyAnimatorMovement to false drops the movement of one call. The exchange switches
    // it on again for the next, and the speed is 0 for the dropped one.
    const bool applies = std::exchange(applyAnimatorMovement, true);
    body->vAnimMovement = applies ? movement : Vector3();
    body->qAnimRotation = applies ? rotation : Quaternion::identity;
    body->animMovementSpeed = Length(body->vAnimMovement);
}

float AIBrain::AnimMovementSpeed() const
{
    return body->animMovementSpeed;
}

void AIBrain::SetAnimMovementScale(float scale)
{
    // Zero and negative scales become 1, so this can't be used to stop the figure or send it
    // backwards.
    body->animMovementScale = scale > 0 ? scale : 1;
}

void AIBrain::ApplyAnimPlaceAnimMovement(float scale)
{
    Transform& place = GetTransform();
    // Multiplied from the right, the turn is about the figure's own axes. The movement below is
    // added as it is, without being turned by the figure's rotation. The scales apply to it and
    // not to the turn: 1.5 and 2 make it three times as far.
    place.SetRotation(place.GetRotation() * body->qAnimRotation);
    place.SetPosition(place.GetPosition() + body->vAnimMovement * (body->animMovementScale * scale));
}

// ---- What its clips tell

void AIBrain::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    if (!IsDead() || MaxHealth() <= 0) // The blow of a dead one may go on in his clip. Who never had health can't die.
        ForEachAction([event](AIAction& action) { action.OnAnimEvent_AIBrainHandler(event); });
}

void AIBrain::OnAnimEvent_MessageRelay(std::string_view message)
{
    if (message.empty())
        return;
    // The actions hear the message first, while the figure is still attached and before it goes
    // limp.
    ForEachAction([message](AIAction& action) { action.OnAnimEvent_MessageRelay(message); });
    if (message == "unparent")
        AnimEventUnparentBrain();
    else if (message == "ragdoll")
        AnimEventRagdollMe();
}

bool AIBrain::AnimEventUnparentBrain()
{
    // The brain is detached before its marker and its passenger action are told, so both find it
    // already free.
    UnparentBrain(true, 0, false);
    SendToMarkUp("DECAMP");
    if (auto* passenger = FindAction<AIAction_Passenger>())
        passenger->DecampMe(false);
    return true;
}

void AIBrain::AnimEventPlaySound(std::string_view sound)
{
    // "Enemy/Grunt_Death" with the remap "Heavy" is "Enemy/Heavy_Death".
    const std::size_t slash = sound.find_first_of("/_");
    // Exactly two separators make three parts. "Grunt_Death" has one and "Enemy/Grunt_Death_02"
    // has three, so both are played as they are. Without any separator both searches find nothing
    // and are equal, which counts as no match too.
    const std::size_t last = sound.find_last_of("/_");
    const bool hasThreeParts = slash != last && sound.find_first_of("/_", slash + 1) == last;
    if (remapBrainAudio.empty() || !hasThreeParts)
        Sound::Play(sound, &GetSceneObject());
    else
        Sound::Play(fmt::format("{}/{}_{}", sound.substr(0, slash), remapBrainAudio, sound.substr(last + 1)), &GetSceneObject());
}

void AIBrain::SendAnimationStateMessage(std::string_view message, bool entered)
{
    ForEachAction([=](AIAction& action) { action.ReceiveAnimationStateMessage(message, entered); });
}
