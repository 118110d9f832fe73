#include "frontend/armory/MenuMode_Armory.h"

#include "cards/CardDefinitionManager.h"
#include "cards/VIPManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "frontend/armory/ArmoryRoom.h"
#include "frontend/cards/LevelUpSequence.h"
#include "missions/MissionServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "player/ProfileManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "world/weapons/WeaponSpecTests.h"

namespace
{

const MenuModeRegistration<MenuMode_Armory> registration(MenuModes::armory);

constexpr float longestClick = 0.01f; ///< as a part of the screen

const WeaponCardDefinition* FindWeapon(std::string_view friendlyID)
{
    return CardDefinitionManager::CardDefinition<WeaponCardDefinition>(friendlyID);
}

/// The first of that type that menus show, or null.
const WeaponCardDefinition* FindVisibleWeapon(std::string_view weaponType)
{
    for (const WeaponCardDefinition& weapon : CardDefinitionManager::CardDefinitions<WeaponCardDefinition>())
        if (weapon.weaponType == weaponType && !weapon.hideInMenu)
            return &weapon;
    return nullptr;
}

} // namespace

MenuMode_Armory* MenuMode_Armory::GetInstance()
{
    auto* screen = MenuController::RawLogicMode<MenuMode_Armory>();
    return screen && screen->view.weapon ? screen : nullptr;
}

std::vector<std::string> MenuMode_Armory::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_Armory.prefab"};
}

void MenuMode_Armory::Awake()
{
    MenuMode::Awake();
    for (XUIArmoryPanel* panel : ModeRoot()->GetComponentsInChildren<XUIArmoryPanel>(true))
        panels.emplace_back(panel);
}

void MenuMode_Armory::Begin(int prevMode)
{
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::HideBackgroundImage();
    request = *nextArmoryRequest;
    missionType = request.missionType.empty() ? BuffManager::Instance()->GetRegisteredMissionType() : request.missionType;
    elements.room->Open(*elements.uiElementRotateRegion);
    SetupTopStrip();
    ChooseFirstWeapon();
    FillIfChanged();
}

void MenuMode_Armory::SetupTopStrip()
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (!strip)
        return;
    strip->SetupView(MenuOverlay_TopStrip::View::Title, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
    strip->SetupTitle("MenuMode_Armory", {.text = TextManager::Msg("TX_MAINMENU_Panel_Loadout_Title")});
    strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"), Bind(this, [](MenuMode_Armory& self, UIControl&) { self.GoBack(); }));
    strip->Show();
}

void MenuMode_Armory::ChooseFirstWeapon()
{
    const std::string type = request.focusOnType.empty() ? "rifle" : request.focusOnType;
    const WeaponCardDefinition* weapon = FindWeapon(request.focusOnWeapon);
    if (!weapon)
        weapon = FindWeapon(GetEquippedLocalWeaponByType(missionType, type));
    if (const WeaponCardDefinition* visible = !weapon || weapon->hideInMenu ? FindVisibleWeapon(weapon ? weapon->weaponType : type) : nullptr)
        weapon = visible;
    if (weapon)
        ShowWeapon(weapon->friendlyID);
}

void MenuMode_Armory::End(int nextMode)
{
    for (XUIArmoryPanel* panel : panels)
        panel->CleanUp();
    shownPanels.clear();
    elements.room->Close();
    view = {};
    nextArmoryRequest->ending = ArmoryRequest::Ending::None;
    MenuMode::End(nextMode);
}

Task<> MenuMode_Armory::ProcessExit_Async()
{
    co_await CommitLocalEquippedWeaponsToProfile_Async();
}

bool MenuMode_Armory::CanBeginTransitionIn()
{
    return !elements.room->IsLoading();
}

// ---- What is shown

void MenuMode_Armory::ShowWeapon(const std::string& friendlyID)
{
    const WeaponCardDefinition* weapon = FindWeapon(friendlyID);
    if (!weapon)
        return;
    const bool isOther = weapon != view.weapon;
    ChangeView({.weapon = weapon});
    if (isOther)
        elements.room->Load(friendlyID, Bind<&MenuMode_Armory::OnLoaded>(this));
}

void MenuMode_Armory::ShowPart(const std::string& partType)
{
    if (!partType.empty() && !(view.isOwned && GetPartDefFromType(view.weapon->friendlyID, partType)))
        return;
    ChangeView({.weapon = view.weapon, .partType = partType});
}

void MenuMode_Armory::ShowPanel(ArmoryPanel panel)
{
    ChangeView({.weapon = view.weapon, .panel = panel});
}

void MenuMode_Armory::ChangeView(ArmoryView next)
{
    next.isOwned = ProfileManager::Instance()->HasCard(next.weapon->friendlyID);
    view = std::move(next);
    elements.room->LookAt(view.partType, ModelOrbit::Pace::Gliding);
    MarkChanged();
}

void MenuMode_Armory::OnLoaded(WeaponInstance* weapon)
{
    elements.room->LookAt(view.partType, ModelOrbit::Pace::AtOnce);
    if (weapon)
        for (XUIArmoryPanel* panel : panels)
            panel->WhenLoaded(*weapon);
    MarkChanged();
}

void MenuMode_Armory::Update()
{
    if (!view.weapon)
        return;
    if (cardsVersion != ProfileManager::CardsVersion() || vipVersion != VIPManager::Instance()->GetCacheVersion())
        MarkChanged();
    FillIfChanged();
    UpdateRoom();
    for (std::size_t i = 0; i < panels.size(); ++i)
        if (shownPanels[i])
            panels[i]->DoUpdate();
}

void MenuMode_Armory::FillIfChanged()
{
    if (!std::exchange(isChanged, false) || !view.weapon)
        return;
    cardsVersion = ProfileManager::CardsVersion();
    vipVersion = VIPManager::Instance()->GetCacheVersion();
    view.isOwned = ProfileManager::Instance()->HasCard(view.weapon->friendlyID);
    const bool isFirst = shownPanels.empty();
    shownPanels.resize(panels.size());
    for (std::size_t i = 0; i < panels.size(); ++i) {
        const bool show = panels[i]->IsFor(view);
        if (isFirst || show != shownPanels[i])
            panels[i]->Show(show);
        shownPanels[i] = show;
        if (show)
            panels[i]->Fill(view);
    }
}

// ---- The room

void MenuMode_Armory::UpdateRoom()
{
    elements.room->GetOrbit()->Update();
    elements.room->Film({});
}

WeaponInstance* MenuMode_Armory::GetLoadedWeapon() const
{
    return elements.room->GetWeapon();
}

Camera& MenuMode_Armory::GetRoomCamera() const
{
    return *elements.room->roomCamera;
}

bool MenuMode_Armory::WasDragged() const
{
    const ModelOrbit* model = elements.room->GetOrbit();
    return model && model->GetDragLength() >= longestClick;
}

// ---- The mission

const MissionInstance* MenuMode_Armory::GetMission() const
{
    if (!request.mission)
        return nullptr;
    const auto& required = request.mission->MinimumWeaponSpec();
    const auto& recommended = request.mission->RecommendedWeaponSpec();
    const std::string type = required && !required->type.empty() ? required->type : recommended ? recommended->type : "";
    return type.empty() || type == view.weapon->weaponType ? request.mission.get() : nullptr;
}

std::shared_ptr<const MissionWeaponSpec> MenuMode_Armory::GetRequiredStats() const
{
    const MissionInstance* mission = GetMission();
    return mission ? mission->MinimumWeaponSpec() : nullptr;
}

std::shared_ptr<const MissionWeaponSpec> MenuMode_Armory::GetRecommendedStats() const
{
    const MissionInstance* mission = GetMission();
    return mission ? mission->RecommendedWeaponSpec() : nullptr;
}

CriteriaPanelData::State MenuMode_Armory::GetDemand(std::string_view partType) const
{
    using enum CriteriaPanelData::State;
    const auto type = std::ranges::find(partIDList, partType);
    if (type == partIDList.end())
        return Met;
    const WeaponStatID stat = partWeaponStatIDList[static_cast<std::size_t>(type - partIDList.begin())];
    const auto isLacking = [&](const std::shared_ptr<const MissionWeaponSpec>& spec) {
        return spec && std::ranges::count(TestWeaponSpec(view.weapon->friendlyID, *spec, missionType).fails, stat) > 0;
    };
    return isLacking(GetRequiredStats()) ? Required : isLacking(GetRecommendedStats()) ? Suggested : Met;
}

std::string MenuMode_Armory::FindLackingPart(std::string_view after) const
{
    const auto current = std::ranges::find(partIDList, after);
    const std::size_t first = current == partIDList.end() ? 0 : static_cast<std::size_t>(current - partIDList.begin()) + 1;
    const std::size_t count = current == partIDList.end() ? partIDList.size() : partIDList.size() - 1;
    for (std::size_t i = 0; i < count; ++i) {
        const std::string_view type = partIDList[(first + i) % partIDList.size()];
        if (GetDemand(type) != CriteriaPanelData::State::Met)
            return std::string(type);
    }
    return {};
}

std::string MenuMode_Armory::GetEquippedWeapon() const
{
    return GetEquippedLocalWeaponByType(missionType, view.weapon->weaponType);
}

void MenuMode_Armory::Equip()
{
    EquipWeaponLocal(missionType, view.weapon->weaponType, view.weapon->friendlyID);
    MarkChanged();
}

bool MenuMode_Armory::CanStartMission() const
{
    if (!view.isOwned || !GetMission() || request.ending != ArmoryRequest::Ending::None)
        return false;
    const auto required = GetRequiredStats();
    return !required || TestWeaponSpec(view.weapon->friendlyID, *required, missionType).passed;
}

void MenuMode_Armory::StartMission()
{
    if (CanStartMission() && !leaving.IsRunning())
        leaving = StartCoroutine(GoToMission());
}

Task<> MenuMode_Armory::GoToMission()
{
    Equip();
    const std::shared_ptr<MissionInstance> mission = request.mission;
    if (!co_await (*MissionServices::getEnergy)(mission->MissionType(), mission->GetMissionData()->costsb))
        co_return;
    MenuController::Instance()->gamePlayGameSession = std::make_shared<GameSession>(*mission);
    MenuController::TransitionToPreviousMode();
}

void MenuMode_Armory::GoBack()
{
    if (view.panel != ArmoryPanel::None)
        ShowPanel(ArmoryPanel::None);
    else if (!leaving.IsRunning())
        leaving = StartCoroutine(Leave());
}

Task<> MenuMode_Armory::Leave()
{
    co_await CheckForAutoLevelUp();
    MenuController::TransitionToPreviousMode();
}

#include "frontend/armory/MenuMode_Armory.described.h"
