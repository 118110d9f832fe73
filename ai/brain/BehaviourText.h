// BehaviourText.h: how people write what a brain does: its actions by their tokens, each with the public fields that it sets.
//
//     brain:status=Passive sethealth:healthMultiplier=2 enemypatrol:waypoints=3,5,8
//
// Fields are numbers, flags, texts and enumerations, or lists of these. There is no white space or ":" within an action.
// "PRESET:guard" stands for the text of that name in AIBehaviour.JSON, and "|" between two texts leaves the choice to chance.
// "-hit" takes away all actions of that token. Only in such a text "+hit:scaleForce=2" adds to the fields of the first "hit".
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

class AIAction;
template<class Record, class Id>
class DataTable;

struct AIBehaviourData {
    REFLECTED(AIBehaviourData)

    static const DataTable<AIBehaviourData, std::string> presets;

    std::string aiKey; ///< in small letters
    std::string aiString;
};

/// These texts come from servers and levels. Whatever is wrong in one costs only itself, and is told in `mistakes`.
class Behaviour
{
public:
    /// One action. Texts may have several of one class: then these only change the same action.
    struct Item {
        struct Assignment {
            const reflect::Field* field;
            reflect::Value value;
        };

        void SetFields(AIAction& action) const;

        const reflect::Type* type;
        std::vector<Assignment> assignments;
    };

    /// Without presets, choices and removals, which Expand has dealt with.
    explicit Behaviour(std::string_view text);

    /// The texts between which chance decides, each without presets and removals. There is always one, which may be empty.
    static std::vector<std::string> Expand(std::string_view text, std::vector<std::string>& mistakes);

    /// Any text, such as a name that somebody has chosen, so that it can stand in a behaviour as the value of a field.
    static std::string Escape(std::string_view value);

    std::vector<Item> items;
    std::vector<std::string> mistakes;
};
