#include "frontend/daily/DailyCalendar.h"
#include "standin/ContentCheck.h"

namespace
{

const RecordCheck<DailyEventRecord> days("DailyEvents.JSON", [](ContentMistakes& mistakes, const DailyEventRecord& event) {
    mistakes.id = event.id;
    if (!DailyPlan::OfEvent(event))
        mistakes.Report("date", "it has no id, begins on no day, or doesn't consist of weeks");
    mistakes.ExpectCards("reward", event.reward, false);
    for (const std::string& cost : event.cost)
        if (!cost.empty() && cost != "FREE" && cost != "ADVERT")
            mistakes.ExpectCards("cost", {cost}, true);
    for (const char* text : {"Title", "Prompt"})
        mistakes.ExpectText(fmt::format("TX_DAILYREWARDS_{}_{}", event.id, text));
});

} // namespace
