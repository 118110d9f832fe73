/*
 * Runs waypoint scripts through a brain that has the script action and a bell, which records what
 * the script hands to it. Arrive sets the script and reports the arrival at the waypoint, Ring
 * lets frames of half a second pass and takes the record. The tests thus compare a script with the
 * string of its rings, over one frame or over several when it has to wait.
 */
#include "levelscript/nodescripts/AIAction_NodeScript.h"

#include "core/Rand.h"
#include "engine/Log.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"
#include "tests/support/BrainTest.h"

namespace
{

/// What scripts hand to it.
class BellAction final : public AIAction
{
    REFLECTED_OBJECT(BellAction)

public:
    // A space follows each action, so that an empty one can be seen too: a bare "bell" adds just
    // the space.
    void ProcessActionString(std::string_view action, std::string /*returnMessage*/) override { rung += std::string(action) + " "; }

    TRANSIENT std::string rung;
};
DESCRIBE(BellAction, AIAction){.fields = {TRANSIENT_FIELD(rung)}};
// Registered under the name by which both the brain's action list and the scripts address it.
const AIActionRegistration<BellAction> bell("bell");

class NodeScriptTest : public BrainTest
{
protected:
    NodeScriptTest() : brain(MakeBrain("nodescript bell"))
    {
        place.AddComponent<MarkUp>();
        waypoint->markupID = "Corner";
        waypoint->behaviourFlags = SMk_Waypoint::WPBehaviourFlags::HasScript;
        waypoint->SetMarkUpVal(place.GetComponent<MarkUp>());
    }

    void Arrive(const char* script)
    {
        waypoint->wpScript = script;
        brain.HandlePathArriveAt(*waypoint, nullptr);
    }
    /// What has rung after so many frames of half a second.
    std::string Ring(int frames = 1)
    {
        for (int frame = 0; frame < frames; ++frame)
            World::Frame(0.5f);
        // Empties the record as well, so the next call tells only what has rung since.
        return std::exchange(brain.FindAction<BellAction>()->rung, "");
    }
    AIAction_NodeScript& GetAction() { return *brain.FindAction<AIAction_NodeScript>(); }

    AIBrain& brain;
    SceneObject& place = SceneObject::Create("Corner");
    const std::shared_ptr<SMk_Waypoint> waypoint = std::make_shared<SMk_Waypoint>();
    const LogCapture log;
};

TEST_F(NodeScriptTest, LeadsThroughGroupsInTheirOrder)
{
    // An arrow calls a group and comes back after its #END, while a group met in passing is
    // skipped. In the third case the call rings a, the script goes on with b, passes over the
    // group and calls it again: "a b a ". Calling a missing group or an unknown action is no
    // error. A line such as "..a" goes to the action named by "..bell".
    const struct {
        const char *script, *rung;
    } cases[] = {
        {"bell.a\r\n// bell.x\n\nbell.b(1.5,2.5)\nnobody.c\nbell", "a b(1.5,2.5)  "},
        {"..bell\n..a\n ..b", "a b "},
        {"->#Late\nbell.b\n#Late\nbell.a\n->#Missing\n#END\n->#Late", "a b a "},
        {"#SELECT\nbell.a\n#END\nbell.b\n#SELECTVERSION\nbell.c\nbell.d\n#END", "a b c "},
        {"#SELECT%\n100%bell.a\n#END", "a "},
        {"#Outer\n#SELECT\nbell.a\n#END\nbell.b\n#END\n->#Outer", "a b "},
    };
    Rand::SetRandomSeed(5);
    for (const auto& [script, rung] : cases) {
        Arrive(script);
        EXPECT_EQ(Ring(), rung) << script;
        EXPECT_FALSE(GetAction().IsRunning());
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(NodeScriptTest, ChoosesByWeight)
{
    int many = 0;
    for (int i = 0; i < 1000; ++i) {
        Arrive("#SELECT%\n30%bell.few\n70%bell.many\n#END");
        many += Ring() == "many ";
    }
    // No seed is set here, hence the wide band from 640 to 740. Swapped weights would give about
    // 300.
    EXPECT_NEAR(many, 690, 50);
}

TEST_F(NodeScriptTest, Waits)
{
    // WAIT holds until the callback, however many frames pass. DELAY:1 takes two frames of half a
    // second, DELAY:0 doesn't hold up the script, and MSGWAIT is passed because the place has no
    // messager yet.
    Arrive("bell.a\nWAIT\nbell.b\nDELAY:1\nbell.c\nDELAY:0\nbell.d\nMSGWAIT\nbell.e");
    EXPECT_EQ(Ring(5), "a ");
    GetAction().ProcessCallbackMessage("");
    EXPECT_EQ(Ring(2), "b ");
    EXPECT_EQ(Ring(3), "c d e ") << "There is no messager.";

    Messager& messager = Messager::Get(place);
    Arrive("MSGWAIT\nbell.a\nMSGWAIT\nbell.b");
    EXPECT_EQ(Ring(3), "");
    // The first MSGWAIT uses up the condition, so the second one holds again.
    messager.messagerConditionMet = true;
    EXPECT_EQ(Ring(3), "a ") << "Each one needs it anew.";
    EXPECT_FALSE(messager.messagerConditionMet);
    Arrive("DELAY:1\nbell.c");
    // Would let the old script ring b if it were still waiting.
    messager.messagerConditionMet = true;
    EXPECT_EQ(Ring(9), "c ") << "The next script ends this one.";
}

TEST_F(NodeScriptTest, AMistakeEndsOnlyItsOwnScript)
{
    // An #END without a group, a group that calls itself, a delay that is no number, and weights
    // that are no number or negative. In the first case even the bell before the mistake stays
    // silent, so the script is rejected before any of it runs.
    for (const char* script :
         {"bell.x\n#END", "->#Round\n#Round\n->#Round\n#END", "DELAY:soon", "#SELECT%\nmany%bell.x\n#END", "#SELECT%\n-5%bell.x\n#END"}) {
        const int errors = log.Count(LogLevel::Error);
        Arrive(script);
        EXPECT_EQ(Ring(), "") << script;
        EXPECT_FALSE(GetAction().IsRunning());
        EXPECT_EQ(log.Count(LogLevel::Error), errors + 1) << script;
        Arrive("bell.a");
        EXPECT_EQ(Ring(), "a ");
    }
}

} // namespace
