// AnalyticsRecorder.h: keeps what the game would send to the analytics service.
#pragma once

#include "analytics/ConsentGate.h"
#include "analytics/ZubAmplitude.h"

class AnalyticsRecorder final : public AnalyticsClient
{
public:
    struct SentEvent {
        std::string name;
        EventTable parameters;
    };

    /// Takes the place of the client, of a player who has agreed. To be called after World::Reset().
    static std::shared_ptr<AnalyticsRecorder> Install()
    {
        auto recorder = std::make_shared<AnalyticsRecorder>();
        ZubAmplitude::client = recorder;
        ConsentGate::Open();
        return recorder;
    }

    void SetUserId(const std::string& id) override { userIds.push_back(id); }
    void LogEvent(const std::string& name, const EventTable& parameters) override { events.push_back({name, parameters}); }
    void SetUserProperties(const EventTable& properties) override { batches.push_back(properties); }
    void SetOnceUserProperties(const EventTable& properties) override { batches.push_back(properties); }

    /// The latest of that name. Null if there is none.
    const EventTable* Find(std::string_view name) const
    {
        const auto found = std::ranges::find(events.rbegin(), events.rend(), name, &SentEvent::name);
        return found == events.rend() ? nullptr : &found->parameters;
    }

    std::vector<std::string> userIds;
    std::vector<SentEvent> events;
    std::vector<EventTable> batches; ///< of properties
};
