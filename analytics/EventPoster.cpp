/*
 * Keeps events as JSON texts in a queue, saves the queue to a file and posts it in batches from
 * the front. Start loads what an earlier run left and begins Run, which saves and then posts in
 * turns, while Add appends at the back. The counter of changes ties it together: it tells whether
 * a save is needed, and lets the store turn down a list older than the one it wrote last.
 */
#include "analytics/EventPoster.h"

#include <mutex>
#include <random>

#include "analytics/ConsentGate.h"
#include "engine/Files.h"
#include "engine/InBackground.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/platform/Application.h"
#include "engine/web/WebRequest.h"

namespace
{

constexpr double secondsBetween = 2;
constexpr double secondsAfterFailure = 30;
constexpr std::size_t mostAtOnce = 100;

std::filesystem::path StorePath()
{
    return Files::persistentFolder / "AnalyticsEvents.json";
}

/// Whether it's the batch that the service doesn't like: it would be refused the next time, too.
bool IsRefusedForGood(int responseCode)
{
    // With other failures the batch stays in the queue and is tried again.
    constexpr std::array badContent{400, 413, 422};
    return std::ranges::count(badContent, responseCode) > 0;
}

template<class Texts>
std::string Join(const Texts& items)
{
    std::string text;
    for (const auto& item : items)
        text.append(text.empty() ? "" : ",").append(*item);
    return text;
}

} // namespace

/// The file, to which two threads may write: an older list never replaces a newer one.
class EventPoster::Store
{
public:
    // An unreadable file gives an empty list: items parsed before the exception are dropped as
    // well.
    Items Load() const
    {
        Items list;
        try {
            if (const std::optional<std::string> text = Files::Read(file))
                for (const JsonValue& item : JsonValue::Parse(*text).As<std::vector<JsonValue>>())
                    list.push_back(std::make_shared<const std::string>(item.ToText()));
        } catch (const std::exception&) {
            Log::Exception("EventPoster");
            list.clear();
        }
        return list;
    }
    void Write(const Items& list, std::int64_t change)
    {
        // The lock spans both the comparison and the writing, or an older list could pass the
        // check and then overwrite a newer one. Change 0 is never written, as the list is then
        // still the one that was loaded.
        const std::lock_guard lock(mutex);
        if (change <= lastWritten)
            return;
        Files::ReplaceInCache(file, fmt::format("[{}]", Join(list)));
        // Set only after the file was replaced, so that after an exception the same change can be
        // written again.
        lastWritten = change;
    }

private:
    const std::filesystem::path file = StorePath();
    std::mutex mutex;
    std::int64_t lastWritten = 0;
};

void EventPoster::Start()
{
    // The prefix keeps new ids apart from those of loaded events, since count begins at 0 in each
    // run.
    std::random_device random;
    idPrefix = fmt::format("{:08x}{:08x}", random(), random());
    store = std::make_shared<Store>();
    // This replaces the queue, so Start has to come before the first Add.
    items = store->Load();
    batchSize = mostAtOnce;
    Application::quitting->Add(Bind<&EventPoster::SaveNow>(this));
    World::StartTask(Run());
}

void EventPoster::Add(const std::string& name, const EventTable& properties)
{
    if (items.size() >= mostKept)
        return;
    // The user id and time are fixed here; a later SetUserId doesn't alter events that already
    // wait.
    const JsonValue item = JsonValue::Members{{"id", fmt::format("{}-{}", idPrefix, count++)},
                                              {"time", Time::UnixMilliseconds()},
                                              {"user", userId},
                                              {"name", name},
                                              {"properties", properties}};
    items.push_back(std::make_shared<const std::string>(item.ToText()));
    ++changes;
}

Task<> EventPoster::Run()
{
    for (bool isReached = true;;) {
        co_await RealSeconds{isReached ? secondsBetween : secondsAfterFailure};
        // Saving comes before posting, so that new events are handed to the disk before the
        // network is tried. Without consent they are still saved, and the gate is asked again
        // after the short wait.
        co_await SaveInBackground();
        isReached = true;
        while (isReached && !items.empty() && ConsentGate::IsOpen())
            isReached = co_await PostBatch();
    }
}

Task<bool> EventPoster::PostBatch()
{
    // The size is taken before the wait for the answer. Add may append meanwhile, but the front
    // stays as it was, so exactly the posted events are erased below.
    const std::size_t size = std::min(items.size(), batchSize);
    const auto request = std::make_shared<WebRequest>(address);
    request->SetBody(fmt::format(R"({{"key":{},"items":[{}]}})", JsonValue(key).ToText(), Join(std::span(items).first(size))),
                     "application/json");
    request->SetTimeout(60);
    request->Send();
    co_await request;
    if (IsRefusedForGood(request->GetResponseCode())) {
        if (size > 1) {
            // Halving closes in on the refused event: 100, 50, 25, 12, 6, 3, 1. Only a batch of
            // one is dropped, and each success doubles the size again up to the limit.
            batchSize = size / 2;
            co_return true;
        }
        Log::Error("EventPoster: the service refuses an event.");
    } else if (!request->GetError().empty()) {
        co_return false;
    } else {
        batchSize = std::min(2 * batchSize, mostAtOnce);
    }
    items.erase(items.begin(), items.begin() + static_cast<std::ptrdiff_t>(size));
    ++changes;
    co_return true;
}

Task<> EventPoster::SaveInBackground()
{
    // lastSaved moves on before the writing begins. If that fails, a later change or SaveNow
    // writes the list.
    if (std::exchange(lastSaved, changes) == changes)
        co_return;
    try {
        // The task has its own copy of the list, of which the texts are shared and constant, and
        // it holds the store, so that it needs nothing of the poster while it runs.
        co_await InBackgroundSoon([store = store, items = items, change = changes] { store->Write(items, change); });
    } catch (const std::exception&) {
        Log::Exception("EventPoster"); // They still go out in this run.
    }
}

void EventPoster::SaveNow()
{
    try {
        store->Write(items, changes);
    } catch (const std::exception&) {
        Log::Exception("EventPoster"); // What the file has goes out in the next run.
    }
}
