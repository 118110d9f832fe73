/*
 * Ends and starts the arena's tutorials and names the state they are in. Endings go through
 * Finish, which leaves a lesson alone that isn't active; CheckPotLesson instead clears four
 * lessons itself before it starts the one about the empty pot. GetArenaLessonState changes
 * nothing: it turns the active lesson, the cash target and the pot into a state's name.
 */
#include "frontend/arena/ArenaLessons.h"

#include "cards/ArenaRewardPot.h"
#include "frontend/tutorial/ArenaTarget.h"
#include "frontend/tutorial/TutorialManager.h"

namespace
{

constexpr std::string_view first = "arena", again = "arenaRepeat", emptyPot = "arenaPotEmpty";

bool IsShortOfCash()
{
    // False without a target too, however little cash he has.
    return HasArenaTargetCash() && !ReachedArenaTargetCash();
}

bool IsActive(std::string_view lesson)
{
    return TutorialManager::Instance()->GetActiveTutorialID() == lesson;
}

void Finish(std::string_view lesson)
{
    if (!IsActive(lesson))
        return;
    TutorialManager::Instance()->ConsumeAndClear(lesson);
    TutorialManager::Instance()->CheckStartTutorial();
}

} // namespace

void FinishArenaLesson()
{
    Finish(first);
}

void FinishLessonThatEndsByItself()
{
    if (const TutorialManager& lessons = *TutorialManager::Instance(); lessons.IsKeySet("autoComplete"))
        Finish(lessons.GetActiveTutorialID());
}

void RepeatArenaLesson()
{
    if (HasArenaTargetCash())
        TutorialManager::Instance()->TryStartTutorial(again);
}

void CheckPotLesson()
{
    TutorialManager& lessons = *TutorialManager::Instance();
    const std::string_view active = lessons.GetActiveTutorialID();
    // Takes over from no lesson or from one of the arena's own, so a tutorial about something else
    // goes on undisturbed.
    if (!IsShortOfCash() || !ArenaRewardPot::Get().IsEmpty() || !(active.empty() || active.starts_with("arena")))
        return;
    for (const std::string_view lesson : {first, std::string_view("arenaIntro"), std::string_view("arenaComplete"), again})
        lessons.ConsumeAndClear(lesson);
    SetArenaTargetCash();
    lessons.StartTutorial(emptyPot);
}

void LeaveArenaLesson()
{
    Finish(emptyPot);
}

std::string_view GetArenaLessonState(bool isResult)
{
    if (IsActive(emptyPot))
        return isResult ? "" : emptyPot;
    if (!HasArenaTargetCash() || !IsActive(again))
        return isResult ? "" : first;
    const bool isCampaign = GetArenaTarget().isCampaign;
    // A target is certain by now, so not being short means that he has reached it.
    if (!IsShortOfCash())
        return isResult ? (isCampaign ? "resultsComplete" : "resultsCompletePVP") : (isCampaign ? "introComplete" : "introCompletePVP");
    if (!isResult)
        return "introRepeat";
    return ArenaRewardPot::Get().IsEmpty() ? "OutOfCash" : isCampaign ? "resultsRepeat" : "resultsRepeatPVP";
}
