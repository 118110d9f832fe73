/*
 * Runs the challenge screen in two layouts, one with a tab bar and one where the challenge list
 * opens beside the rewards. Begin copies the season, refreshes and reports the player's state,
 * sets up both panels and starts Open, which shows the first tab a frame later. Update then leaves
 * the screen when the season is over, or keeps the shown panels, status bar, badges and colours up
 * to date. End takes down what Begin set up and records what the player has seen.
 */
#include "frontend/challenges/MenuMode_Challenge.h"

#include "core/ScopedFlag.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/challenges/ChallengeClaims.h"
#include "frontend/challenges/ChallengeManager.h"
#include "frontend/challenges/ChallengeReports.h"
#include "frontend/challenges/ModalDialog_GetGoldPass.h"
#include "frontend/challenges/XUIChallengeRewardsPanel.h"
#include "frontend/challenges/XUIChallengesPanel.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/motion/AnimateToTargetAdv.h"
#include "ui/widgets/options/XUITabBar.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr MenuMode_Challenge::Layout tabbed{
    .asset = "Assets/Interface/ModePrefabs/PF_MenuScene_Challenge.prefab", .hasTabs = true, .battlePassCounts = true};
constexpr MenuMode_Challenge::Layout sliding{
    .asset = "Assets/Interface/ModePrefabs/PF_MenuScene_Challenge_B.prefab", .hasTabs = false, .battlePassCounts = false};

const MenuModeRegistration<MenuMode_Challenge> firstLayout(MenuModes::challenge);
const MenuModeRegistration<MenuMode_Challenge_B> secondLayout(MenuModes::challenge_B);

void ShowWhere(const std::vector<Ref<UIElement>>& elements, bool show)
{
    for (UIElement* element : elements)
        SafeUI::SetVisibility(element, show ? VisibilityType::Visible : VisibilityType::Hidden);
}

} // namespace

MenuMode_Challenge::MenuMode_Challenge() : MenuMode_Challenge(tabbed) {}

MenuMode_Challenge_B::MenuMode_Challenge_B() : MenuMode_Challenge(sliding) {}

bool MenuMode_Challenge::HasPass() const
{
    // Where the battle pass counts, either pass gives the gold look and hides the offer to get
    // one.
    return layout.battlePassCounts ? ChallengeManager::HasGoldOrBattlePass() : ChallengeManager::HasGoldPass();
}

// ---- A visit

void MenuMode_Challenge::Awake()
{
    MenuMode::Awake();
    elements.buttonClose->WhenClicked(Bind<&MenuMode_Challenge::OnClickClose>(this));
    elements.buttonGoldPass->WhenClicked(Bind<&MenuMode_Challenge::OnClickGoldPass>(this));
    // This button, the info button and the tab bar may each be absent from a layout, so they are
    // tested before use here and later on.
    if (elements.buttonChallengeList)
        elements.buttonChallengeList->WhenClicked(Bind(this, [](MenuMode_Challenge& self) { self.ShowTab(challenges, true); }));
    if (elements.buttonInfo)
        elements.buttonInfo->WhenClicked(Bind(&ShowChallengeInfo));
    if (elements.tabBar)
        elements.tabBar->Setup({challenges, rewards}, XUITabButton::Style::Primary, Bind<&MenuMode_Challenge::SelectTab>(this));
}

void MenuMode_Challenge::Begin(int prevMode)
{
    ChallengeManager& manager = *ChallengeManager::Instance();
    const ChallengeSeason* running = ChallengeManager::GetSeason();
    // A copy, as the manager's pointer turns null once the season ends, while this screen still
    // needs its name, date and remaining time.
    season = running ? std::optional(*running) : std::nullopt;
    ranks = ChallengeManager::GetRanks();
    // No real second is -1, so the first Update with a season on fills the status bar and badges.
    shownSecond = -1;
    // Before the report, which reads the current state. The previous state is left alone here: it
    // still holds what the player saw last, so the panels can show the change.
    manager.RefreshProfileChallengeState();
    if (season)
        ReportChallenges(*season);
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->Show(layout.hasTabs);
        strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"));
    }
    // End pops the same binding; the two have to stay a pair.
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_Challenge::OnClickClose>(this));
    hasPass = HasPass();
    hasBattlePass = ChallengeManager::HasBattlePass();
    ColorizeUI();
    elements.challengesPanel->ModeBegin(*this, season);
    elements.challengeRewardsPanel->ModeBegin(*this, ranks);
    // Set before the coroutine starts, so that Update doesn't close the screen while it opens.
    // Without a season nothing opens, and Update leads home.
    beginning = season.has_value();
    if (beginning)
        StartCoroutine(Open());
}

Task<> MenuMode_Challenge::Open()
{
    const ScopedFlag begins(beginning); // Whatever happens here: until it ends, the player sees no screen at all.
    co_await NextFrame{};
    MenuController::ForceUIRootUpdate(Mode()); // The track asks for sizes.
    if (elements.tabBar) {
        elements.tabBar->SelectTab(challenges, true);
    } else {
        // Without a bar SelectTab isn't used, so the rewards stay shown while the list opens and
        // closes, and showingTabs can hold both.
        ShowTab(rewards, true);
        co_await TryCollectDailyPoints();
    }
}

Task<> MenuMode_Challenge::TryCollectDailyPoints()
{
    ChallengeManager& manager = *ChallengeManager::Instance();
    bool hasAsked = false;
    for (const SeasonChallenge& each : ChallengeManager::GetDailyChallenges(*season)) {
        // Asks what the server told last, not the current state, which stays as it was until the
        // refresh after the loop.
        if (GetPoints(manager.GetProfileChallengeData(), each.challenge, each.place) != ChallengePoints::Waiting)
            continue;
        // Only before the first claim: the whole run then shows as one change. Two challenges of
        // 10 points move the track once, by 20.
        if (!std::exchange(hasAsked, true))
            manager.RecordPreviousProfileChallengeState();
        // One failure ends the run; the challenges after it aren't asked for here and keep their
        // points waiting.
        if (!co_await CollectChallengePoints(each.challenge.id, each.place))
            break;
    }
    if (!hasAsked)
        co_return;
    manager.RefreshProfileChallengeState(); // Also if the last one has failed.
    OnClaimed();
    elements.challengeRewardsPanel->UpdateScore();
}

bool MenuMode_Challenge::IsSeasonOn() const
{
    const ChallengeSeason* running = ChallengeManager::GetSeason();
    // Compared by name and date, since the season kept here is a copy. With no season on either
    // side the answer is false.
    return season && running && running->name == season->name && running->date == season->date;
}

void MenuMode_Challenge::Update()
{
    MenuMode::Update();
    if (!IsSeasonOn()) {
        // Doesn't leave during the opening, a claim or another transition. The next frame asks
        // again, so the screen still closes once these are over.
        if (beginning || IsClaimingChallenges() || MenuController::IsLeavingScreen())
            return;
        season ? OnClickClose() : MenuController::TransitionToHome();
        return;
    }
    ChallengeManager::Instance()->KeepUpWithTime();
    for (const TabIDs tab : showingTabs)
        tab == rewards ? elements.challengeRewardsPanel->ModeUpdate() : elements.challengesPanel->ModeUpdate();

    // What the player has and what the clock says changes all the rest.
    const std::int64_t second = UnixTimeSeconds(ServerClock::GetServerTime());
    // The rest runs when a new second begins or the cards change, not in each frame. A change of
    // passes is noticed here too.
    if (second == shownSecond && shownCards == ProfileManager::CardsVersion())
        return;
    shownSecond = second;
    shownCards = ProfileManager::CardsVersion();
    UpdateStatusBar();
    UpdateNotifications();
    // Both are compared: a player with a gold pass may gain or lose the battle pass while HasPass
    // stays true, and its own elements must still follow.
    if (hasPass != HasPass() || hasBattlePass != ChallengeManager::HasBattlePass()) {
        hasPass = HasPass();
        hasBattlePass = ChallengeManager::HasBattlePass();
        ColorizeUI();
    }
}

void MenuMode_Challenge::End(int nextMode)
{
    // Emptied directly, without OnLoseFocus, as ModeEnd follows for both panels. If a tab stayed
    // in the list, ShowTab would take it as shown on the next visit and never give it focus.
    showingTabs.clear();
    elements.challengesPanel->ModeEnd();
    elements.challengeRewardsPanel->ModeEnd();
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_Challenge::OnClickClose>(this));
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        strip->Show();
    // What he has seen now becomes the previous state, against which the next visit shows its
    // changes.
    ChallengeManager::Instance()->RecordPreviousProfileChallengeState();
    MenuMode::End(nextMode);
}

// ---- What it shows

void MenuMode_Challenge::SelectTab(int tab)
{
    // The other tab goes first, so that just one is shown. If it wasn't shown, this call does
    // nothing.
    ShowTab(tab == rewards ? challenges : rewards, false);
    ShowTab(static_cast<TabIDs>(tab), true);
}

void MenuMode_Challenge::ShowTab(TabIDs tab, bool show)
{
    const auto shown = std::ranges::find(showingTabs, tab);
    // Nothing to do if the tab is already as wanted, so a panel doesn't gain or lose focus twice
    // in a row.
    if ((shown != showingTabs.end()) == show)
        return;
    if (show)
        showingTabs.push_back(tab);
    else
        showingTabs.erase(shown);
    if (tab == challenges)
        show ? elements.challengesPanel->OnGainFocus() : elements.challengesPanel->OnLoseFocus();
    else
        show ? elements.challengeRewardsPanel->OnGainFocus() : elements.challengeRewardsPanel->OnLoseFocus();
    // Here the rewards stayed in view under the list and got no new focus, so they are told to
    // take up the score when it closes.
    if (tab == challenges && !show && !layout.hasTabs)
        elements.challengeRewardsPanel->UpdateScore();
}

void MenuMode_Challenge::UpdateStatusBar()
{
    const ChallengeManager& manager = *ChallengeManager::Instance();
    const std::int32_t max = ranks.empty() ? 0 : ranks.back().points;
    // The bar ends at the last rank: with a score of 1200 and a last rank at 1000, it shows 1000
    // and is full.
    const std::int32_t shown = std::min(max, manager.GetCurrent().score);
    elements.uiTextBlockSeasonRemain->SetText(
        TextManager::Msg("TX_Chlng_Season_Remain", {{"<TIME>", FormatTimeShort(season->TimeRemaining())}}));
    // The test for 0 also covers a season without ranks, where max is 0 and the division would
    // have no meaning.
    elements.uiImageProgress->SetFillAmount(shown == 0 ? 0 : static_cast<float>(shown) / static_cast<float>(max));
    elements.uiImageProgress->SetVisibility(shown == 0 ? VisibilityType::Hidden : VisibilityType::Visible);
    elements.uiTextBlockProgress->SetText(std::to_string(shown));
    SafeUI::SetText(elements.uiTextBlockProgressMax, fmt::format("/{}", manager.NextChallengeRankScore()));
    SafeUI::SetText(elements.uiTextBlockProgressCurrentReward, std::to_string(manager.NextChallengeRank()));
}

void MenuMode_Challenge::UpdateNotifications()
{
    if (elements.tabBar) {
        const int count = ChallengeManager::Instance()->CountRewardsWaiting(true);
        if (count > 0)
            elements.tabBar->ShowTabButtonNotification(rewards, count, XUINotifyIcon::Badge::Red);
        else
            elements.tabBar->RemoveTabButtonNotification(rewards);
    }
    // The badge on the list button counts what waits in the challenges panel, while the one on the
    // tab above counts rewards of the track.
    if (XUINotifyIcon* badge = elements.buttonChallengeList ? elements.buttonChallengeList->GetNotifyIcon() : nullptr) {
        const int count = elements.challengesPanel->RewardsWaiting();
        if (count > 0)
            badge->Show(count, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
        else
            badge->Hide(false);
    }
}

void MenuMode_Challenge::ColorizeUI()
{
    const ChallengeColours& colours = hasPass ? elements.gold : elements.silver;
    if (elements.tabBar) {
        for (XUITabButton* button : elements.tabBar->GetSceneObject().GetComponentsInChildren<XUITabButton>(true))
            button->SetColorsPrimary({colours.normal, colours.highlight, Color::white, colours.dimmed});
        // Highlighted again, since the buttons have just been given other colours.
        elements.tabBar->HighlightTab(elements.tabBar->GetActiveTabID(), true);
    }
    for (UIBorder* border : elements.colouredBorder)
        SafeUI::SetColour(border, colours.normal);
    for (UIBorder* border : elements.highlightBorder)
        SafeUI::SetColour(border, colours.highlight);
    SafeUI::SetColour(elements.uiBorderGradient, colours.gradient);
    ShowWhere(elements.showGold, hasPass);
    ShowWhere(elements.showSilver, !hasPass);
    // Shown beside the gold elements, not instead of them, and only in the layout where this pass
    // counts.
    ShowWhere(elements.showBattlePass, layout.battlePassCounts && hasBattlePass);
    elements.uiElementGetGoldPass->SetVisibility(hasPass ? VisibilityType::Hidden : VisibilityType::Visible);
}

// ---- Buttons

void MenuMode_Challenge::OnClickClose()
{
    // Also serves the back button, and Update when the season ends during a visit.
    MenuController::TransitionToPreviousMode();
}

void MenuMode_Challenge::OnClickGoldPass()
{
    ModalDialog_GetGoldPass::Show({.isLarge = !layout.hasTabs});
}

#include "frontend/challenges/MenuMode_Challenge.described.h"
