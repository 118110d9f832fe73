/*
 * Ties commands to messages by short texts and checks what runs, when and on which object. Links
 * lead from a lever to a gate. The NOTE command writes down the object it runs on and its
 * parameter, and Take returns these notes and empties them. Send shows what a message does at
 * once, Wait what follows in later frames. The tests go from the grammar of the texts over
 * mistakes, delays, replay groups and loops to variables, timelines, timers and counters.
 */
#include "levelscript/messages/Messager.h"

#include <gtest/gtest.h>

#include "engine/Log.h"
#include "engine/World.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/scenario/ScenarioManager.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "timeline/TimelineController.h"

namespace
{

// Adds commands that misbehave in the middle of a chain: one throws, one destroys the object it
// came from, one clears that object's links. Being global, it is constructed before any test runs.
const MessagerKeyword<NotingAction>
    note("NOTE", {
                     {"FAIL", [](NotingAction&, std::string_view, SceneObject&) { throw std::runtime_error("a fault"); }},
                     {"DESTROY", [](NotingAction&, std::string_view, SceneObject& source) { World::DestroyImmediate(&source); }},
                     {"FORGET", [](NotingAction&, std::string_view, SceneObject& source) { Messager::Get(source).Clear(); }},
                 });

/// Links from Lever to Gate.
class MessagerTest : public testing::Test
{
protected:
    // Members are initialised in the order of their declaration. As world comes first, the reset
    // happens before the gate is made.
    MessagerTest() : world((World::Reset(), true)), gate(&SceneObject::Create("Gate")) { MakeLever(); }

    // Takes a new lever, so that links made earlier in a test no longer answer to Send.
    void MakeLever() { lever = &Messager::Get(SceneObject::Create("Lever")); }
    void Link(std::string_view text, int group = 0) { lever->SetTriggerMessage(text, gate, group); }
    // Returns the notes made during the sending. What has a delay shows up in a later Wait.
    std::string Send(std::string_view message)
    {
        lever->MessageSend(message);
        return NotingAction::Take();
    }
    static std::string Wait(float seconds)
    {
        // Half a frame is taken off so that rounding can't add a frame. For 0.8 seconds the loop
        // runs while time is below 0.75, which gives 8 frames.
        for (float time = 0; time < seconds - 0.05f; time += 0.1f)
            World::Frame(0.1f);
        return NotingAction::Take();
    }

    const bool world;
    // Turns empty when its object is destroyed, which a test below relies on for the lever.
    Ref<SceneObject> gate;
    Ref<Messager> lever;
    const LogCapture log;
};

TEST_F(MessagerTest, TextsTieCommandsToMessages)
{
    // After a trigger a command acts on the gate, with SOURCE_ on the lever, and with DEST_ it
    // does nothing. Without one it belongs to the lever, with DEST_ to the gate. INIT runs when
    // the link is made, INITREPEAT then and at each message. Names of messages may differ in case,
    // those of commands may not. Stray separators are reported and the rest of the text still
    // counts.
    const struct {
        const char* text;
        const char* whenMade;
        const char* whenPulled;
    } cases[] = {
        {"ON:PULLED->NOTE:1", "", "Gate:1 "},
        {"ON:Pulled->0->NOTE:1  ON:OTHER->NOTE:2 ON:PULLED->NOTE:3", "", "Gate:1 Gate:3 "},
        {"ON:PULLED->SOURCE_NOTE:1|NOTE:2|DEST_NOTE:3", "", "Lever:1 Gate:2 "},
        {"ON:PULLED->NOTE=a:b=c", "", "Gate:a:b=c "},
        {"ON:PULLED->NOTE", "", "Gate: "},
        {"ON:PULLED->NOTE_ONE_TWO:1", "", "Gate:1 "},
        {"ON:PULLED->note:1|NOTE_command:2|NONE:3", "", ""},
        // Without a trigger the parameters name the message.
        {"NOTE:PULLED DEST_NOTE:PULLED", "", "Lever:PULLED Gate:PULLED "},
        {"ON->NOTE:PULLED", "", "Gate:PULLED "},
        {"NOTE:PULLED->NOTE:1", "", "Lever:PULLED Gate:1 "},
        {"ON:PULLED->1->NOTE:1->NOTE:2", "", ""},
        {"NOTE_INIT:1 ON:PULLED->NOTE_INITREPEAT:2", "Lever:init 1 Gate:init 2 ", "Gate:init 2 "},
        {"-> | _ : ->-> ON:->NOTE:PULLED", "", "Gate:PULLED "},
        {"", "", ""},
    };
    for (const auto& [text, whenMade, whenPulled] : cases) {
        SCOPED_TRACE(text);
        MakeLever();
        Link(text);
        EXPECT_EQ(NotingAction::Take(), whenMade);
        EXPECT_EQ(Send("PULLED"), whenPulled);
        // Sent a second time to show that a command without a delay can be repeated, and that case
        // doesn't matter.
        EXPECT_EQ(Send("pulled"), whenPulled);
    }
    // Without a destination the first command has nothing to act on, while the one for the source
    // still runs.
    lever->SetTriggerMessage("ON:PULLED->NOTE:1 ON:PULLED->SOURCE_NOTE:2", nullptr);
    EXPECT_EQ(Send("PULLED"), "Lever:2 ");
    for (const char* unknown : {"note", "NOTE_command", "NONE", "->", "|", "->->"})
        EXPECT_TRUE(log.Has(fmt::format("There is no command {}.", unknown))) << unknown;
    // One error for each unknown command, although both messages were sent in every row.
    EXPECT_EQ(log.Count(LogLevel::Error), 6);
}

TEST_F(MessagerTest, AMistakeCostsOnlyItsOwnAction)
{
    // Two mistakes are found while the text is read, the third when the command runs. The command
    // after the failing one in the same chain is still carried out.
    Link("ON:PULLED->soon->NOTE:1 COUNTER_INIT:x ON:PULLED->NOTE_FAIL|NOTE:2");
    EXPECT_TRUE(log.Has(R"(The link from Lever to Gate, "ON:PULLED->soon)") && log.Has("\"soon\" is no number") &&
                log.Has("\"x\" is no whole"));
    EXPECT_EQ(Send("PULLED"), "Gate:2 ");
    EXPECT_TRUE(log.Has("a fault"));
}

TEST_F(MessagerTest, DelaysRunOnceUntilTheyAreReset)
{
    Link("ON:PULLED->2->NOTE:late ON:PULLED->NOTE:now ON:ANY->1_3->NOTE:any");
    EXPECT_EQ(Send("PULLED"), "Gate:now ");
    EXPECT_EQ(Wait(1), "");
    // The first delay is still running. Neither this message, nor the reset, nor the next message
    // starts it afresh or adds a second one: the note comes 2 seconds after the first message,
    // between 1.8 and 2.2.
    Send("PULLED");
    lever->ResetActionMessages();
    Send("PULLED");
    EXPECT_EQ(Wait(0.8f), "");
    EXPECT_EQ(Wait(0.4f), "Gate:late ");
    // Once it has run, a delayed action ignores further messages until the next reset.
    Send("PULLED");
    EXPECT_EQ(Wait(3), "");
    lever->ResetActionMessages();
    Send("PULLED");
    EXPECT_EQ(Wait(3), "Gate:late ");

    Send("ANY");
    EXPECT_EQ(Wait(0.8f), "");
    // The delay lies somewhere from 1 to 3 seconds, so nothing may come by 0.8 and it must have
    // come by 3.3.
    EXPECT_EQ(Wait(2.5f), "Gate:any ");

    lever->ResetActionMessages();
    lever->messagerConditionMet = true;
    Send("PULLED");
    // Clear drops the waiting action as well as the links and the condition.
    lever->Clear();
    EXPECT_EQ(Wait(3) + Send("PULLED"), "");
    EXPECT_FALSE(lever->messagerConditionMet);
}

TEST_F(MessagerTest, GroupsAreForReplaysOrForFirstPlays)
{
    auto& scenario = SceneObject::Create("Scenario").AddComponent<ScenarioManager>();
    for (const bool isReplay : {false, true}) {
        // Set before the links are made. Group 3 is neither of the two special groups, so its link
        // works in both cases.
        scenario.isScenarioReplay = isReplay;
        MakeLever();
        Link("ON:PULLED->NOTE:first", Messager::Groups::NonReplayOnly);
        Link("ON:PULLED->NOTE:again", Messager::Groups::ReplayOnly);
        Link("ON:PULLED->NOTE:always", 3);
        EXPECT_EQ(Send("PULLED"), isReplay ? "Gate:again Gate:always " : "Gate:first Gate:always ");
    }
}

TEST_F(MessagerTest, MessagesInCirclesEnd)
{
    // Sends itself twice and would nest without end.
    Link("ON:ROUND->SOURCE_LEVEL_SENDMESSAGE:ROUND|SOURCE_LEVEL_SENDMESSAGE:ROUND");
    // Each of these sets off the next one twice, and none is nested deeply.
    for (int i = 0; i < 40; ++i)
        Link(fmt::format("ON:{}->SOURCE_LEVEL_SENDMESSAGE:{}|SOURCE_LEVEL_SENDMESSAGE:{}", i, i + 1, i + 1));
    Link("ON:PULLED->NOTE:1");
    // The chain from 0 is just 40 deep but would send about 2 to the power of 40 messages, so a
    // limit on depth alone wouldn't end it. Each case may log a single error, and the lever must
    // work normally afterwards.
    for (const char* message : {"ROUND", "0"}) {
        const std::size_t errors = log.Count(LogLevel::Error);
        Send(message);
        EXPECT_EQ(log.Count(LogLevel::Error), errors + 1);
        EXPECT_EQ(Send("PULLED"), "Gate:1 ");
    }
}

TEST_F(MessagerTest, ACommandMayEndWhatHasCalledIt)
{
    // Both delayed actions are due in the same frame. NOTE:2 still runs because it comes before
    // the one that clears the lever.
    Link("ON:PULLED->NOTE_FORGET:1|NOTE:2 ON:LATE->1->NOTE_FORGET:1 ON:LATE->1->NOTE:2");
    Send("LATE");
    EXPECT_EQ(Wait(2), "Gate:2 ") << "The last one comes first.";
    // The links were just cleared and have to be made again. Here the command that forgets comes
    // first, and the rest of its chain must not run.
    Link("ON:PULLED->NOTE_FORGET|NOTE:2");
    EXPECT_EQ(Send("PULLED"), "");
    Link("ON:PULLED->NOTE_DESTROY|NOTE:2");
    EXPECT_EQ(Send("PULLED"), "");
    EXPECT_FALSE(lever);

    MakeLever();
    Link("ON:PULLED->NOTE:1 ON:PULLED->SOURCE_NOTE:2");
    // Commands for a destroyed destination are skipped, those for the source go on.
    World::DestroyImmediate(gate);
    EXPECT_EQ(Send("PULLED"), "Lever:2 ");
}

TEST_F(MessagerTest, AVariableIsReadOnce)
{
    // The variable is put in when the command first runs and then stays, so the later 4 isn't
    // seen. GETVAR is replaced only at the beginning of a parameter, and an unknown variable gives
    // an empty text.
    Link("ON:SET->LEVEL_SETVAR:lives,3 ON:MORE->LEVEL_SETVAR:lives,4 ON:PULLED->NOTE:GETVAR[lives]|NOTE:xGETVAR[lives]|NOTE:GETVAR[none]");
    Send("SET");
    EXPECT_EQ(Send("PULLED"), "Gate:3 Gate:xGETVAR[lives] Gate: ");
    Send("MORE");
    EXPECT_EQ(Send("PULLED"), "Gate:3 Gate:xGETVAR[lives] Gate: ");
    EXPECT_EQ(MessagerAction_Level::GetVar("lives"), "4");
    MessagerAction_Level::ForgetVars();
    EXPECT_EQ(MessagerAction_Level::GetVar("lives"), "");
}

TEST_F(MessagerTest, TimelinesPlayTheirRanges)
{
    SceneObject& yard = SceneObject::Create("Yard");
    gate->GetTransform().SetParent(&yard.GetTransform());
    SceneObject& wing = SceneObject::Create("Wing", &gate->GetTransform());
    auto& timeline = wing.AddComponent<TimelineController>();
    timeline.endTime = 100;
    // The ranges start at 10, 20, 30 and 40, so the time alone tells which one was chosen.
    for (float start = 10; const char* range : {"Inactive", "Active", "Activated", "Broken"}) {
        timeline.AddRange(range, start, start + 5, TimelineRange::EndAction::Pause);
        start += 10;
    }
    auto& marker = gate->AddComponent<MarkUp>();
    const auto dressing = std::make_shared<SMk_Dressing>();
    const auto interact = std::make_shared<SMk_Interact>();
    interact->timeline = &timeline;

    // The gate and its timeline are kept from row to row. The rows for sleeping and waking expect
    // 30 because the range before them started there. Of several names the last known one wins,
    // and "none" is passed over.
    const struct {
        const char* command;
        float time;
        bool isGateActive = true;
    } cases[] = {
        {"DRESSING_INACTIVE", 10},     {"DRESSING_ACTIVE", 20},         {"DRESSING_ACTIVATED", 30},
        {"DRESSING_ACTIVATE", 20},     {"DRESSING_TRIGGER:Broken", 40}, {"TIMELINE:Active,none,Activated", 30},
        {"TIMELINE_SLEEP", 30, false}, {"TIMELINE_AWAKE", 30},          {"RECEIVER_INITSLEEP", 30, false},
        {"RECEIVER_AWAKE", 30},
    };
    for (const auto& [command, time, isGateActive] : cases) {
        SCOPED_TRACE(command);
        MakeLever();
        dressing->SetMarkUpVal(&marker);
        // Done after the dressing has taken the marker, so that for these commands the marker
        // belongs to the interact.
        if (std::string_view(command).starts_with("TIMELINE"))
            interact->SetMarkUpVal(&marker);
        Link(fmt::format("ON:PULLED->{}", command));
        Send("PULLED");
        // No frame has passed, so the time is exactly the start of the range.
        EXPECT_EQ(timeline.GetTime(), time);
        EXPECT_EQ(gate->IsActiveSelf(), isGateActive);
    }

    // With its parents hidden too, the wing is active only if the command wakes the whole line
    // above it.
    for (SceneObject* object : {&yard, gate.Get(), &wing})
        object->SetActive(false);
    MakeLever();
    Link("ON:PULLED->TIMELINE_AWAKE");
    Send("PULLED");
    EXPECT_TRUE(wing.IsActive());
}

TEST_F(MessagerTest, TimersAndCountersBecomeMessages)
{
    // A repeating timer of 3 seconds ends at 3, 6 and 9, thus three times in ten seconds, and
    // never meets the condition. Marks keep the order in which they are given: with 5,2 the 5 has
    // index 0. The counter goes from 3 to 2 and 1 and expires at 0, after which further changes
    // are ignored, as is a COUNTER without a number. Adding to the highest whole number stays
    // there and doesn't wrap round.
    const struct {
        const char* text;
        const char* messages; ///< within ten seconds
        bool isMet;
    } cases[] = {
        {"DEST_TIMER_INIT:3", "EXPIRE ", true},
        {"DEST_TIMER_INIT:3,Set_Repeat", "EXPIRE EXPIRE EXPIRE ", false},
        {"DEST_TIMER_INITMSG@:2,5", "MSG@2 MSGI@0 MSG@5 MSGI@1 EXPIRE ", true},
        {"DEST_TIMER_INITMSG@:5,2", "MSG@5 MSGI@0 MSG@2 MSGI@1 EXPIRE ", true},
        {"DEST_TIMER_INITMSG@:2 DEST_TIMER_INITMSG@:5", "MSG@2 MSGI@0 MSG@5 MSGI@1 EXPIRE ", true},
        {"DEST_TIMER_INITMSG@:2 DEST_TIMER_INIT:4.5,Set_Repeat", "MSG@2 MSGI@0 EXPIRE MSG@2 MSGI@0 EXPIRE ", false},
        {"ON:PULLED->TIMER_TRIGGER:3", "EXPIRE ", true},
        {"ON:PULLED->TIMER_TRIGGER:0,4", "", false},
        {"ON:PULLED->TIMER_TRIGGER:4,9", "EXPIRE ", true},
        {"DEST_COUNTER_INIT:3 ON:PULLED->COUNTER:-1|COUNTER:-1|COUNTER|COUNTER:-1|COUNTER:-1|COUNTER:5", "COUNT@2 COUNT@1 EXPIRE ", true},
        {"DEST_COUNTER_INIT:2147483647 ON:PULLED->COUNTER:2147483647|COUNTER:-2147483648", "COUNT@2147483647 EXPIRE ", true},
        {"ON:PULLED->GO", "GO ", true},
        {"ON:PULLED->GO_RESET", "GO ", false},
    };
    for (const auto& [text, messages, isMet] : cases) {
        SCOPED_TRACE(text);
        // Without a name the gate's notes consist of a colon and the message, and erasing the
        // colons leaves the bare messages.
        gate = &SceneObject::Create("");
        MakeLever();
        Messager& messager = Messager::Get(*gate);
        for (const char* message : {"EXPIRE", "MSG@2", "MSGI@0", "MSG@5", "MSGI@1", "COUNT@2", "COUNT@1", "COUNT@2147483647", "GO"})
            messager.SetTriggerMessage(fmt::format("NOTE:{}", message), nullptr);
        Link(text);
        std::string notes = Send("PULLED");
        for (int frame = 0; frame < 40; ++frame)
            World::Frame(0.25f);
        notes += NotingAction::Take();
        std::erase(notes, ':');
        EXPECT_EQ(notes, messages);
        EXPECT_EQ(messager.messagerConditionMet, isMet);
        // Ends timers that still repeat, so that they can't write notes into the next row.
        World::DestroyImmediate(gate);
    }

    gate = &SceneObject::Create("");
    // The timer is shorter than a frame. It expires once in each of the three frames, however
    // often 0.1 would fit into 0.25 seconds.
    Messager::Get(*gate).SetTriggerMessage("NOTE:EXPIRE TIMER_INIT:0.1,Set_Repeat", nullptr);
    for (int frame = 0; frame < 3; ++frame)
        World::Frame(0.25f);
    EXPECT_EQ(NotingAction::Take(), ":EXPIRE :EXPIRE :EXPIRE ") << "A frame that is longer than its time doesn't end it.";
}

} // namespace
