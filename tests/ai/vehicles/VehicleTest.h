// VehicleTest.h: for tests of vehicles and those who ride in them.
#pragma once

#include "ai/vehicles/AIAction_PathVehicle.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/messages/Messager.h"
#include "tests/ai/movement/WalkingTest.h"
#include "tests/levelscript/messages/NotingAction.h"

// Gives tests a car of plain scene objects and the means to put a brain on it. MakeVehicle takes
// the object from MakeCar and runs PostCharacterSetup, but no frame, so a test runs frames itself.
// Follower and Drive then reach the parts that move it.
class VehicleTest : public WalkingTest
{
protected:
    /// With two seats, and a rope of three metres.
    static SceneObject& MakeCar()
    {
        SceneObject& car = SceneObject::Create("car");
        auto& follower = car.AddComponent<SplineFollower>();
        // The child that shakes or tilts while the car itself keeps its place.
        follower.driftObject = &SceneObject::Create("body", &car.GetTransform());
        for (const char* seat : {"seat1", "seat2"})
            SceneObject::Create(seat, &car.GetTransform()).GetTransform().SetLocalPosition({0, 1, 0});
        SceneObject::Create("abseilFloorMarker", &car.GetTransform()).GetTransform().SetLocalPosition({0, -3, 0});
        return car;
    }
    static AIBrain& MakeVehicle(std::string_view actions, std::shared_ptr<SMk_Spawn> spawn = nullptr)
    {
        AIBrain& brain =
            MakeBrain(fmt::format("addcomponent_charcontroller brain:isEnemy=false hit {}", actions), MakeCar(), std::move(spawn));
        brain.PostCharacterSetup();
        return brain;
    }
    static SplineFollower& Follower(const AIBrain& vehicle) { return vehicle.GetSceneObject().RequireComponent<SplineFollower>(); }
    // Needs a vehicle whose actions include pathvehicle, as the result of the search is
    // dereferenced at once.
    static AIAction_PathVehicle& Drive(const AIBrain& vehicle) { return *vehicle.FindAction<AIAction_PathVehicle>(); }
};
