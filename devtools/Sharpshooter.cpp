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

} // namespace

std::optional<Vector3> Sharpshooter::FindTarget() const
{
    constexpr Vector3 upToFace{0, 0.08f, 0}; // From where the head begins.

    const Camera* camera = PlayerController::GetMainCamera();
    if (!camera)
        return std::nullopt;
    const Transform& eye = camera->GetTransform();
    std::optional<Vector3> best;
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
            best = aim;
        }
    }
    return best;
}

Sharpshooter::Aim Sharpshooter::Look(float seconds)
{
    constexpr float fastest = 100; // In pixels, as nobody turns at once.

    const std::optional<Vector3> target = FindTarget();
    seen = target ? seen + seconds : 0;
    if (!target)
        return {};
    const Camera& camera = *PlayerController::GetMainCamera();
    const Vector3 place = camera.WorldToViewport(*target);
    const Vector2 way =
        place.z > 0 ? Vector2{(place.x - 0.5f) * float(Screen::width), (place.y - 0.5f) * float(Screen::height)} : Vector2{300, 0};
    const float distance = std::hypot(way.x, way.y);
    const bool isOnTarget = distance < 6 || IsOnCharge(camera.GetTransform());
    return {.turn = way * std::min(0.6f, fastest / std::max(distance, 1.f)), .fires = isOnTarget && seen > reaction};
}
