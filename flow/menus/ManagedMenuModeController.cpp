/*
 * Carries out one change of screens as a coroutine: it leaves the old screen, shows what is due in
 * between, releases sessions and templates, loads the next ones, and only then makes the next mode
 * current. ChangeModeAsync wraps Change, so that a failure, or an exit asked for meanwhile, still
 * ends in a mode. Several steps can redirect the change, which is why they return the mode to go
 * to. Control events are blocked for the whole change; the helpers that show dialogs lift the
 * block and the cover while a new dialog is open, and put both back.
 */
#include "flow/menus/ManagedMenuModeController.h"

#include "core/EnumHelper.h"
#include "core/Restart.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/Interstitials.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/screens/MenuMode_ErrorTrampoline.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/transitions/TransitionLoadingIcon.h"
#include "flow/transitions/TransitionManager.h"
#include "player/ErrorManager.h"
#include "player/MaintenanceSchedule.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

constexpr float iconDelay = 0.75f; ///< before the sign that something loads, in seconds

/// Sees to it that no sign of loading stays, however the change ends.
struct LoadingIcon {
    LoadingIcon() = default;
    LoadingIcon(const LoadingIcon&) = delete;
    ~LoadingIcon() { Hide(); }

    void Show(const std::string& what)
    {
        isShown = true;
        TransitionLoadingIcon::Show(true, what, iconDelay);
    }
    // Change hides the sign itself near its end and the destructor calls this again, so only a
    // sign that this object has shown, and not yet hidden, is taken away.
    void Hide()
    {
        if (std::exchange(isShown, false))
            TransitionLoadingIcon::Show(false, "");
    }

    bool isShown = false;
};

/// While it lives, the player sees what a change of screens covers, and can press it although that holds a block.
class Uncovered
{
public:
    Uncovered()
    {
        UIManager::PopBlockControlEvents();
        if (wasCovered)
            MenuController::Instance()->DisableGenericTransition();
    }
    Uncovered(const Uncovered&) = delete;
    // The menus may be gone by now, hence the nullable lookup. The block is pushed in either case,
    // to balance the pop in the constructor; an Uncovered may therefore only be made while a block
    // is held.
    ~Uncovered()
    {
        UIManager::PushBlockControlEvents();
        if (MenuController* menus = MenuController::NullableInstance(); menus && wasCovered)
            menus->EnableGenericTransition(true, menus->defaultTransitionZIndex);
    }

private:
    // Initialised before the constructor's body runs, so it holds the state from before the cover
    // was lifted. A change without a cover gets none afterwards.
    const bool wasCovered = MenuController::GetIsTransitionCameraEnabled();
};

/// Uncovers all dialogs that open from now on. Those that are there belong to the last screen, and end with it.
Task<> UncoverNewDialogs()
{
    const std::vector<UIRoot*> open = UIRoot::GetActiveModalRoots();
    const std::vector<Ref<UIRoot>> earlier(open.begin(), open.end());
    // Signs that only ask the player to wait are active roots too, but are excluded from the modal
    // depth. They don't count as dialogs, or each wait would lift the cover.
    const auto hasNewDialog = [&earlier] {
        return std::ranges::any_of(UIRoot::GetActiveModalRoots(), [&earlier](const UIRoot* root) {
            const bool isWaitSign = root->GetExcludeFromModalDepth();
            return !isWaitSign && std::ranges::find(earlier, root, &Ref<UIRoot>::Get) == earlier.end();
        });
    };
    for (;;) {
        while (!hasNewDialog())
            co_await NextFrame{};
        // Lives for one pass of the outer loop: the cover returns when the last new dialog has
        // closed, and a dialog that opens later lifts it again.
        const Uncovered uncovered;
        while (hasNewDialog())
            co_await NextFrame{};
    }
}

// The watcher it is used for loops without an end, so whoever starts it has to stop it. A
// destructor does that also when the step throws.
struct StoppedAtEnd {
    ~StoppedAtEnd() { task.Stop(); }

    TaskHandle task;
};

/// All stays covered until the step shows a dialog: a script may find no offer. No sign that something loads lies on it, nor on an advert.
Task<> ShowBetweenScreens(Task<> step)
{
    const auto* icon = TransitionLoadingIcon::Instance();
    const bool hadIcon = icon && icon->Showing();
    if (hadIcon)
        TransitionLoadingIcon::Show(false, "");
    {
        // The inner block ends the watcher before the sign of loading comes back, so the two don't
        // work against each other.
        const StoppedAtEnd uncovering{World::StartTask(UncoverNewDialogs())};
        co_await std::move(step);
    }
    if (hadIcon)
        TransitionLoadingIcon::Show(true, "", iconDelay);
}

bool IsOneOf(MenuModes mode, std::initializer_list<MenuModes> modes)
{
    return std::ranges::find(modes, mode) != modes.end();
}

/// Of missions whose level doesn't stay loaded: whether it goes with this change.
bool EndsSession(MenuModes thisMode, MenuModes nextMode)
{
    using enum MenuModes;
    // A level stays for the screens that still belong to it: inGame to missionComplete keeps it,
    // and missionComplete to map then ends it. From inGame to map it ends at once. From armory to
    // map the answer is false, because the way to armory has ended it already.
    if (thisMode == inGame)
        return !IsOneOf(nextMode, {missionComplete, arenaMission, pvp1v1Lobby, storyBoard, mugShotLineUp, debug, inGame});
    return IsOneOf(thisMode, {missionComplete, pvp1v1Lobby, arenaMission}) && nextMode != inGame;
}

void QueueUISession()
{
    GameSessionController::SetNextSession(MenuController::CreateUISession("Mission UI"));
}

/// The player doesn't come to what he was about to play, so it shall neither go on nor begin, and cost him something, later.
void DropPlay()
{
    const auto session = GameSessionController::ActiveSession();
    // A session with neither a mission nor a level key has nothing to drop and stays. The next
    // session is replaced in either case.
    if (session && (session->MissionInstance() || !session->LevelDefinitionKey().empty()))
        GameSessionController::ReleaseSession(true);
    QueueUISession();
}

} // namespace

ManagedMenuModeController::ManagedMenuModeController(bool isLowMemory) : compatibility(isLowMemory), keepsSessions(!isLowMemory)
{
    for (const MenuModeType* type : MenuModeType::GetAll()) {
        const auto screen = std::make_shared<ManagedMenuMode>(*type);
        managedMenuModes[type->mode] = screen;
        // A mode without a template is registered once, here, and keeps its object. The others are
        // registered by each load, which makes a new object if the last unload has dropped it.
        if (!screen->HasAsset())
            screen->RegisterMode(*this);
    }
}

void ManagedMenuModeController::Release()
{
    // The map is emptied first, so a lookup made while the screens are being released finds none
    // of them half gone.
    for (const auto& [mode, screen] : std::exchange(managedMenuModes, {}))
        screen->Release();
}

ManagedMenuMode* ManagedMenuModeController::GetManagedMode(MenuModes mode) const
{
    const auto found = managedMenuModes.find(mode);
    return found == managedMenuModes.end() ? nullptr : found->second.get();
}

MenuMode* ManagedMenuModeController::GetMenuMode(MenuModes mode) const
{
    const ManagedMenuMode* screen = GetManagedMode(mode);
    return screen ? screen->GetMenuMode().get() : nullptr;
}

MenuMode* ManagedMenuModeController::GetMenuMode(const std::type_info& type) const
{
    // Between an unload and the next load a screen has no object, hence the null test before
    // typeid. The comparison is exact, so asking for a base class finds nothing.
    for (const auto& [mode, screen] : managedMenuModes)
        if (MenuMode* each = screen->GetMenuMode().get(); each && typeid(*each) == type)
            return each;
    return nullptr;
}

std::vector<MenuModes> ManagedMenuModeController::EnumerateManagedModes() const
{
    std::vector<MenuModes> all;
    for (const auto& [mode, screen] : managedMenuModes)
        all.push_back(mode);
    return all;
}

Task<> ManagedMenuModeController::ChangeModeAsync(MenuModes thisMode, MenuModes nextMode, std::shared_ptr<IProgress> progress,
                                                  bool showTransitionCamera)
{
    isChanging = true;
    exitsAfterChange = false;
    if (nextMode == MenuModes::exit)
        ExitAfterChange();
    // Read before the change starts, because Change makes noMode current on its way and the mode
    // really left would be lost.
    const int modeLeft = CurrentMode();
    try {
        CoroutineManager& routines = MenuController::Instance()->GetCoroutineManager();
        // The change is a routine of its own, so that StopLate, which runs beside it, has a handle
        // to stop it by.
        const ResultHandle<MenuModes> change = routines.StartRoutine(Change(thisMode, nextMode, progress, showTransitionCamera));
        routines.StartRoutine(StopLate(change));
        nextMode = co_await change;
    } catch (const std::exception&) {
        // If the change throws, nothing has been assigned, so nextMode is still the mode that was
        // asked for, even if the change had been redirected by then.
        nextMode = HandleFailure(nextMode);
    }
    // Cleared before the next mode begins, since MenuController refuses changes while this is set
    // and a screen may want to go on as soon as it begins.
    isChanging = false;
    // An exit asked for during the change outranks its result, and also the screen that
    // HandleFailure has chosen.
    if (exitsAfterChange)
        nextMode = MenuModes::exit;
    try {
        ForceLogicMode_Alias(static_cast<int>(nextMode), modeLeft);
    } catch (const std::exception&) {
        // A screen that throws as it begins is treated like one that couldn't be loaded: another
        // mode takes its place.
        ForceLogicMode_Alias(static_cast<int>(HandleFailure(nextMode)), modeLeft);
    }
}

void ManagedMenuModeController::ExitAfterChange()
{
    if (!std::exchange(exitsAfterChange, true))
        exitAsked = Time::unscaledTime;
}

Task<> ManagedMenuModeController::StopLate(TaskHandle change) const
{
    // Ends quietly when the change does. Otherwise it waits for an exit to be asked for, and then
    // for the patience to run out: with a patience of 5 and an exit asked for at 100, the change
    // is stopped in the first frame from 105 on.
    while (!exitsAfterChange || Time::unscaledTime < exitAsked + MenuController::exitPatience) {
        if (!change.IsRunning())
            co_return;
        co_await NextFrame{};
    }
    // The change may be waiting for this screen's coroutines in LeaveScreen, so they are stopped
    // before the change itself.
    if (auto* screen = CurrentLogicMode<MenuMode>())
        screen->StopCoroutines();
    change.Stop();
}

MenuModes ManagedMenuModeController::HandleFailure(MenuModes nextMode)
{
    using enum MenuModes;
    Log::Exception(fmt::format("[UI] {}", EnumHelper::EnumName(nextMode)));
    if (nextMode == inGame)
        DropPlay();
    if (nextMode == boot) { // There is no screen yet to tell it.
        ErrorManager::Instance()->ShowError({ServerErrorType::MalformedData});
        return noMode;
    }
    auto* trampoline = MenuController::RawLogicMode<MenuMode_ErrorTrampoline>();
    // Without the error screen, or if the failure happened on the way to it or to exit, a new boot
    // is all that is left. Sending a failed error screen to itself could go on for ever.
    if (!trampoline || nextMode == errorTrampoline || nextMode == exit) {
        Restart::forced = true;
        return exit;
    }
    MenuController::ResetModeStack();
    trampoline->SetErrorTarget(map, "PATCHERR_TITLE_GenericError", "PATCHERR_BODY_GenericError", "PATCHERR_BTN_GenericError");
    return errorTrampoline;
}

Task<MenuModes> ManagedMenuModeController::Change(MenuModes thisMode, MenuModes nextMode, std::shared_ptr<IProgress> progress,
                                                  bool showTransitionCamera)
{
    using enum MenuModes;
    const std::string name = fmt::format("{} -> {}", EnumHelper::EnumName(thisMode), EnumHelper::EnumName(nextMode));
    // Lasts until the coroutine's end, also when that is an exception. It is the block that
    // Uncovered pops and pushes again while a dialog is open.
    const ControlEventBlock noControlEvents;
    co_await NextFrame{}; // The screen that wants it has something to do yet.
    LoadingIcon icon;
    if (showTransitionCamera) {
        MenuController::EnableTransitionCamera();
        icon.Show(name + (GameSessionController::WaitForPendingSession() ? " | GS" : " | UI"));
    }

    const ManagedMenuMode* screenLeft = GetManagedMode(thisMode);
    if (screenLeft && screenLeft->GetMenuMode())
        co_await LeaveScreen(screenLeft->GetMenuMode());
    TransitionManager::ForceStopTransition();
    // A level is suspended when play is left for another screen, but not for debug. Without a
    // level key there is nothing to suspend.
    if (const auto session = GameSessionController::ActiveSession();
        session && thisMode == inGame && nextMode != debug && !session->LevelDefinitionKey().empty())
        co_await session->SuspendSessionAsync();
    if (thisMode != undefined && thisMode != debug && nextMode != exit)
        co_await ShowSteps(thisMode, nextMode);
    if (nextMode != exit && !exitsAfterChange) {
        co_await FetchHotTweaks();
        if (nextMode != boot) // Only that screen opens the menus. The change that follows it is tested.
            nextMode = co_await TestServerMaintenance(nextMode);
    }
    // Asked again after all those waits. An exit that is asked for later than this is caught by
    // ChangeModeAsync, once the change is over.
    if (exitsAfterChange)
        nextMode = exit;

    // A mode that isn't registered throws here and ends in HandleFailure. The shared pointer keeps
    // the screen alive through the waits below, even if Release empties the map meanwhile.
    const std::shared_ptr<ManagedMenuMode> nextScreen = managedMenuModes.at(nextMode);
    // From here until ChangeModeAsync sets the next mode no screen is current, so the templates
    // can go.
    ForceLogicMode(static_cast<int>(noMode));
    if (nextMode == exit)
        GameFlowController::ShowDefaultCamera(true);
    const auto session = GameSessionController::ActiveSession();
    // What the session still has under way must be over before it is released.
    if (session)
        co_await session;
    co_await ModeSessionRelease(session, thisMode, nextMode);

    const auto self = shared_from_this();
    // Unloading comes before the load, so that screens which may not stay together don't share the
    // memory. The loop goes over a copy of the map, because others run during its waits and
    // Release empties the original.
    if (screenLeft)
        for (const auto& [mode, screen] : Map(managedMenuModes))
            if (mode != nextMode && screen->IsLoaded() && !compatibility.MayStay(mode, nextMode))
                co_await screen->Unload(self);
    std::optional<UIHelper::ServerWaitScope> waiting;
    if (nextScreen->HasAsset() && !nextScreen->IsLoaded()) {
        constexpr float never = 1'000'000;
        waiting.emplace(never); // Only so that others know.
        co_await nextScreen->Load(self);
    }

    // Kept from before the processing, because afterwards it may no longer be the pending one, and
    // CheckSession has to look at this very session.
    const auto pendingSession = GameSessionController::PendingSession();
    if (pendingSession)
        co_await GameSessionController::ProcessPendingSession(progress);
    for (int frame = 0; frame < 4; ++frame) // The new objects settle.
        co_await EndOfFrame{};
    if (pendingSession)
        nextMode = CheckSession(*pendingSession, nextMode);
    icon.Hide();
    // By now the mode may be the error screen instead of the one just loaded, so the camera is
    // chosen for the final mode.
    MenuController::SetUIRootCamera(nextMode);
    co_await EndOfFrame{};
    co_return nextMode;
}

Task<> ManagedMenuModeController::LeaveScreen(std::shared_ptr<MenuMode> screen)
{
    co_await screen->ProcessExit_Async();
    // ProcessExit_Async can be over while other coroutines under the screen's class name still
    // run. They may use its elements, so the change waits for them before a template is unloaded.
    while (MenuController::Instance()->RunningCoroutines(screen->ClassName()) > 0)
        co_await EndOfFrame{};
}

Task<> ManagedMenuModeController::ShowSteps(MenuModes thisMode, MenuModes nextMode) const
{
    // What comes after a boss is told without a break. Whatever is due now still is when the player goes on from there.
    if (nextMode == MenuModes::mugShotLineUp || nextMode == MenuModes::cutsceneNewRegion)
        co_return;
    // Asked anew before each step. A dialog can stay open for long, and an exit asked for
    // meanwhile skips the steps that are left.
    const auto isDue = [=, this](const ScreenStep& step) { return !exitsAfterChange && step.isDue(thisMode, nextMode); };
    // The first change after a boot starts from noMode. MenuController's ShowFirstSteps deals with
    // the rewards and the VIP offer then, so only the scripted offer is left for here.
    if (thisMode != MenuModes::noMode) {
        if (IsInterstitialDue(thisMode, nextMode) && isDue(ScreenSteps::advert))
            co_await ShowBetweenScreens(ScreenSteps::advert.show(thisMode, nextMode));
        if (isDue(ScreenSteps::dailyRewards))
            co_await ShowBetweenScreens(ScreenSteps::ShowDailyRewards(thisMode, nextMode));
        if (isDue(ScreenSteps::vipOffer))
            co_await ShowBetweenScreens(ScreenSteps::vipOffer.show(thisMode, nextMode));
    }
    if (isDue(ScreenSteps::scriptedOffer))
        co_await ShowBetweenScreens(ScreenSteps::scriptedOffer.show(thisMode, nextMode));
}

Task<> ManagedMenuModeController::FetchHotTweaks() const
{
    if (!ProfileManager::Instance()->newHotTweak)
        co_return;
    const auto reload = GameFlowController::Instance()->ReloadHotTweak();
    // Looked at in each frame instead of awaited, so that an exit needn't wait for the server's
    // answer.
    while (reload->KeepWaiting() && !exitsAfterChange)
        co_await NextFrame{};
}

Task<MenuModes> ManagedMenuModeController::TestServerMaintenance(MenuModes nextMode)
{
    if (!MaintenanceSchedule::InServerMaintenanceNotifyPeriod())
        co_return nextMode;
    co_await MaintenanceSchedule::ShowServerPreMaintenanceDialog(nextMode == MenuModes::inGame);
    // Asked only after the dialog has closed, because the lockout may have begun while the player
    // was reading. In the notice period alone he is told and goes on to where he wanted.
    if (!MaintenanceSchedule::InServerMaintenanceLockoutPeriod())
        co_return nextMode;
    MenuController::Instance()->gamePlayGameSession = nullptr;
    MenuController::ResetModeStack(); // The player doesn't come to that screen.
    QueueUISession();
    co_return MenuModes::map;
}

Task<> ManagedMenuModeController::ModeSessionRelease(std::shared_ptr<GameSession> session, MenuModes thisMode, MenuModes nextMode)
{
    // Returning the session lets the callers await it right after Release, so the change goes on
    // only when it is done.
    const auto release = [&session](bool unload) {
        session->Release(unload);
        return session;
    };
    // An exit releases the session even where levels are kept. Otherwise, with kept levels nothing
    // is released; without them the level ends when its last screen is left, or gives way to
    // another pending session.
    if (nextMode == MenuModes::exit) {
        if (session)
            co_await release(true);
    } else if (keepsSessions) {
        co_return;
    } else if (EndsSession(thisMode, nextMode) || nextMode == MenuModes::errorTrampoline) {
        if (session)
            co_await release(true);
        QueueUISession();
    } else if (const auto pending = GameSessionController::PendingSession(); pending && session && pending != session) {
        co_await release(false);
    }
}

MenuModes ManagedMenuModeController::CheckSession(const GameSession& session, MenuModes nextMode) const
{
    if (!session.Error() && !session.Fail())
        return nextMode;
    auto& trampoline = *MenuController::RawLogicMode<MenuMode_ErrorTrampoline>();
    // When the request itself has failed, the error screen leads out of the game and is given no
    // texts. The mission's other failures lead back to a screen.
    if (session.RequestError()) {
        trampoline.SetErrorTarget(MenuModes::exit, "", "", "");
        return MenuModes::errorTrampoline;
    }
    if (session.Error())
        DropPlay();
    MenuController::Instance()->gamePlayGameSession = nullptr; // Or the map would load it again.
    // A session that reports a failure can name the screen to return to, which counts if it is
    // registered. In all other cases it's the map.
    const MenuModes target = session.Fail() && GetManagedMode(session.FailTargetMode()) ? session.FailTargetMode() : MenuModes::map;
    std::vector<MenuModeData>& stack = MenuController::GetModeStack();
    // With armory and inGame on the stack, a mission that fails with armory as its target leaves
    // armory alone there. For the map the stack is emptied, as on any way to it.
    if (target == MenuModes::map)
        stack.clear();
    else if (!stack.empty() && stack.back().mode == nextMode)
        stack.pop_back(); // The player doesn't come there.
    trampoline.SetErrorTarget(target, "TX_MissionStartFail_Title", "TX_MissionStartFail_Body", "TX_MissionStartFail_Btn");
    return MenuModes::errorTrampoline;
}
