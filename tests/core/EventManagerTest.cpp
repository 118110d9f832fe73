/*
 * Checks in which order and how often listeners run, and what happens when they change the set or
 * throw. Listeners made by Log append their letter to a shared text, so one string records the
 * sequence of calls across broadcasts.
 */
#include "core/EventManager.h"

namespace
{

class EventManagerTest : public testing::Test
{
protected:
    EventManagerTest() { World::Reset(); }

    Zub::EventSet::EventDelegate Log(const char* name)
    {
        return Bind([this, name](Component*, EventArguments*) { log += name; });
    }

    std::string log;
};

} // namespace

TEST_F(EventManagerTest, ListenersAreCalledInOrderAndAsOftenAsAdded)
{
    const auto a = Log("a");
    const auto b = Log("b");
    EventManager::AddListener("go", a);
    EventManager::AddListener("go", b);
    EventManager::AddListener("go", a);
    EventManager::BroadcastEvent("go");
    EventManager::BroadcastEvent("Go");
    EXPECT_EQ(log, "aba");
    // Takes away the last a, not the first: a b a becomes a b. Names are case-sensitive, so Go has
    // no effect.
    EventManager::RemoveListener("go", a);
    EventManager::RemoveListener("Go", a);
    EventManager::BroadcastEvent("go");
    EXPECT_EQ(log, "abaab");
}

TEST_F(EventManagerTest, ChangesDuringABroadcastCountFromTheNext)
{
    Zub::EventSet events;
    Zub::EventSet::EventDelegate once;
    // Captured by reference, once can name itself for removal. The listener it adds waits for the
    // next broadcast, where the text grows from 1 to 12.
    once = Bind([&](Component*, EventArguments*) {
        log += "1";
        events.RemoveListener("go", once);
        events.AddListener("go", Log("2"));
    });
    events.AddListener("go", once);
    events.BroadcastEvent("go");
    EXPECT_EQ(log, "1");
    events.BroadcastEvent("go");
    EXPECT_EQ(log, "12");
}

TEST_F(EventManagerTest, AListenerThatThrowsCostsOnlyItself)
{
    const LogCapture capture;
    EventManager::AddListener("go", Log("a"));
    // The exception is caught and logged with the name of the event, so b still runs.
    EventManager::AddListener("go", Bind([](Component*, EventArguments*) { throw std::runtime_error("no"); }));
    EventManager::AddListener("go", Log("b"));
    EventManager::BroadcastEvent("go");
    EXPECT_EQ(log, "ab");
    EXPECT_TRUE(capture.Has("A listener of go: no", LogLevel::Error));
}

TEST_F(EventManagerTest, EventsBringThemselves)
{
    EventBase event("go");
    EventArguments* received = nullptr;
    EventManager::AddListener("go", Bind([&](Component* source, EventArguments* arguments) {
                                  EXPECT_EQ(source, nullptr);
                                  received = arguments;
                              }));
    event.Broadcast();
    EXPECT_EQ(received, &event);
}
