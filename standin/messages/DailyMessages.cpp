// What players get each day.
#include "frontend/daily/DailyCalendar.h"
#include "standin/AdvertRegistration.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/StandIn.h"

using namespace std::chrono;

namespace
{

/// Empty beyond its end.
std::string At(const std::vector<std::string>& list, std::int64_t index)
{
    return index >= 0 && index < std::ssize(list) ? list[static_cast<std::size_t>(index)] : "";
}

// ---- The calendar of the login

const MessageRegistration collect("DailyReward", [](ServerMessage& message) {
    CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    const DateTime now = message.server.GetTime();
    MetaCard& card = message.player.GetCard("miscDailyLogin");
    // The value counts the days collected and is thus also the index of the next reward: with 7
    // rewards, 0 to 6 can be collected.
    if (!consts.dailyLoginEnabled || card.value >= std::ssize(consts.dailyLoginRewards))
        throw Declined("There is nothing left");
    if (!card.timeStamps.empty() && card.timeStamps.front().Time() > now)
        throw Declined("It's too early");
    // Choices begin with the second day, so the one for index 1 stands at 0 in card.rewards. If
    // it's empty, the standard reward is given.
    const std::string chosen = card.value > 0 ? At(card.rewards, card.value - 1) : "";
    const std::string reward = chosen.empty() ? At(consts.dailyLoginRewards, card.value) : chosen;
    const std::string cost = At(consts.dailyLoginCostsABGroup2, card.value);
    // Reward and cost have to be read before this, as it moves on to the next day.
    ++card.value;
    // The next day opens at midnight, not 24 hours later: after collecting at 23:50, the next
    // reward is there in ten minutes.
    card.timeStamps = {ServerTime(floor<days>(now) + days(1))};
    if (!cost.empty() && cost != "FREE" && cost != "ADVERT")
        rules.Pay(cost);
    rules.Give(reward);
});

const MessageRegistration pick("PickDailyReward", [](ServerMessage& message) {
    const CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    const std::array lists{&consts.day2Rewards, &consts.day3Rewards, &consts.day4Rewards, &consts.day5Rewards, &consts.day6Rewards};
    const std::int64_t place = message.i.at(0) - 2; // Among the days that have a choice, which begin with the second.
    // Day 2 gives place 0 and day 6 place 4. Other days and unknown choices give "", which is
    // refused below.
    const std::string reward = place >= 0 && place < std::ssize(lists) ? At(*lists[static_cast<std::size_t>(place)], message.i.at(1)) : "";
    MetaCard& card = message.player.GetCard("miscDailyLogin");
    // A choice can be changed until its day is collected. For day 3 the place is 1; collecting it
    // raises the value from 2 to 3, which is then above place + 1.
    if (!consts.dailyLoginAllowRewardChoice || reward.empty() || card.value > place + 1)
        throw Declined("This can't be chosen");
    // This grows the list but doesn't shrink it. Days skipped in between stay empty and so bring
    // their standard reward.
    card.rewards.resize(std::max(card.rewards.size(), static_cast<std::size_t>(place + 1)));
    card.rewards[static_cast<std::size_t>(place)] = reward;
});

// ---- Those of events

/// The first that goes on.
DailyPlan FindEvent(const ServerMessage& message, DateTime now)
{
    const std::optional<std::string> file = message.server.GetData().Read("DailyEvents.JSON");
    // An event lasts as many days as it has rewards, with the end excluded: 7 rewards from the 1st
    // at 10:00 run until the 8th at 10:00. A missing file counts as an empty list.
    for (const DailyEventRecord& record : file ? FromJson<std::vector<DailyEventRecord>>(*file) : std::vector<DailyEventRecord>())
        if (const std::optional<DailyPlan> plan = DailyPlan::OfEvent(record);
            plan && plan->start->Time() <= now && now < plan->start->Time() + days(plan->rewards.size()))
            return *plan;
    throw Declined("There is no event");
}

/// Today's, once.
void CollectEvent(ServerMessage& message, bool byAdvert)
{
    const DateTime now = message.server.GetTime();
    const DailyPlan event = FindEvent(message, now);
    // Days are counted from the event's start, not from midnight: with a start at 10:00, day 0
    // lasts until 10:00 the next morning.
    const std::int64_t day = floor<days>(now - event.start->Time()).count();
    const std::string cost = At(event.costs, day);
    MetaCard& card = message.player.GetCard("miscDailyEvent");
    // The start of the day marks it as collected. It differs from day to day, so the list needs no
    // reset.
    const std::int64_t start = UnixTimeSeconds(event.start->Time() + days(day));
    if (std::ranges::count(card.genericIntA, start) > 0)
        throw Declined("The player has it already");
    // This holds both ways: a day with an advert can't be had by the plain message, nor another
    // one by an advert.
    if (byAdvert != (cost == "ADVERT"))
        throw Declined("This day has another price");
    card.genericIntA.push_back(start);
    CardRules rules(message);
    if (!byAdvert && !cost.empty() && cost != "FREE")
        rules.Pay(cost);
    rules.Give(At(event.rewards, day));
}

const MessageRegistration collectEvent("DailyEvent", [](ServerMessage& message) { CollectEvent(message, false); });
const AdvertRegistration watchForEvent("DailyEvent", [](ServerMessage& message) { CollectEvent(message, true); });

} // namespace
