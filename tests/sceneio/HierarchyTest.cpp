/*
 * Checks how a tree of objects is walked and how methods are called by name in it. The fixture
 * builds the same five objects for each test. The functions given to the walkers append the
 * visited names to one string, which shows both the order and what was left out.
 */
#include "sceneio/Hierarchy.h"

#include "engine/World.h"
#include "tests/sceneio/Cabinet.h"

namespace
{

class HierarchyTest : public testing::Test
{
protected:
    HierarchyTest()
    {
        World::Reset();
        root = &SceneObject::Create("a");
        for (const char* name : {"b", "c", "d"})
            SceneObject::Create(name, &root->GetTransform());
        // The tree is a with b, c and d below it, and e below b.
        SceneObject::Create("e", root->GetTransform().GetChildren()[0]);
    }

    Ref<SceneObject> root;
    std::string names;
};

TEST_F(HierarchyTest, TheFunctionDecidesWhatIsVisited)
{
    Hierarchy::TraverseApplyFunctor(*root, [&](SceneObject& object) {
        names += object.GetName();
        return object.GetName() != "b";
    });
    // b itself is visited, but its false keeps the walk away from e.
    EXPECT_EQ(names, "abcd");
}

TEST_F(HierarchyTest, ObjectsMayMoveMeanwhile)
{
    SceneObject& other = SceneObject::Create("other");
    Hierarchy::TraverseApplyFunctorSafe(*root, [&](SceneObject& object) {
        names += object.GetName();
        if (&object == root)
            return true;
        object.GetTransform().SetParent(&other.GetTransform());
        // b has just left, so child 0 of root is c by now.
        if (object.GetName() == "b")
            World::DestroyImmediate(&root->GetTransform().GetChildren()[0]->GetSceneObject());
        return true;
    });
    EXPECT_EQ(names, "abed") << "c was destroyed.";

    names.clear();
    // other holds b, e and d. Destroying b moves e to index 0 while this walk goes on at 1, so e
    // is missed.
    Hierarchy::TraverseApplyFunctor(other, [&](SceneObject& object) {
        names += object.GetName();
        if (object.GetName() == "b")
            World::DestroyImmediate(&object);
        return true;
    });
    EXPECT_EQ(names, "otherbd") << "e has taken the place of b.";
}

TEST_F(HierarchyTest, MethodsAreCalledByName)
{
    const SceneObject& below = root->GetTransform().GetChildren()[0]->GetChildren()[0]->GetSceneObject();
    auto& box = const_cast<SceneObject&>(below).AddComponent<Cabinet>();
    Hierarchy::InvokeMethod(*root, "OnWillSaveScene");
    // Only transforms are asked here, so the Cabinet's hook doesn't run again.
    Hierarchy::InvokeMethod<Transform>(*root, "OnWillSaveScene");
    Hierarchy::InvokeMethod(*root, "NoSuchMethod", 3);
    EXPECT_EQ(box.hooks, "will ");
    Hierarchy::InvokeMethod(*root, "SetEnabled", false);
    EXPECT_FALSE(box.IsEnabled());

    Hierarchy::SendMessageAll("OnFinaliseSaveScene", nullptr);
    // The disabled box still got the first message; below an inactive root it gets no second one.
    root->SetActive(false);
    Hierarchy::SendMessageAll("OnFinaliseSaveScene", nullptr);
    EXPECT_EQ(box.hooks, "will finalise");
}

} // namespace
