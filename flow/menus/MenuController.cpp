/*
 * Turns wishes to go to a screen into changes that ManagedMenuModeController carries out, and
 * chooses the first screen after a boot. A step passes TransitionToMode, which tests it and puts
 * it on the mode stack, and then SetMode, which asks the controller; ProcessTransitionOut starts
 * the coroutine that does the work. The stack is the player's way back, and going to the map
 * empties it. A refused step is remembered so that it can be repeated later. The menus may not
 * exist yet or any more, so the static queries answer with null, undefined or an empty list then.
 */
#include "flow/menus/MenuController.h"

#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "core/EnumHelper.h"
#include "core/FlowAnalytics.h"
#include "core/Helper.h"
#include "core/Restart.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/sound/Sound.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/ManagedMenuModeController.h"
#include "flow/menus/MenuControllerAssets.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/screens/BootUI.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "platform/DeviceSettings.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIMeshSpawner.h"

namespace
{

/// Of the controller. It stays loaded for the next boot.
Global<std::shared_ptr<AssetRef>> menuControllerAsset;

/// Whether the last step that a screen has refused was back to the previous one.
Global<bool> isRefusedStepBack;

using enum MenuModes;

/// Whether the player's way back leads over the mode.
bool IsOnStack(MenuModes mode)
{
    // The map isn't named here, because TransitionToMode deals with it first: it empties the stack
    // instead of standing on it.
    return mode != booted && mode != debug && mode != noMode;
}

BootUI* FindBootUI()
{
    const auto* boot = GameFlowController::Instance();
    return boot ? boot->GetBootUI() : nullptr;
}

void ShowBootUI(bool show)
{
    if (BootUI* screen = FindBootUI())
        screen->ShowBootUI(show);
}

/// It goes on afterwards.
void CoverBootUI(bool cover)
{
    if (BootUI* screen = FindBootUI())
        screen->GetSceneObject().SetActive(!cover);
}

/// Dialogs that a restart leaves open don't hold it up.
Task<> ShowUntilRestart(Task<> step)
{
    // The step runs as a task of its own, so this wait can end without it. After a forced restart
    // its dialog may still be open, but nobody waits for it.
    const TaskHandle shown = World::StartTask(std::move(step));
    while (shown.IsRunning() && !*Restart::forced)
        co_await NextFrame{};
}

} // namespace

Hook<bool()> MenuController::acceptsBackButton{&UIManager::GetProcessControlEvents};

// ---- Its life

Task<> MenuController::LoadAndCreateMenuController(std::shared_ptr<IProgress> progress)
{
    // Set before the menus exist, because WhenStarted already hands it to the first change.
    progressInterface = std::move(progress);
    if (!*menuControllerAsset)
        menuControllerAsset = AssetManager::LoadAsset("Assets/Interface/ModePrefabs/PF_MenuController.prefab", true);
    co_await *menuControllerAsset;
    // Menus that are already there are kept; a second copy isn't made, although the asset is
    // loaded for them as well.
    if (NullableInstance())
        co_return;
    const auto* original = (*menuControllerAsset)->GetAsset<SceneObject>();
    if (!original) {
        // The member must be empty before the exception leaves, or the next boot would await the
        // same failed asset instead of loading it. The local pointer still knows the path.
        const std::shared_ptr<AssetRef> missing = std::exchange(*menuControllerAsset, nullptr);
        AssetManager::UnloadAsset(missing); // The next boot may find it.
        throw std::runtime_error(missing->AssetPath());
    }
    SceneObject& menus = World::Instantiate(*original);
    menus.SetName(UIAssetName(menus));
    Scene::KeepThroughLoads(menus);
    co_await EndOfFrame{};
    co_await EndOfFrame{};
    Instance();
}

Task<> MenuController::ReleaseMenuController()
{
    if (const MenuController* menus = Instance()) {
        // The controller may stand below other objects, so the top of its tree is looked for and
        // all of it destroyed.
        Transform* top = &menus->GetTransform();
        while (top->GetParent())
            top = top->GetParent();
        World::Destroy(&top->GetSceneObject());
    }
    co_await EndOfFrame{};
}

std::shared_ptr<ZubYieldInstruction> MenuController::LoadMenuControllerAssets()
{
    return GameAssetManager::Instance()->LoadSingletonAsset<MenuControllerAssets>(
        "Assets/Interface/Scenes/BuildPrefabs/PF_MenuControllerAssets.prefab", false);
}

std::string MenuController::UIAssetName(const SceneObject& object)
{
    return fmt::format("UIAsset::{} [{}]", object.GetName(), object.GetInstanceId());
}

void MenuController::Activate(bool active)
{
    MenuController* menus = Instance();
    if (!menus)
        return;
    menus->menuRunning = active;
    menus->GetSceneObject().SetActive(active);
    // PanicExit only sets its flag while the menus aren't running. The exit is made up for here,
    // as soon as they are.
    if (active && menus->panicExit)
        SetMode(MenuModes::exit);
}

Task<> MenuController::SetFrontendInitialMode(int bootCount)
{
    const bool isColdBoot = bootCount == 0;
    const bool isFirstVipDue = ScreenSteps::isFirstVipDue();
    // If both are due, the VIP offer wins: next is then the map, ShowFirstSteps shows the offer
    // and returns inGame, and the player comes to the game only after it.
    const bool isTutorialDue = ScreenSteps::isTutorialDue() && !isFirstVipDue;
    MenuModes next = isTutorialDue ? inGame : map;
    // A match that is still open outranks the tutorial. If it isn't resumed, the player goes to
    // the map, with its first steps.
    if (ScreenSteps::isMatchOpen(isColdBoot))
        next = co_await ScreenSteps::resumeMatch(isColdBoot) ? inGame : map;
    // For the tutorial and the first VIP offer the boot screen stays up until the change below is
    // over, so that something is shown while the level loads.
    if (!isTutorialDue && !isFirstVipDue)
        ShowBootUI(false);
    if (next == map)
        next = co_await ShowFirstSteps(isFirstVipDue);
    if (*Restart::forced)
        co_return;
    // The mode left is given as noMode although it is booted, which keeps ShowSteps from showing
    // the adverts, rewards and VIP offer between the two. No cover is asked for.
    if (GetMode() == booted && !menuModeController->IsChanging()) // Or the player has gone elsewhere, as from an offer.
        co_await menuModeController->ChangeModeAsync(noMode, next, *progressInterface, false);
    ShowBootUI(false);
    if (Camera* camera = MainUICamera())
        camera->GetSceneObject().SetActive(true);
}

Task<MenuModes> MenuController::ShowFirstSteps(bool isFirstVipDue)
{
    const std::string variant = MetaConstsManager::metaConsts->expm08Data.Value();
    if (variant != "testC" && ScreenSteps::dailyRewards.isDue(noMode, map)) {
        PlayMainUIAudio(true);
        co_await ShowUntilRestart(ScreenSteps::ShowDailyRewards(noMode, map));
    }
    // The variant testC leaves out the daily rewards as well as the offer, testA and testB only
    // the offer. With other values both come when they are due.
    const bool isVipAllowed = variant != "testA" && variant != "testB" && variant != "testC";
    if (*Restart::forced || !isVipAllowed || !(isFirstVipDue || ScreenSteps::vipOffer.isDue(noMode, map)))
        co_return map;
    PlayMainUIAudio(true);
    EnableUIReflectionProbe(true);
    CoverBootUI(true);
    co_await ShowUntilRestart(ScreenSteps::vipOffer.show(noMode, map));
    // Only on the way into the game does the boot screen come back, to stand there while the level
    // loads. Before the map it stays covered, and SetFrontendInitialMode hides it at the end.
    if (isFirstVipDue)
        CoverBootUI(false);
    co_return isFirstVipDue ? inGame : map;
}

void MenuController::Shutdown() const
{
    menuModeController->Shutdown();
}

void MenuController::WhenCreated()
{
    cameras = {{{"uiCameraMain", 8, false},
                {"uiCameraOverlay", 12},
                {"uiCameraOverlayShop", 22},
                {"uiCameraConfirmation", 21},
                {"uiCameraConfirmationOverlay"},
                {"uiCameraBackground", 13, false},
                {"uiCameraTransition", 15, false},
                {"uiCameraTutorialForeground", 20},
                {"uiCameraPuppetCollision"}}};
    uiHelper = std::make_shared<UIHelper>();
    const bool isLowMemory = DeviceSettings::Instance()->UseSmallMemoryModel();
    const auto& consts = *MetaConstsManager::metaConsts;
    menuModeController = std::make_shared<ManagedMenuModeController>(isLowMemory);
    // The flag serves as an index: 0 is the map for normal memory, 1 the one for low memory. The
    // server's overrides follow, because they are meant to change what the built-in map has set.
    menuModeController->compatibility.Apply(modeCompatibilityMaps[isLowMemory]);
    menuModeController->compatibility.Apply(isLowMemory ? consts.uiModeCompatibilityOverridesL : consts.uiModeCompatibilityOverridesH);
}

void MenuController::WhenStarted()
{
    UIMeshSpawner::interfaceCamera = MainUICamera();
    // With undefined as the mode left, Change shows none of the steps that come between screens.
    StartChange(undefined, boot, false);
}

void MenuController::EachFrame()
{
    if (Input::WentDown(KeyCode::Escape) && acceptsBackButton()) {
        // Only the newest handler gets the key, and the strip gets it when there is none. The
        // handler is copied before the call, so it may take itself off the stack while it runs.
        if (!backButtonDelegateStack.empty())
            BackButtonDelegate(backButtonDelegateStack.back().handler)();
        else if (IMenuOverlay* strip = *topStrip)
            strip->HandleAndroidBackButton();
    }
    // Read after the back key but before the controller's update. EachFrameLate compares it with
    // the mode then, so a change made by either update restarts the inactivity time.
    frameStartMenuMode = GetMode();
    menuModeController->UpdateController();
    const MenuModes mode = GetMode();
    // In play and during a change the strips are left as they are.
    if (mode == inGame || mode == noMode)
        return;
    const StripUsage usage = GetOverlayStripUsage(mode);
    // Compared first, so that the strip is called only when its state has to change and not in
    // each frame.
    if (IMenuOverlay* strip = *topStrip; strip && strip->IsOverlayEnabled() != usage.top)
        strip->SetOverlayEnabled(usage.top);
    if (IMenuOverlay* foldout = *socialFoldout; foldout && foldout->IsOverlayEnabled() != usage.right)
        foldout->SetOverlayEnabled(usage.right);
}

void MenuController::EachFrameLate()
{
    menuModeController->LateUpdateController();
    if (GetMode() != frameStartMenuMode)
        GameFlowController::ResetInactivityTimeOut();
}

void MenuController::WhenDestroyed()
{
    currentMenuMode = undefined;
    // A change under way holds a pointer to the controller, so dropping this one might not end it.
    // Release therefore lets go of the screens and their templates explicitly.
    menuModeController->Release();
    menuModeController = nullptr;
}

// ---- Screens

ManagedMenuModeController* MenuController::GetModes()
{
    const MenuController* menus = NullableInstance();
    return menus ? menus->menuModeController.get() : nullptr;
}

MenuModes MenuController::GetMode()
{
    const ManagedMenuModeController* modes = GetModes();
    return modes ? static_cast<MenuModes>(modes->CurrentMode()) : undefined;
}

bool MenuController::IsLeavingScreen()
{
    const ManagedMenuModeController* modes = GetModes();
    const MenuMode* screen = modes ? modes->GetMenuMode(GetMode()) : nullptr; // Many ask in each frame, for which a cast takes too long.
    // True from the moment a screen starts to go out until the next one begins, and for as long as
    // the mode is exit. Without menus it's false.
    return modes && (modes->IsChanging() || GetMode() == MenuModes::exit || (screen && screen->TransitionOutActive()));
}

bool MenuController::IsChangeAllowed(MenuModes newMode)
{
    const ManagedMenuModeController* modes = GetModes();
    if (!modes)
        return false;
    auto* screen = modes->CurrentLogicMode<MenuMode>();
    // An exit gets past this even during a change; PrepareChange then hands it to the controller,
    // which goes there when the change allows.
    if (IsLeavingScreen() && newMode != MenuModes::exit)
        return false;
    // After a panic only the way out, or the screen that explains it, is open. This comes before
    // the current screen is asked, so that it can't refuse.
    if (NullableInstance()->panicExit)
        return newMode == MenuModes::exit || newMode == errorTrampoline;
    return !screen || screen->IsChangeAllowed(newMode);
}

void MenuController::GoOrWish(MenuModeData step)
{
    // During a mission the step is first offered to takeWish. If that accepts it, no change is
    // made now; if not, it's treated like any other step.
    if (GetMode() != inGame || !ScreenSteps::takeWish(step))
        TransitionToMode(std::move(step));
}

void MenuController::TransitionToMode(MenuModes mode, MetaID userMetaID, int userInt1, int userInt2)
{
    TransitionToMode(MenuModeData{mode, std::move(userMetaID), userInt1, userInt2});
}

void MenuController::TransitionToMode(MenuModeData step)
{
    // Copied, because the step is moved onto the stack below and the mode is still needed after
    // that.
    const MenuModes mode = step.mode;
    if (!MayGo(step) || !HasScreen(mode)) {
        // The mission for this step has been prepared beforehand. As the player doesn't get there,
        // it mustn't begin with some later change.
        if (mode == inGame)
            DropNextSession();
        return;
    }
    if (mode == map) {
        ResetModeStack();
        // The map has no entry on the stack, so its request is kept apart, where GetRequest looks
        // for it.
        NullableInstance()->mapRequest = std::move(step.request);
    } else if (IsOnStack(mode)) {
        GetModeStack().push_back(std::move(step));
    }
    SetMode(mode);
}

bool MenuController::MayGo(const MenuModeData& step)
{
    const bool mayGo = IsChangeAllowed(step.mode);
    if (MenuController* menus = NullableInstance()) {
        // An allowed step clears the memory of an earlier refusal, and a refused one replaces it.
        // The flag for a step back is reset too, so TransitionToPreviousMode has to set it after
        // this call.
        menus->refusedStep = mayGo ? MenuModeData() : step;
        isRefusedStepBack = false;
    }
    return mayGo;
}

void MenuController::TransitionToRefusedMode(MenuModes mode)
{
    MenuController* menus = NullableInstance();
    // Taken out, so that a refused step is repeated once at most. It counts only if it led to the
    // mode asked for; otherwise the player goes to that mode without any further data.
    const MenuModeData refused = menus ? std::exchange(menus->refusedStep, {}) : MenuModeData();
    // A refused step back is repeated as one. As a step forward it would lengthen the stack
    // instead of shortening it.
    if (refused.mode == mode && *isRefusedStepBack)
        TransitionToPreviousMode();
    else
        GoOrWish(refused.mode == mode ? refused : MenuModeData{mode});
}

std::any& MenuController::GetRequest()
{
    static Global<std::any> none; // Of a screen that isn't on the way, as after SetMode.

    const MenuModes mode = GetMode();
    if (mode == map)
        return NullableInstance()->mapRequest;
    std::vector<MenuModeData>& stack = GetModeStack();
    // Searched from the end: if armory is still current while storyBoard has been pushed behind
    // it, the entry for armory is found one place further down. The reference returned points into
    // the stack, so it mustn't be kept when that changes.
    const auto own = std::ranges::find(stack.rbegin(), stack.rend(), mode, &MenuModeData::mode); // The next screen's may stand behind it.
    if (own != stack.rend())
        return own->request;
    // Emptied at each call, so that what one screen has put into it doesn't reach the next.
    none->reset();
    return *none;
}

void MenuController::TransitionToPreviousMode()
{
    std::vector<MenuModeData>& stack = GetModeStack();
    if (stack.size() < 2) {
        if (IsChangeAllowed(map))
            TransitionToMode(map);
        return;
    }
    // A copy, because the entry is removed from the stack before it is used.
    const MenuModeData previous = stack[stack.size() - 2];
    if (!MayGo(previous)) {
        isRefusedStepBack = true;
        return;
    }
    stack.resize(stack.size() - 2);
    // If the player has been there before, the way there counts.
    const auto isSame = [&](const MenuModeData& each) { return each.mode == previous.mode && each.userMetaID == previous.userMetaID; };
    // From armory, storyBoard, armory, profileView the way back leads to armory. The resize leaves
    // armory, storyBoard; the first armory is found there, so all of it goes, and TransitionToMode
    // pushes armory as the only entry. Without the erase, going back and forth would pile up
    // entries.
    stack.erase(std::ranges::find_if(stack, isSame), stack.end());
    TransitionToMode(previous);
}

void MenuController::DropNextSession()
{
    // With no change under way the next session is simply taken back. During one, a UI session
    // takes its place for the screen that is coming, unless that change itself leads into the
    // game: then the queued mission is the right one and stays.
    if (!IsLeavingScreen())
        GameSessionController::SetNextSession(nullptr);
    else if (NullableInstance()->requestedMode != inGame) // Otherwise he has asked twice.
        GameSessionController::SetNextSession(CreateUISession("Mission UI"));
}

bool MenuController::IsRegistered(MenuModes mode)
{
    const ManagedMenuModeController* modes = GetModes();
    return modes && modes->GetManagedMode(mode);
}

bool MenuController::HasScreen(MenuModes mode)
{
    const bool hasScreen = IsRegistered(mode);
    if (!hasScreen)
        Log::Error(fmt::format("There is no screen for the mode \"{}\".", EnumHelper::EnumName(mode)));
    return hasScreen;
}

// The test that SetMode and ForceSetMode share; null means that there is nothing more to do.
// During a change only an exit is noted, all else is dropped, and from exit no way leads on.
ManagedMenuModeController* MenuController::PrepareChange(MenuModes mode)
{
    ManagedMenuModeController* modes = GetModes();
    if (!modes || !HasScreen(mode))
        return nullptr;
    if (modes->IsChanging()) {
        if (mode == MenuModes::exit)
            modes->ExitAfterChange();
        return nullptr;
    }
    if (GetMode() == MenuModes::exit)
        return nullptr;
    NullableInstance()->requestedMode = mode;
    if (OSKHelper* typing = OSKHelper::NullableInstance())
        typing->Finish(false); // Or keys pressed on the new screen would go into a text of the old one.
    return modes;
}

void MenuController::SetMode(MenuModes mode)
{
    ManagedMenuModeController* modes = PrepareChange(mode);
    if (!modes)
        return;
    GameFlowController::ResetInactivityTimeOut();
    // Read before the change, which replaces it. The first broadcast goes out while the old mode
    // is still current, the second only if the controller has accepted the change.
    const MenuModes oldMode = GetMode();
    changeRequested->Broadcast("changeRequested", oldMode, mode);
    if (modes->ChangeLogicMode(static_cast<int>(mode), true))
        NullableInstance()->BroadcastModeChange(mode, oldMode);
}

void MenuController::ForceSetMode(MenuModes mode)
{
    // Unlike SetMode, this neither announces the request beforehand nor restarts the inactivity
    // time.
    ManagedMenuModeController* modes = PrepareChange(mode);
    const MenuModes oldMode = GetMode();
    if (modes && modes->ForceLogicMode(static_cast<int>(mode)))
        NullableInstance()->BroadcastModeChange(mode, oldMode);
}

void MenuController::BroadcastModeChange(MenuModes newMode, MenuModes oldMode)
{
    MenuModeChangedEventArgs arguments(oldMode, newMode);
    EventManager::BroadcastEvent("OnMenuModeChanged", this, &arguments);
}

std::vector<MenuModeData>& MenuController::GetModeStack()
{
    static Global<std::vector<MenuModeData>> none;
    if (MenuController* menus = Instance())
        return menus->modeStack;
    // Without menus the callers get this spare list. It is cleared at each call, so nothing they
    // push into it lasts.
    none->clear();
    return *none;
}

MenuModes MenuController::GetPreviousMode()
{
    const std::vector<MenuModeData>& stack = GetModeStack();
    // The last entry is the current screen's own, so the previous one is the second from the end.
    // Fewer than two entries mean the map, as in TransitionToPreviousMode.
    return stack.size() < 2 ? map : stack[stack.size() - 2].mode;
}

bool MenuController::GetHasPushedMode(MenuModes mode)
{
    return std::ranges::any_of(GetModeStack(), [mode](const MenuModeData& each) { return each.mode == mode; });
}

void MenuController::PushMode(MenuModes mode, MetaID userMetaID, int userInt1, int userInt2)
{
    // Adds an entry to the way back without going there, and without the tests that
    // TransitionToMode makes.
    GetModeStack().push_back({mode, std::move(userMetaID), userInt1, userInt2});
}

void MenuController::RemovePreviousMode()
{
    // Removes the last entry, whatever its mode, and does nothing with an empty stack.
    if (!GetModeStack().empty())
        GetModeStack().pop_back();
}

int MenuController::RemovePreviousMode(MenuModes mode)
{
    // Removes the mode wherever it stands on the stack, and returns how many entries that were.
    return static_cast<int>(std::erase_if(GetModeStack(), [mode](const MenuModeData& each) { return each.mode == mode; }));
}

void MenuController::ForceRestart()
{
    if (!NullableInstance())
        return;
    Sound::StopEverything(0.2f);
    // Set before the exit is asked for, so that waits such as ShowUntilRestart end even if the
    // change can't start at once.
    Restart::forced = true;
    SetMode(MenuModes::exit);
}

void MenuController::PanicExit()
{
    MenuController* menus = NullableInstance();
    // Only the first call does something. The flag isn't taken back here, so IsChangeAllowed stays
    // strict from then on.
    if (!menus || std::exchange(menus->panicExit, true))
        return;
    if (menus->menuRunning) // Otherwise there is nothing to leave yet.
        SetMode(MenuModes::exit);
}

MenuMode* MenuController::RawLogicMode(MenuModes mode)
{
    const ManagedMenuModeController* modes = GetModes();
    return modes ? modes->GetMenuMode(mode) : nullptr;
}

MenuMode* MenuController::FindMode(const std::type_info& type)
{
    const ManagedMenuModeController* modes = GetModes();
    return modes ? modes->GetMenuMode(type) : nullptr;
}

std::vector<MenuModes> MenuController::EnumerateManagedModes()
{
    const ManagedMenuModeController* modes = GetModes();
    return modes ? modes->EnumerateManagedModes() : std::vector<MenuModes>();
}

// ---- The loaded templates of screens

bool MenuController::HasTemplate(MenuModes mode)
{
    const ManagedMenuModeController* modes = GetModes();
    const ManagedMenuMode* screen = modes ? modes->GetManagedMode(mode) : nullptr;
    return screen && screen->HasAsset();
}

SceneObject* MenuController::ModeRoot(MenuModes mode)
{
    const ManagedMenuModeController* modes = GetModes();
    const ManagedMenuMode* screen = modes ? modes->GetManagedMode(mode) : nullptr;
    return screen ? screen->GetRoot() : nullptr;
}

UIRoot* MenuController::ModeUIRoot(MenuModes mode)
{
    const std::vector<UIRoot*> roots = ModeUIRoots(mode);
    return roots.empty() ? nullptr : roots.front();
}

std::vector<UIRoot*> MenuController::ModeUIRoots(MenuModes mode)
{
    const SceneObject* root = ModeRoot(mode);
    // Inactive roots are wanted too: EnableModeUIRoot has to find those that it has switched off
    // itself.
    return root ? root->GetComponentsInChildren<UIRoot>(true) : std::vector<UIRoot*>();
}

void MenuController::EnableModeUIRoot(MenuModes mode, bool enable)
{
    const SceneObject* root = ModeRoot(mode);
    if (!root)
        return;
    for (UIRoot* uiRoot : ModeUIRoots(mode))
        enable ? uiRoot->Activate(false) : uiRoot->Deactivate(false);
    Helper::SetChildrenActive(root->GetTransform(), enable);
}

void MenuController::ForceUIRootUpdate(MenuModes mode)
{
    if (UIRoot* uiRoot = ModeUIRoot(mode))
        uiRoot->ForceUpdate();
}

// ---- What modes report

void MenuController::OnUIModeBegin(MenuModes mode)
{
    currentMenuMode = mode;
    if (mode == boot)
        Physics::isRunning = false;
    if (mode == noMode || mode == MenuModes::exit || mode == boot)
        return;
    FlowAnalytics::LogAnalyticsEvent("uiModeBegin", EnumHelper::EnumName(mode));
    static constexpr std::array landingModes{map,    missionComplete, pvp1v1Lobby,   arenaMission, campaignMission,
                                             armory, storyBoard,      mugShotLineUp, eventMission};
    // These screens start the music of the menus. The others leave the sound as it is, so it goes
    // on from the screen before.
    if (std::ranges::find(landingModes, mode) != landingModes.end())
        PlayMainUIAudio(true);
}

void MenuController::OnUIModeEnd(MenuModes mode, int seconds)
{
    if (mode != noMode && mode != MenuModes::exit && mode != boot)
        FlowAnalytics::LogAnalyticsEvent("uiModeEnd", EnumHelper::EnumName(mode), {.seconds = seconds});
}

void MenuController::OnUIModeBeginTransitionOut(MenuModes nextMode)
{
    // Switched while the old screen is still going out, so that physics already runs when the
    // level begins, and rests on the way to every other mode.
    Physics::isRunning = nextMode == inGame;
    if (MenuController* menus = Instance(); menus && nextMode == inGame)
        menus->PlayMainUIAudio(false);
}

void MenuController::ProcessTransitionOut(MenuModes thisMode, MenuModes nextMode)
{
    // The timeline is passed as a bool: if there is none, the change runs without a cover.
    if (MenuController* menus = Instance())
        menus->StartChange(thisMode, nextMode, menus->GetGenericTransitionTimeline());
}

void MenuController::StartChange(MenuModes from, MenuModes to, bool isCovered)
{
    // It ends with the menus, but doesn't make them busy.
    GetCoroutineManager().StartRoutine(menuModeController->ChangeModeAsync(from, to, *progressInterface, isCovered));
}

MenuController::StripUsage MenuController::GetOverlayStripUsage(MenuModes mode)
{
    // While the rewards are shown both strips are off, whatever the mode.
    if (*ScreenSteps::areRewardsShown)
        return {};
    if (mode == noMode) {
        // During a change the present state is returned, so that the strips don't flicker between
        // two screens that both have them.
        const auto isEnabled = [](const IMenuOverlay* overlay) { return overlay && overlay->IsOverlayEnabled(); };
        return {isEnabled(*topStrip), isEnabled(*socialFoldout)};
    }
    static constexpr std::array without{
        any,    undefined,       boot,  inGame,          missionComplete,  storyBoard, profileView, mugShotLineUp,
        booted, MenuModes::exit, debug, errorTrampoline, cutsceneNewRegion};
    // The list names the modes without strips, so a newly added mode has both unless it's entered
    // there.
    const bool hasBoth = std::ranges::find(without, mode) == without.end();
    return {hasBoth, hasBoth};
}

// ---- Missions

std::shared_ptr<GameSession> MenuController::CreateUISession(const std::string& /*location*/)
{
    return std::make_shared<GameSession>("", nullptr, true);
}

void MenuController::OnMissionStart(SessionMission& /*mission*/)
{
    // The mission has begun, so the session kept for it is no longer needed. If it stayed, the map
    // would load it again.
    gamePlayGameSession = nullptr;
}

#include "flow/menus/MenuController.described.h"
