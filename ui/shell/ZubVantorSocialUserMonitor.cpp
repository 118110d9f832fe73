/*
 * Notices when another platform account signs in, finds out whether the profile belongs to it, and
 * lets the player decide if it doesn't. The event only stores the id. EachFrame starts one Check
 * at a time once the screen is calm, Check compares a cached digest or queries the server, and
 * Resolve acts on the profilePermutation that holds after the reply. A restart makes it deaf to
 * further changes until a boot step calls Reset. The first sign-in is a routine of its own, which
 * only waits for a quiet moment.
 */
#include "ui/shell/ZubVantorSocialUserMonitor.h"

#include "core/Hashes.h"
#include "data/PlayerPrefsHelper.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/MenuController.h"
#include "platform/PlatformEvents.h"
#include "player/ErrorManager.h"
#include "player/LoginHandler.h"
#include "player/PlatformAccount.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

using Permutation = ProfileManager::ProfilePermutationEnum;

namespace
{

const ServiceRegistration<ZubVantorSocialUserMonitor> service;

constexpr std::string_view permCacheKey = "Perm36_2"; ///< the account that the profile is known to belong to

// The provider is part of it, so the same id at another provider doesn't match the cached account.
std::string GetDigest(const std::string& id)
{
    return MD5Digits(fmt::format("{}:{}", LoginHandler::Get().AuthProvider(), id));
}

/// Whether the player may be disturbed on this screen.
bool IsValidMenuMode()
{
    using enum MenuModes;
    constexpr std::array calm{pvp1v1Lobby, arenaMission, eventMission, map, campaignMission};
    constexpr std::array busy{inGame, storyBoard, mugShotLineUp, armory};
    return !MenuController::IsLeavingScreen() && std::ranges::count(calm, *currentMenuMode) > 0 &&
           std::ranges::none_of(busy, &MenuController::GetHasPushedMode);
}

// Also checked again after the server's reply, since a dialog may have opened or the screen
// changed in the meantime.
bool CanAsk()
{
    return IsValidMenuMode() && !UIRoot::IsModalActive() && !(*SocialServices::isSocialOpen)();
}

// Stricter than CanAsk: no sign-in, login or queued request may be under way, as each could still
// change the account or the profile.
bool CanQuery()
{
    const IPlatformAccount* account = IPlatformAccount::Find();
    return CanAsk() && ProfileManager::ProfileValid() && account && !account->IsSigningIn() && !LoginHandler::Get().IsExecuting() &&
           ServerDataManager::Instance()->RequestsInQueue() == 0;
}

/// The texts are those of the login, which has the same conflicts. True for the first button; without a second one, when he has read it.
Task<bool> Ask(std::string_view name, std::string_view button1, std::string_view button2 = "")
{
    // With the name "5", the part "BTN1" gives "TX_SRVERR_BTN1_LoginProfileError5_GPG".
    const auto key = [&](std::string_view part) { return fmt::format("TX_SRVERR_{}_LoginProfileError{}_GPG", part, name); };
    using Layout = ModalDialog_GenericConfirmation::Layout;
    return ModalDialog_GenericConfirmation::Ask({.title = key("TITLE"),
                                                 .prompts = {key("BODY")},
                                                 .positivePrompt = key(button1),
                                                 .negativePrompt = button2.empty() ? "" : key(button2),
                                                 .fader = DialogBasePayload::FaderType::Dark,
                                                 .layout = button2.empty() ? Layout::OneButtonPositive : Layout::TwoButton});
}

} // namespace

// ---- Another account

void ZubVantorSocialUserMonitor::OnCreate()
{
    PlatformEvents::accountChanged->Add(Bind<&ZubVantorSocialUserMonitor::OnAuthenticatedUserChanged>(this));
}

void ZubVantorSocialUserMonitor::OnAuthenticatedUserChanged(const std::string& id, const std::string& /*provider*/)
{
    if (isRestarting)
        return;
    // Coming back to the account that is being checked cancels what was pending: during a check of
    // A, a change to B and then to A leaves nothing to do. Without a check workingUserID is empty,
    // and each id is stored.
    pendingUserID = id == workingUserID ? "" : id;
    gotNewUserWhileLoggingIn = LoginHandler::Get().IsExecuting();
}

void ZubVantorSocialUserMonitor::EachFrame()
{
    // The id stays pending until all of this holds. A later change overwrites it, so only the
    // latest account is checked.
    if (pendingUserID.empty() || check.IsRunning() || !CanQuery())
        return;
    // Taken out before the check starts, so a change during the check is stored afresh and gets
    // its own turn.
    const std::string id = std::exchange(pendingUserID, {});
    if (!gotNewUserWhileLoggingIn || !ProfileManager::Instance()->DoesProfilePermutationInferSocialAccount()) // Else the login knew it.
        check = StartRoutine(Check(id));
}

Task<> ZubVantorSocialUserMonitor::Check(std::string id)
{
    // Clears workingUserID at the early co_returns, too. If it stayed, OnAuthenticatedUserChanged
    // would take a later sign-in to the same account for one already being handled.
    struct Working {
        std::string& id;
        ~Working() { id.clear(); }
    };
    workingUserID = id;
    const Working working{workingUserID};

    ProfileManager& player = *ProfileManager::Instance();
    const Permutation known = player.profilePermutation;
    // Both must agree: a permutation in which the profile is linked, and the digest of this very
    // account. Then no request is needed, and NoAuthAccountProfLinked becomes
    // AuthAccountLinkedToThisProf.
    const bool isCached = (known == Permutation::NoAuthAccountProfLinked || known == Permutation::AuthAccountJustLinkedToThisProf ||
                           known == Permutation::AuthAccountLinkedToThisProf) &&
                          PlayerPrefsHelper::ReadString(permCacheKey, "") == GetDigest(id);
    if (isCached) {
        player.profilePermutation = Permutation::AuthAccountLinkedToThisProf;
        co_return;
    }
    const LoginHandler& login = LoginHandler::Get();
    const Reply reply =
        co_await Replied(RequestQueryGameCentre2({.accountID = id, .provider = login.AuthProvider(), .provider2 = login.AuthProvider2()}));
    // After a failure nothing is cached and the player isn't asked. The id isn't queued again, so
    // it takes another accountChanged to try once more.
    if (reply.outcome != Outcome::Done)
        co_return;
    // The reply may come in the middle of a battle or under another dialog. The question waits for
    // a calm screen, and workingUserID stays set all the while.
    while (!CanAsk())
        co_await NextFrame{};
    const IPlatformAccount* account = IPlatformAccount::Find();
    if (account && account->GetUserID() == id) // Else there is another change, or he has signed out.
        co_await Resolve();
}

// Runs only within Check, as it needs workingUserID for the digest.
Task<> ZubVantorSocialUserMonitor::Resolve()
{
    ProfileManager& player = *ProfileManager::Instance();
    const Permutation permutation = player.profilePermutation;
    const bool isOwn =
        permutation == Permutation::AuthAccountJustLinkedToThisProf || permutation == Permutation::AuthAccountLinkedToThisProf;
    // Written before any question, so it holds however the player answers. Whatever isn't his own
    // account empties the cache, and the next check goes to the server.
    PlayerPrefsHelper::WriteString(permCacheKey, isOwn ? GetDigest(workingUserID) : "");
    Preferences::Save();

    switch (permutation) {
    // Only a fresh link is announced. AuthAccountLinkedToThisProf falls to the default and passes
    // silently.
    case Permutation::AuthAccountJustLinkedToThisProf:
        accountLinked->Broadcast("ZubVantorSocialUserMonitor::accountLinked");
        break;
    case Permutation::AuthAccountNotLinkedProfLinked:
        if (co_await Ask("4", "BTN")) {
            player.ProfileError4Notified = true;
            Restart(false);
        }
        break;
    case Permutation::AuthAccountLinkedProfNotLinked:
        // Both questions need the first button, and the second is asked only after a yes to the
        // first. A no to either leads to the advice and leaves everything as it is.
        if (co_await Ask("5", "BTN1", "BTN2") && co_await Ask("5Again", "BTN1", "BTN2")) {
            player.ProfileError5Notified = true;
            Restart(true);
        } else {
            co_await Ask("5Advise", "BTN1");
        }
        break;
    case Permutation::AuthAccountLinkedProfLinkedToOther:
        if (co_await Ask("7", "BTN")) {
            player.ProfileError7Notified = true;
            Restart(false);
        }
        break;
    default:
        break;
    }
}

void ZubVantorSocialUserMonitor::Restart(bool isDeviceLinked)
{
    // Set before the broadcast, so account changes that a listener brings about are already
    // ignored.
    isRestarting = true;
    profileChanging->Broadcast("ZubVantorSocialUserMonitor::profileChanging", isDeviceLinked);
    ErrorManager::Instance()->ScheduleRestart({.errorData = "SocialMonitorRestart"});
}

// Ends running checks and sign-ins, so neither they nor an old id reach into the next boot, and
// lets account changes be heard again.
void ZubVantorSocialUserMonitor::Reset()
{
    check.Stop();
    signIn.Stop();
    pendingUserID.clear();
    gotNewUserWhileLoggingIn = isRestarting = false;
}

Task<> ZubVantorSocialUserMonitor::OnBootStart(int /*bootCount*/)
{
    Reset();
    co_return;
}

Task<> ZubVantorSocialUserMonitor::OnBootRetry(int /*attempt*/)
{
    Reset();
    co_return;
}

// ---- The first sign-in

bool ZubVantorSocialUserMonitor::CanTryStartSocialLogin()
{
    const IPlatformAccount* account = IPlatformAccount::Find();
    return account && account->IsSupported() && account->IsFirstTimeSignIn() && !account->IsSigningIn() && account->AppShouldAutoSignIn();
}

void ZubVantorSocialUserMonitor::TryStartSocialLogin(float loginWaitDelay)
{
    // While one sign-in waits, further calls are dropped together with their delays.
    if (!signIn.IsRunning())
        signIn = StartRoutine(SignIn(loginWaitDelay));
}

Task<> ZubVantorSocialUserMonitor::SignIn(float delay)
{
    constexpr double pause = 0.5; // After another dialog, in seconds.

    // Unscaled, so slowed or stopped game time doesn't hold it up. With a delay of 2 at time 10 it
    // starts at 12; a dialog that stays open until 15 moves that to 15.5.
    double start = Time::unscaledTime + delay;
    while (UIRoot::IsModalActive() || Time::unscaledTime < start) {
        // This gives up for good instead of waiting for the menus to return.
        if (!IsValidMenuMode() || ErrorManager::Instance()->ErrorDialogOpen())
            co_return;
        if (UIRoot::IsModalActive())
            start = Time::unscaledTime + pause;
        co_await NextFrame{};
    }
    // Looked up only after the wait, during which the account may have changed.
    if (IPlatformAccount* account = IPlatformAccount::Find())
        co_await account->SignIn();
}

#include "ui/shell/ZubVantorSocialUserMonitor.described.h"
