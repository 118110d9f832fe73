// Short ways from scripts to brains, animations, films and spawn controllers.
#include "ai/brain/AIBrain.h"
#include "engine/SceneObject.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/MessagerAction_Figure.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/TimelineController.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

/// Lets an action of the last one who came do something that it offers by AIAction::AddAccessorAction.
class MessagerAction_Brain final : public MessagerAction_Figure
{
    REFLECTED_OBJECT(MessagerAction_Brain)

public:
    /// "aimandfire,setMissOverride,2": every second of his shots hits. "attacklob,SetHitAndReload,3_5": his third throw is the first that
    /// hits, and with the one after the fifth the marker hears RELOADED. "vehiclejudder,shakeScale,0.5": it shakes half as much.
    void Command_Default(std::string_view parameters, SceneObject& /*source*/) override
    {
        const CommandValues values(parameters);
        const AIBrain* brain = values.GetCount() == 3 ? TakeLastFigure() : nullptr;
        if (AIAction* action = brain ? brain->FindAIAction(values.Text(0)) : nullptr)
            action->RunAction(values.Text(1), values.Text(2));
    }
};
DESCRIBE(MessagerAction_Brain, MessagerAction_Figure){};

/// Animations of the last one who came, but not of players.
class MessagerAction_Animator final : public MessagerAction_Figure
{
    REFLECTED_OBJECT(MessagerAction_Animator)

public:
    /// "trReact,2" sets that trigger of his controller, and the number as "animTriggerMotionType".
    void Command_Default(std::string_view parameters, SceneObject& /*source*/) override
    {
        const CommandValues values(parameters);
        const AIBrain* brain = dynamic_cast<SMk_Player*>(GetPoint()) ? nullptr : TakeLastFigure();
        CharController* character = brain ? brain->OwnerChar() : nullptr;
        Animator* animator = character ? character->GetAnimator() : nullptr;
        if (!animator)
            return;
        animator->SetNumber(AnimationConstants::animVAR_TriggerMotionType, values.Number(1, 0));
        animator->SetFlag(Animator::HashOf(values.Text(0)));
    }
};
DESCRIBE(MessagerAction_Animator, MessagerAction_Figure){};

/// Films, from any marker.
class MessagerAction_Cutscene final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Cutscene)

public:
    static void Play()
    {
        ScenarioManager* scenario = ScenarioManager::Instance();
        CutsceneManager* films = CutsceneManager::Instance();
        const SceneObject* film = scenario ? scenario->GetActiveCutscene() : nullptr;
        auto* timeline = film ? film->GetComponentInChildren<TimelineController>(true) : nullptr;
        if (films && timeline)
            films->PlayCutscene(*timeline);
    }
};
DESCRIBE(MessagerAction_Cutscene, MessagerAction){};

/// On the marker of a spawn controller.
class MessagerAction_SpawnController final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_SpawnController)

public:
    /// It counts anew.
    void Command_Init(std::string_view /*parameters*/, SceneObject& /*source*/) override
    {
        if (auto* controller = dynamic_cast<SMk_SpawnController*>(GetRecord()))
            controller->Init();
    }
};
DESCRIBE(MessagerAction_SpawnController, MessagerAction){};

const MessagerKeyword<MessagerAction_Brain> brain("BRAIN");
const MessagerKeyword<MessagerAction_Animator> animator("ANIM");
const MessagerKeyword<MessagerAction_Cutscene>
    cutscene("CUTSCENE", {
                             // The level's film, which may be another one if the mission is played again.
                             {"PLAY", [](MessagerAction_Cutscene&, std::string_view, SceneObject&) { MessagerAction_Cutscene::Play(); }},
                         });
const MessagerKeyword<MessagerAction_SpawnController> spawnController("SPAWNCONTROLLER");

} // namespace
