/*
 * Runs the arena screen in three states: the intro with match, loadout and rewards, the opponents
 * while the level loads, and the results. Begin shows the results if ArenaManager holds a played
 * mission, and otherwise ShowMatch looks up event and match anew. The play button starts the
 * coroutine in way, which checks, finds opponents, loads the level and waits for the start button.
 * Leaving the results runs the steps that follow a match and then returns to the intro. Four task
 * handles hold this work, and End stops them before the panels are cleaned up.
 */
#include "frontend/arena/MenuMode_ArenaMission.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/MissionWords.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/MissionBuffs.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/sound/Sound.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/arena/ArenaLessons.h"
#include "frontend/arena/ArenaManager.h"
#include "frontend/arena/ArenaRows.h"
#include "frontend/arena/ArenaStreakPanels.h"
#include "frontend/arena/ArenaWay.h"
#include "frontend/arena/RewardPotUI.h"
#include "frontend/arena/XUICharacterArena.h"
#include "frontend/arena/results/XUIArenaResults.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/store/Energy.h"
#include "frontend/store/offers/InterstitialOfferManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/arena/ArenaPayout.h"
#include "missions/play/arena/ArenaRewardTable.h"
#include "missions/play/arena/ArenaRewards.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "timeline/TimelineController.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/motion/AnimateToTargetAdv.h"
#include "ui/widgets/options/XUICountdown.h"
#include "ui/widgets/players/XUICommodityTotal.h"

using enum UIElement::VisibilityType;

namespace
{

const MenuModeRegistration<MenuMode_ArenaMission> registration(MenuModes::arenaMission);

constexpr const char* topStripCarouselOwnerID = "MenuMode_ArenaMission";
constexpr std::string_view arena = MissionWords::arenaMissionType;

UIElement::VisibilityType VisibleIf(bool isVisible)
{
    return isVisible ? Visible : Collapsed;
}

struct StreakReward {
    int after = 0; ///< so many more victories
    int cash = 0;
};

/// The next victory that pays for those before it. Nothing if none does with a weapon that has this limit.
std::optional<StreakReward> FindStreakReward(ArenaMatch match, int limit)
{
    // The match is a copy, so its streak can be counted up to try later victories. With a streak
    // of 2, a limit of 9 and a table of three rewards, last is 5 and the streaks 2 to 5 are tried.
    // If 4 is the first that pays, after is 2. A streak already above the limit leaves the loop at
    // once and gives nothing.
    const int now = match.winStreak;
    const int last = std::min(limit, now + static_cast<int>(MetaConstsManager::metaConsts->arenaWinningStreakReward.size()));
    for (; match.winStreak <= last; ++match.winStreak)
        if (const int cash = GetArenaRewardWinStreak(match); cash > 0)
            return StreakReward{.after = match.winStreak - now, .cash = cash};
    return std::nullopt;
}

/// A text's key.
Task<> TellOfFailure(const char* why)
{
    return ModalDialog_GenericConfirmation::Tell("TX_MissionStartFail_Title", why);
}

} // namespace

std::vector<std::string> MenuMode_ArenaMission::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_ArenaMission.prefab"};
}

// The handlers are set once and read the members at the time of the click, so they needn't be
// bound again when the event or the match changes.
void MenuMode_ArenaMission::Awake()
{
    MenuMode::Awake();
    elements.buttonActionRight->onClick = Bind<&MenuMode_ArenaMission::OnClickPlay>(this);
    const auto openPlaces = Bind(this, [](MenuMode_ArenaMission& self) {
        MenuController::TransitionToMode(MenuModes::leaderboard, EventRequest{.event = self.event});
    });
    elements.buttonRanking->WhenClicked(openPlaces);
    elements.leaderboardUI->Configure({.onClickReward = openPlaces, .onClickEntry = Bind<&MenuMode_ArenaMission::OnClickEntry>(this)});
    elements.buttonGoVIP->WhenClicked(Bind([] { ShopServices::openVIPOffer(); }));
    elements.buttonContinue->WhenClicked(Bind<&MenuMode_ArenaMission::LeaveResults>(this));
    elements.buttonWinStreakToolTip->WhenClicked(Bind(this, [](MenuMode_ArenaMission& self) {
        const int victories = FetchArenaStreak(self.GetWeaponType()).victories;
        ModalDialog_ToolTip::Show({.uiFocus = self.elements.buttonWinStreakToolTip->GetUI(),
                                   .texts = {TextManager::Msg("TX_ARENA_WinStreakToolTip", {{"<VALUE>", FormatNumber(victories)}})},
                                   .layout = ModalDialog_ToolTip::Layout::LeftItem});
    }));
    // ShowMode sets interfaceMode before ShowIntro drains the pot, so a call during the drain
    // passes this check. In the other states the rewards are out of sight and are filled with the
    // next intro.
    elements.rewardPotUI->callbackTopUp = Bind(this, [](MenuMode_ArenaMission& self) {
        if (self.interfaceMode == InterfaceMode::Intro)
            self.PopulateRewards();
    });
}

// ---- Visits

void MenuMode_ArenaMission::Begin(int prevMode)
{
    // Until OnEndTransitionIn sets it, the results aren't counted and Update doesn't exchange the
    // match.
    doneTransitionIn = false;
    paidFrom = 0; // He may have left the last result for a boss.
    // Has to come first: it sets the eventCode that is looked up below and the playedMission that
    // decides between results and intro.
    FollowWay(prevMode);
    BuffManager::Instance()->RegisterMissionType(std::string(arena), false);
    event = FindArenaEvent(eventCode);
    scheduledMatch = FindArenaMatch(event);
    InitialisePerks();
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Character);
    // End pops the same binding, so the two calls must stay a pair.
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_ArenaMission::GoBack>(this));
    // Kept beside the characters it was used for, so that FollowWeaponType can later tell whether
    // they must be filled again.
    shownWeaponType = GetWeaponType();
    elements.loadoutCharactersUI->Populate(std::string(arena), shownWeaponType);
    if (ArenaManager::Instance()->playedMission) {
        ShowMode(InterfaceMode::Results);
        RepeatArenaLesson();
    } else {
        ShowMatch();
    }
}

// Works out from the mode before and the top of the mode stack which result is to be shown and
// which event this visit belongs to. From a screen such as the leaderboard playedMission stays as
// it was, so he comes back to the result that he left.
void MenuMode_ArenaMission::FollowWay(int prevMode)
{
    ArenaManager& manager = *ArenaManager::Instance();
    const auto session = GameSessionController::CompletedSession();
    const auto mission = session ? std::dynamic_pointer_cast<MissionInstance>(session->MissionInstance()) : nullptr;
    const bool isBack = static_cast<MenuModes>(prevMode) == MenuModes::inGame || static_cast<MenuModes>(prevMode) == MenuModes::noMode;
    if (static_cast<MenuModes>(prevMode) == MenuModes::map || static_cast<MenuModes>(prevMode) == MenuModes::eventMission)
        manager.playedMission = nullptr; // He has seen its result.
    // A mission counts as played if its end was requested and he didn't quit. It must also carry
    // its arenaMatch, since the results and the event code below read it without asking again.
    if (isBack && mission && mission->IsArena() && mission->arenaMatch && mission->MissionEndRequested() && !mission->quit)
        manager.playedMission = mission;

    std::vector<MenuModeData>& stack = MenuController::GetModeStack();
    // Without an arena step on top there is no event code to read, and an empty stack has no
    // back() at all.
    if (stack.empty() || stack.back().mode != MenuModes::arenaMission) {
        eventCode = "";
        return;
    }
    // The code travels with the match, so a match played for an event leads back to the arena of
    // that event.
    if (manager.playedMission) // The new step has none.
        stack.back().userMetaID = MetaID(manager.playedMission->arenaMatch->event);
    eventCode = stack.back().userMetaID.Text();
    ShortenWayBack(MenuModes::arenaMission);
}

// Undoes what Begin and the states have set up. The tasks go first, as they work with the panels
// that are cleaned up after them.
void MenuMode_ArenaMission::End(int nextMode)
{
    LeaveArenaLesson();
    // The member is emptied before its task is stopped, so whatever runs during the stop already
    // finds the handle free.
    for (TaskHandle* task : {&way, &download, &steps, &payment})
        std::exchange(*task, {}).Stop();
    elements.animateToTargetAdvPot->Setup();
    elements.buttonActionRight->Stop();
    Sound::RemovePreset("Mute_Sfx");
    elements.loadoutCharactersUI->CleanUp();
    elements.loadoutPerksUI->CleanUp();
    elements.resultsUI->CleanUp();
    // Follows the stop of way, in which LoadLevel may still have been waiting for a level.
    DropLoadingLevel(static_cast<MenuModes>(nextMode));
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_ArenaMission::GoBack>(this));
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        strip->Show();
    MenuController::HideBackgroundImage();
    // Both are looked up again in Begin, so nothing of the event or the match is held while the
    // screen is closed.
    scheduledMatch = nullptr;
    event = nullptr;
    MenuMode::End(nextMode);
}

// Holds the transition back until the characters are there, so that the screen doesn't come in
// without them.
bool MenuMode_ArenaMission::CanBeginTransitionIn()
{
    return !elements.loadoutCharactersUI->IsLoading();
}

void MenuMode_ArenaMission::OnEndTransitionIn()
{
    // Begin has shown the results before this point, when ShowMode left out the count. It is made
    // up for below, once he can see it.
    doneTransitionIn = true;
    InitialisePerks(); // The figures may have come with others.
    if (interfaceMode == InterfaceMode::Intro)
        PopulateRewards();
    else if (interfaceMode == InterfaceMode::Results)
        elements.resultsUI->Count();
}

void MenuMode_ArenaMission::Update()
{
    // Works once in each whole second of unscaled time: 12.0 and 12.9 both give 12, so the second
    // of them returns here. The other states have nothing that must keep up with the clock.
    if (interfaceMode != InterfaceMode::Intro || static_cast<std::int64_t>(Time::unscaledTime) == shownSecond)
        return;
    shownSecond = static_cast<std::int64_t>(Time::unscaledTime);
    // The match is exchanged only when nothing else is going on. Play reads scheduledMatch again
    // after its waits, so a change while way runs would mix two matches.
    const bool isIdle = doneTransitionIn && !way.IsRunning() && !UIRoot::IsModalActive() && !UIHelper::IsWaitingForServer();
    // Compares the definitions by pointer, so another object counts as a new match, and so does
    // null when none is on.
    if (isIdle && FindArenaMatch(event) != scheduledMatch)
        ShowMatch();
    else if (visibleLTCacheVersion != LiveTweaksManager::Instance()->GetCacheVersion())
        PopulateRewards();
    else
        ShowAvailability();
}

std::string_view MenuMode_ArenaMission::GetTutorialState() const
{
    // Empty while a match is being prepared, so that no lesson points at the intro during the
    // checks and the loading.
    return interfaceMode == InterfaceMode::Matched || way.IsRunning() ? "" : GetArenaLessonState(interfaceMode == InterfaceMode::Results);
}

UIElement* MenuMode_ArenaMission::GetActionButton() const
{
    // Null whenever the play button is hidden, since canPlay decides both.
    return interfaceMode == InterfaceMode::Intro && canPlay ? elements.buttonActionRight->GetButton()->GetUI() : nullptr;
}

// ---- What is played

std::string MenuMode_ArenaMission::GetWeaponType() const
{
    // Without a match the characters and panels still need some weapon to show.
    return scheduledMatch ? GetArenaWeaponType(*scheduledMatch) : "rifle";
}

void MenuMode_ArenaMission::InitialisePerks() const
{
    // Takes the weapon type just as the match states it, and an empty one without a match, where
    // GetWeaponType would answer with a rifle.
    InitialiseMissionPerks(arena, scheduledMatch ? scheduledMatch->weaponType : "");
}

// True if the type has changed since the characters were last filled. Download then draws the
// intro again, while ShowMatch can ignore the answer because it draws it in any case.
bool MenuMode_ArenaMission::FollowWeaponType()
{
    if (shownWeaponType == GetWeaponType())
        return false;
    shownWeaponType = GetWeaponType();
    elements.loadoutCharactersUI->PopulateForWeapon(shownWeaponType);
    return true;
}

// Null without a match, without data for its mission, or if the constructor refuses it. Callers
// load the missions of the region first, as the data is asked for here without waiting.
std::shared_ptr<MissionInstance> MenuMode_ArenaMission::MakeMission() const
{
    if (!scheduledMatch ||
        !MissionManager::Instance()->MissionData(scheduledMatch->missionRegion, scheduledMatch->missionUID, scheduledMatch->missionStage))
        return nullptr;
    try {
        return std::make_shared<MissionInstance>(scheduledMatch->missionRegion, scheduledMatch->missionUID, scheduledMatch->missionStage);
    } catch (const std::invalid_argument&) {
        Log::Exception("A match in the arena");
        return nullptr;
    }
}

// Brings the intro up to date with what is on now. Besides the first visit it serves Update when
// the match has changed, GoBack when he turns away from the opponents, and the end of the results.
void MenuMode_ArenaMission::ShowMatch()
{
    event = FindArenaEvent(eventCode);
    // The code is cleared too, or later matches would still be made under an event that can't be
    // found.
    if (!event) // Its showcase has gone, or there was none.
        eventCode.clear();
    scheduledMatch = FindArenaMatch(event);
    InitialisePerks();
    FollowWeaponType();
    ShowMode(InterfaceMode::Intro);
    // The earlier download belonged to the match shown before. Two at once would work on the same
    // button.
    std::exchange(download, {}).Stop();
    download = StartCoroutine(Download());
}

// ---- Its states

void MenuMode_ArenaMission::ShowMode(InterfaceMode mode)
{
    using Figures = XUIPanelLoadout_Characters;

    // Set before anything is drawn, because ShowStrip and the pot's callback read the member and
    // not the argument.
    interfaceMode = mode;
    // Taken off at each change of state and put on again below for the results, so the sounds
    // can't stay muted in the intro.
    Sound::RemovePreset("Mute_Sfx");
    const auto showIn = [mode](InterfaceMode its, UIElement& element) {
        element.SetVisibility(mode == its ? Visible : Hidden);
        element.GetSceneObject().SetActive(mode == its); // Or its widgets would go on.
    };
    showIn(InterfaceMode::Intro, *elements.uiElementPreMatch);
    showIn(InterfaceMode::Matched, *elements.uiElementOpponents);
    showIn(InterfaceMode::Results, *elements.uiElementResults);
    elements.timelineVS->GetSceneObject().SetActive(mode == InterfaceMode::Matched);
    elements.timelineVS->PlayRange(mode == InterfaceMode::Matched ? "Show" : "Default", true);
    elements.timelineOpponents->PlayRange(mode == InterfaceMode::Matched ? "SlideIn" : "Default", true);
    // The results need no clean-up when they are about to be filled.
    if (mode != InterfaceMode::Results)
        elements.resultsUI->CleanUp();
    ShowStrip(mode == InterfaceMode::Intro);
    elements.loadoutCharactersUI->Move(mode == InterfaceMode::Intro ? Figures::Location::Default : Figures::Location::VS);
    Figures::Animation animation = Figures::Animation::Default;
    if (mode == InterfaceMode::Intro) {
        ShowIntro();
    } else if (mode == InterfaceMode::Results) {
        // This state may only be entered with a playedMission that has an arenaMatch. Begin checks
        // the first and FollowWay the second.
        const MissionInstance& mission = *ArenaManager::Instance()->playedMission;
        const ArenaResult& result = elements.resultsUI->Populate(mission);
        // Remembers how full the pot was when this match was made, for the intro that follows.
        // Zero means that nothing was won and no payment is to be shown.
        paidFrom = result.cash > 0 ? mission.arenaMatch->pot : 0;
        // Ranks count from 0, so 0 is the winner.
        animation = result.rank == 0 ? Figures::Animation::Win : Figures::Animation::Lose;
        Sound::Play("Hud/MissionCompleteScreen");
        Sound::Stop("Group/Sfx_Ingame");
        Sound::Stop("Group/Sfx_Ingame_Hud");
        Sound::AddPreset("Mute_Sfx");
        Sound::Play(result.rank == 0 ? "Music/MissionCompleteArenaWin" : "Music/MissionCompleteArenaLoose");
        // Before that the count would run unseen during the transition, so OnEndTransitionIn
        // starts it instead.
        if (doneTransitionIn)
            elements.resultsUI->Count();
    }
    elements.loadoutCharactersUI->Animate_Player(animation);
}

void MenuMode_ArenaMission::ShowStrip(bool isIntro)
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (!strip)
        return;
    strip->SetupView(isIntro ? MenuOverlay_TopStrip::View::Arena : MenuOverlay_TopStrip::View::Title);
    strip->SetupTitle(topStripCarouselOwnerID, {.usesState = true});
    strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"), Bind(this, [](MenuMode_ArenaMission& self, UIControl&) { self.GoBack(); }));
    // For the results the strip is set up all the same but shown differently, and the next intro
    // passes true again.
    strip->Show(interfaceMode != InterfaceMode::Results);
    ShowAvailability();
}

void MenuMode_ArenaMission::ShowIntro()
{
    const std::string type(arena), weaponType = GetWeaponType();
    elements.loadoutPerksUI->Populate(type);
    elements.loadoutSquadAndWeaponUI->Populate(type, weaponType);
    elements.loadoutStatsUI->Populate(type, weaponType);
    elements.uiElementStandings->SetVisibility(VisibleIf(event != nullptr));
    elements.leaderboardUI->Populate(event);
    elements.buttonRanking->SetVisibility(
        VisibleIf(event && MenuController::IsRegistered(MenuModes::leaderboard))); // Only events have one.
    // Taken out and set to zero in one step, so that a second drawing of the same intro, as after
    // Download, doesn't show the payment again.
    const int from = std::exchange(paidFrom, 0);
    elements.rewardPotUI->Drain(from); // Which also fills the rewards.
    // A pot of 500 at the match and 120 now give a payment of 380. If the pot has meanwhile grown
    // beyond its old amount, the difference is negative and nothing flies.
    if (const int paid = from - elements.rewardPotUI->GetCurrent(); from > 0 && paid > 0)
        payment = StartCoroutine(ShowPayment(paid));
    CheckPotLesson();
}

Task<> MenuMode_ArenaMission::ShowPayment(int paid)
{
    constexpr float stripDelay = 0.4f; // In seconds, until the strip has come back.

    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (!strip || !strip->commodityCashUI)
        co_return;
    // The profile's cash is taken to hold the payment already. With 1380 in it and 380 paid, the
    // strip starts from 1000. The lower bound keeps it from showing a debt if he has spent some
    // since.
    strip->commodityCashUI->SetPreviousValue(std::max<std::int64_t>(ProfileManager::Instance()->Cash() - paid, 0), true);
    // Lives until the coroutine ends, so it covers both waits and is also released if the screen
    // closes in between.
    const MetagameUIManager::CommodityUpdateBlock block;
    co_await RealSeconds{stripDelay};
    AnimateToTargetAdv& flight = *elements.animateToTargetAdvPot;
    flight.targetStartElement = elements.rewardPotUI->GetSceneObject().GetComponent<UIElement>();
    flight.targetEndElement = strip->GetAttractorElement(ProfileManager::commodityCashS);
    flight.DoTween();
    co_await RealSeconds{flight.time1 + flight.time2}; // Then the first has arrived.
}

void MenuMode_ArenaMission::PopulateRewards()
{
    // Remembered even if there is no match, or Update would come back here every second.
    visibleLTCacheVersion = LiveTweaksManager::Instance()->GetCacheVersion();
    ShowAvailability();
    // An event shows its leaderboard in place of these rewards, but the streak is shown for both.
    elements.uiElementRewards->SetVisibility(VisibleIf(scheduledMatch && !event));
    elements.uiElementStreak->SetVisibility(VisibleIf(scheduledMatch != nullptr));
    if (!scheduledMatch)
        return;
    // How much energy he will stake isn't known before he plays, so the figures are those for the
    // smallest stake.
    const ArenaMatch match = ArenaManager::Instance()->MakeMatch(*scheduledMatch, ArenaMatch::smallestEnergy, eventCode);
    const ArenaPayout payout = WorkOutPayout(match);
    // The widgets and the payout may differ in number, and the shorter of the two ends the loop.
    for (std::size_t i = 0; i < std::min(elements.places.size(), payout.places.size()); ++i)
        elements.places[i]->Populate(GetArenaRankText(static_cast<int>(i)), payout.places[i]);
    for (const auto& [text, bonus] : {std::pair(elements.uiRankRewards_1stBonus_Value1, payout.streak.cash),
                                      {elements.uiRankRewards_1stBonus_Value2, payout.streak.clanPoints},
                                      {elements.uiRankRewards_1stBonus_Value3, payout.streak.heroPoints}})
        SafeUI::SetText(text, bonus > 0 ? fmt::format("(+{})", FormatNumber(bonus)) : "");
    // The rows for streak and total appear together, and only if he has a streak and this match
    // pays for it. Without one the total would just repeat the places.
    const bool hasStreak = match.winStreak > 0 && ArenaRewardTable::Includes(match.includeRewards, "WINSTREAK");
    const ArenaStreak streak = FetchArenaStreak(GetWeaponType());
    elements.rowStreak->Populate(TextManager::Msg("TX_ARENA_Rewards_CurrWinStreak", {{"<VALUE>", FormatNumber(streak.victories)}}),
                                 payout.streak);
    elements.rowTotal->Populate("TX_LBEVENT_Panel_Total", payout.total);
    for (const Ref<XUIArenaPayoutRow>& row : {elements.rowStreak, elements.rowTotal})
        row->GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibleIf(hasStreak));
    // The grid needs one row for each place and two more for streak and total: four places make
    // six rows with a streak and four without.
    elements.uiGridPlaces->SetRowDefinitions(std::vector<UIGridRow>(payout.places.size() + (hasStreak ? 2 : 0)));
    ShowStreak(match, streak, payout.streak.cash);
}

void MenuMode_ArenaMission::OnClickEntry(XUIPanelLeaderboardEntryItem& row)
{
    // Rows without a valid profile, or of a group that has been disbanded, have nothing to open.
    // The event's category then decides whether the ID is that of a player or of a group.
    const MetaID& id = row.GetPlace().slot.profileID;
    if (!event || !id.Valid() || row.GetIsDisbanded())
        return;
    World::StartTask(event->cat == LeaderboardCategory::Personal ? ModalDialog_ProfileView::ShowPlayer(id, LoadoutPanelType::Arena)
                                                                 : ModalDialog_ProfileView::ShowCartel(id, true, "Event_Arena"));
}

void MenuMode_ArenaMission::ShowStreak(const ArenaMatch& match, const ArenaStreak& streak, int nextCash)
{
    const bool isPaid = ArenaRewardTable::Includes(match.includeRewards, "WINSTREAK");
    elements.uiElementStreak->SetVisibility(VisibleIf(isPaid));
    if (!isPaid)
        return;
    elements.uiTextBlockStreak->SetText(TextManager::Msg(streak.victories == 1 ? "TX_ARENA_Streak_One" : "TX_ARENA_Streak_Many",
                                                         {{"<VALUE>", FormatNumber(streak.victories)}}));
    elements.winningStreakUI->SetValueLimit(streak.limit);
    elements.winningStreakUI->PopulateWithPrompt();
    const std::optional<StreakReward> reward = FindStreakReward(match, streak.limit);
    // An after of 0 means that the very next victory pays. That amount comes from the payout
    // already worked out, so it agrees with the rows above.
    const bool isNext = reward && reward->after == 0; // Another match may be on at a later one.
    // The place is counted from 1 and includes the victory that pays: with 2 victories an after of
    // 0 names the 3rd, and an after of 2 the 5th. Without any reward the text speaks of the weapon
    // instead.
    elements.uiTextBlockStreakNext->SetText(reward ? TextManager::Msg(isNext ? "TX_ARENA_Streak_Next" : "TX_ARENA_Streak_Later",
                                                                      {{"<PLACE>", FormatNumber(streak.victories + reward->after + 1)},
                                                                       {"<VALUE>", FormatNumber(isNext ? nextCash : reward->cash)}})
                                                   : TextManager::Msg("TX_ARENA_Streak_Weapon"));
    // One step more than the limit is shown: a limit of 4 shows the steps 0 to 4, and 2 victories
    // mark steps 0 and 1 as done. Both lists are read with the same index, so uiElementStreakDone
    // must be at least as long as uiElementStreakSteps.
    for (std::size_t i = 0; i < elements.uiElementStreakSteps.size(); ++i) {
        elements.uiElementStreakSteps[i]->SetVisibility(static_cast<int>(i) <= streak.limit ? Visible : Hidden);
        elements.uiElementStreakDone[i]->SetVisibility(static_cast<int>(i) < streak.victories ? Visible : Hidden);
    }
}

/// Title, time, and whether he may play.
void MenuMode_ArenaMission::ShowAvailability()
{
    using enum EventItem::ActiveStateExt;

    if (event)
        elements.leaderboardUI->Follow(*event);
    // A match from the schedule has no phases, so it counts as live and the button depends on the
    // match alone.
    const EventPhase phase = event ? GetPhase(*event) : EventPhase{.extended = Live};
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance(); strip && scheduledMatch) {
        const std::string title = TextManager::Msg("TX_ARENA_CurrentMode_Prompt2", {{"<VALUE>", scheduledMatch->ResolvedMapInfo()}});
        strip->PopulateTitle(topStripCarouselOwnerID, UIPalette::Expand(event ? event->GetResolvedName() : title));
        strip->PopulateTitleState(topStripCarouselOwnerID,
                                  fmt::format("{} · {}", scheduledMatch->ResolvedMapRegion(),
                                              event ? GetStateText(phase.extended, phase.left) : DescribeTimeRemaining(*scheduledMatch)));
    }
    const bool isForVIPs = phase.extended == Live_VIPOnly || phase.extended == Live_AccessIn;
    // The one place that decides whether he may play. The button, the lessons' target and
    // OnClickPlay all go by this value.
    canPlay = scheduledMatch && phase.extended == Live;
    elements.buttonActionRight->GetButton()->SetVisibility(canPlay ? Visible : Hidden);
    const bool offersVIP = isForVIPs && VIPManager::Instance()->GetIsEnabled();
    elements.uiElementGoVIP->SetVisibility(VisibleIf(offersVIP));
    if (!offersVIP)
        return;
    elements.uiTextBlockGoVIPPrompt->SetText(
        TextManager::Msg(phase.extended == Live_AccessIn ? "TX_EVENTMISSION_VIPOnlyFor" : "TX_WeaponPurchase_vip_V2"));
    elements.countdownGoVIP->GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibleIf(phase.extended == Live_AccessIn));
    // This runs every second, so a countdown that is under way is left alone and not started
    // afresh each time.
    if (phase.extended == Live_AccessIn && !elements.countdownGoVIP->IsRunning())
        elements.countdownGoVIP->Show({.end = ServerTime(ServerClock::GetServerTime() + phase.left)});
}

void MenuMode_ArenaMission::ShowOpponents(const ArenaMatch& match)
{
    ShowMode(InterfaceMode::Matched);
    for (std::size_t i = 0; i < elements.characters.size(); ++i) {
        XUICharacterArena& character = *elements.characters[i];
        character.SetScoreBackground(MissionScorecardEntry::GetBackgroundColour(static_cast<int>(i)));
        character.ShowScoreBlank();
        // Character 0 is the player and the opponents follow from 1. With two opponents the
        // characters 0 to 2 are filled and those from 3 on are hidden.
        if (i > match.opponents.size()) {
            character.Hide();
            continue;
        }
        if (i == 0)
            character.PopulateForPlayer(GetWeaponType());
        else
            character.Populate(match.opponents[i - 1]);
        character.Show();
    }
    // There is no level to start yet. Play enables the button when LoadLevel has succeeded.
    elements.buttonBegin->EnableButton(false);
    elements.buttonBegin->SetManagedText("TX_ARENA_Loading");
    FinishLessonThatEndsByItself();
}

// ---- The way to a match

void MenuMode_ArenaMission::OnClickPlay()
{
    // A second press while the checks run would begin a second way and let go of the first handle.
    if (way.IsRunning() || !canPlay)
        return;
    FinishArenaLesson();
    way = StartCoroutine(Play());
}

// Goes from the checks to the start of the match. Until the opponents are shown the intro is still
// in place, so a step that fails or is declined can just return. After that, a failure has to
// bring the intro back itself.
Task<> MenuMode_ArenaMission::Play()
{
    const std::string type(arena);
    if (!scheduledMatch || !co_await LoadMissions(scheduledMatch->missionRegion))
        co_return;
    const std::shared_ptr<MissionInstance> mission = MakeMission();
    if (!mission) {
        co_await TellOfFailure("TX_ARENA_NoMission");
        co_return;
    }
    if (!co_await CheckWeapons(
            {.missionType = type, .required = mission->MinimumWeaponSpec(), .recommended = mission->RecommendedWeaponSpec()}))
        co_return;
    const auto energy = co_await ShopServices::getEnergy(type, {fmt::format("commodityEnergy:{}", ArenaMatch::smallestEnergy)});
    if (!energy)
        co_return;
    // The stake is raised to the smallest one if the answer lies below it.
    std::optional<ArenaMatch> match = co_await FindOpponents(std::max(*energy, ArenaMatch::smallestEnergy));
    if (!match)
        co_return;
    ShowOpponents(*match);
    // Moved from only now, because ShowOpponents still reads it. From here on the match is
    // constant and shared, and LoadLevel hands the same one to the loaded mission.
    mission->arenaMatch = std::make_shared<const ArenaMatch>(*std::move(match));
    const std::shared_ptr<GameSession> session = co_await LoadLevel(mission);
    if (!session) {
        ShowMode(InterfaceMode::Intro);
        co_await TellOfFailure("TX_MissionStartFail_Body");
        co_return;
    }
    elements.buttonBegin->SetManagedText("TX_GENERIC_START");
    elements.buttonBegin->EnableButton();
    // BeginMission may return with the screen still open. After a frame the button is then armed
    // again with a new source, since the old one has been set already.
    while (!MenuController::IsLeavingScreen()) {
        const TaskSource<> pressed;
        elements.buttonBegin->WhenClicked(Bind([pressed] { pressed.Set(); }));
        co_await pressed;
        BeginMission(session);
        co_await NextFrame{};
    }
}

Task<> MenuMode_ArenaMission::Download()
{
    XUIDownloadButton& button = *elements.buttonActionRight;
    const auto showPlay = [&button] {
        // The price is worked out for the smallest stake, and a price of zero or less reads as
        // free.
        const int cost = GetAdjustedEnergyCost(ArenaMatch::smallestEnergy, EnergyUse::Arena);
        button.GetButton()->SetText(
            TextManager::Msg("TX_ARENA_Play", {{"<VALUE>", cost > 0 ? FormatNumber(cost) : TextManager::Msg("TX_GENERIC_FREE")}}));
    };
    // Once at the start, so that the button has its text during the waits, and again at the end,
    // when the download has used the button for its own display.
    showPlay();
    if (!scheduledMatch || !co_await LoadMissions(scheduledMatch->missionRegion))
        co_return;
    if (interfaceMode == InterfaceMode::Intro && FollowWeaponType()) // Only its mission tells.
        ShowIntro();
    const std::shared_ptr<MissionInstance> mission = MakeMission();
    // Serves to ask what content is lacking and to fetch it. The session that is played is made
    // later, in LoadLevel.
    const auto session = mission ? std::make_shared<GameSession>(*mission) : nullptr;
    if (!session || !session->ContentUpdateRequired())
        co_return;
    // Tries again until the download reports success. The frame between two attempts keeps the
    // loop from spinning if one returns at once.
    while (!co_await button.Download(session))
        co_await NextFrame{}; // The player has given it up, but is still here.
    showPlay();
}

Task<std::optional<ArenaMatch>> MenuMode_ArenaMission::FindOpponents(int energy)
{
    const ArenaManager& manager = *ArenaManager::Instance();
    // One local for the request, the match and the added opponents, so that all three keep to the
    // same definition across the wait.
    const Definition definition = scheduledMatch;
    // Optional so that it can be ended early: the wait has to be over before the failure dialog
    // opens, not just when the coroutine ends.
    std::optional<UIHelper::ServerWaitScope> wait(std::in_place);
    const auto reply = co_await Replied(RequestArenaGetScores(definition->missionUID, definition->missionStage));
    wait.reset();
    if (reply.outcome != Outcome::Done) {
        co_await TellOfFailure("TX_ARENA_NoOpponents");
        co_return std::nullopt;
    }
    ArenaMatch match = manager.MakeMatch(*definition, energy, eventCode);
    // A reply may succeed without a result, which counts as no opponents. A longer list is cut to
    // maxOpponents, and AddOpponents is called in either case.
    match.opponents = reply.result.value_or(std::vector<MetaArenaScores>());
    match.opponents.resize(std::min(match.opponents.size(), ArenaMatch::maxOpponents));
    manager.AddOpponents(match, *definition);
    co_return match;
}

Task<std::shared_ptr<GameSession>> MenuMode_ArenaMission::LoadLevel(std::shared_ptr<MissionInstance> mission)
{
    // Asked again after each wait, as another session may have begun to load in the meantime.
    while (const auto earlier = GameSessionController::LoadingSession()) // From which he has turned back.
        co_await earlier;
    // Also if the same level lies there after a match: he may have taken along another weapon since then, or dressed differently.
    const auto session = std::make_shared<GameSession>(GameSession(*mission), GameSession::Remake{});
    session->EnableFlowAnalytics();
    co_await LoadBehindMenus(session);
    // The loaded session has a mission of its own. It must be given the arenaMatch, because
    // FollowWay later accepts a completed mission only if it has one.
    const auto reference = std::dynamic_pointer_cast<MissionInstance>(session->ReferenceMissionInstance());
    if (!reference || !session->IsLoaded()) {
        // A session that hasn't loaded properly is released before null tells Play to go back to
        // the intro.
        co_await GameSessionController::ReleaseSession(true);
        co_return nullptr;
    }
    reference->arenaMatch = mission->arenaMatch;
    co_return session;
}

// What back means depends on the state: from the results it does the same as their button, from
// the opponents it returns to the intro, and from the intro it leaves the screen.
void MenuMode_ArenaMission::GoBack()
{
    if (TransitionInActive() || MenuController::IsLeavingScreen())
        return;
    if (interfaceMode == InterfaceMode::Results) {
        LeaveResults();
    } else if (interfaceMode == InterfaceMode::Matched) {
        // Stopping way ends the wait, after which the intro is drawn from what is on now. If a
        // level is still loading then, the next LoadLevel waits for it first.
        std::exchange(way, {}).Stop();
        ShowMatch();
    } else {
        MenuController::TransitionToPreviousMode();
    }
}

// ---- After a match

void MenuMode_ArenaMission::LeaveResults()
{
    // Both the button and the way back lead here, so a repeated press mustn't run the steps twice.
    if (!steps.IsRunning())
        steps = StartCoroutine(ShowSteps());
}

Task<> MenuMode_ArenaMission::ShowSteps()
{
    // A boss goes first and leaves offer and intro out. playedMission is still set then, and
    // FollowWay drops it when he returns from the eventMission screen.
    if (auto boss = co_await HandleRaidBossDiscovery(RaidBossDiscoveryLocation::arena)) {
        MenuController::TransitionToMode(MenuModes::eventMission, *std::move(boss));
        co_return;
    }
    co_await InterstitialOfferManager::ShowAfterMatch(MenuModes::arenaMission, "arenaMatchComplete");
    // Cleared before the intro comes up, or the next visit would begin with the same results
    // again.
    ArenaManager::Instance()->playedMission = nullptr;
    ShowMatch();
}

bool MenuMode_ArenaMission::IsChangeAllowed(MenuModes nextMode)
{
    // Only a download on the button can object to leaving, so the button is asked, here and in
    // TryCancelDownload.
    return elements.buttonActionRight->IsChangeAllowed(nextMode);
}

Task<bool> MenuMode_ArenaMission::TryCancelDownload()
{
    return elements.buttonActionRight->TryStop();
}

#include "frontend/arena/MenuMode_ArenaMission.described.h"
