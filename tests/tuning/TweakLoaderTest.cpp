/*
 * Checks how a tweak file is fetched from the server and kept in the cache. A loopback server
 * replies with whatever answer holds, and the fixture has already cached an earlier file. Load()
 * runs the task to its end, after which a test compares the task's error, the log and the cached
 * file. Failures of the network or the disk leave the earlier file in use without an error, while
 * a reply without a usable file is an error.
 */
#include "tuning/TweakLoader.h"

#include "data/Base85.h"
#include "data/Settings.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "server/DataFileCache.h"
#include "standin/LoopbackServer.h"
#include "standin/ServerReply.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class TweakLoaderTest : public testing::Test
{
protected:
    TweakLoaderTest()
    {
        World::Reset();
        Settings::Load("sample/settings.json");
        // The address ends in a slash and the path begins with one, hence the "//BootTweak" in the
        // request.
        Settings::Set("serverAddresses", fmt::format("http://{}/", server.GetHost()));
        DataFileCache().SaveDataFile(file, "from an earlier start");
    }

    TaskHandle Load()
    {
        const TaskHandle task = World::StartTask(TweakLoader::CacheTweakAsync(file));
        // With an empty answer the server stays silent, so time has to pass in frames of a second
        // until the loader gives up.
        while (answer.empty() && task.IsRunning())
            World::Frame(1); // Until the game has waited long enough.
        Await(task);
        return task;
    }

    const std::string file = "Tweak/7.JSON";
    std::string answer;
    std::string requestLine;
    const TemporaryPersistentFolder folder;
    const LogCapture log;
    // Declared last and so destroyed first, while the strings its handler uses still exist.
    LoopbackServer server{[this](const WebServerRequest& request, LoopbackConnection& connection) {
        requestLine = request.line;
        const std::string reply = answer; // The test goes on once it has this, while it's still being sent.
        if (reply.empty())
            connection.WaitForClose(10'000);
        else
            connection.Write(reply);
    }};
};

} // namespace

TEST_F(TweakLoaderTest, KeepsWhatTheServerSends)
{
    // The file is the second entry of "S", in Base85, within a sealed reply.
    answer = HttpAnswer("200 OK", SealReply(fmt::format(R"([{{"CID": 6, "S": ["x", "{}"]}}])", Base85V2::Encode("the newest"))));
    EXPECT_EQ(Load().GetError(), nullptr);
    EXPECT_EQ(requestLine, "GET //BootTweak?v=Tweak/7.JSON HTTP/1.1");
    EXPECT_EQ(DataFileCache().LoadDataFile(file), "the newest");
    EXPECT_EQ(Files::Read(folder.path / "Tweak_7.JSON")->find("newest"), std::string::npos) << "It must be encrypted.";
}

TEST_F(TweakLoaderTest, KeepsTheEarlierFileIfTheServerCannotBeReached)
{
    // No answer in time, an error status, and something that isn't HTTP. Each leaves one line in
    // the log, which makes three.
    for (const std::string_view failure : {"", "HTTP/1.1 500 Oops\r\nContent-Length: 0\r\n\r\n", "nonsense"}) {
        answer = failure;
        EXPECT_EQ(Load().GetError(), nullptr) << failure;
    }
    EXPECT_EQ(std::ranges::count(log.lines, "[SDATA] Using cached tweak", &std::pair<LogLevel, std::string>::second), 3);
    EXPECT_EQ(DataFileCache().LoadDataFile(file), "from an earlier start");
}

TEST_F(TweakLoaderTest, KeepsTheEarlierFileIfTheNewOneCannotBeWritten)
{
    Files::persistentFolder /= "Tweak_7.JSON"; // No folder, so that nothing can be written, as on a full disk.
    answer = HttpAnswer("200 OK", SealReply(fmt::format(R"([{{"S": ["x", "{}"]}}])", Base85V2::Encode("the newest"))));
    EXPECT_EQ(Load().GetError(), nullptr);
    EXPECT_TRUE(log.Has("Using cached tweak", LogLevel::Error));
    // The folder must be back before the cache can find the earlier file.
    Files::persistentFolder = folder.path;
    EXPECT_EQ(DataFileCache().LoadDataFile(file), "from an earlier start");
}

TEST_F(TweakLoaderTest, AReplyWithoutAFileIsAnError)
{
    // In turn: no entry, no "S", no second string, a number in its place, and text that can't be
    // decoded.
    for (const char* lines : {"[]", "[{}]", R"([{"S": ["x"]}])", R"([{"S": ["x", 5]}])", R"([{"S": ["x", "no Base85!"]}])"}) {
        answer = HttpAnswer("200 OK", SealReply(lines));
        EXPECT_NE(Load().GetError(), nullptr) << lines;
    }
    EXPECT_EQ(DataFileCache().LoadDataFile(file), "from an earlier start");
}
