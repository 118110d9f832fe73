/*
 * Runs the screen of an event: it holds the event, its situation and the chosen stage, and leaves
 * the drawing to two parts, the overview without a stage and the loadout with one. Begin takes
 * over the request and starts Enter, which prepares data in a task; until that is done, Update
 * does nothing. Afterwards Update looks for changes once a second, and whatever makes the screen
 * stale ends in Refresh, which takes a new situation, lets FollowEvent judge it and fills the
 * page. What the player does runs as one task at a time, through Do. End stops the tasks before it
 * lets go of the event.
 */
#include "frontend/events/screen/MenuMode_EventMission.h"

#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "core/FlowAnalytics.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/map/ModalDialog_EventPinInfo.h"
#include "frontend/events/raid/XUIBossNews.h"
#include "frontend/events/screen/EventBosses.h"
#include "frontend/events/screen/EventLoadout.h"
#include "frontend/events/screen/EventOverview.h"
#include "frontend/events/screen/XUIButtonEventItem.h"
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/missionflow/MissionStories.h"
#include "frontend/raids/ModalDialog_RaidBossDiscover.h"
#include "frontend/raids/RaidSlots.h"
#include "frontend/tutorial/MissionAliases.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUICommodityTotal.h"

using State = EventItem::ActiveState;

namespace
{

// Nothing here reads it: its construction is what ties this class to the mode.
const MenuModeRegistration<MenuMode_EventMission> registration(MenuModes::eventMission);

// The strip's title is set up under this ID, and the later calls for its state and rank must name
// the same one.
constexpr const char* topStripCarouselOwnerID = "MenuMode_EventMission";

std::string GetTimeText(const EventSituation& situation)
{
    const EventItem& event = *situation.event;
    const auto tell = [&](const char* key, ServerTime until) {
        return TextManager::Msg(key, {{"<VALUE>", FormatTimeCountdown(std::max(until.SpanToServer(), ServerTime::Span::zero()))}});
    };
    // What is to be collected is told only once the event is neither ahead nor running, as the two
    // countdowns below replace this text.
    std::string text = GetCollectText(event);
    if (situation.state == State::Finished && text.empty())
        text = TextManager::Msg("TX_EVENTMISSION_Info_Finished");
    else if (situation.state == State::Preview)
        text = tell("TX_EVENTMISSION_Info_StartsIn", event.date);
    else if (situation.IsLive())
        text = tell("TX_EVENTMISSION_Info_EndsIn", event.GetEnd());
    // The match's own end is added only where matches take turns: not in raids, nor where the
    // event prescribes its match.
    if (situation.IsLive() && situation.match && !situation.IsRaid() && event.matchOverride.empty())
        text += "  " + tell("TX_EVENTMISSION_Info_CycleIn", MatchScheduleManager::ScheduledMatchTimes(*situation.match).end);
    return UIPalette::Expand(text);
}

/// Nobody has a loadout for a theme before his first event: he begins with what he has in the campaign.
Task<> EquipFirstTime(std::string missionType)
{
    const auto getSquad = [](std::string_view type) { return GetMissionPerkIDs(type, ProfileManager::SquadCardType); };
    const UIHelper::ServerWaitScope wait;
    co_await GetEquipWeaponCardAsync(missionType, false);
    std::vector<MetaID> squad = getSquad(MissionWords::rifleMissionType);
    // Copied only if the theme has no squad yet, so that one he has chosen is never overwritten,
    // and only if there is something to copy.
    if (getSquad(missionType).empty() && !squad.empty())
        co_await SetMissionPerks(std::move(squad), missionType, std::string(ProfileManager::SquadCardType));
}

} // namespace

std::vector<std::string> MenuMode_EventMission::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_EventMission.prefab"};
}

void MenuMode_EventMission::Awake()
{
    MenuMode::Awake();
    background.Bind(elements.uiImageBackground, true);
    overview = std::make_shared<EventOverview>(*this, elements);
    overview->Connect();
    loadout = std::make_shared<EventLoadout>(*this, elements);
    loadout->Connect();
    // The buttons of both pages lead to the same method, which tells the pages apart by whether a
    // stage is chosen.
    for (XUIButtonEventItem* button : elements.eventItemUIsOverview)
        button->onTap = Bind<&MenuMode_EventMission::OnTapStage>(this);
    for (XUIButtonEventItemMini* button : elements.eventItemUIsLoadout)
        button->onTap = Bind<&MenuMode_EventMission::OnTapStage>(this);
    elements.buttonActionRight->onClick = Bind<&MenuMode_EventMission::OnClickAction>(this);
    // The stage is read at the click, so the button buys whichever one is shown then.
    elements.buttonPurchaseRight->onClick = Bind(this, [](MenuMode_EventMission& self) {
        if (self.stage)
            self.Do(self.overview->BuyStage(*self.stage));
    });
}

// ---- Coming in

void MenuMode_EventMission::Begin(int prevMode)
{
    auto& request = MenuController::RequestOf<EventRequest>();
    // Written into the request and not just into the field, so that the request names this event
    // from now on.
    if (!request.event)
        request = {.event = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::KillCount)};
    event = request.event;
    if (event) // The next boot may have brought a new one.
        if (LiveEvent present = LeaderboardManager::Instance()->FindEvent(event->code, event->date))
            event = std::move(present);
    // The request still holds the stage from an earlier visit, which brings him back to its page
    // after a mission.
    stage = request.stage;
    // All three are set anew, as the same object may be entered again after End.
    isReady = isLoading = doneTransitionIn = false;
    bosses = std::make_shared<EventBosses>(event);
    versions = {};
    situation = EventSituation::Look(event);
    // A raid's stage isn't judged here, as its bosses are fetched only in Prepare. FollowEvent
    // drops it later if its boss is gone. The request is cleared along with the field, or the
    // closed stage would return with the next visit.
    if (stage && !situation.IsRaid() && !situation.IsOpen(*stage)) { // Another match has begun while he played.
        stage.reset();
        request.stage.reset();
    }
    ShortenWayBack(MenuModes::eventMission);
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Character);
    background.LoadFromPath(event ? event->backgroundImage : "");
    // End has to take this same delegate off again.
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_EventMission::GoBack>(this));
    // Sets up the frame of the page at once. Its content follows when Enter has finished.
    ShowPage();
    entry = StartCoroutine(Enter());
}

Task<> MenuMode_EventMission::Enter()
{
    try {
        co_await Prepare();
    } catch (const std::exception&) {
        Log::Exception("An event's screen"); // It shows what it has.
    }
    isStale = true;
    // Before isReady is set, and that order matters: FollowEvent puts changes off while the player
    // is disturbed, which he counts as until the transition is over, but not while the screen
    // isn't ready. So a change that came during the preparation is taken in right here.
    Refresh();
    isReady = true;
}

// Its steps build on each other, and an early return skips the rest. Enter then shows the page
// with what there is.
Task<> MenuMode_EventMission::Prepare()
{
    if (!event) {
        Log::Error("There is no event to be shown");
        co_return;
    }
    if (event->cat == LeaderboardCategory::Cartel)
        co_await CartelDataManager::Instance()->FetchPlayerCartel();
    // Started without waiting for it; the rank appears in the strip when ShowTime next finds it.
    if (stage && event->leaderboard) // The overview's places would tell it, too.
        World::StartTask(event->leaderboard->RequestPlayerRank(event->date));
    // The missions of the match's region must be there before a mission can be made from them.
    if (situation.match && !co_await LoadMissions(situation.match->missionRegion))
        co_return;
    BuffManager::Instance()->RegisterMissionType(GetMissionType(), situation.IsRaid());
    co_await EquipFirstTime(GetMissionType());
    if (!situation.IsRaid())
        co_return;
    raidBossData->bosses.clear(); // Those of an earlier visit may be another cartel's.
    co_await bosses->Fetch();
}

bool MenuMode_EventMission::CanBeginTransitionIn()
{
    // A failed preparation sets isReady too, so that it can't hold up the transition for ever.
    return isReady && !elements.loadoutCharactersUI->IsLoading();
}

void MenuMode_EventMission::OnEndTransitionIn()
{
    // From now on IsDisturbed can be false, and the bars may turn.
    doneTransitionIn = true;
    TutorialManager::Instance()->TryStartTutorial("eventHighlight");
}

void MenuMode_EventMission::End(int nextMode)
{
    // First of all, since these tasks use the pages and the event that are given up below. Each
    // handle is emptied before its task is stopped.
    for (TaskHandle* task : {&entry, &action, &poll})
        std::exchange(*task, {}).Stop();
    overview->CleanUp();
    loadout->CleanUp();
    elements.loadingScreenUI->CleanUp();
    background.CleanUp();
    DropLoadingLevel(static_cast<MenuModes>(nextMode));
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_EventMission::GoBack>(this));
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        // The source is bound to this screen, so the strip must not go on asking it.
        if (strip->commodityLimitedPlayUI)
            strip->commodityLimitedPlayUI->SetSource({});
        // The strip may still be hidden from the loading page.
        strip->Show();
    }
    MenuController::HideBackgroundImage();
    // From here on Update and Refresh return at once, as both ask for the event first.
    situation = {};
    event = nullptr;
    MenuMode::End(nextMode);
}

// ---- What it shows

MenuMode_EventMission::Versions MenuMode_EventMission::GetVersions() const
{
    // Needs an event. LookAround compares the whole set with the one from the last refresh, so
    // whatever is added here makes the page follow its changes.
    return {.cards = ProfileManager::CardsVersion(),
            .tweaks = LiveTweaksManager::Instance()->GetCacheVersion(),
            .cartel = CartelDataManager::Instance()->GetCachedPlayerCartel(),
            .isTooLateToBuy = IsTooLateToBuy(*event)};
}

void MenuMode_EventMission::Update()
{
    if (isLoading || !isReady || !event)
        return;
    loadout->Update();
    // The exchange stores the second and compares it in one step, so this runs once in each,
    // however many frames it has.
    if (const auto second = static_cast<std::int64_t>(Time::unscaledTime); std::exchange(shownSecond, second) != second)
        LookAround();
    // The bosses have a version of their own, so their news shows in the next frame and not just
    // with the next second.
    if (isStale || bossVersion != bosses->GetVersion())
        Refresh();
    const RaidBoss* boss = stage ? situation.GetBoss(*stage) : nullptr;
    const bool isBossOver = boss && boss->state != RaidBossState::Active;
    const bool isBarDue = !stage && overview->HasNextBar();
    // Both things change what he is looking at, so they wait until nothing occupies him. They
    // can't be due together: a bar needs the overview, a beaten boss needs a stage.
    if ((!isBossOver && !isBarDue) || IsDisturbed())
        return;
    if (isBarDue)
        overview->TurnBars();
    else
        Choose(std::nullopt); // Not before his panel has told how he ended.
}

void MenuMode_EventMission::LookAround()
{
    // A raid is refreshed every second in any case. The old value of isStale goes in first, so
    // that a refresh which FollowEvent has put off remains due.
    isStale = isStale || situation.IsRaid() || versions != GetVersions() || GetPhase(*event).state != situation.state ||
              event->GetMatchDefinition() != situation.match;
    ShowTime();
    // The rank may have arrived since the page was filled.
    if (!stage)
        overview->ShowReward();
    // One at a time: the next one starts only when the last has ended.
    if (situation.IsRaid() && !poll.IsRunning())
        poll = StartCoroutine(bosses->Poll(situation));
}

/// Somebody asks or tells him something, or he is on his way.
bool MenuMode_EventMission::IsDisturbed() const
{
    return !doneTransitionIn || action.IsRunning() || UIRoot::IsModalActive() || UIHelper::IsWaitingForServer() ||
           MenuController::IsLeavingScreen();
}

// Judges a new situation before it's shown, and answers whether Refresh may go on. If the event's
// state or match has changed, or the chosen boss is gone, it leads back to the overview, or out of
// the screen if the event is in none of the three states that can be shown.
bool MenuMode_EventMission::FollowEvent(const EventSituation& newSituation)
{
    const bool hasChanged = newSituation.state != situation.state || newSituation.match != situation.match;
    const RaidBoss* boss = newSituation.IsRaid() && stage ? newSituation.GetBoss(*stage) : nullptr;
    // A boss who is no longer active keeps his page as long as there is something to collect from
    // him.
    const bool isBossGone = newSituation.IsRaid() && stage && (!boss || (boss->state != RaidBossState::Active && !IsCollectable(*boss)));
    if (!hasChanged && !isBossGone)
        return true;
    // Put off, not lost: Refresh returns before it clears isStale, and so tries again in the next
    // frame.
    if (IsDisturbed() && isReady)
        return false;
    if (hasChanged && newSituation.state != State::Preview && newSituation.state != State::Live && newSituation.state != State::Finished) {
        MenuController::TransitionToPreviousMode();
        return false;
    }
    // Stage numbers belong to the old match or round, so neither the field nor the request may
    // keep one.
    stage.reset();
    MenuController::RequestOf<EventRequest>().stage.reset();
    // Before Enter starts, which loads the missions of this situation's match, and before
    // ShowPage, whose strip reads the state.
    situation = newSituation;
    // The ranking that was fetched before the change no longer fits.
    if (hasChanged && event->leaderboard)
        event->leaderboard->ForceOutOfDate();
    if (hasChanged && !entry.IsRunning()) // Another match may be played in another region.
        entry = StartCoroutine(Enter());
    ShowPage();
    return true;
}

void MenuMode_EventMission::Refresh()
{
    if (!event)
        return;
    EventSituation newSituation = EventSituation::Look(event);
    if (!FollowEvent(newSituation))
        return;
    // Cleared only now that the new situation is accepted. The versions are noted before the page
    // is filled, so a later change to the cards or bosses is noticed as a difference.
    isStale = false;
    situation = std::move(newSituation);
    versions = GetVersions();
    bossVersion = bosses->GetVersion();
    // The strip doesn't get this number handed over; it asks for it through the source set in
    // ShowStrip.
    limitedPlays = event->limitedPlay ? GetLimitedPlayState(*event).current : 0;
    // Both pages have a row of stages and both rows are kept up to date, but only the page in view
    // is filled in full.
    overview->ShowStages();
    loadout->ShowStages();
    ShowTime();
    if (stage)
        loadout->Show();
    else
        overview->Show(bosses->GetRound());
}

// The one way for the player to change pages. Without a stage it leads to the overview.
void MenuMode_EventMission::Choose(std::optional<int> newStage)
{
    stage = newStage;
    // Kept in step with the field, so that Begin finds the same page when he returns.
    MenuController::RequestOf<EventRequest>().stage = newStage;
    isStale = true;
    ShowPage();
    if (isReady)
        Refresh(); // Answers come when this frame has had its turn, and the new page would show empty.
}

// Shows one of three pages: the loading screen while a mission loads, otherwise the loadout or the
// overview, depending on the stage. Both parts begin their visit anew, whichever of them is seen.
void MenuMode_EventMission::ShowPage()
{
    overview->BeginPage();
    loadout->BeginPage();
    elements.uiElementOverview->GetSceneObject().SetActive(!isLoading && !stage);
    elements.uiElementLoadout->GetSceneObject().SetActive(!isLoading && stage);
    elements.loadingScreenUI->GetSceneObject().SetActive(isLoading);
    ShowStrip();
}

void MenuMode_EventMission::ShowStrip()
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (!strip)
        return;
    strip->Show(!isLoading);
    if (isLoading) {
        // He can't go back while a mission loads, and GoBack refuses it as well.
        strip->HideBackButton();
        return;
    }
    strip->SetupView(MenuOverlay_TopStrip::View::Event);
    strip->SetupTitle(topStripCarouselOwnerID, {.text = event ? UIPalette::Expand(event->GetResolvedName()) : "",
                                                .usesState = true,
                                                .usesRank = true,
                                                .actionInfo = Bind(this, [](MenuMode_EventMission& self, UIControl&) {
                                                    if (self.event)
                                                        self.Do(ModalDialog_EventPinInfo::ShowRules(self.event));
                                                })});
    strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"), Bind(this, [](MenuMode_EventMission& self, UIControl&) { self.GoBack(); }));
    if (strip->commodityLimitedPlayUI)
        strip->commodityLimitedPlayUI->SetSource(Bind(this, [](const MenuMode_EventMission& self) { return self.limitedPlays; }));
    // Setting up the title doesn't bring its time and rank along, so they are filled in straight
    // away.
    ShowTime();
}

void MenuMode_EventMission::ShowTime()
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (!strip || !event)
        return;
    // Without a leaderboard the rank is -1 and nothing is told; 0 reads as unplaced, and from 1 on
    // the number is shown.
    const std::int32_t rank = event->leaderboard ? event->leaderboard->GetPlayerRank() : -1;
    strip->PopulateTitleState(topStripCarouselOwnerID, GetTimeText(situation));
    strip->PopulateTitleRank(topStripCarouselOwnerID,
                             rank > 0    ? TextManager::Msg("TX_EVENTMISSION_MissionType_Rank", {{"<VALUE>", FormatNumber(rank)}})
                             : rank == 0 ? TextManager::Msg("TX_EVENTMISSION_MissionType_Rank_Unplaced")
                                         : "");
    strip->PopulateTitleRankValue(topStripCarouselOwnerID, fmt::format("<?{}> {}", event->GetTrackedCommodityAtlasSprite(false),
                                                                       FormatNumber(GetTotalTrackedCommodity(*event))));
}

std::string MenuMode_EventMission::GetMissionType() const
{
    return std::string(ThemeManager::GetMissionType(event->theme));
}

void MenuMode_EventMission::ForgetLoadout()
{
    loadout->Forget();
}

// ---- Bosses

void MenuMode_EventMission::ShowFoundBoss(int slot)
{
    if (!situation.IsRaid() || !situation.IsLive() || event->cat != LeaderboardCategory::Cartel || isLoading)
        return;
    Do(FetchFoundBoss(slot));
}

Task<> MenuMode_EventMission::FetchFoundBoss(int slot)
{
    const UIHelper::ServerWaitScope wait;
    // Only after a successful fetch: if the situation had no boss for this slot, FollowEvent would
    // lead him straight back to the overview.
    if (co_await bosses->Fetch())
        Choose(slot);
}

Task<> MenuMode_EventMission::BuyBoss(int slot)
{
    const EventBosses::Purchase purchase = co_await bosses->Buy(slot);
    // Without a purchase he stays on his page and hears nothing more from here.
    if (purchase == EventBosses::Purchase::None)
        co_return;
    // The boss's page comes first, so that the news plays over it. That his cartel already knew
    // the boss is told last.
    Choose(slot);
    elements.bossNews->Play("TX_EVENTMISSION_RAIDBOSS_DiscoveredSequence_Title");
    if (purchase == EventBosses::Purchase::KnownToCartel)
        co_await ModalDialog_GenericConfirmation::Tell("TX_EVENTMISSION_RAIDBOSS_AlreadyUnlocked_Title",
                                                       "TX_EVENTMISSION_RAIDBOSS_AlreadyUnlocked_Prompt");
}

Task<> MenuMode_EventMission::CollectBoss(std::string rbPack)
{
    if (co_await bosses->Collect(std::move(rbPack)))
        Choose(std::nullopt);
}

// ---- What he does

void MenuMode_EventMission::Do(Task<> task)
{
    // A task that comes while another runs is dropped, not queued: a second tap must not buy or
    // collect again.
    if (!action.IsRunning() && !isLoading)
        action = StartCoroutine(std::move(task));
}

// The order of the cases decides. An open stage is entered; otherwise a boss with something to
// collect is collected, even if the same tap could have bought one. On the overview a closed stage
// is bought at once, while on a stage's page, or with another kind of tap, he first gets a dialog
// that explains or offers it.
void MenuMode_EventMission::OnTapStage(int tapped, StageTap tap)
{
    if (!situation.IsLive() || isLoading || action.IsRunning())
        return;
    const bool isOpen = situation.IsOpen(tapped);
    const RaidBoss* boss = situation.GetBoss(tapped);
    if (tap == StageTap::Enter && isOpen) {
        elements.starBarUI->ResetPreviousState();
        Choose(tapped);
    } else if (boss && IsCollectable(*boss)) {
        Do(CollectBoss(boss->BuildRBPack()));
    } else if (tap == StageTap::Enter && !stage) {
        Do(situation.IsRaid() ? BuyBoss(tapped) : overview->BuyStage(tapped));
    } else if (boss && boss->state == RaidBossState::Locked) {
        Do(ModalDialog_RaidBossDiscover::Show(event, boss->code));
    } else if (!situation.IsRaid()) {
        Do(overview->OfferStage(tapped));
    }
}

void MenuMode_EventMission::OnClickAction()
{
    const RaidBoss* boss = stage ? situation.GetBoss(*stage) : nullptr;
    // Asked first and without regard to the event's state, so that a reward can still be collected
    // after the end.
    if (boss && IsCollectable(*boss))
        Do(CollectBoss(boss->BuildRBPack()));
    else if (stage && situation.IsLive() && situation.IsOpen(*stage))
        Do(Play());
}

// Goes through the checks one after another, and any of them may end it. OnClickAction has made
// sure of a stage, and while this task runs GoBack, OnTapStage and FollowEvent leave it as it is,
// so it may be read after each wait.
Task<> MenuMode_EventMission::Play()
{
    if (!co_await CheckParticipation(event)) // Somebody may have thrown him out of his cartel.
        co_return;
    // Remembered for the comparison further down, as the dialogs in between can take any length of
    // time.
    const auto match = situation.match;
    // This first mission serves the checks: it names the weapons it needs and its type.
    std::shared_ptr<MissionInstance> mission = loadout->MakeMission();
    if (!mission) {
        co_await ModalDialog_GenericConfirmation::Tell("TX_MissionStartFail_Title", "TX_MissionStartFail_Body", "TX_MissionStartFail_Btn");
        co_return;
    }
    if (!co_await CheckWeapons({.missionType = GetMissionType() + (situation.IsRaid() ? "RB" : ""),
                                .required = mission->MinimumWeaponSpec(),
                                .recommended = mission->RecommendedWeaponSpec(),
                                .mission = mission}))
        co_return;
    if (!co_await loadout->AskForStake(mission->MissionType()))
        co_return;
    if (const RaidBoss* boss = situation.IsRaid() ? situation.GetBoss(*stage) : nullptr;
        boss && !co_await bosses->CanBeFought(boss->BuildRBPack()))
        co_return;
    if (event->GetMatchDefinition() != match || GetPhase(*event).state != State::Live)
        co_return; // Which the screen shows as soon as he is free.
    // Bosses may have changed during the waits, and the mission is made from this situation.
    situation = EventSituation::Look(event);
    mission = loadout->MakeMission(); // With the stake, and the boss as he is now.
    if (!mission)
        co_return;
    // Set before the intro, which ends this task when it's told, so the session has to be in place
    // by then.
    MenuController::Instance()->gamePlayGameSession = MakeMissionSession(*mission);
    if (MissionStories::TellIntro(*mission))
        co_return;
    FlowAnalytics::LogAnalyticsEvent("startTransitionToLoadingScreen", "");
    // Before ShowPage, which picks the loading screen by it. From now on Update, taps and GoBack
    // do nothing.
    isLoading = true;
    ShowPage();
    co_await Load();
}

Task<> MenuMode_EventMission::Load()
{
    // If loading fails, the stage is still chosen, so ShowPage returns to its page and the next
    // Update fills it.
    if (co_await LoadAndBegin(elements.loadingScreenUI))
        co_return;
    isLoading = false;
    isStale = true;
    ShowPage();
}

// From a stage's page it leads to the overview, and only from there out of the screen. It's
// refused while anything runs that a change of page would disturb.
void MenuMode_EventMission::GoBack()
{
    if (TransitionInActive() || MenuController::IsLeavingScreen() || isLoading || action.IsRunning())
        return;
    if (stage)
        Choose(std::nullopt);
    else
        MenuController::TransitionToPreviousMode();
}

bool MenuMode_EventMission::IsChangeAllowed(MenuModes nextMode)
{
    return elements.buttonActionRight->IsChangeAllowed(nextMode);
}

Task<bool> MenuMode_EventMission::TryCancelDownload()
{
    return elements.buttonActionRight->TryStop();
}

// ---- Lessons

UIElement* MenuMode_EventMission::GetNextMissionType() const
{
    if (isLoading || stage || !situation.IsLive() || situation.IsRaid())
        return nullptr;
    // The highest stage in an unbroken row of open ones from the first: with 0, 1 and 2 open and 3
    // closed it's 2, but if 1 is closed it's 0, even when 2 is open. The first counts without
    // being asked.
    int highest = 0;
    while (highest + 1 < situation.GetStageCount() && situation.IsOpen(highest + 1))
        ++highest;
    // There may be more stages than buttons, and then there is none to point at.
    return highest < std::ssize(elements.eventItemUIsOverview)
               ? elements.eventItemUIsOverview[static_cast<std::size_t>(highest)]->GetButton()->GetUI()
               : nullptr;
}

UIElement* MenuMode_EventMission::GetContinueButton() const
{
    return !isLoading && stage ? elements.buttonActionRight->GetButton()->GetUI() : nullptr;
}
