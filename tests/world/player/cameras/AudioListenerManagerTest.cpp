/*
 * Checks that sound is heard from the enabled listener proxy with the highest priority, and that
 * ambience triggers are on only while a session runs. The first test adds proxies at different x
 * positions, takes them away one by one and reads the listener's x after a frame. The second calls
 * the manager's session methods directly.
 */
#include "world/player/cameras/AudioListenerManager.h"

#include <gtest/gtest.h>

#include "engine/sound/AudioOutput.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"

namespace
{

TEST(AudioListenerManagerTest, HearsWhereTheMostImportantProxyIs)
{
    World::Reset();
    const auto add = [](float x, int priority) -> AudioListenerProxy& {
        SceneObject& object = SceneObject::Create("ear");
        // The object stays inactive until its place and priority are set, so the proxy first
        // becomes active with its final values.
        object.SetActive(false);
        object.GetTransform().SetPosition({x, 0, 0});
        auto& proxy = object.AddComponent<AudioListenerProxy>();
        proxy.listenerPriority = priority;
        object.SetActive(true);
        return proxy;
    };
    const auto hear = [] {
        // A frame without length is enough to move the listener, so the position must be read
        // after it.
        World::Frame(0);
        return AudioOutput::GetListenerPosition().x;
    };
    AudioListenerProxy& important = add(5, 5);
    AudioListenerProxy& other = add(1, 1);
    AudioListenerProxy& later = add(2, 1);
    EXPECT_EQ(hear(), 5);
    important.GetTransform().SetPosition({6, 0, 0});
    EXPECT_EQ(hear(), 6);
    important.SetEnabled(false);
    // Two proxies of priority 1 are left, and the one added last wins.
    EXPECT_EQ(hear(), 2);
    World::DestroyImmediate(&later.GetSceneObject());
    EXPECT_EQ(hear(), 1);
    other.GetSceneObject().SetActive(false);
    // With no active proxy the listener is back at the origin.
    EXPECT_EQ(hear(), 0);
}

TEST(AudioListenerManagerTest, AmbienceSoundsDuringSessions)
{
    World::Reset();
    SceneObject& wind = SceneObject::Create("wind");
    auto& trigger = wind.AddComponent<SoundTrigger>();
    trigger.SetEnabled(false);
    wind.AddComponent<AudioSessionListener>();
    GameSession session("Range");
    AudioListenerManager& manager = *AudioListenerManager::Instance();
    manager.OnSessionStart(session);
    EXPECT_TRUE(trigger.IsEnabled());
    manager.OnSessionReleaseBegin(session);
    EXPECT_FALSE(trigger.IsEnabled());
    // A listener on an inactive object must not switch its trigger on, even though the same
    // session starts again.
    wind.SetActive(false);
    manager.OnSessionStart(session);
    EXPECT_FALSE(trigger.IsEnabled());
}

} // namespace
