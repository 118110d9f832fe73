// How the script of a level teaches the player:
//
//     ON:STARTUP->TUTORIAL:TX_TUTORIAL_First_Aim|TUTORIAL:ONAIMATTARGET,true
//     ON:AIMATTARGET->TUTORIAL:ONAIMATTARGET,false|TUTORIAL:CLEAR
//
// Whoever has learned it already sees none of that, and what the script waits for has happened at once. So such a command comes last.
#include <algorithm>
#include <array>
#include <optional>

#include "core/FlowAnalytics.h"
#include "core/StringHelper.h"
#include "frontend/tutorial/MissionLessons.h"
#include "frontend/tutorial/TutorialManager.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/messages/MessagerAction.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PowerUpType.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/weapons/killcamera/KillShotCameraCreator.h"

namespace
{

/// What the player may do for the first time.
struct LessonEvent {
    std::string_view command;
    std::string_view hudEvent;
    std::string_view message; ///< by which the script goes on
    std::optional<PowerUpType> powerUp = {};
};
constexpr std::array<LessonEvent, 12> lessonEvents{{
    {"ONZOOM", "OnZoom", "ZOOM"},
    {"ONAIMATTARGET", "OnAimAtTarget", "AIMATTARGET"},
    {"ONNEARTARGET", "OnNearTarget", "NEARTARGET"},
    {"ONBOT1", "OnBot1", "BOT1"},
    {"ONDIRARROW", "OnDirArrow", "DIRARROW"},
    {"ONHIPFIRE", "OnHipFire", "HIPFIRE"},
    {"ONCONTINUE", "OnContinue", "CONTINUE"},
    {"ONSLOWMO", "OnSlowMo", "SLOWMO", PowerUpType::SlowMo},
    {"ONSCANNER", "OnScanner", "SCANNER", PowerUpType::Scanner},
    {"ONSUPERCHARGE", "OnSupercharge", "SUPERCHARGE", PowerUpType::Supercharge},
    {"ONTHERMAL", "OnThermal", "THERMAL"},
    {"ONARMOURPIERCE", "OnArmourPierce", "ARMOURPIERCE", PowerUpType::ArmourPiercing}, // The HUD has no button for it.
}};

/// Teaches the player, who sees nothing of it once he has learned it.
class MessagerAction_TutorialMessage final : public MessagerAction
{
    REFLECTED_OBJECT(MessagerAction_TutorialMessage)

public:
    /// "TX_TUTORIAL_First_Aim" shows that text until "CLEAR". "ONZOOM,true" sends ZOOM once the player has done so; there are also
    /// ONAIMATTARGET, ONNEARTARGET, ONBOT1, ONDIRARROW, ONHIPFIRE, ONCONTINUE, ONSLOWMO, ONSCANNER, ONSUPERCHARGE and ONTHERMAL.
    /// "PAUSE,true" stops the mission, "AIMING,false" keeps him from aiming, "BORDERSFORCEOFF,true" hides the black bars of films.
    /// "HIDE,ZOOM" hides a part of the HUD until "SHOW,ZOOM", as it does FIRE, OBJECTIVE, THERMAL, SLOWMO, SCANNER and SUPERCHARGE.
    void Command_Default(std::string_view parameters, SceneObject& source) override;

private:
    void Await(const LessonEvent& event, bool isAwaited);
    void OnHappened(const LessonEvent& event);
};
DESCRIBE(MessagerAction_TutorialMessage, MessagerAction){};

/// The first mission was won before, or there are no lessons.
bool KnowsLessons()
{
    constexpr std::string_view firstMission = "playRifle1";
    TutorialManager& lessons = *TutorialManager::Instance();
    const TutorialData* step = lessons.GetData(firstMission);
    const MissionInstance* mission = MissionManager::Current();
    const bool isFirst =
        step && mission &&
        std::ranges::count(step->GetDataKeys(), fmt::format("mission={}:{}", mission->missionHash, mission->stageHash)) > 0;
    return lessons.IsComplete(isFirst ? firstMission : ""); // Without lessons, all are complete.
}

void MessagerAction_TutorialMessage::Command_Default(std::string_view parameters, SceneObject& /*source*/)
{
    const CommandValues values(parameters);
    GameHUDManager& hud = *GameHUDManager::Instance();
    if (values.GetCount() == 0 || KillShotCameraCreator::Instance()->HasKillCamBeenTriggered() || hud.IsSnipedHUDActive())
        return;
    const std::string_view command = values.Text(0);
    const std::string_view argument = values.GetCount() > 1 ? values.Text(1) : std::string_view();
    FlowAnalytics::LogAnalyticsEvent("onGameTutorialEvent",
                                     argument.empty() ? std::string(command) : fmt::format("{} | {}", command, argument),
                                     {.checkEventDelta = true});

    MissionLessons& messages = *MissionLessons::Instance();
    const bool isOn = StringHelper::EqualsIgnoreCase(argument, "true");
    const bool isKnown = KnowsLessons();
    const auto event = std::ranges::find(lessonEvents, command, &LessonEvent::command);
    const bool needsArgument = event != lessonEvents.end() || command == "PAUSE" || command == "AIMING" || command == "BORDERSFORCEOFF" ||
                               command == "HIDE" || command == "SHOW";
    if (needsArgument && argument.empty())
        return;
    if (event != lessonEvents.end()) {
        if (isKnown && isOn)
            MessageSend(event->message);
        else
            Await(*event, isOn);
    } else if (command == "CLEAR") {
        if (const MissionInstance* mission = MissionManager::Current(); !mission || !mission->IsPVP()) // There a round's end does that.
            messages.Show({});
    } else if (command == "PAUSE") {
        MissionLessons::Pause(isOn && !isKnown);
    } else if (command == "AIMING") {
        TutorialManager::Instance()->SetAimingControls(isOn || isKnown);
    } else if (command == "BORDERSFORCEOFF") {
        messages.SetLetterboxBordersForceOff(isOn);
    } else if (command == "SHOW") {
        hud.ShowHUDElement(argument, true);
    } else if (!isKnown) {
        if (command == "HIDE")
            hud.ShowHUDElement(argument, false);
        else
            messages.Show(command);
    }
}

void MessagerAction_TutorialMessage::Await(const LessonEvent& event, bool isAwaited)
{
    GameHUDManager& hud = *GameHUDManager::Instance();
    if (event.powerUp) {
        hud.EndPowerUpLesson();
        if (isAwaited && !hud.BeginPowerUpLesson(*event.powerUp)) {
            MessageSend(event.message); // The player hasn't got it, and would never get on.
            return;
        }
    }
    hud.Events().SetHandler(event.hudEvent, Bind(this, [&event](MessagerAction_TutorialMessage& self) { self.OnHappened(event); }));
    hud.Events().Enable(event.hudEvent, isAwaited);
    const HUD_ZoomSlider* slider = event.hudEvent == "OnZoom" ? hud.HUDZoomSlider() : nullptr;
    if ((slider && slider->OnZoomLimitReached()) || (event.hudEvent == "OnThermal" && hud.GetThermalTime() <= 0))
        hud.ProcessEvent(event.hudEvent);
}

void MessagerAction_TutorialMessage::OnHappened(const LessonEvent& event)
{
    if (event.powerUp)
        GameHUDManager::Instance()->EndPowerUpLesson();
    MessageSend(event.message);
}

const MessagerKeyword<MessagerAction_TutorialMessage> tutorial("TUTORIAL");

} // namespace
