// What scripts do with vehicles and tanks. A passenger's marker has a link to that of the vehicle, such as
// "ON:SPAWNED->VEHICLE_PARENT:Seat1".
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/movement/AIPathBrain.h"
#include "ai/vehicles/AIAction_Passenger.h"
#include "ai/vehicles/AIAction_PathVehicle.h"
#include "ai/vehicles/AIAction_Tank.h"
#include "core/Helper.h"
#include "engine/animation/Animator.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/MessagerAction_Figure.h"
#include "missions/scenario/ScenarioManager.h"
#include "ui/hud/EnemyTagManager.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

/// How the source of a command, who is at another marker, gets his place in the vehicle.
struct Seating {
    std::string_view node; ///< below the vehicle; the vehicle itself if empty
    bool reset = true;     ///< he goes to the seat's own place. Otherwise he is attached where he is
    bool unparentOnDeath = true;
    bool enableNode = true;
    std::int32_t trigger = 0; ///< of his animator; 0 for none
};

/// On the marker of the vehicle's spawn point.
class MessagerAction_Vehicle final : public MessagerAction_Figure
{
    REFLECTED_OBJECT(MessagerAction_Vehicle)

public:
    /// Null if nobody is there who drives along a path.
    AIAction_PathVehicle* GetPathVehicle()
    {
        const AIBrain* vehicle = GetFigure();
        return vehicle ? vehicle->FindAction<AIAction_PathVehicle>() : nullptr;
    }

    void Seat(SceneObject& source, const Seating& seating)
    {
        AIBrain* vehicle = GetFigure();
        Transform* seat = vehicle ? &vehicle->GetTransform() : nullptr;
        if (vehicle && !seating.node.empty())
            seat = Helper::FindInChildren<Transform>(vehicle, seating.node);
        if (!seat)
            return;
        if (!seating.node.empty() && seating.enableNode)
            LevelObjects::SetActive(seat->GetSceneObject(), true);
        auto* point = dynamic_cast<SMk_Spawn*>(GetRecord(source));
        if (!point) {
            LevelObjects::NotePlace(source.GetTransform());
            source.GetTransform().SetParent(seat);
            return;
        }
        AIBrain* rider = point->GetBrain();
        if (!rider || rider == vehicle || rider->IsDead())
            return;
        if (!seating.node.empty() && seating.enableNode)
            LinkAnimator(*rider, *vehicle, *seat);
        point->ParentTo(*seat, vehicle->GetSceneObject(), seating.reset);
        Board(*rider, *seat, seating);
    }

    /// "SPAWN" lets it come, "TAGENEMY" marks it, as if the player had done so. Only the first of these words counts.
    void Command_Default(std::string_view parameters, SceneObject& /*source*/) override
    {
        SMk_Spawn* point = GetPoint();
        for (const std::string_view word : CommandValues(parameters))
            if (word == "TAGENEMY") {
                if (AIBrain* brain = GetFigure())
                    EnemyTagManager::Instance()->TagEnemy(*brain);
                return;
            } else if (word == "SPAWN") {
                if (point)
                    point->Spawn(nullptr, "");
                return;
            }
    }

    void EachFrame() override
    {
        const auto vehicle = boarded.lock();
        if (!vehicle || !vehicle->HasBrain() || !vehicle->PassengersDecamped())
            return;
        boarded.reset();
        MessageSend("EMPTY");
    }

private:
    /// A part of the vehicle that moves with him goes with him when he leaves, but nobody who sits there, too.
    static void LinkAnimator(AIBrain& rider, const AIBrain& vehicle, const Transform& seat)
    {
        for (Animator* animator : seat.GetSceneObject().GetComponentsInChildren<Animator>(true))
            if (animator->GetSceneObject().GetComponentInParent<AIBrain>(true) == &vehicle) {
                rider.linkedAnimator = animator;
                return;
            }
    }

    void Board(AIBrain& rider, Transform& seat, const Seating& seating)
    {
        if (auto* walking = rider.GetSceneObject().GetComponent<AIPathBrain>()) {
            walking->XZClampDist = -1;
            walking->heightClamp = false;
        }
        if (Animator* animator = seating.trigger != 0 ? rider.OwnerAnim() : nullptr)
            animator->SetFlag(seating.trigger);
        AIAction_PathVehicle* vehicle = GetPathVehicle();
        if (!vehicle)
            return;
        boarded = std::static_pointer_cast<AIAction_PathVehicle>(vehicle->shared_from_this());
        if (seating.unparentOnDeath)
            vehicle->AddPassenger(rider);
        else
            vehicle->AddDriver(rider);
        if (auto* passenger = rider.FindAction<AIAction_Passenger>())
            passenger->SetPassengersVehicle(seat, vehicle);
    }

    std::weak_ptr<AIAction_PathVehicle> boarded; ///< until nobody is left in it. The next vehicle of the point has others
};
DESCRIBE(MessagerAction_Vehicle, MessagerAction_Figure){};

using Vehicle = MessagerAction_Vehicle;

// ---- Who rides in it

void SeatPassenger(Vehicle& vehicle, std::string_view parameters, SceneObject& source)
{
    const CommandValues values(parameters);
    vehicle.Seat(source, {.node = values.GetCount() > 0 ? values.Text(0) : "",
                          .reset = values.GetCount() <= 1 || values.Truth(1),
                          .unparentOnDeath = values.GetCount() <= 2 || values.Truth(2),
                          .enableNode = values.GetCount() <= 3 || values.Truth(3)});
}

/// He goes on looking where he has looked.
void SeatPlayer(Vehicle& vehicle, std::string_view parameters, SceneObject& source)
{
    const auto* marker = source.GetComponent<MarkUp>();
    const auto* player = marker ? dynamic_cast<const SMk_Player*>(marker->smkOwner.get()) : nullptr;
    std::vector<std::pair<Ref<Transform>, Quaternion>> rotations;
    if (player)
        for (const SceneObject* figure : player->GetFigures())
            rotations.emplace_back(&figure->GetTransform(), figure->GetTransform().GetLocalRotation());
    SeatPassenger(vehicle, parameters, source);
    for (const auto& [figure, rotation] : rotations)
        if (figure)
            figure->SetLocalRotation(rotation);
}

void SeatDriver(Vehicle& vehicle, std::string_view node, SceneObject& source)
{
    vehicle.Seat(source, {.node = node, .unparentOnDeath = false});
}

void SeatAbseiler(Vehicle& vehicle, std::string_view node, SceneObject& source)
{
    constexpr float fromHelicopter = 6;
    vehicle.Seat(source, {.node = node, .trigger = AnimationConstants::animTR_SpawnWait});
    if (Animator* animator = vehicle.GetAnimator())
        animator->SetNumber(AnimationConstants::animVAR_SpawnType, fromHelicopter);
}

void LetPlayerOut(Vehicle& vehicle, std::string_view id, SceneObject& /*source*/)
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (!scenario || !vehicle.GetPathVehicle() || scenario->FindSpawnByMarkupID(id))
        return;
    const auto point = scenario->FindPlayerSpawnByMarkupID(id);
    const AIBrain* player = point ? point->GetBrain() : nullptr;
    if (auto* passenger = player ? player->FindAction<AIAction_Passenger>() : nullptr)
        passenger->DecampMe(true);
}

// ---- What it does

void Repath(Vehicle& vehicle, std::string_view path, SceneObject& /*source*/)
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (AIAction_PathVehicle* action = scenario ? vehicle.GetPathVehicle() : nullptr)
        action->SwapPath(scenario->GetPathByName(path, false), false);
}

void SetParameters(Vehicle& vehicle, std::string_view behaviour, SceneObject& /*source*/)
{
    if (AIBrain* brain = vehicle.TakeLastFigure())
        AIBrainManager::Instance()->SetActionParameters(*brain, behaviour);
}

/// "strafe:speed=2" goes to that action, which begins from its defaults and learns the source's name.
void Configure(Vehicle& vehicle, std::string_view parameters, SceneObject& source, std::string_view prefix)
{
    const std::size_t colon = parameters.find(':');
    if (colon == std::string_view::npos || colon == 0 || colon + 1 == parameters.size())
        throw std::invalid_argument(fmt::format("\"{}\" is no action with values.", parameters));
    SetParameters(vehicle,
                  fmt::format("{}:{}_UseDefaults=true:{}:{}_CommitParams={}", parameters.substr(0, colon), prefix,
                              parameters.substr(colon + 1), prefix, source.GetName()),
                  source);
}

void ConfigureTransPath(Vehicle& vehicle, std::string_view parameters, SceneObject& source)
{
    Configure(vehicle, parameters, source, "TransPath");
}

const MessagerKeyword<Vehicle>
    vehicleKeyword("VEHICLE",
                   {
                       // "Seat1": who is where the link begins takes that seat of the vehicle, and dies with it. Three more values, which
                       // are true without them: he moves to the seat, he isn't the driver, the seat's object becomes active.
                       {"PARENT", &SeatPassenger},
                       // "Seat1": the same for players, who go on looking where they have looked.
                       {"PARENTPVP", &SeatPlayer},
                       // "Seat1": he takes that seat and drives. Once he is dead, the vehicle stops.
                       {"DRIVER", &SeatDriver},
                       // "Seat1": the same.
                       {"WEAPON", &SeatDriver},
                       // "Rope1": he takes that seat, from which he leaves a helicopter by rope.
                       {"ABSEILER", &SeatAbseiler},
                       // "Round": it follows that path from where it is.
                       {"REPATH", &Repath},
                       // "Player1": the player of that marker gets off. Enemies do so by their clips.
                       {"DECAMP", &LetPlayerOut},
                       // "pathvehicle:speed=8": sets fields of its actions, as the text of a brain does.
                       {"SETPARAMS", &SetParameters},
                       // "strafe:speed=2": the same for an action with fields StrafePath_UseDefaults and StrafePath_CommitParams, which
                       // become true and the name of the marker at which the link begins.
                       {"STRAFEPATHCONFIG", [](Vehicle& vehicle, std::string_view parameters,
                                               SceneObject& source) { Configure(vehicle, parameters, source, "StrafePath"); }},
                       // The same with TransPath_ in these names.
                       {"TRANSPATHCONFIG", &ConfigureTransPath},
                       // The same with TransPath_ in these names, too.
                       {"DIRECTTRANSPATHCONFIG", &ConfigureTransPath},
                       // The same with Cover_ in these names.
                       {"COVERCONFIG", [](Vehicle& vehicle, std::string_view parameters,
                                          SceneObject& source) { Configure(vehicle, parameters, source, "Cover"); }},
                       // "20": it drives 20 metres while the next film plays.
                       {"DRIVEFROMCUTSCENE",
                        [](Vehicle& vehicle, std::string_view distance, SceneObject&) {
                            if (AIAction_PathVehicle* action = vehicle.GetPathVehicle())
                                action->DriveWithNextFilm(ReadNumber(distance));
                        }},
                   });

// ---- Tanks

/// On the marker of its spawn point.
class MessagerAction_Tank final : public MessagerAction_Figure
{
    REFLECTED_OBJECT(MessagerAction_Tank)

public:
    AIAction_Tank* GetTank()
    {
        const AIBrain* brain = GetFigure();
        return brain ? brain->FindAction<AIAction_Tank>() : nullptr;
    }
};
DESCRIBE(MessagerAction_Tank, MessagerAction_Figure){};

/// Nothing if no tank is there.
template<auto function>
void ForTank(MessagerAction_Tank& action, std::string_view parameters, SceneObject& /*source*/)
{
    if (AIAction_Tank* tank = action.GetTank())
        function(*tank, CommandValues(parameters));
}

/// Null if nobody has the name.
AIBrain* FindTarget(AIAction_Tank& tank, const CommandValues& values)
{
    tank.SetNewTarget(std::string(values.Text(0)));
    return tank.targetChar ? tank.targetChar->GetAIBrain() : nullptr;
}

const MessagerKeyword<MessagerAction_Tank>
    tankKeyword("TANK",
                {
                    // "Mark2,3": it aims at who is at that marker, and fires once after three seconds.
                    {"TARGET", &ForTank<[](AIAction_Tank& tank, const CommandValues& values) {
                         const float fireDelay = values.Number(1, -1);
                         if (AIBrain* target = FindTarget(tank, values))
                             tank.SetTarget(target, fireDelay);
                         else
                             tank.SkipTarget();
                     }>},
                    // "Mark2": it follows him, and fires whenever it points at him.
                    {"TRACKTARGET", &ForTank<[](AIAction_Tank& tank, const CommandValues& values) {
                         if (AIBrain* target = FindTarget(tank, values))
                             tank.SetTrackTarget(target);
                     }>},
                    // The gunner comes out.
                    {"ACTIVATEGUNNER", &ForTank<[](AIAction_Tank& tank, const CommandValues&) { tank.ActivateGunner(); }>},
                    // "false": he stays inside when the tank's eye is destroyed.
                    {"ACTIVATEGUNNERAUTO", &ForTank<[](AIAction_Tank& tank, const CommandValues& values) {
                         tank.SetGunnerProperties(values.GetCount() == 0 || values.Truth(0), values.Number(1, 0));
                     }>},
                    // "30,20,true": its turret turns by 30 degrees a second, its gun rises by 20, and only once the turret has turned.
                    {"SETTURRET", &ForTank<[](AIAction_Tank& tank, const CommandValues& values) {
                         tank.SetTurretProperties(values.Number(0, -1), values.Number(1, -1), values.GetCount() > 2 && values.Truth(2));
                     }>},
                    // "Flag,Lamp": of its parts that may be hidden, only these show.
                    {"SETACTIVECOMPONENTS", &ForTank<[](AIAction_Tank& tank, const CommandValues& values) {
                         tank.SetActiveComponents(std::vector<std::string>(values.begin(), values.end()));
                     }>},
                });

} // namespace
