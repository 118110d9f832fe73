// EventPoster.h: posts events and properties to the analytics service.
#pragma once

#include <memory>
#include <vector>

#include "analytics/ZubAmplitude.h"
#include "engine/Task.h"

/// They go out in batches of JSON every few seconds. What the service hasn't accepted stays on the disk, and goes out later, perhaps twice:
/// each has an id by which that can be told. A batch that it can't take is divided, until only what it refuses is dropped.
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
    /// A list that never changes, so that another thread can write it.
    using Items = std::vector<std::shared_ptr<const std::string>>;
    class Store;
    Task<> SaveInBackground();
    void SaveNow();

    std::string address;
    std::string key;
    std::string userId;
    std::string idPrefix; ///< another one in each run
    std::int64_t count = 0;
    Items items;               ///< as JSON
    std::size_t batchSize = 0; ///< as many as the service takes at once
    std::int64_t changes = 0;
    std::int64_t lastSaved = 0; ///< the last change that is on the disk, or on its way there
    std::shared_ptr<Store> store;
};
