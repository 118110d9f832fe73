/*
 * Shows a chain of messages during a mission and lets touches walk through it. The string messages
 * is the state: its first key is what shows, Continue cuts that off, and ShowFirst builds the
 * prompt for what is left and hands it to LessonPrompts. EachFrame builds it again when the HUD,
 * the firing hand or the language has changed. Start and end of a mission, and the kill camera,
 * all lead to End, which undoes what a script has set.
 */
#include "frontend/tutorial/MissionLessons.h"

#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/tutorial/LessonPrompts.h"
#include "frontend/tutorial/ModalDialog_OnboardingControlOptions.h"
#include "frontend/tutorial/TutorialManager.h"
#include "platform/SettingsManager.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

namespace
{

const ServiceRegistration<MissionLessons> service;

} // namespace

void MissionLessons::OnCreate()
{
    LessonServices::lessonMessage = Bind(this, [](const MissionLessons& self) {
        const TutorialPrompt* prompt = LessonPrompts::Instance()->GetPrompt();
        return LessonMessage{.hidesBars = prompt || self.letterboxBordersForceOff, .waitsForTouch = prompt && prompt->onContinue};
    });
    LessonServices::chooseFiringHand = Bind(&ModalDialog_OnboardingControlOptions::Ask);
    MissionServices::killCameraShown->Add(Bind<&MissionLessons::End>(this));
}

// ---- The message

void MissionLessons::Show(std::string_view keys)
{
    messages = keys;
    // Remembered from the start, since the last key has no colon left: "a:b" becomes "b", which
    // must still wait for its touch.
    isChain = keys.find(':') != std::string_view::npos;
    targets.clear();
    ShowFirst();
}

void MissionLessons::ShowFirst()
{
    LessonPrompts& prompts = *LessonPrompts::Instance();
    // Noted before the early return, so that EachFrame sees the HUD come back and shows the
    // message then.
    isHUDVisible = GameHUDManager::Instance()->IsHUDVisible();
    if (messages.empty() || !isHUDVisible) {
        prompts.SetMissionPrompt({});
        return;
    }
    const std::size_t end = messages.find(':');
    std::string key = messages.substr(0, end);
    isFlipped = SettingsManager::Instance()->GetFlipControls();
    language = TextManager::GetLanguage();
    // A key such as "aim" becomes "aimRight" only if that text exists. Otherwise both hands share
    // one text.
    if (const std::string flipped = key + "Right"; isFlipped && TextManager::GetHasMessage(flipped))
        key = flipped;

    std::string text = TextManager::TokenisedMsg(key);
    ParseControlCodes(text);
    bool waitsForTouch = false;
    TutorialPrompt prompt = TutorialPrompt::Read(std::move(text), &waitsForTouch);
    prompt.id = key;
    prompt.allowsEverything = true; // Fingers that aim and the button for the pause are elsewhere.
    // A text without targets takes those of the text before it; one with targets replaces them for
    // the texts that follow.
    if (prompt.targets.empty())
        prompt.targets = targets;
    else
        targets = prompt.targets;
    if (waitsForTouch || isChain)
        prompt.onContinue = Bind<&MissionLessons::Continue>(this);
    prompts.SetMissionPrompt(std::move(prompt));
}

void MissionLessons::Continue()
{
    const std::size_t end = messages.find(':');
    // Takes the key and its colon: "a:b" leaves "b". Without a colon npos erases all.
    messages.erase(0, end == std::string::npos ? end : end + 1);
    ShowFirst();
    if (!messages.empty())
        return;
    // Reached after the last key only, so the game stands still through the whole chain if the
    // script paused it.
    Pause(false);
    GameHUDManager& hud = *GameHUDManager::Instance();
    hud.ProcessEvent("OnContinue");
    hud.Events().Enable("OnContinue", false);
}

/// The player may have opened the menu of the pause, and changed his options there.
void MissionLessons::EachFrame()
{
    if (!messages.empty() && (isHUDVisible != GameHUDManager::Instance()->IsHUDVisible() ||
                              isFlipped != SettingsManager::Instance()->GetFlipControls() || language != TextManager::GetLanguage()))
        ShowFirst();
}

// ---- The game

void MissionLessons::Pause(bool pause)
{
    PauseManager::PauseGame(pause, false);
    TutorialManager::Instance()->SetInGamePause(pause);
}

void MissionLessons::End()
{
    Show({});
    TutorialManager& lessons = *TutorialManager::Instance();
    // Asked first, so that a pause which the lessons don't hold isn't lifted here.
    if (lessons.InGamePauseActive())
        Pause(false);
    lessons.SetAimingControls(true);
    letterboxBordersForceOff = false;
}

void MissionLessons::OnMissionStart(SessionMission& /*mission*/)
{
    End();
}

void MissionLessons::OnMissionEnd(SessionMission& /*mission*/)
{
    End();
}

#include "frontend/tutorial/MissionLessons.described.h"
