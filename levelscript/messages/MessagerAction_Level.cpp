#include "levelscript/messages/MessagerAction_Level.h"

#include "ai/brain/AIBrain.h"
#include "core/StringHelper.h"
#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/Map.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/BeaconManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/DebugMessagerManager.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/Messager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

Global<Map<std::string, std::string>> variables;

void DirectMessage(MessagerAction_Level& level, std::string_view message)
{
    if (message != "KILLSHOT_OBJECTIVECOMPLETE")
        return;
    const bool isWon = level.CompleteObjective();
    DebugMessagerManager::Instance()->RegisterMessage({
        .messageUniqueID = "KILL",
        .from = "CRITERIA CHECK",
        .to = "LEVEL",
        .handler = "DIRECTACTIONCALL",
        .action = "KILLSHOT MADE",
        .parameters = std::string(message),
        .results = "[MISSION] Kill Shot Made " + (isWon ? "MISSION COMPLETE" : fmt::format("ObjectiveCount: {}", level.objectiveCount)),
        .time = Time::frameCount,
        .debugColor = Color{1, 0.92f, 0.016f, 1},
        .sourceIndex = 222,
    });
}

// ---- Objects and figures

void SetNamedActive(std::string_view name, bool active)
{
    SceneObject* object = LevelObjects::Find(name);
    if (!object)
        return;
    LevelObjects::SetActive(*object, active);
    if (active)
        LevelObjects::ExpandLinks(*object);
}

void CleanUpDead()
{
    const ScenarioManager* scenario = ScenarioManager::Instance();
    for (const auto& spawn : scenario ? scenario->spawnList : std::vector<std::shared_ptr<SMk_Spawn>>())
        if (AIBrain* brain = spawn ? spawn->GetBrain() : nullptr; brain && brain->IsDead())
            brain->RemoveBrainAndRagdoll();
}

/// Those whose names contain the wildcard become active, and the others inactive; without a value they stay as they are.
void SetCover(std::string_view wildcard, std::optional<bool> matching, std::optional<bool> others)
{
    const ScenarioManager* scenario = ScenarioManager::Instance();
    bool hasChanged = false;
    for (const auto& cover : scenario ? scenario->coverList : std::vector<std::shared_ptr<SMk_Cover>>()) {
        const MarkUp* marker = cover ? cover->MarkUpVal() : nullptr;
        const std::optional<bool> active =
            marker && StringHelper::Contains(cover->markupID, wildcard, StringComparison::Ordinal) ? matching : others;
        if (!marker || !active || marker->GetSceneObject().IsActiveSelf() == *active)
            continue;
        LevelObjects::SetActive(marker->GetSceneObject(), *active);
        hasChanged = true;
    }
    if (hasChanged)
        MarkUpManager::Instance()->ForceCoverReEvaluation();
}

void SetCoverDelay(bool delay)
{
    if (auto* markers = MarkUpManager::Instance())
        markers->SetDelayReassess(delay);
}

// ---- What the player sees and hears

void PlayMusic(std::string_view name)
{
    MissionInstance* mission = MissionManager::Current();
    if (!mission)
        return;
    mission->lastPlayedMissionMusic = name;
    if (!mission->PlayMissionMusic(name))
        Sound::Play(name);
}

void ShowHUD(bool show)
{
    if (!MenuController::RawLogicMode(MenuModes::inGame))
        return;
    GameHUDManager::Instance()->ShowAllButChatter(show);
    PauseManager::Instance()->hudIsHidden = !show;
}

/// A figure may have come back from its pool elsewhere, which only its point knows.
SceneObject* FindWhoIsAt(const MarkUp& marker)
{
    const auto* spawn = dynamic_cast<const SMk_Spawn*>(marker.smkOwner.get());
    if (!spawn)
        return marker.markupObject;
    const AIBrain* brain = spawn->GetBrain();
    return brain ? &brain->GetSceneObject() : nullptr;
}

/// Where the player's aim is drawn to, as a script tells it piece by piece.
class CameraFocus
{
public:
    static constexpr std::string_view keys[] = {"targetName",       "blendIn", "blendOut",   "aimReturn",        "zoom",
                                                "zoomIn",           "zoomOut", "zoomReturn", "zoomReturnToZero", "controlOptions",
                                                "catchBeforeFinish"};

    /// Calls read(focus), and applies what was read even if the rest of it is faulty.
    template<class Read>
    static void Apply(Read read)
    {
        CameraFocus focus;
        std::exception_ptr mistake;
        try {
            read(focus);
        } catch (...) {
            mistake = std::current_exception();
        }
        if (focus.isSettled)
            CameraManager::Instance()->SetCameraFocus(focus.target, focus.blend);
        if (mistake)
            std::rethrow_exception(mistake);
    }

    /// False if there is nothing more to read. Other keys than those above change nothing.
    bool Set(std::string_view key, std::string_view value)
    {
        if (key == "targetName")
            return SetTarget(value);
        if (key == "blendIn")
            blend.aimBlendInTime = ReadNumber(value);
        else if (key == "blendOut")
            blend.aimBlendOutTime = ReadNumber(value);
        else if (key == "aimReturn")
            blend.aimReturn = ReadTruth(value);
        else if (key == "zoom")
            blend.opticalZoom = ReadNumber(value);
        else if (key == "zoomIn")
            blend.opticalZoomBlendInTime = ReadNumber(value);
        else if (key == "zoomOut")
            blend.opticalZoomBlendOutTime = ReadNumber(value);
        else if (key == "zoomReturn")
            blend.opticalZoomReturn = ReadTruth(value);
        else if (key == "zoomReturnToZero")
            blend.opticalZoomReturn |= blend.opticalZoomReturnToZero = ReadTruth(value);
        else if (key == "controlOptions")
            blend.ParseControlOptions(value);
        else if (key == "catchBeforeFinish")
            blend.catchBeforeFinish = ReadTruth(value);
        return true;
    }

    /// With the marker itself, or else with the figure that has come there.
    bool SetMarker(std::string_view name, bool itself)
    {
        auto* markers = MarkUpManager::Instance();
        const MarkUp* marker = markers ? markers->FindMarkupByName(name) : nullptr;
        if (!marker)
            return false;
        target = itself ? &marker->GetSceneObject() : FindWhoIsAt(*marker);
        isSettled = true;
        return true;
    }

    AimBlend blend;

private:
    bool SetTarget(std::string_view name)
    {
        if (name == "NONE") {
            isSettled = false;
            CameraManager::Instance()->SetCameraFocusTarget(nullptr);
            return false;
        }
        if (name == "NONEPARAMS")
            isSettled = true;
        else
            SetMarker(name, false);
        return true;
    }

    SceneObject* target = nullptr;
    bool isSettled = false;
};

void SetCameraTarget(std::string_view parameters)
{
    CameraFocus::Apply([&](CameraFocus& focus) {
        const CommandValues values(parameters);
        for (int i = 0; i < std::min(values.GetCount(), static_cast<int>(std::size(CameraFocus::keys))); ++i)
            if (!focus.Set(CameraFocus::keys[i], values.Text(i)))
                return;
    });
}

void SetCameraTargetByKeys(std::string_view parameters)
{
    CameraFocus::Apply([&](CameraFocus& focus) {
        for (const std::string_view value : CommandValues(parameters))
            if (const auto pair = CommandValues::SplitPair(value); pair && !focus.Set(pair->first, pair->second))
                return;
    });
}

void FocusOn(std::string_view parameters)
{
    const CommandValues values(parameters);
    CameraFocus::Apply([&](CameraFocus& focus) {
        focus.blend.forceAimTimer = std::max(values.Number(1, 1), 0.01f);
        focus.blend.aimBlendInTime = focus.blend.aimBlendOutTime = values.Number(2, 2);
        focus.SetMarker(values.Text(0), true);
    });
}

using Level = MessagerAction_Level;

const MessagerKeyword<Level>
    keyword("LEVEL",
            {
                // Only for the game itself: "KILLSHOT_OBJECTIVECOMPLETE" completes an objective.
                {"DIRECTMESSAGE", [](Level& level, std::string_view message, SceneObject&) { DirectMessage(level, message); }},
                // One of the mission's objectives is complete, and with the last one the mission is won.
                {"MSGLEVELCOMPLETE", [](Level& level, std::string_view, SceneObject&) { level.CompleteObjective(); }},
                // "Fire": the marker gets that message, by which its own links go on.
                {"SENDMESSAGE", [](Level& level, std::string_view message, SceneObject&) { level.MessageSend(message); }},
                // "exit": counts one more of it. An objective of the mission can ask for the count by the same word.
                {"SETCRITERIA",
                 [](Level&, std::string_view criterion, SceneObject&) {
                     if (MissionInstance* mission = MissionManager::Current())
                         mission->objectives.AddToCriteria(std::array{MissionCriteria::Entry{.state = criterion}});
                 }},
                // "lives,3": remembers it until the mission ends. "COUNTER:GETVAR[lives]" puts it in.
                {"SETVAR",
                 [](Level&, std::string_view parameters, SceneObject&) {
                     const CommandValues values(parameters);
                     Level::SetVar(values.Text(0), std::string(values.Text(1)));
                 }},
                // "lives": writes it to the log.
                {"PRINTVAR", [](Level&, std::string_view name,
                                SceneObject&) { Log::Info(fmt::format("Value of '{}' is {}", name, Level::GetVar(name))); }},
                // "ON" alerts all enemies as a shot does. Whoever comes after "PASSIVE" is alert, too, and nobody after "OFF".
                {"SETGLOBALALERT",
                 [](Level&, std::string_view state, SceneObject&) {
                     if (state == "OFF" || state == "PASSIVE")
                         BeaconManager::Instance()->SetGlobalAlertStatus(state == "PASSIVE");
                     else
                         BeaconManager::Instance()->CreateBeacon_ShotFired(0);
                 }},

                // "Gate": that object of the level, or that marker, becomes active.
                {"AWAKENAMED", [](Level&, std::string_view name, SceneObject&) { SetNamedActive(name, true); }},
                // "Gate": it becomes inactive.
                {"SLEEPNAMED", [](Level&, std::string_view name, SceneObject&) { SetNamedActive(name, false); }},
                // The dead vanish.
                {"CLEANUPDEAD", [](Level&, std::string_view, SceneObject&) { CleanUpDead(); }},
                // "Roof": enemies may take cover wherever "Roof" is part of the marker's name.
                {"ENABLECOVER", [](Level&, std::string_view wildcard, SceneObject&) { SetCover(wildcard, true, {}); }},
                // "Roof": they no longer may.
                {"DISABLECOVER", [](Level&, std::string_view wildcard, SceneObject&) { SetCover(wildcard, false, {}); }},
                // "Roof": they may only there.
                {"ENABLEONLYCOVER", [](Level&, std::string_view wildcard, SceneObject&) { SetCover(wildcard, true, false); }},
                // "Roof": the same, and all go there at once.
                {"ENABLEFIRSTCOVER",
                 [](Level&, std::string_view wildcard, SceneObject&) {
                     SetCover(wildcard, true, false);
                     SetCoverDelay(false);
                 }},
                // "Roof": the same, but each takes a moment before he goes.
                {"FINDNEWCOVER",
                 [](Level&, std::string_view wildcard, SceneObject&) {
                     SetCover(wildcard, true, false);
                     SetCoverDelay(true);
                 }},

                // "MissionStart": plays that music of the mission, or else the sound of that name.
                {"LEVELAUDIO", [](Level&, std::string_view name, SceneObject&) { PlayMusic(name); }},
                // "false" hides what the player sees on the screen, except for radio chatter, and "true" shows it again.
                {"HUDSHOW", [](Level&, std::string_view show, SceneObject&) { ShowHUD(ReadTruth(show)); }},
                // "Gate,1,1,true": as the next command, but without its keys. Their order is targetName, blendIn, blendOut, aimReturn,
                // zoom, zoomIn, zoomOut, zoomReturn, zoomReturnToZero, controlOptions, catchBeforeFinish.
                {"SETCAMTARGET", [](Level&, std::string_view parameters, SceneObject&) { SetCameraTarget(parameters); }},
                // "targetName:Gate,blendIn:1,zoom:2" draws the player's aim to who is at that marker within a second, and zooms.
                // "targetName:NONE" lets go of it. Other keys, as AimBlend explains: blendOut, aimReturn, zoomIn, zoomOut, zoomReturn,
                // zoomReturnToZero, controlOptions and catchBeforeFinish.
                {"SETCAMTARGETPARAM", [](Level&, std::string_view parameters, SceneObject&) { SetCameraTargetByKeys(parameters); }},
                // Lets go of the player's aim.
                {"CLRCAMTARGET", [](Level&, std::string_view, SceneObject&) { SetCameraTarget("NONE"); }},
                // "Gate,1,2" draws the player's aim to that marker for a second, and takes two to get there and back.
                {"FOCUSON", [](Level&, std::string_view parameters, SceneObject&) { FocusOn(parameters); }},
            });

} // namespace

bool MessagerAction_Level::CompleteObjective()
{
    if (--objectiveCount > 0)
        return false;
    SetEvaluateTrue("OBJECTIVESMET");
    GameSessionController::OnMissionComplete(true, MenuModes::noMode, {});
    return true;
}

std::string MessagerAction_Level::GetVar(std::string_view name)
{
    const std::string* value = variables->TryGet(name);
    return value ? *value : std::string();
}

void MessagerAction_Level::SetVar(std::string_view name, std::string value)
{
    (*variables)[name] = std::move(value);
}

void MessagerAction_Level::ForgetVars()
{
    variables->clear();
}

#include "levelscript/messages/MessagerAction_Level.described.h"
