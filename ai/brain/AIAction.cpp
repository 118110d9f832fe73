/*
 * Keeps the table from tokens to action classes, and the parts of an action that are the same for
 * all. Registrations fill the table while the program starts; Create looks a token up there and
 * makes the object through reflection. In each frame Evaluate sets the weight and resets the
 * update bits, which the Update template then reads to choose its calls. Callbacks for scripts sit
 * in one shared block that is made when the first is added, and DropCallbacks lets go of it.
 */
#include "ai/brain/AIAction.h"

#include "ai/brain/AIBrain.h"
#include "engine/Callback.h"
#include "engine/Map.h"

struct ActionCallbacks {
    Callback<void(std::string_view message)> nodeScript;
    Map<std::string, Callback<std::string(std::string_view argument)>> accessors;
};

namespace
{

/// A function, because registrations of other files use it while the program starts.
std::map<std::string_view, const reflect::Type*>& GetTypes()
{
    // Made on the first call, so the order in which files are initialised doesn't matter. The keys
    // are views, so the text of a token must live as long as the program, as literals do.
    static std::map<std::string_view, const reflect::Type*> types;
    return types;
}

std::string DescribeWeight(int weight, int group)
{
    switch (weight) {
    case ActionWeights::FORCE_ACTIVE_NO_OTHERS:
        return "[FExcl]";
    case ActionWeights::FORCE_ACTIVE:
        return "[FActv]";
    case ActionWeights::FORCE_REMOVE:
        return "[Remove]";
    default:
        return fmt::format("[{}] GROUP [{}]", weight, group);
    }
}

} // namespace

AIActionType::AIActionType(std::string_view token, const reflect::Type& type)
{
    // emplace leaves an existing entry alone and reports false, so the first class keeps the
    // token.
    if (!GetTypes().emplace(token, &type).second)
        throw std::logic_error(fmt::format("Two actions have the token {}.", token));
}

const reflect::Type* AIAction::FindType(std::string_view token)
{
    const auto found = GetTypes().find(token);
    return found == GetTypes().end() ? nullptr : found->second;
}

std::vector<std::string> AIAction::ListTokens()
{
    std::vector<std::string> tokens;
    for (const auto& [token, type] : GetTypes())
        tokens.emplace_back(token);
    return tokens;
}

std::shared_ptr<AIAction> AIAction::Create(std::string_view token)
{
    const reflect::Type* type = FindType(token);
    // The cast isn't checked at run time: a registered type has to derive from AIAction.
    return type ? std::static_pointer_cast<AIAction>(type->Create()) : nullptr;
}

std::string_view AIAction::ActionTokenName()
{
    // Searches by the address of the type, since the table is ordered by token. A class with two
    // tokens gets the alphabetically first.
    const auto found = std::ranges::find(GetTypes(), &GetType(), [](const auto& entry) { return entry.second; });
    return found == GetTypes().end() ? "unset" : found->first;
}

std::string AIAction::CollapsedStatus()
{
    return fmt::format("<b><i><size=15><color=white>{}</color><color=#00ff00ff>{}\n </color></size></i></b>", ActionName(),
                       DescribeWeight(actionWeight, GetActionGroup()));
}

std::string AIAction::ActionStatus()
{
    const auto mark = [this](int state, std::string_view name, std::string_view color) {
        // With Update and AwakeUpdate set, the bits are 1 + 2 = 3; 3 & 4 is 0, so "Active" appears
        // in red as "!Active".
        const bool isSet = updateStates & state;
        return fmt::format("<color=#{}>{}{}</color>", isSet ? color : "dd0000ff", isSet ? "" : "!", name);
    };
    return fmt::format("{}\n\n{} {} {} {}\nEVAL REASON:{}", CollapsedStatus(), mark(ActionUpdateState::Update, "Update", "00dd00ff"),
                       mark(ActionUpdateState::ActiveUpdate, "Active", "eeee00ff"),
                       mark(ActionUpdateState::AwakeUpdate, "Awake", "00dd00ff"),
                       mark(ActionUpdateState::DebugForceOff, "Forced Off", "00dd00ff"), evaluateWeightReason);
}

void AIAction::Evaluate()
{
    // Set before EvaluateWeight runs, so that an override can still change the bits. When forced
    // off, EvaluateWeight is skipped together with whatever else it does.
    updateStates = dbgForceOff ? ActionUpdateState::DebugForceOff : ActionUpdateState::Update;
    actionWeight = dbgForceOff ? Evaluation(ActionWeights::DEBUG_OFF, "DEBUG FORCED OFF!") : EvaluateWeight();
}

// Here the action's text is ignored, and an empty message leaves the earlier one in place.
void AIAction::ProcessActionString(std::string_view /*action*/, std::string returnMessage)
{
    if (!returnMessage.empty())
        nodescriptMsg = std::move(returnMessage);
}

void AIAction::AddAccessorAction(std::string name, Callback<std::string(std::string_view argument)> action)
{
    if (!callbacks)
        callbacks = std::make_shared<ActionCallbacks>();
    callbacks->accessors.insert({std::move(name), std::move(action)});
}

std::string AIAction::RunAction(std::string_view name, std::string_view argument)
{
    const auto held = callbacks; // The callback may give the brain other actions.
    const auto* action = held ? held->accessors.TryGet(name) : nullptr;
    return action ? (*action)(argument) : std::string();
}

void AIAction::RegisterNodeScriptCallback(Callback<void(std::string_view message)> callback, std::string message)
{
    if (!callbacks)
        callbacks = std::make_shared<ActionCallbacks>();
    callbacks->nodeScript = std::move(callback);
    nodescriptMsg = std::move(message);
}

void AIAction::SendNodeScriptCompleteMessage()
{
    // Callback and message are both copied, because the call may register another pair or drop the
    // callbacks while it still runs.
    const auto callback = callbacks ? callbacks->nodeScript : Callback<void(std::string_view)>();
    if (callback)
        callback(std::string(nodescriptMsg));
}

void AIAction::DropCallbacks()
{
    // A RunAction under way holds its own pointer and can finish.
    callbacks = nullptr;
}

#include "ai/brain/AIAction.described.h"
