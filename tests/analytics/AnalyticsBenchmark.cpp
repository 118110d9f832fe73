#include <benchmark/benchmark.h>

#include "analytics/AnalyticsDataManager.h"
#include "engine/World.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "tests/engine/Allocations.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

/// Takes all, and keeps nothing.
class DeafClient final : public AnalyticsClient
{
public:
    void SetUserId(const std::string&) override {}
    void LogEvent(const std::string&, const EventTable&) override {}
    void SetUserProperties(const EventTable&) override {}
    void SetOnceUserProperties(const EventTable&) override {}
};

void Begin()
{
    World::Reset();
    ZubAmplitude::client = std::make_shared<DeafClient>();
    ConsentGate::Open();
    SessionData::InitSamplingRates();
}

/// Of a player who is logged in.
AnalyticsDataManager& BeginSession()
{
    Begin();
    ServerDataManager::Instance()->ClearServerError();
    ProfileManager::Instance()->logInStatus = ProfileManager::LogInStatus::Ended;
    AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
    World::StartTask(hub.OnProfileReady(0));
    hub.Session().user.userId = "player";
    if (!AnalyticsDataManager::SafeToLog())
        throw std::logic_error("There is no session.");
    return hub;
}

void SendEvent(benchmark::State& state, EventIndexes kind)
{
    Begin();
    AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
    for (auto _ : state)
        hub.SendEvent(kind, "rate_game", [](EventTable& event) { event["outcome"] = "good"; });
}

/// Of what has changed of a player: the first is to take at most a third of the second.
void SendProperties(benchmark::State& state, bool haveChanged)
{
    Begin();
    SessionData session;
    session.LogGlobalProps();
    for (auto _ : state) {
        if (haveChanged)
            session.sent.reset();
        UserPropertySource::AskAll(session.user);
        session.LogGlobalProps(); // It asks nobody without a player.
    }
}

/// As before each event.
void RefreshProperties(benchmark::State& state)
{
    const TemporaryPersistentFolder folder;
    AnalyticsDataManager& hub = BeginSession();
    MeasureWithoutAllocating(state, [&] { UserPropertySource::AskAll(hub.Session().user); });
}

/// Is to take no longer than a frame of 100 idle components: see WorldBenchmark.
void HubFrame(benchmark::State& state)
{
    const TemporaryPersistentFolder folder;
    AnalyticsDataManager& hub = BeginSession();
    for (auto _ : state)
        hub.EachFrame();
}

} // namespace

BENCHMARK(HubFrame);
BENCHMARK(RefreshProperties);
BENCHMARK_CAPTURE(SendEvent, Sent, EventIndexes::RateGame);
BENCHMARK_CAPTURE(SendEvent, SampledOut, EventIndexes::Onboarding); // At most a tenth of the one before.
BENCHMARK_CAPTURE(SendProperties, NoneHasChanged, false);
BENCHMARK_CAPTURE(SendProperties, AllHaveChanged, true);
