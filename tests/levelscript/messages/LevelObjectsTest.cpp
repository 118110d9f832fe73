/*
 * Checks that what a script changes in a level can be undone, so that the level can be played
 * again. LevelObjects notes the place, activity or time scale of an object at its first change,
 * and PutBack restores them together. Two smaller tests cover delegates called by message name and
 * the limited list of debug messages.
 */
#include "levelscript/messages/LevelObjects.h"

#include <gtest/gtest.h>

#include "engine/Scene.h"
#include "engine/World.h"
#include "levelscript/messages/DebugMessagerManager.h"
#include "levelscript/messages/MessageReceiverBase.h"
#include "timeline/TimeModifier.h"

namespace
{

TEST(LevelObjectsTest, ChangesArePutBack)
{
    World::Reset();
    SceneObject& level = SceneObject::Create("Level");
    SceneObject& cart = SceneObject::Create("Cart", &level.GetTransform());
    SceneObject& crate = SceneObject::Create("Crate", &cart.GetTransform());
    SceneObject& bird = SceneObject::Create("Bird", &cart.GetTransform());
    auto& time = cart.AddComponent<TimeModifier>();
    time.SetTimeScale(2);
    crate.GetTransform().SetLocalPosition({1, 2, 3});
    crate.GetTransform().SetLocalScale({3, 3, 3});
    // The second round starts from what PutBack has restored, and shows that notes of the first
    // round don't linger.
    for (int play = 0; play < 2; ++play) {
        // The cart comes to lie on what it has carried.
        for (int move = 0; move < 2; ++move) {
            // The crate is moved twice and noted each time. The first note has to win, since at
            // the second one it has already lost its parent and its scale.
            LevelObjects::NotePlace(crate.GetTransform());
            crate.GetTransform().SetParent(move ? &level.GetTransform() : nullptr);
            crate.GetTransform().SetLocalScale({1, 1, 1});
        }
        LevelObjects::NotePlace(cart.GetTransform());
        // Cart and crate have now changed places, the parent lying beneath its former child.
        // PutBack must undo this without ever hanging an object beneath itself.
        cart.GetTransform().SetParent(&crate.GetTransform());
        // Hidden, shown and hidden again: what counts is that the crate was active before the
        // first change.
        LevelObjects::SetActive(crate, false);
        LevelObjects::SetActive(crate, true);
        LevelObjects::SetActive(crate, false);
        LevelObjects::SetActive(level, false);
        LevelObjects::StopTime(time);
        EXPECT_EQ(time.GetTimeScale(), 0);
        LevelObjects::LetTimeGoOn(time);
        EXPECT_EQ(time.GetTimeScale(), 2);
        // Time is left stopped on purpose, so that PutBack has to give back the scale of 2.
        LevelObjects::StopTime(time);
        if (play == 1) {
            LevelObjects::SetActive(bird, false);
            // An object may be destroyed after a change to it was noted. PutBack has to pass over
            // it.
            World::DestroyImmediate(&bird);
        }

        LevelObjects::PutBack();
        EXPECT_EQ(cart.GetTransform().GetParent(), &level.GetTransform());
        EXPECT_EQ(crate.GetTransform().GetParent(), &cart.GetTransform());
        // The crate was made before the bird and must come back in front of it, not at the end of
        // the cart's children.
        EXPECT_EQ(crate.GetTransform().GetSiblingIndex(), 0);
        EXPECT_EQ(crate.GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
        EXPECT_EQ(crate.GetTransform().GetLocalScale(), Vector3(3, 3, 3));
        EXPECT_TRUE(crate.IsActiveSelf());
        EXPECT_FALSE(level.IsActiveSelf()) << "The session shows and hides the roots.";
        EXPECT_EQ(time.GetTimeScale(), 2);
    }
}

TEST(LevelObjectsTest, ARootComesBackAsHiddenAsItsLevel)
{
    World::Reset();
    // The ship belongs to no scene, so hanging the boat beneath it takes the boat out of the yard.
    SceneObject &ship = SceneObject::Create("Ship"), &level = SceneObject::Create("Level"), &boat = SceneObject::Create("Boat");
    Scene& scene = Scene::Create("Yard");
    for (SceneObject* root : {&level, &boat})
        scene.Adopt(*root);
    LevelObjects::NotePlace(boat.GetTransform());
    boat.GetTransform().SetParent(&ship.GetTransform());
    // Hidden after the boat has left. On its return the boat has to take over the state of its
    // scene's other root, although it was active when it was noted.
    level.SetActive(false);
    LevelObjects::PutBack();
    EXPECT_EQ(boat.GetTransform().GetParent(), nullptr);
    EXPECT_EQ(boat.GetScene(), &scene);
    EXPECT_FALSE(boat.IsActive());
}

TEST(MessageReceiverTest, CallsWhoeverHasAsked)
{
    World::Reset();
    SceneObject& marker = SceneObject::Create("Marker");
    auto& receiver = marker.AddComponent<MessageReceiverBase>();
    std::string calls;
    const auto add = [&](char name) { return Bind([&calls, name] { calls += name; }); };
    receiver.RegisterReceiveMessageDelegate("NavMeshUpdate", add('a'));
    receiver.RegisterReceiveMessageDelegate("Other", add('b'));
    receiver.RegisterReceiveMessageDelegate("NavMeshUpdate", add('c'));
    // Destroys the receiver in the midst of its own calls. The delegate registered after it still
    // runs, so the list being walked must not perish with the object.
    receiver.RegisterReceiveMessageDelegate("NavMeshUpdate", Bind([&] { World::DestroyImmediate(&marker); }));
    receiver.RegisterReceiveMessageDelegate("NavMeshUpdate", add('d'));
    receiver.ReceiveMessage("navmeshupdate");
    receiver.ReceiveMessage("NavMeshUpdate");
    // Delegates run in the order of registration, and the one for another name is left out.
    EXPECT_EQ(calls, "acd");
}

TEST(DebugMessagerManagerTest, KeepsTheLastMessages)
{
    World::Reset();
    DebugMessagerManager& log = *DebugMessagerManager::Instance();
    // Makes 1001 messages, one more than are kept, so that message 0 drops out.
    for (int i = 0; i <= 1000; ++i)
        log.RegisterMessage({.messageUniqueID = std::to_string(i)});
    // An index counts all messages so far and is not a position in the list. Of these five just 1
    // and 1000 are still there: 0 has been dropped, 1001 isn't given out yet, and -1 is no index.
    for (const int index : {0, 1, 1000, 1001, -1})
        log.SetDelayedMessageResult(index, "done");
    EXPECT_EQ(log.GetNextIndex(), 1001);
    EXPECT_EQ(log.GetMessages().size(), 1000);
    EXPECT_EQ(log.GetMessages().front().messageUniqueID, "1");
    EXPECT_EQ(std::ranges::count(log.GetMessages(), "done", &DebugMessagerManager::MessageInstance::results), 2);
    log.ClearMessageList();
    // Index 1000 was valid before the clearing and must now find nothing.
    log.SetDelayedMessageResult(1000, "done");
    EXPECT_TRUE(log.GetMessages().empty());
}

} // namespace
