#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "tests/support/MissionTest.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"

namespace
{

/// The first mission with nothing but the mouse, as a player has it.
class MissionByHandTest : public MissionTest
{
protected:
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
    /// Whether it's in the middle of his picture.
    static bool TurnTo(Vector3 target)
    {
        const Vector3 place = PlayerController::GetMainCamera()->WorldToViewport(target);
        const Vector2 way = place.z > 0 ? Vector2{(place.x - 0.5f) * 1280, (place.y - 0.5f) * 720} : Vector2{300, 0};
        const float length = std::hypot(way.x, way.y);
        Input::Send(MouseMove{{}, way * std::min(0.6f, 100 / std::max(length, 1.f))});
        return length < 6;
    }
};

TEST_F(MissionByHandTest, WhoShootsWhomHeSeesWins)
{
    ASSERT_TRUE(Play());
    constexpr float frame = 1 / 30.f, reaction = 0.4f; // in seconds
    float seen = 0;
    for (float time = 0; time < 240 && !GetMission().MissionEndRequested(); time += frame) {
        const std::optional<Vector3> target = FindAim();
        seen = target ? seen + frame : 0;
        const bool shoots = target && TurnTo(*target) && seen > reaction;
        if (shoots)
            Input::Send(KeyChange{KeyCode::Mouse0, true});
        World::Frame(frame);
        if (shoots)
            Input::Send(KeyChange{KeyCode::Mouse0, false});
    }
    EXPECT_TRUE(GetMission().missionSuccess) << GetMission().numKills;
    EXPECT_TRUE(LeaveResult().starts_with("Mission complete"));
}

} // namespace
