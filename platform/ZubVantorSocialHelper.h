// ZubVantorSocialHelper.h: the player's account with the system's game services, and what the game reports there.
#pragma once

#include <vector>

#include "platform/GameServices.h"
#include "player/PlatformAccount.h"

/// Who signs in or out, also outside the game, is told by PlatformEvents::accountChanged.
class ZubVantorSocialHelper final : public MonoSingletonAuto<ZubVantorSocialHelper>, public IPlatformAccount
{
    REFLECTED_OBJECT(ZubVantorSocialHelper)

public:
    bool IsSupported() const override;
    /// Also empty while a sign-in is under way.
    std::string GetUserID() const override;
    bool IsSigningIn() const override { return signIn.IsRunning(); }

    /// Kept on the device. True until he signs out, or doesn't sign in when he is asked to.
    bool AppShouldAutoSignIn() const override;
    bool IsFirstTimeSignIn() const override { return isFirstTimeSignIn; }
    bool CanSilentSignIn() const override { return true; }

    /// While one is under way, others wait for the same, but one that may ask him takes the place of a silent one. It gives up after 35
    /// seconds.
    Task<> TrySilentSignIn() override { return SignInOnce(true); }
    Task<> SignIn() override { return SignInOnce(false); }
    void SignOut() override;

    // ---- Results and achievements, by the ids that the game has for them. Nothing happens, and the answer is false, while nobody is
    // signed in.

    void ShowLeaderboardUI(const std::string& leaderboardID = "") const;
    static Task<bool> ReportScore(std::int64_t score, std::string leaderboardID);
    void ShowAchievementUI() const;
    Task<bool> UnlockAchievement(std::string achievementID) { return ReportAchievementProgress(std::move(achievementID), 100); }
    /// In per cent, or in steps.
    Task<bool> ReportAchievementProgress(std::string achievementID, double progress);
    Task<bool> ReportAchievementProgress(std::string achievementID, std::int32_t currentStep, std::int32_t maxStep);
    Task<bool> IncrementAchievement(std::string achievementID, std::int32_t steps);
    bool IsAchievementComplete(std::string_view achievementID) const;

    /// Tells of another account.
    void EachFrame() override;

private:
    static std::shared_ptr<IGameServices> FindSignedIn();
    Task<> SignInOnce(bool isSilent);
    Task<> Authenticate(bool isSilent);
    Task<> LoadAchievements();

    TaskHandle signIn;
    bool isSilentSignIn = false;
    bool isFirstTimeSignIn = true;
    std::string lastKnownID;
    std::vector<IGameServices::Achievement> achievements; ///< as they were loaded last
};
