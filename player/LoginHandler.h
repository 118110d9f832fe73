// LoginHandler.h: how the game logs in, and what it asks the player where his profile and his account contradict each other.
#pragma once

#include "engine/Hook.h"
#include "engine/platform/MessageBox.h"
#include "player/LoginRequests.h"
#include "player/PlayerIdentity.h"

/// Logs in without any account.
class LoginHandler : public std::enable_shared_from_this<LoginHandler>
{
public:
    explicit LoginHandler(std::string authProvider = "A") : authProvider(std::move(authProvider)) {}
    virtual ~LoginHandler() = default;

    /// The one with which the game logs in. Whoever wants another one puts it there before.
    static LoginHandler& Get();
    static inline Global<std::shared_ptr<LoginHandler>> current;

    /// True if it failed. The ServerDataManager has the reason.
    Task<bool> Login();
    bool IsExecuting() const { return isExecuting; }

    /// The codes by which the server knows the game services that accounts are of.
    const std::string& AuthProvider() const { return authProvider; }
    std::string AuthProvider2() const { return authProvider == "A" ? "A2" : ""; }

    /// Whether fingers are in the upper right and the lower left corner of the screen, each a third wide and high.
    static bool TestKeychainTouchCombination();

    /// Shows the dialogs of the login in place of MessageBox.
    static inline Hook<void(const std::string& dialogID, MessageBox box)> dialogHandler{
        [](const std::string&, MessageBox box) { MessageBox::Show(std::move(box)); }};

protected:
    virtual Task<bool> Execute();

    /// Each begins with a clean slate, and ends with what the server says to it: None if all is well.
    Task<ServerErrorType> RequestLogIn(std::string accountID);
    Task<ServerErrorType> RequestCreateProfile(std::string accountID);

    /// Takes the identity that the device holds for the player's. False if it can't be had.
    Task<bool> LoadIdentity();
    /// The server doesn't know the profile any more. If the identity can be put aside, the player gets a new one.
    Task<ServerErrorType> ReplaceProfile();

    /// The texts are found by keys. Ends with the number of the button.
    static Task<int> ShowDialog(std::string dialogID, std::string title, std::string body, std::vector<std::string> buttons);

    LoginIDs MakeIDs(std::string accountID) const;

private:
    std::string authProvider;
    bool isExecuting = false;
};

/// Logs in with the player's account, if he has one: see IPlatformAccount.
class LoginHandlerVantorSocial final : public LoginHandler
{
public:
    enum class SocialLoginMethod : std::int32_t {
        Always = 0,           ///< asks the player to sign in at the first login
        SilentOnly = 1,       ///< doesn't ask him
        NoLogin = 2,          ///< takes the account with which he has signed in already
        SilentOnlyRecover = 3 ///< like SilentOnly, but only while the device holds no profile, and if the server wants it
    };

    explicit LoginHandlerVantorSocial(std::string authProvider = "G", SocialLoginMethod method = SocialLoginMethod::SilentOnlyRecover)
        : LoginHandler(std::move(authProvider)), method(method)
    {
    }

private:
    Task<bool> Execute() override;

    /// The account, or "".
    Task<std::string> RequestSocialPlatformLogin();
    /// What the server says at last.
    Task<ServerErrorType> Resolve(ServerErrorType conflict, std::string accountID);
    /// Whether he wants that of his account in place of the one on the device, which nothing secures.
    Task<bool> AskUserToReplaceUnsecuredProfile();

    SocialLoginMethod method;
};
