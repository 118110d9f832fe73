// A waypoint at which a link only ends, such as "ON:DEATH->GO", holds whoever comes until that command runs.
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/nodescripts/AIAction_NodeScript.h"
#include "tests/ai/vehicles/VehicleTest.h"

namespace
{

// The path runs along x at z = 5, from 4 through the gate at 8 to 20, so the x of a position tells
// whether somebody has passed.
class GateTest : public VehicleTest
{
protected:
    // Doubled braces become single ones in fmt; the two single pairs take the path type and
    // further JSON fields of the gate. The fields can't be empty, because a comma already stands
    // before them.
    void LoadGate(int pathType, std::string_view fields) const
    {
        Load(fmt::format(R"({{
            "paths": [{{"pathID": "Way", "pathType": {}, "waypointList": [
                {{"markupID": "Start", "markUpPos": {{"x": 4, "z": 5}}, "markupRot": {{"y": 90}}, "radius": 0.5}},
                {{"markupID": "Gate", "markUpPos": {{"x": 8, "z": 5}}, "radius": 0.5, {}}},
                {{"markupID": "End", "markUpPos": {{"x": 20, "z": 5}}, "radius": 0.5}}]}}],
            "emptyMarkUps": [{{"markupID": "Guard"}}],
            "messages": [{{"fromMarkupName": "Guard", "toMarkupName": "Gate", "messageParams": "ON:DEATH->GO"}}]}})",
                         pathType, fields));
    }
    // The guard needn't exist as a character: its marker's messager gets DEATH, and the link
    // passes GO on to the gate.
    void Open() const { Messager::Get(scenario.GetEmptyByName("Guard")->MarkUpVal()->GetSceneObject()).MessageSend("DEATH"); }
    static void Pass(float seconds) { Run(seconds, 0.05f); }
};

TEST_F(GateTest, HoldsWalkersAndVehiclesUntilItIsOpened)
{
    for (const bool drives : {false, true}) {
        LoadGate(drives ? 5 : 3, R"("navigateType": 3)");
        const AIBrain& brain = drives ? MakeVehicle("pathvehicle:pathName=Way:speed=4 pathvehiclepause")
                                      : MakeWalker({4, 0, 5}, "enemypatrol:pathName=Way enemypatrolpause");
        // The gate is only 4 away from the start, so 12 seconds are ample to get past it. Being
        // within its radius then means being held.
        Pass(12);
        EXPECT_NEAR(brain.GetTransform().GetPosition().x, 8, 0.5f) << drives;
        Open();
        Pass(4);
        EXPECT_GT(brain.GetTransform().GetPosition().x, 9) << drives;
        // Gone at once, before the next round loads its own level.
        World::DestroyImmediate(&brain.GetSceneObject());
    }
}

TEST_F(GateTest, HoldsTheWaypointsScriptUntilItIsOpened)
{
    LoadGate(3, R"("behaviourFlags": 65536, "wpScript": "MSGWAIT")");
    AIBrain& walker = MakeWalker({8, 0, 5}, "nodescript");
    // The walker already stands at the gate, node 1 of the path. Reporting the arrival by hand
    // starts the script without any walking.
    walker.HandlePathArriveAt(*scenario.pathList.at(0)->waypointList.at(1), nullptr);
    Pass(2);
    EXPECT_TRUE(walker.FindAction<AIAction_NodeScript>()->IsRunning());
    Open();
    Pass(1);
    EXPECT_FALSE(walker.FindAction<AIAction_NodeScript>()->IsRunning());
}

} // namespace
