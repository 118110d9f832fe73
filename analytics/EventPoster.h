// EventPoster.h: posts events and properties to the analytics service.
#pragma once

#include <vector>

#include "analytics/ZubAmplitude.h"
#include "engine/Task.h"

/// They go out in batches of JSON every few seconds. What the service hasn't accepted stays on the disk, and goes out later, perhaps twice:
/// each has an id by which that can be told.
class EventPoster final : public AnalyticsClient, public std::enable_shared_from_this<EventPoster>
{
public:
    EventPoster(std::string address, std::string key) : address(std::move(address)), key(std::move(key)) {}
    /// Once, after it was made.
    void Start();

    void SetUserId(const std::string& id) override { userId = id; }
    void LogEvent(const std::string& name, const EventTable& parameters) override { Add(name, parameters); }
    void SetUserProperties(const EventTable& properties) override { Add("$set", properties); }
    void SetOnceUserProperties(const EventTable& properties) override { Add("$setOnce", properties); }

    /// Beyond that the latest are lost.
    static constexpr std::size_t mostKept = 5000;

private:
    void Add(const std::string& name, const EventTable& properties);
    Task<> Run();
    /// False if the service can't be reached.
    Task<bool> PostBatch();
    void Save();

    std::string address;
    std::string key;
    std::string userId;
    std::string idPrefix; ///< another one in each run
    std::int64_t count = 0;
    std::vector<std::string> items; ///< as JSON
    bool isSaved = true;
};
