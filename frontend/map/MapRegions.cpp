// The regions of MenuMode_Map.
#include "analytics/AnalyticsDataManager.h"
#include "content/ContentApplySession.h"
#include "core/EventManager.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/platform/Preferences.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "frontend/map/LoadedModel.h"
#include "frontend/map/LockedType.h"
#include "frontend/map/MapPanels.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/map/RegionStrands.h"
#include "frontend/map/XUIMapPin.h"
#include "frontend/map/XUIMapPinHQ.h"
#include "frontend/map/XUIPanelMapDetails_Campaign.h"
#include "frontend/map/XUIPanelMissionSelectRegionLocked.h"
#include "frontend/map/XUITouchController.h"
#include "frontend/missionflow/ModalDialog_NewRegionUnlocked.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/play/MissionInstance.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr std::string_view regionKey = "rifle"; ///< under which MissionManager keeps where the player was

/// Whether the player may enter it.
bool IsOpen(std::string_view region)
{
    // Both limits count: with region 3 unlocked but 2 as the highest playable one, 3 stays closed.
    // A region without a campaign is closed too.
    const auto campaign = MissionManager::Instance()->GetCampaign(region);
    return campaign && campaign->region <= ProfileManager::Instance()->MaxUnlockedRegion() &&
           campaign->region <= MetaConstsManager::metaConsts->uiMissionMaxPlayableRegion;
}

/// That of the region's first mission, which tells what there is to download. Null if there is none.
std::shared_ptr<GameSession> MakeSession(const std::string& region)
{
    const RegionMissions* missions = MissionManager::Instance()->GetRegionMissions(region);
    if (!missions || missions->missions.empty())
        return nullptr;
    const MetaMissionData& first = *missions->missions.front();
    try {
        // An invalid_argument thrown here is treated like a region without missions, so callers
        // have just null to check for.
        return std::make_shared<GameSession>(MissionInstance(region, first.UID, first.missionID));
    } catch (const std::invalid_argument&) {
        Log::Exception("MapRegions");
        return nullptr;
    }
}

/// The path of the first one that its missions have: matches and hunts, which may come first, have none. Empty if there is none.
std::string FindPicture(const std::string& region)
{
    // Path and name are joined as they stand, with no separator put between them.
    if (const RegionMissions* missions = MissionManager::Instance()->GetRegionMissions(region))
        for (const auto& mission : missions->missions)
            if (!mission->cardIcon.empty())
                return mission->cardIconPath + mission->cardIcon;
    return "";
}

bool IsContentThere(const std::string& region)
{
    // A region for which no session can be made counts as not there. LoadRegion therefore checks
    // for the session first, or it would offer a download that has nothing to load.
    const auto session = MakeSession(region);
    return session && !session->ContentUpdateRequired();
}

/// Once it's 1, the player has seen how that pin appeared in the region with that place on the map.
std::string GetRevealKey(std::ptrdiff_t region, CampaignPinType type)
{
    // The type's value is the index, so the names must keep the order of the enum. The number is
    // the region's place in regionIDs, not its ID: place 2 and value 1 give
    // "Region2BossRevealShown_Cash".
    constexpr std::array names{"Boss", "Cash", "Generic"};
    return fmt::format("Region{}BossRevealShown_{}", region, names[static_cast<std::size_t>(type)]);
}

/// As long as the player can't enter a region, none of its pins can appear.
bool HasHiddenPins(const std::string& region, std::ptrdiff_t index)
{
    // A key that was never written reads as 0 and so counts as hidden. That includes pins that are
    // still locked, as RevealPins doesn't write their keys.
    return IsOpen(region) && std::ranges::any_of(RegionStrands::GetPins(region), [index](const BossStrandHelper::Pin& pin) {
               return PlayerPrefsHelper::ReadInt(GetRevealKey(index, pin.type), 0) == 0;
           });
}

} // namespace

// ---- Which one

std::ptrdiff_t MenuMode_Map::GetIndex(std::string_view region) const
{
    // For an unknown region this is the size of regionIDs, not -1. Callers have to compare with
    // that before they use it as an index.
    return std::ranges::find(regionIDs, region) - regionIDs.begin();
}

// Besides choosing, it fills regionIDs, on which GetIndex, the arrows and the reveal keys rest. It
// has to run before any of them is used.
std::string MenuMode_Map::GetStartRegion()
{
    MissionManager& missions = *MissionManager::Instance();
    const std::vector<std::string>& shown = MetaConstsManager::metaConsts->uiMissionSelectVisibleCampaignRegionsForDisplayONLY;
    regionIDs = missions.RegionIDs();
    // An empty list in the tuning means no restriction: then all regions stay.
    std::erase_if(regionIDs, [&](const std::string& region) { return !shown.empty() && std::ranges::find(shown, region) == shown.end(); });

    const auto newest = std::ranges::find_if(regionIDs, [&](const std::string& region) {
        return missions.RegionIDToNum(region) == ProfileManager::Instance()->MaxUnlockedRegion();
    });
    const bool isNew = missions.newRegion.has_value();
    // The newest region wins if it's still to be announced, or if pins have yet to appear in it.
    // The latter counts only with its content there, so that the player isn't led to a download
    // just for that.
    if (newest != regionIDs.end() && (isNew || (IsContentThere(*newest) && HasHiddenPins(*newest, newest - regionIDs.begin()))))
        return *newest;
    const std::string last = missions.ProfileRegion(regionKey);
    // The remembered region may no longer be among the shown ones: then the last of these is
    // taken. Without any regions the remembered one is returned unchecked, as back() needs an
    // element.
    return regionIDs.empty() || GetIndex(last) < std::ssize(regionIDs) ? last : regionIDs.back();
}

void MenuMode_Map::SelectRegion(const std::string& region)
{
    // The run before has to end first: two at once would both fill strandPins and work the same
    // fader.
    regionChange.Stop();
    regionChange = DuringVisit(ShowRegion(region));
}

void MenuMode_Map::GoToNeighbour(int direction)
{
    // Steps beyond either end do nothing. If the current region isn't in the list, its index is
    // the size: with 5 regions, a direction of -1 then leads to 4, the last one.
    const std::ptrdiff_t index = GetIndex(*MissionSelection::regionID) + direction;
    if (index >= 0 && index < std::ssize(regionIDs))
        DuringVisit(ChangeRegion(regionIDs[static_cast<std::size_t>(index)]));
}

Task<> MenuMode_Map::ChangeRegion(std::string region)
{
    // Comes before anything is touched: if the download isn't to be stopped, region, arrows and
    // details stay as they are.
    if (!co_await TryCancelDownload())
        co_return;
    // A ShowRegion still under way would turn the arrows on again and uncover the map while this
    // one covers it.
    regionChange.Stop();
    EnableArrows(false);
    HideDetails();
    co_await Fade(1);
    // The fade takes several frames, in which the menu may have gone to another state. Then no
    // region is to be shown.
    if (state == State::Missions)
        SelectRegion(region);
}

Task<> MenuMode_Map::AnnounceNewRegion()
{
    MissionManager& missions = *MissionManager::Instance();
    // The number must be set when this is called. Taking it leaves newRegion empty, so the region
    // is announced once, and GetStartRegion no longer sees it as new afterwards.
    const std::int32_t number = *std::exchange(missions.newRegion, {});
    const std::vector<std::string> all = missions.RegionIDs();
    const auto found = std::ranges::find_if(all, [&](const std::string& region) { return missions.RegionIDToNum(region) == number; });
    if (found == all.end())
        co_return;
    // The dialog gets the place among all regions, not that in regionIDs, from which some may have
    // been taken out.
    co_await ModalDialog_NewRegionUnlocked::Tell(found - all.begin());
    AnalyticsDataManager::Instance()->LogShowNewRegionUnlocked(*found);
    // If the new region is already on the screen but was shown as locked, it has to be filled
    // again. If it was shown open, there is nothing to change.
    const bool wasClosed = elements.regionLockedUI->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == Visible;
    if (GetIndex(*found) < std::ssize(regionIDs) && (*MissionSelection::regionID != *found || wasClosed))
        co_await ChangeRegion(*found);
}

// ---- What it shows

Task<> MenuMode_Map::ShowRegion(std::string region)
{
    HideDetails(); // The cover takes no touches: a pin of the region before may have opened them again.
    HideRegion();
    // The ID is stored before anything else is filled, as EnableArrows, SetupPins and RevealPins
    // read it from there. Coming back to the same region gives false, by which OpenFirstDetails
    // may reopen the last panel.
    const bool isNew = std::exchange(*MissionSelection::regionID, region) != region;
    ShowRegionInfo(region);
    try {
        co_await FillRegion(region, isNew);
    } catch (const std::exception&) {
        Log::Exception(region); // The player can go to another one.
    }
    EnableArrows(true);
    // Both what follows for a lesson, which may go to another mode, and the uncovering of the map
    // wait until the menu's own transition is over.
    while (TransitionInActive())
        co_await NextFrame{};
    if (!SkipForLesson()) // Otherwise the map stays covered.
        co_await Fade(0);
}

// True means that a transition to another mode has been started, so the caller must not uncover
// the map.
bool MenuMode_Map::SkipForLesson() const
{
    if (LessonServices::lessonValue("skipMap").empty())
        return false;
    // A weapon to buy goes before the mission: as long as the lesson names one, this part either
    // leads to the armory or leaves the player on the map.
    if (std::string weapon = LessonServices::lessonValue("buyWeapon"); !weapon.empty()) {
        if (isBackFromArmory)
            return false; // He may lack the money for it.
        MenuController::TransitionToMode(MenuModes::armory, ArmoryRequest{.focusOnWeapon = std::move(weapon),
                                                                          .focusOnType = "rifle",
                                                                          .focusOnStat = WeaponStatID::Damage,
                                                                          .missionType = "rifle",
                                                                          .mission = TutorialManager::Instance()->MakeActiveMission()});
        return true;
    }
    // If the lesson's mission can't be prepared, the player stays on the map and it's uncovered as
    // usual.
    if (!LessonServices::prepareLessonMission())
        return false;
    MenuController::TransitionToMode(MenuModes::inGame);
    return true;
}

Task<> MenuMode_Map::FillRegion(std::string region, bool isNew)
{
    if (!IsOpen(region)) {
        model = nullptr; // It was another region's.
        elements.uiElementBackground->SetVisibility(Visible);
        MissionSelection::ClearTypeSelection();
        elements.regionLockedUI->Show(region, static_cast<int>(GetIndex(region)));
        EventManager::BroadcastEvent("Graph_MissionSelect_ShowPanel");
        EventManager::BroadcastEvent("Graph_MissionSelect_ShowRegionLocked");
        co_return;
    }
    // Stored before the loading, so a region whose download is given up is still the one
    // remembered. Closed regions don't get this far and leave the old entry alone.
    MissionManager::WriteProfileMission(regionKey, region);
    if (!co_await LoadRegion(region))
        co_return;
    // LoadRegion has returned true, so there is a model, in which SetupPins looks up the places.
    // RevealPins and RememberPlace go through the pins made here and so have to come later.
    SetupPins();
    if (LessonServices::lessonValue("skipMap").empty()) // Otherwise he wouldn't see them appear.
        RevealPins();
    elements.mapColumn->Populate();
    OpenFirstDetails(isNew);
}

void MenuMode_Map::OpenFirstDetails(bool isNewRegion)
{
    // The lesson's panel goes first, then, in a region that was already shown, the panel opened
    // last. If neither opens, or the lesson wants the details closed, the campaign's details
    // decide what to do.
    const std::string focus = LessonServices::lessonValue("mapFocus");
    const std::string panel = !focus.empty() ? focus : isNewRegion ? "" : *lastPanel;
    if (!LessonServices::lessonValue("closeMissionDetails").empty() || !OpenPanel(panel))
        elements.campaignDetails->OpenFirst(isNewRegion);
    if (focus.empty()) // A lesson may also name a pin only for the camera.
        RememberPlace(RegionStrands::FindByName(LessonServices::lessonValue("selectMissionType")));
}

bool MenuMode_Map::OpenPanel(std::string_view name) const
{
    const std::vector<Ref<XUIMapMiniPanel>>& panels = elements.mapColumn->GetPanels();
    const auto panel = std::ranges::find_if(panels, [name](const Ref<XUIMapMiniPanel>& each) { return each->GetPinName() == name; });
    // The order matters: ReopenDetails is asked only of a panel that is there for the player.
    // False for an unknown name, an unavailable panel or one without details lets the caller fall
    // back on the campaign.
    return panel != panels.end() && (*panel)->IsAvailable() && (*panel)->ReopenDetails();
}

// True is returned only with a model in place and the camera set. In the other cases the
// background covers the empty map, and FillRegion makes no pins.
Task<bool> MenuMode_Map::LoadRegion(std::string region)
{
    const bool hasData = co_await LoadMissions(region);
    if (hasData && MakeSession(region)) {
        if (!IsContentThere(region))
            co_await DownloadRegion(region);
        const std::string path = MissionManager::Instance()->GetCampaign(region)->mapPrefabAsset;
        if (!path.empty()) { // Otherwise that of the region before stays.
            // The model before stays in its place until the new one has arrived.
            auto loaded = co_await LoadedModel::Load(path, &elements.touchController->GetTransform());
            model = std::move(loaded);
        }
        elements.uiElementBackground->SetVisibility(model ? Hidden : Visible);
        if (model) {
            const Transform* middle = model->FindPlace("LookAtTransform");
            // A camera move still running calls LookAt at each step and would pull the view away
            // from the new region.
            cameraWay.Cancel();
            // A model without that mark is looked at in the origin.
            LookAt(middle ? middle->GetPosition() : Vector3());
            // IsInView measures with the camera as it stands, so the middle has to be set first.
            // The view moves on to the last place only if that can't be seen from there.
            if (lastPlace->region == region && !IsInView(lastPlace->place))
                LookAt(lastPlace->place);
            co_return true;
        }
    }
    // Reached without mission data, without a session or without a model.
    model = nullptr;
    elements.uiElementBackground->SetVisibility(Visible);
    if (hasData) // Otherwise he has been told by now.
        DuringVisit(ModalDialog_GenericConfirmation::Tell("TX_MAP_Missing_Title", "TX_MAP_Missing_Body"));
    co_return false;
}

Task<> MenuMode_Map::DownloadRegion(std::string region)
{
    // The model that was shown belongs to another region, so it goes before the cover is lifted
    // for the download.
    model = nullptr;
    elements.uiElementBackground->SetVisibility(Visible);
    elements.uiElementDownloadRegionData->SetVisibility(Visible);
    if (const std::string picture = FindPicture(region); !picture.empty())
        regionPicture.LoadFromPath(picture);
    AnalyticsDataManager::Instance()->LogShowRegionDownloadUI(region);
    elements.buttonDownloadRegionData->downloadBar->onStarted =
        Bind([] { DynamicOfferManager::Instance()->RemoveActiveOfferType("Region"); });
    // The region is copied into the callback, which may be called long after this line.
    elements.buttonDownloadRegionData->downloadBar->onFailed =
        Bind([region](const std::string& kindOfError) { AnalyticsDataManager::Instance()->LogRegionDownloadFailed(region, kindOfError); });
    // ShowRegion does both of these only after the region is filled. The player has to see the
    // download now, though, and be able to go to another region instead.
    EnableArrows(true);
    Fade(0);
    // Each attempt gets a session of its own. The loop goes on until a download succeeds or the
    // whole run is stopped, as by a change of region.
    while (!co_await elements.buttonDownloadRegionData->Download(MakeSession(region)))
        co_await NextFrame{}; // The player has given it up, but is still here.
    AnalyticsDataManager::Instance()->LogRegionDownloadSuccess(region);
    regionDownloaded = region;
    elements.uiElementDownloadRegionData->SetVisibility(Hidden);
}

void MenuMode_Map::ShowRegionInfo(const std::string& region)
{
    elements.uiTextBlockMissionRegionName->SetText(TextManager::Msg(fmt::format("TX_MISSION_{}_Location", region)));
    // Players count from 1: the region at index 0 is shown as 1.
    elements.uiTextBlockMissionRegionShortName->SetText(
        TextManager::Msg("TX_MISSION_Region_ShortSingle", {{"<MIN>", FormatNumber(GetIndex(region) + 1)}}));
    // Here a lesson can take the arrows away altogether. EnableArrows decides separately whether
    // they can be pressed.
    const bool canTurn = LessonServices::lessonValue("disableGlobeSpin").empty();
    elements.buttonMissionRegionPrev->SetVisibility(canTurn ? Visible : Collapsed);
    elements.buttonMissionRegionNext->SetVisibility(canTurn ? Visible : Collapsed);
}

void MenuMode_Map::HideRegion()
{
    // A download belongs to the region that is being left, so it's stopped before its display is
    // hidden.
    elements.buttonDownloadRegionData->Stop();
    elements.uiElementDownloadRegionData->SetVisibility(Hidden);
    regionPicture.CleanUp();
    elements.regionLockedUI->Hide();
    // The list is emptied before the first pin goes, so that nothing looking through strandPins
    // meanwhile finds one that is about to be destroyed.
    for (const StrandPin& each : std::exchange(strandPins, {}))
        if (each.pin) {
            // The pin has to clean up while its object still exists.
            each.pin->CleanUp();
            World::Destroy(&each.pin->GetSceneObject());
        }
}

void MenuMode_Map::EnableArrows(bool enable)
{
    const std::ptrdiff_t index = GetIndex(*MissionSelection::regionID);
    // With 5 regions, index 0 leaves just the next arrow, and index 4 just the previous one, since
    // 4 + 1 isn't below 5.
    elements.buttonMissionRegionPrev->EnableButton(enable && index > 0);
    elements.buttonMissionRegionNext->EnableButton(enable && index + 1 < std::ssize(regionIDs));
}

TaskHandle MenuMode_Map::Fade(float alpha)
{
    constexpr float duration = 0.3f;

    // The earlier fade would go on setting its own alpha against the new one. The new one starts
    // from faderAlpha, so there is no jump: stopped at 0.4, it goes on from 0.4, and still takes
    // the full duration.
    fade.Cancel();
    fade = Tween::Start<float>(elements.uiBorderMissionFullScreenFader->GetSceneObject(),
                               {.from = faderAlpha, .to = alpha, .duration = duration, .step = Bind<&MenuMode_Map::SetFader>(this)});
    // The tween is passed as a parameter because a coroutine keeps its parameters in its frame. A
    // capture would be gone with the temporary lambda at the first suspension. The copy also means
    // that it waits for this fade, not for a later one stored in the member.
    return DuringVisit([](Tween running) -> Task<> {
        while (running.IsRunning())
            co_await NextFrame{};
    }(fade));
}

void MenuMode_Map::SetFader(float alpha)
{
    // Kept for the next Fade, which starts from here.
    faderAlpha = alpha;
    SafeUI::SetAlphaGeneric(elements.uiBorderMissionFullScreenFader, alpha);
    elements.uiBorderMissionFullScreenFader->SetVisibility(alpha > 0 ? Visible : Hidden);
}

Task<bool> MenuMode_Map::TryCancelDownload()
{
    // False means that the download goes on, and the caller has to leave the region alone.
    return elements.buttonDownloadRegionData->TryStop();
}

bool MenuMode_Map::IsChangeAllowed(MenuModes nextMode)
{
    return elements.buttonDownloadRegionData->IsChangeAllowed(nextMode);
}

// ---- Pins

namespace
{

void ExplainLock(const XUIMapPin& pin, const CarouselItem& mission)
{
    const auto data = MissionManager::Instance()->MissionData(mission.regionID, mission.setID, mission.missionID);
    // Without data for the mission there is no type to describe, and while the social part is open
    // no tooltip is shown over it.
    if (data && !SocialServices::isSocialOpen())
        ModalDialog_ToolTip::Show({.uiFocus = pin.button->GetUI(),
                                   .texts = {DescribeLockedType(mission.regionID, data->resolvedMissionType)},
                                   .layout = ModalDialog_ToolTip::Layout::AboveItem,
                                   .reclaimSpriteColumn = true,
                                   .fader = ModalDialog_ToolTip::FaderType::Standard});
}

} // namespace

void MenuMode_Map::SetupPins()
{
    const std::string& region = *MissionSelection::regionID;
    // The new pins haven't been placed for any view yet, so what the old ones were placed for no
    // longer counts.
    pinsPlacedFor.reset();
    for (const BossStrandHelper::Pin& each : RegionStrands::GetPins(region)) {
        const bool isBoss = each.type == CampaignPinType::Boss, isCash = each.type == CampaignPinType::Cash;
        const SceneObject& original = isBoss   ? *elements.prefabMapPin
                                      : isCash ? *elements.prefabMapPinCash
                                               : *elements.prefabMapPinMissions;
        auto& pin = Widget::Make<XUIMapPin>(original, elements.pinCanvas->GetTransform());
        // The name is also the key by which the place is looked up in the model, as the next step
        // shows: if one is renamed, the other must be too.
        pin.GetSceneObject().SetName(isBoss ? "Pin: Mission Type 2" : isCash ? "Pin: Mission Type 3" : "Pin: Mission Type 1");
        if (const Transform* place = model->FindPlace(pin.GetName()))
            pin.PlaceAt(place->GetPosition());
        // The strand must hold at least one mission, as front(), back() and the index of the next
        // one rest on it.
        const auto strand = BossStrandHelper::GetBossStrand2(each.setID, false);
        const int completed = BossStrandHelper::GetCompletedMissionCount(strand);
        const int count = static_cast<int>(strand.size());
        // All parts are hidden first, so that what follows has to turn on just those that apply to
        // this pin.
        pin.HideAll();
        pin.TrackMiniEvents(XUIMapPin::meTracking_Campaign);
        // The strand's last mission decides whether the pin is locked, while a click on a locked
        // pin explains the type of the first.
        pin.ShowLock(strand.back().isLocked);
        // Cash strands show neither a tick for completion nor, below, any progress.
        pin.ShowCompleted(!isCash && completed == count);
        pin.ShowTitle(TextManager::Msg(isBoss   ? "TX_MAP_MissionGroup_Boss"
                                       : isCash ? "TX_MAP_MissionGroup_Cash"
                                                : "TX_MAP_MissionGroup_Missions"));
        if (!isCash)
            pin.ShowProgress(completed, count);
        if (isBoss) {
            // Missions are counted from 0, so the number completed is the index of the next: with
            // 3 of 5 done it's the fourth. With all 5 done, the limit of 4 keeps the last one's
            // picture.
            const CarouselItem& next = strand[static_cast<std::size_t>(std::min(completed, count - 1))];
            const auto data = MissionManager::Instance()->MissionData(region, next.setID, next.missionID);
            if (data && !data->storyBossImageRound.empty())
                pin.LoadDynamicMaterial(data->storyBossImageRound);
        }
        // Set ID, pin and first mission are captured as copies, since the loop's variables are
        // gone by the time of a click. The lock is asked for at the click, not now.
        pin.button->WhenClicked(Bind(this, [setID = each.setID, pin = Ref(&pin), first = strand.front()](MenuMode_Map& self) {
            if (!pin->IsLocked()) {
                self.elements.campaignDetails->OpenStrand(setID);
                return;
            }
            // The tooltip is placed beside the pin, which would move away from it if the camera
            // went on.
            self.cameraWay.Cancel();
            ExplainLock(*pin, first);
        }));
        strandPins.push_back({each.type, each.setID, &pin, strand});
    }
    SetupHeadquarters();
}

void MenuMode_Map::SetupHeadquarters()
{
    constexpr const char* name = "Pin: HQ";

    const Transform* place = model->FindPlace(name);
    // Neither a model without this place nor a player without headquarters is an error: the region
    // then simply has no such pin.
    if (!place || !XUIMapPinHQ::IsAvailable())
        return;
    auto& pin = Widget::Make<XUIMapPin>(*elements.prefabMapPinHQ, elements.pinCanvas->GetTransform());
    pin.GetSceneObject().SetName(name);
    pin.PlaceAt(place->GetPosition());
    pin.GetSceneObject().RequireComponent<XUIMapPinHQ>().Populate();
    // With no type, RevealPins passes it by, and with no missions, neither FindWayTo nor
    // FindWayToType can lead to it.
    strandPins.push_back({.setID = "hq", .pin = &pin});
}

UIElement* MenuMode_Map::FindWayTo(std::string_view setID, std::string_view missionID) const
{
    // What is nearest to the mission goes first: open details that lead to it, then the pin of its
    // strand, then an arrow towards the lesson's region.
    if (UIElement* button = shownDetails == elements.campaignDetails ? elements.campaignDetails->FindWayTo(setID, missionID) : nullptr)
        return button;
    for (const StrandPin& each : strandPins)
        for (const CarouselItem& mission : each.missions)
            if (mission.setID == setID && mission.missionID == missionID)
                return each.pin->button->GetUI();
    const std::ptrdiff_t region = GetIndex(LessonServices::lessonValue("region")), shown = GetIndex(*MissionSelection::regionID);
    // An index equal to the size means that the lesson names no shown region. In the region
    // already shown, no arrow would help.
    if (region < 0 || region == std::ssize(regionIDs) || region == shown)
        return nullptr;
    // This is one step in the right direction, however far it is: from region 3 to region 1 it's
    // the previous arrow.
    return (region < shown ? elements.buttonMissionRegionPrev : elements.buttonMissionRegionNext)->GetUI();
}

UIElement* MenuMode_Map::FindWayToType(std::string_view missionType) const
{
    const auto isOfType = [&](const CarouselItem& mission) {
        const auto data = MissionManager::Instance()->MissionData(mission.regionID, mission.setID, mission.missionID);
        return data && data->resolvedMissionType == missionType;
    };
    // While the campaign's details are shown, they must have a mission, as it's used here without
    // a check.
    if (shownDetails == elements.campaignDetails && isOfType(*elements.campaignDetails->GetMission()))
        return GetContinueButton();
    for (const StrandPin& each : strandPins) {
        // Just the first mission not yet completed counts in each strand. If that one can't be
        // played or is of another type, the strand is passed over, even if a later mission would
        // match.
        const auto next = std::ranges::find_if(each.missions, [](const CarouselItem& mission) { return !mission.isCompleted; });
        if (next != each.missions.end() && next->isPlayable && isOfType(*next))
            return each.pin->button->GetUI();
    }
    return nullptr;
}

void MenuMode_Map::LookAt(Vector3 place)
{
    // Kept as the point from which LookAtOnce starts its next move. As the camera moves, the pins
    // also need placing again.
    lookAt = place;
    pinsPlacedFor.reset();
    elements.touchController->UpdateMapCamera(*elements.mapCamera, place);
}

void MenuMode_Map::RememberPlace(std::string_view setID) const
{
    // An unknown set ID, such as the empty one of a lesson that names none, leaves the last place
    // as it was.
    const auto pin = std::ranges::find(strandPins, setID, &StrandPin::setID);
    if (pin != strandPins.end())
        lastPlace = ChosenPlace{.region = *MissionSelection::regionID, .place = pin->pin->GetPlace()};
}

bool MenuMode_Map::IsInView(Vector3 place) const
{
    constexpr Rect clear{0.15f, 0.25f, 0.7f, 0.6f}; // The rest is for what lies over the map, and for the pin's own height.
    const Vector3 point = elements.mapCamera->WorldToViewport(place);
    // Points behind the camera can also be projected into the rectangle, so the depth has to be
    // checked as well.
    return point.z > 0 && clear.Contains({point.x, point.y});
}

void MenuMode_Map::LookAtOnce(const UIElement& target)
{
    constexpr float duration = 0.5f;

    const auto found = std::ranges::find_if(strandPins, [&](const StrandPin& each) { return each.pin->button->GetUI() == &target; });
    // The order matters: a target that isn't a pin returns before the flag is set and doesn't use
    // up the one look. A pin does, even if the lesson forbids the move or the pin is already in
    // view.
    if (found == strandPins.end() || std::exchange(hasLookedForLesson, true) || !LessonServices::lessonValue("noMapFocus").empty() ||
        IsInView(found->pin->GetPlace()))
        return;
    cameraWay.Cancel();
    // The move starts at the current point, and each step goes through LookAt, so a cancelled move
    // leaves lookAt where the camera really is.
    cameraWay = Tween::Start<Vector3>(elements.touchController->GetSceneObject(), {.from = lookAt,
                                                                                   .to = found->pin->GetPlace(),
                                                                                   .duration = duration,
                                                                                   .ease = Ease::InOutCubic,
                                                                                   .step = Bind<&MenuMode_Map::LookAt>(this)});
}

UIElement* MenuMode_Map::GetContinueButton() const
{
    const XUIButtonHelper* button = shownDetails ? shownDetails->GetContinueButton() : nullptr;
    return button ? button->GetUI() : nullptr;
}

void MenuMode_Map::RevealPins() const
{
    constexpr float pause = 0.8f; // Before each, in seconds.

    if (!elements.pinCanvas->IsActive())
        return; // The region came when the player had left: next time he sees them appear.
    const std::ptrdiff_t region = GetIndex(*MissionSelection::regionID);
    // Pins that are skipped take no time: if three appear, they do so after 0.8, 1.6 and 2.4
    // seconds, whatever lies between them.
    float delay = pause;
    for (const StrandPin& each : strandPins) {
        if (!each.type)
            continue;
        const std::string key = GetRevealKey(region, *each.type);
        // A locked pin's key stays unwritten, so it can still appear on a visit after it's been
        // opened.
        if (each.pin->IsLocked() || PlayerPrefsHelper::ReadInt(key, 0) != 0)
            continue;
        // Written before the check below, so that the pin left out there counts as seen too.
        // Otherwise HasHiddenPins would go on reporting it.
        PlayerPrefsHelper::WriteInt(key, 1);
        if (region == 0 && each.type == CampaignPinType::Generic)
            continue; // It's what the game begins with.
        each.pin->ShowBossReveal(delay);
        delay += pause;
    }
    // Once for all keys, after the loop.
    Preferences::Save();
}
