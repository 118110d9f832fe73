// Where the strip is, who has taken it over, and what it does in each frame. Its buttons are in TopStripButtons.cpp, the counters that
// each screen has in TopStripViews.cpp, title and carousel in TopStripTitle.cpp.
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

#include "cards/HeroExperience.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/SocialServices.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/players/XUICommodityTotal.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "ui/widgets/players/XUITopStripEnergy.h"

using enum UIElement::VisibilityType;

namespace
{

// For the strip itself, which lies behind the screens, and for what it holds up before them.
constexpr int defaultZIndex = -250;
constexpr int defaultZIndexContentPromote = 300;

// A fixed id instead of a number from lastHold. RevertDepth can thus end this hold without a Hold
// object.
constexpr int transitionHold = -1;

bool HasShop()
{
    // The first part tests whether the service is there at all, and guards the call in the second.
    return *ShopServices::openShop && (*ShopServices::canOpenShop)();
}

void ShowGroup(SceneObject* group, UIElement::VisibilityType visibility)
{
    if (group)
        group->RequireComponent<UIElement>().SetVisibility(visibility);
}

void Enable(XUIButtonHelper* button, bool isEnabled)
{
    // This runs in each stable frame, so the button is touched only when its state differs.
    if (button && button->IsEnabled() != isEnabled)
        button->EnableButton(isEnabled);
}

} // namespace

void MenuOverlay_TopStrip::WhenBound()
{
    instance = this;
    MenuController::topStrip = this;
    root = &GetSceneObject().RequireComponent<UIRoot>();
    // Remembered before a hold can move the strip: ApplyDepth returns to this layer when no hold
    // names another.
    ownLayer = static_cast<Layers>(root->GetLayer());
    uiGridPartsBin->GetSceneObject().SetActive(false);
    ConnectButtons();
    SetBackButton(false, {});
    SetupView(View::Overview);
}

void MenuOverlay_TopStrip::WhenStarted()
{
    for (const auto& [energy, commodity] :
         {std::pair(energyUI_Campaign, "commodityEnergy"), std::pair(energyUI_Event, "commodityEventEnergy"),
          std::pair(energyUI_PvP, "commodityPvPEnergy")})
        if (energy)
            energy->Show(commodity);
}

// The setup becomes an empty one rather than null, since Restore uses it unchecked. Holds that end
// after this find no state and restore nothing.
void MenuOverlay_TopStrip::LetGo()
{
    // They hold callbacks, perhaps of those who hold the strip.
    dynamicSetup = std::make_shared<DynamicSetup>();
    stateStack.clear();
    onClickBackButton = {};
}

// ---- Whether it's there

void MenuOverlay_TopStrip::SetOverlayEnabled(bool enabled)
{
    if (enabled == IsOverlayEnabled())
        return;
    GetSceneObject().SetActive(enabled);
    if (enabled)
        ApplyDepth();
}

void MenuOverlay_TopStrip::Show(bool show)
{
    root->SetVisibility(show ? Visible : Hidden);
}

bool MenuOverlay_TopStrip::GetIsVisible() const
{
    return root->GetVisibility() == Visible;
}

std::int32_t MenuOverlay_TopStrip::GetLayoutVersion() const
{
    return root->GetLayoutVersion();
}

// ---- Who holds it

void MenuOverlay_TopStrip::Hold::End()
{
    // The strip is forgotten before the call, so ending a hold twice does no harm.
    if (MenuOverlay_TopStrip* living = std::exchange(strip, nullptr))
        living->End(id);
}

void MenuOverlay_TopStrip::End(int hold)
{
    // A hold doesn't know what it stands for, so its id is looked for in the hints, the depths and
    // the states.
    std::erase(upgradeHints, hold);
    if (std::erase_if(depths, [=](const DepthItem& item) { return item.id == hold; }) > 0)
        ApplyDepth();

    const auto state = std::ranges::find(stateStack, hold, &StateStackItem::id);
    if (state == stateStack.end())
        return;
    StateStackItem before = std::move(*state);
    // Say A saved the state s0, then B saved s1. If B ends first, s1 is restored. If A ends first,
    // nothing changes on screen: B's entry takes over s0 under B's id, and B's end restores that.
    const auto next = stateStack.erase(state);
    if (next == stateStack.end()) {
        Restore(before);
    } else {
        // Who came later has it still, and gives back what was there before both.
        before.id = next->id;
        *next = std::move(before);
    }
}

MenuOverlay_TopStrip::Hold MenuOverlay_TopStrip::PromoteDepth(int newDepth, int promoteContentDepth, Layers layer)
{
    // The newest entry decides the depth. Ending an older hold takes its entry from the middle and
    // leaves the newer ones in force.
    depths.push_back({++lastHold, newDepth, promoteContentDepth, layer});
    ApplyDepth();
    return {*this, lastHold};
}

void MenuOverlay_TopStrip::PromoteDepth(int zIndex)
{
    // There is one such hold at a time: a second call before RevertDepth keeps the first depth.
    if (std::ranges::find(depths, transitionHold, &DepthItem::id) != depths.end())
        return;
    depths.push_back({transitionHold, zIndex});
    ApplyDepth();
}

void MenuOverlay_TopStrip::RevertDepth()
{
    End(transitionHold);
}

void MenuOverlay_TopStrip::ApplyDepth()
{
    // The depths come from the newest entry, but the layer from the newest entry that names one. A
    // hold that gives just a depth thus leaves the strip in the layer of the hold before it.
    const DepthItem now = depths.empty() ? DepthItem{0, defaultZIndex, defaultZIndexContentPromote} : depths.back();
    Layers layer = ownLayer;
    for (const DepthItem& item : depths)
        if (item.layer != Layers::Default)
            layer = item.layer;
    // The camera belongs to the layer, so both change together, and only if the layer is really
    // another.
    if (const int number = static_cast<int>(layer); root->GetLayer() != number) {
        root->SetLayer(number);
        root->SetCameraUI(MenuController::GetLayerCamera(number));
        root->SetExcludeFromModalDepth(layer == ownLayer); // Among dialogs, those that come later lie before it.
    }
    if (UIElement* content = root->GetChild())
        content->SetZIndex(now.depth);
    for (UIElement* element : zDepthAdjustForwards)
        if (element)
            element->SetZIndex(now.promoteContentDepth);
    // The same distance the other way: 300 for the elements above means -300 for these.
    for (UIElement* element : zDepthAdjustBackwards)
        if (element)
            element->SetZIndex(-now.promoteContentDepth);
}

// ---- The back button, and what else whoever takes the strip over changes

void MenuOverlay_TopStrip::SetBackButton(bool isActive, Action onClickBack)
{
    buttonBack->SetVisibility(isActive ? Visible : Collapsed);
    backButtonIsActive = isActive;
    onClickBackButton = std::move(onClickBack);
}

/// The screen has changed below those who hold it.
void MenuOverlay_TopStrip::ForgetStates()
{
    // The first entry knows whether the settings button was visible before anybody took the strip
    // over. Later ones may have found it hidden already. Apart from this button nothing is
    // restored, and holds that end later find no state.
    if (!stateStack.empty() && stateStack.front().settingsButtonVisibility)
        buttonSettings->SetVisibility(Visible);
    stateStack.clear();
}

void MenuOverlay_TopStrip::ShowBackButton(const std::string& label, Action onClickBack)
{
    // Comes first, so that a hold which ends later can't bring back the former screen's button.
    ForgetStates();
    buttonBack->SetText(label);
    SetBackButton(true, std::move(onClickBack));
}

void MenuOverlay_TopStrip::HideBackButton()
{
    ForgetStates();
    SetBackButton(false, {});
}

MenuOverlay_TopStrip::Hold MenuOverlay_TopStrip::PushState(const std::string& label, Action onClickBack)
{
    // Everything is read before it is changed below, because this entry is what End later
    // restores.
    const bool showsSettings = buttonSettings && buttonSettings->GetVisibility() == Visible;
    stateStack.push_back(
        {++lastHold, GetIsVisible(), viewSetup, viewSetupFlags, dynamicSetup, backButtonIsActive, onClickBackButton, showsSettings});
    buttonBack->SetText(label);
    SetBackButton(true, std::move(onClickBack));
    // Hidden instead of collapsed, so that its place stays free. It was visible, so Restore or
    // ForgetStates can simply show it again.
    if (showsSettings)
        buttonSettings->SetVisibility(Hidden);
    return {*this, lastHold};
}

void MenuOverlay_TopStrip::Restore(const StateStackItem& item)
{
    Show(item.isVisible);
    SetupView(item.viewSetup, item.viewSetupFlags);
    dynamicSetup = item.dynamicSetup;
    // With the usage None there is nothing to show again beyond what SetupView has done.
    if (dynamicSetup->usage == DynamicSetup::Usage::Carousel) {
        ShowCarousel();
    } else if (dynamicSetup->usage == DynamicSetup::Usage::Title) {
        dynamicSetup->state.clear(); // It's out of date.
        ShowTitle();
    }
    SetBackButton(item.isBackButtonActive, item.backButtonHandler);
    // If the button wasn't visible when the state was saved, it is left as it is now.
    if (item.settingsButtonVisibility)
        buttonSettings->SetVisibility(Visible);
}

void MenuOverlay_TopStrip::DisableBackButton(bool disable)
{
    buttonBack->EnableButton(!disable);
}

UIElement* MenuOverlay_TopStrip::GetBackButton() const
{
    return buttonBack->GetUI();
}

// ---- Each frame

bool MenuOverlay_TopStrip::GetTutorialShowBackButton()
{
    const std::string lesson = (*LessonServices::lessonValue)("hideTopStrip");
    // Other values, also an empty one, don't concern the back button. With "1" it shows just while
    // the shop or the VIP dialog is open; with "weaponBack" also outside the mode campaignMission.
    if (lesson != "1" && lesson != "weaponBack")
        return true;
    const IMenuOverlay* shop = *MenuController::shopFoldout;
    return (shop && shop->IsOverlayEnabled()) || (*ShopServices::isVIPDialogShown)() ||
           (lesson == "weaponBack" && MenuController::GetMode() != MenuModes::campaignMission);
}

void MenuOverlay_TopStrip::EachFrame()
{
    // While the mode is changing nothing below runs, so the strip keeps its last look.
    if (!GetCurrentModeIsStable())
        return;
    // Compares the former version with the present one and stores the latter, so the lesson values
    // are looked up only after a change.
    if (std::exchange(lessonsVersion, *LessonServices::version) != *LessonServices::version) {
        isFull = (*LessonServices::lessonValue)("hideTopStrip").empty();
        hasPlayerInfo = (*LessonServices::lessonValue)("hideAllButCampaign").empty();
        // Makes ShowPlayerInfo decide anew, as hasPlayerInfo may have changed although the layout
        // hasn't.
        layoutVersion = -1;
    }
    const bool hasShop = HasShop();
    ShowGroups(hasShop);
    EnableButtons(hasShop);
    ShowPlayerInfo();
    CollectRewards();
    CheckPromotion();
}

/// A button whose screen isn't there yet is hidden, without leaving a gap.
void MenuOverlay_TopStrip::ShowGroups(bool hasShop)
{
    const auto showIf = [](bool isShown) { return isShown ? Visible : Collapsed; };
    const MenuModes mode = MenuController::GetMode();
    // Beside an open or closed foldout the shop button is hidden, not collapsed, and so keeps its
    // space.
    const Groups now{
        .back = showIf(isFull || GetTutorialShowBackButton()),
        .settings = showIf(*MissionServices::openOptions && mode == MenuModes::map),
        .shop = *MenuController::shopFoldout ? Hidden : showIf(hasShop), // Its tab takes that place.
        .leaderboards = showIf(MenuController::IsRegistered(MenuModes::leaderboard) && mode != MenuModes::inGame),
        .consumables = showIf(static_cast<bool>(*MissionServices::openConsumables)),
        .others = showIf(isFull),
    };
    // Compared as a whole with what was set last. One difference sets all groups again; without
    // one no element is touched.
    if (groups == now)
        return;
    ShowGroup(goVisibility_Back, now.back);
    ShowGroup(goVisibility_Settings, now.settings);
    ShowGroup(goVisibility_Shop, now.shop);
    ShowGroup(goVisibility_Leaderboards, now.leaderboards);
    ShowGroup(goVisibility_Consumables, now.consumables);
    for (SceneObject* group :
         {goVisibility_ArenaHero.Get(), goVisibility_CrystalAndEpicChests.Get(), goVisibility_LimitedPlay.Get(), goVisibility_Scanner.Get(),
          goVisibility_SlowMo.Get(), goVisibility_SuperCharge.Get(), goVisibility_Trophies.Get(), goVisibility_RaidBossPoints.Get()})
        ShowGroup(group, now.others);
    groups = now;
}

void MenuOverlay_TopStrip::EnableButtons(bool hasShop)
{
    // These two stay enabled during lessons that restrict the strip, while the buttons in the loop
    // follow isFull.
    Enable(buttonCash, true);
    Enable(buttonHard, true);
    for (XUIButtonHelper* button :
         {buttonArenaHero.Get(), buttonCrystals.Get(), buttonEpicChests.Get(), buttonLimitedPlay.Get(), buttonScanner.Get(),
          buttonSlowMo.Get(), buttonSuperCharge.Get(), buttonLeaderboards.Get(), buttonConsumables.Get()})
        Enable(button, isFull);
    if (commodityCashUI)
        commodityCashUI->ShowAsEnabled(hasShop);
    // Unlike cash, this counter also shows as disabled while a lesson restricts the strip.
    if (commodityHardUI)
        commodityHardUI->ShowAsEnabled(hasShop && isFull);
}

void MenuOverlay_TopStrip::ShowPlayerInfo()
{
    if (!playerInfoUI)
        return;
    const MenuModes mode = MenuController::GetMode();
    // In the game it's off, on the map it's on, and elsewhere it depends on whether the screen is
    // idle.
    const bool isEnabled = mode != MenuModes::inGame && (mode == MenuModes::map || (*MissionServices::isScreenIdle)());
    if (playerInfoUI->IsEnabled() != isEnabled)
        playerInfoUI->EnableButton(isEnabled);
    if (XUINotifyIcon* news = playerInfoUI->notifyIcon) // In his profile.
        news->SetVisibility(*SocialServices::openProfile ? Visible : Hidden);
    // Adding up the widths is worth it only after the layout has changed. The version is stored at
    // the same time, so the next frame stops here if nothing moves.
    if (std::exchange(layoutVersion, GetLayoutVersion()) == GetLayoutVersion())
        return;
    auto& element = playerInfoUI->GetSceneObject().RequireComponent<UIElement>();
    // A lesson that takes the info away leaves its space empty; a lack of room gives the space to
    // the others.
    element.SetVisibility(!hasPlayerInfo ? Hidden : HasRoomFor(element) ? Visible : Collapsed);
}

/// Beside the title, or what is there in its place, and the buttons and counters, all of which count more.
bool MenuOverlay_TopStrip::HasRoomFor(const UIElement& part) const
{
    constexpr float titleWidth = 300; ///< in layout units
    const float scale = UIManager::GetDefinitionScalar();
    const auto getSides = [](const UIElement& element) { return float(element.GetMargin().left + element.GetMargin().right); };
    // Widths and margins are in layout units and need the scale, unlike the desired sizes added
    // below. A part 200 wide with sides of 20, in a grid with sides of 30, needs (200 + 20 + 30 +
    // 300) * 2 = 1100 at a scale of 2, or 500 in the overview, which has no title.
    float needed =
        (part.GetWidth() + getSides(part) + getSides(*uiGridLayoutBase) + (viewSetup == View::Overview ? 0 : titleWidth)) * scale;
    for (const Transform* child : uiGridLayoutBase->GetTransform().GetChildren()) {
        const auto* other = child->GetSceneObject().GetComponent<UIElement>();
        // The middle is left out because titleWidth stands for it already, and the part itself
        // because its width is in the sum.
        const bool isMiddle = other == uiGridLayout_Overview || other == uiGridLayout_Title || other == uiGridLayout_Carousel;
        if (other && other != &part && !isMiddle && other->GetVisibility() != Collapsed)
            needed += other->GetDesiredSize().width;
    }
    return needed <= root->GetFinalRect().width; // The grid itself grows beyond it with what it holds.
}

/// Those that wait in the parts of weapons.
void MenuOverlay_TopStrip::CollectRewards()
{
    // The version isn't stored on this way out, so cards that change during a collection are
    // looked at once it is over.
    if (cardsVersion == ProfileManager::CardsVersion() || rewardCollection.IsRunning() || (*MissionServices::areCardRewardsShown)())
        return;
    cardsVersion = ProfileManager::CardsVersion();
    // The same change of the cards also decides whether a new level is due, which CheckPromotion
    // then offers.
    const std::optional<LevelUpInfo> level = GetLevelUpInfo();
    isLevelDue = level && level->levelsToUpgrade > 0;
    ForceCommodityUIUpdate();
    std::vector<MetaID> cards;
    for (const SharedCard& card : ProfileManager::Instance()->Cards("wpart"))
        if (!card->rewards.empty())
            cards.push_back(card->iID);
    if (!cards.empty())
        rewardCollection = World::StartTask(Collect(std::move(cards))); // Also while another screen hides the strip.
}

// Takes the cards by value, since the task goes on after CollectRewards has returned.
Task<> MenuOverlay_TopStrip::Collect(std::vector<MetaID> cards)
{
    constexpr float usualDelay = -1;
    // Lives until the reply is there, as the coroutine keeps its locals while it waits.
    const UIHelper::ServerWaitScope wait(usualDelay);
    co_await Replied(RequestCollectRewards(std::move(cards))); // Whoever shows errors tells the player of one.
}

/// Offers the player a new level when nothing else goes on.
void MenuOverlay_TopStrip::CheckPromotion()
{
    // If something is in the way, isLevelDue stays set, so the offer is put off to a later frame
    // and not lost.
    if (!isLevelDue || promotion.IsRunning() || MenuController::GetMode() != MenuModes::map || UIHelper::IsWaitingForServer() ||
        OSKHelper::Instance()->GetIsActive() || !ServerDataManager::ValidInstance() ||
        ServerDataManager::Instance()->RequestsInQueue() > 0 || UIRoot::IsModalActive() || !(*MissionServices::isScreenIdle)())
        return;
    isLevelDue = false; // Until his cards change, he is asked once.
    // The lambda captures nothing, so the task may outlive it.
    promotion = World::StartTask([]() -> Task<> { co_await (*MissionServices::checkLevelUp)(); }());
}

MenuOverlay_TopStrip::BackgroundCheck MenuOverlay_TopStrip::GetActiveBackgroundCheck() const
{
    // Reports the offer of a level, but not a collection of rewards that is running.
    return promotion.IsRunning() ? BackgroundCheck::PlayerPromotion : BackgroundCheck::None;
}

MenuOverlay_TopStrip::Hold MenuOverlay_TopStrip::SetHint_InWeaponUpgradeSequence()
{
    // A list of ids instead of a flag, so that several can give the hint at once. It lasts until
    // the last of them ends.
    upgradeHints.push_back(++lastHold);
    return {*this, lastHold};
}

bool MenuOverlay_TopStrip::GetHintInWeaponUpgradeSequence() const
{
    // Outside the armory the hint has no effect, even while somebody still holds it.
    return !upgradeHints.empty() && MenuController::GetMode() == MenuModes::armory;
}

#include "ui/shell/strip/MenuOverlay_TopStrip.described.h"
