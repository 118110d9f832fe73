// MessagerAction_Level.h: commands that concern the level as a whole. Scripts may address any marker with them.
#pragma once

#include <string>

#include "levelscript/messages/MessagerAction.h"

/// What concerns the level as a whole, from any marker. One of them stands in the level's scene, and counts the mission's objectives.
class MessagerAction_Level final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_Level)

public:
    /// One of them is complete. Whether that wins the mission: none is left then.
    bool CompleteObjective();
    TRANSIENT int objectiveCount = 1; ///< that are left

    // ---- What scripts remember as long as the scenario lasts

    /// Empty if it isn't set.
    static std::string GetVar(std::string_view name);
    static void SetVar(std::string_view name, std::string value);
    /// Whoever clears the scenario calls this.
    static void ForgetVars();
};
