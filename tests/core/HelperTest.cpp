#include "core/Helper.h"

#include "core/DelayedChildEnable.h"
#include "core/EnableGameobject.h"
#include "core/ScratchList.h"
#include "core/State.h"
#include "engine/Time.h"
#include "engine/World.h"

namespace
{

/// root
///   hidden (inactive)
///     door, with an EnableGameobject
///   door
class HelperTest : public testing::Test
{
protected:
    HelperTest()
    {
        World::Reset();
        root = &SceneObject::Create("root");
        hidden = &SceneObject::Create("hidden", &root->GetTransform());
        hidden->SetActive(false);
        hiddenDoor = &SceneObject::Create("door", &hidden->GetTransform());
        hiddenDoor->AddComponent<EnableGameobject>();
        door = &SceneObject::Create("door", &root->GetTransform());
    }

    SceneObject* root;
    SceneObject* hidden;
    SceneObject* hiddenDoor;
    SceneObject* door;
};

} // namespace

TEST_F(HelperTest, FindsTheFirstOfThatNameAtOrBelowTheObject)
{
    EXPECT_EQ(Helper::FindInChildren(root, "root"), root);
    EXPECT_EQ(Helper::FindInChildren(root, "door"), hiddenDoor);
    EXPECT_EQ(Helper::FindInChildren(&root->GetTransform(), "Door"), nullptr);
    EXPECT_EQ(Helper::FindInChildren(static_cast<SceneObject*>(nullptr), "door"), nullptr);

    door->AddComponent<DelayedChildEnable>();
    EXPECT_EQ(Helper::FindInChildren<DelayedChildEnable>(root, "door"), door->GetComponent<DelayedChildEnable>());
    EXPECT_EQ(Helper::FindInChildren<EnableGameobject>(root, "hidden"), nullptr);
    EXPECT_EQ(Helper::FindAllInChildren<Transform>(root, "door"), (std::vector{&hiddenDoor->GetTransform(), &door->GetTransform()}));
}

TEST_F(HelperTest, ScratchListsTakeComponents)
{
    const ScratchList<Component*> own = GetComponents<Component>(*hiddenDoor);
    EXPECT_TRUE(std::ranges::equal(own, hiddenDoor->GetComponents()));
    EXPECT_EQ(GetComponentsInChildren<Transform>(*root).size(), 2u);
    EXPECT_EQ(GetComponentsInChildren<Transform>(*root, true).size(), 4u);
}

TEST_F(HelperTest, FindsLoadedObjectsWhereverTheyAre)
{
    SceneObject& original = SceneObject::CreateTemplate("original");
    original.SetTag("enemy");
    hiddenDoor->SetTag("enemy");
    EXPECT_EQ(Helper::FindIncludingInactive("original"), &original);
    EXPECT_EQ(Helper::FindIncludingInactive("other"), nullptr);
    EXPECT_EQ(Helper::FindAllTagIncludingInactive("enemy"), (std::vector{hiddenDoor, &original}));
}

TEST_F(HelperTest, SetsTheLayersOfABranch)
{
    hidden->SetLayer(8);
    Helper::SetLayer(*root, 5, 8, true);
    EXPECT_EQ(hidden->GetLayer(), 8);
    EXPECT_EQ(hiddenDoor->GetLayer(), 5);
    Helper::SetLayer(*root, Layers::ZubUI_Overlay, false);
    EXPECT_EQ(root->GetLayer(), 12);
    EXPECT_EQ(door->GetLayer(), 5);
    Helper::SetLayer(*root, 3, true);
    EXPECT_EQ(hidden->GetLayer(), 3);
}

TEST_F(HelperTest, ChangesTheChildren)
{
    Helper::SetChildrenActive(root->GetTransform(), false);
    EXPECT_FALSE(door->IsActiveSelf());
    EXPECT_TRUE(hiddenDoor->IsActiveSelf());

    door->GetTransform().SetLocalPosition({1, 0, 0});
    hidden->GetTransform().SetLocalPosition({0, 2, 0});
    Helper::SetParentLocal(*door, &hidden->GetTransform());
    EXPECT_EQ(door->GetTransform().GetPosition(), Vector3(1, 2, 0));

    const Ref<SceneObject> destroyed = hiddenDoor;
    Helper::DestroyAllChildren(*root);
    World::Frame(0.1f);
    EXPECT_TRUE(root->GetTransform().GetChildren().empty());
    EXPECT_EQ(destroyed, nullptr);
}

TEST_F(HelperTest, StepsAreSlowAtBothEnds)
{
    std::vector<float> steps;
    World::StartTask(Helper::Step(1, Bind([&](float progress) { steps.push_back(progress); })));
    Time::maximumDelta = 1;
    for (int frame = 0; frame < 6; ++frame)
        World::Frame(0.25f);
    EXPECT_EQ(steps, (std::vector{0.f, 0.15625f, 0.5f, 0.84375f, 1.f}));

    steps.clear();
    World::Reset(); // No time has passed yet.
    World::StartTask(Helper::Step(0, Bind([&](float progress) { steps.push_back(progress); })));
    EXPECT_EQ(steps, std::vector{1.f});
}

TEST_F(HelperTest, EnableGameobjectSwitchesItsTargetOff)
{
    auto& control = root->AddComponent<EnableGameobject>();
    control.objectEnable = door;
    control.disable = true;
    control.SetEnabled(false);
    EXPECT_TRUE(door->IsActiveSelf());
    control.SetEnabled(true);
    EXPECT_FALSE(door->IsActiveSelf());
}

TEST_F(HelperTest, DelayedChildEnableRestartsItsChildren)
{
    Time::maximumDelta = 10;
    root->AddComponent<DelayedChildEnable>();
    World::Frame(0.5f);
    SceneObject& late = SceneObject::Create("late", &root->GetTransform());
    late.SetActive(false);
    World::DestroyImmediate(hidden);
    EXPECT_FALSE(door->IsActive());
    World::Frame(0.5f); // Exactly at the limit is not yet above it.
    EXPECT_FALSE(door->IsActive());
    World::Frame(0.25f);
    EXPECT_TRUE(door->IsActive());
    EXPECT_FALSE(late.IsActive());

    auto& control = door->AddComponent<EnableGameobject>();
    control.objectEnable = &late;
    World::Frame(5);
    EXPECT_FALSE(late.IsActive());
    World::Frame(0.5f);
    EXPECT_TRUE(late.IsActive());
}

TEST_F(HelperTest, AStateCallsWhatItWasGiven)
{
    std::string log;
    const State state(Bind([&] { log += "start "; }), nullptr, Bind([&] { log += "timed"; }));
    state.Start();
    state.Update();
    state.TimedEvent();
    EXPECT_EQ(log, "start timed");
}
