/*
 * Checks how a controller passes from one logic mode to another: whom it asks, whom it tells and
 * in which order. The modes share one string into which they write their calls, so its text shows
 * the order across modes: "1e2 2b1 " means that mode 1 ended towards 2 before mode 2 began after
 * 1. The fixture registers two modes, enters mode 1 and clears that string, so a test sees just
 * what it causes itself.
 */
#include "flow/logic/LogicController.h"

#include <gtest/gtest.h>

#include "engine/Time.h"
#include "engine/World.h"

namespace
{

/// Writes down what happens to it, as "b1" for a beginning after mode 1.
class NotingMode : public LogicMode
{
public:
    explicit NotingMode(std::string& log) : log(log) {}

    void Begin(int prevMode) override { log += fmt::format("{}b{} ", ModeID(), prevMode); }
    void Update() override { log += fmt::format("{}u ", ModeID()); }
    void End(int nextMode) override { log += fmt::format("{}e{} ", ModeID(), nextMode); }
    bool Change(int /*nextMode*/) override { return letsGo; }
    void Shutdown() override { log += fmt::format("{}s ", ModeID()); }

    bool letsGo = true;

private:
    // Belongs to the fixture and has to outlive the mode.
    std::string& log;
};

// Behaves like its base. Its class alone differs, which the lookup by class needs.
class OtherMode final : public NotingMode
{
public:
    using NotingMode::NotingMode;
};

class LogicControllerTest : public testing::Test
{
protected:
    LogicControllerTest()
    {
        World::Reset();
        modes.RegisterLogicMode(1, first);
        modes.RegisterLogicMode(2, second);
        modes.SetLogicMode(1);
        log.clear();
    }

    // Empties the log as it returns it, so the next check sees only newer calls.
    std::string TakeLog() { return std::exchange(log, {}); }

    // Declared before the modes and the controller, so it is destroyed after them and they can
    // write to it to the end.
    std::string log;
    const std::shared_ptr<NotingMode> first = std::make_shared<NotingMode>(log);
    const std::shared_ptr<OtherMode> second = std::make_shared<OtherMode>(log);
    LogicControllerBase modes;
};

} // namespace

TEST_F(LogicControllerTest, ChangesDifferInWhomTheyAskAndTell)
{
    std::string events;
    modes.raiseEvents = true;
    EventManager::AddListener(LogicModeChangedEvent::eventID, Bind([&events](Component*, EventArguments* arguments) {
                                  const auto& event = dynamic_cast<LogicModeChangedEvent&>(*arguments);
                                  events += fmt::format("{}>{} ", event.oldMode, event.newMode);
                              }));
    // isAsked tells whether the current mode can refuse the change through Change(). A
    // previousMode of -1 means that the change must leave the controller's value as it was.
    struct Case {
        const char* name;
        std::function<bool(LogicControllerBase&)> change;
        bool isAsked;
        const char* log;
        int previousMode;
        const char* events;
    };
    // Calls that must be refused are negated, so a change that behaves as expected returns true in
    // each row. With the alias, mode 2 is told that it follows 7, although mode 1 has just ended.
    const Case cases[] = {
        {"set", [](auto& all) { return all.SetLogicMode(2); }, true, "1e2 2b1 ", 1, "1>2 "},
        {"set the same", [](auto& all) { return !all.SetLogicMode(1); }, false, "", -1, ""},
        {"set an unknown one", [](auto& all) { return !all.SetLogicMode(3); }, false, "", -1, ""},
        {"change", [](auto& all) { return all.ChangeLogicMode(2, false); }, true, "1e2 2b1 ", 1, ""},
        {"change to the same", [](auto& all) { return all.ChangeLogicMode(1, true); }, true, "1e1 1b1 ", 1, ""},
        {"force", [](auto& all) { return all.ForceLogicMode(2); }, false, "1e2 2b1 ", -1, "1>2 "},
        {"force with an alias", [](auto& all) { return all.ForceLogicMode_Alias(2, 7); }, false, "1e2 2b7 ", -1, ""},
        {"leave", [](auto& all) { return all.SetNoMode(); }, true, "1e-1 ", -1, ""},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        // Leaving first makes mode 1 begin afresh, whatever the case before has left behind. The
        // traces of that are cleared below.
        modes.SetNoMode();
        modes.SetLogicMode(1);
        log.clear();
        events.clear();
        // Has to be read before the change, which may alter it.
        const int previousMode = each.previousMode == -1 ? modes.PreviousMode() : each.previousMode;
        if (each.isAsked) {
            // A refusal must leave no trace: no End(), no Begin() and the same mode. Cases with
            // isAsked false skip this, as they don't depend on the answer.
            first->letsGo = false;
            EXPECT_FALSE(each.change(modes));
            EXPECT_EQ(TakeLog(), "");
            EXPECT_EQ(modes.CurrentMode(), 1);
            first->letsGo = true;
        }
        EXPECT_TRUE(each.change(modes));
        EXPECT_EQ(TakeLog(), each.log);
        EXPECT_EQ(modes.PreviousMode(), previousMode);
        EXPECT_EQ(events, each.events);
    }
}

TEST_F(LogicControllerTest, ModesAreFoundByNumberAndExactClass)
{
    // Number 1 is taken, so the call fails and the first mode keeps its place.
    EXPECT_FALSE(modes.RegisterLogicMode(1, second));
    EXPECT_EQ(modes.RawLogicMode<NotingMode>(), first.get());
    EXPECT_EQ(modes.RawLogicMode<OtherMode>(), second.get());
    EXPECT_EQ(modes.RawLogicMode(3), nullptr);
    modes.SetLogicMode(2);
    // The lookup above wants the exact class and finds the first mode. Here the current mode just
    // has to be usable as a NotingMode, which an OtherMode is.
    EXPECT_EQ(modes.CurrentLogicMode<NotingMode>(), second.get());
    EXPECT_EQ(modes.RawLogicMode()->PreviousModeID(), 1);
}

TEST_F(LogicControllerTest, TheCurrentModeGoesOnWhenItIsReplacedUntilItIsLeft)
{
    const auto third = std::make_shared<NotingMode>(log);
    EXPECT_TRUE(modes.ReplaceLogicMode(1, third));
    modes.UpdateController();
    modes.SetLogicMode(2);
    modes.SetLogicMode(1);
    EXPECT_EQ(modes.RawLogicMode(), third.get());
    // The replacement itself causes neither an end nor a beginning. Both modes write "1", so it's
    // the pointer above that proves that the third one took over.
    EXPECT_EQ(TakeLog(), "1u 1e2 2b1 2e1 1b2 ");
    EXPECT_TRUE(modes.DeRegisterLogicMode(1));
    modes.UpdateController();
    modes.Shutdown();
    modes.UpdateController();
    // The removed mode was still current and got its "1u". Shutdown() then reached just mode 2,
    // which is still registered, and the last update reached nobody.
    EXPECT_EQ(TakeLog(), "1u 2s ");
}

TEST_F(LogicControllerTest, AModeKnowsHowLongItHasGoneOn)
{
    modes.RegisterLogicMode(3, {.update = Bind([this] { modes.SetLogicMode(1); })});
    modes.SetLogicMode(3);
    // Two frames make 0.5 seconds, between the 0.4 and 0.6 asked for below. Frames move the clock
    // but don't update this controller.
    World::Frame(0.25f);
    World::Frame(0.25f);
    EXPECT_TRUE(modes.LogicModeTimeElapsed(0.4f));
    EXPECT_FALSE(modes.LogicModeTimeElapsed(0.6f));
    modes.UpdateController(); // Goes on to the next mode from within.
    EXPECT_EQ(modes.CurrentMode(), 1);
    // The time counts from the beginning of mode 1, and no frame has passed since.
    EXPECT_FALSE(modes.LogicModeTimeElapsed(0.1f));
}
