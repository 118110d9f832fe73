/*
 * Works out what each day of a reward calendar is to the player: collected, missed, open, next or
 * still to come. A DailyPlan holds the fixed part, built from an event's record or from the login
 * constants, and refused unless its rewards fill whole weeks. The states come from that plan, the
 * player's reward card and the server's clock, and are kept until Renew finds that cards or time
 * have moved on. Questions about states read this stored result, so call Renew before relying on
 * them; costs, chosen rewards and times are looked up at each call.
 */
#include "frontend/daily/DailyCalendar.h"

#include "data/PlayerPrefsHelper.h"
#include "flow/LessonServices.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;

namespace
{

bool IsMadeOfWeeks(const std::vector<std::string>& rewards)
{
    // The test for empty is needed because 0 % 7 is 0 as well. 7 or 14 rewards pass, 10 don't.
    return !rewards.empty() && rewards.size() % DailyCalendar::daysOfWeek == 0;
}

/// The own text of an event, or else that of all.
std::string FindKey(const std::string& id, const std::string& own, const char* common)
{
    return !id.empty() && TextManager::GetHasMessage(own) ? own : common;
}

} // namespace

// ---- Plans

std::optional<DailyPlan> DailyPlan::OfEvent(const DailyEventRecord& record)
{
    const std::optional<ServerTime> start = SafeExtractServerTime(record.date, 0);
    if (record.id.empty() || !start || !IsMadeOfWeeks(record.reward))
        return std::nullopt;
    return DailyPlan{.usage = Usage::Event,
                     .id = record.id,
                     .start = start,
                     .rewards = record.reward,
                     .costs = record.cost,
                     .backgroundColour = record.bkgndColour,
                     .backgroundImage = record.bkgndImage,
                     .closeAfterCollect = record.closeAfterCollect,
                     .hideUpcomingRewards = record.hideUpcomingRewards};
}

std::optional<DailyPlan> DailyPlan::OfLogin()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (!consts.dailyLoginEnabled || !IsMadeOfWeeks(consts.dailyLoginRewards))
        return std::nullopt;
    // Only these two variants use dailyLoginCosts. Any other value, an empty one included, gets
    // the costs of ABGroup2.
    const std::string& variant = consts.expm08Data.Value();
    return DailyPlan{.usage = Usage::Initial,
                     .rewards = consts.dailyLoginRewards,
                     .costs = variant == "testC" || variant == "testD" ? consts.dailyLoginCosts : consts.dailyLoginCostsABGroup2,
                     .allowRewardChoice = consts.dailyLoginAllowRewardChoice,
                     .closeAfterCollect = consts.dailyLoginCloseAfterCollect,
                     .hideUpcomingRewards = consts.dailyLoginHideUpcomingRewards};
}

// ---- The states of its days

DailyCalendar::DailyCalendar(DailyPlan plan) : plan(std::make_shared<const DailyPlan>(std::move(plan)))
{
    // The basis still has its initial cardsVersion of -1, so it differs from the real one and the
    // states are filled here for the first time.
    Renew();
}

bool DailyCalendar::Renew()
{
    const Basis now = GetBasis();
    if (basis == now)
        return false;
    basis = now;
    WorkOut();
    return true;
}

DailyCalendar::Basis DailyCalendar::GetBasis() const
{
    // Holds just what can alter the states. Time alone can do so without a change of cards: an
    // event moves on when its day changes, the login when the wait for its first time stamp ends.
    Basis now{.cardsVersion = ProfileManager::CardsVersion()};
    if (plan->usage == Usage::Event)
        now.day = GetCurrentDay();
    else if (const SharedCard card = GetRewardCard(); card && !card->timeStamps.empty())
        now.isWaiting = card->timeStamps.front().IsInTheFuture();
    return now;
}

void DailyCalendar::WorkOut()
{
    using enum RewardState;

    const std::size_t count = plan->rewards.size();
    const SharedCard card = GetRewardCard();
    states.clear();
    if (plan->usage == Usage::Event) {
        // The card lists the collected days of an event by the Unix seconds at which they began,
        // so GetStartOfDay has to give exactly those seconds, or a collected day would count as
        // missed.
        const auto isCollected = [&](std::int64_t day) {
            return card && std::ranges::count(card->genericIntA, UnixTimeSeconds(GetStartOfDay(day).Time())) > 0;
        };
        const std::int64_t today = basis.day;
        // With 7 rewards, today being day 2 and only day 0 collected, this gives Collected,
        // Missed; then come Available and four times Upcoming. Once day 2 is collected too, it
        // ends as Collected, Next and three times Upcoming.
        for (std::int64_t day = 0; day < std::min<std::int64_t>(today, std::ssize(plan->rewards)); ++day)
            states.push_back(isCollected(day) ? Collected : Missed);
        if (isCollected(today))
            states.insert(states.end(), {Collected, Next});
        else
            states.push_back(Available);
    } else {
        // The card's value is the number of days collected so far. With 3 of 7, days 0 to 2 are
        // Collected, day 3 is Next or Available, and the login never has a Missed one.
        if (card && card->value > 0)
            states.assign(static_cast<std::size_t>(std::min<std::int64_t>(card->value, std::ssize(plan->rewards))), Collected);
        states.push_back(basis.isWaiting ? Next : Available);
    }
    // Fills up the rest and also cuts off what was added past the end, such as the Next after the
    // last day has been collected.
    states.resize(count, Upcoming);
}

DailyCalendar::RewardState DailyCalendar::GetState(std::int64_t day) const
{
    // Days outside the calendar count as Upcoming, so callers needn't check the range.
    return day >= 0 && day < std::ssize(states) ? states[static_cast<std::size_t>(day)] : RewardState::Upcoming;
}

std::optional<std::int64_t> DailyCalendar::FindDay(std::int64_t from, bool withNext) const
{
    for (std::int64_t day = from; day < std::ssize(states); ++day)
        if (GetState(day) == RewardState::Available || (withNext && GetState(day) == RewardState::Next))
            return day;
    return std::nullopt;
}

std::int64_t DailyCalendar::GetCurrentWeek() const
{
    // When no day is open or next, the last one decides: of 14 collected days that is 13, so week
    // 1 stays in view.
    return FindDay(0, true).value_or(std::ssize(states) - 1) / daysOfWeek;
}

// ---- What a day brings, and costs

SharedCard DailyCalendar::GetRewardCard() const
{
    // Without a profile there is no card, which the callers treat like a player who has collected
    // nothing.
    if (!ProfileManager::ValidInstance())
        return nullptr;
    return ProfileManager::Instance()->FindCard(plan->usage == Usage::Initial ? "miscDailyLogin" : "miscDailyEvent");
}

std::string DailyCalendar::GetReward(std::int64_t day) const
{
    if (day < 0 || day >= std::ssize(plan->rewards))
        return "";
    const SharedCard card = plan->allowRewardChoice ? GetRewardCard() : nullptr;
    // Choices start with day 1, so the one for day 3 is at index 2 of the card's rewards. Day 0
    // can't be chosen, and an empty entry means that the plan's reward stands.
    const std::string chosen = card && day >= 1 && day <= std::ssize(card->rewards) ? card->rewards[static_cast<std::size_t>(day - 1)] : "";
    return chosen.empty() ? plan->rewards[static_cast<std::size_t>(day)] : chosen;
}

DailyCalendar::Cost DailyCalendar::GetCost(std::int64_t day) const
{
    using enum Cost::Kind;

    const std::string& cost = day >= 0 && day < std::ssize(plan->costs) ? plan->costs[static_cast<std::size_t>(day)] : "";
    if (cost.empty() || cost == "FREE")
        return {Free};
    if (cost != "ADVERT")
        return {Commodity, cost};
    // Whether an advert is there can change from one call to the next, and the cost with it.
    // Without one, an event asks for adCost instead, while the login stays free of charge as
    // NoAdvert.
    if (AdManager::Instance()->GetHasItem(GetAdZone()))
        return {Advert};
    return plan->usage == Usage::Event ? Cost{AdvertPrice, std::string(AdManager::adCost)} : Cost{NoAdvert};
}

// ---- What the player can do

bool DailyCalendar::GetIsFeatureUnlocked() const
{
    return plan->usage != Usage::Unknown &&
           (*LessonServices::isLessonDone)(plan->usage == Usage::Initial ? "dailyReward" : "dailyEventReward");
}

bool DailyCalendar::GetHasRewardsForCollection() const
{
    return GetDayToCollect() && GetIsFeatureUnlocked();
}

bool DailyCalendar::GetShowForInspection() const
{
    using enum RewardState;
    return std::ranges::any_of(states, [](RewardState state) { return state == Available || state == Next || state == Upcoming; }) &&
           GetIsFeatureUnlocked();
}

std::optional<std::int64_t> DailyCalendar::GetDayToCollect() const
{
    return FindDay(0, false);
}

std::optional<std::int64_t> DailyCalendar::GetDayToEdit() const
{
    // Begins at day 1, in line with GetReward, which knows no choice for day 0. A day that is
    // still Next can be edited as well.
    return plan->allowRewardChoice ? FindDay(1, true) : std::nullopt;
}

std::optional<ServerTime> DailyCalendar::GetTimeOfNextCollect() const
{
    const std::int64_t count = std::ssize(plan->rewards);
    // Reads the clock itself and not the stored basis. Of 7 days, day 5 gives the start of day 6,
    // and day 6 gives nothing.
    if (plan->usage == Usage::Event)
        return GetCurrentDay() < count - 1 ? std::optional(GetStartOfDay(GetCurrentDay() + 1)) : std::nullopt;
    const SharedCard card = GetRewardCard();
    // This time may already have passed, in which case the day is open now.
    return card && card->value < count && !card->timeStamps.empty() ? std::optional(card->timeStamps.front()) : std::nullopt;
}

std::int64_t DailyCalendar::GetMinutesSinceRewardWasAvailable() const
{
    const DateTime now = ServerClock::GetServerTime();
    if (plan->usage == Usage::Event)
        return duration_cast<minutes>(now - floor<days>(now)).count();
    const SharedCard card = GetRewardCard();
    // Negative as long as the time stamp lies ahead, and 0 without a card or time stamp.
    return card && !card->timeStamps.empty() ? duration_cast<minutes>(card->timeStamps.front().SpanFromServer()).count() : 0;
}

std::shared_ptr<RequestHandle> DailyCalendar::Collect() const
{
    return plan->usage == Usage::Event ? RequestDailyEvent() : RequestDailyReward();
}

void DailyCalendar::RecordView() const
{
    if (plan->usage != Usage::Event)
        return;
    const year_month_day today = floor<days>(ServerClock::GetServerTime());
    // Stores only the day of the month, so 5 March is written as 5.
    PlayerPrefsHelper::WriteInt("DailyEventsManager_eventLastViewedDay", static_cast<std::int32_t>(static_cast<unsigned>(today.day())));
}

// ---- Time

std::int64_t DailyCalendar::GetCurrentDay() const
{
    // Rounds down and not towards zero, so an hour before the start is day -1 and not day 0. A
    // plan without a start, like the login's, is at day 0.
    return plan->start ? floor<days>(plan->start->SpanFromServer()).count() : 0;
}

ServerTime DailyCalendar::GetStartOfDay(std::int64_t day) const
{
    return ServerTime(plan->start.value_or(ServerTime()).Time() + days(day));
}

bool DailyCalendar::GetIsScheduled() const
{
    const std::int64_t today = GetCurrentDay();
    // False for the login, which has no start.
    return plan->start && today >= 0 && today < std::ssize(plan->rewards);
}

// ---- Texts

std::string DailyCalendar::GetResolvedTitle() const
{
    return TextManager::Msg(FindKey(plan->id, fmt::format("TX_DAILYREWARDS_{}_Title", plan->id), "TX_DAILYREWARDS_TItle"));
}

std::string DailyCalendar::GetResolvedSubTitle() const
{
    return TextManager::Msg(FindKey(plan->id, fmt::format("TX_DAILYREWARDS_{}_Prompt", plan->id), "TX_DAILYREWARDS_Prompt"));
}

std::string DailyCalendar::GetResolvedBragMessageKey() const
{
    return FindKey(plan->id, "TX_CARTELMESSAGE_Brag_DailyReward_" + plan->id, "TX_CARTELMESSAGE_Brag_DailyReward");
}

std::string DailyCalendar::GetResolvedDayLabel(std::int64_t day) const
{
    const Cost cost = GetCost(day);
    const std::string_view suffix = cost.kind == Cost::Kind::Advert ? "_AdWatch" : cost.amount.starts_with("commodityHard") ? "_Gold" : "";
    // The number is part of a key, so its format is fixed and doesn't follow the player's
    // language. The one put in for <VALUE> below is formatted separately.
    const std::string number = FormatNumberPadded(day + 1, 2, "en-GB");
    const std::string common = "TX_DAILYREWARDS_DayLabel_" + number;
    std::vector<std::string> keys;
    // The keys go from the most special to the most general. An event's own label comes before the
    // common one even if only the common one has a variant for the suffix.
    if (!plan->id.empty()) {
        const std::string own = fmt::format("TX_DAILYREWARDS_DayLabel_{}_{}", plan->id, number);
        keys = {fmt::format("{}{}", own, suffix), own};
    }
    keys.insert(keys.end(), {fmt::format("{}{}", common, suffix), common});
    const auto key = std::ranges::find_if(keys, &TextManager::GetHasMessage);
    return TextManager::Msg(key == keys.end() ? "TX_DAILYREWARDS_DayLabel" : *key, {{"<VALUE>", FormatNumber(day + 1)}});
}

std::string DailyCalendar::GetStateText(std::int64_t day) const
{
    using enum RewardState;

    const RewardState state = GetState(day);
    if (state == Collected || state == Missed)
        return TextManager::Msg(state == Collected ? "TX_DAILYREWARDS_Collected" : "TX_DAILYREWARDS_Missed");
    const std::int64_t open = FindDay(0, true).value_or(day);
    // Counts from the open day. If day 3 is Available, day 5 is 2 days away; if day 3 is only
    // Next, it is tomorrow's itself, and day 5 is 3 days away.
    const std::int64_t left = day - open + (GetState(open) == Next ? 1 : 0);
    return left == 0   ? TextManager::Msg("TX_DAILYREWARDS_Today")
           : left == 1 ? TextManager::Msg("TX_DAILYREWARDS_Tomorrow")
                       : TextManager::Msg("TX_DAILYREWARDS_InDays", {{"<VALUE>", FormatNumber(left)}});
}

#include "frontend/daily/DailyCalendar.described.h"
