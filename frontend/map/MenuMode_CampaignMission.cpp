/*
 * Runs the mission screen in two states, the choice of a mission and the loading screen. Begin
 * picks the way in: a session that is already waiting goes straight to loading, a lesson key lets
 * a coroutine choose for the player, and otherwise the missions are shown. FetchMissions fills the
 * list and the strand, an index marks the place in that list, and the other methods ask
 * MakeMission for a fresh instance of the item there. A tap to play passes the weapon check and
 * the energy check, then stores the session before loading starts. The handles of these coroutines
 * let End stop them.
 */
#include "frontend/map/MenuMode_CampaignMission.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/MissionBuffs.h"
#include "core/EventManager.h"
#include "core/FlowAnalytics.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "frontend/armory/XUIPanelWeaponStat.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/map/RegionStrands.h"
#include "frontend/map/XUIPanelMapDetails_Campaign.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/map/XUIPanelMissionSelectMission.h"
#include "frontend/missionflow/MissionStories.h"
#include "frontend/tutorial/MissionAliases.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "timeline/TimelineController.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

const MenuModeRegistration<MenuMode_CampaignMission> registration(MenuModes::campaignMission);

constexpr std::string_view weaponEquipped = "WeaponManager_NewWeaponEquipped";
constexpr const char* loadoutType = "rifle"; ///< all missions of the campaign share its loadout

// A key counts as set as soon as its value isn't empty, whatever the value says: "0" or "false"
// would switch it on, too.
bool IsLessonKeySet(std::string_view key)
{
    return !LessonServices::lessonValue(key).empty();
}

/// Of the weapon that the mission asks for.
std::string GetWeaponType(const MissionInstance* mission)
{
    // A null mission, a mission without a spec and a spec without a type all fall back to "rifle",
    // so callers can pass MakeMission().get() without a test.
    const auto spec = mission ? mission->MinimumWeaponSpec() : nullptr;
    return spec && !spec->type.empty() ? spec->type : loadoutType;
}

} // namespace

std::vector<std::string> MenuMode_CampaignMission::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_CampaignMission.prefab"};
}

void MenuMode_CampaignMission::Awake()
{
    MenuMode::Awake();
    // A function and not a value: the request is built when the panel asks for it, so it names the
    // mission that is selected by then, or null if there is none.
    elements.loadoutSquadAndWeaponUI->getDemands =
        Bind(this, [](MenuMode_CampaignMission& self) { return ArmoryRequest{.mission = self.MakeMission()}; });
    imageLoaderBoss.Bind(elements.uiImageBoss, true);
    elements.buttonMissionPrev->WhenClicked(Bind(this, [](MenuMode_CampaignMission& self) { self.GoToNeighbour(-1); }));
    elements.buttonMissionNext->WhenClicked(Bind(this, [](MenuMode_CampaignMission& self) { self.GoToNeighbour(1); }));
    elements.buttonContinue->WhenClicked(Bind<&MenuMode_CampaignMission::OnClickContinue>(this));
    for (XUIPanelWeaponStat* row : elements.weaponCriteriaPanelList) {
        row->SetEventHandler(Bind<&MenuMode_CampaignMission::OnClickWeaponCriteria>(this));
        row->InstallEventHandlers();
    }
}

void MenuMode_CampaignMission::Begin(int prevMode)
{
    InitialiseMissionPerks(loadoutType);
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    EventManager::AddListener(weaponEquipped, Bind<&MenuMode_CampaignMission::OnWeaponEquipped>(this));
    // A waiting session wins over the lesson key. Play stores one here before it starts loading or
    // lets an intro be told, and a later Begin that finds it loads at once.
    if (MenuController::Instance()->gamePlayGameSession) {
        FlowAnalytics::LogAnalyticsEvent("showLoadingScreen", "");
        StartLoading();
    } else if (IsLessonKeySet("skipCampaignMission")) {
        // Kept in start, the same handle that the taps use, so a tap on the continue button or on
        // a weapon row does nothing while the lesson is choosing.
        start = StartCoroutine(SkipMissions());
    } else {
        ShowMissions();
    }
}

void MenuMode_CampaignMission::End(int nextMode)
{
    // Both coroutines stop before the panels and the list that they work on are cleared below.
    std::exchange(start, {}).Stop();
    std::exchange(load, {}).Stop();
    // Event and method must be the same as in Begin, or the listener would stay behind after the
    // visit.
    EventManager::RemoveListener(weaponEquipped, Bind<&MenuMode_CampaignMission::OnWeaponEquipped>(this));
    elements.loadoutCharactersUI->CleanUp();
    elements.loadoutPerksUI->CleanUp();
    elements.loadingScreenUI->CleanUp();
    imageLoaderBoss.CleanUp();
    // With an empty list MakeMission returns null whatever the index is, so no mission of this
    // visit can be had after it.
    carouselItems.clear();
    // Loading and SkipMissions both hide the strip, so it is shown again for the next screen.
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        strip->Show();
    MenuController::HideBackgroundImage();
    MenuMode::End(nextMode);
}

bool MenuMode_CampaignMission::CanBeginTransitionIn()
{
    return !elements.loadoutCharactersUI->IsLoading();
}

UIElement* MenuMode_CampaignMission::GetContinueButton() const
{
    return state == State::Missions && elements.buttonContinue ? elements.buttonContinue->GetUI() : nullptr;
}

UIElement* MenuMode_CampaignMission::GetWeaponButton() const
{
    return state == State::Missions && elements.loadoutSquadAndWeaponUI ? elements.loadoutSquadAndWeaponUI->buttonWeapon->GetUI() : nullptr;
}

void MenuMode_CampaignMission::Update()
{
    if (state != State::Missions)
        return;
    // Set anew in each frame, as the answer depends on the lesson and may change while the screen
    // is open.
    elements.buttonContinue->SetVisibility(IsPlayHiddenByLesson() ? Hidden : Visible);
    if (!timeOfNextWeaponPartUpgrade || timeOfNextWeaponPartUpgrade->IsInTheFuture())
        return;
    // Emptied before the mission is made. ShowWeaponCriteria looks up the next time itself, but
    // without a mission it isn't called, and a time in the past would then pass the test above in
    // every frame.
    timeOfNextWeaponPartUpgrade.reset();
    if (const auto mission = MakeMission())
        ShowWeaponCriteria(*mission);
}

// ---- Its states

void MenuMode_CampaignMission::ShowState(State value)
{
    // Of the two halves of the screen exactly one is active after this. SkipMissions doesn't come
    // through here, as it needs the Missions state with both halves off.
    state = value;
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Character);
    const bool isMissions = state == State::Missions;
    elements.uiElementMission->GetSceneObject().SetActive(isMissions);
    elements.loadingScreenUI->GetSceneObject().SetActive(!isMissions);
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->SetupView(MenuOverlay_TopStrip::View::Campaign, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
        strip->Show(isMissions);
        if (isMissions)
            strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"));
        else
            strip->HideBackButton();
    }
}

// The order matters: FetchMissions fills the list that the next two calls read, and FocusOnMission
// sets the index from which MakeMission takes the weapon type for the characters.
void MenuMode_CampaignMission::ShowMissions()
{
    ShowState(State::Missions);
    const int index = FetchMissions();
    ShowBossProgress();
    FocusOnMission(index);
    elements.loadoutCharactersUI->Populate(loadoutType, GetWeaponType(MakeMission().get()));
    elements.loadoutPerksUI->Populate(loadoutType);
}

Task<> MenuMode_CampaignMission::SkipMissions()
{
    // Set although nothing of it is visible. StartLoading changes it to Loading, and by that the
    // last test of this coroutine tells whether a mission has begun.
    state = State::Missions;
    elements.uiElementMission->GetSceneObject().SetActive(false);
    elements.loadingScreenUI->GetSceneObject().SetActive(false);
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        strip->Show(false);
    // The index is set directly, without FocusOnMission, so no sound plays and neither the panels
    // nor the stored selection change.
    selectedCarouselIndex = FetchMissions();
    while (MenuController::IsLeavingScreen()) // The player is still coming.
        co_await NextFrame{};

    const std::string weaponID = LessonServices::lessonValue("buyWeapon");
    // If the lesson names no weapon, or one without a card definition, he goes on to the mission
    // instead.
    if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID)) {
        MenuController::RemovePreviousMode(MenuModes::campaignMission); // From there he would only be sent back.
        MenuController::TransitionToMode(MenuModes::armory, ArmoryRequest{.focusOnWeapon = weaponID,
                                                                          .focusOnType = weapon->weaponType,
                                                                          .missionType = loadoutType,
                                                                          .mission = MakeMission()});
    } else if (const std::shared_ptr<MissionInstance> mission = MakeMission()) {
        // Awaited and not started on its own, so start keeps running through the checks and the
        // line below sees how they ended.
        co_await Continue(mission);
    }
    // Reached in the Missions state when a check has said no or there was no mission to make.
    // Without this he would be left with both halves of the screen switched off.
    if (state == State::Missions && !MenuController::IsLeavingScreen())
        ShowMissions(); // He lacks energy, or has thought better of it.
}

void MenuMode_CampaignMission::StartLoading()
{
    // ShowMissions populates the characters again if the loading fails.
    elements.loadoutCharactersUI->CleanUp();
    ShowState(State::Loading);
    load = StartCoroutine(Load());
}

Task<> MenuMode_CampaignMission::Load()
{
    // On failure the list is fetched anew, so the selected mission may be another one than before.
    if (!co_await LoadAndBegin(elements.loadingScreenUI))
        ShowMissions();
}

// ---- Which mission

int MenuMode_CampaignMission::FetchMissions()
{
    // The strand is that of the chosen mission, which is looked up as "setID:missionID". If it
    // belongs to none, the first pin of the region gives the strand, and without pins the ID stays
    // empty.
    const MissionSelection::TypeSetup selection = MissionSelection::GetSetup();
    const auto place = BossStrandHelper::GetBossStrandFromNonBossMissionID2(selection.setID + ":" + selection.missionID);
    const auto pins = RegionStrands::GetPins(*MissionSelection::regionID);
    strandID = place ? place->setID : pins.empty() ? "" : pins.front().setID;
    carouselItems = BossStrandHelper::GetBossStrand2(strandID, true);
    const auto campaign = MissionManager::Instance()->GetCampaign(*MissionSelection::regionID);
    // Outside the campaign's own boss missions the screen opens on the very mission that was
    // chosen. In that strand, or when no strand was found for the choice, the progress below
    // decides.
    if (place && strandID != campaign->bossMissions)
        return place->index;
    // Signed on purpose: an empty list gives -1, which the clamp below turns into 0. With 10
    // missions, 4 completed ones give index 4, the fifth mission, and 10 completed ones give 9,
    // the last.
    const int last = static_cast<int>(carouselItems.size()) - 1;
    return std::max(0, std::min(BossStrandHelper::GetCompletedMissionCount(carouselItems), last));
}

void MenuMode_CampaignMission::GoToNeighbour(int direction)
{
    const int index = selectedCarouselIndex + direction;
    // The range is tested before the item is read. A mission that isn't playable stops him as the
    // end of the list does, and so does the lesson key.
    if (index < 0 || index >= std::ssize(carouselItems) || !carouselItems[static_cast<std::size_t>(index)].isPlayable ||
        IsLessonKeySet("disableGlobeSpin"))
        return;
    FocusOnMission(index);
    // ShowMissions has populated the characters in full, so here only the weapon type is passed
    // on.
    elements.loadoutCharactersUI->PopulateForWeapon(GetWeaponType(MakeMission().get()));
}

void MenuMode_CampaignMission::FocusOnMission(int missionIndex)
{
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Menu_Scroll);
    // Must come before MakeMission, which reads this index.
    selectedCarouselIndex = missionIndex;
    const int count = static_cast<int>(carouselItems.size());
    const std::shared_ptr<MissionInstance> mission = MakeMission();
    const std::string weaponType = GetWeaponType(mission.get());
    elements.loadoutSquadAndWeaponUI->Populate(loadoutType, weaponType);
    elements.loadoutStatsUI->Populate(loadoutType, weaponType);
    for (const auto& [button, isThere] :
         {std::pair(elements.buttonMissionPrev, missionIndex > 0),
          std::pair(elements.buttonMissionNext,
                    missionIndex + 1 < count && carouselItems[static_cast<std::size_t>(missionIndex) + 1].isPlayable)}) {
        button->EnableButton(isThere);
        button->SetVisibility(IsLessonKeySet("hideOtherPlay") || IsLessonKeySet("skipMap") ? Hidden : Visible);
    }
    elements.missionPanel->GetSceneObject().SetActive(mission != nullptr);
    elements.buttonContinue->EnableButton(mission != nullptr);
    // A mission exists only if the index lies within the list, so past this line the item can be
    // read without another test.
    if (!mission)
        return;
    const CarouselItem& item = carouselItems[static_cast<std::size_t>(missionIndex)];
    // The screen may open on a mission that isn't playable yet. It is shown, but the stored choice
    // stays as it was.
    if (item.isPlayable) {
        MissionSelection::ChangeSetup().setID = item.setID;
        MissionSelection::ChangeSetup().missionID = item.missionID;
        XUIPanelMapDetails_Campaign::Remember(strandID, carouselItems, item.setID + ":" + item.missionID);
    }
    elements.uiTextBlockMissionName->SetText(item.title);
    elements.uiTextBlockMissionInfo->SetText(item.story.empty() ? item.objective : item.story);
    elements.missionPanel->Populate(missionIndex, count, *mission);
    ShowWeaponCriteria(*mission);
}

std::shared_ptr<MissionInstance> MenuMode_CampaignMission::MakeMission() const
{
    // Covers the empty list, too. A negative index isn't caught here: FetchMissions clamps its own
    // result and GoToNeighbour refuses to go below 0.
    if (selectedCarouselIndex >= std::ssize(carouselItems))
        return nullptr;
    const CarouselItem& item = carouselItems[static_cast<std::size_t>(selectedCarouselIndex)];
    // Faulty data show as std::invalid_argument from the constructor and become null, so the
    // callers have one case to test. Other exceptions pass through. Each call makes a new
    // instance, so callers share no state through it.
    try {
        return std::make_shared<MissionInstance>(item.regionID, item.setID, item.missionID);
    } catch (const std::invalid_argument&) {
        Log::Exception("A mission of the campaign");
        return nullptr;
    }
}

// ---- How far he has come

void MenuMode_CampaignMission::ShowBossProgress()
{
    const int count = static_cast<int>(carouselItems.size());
    const int completed = BossStrandHelper::GetCompletedMissionCount(carouselItems);
    // An empty strand counts as won, since 0 == 0. The stars ask for count > 0 as well, so in that
    // case both the stars and the progress are collapsed.
    const bool isWon = completed == count;
    elements.uiElementObjectiveStars->SetVisibility(isWon && count > 0 ? Visible : Collapsed);
    elements.uiElementBossProgress->SetVisibility(isWon ? Collapsed : Visible);
    // From here on back() is used, which needs at least one item. The last item is the boss.
    if (count == 0)
        return;
    const std::string& region = carouselItems.back().regionID;
    const bool wasSeen = lastSeenBossData->regionID == region && lastSeenBossData->strandID == strandID;
    // -1 stands for a strand that he didn't look at last. It equals no step in ShowSteps, so none
    // of them plays its "Intro".
    const int lastSeen = wasSeen ? lastSeenBossData->completedMissions : -1;
    *lastSeenBossData = {region, strandID, completed};
    // Only after the new count is stored, so that a won strand is remembered as well.
    if (isWon)
        return;
    const auto boss = MissionManager::Instance()->MissionData(region, carouselItems.back().setID, carouselItems.back().missionID);
    if (boss && !boss->storyBossImage.empty()) {
        imageLoaderBoss.LoadFromPath(boss->storyBossImage);
    } else {
        imageLoaderBoss.CleanUp();
        elements.uiImageBoss->SetVisibility(Collapsed);
    }
    ShowSteps(completed, lastSeen);
    // The boss itself isn't counted: with 10 missions and 6 completed, 10 - 1 - 6 = 3 are left
    // before it, and with 9 completed it is 0 and the boss shows as unlocked. The singular text is
    // for exactly 1.
    const int remaining = count - 1 - completed;
    elements.uiElementBossLocked->SetVisibility(remaining > 0 ? Visible : Collapsed);
    elements.uiElementBossUnlocked->SetVisibility(remaining > 0 ? Collapsed : Visible);
    elements.uiTextBlockBossProgress->SetText(
        TextManager::Msg(remaining == 1 ? "TX_MISSION_BossProgress_UnlockValue" : "TX_MISSION_BossProgress_UnlockValuePlural",
                         {{"<VALUE>", FormatNumber(remaining)}}));
}

void MenuMode_CampaignMission::ShowSteps(int completed, int lastSeen)
{
    UIGrid& grid = *elements.uiGridBossProgress;
    // Needs a list that isn't empty, as the unsigned size would wrap around at 0. ShowBossProgress
    // returns before this call in that case.
    const std::size_t count = carouselItems.size() - 1;
    // A failed loading calls ShowMissions again in the same visit, so steps may be left from the
    // earlier call.
    for (const Transform* step : grid.GetTransform().GetChildren())
        World::Destroy(&step->GetSceneObject());
    grid.SetColumnDefinitions(std::vector<UIGridColumn>(count));
    for (int i = 0; i < static_cast<int>(count); ++i) {
        SceneObject& step = World::Instantiate(i < completed ? *elements.prefabBossProgressFilled : *elements.prefabBossProgressBlank);
        step.RequireComponent<UIElement>().SetColumn(static_cast<std::uint16_t>(i));
        grid.AddChild(&step.RequireComponent<UIElement>());
        // Only a single win since the last look is celebrated: from 3 to 4 completed missions,
        // step 3 plays "Intro" and the others "Loop". From 3 to 5 they all play "Loop".
        const bool isNew = i == lastSeen && completed == lastSeen + 1;
        step.RequireComponent<TimelineController>().PlayRange(isNew ? "Intro" : "Loop");
    }
}

// ---- What his weapon lacks

void MenuMode_CampaignMission::ShowWeaponCriteria(const MissionInstance& mission)
{
    // Set before any return below, so Update comes back here when the next part is done even if
    // nothing is shown now.
    timeOfNextWeaponPartUpgrade = FindNextPartUpgrade();
    const std::string type = mission.MissionType();
    // Two lists with different uses: lacking decides which notice appears and fills its rows,
    // while required, built from the minimum spec alone, decides what the button says.
    const CriteriaRows lacking = BuildCriteriaPanelData(&mission, type);
    CriteriaRows required;
    BuildCriteriaPanelData(mission.MinimumWeaponSpec().get(), CriteriaPanelData::State::Required, required, type);
    const auto isZone = [](const CriteriaPanelData& row) { return row.statID == WeaponStatID::Zone; };
    const std::string weaponType = mission.MinimumWeaponType();
    // Only a mission that asks for a certain type can find him without such a weapon.
    const bool hasNone = !weaponType.empty() && GetEquippedLocalWeaponByType(type, weaponType).empty();
    const bool needsAnother = hasNone || std::ranges::any_of(lacking, isZone);
    // Chosen before the rows can be hidden, so the button tells what is needed even when a lesson
    // hides the criteria. Nothing required gives "Next", a missing type or a Zone row gives "Get",
    // and anything else gives "Upgrade".
    elements.buttonContinue->SetText(TextManager::Msg(required.empty()                                   ? "TX_MISSIONINTRO_Button_Next"
                                                      : hasNone || std::ranges::any_of(required, isZone) ? "TX_GENERIC_GET"
                                                                                                         : "TX_GENERIC_UPGRADE"));
    const bool isShown = !lacking.empty() && !IsLessonKeySet("hideCriteria");
    // At most one of the two notices is visible: the zone notice if he needs another weapon, the
    // rows if this one can be mended.
    elements.uiElementZoneCriteria->SetVisibility(isShown && needsAnother ? Visible : Collapsed);
    elements.uiElementWeaponCriteria->SetVisibility(isShown && !needsAnother ? Visible : Collapsed);
    if (!isShown)
        return;
    XUIAudioHelper::Play(XUIAudioHelper::SFX::RequirementNotMet);
    // Counted from 1 for the player: a region with the number 2 is shown as 3.
    const int region = MissionManager::Instance()->RegionIDToNum(mission.regionHash) + 1;
    if (needsAnother) {
        elements.uiTextBlockZoneCriteria->SetText(
            hasNone ? TextManager::Msg("TX_WeaponType_" + weaponType)
                    : TextManager::Msg("TX_MISSION_Region_ShortSingle", {{"<MIN>", FormatNumber(region)}}));
        return;
    }
    // Filled from the back: rows A, B, C, D on three panels show D, C, B, and A is left out.
    // Panels without a row collapse.
    auto row = lacking.rbegin();
    for (XUIPanelWeaponStat* panel : elements.weaponCriteriaPanelList) {
        if (row == lacking.rend())
            panel->Collapse();
        else
            panel->Show(*row++, region, "", nullptr);
    }
}

/// Such as by the dialog that has found the other one too weak.
void MenuMode_CampaignMission::OnWeaponEquipped(Component* /*source*/, EventArguments* /*arguments*/)
{
    if (const auto mission = state == State::Missions ? MakeMission() : nullptr)
        ShowWeaponCriteria(*mission);
}

void MenuMode_CampaignMission::OnClickWeaponCriteria(XUIPanelWeaponStat& row)
{
    // One way to a mission at a time: while start runs, the tap is dropped.
    const std::shared_ptr<MissionInstance> mission = start.IsRunning() ? nullptr : MakeMission();
    if (mission)
        start = StartCoroutine(Improve(mission, row.GetCriteria().statID));
}

// Holds its own pointer to the mission, so the instance lives through the waits even if another
// one is selected meanwhile.
Task<> MenuMode_CampaignMission::Improve(std::shared_ptr<MissionInstance> mission, WeaponStatID stat)
{
    if (co_await ImproveWeapon({.missionType = mission->MissionType(),
                                .required = mission->MinimumWeaponSpec(),
                                .recommended = mission->RecommendedWeaponSpec(),
                                .hintStat = stat,
                                .mission = mission}))
        co_await Play(mission);
}

// ---- Playing it

void MenuMode_CampaignMission::OnClickContinue()
{
    // The lesson hears of each tap, even of one that is dropped below because start is still
    // running.
    LessonServices::lessonEventHappened->Broadcast("lessonEventHappened", "playRifle6", "tapPlay");
    const std::shared_ptr<MissionInstance> mission = start.IsRunning() ? nullptr : MakeMission();
    if (mission)
        start = StartCoroutine(Continue(mission));
}

Task<> MenuMode_CampaignMission::Continue(std::shared_ptr<MissionInstance> mission)
{
    // A no ends the coroutine and leaves him on the screen; SkipMissions then shows the missions.
    if (co_await CheckWeapons({.missionType = mission->MissionType(), .required = mission->MinimumWeaponSpec(), .mission = mission}))
        co_await Play(mission);
}

Task<> MenuMode_CampaignMission::Play(std::shared_ptr<MissionInstance> mission)
{
    // Energy comes first: without it no lesson is told of a choice and no session is stored.
    if (!co_await ShopServices::getEnergy(mission->MissionType(), mission->GetMissionData()->costsb))
        co_return;
    LessonServices::missionChosen->Broadcast("missionChosen", mission->missionHash, mission->stageHash);
    // Stored before the intro as well as before the loading. If an intro is told, this coroutine
    // ends and the session waits in MenuController for a Begin that finds it.
    MenuController::Instance()->gamePlayGameSession = MakeMissionSession(*mission);
    if (MissionStories::TellIntro(*mission, MissionStories::Teller::Bosses))
        co_return;
    FlowAnalytics::LogAnalyticsEvent("startTransitionToLoadingScreen", "");
    // Loading runs in its own handle, so start ends here, and after a failed loading his taps
    // count again.
    StartLoading();
}

#include "frontend/map/MenuMode_CampaignMission.described.h"
