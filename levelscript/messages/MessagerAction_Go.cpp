#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_Patrol.h"
#include "engine/World.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/MessagerAction.h"
#include "missions/scenario/ScenarioManager.h"
#include "ui/hud/GameHUDManager.h"

namespace
{

/// Lets figures go on that wait at the marker.
class MessagerAction_Go final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Go)

public:
    /// They go on, and so do those who come later.
    void Command_Default(std::string_view /*parameters*/, SceneObject& /*source*/) override { SetEvaluateTrue("GO"); }

    void GoForAMoment()
    {
        World::StartTask(CloseAgain(this)); // Also while the object is inactive.
        SetEvaluateTrue("GO");
    }

    void TakePath(std::string_view name)
    {
        ScenarioManager* scenario = ScenarioManager::Instance();
        const auto* spawn = dynamic_cast<SMk_Spawn*>(GetRecord());
        const AIBrain* brain = spawn ? spawn->GetBrain() : nullptr;
        AIAction_Patrol* patrol =
            brain && scenario && scenario->GetPathByName(name, false) ? brain->FindAction<AIAction_Patrol>() : nullptr;
        if (patrol)
            patrol->SetNewPath(name);
    }

private:
    static Task<> CloseAgain(Ref<MessagerAction_Go> self)
    {
        co_await Seconds{1};
        if (self)
            self->ResetEvaluate();
    }
};
DESCRIBE(MessagerAction_Go, MessagerAction){};

/// A line of the mission's radio chatter.
class MessagerAction_ChatMessage final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_ChatMessage)

public:
    /// "TX_MISSIONCHAT_Hurry" shows that text.
    void Command_Default(std::string_view text, SceneObject& /*source*/) override
    {
        if (!text.empty())
            GameHUDManager::Instance()->DoMissionChatter(text, 3, 2);
    }
};
DESCRIBE(MessagerAction_ChatMessage, MessagerAction){};

/// Does nothing: scripts use it to mark objects that only listen.
class MessagerAction_Receiver final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Receiver)
};
DESCRIBE(MessagerAction_Receiver, MessagerAction){};

using Go = MessagerAction_Go;

const MessagerKeyword<Go> go("GO", {
                                       // "Round": who came here last follows that path from now on.
                                       {"REPATH", [](Go& go, std::string_view path, SceneObject&) { go.TakePath(path); }},
                                       // The same as GO, but only for a second: who comes later waits again.
                                       {"RESET", [](Go& go, std::string_view, SceneObject&) { go.GoForAMoment(); }},
                                   });
const MessagerKeyword<MessagerAction_ChatMessage> chat("CHAT");
const MessagerKeyword<MessagerAction_Receiver> receiver("RECEIVER",
                                                        {
                                                            // Does nothing.
                                                            {"ONMSG", [](MessagerAction_Receiver&, std::string_view, SceneObject&) {}},
                                                        });

} // namespace
