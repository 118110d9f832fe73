/*
 * Checks transforms against numbers worked out by hand: the pose in the world, a change of parent
 * and the order among siblings. The fixture builds the same pair of parent and child for each
 * test. Within a test, a step often builds on the pose that the step before has left.
 */
#include "engine/Scene.h"
#include "engine/World.h"

namespace
{

void ExpectNear(Vector3 a, Vector3 b)
{
    EXPECT_LT(Distance(a, b), 1e-4f) << a.x << ' ' << a.y << ' ' << a.z;
}

class TransformTest : public testing::Test
{
protected:
    TransformTest()
    {
        World::Reset();
        parent = &SceneObject::Create("parent").GetTransform();
        child = &SceneObject::Create("child", parent).GetTransform();
        parent->SetLocalPosition({10, 0, 0});
        parent->SetLocalRotation(Quaternion::Euler(0, 90, 0)); // Forward is +x now.
        parent->SetLocalScale({2, 2, 2});
        child->SetLocalPosition({0, 0, 1});
    }

    Transform* parent;
    Transform* child;
};

TEST_F(TransformTest, WorldPoseFollowsTheParent)
{
    // The parent doubles the child's offset of {0, 0, 1} and turns it towards +x: 10 + 2 = 12.
    ExpectNear(child->GetPosition(), {12, 0, 0});
    ExpectNear(child->GetForward(), Vector3::right);
    parent->SetLocalPosition({20, 0, 0});
    ExpectNear(child->TransformPoint({0, 1, 0}), {22, 2, 0});
    child->SetPosition({20, 0, -4});
    // The child lies {0, 0, -4} from its parent, which is the parent's right; halved by the scale,
    // that is {2, 0, 0}.
    ExpectNear(child->GetLocalPosition(), {2, 0, 0});
    child->LookAt({20, 0, 0});
    ExpectNear(child->GetForward(), Vector3::forward);
    ExpectNear(child->GetLocalRotation() * Vector3::forward, {-1, 0, 0});
}

TEST_F(TransformTest, MovingToAnotherParentKeepsTheWorldOrTheLocalPose)
{
    child->SetParent(nullptr);
    ExpectNear(child->GetLocalPosition(), {12, 0, 0});
    ExpectNear(child->GetLocalScale(), {2, 2, 2});
    child->SetParent(parent);
    ExpectNear(child->GetLocalPosition(), {0, 0, 1});
    // With false the local pose stays, so {0, 0, 1} now counts from the world's origin.
    child->SetParent(nullptr, false);
    ExpectNear(child->GetPosition(), {0, 0, 1});
}

TEST_F(TransformTest, SiblingsKeepTheirOrder)
{
    Transform* second = &SceneObject::Create("second", parent).GetTransform();
    Transform* third = &SceneObject::Create("third", parent).GetTransform();
    third->SetSiblingIndex(0);
    EXPECT_EQ(child->GetSiblingIndex(), 1);
    // An index beyond the end means the last place.
    child->SetSiblingIndex(99);
    EXPECT_TRUE(std::ranges::equal(parent->GetChildren(), std::array{third, second, child}));
    third->SetParent(nullptr);
    EXPECT_TRUE(std::ranges::equal(Scene::GetActive().GetRoots(), std::array{parent, third}));
    // A transform can't go below its own child; the refused call leaves the tree as it was.
    EXPECT_THROW(parent->SetParent(child), std::invalid_argument);
    EXPECT_TRUE(child->IsChildOf(parent));
}

} // namespace
