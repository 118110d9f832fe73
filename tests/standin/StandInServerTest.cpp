#include "core/Hashes.h"
#include "data/Base85.h"
#include "data/LZ4Ash.h"
#include "data/LibPack.h"
#include "data/LittleEndian.h"
#include "data/Settings.h"
#include "engine/Log.h"
#include "engine/web/WebRequest.h"
#include "server/RequestHandle.h"
#include "server/ServerClock.h"
#include "server/ServerDataManager.h"
#include "standin/MessageRegistration.h"
#include "tests/support/StandInTest.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Ids = CardMessage::Ids;

namespace
{

const MessageRegistration buy("TestBuy", [](ServerMessage& message) {
    MetaCard& money = message.player.GetCard("money");
    money.value -= message.i.at(0);
    // This looks at the new balance, so -100 itself is still allowed. After a purchase for 30, one
    // for 71 would lead to -101 and is declined.
    if (money.value < -100)
        throw Declined("too dear");
    message.Reply({"bought"});
});

const MessageRegistration sell("TestSell", [](ServerMessage& message) { message.player.cards.clear(); });

/// A player's game, so far as these tests need one.
class StandInServerTest : public StandInTest
{
protected:
    StandInServerTest()
    {
        // Lines are joined without anything between them: starts_with looks at the first one, find
        // at all of them.
        Server().RegisterLineHandler(Bind([&](const JsonValue& line) { lines += line.ToText(); }));
    }

    static ServerDataManager& Server() { return *ServerDataManager::Instance(); }

    /// What the reply says to the request itself.
    CardMessageResponseGeneric Ask(const std::string& type, CardMessage message = {}, float secondsInFrame = 0)
    {
        // Without this, an empty text couldn't show that a request brought no lines.
        lines.clear();
        CardMessageResponseGeneric reply;
        // The handler writes into the local reply, so the wait has to come before the return. If
        // no such line arrives, the reply stays empty, which is how tests recognize a refused
        // login.
        request = SendRequest(type, std::move(message), {},
                              {.line = Bind([&](const JsonValue& line) { reply = line.As<CardMessageResponseGeneric>(); })});
        // By default the game's time stands still here. Tests that lose replies pass 0.1, so that
        // it moves on between the attempts.
        Await(*request, secondsInFrame);
        return reply;
    }

    void CreateProfile(float secondsInFrame = 0)
    {
        const CardMessageResponseGeneric reply = Ask("CreateProfile2", {.s = Texts(9)}, secondsInFrame);
        // ASSERT_EQ leaves only this function, and the calling test goes on with an empty profile.
        ASSERT_EQ(reply.s.size(), 4) << request->ResponseErrorString();
        profile = reply.s[0];
        secret = reply.s[2];
        // The sender is the second text. The first and the third are kept, as LogIn needs them for
        // its id and password.
        Server().SetSender(reply.s[1], "42");
        Server().SetMsgNonce(reply.i.at(0));
    }

    CardMessageResponseGeneric LogIn(const std::string& id, const std::string& password)
    {
        // Tests log in again right after a refusal, whose error must not linger.
        Server().ClearServerError();
        Server().SetSender(id, "43");
        CardMessageResponseGeneric reply = Ask("LogIn2", {.s = Texts(9), .u = Ids{MetaID(password)}});
        // A refused login has neither a sender nor a nonce to offer, and at(0) would throw. The
        // sender then stays the id that was tried.
        if (!reply.s.empty()) {
            Server().SetSender(reply.s[0], "43");
            Server().SetMsgNonce(reply.i.at(0));
        }
        return reply;
    }

    // Counts the entries directly in the folder; the empty braces make the end iterator.
    std::size_t CountPlayers() const { return std::distance(std::filesystem::directory_iterator(serverFolder.path / "players"), {}); }

    // Kept after Ask returns, so that tests can ask how the request ended.
    std::shared_ptr<RequestHandle> request;
    std::string lines; ///< those of the last reply that are for the whole game
    std::string profile;
    std::string secret;
    const LogCapture log;
};

TEST_F(StandInServerTest, TellsAPlayerWhatHasChanged)
{
    CreateProfile();
    Ask("Profile", {.i = Numbers{0}});
    // The content of "D" is JSON within a text, hence the backslash before its quotes.
    EXPECT_NE(lines.find(R"(\"InviteID\":)"), std::string::npos) << lines;
    EXPECT_NE(lines.find(R"({"CID":13,"D":"[{)"), std::string::npos) << lines;

    EXPECT_EQ(Ask("TestBuy", {.i = Numbers{30}}).s, Texts{"bought"});
    EXPECT_TRUE(lines.starts_with(R"({"CID":13,)")) << lines;
    // The card's value is JSON in a text that is itself in a text, so each quote has three
    // backslashes.
    EXPECT_NE(lines.find(R"(\\\"V\\\":-30,)"), std::string::npos) << lines;
    // -30 - 71 = -101 is below the limit: the request fails, and no line tells of a change.
    Ask("TestBuy", {.i = Numbers{71}});
    EXPECT_TRUE(request->ResponseFail());
    EXPECT_EQ(lines, "");
    Ask("ProfileLanguageChange", {.s = Texts{"4"}});
    EXPECT_NE(lines.find(R"(\"Language\":4,)"), std::string::npos) << lines;
    // The number is the position in the list: "tip" goes to position 1, and position 0 is filled
    // with an empty text.
    Ask("SetClientData2", {.s = Texts{"tip"}, .i = Numbers{1}});
    EXPECT_NE(lines.find(R"(\\\"GSA\\\":[\\\"\\\",\\\"tip\\\"])"), std::string::npos) << lines;
    // This handler removes the cards and never calls Reply, which must not count as an error.
    Ask("TestSell");
    EXPECT_TRUE(lines.starts_with(R"({"CID":8,"D":"{\"IID\":)")) << lines;
    EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();

    Ask("TestUnknown");
    EXPECT_EQ(request->ErrorType(), ServerErrorType::ServerRefused);
    EXPECT_TRUE(log.Has("TestUnknown: ", LogLevel::Error));
}

TEST_F(StandInServerTest, OnlyTheLastLoginCounts)
{
    CreateProfile();
    const std::string first = profile;
    LogIn(profile, secret);
    EXPECT_FALSE(request->ResponseError());
    // The login must outlast the server's restart, so that the player needn't log in again.
    RestartServer();
    Ask("Profile");
    EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();

    // A wrong password and an unknown id are told apart: the first is refused, the second demands
    // a new profile.
    EXPECT_TRUE(LogIn(profile, "guess").s.empty());
    EXPECT_EQ(request->ErrorType(), ServerErrorType::ServerRefused);
    EXPECT_TRUE(LogIn("nobody", secret).s.empty());
    EXPECT_EQ(request->ErrorType(), ServerErrorType::ForceNewProfile);
    for (const std::string& sender : {first, std::string("an earlier session"), std::string()}) {
        Server().ClearServerError();
        Server().SetSender(sender, "44");
        Ask("Profile");
        EXPECT_EQ(request->ErrorType(), ServerErrorType::MultipleActiveLogIns) << sender;
        EXPECT_EQ(lines, "");
    }
}

TEST_F(StandInServerTest, DoesNothingTwice)
{
    // The server does its work but two replies get lost, so the third attempt is the first to be
    // answered. Still there may be only one player.
    SetFaults(R"({"faults": [{"message": "CreateProfile2", "failure": "ReplyLost", "times": 2}]})");
    CreateProfile(0.1f);
    EXPECT_EQ(CountPlayers(), 1);

    // The money is spent, the reply is lost, and the server begins anew before the game asks again.
    SetFaults(R"({"faults": [{"message": "TestBuy", "failure": "ReplyLost", "times": 1}]})");
    // Not by Ask, which would wait for the end: the server has to restart between the lost reply
    // and the next attempt.
    const auto lost = SendRequest("TestBuy", {.i = Numbers{10}});
    AwaitThat([&] { return log.Has("/TestBuy"); }, 0.1f);
    RestartServer();
    Await(*lost, 0.1f);
    EXPECT_FALSE(lost->ResponseError()) << lost->ResponseErrorString();

    // 10 + 10 makes -20. If the repeated request had been paid again it would be -30, and if this
    // new one were taken for a repetition, -10.
    Ask("TestBuy", {.i = Numbers{10}});
    EXPECT_NE(lines.find(R"(\\\"V\\\":-20,)"), std::string::npos) << "An equal request that is new counts: " << lines;
}

TEST_F(StandInServerTest, APlayerGoesOnAfterARetryThatWasDeclined)
{
    CreateProfile();
    // The first attempt spends 10 and loses its reply, and the second is declined.
    SetFaults(R"({"faults": [{"message": "TestBuy", "failure": "ReplyLost", "times": 1},
                             {"message": "TestBuy", "error": "GracefulFail:Not now", "times": 1}]})");
    Ask("TestBuy", {.i = Numbers{10}}, 0.1f);
    EXPECT_TRUE(request->ResponseFail());
    // The 10 of the first attempt stay spent, so two purchases for 20 lead to -30 and -50.
    for (const char* money : {"-30", "-50"}) {
        EXPECT_EQ(Ask("TestBuy", {.i = Numbers{20}}).s, Texts{"bought"}) << request->ResponseErrorString();
        EXPECT_NE(lines.find(fmt::format(R"(\\\"V\\\":{},)", money)), std::string::npos) << lines;
    }
}

TEST_F(StandInServerTest, FailsAsItIsTold)
{
    CreateProfile();
    // Each fault is a piece of JSON, with a part of the text that the log must then show.
    const struct {
        std::string fault;
        std::string_view problem;
    } failures[] = {
        {R"("failure": "RequestLost")", "Empty reply"},  {R"("failure": "ReplyLost")", "Empty reply"},
        {R"("failure": "CutOff")", "transfer closed"},   {R"("failure": "Nonsense")", "Bad response"},
        {R"("failure": "ForeignPage")", "Bad response"}, {R"("status": "503 Busy")", "503"},
    };
    for (const auto& [fault, problem] : failures) {
        // Doubled braces come out as single ones; only the {} before the last three is replaced,
        // by the fault.
        SetFaults(fmt::format(R"({{"faults": [{{"message": "Profile", "times": 1, {}}}]}})", fault));
        // Only lines from here on count, as two faults share the problem "Empty reply" and the log
        // keeps those of earlier rounds.
        const std::size_t before = log.lines.size();
        Ask("Profile", {}, 0.1f);
        EXPECT_FALSE(request->ResponseError()) << "The second time it goes well.";
        const bool isTold = std::any_of(log.lines.begin() + std::ptrdiff_t(before), log.lines.end(), [&](const auto& line) {
            return line.second.starts_with("[SR] /Profile") && line.second.find(problem) != std::string::npos;
        });
        EXPECT_TRUE(isTold) << fault << (log.lines.size() > before ? log.lines[before].second : "");
    }
    SetFaults(R"({"faults": [{"message": "Profile", "times": 1, "delay": 60}]})");
    // Once the server has the request, a single frame of 60 game seconds brings the time-out,
    // without a minute of real waiting. The fault applies once, so the next attempt is answered at
    // once.
    const auto before = server->GetLastRequestTime();
    request = SendRequest("Profile");
    AwaitThat([&] { return server->GetLastRequestTime() > before; });
    World::Frame(60);
    EXPECT_TRUE(log.Has("[SR] /Profile : time-out"));
    Await(*request);
    EXPECT_FALSE(request->ResponseError());

    // What stands before the first colon decides the type of the error, and the rest becomes its
    // text.
    SetFaults(R"({"faults": [{"error": "Profile blocked:me:5:spam"}]})");
    Ask("Profile");
    EXPECT_EQ(request->ErrorType(), ServerErrorType::ProfileBlocked);
    EXPECT_EQ(request->ResponseErrorString(), "me:5:spam");
}

TEST_F(StandInServerTest, GamesThatGoOnFollowItsClock)
{
    CreateProfile();
    SetFaults(R"({"secondsAhead": 86400})");
    Ask("Profile");
    EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();
    // 86400 seconds are 24 hours. An hour on either side leaves room for the frames, which take a
    // second each.
    EXPECT_TRUE(AwaitThat([] { return ServerClock::GetServerTime() - beginning > std::chrono::hours(23); }, 1));
    EXPECT_LT(ServerClock::GetServerTime() - beginning, std::chrono::hours(25));
}

TEST_F(StandInServerTest, SendsDataFilesThatAClientLacks)
{
    WriteDataFile("Prices.JSON", "[1]");
    WriteDataFile("Common/Texts.JSON", "[2]");
    const Texts list = Ask("DFHR").s;
    // Three texts for each file, sorted by name: the name, the digest of the packed file and that
    // of its plain content.
    ASSERT_EQ(list.size(), 6);
    EXPECT_EQ(list[0], "Common/Texts.JSON");
    EXPECT_EQ(list[3], "Prices.JSON");
    EXPECT_EQ(list[5], MD5Digits("[1]"));

    // Names alternate with the digests of what the client has. A file that doesn't exist and a
    // path that leads out of the folder are left out of the answer.
    const Texts sent = Ask("DataFilesCheck", {.s = Texts{"Prices.JSON", "", "Missing", "", "../server/NewPlayer.json", ""}}).s;
    ASSERT_EQ(sent.size(), 2);
    const std::string packed = Base85V2::Decode(sent[1]).value();
    std::string content;
    EXPECT_TRUE(LZ4Ash::Unpack(packed, content));
    EXPECT_EQ(content, "[1]");
    // The digest is that of the bytes after Base85 but before unpacking. A client that names it
    // has the file already and gets nothing.
    EXPECT_EQ(MD5Digits(packed), list[4]);
    EXPECT_TRUE(Ask("DataFilesCheck", {.s = Texts{"Prices.JSON", list[4]}}).s.empty());
}

TEST_F(StandInServerTest, SendsDataPacks)
{
    // 205 characters with the ending: more than 127, so that the length takes two bytes in the
    // archive.
    const std::string longName = std::string(200, 'n') + ".json";
    WriteDataFile("Missions/One.json", "first");
    WriteDataFile("Missions/" + longName, "second");
    WriteDataFile("Packs/1_5.wad", "Missions/One.json\nMissions/" + longName + "\n");
    EXPECT_EQ(Ask("DFHR").s.size(), 3) << "The members are sent in no other way.";
    const Texts sent = Ask("DataFilesCheck", {.s = Texts{"Packs/1_5.wad", ""}}).s;
    ASSERT_EQ(sent.size(), 2);
    std::string pack, archive;
    ASSERT_TRUE(LZ4Ash::Unpack(Base85V2::Decode(sent[1]).value(), pack));
    // The first four bytes hold the size of the unpacked archive, and the ZSTD data follows them.
    ASSERT_TRUE(LibPack::Decompress(std::string_view(pack).substr(4), CompressionTypes::ZSTD, ReadUint32(pack.data()), archive));
    using namespace std::string_literals;
    // The number of files, then for each the length of its name, the name without its folder, the
    // size and the content. 205 is 77 + 1 * 128, written as CD 01. The suffix s keeps the zero
    // bytes, at which a plain literal would end.
    EXPECT_EQ(archive, "\2\0\0\0\x8One.json\5\0\0\0first\xCD\1"s + longName + "\6\0\0\0second"s);
}

} // namespace
