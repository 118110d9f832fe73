/*
 * Turns the text of a script's links into commands tied to messages, and runs them when these
 * messages come. SetTriggerMessage splits a link into items, DecodeItem an item into trigger,
 * delay and actions, and DecodeAction runs an INIT command at once or stores a binding.
 * MessageSend runs the matching bindings in order or puts them on the list that EachFrame counts
 * down. Both lists share the bindings, so their state is the same in each. A command may clear or
 * destroy the messager while it runs, so the loops hold shared pointers and a Ref to it.
 */
#include "levelscript/messages/Messager.h"

#include "core/Rand.h"
#include "core/StringHelper.h"
#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/MessagerAction.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/scenario/ScenarioManager.h"

struct Messager::Link {
    std::string description; ///< for the log
    Ref<SceneObject> target; ///< or null
};

/// A command that a message runs.
struct Messager::AMessage {
    std::shared_ptr<const Link> link;
    std::string message;
    std::string parameters;
    Ref<MessagerAction> action;
    const MessagerActionType::Command* command = nullptr;
    float delay = 0; ///< in seconds
    float timeLeft = 0;
    bool isSpent = false; ///< its delay is running, or was
    bool isVariableRead = false;
};

namespace
{

constexpr std::string_view trigger = "ON"; ///< begins an item that waits for a message, and is no command

// A script may send messages in circles.
constexpr int maximumDepth = 64;
constexpr int maximumCount = 10'000; ///< that one message sets off

/// A message while it is delivered, with all that it sets off.
class Delivery
{
public:
    Delivery(std::string_view message, const SceneObject& receiver)
    {
        // The outermost message starts a new count and lifts an earlier stop; those sent by its
        // commands add to it.
        if (state->depth++ == 0)
            *state = {.depth = 1};
        // Depth 64 and message 10,000 still pass, 65 or 10,001 stops the chain. Once stopped, the
        // first test returns here, so only one error is logged per chain.
        if (state->isStopped || (++state->count <= maximumCount && state->depth <= maximumDepth))
            return;
        state->isStopped = true;
        Log::Error(fmt::format("{}: The message {} ends a chain of {} messages, {} deep, which is too long.{}", receiver.GetName(), message,
                               state->count, state->depth, state->cause.empty() ? "" : " " + state->cause));
    }
    ~Delivery() { --state->depth; }
    Delivery(const Delivery&) = delete;

    static bool IsStopped() { return state->isStopped; }
    /// What runs now, for the log.
    static void SetCause(const std::string& description) { state->cause = description; }

private:
    struct State {
        int depth = 0;
        int count = 0;
        bool isStopped = false;
        std::string cause = {};
    };
    static inline Global<State> state;
};

/// "2", or "2_5" for anything between.
float ReadDelay(std::string_view text)
{
    // "2_5" gives a random number from 2 to 5. With any other count of bounds, the whole text goes
    // to ReadNumber, as "2" does.
    const std::vector<std::string_view> bounds = SplitParts(text, "_");
    return bounds.size() == 2 ? Rand::RandomFloat(ReadNumber(bounds[0]), ReadNumber(bounds[1])) : ReadNumber(text);
}

/// Whether there were any.
bool RemoveAll(std::string& text, std::string_view token)
{
    const std::size_t length = text.size();
    for (std::size_t at = text.find(token); at != std::string::npos; at = text.find(token, at))
        text.erase(at, token.size());
    return text.size() < length;
}

/// "lives" in "GETVAR[lives]". Nothing for any other text.
std::string_view GetVariableName(std::string_view parameters)
{
    constexpr std::string_view begin = "GETVAR[";
    // "GETVAR[lives]" has 13 characters, 7 of them before the name, so 13 - 7 - 1 = 5 are taken.
    // The first "]" must be the last character.
    return parameters.starts_with(begin) && parameters.find(']') == parameters.size() - 1
               ? parameters.substr(begin.size(), parameters.size() - begin.size() - 1)
               : std::string_view();
}

struct FoundCommand {
    const MessagerActionType* type = nullptr;
    std::string_view name;
    const MessagerActionType::Command* command = nullptr; ///< null if there is none
};

/// "SPAWN_ALERT", or "SPAWN" alone.
FoundCommand FindCommand(std::string_view text)
{
    const std::vector<std::string_view> words = SplitParts(text, "_");
    FoundCommand found{.type = words.empty() ? nullptr : MessagerActionType::Find(words[0]),
                       .name = words.size() == 2 ? words[1] : "COMMAND"};
    found.command = found.type ? found.type->FindCommand(found.name) : nullptr;
    return found;
}

/// The command may destroy all that takes part in it.
void Call(const std::string& description, MessagerAction& action, const MessagerActionType::Command& command, const std::string& parameters,
          SceneObject& source)
{
    // What a command throws ends here, so those after it still run. The caller must hold the
    // description and parameters, since the command may clear the messager that owns them.
    try {
        Delivery::SetCause(description);
        command(action, parameters, source);
    } catch (...) {
        Log::Exception(description);
    }
}

} // namespace

bool Messager::IsCommand(std::string_view name)
{
    std::string text(name);
    RemoveAll(text, "DEST_");
    RemoveAll(text, "SOURCE_");
    return text == trigger || FindCommand(text).command;
}

Messager& Messager::Get(SceneObject& object)
{
    auto* messager = object.GetComponent<Messager>();
    return messager ? *messager : object.AddComponent<Messager>();
}

void Messager::SetTriggerMessage(std::string_view text, SceneObject* target, int group)
{
    const ScenarioManager* scenario = ScenarioManager::Instance();
    const bool isReplay = scenario && scenario->isScenarioReplay;
    // A replay skips group -1, any other play skips -2, and without a scenario it counts as no
    // replay.
    if (group == (isReplay ? Groups::NonReplayOnly : Groups::ReplayOnly))
        return;

    const auto link = std::make_shared<const Link>(
        Link{fmt::format("The link from {} to {}, \"{}\"", GetName(), target ? target->GetName() : "nothing", text), target});
    for (const std::string_view item : SplitParts(text, " ")) {
        try {
            DecodeItem(link, item);
        } catch (...) {
            Log::Exception(link->description);
        }
    }
}

void Messager::DecodeItem(const std::shared_ptr<const Link>& link, std::string_view item)
{
    const std::vector<std::string_view> parts = SplitAtArrows(item);
    // Without arrows, an item is one action, and its parameters name the message it waits for
    // unless it is an INIT command.
    if (parts.size() != 2 && parts.size() != 3) {
        DecodeAction(link, item, false, {}, 0);
        return;
    }
    // Drawn once while decoding, so all actions of the item share it, and it is the same each
    // time.
    const float delay = parts.size() == 3 ? ReadDelay(parts[1]) : 0;
    // For "ON:DEATH" this yields "DEATH" and stores nothing, as ON is no command.
    const std::string message = DecodeAction(link, parts.front(), false, {}, delay);
    for (const std::string_view action : SplitParts(parts.back(), "|"))
        DecodeAction(link, action, true, message, delay);
}

std::string Messager::DecodeAction(const std::shared_ptr<const Link>& link, std::string_view action, bool isTriggered,
                                   std::string_view message, float delay)
{
    std::string text(action);
    const bool isForTarget = RemoveAll(text, "DEST_"), isForSource = RemoveAll(text, "SOURCE_");
    // "COUNTER:-1" has its separator at 7: the head is "COUNTER", the parameters are "-1". Without
    // a separator, the head is all and the parameters are empty.
    const std::size_t headEnd = std::min(text.find_first_of(":="), text.size());
    const std::string_view head = std::string_view(text).substr(0, headEnd);
    if (head.find_first_not_of('_') == head.npos)
        return {};
    std::string parameters = text.substr(std::min(headEnd + 1, text.size()));

    // What a trigger has set off acts on the target anyway. There "DEST_" leads nowhere.
    SceneObject* object = &GetSceneObject();
    if (isForTarget)
        object = isTriggered ? nullptr : link->target.Get();
    else if (isTriggered && !isForSource)
        object = link->target;
    const auto [type, name, command] = FindCommand(head);
    if (!command && head != trigger)
        Log::Error(fmt::format("{}: There is no command {}.", link->description, head));
    // The parameters are returned even so, because DecodeItem needs those of a trigger as the
    // message.
    if (!object || !command)
        return parameters;

    Get(*object); // A waypoint only holds those who come if it has one, also where no link begins.
    Component* component = object->GetComponent(type->type);
    const Ref<MessagerAction> handler = static_cast<MessagerAction*>(component ? component : &object->AddComponent(type->type));
    // Any name with INIT in it runs now, so INITSLEEP does too. Only one with INITREPEAT is also
    // stored, to run again on its message.
    if (name.find("INIT") != std::string_view::npos) {
        Call(link->description, *handler, *command, parameters, GetSceneObject());
        if (name.find("INITREPEAT") == std::string_view::npos)
            return parameters;
    }
    actionMessages.push_back(std::make_shared<AMessage>(
        AMessage{link, message.empty() ? parameters : std::string(message), parameters, handler, command, delay}));
    return parameters;
}

void Messager::MessageSend(std::string_view message)
{
    const Delivery delivery(message, GetSceneObject());
    const std::string name(message); // It may be a text of a link that ends meanwhile.
    const Ref<Messager> self = this;
    // By index, because a command may add links and so move the vector's contents; new bindings
    // that match still get their turn. Self is tested before the list, which is gone with the
    // messager.
    for (std::size_t i = 0; !Delivery::IsStopped() && self && i < actionMessages.size(); ++i) {
        const std::shared_ptr<AMessage> binding = actionMessages[i];
        if (!StringHelper::EqualsIgnoreCase(binding->message, name))
            continue;
        // Without a delay it runs each time; with one, isSpent lets it start only once until
        // ResetActionMessages.
        if (binding->delay <= 0) {
            Run(*binding);
        } else if (!std::exchange(binding->isSpent, true)) {
            binding->timeLeft = binding->delay;
            delayedMessages.push_back(binding);
        }
    }
}

void Messager::SetConditionMet(std::string_view message)
{
    // Set first, so that the commands find it met and one that calls ResetEvaluate isn't
    // overruled.
    messagerConditionMet = true;
    MessageSend(message);
}

void Messager::Run(AMessage& binding)
{
    // Read at the first run rather than while decoding, so it has the value of that moment, which
    // then stays.
    if (!std::exchange(binding.isVariableRead, true))
        if (const std::string_view variable = GetVariableName(binding.parameters); !variable.empty())
            binding.parameters = MessagerAction_Level::GetVar(variable);
    if (MessagerAction* action = binding.action)
        Call(binding.link->description, *action, *binding.command, binding.parameters, GetSceneObject());
}

void Messager::EachFrame()
{
    const Ref<Messager> self = this;
    // Backwards, so erasing one doesn't shift those still to come. Of two due in the same frame,
    // the one that began later runs first.
    for (std::size_t i = delayedMessages.size(); self && i-- > 0;) {
        if (i >= delayedMessages.size()) // A command has cleared them.
            continue;
        const std::shared_ptr<AMessage> binding = delayedMessages[i];
        binding->timeLeft -= Time::delta;
        if (binding->timeLeft > 0)
            continue;
        // Removed before it runs, as the command may clear the list or start this very delay
        // again.
        delayedMessages.erase(delayedMessages.begin() + static_cast<std::ptrdiff_t>(i));
        Run(*binding);
    }
}

void Messager::ResetActionMessages()
{
    for (const auto& binding : actionMessages)
        binding->isSpent = binding->timeLeft > 0; // Those that wait go on doing so.
}

void Messager::Clear()
{
    // A binding that runs right now survives this, as MessageSend or EachFrame holds it.
    actionMessages.clear();
    delayedMessages.clear();
    messagerConditionMet = false;
    for (const Ref<MessagerAction> action : GetSceneObject().GetComponentsInChildren<MessagerAction>(true))
        if (action && !CastTo<MessagerAction_Level>(action.Get()))
            World::DestroyImmediate(action);
}

#include "levelscript/messages/Messager.described.h"
