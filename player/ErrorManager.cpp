/*
 * Decides what follows an error of the server: a quiet retry, a question to the player, a restart
 * or the end of the game. Errors come in by three ways: OnAckResponse hears of answered requests,
 * RaiseForgottenError looks each frame for a fatal one that nobody raised, and HandleRetryResponse
 * is called for network trouble. The first two go through RaiseError, where raisedError keeps one
 * error from being raised twice. Restarts go through ScheduleRestart, which acts once until the
 * forced flag is cleared. Each frame also updates the network icon and the count of automatic
 * retries.
 */
#include "player/ErrorManager.h"

#include <numbers>

#include "core/FlowAnalytics.h"
#include "core/MenuModes.h"
#include "core/Restart.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/platform/Application.h"
#include "engine/platform/Preferences.h"
#include "engine/sound/Sound.h"
#include "platform/OptionsHelpers.h"
#include "player/NetworkErrorIcon.h"
#include "player/ProfileManager.h"
#include "player/ServerDialog.h"
#include "server/RequestHandle.h"
#include "server/ServerDataManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

const ServiceRegistration<ErrorManager> service;

// The enumerator's name is also a part of text keys and goes into analytics, so renaming one
// changes which texts are found. The value has to be one of the enumerators, as the result of the
// search is used without a check.
std::string NameOf(ServerErrorType type)
{
    return std::string(reflect::TypeOf<ServerErrorType>()->FindEnumerator(std::int64_t(type))->name);
}

/// Of the texts about errors of the server.
std::string Text(std::string_view part, std::string_view name)
{
    return TextManager::Msg(fmt::format("SRVERR_{}_{}", part, name));
}

/// Nothing if the text isn't a time of the server.
std::optional<ServerTime::Span> FindTimeUntil(std::string_view time)
{
    try {
        const ServerTime until = ServerTime::FromText(time);
        // A time that is already over gives zero and not a negative span. One that isn't after a
        // default ServerTime counts as no time.
        return until > ServerTime() ? std::optional(std::max(until.SpanToServer(), ServerTime::Span::zero())) : std::nullopt;
    } catch (const std::invalid_argument&) {
        return std::nullopt;
    }
}

/// "2h 5m", or "5m".
std::string WriteHours(ServerTime::Span time)
{
    // Rounded down: 125 minutes and 59 seconds are "2h 5m", and 45 seconds are "0m".
    const std::int64_t minutes = std::chrono::floor<std::chrono::minutes>(time).count();
    return minutes < 60 ? fmt::format("{}m", minutes) : fmt::format("{}h {}m", minutes / 60, minutes % 60);
}

/// What the player reads of an error that ends by itself. The server may not know when.
std::string BodyWithEnd(const std::string& name, std::string_view end)
{
    std::string text = Text("BODY", name);
    const auto time = FindTimeUntil(end);
    // A text that has a place for the time can't be shown without one, so another text is taken.
    // Texts without that place need no time.
    if (!time && text.find("<TIME>") != text.npos)
        return Text("BODY", name + "_NoTime");
    StringHelper::ReplaceAll(text, "<TIME>", time ? WriteHours(*time) : "");
    return text;
}

/// "2d 3h 5m" without the parts that are 0. Empty for a block that never ends.
std::string WriteBlock(std::optional<ServerTime::Span> time)
{
    // From 364 days on, a block counts as endless, as it does when no time is known.
    // HandleServerError takes the empty text as the sign for that.
    if (!time || *time >= std::chrono::days(364))
        return "";
    // 3065 minutes are 2 days (3065 / 1440), 3 hours (51 % 24) and 5 minutes (3065 % 60).
    const std::int64_t minutes = std::chrono::floor<std::chrono::minutes>(*time).count();
    std::string text;
    if (minutes >= 24 * 60)
        text += fmt::format("{}d ", minutes / (24 * 60));
    if (minutes / 60 % 24 > 0)
        text += fmt::format("{}h ", minutes / 60 % 24);
    if (minutes % 60 > 0)
        text += fmt::format("{}m", minutes % 60);
    return text;
}

} // namespace

void ErrorManager::OnCreate()
{
    TextManager::ValidateGameText("MinimalTextJSON");
    RequestHandle::acknowledged->Add(Bind<&ErrorManager::OnAckResponse>(this));
    // Both start as good now, so the whole delay has to pass before the icon can show.
    lastGoodQueue = lastGoodConnectivity = Time::RealtimeSinceStart();
}

void ErrorManager::RegisterServerRetryHandler()
{
    ServerDataManager::Instance()->RegisterNetworkErrorDel(Bind<&ErrorManager::HandleRetryResponse>(this));
}

// Until OnProfileReady is called again, dialogs leave out the player's id and the version.
Task<> ErrorManager::OnBootStart(int /*bootCount*/)
{
    CloseDialogs();
    errIconCanFlip = false;
    autoRetries = 0;
    profileValid = false;
    co_return;
}

Task<> ErrorManager::OnProfileReady(int /*bootCount*/)
{
    profileValid = true;
    co_return;
}

// Two of these values also work as switches: with errMaxAutoRetries at 0 there are no automatic
// retries, and with errIconShowDelay at 0 the icon never shows.
void ErrorManager::OnTweakLoaded()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    errMaxAutoRetries = consts.errMaxAutoRetries;
    errIconShowDelay = consts.errIconShowDelay;
    errAutoRetryPeriod = consts.errAutoRetryPeriod;
}

void ErrorManager::EachFrame()
{
    if (std::exchange(dbgTestRestart, false))
        ScheduleRestart({.errorData = "DEBUG"});
    RaiseForgottenError();
    CheckPreferences();
    const bool isBad = UpdateNetworkErrorState();
    NetworkErrorIcon::Instance()->ShowErrorIcon(isBad, errIconFlipped && errIconCanFlip);
    // While trouble has lasted no longer than errIconShowDelay, the count goes back to 0 each
    // frame, so only later retries add up to the limit.
    if (!isBad)
        autoRetries = 0;
}

void ErrorManager::CheckPreferences()
{
    // The exchange has to stand last: it is reached only when the dialog can be shown now. Further
    // ahead, it would mark the player as told without telling him.
    if (!Preferences::HasSaveFailed() || !profileValid || *currentMenuMode == MenuModes::inGame || ErrorDialogOpen() ||
        std::exchange(*isUnsavedTold, true))
        return;
    // The lambda has no captures because it is gone after this line while its coroutine runs on,
    // and captures would be gone with it.
    StartRoutine([]() -> Task<> {
        co_await AskPlayer(TextManager::Msg("TX_UNSAVED_Title"), TextManager::Msg("TX_UNSAVED_Body"), {TextManager::Msg("TX_UNSAVED_OK")});
    }());
}

// Bad means that requests have been waiting, or the connection hasn't been OK, for longer than the
// delay. The older of the two times decides: with a delay of 5 at second 100, a queue last empty
// at 98 and a connection last OK at 94 give 6, which is bad. Without a server manager both count
// as good.
bool ErrorManager::UpdateNetworkErrorState()
{
    const double now = Time::RealtimeSinceStart();
    const auto* server = ServerDataManager::NullableInstance();
    if (!server || server->RequestsInQueue() == 0)
        lastGoodQueue = now;
    if (!server || server->GetConnectivity() == MetaConnectivity::OK)
        lastGoodConnectivity = now;
    return errIconShowDelay > 0 && now - std::min(lastGoodQueue, lastGoodConnectivity) > errIconShowDelay;
}

void ErrorManager::OnAckResponse(RequestHandle& handle)
{
    if (handle.ResponseState() != ResponseStatus::error)
        return;
    const ServerErrorType type = handle.ErrorType();
    Log::Info("RaiseRequestError : " + NameOf(type));
    // None is exempt from the comparison because raisedError is also None when nothing has been
    // raised. Without that, an error of no known type would be dropped.
    if (World::GetExitCode() || (type == raisedError && type != ServerErrorType::None))
        return;
    if (type == ServerErrorType::UserCancel && ServerDataManager::Instance()->GetErrorType() != type)
        return;                           // The game has booted since then.
    // A timeout that is fatal isn't lost: RaiseForgottenError finds it in a later frame.
    if (type != ServerErrorType::TimeOut) // Who waited for it may have something to say first.
        RaiseError({type, handle.ResponseErrorString()});
}

void ErrorManager::RaiseForgottenError()
{
    const auto* server = ServerDataManager::NullableInstance();
    const ServerErrorType type = server && server->ServerErrorFatal() ? server->GetErrorType() : ServerErrorType::None;
    // Without a fatal error this clears raisedError, so that the same one can be raised again
    // later. During a forced restart it marks the error as raised, and no dialog comes up.
    if (type == ServerErrorType::None || *Restart::forced)
        raisedError = type;
    else if (type != raisedError && ProfileManager::ValidInstance() &&
             ProfileManager::Instance()->logInStatus == ProfileManager::LogInStatus::Ended && !ErrorDialogOpen() && !World::GetExitCode())
        RaiseError({type, server->GetErrorString()});
}

void ErrorManager::RaiseError(const RestartReason& reason)
{
    const auto& [type, message] = reason;
    // Set before anything is shown, so that OnAckResponse drops further requests that fail with
    // the same error.
    raisedError = type;
    switch (type) {
    case ServerErrorType::TimeOut:
    case ServerErrorType::UserCancel:
        ScheduleRestart(reason);
        break;
    case ServerErrorType::ForcedUpdate:
        // This routine and the next two aren't kept in errorDialog or retryDialog, so CloseDialogs
        // doesn't stop them.
        StartRoutine(HandleForcedUpdateError(message));
        break;
    case ServerErrorType::ServerMaintenance:
        StartRoutine(HandleServerMaintenanceError(message));
        break;
    case ServerErrorType::DeviceUnsupported:
        StartRoutine(HandleDeviceUnsupportedError());
        break;
    default:
        ShowError(reason);
    }
}

void ErrorManager::ShowError(const RestartReason& reason)
{
    // The first error stays on the screen, and one that comes while it is open isn't shown
    // afterwards.
    if (errorDialog.IsRunning())
        return;
    retryDialog.Stop(); // To try again wouldn't help: this one ends in a restart.
    errorDialog = StartRoutine(HandleServerError(reason));
}

void ErrorManager::CloseDialogs() const
{
    errorDialog.Stop();
    retryDialog.Stop();
}

// The reason is taken by value, since the routine waits for the player and outlives the caller's
// object.
Task<> ErrorManager::HandleServerError(RestartReason reason)
{
    std::string name = NameOf(reason.serverError);
    std::string details;
    if (reason.serverError == ServerErrorType::ProfileBlocked) {
        const std::string& message = reason.errorData;
        // The message is an id, then perhaps a time and more, divided by colons. For "A1:T:x"
        // idEnd is 2 and timeEnd 4, so the id is "A1" and the time "T". A missing colon puts the
        // end at the size of the message.
        const std::size_t idEnd = std::min(message.find(':'), message.size());
        const std::size_t timeEnd = std::min(message.find(':', idEnd + 1), message.size());
        details = "\nID : " + message.substr(0, idEnd);
        // The check keeps substr from starting behind the end of the message, which would throw.
        const std::string time = idEnd < message.size() ? WriteBlock(FindTimeUntil(message.substr(idEnd + 1, timeEnd - idEnd - 1))) : "";
        // Without a time to show, the texts are those of "ProfileBlockedPerm".
        if (time.empty())
            name += "Perm";
        else
            details += "\n" + time;
        // Only a message with a second colon leads to this broadcast.
        if (timeEnd < message.size())
            profileBlocked->Broadcast("ErrorManager::profileBlocked", message.substr(0, idEnd));
    } else {
        details = fmt::format(" [{}]", int(reason.serverError));
    }

    // These words stand in when there is no title for the error. Only the title is looked for:
    // where it exists, body and button are expected as well.
    std::string title = "Network Error";
    std::string text = "Unable to connect with the server.\nPlease check your connection and try again.";
    std::string button = "Try Again";
    if (TextManager::GetHasMessage("SRVERR_TITLE_" + name)) {
        title = Text("TITLE", name);
        text = BodyWithEnd(name, reason.errorData);
        button = Text("BTN", name);
    } else if (reason.serverError == ServerErrorType::ProfileBlocked) {
        title = "Profile Blocked";
        text = "This profile has been blocked.";
        button = "OK";
    }
    co_await Ask(title, text + details, {button});
    ScheduleRestart(reason);
}

// There is neither a restart nor an end here: after each answer the address is opened, and the
// question comes again.
Task<> ErrorManager::HandleForcedUpdateError(std::string address)
{
    for (;;) { // Nobody gets on with this version.
        co_await Ask(Text("TITLE", "ForcedUpdate"), Text("BODY", "ForcedUpdate"), {Text("BTN", "ForcedUpdate")});
        Log::Info("Update URL : " + address);
        Application::OpenAddress(address);
    }
}

Task<> ErrorManager::HandleDeviceUnsupportedError()
{
    // The broadcast goes out once, however often the dialog is shown.
    if (!std::exchange(*blockLogged, true))
        deviceBlocked->Broadcast("ErrorManager::deviceBlocked");
    co_await Ask(Text("TITLE", "DeviceUnsupported"), Text("BODY", "DeviceUnsupported"), {Text("BTN", "DeviceUnsupported")});
    World::Quit();
}

Task<> ErrorManager::HandleServerMaintenanceError(std::string end)
{
    // The keys are spelled differently from the enumerator ServerMaintenance, so NameOf would ask
    // for other texts.
    co_await Ask(Text("TITLE", "ServerMaintainance"), BodyWithEnd("ServerMaintainance", end), {Text("BTN", "ServerMaintainance")});
    World::Quit();
}

void ErrorManager::HandleRetryResponse(ServerErrorType type)
{
    const bool isAutomatic = UpdateAutoRetries();
    if (isAutomatic)
        ServerDataManager::Instance()->RetryLastRequest();
    else
        retryDialog = StartRoutine(HandleRetryResponseDialog(type));
    FlowAnalytics::LogAnalyticsEvent(isAutomatic ? "netErrAutoRetry" : "netErrDialog", NameOf(type), {.checkEventDelta = true});
}

// With a limit of 3 and a period of 10, failures at seconds 0, 12 and 25 are counted as 1, 2 and 3
// and retried. One at 4 belongs to the first and doesn't count. One at 40 is the fourth: the count
// starts again at 0, and the player is asked. This holds while EachFrame doesn't reset the count.
bool ErrorManager::UpdateAutoRetries()
{
    if (errMaxAutoRetries == 0)
        return false;
    const double now = Time::RealtimeSinceStart();
    if (lastRetry && now - *lastRetry < errAutoRetryPeriod)
        return true; // It belongs to the one that was counted last.
    lastRetry = now;
    if (++autoRetries <= errMaxAutoRetries)
        return true;
    autoRetries = 0;
    return false;
}

Task<> ErrorManager::HandleRetryResponseDialog(ServerErrorType type)
{
    const std::string name = "Retry_" + NameOf(type);
    std::vector<std::string> buttons{Text("BTNB", name)};
    if (!*MetaConstsManager::isLoaded || MetaConstsManager::metaConsts->errShowRetryRestart)
        buttons.push_back(Text("BTNA", name));
    const int tryAgain = static_cast<int>(buttons.size()) - 1;
    // Answer 0 restarts the game, and another one sends the request again. With two buttons the
    // main one has index 1, the retry.
    const int answer = co_await Ask(Text("TITLE", name), Text("BODY", name), std::move(buttons), tryAgain);
    Log::Warning(fmt::format("Error : {}: {}", NameOf(type), answer == 0 ? "Restart" : "Retry"));
    if (answer != 0) {
        ServerDataManager::Instance()->RetryLastRequest();
        co_return;
    }
    // The request is failed before the restart, so that whoever waits for it gets an answer. False
    // means that the queue held none.
    if (!ServerDataManager::Instance()->FailLastRequest())
        Log::Error("Request Queue Empty!");
    ScheduleRestart({ServerErrorType::UserCancel}); // Perhaps nobody waits for that request, and would do it.
}

void ErrorManager::PatchError(const std::exception& problem, bool restart)
{
    // The exception is looked at here and not in the routine, which gets only a name and may
    // outlive it. Any filesystem error is told as a lack of disk space.
    const bool isDisk = dynamic_cast<const std::filesystem::filesystem_error*>(&problem);
    StartRoutine(HandlePatchError(isDisk ? "NoDiscSpace" : "GenericError", restart));
}

Task<> ErrorManager::HandlePatchError(std::string name, bool restart)
{
    std::string text = TextManager::Msg("PATCHERR_BODY_" + name);
    // The texts hold a backslash and an n as two characters, which become a real line break. This
    // calls AskPlayer directly, so no id or version is added.
    StringHelper::ReplaceAll(text, "\\n", "\n");
    co_await AskPlayer(TextManager::Msg("PATCHERR_TITLE_" + name), std::move(text), {TextManager::Msg("PATCHERR_BTN_" + name)});
    if (restart)
        ScheduleRestart({.errorData = "patchError"});
}

Task<int> ErrorManager::Ask(std::string title, std::string text, std::vector<std::string> buttons, int mainButton) const
{
    // Before the profile is ready, there may be no player id to show.
    if (profileValid)
        text += fmt::format("\n\nID: {}\nV: {}", OptionsHelpers::GetPlayerIDText(), OptionsHelpers::GetVersionText());
    StringHelper::ReplaceAll(text, "\\n", "\n");
    co_return co_await AskPlayer(std::move(title), std::move(text), std::move(buttons), mainButton);
}

void ErrorManager::ScheduleRestart(const RestartReason& reason)
{
    // The first reason wins: later calls do nothing while the restart is under way.
    if (*Restart::forced)
        return;
    Log::Error(fmt::format("[EM] SR [RR] {} {}", NameOf(reason.serverError), reason.errorData));
    Restart::pending = true;
    CloseDialogs();
    Sound::StopEverything(0.2f);
    // Set before the broadcast, so that listeners already see the restart as forced, and a call
    // from one of them to ScheduleRestart returns at once.
    Restart::forced = true;
    SingletonGlobals::Broadcast<IGameFlow>([&](IGameFlow& listener) { listener.OnScheduleRestart(reason); });
}

#include "player/ErrorManager.described.h"
