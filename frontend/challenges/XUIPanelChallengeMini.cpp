/*
 * Shows the season's countdown and the player's progress on the map, and holds the functions by
 * which both challenge panels recognise a new season and open the challenges. Populate reads
 * everything afresh and stores what it has shown. DoUpdate compares the stored values with the
 * present ones and either populates again or only renews the countdown. Populate ends with
 * DoUpdate, so it must store its values before that call, or the two would keep calling each
 * other.
 */
#include "frontend/challenges/XUIPanelChallengeMini.h"

#include "data/PlayerPrefsHelper.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/challenges/ChallengeManager.h"
#include "player/ProfileManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

namespace
{

constexpr std::string_view prefKeyLastSeenSeason = "XUIPanelChallenge_LastSeenSeason";

constexpr Color colourProgressBarDefault{16 / 255.f, 88 / 255.f, 196 / 255.f, 1};
constexpr Color colourProgressBarRankUp{147 / 255.f, 1, 87 / 255.f, 1};
constexpr Color colourProgressTextDefault{1, 1, 1, 1};
constexpr Color colourProgressTextRankUp{0, 0, 0, 1};

std::string GetSeasonName()
{
    const ChallengeSeason* season = ChallengeManager::GetSeason();
    return season ? season->name : "";
}

} // namespace

bool IsSeasonNew()
{
    // The season is recognised by its date, so a later one with the same name still counts as new.
    const ChallengeSeason* season = ChallengeManager::GetSeason();
    return season && season->date != PlayerPrefsHelper::ReadString(prefKeyLastSeenSeason, "");
}

void VisitChallenges()
{
    const ChallengeSeason* season = ChallengeManager::GetSeason();
    if (!season)
        return;
    // From here on IsSeasonNew is false, until a season with another date comes.
    PlayerPrefsHelper::WriteString(prefKeyLastSeenSeason, season->date);
    MenuController::TransitionToMode(MenuModes::challenge_B);
}

void XUIPanelChallengeMini::WhenBound()
{
    GetSceneObject().RequireComponent<XUIButtonHelper>().WhenClicked(Bind(&VisitChallenges));
    notifyIcon->Hide(true);
}

bool XUIPanelChallengeMini::IsAvailable() const
{
    // The lesson needn't be done: any value stored for it is enough, as long as a season is
    // active.
    return ChallengeManager::IsChallengeSeasonActive() &&
           (LessonServices::isLessonDone("challengeUnlock") || !LessonServices::lessonValue("challengeUnlock").empty());
}

MapTile XUIPanelChallengeMini::GetTile() const
{
    using namespace std::chrono;
    const seconds left = secondsLeft.value_or(seconds(0));
    // Rounds down to a single unit and converts back to seconds: 27 hours become 1 day, 90 minutes
    // 1 hour, and 59 seconds 0 minutes.
    const seconds largestUnit = left >= days(1)    ? floor<days>(left)
                                : left >= hours(1) ? floor<hours>(left)
                                                   : floor<minutes>(left); // A tile has no room for "11 T 08 Std".
    return {.sprite = "Season",
            .colour = {0.08f, 0.46f, 0.52f, 1},
            .name = title,
            .time = secondsLeft ? FormatTimeShort(largestUnit) : "",
            .badge = rewardsWaiting};
}

void XUIPanelChallengeMini::SetProgressBar(std::int32_t value, std::int32_t maximum, Color colour) const
{
    const auto column = [](std::int32_t share) {
        return UIGridColumn{.width = {.unit = UIGridUnitType::Star, .value = static_cast<float>(share)}};
    };
    const bool isEmpty = value <= 0;
    // Star columns divide the width in proportion: 30 of 100 gives shares of 30 and 70. An empty
    // bar uses 0 and 1, so the shares never add up to zero even if the maximum is 0. The value
    // mustn't exceed the maximum, or the second share would be negative.
    uiGridProgressLayout->SetColumnDefinitions({column(isEmpty ? 0 : value), column(isEmpty ? 1 : maximum - value)});
    uiBorderProgress->SetVisibility(isEmpty ? UIElement::VisibilityType::Hidden : UIElement::VisibilityType::Visible);
    uiBorderProgress->SetVertexColour(colour);
}

void XUIPanelChallengeMini::Populate()
{
    ChallengeManager& challenges = *ChallengeManager::Instance();
    challenges.RefreshProfileChallengeState();
    // Noted after the refresh, so that a change of version during it isn't taken for a new one by
    // DoUpdate below.
    cardsVersion = ProfileManager::CardsVersion();
    goldPassIsActive = ChallengeManager::HasGoldPass();
    season = GetSeasonName();
    title = TextManager::Msg("TX_CHLNG_Panel_Title");
    rewardsWaiting = challenges.CountRewardsWaiting(goldPassIsActive);
    const bool isRankUp = rewardsWaiting > 0;
    // The three conditions exclude each other, and waiting rewards take precedence over the pass.
    SafeUI::SetActive(uiDefaultUI, !isRankUp && !goldPassIsActive);
    SafeUI::SetActive(uiGoldPassUI, !isRankUp && goldPassIsActive);
    SafeUI::SetActive(uiRankUpUI, isRankUp);
    if (isRankUp) {
        // 1 of 1 gives the shares 1 and 0, which is a full bar.
        SetProgressBar(1, 1, colourProgressBarRankUp);
        uiTextBlockProgress->SetText(TextManager::Msg("TX_Chlng_Toaster_RankUp"));
        notifyIcon->Show(rewardsWaiting, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
    } else {
        const std::int32_t next = challenges.NextChallengeRankScore();
        // A score of 120 with the next reward at 100 shows as 100/100, and the bar's second share
        // stays at 0.
        const std::int32_t score = std::min(challenges.GetCurrent().score, next);
        SetProgressBar(score, next, colourProgressBarDefault);
        uiTextBlockProgress->SetText(fmt::format("{}/{}", FormatNumber(score), FormatNumber(next)));
        notifyIcon->Hide(false);
    }
    uiTextBlockProgress->SetFontColour(isRankUp ? colourProgressTextRankUp : colourProgressTextDefault);
    uiTextBlockRank->SetText(FormatNumber(challenges.NextChallengeRank()));
    // Forgets the time that was shown, so that DoUpdate writes the countdown even if it hasn't
    // changed. Without a season it stays empty, and the tile then has no time.
    secondsLeft.reset();
    DoUpdate();
}

void XUIPanelChallengeMini::DoUpdate()
{
    ChallengeManager::Instance()->KeepUpWithTime();
    if (cardsVersion != ProfileManager::CardsVersion() || goldPassIsActive != ChallengeManager::HasGoldPass() ||
        season != GetSeasonName()) {
        // Populate calls DoUpdate again, which then renews the countdown, so nothing is left to do
        // here.
        Populate();
        return;
    }
    const ChallengeSeason* running = ChallengeManager::GetSeason();
    if (!running)
        return;
    auto left = std::chrono::floor<std::chrono::seconds>(running->TimeRemaining());
    if (left >= std::chrono::hours(1))
        left = std::chrono::floor<std::chrono::minutes>(left); // Seconds don't show then.
    // Stores the new value and compares the old one in a single step. With 2:30:45 left, the value
    // is 2:30:00, so the text is written once a minute; in the last hour it is written once a
    // second.
    if (left == std::exchange(secondsLeft, left))
        return;
    uiTextBlockTime->SetText("<?MET_Icon_Clock> " + FormatTimeCountdown(running->TimeRemaining()));
}

#include "frontend/challenges/XUIPanelChallengeMini.described.h"
