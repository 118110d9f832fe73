/*
 * Chooses the prompt that the player gets, and counts up a version so that others notice a new
 * one. Update compares the present situation with the last and makes the step's prompt anew when
 * they differ. A mission's prompt is held apart, so it covers the step's prompt without destroying
 * it.
 */
#include "frontend/tutorial/LessonPrompts.h"

#include "engine/Time.h"
#include "frontend/tutorial/ArenaTarget.h"
#include "frontend/tutorial/LessonPlace.h"
#include "frontend/tutorial/StepPrompt.h"
#include "frontend/tutorial/TutorialManager.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/TextManager.h"

const TutorialPrompt* LessonPrompts::GetPrompt() const
{
    if (missionPrompt)
        return &*missionPrompt;
    return stepPrompt && !TutorialManager::Instance()->MissionFingerBlocked() ? &*stepPrompt : nullptr;
}

void LessonPrompts::SetMissionPrompt(std::optional<TutorialPrompt> prompt)
{
    if (!prompt && !missionPrompt)
        return;
    missionPrompt = std::move(prompt);
    ++version;
}

LessonPrompts::Situation LessonPrompts::GetSituation()
{
    Situation now{.step = std::string(TutorialManager::Instance()->GetActiveTutorialID()),
                  .language = TextManager::GetLanguage(),
                  .screen = GetLessonScreen(),
                  .isSocialOpen = (*SocialServices::isSocialOpen)()};
    if (!now.step.empty() || HasArenaTargetCash())
        now.state = GetLessonState();
    if (now.screen == MenuModes::map && (now.state == "missionMap" || now.state.starts_with("missionDetails")))
        now.arenaTarget = GetArenaTargetElement();
    return now;
}

void LessonPrompts::Update()
{
    constexpr float readingTime = 3; // In seconds.

    promptTime += Time::unscaledDelta;
    Situation now = GetSituation();
    if (now == situation)
        return;
    TutorialManager& lessons = *TutorialManager::Instance();
    // The time starts anew with each change of situation. If he had such a prompt for 4 seconds,
    // its step is consumed; the old situation stays, so the next frame sees the difference again
    // and makes the prompt for whatever goes on then.
    if (std::exchange(promptTime, 0.f) > readingTime && stepPrompt && stepPrompt->onContinue) {
        lessons.ConsumeAndClear(situation.step); // Or he would read it at each visit.
        return;
    }
    situation = std::move(now);
    const bool wasShown = stepPrompt.has_value();
    stepPrompt.reset();
    if (!situation.state.empty() && !situation.step.empty())
        stepPrompt = MakeStepPrompt(lessons, situation.state, situation.screen);
    // This stands in where the step has no prompt or one without words.
    if (!situation.arenaTarget.empty() && (!stepPrompt || stepPrompt->message.empty()))
        stepPrompt = TutorialPrompt{.targets = {situation.arenaTarget}, .allowsEverything = true};
    // A prompt that has gone is a change, too.
    if (stepPrompt || wasShown)
        ++version;
}

#include "frontend/tutorial/LessonPrompts.described.h"
