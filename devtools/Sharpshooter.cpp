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
    if (place.z <= 0) // Left and right are exchanged there.
        return {place.x < 0.5f ? 300.f : -300.f, 0};
    return {(place.x - 0.5f) * float(Screen::width), (place.y - 0.5f) * float(Screen::height)};
}

} // namespace

std::optional<Vector3> Sharpshooter::FindAim(const AIBrain& enemy, Vector3 eye) const
{
    constexpr Vector3 upToFace{0, 0.08f, 0}; // From where the head begins.

    const auto isInSight = [&](Vector3 place) {
        const Vector3 way = Normalize(place - eye);
        const auto hit = Physics::Cast({eye + way * 2, way}, 100); // His own figure stands around his eye.
        return hit && hit->collider->GetSceneObject().GetComponentInParent<AIBrain>() == &enemy;
    };
    CharController& figure = *enemy.OwnerChar();
    const Transform* chest = figure.GetAnimBone(AnimBoneID::Shoulders); // Not all have bones.
    const Transform* head = figure.GetAnimBone(AnimBoneID::Head);
    if (const Vector3 body = (chest ? *chest : enemy.GetTransform()).GetPosition(); !(atHeads && head) && isInSight(body))
        return body;
    if (head && isInSight(head->GetPosition() + upToFace))
        return head->GetPosition() + upToFace;
    return std::nullopt;
}

std::optional<Sharpshooter::Target> Sharpshooter::FindTarget() const
{
    const Camera* camera = PlayerController::GetMainCamera();
    if (!camera)
        return std::nullopt;
    const Transform& eye = camera->GetTransform();
    std::optional<Target> best;
    float least = 180;
    for (AIBrain* brain : AIBrainManager::Instance()->BrainList()) {
        if (!brain->GetSceneObject().IsActive() || brain->IsDead() || !brain->IsEnemy(true, false))
            continue;
        const std::optional<Vector3> aim = FindAim(*brain, eye.GetPosition());
        if (!aim)
            continue;
        const float angle = AngleBetween(eye.GetForward(), *aim - eye.GetPosition()) - (IsUrgent(*brain) ? 180.f : 0.f);
        if (angle < least) {
            least = angle;
            best = Target{.enemy = brain, .aim = *aim, .place = brain->GetTransform().GetPosition()};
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
    if (known && known->IsDead())
        known = nullptr; // Whoever comes next may have the same brain.
    if (!target)
        return {};
    const bool isSame = before && before->enemy == target->enemy && seconds > 0;
    seen = target->enemy == known ? seen + seconds : 0;
    known = target->enemy;
    const Camera& camera = *PlayerController::GetMainCamera();
    // Who rides past is somewhere else when the bullet comes.
    const Vector3 step = isSame ? target->place - before->place : Vector3::zero;
    const float flight = Distance(camera.GetTransform().GetPosition(), target->aim) / bulletSpeed;
    const Vector3 place = target->aim + step * (isSame ? flight / seconds : 0);
    const Vector2 way = GetWay(camera, place);
    const Vector2 drift = GetWay(camera, place + step) - way; // Until the picture is drawn.
    const Vector2 turn = way * 0.6f + drift;
    const bool isOnTarget = std::hypot(way.x, way.y) < 6 || IsOnCharge(camera.GetTransform());
    return {.turn = turn * std::min(1.f, fastest / std::max(std::hypot(turn.x, turn.y), 1.f)), .fires = isOnTarget && seen > reaction};
}
