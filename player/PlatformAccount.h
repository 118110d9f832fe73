// PlatformAccount.h: the player's account with the platform's game services, by which he gets his profile back on another device.
#pragma once

#include <string>

#include "core/Singletons.h"

/// What the login needs of it. A singleton that implements this supplies it; without one there are no game services.
class IPlatformAccount
{
public:
    virtual ~IPlatformAccount() = default;

    /// Whether the device has such services.
    virtual bool IsSupported() const = 0;
    /// Empty while nobody is signed in.
    virtual std::string GetUserID() const = 0;
    virtual bool IsSigningIn() const = 0;

    /// Whether the player wants the game to sign him in by itself.
    virtual bool AppShouldAutoSignIn() const = 0;
    /// Whether nobody has tried yet since the program began.
    virtual bool IsFirstTimeSignIn() const = 0;
    virtual bool CanSilentSignIn() const = 0;

    /// Both end when it is clear whether it worked. The silent way asks the player nothing.
    virtual Task<> TrySilentSignIn() = 0;
    virtual Task<> SignIn() = 0;
    virtual void SignOut() = 0;

    /// Null without game services.
    static IPlatformAccount* Find()
    {
        const std::vector<IPlatformAccount*> accounts = SingletonGlobals::FilterSingletons<IPlatformAccount>();
        return accounts.empty() ? nullptr : accounts.front();
    }
};
