/*
 * Runs the remote log, the event poster, attribution and data collection against servers on this
 * machine or a recording client. Consent gates what is sent over the network: tests queue lines or
 * events, check that nothing has arrived, open ConsentGate and then wait. The servers answer on
 * their own threads and put what they take into one shared, locked text, so results are awaited
 * with AwaitThat rather than read at once. Tests that play a restart use World::Reset and then set
 * up again, while files in the persistent folder carry over what was unsent.
 */
#include <mutex>

#include "analytics/AnalyticsDataManager.h"
#include "analytics/ConsentGate.h"
#include "analytics/DataCollection.h"
#include "analytics/EventPoster.h"
#include "analytics/ZubAdjustManager.h"
#include "analytics/ZubRemoteLog.h"
#include "core/DebugLog.h"
#include "data/Base64.h"
#include "data/Cipher.h"
#include "data/Settings.h"
#include "engine/Files.h"
#include "engine/web/MessageLine.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "program/Managers.h"
#include "server/BootTweaks.h"
#include "tests/support/StandInTest.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/MetaConsts.h"

namespace
{

/// What the threads of a server have got.
class Received
{
public:
    // A message may come in several reads; they are joined here, so a later search finds it whole.
    void Add(std::string_view bytes)
    {
        const std::lock_guard lock(mutex);
        text += bytes;
    }
    // Returns a copy made under the lock, so a caller can search it while the servers go on
    // adding.
    std::string Get()
    {
        const std::lock_guard lock(mutex);
        return text;
    }
    bool Has(std::string_view part) { return Get().find(part) != std::string::npos; }

private:
    std::mutex mutex;
    std::string text;
};

/// Keeps all that comes.
class ServicesTest : public StandInTest
{
protected:
    // Not part of the fixture's construction, as just the data collection test needs a player.
    static void LogIn()
    {
        MetaConstsManager::isLoaded = true;
        Await(World::StartTask(ServerBoot::BootServer({})));
    }
    std::string GetWebAddress() const { return fmt::format("http://{}/", web.GetHost()); }

    // What the servers' handlers use is declared before the servers, so it is built first and
    // destroyed last, and no handler can touch a member that is gone.
    Received received;
    // Atomic, as a test changes it while a server's thread reads it.
    std::atomic<bool> isServiceDown = false;
    std::atomic<std::size_t> largest = 1'000'000; ///< of the bodies that the service takes
    // Reads until an empty result, which ends the connection, and never answers.
    LoopbackServer lines{[this](LoopbackConnection& connection) {
        for (std::string bytes = connection.Read(); !bytes.empty(); bytes = connection.Read())
            received.Add(bytes);
    }};
    // Keeps only the requests that it accepts, so finding an event in received proves that it was
    // taken, not just tried. Being down goes before the size: a large body then gets 503, not 413.
    LoopbackServer web{[this](const WebServerRequest& request, LoopbackConnection& connection) {
        const bool isTooLarge = request.body.size() > largest;
        if (!isServiceDown && !isTooLarge)
            received.Add(request.line + "\n" + request.body + "\n");
        connection.Write(HttpAnswer(isServiceDown ? "503 Busy" : isTooLarge ? "413 Too large" : "200 OK", ""));
    }};
};

// Notes the tokens in the order they come, each with a space after it, and drops both callbacks,
// so no attribution ever comes back.
struct TestAttribution final : AttributionClient {
    void Start(const std::string& appToken, Callback<void(const Attribution&)>, Callback<void(const std::string&)>) override
    {
        told += appToken + " ";
    }
    void LogEvent(const std::string& token) override { told += token + " "; }
    std::string told;
};

} // namespace

TEST_F(ServicesTest, TheRemoteLogHasTheLinesOfAllThreads)
{
    const std::string host = lines.GetHost();
    // GetHost gives address and port as one text, while the tweak wants them apart.
    const std::size_t colon = host.find(':');
    BootTweak tweak{.rlogIps = {host.substr(0, colon)},
                    .rlogPorts = {std::stoi(host.substr(colon + 1))},
                    .rlogSvcMask = 1,
                    .rlogExclude = {"secret"},
                    .rlogQSize = 1, // Which only limits other threads.
                    .rlogQDrain = 1};
    ZubRemoteLog::Instance()->Init(tweak);
    // Joined at once, so this line is queued before the ones below and fills the queue of one; the
    // main thread's lines have to get through all the same.
    std::thread([] { Log::Error("from elsewhere"); }).join();
    Log::Info("a secret");
    AnalyticsDataManager::LogWarning("of the hub");
    DebugLog::SetChannelThresholds("net:NET:101");
    DebugLog::ChError("net", "of a channel");
    std::string text;
    // "é" takes two bytes, so this ends at 1300 bytes or 650 characters, far more than the 512
    // that one message may have. It has to be split, and a split at the wrong byte would spoil a
    // character.
    while (text.size() < 1300)
        text += "é";
    text += "."; // By which one knows that all of it has come.
    Log::Info(text);
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(received.Get(), "") << "The player hasn't agreed yet.";

    ConsentGate::Open();
    EXPECT_TRUE(AwaitThat([&] { return received.Has("of the hub") && received.Get().ends_with("é."); }));
    const std::string got = received.Get();
    EXPECT_NE(got.find("<131>1 "), std::string::npos);
    EXPECT_NE(got.find("|Err|Con|"), std::string::npos);
    EXPECT_NE(got.find("|Wrn|AnalyticsDataManager|"), std::string::npos);
    EXPECT_NE(got.find("|Err|[NET]|"), std::string::npos);
    // Finding the same place from both ends means that the line is there exactly once.
    for (const char* line : {"of the hub", "of a channel"})
        EXPECT_EQ(got.find(line), got.rfind(line)) << "The console's copy of a line isn't sent.";
    EXPECT_EQ(got.find("secret"), std::string::npos);
    std::size_t characters = 0;
    // Walks from message to message by the length in front of each, counted in bytes: "12 " is
    // followed by 12 bytes and then by the next length. A wrong length would put the following
    // number in the wrong place and make stoul throw.
    for (std::size_t begin = 0; begin < got.size();) { // Each message has its length before it.
        const std::size_t space = got.find(' ', begin);
        const std::size_t size = std::stoul(got.substr(begin, space - begin));
        // Asserts rather than expects, as the walk makes no sense after a wrong size.
        ASSERT_LE(size, 512);
        const std::string message = got.substr(space + 1, size);
        for (std::size_t at = message.find("é"); at != std::string::npos; at = message.find("é", at + 2))
            ++characters;
        begin = space + 1 + size;
    }
    // The division drops the final full stop: 1301 / 2 = 650. A character split between two
    // messages would be found in neither and lower the count.
    EXPECT_EQ(characters, text.size() / 2) << "None is cut in two.";
}

// Here nobody calls Init by hand: the stored file and the tweaks have to be in place before
// CreateManagers, which starts the log from them.
TEST_F(ServicesTest, TheRemoteLogHasTheProgramsStart)
{
    Files::Replace(Files::persistentFolder / "Rlid9.JSON", R"({"playerId": "me", "sample": 40})");
    const std::string host = lines.GetHost();
    const std::size_t colon = host.find(':');
    BootTweaks::Deserialize(fmt::format(R"({{"RlogIps": ["{}"], "RlogPorts": [{}], "RlogSvcMask": 1, "RlogQSize": 1}})",
                                        host.substr(0, colon), host.substr(colon + 1)));
    CreateManagers();
    EXPECT_EQ(*DebugLog::playerSample, 40);
    Log::Info("the start");
    ConsentGate::Open();
    EXPECT_TRUE(AwaitThat([&] { return received.Has("the start"); }));
}

// The server speaks no TLS, so the handshake can't end and the line has nowhere to go. The inner
// block destroys the line before the check, which so covers its closing as well.
TEST_F(ServicesTest, ALineThatMustBeSecretIsNeverSentInTheClear)
{
    {
        MessageLine line(fmt::format("https://{}/", lines.GetHost()));
        line.Send("a secret");
        EXPECT_TRUE(AwaitThat([&] { return !received.Get().empty(); })); // The beginning of a TLS connection.
    }
    EXPECT_FALSE(received.Has("secret"));
}

// An event has to survive missing consent, a service that is down and a restart, in that order.
TEST_F(ServicesTest, EventsWaitUntilTheServiceTakesThem)
{
    const TemporaryPackageFolder package;
    Files::Replace(package.path / "ZubPluginSettings.json", R"({"amplitudeAPIKeyProd": "key"})");
    Settings::Set("analyticsAddress", GetWebAddress());
    ZubAmplitude::Init();
    ZubAmplitude::SetUserId("me");
    ZubAmplitude::LogEvent("early", {{"a", 1}});
    for (int i = 0; i < 10; ++i)
        World::Frame(1);
    EXPECT_EQ(received.Get(), "");

    isServiceDown = true;
    ConsentGate::Open();
    for (int i = 0; i < 10; ++i)
        World::Frame(1);
    // The store may not exist yet, so a failed read counts as empty and the wait goes on.
    const auto store = Files::persistentFolder / "AnalyticsEvents.json";
    EXPECT_TRUE(AwaitThat([&] { return Files::Read(store).value_or("").find("early") != std::string::npos; }));

    // Resetting stands for the end of the program; the server, the address and the client have to
    // be set up anew, and only the file still knows of "early".
    World::Reset(); // The next start sends it.
    isServiceDown = false;
    UseServer();
    Settings::Set("analyticsAddress", GetWebAddress());
    ZubAmplitude::Init();
    ConsentGate::Open();
    ZubAmplitude::LogEvent("late");
    EXPECT_TRUE(AwaitThat([&] { return received.Has("\"late\""); }));
    // The event keeps the user it was logged with, though no user is set after the restart.
    EXPECT_TRUE(received.Has(R"("user":"me","name":"early","properties":{"a":1})")) << received.Get();
    // Accepted events have to leave the store, or the next start would send them again.
    EXPECT_TRUE(AwaitThat([&] { return Files::Read(store) == "[]"; }));
}

// The texts alone come to 29 * 100 + 2000 = 4900 bytes, so all thirty can't go in one body of
// 2000. Refused batches have to be made smaller until event 7, too large even alone, is given up
// and the others are through.
TEST_F(ServicesTest, OnlyTheEventsThatAreRefusedAreLost)
{
    const auto poster = std::make_shared<EventPoster>(GetWebAddress(), "key");
    largest = 2000;
    poster->Start();
    ConsentGate::Open();
    for (int i = 0; i < 30; ++i)
        poster->LogEvent(fmt::format("event{}.", i), {{"text", std::string(i == 7 ? 2000 : 100, 'a')}});
    const auto isEmpty = [] { return Files::Read(Files::persistentFolder / "AnalyticsEvents.json") == "[]"; };
    EXPECT_TRUE(AwaitThat(isEmpty));
    // The full stop after the number keeps "event1." from being found in "event10.".
    for (int i = 0; i < 30; ++i)
        EXPECT_EQ(received.Has(fmt::format("event{}.", i)), i != 7) << i;
}

// A token is looked up in the settings by the event's name, and nothing is told before Init.
TEST_F(ServicesTest, AttributionFollowsItsRules)
{
    const auto client = std::make_shared<TestAttribution>();
    ZubAdjustManager::client = client;
    ConsentGate::Open();
    using enum ZubAdjustManager::EventInds;
    const auto tell = [&](ZubAdjustManager::EventInds event) {
        client->told.clear();
        ZubAdjustManager::LogEvent(event);
        return client->told;
    };
    Settings::Set("attributionJoinClan", "join");
    EXPECT_EQ(tell(JoinClan), "");
    Settings::Set("attributionAppToken", "app");
    ZubAdjustManager::Init();
    // A second Init must not start the client again, so "app " is there once.
    ZubAdjustManager::Init();
    EXPECT_EQ(client->told, "app ");
    EXPECT_EQ(tell(JoinClan), "join ");
    EXPECT_EQ(tell(RateGame), "") << "It has no token.";
    // AppToken has a value in the settings but is no event, so it isn't logged.
    EXPECT_EQ(tell(AppToken), "");
    // Skips are matched by exact case: "joinClan" stops nothing, "JoinClan" does.
    MetaConstsManager::metaConsts->adjustSkips = {"joinClan"};
    EXPECT_EQ(tell(JoinClan), "join ");
    MetaConstsManager::metaConsts->adjustSkips = {"JoinClan"};
    EXPECT_EQ(tell(JoinClan), "");
}

// What is said twice is sent once: the two networks differ only in case, and step 3 comes twice.
// After TrackIsMinor one more userInfo goes out, without an email, and the calls that carry
// personal data add nothing else.
TEST_F(ServicesTest, ThePublisherLearnsNothingOfMinors)
{
    const std::string key = "0123456789abcdef";
    Settings::Set("dataCollectionAddress", GetWebAddress());
    Settings::Set("dataCollectionKey", key);
    ConsentGate::Open();
    LogIn();
    DataCollection& collection = *DataCollection::Instance();
    const DataCollection::Person person{.email = "é@b.org", .firstName = "Ann"};
    collection.TrackMarketingOptIn(true, person); // Nobody is logged in there yet.
    Await(World::StartTask(collection.OnProfileReady(0)));
    for (const char* network : {"ORGANIC", "organic"})
        AnalyticsDataManager::UpdateAdjustProperties({.network = network});
    collection.TrackFtueProgress(3);
    collection.TrackFtueProgress(3);
    collection.TrackMarketingOptIn(true, person);
    const std::string stored = Files::Read(Files::persistentFolder / "DataCollection.bin").value();
    EXPECT_EQ(stored.find("vexmorland"), std::string::npos);
    collection.TrackIsMinor(true);
    collection.TrackMarketingOptIn(true, person);
    collection.TrackFacebookConnected(person);
    collection.TrackSweepstakesEntry(person, "s", 1);
    collection.TrackCustomPayload({{"email", "a"}});
    // A custom payload may not bring its own userID; this throws even for a minor, whose payloads
    // aren't sent.
    EXPECT_THROW(collection.TrackCustomPayload({{"userID", "a"}}), std::invalid_argument);

    std::vector<std::string> told;
    // Starts again from the whole text at each call. Lines that don't begin with a brace are the
    // request lines. The data is two Base64 parts with a colon between them, which Base64 never
    // contains: first the initialization vector, then the encrypted record.
    const auto read = [&] {
        told.clear();
        std::istringstream all(received.Get());
        for (std::string line; std::getline(all, line);) {
            if (!line.starts_with("{"))
                continue;
            const auto data = JsonValue::Parse(line)["data"].As<std::string>();
            const std::size_t colon = data.find(':');
            const auto text = DecryptAes(FromBase64(data.substr(colon + 1)).value(), {key, FromBase64(data.substr(0, colon)).value()},
                                         CipherPadding::Number);
            const JsonValue record = JsonValue::Parse(text.value());
            told.push_back(record["eventName"].As<std::string>() + (record["email"].IsNull() ? "" : record["email"].As<std::string>()));
        }
        return told.size();
    };
    EXPECT_TRUE(AwaitThat([&] { return read() >= 5; }));
    EXPECT_EQ(told, (std::vector<std::string>{"sessionStart", "attribution", "ftue", "userInfoé@b.org", "userInfo"}));
}

// The version is left empty where it isn't the system's own, as Debian's 12 is not Linux's, and an
// unknown system keeps its whole description as its name.
TEST(DataCollectionTest, ReadsTheNamesOfSystems)
{
    const std::pair<const char*, DataCollection::OperatingSystem> cases[] = {
        {"Android OS 10 / API-29 (QP1A/1)", {"ANDROID", "10"}},
        {"Android", {"ANDROID", ""}},
        {"iPhone OS 13.1", {"IOS", "13.1"}},
        {"Debian GNU/Linux 12", {"LINUX", ""}},
        {"Haiku 1", {"Haiku 1", ""}},
    };
    for (const auto& [description, system] : cases)
        EXPECT_EQ(DataCollection::ReadOperatingSystem(description), system) << description;
}
