// AIAction_NodeScript.h: what a figure does at the waypoints of its path, as their scripts tell it.
//
//     ..bosstwin              ".." now stands for "bosstwin."
//     ..(glide)               the brain's action "bosstwin" gets "(glide)"
//     WAIT                    until an action calls ProcessCallbackMessage
//     MSGWAIT                 until the condition of the waypoint's messager is met
//     DELAY:2.5               in seconds
//     #SELECT%                one of these lines, by their weights; without "%" all are equal
//     30%..(summon(air))
//     70%..(summon(ground))
//     #END
//     ->#Again                goes into a group, and then on here
//     #Again
//     ..(teleport)
//     #END
//     // a comment
//
// "#SELECTVERSION" chooses the line that the scenario's debugOption names. Groups of one name are one.
#pragma once

#include <optional>

#include "ai/brain/AIAction.h"
#include "engine/Map.h"

class Messager;

/// Waypoints with the flag HasScript have one. The next one takes the place of what still runs. Actions that answer commands of their own
/// derive from it.
class AIAction_NodeScript : public AIAction
{
    REFLECTED_OBJECT(AIAction_NodeScript)

public:
    void HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* next) override;
    void BrainUpdate() override;
    std::string ActionStatus() override;

    /// Begins it with the next BrainUpdate. A mistake in it is logged, and ends it.
    void ProcessWayPointScript(std::string_view script);
    bool IsRunning() const { return !executeStack.empty(); }
    /// The end of a "WAIT".
    void ProcessCallbackMessage(std::string_view message);

protected:
    /// Between the commas, also empty ones. Nothing if there are not as many, unless that is below 1.
    static std::optional<std::vector<std::string>> GetSplitParameters(std::string_view parameters, int requiredCount);
    /// For ActionStatus. The colour is such as "yellow".
    void UpdateDebug(std::string_view line, std::string_view colour);

    TRANSIENT std::string lastNodeString; ///< for ActionStatus, too

private:
    enum class Wait : std::uint8_t { None, Callback, Condition, Delay };
    struct Group {
        std::vector<std::string> entries;
        std::size_t progress = 0; ///< of the next entry
    };

    void Parse(std::string_view script);
    void Stop();
    /// Whether it has to go on waiting in this frame.
    bool IsWaiting();
    /// Up to the next wait, or its end.
    void Run();
    /// Of the innermost group.
    void ExecuteCommand();
    std::string Choose(std::string_view group, const std::vector<std::string>& entries);
    static std::string GetRandomCommand(const std::vector<std::string>& entries);
    void ProcessScriptAction(std::string_view entry);

    Map<std::string, Group> selectGroups;  ///< by their first lines
    std::vector<std::string> executeStack; ///< the innermost last
    Wait wait = Wait::None;
    float delayTimer = 0;               ///< in seconds
    Ref<Messager> activeTriggerMessage; ///< of the waypoint, or null
    std::string waypointName;
    std::string dbg;
};
