/*
 * Installs a whole pack over HTTP from loopback servers that misbehave in chosen ways, and checks
 * that the files arrive complete all the same. The fixture publishes a pack of noise in the server
 * folder, Answer() serves files from there, and MakeInfo() names the servers to be used. The
 * handlers tell requests for the data from others by "/01/" in the path and count or record them,
 * which the tests compare after the run. Frames are given more game time than they really take, so
 * long waits between attempts pass quickly.
 */
#include "content/patch/PatchDownload.h"

#include <condition_variable>
#include <random>

#include "engine/Log.h"
#include "engine/Time.h"
#include "standin/LoopbackServer.h"
#include "tests/content/patch/PatchTest.h"

namespace
{

class PatchDownloadTest : public PatchTest
{
protected:
    PatchDownloadTest()
    {
        std::string noise(100'000, ' ');
        // The generator has its default seed, so the noise is the same in each run. It isn't
        // compressed, which keeps the fragment long enough for the tests to cut it at 50,000 or
        // 70,000 bytes.
        std::ranges::generate(noise, std::mt19937());
        files = {{"noise", noise}};
        PackBuilder(server.path, "linux", {{1, CompressionTypes::None}}).WritePatch("ui", 0, 1, {}, files);
    }

    std::string Answer(const WebServerRequest& request) const
    {
        // Skips the five characters of "GET /" and stops at the last space, before the protocol.
        // In "GET /a/b HTTP/1.1" that space is at 8, so 8 - 5 = 3 characters remain: "a/b".
        const std::string path = request.line.substr(5, request.line.rfind(' ') - 5);
        return AnswerWithFile(request, Files::Read(server.path / path).value());
    }

    // Hides the method of the base class. Version 1 is installed as a whole pack, so the roots
    // replace the sources for that; the delta sources still point to the folder.
    std::shared_ptr<ApplyInfo> MakeInfo(std::vector<std::string> roots) const
    {
        auto info = PatchTest::MakeInfo(1);
        info->applySets[0].zeroPatchDataSrcPaths = std::move(roots);
        return info;
    }

    PackFiles files;
    const std::shared_ptr<Apply> apply = std::make_shared<Apply>();
};

} // namespace

TEST_F(PatchDownloadTest, GoesOnWhereATransferBrokeOff)
{
    std::mutex mutex;
    std::vector<std::string> ranges; // Of the requests for the fragment.
    const LoopbackServer web([&](const WebServerRequest& request, LoopbackConnection& connection) {
        const std::string answer = Answer(request);
        const std::size_t bodyStart = answer.find("\r\n\r\n") + 4;
        const auto range = request.headers.find("range");
        if (request.line.find("/01/") == std::string::npos) {
            // The second attempt, which asks for a range, gets a proper answer. Without this the
            // transfer would break off again and again.
            if (range != request.headers.end())
                return connection.Write(answer);
            const std::string_view body = std::string_view(answer).substr(bodyStart); // All of it, but not the word that this is all.
            // A chunked body ends with a chunk of length 0. It is left out here and no length is
            // given, so the client can tell from nothing else that it has everything.
            return connection.Write(fmt::format("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n{:x}\r\n{}\r\n", body.size(), body));
        }
        const std::lock_guard lock(mutex);
        ranges.push_back(range == request.headers.end() ? "" : range->second);
        // The answers to the fragment depend on the number of the request: none of it, then 60,000
        // bytes, then 10,000 more. The fourth gets the whole file from its beginning, and the
        // client has to drop the 70,000 bytes it already holds.
        switch (ranges.size()) {
        case 1:
            return connection.Write(HttpAnswer("503 Service Unavailable", "Wait a little"));
        case 2:
            return connection.Write(answer.substr(0, bodyStart + 60'000));
        case 3:
            return connection.Write(answer.substr(0, bodyStart + 10'000));
        default: // It has never heard of ranges.
            return connection.Write(Answer({.line = request.line}));
        }
    });
    const LogCapture log;
    ASSERT_TRUE(Run(*apply, MakeInfo({"HTTP://" + web.GetHost()}), 0.005f)) << GetMessage(apply->ResultException());
    EXPECT_EQ(ReadPack(), files);
    const std::size_t length = std::filesystem::file_size(server.path / "Tav_linux/000000_000001_00/ui/01/0000_0000.zub");
    // The first two requests have no range because the 503 brought no data. The later ones start
    // at 60,000 and at 60,000 + 10,000. The end of a range is inclusive in HTTP, so a server cuts
    // this one to the last byte.
    EXPECT_EQ(ranges, (std::vector<std::string>{"", "", fmt::format("bytes=60000-{}", length), fmt::format("bytes=70000-{}", length)}));
    // Three for the fragment and one for the transfer without its last chunk.
    EXPECT_EQ(log.Count(LogLevel::Warning), 4);
    // This is game time, 0.005 seconds a frame, while Run() sleeps only 100 microseconds between
    // frames.
    EXPECT_GT(Time::unscaledTime, 7) << "Who tries again at once has soon tried too often.";
}

TEST_F(PatchDownloadTest, TurnsToAnotherServer)
{
    std::atomic<int> pieces = 0;
    const LoopbackServer failing([&](const WebServerRequest& request, LoopbackConnection& connection) {
        const std::string answer = Answer(request);
        if (request.line.find("/01/") == std::string::npos)
            connection.Write(answer);
        else if (++pieces == 1)
            connection.Write(answer.substr(0, 50'000));
        else
            connection.Write(HttpAnswer("503 Service Unavailable", ""));
    });
    const LoopbackServer whole([&](const WebServerRequest& request, LoopbackConnection& connection) { connection.Write(Answer(request)); });
    const std::string nobody = "http://127.0.0.1:9";
    ASSERT_TRUE(Run(*apply, MakeInfo({nobody, "http://" + failing.GetHost(), "http://" + whole.GetHost()}), 0.005f))
        << GetMessage(apply->ResultException());
    EXPECT_EQ(ReadPack(), files);
    // The broken transfer and two refusals, then the failing server isn't asked for the fragment
    // again.
    EXPECT_EQ(pieces, 3);
    EXPECT_LT(Time::unscaledTime, 60) << "A server that is down must not keep the others waiting for minutes.";

    // The player is asked soon if none helps, however many packs there are.
    auto info = MakeInfo({nobody, nobody + "/other"});
    // Version 1 is installed now, so version 2 could come as a delta or as a whole pack. Both
    // lists must lead nowhere for the run to fail.
    info->applySets[0].deltaPatchDataSrcPaths = info->applySets[0].zeroPatchDataSrcPaths;
    info->applySets[0].newVersionId = "2";
    // The clock went on during the first run, so only the difference counts.
    const double begin = Time::unscaledTime;
    EXPECT_FALSE(Run(*apply, info, 0.005f));
    EXPECT_LT(Time::unscaledTime - begin, 30);
}

TEST_F(PatchDownloadTest, LeavesServersThatDoNotHelp)
{
    std::atomic<int> requests = 0;
    // Takes the request and never answers, so that the client has to give up by itself.
    const LoopbackServer silent([&](const WebServerRequest&, LoopbackConnection& connection) {
        ++requests;
        connection.WaitForClose(10'000);
    });
    const LoopbackServer empty(
        [](const WebServerRequest&, LoopbackConnection& connection) { connection.Write(HttpAnswer("404 Not Found", "")); });
    const LogCapture log;
    // The folder comes last and is the one source that can deliver, so success means that the four
    // before it were given up.
    const auto info = MakeInfo(
        {"http://" + empty.GetHost(), "http://example.org", "http://127.0.0.1.example.org", "http://" + silent.GetHost(), server.path});
    info->settings.retryCntMax = 3;
    info->settings.retryMin = info->settings.retryBadStep = 1;
    ASSERT_TRUE(Run(*apply, info, 0.003f)) << GetMessage(apply->ResultException());
    EXPECT_EQ(ReadPack(), files);
    EXPECT_TRUE(log.Has("dh WrErrRcErr", LogLevel::Error));
    EXPECT_TRUE(log.Has("without https: http://example.org/", LogLevel::Error)) << "Anybody could have changed what comes.";
    EXPECT_TRUE(log.Has("without https: http://127.0.0.1.example.org/", LogLevel::Error));
    EXPECT_TRUE(log.Has("dh Retry n=3 to=4")) << "Each attempt is given more time.";
    EXPECT_TRUE(log.Has("dh MaxRetry 3", LogLevel::Error));
    // The refused addresses before it didn't end the search.
    EXPECT_GT(requests, 0);
}

TEST_F(PatchDownloadTest, AsksForSeveralPiecesAtATime)
{
    std::string noise(1'900'000, ' '); // Four pieces.
    std::ranges::generate(noise, std::mt19937());
    files = {{"noise", noise}};
    // Published again over the smaller pack of the constructor.
    PackBuilder(server.path, "linux", {{1, CompressionTypes::None}}).WritePatch("ui", 0, 1, {}, files);
    std::mutex mutex;
    std::condition_variable changed;
    int pieces = 0;
    bool isPatient = true;
    const LoopbackServer web([&](const WebServerRequest& request, LoopbackConnection& connection) {
        if (request.line.find("/01/") != std::string::npos) {
            std::unique_lock lock(mutex);
            ++pieces;
            changed.notify_all();
            // From the second request on, the answer is held back until four have arrived. The
            // wait releases the lock, so other handlers can count meanwhile. A client that asks
            // for one piece after the other runs into the 20 seconds, and the wait returns false.
            if (pieces > 1) // The first one tells that the line is quick.
                isPatient &= changed.wait_for(lock, std::chrono::seconds(20), [&] { return pieces >= 4; });
        }
        connection.Write(Answer(request));
    });
    ASSERT_TRUE(Run(*apply, MakeInfo({"http://" + web.GetHost()}))) << GetMessage(apply->ResultException());
    EXPECT_EQ(ReadPack(), files);
    // No piece was asked for twice.
    EXPECT_EQ(pieces, 4);
    EXPECT_TRUE(isPatient) << "The others were only asked for when the second had come.";
}
