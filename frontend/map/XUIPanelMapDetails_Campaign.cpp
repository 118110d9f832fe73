/*
 * Shows the missions of one strand, one at a time, and begins the chosen one. OpenStrand and
 * OpenFirst both lead to ShowStrand, which loads carouselItems and picks an index; FocusOnMission
 * then writes the choice to MissionSelection and fills the texts. Most other methods work on the
 * item at selectedCarouselIndex, so the list and the index have to change together. Remember keeps
 * the last choice in globals that outlast the panel, and ShowStrand reads them the next time.
 * Continue takes the player past the offer, the weapon check and the energy to the loading screen.
 */
#include "frontend/map/XUIPanelMapDetails_Campaign.h"

#include "cards/MissionWords.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EventManager.h"
#include "core/FlowAnalytics.h"
#include "engine/Log.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/map/RegionStrands.h"
#include "frontend/map/XUIPanelMissionSelectMission.h"
#include "frontend/map/XUIPanelWeaponCriteria.h"
#include "frontend/missionflow/MissionStories.h"
#include "frontend/store/offers/InterstitialOfferManager.h"
#include "frontend/tutorial/MissionAliases.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/WeaponSpecTests.h"

using enum UIElement::VisibilityType;
using Strand = BossStrandHelper::Strand;

namespace
{

constexpr std::string_view weaponEquipped = "WeaponManager_NewWeaponEquipped";

std::string GetKey(const CarouselItem& mission)
{
    // The same form as lastPlayedMission, such as "mdeRifle:2", so the two can be compared as
    // text.
    return mission.setID + ":" + mission.missionID;
}

/// The last one that he can play, which he hasn't won yet unless he has won all.
int GetLastPlayableMissionIndex(const Strand& strand)
{
    // Counts the playable missions at the front of the strand: with two playable and the third
    // not, end is at 2 and the result is 1. If the first isn't playable, or the strand is empty,
    // the result is 0, so it doesn't prove that the mission can be played.
    const auto end = std::ranges::find_if_not(strand, &CarouselItem::isPlayable);
    return std::max(0, static_cast<int>(end - strand.begin()) - 1);
}

/// The first that he can play and hasn't won.
const CarouselItem* FindOpenMission(const Strand& strand)
{
    // The result points into the strand and is valid only as long as that lives.
    const auto open = std::ranges::find_if(strand, [](const CarouselItem& each) { return each.isPlayable && !each.isCompleted; });
    return open == strand.end() ? nullptr : &*open;
}

bool IsWeaponGoodEnough(const CarouselItem& mission)
{
    const auto data = MissionManager::Instance()->MissionData(mission.regionID, mission.setID, mission.missionID);
    const auto& spec = data->resolvedRecommendedSpec;
    const std::string type(MissionWords::bossMissionType);
    // A mission without a recommended weapon type passes. Otherwise the weapon equipped for boss
    // missions of that type is tested.
    return !spec || spec->type.empty() || TestWeaponSpec(GetEquippedLocalWeaponByType(type, spec->type), *spec, type).passed;
}

bool HasLessonValue(std::string_view key)
{
    return !LessonServices::lessonValue(key).empty();
}

/// The strand to which a story has sent the player, or empty.
std::string TakeWish()
{
    // Anything but 0 marks a wish. It's set back to 0 below, so that a wish is followed once and
    // not at each opening of the map.
    if (MissionSelection::GetSetup().lastPlayable == 0)
        return "";
    MissionSelection::ChangeSetup().lastPlayable = 0;
    const auto campaign = MissionManager::Instance()->GetCampaign(*MissionSelection::regionID);
    return *MissionSelection::rawMissionType == MissionWords::bossMissionType ? campaign->bossMissions : campaign->rifleMissions;
}

/// The boss, if the player's weapon is good enough for him; otherwise the missions come first. Empty if all are won.
std::string SelectMissionOrBoss()
{
    const auto campaign = MissionManager::Instance()->GetCampaign(*MissionSelection::regionID);
    const auto pins = RegionStrands::GetPins(*MissionSelection::regionID);
    const auto findOpen = [&](const std::string& setID) {
        // A set without a pin in this region counts as having no open mission.
        const bool hasPin = std::ranges::count(pins, setID, &BossStrandHelper::Pin::setID) > 0;
        const Strand strand = hasPin ? BossStrandHelper::GetBossStrand2(setID, false) : Strand();
        const CarouselItem* open = FindOpenMission(strand);
        // Copied, because the strand it points into ends with this lambda.
        return open ? std::optional(*open) : std::nullopt;
    };
    const std::optional<CarouselItem> boss = findOpen(campaign->bossMissions);
    if (boss && IsWeaponGoodEnough(*boss))
        return campaign->bossMissions;
    // Reached when the boss is won, closed or too strong. Open rifle missions come first; a boss
    // who is too strong is still offered once none of those is left.
    return findOpen(campaign->rifleMissions) ? campaign->rifleMissions : boss ? campaign->bossMissions : "";
}

} // namespace

void XUIPanelMapDetails_Campaign::WhenBound()
{
    buttonMissionPrev->WhenClicked(Bind(this, [](XUIPanelMapDetails_Campaign& self) { self.GoToNeighbour(-1); }));
    buttonMissionNext->WhenClicked(Bind(this, [](XUIPanelMapDetails_Campaign& self) { self.GoToNeighbour(1); }));
    buttonContinue->WhenClicked(Bind<&XUIPanelMapDetails_Campaign::OnClickContinue>(this));
    buttonPrepare->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::campaignMission); }));
    // WhenDestroyed has to remove it again with the same method and object.
    EventManager::AddListener(weaponEquipped, Bind<&XUIPanelMapDetails_Campaign::OnWeaponEquipped>(this));
}

void XUIPanelMapDetails_Campaign::WhenDestroyed()
{
    EventManager::RemoveListener(weaponEquipped, Bind<&XUIPanelMapDetails_Campaign::OnWeaponEquipped>(this));
}

// ---- Which mission

void XUIPanelMapDetails_Campaign::OpenStrand(const std::string& setID)
{
    // If nothing was played in this region yet, the last playable mission is shown instead of the
    // last played one.
    ShowStrand(setID, lastAccessedStrand->empty());
}

void XUIPanelMapDetails_Campaign::OpenFirst(bool isNewRegion)
{
    // Done before the lesson is asked, so that a strand of the old region is forgotten even if no
    // details open.
    if (isNewRegion)
        lastAccessedStrand->clear();
    if (HasLessonValue("closeMissionDetails"))
        return;
    // The lesson's focus comes before the story's wish. TakeWish is asked only if the lesson names
    // no strand, so until then the wish isn't used up.
    std::string strand = RegionStrands::FindByName(LessonServices::lessonValue("mapFocus"));
    if (strand.empty())
        strand = TakeWish();
    if (strand.empty()) {
        // Where strands are played in turn, the one after the last accessed strand follows. If
        // there is none, strand stays empty and nothing opens.
        if (!RegionStrands::IsPlayedInTurn(*MissionSelection::regionID))
            strand = SelectMissionOrBoss();
        else if (const auto next = RegionStrands::FindNext(*lastAccessedStrand))
            strand = next->setID;
    }
    if (!strand.empty())
        ShowStrand(strand, true);
}

void XUIPanelMapDetails_Campaign::ShowStrand(const std::string& setID, bool forceLastPlayable)
{
    carouselItems = BossStrandHelper::GetBossStrand2(setID, true);
    if (carouselItems.empty())
        return;
    selectedBossStrand = setID;
    const auto campaign = MissionManager::Instance()->GetCampaign(*MissionSelection::regionID);
    const bool isCash = setID == campaign->cashMissions;
    // Set before FocusOnMission, which reads it to let missions for cash through. Buffs are told
    // the story type where the selection gets the boss type.
    MissionSelection::rawMissionType = std::string(isCash ? MissionWords::cashMissionType : MissionWords::bossMissionType);
    BuffManager::Instance()->RegisterMissionType(std::string(isCash ? MissionWords::cashMissionType : MissionWords::storyMissionType),
                                                 false);
    const auto last = std::ranges::find(carouselItems, *lastPlayedMission, &GetKey);
    // Cash strands go by their own count. Elsewhere, the last played mission is shown again unless
    // it was the next one of its strand. Say four missions are playable and the last played one is
    // at index 1: if it was a replay, index 1 is shown; if followingGameFlow is set, it's index 3,
    // the last playable.
    FocusOnMission(isCash ? BossStrandHelper::GetNextCashMissionIndex(carouselItems).index
                   : forceLastPlayable || followingGameFlow || last == carouselItems.end()
                       ? GetLastPlayableMissionIndex(carouselItems)
                       : static_cast<int>(last - carouselItems.begin()));
    // The details are filled by now, so the panel doesn't open with the texts of the strand
    // before.
    MenuMode_Map::GetInstance()->ShowDetails(*this, {.pin = setID});
    EventManager::BroadcastEvent("Graph_MissionSelect_ShowPanel"); // Transitions may listen.
    EventManager::BroadcastEvent("Graph_MissionSelect_ShowPrompt");
}

UIElement* XUIPanelMapDetails_Campaign::FindWayTo(std::string_view setID, std::string_view missionID) const
{
    const auto mission =
        std::ranges::find_if(carouselItems, [&](const CarouselItem& item) { return item.setID == setID && item.missionID == missionID; });
    if (mission == carouselItems.end())
        return nullptr;
    // An arrow moves by one mission, so a distant one takes several taps: from index 1 to 3, this
    // gives the next button twice.
    const auto index = mission - carouselItems.begin();
    const XUIButtonHelper& button = index == selectedCarouselIndex  ? *buttonContinue
                                    : index < selectedCarouselIndex ? *buttonMissionPrev
                                                                    : *buttonMissionNext;
    return button.GetUI();
}

const CarouselItem* XUIPanelMapDetails_Campaign::GetMission() const
{
    // Points into carouselItems, so it's no longer valid once ShowStrand loads another strand.
    return carouselItems.empty() ? nullptr : &carouselItems[static_cast<std::size_t>(selectedCarouselIndex)];
}

void XUIPanelMapDetails_Campaign::GoToNeighbour(int direction)
{
    const int index = selectedCarouselIndex + direction;
    // The ends don't wrap round. The lesson value stops the arrows here although they may still
    // look enabled.
    if (index < 0 || index >= std::ssize(carouselItems) || !carouselItems[static_cast<std::size_t>(index)].isPlayable ||
        HasLessonValue("disableGlobeSpin"))
        return;
    FocusOnMission(index);
}

void XUIPanelMapDetails_Campaign::FocusOnMission(int missionIndex)
{
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Menu_Scroll);
    selectedCarouselIndex = missionIndex;
    const CarouselItem& item = carouselItems[static_cast<std::size_t>(missionIndex)];
    MissionSelection::ClearTypeSelection();
    // A mission that can't be played yet may be looked at, but the selection then keeps its former
    // set and mission. Those for cash are taken whether or not they are marked playable.
    if (item.isPlayable || *MissionSelection::rawMissionType == MissionWords::cashMissionType) {
        MissionSelection::ChangeSetup().setID = item.setID;
        MissionSelection::ChangeSetup().missionID = item.missionID;
    }
    if (const auto mission = MakeMission())
        PopulateMissionDetails(*mission);
    else
        buttonContinue->DisableButton();
}

std::shared_ptr<MissionInstance> XUIPanelMapDetails_Campaign::MakeMission() const
{
    const CarouselItem& item = carouselItems[static_cast<std::size_t>(selectedCarouselIndex)];
    // Faulty data make the constructor throw std::invalid_argument. It's logged and becomes null,
    // so each caller has to test the result. Other exceptions pass through.
    try {
        return std::make_shared<MissionInstance>(item.regionID, item.setID, item.missionID);
    } catch (const std::invalid_argument&) {
        Log::Exception("The details of a mission");
        return nullptr;
    }
}

// ---- What it says

void XUIPanelMapDetails_Campaign::PopulateMissionDetails(const MissionInstance& mission)
{
    const auto show = [](UITextBlock& block, const std::string& text) {
        block.SetText(text);
        block.SetVisibility(text.empty() ? Collapsed : Visible);
    };
    const CarouselItem& item = carouselItems[static_cast<std::size_t>(selectedCarouselIndex)];
    const int count = static_cast<int>(carouselItems.size());
    const std::string type = mission.MissionType();
    const bool isCash = type == MissionWords::cashMissionType;
    std::string header = TextManager::Msg(isCash                                  ? "TX_MAP_MissionGroup_Cash"
                                          : type == MissionWords::bossMissionType ? "TX_MAP_MissionGroup_Boss"
                                                                                  : "TX_MAP_MissionGroup_Missions");
    // The display index counts from 0: an index of 4 is shown as 5.
    if (isCash)
        header += " " + FormatNumber(BossStrandHelper::GetNextCashMissionIndex(carouselItems).displayIndex + 1);
    // The story of a mission for cash holds the two grind texts, so it isn't shown as info below.
    // For other missions both stay at their defaults.
    const auto [species, wanted] = isCash ? BossStrandHelper::ExtractGrindTexts(item.story) : BossStrandHelper::GrindTexts();
    uiTextBlockMissionHeader->SetText(header);
    uiTextBlockMissionName->SetText(item.title);
    // The objective stands in for a missing story.
    show(*uiTextBlockMissionInfo, isCash ? "" : item.story.empty() ? item.objective : item.story);
    show(*uiTextBlockGrindMissionSpecies, species);
    show(*uiTextBlockGrindMissionWanted, wanted);
    missionPanel->Populate(selectedCarouselIndex, count, mission);
    PopulateMissionWeaponCriteria(mission);
    buttonMissionPrev->EnableButton(selectedCarouselIndex > 0);
    // The count is tested first, so that the last mission doesn't lead to a read past the end of
    // the list.
    buttonMissionNext->EnableButton(selectedCarouselIndex + 1 < count &&
                                    carouselItems[static_cast<std::size_t>(selectedCarouselIndex) + 1].isPlayable);
    buttonContinue->EnableButton(item.isPlayable || isCash);
    buttonPrepare->SetVisibility(isCash ? Collapsed : Visible);
}

void XUIPanelMapDetails_Campaign::PopulateMissionWeaponCriteria(const MissionInstance& mission)
{
    // Noted even if a lesson hides the criteria, so DoUpdate goes on following the upgrades.
    timeOfNextWeaponPartUpgrade = FindNextPartUpgrade();
    const bool isHidden = HasLessonValue("hideCriteria");
    uiElementWeaponCriteria->SetVisibility(isHidden ? Collapsed : Visible);
    if (isHidden)
        return;
    const auto counts = XUIPanelWeaponCriteria::ShowAll(
        weaponCriteriaPanelList, {mission.MissionType(), mission.MinimumWeaponSpec().get(), mission.RecommendedWeaponSpec().get()});
    // One required criterion is enough for the stricter heading.
    uiTextBlockWeaponCriteria->SetText(
        TextManager::Msg(counts.required > 0 ? "TX_MISSION_mission_Requirements" : "TX_MISSION_mission_Recommended"));
}

XUIButtonHelper* XUIPanelMapDetails_Campaign::GetContinueButton() const
{
    return buttonContinue;
}

void XUIPanelMapDetails_Campaign::DoUpdate()
{
    // Without a value no part upgrade is awaited.
    if (!timeOfNextWeaponPartUpgrade || timeOfNextWeaponPartUpgrade->IsInTheFuture())
        return;
    // Cleared first, so that a mission that can't be made isn't tried again in each frame.
    // PopulateMissionWeaponCriteria sets the next time.
    timeOfNextWeaponPartUpgrade.reset();
    if (const auto mission = MakeMission())
        PopulateMissionWeaponCriteria(*mission);
}

/// Such as by the dialog that has found this one too weak.
void XUIPanelMapDetails_Campaign::OnWeaponEquipped(Component* /*source*/, EventArguments* /*arguments*/)
{
    const MenuMode_Map* map = MenuMode_Map::GetInstance();
    // The event also comes while other details are shown, when this panel may have no strand yet
    // and MakeMission would have no item to read.
    if (const auto mission = map && map->GetShownDetails() == this ? MakeMission() : nullptr)
        PopulateMissionWeaponCriteria(*mission);
}

// ---- Playing it

void XUIPanelMapDetails_Campaign::OnClickContinue()
{
    // Further taps are ignored while Continue is still waiting for a dialog.
    const std::shared_ptr<MissionInstance> mission = start.IsRunning() ? nullptr : MakeMission();
    if (mission)
        start = MenuMode_Map::GetInstance()->DuringVisit(Continue(mission));
}

void XUIPanelMapDetails_Campaign::Remember(const std::string& setID, const Strand& strand, const std::string& mission)
{
    // The number of won missions is also the index of the next one, if they're won in order. With
    // two won, strand[2] is next, and choosing it sets followingGameFlow. If all are won, next
    // equals the size; the test below then gives false without reading past the end.
    const auto next = static_cast<std::size_t>(BossStrandHelper::GetCompletedMissionCount(strand));
    lastAccessedStrand = setID;
    lastPlayedMission = mission;
    followingGameFlow = next < strand.size() && GetKey(strand[next]) == mission;
}

Task<> XUIPanelMapDetails_Campaign::Continue(std::shared_ptr<MissionInstance> mission)
{
    // Done before the first wait, so the choice is kept even if the player turns back at the
    // weapons or the energy.
    Remember(selectedBossStrand, carouselItems, mission->missionHash + ":" + mission->stageHash);
    const std::string type = mission->MissionType();
    co_await InterstitialOfferManager::ShowOfferSpot("startMission", {{"region", mission->regionHash}, {"missionType", type}});
    // Energy comes last: if the weapon check fails, the right side of the || isn't run and no
    // energy is asked for.
    if (!co_await CheckWeapons({.missionType = type,
                                .required = mission->MinimumWeaponSpec(),
                                .recommended = mission->RecommendedWeaponSpec(),
                                .mission = mission}) ||
        !co_await ShopServices::getEnergy(type, mission->GetMissionData()->costsb))
        co_return;
    LessonServices::missionChosen->Broadcast("missionChosen", mission->missionHash, mission->stageHash);
    // Set before both ways out below, so the session is there whether an intro is told or loading
    // starts at once.
    MenuController::Instance()->gamePlayGameSession = MakeMissionSession(*mission);
    // If an intro is told, loading isn't started here.
    if (MissionStories::TellIntro(*mission))
        co_return;
    FlowAnalytics::LogAnalyticsEvent("startTransitionToLoadingScreen", "");
    MenuMode_Map::GetInstance()->StartLoading();
}

#include "frontend/map/XUIPanelMapDetails_Campaign.described.h"
