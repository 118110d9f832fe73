// What scripts do with vehicles, but for seats: see tests/ai/vehicles/RiderTest.cpp.
#include "ai/vehicles/AIAction_Passenger.h"
#include "levelscript/messages/MessagerAction.h"
#include "tests/ai/vehicles/VehicleTest.h"

namespace
{

/// Whose values scripts set.
class ConfiguredAction final : public AIAction
{
    // The script texts below write "configured:speed=2", and this action takes such values, so a
    // test can read directly what a command has set.
    REFLECTED_OBJECT(ConfiguredAction)

public:
    float speed = 1;
    bool Cover_UseDefaults = false;
    std::string Cover_CommitParams;
    bool StrafePath_UseDefaults = false;
    std::string StrafePath_CommitParams;
};
// The fields are described by name so that text like "speed=2" finds them. The tests expect the
// cover and strafe fields to be filled by the commands themselves, as no parameter in them names
// those fields.
DESCRIBE(ConfiguredAction, AIAction){.fields = {FIELD(speed), FIELD(Cover_UseDefaults), FIELD(Cover_CommitParams),
                                                FIELD(StrafePath_UseDefaults), FIELD(StrafePath_CommitParams)}};
const AIActionRegistration<ConfiguredAction> configured("configured");

class VehicleCommandsTest : public VehicleTest
{
protected:
    VehicleCommandsTest()
    {
        scenario.markupSections.emplace_back(&SceneObject::Create("Player", scenario.GetTransform().GetParent()));
        Load(R"({
            "paths": [{"pathID": "Way", "pathType": 5, "waypointList": [{"markupID": "a"}, {"markupID": "b", "markUpPos": {"z": 500}}]},
                {"pathID": "Other", "pathType": 5, "waypointList": [{"markupID": "c", "markUpPos": {"x": 3}}, {"markupID": "d", "markUpPos": {"x": 3, "z": 500}}]}],
            "spawnPoints": [{"markupID": "Car"}, {"markupID": "Rider"}],
            "playerMarkups": [{"markupID": "Start", "isPlayer": true}]})");
        // The car gets the path and the configured action together, so a single SETPARAMS can
        // address both. It starts on Way, where x stays 0.
        car = &MakeVehicle("pathvehicle:pathName=Way configured", scenario.FindSpawnByMarkupID("Car"));
        World::Frame(0.01f);
    }
    /// By an object of that name.
    void Do(std::string_view command, std::string_view parameters, SceneObject& source) const
    {
        // The command runs on the object of the Car's marker, not on the car itself.
        SceneObject& marker = scenario.FindSpawnByMarkupID("Car")->MarkUpVal()->GetSceneObject();
        const auto* type = MessagerActionType::Find("VEHICLE");
        auto* action = marker.GetComponent<MessagerAction>();
        // Added with the first command and reused by those that follow, so a test's commands all
        // go to one action.
        if (!action)
            action = CastTo<MessagerAction>(&marker.AddComponent(type->type));
        action->DoAction(command, parameters, source);
    }

    Ref<AIBrain> car;
};

TEST_F(VehicleCommandsTest, ScriptsChangeItsActionsAndPath)
{
    SceneObject& source = SceneObject::Create("gate");
    const ConfiguredAction& action = *car->FindAction<ConfiguredAction>();
    Do("SETPARAMS", "configured:speed=2 pathvehicle:autorespawn=true", source);
    EXPECT_EQ(action.speed, 2);
    EXPECT_TRUE(Drive(*car).autorespawn);
    // Besides passing the parameters on, this turns the defaults on and notes the name of the
    // source, here "gate".
    Do("COVERCONFIG", "configured:speed=3", source);
    EXPECT_EQ(action.speed, 3);
    EXPECT_TRUE(action.Cover_UseDefaults);
    EXPECT_EQ(action.Cover_CommitParams, "gate");
    Do("STRAFEPATHCONFIG", "configured:speed=4", source);
    EXPECT_EQ(action.StrafePath_CommitParams, "gate");
    // A parameter without a value is refused with an exception and not with a line in the log,
    // which the next check keeps free of errors.
    EXPECT_THROW(Do("STRAFEPATHCONFIG", "configured", source), std::invalid_argument);
    EXPECT_EQ(log.Count(LogLevel::Error), 0);

    // The paths differ in x, 0 for Way and 3 for Other, so x tells which one the car follows. An
    // unknown name leaves it where it was.
    Do("REPATH", "Nowhere", source);
    Run(0.1f);
    EXPECT_NEAR(car->GetTransform().GetPosition().x, 0, 0.01f);
    Do("REPATH", "Other", source);
    Run(0.1f);
    EXPECT_NEAR(car->GetTransform().GetPosition().x, 3, 0.01f);
    Do("DRIVEFROMCUTSCENE", "12", source);
    EXPECT_EQ(Drive(*car).cutsceneDriveDistance, 12);
}

TEST_F(VehicleCommandsTest, OnlyPlayersAreToldToGetOut)
{
    SceneObject& crate = SceneObject::Create("crate");
    // An unknown name leaves the crate without a parent, while the name of a seat puts it below
    // that seat.
    Do("PARENT", "nowhere", crate);
    EXPECT_FALSE(crate.GetTransform().GetParent());
    Do("PARENT", "seat1", crate);
    EXPECT_EQ(crate.GetTransform().GetParent()->GetName(), "seat1");

    // Rider is among the spawn points and Start among the player's markups, hence the two lookups.
    for (const char* point : {"Rider", "Start"}) {
        const bool isPlayer = std::string_view(point) == "Start";
        const std::shared_ptr<SMk_Spawn> spawn = isPlayer ? scenario.FindPlayerSpawnByMarkupID(point) : scenario.FindSpawnByMarkupID(point);
        const AIBrain& rider = MakeBrain("addcomponent_charcontroller brain sethealth passenger", SceneObject::Create("figure"), spawn);
        SceneObject& marker = spawn->MarkUpVal()->GetSceneObject();
        Do("PARENT", "seat2", marker);
        // Asks the brain anew at each call, as the answer must change between PARENT and DECAMP.
        const auto isSeated = [&] { return rider.FindAction<AIAction_Passenger>()->IsPassenger(); };
        if (!isPlayer)
            EXPECT_TRUE(isSeated());
        Do("DECAMP", point, marker);
        // The same command gets the player out but leaves the other one in his seat.
        EXPECT_EQ(isSeated(), !isPlayer);
    }
}

} // namespace
