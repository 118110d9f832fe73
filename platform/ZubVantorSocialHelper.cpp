/*
 * Signs the player in and out of the system's game services and passes his scores and achievements
 * on to them. Sign-ins run through one shared routine, signIn, and while it runs GetUserID is
 * empty, so nothing is reported. EachFrame compares the account with the last one it knew, and on
 * a change reloads the achievements and broadcasts it. The reporting methods get the services from
 * FindSignedIn and turn the game's ids into those of the services by lists from MetaConsts.
 */
#include "platform/ZubVantorSocialHelper.h"

#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "platform/PlatformEvents.h"
#include "tuning/MetaConsts.h"

namespace
{

const ServiceRegistration<ZubVantorSocialHelper> service;

constexpr std::string_view autoSignInKey = "AppShouldAutoSignIn";

void SetAppShouldAutoSignIn(bool value)
{
    Preferences::SetInt(autoSignInKey, value);
}

/// The list has entries such as "kills=Cfj3n", the game's id and that of the services. One without an entry is the same for both.
std::string GetInternalID(const std::vector<std::string>& ids, std::string_view friendlyID)
{
    for (const std::string_view entry : ids) {
        const std::size_t middle = entry.find('=');
        // The first entry that fits wins, and entries without '=' are passed over. A second '='
        // ends the value, so "a=b=c" gives "b" for "a". Without one the length comes out far too
        // large, and substr cuts it at the end of the entry.
        if (middle != entry.npos && entry.substr(0, middle) == friendlyID)
            return std::string(entry.substr(middle + 1, entry.find('=', middle + 1) - middle - 1));
    }
    return std::string(friendlyID);
}

/// Ends with whoever waits for the answer.
struct Question {
    explicit Question(ResultHandle<bool> task) : task(std::move(task)) {}
    // A copy would stop the routine when it went away, while the other one still waited for it.
    Question(const Question&) = delete;
    // This runs however Authenticate is left, so after the time limit the unanswered request is
    // stopped as well.
    ~Question() { task.Stop(); }

    ResultHandle<bool> task;
};

std::string GetLeaderboard(std::string_view friendlyID)
{
    return GetInternalID(MetaConstsManager::metaConsts->socialLeaderboards, friendlyID);
}

std::string GetAchievement(std::string_view friendlyID)
{
    return GetInternalID(MetaConstsManager::metaConsts->socialAchievements, friendlyID);
}

} // namespace

// ---- The account

bool ZubVantorSocialHelper::IsSupported() const
{
    return *IGameServices::service && (*IGameServices::service)->IsSupported();
}

std::string ZubVantorSocialHelper::GetUserID() const
{
    return IsSupported() && !IsSigningIn() ? (*IGameServices::service)->GetUserID() : "";
}

bool ZubVantorSocialHelper::AppShouldAutoSignIn() const
{
    // A device with nothing stored yet counts as wanting the automatic sign-in.
    return Preferences::GetInt(autoSignInKey, 1) == 1;
}

Task<> ZubVantorSocialHelper::SignInOnce(bool isSilent)
{
    if (signIn.IsRunning() && isSilentSignIn && !isSilent)
        signIn.Stop(); // It may not ask him anything, though he waits for that now.
    // Also true right after the silent one was stopped above, so the one that may ask starts in
    // the same call.
    if (!signIn.IsRunning()) {
        isSilentSignIn = isSilent;
        signIn = StartRoutine(Authenticate(isSilent));
    }
    // The loop looks at the member and not at a handle of its own. A caller whose silent sign-in
    // was replaced therefore goes on to wait for the one that took its place.
    while (signIn.IsRunning())
        co_await NextFrame{};
}

Task<> ZubVantorSocialHelper::Authenticate(bool isSilent)
{
    constexpr double longestWait = 35; // In seconds.

    // A sign-in that may ask the player ends the first time even if it fails or isn't supported. A
    // silent one does so only by succeeding, further down.
    isFirstTimeSignIn &= isSilent;
    if (!IsSupported())
        co_return;
    // A shared pointer of its own keeps the services alive while the routine waits over many
    // frames.
    const std::shared_ptr<IGameServices> services = *IGameServices::service;
    if (services->GetUserID().empty()) {
        const Question question(StartRoutine(services->SignIn(isSilent)));
        const ResultHandle<bool>& asking = question.task;
        const double end = Time::unscaledTime + longestWait;
        while (asking.IsRunning() && Time::unscaledTime <= end)
            co_await NextFrame{};
        // No result, as when the time ran out, counts the same as a refusal.
        if (!asking.GetResult() || !*asking.GetResult()) {
            // A silent attempt that fails leaves the setting alone, so it can be tried again at
            // another start.
            if (!isSilent)
                SetAppShouldAutoSignIn(false);
            co_return;
        }
        isFirstTimeSignIn = false;
    }
    SetAppShouldAutoSignIn(true);
}

void ZubVantorSocialHelper::SignOut()
{
    if (IsSupported())
        (*IGameServices::service)->SignOut();
    SetAppShouldAutoSignIn(false);
}

void ZubVantorSocialHelper::EachFrame()
{
    // The id is empty during a sign-in, which would otherwise be taken for signing out and
    // broadcast.
    if (IsSigningIn())
        return;
    std::string id = GetUserID();
    if (id == lastKnownID)
        return;
    lastKnownID = id;
    Log::Info(fmt::format("[ZubVantorSocialHelper] The player has signed {}.", id.empty() ? "out" : "in"));
    // Emptied at once, so that while the new list loads nobody is judged by the achievements of
    // the previous account.
    achievements.clear();
    if (!id.empty()) {
        // Also reached when he signed in outside the game, where Authenticate had no part in it.
        SetAppShouldAutoSignIn(true);
        StartRoutine(LoadAchievements());
    }
    PlatformEvents::accountChanged->Broadcast("PlatformEvents::accountChanged", id, "G");
}

// ---- Results and achievements

std::shared_ptr<IGameServices> ZubVantorSocialHelper::FindSignedIn()
{
    return Instance()->GetUserID().empty() ? nullptr : *IGameServices::service;
}

void ZubVantorSocialHelper::ShowLeaderboardUI(const std::string& leaderboardID) const
{
    if (const auto services = FindSignedIn())
        services->ShowLeaderboards(leaderboardID.empty() ? "" : GetLeaderboard(leaderboardID));
}

Task<bool> ZubVantorSocialHelper::ReportScore(std::int64_t score, std::string leaderboardID)
{
    const auto services = FindSignedIn();
    // Without services the right side is never evaluated: nothing is sent and the answer is false.
    co_return services&& co_await services->ReportScore(GetLeaderboard(leaderboardID), score);
}

void ZubVantorSocialHelper::ShowAchievementUI() const
{
    if (const auto services = FindSignedIn())
        services->ShowAchievements();
}

Task<> ZubVantorSocialHelper::LoadAchievements()
{
    if (const auto services = FindSignedIn())
        achievements = co_await services->LoadAchievements();
}

bool ZubVantorSocialHelper::IsAchievementComplete(std::string_view achievementID) const
{
    // An id that isn't in the list, or a list that hasn't loaded, counts as not complete, so the
    // progress is still reported.
    const auto achievement = std::ranges::find(achievements, GetAchievement(achievementID), &IGameServices::Achievement::id);
    return achievement != achievements.end() && achievement->isCompleted;
}

Task<bool> ZubVantorSocialHelper::ReportAchievementProgress(std::string achievementID, double progress)
{
    const auto services = FindSignedIn();
    // One answer for two cases: false if nobody is signed in, true without sending anything if the
    // achievement is complete already.
    if (!services || IsAchievementComplete(achievementID))
        co_return services != nullptr;
    const bool isReported = co_await services->ReportProgress(GetAchievement(achievementID), std::clamp(progress, 0.0, 100.0));
    // Loaded anew so that later calls see a completed achievement. It isn't awaited, so the caller
    // gets his answer first.
    if (isReported)
        StartRoutine(LoadAchievements());
    co_return isReported;
}

Task<bool> ZubVantorSocialHelper::ReportAchievementProgress(std::string achievementID, std::int32_t currentStep, std::int32_t maxStep)
{
    // 3 of 4 steps give 75. 5 of 4 give 125, which the other overload cuts to 100. A maxStep below
    // 1 gives 0 instead of a division by zero.
    return ReportAchievementProgress(std::move(achievementID), maxStep >= 1 ? 100.0 * currentStep / maxStep : 0);
}

Task<bool> ZubVantorSocialHelper::IncrementAchievement(std::string achievementID, std::int32_t steps)
{
    const auto services = FindSignedIn();
    if (!services || IsAchievementComplete(achievementID))
        co_return services != nullptr;
    // The steps go on as given, without the limits that ReportAchievementProgress sets.
    const bool isReported = co_await services->Increment(GetAchievement(achievementID), steps);
    if (isReported)
        StartRoutine(LoadAchievements());
    co_return isReported;
}

#include "platform/ZubVantorSocialHelper.described.h"
