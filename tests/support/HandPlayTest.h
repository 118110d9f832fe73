// HandPlayTest.h: missions with what a player has in his hands.
#pragma once

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "tests/support/MissionTest.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"

class HandPlayTest : public MissionTest
{
protected:
    static constexpr float frame = 1 / 30.f; ///< in seconds

    /// How he turns, by so many pixels, and fires in one frame.
    struct Means {
        std::function<void(Vector2)> turn;
        std::function<void(bool)> fire; ///< true as the frame begins, false as it ends
    };

    /// Plays until it's decided, as somebody who shoots whom he sees, a moment after he has seen him.
    static void Fight(const Means& means)
    {
        constexpr float reaction = 0.4f; // in seconds
        float seen = 0;
        for (float time = 0; time < 240 && !GetMission().MissionEndRequested(); time += frame) {
            const std::optional<Vector3> target = FindAim();
            seen = target ? seen + frame : 0;
            const std::optional<Vector2> way = target ? std::optional(GetWay(*target)) : std::nullopt;
            if (way)
                means.turn(*way);
            const bool shoots = way && std::hypot(way->x, way->y) < 6 && seen > reaction;
            if (shoots)
                means.fire(true);
            World::Frame(frame);
            if (shoots)
                means.fire(false);
        }
    }
    /// The chest nearest to the middle of his picture, of an enemy who isn't behind anything.
    static std::optional<Vector3> FindAim()
    {
        const Transform& eye = PlayerController::GetMainCamera()->GetTransform();
        std::optional<Vector3> best;
        float least = 180;
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList()) {
            if (!brain->GetSceneObject().IsActive() || brain->IsDead() || !brain->IsEnemy(true, false))
                continue;
            const Vector3 chest = brain->OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
            const Vector3 way = Normalize(chest - eye.GetPosition());
            const float angle = AngleBetween(eye.GetForward(), way);
            const auto hit = Physics::Cast({eye.GetPosition() + way * 2, way}, 100); // His own figure stands around his eye.
            if (angle < least && hit && hit->collider->GetSceneObject().GetComponentInParent<AIBrain>() == brain) {
                least = angle;
                best = chest;
            }
        }
        return best;
    }
    /// How far it is from the middle of his picture, in pixels.
    static Vector2 GetWay(Vector3 target)
    {
        const Vector3 place = PlayerController::GetMainCamera()->WorldToViewport(target);
        return place.z > 0 ? Vector2{(place.x - 0.5f) * 1280, (place.y - 0.5f) * 720} : Vector2{300, 0};
    }
    /// A part of it, as nobody turns at once.
    static Vector2 GetStep(Vector2 way) { return way * std::min(0.6f, 100 / std::max(std::hypot(way.x, way.y), 1.f)); }
    /// Those of the mouse.
    static Means ByMouse()
    {
        return {.turn = [](Vector2 way) { Input::Send(MouseMove{{}, GetStep(way)}); },
                .fire = [](bool begins) { Input::Send(KeyChange{KeyCode::Mouse0, begins}); }};
    }
};
