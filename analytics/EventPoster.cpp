#include "analytics/EventPoster.h"

#include <random>

#include <fmt/ranges.h>

#include "analytics/ConsentGate.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/platform/Application.h"
#include "engine/web/WebRequest.h"

namespace
{

constexpr double secondsBetween = 2;
constexpr double secondsAfterFailure = 30;
constexpr std::size_t batchSize = 100;

std::filesystem::path StorePath()
{
    return Files::persistentFolder / "AnalyticsEvents.json";
}

std::vector<std::string> Load()
{
    std::vector<std::string> items;
    try {
        if (const std::optional<std::string> text = Files::Read(StorePath())) {
            for (const JsonValue& item : JsonValue::Parse(*text).As<std::vector<JsonValue>>())
                items.push_back(item.ToText());
        }
    } catch (const std::exception&) {
        Log::Exception("EventPoster");
        items.clear();
    }
    return items;
}

} // namespace

void EventPoster::Start()
{
    std::random_device random;
    idPrefix = fmt::format("{:08x}{:08x}", random(), random());
    items = Load();
    Application::quitting->Add(Bind<&EventPoster::Save>(this));
    World::StartTask(Run());
}

void EventPoster::Add(const std::string& name, const EventTable& properties)
{
    if (items.size() >= mostKept)
        return;
    const JsonValue item = JsonValue::Members{{"id", fmt::format("{}-{}", idPrefix, count++)},
                                              {"time", Time::UnixMilliseconds()},
                                              {"user", userId},
                                              {"name", name},
                                              {"properties", properties}};
    items.push_back(item.ToText());
    isSaved = false;
}

Task<> EventPoster::Run()
{
    for (bool isReached = true;;) {
        co_await RealSeconds{isReached ? secondsBetween : secondsAfterFailure};
        Save();
        isReached = true;
        while (isReached && !items.empty() && ConsentGate::IsOpen())
            isReached = co_await PostBatch();
    }
}

Task<bool> EventPoster::PostBatch()
{
    const std::size_t size = std::min(items.size(), batchSize);
    const auto request = std::make_shared<WebRequest>(address);
    request->SetBody(fmt::format(R"({{"key":{},"items":[{}]}})", JsonValue(key).ToText(),
                                 fmt::join(items.begin(), items.begin() + static_cast<std::ptrdiff_t>(size), ",")),
                     "application/json");
    request->SetTimeout(60);
    request->Send();
    co_await request;
    const bool isRefused = request->GetResponseCode() == 400; // It would be the next time, too.
    if (isRefused)
        Log::Error("EventPoster: the service can't read a batch.");
    else if (!request->GetError().empty())
        co_return false;
    items.erase(items.begin(), items.begin() + static_cast<std::ptrdiff_t>(size));
    isSaved = false;
    Save();
    co_return true;
}

void EventPoster::Save()
{
    if (std::exchange(isSaved, true))
        return;
    try {
        Files::ReplaceInCache(StorePath(), fmt::format("[{}]", fmt::join(items, ",")));
    } catch (const std::exception&) {
        Log::Exception("EventPoster"); // They still go out in this run.
    }
}
