// ManagedMenuModeController.h: goes from one screen to the next, with all that has to be loaded and shown in between.
#pragma once

#include "flow/logic/LogicController.h"
#include "flow/menus/ManagedMenuMode.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/ModeCompatibility.h"

class GameSession;
class IProgress;

/// One change at a time. Meanwhile the current mode is noMode, and the player can press nothing.
class ManagedMenuModeController final : public LogicControllerBase, public std::enable_shared_from_this<ManagedMenuModeController>
{
public:
    /// With all screens that have a MenuModeRegistration.
    explicit ManagedMenuModeController(bool isLowMemory);
    /// Forgets all screens, with their templates.
    void Release();

    /// Null for a mode that nobody has registered.
    ManagedMenuMode* GetManagedMode(MenuModes mode) const;
    MenuMode* GetMenuMode(MenuModes mode) const;
    /// The first one of exactly this class.
    MenuMode* GetMenuMode(const std::type_info& type) const;
    std::vector<MenuModes> EnumerateManagedModes() const;

    /// Ends when the next screen begins, or the one that has taken its place: after a failure the player is told, and the game boots again
    /// if nothing else is possible. The cover is that of the screen before; without it, nothing is shown until the next screen is there.
    Task<> ChangeModeAsync(MenuModes thisMode, MenuModes nextMode, std::shared_ptr<IProgress> progress, bool showTransitionCamera);
    bool IsChanging() const { return isChanging; }
    /// Goes to "exit" as soon as the change that is under way allows it.
    void ExitAfterChange() { exitsAfterChange = true; }

    ModeCompatibility compatibility;
    /// Whether a mission's level stays loaded while the player looks at screens.
    bool keepsSessions;

protected:
    bool IsKnown(int mode) const override { return GetManagedMode(static_cast<MenuModes>(mode)); }

private:
    Task<MenuModes> Change(MenuModes thisMode, MenuModes nextMode, std::shared_ptr<IProgress> progress, bool showTransitionCamera);
    /// Logs it, and returns where the player is told of it.
    static MenuModes HandleFailure(MenuModes nextMode);
    Task<> LeaveScreen(std::shared_ptr<MenuMode> screen);
    Task<> ShowSteps(MenuModes thisMode, MenuModes nextMode) const;
    /// If the server has new ones. They tell when the next maintenance is.
    Task<> FetchHotTweaks() const;
    /// Returns where the player can go, so shortly before a maintenance.
    static Task<MenuModes> TestServerMaintenance(MenuModes nextMode);
    Task<> ModeSessionRelease(std::shared_ptr<GameSession> session, MenuModes thisMode, MenuModes nextMode);
    /// Where to go if the mission couldn't begin.
    MenuModes CheckSession(const GameSession& session, MenuModes nextMode) const;

    Map<MenuModes, std::shared_ptr<ManagedMenuMode>> managedMenuModes;
    bool isChanging = false;
    bool exitsAfterChange = false; ///< so that what is left of the change can be skipped
};
