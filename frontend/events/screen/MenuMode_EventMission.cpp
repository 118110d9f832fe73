#include "frontend/events/screen/MenuMode_EventMission.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "cards/loadouts/MissionBuffs.h"
#include "core/FlowAnalytics.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/view/XUICartelMembers.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/map/ModalDialog_EventPinInfo.h"
#include "frontend/events/raid/RaidBossPanel.h"
#include "frontend/events/raid/RaidDamage.h"
#include "frontend/events/raid/XUIBossNews.h"
#include "frontend/events/screen/EventBar.h"
#include "frontend/events/screen/EventWeaponInfo.h"
#include "frontend/events/screen/LimitedPlaysPanel.h"
#include "frontend/events/screen/ModalDialog_PurchaseEventItem.h"
#include "frontend/events/screen/XUIButtonEventItem.h"
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"
#include "frontend/events/screen/XUIOverkillBar.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/missionflow/MissionStories.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/raids/ModalDialog_RaidBossDiscover.h"
#include "frontend/raids/RaidFound.h"
#include "frontend/raids/RaidSlots.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/store/packs/ModalDialog_CardPack.h"
#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"
#include "frontend/tutorial/MissionAliases.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/WeaponCriteria.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIPanelEnergyCost.h"
#include "ui/widgets/players/XUICommodityTotal.h"

using enum UIElement::VisibilityType;
using State = EventItem::ActiveState;

namespace
{

const MenuModeRegistration<MenuMode_EventMission> registration(MenuModes::eventMission);

constexpr const char* topStripCarouselOwnerID = "MenuMode_EventMission";
constexpr float usualWaitDelay = -1;

UIElement::VisibilityType VisibleIf(bool isVisible)
{
    return isVisible ? Visible : Collapsed;
}

bool IsCollectable(const RaidBoss& boss)
{
    using enum RaidBossState;
    return boss.state == Escaped_XPToCollect || boss.state == Defeated_TokensToCollect || boss.state == Defeated_XPToCollect;
}

/// Of a theme's events. Nothing if there are none.
std::optional<CardEventManager::EventDetails> FindPacks(const EventItem& event)
{
    const std::string id = ThemeManager::GetGachaID_Gear(event.theme);
    return id.empty() ? std::nullopt : CardEventManager::Instance()->Find(id);
}

std::string GetTimeText(const EventSituation& situation)
{
    const EventItem& event = *situation.event;
    const auto tell = [&](const char* key, ServerTime until) {
        return TextManager::Msg(key, {{"<VALUE>", FormatTimeCountdown(std::max(until.SpanToServer(), ServerTime::Span::zero()))}});
    };
    std::string text;
    if (situation.state == State::Finished)
        text = TextManager::Msg("TX_EVENTMISSION_Info_Finished");
    else if (situation.state == State::Preview)
        text = tell("TX_EVENTMISSION_Info_StartsIn", event.date);
    else if (situation.IsLive())
        text = tell("TX_EVENTMISSION_Info_EndsIn", event.GetEnd());
    if (situation.IsLive() && situation.match && !situation.IsRaid() && event.matchOverride.empty())
        text += "  " + tell("TX_EVENTMISSION_Info_CycleIn", MatchScheduleManager::ScheduledMatchTimes(*situation.match).end);
    return UIPalette::Expand(text);
}

/// A stage that is bought now would be of no use any more.
bool IsTooLateToBuy(const EventItem& event)
{
    return event.GetEnd().SpanToServer() < std::chrono::seconds(MetaConstsManager::metaConsts->zombLevelUnlockDisableTimeout);
}

/// That the player's weapon lacks for it. Each is asked by itself, as the rows don't tell what is required from what is suggested.
std::int64_t CountUpgrades(const MissionWeaponSpec* spec, std::string_view missionType)
{
    CriteriaRows rows;
    BuildCriteriaPanelData(spec, CriteriaPanelData::State::Required, rows, missionType);
    std::int64_t count = 0;
    for (const CriteriaPanelData& row : rows)
        count += row.numUpgrades;
    return count;
}

/// Nobody has a loadout for a theme before his first event: he begins with what he has in the campaign.
Task<> EquipFirstTime(std::string missionType)
{
    const auto getSquad = [](std::string_view type) { return GetMissionPerkIDs(type, ProfileManager::SquadCardType); };
    const UIHelper::ServerWaitScope wait(usualWaitDelay);
    co_await GetEquipWeaponCardAsync(missionType, false);
    std::vector<MetaID> squad = getSquad(MissionWords::rifleMissionType);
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
    elements.loadoutSquadAndWeaponUI->getDemands =
        Bind(this, [](MenuMode_EventMission& self) { return ArmoryRequest{.mission = self.MakeMission()}; });
    for (XUIButtonEventItem* button : elements.eventItemUIsOverview)
        button->onTap = Bind<&MenuMode_EventMission::OnTapStage>(this);
    for (XUIButtonEventItemMini* button : elements.eventItemUIsLoadout)
        button->onTap = Bind<&MenuMode_EventMission::OnTapStage>(this);
    const auto refresh = Bind(this, [](MenuMode_EventMission& self) { self.isStale = true; });
    elements.overkillBarOverview->onChanged = elements.overkillBarLoadout->onChanged = refresh;
    elements.limitedPlaysPanel->onChanged = refresh;
    background.Bind(elements.uiImageBackground, true);
    elements.leaderboardUI->Configure({.onClickEntry = Bind<&MenuMode_EventMission::OnClickEntry>(this), .emptyRows = Collapsed});
    elements.topReward->UpdateShowAsCardFilter(ProfileManager::WeaponCardType, true);
    elements.topReward->SetVPMargin(XUIPanelReward3D::ModelType::Weapon, {.right = -30, .bottom = 30});
    elements.buttonRanking->WhenClicked(Bind(this, [](MenuMode_EventMission& self) {
        if (self.event)
            MenuController::TransitionToMode(MenuModes::leaderboard, MetaID(self.event->code));
    }));
    elements.buttonViewGacha->WhenClicked(Bind(this, [](MenuMode_EventMission& self) { self.ShowPacks(!self.showsPacks); }));
    elements.bonuses->onClick = Bind<&MenuMode_EventMission::OnClickBonus>(this);
    elements.buttonUpgrades->WhenClicked(Bind(this, [](MenuMode_EventMission& self) { self.Do(self.ImproveWeapons()); }));
    elements.buttonActionRight->onClick = Bind<&MenuMode_EventMission::OnClickAction>(this);
    elements.buttonPurchaseRight->onClick = Bind(this, [](MenuMode_EventMission& self) {
        if (self.stage)
            self.Do(self.BuyStage(*self.stage));
    });
}

// ---- Coming in

void MenuMode_EventMission::Begin(int prevMode)
{
    if (!*nextEventRequest) // After a boot.
        nextEventRequest = EventRequest{.event = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::KillCount)};
    event = (*nextEventRequest)->event;
    if (event) // The next boot may have brought a new one.
        if (LiveEvent present = LeaderboardManager::Instance()->FindEvent(event->code, event->date))
            event = std::move(present);
    stage = (*nextEventRequest)->stage;
    beginsMission = std::exchange((*nextEventRequest)->beginsMission, false);
    isReady = isLoading = doneTransitionIn = false;
    loadoutWeaponType.clear();
    knownStates.clear();
    downloadMission.reset();
    versions = {};
    situation = EventSituation::Look(event);
    if (stage && !situation.IsRaid() && !situation.IsOpen(*stage)) { // Another match has begun while he played.
        stage.reset();
        (*nextEventRequest)->stage.reset();
    }
    ShortenWayBack(MenuModes::eventMission);
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Character);
    background.LoadFromPath(event ? event->backgroundImage : "");
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_EventMission::GoBack>(this));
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
    Refresh();
    isReady = true;
}

Task<> MenuMode_EventMission::Prepare()
{
    if (!event) {
        Log::Error("There is no event to be shown");
        co_return;
    }
    if (event->cat == LeaderboardCategory::Cartel)
        co_await CartelDataManager::Instance()->FetchPlayerCartel();
    if (situation.match && !co_await LoadMissions(situation.match->missionRegion))
        co_return;
    BuffManager::Instance()->RegisterMissionType(GetMissionType(), situation.IsRaid());
    co_await EquipFirstTime(GetMissionType());
    if (!situation.IsRaid())
        co_return;
    raidBossData->bosses.clear(); // Those of an earlier visit may be another cartel's.
    co_await FetchBosses();
}

bool MenuMode_EventMission::CanBeginTransitionIn()
{
    return isReady && !elements.loadoutCharactersUI->IsLoading();
}

void MenuMode_EventMission::OnEndTransitionIn()
{
    doneTransitionIn = true;
    TutorialManager::Instance()->TryStartTutorial("eventHighlight");
    if (std::exchange(beginsMission, false) && stage)
        Do(Play());
}

void MenuMode_EventMission::End(int nextMode)
{
    for (TaskHandle* task : {&entry, &action, &download, &poll})
        std::exchange(*task, {}).Stop();
    elements.buttonActionRight->Stop();
    for (XUIButtonEventItem* button : elements.eventItemUIsOverview)
        button->CleanUp();
    for (XUIButtonEventItemMini* button : elements.eventItemUIsLoadout)
        button->CleanUp();
    elements.starBarUI->CleanUp();
    elements.topReward->CleanUp();
    elements.leaderboardUI->Populate(nullptr);
    elements.loadoutCharactersUI->CleanUp();
    elements.loadoutPerksUI->CleanUp();
    elements.raidBossPanel->CleanUp();
    elements.overkillBarOverview->Show(nullptr);
    elements.overkillBarLoadout->Show(nullptr);
    elements.limitedPlaysPanel->Show(nullptr);
    elements.loadingScreenUI->CleanUp();
    background.CleanUp();
    DropLoadingLevel(static_cast<MenuModes>(nextMode));
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_EventMission::GoBack>(this));
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        if (strip->commodityLimitedPlayUI)
            strip->commodityLimitedPlayUI->SetSource({});
        strip->Show();
    }
    MenuController::HideBackgroundImage();
    situation = {};
    event = nullptr;
    MenuMode::End(nextMode);
}

// ---- What it shows

MenuMode_EventMission::Versions MenuMode_EventMission::GetVersions() const
{
    return {.cards = ProfileManager::CardsVersion(),
            .tweaks = LiveTweaksManager::Instance()->GetCacheVersion(),
            .cartel = CartelDataManager::Instance()->GetCachedPlayerCartel(),
            .bosses = bossVersion};
}

void MenuMode_EventMission::Update()
{
    if (isLoading || !isReady || !event)
        return;
    if (visit.suggestionTimeLeft > 0 && (*visit.suggestionTimeLeft -= Time::unscaledDelta) <= 0)
        isStale = true;
    if (const auto second = static_cast<std::int64_t>(Time::unscaledTime); std::exchange(shownSecond, second) != second) {
        isStale = isStale || situation.IsRaid() || versions != GetVersions() || GetPhase(*event).state != situation.state ||
                  event->GetMatchDefinition() != situation.match;
        ShowTime();
        PollBosses();
    }
    if (isStale)
        Refresh();
    if (!stage)
        TurnBottomBars();
    else if (const RaidBoss* boss = situation.GetBoss(*stage); boss && boss->state != RaidBossState::Active && !IsDisturbed())
        Choose(std::nullopt); // Not before his panel has told how he ended.
}

/// Somebody asks or tells him something, or he is on his way.
bool MenuMode_EventMission::IsDisturbed() const
{
    return !doneTransitionIn || action.IsRunning() || UIRoot::IsModalActive() || UIHelper::IsWaitingForServer() ||
           MenuController::IsLeavingScreen();
}

bool MenuMode_EventMission::FollowEvent(const EventSituation& newSituation)
{
    const bool hasChanged = newSituation.state != situation.state || newSituation.match != situation.match;
    const RaidBoss* boss = newSituation.IsRaid() && stage ? newSituation.GetBoss(*stage) : nullptr;
    const bool isBossGone = newSituation.IsRaid() && stage && (!boss || (boss->state != RaidBossState::Active && !IsCollectable(*boss)));
    if (!hasChanged && !isBossGone)
        return true;
    if (IsDisturbed() && isReady)
        return false;
    if (hasChanged && newSituation.state != State::Preview && newSituation.state != State::Live && newSituation.state != State::Finished) {
        MenuController::TransitionToPreviousMode();
        return false;
    }
    stage.reset();
    (*nextEventRequest)->stage.reset();
    situation = newSituation;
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
    isStale = false;
    situation = std::move(newSituation);
    versions = GetVersions();
    limitedPlays = event->limitedPlay ? GetLimitedPlayState(*event).current : 0;
    for (std::size_t i = 0; i < elements.eventItemUIsOverview.size(); ++i)
        elements.eventItemUIsOverview[i]->Show(DescribeStage(situation, static_cast<int>(i)));
    for (std::size_t i = 0; i < elements.eventItemUIsLoadout.size(); ++i) {
        elements.eventItemUIsLoadout[i]->Show(DescribeStage(situation, static_cast<int>(i)));
        elements.eventItemUIsLoadout[i]->ShowHighlighted(stage == static_cast<int>(i));
    }
    ShowTime();
    if (stage)
        ShowLoadout();
    else
        ShowOverview();
}

void MenuMode_EventMission::Choose(std::optional<int> newStage)
{
    stage = newStage;
    (*nextEventRequest)->stage = newStage;
    isStale = true;
    ShowPage();
    if (isReady)
        Refresh(); // Answers come when this frame has had its turn, and the new page would show empty.
}

void MenuMode_EventMission::ShowPage()
{
    visit = {};
    showsPacks = false;
    elements.raidBossPanel->ShowPresent();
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
    ShowTime();
}

void MenuMode_EventMission::ShowTime()
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (!strip || !event)
        return;
    const std::int32_t rank = elements.leaderboardUI->GetPlayerRank();
    strip->PopulateTitleState(topStripCarouselOwnerID, GetTimeText(situation));
    strip->PopulateTitleRank(topStripCarouselOwnerID,
                             rank > 0    ? TextManager::Msg("TX_EVENTMISSION_MissionType_Rank", {{"<VALUE>", FormatNumber(rank)}})
                             : rank == 0 ? TextManager::Msg("TX_EVENTMISSION_MissionType_Rank_Unplaced")
                                         : "");
    strip->PopulateTitleRankValue(topStripCarouselOwnerID, fmt::format("<?{}> {}", event->GetTrackedCommodityAtlasSprite(false),
                                                                       FormatNumber(GetTotalTrackedCommodity(*event))));
}

void MenuMode_EventMission::ShowOverview()
{
    elements.overkillBarOverview->Show(event);
    ShowStarBar();
    if (!std::exchange(visit.isOverviewFilled, true)) {
        const bool hasStarBar = elements.starBarUI->GetCanBeShown();
        elements.starBarUI->SetTransition(hasStarBar);
        elements.overkillBarOverview->SetTransition(!hasStarBar);
        arePlacesStale = true;
    }
    elements.buttonRanking->SetVisibility(VisibleIf(MenuController::IsRegistered(MenuModes::leaderboard)));
    ShowPacks(showsPacks);
    if (std::exchange(arePlacesStale, false) || elements.leaderboardUI->NeedsPlaces())
        ShowPlaces();
}

void MenuMode_EventMission::ShowStarBar()
{
    const std::int64_t points = GetPlayerContribution(*event);
    if (std::exchange(visit.starBarPoints, points) == points)
        return; // It would flash again, and count from where it is.
    const EventBar bar = GetEventBar(*event);
    const bool hasBar = event->cat == LeaderboardCategory::Personal || event->cat == LeaderboardCategory::Cartel;
    const StarBarManager::Rewards* rewards = hasBar ? StarBarManager::GetForRegion(bar.usage, bar.region) : nullptr;
    if (!rewards || rewards->empty()) {
        elements.starBarUI->Hide();
        return;
    }
    elements.starBarUI->Setup({.usage = bar.usage, .theme = event->theme});
    elements.starBarUI->Show({.region = bar.region, .collected = points, .total = rewards->back().stars});
}

void MenuMode_EventMission::ShowPlaces()
{
    elements.leaderboardUI->Populate(event);
    const EventRewardTable* table = LeaderboardManager::Instance()->GetRewardTable(event->rewardTable);
    const EventRewardTable::RewardGroup* first = table ? table->GetGroup(0) : nullptr;
    elements.topReward->Populate(first && !first->rewards.empty() ? first->rewards.front() : "");
}

/// When he has seen the star bar long enough, or has collected all that it had, overkill takes its place.
void MenuMode_EventMission::TurnBottomBars()
{
    XUIStarBar& starBar = *elements.starBarUI;
    const auto duration = static_cast<float>(MetaConstsManager::metaConsts->uiMissionSelectBottomBarDuration_StarBar);
    if (visit.starBarTime >= duration || !starBar.GetCanBeShown() || !elements.overkillBarOverview->GetCanBeShown() ||
        starBar.CanCollect() || IsDisturbed())
        return;
    visit.starBarTime += starBar.GetRewardCollectedFlag() ? duration : Time::unscaledDelta;
    starBar.ClearRewardCollectedFlag();
    if (visit.starBarTime < duration)
        return;
    starBar.StartTransition(false);
    elements.overkillBarOverview->StartTransition(true);
}

/// In place of the ranking.
void MenuMode_EventMission::ShowPacks(bool newShowsPacks)
{
    const auto packs = FindPacks(*event);
    showsPacks = newShowsPacks && packs;
    elements.buttonViewGacha->SetVisibility(VisibleIf(packs.has_value()));
    elements.buttonViewGacha->SetManagedText(showsPacks ? "TX_EVENTMISSION_ViewPlaces" : "TX_EVENTMISSION_ViewPacks");
    elements.uiElementOverviewDetails->GetSceneObject().SetActive(!showsPacks);
    elements.uiElementOverviewGacha->GetSceneObject().SetActive(showsPacks);
    if (!showsPacks || (packPanel && packPanel->GetPackID() == packs->eventItem.friendlyID))
        return;
    if (!packPanel)
        packPanel = &XUIPanelPurchaseCardPack::Create(elements.uiElementOverviewGacha->GetTransform());
    const auto forgetLoadout = Bind(this, [](MenuMode_EventMission& self) { self.loadoutWeaponType.clear(); }); // Others may go along now.
    packPanel->Populate(
        *packs, forgetLoadout,
        TextManager::Msg("TX_EVENTMISSION_GachaPrompt", {{"<ICON>", fmt::format("<?{}>", event->GetTrackedCommodityAtlasSprite(false))}}));
}

void MenuMode_EventMission::ShowLoadout()
{
    FillLoadout();
    elements.overkillBarLoadout->Show(event);
    const RaidBoss* boss = situation.IsRaid() ? situation.GetBoss(*stage) : nullptr;
    elements.raidBossPanel->GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibleIf(boss));
    if (boss)
        elements.raidBossPanel->Show(situation, *stage);
    elements.limitedPlaysPanel->Show(event);
    ShowBonuses();
    ShowActions();
}

/// Only if he looks at them, and for another weapon than before.
void MenuMode_EventMission::FillLoadout()
{
    const std::string type = situation.GetWeaponType(*stage), weaponType = type.empty() ? "rifle" : type;
    if (weaponType == loadoutWeaponType)
        return;
    const std::string missionType = GetMissionType();
    InitialiseMissionPerks(missionType, weaponType);
    elements.loadoutPerksUI->Populate(missionType);
    elements.loadoutSquadAndWeaponUI->Populate(missionType, weaponType);
    elements.loadoutStatsUI->Populate(missionType, weaponType);
    if (loadoutWeaponType.empty())
        elements.loadoutCharactersUI->Populate(missionType, weaponType);
    else
        elements.loadoutCharactersUI->PopulateForWeapon(weaponType);
    loadoutWeaponType = weaponType;
}

void MenuMode_EventMission::ShowBonuses()
{
    const bool isOverkill = GetIsOverkillActive(*event);
    const auto only = [](bool isThere, std::int64_t value) { return isThere ? std::optional(value) : std::nullopt; };
    const int energy = event->limitedPlay ? EventMissionManager::costStaminaMin : *stakedEnergy;
    if (situation.IsRaid()) {
        const RaidDamage damage = GetRaidDamage(*event, situation.GetWeaponType(*stage), energy);
        elements.bonuses->Show({.title = TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_YourDamage"),
                                .total = damage.GetTotal(),
                                .base = TextManager::Msg("TX_EVENTMISSION_Bonus_Weapon"),
                                .baseValue = damage.weapon,
                                .weapon = std::nullopt,
                                .squad = damage.squad,
                                .perks = damage.perks,
                                .energy = only(!event->limitedPlay, damage.energy),
                                .overkill = only(isOverkill, damage.overkill)});
        return;
    }
    const KillMedalLimit limit = GetKillMedalsMax(*event, *stage, energy);
    elements.bonuses->Show({.title = TextManager::Msg("TX_EVENTMISSION_KILLCOUNT_Info_Most"),
                            .total = limit.GetTotal(),
                            .base = TextManager::Msg(fmt::format("TX_EVENTMISSION_BonusDifficulty_{}", *stage)),
                            .baseValue = limit.base,
                            .weapon = limit.weapon + limit.weaponBonus,
                            .squad = limit.squad,
                            .perks = limit.perks,
                            .energy = only(!event->limitedPlay, limit.energy),
                            .overkill = only(isOverkill, limit.overkill)});
}

void MenuMode_EventMission::OnClickBonus(XUIEventBonuses::Number number, XUIButtonHelper& button)
{
    using enum XUIEventBonuses::Number;

    if (!event || !stage)
        return;
    const bool isRaid = situation.IsRaid();
    if (number == Damage) {
        ModalDialog_ToolTip::Show({.uiFocus = button.GetUI(),
                                   .texts = {TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_ToolTip_YourDamage")},
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem});
    } else if (number == Weapon) {
        Do(ModalDialog_GenericConfirmation::Tell(
            isRaid ? "TX_EVENTMISSION_RAIDBOSS_WeaponInfoTitle" : "TX_EVENTMISSION_KILLCOUNT_WeaponIntoTitle",
            isRaid ? GetWeaponRaidBossInfo(*event, situation.GetWeaponType(*stage)) : GetWeaponKillCoinsInfo(*event, *stage)));
    } else {
        const std::string id = number == Limit   ? ThemeManager::GetGachaID_Weapon(event->theme)
                               : number == Squad ? ThemeManager::GetGachaID_Gear(event->theme)
                                                 : ThemeManager::GetGachaID_Perk(event->theme);
        if (const auto packs = id.empty() ? std::nullopt : CardEventManager::Instance()->Find(id))
            Do(SellPacks(*packs));
    }
}

Task<> MenuMode_EventMission::SellPacks(CardEventManager::EventDetails packs)
{
    co_await ModalDialog_CardPack::Sell(std::move(packs));
    loadoutWeaponType.clear(); // Others may go along now.
    isStale = true;
}

void MenuMode_EventMission::ShowActions()
{
    const RaidBoss* boss = situation.IsRaid() ? situation.GetBoss(*stage) : nullptr;
    const bool isOpen = situation.IsOpen(*stage),
               isPlayed = situation.IsLive() && isOpen && (!boss || boss->state == RaidBossState::Active);
    const bool isCollected = boss && IsCollectable(*boss);
    const bool isForSale = situation.IsLive() && !situation.IsRaid() && !isOpen;

    std::string prompt = isForSale ? TextManager::Msg("TX_EVENTMISSION_MissionType_UnlockNow") : "";
    if (isCollected)
        prompt = boss->state == RaidBossState::Defeated_TokensToCollect
                     ? TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_RewardsPrompt", {{"<VALUE>", FormatNumber(boss->rewardTokens)}})
                     : TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_NextBoss");
    elements.uiTextBlockActionRightPrompt->SetText(prompt);
    elements.uiTextBlockActionRightPrompt->SetVisibility(VisibleIf(!prompt.empty()));

    elements.energyCost->Populate({.usage = XUIPanelEnergyCost::Usage::Event,
                                   .spend = *stakedEnergy,
                                   .minimumCost = EventMissionManager::costStaminaMin,
                                   .onClickCost = Bind(this, [](MenuMode_EventMission& self, std::int32_t cost) {
                                       stakedEnergy = cost;
                                       self.isStale = true;
                                   })});
    const bool showsStake = !ShowUpgrades(isPlayed) && isPlayed && !event->limitedPlay;
    if (showsStake)
        elements.energyCost->Show();
    else
        elements.energyCost->Hide();
    elements.uiTextBlockCostPrompt->SetVisibility(showsStake ? Visible : Hidden);
    elements.uiTextBlockCostPrompt->SetText(situation.IsRaid()
                                                ? TextManager::Msg("TX_EVENTMISSION_RAIDBOSS_Info_PlayDamagePrompt",
                                                                   {{"<VALUE>", FormatFPNumber(GetStakeMultiplier(*event, *stakedEnergy))}})
                                                : TextManager::Msg("TX_EVENTMISSION_BoostYourScore"));

    XUIButtonHelper& button = *elements.buttonActionRight->GetButton();
    button.SetVisibility(isForSale ? Hidden : Visible);
    button.EnableButton(isCollected || (isPlayed && (!event->limitedPlay || limitedPlays > 0)));
    if (isCollected)
        button.SetManagedText(boss->state == RaidBossState::Defeated_TokensToCollect ? "TX_GENERIC_COLLECT" : "TX_GENERIC_CONTINUE");
    else if (const EventMissionPlace mission = situation.GetMission(*stage); downloadMission != mission) {
        downloadMission = mission;
        std::exchange(download, {}).Stop();
        download = StartCoroutine(Download());
    } else if (!download.IsRunning()) {
        button.SetManagedText("TX_MISSIONINTRO_Button_Next");
    }
    if (isCollected && boss->state == RaidBossState::Defeated_TokensToCollect)
        TutorialManager::Instance()->TryStartTutorial("raidBossCollect");
    else
        TutorialManager::Instance()->CancelTutorial("raidBossCollect");

    elements.buttonPurchaseRight->SetVisibility(
        isForSale && elements.buttonPurchaseRight->Show({.cost = GetStageCost(situation, *stage)}) ? Visible : Hidden);
    elements.buttonPurchaseRight->Enable(isForSale && situation.IsOpen(*stage - 1) && !IsTooLateToBuy(*event));
}

bool MenuMode_EventMission::ShowUpgrades(bool isPlayed)
{
    constexpr int mostUpgrades = 998; // Beyond that, they don't help.

    const std::shared_ptr<MissionInstance> mission = isPlayed ? MakeMission() : nullptr;
    const std::int64_t required = mission ? CountUpgrades(mission->MinimumWeaponSpec().get(), GetMissionType()) : 0;
    const std::int64_t count =
        required > 0 || !mission ? required : CountUpgrades(mission->RecommendedWeaponSpec().get(), GetMissionType());
    const bool isLacking = count > 0 && count <= mostUpgrades && !TutorialManager::Instance()->IsKeySet("hideCriteria");
    if (isLacking && required == 0 && !visit.suggestionTimeLeft)
        visit.suggestionTimeLeft = static_cast<float>(MetaConstsManager::metaConsts->uiEventMissionDuration_SuggestedCriteria);
    const bool isShown = isLacking && (required > 0 || visit.suggestionTimeLeft > 0);
    elements.buttonUpgrades->SetVisibility(VisibleIf(isShown));
    if (isShown)
        elements.buttonUpgrades->SetText(
            TextManager::Msg(fmt::format("TX_MISSION_Upgrade{}{}", count > 1 ? "s" : "", required > 0 ? "" : "Recommended"),
                             {{"<VALUE>", std::to_string(count)}}));
    return isShown;
}

/// What this stage needs, which he begins by the button.
Task<> MenuMode_EventMission::Download()
{
    const std::shared_ptr<MissionInstance> mission = MakeMission();
    const auto session = mission ? std::make_shared<GameSession>(*mission) : nullptr;
    while (session && session->ContentUpdateRequired() && !co_await elements.buttonActionRight->Download(session))
        co_await NextFrame{}; // He has given it up, but is still here.
    elements.buttonActionRight->GetButton()->SetManagedText("TX_MISSIONINTRO_Button_Next");
}

std::string MenuMode_EventMission::GetMissionType() const
{
    return std::string(ThemeManager::GetMissionType(event->theme));
}

std::shared_ptr<MissionInstance> MenuMode_EventMission::MakeMission() const
{
    if (!event || !stage || !situation.GetMissionData(*stage))
        return nullptr;
    const auto [region, set, mission] = situation.GetMission(*stage);
    const int energy = event->limitedPlay ? EventMissionManager::costStaminaMin : *stakedEnergy;
    try {
        return std::make_shared<MissionInstance>(region, set, mission, MakeMissionEvent(situation, *stage, energy));
    } catch (const std::invalid_argument&) {
        Log::Exception("A mission of an event");
        return nullptr;
    }
}

// ---- Bosses

Task<bool> MenuMode_EventMission::FetchBosses(std::string packs)
{
    while (isFetchingBosses)
        co_await NextFrame{};
    struct Fetching {
        bool& isOn;
        explicit Fetching(bool& value) : isOn(value) { isOn = true; }
        ~Fetching() { isOn = false; }
        Fetching(const Fetching&) = delete;
    } const fetching(isFetchingBosses);
    const bool isForAll = packs.empty();
    const auto request = isForAll ? RequestRBGetAll() : RequestRBGetOne(std::move(packs));
    co_await request;
    const bool isDone = request->Acknowledge() == Outcome::Done;
    nextPoll = Time::unscaledTime + MetaConstsManager::metaConsts->raidBossCartelHealthUpdateTimer;
    if (isDone) {
        if (isForAll) {
            foundBosses = ChatRooms::Instance()->CountFoundBosses();
            if (event->leaderboard)
                event->leaderboard->ForceOutOfDate();
            arePlacesStale = true;
        }
        ++bossVersion;
        isStale = true;
        knownStates.clear();
    }
    co_return isDone;
}

/// Others hit them, too, and find new ones. One whose time is over may have fallen in its last second.
void MenuMode_EventMission::PollBosses()
{
    if (!situation.IsRaid() || !situation.IsLive() || poll.IsRunning() || isFetchingBosses || UIHelper::IsWaitingForServer())
        return;
    const bool isTime = event->cat == LeaderboardCategory::Cartel && MetaConstsManager::metaConsts->raidBossCartelHealthUpdateTimer > 0 &&
                        Time::unscaledTime >= nextPoll;
    const bool hasNews = isTime && foundBosses != ChatRooms::Instance()->CountFoundBosses();
    std::string packs;
    std::vector<RaidBossState> states;
    for (int slot = 0; slot < situation.GetStageCount(); ++slot) {
        const RaidBoss* boss = situation.GetBoss(slot);
        const auto index = static_cast<std::size_t>(slot);
        states.push_back(boss ? boss->state : RaidBossState::Locked);
        const bool hasChanged = index < knownStates.size() && knownStates[index] != states[index];
        if (boss && boss->timeFoundRaw != 0 && (hasChanged || (isTime && boss->state == RaidBossState::Active)))
            packs += (packs.empty() ? "" : "&") + boss->BuildRBPack();
    }
    knownStates = std::move(states);
    if (hasNews || !packs.empty())
        poll = StartCoroutine(Poll(hasNews ? "" : std::move(packs)));
}

Task<> MenuMode_EventMission::Poll(std::string packs)
{
    co_await FetchBosses(std::move(packs));
}

void MenuMode_EventMission::ShowFoundBoss(int slot)
{
    if (slot < 0 || !situation.IsRaid() || !situation.IsLive() || event->cat != LeaderboardCategory::Cartel || isLoading)
        return;
    Do(FetchFoundBoss(slot));
}

Task<> MenuMode_EventMission::FetchFoundBoss(int slot)
{
    const UIHelper::ServerWaitScope wait(usualWaitDelay);
    if (co_await FetchBosses())
        Choose(slot);
}

// ---- What he does

void MenuMode_EventMission::Do(Task<> task)
{
    if (!action.IsRunning() && !isLoading)
        action = StartCoroutine(std::move(task));
}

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
        Do(situation.IsRaid() ? BuyBoss(tapped) : BuyStage(tapped));
    } else if (boss && boss->state == RaidBossState::Locked) {
        Do(ModalDialog_RaidBossDiscover::Show(event, boss->code));
    } else if (!situation.IsRaid()) {
        Do(OfferStage(tapped));
    }
}

Task<> MenuMode_EventMission::OfferStage(int closed)
{
    const std::optional<StageOffer> offer = FindStageOffer(situation, closed);
    if (offer &&
        co_await ModalDialog_PurchaseEventItem::Ask(
            {.title = offer->title, .prompt = offer->prompt, .purchasePrompt = offer->purchasePrompt, .purchaseCommodity = offer->cost}))
        co_await BuyStage(offer->stage);
}

Task<> MenuMode_EventMission::BuyStage(int closed)
{
    const bool hasBought =
        (co_await Obtain({.request = Bind([closed]() -> std::shared_ptr<RequestHandle> { return RequestBuySkillFill(closed); }),
                          .spent = {.purchase = "eventSkillFill", .quantityPurchased = 1, .itemLevel = closed}}))
            .has_value();
    isStale = true;
    if (hasBought && stage)
        Choose(closed);
}

Task<> MenuMode_EventMission::BuyBoss(int slot)
{
    if (event->cat == LeaderboardCategory::Cartel) { // Others may have found it meanwhile.
        const UIHelper::ServerWaitScope wait(usualWaitDelay);
        if (!co_await FetchBosses())
            co_return;
    }
    situation = EventSituation::Look(event);
    if (situation.IsOpen(slot) || GetStageCost(situation, slot).empty())
        co_return;
    if (!co_await Obtain({.request = Bind([slot]() -> std::shared_ptr<RequestHandle> { return RequestRBBuy(slot); }),
                          .spent = {.purchase = "eventRBBuy", .quantityPurchased = 1}}))
        co_return;
    const bool wasFirst = ProfileManager::Instance()->iDidIt;
    ++bossVersion;
    isStale = true;
    const EventSituation now = EventSituation::Look(event);
    const RaidBoss* boss = now.GetBoss(slot);
    if (!boss || boss->state != RaidBossState::Active)
        co_return;
    AnalyticsDataManager::Instance()->LogReceiveItemRaidBoss(
        {.raidCode = boss->code, .level = boss->level, .slot = slot, .timeFound = boss->timeFoundRaw, .visible = true});
    const std::int32_t minutes = static_cast<std::int32_t>(
        std::chrono::duration_cast<std::chrono::minutes>(boss->timeEscapes->Time() - boss->timeFound.Time()).count());
    if (wasFirst)
        TellCartelOfBoss(*event, {.slot = slot, .level = boss->level, .time = minutes});
    Choose(slot);
    elements.bossNews->Play("TX_EVENTMISSION_RAIDBOSS_DiscoveredSequence_Title");
    if (event->cat == LeaderboardCategory::Cartel && !wasFirst)
        co_await ModalDialog_GenericConfirmation::Tell("TX_EVENTMISSION_RAIDBOSS_AlreadyUnlocked_Title",
                                                       "TX_EVENTMISSION_RAIDBOSS_AlreadyUnlocked_Prompt");
}

Task<> MenuMode_EventMission::CollectBoss(std::string rbPack)
{
    std::optional<RewardTable> rewards;
    {
        const MetagameUIManager::CommodityUpdateBlock block;
        rewards = co_await Obtain({.request = Bind([rbPack]() -> std::shared_ptr<RequestHandle> { return RequestRBClose(rbPack); })});
        if (!rewards)
            co_return;
        XUIAudioHelper::Play(XUIAudioHelper::SFX::Collect);
        co_await ShowRewards({.packs = *rewards});
    }
    ++bossVersion;
    if (event->leaderboard)
        event->leaderboard->ForceOutOfDate();
    if (event->cat == LeaderboardCategory::Cartel) {
        CartelDataManager::Instance()->DropPlayerCardsCache();
        co_await CartelDataManager::Instance()->FetchPlayerCartel();
    }
    Choose(std::nullopt);
}

Task<> MenuMode_EventMission::ImproveWeapons()
{
    const std::shared_ptr<MissionInstance> mission = MakeMission();
    if (mission && co_await ImproveWeapon({.missionType = GetMissionType(),
                                           .required = mission->MinimumWeaponSpec(),
                                           .recommended = mission->RecommendedWeaponSpec(),
                                           .mission = mission}))
        isStale = true;
    loadoutWeaponType.clear();
}

void MenuMode_EventMission::OnClickAction()
{
    const RaidBoss* boss = stage ? situation.GetBoss(*stage) : nullptr;
    if (boss && IsCollectable(*boss))
        Do(CollectBoss(boss->BuildRBPack()));
    else if (stage && situation.IsLive() && situation.IsOpen(*stage))
        Do(Play());
}

Task<> MenuMode_EventMission::Play()
{
    const auto match = situation.match;
    std::shared_ptr<MissionInstance> mission = MakeMission();
    if (!mission) {
        co_await ModalDialog_GenericConfirmation::Tell("TX_MissionStartFail_Title", "TX_MissionStartFail_Body", "TX_MissionStartFail_Btn");
        co_return;
    }
    if (!co_await CheckWeapons({.missionType = GetMissionType() + (situation.IsRaid() ? "RB" : ""),
                                .required = mission->MinimumWeaponSpec(),
                                .recommended = mission->RecommendedWeaponSpec(),
                                .mission = mission}))
        co_return;
    if (event->limitedPlay) {
        if (GetLimitedPlayState(*event).current <= 0)
            co_return;
    } else {
        const auto energy =
            co_await ShopServices::getEnergy(mission->MissionType(), {fmt::format("commodityEventEnergy:{}", *stakedEnergy)});
        if (!energy)
            co_return;
        stakedEnergy = std::max(*energy, EventMissionManager::costStaminaMin);
    }
    if (const RaidBoss* boss = situation.IsRaid() ? situation.GetBoss(*stage) : nullptr;
        boss && event->cat == LeaderboardCategory::Cartel) {
        const std::string pack = boss->BuildRBPack();
        const UIHelper::ServerWaitScope wait(usualWaitDelay);
        const bool isKnown = co_await FetchBosses(pack);
        const EventSituation now = EventSituation::Look(event);
        const RaidBoss* same = FindRaidBoss(*now.slots, pack);
        if (!isKnown || !same || same->hpCurrent <= 0)
            co_return; // The others have just defeated him.
    }
    if (event->GetMatchDefinition() != match || GetPhase(*event).state != State::Live)
        co_return; // Which the screen shows as soon as he is free.
    situation = EventSituation::Look(event);
    mission = MakeMission(); // With the stake, and the boss as he is now.
    if (!mission)
        co_return;
    MenuController::Instance()->gamePlayGameSession = MakeMissionSession(*mission);
    if (MissionStories::TellIntro(*mission))
        co_return;
    FlowAnalytics::LogAnalyticsEvent("startTransitionToLoadingScreen", "");
    isLoading = true;
    ShowPage();
    co_await Load();
}

Task<> MenuMode_EventMission::Load()
{
    if (co_await LoadAndBegin(elements.loadingScreenUI))
        co_return;
    isLoading = false;
    isStale = true;
    ShowPage();
}

void MenuMode_EventMission::GoBack()
{
    if (TransitionInActive() || MenuController::IsLeavingScreen() || isLoading || action.IsRunning())
        return;
    if (stage)
        Choose(std::nullopt);
    else
        MenuController::TransitionToPreviousMode();
}

void MenuMode_EventMission::OnClickEntry(XUIPanelLeaderboardEntryItem& row)
{
    const MetaID& id = row.GetPlace().slot.profileID;
    if (!id.Valid() || row.GetIsDisbanded())
        return;
    if (event->cat == LeaderboardCategory::Personal)
        Do(ModalDialog_ProfileView::ShowPlayer(id, LoadoutPanelType::EventTheme, event->theme));
    else {
        XUICartelMembers::autoSelectSortCriteria = XUICartelMembers::SortCriteria::Custom;
        XUICartelMembers::autoSelectColumn = situation.IsRaid() ? "Event_RaidBoss" : "Event_KillCount";
        Do(ModalDialog_ProfileView::ShowCartel(id, true));
    }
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
    int highest = 0;
    while (highest + 1 < situation.GetStageCount() && situation.IsOpen(highest + 1))
        ++highest;
    return highest < std::ssize(elements.eventItemUIsOverview)
               ? elements.eventItemUIsOverview[static_cast<std::size_t>(highest)]->GetButton()->GetUI()
               : nullptr;
}

UIElement* MenuMode_EventMission::GetContinueButton() const
{
    return !isLoading && stage ? elements.buttonActionRight->GetButton()->GetUI() : nullptr;
}

#include "frontend/events/screen/MenuMode_EventMission.described.h"
