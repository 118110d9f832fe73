// How drones hover along their paths, and lean as they fly.
#include "ai/bosses/AIAction_DroneCharge.h"
#include "ai/vehicles/AIAction_DroneMove.h"
#include "ai/vehicles/DroneJetControl.h"
#include "tests/ai/vehicles/VehicleTest.h"

namespace
{

// Flies drones along small paths written as JSON, and checks where they are and what their
// waypoints have told. The fixture's MakeDrone gives a figure the actions that a drone needs and a
// child body. Waypoints note their arrivals, and NotingAction::Take hands over what was noted
// since it was last asked, so the checks depend on the order of the calls. The last test needs
// neither path nor brain: it pushes a jet about and looks at how its flame turns.
constexpr float frame = 1 / 60.f;

class DroneTest : public VehicleTest
{
protected:
    static AIBrain& MakeDrone(std::string_view actions, Vector3 place = {})
    {
        SceneObject& figure = SceneObject::Create("Drone");
        figure.GetTransform().SetPosition(place);
        // The body starts off centre on purpose, so that StaysWhereItIsWithoutAPath can see that
        // it is brought to the middle of the figure.
        SceneObject::Create("Drone", &figure.GetTransform()).GetTransform().SetLocalPosition({1, 1, 1});
        AIBrain& drone = MakeBrain(fmt::format("addcomponent_charcontroller sethealth destructible {}", actions), figure);
        drone.SetFullHealth(100, 100);
        return drone;
    }
};

TEST_F(DroneTest, WaitsAtEachWaypointAsThatSays)
{
    // Both styles fly with frames of a sixtieth and of a tenth of a second, and the bounds below
    // are wide enough to fit the four flights.
    for (const char* style : {"0", "1"})
        for (const float length : {frame, 0.1f}) {
            SCOPED_TRACE(fmt::format("{} {}", style, length));
            Load(R"({
                "paths": [{"pathID": "Round", "pathType": 0, "waypointList": [
                    {"markupID": "a", "markUpPos": {"y": 3, "z": 8}, "radius": 0.5, "navigateType": 12, "value1": 4, "value2": 4.01},
                    {"markupID": "b", "markUpPos": {"x": 8, "y": 3, "z": 8}, "radius": -2, "navigateType": 3, "radius2": 1},
                    {"markupID": "c", "markUpPos": {"x": 8, "y": 3}, "radius": 1}]}],
                "messages": [{"fromMarkupName": "a", "toMarkupName": "a", "messageParams": "ON:ARRIVE@->NOTE:here"},
                    {"fromMarkupName": "b", "toMarkupName": "b", "messageParams": "ON:ARRIVE@->NOTE:here ON:OPEN->GO_RESET"},
                    {"fromMarkupName": "c", "toMarkupName": "c", "messageParams": "ON:ARRIVE@->NOTE:here"}]})");
            const AIBrain& drone = MakeDrone(fmt::format(
                "aimandfire dronecharge:chargeSwitchMin=1:chargeSwitchMax=1 dronemove:pathName=Round:maxSpeed=4:moveStyle={}", style));
            const Transform& place = drone.GetTransform();
            Run(1, length);
            // At no more than 4 metres a second it can't be beyond 4 after the first second, and
            // 2.8 is the least that is accepted.
            EXPECT_NEAR(place.GetPosition().z, 3.4f, 0.6f);
            // A frame without length would make a speed of nought divided by nought, and such a
            // value would stay in the position for good.
            World::Frame(0);
            EXPECT_TRUE(std::isfinite(place.GetPosition().z));
            // Five seconds in all are enough for the eight metres to a, but it has to be waiting
            // there still.
            Run(4, length);
            EXPECT_EQ(NotingAction::Take(), "a:here ");
            EXPECT_LT(Distance(place.GetPosition(), {0, 3, 8}), 0.6f);
            // It leaves a by itself, and then hangs at b until its condition is met. The long run
            // shows that hovering there doesn't tell the arrival again.
            Run(8, length);
            EXPECT_EQ(NotingAction::Take(), "b:here ") << "once";
            EXPECT_LT(Distance(place.GetPosition(), {8, 3, 8}), 2);
            EXPECT_TRUE(drone.FindAction<AIAction_DroneCharge>()->chargeActive) << "This waypoint lets it.";
            // The test ends the charge itself and then meets the condition of b, the second in the
            // list. The flight to c needs both statements to come before the next run.
            drone.FindAction<AIAction_DroneCharge>()->chargeActive = false;
            Messager::Get(scenario.GetPathByName("Round", false)->waypointList[1]->MarkUpVal()->GetSceneObject()).messagerConditionMet =
                true;
            Run(4, length);
            EXPECT_EQ(NotingAction::Take(), "c:here ");
            // The next flight loads the same names again, so this drone has to be gone by then.
            World::DestroyImmediate(&drone.GetSceneObject());
        }
}

// The way has a single waypoint two metres off, reached in a second or so. The rest of the five
// seconds would show a second arrival.
TEST_F(DroneTest, ArrivesOnceWhereItsWayEnds)
{
    Load(R"({"paths": [{"pathID": "There", "pathType": 3, "waypointList": [{"markupID": "a", "markUpPos": {"z": 2}, "radius": 1}]}],
        "messages": [{"fromMarkupName": "a", "toMarkupName": "a", "messageParams": "ON:ARRIVE@->NOTE:here"}]})");
    MakeDrone("dronemove:pathName=There:maxSpeed=4");
    Run(5);
    EXPECT_EQ(NotingAction::Take(), "a:here ");
}

TEST_F(DroneTest, StaysWhereItIsWithoutAPath)
{
    const Transform& place = MakeDrone("dronemove", {5, 6, 7}).GetTransform();
    Run(2);
    // The comparison is exact: even a slight sway would fail.
    EXPECT_EQ(place.GetPosition(), (Vector3{5, 6, 7}));
    EXPECT_EQ(place.GetChildren()[0]->GetLocalPosition(), Vector3::zero);
}

TEST_F(DroneTest, JetsLeanAsItFlies)
{
    // Leaning grows with speed up to a limit. Forward, 0.5 gives 12.5 degrees, while 2 gives 45
    // and not 50; backward it ends at 20. Sideways, 1 gives 22.5 degrees of roll and 5 of heading,
    // and -8 stops at 45 and at the headingMax of 10. The 9 upwards in the second case changes
    // nothing.
    struct Case {
        Vector3 velocity;
        Vector3 lean; ///< in degrees
    };
    for (const bool useSpring : {false, true})
        for (const auto& [velocity, lean] : {Case{{0, 0, 0.5f}, {12.5f, 0, 0}}, Case{{0, 9, -3}, {-20, 0, 0}},
                                             Case{{1, 0, 2}, {45, -5, -22.5f}}, Case{{-8, 0, 2}, {45, 10, 45}}}) {
            SceneObject& jet = SceneObject::Create("jet");
            auto& control = jet.AddComponent<DroneJetControl>();
            // The control sits on the jet, whose movement it follows, but turns this child, so the
            // jet itself keeps its rotation.
            control.targetTransform = &SceneObject::Create("flame", &jet.GetTransform()).GetTransform();
            control.useHeading = true;
            control.headingMax = 10;
            control.useSpring = useSpring;
            // Each tenth frame has no length, and the jet isn't moved just before it, so a steady
            // speed is seen throughout: frame 9 leaves it in place, and frame 10 finds no way in
            // no time. That leaves 81 real frames, 1.35 seconds, for the spring to come to rest.
            for (int i = 0; i < 90; ++i) {
                World::Frame(i % 10 ? frame : 0);
                jet.GetTransform().SetPosition(jet.GetTransform().GetPosition() + velocity * (i % 10 == 9 ? 0 : frame));
            }
            // One angle between the two rotations covers all three axes at once.
            EXPECT_LT(AngleBetween(control.targetTransform->GetLocalRotation(), Quaternion::Euler(lean)), 1)
                << velocity.x << " " << velocity.z;
        }
}

} // namespace
