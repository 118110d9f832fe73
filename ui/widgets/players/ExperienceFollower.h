// ExperienceFollower.h: the player's level and experience, as counters and panels show them.
#pragma once

#include "cards/HeroExperience.h"

/// It runs after what the player has: within a second it fills a level, and each new one begins empty. It never goes back.
class ExperienceFollower
{
public:
    /// Stands at once where the player is.
    void Begin();
    /// Once a frame. False while it waits: then nothing that is shown changes.
    bool Follow();
    /// For so many seconds of real time, such as while a reward flies towards it.
    void Wait(float seconds) { waitTime = seconds; }

    std::int32_t GetLevel() const { return level; }
    /// How much of that level is done, from 0 to 1.
    float GetFill() const { return fill; }
    /// What he really has.
    const XPProgress& GetProgress() const { return progress; }

    /// Whether there are rewards of levels that he takes himself.
    bool IsRewardWaiting() const { return isRewardWaiting; }
    /// Whether there is something in his profile that he should look at.
    bool HasNews() const { return hasNews; }

    /// The preference that he has opened his profile.
    static constexpr std::string_view prefKeyProfileViewed = "XUICommodityXP_ProfileViewed";

private:
    void Read();

    XPProgress progress;
    std::int32_t level = -1;
    float fill = 0;
    float waitTime = 0;
    std::int32_t cardsVersion = -1;
    double nextReading = 0; ///< in real time, as settings and lessons change, too
    bool isRewardWaiting = false;
    bool hasNews = false;
};
