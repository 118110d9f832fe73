// How fast a full queue empties, against the same web requests without one.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "data/Settings.h"
#include "engine/Time.h"
#include "engine/web/WebRequest.h"
#include "server/BootTweaks.h"
#include "server/GameServer.h"
#include "server/RequestHandle.h"
#include "server/ServerDataManager.h"
#include "server/ServerTransport.h"
#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

constexpr int count = 200;
const CardMessage message{.s = CardMessage::Texts{std::string(900, 'x')}};

// The handler sends back the texts it got, so the 900 characters travel both ways.
const MessageRegistration echo("Benchmark", [](ServerMessage& request) { request.Reply(request.s); }, MessageRegistration::Sender::Anybody);

class QueueBenchmark
{
public:
    QueueBenchmark()
    {
        World::Reset();
        Time::StartClock();
        Settings::Load("sample/settings.json");
        // This must come after Load, which brings the sample's own settings, and before
        // SelectServer, which chooses from the addresses.
        Settings::Set("serverAddresses", server.GetAddress());
        GameServer::SelectServer();
        BootTweaks::Deserialize("{}");
    }

private:
    const TemporaryPersistentFolder folder;
    const TemporaryFolder serverFolder;
    const StandIn server{"sample", serverFolder.path};
};

void ServerQueue(benchmark::State& state)
{
    const QueueBenchmark game;
    for (auto _ : state) {
        std::shared_ptr<RequestHandle> last;
        for (int i = 0; i < count; ++i)
            last = SendRequest("Benchmark", message);
        // The queue answers in order, so waiting for the last handle waits for all 200.
        while (last->KeepWaiting())
            World::Frame(0);
        if (last->ResponseError())
            state.SkipWithError("The server can't be reached.");
    }
    state.SetItemsProcessed(state.iterations() * count);
}
// Wall-clock time counts, since the CPU time of this thread would leave out its waiting for the
// server.
BENCHMARK(ServerQueue)->UseRealTime();

void ServerQueueBare(benchmark::State& state)
{
    const QueueBenchmark game;
    // Written once, ahead of the loop, so composing the text isn't timed.
    const std::string text = WriteRequest(message, {});
    for (auto _ : state)
        for (int i = 0; i < count; ++i) {
            const std::unique_ptr<WebRequest> request = ServerTransport::MakeRequest("Benchmark", text);
            request->Send();
            // Each request ends before the next is made, as in the queue, but without handles or
            // frames.
            while (!request->IsDone())
                WebRequest::UpdateAll();
        }
    state.SetItemsProcessed(state.iterations() * count);
}
BENCHMARK(ServerQueueBare)->UseRealTime();

} // namespace
