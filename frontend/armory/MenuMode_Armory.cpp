/*
 * Runs the armoury screen around a single ArmoryView. Begin copies the request and chooses a first
 * view; later changes of weapon, part or panel go through ChangeView, which replaces the view,
 * marks the screen and tells the room to load a model or move its camera. Update handles the
 * finger first and then lets FillIfChanged pass the view to the panels. Setting off for a mission
 * and leaving are coroutines that share one handle, and weapons equipped here stay local until
 * ProcessExit_Async commits them. End empties the view, and much of the code takes a view without
 * a weapon to mean that nobody is here.
 */
#include "frontend/armory/MenuMode_Armory.h"

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/VIPManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/MissionBuffs.h"
#include "flow/LessonServices.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "frontend/armory/ArmoryLessons.h"
#include "frontend/armory/ArmoryRoom.h"
#include "frontend/armory/BestWeapon.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV4.h"
#include "frontend/cards/LevelUpSequence.h"
#include "frontend/missionflow/BossUnlock.h"
#include "frontend/missionflow/MissionStories.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/rewards/XUIPanelWeaponDuplicate.h"
#include "frontend/tutorial/ArenaTarget.h"
#include "frontend/tutorial/MissionAliases.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "player/ProfileManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponSpecTests.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/models/WeaponInstance.h"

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

/// That the mission asks for. Empty if any will do.
std::string GetWeaponType(const ArmoryRequest& request)
{
    // The required spec comes first, so its type outweighs that of the recommended one. A spec
    // without a type is passed over.
    for (const auto& spec : {request.requiredStats, request.recommendedStats})
        if (spec && !spec->type.empty())
            return spec->type;
    return {};
}

bool CanUpgrade(std::string_view weaponID, std::string_view partType)
{
    const WeaponPartCardDefinition* part = GetPartDefFromType(weaponID, partType);
    return part && GetPartLevel(*part) < GetPartMaxLevel(*part);
}

/// Whether nothing has led the player on in the meantime.
bool IsHere()
{
    // Coroutines ask this after each wait, because the player may have gone elsewhere while they
    // were suspended.
    return MenuController::GetMode() == MenuModes::armory && !MenuController::IsLeavingScreen();
}

/// Null if no finger is on a button or the like.
const UIElement* GetTouchedControl()
{
    for (const Ref<UIRoot>& root : UIRoot::GetActiveRoots())
        if (const UIElement* control = root->GetInputControl())
            return control;
    return nullptr;
}

} // namespace

MenuMode_Armory* MenuMode_Armory::GetInstance()
{
    // The screen object alone isn't enough. End empties the view, so a screen that has been left
    // gives null here.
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
    // FindPanel searches this list and `shownPanels` goes by its indices, so its order must not
    // change during a visit.
    for (XUIArmoryPanel* panel : ModeRoot()->GetComponentsInChildren<XUIArmoryPanel>(true))
        panels.emplace_back(panel);
}

void MenuMode_Armory::Begin(int prevMode)
{
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::HideBackgroundImage();
    // This is a reference to the request that the controller keeps, while `request` is this
    // visit's own copy. The copy has to be made before the lines below change the kept one, or
    // this visit would lose its ending and its mission.
    auto& wish = MenuController::RequestOf<ArmoryRequest>();
    request = wish;
    if (std::exchange(wish.ending, ArmoryRequest::Ending::None) != ArmoryRequest::Ending::None)
        wish.mission = nullptr; // When he comes back from a further screen, that mission is past.
    // A mission's own specs replace those that came with the request. Without a mission, the
    // request's specs stay in force.
    if (request.mission) {
        request.requiredStats = request.mission->MinimumWeaponSpec();
        request.recommendedStats = request.mission->RecommendedWeaponSpec();
    }
    // A campaign mission can only switch this on. If the request has already set it, it stays set
    // for other missions too.
    request.equipAfterPurchase |= IsCampaign();
    missionType = request.missionType.empty() ? BuffManager::Instance()->GetRegisteredMissionType() : request.missionType;
    if (missionType.empty())
        missionType = MissionWords::storyMissionType;
    // The room must be open before ShowFirstView, which loads a model into it and uses its orbit.
    elements.room->Open(*elements.uiElementRotateRegion);
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->SetupView(MenuOverlay_TopStrip::View::Title, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
        strip->SetupTitle("MenuMode_Armory", {.text = TextManager::Msg("TX_MAINMENU_Panel_Loadout_Title")});
        strip->Show();
    }
    // ChangeView sets the back button only when the after-mission face comes or goes. An ordinary
    // first view changes nothing there, so the button is set explicitly afterwards. Filling at
    // once means that the panels needn't wait for the first Update.
    ShowFirstView();
    ShowBackButton();
    FillIfChanged();
}

void MenuMode_Armory::End(int nextMode)
{
    // An after-mission view may have left this delegate in place, and the back key would then
    // still call a screen that is closed.
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_Armory::GoBack>(this));
    for (XUIArmoryPanel* panel : panels)
        panel->CleanUp();
    // An empty list makes the next visit call Show on every panel, whatever state this visit left
    // it in.
    shownPanels.clear();
    elements.room->Close();
    view = {};
    request = {};
    ModalDialog_NewItem::ForceRemove();
    MenuMode::End(nextMode);
}

Task<> MenuMode_Armory::ProcessExit_Async()
{
    const UIHelper::ServerWaitScope wait; // The screen is covered, and a slow server may take its time.
    co_await CommitLocalEquippedWeaponsToProfile_Async();
}

bool MenuMode_Armory::CanBeginTransitionIn()
{
    return !elements.room->IsLoading();
}

// The first answer that fits wins, so the order matters. A missing weapon or a running upgrade
// sequence outweighs the rest, then come the social side tab and the after-mission face. Only
// after these do the lessons decide.
std::string_view MenuMode_Armory::GetTutorialState() const
{
    const bool isCelebrating = std::ranges::any_of(panels, [](XUIArmoryPanel* panel) {
        const auto* details = CastTo<XUIMissionWeaponMode_DetailsV4>(panel);
        return details && details->IsShowingUpgradeSequence();
    });
    if (!view.weapon || isCelebrating)
        return "";
    if (SocialServices::isSocialOpen())
        return "sideTab";
    if (view.isAfterMission)
        return "armoryPostMission";
    const auto* lessons = TutorialManager::NullableInstance();
    if (!lessons || lessons->GetActiveTutorialID() == "upgradeWeapon")
        return view.partType.empty() ? "weapon" : "weaponPart";
    const std::string* wanted = lessons->GetActiveTutorialKey("buyWeapon");
    const bool isOnHisWay = request.mission && request.ending == ArmoryRequest::Ending::None && view.isOwned; // With the one in view.
    // This compares the equipped weapon of the type in view, not the one in view itself. If the
    // lesson wants A and B is equipped, the answer is "wrongWeapon2", unless he is on his way to a
    // mission and looks at a weapon that he owns.
    if (wanted && !wanted->empty() && !isOnHisWay && GetEquippedWeapon() != *wanted)
        return "wrongWeapon2";
    if (lessons->GetActiveTutorialID() == "arenaIntro" && view.partType.empty())
        return GetArenaTarget().isGun ? "weaponBuy" : "weapon";
    return lessons->GetActiveTutorialID() == "arena" ? "" : "weaponPart";
}

XUIArmoryPanel& MenuMode_Armory::FindPanel(const reflect::Type& type) const
{
    // Types are compared by address, so only the exact class matches and a derived panel isn't
    // found under its base. GetPanel relies on this for its static_cast.
    const auto found = std::ranges::find_if(panels, [&](XUIArmoryPanel* panel) { return &panel->GetType() == &type; });
    if (found == panels.end())
        throw std::logic_error(fmt::format("The armoury has no {}", type.name));
    return **found;
}

// ---- What is shown

void MenuMode_Armory::ShowFirstView()
{
    const WeaponCardDefinition* weapon = FindFirstWeapon();
    // Without any weapon the view stays empty, and Update does nothing.
    if (!weapon)
        return;
    // After a mission he is asked where to go next, unless the "buyWeapon" lesson has a value.
    // Then the ordinary view opens.
    if (request.ending != ArmoryRequest::Ending::None && LessonServices::lessonValue("buyWeapon").empty()) {
        ChangeView({.weapon = weapon, .isAfterMission = true});
        return;
    }
    const auto required = request.mission ? request.requiredStats : nullptr;
    const bool isAsked = required && required->CompareType(weapon->weaponType);
    // This has to come before ShowPart and ShowPanel, as both build on the weapon in view. A
    // better weapon is looked for only if the mission's requirement applies to this type.
    ShowWeapon(isAsked ? FindBestWeapon(weapon->friendlyID, *required, missionType) : weapon->friendlyID);
    // The lists of stats and parts run in parallel, so the stat at index 2 opens the part at index
    // 2. A stat that is found takes precedence over a requested panel, even if ShowPart then
    // declines because the weapon isn't his.
    const auto* part = std::ranges::find(partWeaponStatIDList, request.focusOnStat);
    if (part != partWeaponStatIDList.end())
        ShowPart(std::string(partIDList[static_cast<std::size_t>(part - partWeaponStatIDList.begin())]));
    else if (request.panel != ArmoryPanel::None)
        ShowPanel(request.panel);
}

// Tries the weapon asked for by name, then the one equipped for the type, then the first visible
// one of that type.
const WeaponCardDefinition* MenuMode_Armory::FindFirstWeapon() const
{
    std::string type = request.focusOnType.empty() ? GetWeaponType(request) : request.focusOnType;
    if (type.empty())
        type = "rifle";
    const WeaponCardDefinition* weapon = FindWeapon(request.focusOnWeapon);
    if (!weapon)
        weapon = FindWeapon(GetEquippedLocalWeaponByType(missionType, type));
    if (weapon && !weapon->hideInMenu)
        return weapon;
    // A hidden weapon is replaced by a visible one of its own type, which may differ from the type
    // asked for. If there is none, the hidden weapon is returned after all.
    const WeaponCardDefinition* visible = FindVisibleWeapon(weapon ? weapon->weaponType : type);
    return visible ? visible : weapon;
}

void MenuMode_Armory::ShowWeapon(const std::string& friendlyID)
{
    if (const WeaponCardDefinition* weapon = FindWeapon(friendlyID))
        ChangeView({.weapon = weapon});
}

// Only weapon and part are set in the new view, so an open panel closes and the after-mission face
// goes away. The other Show methods reset what they don't name in the same way.
void MenuMode_Armory::ShowPart(const std::string& partType)
{
    if (partType.empty() || (view.isOwned && GetPartDefFromType(view.weapon->friendlyID, partType)))
        ChangeView({.weapon = view.weapon, .partType = partType});
}

void MenuMode_Armory::ShowPanel(ArmoryPanel panel)
{
    const SharedCard card = ProfileManager::Instance()->FindCard(view.weapon->friendlyID);
    // The panel for copies needs a card that he owns and for which FindBuff finds something. Other
    // panels open without a check here.
    if (panel != ArmoryPanel::Copies || (card && XUIPanelWeaponDuplicate::FindBuff(*card)))
        ChangeView({.weapon = view.weapon, .panel = panel});
}

void MenuMode_Armory::ShowAfterMission()
{
    // GetEquippedWeapon goes by the type of the weapon in view, so there must already be one. If
    // nothing is equipped for that type, the weapon in view stays.
    const WeaponCardDefinition* equipped = FindWeapon(GetEquippedWeapon());
    ChangeView({.weapon = equipped ? equipped : view.weapon, .isAfterMission = true});
}

void MenuMode_Armory::ChangeView(ArmoryView next)
{
    // Both comparisons need the old view, so they are made before it is overwritten.
    const WeaponCardDefinition* earlier = view.weapon;
    const bool isOtherFace = next.isAfterMission != view.isAfterMission;
    view = std::move(next);
    // Callers leave `isOwned` unset. It is worked out here, and again at each fill, since a
    // purchase can change it while the view stays the same.
    view.isOwned = ProfileManager::Instance()->HasCard(view.weapon->friendlyID);
    isViewNew = true;
    MarkChanged();
    if (isOtherFace)
        ShowBackButton();
    if (view.weapon != earlier || isOtherFace)
        elements.room->GetOrbit()->Reset();
    // For another weapon the camera has to wait for its model, so OnLoaded aims it. For the same
    // one it glides to the part straight away.
    if (view.weapon != earlier)
        elements.room->Load(view.weapon->friendlyID, Bind<&MenuMode_Armory::OnLoaded>(this));
    else
        elements.room->LookAt(view.partType, ModelOrbit::Pace::Gliding);
}

void MenuMode_Armory::OnLoaded(WeaponInstance* weapon)
{
    // The part is read from the view now, not from when loading began, so one opened in the
    // meantime is still what the camera goes to.
    elements.room->LookAt(view.partType, ModelOrbit::Pace::AtOnce);
    // A pair has a second model, and both need the stats. The loop ends at the first index without
    // a model.
    for (int i = 0; const WeaponInstance* model = GetLoadedWeapon(i); ++i)
        if (auto* controller = model->GetSceneObject().GetComponent<WeaponController>())
            controller->SetWeaponStats(WeaponStats::FromProfileWeapon(view.weapon->friendlyID, ""));
    // Without a model the panels aren't told of one, but they are still filled again.
    if (weapon)
        for (XUIArmoryPanel* panel : panels)
            panel->WhenLoaded(*weapon);
    MarkChanged();
}

void MenuMode_Armory::Update()
{
    if (!view.weapon)
        return;
    // Touches come before the fill, so a view that a tap has changed reaches the panels in this
    // same frame.
    UpdateTouch();
    // Cards and VIP can change without a call to MarkChanged. Comparing their versions with those
    // of the last fill catches that.
    if (cardsVersion != ProfileManager::CardsVersion() || vipVersion != VIPManager::Instance()->GetCacheVersion())
        MarkChanged();
    FillIfChanged();
    const bool isWhole = view.partType.empty() && !view.isAfterMission; // Then rows lie below, and at the left of his own ones.
    // A whole weapon that he owns gives {0.1, 0.1}, one that he doesn't own {0, 0.1}, and a part
    // or the after-mission face {0, 0}.
    elements.room->Film({isWhole && view.isOwned ? 0.1f : 0, isWhole ? 0.1f : 0});
    // `shownPanels` has its full size by now: a weapon gets into the view only through ChangeView,
    // which marks the screen, and the fill that follows sizes the list.
    for (std::size_t i = 0; i < panels.size(); ++i)
        if (shownPanels[i])
            panels[i]->DoUpdate();
}

void MenuMode_Armory::FillIfChanged()
{
    // The mark is cleared before the panels are filled, so one that is set during the fill isn't
    // lost and leads to another fill in the next frame.
    if (!std::exchange(isChanged, false) || !view.weapon)
        return;
    // The exchange stores the current version and returns the old one for the comparison. With 7
    // stored and 8 current it yields true and leaves 8 behind.
    const bool hasOtherCards = std::exchange(cardsVersion, ProfileManager::CardsVersion()) != ProfileManager::CardsVersion();
    vipVersion = VIPManager::Instance()->GetCacheVersion();
    view.isOwned = ProfileManager::Instance()->HasCard(view.weapon->friendlyID);
    // Lessons follow only a new view or new cards, not every mark. `isViewNew` is cleared before
    // the call, so a change of view made inside it counts as new again at the next fill.
    if (std::exchange(isViewNew, false) || hasOtherCards)
        FollowArmoryLessons(*this);
    InitialiseMissionPerks(missionType, view.weapon->weaponType); // Copies and the weapon that he takes along change the buffs in force.
    // This has to be read before the resize. On the first fill of a visit Show is called for every
    // panel, later only for those whose visibility changes, while visible ones are filled each
    // time.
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

void MenuMode_Armory::UpdateTouch()
{
    ModelOrbit& orbit = *elements.room->GetOrbit();
    orbit.Update();
    if (orbit.HasDragBegun()) {
        const UIElement* control = GetTouchedControl();
        // Decided when the drag begins and kept until the next one, because the code below needs
        // it when the finger is lifted. An open dialog or a wait for the server counts like a
        // control.
        beganOnControl = control || MenuController::IsDialogOpen() || UIHelper::IsWaitingForServer();
        // A panel that lets drags through allows the weapon to be turned from on top of its
        // controls. `beganOnControl` stays true even so, and lifting the finger there closes
        // nothing.
        const bool isLetThrough = control && std::ranges::any_of(panels, [&](const Ref<XUIArmoryPanel>& panel) {
                                      return panel->LetsDragsThrough() && control->GetTransform().IsChildOf(&panel->GetTransform());
                                  });
        if (beganOnControl && !isLetThrough)
            orbit.EndDrag();
    }
    // While the lessons' finger points at something, a touch beside it closes nothing.
    if (!orbit.HasTouchEnded() || beganOnControl || WasDragged() || !UIRoot::GetAllowedElements().empty())
        return;
    // A click beside everything goes back one step, from a part to the whole weapon or out of the
    // panel for copies. Other panels stay open.
    if (!view.partType.empty())
        ShowPart({});
    else if (view.panel == ArmoryPanel::Copies)
        ShowPanel(ArmoryPanel::None);
}

WeaponInstance* MenuMode_Armory::GetLoadedWeapon(int index) const
{
    return elements.room->GetWeapon(index);
}

Camera& MenuMode_Armory::GetRoomCamera() const
{
    return *elements.room->roomCamera;
}

bool MenuMode_Armory::WasDragged() const
{
    const ModelOrbit* model = elements.room->GetOrbit();
    // A drag of 0.009 of the screen still counts as a click, one of 0.01 no longer does.
    return model && model->GetDragLength() >= longestClick;
}

// ---- The mission

bool MenuMode_Armory::IsCampaign() const
{
    // False without a mission. Otherwise a campaign is whatever is neither event, arena nor PVP.
    return request.mission && !request.mission->IsEvent() && !request.mission->IsArena() && !request.mission->IsPVP();
}

bool MenuMode_Armory::IsWeaponAskedFor() const
{
    const std::string type = GetWeaponType(request);
    return type.empty() || type == view.weapon->weaponType;
}

std::shared_ptr<const MissionWeaponSpec> MenuMode_Armory::GetRequiredStats() const
{
    return IsWeaponAskedFor() ? request.requiredStats : nullptr;
}

std::shared_ptr<const MissionWeaponSpec> MenuMode_Armory::GetRecommendedStats() const
{
    return IsWeaponAskedFor() ? request.recommendedStats : nullptr;
}

CriteriaPanelData::State MenuMode_Armory::GetDemand(std::string_view partType) const
{
    using enum CriteriaPanelData::State;
    const auto type = std::ranges::find(partIDList, partType);
    // A part type that isn't in the list has no stat to test, so nothing is demanded of it.
    if (type == partIDList.end())
        return Met;
    const WeaponStatID stat = partWeaponStatIDList[static_cast<std::size_t>(type - partIDList.begin())];
    // The whole weapon is tested, and then only this part's stat is looked for among the failures.
    const auto isLacking = [&](const std::shared_ptr<const MissionWeaponSpec>& spec) {
        return spec && std::ranges::count(TestWeaponSpec(view.weapon->friendlyID, *spec, missionType).fails, stat) > 0;
    };
    // A part that falls short of both specs is Required, as that one is asked first.
    return isLacking(GetRequiredStats()) ? Required : isLacking(GetRecommendedStats()) ? Suggested : Met;
}

std::string MenuMode_Armory::FindLackingPart(std::string_view after) const
{
    const auto current = std::ranges::find(partIDList, after);
    // The search starts behind the given part and wraps round without coming back to it. With five
    // parts and index 3 given, it visits 4, 0, 1 and 2. An unknown or empty type starts at 0 and
    // visits all five.
    const std::size_t first = current == partIDList.end() ? 0 : static_cast<std::size_t>(current - partIDList.begin()) + 1;
    const std::size_t count = current == partIDList.end() ? partIDList.size() : partIDList.size() - 1;
    for (std::size_t i = 0; i < count; ++i) {
        const std::string_view type = partIDList[(first + i) % partIDList.size()];
        // A part that falls short but is already at its highest level is skipped, since the player
        // can do nothing about it here.
        if (GetDemand(type) != CriteriaPanelData::State::Met && CanUpgrade(view.weapon->friendlyID, type))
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
    // This changes only the local choice, which GetEquippedWeapon reads back at once. The profile
    // gets it in ProcessExit_Async.
    EquipWeaponLocal(missionType, view.weapon->weaponType, view.weapon->friendlyID);
    MarkChanged();
}

bool MenuMode_Armory::CanStartMission() const
{
    // An event's own screen knows whether its stage can be played.
    if (!view.isOwned || !request.mission || !request.mission->IsCampaignMission() || !IsWeaponAskedFor() ||
        request.ending != ArmoryRequest::Ending::None)
        return false;
    const auto required = GetRequiredStats();
    // Only the required spec can hold him back. Falling short of the recommended one doesn't.
    return !required || TestWeaponSpec(view.weapon->friendlyID, *required, missionType).passed;
}

void MenuMode_Armory::StartMission()
{
    // GoBack uses the same handle for Leave, so only one way out runs at a time, and a second tap
    // can't ask for the energy again.
    if (CanStartMission() && !leaving.IsRunning())
        leaving = StartCoroutine(GoToMission());
}

Task<> MenuMode_Armory::GoToMission()
{
    Equip();
    // The coroutine holds its own pointer, because End clears the request and that may happen
    // during the wait below.
    const std::shared_ptr<MissionInstance> mission = request.mission;
    if (TutorialManager* lessons = TutorialManager::NullableInstance(); lessons && lessons->GetActiveTutorialID() == "2ndUpgrade")
        lessons->ConsumeAndClear("2ndUpgrade");
    // He stays if he doesn't get the energy, and nothing more happens if he has left during the
    // wait. The weapon remains equipped either way.
    if (!co_await ShopServices::getEnergy(mission->MissionType(), mission->GetMissionData()->costsb) || !IsHere())
        co_return;
    // The session has to be in place before the change to the map, which loads it.
    MenuController::Instance()->gamePlayGameSession = MakeMissionSession(*mission);
    if (!MissionStories::TellIntro(*mission))
        MenuController::TransitionToMode(MenuModes::map); // Which loads it.
}

// ---- The way back

void MenuMode_Armory::ShowBackButton()
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (strip && view.isAfterMission)
        strip->HideBackButton();
    else if (strip)
        strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"), Bind(this, [](MenuMode_Armory& self, UIControl&) { self.GoBack(); }));
    const auto backKey = Bind<&MenuMode_Armory::GoBack>(this); // Without the button it would end the game.
    // Removing it first keeps it from piling up when this runs repeatedly, and takes it away when
    // the ordinary face returns.
    MenuController::Instance()->PopBackButtonDelegate(backKey);
    if (view.isAfterMission)
        MenuController::Instance()->PushBackButtonDelegate(backKey);
}

void MenuMode_Armory::GoBack()
{
    // The order sets where each step back leads. An open panel closes first. After a mission the
    // next step is the question where to go, even from a part; otherwise a part leads to the whole
    // weapon, and from there he leaves.
    if (view.isAfterMission)
        MenuController::TransitionToHome();
    else if (view.panel != ArmoryPanel::None)
        ShowPanel(ArmoryPanel::None);
    else if (view.weapon && request.ending != ArmoryRequest::Ending::None)
        ShowAfterMission();
    else if (!view.partType.empty())
        ShowPart({});
    else if (!leaving.IsRunning())
        leaving = StartCoroutine(Leave());
}

Task<> MenuMode_Armory::Leave()
{
    co_await CheckForAutoLevelUp();
    // The level-up can take a while, and he mustn't be pulled out of a screen that he has since
    // gone to.
    if (!IsHere())
        co_return;
    // A boss unlock is checked only on the way back to missions. Its story, if there is one,
    // replaces the previous screen as the destination.
    const bool leadsToMissions = PreviousMode() == MenuModes::map || PreviousMode() == MenuModes::campaignMission;
    if (std::optional<StoryRequest> story = leadsToMissions ? CheckBossUnlock() : std::nullopt)
        MenuController::TransitionToMode(MenuModes::storyBoard, *std::move(story));
    else
        MenuController::TransitionToPreviousMode();
}

#include "frontend/armory/MenuMode_Armory.described.h"
