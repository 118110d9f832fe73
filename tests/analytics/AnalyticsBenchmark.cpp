#include <benchmark/benchmark.h>

#include "analytics/AnalyticsDataManager.h"
#include "engine/World.h"
#include "tests/support/AnalyticsRecorder.h"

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

/// Is to take no longer than a frame of 100 idle components: see WorldBenchmark.
void HubFrame(benchmark::State& state)
{
    Begin();
    AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
    for (auto _ : state)
        hub.EachFrame();
}

} // namespace

BENCHMARK(HubFrame);
BENCHMARK_CAPTURE(SendEvent, Sent, EventIndexes::RateGame);
BENCHMARK_CAPTURE(SendEvent, SampledOut, EventIndexes::Onboarding); // At most a tenth of the one before.
BENCHMARK_CAPTURE(SendProperties, NoneHasChanged, false);
BENCHMARK_CAPTURE(SendProperties, AllHaveChanged, true);
