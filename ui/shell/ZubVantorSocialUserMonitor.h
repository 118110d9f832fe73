// ZubVantorSocialUserMonitor.h: asks the player what to do when he has signed in to an account to which his profile doesn't belong.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"

class ZubVantorSocialUserMonitor final : public MonoSingletonAuto<ZubVantorSocialUserMonitor>, public IGameFlow
{
    REFLECTED_OBJECT(ZubVantorSocialUserMonitor)

public:
    /// Whether the game may ask the player to sign in, as it does once in a run.
    static bool CanTryStartSocialLogin();
    /// Asks him after so many seconds, and not while another dialog is open. Nothing happens if he leaves the menus before.
    void TryStartSocialLogin(float loginWaitDelay);

    // ---- For analytics

    /// His profile now belongs to the account.
    static inline Global<Event<void()>> accountLinked;
    /// The game boots again, with another profile. The device changes it if the one that it had belongs to nobody.
    static inline Global<Event<void(bool isDeviceLinked)>> profileChanging;

    void OnCreate() override;
    void EachFrame() override;
    Task<> OnBootStart(int bootCount) override;
    Task<> OnBootRetry(int attempt) override;

private:
    void OnAuthenticatedUserChanged(const std::string& id, const std::string& provider);
    void Reset();
    Task<> Check(std::string id);
    Task<> Resolve();
    void Restart(bool isDeviceLinked);
    static Task<> SignIn(float delay);

    std::string pendingUserID; ///< whom nobody has asked about yet; empty for none
    std::string workingUserID; ///< about whom the player is being asked
    bool gotNewUserWhileLoggingIn = false;
    bool isRestarting = false;
    TaskHandle check, signIn;
};
