#include "devtools/Sharpshooter.h"

#include "ai/bosses/AIAction_BasicCharge.h"
#include "ai/bosses/AIAction_SuicideBomber.h"
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"

namespace
{

/// What would blow up beside the player.
bool IsUrgent(const AIBrain& brain)
{
    return brain.FindActionOfKind<AIAction_BasicCharge>() || brain.FindActionOfKind<AIAction_SuicideBomber>();
}

/// Whether the middle of the picture lies on what comes flying. That is too fast to be aimed at exactly, but large.
bool IsOnCharge(const Transform& eye)
{
    const auto hit = Physics::Cast({eye.GetPosition() + eye.GetForward() * 2, eye.GetForward()}, 100);
    const AIBrain* brain = hit ? hit->collider->GetSceneObject().GetComponentInParent<AIBrain>() : nullptr;
    return brain && !brain->IsDead() && brain->FindActionOfKind<AIAction_BasicCharge>();
}

/// Where that is in the picture, in pixels from its middle.
Vector2 GetWay(const Camera& camera, Vector3 target)
{
    const Vector3 place = camera.WorldToViewport(target);
    return place.z > 0 ? Vector2{(place.x - 0.5f) * float(Screen::width), (place.y - 0.5f) * float(Screen::height)} : Vector2{300, 0};
}

} // namespace

std::optional<Sharpshooter::Target> Sharpshooter::FindTarget() const
{
    constexpr Vector3 upToFace{0, 0.08f, 0}; // From where the head begins.

    const Camera* camera = PlayerController::GetMainCamera();
    if (!camera)
        return std::nullopt;
    const Transform& eye = camera->GetTransform();
    std::optional<Target> best;
    float least = 180;
    for (AIBrain* brain : AIBrainManager::Instance()->BrainList()) {
        if (!brain->GetSceneObject().IsActive() || brain->IsDead() || !brain->IsEnemy(true, false))
            continue;
        CharController& figure = *brain->OwnerChar();
        const Transform* bone = figure.GetAnimBone(atHeads ? AnimBoneID::Head : AnimBoneID::Shoulders); // Not all have bones.
        const Vector3 aim = bone ? bone->GetPosition() + (atHeads ? upToFace : Vector3::zero) : brain->GetTransform().GetPosition();
        const Vector3 way = Normalize(aim - eye.GetPosition());
        const float angle = AngleBetween(eye.GetForward(), way) - (IsUrgent(*brain) ? 180.f : 0.f);
        const auto hit = Physics::Cast({eye.GetPosition() + way * 2, way}, 100); // His own figure stands around his eye.
        if (angle < least && hit && hit->collider->GetSceneObject().GetComponentInParent<AIBrain>() == brain) {
            least = angle;
            best = Target{brain, aim};
        }
    }
    return best;
}

Sharpshooter::Aim Sharpshooter::Look(float seconds)
{
    constexpr float fastest = 100;     // In pixels, as nobody turns at once.
    constexpr float bulletSpeed = 350; // In metres per second, as most bullets have it.

    const std::optional<Target> target = FindTarget();
    const std::optional<Target> before = std::exchange(last, target);
    const bool isSame = target && before && before->enemy == target->enemy && seconds > 0;
    seen = isSame ? seen + seconds : 0;
    if (!target)
        return {};
    const Camera& camera = *PlayerController::GetMainCamera();
    // Who rides past is somewhere else when the bullet comes.
    const Vector3 step = isSame ? target->place - before->place : Vector3::zero;
    const float flight = Distance(camera.GetTransform().GetPosition(), target->place) / bulletSpeed;
    const Vector3 place = target->place + step * (isSame ? flight / seconds : 0);
    const Vector2 way = GetWay(camera, place);
    const Vector2 drift = GetWay(camera, place + step) - way; // Until the picture is drawn.
    const float distance = std::hypot(way.x, way.y);
    const bool isOnTarget = distance < 6 || IsOnCharge(camera.GetTransform());
    return {.turn = way * std::min(0.6f, fastest / std::max(distance, 1.f)) + drift, .fires = isOnTarget && seen > reaction};
}
