/*
 * Keeps a table from keywords to classes of actions, which MessagerActionType objects fill as they
 * are constructed, and finds commands in it. A lookup goes from a keyword or type to the class,
 * then to its own commands and last to those that every class has. MessagerAction passes messages
 * and the condition on to the object's Messager, and leaves switching the object on or off to
 * LevelObjects.
 */
#include "levelscript/messages/MessagerAction.h"

#include "engine/SceneObject.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/Messager.h"

namespace
{

/// A function, because registrations of other files use it while the program starts.
std::map<std::string_view, const MessagerActionType*>& GetTypes()
{
    static std::map<std::string_view, const MessagerActionType*> types;
    return types;
}

const MessagerActionType::Command* FindIn(const MessagerActionType::Commands& commands, std::string_view name)
{
    const auto found = std::ranges::find(commands, name, &MessagerActionType::Commands::value_type::first);
    return found == commands.end() ? nullptr : &found->second;
}

/// Those that every class has.
const MessagerActionType::Commands& GetCommon()
{
    // A pointer to a virtual method, so the call reaches the override of the action's own class.
    static const MessagerActionType::Command initialise = &MessagerAction::Command_Init;
    static const MessagerActionType::Command sleep = [](MessagerAction& action, std::string_view, SceneObject&) {
        // Through LevelObjects, which notes the change for PutBack unless the object is a root.
        LevelObjects::SetActive(action.GetSceneObject(), false);
    };
    static const MessagerActionType::Commands common{
        {"COMMAND", &MessagerAction::Command_Default}, {"INIT", initialise}, {"INITREPEAT", initialise},
        {"AWAKE", &MessagerAction::Command_Awake},     {"SLEEP", sleep},     {"INITSLEEP", sleep},
    };
    return common;
}

} // namespace

void MessagerAction::DoAction(std::string_view command, std::string_view parameters, SceneObject& source)
{
    // Looked up by the action's type, as no keyword is at hand. What the command throws goes on to
    // the caller here, and isn't logged as in Messager.
    const MessagerActionType* type = MessagerActionType::Find(GetType());
    if (const MessagerActionType::Command* found = type ? type->FindCommand(command) : nullptr)
        (*found)(*this, parameters, source);
}

void MessagerAction::MessageSend(std::string_view message)
{
    Messager::Get(GetSceneObject()).MessageSend(message);
}

void MessagerAction::SetEvaluateTrue(std::string_view message)
{
    Messager::Get(GetSceneObject()).SetConditionMet(message);
}

void MessagerAction::ResetEvaluate()
{
    Messager& messager = Messager::Get(GetSceneObject());
    messager.messagerConditionMet = false;
    messager.ResetActionMessages();
}

void MessagerAction::Command_Awake(std::string_view /*parameters*/, SceneObject& /*source*/)
{
    LevelObjects::SetActive(GetSceneObject(), true);
}

SMk_Base* MessagerAction::GetRecord(const SceneObject& object)
{
    const auto* marker = object.GetComponent<MarkUp>();
    return marker ? marker->smkOwner.get() : nullptr;
}

MessagerActionType::MessagerActionType(std::string_view keyword, const reflect::Type& type, Commands commands)
    : type(type), commands(std::move(commands))
{
    // The table keeps this address and a view of the keyword, so both must outlast the lookups. If
    // a keyword comes twice, emplace leaves the first entry alone.
    if (!GetTypes().emplace(keyword, this).second)
        throw std::logic_error(fmt::format("Two classes have the keyword {}.", keyword));
}

const MessagerActionType* MessagerActionType::Find(std::string_view keyword)
{
    const auto found = GetTypes().find(keyword);
    return found == GetTypes().end() ? nullptr : found->second;
}

const MessagerActionType* MessagerActionType::Find(const reflect::Type& type)
{
    // Types are compared by address. If a class had two keywords, the first in the order of the
    // map would count.
    const auto found = std::ranges::find(GetTypes(), &type, [](const auto& entry) { return &entry.second->type; });
    return found == GetTypes().end() ? nullptr : found->second;
}

std::vector<std::string> MessagerActionType::ListCommands()
{
    std::vector<std::string> all;
    for (const auto& [keyword, type] : GetTypes()) {
        all.emplace_back(keyword);
        // For DOOR with OPEN this gives DOOR, DOOR_OPEN, then DOOR_COMMAND, DOOR_INIT and the
        // other common ones.
        for (const Commands* commands : {&type->commands, &GetCommon()})
            for (const auto& [name, command] : *commands)
                all.push_back(fmt::format("{}_{}", keyword, name));
    }
    return all;
}

const MessagerActionType::Command* MessagerActionType::FindCommand(std::string_view name) const
{
    // A class whose table has its own INIT thus doesn't reach Command_Init by that name.
    const Command* own = FindIn(commands, name);
    return own ? own : FindIn(GetCommon(), name);
}

#include "levelscript/messages/MessagerAction.described.h"
