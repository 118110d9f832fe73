/*
 * Runs the line scripts of waypoints. Arriving at one parses its text into named groups and puts
 * the main group on a stack. Each BrainUpdate then executes lines of the topmost group until one
 * of them waits or the stack is empty. A line that is neither jump nor wait goes to another action
 * of the same brain, found by the name before its first dot. Groups, stack and wait belong
 * together: Stop clears them before a new script is read and after an exception, which is logged.
 */
#include "levelscript/nodescripts/AIAction_NodeScript.h"

#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioManager.h"

namespace
{

const AIActionRegistration<AIAction_NodeScript> nodescript("nodescript");

constexpr int mostSteps = 1000; ///< without a wait
constexpr std::string_view mainGroup = "#MAIN";

std::vector<std::string> ReadLines(std::string_view script)
{
    std::vector<std::string> lines;
    for (const std::string_view line : SplitParts(script, "\r\n"))
        lines.emplace_back(line);
    if (lines.empty() || !lines.front().starts_with(".."))
        return lines;
    // A copy, as the line itself is erased below and never runs. "..bosstwin" gives "bosstwin.",
    // so that "..(glide)" becomes "bosstwin.(glide)".
    std::string prefix = lines.front();
    StringHelper::ReplaceAll(prefix, "..", "");
    prefix += '.';
    if (constexpr std::size_t longest = 100; prefix.size() > longest)
        throw std::invalid_argument("Its first line names no action.");
    lines.erase(lines.begin());
    for (std::string& line : lines)
        StringHelper::ReplaceAll(line, "..", prefix);
    return lines;
}

} // namespace

// ---- A script begins

void AIAction_NodeScript::HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* /*next*/)
{
    // A waypoint without a script leaves the one that still runs alone.
    if (!waypoint.IsFlagSet(SMk_Waypoint::WPBehaviourFlags::HasScript))
        return;
    const MarkUp* marker = waypoint.MarkUpVal();
    activeTriggerMessage = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr;
    waypointName = waypoint.markupID;
    dbg.clear();
    UpdateDebug("REACHED", "green");
    ProcessWayPointScript(waypoint.wpScript);
}

void AIAction_NodeScript::ProcessWayPointScript(std::string_view script)
{
    Stop();
    try {
        Parse(script);
    } catch (...) {
        Log::Exception(fmt::format("The script of the waypoint \"{}\"", waypointName));
        Stop();
    }
}

void AIAction_NodeScript::Parse(std::string_view script)
{
    std::vector<std::string> open{std::string(mainGroup)};
    selectGroups[mainGroup];
    for (const std::string& line : ReadLines(script)) {
        if (line.starts_with("//"))
            continue;
        if (line.starts_with("#END")) {
            if (open.size() == 1)
                throw std::invalid_argument("It has an #END too many.");
            open.pop_back();
        } else if (line.starts_with('#')) {
            // A choice runs where it stands, so the enclosing group gets a jump to it. Other
            // groups run only when a "->" names them. Blocks with the same first line pool their
            // entries, so separate choices need different ones, such as "#SELECT%A" and
            // "#SELECT%B".
            if (line.starts_with("#SELECT"))
                selectGroups[open.back()].entries.push_back("->" + line);
            selectGroups[line];
            open.push_back(line);
        } else {
            selectGroups[open.back()].entries.push_back(line);
        }
    }
    executeStack.emplace_back(mainGroup);
}

void AIAction_NodeScript::Stop()
{
    selectGroups.clear();
    executeStack.clear();
    wait = Wait::None;
}

// ---- It runs

void AIAction_NodeScript::BrainUpdate()
{
    if (!IsRunning() || IsWaiting())
        return;
    try {
        Run();
    } catch (...) {
        Log::Exception(fmt::format("The script of the waypoint \"{}\"", waypointName));
        Stop();
    }
}

bool AIAction_NodeScript::IsWaiting()
{
    switch (wait) {
    case Wait::None:
        return false;
    case Wait::Callback:
        return true;
    case Wait::Condition:
        // Without a messager on the waypoint, MSGWAIT doesn't wait at all.
        return activeTriggerMessage && !activeTriggerMessage->messagerConditionMet;
    case Wait::Delay:
        // Each call takes a frame off the timer, so a delay may be asked only once per frame. The
        // frame that begins it counts: with frames of 0.5 seconds, "DELAY:1" goes to 0.5 at once,
        // to 0 in the next frame, and the script goes on in the one after.
        if (delayTimer <= 0)
            return false;
        delayTimer -= Time::delta;
        return true;
    }
    return false;
}

void AIAction_NodeScript::Run()
{
    for (int steps = 0; IsRunning() && HasBrain(); ++steps) {
        // Leaving a finished group counts as a step, too. The count begins anew with each
        // BrainUpdate, so a group that repeats itself needs a wait inside.
        if (steps == mostSteps)
            throw std::runtime_error("It never waits.");
        // Uses up the condition that ended the wait. Otherwise the next MSGWAIT would pass at
        // once.
        if (std::exchange(wait, Wait::None) == Wait::Condition && activeTriggerMessage)
            activeTriggerMessage->messagerConditionMet = false;
        ExecuteCommand();
        if (IsWaiting())
            return;
    }
}

void AIAction_NodeScript::ExecuteCommand()
{
    const std::string name = executeStack.back();
    Group* group = selectGroups.TryGet(name);
    // Progress belongs to the group, not to its place on the stack. If "->#Again" is the last line
    // of #Again, the inner one is found finished, set to 0 and popped, and the outer one starts
    // over. A jump to an unknown name is just popped. Empty groups end here as well, so Choose
    // always gets entries.
    if (!group || group->progress >= group->entries.size()) {
        if (group)
            group->progress = 0;
        executeStack.pop_back();
        return;
    }
    if (name.starts_with("#SELECT")) {
        // Popped before the action runs, which may begin another script with a stack of its own.
        // The chosen line goes straight to an action: waits and jumps aren't recognised in it.
        executeStack.pop_back();
        ProcessScriptAction(Choose(name, group->entries));
        return;
    }
    // A copy, since the action may begin another script, which clears the groups.
    const std::string entry = group->entries[group->progress++];
    UpdateDebug(fmt::format("{} {}/{} : {}", name, group->progress, group->entries.size(), entry), "white");
    constexpr std::string_view delay = "DELAY:";
    if (entry.starts_with("->")) {
        std::string target = entry;
        StringHelper::ReplaceAll(target, "->", "");
        executeStack.push_back(target);
    } else if (entry.starts_with("WAIT")) {
        wait = Wait::Callback;
    } else if (entry.starts_with("MSGWAIT")) {
        wait = Wait::Condition;
    } else if (entry.starts_with(delay)) {
        delayTimer = ReadNumber(std::string_view(entry).substr(delay.size()));
        wait = Wait::Delay;
    } else {
        ProcessScriptAction(entry);
    }
}

std::string AIAction_NodeScript::Choose(std::string_view group, const std::vector<std::string>& entries)
{
    std::string chosen;
    if (group.starts_with("#SELECT%")) {
        chosen = GetRandomCommand(entries);
    } else if (group.starts_with("#SELECTVERSION")) {
        const ScenarioManager* scenario = ScenarioManager::Instance();
        const int version = scenario ? std::max(scenario->GetLoadedScenarioData()->debugOption, 0) : 0;
        // Versions count from 0: with three lines, 2 is the last, and 3 ends the script.
        if (static_cast<std::size_t>(version) >= entries.size())
            throw std::out_of_range(fmt::format("It has no version {}.", version));
        chosen = entries[version];
    } else {
        chosen = entries[Rand::RandomInt(static_cast<int>(entries.size()))];
    }
    UpdateDebug("Chose " + chosen, "white");
    return chosen;
}

std::string AIAction_NodeScript::GetRandomCommand(const std::vector<std::string>& entries)
{
    std::vector<std::pair<std::int32_t, std::string_view>> commands; // With the sum of all weights so far.
    std::int32_t total = 0;
    for (const std::string& entry : entries) {
        const std::vector<std::string_view> parts = SplitParts(entry, "%");
        if (parts.size() != 2 || entry.find('%') == std::string::npos)
            continue;
        constexpr int highest = 1'000'000;
        const std::int32_t weight = ReadInteger(parts[0]);
        // As the sum is tested before the weight is added, it can't exceed 2,000,000 and doesn't
        // overflow.
        if (weight < 0 || weight > highest || total > highest)
            throw std::out_of_range(fmt::format("\"{}\" is no weight.", parts[0]));
        commands.emplace_back(total += weight, parts[1]);
    }
    if (commands.empty())
        return entries[Rand::RandomInt(static_cast<int>(entries.size()))];
    // Weights 30 and 70 give the sums 30 and 100. A draw of 29 takes the first line, 30 the
    // second. A weight of 0 is never drawn, unless all are 0: then the first line is taken.
    const std::int32_t drawn = total > 0 ? Rand::RandomInt(total) : 0;
    return std::string(std::ranges::find_if(commands, [=](const auto& command) { return command.first > drawn || total == 0; })->second);
}

void AIAction_NodeScript::ProcessScriptAction(std::string_view entry)
{
    const auto skipDots = [&entry] { entry.remove_prefix(std::min(entry.find_first_not_of('.'), entry.size())); };
    skipDots();
    // "bosstwin.(glide)" splits into the name "bosstwin" and the text "(glide)". If the brain has
    // no such action, the line is skipped silently.
    const std::size_t end = std::min(entry.find('.'), entry.size());
    const std::vector<std::string_view> token = SplitParts(entry.substr(0, end), " \t");
    entry.remove_prefix(end);
    skipDots();
    if (AIAction* action = token.size() == 1 ? OwnerBrain().FindAIAction(token.front()) : nullptr) {
        const auto held = action->shared_from_this(); // It may give the brain others.
        held->ProcessActionString(entry, "");
    }
}

// ---- For those who answer its commands

void AIAction_NodeScript::ProcessCallbackMessage(std::string_view /*message*/)
{
    // Any message ends the wait, whatever its text. One that comes before the script has reached
    // its WAIT has no effect.
    if (wait == Wait::Callback)
        wait = Wait::None;
}

std::optional<std::vector<std::string>> AIAction_NodeScript::GetSplitParameters(std::string_view parameters, int requiredCount)
{
    std::vector<std::string> values;
    // "a,,b" gives three values and "a," two, the last one empty. Even an empty text gives one
    // empty value.
    for (std::size_t end = 0; end != std::string_view::npos; parameters.remove_prefix(std::min(end + 1, parameters.size()))) {
        end = parameters.find(',');
        values.emplace_back(parameters.substr(0, end));
    }
    if (requiredCount >= 1 && values.size() != static_cast<std::size_t>(requiredCount))
        return std::nullopt;
    return values;
}

// ---- For developers

void AIAction_NodeScript::UpdateDebug(std::string_view line, std::string_view colour)
{
    constexpr std::size_t longest = 10'000;
    // Drops the older half up to the end of a line, so that no colour tag is cut in two.
    if (dbg.size() > longest)
        dbg.erase(0, dbg.find('\n', dbg.size() / 2) + 1);
    dbg += fmt::format("<color={}>[{:.2f}]:[{}] : {}</color>\n", colour, Time::time, waypointName, line);
}

std::string AIAction_NodeScript::ActionStatus()
{
    return fmt::format("{}\nLast Node String\n{}\nNODE SCRIPT DBG:\n{}", AIAction::ActionStatus(), lastNodeString, dbg);
}

#include "levelscript/nodescripts/AIAction_NodeScript.described.h"
