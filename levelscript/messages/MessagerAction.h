// MessagerAction.h: what scripts can do with an object. Each class has a keyword and a table of commands, which it registers itself:
//
//     const MessagerKeyword<MessagerAction_Door> door("DOOR", {
//         // "2": it opens so many metres wide.
//         {"OPEN", [](MessagerAction_Door& door, std::string_view parameters, SceneObject&) { door.Open(ReadNumber(parameters)); }},
//     });
//
// "DOOR_OPEN:2" then opens the door that a script addresses. An object gets the component when that first happens. Authors read the
// comments by "tools/words.py DOOR".
#pragma once

#include <functional>
#include <initializer_list>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Component.h"

class SMk_Base;

/// Commands may do anything, also destroy the object. What one throws is logged, with the text that has called it.
class MessagerAction : public Component
{
    REFLECTED_OBJECT(MessagerAction)

public:
    /// At once. Nothing if it has no such command. The source is the object whose script calls it.
    void DoAction(std::string_view command, std::string_view parameters, SceneObject& source);

    // ---- To the object's own messager

    void MessageSend(std::string_view message);
    /// Its condition is met, too.
    void SetEvaluateTrue(std::string_view message);
    /// It is no longer, and commands with a delay can run again.
    void ResetEvaluate();

    // ---- The commands that every class has, "SLEEP" and "INITSLEEP" among them

    /// "COMMAND", or no name at all.
    virtual void Command_Default(std::string_view /*parameters*/, SceneObject& /*source*/) {}
    /// "INIT" and "INITREPEAT".
    virtual void Command_Init(std::string_view /*parameters*/, SceneObject& /*source*/) {}
    /// "AWAKE".
    virtual void Command_Awake(std::string_view parameters, SceneObject& source);

protected:
    /// What the scenario stores about its marker. Null if it has none, or is none.
    SMk_Base* GetRecord() const { return GetRecord(GetSceneObject()); }
    /// What the scenario stores about the marker of another object, such as the source of a command. Null if there is none.
    static SMk_Base* GetRecord(const SceneObject& object);
};

/// A class of actions with its keyword. Its own commands take the place of those that every class has.
class MessagerActionType
{
public:
    using Command = std::function<void(MessagerAction& action, std::string_view parameters, SceneObject& source)>;
    using Commands = std::vector<std::pair<std::string_view, Command>>;

    /// Throws std::logic_error, which ends the program as it starts, if another class has the keyword.
    MessagerActionType(std::string_view keyword, const reflect::Type& type, Commands commands);
    MessagerActionType(const MessagerActionType&) = delete;

    /// The case of letters matters. Null if there is none.
    static const MessagerActionType* Find(std::string_view keyword);
    static const MessagerActionType* Find(const reflect::Type& type);
    /// All that scripts can say: "SPAWN_ALERT", and "SPAWN" alone.
    static std::vector<std::string> ListCommands();

    /// Null, too, if the class has no such command. It stays valid.
    const Command* FindCommand(std::string_view name) const;

    const reflect::Type& type;

private:
    const Commands commands;
};

template<class T>
class MessagerKeyword : MessagerActionType
{
public:
    using Command = void (*)(T& action, std::string_view parameters, SceneObject& source);

    explicit MessagerKeyword(std::string_view keyword, std::initializer_list<std::pair<std::string_view, Command>> commands = {})
        : MessagerActionType(keyword, *reflect::TypeOf<T>(), Convert(commands))
    {
    }

private:
    static Commands Convert(std::initializer_list<std::pair<std::string_view, Command>> commands)
    {
        Commands converted;
        for (const auto& [name, command] : commands)
            converted.emplace_back(name, [command](MessagerAction& action, std::string_view parameters, SceneObject& source) {
                command(static_cast<T&>(action), parameters, source);
            });
        return converted;
    }
};
