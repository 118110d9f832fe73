/*
 * Checks the calendars of daily rewards: their date, whole weeks of rewards, costs, texts, and
 * that no earlier record of the file hides them. The order of the records matters, since the first
 * of several overlapping events wins.
 */
#include "frontend/daily/DailyCalendar.h"
#include "standin/ContentCheck.h"

namespace
{

/// Of several at a time, players see the first one of the file.
void ExpectVisible(ContentMistakes& mistakes, const DailyEventRecord& event)
{
    // The first moment after the event: with 7 rewards from March 1 on, it is the start of March
    // 8.
    const auto getEnd = [](const DailyPlan& plan) { return plan.start->Time() + std::chrono::days(plan.rewards.size()); };
    const std::optional<DailyPlan> plan = DailyPlan::OfEvent(event);
    for (const DailyEventRecord& other : mistakes.Read<DailyEventRecord>("DailyEvents.JSON")) {
        // Compares addresses, so only records above this one are looked at. It relies on Read
        // returning the very records that are being checked.
        if (&other == &event)
            return;
        const std::optional<DailyPlan> first = DailyPlan::OfEvent(other);
        // An event that starts exactly when the other ends doesn't overlap it. Dates that give no
        // plan are left out here.
        if (plan && first && plan->start->Time() < getEnd(*first) && first->start->Time() < getEnd(*plan))
            mistakes.Report("date", fmt::format("while {} goes on, nobody sees it", other.id));
    }
}

const RecordCheck<DailyEventRecord> days("DailyEvents.JSON", [](ContentMistakes& mistakes, const DailyEventRecord& event) {
    mistakes.id = event.id;
    if (event.id.empty())
        mistakes.Report("id", "it has none");
    if (!SafeExtractServerTime(event.date, 0))
        mistakes.Report("date", fmt::format("there is no day {}, such as 2024-03-01", event.date));
    // Zero is divisible by any week, so an empty list needs its own test.
    if (event.reward.empty() || event.reward.size() % DailyCalendar::daysOfWeek != 0)
        mistakes.Report("reward", fmt::format("it consists of weeks, and these are {} days", event.reward.size()));
    ExpectVisible(mistakes, event);
    mistakes.ExpectCards("reward", event.reward, false);
    // These two words and an empty cost stand for no card.
    for (const std::string& cost : event.cost)
        if (!cost.empty() && cost != "FREE" && cost != "ADVERT")
            mistakes.ExpectCards("cost", {cost}, true);
    for (const char* text : {"Title", "Prompt"})
        mistakes.ExpectText(fmt::format("TX_DAILYREWARDS_{}_{}", event.id, text));
});

} // namespace
