/*
 * Runs a visit to the map, from the region and its pins to the details that slide in beside them,
 * or to the loading screen if a session is waiting. Update drives it: it places the pins, slides
 * in details that wait for their pin, and holds back announcements, events and rewards until the
 * transition is over and the map has settled. A fader, a running announcement and the state decide
 * together what counts as settled. Coroutines started through DuringVisit are collected in one
 * list, which End stops before it takes the map down.
 */
#include "frontend/map/MenuMode_Map.h"

#include "analytics/AnalyticsDataManager.h"
#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/MissionBuffs.h"
#include "core/FlowAnalytics.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/Sound.h"
#include "flow/LessonServices.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/map/LoadedModel.h"
#include "frontend/map/MapPanels.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/map/XUIMapPin.h"
#include "frontend/map/XUIPanelMapDetails_Campaign.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/map/XUIPanelMissionSelectRegionLocked.h"
#include "frontend/map/XUITouchController.h"
#include "frontend/missionflow/GameRating.h"
#include "frontend/missionflow/XUIRegionEnd.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/tutorial/MissionAliases.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "platform/NotificationConsent.h"
#include "player/CardStore.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/ZubVantorSocialUserMonitor.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

const MenuModeRegistration<MenuMode_Map> registration(MenuModes::map);

/// The mission that the player has chosen is a boss whom he meets in a match.
bool IsBossMatchChosen()
{
    const std::string& region = *MissionSelection::regionID;
    const MissionSelection::TypeSetup chosen = MissionSelection::GetSetup();
    // The alias is tested first, so the mission data are only looked up for missions that have
    // one. Without data the answer is no.
    if (!IsMissionAliased(region, chosen.setID, chosen.missionID))
        return false;
    const auto data = MissionManager::Instance()->MissionData(region, chosen.setID, chosen.missionID);
    return data && data->resolvedMissionType == MissionWords::bossMissionType;
}

/// Those that he has missed at the end of a region. Whatever else he is told comes first. If that leads him away, he sees them on his next
/// visit.
Task<> CollectStarRewards()
{
    // All three are tested again in each frame, so a dialog that follows right after another is
    // waited for as well.
    while (UIRoot::IsModalActive() || UIHelper::IsWaitingForServer() || MenuController::IsLeavingScreen())
        co_await NextFrame{};
    co_await XUIRegionEnd::CollectMissed();
}

} // namespace

MenuMode_Map* MenuMode_Map::GetInstance()
{
    return MenuController::RawLogicMode<MenuMode_Map>();
}

std::vector<std::string> MenuMode_Map::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_Map.prefab"};
}

void MenuMode_Map::Awake()
{
    MenuMode::Awake();
    elements.buttonMissionRegionPrev->WhenClicked(Bind(this, [](MenuMode_Map& self) { self.GoToNeighbour(-1); }));
    elements.buttonMissionRegionNext->WhenClicked(Bind(this, [](MenuMode_Map& self) { self.GoToNeighbour(1); }));
    elements.buttonDownloadRegionData->downloadBar->uiImageProgressBar = elements.uiImageRegionComing; // Its colours come from the left.
    regionPicture.Bind({elements.uiImageRegionAway, elements.uiImageRegionComing}, true);
    elements.buttonGround->WhenClicked(Bind(this, [](MenuMode_Map& self) { self.HideDetails(); }));
    elements.buttonCustomise->WhenClicked(Bind<&MenuMode_Map::OpenLoadout>(this));
}

void MenuMode_Map::Begin(int prevMode)
{
    InitialiseMissionPerks("rifle");
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::HideBackgroundImage();
    Sound::Play("Hud/DisplayMissionScreen");
    // At once, without a slide, so that the new visit doesn't begin with details half open from an
    // earlier one.
    HideDetails(true);
    // With hasSettled false, the first settled frame of this visit counts as his arrival in
    // DoWhatIsDue.
    hasLookedForLesson = hasSettled = false;
    isBackFromArmory = static_cast<MenuModes>(prevMode) == MenuModes::armory;
    if (MenuController::Instance()->gamePlayGameSession) {
        FlowAnalytics::LogAnalyticsEvent("showLoadingScreen", "");
        StartLoading();
    } else {
        ShowMissions();
    }
    // A boot may have led to a mission or an offer first. The server only hears of it if something has changed.
    World::StartTask([]() -> Task<> { co_await NotificationConsent::DoPostBootEnableNotifications(); }());
    constexpr float signInDelay = 2; // in seconds
    if (ZubVantorSocialUserMonitor::CanTryStartSocialLogin())
        ZubVantorSocialUserMonitor::Instance()->TryStartSocialLogin(signInDelay);
}

// Also false while the fader is still visible, which ShowMissions sets to 1 before it selects a
// region.
bool MenuMode_Map::IsSettled() const
{
    return state == State::Missions && faderAlpha <= 0 && !announcement.IsRunning();
}

std::string_view MenuMode_Map::GetTutorialState() const
{
    // The order of the tests is the order of precedence: nothing before the map has settled, then
    // the open foldout, then a chosen boss match, and the shown details last.
    if (!IsSettled())
        return "";
    if (MenuOverlay_SocialFoldout::IsOpen()) {
        const bool isJoining = !LessonServices::lessonValue("joinClan").empty();
        return isJoining && MenuOverlay_SocialFoldout::GetPage() == SocialPage::Cartel ? "cartelView" : "sideTab";
    }
    if (IsBossMatchChosen())
        return "missionDetailsPlayBossPVP";
    // What a lesson says of matches, the arena or events on the map holds for their details, too.
    return CastTo<XUIPanelMapDetails_Campaign>(GetShownDetails()) ? "missionDetails3" : "missionMap";
}

void MenuMode_Map::End(int nextMode)
{
    // The tasks stop first, as they may work on the details, the region and the model that go
    // next.
    for (const TaskHandle& task : std::exchange(visitTasks, {}))
        task.Stop();
    HideDetails(true);
    HideRegion();
    model = nullptr;
    elements.mapColumn->CleanUp();
    elements.loadingScreenUI->CleanUp();
    elements.buttonCustomise->GetNotifyIcon()->RemoveCardTracking();
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        strip->Show();
    MenuMode::End(nextMode);
}

TaskHandle MenuMode_Map::DuringVisit(Task<> task)
{
    // Finished tasks are dropped at each call, so the list doesn't grow over a long visit. The
    // caller gets a handle of its own, while the one in the list is for End.
    std::erase_if(visitTasks, [](const TaskHandle& earlier) { return !earlier.IsRunning(); });
    return visitTasks.emplace_back(StartCoroutine(std::move(task)));
}

void MenuMode_Map::Update()
{
    if (state != State::Missions)
        return;
    elements.mapColumn->DoUpdate();
    PlacePins();
    // ShowDetails has prepared these details but left them closed, as their pin wasn't there yet.
    // Clearing awaitedPin makes them slide in once only.
    if (awaitedPin && awaitedPin->HasAppeared()) {
        awaitedPin = nullptr;
        SlideDetails(1);
    }
    if (shownDetails)
        shownDetails->DoUpdate();
    if (UIElement* button = GetContinueButton())
        button->SetVisibility(IsPlayHiddenByLesson() ? Hidden : Visible);
    // Nothing below may start while the screen is coming or going.
    if (TransitionInActive() || MenuController::IsLeavingScreen())
        return;
    // The running announcement keeps a second one from starting in the next frame. It also makes
    // IsSettled false, so whatever else is due waits until it has ended.
    if (MissionManager::Instance()->newRegion && !announcement.IsRunning())
        announcement = DuringVisit(AnnounceNewRegion());
    if (IsSettled())
        DoWhatIsDue();
}

void MenuMode_Map::DoWhatIsDue()
{
    TutorialManager& lessons = *TutorialManager::Instance();
    if (lessons.GetActiveTutorialID() == "starBar") // The map has no such bar to show him.
        lessons.ConsumeAndClear("starBar");
    // True in the first settled frame after Begin and false from then on.
    const bool isArriving = !std::exchange(hasSettled, true);
    // Taken out of the request, so the event opens once. Only one of the three branches runs, and
    // the arrival is used up by then: if an event opens, the rating and the missed rewards wait
    // for another visit.
    if (const auto type = std::exchange(MenuController::RequestOf<MapRequest>().startEvent, {}))
        DuringVisit(OpenEvent(LeaderboardManager::Instance()->GetActiveEvent(*type)));
    else if (auto question = isArriving ? GameRating::Prepare() : std::nullopt)
        MenuController::TransitionToMode(MenuModes::storyBoard, *std::move(question));
    else if (isArriving)
        DuringVisit(CollectStarRewards());
}

/// Only when the view has changed: the pins stand still otherwise.
void MenuMode_Map::PlacePins()
{
    const Size size = elements.pinCanvas->RequireComponent<UIElement>().GetRenderSize();
    // Stores the new size and compares the old one in a single step. While the size stays the
    // same, camera and pins are left alone, and only DoUpdate runs for each pin.
    const bool arePlaced = std::exchange(pinsPlacedFor, size) == size;
    if (!arePlaced)
        elements.touchController->UpdateMapCamera(*elements.mapCamera, lookAt);
    // The pins grow with the height of the camera: a camHeight of 0 gives 1, 0.5 gives 1.15 and 1
    // gives 1.3.
    const float scale = 1 + 0.3f * elements.touchController->camHeight;
    for (const StrandPin& each : strandPins) {
        if (!arePlaced)
            each.pin->Follow(*elements.mapCamera, scale);
        each.pin->DoUpdate();
    }
}

// ---- Its states

void MenuMode_Map::ShowState(State value)
{
    // The map and its touch control are switched together, so a loading screen can't be dragged.
    state = value;
    const bool isMap = state == State::Missions;
    elements.uiElementMission->GetSceneObject().SetActive(isMap);
    elements.touchController->GetSceneObject().SetActive(isMap);
    elements.loadingScreenUI->GetSceneObject().SetActive(!isMap);
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->HideBackButton();
        strip->SetupView(MenuOverlay_TopStrip::View::Overview, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
        strip->Show(isMap);
    }
}

void MenuMode_Map::ShowMissions()
{
    ShowState(State::Missions);
    const auto isSet = [](const char* key) { return !LessonServices::lessonValue(key).empty(); };
    ShowCustomiseButton();
    if (!isSet("hideNotifications"))
        elements.buttonCustomise->GetNotifyIcon()->TrackCards(std::string(MissionWords::storyMissionType),
                                                              std::string(CardStore::PerkCardType), std::string(CardStore::SquadCardType));
    // A fade that still runs would go on changing the alpha, so it is cancelled before the fader
    // is set. The region is selected only then, behind the fader.
    fade.Cancel();
    SetFader(1);
    SelectRegion(GetStartRegion());
}

void MenuMode_Map::ShowCustomiseButton()
{
    // Reads shownDetails, so ShowDetails and HideDetails call this only after they have changed
    // it.
    const bool isHidden = shownDetails || !LessonServices::lessonValue("hidePerksAndGear").empty(); // The details lie above it.
    elements.buttonCustomise->SetVisibility(isHidden ? Collapsed : Visible);
}

void MenuMode_Map::StartLoading()
{
    // Stopped first, or a change of region under way could bring up a region again after
    // HideRegion.
    regionChange.Stop();
    HideDetails(true);
    HideRegion();
    ShowState(State::Loading);
    DuringVisit(Load());
}

Task<> MenuMode_Map::Load()
{
    // A failed loading leads back to the map, which selects its start region anew.
    if (!co_await LoadAndBegin(elements.loadingScreenUI))
        ShowMissions();
}

void MenuMode_Map::OpenLoadout()
{
    BuffManager::Instance()->RegisterMissionType(std::string(MissionWords::storyMissionType), false);
    MenuController::TransitionToMode(MenuModes::loadout);
}

// ---- Details

void MenuMode_Map::ShowDetails(XUIMapDetails& details, const Opener& opener)
{
    RememberPlace(opener.pin);
    // Emptied as it is read, so only the first details opened after a download are logged. An
    // opener without a pin is logged by its name.
    if (const std::string region = std::exchange(regionDownloaded, ""); !region.empty())
        AnalyticsDataManager::Instance()->LogPinTouchAfterRegionDownload(region, opener.pin.empty() ? opener.name : opener.pin);
    // Details that are opened again by another opener are kept; only a different panel is cleaned
    // up.
    if (shownDetails && shownDetails != &details)
        shownDetails->CleanUp();
    shownDetails = &details;
    lastPanel = opener.miniPanel ? opener.miniPanel->GetPinName() : "";
    for (const auto* each : elements.uiElementMissionFoldout->GetSceneObject().GetComponentsInChildren<XUIMapDetails>(true))
        each->GetSceneObject().RequireComponent<UIElement>().SetVisibility(each == &details ? Visible : Collapsed);
    for (const StrandPin& each : strandPins)
        each.pin->ShowHighlighted(each.setID == opener.pin);
    elements.mapColumn->Highlight(opener.miniPanel);
    ShowCustomiseButton();
    const auto pin = std::ranges::find(strandPins, opener.pin, &StrandPin::setID);
    // If the pin is still to appear, Update slides the details in later. An opener whose pin isn't
    // on the map has nothing to wait for, and they slide in now.
    awaitedPin = pin != strandPins.end() && !pin->pin->HasAppeared() ? pin->pin : nullptr;
    if (!awaitedPin)
        SlideDetails(1);
}

void MenuMode_Map::HideDetails(bool immediate)
{
    for (const StrandPin& each : strandPins)
        each.pin->ShowHighlighted(false);
    elements.mapColumn->Highlight(nullptr);
    awaitedPin = nullptr;
    // Cleared before the clean-up, and before ShowCustomiseButton, which would otherwise keep the
    // button collapsed.
    if (XUIMapDetails* details = std::exchange(shownDetails, nullptr))
        details->CleanUp();
    ShowCustomiseButton();
    // SlideDetails starts a tween only if the part differs from its target, so with 0 already set
    // it just places everything.
    if (immediate)
        detailsPart = 0;
    SlideDetails(0);
}

void MenuMode_Map::SlideDetails(float part)
{
    constexpr float duration = 0.15f;

    // Captures nothing and takes the screen as a parameter, so the same function serves for the
    // direct call and for each step of the tween.
    const auto place = [](MenuMode_Map& self, float shown) {
        constexpr float width = 480, hidden = 500; // In layout units.
        self.detailsPart = shown;
        // At 0 the details stand 500 units aside, more than their width of 480, at 0.5 they are
        // 250 away, and at 1 they are in place. The region bar then stands 240 to the left, and
        // the news keep a margin of 480.
        self.elements.uiElementMissionFoldout->SetOffset({hidden * (1 - shown), 0});
        self.elements.uiElementMissionFoldout->SetVisibility(shown > 0 ? Visible : Hidden);
        self.elements.uiElementRegionBar->SetOffset({-width / 2 * shown, 0}); // In the middle of what is left of the map.
        self.elements.uiElementNews->SetMargin({.right = static_cast<int>(width * shown)});
        for (Component* notice : std::initializer_list<Component*>{self.elements.regionLockedUI, self.elements.uiElementDownloadRegionData})
            notice->GetSceneObject().SetActive(shown == 0); // There is no room for both.
    };
    // Only one slide may move the parts. The next one starts from where the last one stopped:
    // closed at 0.4, the details go from 0.4 to 0, still in 0.15 seconds.
    detailsSlide.Cancel();
    place(*this, detailsPart);
    if (part != detailsPart)
        detailsSlide = Tween::Start<float>(
            elements.uiElementMissionFoldout->GetSceneObject(),
            {.from = detailsPart, .to = part, .duration = duration, .ease = Ease::InOutCubic, .step = Bind(this, place)});
}

#include "frontend/map/MenuMode_Map.described.h"
