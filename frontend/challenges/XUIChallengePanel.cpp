/*
 * Shows one challenge and moves it through its states, by comparing the player's previous progress
 * with his current one, both kept by the ChallengeManager. ShowState picks the state and sets
 * every element to match. If a tile has progress to count, Move drives it frame by frame: CountUp
 * raises the number, Complete sends the points flying, and ShowState settles the result. A panel
 * with an action button skips the counting and reaches Complete through CollectPoints, once the
 * claim has succeeded. Show has to come first, as it sets the host and the challenge that the
 * other methods use.
 */
#include "frontend/challenges/XUIChallengePanel.h"

#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "flow/LessonServices.h"
#include "frontend/challenges/ChallengeClaims.h"
#include "frontend/challenges/MenuMode_Challenge.h"
#include "frontend/challenges/XUIChallengesPanel.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MissionSelection.h"
#include "timeline/TimelineController.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/motion/AnimateToTargetAdv.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr float countSeconds = 1;
constexpr float secondsBetween = 0.25f; ///< by which each tile begins to count later than the one before

constexpr Color grey{52 / 255.f, 52 / 255.f, 52 / 255.f, 1};
constexpr Color blue{0, 128 / 255.f, 1, 1};
constexpr Color black{0, 0, 0, 1};
constexpr Color faint{1, 1, 1, 128 / 255.f};

void ShowIf(UIElement* element, bool show)
{
    SafeUI::SetVisibility(element, show ? VisibilityType::Visible : VisibilityType::Hidden);
}

} // namespace

void XUIChallengePanel::WhenBound()
{
    if (buttonAction)
        buttonAction->WhenClicked(Bind<&XUIChallengePanel::OnClickAction>(this));
    if (buttonPanel)
        buttonPanel->WhenClicked(Bind<&XUIChallengePanel::Explain>(this));
}

void XUIChallengePanel::Show(MenuMode_Challenge& newHost, SeasonChallenge newChallenge, int number)
{
    host = &newHost;
    challenge = std::move(newChallenge);
    uiTextBlockPoints->SetText(fmt::format("+{}", challenge.challenge.points));
    if (uiImageChallenge) {
        imageLoader.Bind(uiImageChallenge, false);
        imageLoader.LoadFromPath(challenge.challenge.MaterialPath());
    }
    ShowState(!buttonAction);
    // Below 0 CountUp waits, so number 0 starts after 0.25 seconds and number 3 after a whole
    // second.
    progressTime = -secondsBetween * static_cast<float>(number + 1);
}

// ---- How it stands

bool XUIChallengePanel::IsKnownComplete() const
{
    // Both states must have it complete, so a challenge finished since the previous one was
    // recorded isn't known yet.
    const ChallengeManager& manager = *ChallengeManager::Instance();
    return IsComplete(manager.GetPrevious(), challenge.challenge, challenge.place) &&
           IsComplete(manager.GetCurrent(), challenge.challenge, challenge.place);
}

bool XUIChallengePanel::RewardCollected() const
{
    return IsKnownComplete() && GetPoints(ChallengeManager::Instance()->GetProfileChallengeData(), challenge.challenge, challenge.place) ==
                                    ChallengePoints::Collected;
}

bool XUIChallengePanel::RewardWaiting() const
{
    // Unlike RewardCollected this needs only the current state, so the points of a challenge just
    // completed are waiting at once.
    ChallengeManager& manager = *ChallengeManager::Instance();
    return !IsLocked() && IsComplete(manager.GetCurrent(), challenge.challenge, challenge.place) &&
           GetPoints(manager.GetProfileChallengeData(), challenge.challenge, challenge.place) == ChallengePoints::Waiting;
}

bool XUIChallengePanel::IsLinkOpen() const
{
    const std::string& link = challenge.challenge.definition.linkTarget;
    // Only links that start with one of these two depend on a lesson. All others count as open.
    for (const auto& [place, lesson] : {std::pair("GOTO:PVP", "pvpUnlock"), std::pair("GOTO:ARENA", "arenaUnlock")})
        if (link.starts_with(place) && !LessonServices::isLessonDone(lesson))
            return false;
    return true;
}

void XUIChallengePanel::SetColours(Color edge, Color image, Color points) const
{
    SafeUI::SetColour(uiBorderEdge, edge);
    SafeUI::SetColour(uiImageChallenge, image);
    SafeUI::SetColour(uiImagePoints, points);
    // Without a picture for the points, the text keeps its own colour and takes over only the
    // alpha.
    if (uiImagePoints)
        SafeUI::SetColour(uiTextBlockPoints, points);
    else
        SafeUI::SetAlphaGeneric(uiTextBlockPoints, points.a);
}

void XUIChallengePanel::ShowProgress(float progress) const
{
    const auto value = static_cast<float>(challenge.challenge.value);
    // A progress of 5 out of 20 fills a quarter. At 0 the division is skipped and the picture
    // hidden. The text drops fractions, so 7.9 reads as 7.
    uiImageProgressFill->SetFillAmount(progress <= 0 ? 0 : std::min(progress / value, 1.f));
    ShowIf(uiImageProgressFill, progress > 0);
    uiTextBlockActiveProgress->SetText(fmt::format("{}/{}", static_cast<int>(progress), challenge.challenge.value));
}

void XUIChallengePanel::ShowState(bool countsUp)
{
    const ChallengeManager& manager = *ChallengeManager::Instance();
    const std::int32_t before = GetProgress(manager.GetPrevious(), challenge.challenge, challenge.place);
    const std::int32_t now = GetProgress(manager.GetCurrent(), challenge.challenge, challenge.place);
    // Say 10 are needed, with 4 before and 12 now: a tile that counts up starts in Updating at 4,
    // any other panel is Completed at once. With 10 before there is nothing left to count, so it
    // is Completed either way. With 4 before and 7 now it ends up Updated, after counting or
    // directly.
    const bool hasGrown = countsUp && before < now && before < challenge.challenge.value;
    if (IsLocked())
        state = State::Locked;
    else if (now >= challenge.challenge.value && !hasGrown)
        state = State::Completed;
    else
        state = hasGrown ? State::Updating : State::Updated;

    if (IsMoving())
        host->Elements().challengesPanel->BeginMotion();

    SafeUI::SetText(uiTextBlockDescription,
                    state == State::Locked ? TextManager::Msg("TX_Chlng_Desc_Locked") : challenge.challenge.ResolvedDescription());
    ShowIf(uiGridLocked, state == State::Locked);
    ShowIf(uiGridCompleted, state == State::Completed);
    ShowIf(uiGridActive, IsInProgress());
    ShowIf(uiGridPoints, state != State::Completed);
    switch (state) {
    case State::Locked:
        SetColours(black, black, faint);
        break;
    case State::Completed:
        SetColours(grey, blue, Color::white);
        uiTextBlockCompletedProgress->SetText(fmt::format("{0}/{0}", challenge.challenge.value));
        break;
    default:
        SetColours(Color::white, Color::white, Color::white);
        ShowProgress(static_cast<float>(hasGrown ? before : now));
    }
    if (!buttonAction)
        return;
    buttonAction->SetText(state == State::Completed ? TextManager::Msg("TX_Chlng_Btn_Collect") : challenge.challenge.ResolvedActionText());
    buttonAction->EnableButton(state == State::Completed || (state != State::Locked && IsLinkOpen()));
}

// ---- Motion

bool XUIChallengePanel::Move()
{
    if (!IsMoving())
        return false;
    progressTime += Time::delta;
    if (state == State::Updating)
        CountUp();
    else if (progressTime >= timeline->RangeLength("Complete"))
        ShowState(false);
    return IsMoving();
}

bool XUIChallengePanel::ShowIfOpened()
{
    // The state is the one last shown, while IsLocked asks the challenge anew. They differ when it
    // has opened since, and ShowState then brings them together.
    if (state != State::Locked || IsLocked())
        return false;
    ShowState(false);
    return true;
}

void XUIChallengePanel::CountUp()
{
    if (progressTime < 0)
        return;
    const ChallengeManager& manager = *ChallengeManager::Instance();
    const auto before = static_cast<float>(GetProgress(manager.GetPrevious(), challenge.challenge, challenge.place));
    const auto now = static_cast<float>(GetProgress(manager.GetCurrent(), challenge.challenge, challenge.place));
    const float part = std::min(progressTime / countSeconds, 1.f);
    // The count runs towards the full current progress but stops at what is needed. From 4 to 12
    // with 10 needed, it shows 8 after half a second, reaches 10 after 0.75 and stays there.
    ShowProgress(std::min(before + (now - before) * part, static_cast<float>(challenge.challenge.value)));
    const float length = timeline->RangeLength("Updating");
    timeline->SetNormalisedRangeTime("Updating", std::min(progressTime / length, 1.f));
    // Both the count and the timeline have to be over. If the range lasts 1.5 seconds, the number
    // rests for the last half second.
    if (part < 1 || progressTime < length)
        return;
    if (IsComplete(manager.GetCurrent(), challenge.challenge, challenge.place))
        Complete();
    else
        state = State::Updated;
}

void XUIChallengePanel::Complete()
{
    state = State::Completing;
    progressTime = 0;
    host->Elements().challengesPanel->BeginMotion();
    // The screen has one flight for all its panels, so its start is set to this panel's points
    // before each run.
    AnimateToTargetAdv& flight = *host->Elements().pointsFlight;
    flight.targetStartElement = uiTextBlockPoints;
    flight.DoTween();
    timeline->PlayRange("Complete");
}

// ---- Its buttons

void XUIChallengePanel::OnClickAction()
{
    if (IsClaimingChallenges())
        return;
    if (IsComplete(ChallengeManager::Instance()->GetCurrent(), challenge.challenge, challenge.place))
        StartRoutine(CollectPoints());
    else if (!challenge.challenge.definition.linkTarget.empty())
        FollowLink();
}

Task<> XUIChallengePanel::CollectPoints()
{
    constexpr double patience = 3.5; ///< in seconds of real time

    ChallengeManager& manager = *ChallengeManager::Instance();
    buttonAction->DisableButton();
    // Recorded before the claim and refreshed after it, so the two states differ by what the claim
    // brought. The refresh also comes before the test for the screen, so the manager is brought up
    // to date even if that has gone.
    manager.RecordPreviousProfileChallengeState();
    const bool hasCome = co_await CollectChallengePoints(challenge.challenge.id, challenge.place);
    if (hasCome)
        manager.RefreshProfileChallengeState();
    if (!buttonAction)
        co_return; // The screen has gone.
    if (!hasCome) {
        buttonAction->EnableButton();
        co_return;
    }
    Sound::Play("Hud/GoldPass_CollectCompletedChallenge");
    host->OnClaimed();
    Complete();
    const double end = Time::unscaledTime + patience;
    // Move ends Completing when the timeline is through. The limit in unscaled time lets the grid
    // be refreshed even if that doesn't happen.
    while (state == State::Completing && Time::unscaledTime < end) {
        co_await NextFrame{};
        if (!buttonAction)
            co_return;
    }
    host->Elements().challengesPanel->RefreshSeasonGrid();
}

void XUIChallengePanel::FollowLink() const
{
    const std::string link = challenge.challenge.definition.linkTarget;
    host->ShowTab(MenuMode_Challenge::challenges, false);
    MissionSelection::ClearTypeSelection();
    MissionSelection::regionID->clear();
    // What he has on leaving becomes the earlier state, against which ShowState measures his
    // progress later.
    ChallengeManager::Instance()->RecordPreviousProfileChallengeState();
    CustomLinkHandler handler;
    handler.Init(link, nullptr, {});
    handler.OnLeaveUI();
}

void XUIChallengePanel::Explain()
{
    if (!IsLocked())
        ModalDialog_ToolTip::Show({.uiFocus = &GetUIElement(),
                                   .texts = {challenge.challenge.ResolvedDescription()},
                                   .sprites = {"FILE:" + challenge.challenge.MaterialPath()},
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem});
}

#include "frontend/challenges/XUIChallengePanel.described.h"
