/*
 * Holds a figure in a vehicle's seat and lets it go again. SetPassengersVehicle notes the seat and
 * the vehicle's brain and frees the figure from the floor; EvaluateWeight then claims it for as
 * long as it rides. BeginAbseil starts a descent that BrainAwakeUpdate carries on each frame. The
 * end of the rope and death in the seat both lead to DecampMe, which tells the vehicle, clears the
 * state and puts the figure back on the floor.
 */
#include "ai/vehicles/AIAction_Passenger.h"

#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_Patrol.h"
#include "ai/movement/AIPathBrain.h"
#include "ai/vehicles/AIAction_PathVehicle.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/navigation/NavigationGraph.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

const AIActionRegistration<AIAction_Passenger> passenger("passenger");

} // namespace

// ---- Its seat

AIAction_PathVehicle* AIAction_Passenger::GetVehicleAction() const
{
    // Looked up anew at each call, so no pointer to the action has to be kept valid. Null before
    // it has a vehicle, after it has left, and when no such action drives the vehicle.
    return vehicle ? vehicle->FindAction<AIAction_PathVehicle>() : nullptr;
}

// A seat is above the ground, so clamping to the floor would pull its rider out of it.
void AIAction_Passenger::StayOnFloor(bool stay)
{
    AIBrain& brain = OwnerBrain();
    if (auto* moveTo = brain.FindAction<AIAction_MoveTo>())
        moveTo->allowClampToFloor = stay;
    if (auto* walking = brain.GetSceneObject().GetComponent<AIPathBrain>()) {
        walking->heightClamp = stay;
        walking->XZClampDist = -1;
    }
}

void AIAction_Passenger::SetPassengersVehicle(Transform& newSeat, AIAction_PathVehicle* action)
{
    seat = &newSeat;
    vehicle = action && action->HasBrain() ? &action->OwnerBrain() : nullptr;
    StayOnFloor(false);
}

void AIAction_Passenger::DecampMe(bool reparent)
{
    AIBrain& brain = OwnerBrain();
    // Must come before vehicle is cleared, as the action is found through it.
    if (AIAction_PathVehicle* action = GetVehicleAction())
        action->DecampPassenger(brain, reparent);
    decamp = abseiling = false;
    vehicle = nullptr;
    // The exchange gives the floor back only to one who had a seat. After this a second call finds
    // neither vehicle nor seat.
    if (std::exchange(seat, nullptr))
        StayOnFloor(true);
    if (auto* patrol = pathOnDecamp && !brain.IsDead() ? brain.FindAction<AIAction_Patrol>() : nullptr)
        patrol->LateInit(); // From its nearest waypoint on.
}

int AIAction_Passenger::EvaluateWeight()
{
    if (OwnerBrain().IsDead()) {
        // DecampMe clears the seat, so a dead rider is let go once, however often this is
        // evaluated.
        if (seat)
            DecampMe(true);
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    }
    if (!decamp)
        return Evaluation(ActionWeights::INACTIVE, "HAS LEFT");
    if (abseiling)
        return Evaluation(ActionWeights::PASSENGERPAUSE, "ABSEILS");
    if (!seat)
        return Evaluation(ActionWeights::INACTIVE, "HAS NO SEAT");
    return canShoot ? Evaluation(ActionWeights::PASSENGERPAUSE, "RIDES") : Evaluation(ActionWeights::FORCE_ACTIVE_NO_OTHERS, "ONLY RIDES");
}

// ---- By rope

void AIAction_Passenger::BeginAbseil()
{
    abseiling = true;
    abseilBlend = 0;
}

void AIAction_Passenger::BrainAwakeUpdate()
{
    if (abseiling)
        Abseil();
}

void AIAction_Passenger::Abseil()
{
    AIBrain& brain = OwnerBrain();
    Transform& place = brain.GetTransform();
    Vector3 position = place.GetPosition();
    const AIAction_PathVehicle* action = GetVehicleAction();
    const std::optional<float> measured = action ? action->GetAbseilFloorHeight() : std::nullopt;
    // From up there, a roof beside it would be nearer than the ground.
    const auto graph = NavigationGraph::GetActive();
    // The search starts at the height that the vehicle has measured, or at the figure's own if
    // there is none. With neither ground nor measurement there is nowhere to go down to, and it
    // leaves at once.
    const auto ground = graph ? graph->FindNearest({position.x, measured.value_or(position.y), position.z}) : std::nullopt;
    if (!ground && !measured)
        return DecampMe(true);
    // The clip sets the pace: its blend is the share of the way to the ground, and 60 * delta
    // counts the frame in sixtieths of a second, 2 at 30 frames a second. At 1 it is down and
    // leaves.
    abseilBlend = brain.GetAnimFloat(AnimationConstants::animVAR_AbseilBlend, 0);
    position.y =
        Zub::Math::Interp(position.y, ground ? ground->position.y : *measured, std::clamp(abseilBlend, 0.f, 1.f), 60 * Time::delta);
    place.SetPosition(position);
    if (abseilBlend >= 1)
        DecampMe(true);
}

std::string AIAction_Passenger::ActionStatus()
{
    return fmt::format("{}\nIn vehicle {}\nAbseils {}, {:.2f}", AIAction::ActionStatus(), seat ? seat->GetName() : "NONE", abseiling,
                       abseilBlend);
}

#include "ai/vehicles/AIAction_Passenger.described.h"
