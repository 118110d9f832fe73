// ErrorManager.h: what the player sees when the game server, or the way to it, fails.
//
//     ErrorManager::Instance()->ScheduleRestart({.errorData = "patchError"});
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "server/ServerErrors.h"

class RequestHandle;

/// Requests that didn't get through are sent again some times before the player is asked. Errors that the server sends end in a dialog, and
/// most of them in a restart. Who sends a request needs to do nothing for it but acknowledge the handle.
class ErrorManager : public MonoSingletonAuto<ErrorManager>, public IGameFlow
{
    REFLECTED_OBJECT(ErrorManager)

public:
    /// From now on this decides about requests that didn't reach the server. Each boot calls it before its login.
    void RegisterServerRetryHandler();

    /// The game leaves its menus and boots again. While that is under way, others change nothing.
    void ScheduleRestart(const RestartReason& reason);

    /// The game's content couldn't be brought up to date.
    void PatchError(const std::exception& problem, bool restart);

    /// Tells the player of an error that no request has had, and boots again. Nothing happens while another dialog about an error is open.
    void ShowError(const RestartReason& reason);

    /// AskPlayer with the player's number below the text, by which our support finds him.
    Task<int> Ask(std::string title, std::string text, std::vector<std::string> buttons, int mainButton = 0) const;

    /// Whether a dialog about an error is open that ends in a restart. One that begins otherwise closes it.
    bool ErrorDialogOpen() const { return errorDialog.IsRunning() || retryDialog.IsRunning(); }

    bool dbgTestRestart = false; ///< for developers: makes the game restart

    bool errIconCanFlip = false; ///< whether the network icon may stand at the right,
    bool errIconFlipped = false; ///< and whether it is to

    /// For analytics.
    static inline Global<Event<void(const std::string& id)>> profileBlocked; ///< for a reason that the server tells
    static inline Global<Event<void()>> deviceBlocked;                       ///< once in a run

    void OnCreate() override;
    void EachFrame() override;
    Task<> OnBootStart(int bootCount) override;
    Task<> OnProfileReady(int bootCount) override;
    void OnTweakLoaded() override;

private:
    void OnAckResponse(RequestHandle& handle);
    /// Nothing can be sent after such an error, so that the game must boot again, even if nobody asks what became of the request.
    void RaiseForgottenError();
    void RaiseError(const RestartReason& reason);
    void CloseDialogs() const;
    Task<> HandleServerError(RestartReason reason);
    Task<> HandleForcedUpdateError(std::string address);
    Task<> HandleDeviceUnsupportedError();
    Task<> HandleServerMaintenanceError(std::string end);

    void HandleRetryResponse(ServerErrorType type);
    bool UpdateAutoRetries();
    Task<> HandleRetryResponseDialog(ServerErrorType type);
    /// Whether the line has been bad for so long that the player is to see it.
    bool UpdateNetworkErrorState();
    Task<> HandlePatchError(std::string name, bool restart);
    /// Tells the player once in a run that what he chooses doesn't stay, outside missions.
    void CheckPreferences();

    static inline Global<bool> blockLogged;
    static inline Global<bool> isUnsavedTold;

    TaskHandle errorDialog, retryDialog;
    ServerErrorType raisedError = ServerErrorType::None; ///< the server's last, once the player has been told or a restart is under way
    bool profileValid = false;                           ///< and can be named in dialogs

    std::int32_t autoRetries = 0;
    std::int32_t errMaxAutoRetries = 0; ///< these three as in MetaConsts
    float errIconShowDelay = 0;
    float errAutoRetryPeriod = 2;
    std::optional<double> lastRetry; ///< times in seconds since the start
    double lastGoodQueue = 0;        ///< when no request was waiting
    double lastGoodConnectivity = 0;
};
