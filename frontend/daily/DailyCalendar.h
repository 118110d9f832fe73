// DailyCalendar.h: a reward for each day. That of the login goes on whenever the player collects one; those of events have dates, and who
// misses a day has lost it.
//
//     if (const std::optional<std::int64_t> day = calendar.GetDayToCollect())
//         label->SetText(calendar.GetResolvedDayLabel(*day));
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "frontend/store/AdManager.h"
#include "server/RequestHandle.h"
#include "server/ServerTime.h"

struct MetaCard;

/// An event, as "DailyEvents.JSON" has it.
struct DailyEventRecord {
    REFLECTED(DailyEventRecord)

    std::string id;
    std::string date; ///< "2024-3-1": when its first day begins
    std::vector<std::string> reward;
    std::vector<std::string> cost;
    std::string bkgndColour; ///< "FF8000"; empty for the usual colour
    std::string bkgndImage;  ///< the path of a picture on the server, in place of a figure
    bool closeAfterCollect = false;
    bool hideUpcomingRewards = false;
};

/// What never changes of a calendar.
struct DailyPlan {
    KNOWN_AS("DailyEventsManager+Usage")
    enum class Usage : std::int32_t {
        Unknown = 0,
        Initial = 1, ///< the login's
        Event = 2
    };

    Usage usage = Usage::Unknown;
    std::string id;                   ///< of an event
    std::optional<ServerTime> start;  ///< the same
    std::vector<std::string> rewards; ///< one for each day of its weeks
    std::vector<std::string> costs;   ///< of these days. Those without one are free
    std::string backgroundColour;
    std::string backgroundImage;
    bool allowRewardChoice = false; ///< the player may choose what he will get
    bool closeAfterCollect = false;
    bool hideUpcomingRewards = false;

    /// Nothing if it doesn't consist of weeks, has no id, or begins on no day.
    static std::optional<DailyPlan> OfEvent(const DailyEventRecord& record);
    /// As the server's constants have it for this player. Nothing if there is none.
    static std::optional<DailyPlan> OfLogin();

    bool operator==(const DailyPlan&) const = default;
};

/// Days count from 0. It's as things were when it was last renewed.
class DailyCalendar
{
public:
    using Usage = DailyPlan::Usage;

    KNOWN_AS("DailyEventsManager+RewardState")
    enum class RewardState : std::int32_t {
        Unknown = 0,
        Collected = 1,
        Missed = 2,
        Available = 3, ///< now
        Next = 4,      ///< as soon as its time has come
        Upcoming = 5
    };

    static constexpr std::int64_t daysOfWeek = 7;

    explicit DailyCalendar(DailyPlan plan);

    const DailyPlan& GetPlan() const { return *plan; }
    /// Works it out again if something has changed, which it returns.
    bool Renew();

    // ---- What stands where

    const std::vector<RewardState>& GetRewardStates() const { return states; }
    RewardState GetState(std::int64_t day) const;
    /// The one that matters now.
    std::int64_t GetCurrentWeek() const;
    std::int64_t GetCurrentWeekBaseDay() const { return GetCurrentWeek() * daysOfWeek; }
    /// What the player has chosen for that day, or else what it brings. Empty if there is no such day.
    std::string GetReward(std::int64_t day) const;

    struct Cost {
        enum class Kind {
            Free,
            Advert,
            AdvertPrice, ///< there is no advert, so it costs something
            NoAdvert,    ///< there is none, and it's free then
            Commodity
        };
        Kind kind = Kind::Free;
        std::string amount = {}; ///< "commodityHard:1", of the kinds that cost something
    };
    Cost GetCost(std::int64_t day) const;
    AdManager::Zone GetAdZone() const { return plan->usage == Usage::Initial ? AdManager::Zone::DailyLogin : AdManager::Zone::DailyEvent; }

    // ---- What the player can do

    /// Whether his lessons have come so far.
    bool GetIsFeatureUnlocked() const;
    bool GetHasRewardsForCollection() const;
    /// Whether there is anything left in it for him.
    bool GetShowForInspection() const;
    std::optional<std::int64_t> GetDayToCollect() const;
    /// Whose reward he can choose.
    std::optional<std::int64_t> GetDayToEdit() const;
    /// When there will be another day to collect, if there will.
    std::optional<ServerTime> GetTimeOfNextCollect() const;
    std::int64_t GetMinutesSinceRewardWasAvailable() const;
    /// The server picks the day. The calendar changes with the player's cards.
    std::shared_ptr<RequestHandle> Collect() const;
    /// The player has seen it today.
    void RecordView() const;

    // ---- In his language

    std::string GetResolvedTitle() const;
    std::string GetResolvedSubTitle() const;
    /// The key of the text with which he can tell his cartel.
    std::string GetResolvedBragMessageKey() const;
    std::string GetResolvedDayLabel(std::int64_t day) const;
    /// "Today", "In 2 days"
    std::string GetStateText(std::int64_t day) const;

    /// Of an event: today's, below 0 before it begins.
    std::int64_t GetCurrentDay() const;
    /// Whether it goes on.
    bool GetIsScheduled() const;

private:
    /// On which the states depend.
    struct Basis {
        std::int32_t cardsVersion = -1;
        std::int64_t day = 0;   ///< of an event
        bool isWaiting = false; ///< for the next day of the login's

        bool operator==(const Basis&) const = default;
    };

    std::shared_ptr<const MetaCard> GetRewardCard() const;
    Basis GetBasis() const;
    void WorkOut();
    std::optional<std::int64_t> FindDay(std::int64_t from, bool withNext) const;
    ServerTime GetStartOfDay(std::int64_t day) const;

    std::shared_ptr<const DailyPlan> plan;
    std::vector<RewardState> states;
    Basis basis;
};
