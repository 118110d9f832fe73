#include "analytics/SessionData.h"

#include "analytics/AnalyticsDataManager.h"

void TypeCounter::Add(std::string_view id)
{
    if (!id.empty())
        ++d[id];
}

bool SessionData::CanLogEvent(EventIndexes /*kind*/) const
{
    eventProps->clear();
    (*eventProps)["sampling_rate"] = 100;
    return true;
}

void SessionData::DoLogEvent(std::string_view name)
{
    LogGlobalProps();
    ZubAmplitude::LogEvent(name, std::exchange(*eventProps, {}));
}

void SessionData::UpdateGlobalProps() {}

void SessionData::LogGlobalProps()
{
    UpdateGlobalProps();
}

#include "analytics/SessionData.described.h"
