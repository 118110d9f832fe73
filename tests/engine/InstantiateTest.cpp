/*
 * Builds small trees of scene objects, has World copy them and compares the copies with their
 * originals. The first test fills a Machine and a Part with references, shared joints and run-time
 * state, so that each way of copying a field shows in the result. The second uses a component that
 * can't be copied to make an attempt fail, and the third reads from Recorder which calls a copy
 * gets and in what order. Each test starts with World::Reset, because object counts, scene roots
 * and calls depend on what the world already holds.
 */
#include "engine/Scene.h"
#include "engine/World.h"
#include "tests/engine/Machine.h"
#include "tests/support/Recorder.h"

namespace
{

/// Holds something that no copy can be made of.
class Uncopyable : public Component
{
    REFLECTED_OBJECT(Uncopyable)

public:
    // Without a REFLECTED line and with a unique_ptr inside, it can be copied neither field by
    // field nor by a copy constructor. Instantiating an object that has this component therefore
    // throws.
    struct Opaque {
        std::unique_ptr<int> number;
    };
    std::shared_ptr<Opaque> opaque = std::make_shared<Opaque>();
};
DESCRIBE(Uncopyable, Component){.fields = {FIELD(opaque)}};

TEST(InstantiateTest, CopiesFieldsAndRedirectsReferences)
{
    World::Reset();
    SceneObject& original = SceneObject::CreateTemplate("machine");
    auto& machine = original.AddComponent<Machine>();
    auto& partObject = SceneObject::Create("part", &original.GetTransform());
    auto& part = partObject.AddComponent<Part>();
    Machine& outside = SceneObject::Create("outside").AddComponent<Machine>();
    partObject.GetTransform().SetLocalPosition({1, 2, 3});
    partObject.SetActive(false);
    partObject.SetLayer(7);
    part.owner = &machine;
    part.size = 5;
    machine.motto = "Onwards";
    machine.self = &original;
    machine.neighbour = &outside;
    machine.parts = {nullptr, &part};
    // The first joint stays empty and the second holds the data, so the checks on below[1] also
    // show that positions in the list are kept.
    machine.joint.below = {{}, {.part = &part, .strength = 3}};
    machine.spare = std::make_shared<Joint>(Joint{.part = &part, .strength = 4, .bends = 2});
    // The spare joint becomes its own counterpart, and the joint in the list points to it as well.
    // A copy must make one new joint for both pointers and must not follow the circle endlessly.
    machine.spare->counterpart = machine.joint.below[1].counterpart = machine.spare;
    machine.joint.below[1].bends = 2;
    // Points to the same joint as spare, but through a pointer to const, which alone decides that
    // the copy goes on sharing it.
    machine.pattern = machine.spare;
    machine.runs = 9;
    machine.onRun.Add(Bind([] {}));

    // Instantiating a component copies its whole scene object with the children and returns the
    // matching component of the copy.
    Machine& copy = World::Instantiate(machine, &outside.GetTransform());
    ASSERT_EQ(copy.GetTransform().GetChildren().size(), 1);
    SceneObject& partCopy = copy.GetTransform().GetChildren()[0]->GetSceneObject();
    EXPECT_EQ(copy.GetName(), "machine(Clone)");
    EXPECT_EQ(copy.GetTransform().GetParent(), &outside.GetTransform());
    EXPECT_EQ(partCopy.GetName(), "part");
    EXPECT_EQ(partCopy.GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(partCopy.GetLayer(), 7);
    EXPECT_TRUE(copy.GetSceneObject().IsActive());
    EXPECT_FALSE(partCopy.IsActiveSelf());

    EXPECT_EQ(copy.motto, "Onwards");
    EXPECT_EQ(copy.runs, 0);
    EXPECT_TRUE(copy.onRun.IsEmpty());
    // A reference to something outside the copied tree stays as it is, while self, which refers
    // into the tree, moves to the copy.
    EXPECT_EQ(copy.neighbour, &outside);
    EXPECT_EQ(copy.self, &copy.GetSceneObject());
    Part* copiedPart = partCopy.GetComponent<Part>();
    EXPECT_EQ(copiedPart->size, 5);
    EXPECT_EQ(copiedPart->owner->GetOwnerName(), "machine(Clone)");
    EXPECT_EQ(copy.parts, (std::vector<Ref<Part>>{nullptr, copiedPart}));
    EXPECT_EQ(copy.joint.below.at(1).part, copiedPart);
    EXPECT_EQ(copy.joint.below.at(1).strength, 3);

    // What can be changed is not shared, and what belongs to the run begins anew, however deep it lies.
    EXPECT_EQ(copy.joint.below[1].bends, -1);
    EXPECT_NE(copy.spare, machine.spare);
    EXPECT_EQ(copy.spare->strength, 4);
    EXPECT_EQ(copy.spare->bends, -1);
    EXPECT_EQ(copy.spare->part, copiedPart);
    EXPECT_EQ(copy.spare->counterpart, copy.spare);
    EXPECT_EQ(copy.joint.below[1].counterpart, copy.spare);
    EXPECT_EQ(copy.pattern, machine.pattern);
    machine.spare->counterpart = copy.spare->counterpart = nullptr; // Or they would keep themselves.
}

TEST(InstantiateTest, LeavesOutWhatIsDestroyedAndAllIfItFails)
{
    World::Reset();
    SceneObject& panel = SceneObject::Create("panel");
    SceneObject::Create("badge", &panel.GetTransform());
    SceneObject& oldBadge = SceneObject::Create("old badge", &panel.GetTransform());
    oldBadge.AddComponent<Uncopyable>();
    const auto countObjects = [] { return World::FindAllLoaded<Object>().size(); };
    const auto count = countObjects();
    EXPECT_ANY_THROW(World::Instantiate(panel));
    // The same count as before means that the objects made before the failure are gone again.
    EXPECT_EQ(countObjects(), count);

    World::Destroy(&oldBadge);
    EXPECT_EQ(World::Instantiate(panel).GetTransform().GetChildren().size(), 1u);
    SceneObject& ended = SceneObject::Create("ended");
    World::DestroyImmediate(&ended);
    EXPECT_THROW(World::Instantiate(panel, &ended.GetTransform()), std::logic_error);
    // The four are the copies of panel and badge with a Transform each. The old badge still
    // counts, as no frame has run since Destroy, and the attempt with the ended parent adds
    // nothing.
    EXPECT_EQ(countObjects(), count + 4);
}

TEST(InstantiateTest, CallsComeOnceTheCopyIsActive)
{
    World::Reset();
    SceneObject& original = SceneObject::CreateTemplate("a");
    original.AddComponent<Recorder>();
    SceneObject::Create("b", &original.GetTransform()).AddComponent<Recorder>();
    World::Frame(0);
    EXPECT_EQ(Recorder::TakeCalls(), "") << "A template is never called.";

    // The copy stays inactive, so its fields can be set before the first call; the label set here
    // already appears in c:create.
    SceneObject& sleeper = World::InstantiateInactive(original);
    sleeper.GetComponent<Recorder>()->label = "c";
    EXPECT_EQ(Recorder::TakeCalls(), "");
    sleeper.SetActive(true);
    // Both objects are created before either is enabled, parent first, so enable may rely on what
    // create did elsewhere in the tree.
    EXPECT_EQ(Recorder::TakeCalls(), "c:create b:create c:enable b:enable");

    World::Instantiate(original, {1, 2, 3}, Quaternion::identity);
    EXPECT_EQ(Recorder::TakeCalls(), "a(Clone):create b:create a(Clone):enable b:enable");
    EXPECT_EQ(Scene::GetActive().GetRoots().back()->GetPosition(), Vector3(1, 2, 3));
}

} // namespace

#include "tests/engine/Machine.described.h"
