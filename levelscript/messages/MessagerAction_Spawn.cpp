#include <optional>

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/combat/AIAction_Attack.h"
#include "ai/combat/AIAction_BreachReact.h"
#include "ai/combat/AIAction_GatBot.h"
#include "ai/hits/AIAction_CivilianToAlien.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "ai/vehicles/AIAction_Passenger.h"
#include "engine/NumberText.h"
#include "engine/SceneObject.h"
#include "engine/animation/AnimatorController.h"
#include "levelscript/BreachModeManager.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/MessagerAction_Figure.h"
#include "missions/EventServices.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioManager.h"
#include "ui/hud/EnemyTagManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/PlayerController.h"

namespace
{

using namespace AnimationConstants;

/// Lets figures come, and tells them what to do.
class MessagerAction_Spawn final : public MessagerAction_Figure
{
    REFLECTED_OBJECT(MessagerAction_Spawn)

public:
    /// "SPAWN" lets somebody come, "TAGENEMY" marks who is there, as if the player had done so. Only the first of these words counts.
    void Command_Default(std::string_view parameters, SceneObject& /*source*/) override
    {
        for (const std::string_view word : CommandValues(parameters))
            if (word == "TAGENEMY") {
                if (AIBrain* brain = GetFigure())
                    EnemyTagManager::Instance()->TagEnemy(*brain);
                return;
            } else if (word == "SPAWN") {
                SMk_Spawn* point = GetPoint();
                if (point && (point->hiddenTargetID.empty() || EventServices::canSpawnHiddenTarget(point->hiddenTargetID)))
                    point->Spawn(nullptr, "");
                return;
            }
    }
};
DESCRIBE(MessagerAction_Spawn, MessagerAction_Figure){};

using Spawn = MessagerAction_Spawn;

// ---- How they come

struct SpawnBehaviour {
    std::string_view name;
    float angle; ///< by which the figure turns, in degrees
    bool coverFire;
    float leftRight;
    bool moveAllowed;
};

/// The index is the animation's "spawnType".
constexpr SpawnBehaviour spawnBehaviours[] = {
    {"ambush", 0, false, 0, true},       {"l_corner", 90, false, 0, true},  {"r_corner", -90, false, 1, true},
    {"l_stepout", -90, false, 0, true},  {"r_stepout", 90, false, 1, true}, {"l_coverfire", -90, true, 0, false},
    {"r_coverfire", 90, true, 1, false}, {"abseil", 90, false, 1, true},    {"abseil10", 90, false, 1, true},
};

/// By its name or its index. Null if there is none.
const SpawnBehaviour* FindBehaviour(std::string_view text)
{
    const auto index = FromText<std::int32_t>(text);
    const auto* found = index && *index >= 0 && *index < std::ssize(spawnBehaviours)
                            ? &spawnBehaviours[*index]
                            : std::ranges::find(spawnBehaviours, text, &SpawnBehaviour::name);
    return found == std::end(spawnBehaviours) ? nullptr : found;
}

/// Who is there already does it, too, if nobody else may come. Without such a behaviour he only appears.
void SpawnWithAnimation(Spawn& spawn, std::string_view behaviour, std::int32_t trigger)
{
    SMk_Spawn* point = spawn.GetPoint();
    if (!point)
        return;
    AIBrain* brain = point->Spawn(nullptr, "") ? spawn.TakeLastFigure() : spawn.GetFigure();
    const SpawnBehaviour* found = FindBehaviour(behaviour);
    Animator* animator = brain && !brain->IsDead() ? brain->OwnerAnim() : nullptr;
    if (!found || !animator)
        return;
    animator->SetNumber(animVAR_SpawnType, static_cast<float>(found - std::begin(spawnBehaviours)));
    animator->SetNumber(animVAR_LeftRight, found->leftRight);
    animator->SetFlag(animVAR_CoverReload, found->coverFire);
    animator->SetFlag(animVAR_StrafeMode, found->moveAllowed);
    animator->SetFlag(trigger);
    Transform& place = brain->GetTransform();
    place.SetRotation(Quaternion::Euler(0, found->angle, 0) * place.GetRotation());
}

void SpawnWithDelay(Spawn& spawn, std::string_view parameters, SceneObject& /*source*/)
{
    const CommandValues values(parameters);
    if (values.GetCount() != 2)
        return;
    const float stopDelay = values.Number(1);
    SpawnWithAnimation(spawn, values.Text(0), animTR_Spawn);
    if (Animator* animator = spawn.GetAnimator())
        animator->SetNumber(animVAR_StopDelay, stopDelay);
}

// ---- In films

/// A controller that begins with "+" continues the name of the one that he has.
void SetAnimations(Spawn& spawn, std::string controller, std::optional<std::int32_t> cutsceneIndex)
{
    AIBrain* brain = spawn.GetFigure();
    Animator* animator = brain ? brain->OwnerAnim() : nullptr;
    if (!animator)
        return;
    if (controller.starts_with('+'))
        controller = fmt::format("{}_{}", animator->GetController() ? animator->GetController()->GetName() : "", controller.substr(1));
    if (!brain->SetAnimController_Raw(controller) || cutsceneIndex.value_or(-1) < 0)
        return;
    animator->SetNumber(animVAR_Cutscene_Index, static_cast<float>(*cutsceneIndex));
    animator->SetFlag(animTR_Cutscene);
}

void SetAnimationSet(Spawn& spawn, std::string_view parameters, SceneObject& /*source*/)
{
    const CommandValues values(parameters);
    SetAnimations(spawn, std::string(values.Text(0)), values.GetCount() > 1 ? std::optional(values.Integer(1)) : std::nullopt);
}

/// The prefix and the film's name are that of the controller.
void PlayCutscene(Spawn& spawn, std::string_view parameters, std::string_view prefix)
{
    const CommandValues values(parameters);
    ScenarioManager* scenario = ScenarioManager::Instance();
    CutsceneManager* films = CutsceneManager::Instance();
    AIBrain* brain = spawn.GetFigure();
    if (!scenario || !films || !brain || values.GetCount() == 0)
        return;
    const std::string& film = scenario->GetLoadedScenarioData()->cutsceneContainer;
    const std::int32_t index = values.Integer(1, 0);
    if (!film.empty() && films->MoveToStartPosition(brain->GetSceneObject(), values.Text(0)))
        SetAnimations(spawn, fmt::format("{}{}", prefix, film), index);
}

// ---- In the breach

void ReactToBreach(AIBrain& brain, std::string_view reaction)
{
    if (!brain.OwnerAnim())
        return;
    brain.GetSceneObject().SetActive(true);
    auto* action = brain.FindAction<AIAction_BreachReact>();
    if (!action)
        return;
    BreachModeManager::Instance()->RegisterBreachEnemy(brain);
    action->BreachReact(FromText<std::int32_t>(reaction).value_or(-1));
}

void BeginBreachOf(AIBrain& brain, std::string_view /*parameters*/)
{
    if (PlayerController* player = brain.OwnerPlayerController())
        player->OnBreachBegin();
    if (Animator* animator = brain.OwnerAnim())
        animator->SetFlag(animTR_Breach);
}

void EnterBreach(Spawn& spawn, std::string_view enter, SceneObject& source)
{
    if (enter.empty() || ReadTruth(enter))
        BreachModeManager::Instance()->BeginBreach(source.GetComponent<MarkUp>(), spawn.GetPoint());
    if (Animator* animator = spawn.GetAnimator()) {
        animator->SetFlag(animTR_Breach, false);
        animator->SetFlag(animTR_BreachContinue);
    }
}

// ---- What they do

void Retarget(AIBrain& brain, std::string_view target)
{
    for (const char* token : {"aimandfire", "sniperfire", "turret"})
        if (auto* attack = dynamic_cast<AIAction_Attack*>(brain.FindAIAction(token))) {
            attack->SetNewTarget(std::string(target));
            return;
        }
}

void PlaceSource(Spawn& spawn, std::string_view parameters, SceneObject& source)
{
    const CommandValues offset(parameters);
    const AIBrain* brain = spawn.GetFigure();
    if (!brain)
        return;
    const Vector3 place = brain->GetTransform().GetPosition() + Vector3{offset.Number(0), offset.Number(1), offset.Number(2)};
    LevelObjects::NotePlace(source.GetTransform());
    source.GetTransform().SetPosition(place);
}

/// The figure at the source's marker has the same tag from now on.
void Inherit(Spawn& spawn, std::string_view parameters, SceneObject& source)
{
    const auto* marker = source.GetComponent<MarkUp>();
    const auto* point = marker ? dynamic_cast<const SMk_Spawn*>(marker->smkOwner.get()) : nullptr;
    AIBrain* to = point ? point->GetBrain() : nullptr;
    const AIBrain* from = spawn.GetFigure();
    for (const std::string_view value : CommandValues(parameters))
        if (to && from && value == "TAGGED" && EnemyTagManager::Instance()->IsTagged(*from))
            EnemyTagManager::Instance()->TagEnemy(*to);
}

/// Nothing if nobody is there.
template<auto function>
void ForFigure(Spawn& spawn, std::string_view parameters, SceneObject& /*source*/)
{
    if (AIBrain* brain = spawn.GetFigure())
        function(*brain, parameters);
}

template<auto function>
void ForStatus(Spawn& spawn, std::string_view parameters, SceneObject& /*source*/)
{
    const AIBrain* brain = spawn.GetFigure();
    if (AIBrainStatus* status = brain ? brain->BrainStatus() : nullptr)
        function(*status, parameters);
}

/// Whom it kills dies as by a hit, so that the mission hears of it.
void SetHealth(AIBrain& brain, std::string_view amount)
{
    const float health = ReadNumber(amount);
    if (health <= 0 && !brain.IsDead())
        brain.KillMe();
    brain.SetHealth(health); // Some can't be hit.
}

// clang-format off: it moves what stands below a comment in this table to the left margin.
const MessagerKeyword<Spawn> keyword(
    "SPAWN",
    {
        // "l_corner": somebody comes from behind a corner at the left. There are ambush, l_corner, r_corner, l_stepout, r_stepout,
        // l_coverfire, r_coverfire, abseil and abseil10. Who is there already does it, too, if nobody else may come.
        {"SPAWNANIM", [](Spawn& spawn, std::string_view behaviour, SceneObject&) { SpawnWithAnimation(spawn, behaviour, animTR_Spawn); }},
        // "l_corner": the same, but he waits before he steps out.
        {"SPAWNWAIT",
         [](Spawn& spawn, std::string_view behaviour, SceneObject&) { SpawnWithAnimation(spawn, behaviour, animTR_SpawnWait); }},
        // "l_corner,2": the same without waiting, and his controller gets the second number as "stopDelay".
        {"SPAWNANIMDELAY", &SpawnWithDelay},
        // He dies.
        {"KILL", &ForFigure<[](AIBrain& brain, std::string_view) { brain.KillMe(); }>},
        // He vanishes, dead or alive.
        {"REMOVE", &ForFigure<[](AIBrain& brain, std::string_view) { brain.RemoveBrainAndRagdoll(); }>},

        // "Chair": he goes to that object of the level's film, moves with it, and takes part in the film.
        {"CSATTACH", [](Spawn& spawn, std::string_view node, SceneObject&) { spawn.AttachToFilm(node); }},
        // "Chair": he goes to that object of the film at whose marker the link begins, and takes part in the film.
        {"CSPOSITION",
         [](Spawn& spawn, std::string_view node, SceneObject& source) {
             if (spawn.MoveToFilm(node, source))
                 spawn.TakePartInFilm();
         }},
        // "Door,1": he goes to that start position of the film, and plays clip 1 of his controller for this film.
        {"PLAYCUTSCENE", [](Spawn& spawn, std::string_view parameters, SceneObject&) { PlayCutscene(spawn, parameters, "+"); }},
        // "Door,1": the same, with the controller that all share in this film.
        {"PLAYCUTSCENENPC",
         [](Spawn& spawn, std::string_view parameters, SceneObject&) { PlayCutscene(spawn, parameters, "NPC_Cutscene_"); }},
        // "Guard_Film,1": he gets that controller, and plays its clip 1 if there is a number. "+Film" continues the name of his own.
        {"ANIMSET", &SetAnimationSet},

        // "2": he is in the room into which the player breaks, and takes fright in that way. The breach lasts until he has fallen.
        {"BREACHREACT", &ForFigure<&ReactToBreach>},
        // The player, or whoever is here, breaks in.
        {"BREACHBEGIN", &ForFigure<&BeginBreachOf>},
        // He is inside, and time slows down, unless "false" says otherwise.
        {"BREACHENTER", &EnterBreach},
        // The breach lasts until he has fallen, too.
        {"BREACHREGISTER", &ForFigure<[](AIBrain& brain, std::string_view) {
             if (brain.OwnerAnim())
                 BreachModeManager::Instance()->RegisterBreachEnemy(brain);
         }>},

        // He notices the player, even if he sleeps.
        {"ALERT", &ForStatus<[](AIBrainStatus& status, std::string_view) { status.NotifyStatusChange(AIStatus::Alert, true); }>},
        // "true" alerts him unless he sleeps, and "false" calms him.
        {"SETALERT", &ForStatus<[](AIBrainStatus& status, std::string_view alert) {
             status.NotifyStatusChange(ReadTruth(alert) ? "ALERT" : "PASSIVE");
         }>},
        // "Evacuate": his actions get that message.
        {"SENDMESSAGE", &ForStatus<[](AIBrainStatus& status, std::string_view message) { status.ReceiveBeaconMessage(message); }>},
        // "Barrel": he shoots at who is at that marker.
        {"RETARGET", &ForFigure<&Retarget>},
        // "Roof": he takes cover where "Roof" is part of the marker's name, or anywhere else without a name.
        {"MOVECOVER", &ForFigure<[](AIBrain& brain, std::string_view wildcard) {
             if (auto* cover = brain.FindActionOfKind<AIAction_SeekCover>())
                 cover->ForceNewCover(std::string(wildcard));
         }>},
        // "3": he plays that reaction of his controller.
        {"REACT", &ForFigure<[](AIBrain& brain, std::string_view index) {
             if (Animator* animator = brain.OwnerAnim()) {
                 animator->SetNumber(animVAR_SpawnType, static_cast<float>(ReadInteger(index)));
                 animator->SetFlag(animTR_React);
             }
         }>},
        // He leaves a helicopter by rope.
        {"ABSEIL",
         [](Spawn& spawn, std::string_view, SceneObject&) {
             AIBrain* brain = spawn.GetFigure();
             auto* passenger = brain && brain->OwnerAnim() ? brain->FindAction<AIAction_Passenger>() : nullptr;
             if (!passenger)
                 return;
             passenger->BeginAbseil();
             spawn.SetTrigger("trAbseil");
         }},
        // "trJumpOff": sets that trigger of his controller.
        {"ANIMTRIGGER", [](Spawn& spawn, std::string_view trigger, SceneObject&) { spawn.SetTrigger(trigger); }},
        // "0,2,0": the marker at which the link begins goes two metres above him.
        {"MOVE", &PlaceSource},
        // "1.5": so large he is.
        {"SCALE", &ForFigure<[](AIBrain& brain, std::string_view factor) {
             const float scale = ReadNumber(factor);
             brain.GetTransform().SetLocalScale({scale, scale, scale});
         }>},
        // "50": so much health he has. At 0 he dies.
        {"SETHEALTH", &ForFigure<&SetHealth>},
        // "TAGGED": if the player has marked him, who is where the link begins is marked, too.
        {"INHERIT", &Inherit},
        // If he is an alien in disguise, he shows it.
        {"TRANSFORM", &ForFigure<[](AIBrain& brain, std::string_view) {
             if (auto* disguise = brain.FindAction<AIAction_CivilianToAlien>())
                 disguise->MessageActivateTransform();
         }>},
        // If he is a robot that sleeps, he wakes.
        {"ACTIVATE", &ForFigure<[](AIBrain& brain, std::string_view) {
             if (auto* robot = brain.FindAction<AIAction_GatBot>())
                 robot->ActivateMe();
         }>},
    });
// clang-format on

} // namespace
