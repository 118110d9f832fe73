/*
 * Gets the player a profile on the server: reads the identity stored on the device, logs in with
 * it or has a new profile made, and sees to it that the identity is saved. Login runs Execute,
 * which the derived handler replaces by one that first turns to the platform's account and settles
 * conflicts between profiles. Requests tell of failure by the error type in ServerDataManager, and
 * true from Login or Execute means that there was one. With LoadIdentity it is the other way
 * round: false ends the login.
 */
#include "player/LoginHandler.h"

#include "core/ScopedFlag.h"
#include "engine/Log.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "player/PlatformAccount.h"
#include "player/ProfileManager.h"
#include "player/UnsavedIdentity.h"
#include "server/ServerDataManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using Permutation = ProfileManager::ProfilePermutationEnum;

namespace
{

/// Such as "TX_SRVERR_TITLE_LoginProfileError4_GPG".
std::string Key(std::string_view part, std::string_view name)
{
    return fmt::format("TX_SRVERR_{}_Login{}_GPG", part, name);
}

} // namespace

LoginHandler& LoginHandler::Get()
{
    if (!*current)
        current = std::make_shared<LoginHandlerVantorSocial>();
    return **current;
}

bool LoginHandler::TestKeychainTouchCombination()
{
    // Two opposite corners, each a third of the screen wide and high. On 1080 by 2400 they begin
    // at (720, 1600) and (0, 0) and measure 360 by 800. They don't overlap, so it takes two
    // touches at once.
    const auto width = static_cast<float>(Screen::width / 3);
    const auto height = static_cast<float>(Screen::height / 3);
    const auto isTouched = [&](Rect corner) {
        return std::ranges::any_of(Input::GetTouches(), [&](const Touch& touch) { return corner.Contains(touch.position); });
    };
    return isTouched({static_cast<float>(Screen::width) - width, static_cast<float>(Screen::height) - height, width, height}) &&
           isTouched({0, 0, width, height});
}

Task<bool> LoginHandler::Login()
{
    const ScopedFlag executes(isExecuting);
    if (co_await Execute())
        co_return true;
    while (UnsavedIdentity::Save() != Outcome::Done) // Without it, what he plays now would be lost.
        co_await ShowDialog("UnsavedProfile", "TX_SRVERR_TITLE_UnsavedProfile", "TX_SRVERR_BODY_UnsavedProfile",
                            {"TX_SRVERR_BTN_UnsavedProfile"});
    co_return false;
}

Task<bool> LoginHandler::Execute()
{
    auto* player = ProfileManager::Instance();
    player->profilePermutation = Permutation::Unknown0;
    if (!co_await LoadIdentity())
        co_return true;
    const bool isKnown = ProfileManager::Instance()->GetUID().Valid();
    ServerErrorType error = isKnown ? co_await RequestLogIn("") : co_await RequestCreateProfile("");
    if (error == ServerErrorType::ForceNewProfile)
        error = co_await ReplaceProfile();
    co_return error != ServerErrorType::None;
}

LoginIDs LoginHandler::MakeIDs(std::string accountID) const
{
    return {std::move(accountID), authProvider, Device::GetUniqueId(), AuthProvider2()};
}

Task<ServerErrorType> LoginHandler::RequestLogIn(std::string accountID)
{
    // The result is read from the manager after the request, so an error left from an earlier one
    // would pass for this one's.
    ServerDataManager::Instance()->ClearServerError();
    const auto request = RequestLogIn2(MakeIDs(std::move(accountID)));
    co_await request;
    CheckAccepted(*request);
    co_return ServerDataManager::Instance()->GetErrorType();
}

Task<ServerErrorType> LoginHandler::RequestCreateProfile(std::string accountID)
{
    ServerDataManager::Instance()->ClearServerError();
    const auto request = RequestCreateProfile2(MakeIDs(std::move(accountID)));
    co_await request;
    CheckAccepted(*request);
    co_return ServerDataManager::Instance()->GetErrorType();
}

Task<bool> LoginHandler::LoadIdentity()
{
    for (;;) {
        // No value means that nothing is stored, and an empty identity is set; an exception means
        // that the stored one can't be read. C++ allows no co_await in a catch block, so the
        // handler only logs, and the question follows below it.
        try {
            ProfileManager::Instance()->SetIdentity(PlayerIdentity::LoadUID().value_or(PlayerIdentity()));
            co_return true;
        } catch (const std::runtime_error&) {
            Log::Exception("[LOGIN HANDLER]");
        }
        // A new profile mustn't take its place without the player's word: the key chain may only be locked.
        const int answer = co_await ShowDialog("UnreadableProfile", "TX_SRVERR_TITLE_UnreadableProfile", "TX_SRVERR_BODY_UnreadableProfile",
                                               {"TX_SRVERR_BTN1_UnreadableProfile", "TX_SRVERR_BTN2_UnreadableProfile"});
        // The first button just goes round the loop and reads again. The second has the file
        // removed before the next round.
        if (answer == 1 && !PlayerIdentity::DeleteUIDFile()) {
            // No request has failed here, so the error is set by hand for whoever looks up why the
            // login ended.
            ServerDataManager::Instance()->SetServerError(ServerErrorType::MalformedData, "The player's identity can't be put aside.");
            co_return false;
        }
    }
}

Task<ServerErrorType> LoginHandler::ReplaceProfile()
{
    // The stored identity must be gone before a new profile is made. If it can't be removed, the
    // same error goes back and ends the login.
    if (!PlayerIdentity::DeleteUIDFile())
        co_return ServerErrorType::ForceNewProfile;
    co_await ShowDialog("NewProfile", "TX_SRVERR_TITLE_ForceNewProfile", "TX_SRVERR_BODY_ForceNewProfile",
                        {"TX_SRVERR_BTN_ForceNewProfile"});
    ProfileManager::Instance()->profileChanged = true;
    co_return co_await RequestCreateProfile("");
}

Task<int> LoginHandler::ShowDialog(std::string dialogID, std::string title, std::string body, std::vector<std::string> buttons)
{
    // The lambda gets a copy of this source, and setting it resumes the co_await below with the
    // button's index, 0 for the first.
    const TaskSource<int> answer;
    const auto asker = std::make_shared<bool>();
    for (std::string& button : buttons)
        button = TextManager::MsgPlatform(button);
    MessageBox box{.title = TextManager::MsgPlatform(title),
                   .text = TextManager::MsgPlatform(body),
                   .buttons = std::move(buttons),
                   .answered = Bind([answer](int button, const std::string&) { answer.Set(button); }),
                   .asker = asker};
    dialogHandler(dialogID, std::move(box));
    co_return co_await answer;
}

Task<bool> LoginHandlerVantorSocial::Execute()
{
    auto* player = ProfileManager::Instance();
    // Left from an earlier attempt, these two would be taken for this one's outcome further down.
    player->profilePermutation = Permutation::Unknown0;
    player->profileRecovered = false;
    // Must come before the platform login, which reads silentRecoverEnabled from these constants.
    if (!*MetaConstsManager::isLoaded) {
        Log::Error("[LOGIN HANDLER] The server's constants are missing.");
        ServerDataManager::Instance()->SetServerError(ServerErrorType::DataUpdate, "");
        co_return true;
    }
    const std::string accountID = co_await RequestSocialPlatformLogin();
    if (!co_await LoadIdentity())
        co_return true;
    const MetaID startID = player->GetUID();
    ServerErrorType error = startID.Valid() ? co_await RequestLogIn(accountID) : co_await RequestCreateProfile(accountID);
    error = co_await Resolve(error, accountID);
    if (error == ServerErrorType::ForceNewProfile)
        error = co_await ReplaceProfile();
    if (error != ServerErrorType::None)
        co_return true;

    // Values below NoAuthAccountProfNotLinked count as undecided, so the order of the enum
    // matters. A login with neither profileCreated nor profileRecovered set leaves the value as it
    // is, and the server is asked next.
    if (player->profilePermutation < Permutation::NoAuthAccountProfNotLinked) {
        if (player->profileCreated)
            player->profilePermutation =
                player->profileLinked ? Permutation::AuthAccountJustLinkedToThisProf : Permutation::NoAuthAccountProfNotLinked;
        else if (player->profileRecovered)
            player->profilePermutation = Permutation::AuthAccountLinkedToThisProf;
    }
    if (player->profilePermutation < Permutation::NoAuthAccountProfNotLinked) {
        co_await RequestQueryGameCentre2(MakeIDs(accountID));
        if (ServerDataManager::Instance()->GetErrorType() != ServerErrorType::None)
            co_return true;
    }

    if (player->GetUID() != startID) {
        // The profile is another than at the start. A recovered one came by the account; without a
        // valid startID the app counts as newly installed; any other change is unexpected and gets
        // logged.
        player->profileDeviceLinked = player->profileRecovered ? "loaded from platform social id"
                                      : startID.Valid()        ? "unknown"
                                                               : "fresh app install";
        if (player->profileDeviceLinked == "unknown")
            Log::Error("device_linked : unknown reason");
    }
    // Cleared only once the login has gone through. After a failed attempt they stay as they are,
    // and Resolve passes over the dialogs of those that are set.
    player->ProfileError4Notified = player->ProfileError5Notified = player->ProfileError7Notified = false;
    co_return false;
}

Task<std::string> LoginHandlerVantorSocial::RequestSocialPlatformLogin()
{
    IPlatformAccount* account = IPlatformAccount::Find();
    // With an empty ID the login goes on without an account.
    if (!account || !account->AppShouldAutoSignIn())
        co_return "";
    if (!account->IsFirstTimeSignIn())
        co_return account->GetUserID();
    const auto canRecover = [] {
        try {
            return MetaConstsManager::metaConsts->silentRecoverEnabled && !PlayerIdentity::LoadUID();
        } catch (const std::runtime_error&) {
            return false; // There is one, which the player will be asked about.
        }
    };
    // The stored identity is read only for SilentOnlyRecover, as && stops before canRecover
    // otherwise. If a silent sign-in is wanted but the account can't do it, nothing is tried,
    // since the other branch needs Always.
    const bool isSilent = method == SocialLoginMethod::SilentOnly || (method == SocialLoginMethod::SilentOnlyRecover && canRecover());
    if (isSilent && account->CanSilentSignIn())
        co_await account->TrySilentSignIn();
    else if (method == SocialLoginMethod::Always)
        co_await account->SignIn();
    co_return account->GetUserID();
}

Task<ServerErrorType> LoginHandlerVantorSocial::Resolve(ServerErrorType conflict, std::string accountID)
{
    auto* player = ProfileManager::Instance();
    switch (conflict) {
    case ServerErrorType::ProfileError4: // A new profile, linked to the account, is about to be made.
        if (!player->ProfileError4Notified)
            co_await ShowDialog("ProfileError4Warn", Key("TITLE", "ProfileError4"), Key("BODY", "ProfileError4"),
                                {Key("BTN", "ProfileError4")});
        break;
    case ServerErrorType::ProfileError5:
        if (!player->ProfileError5Notified && !co_await AskUserToReplaceUnsecuredProfile()) {
            player->profileChanged = false;
            // He keeps this device's profile, so the login is sent with an empty account ID.
            const ServerErrorType error = co_await RequestLogIn("");
            player->profilePermutation = Permutation::AuthAccountLinkedProfNotLinked;
            co_return error;
        }
        break;
    case ServerErrorType::ProfileError7: // The account's other profile is about to take the place of this one.
        if (!player->ProfileError7Notified)
            co_await ShowDialog("ProfileError7Warn", Key("TITLE", "ProfileError7"), Key("BODY", "ProfileError7"),
                                {Key("BTN", "ProfileError7")});
        break;
    default:
        // None comes this way too, so Execute may hand over any result.
        co_return conflict;
    }
    player->profileChanged = true;
    // Not resolved again: if this brings another conflict of these kinds, the login ends with it
    // as its error.
    co_return co_await RequestCreateProfile(std::move(accountID));
}

Task<bool> LoginHandlerVantorSocial::AskUserToReplaceUnsecuredProfile()
{
    // It takes the first button twice to agree. Answers 0 and then 1 give false after the advice;
    // 1 at once does the same without the second question.
    for (const std::string name : {"ProfileError5", "ProfileError5Again"}) {
        const int answer = co_await ShowDialog(name == "ProfileError5" ? "ProfileError5Ask" : "ProfileError5AskAgain", Key("TITLE", name),
                                               Key("BODY", name), {Key("BTN1", name), Key("BTN2", name)});
        if (answer != 0) {
            co_await ShowDialog("ProfileError5Advise", Key("TITLE", "ProfileError5Advise"), Key("BODY", "ProfileError5Advise"),
                                {Key("BTN1", "ProfileError5Advise")});
            co_return false;
        }
    }
    co_return true;
}
