/*
 * Checks the queue that sends messages to the game server one at a time and hands each reply to
 * its request. The fixture runs a web server on this machine that records messages and answers
 * them from a prepared list, while probes get an answer of their own. A test fills the list,
 * sends, waits for the handles and then compares both ends. Through the tests run the message
 * number, the repeated tries, the error that stops the queue and the clock that probes set.
 */
#include "server/ServerDataManager.h"

#include <mutex>

#include "data/Hex.h"
#include "data/Settings.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/web/WebRequest.h"
#include "player/MetaProfiles.h"
#include "server/BootTweaks.h"
#include "server/GameServer.h"
#include "server/RequestHandle.h"
#include "server/ServerClock.h"
#include "server/ServerTime.h"
#include "standin/LoopbackServer.h"
#include "standin/SealedRequest.h"
#include "standin/ServerReply.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;

namespace
{

/// What a test changes while the server's threads read it.
class SharedText
{
public:
    explicit SharedText(std::string text) : text(std::move(text)) {}
    void operator=(std::string_view changed)
    {
        const std::lock_guard lock(mutex);
        text = changed;
    }
    // Returns a copy made under the lock, since a reference could be read while another thread
    // assigns.
    std::string Get() const
    {
        const std::lock_guard lock(mutex);
        return text;
    }

private:
    mutable std::mutex mutex;
    std::string text;
};

/// Such as "Type {...}".
std::string Read(const WebServerRequest& request)
{
    // A request that can't be opened reads as its type and a question mark, so a comparison fails
    // with a readable text.
    return GetMessageType(request) + " " + OpenRequest(request).value_or("?");
}

std::string Answer(std::string_view json)
{
    return HttpAnswer("200 OK", SealReply(json));
}

/// A game server on this machine, which remembers what it was sent.
class ServerDataManagerTest : public testing::Test
{
protected:
    ServerDataManagerTest()
    {
        World::Reset();
        // The server is a member and runs already, so its address can go into the settings. They
        // must be written before Load, and loaded before SelectServer.
        Files::Replace(folder.path / "settings.json", fmt::format(R"({{
            "serverMessageKey": "000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f",
            "serverMessageVector": "6465666768696a6b6c6d6e6f70717273", "serverAuthenticationKey": "c8c9cacbcccdcecfd0d1d2d3d4d5d6d7",
            "serverAddresses": "http://{}/", "serverProbeAnswer": "ItIsMeHere"}})",
                                                                  web.GetHost()));
        Settings::Load(folder.path / "settings.json");
        GameServer::SelectServer();
        // A probe test relies on this limit: its frames of 20 seconds exceed it.
        BootTweaks::Deserialize(R"({"requestTimeout": 10})");
        // These two come back as "p" and "k" in each message, and the number 7 as the "n" of the
        // first.
        Server().SetSender("s1", "42");
        Server().SetMsgNonce(7);
    }

    static ServerDataManager& Server() { return *ServerDataManager::Instance(); }

    static MetaConnectivity Probe()
    {
        // Initialise sets the connectivity back to Undefined; otherwise the wait would end at once
        // with the result of an earlier probe.
        Server().Initialise();
        AwaitThat([] { return Server().GetConnectivity() != MetaConnectivity::Undefined; });
        return Server().GetConnectivity();
    }

    const TemporaryPersistentFolder folder;
    const LogCapture log;
    SharedText probeAnswer{HttpAnswer("200 OK", "ItIsMeHere|15778368000")}; ///< the first moment of 2020
    std::atomic<bool> answersProbes = true;                                 ///< or else later
    std::vector<WebServerRequest> requests;                                 ///< without those of the probe
    std::deque<std::string> replies;                                        ///< whole HTTP answers, in their order
    // The handler uses the members above, so this one stands last: it is built after them and
    // destroyed before them.
    LoopbackServer web{[this](const WebServerRequest& request, LoopbackConnection& connection) {
        if (request.line.starts_with("GET /TC2/?P=")) {
            // Holds the probe open until the test lets it go or the client gives up, without which
            // a timeout would leave this thread waiting.
            while (!answersProbes && !connection.WaitForClose(1)) {
            }
            connection.Write(probeAnswer.Get());
            return;
        }
        // The lists need no lock: the next message comes after the reply to this one, and tests
        // look at them when their requests are done.
        requests.push_back(request);
        // If a test sends more than it prepared replies for, at throws instead of reading past the
        // end.
        const std::string reply = std::move(replies.at(0));
        replies.pop_front(); // Before the next request can come, on another thread.
        connection.Write(reply);
    }};
};

} // namespace

TEST_F(ServerDataManagerTest, SealsMessagesAsTheServerDoes)
{
    // Made with another program: the game's own code could be wrong in both directions.
    replies = {HttpAnswer("200 OK",
                          *FromHex("9ab876997ed4eb110078f340fd0286352bdf308ae04cb2031982b521a2819bfa49cda455af1d4c23ad60b077f8cadfcc17a06"
                                   "40546512d5cf28625f716eab580")),
               HttpAnswer("200 OK",
                          *FromHex("9ab876997ed4eb110078f340fd0286352bdf308ae04cb2031982b521a2819bfa42ab42ab43944e8bdba320e26096240ae3013"
                                   "3f9dbf331f190ca71c9da73ad10"))};
    std::string received;
    // Both requests share this handler, and each reply adds one "hi".
    const ReplyHandling handling{.line = Bind([&](const JsonValue& line) { received += line["S"].As<Texts>().at(0); })};

    const auto shortOne = SendRequest("Short", {.s = Texts{"a"}, .i = Numbers{-1, 2}}, {}, handling);
    const auto longOne = SendRequest("Long", {.s = Texts{std::string(172, 'x')}, .u = CardMessage::Ids{MetaID("c1")}}, {}, handling);
    Await(*shortOne);
    Await(*longOne);
    EXPECT_FALSE(shortOne->AckResponse() || longOne->AckResponse());
    EXPECT_EQ(received, "hihi");
    // An assertion that ends the test here, as the lines below index both requests.
    ASSERT_EQ(requests.size(), 2);
    // The short message travels whole in the query of a GET, the long one in the body of a POST,
    // whose address names just its type.
    EXPECT_EQ(requests[0].line,
              "GET /Short/?Q=xRMNedwWwpGd_XaBfULEHLcNFnTk5wCTuJZX6hR2JArMsYhuvfu7SsjgIdGyt4cBqYiHbu5BDrXyYF7CNFdbTH7q3dvx2c"
              "oSf7jSFB-nl9s%3D&H=QVoH_NoBEIt3HF6UXRMTPw%3D%3D HTTP/1.1");
    EXPECT_EQ(requests[1].line, "POST /Long/ HTTP/1.1");
    const std::string body = *FromHex(
        "c72ec6b3d76fb81a7a9aa9f70351de71b35b5b829900530c9e8caa08c6b0b40f8b6503acd1d810bab4c39bbd6b9d428c3c908a48b8f9f87fb91f5dc56a83f545d9"
        "53ef514819da3893212a90382f3ac5b4c210098ce7424c4adb78502c19399cb037ffa7120ce062bfc07350b81bc876cfd7bc874c6b0697b7536bb77f6fbbfda5f1"
        "3804a431211ce12ea4aacc53c8a89dc9b7296c4525a63c48aab0f355b8a010af324fe3b7117d6660915c56bdbefb98cc9b9652b33345eb23acf2231147a1193467"
        "d77e91f694e09f68e91b642cdcf8315439f4351465d05fcc2cc8cb716e5aad1f40e2ac254a9dde180038d700bf516c8ee0dc1a57da3d63aec7553935d70c3801d8"
        "690e94dd87337fd7415d3b2a");
    EXPECT_TRUE(requests[1].body.find("name=\"HB\"") != std::string::npos);
    // In a multipart form an empty line ends the headers of a part and two dashes begin the next
    // boundary, so this finds the sealed bytes as the exact content of one part.
    EXPECT_TRUE(requests[1].body.find("\r\n\r\n" + body + "\r\n--") != std::string::npos);
    EXPECT_TRUE(Read(requests[0]).starts_with(R"(Short {"s":["a"],"i":[-1,2],)")) << Read(requests[0]);
    // The probe was answered before the first message went out, so its time, in the same unit, is
    // the "t" of both messages.
    EXPECT_TRUE(Read(requests[1]).ends_with(R"("t":15778368000})")) << Read(requests[1]);
}

TEST_F(ServerDataManagerTest, CountsRequestsAsTheServerDoes)
{
    replies = {
        Answer(R"([{"CID": 19, "N": 8}, {"CID": 0}])"),                                                                       // Counted.
        Answer(R"([{"CID": 19, "N": 9}])"),                                                                                   // Quick.
        Answer(fmt::format(R"([{{"CID": 19, "N": 9}}, {{"CID": 4, "Str": "{}"}}])", MetaUTF8String::Encode("GracefulFail"))), // Declined.
        Answer(R"([{"CID": 19, "N": 10}, {"CID": 99}])"),
    };
    const auto counted = SendRequest("A");
    const auto quick = SendRequest("BQ");
    const auto declined = SendRequest("C");
    const auto last = SendRequest("D", {.i = Numbers{}});
    EXPECT_FALSE(Server().FailLastRequest()) << "Nobody has to decide about it.";
    EXPECT_EQ(Server().RequestsInQueue(), 4);
    // Requests complete in their order, so waiting for the last is enough.
    Await(*last);
    EXPECT_EQ(Server().RequestsInQueue(), 0);

    EXPECT_EQ(quick->ResponseState(), ResponseStatus::success);
    EXPECT_EQ(declined->ResponseState(), ResponseStatus::graceful);
    // A declined request is no error to AckResponse. Acknowledge is what tells it from one that
    // was done.
    EXPECT_FALSE(declined->AckResponse());
    EXPECT_EQ(declined->Acknowledge(), Outcome::Declined);
    EXPECT_EQ(last->Acknowledge(), Outcome::Done);
    EXPECT_EQ(last->ResponseState(), ResponseStatus::success) << Server().GetErrorString();
    ASSERT_EQ(requests.size(), 4);
    const char* rest = R"("p":"s1","k":"42","r":0,"t":15778368000})";
    EXPECT_EQ(Read(requests[0]), std::string(R"(A {"n":7,)") + rest);
    EXPECT_EQ(Read(requests[1]), std::string(R"(BQ {"n":8,)") + rest);
    EXPECT_EQ(Read(requests[2]), std::string(R"(C {"n":8,)") + rest);
    // One list, even an empty one, makes the message write all three, with null for those not
    // given. The messages above had none and leave out all three.
    EXPECT_EQ(Read(requests[3]), std::string(R"(D {"s":null,"i":[],"u":null,"n":8,)") + rest);
}

TEST_F(ServerDataManagerTest, ReadsARecordBeforeTheRequestCompletes)
{
    // The record is JSON inside a JSON string, so it is parsed a second time.
    replies = {Answer(R"([{"CID": 6, "D": "{\"Code\": \"new\"}"}])"), Answer("[]")};
    std::string found;
    // Declared ahead of the assignment so that the delegate can refer to it. The delegate runs in
    // a later frame, when the handle has been assigned, and must find the record already read.
    RecordRequest<MetaTransferCode> request;
    request = SendRecordRequest<MetaTransferCode>("A", {}, Bind([&](RequestHandle&) { found = request->returnParam->code; }));
    const auto nothing = SendRecordRequest<MetaTransferCode>("B");
    EXPECT_FALSE(request->returnParam);
    Await(*nothing);
    EXPECT_EQ(found, "new");
    // A reply without a record leaves the pointer empty and is still a success.
    EXPECT_FALSE(nothing->returnParam);
    EXPECT_FALSE(nothing->ResponseError());
}

TEST_F(ServerDataManagerTest, EachReplyBringsItsOwnRewards)
{
    replies = {Answer(R"([{"CID": 21, "D": "{\"FriendlyIDs2\": {\"1\": [\"commodityCash:5\"]}}"}])"), Answer("[]")};
    const auto first = SendRequest("A");
    const auto second = SendRequest("B");
    Await(*second); // Both have come before anybody asks.
    // Replied is a task that has to be run by the world; its result holds the rewards of the given
    // request.
    const auto getRewards = [](const std::shared_ptr<RequestHandle>& request) {
        const auto reply = World::StartTask(Replied(request));
        Await(reply);
        return reply.GetResult()->rewards;
    };
    const RewardTable rewards = getRewards(first);
    ASSERT_EQ(rewards.size(), 1);
    EXPECT_EQ(rewards.at("1"), std::vector<std::string>{"commodityCash:5"});
    // The rewards belong to the first reply. Kept in one place for all requests, they would turn
    // up here as well.
    EXPECT_TRUE(getRewards(second).empty());
}

TEST_F(ServerDataManagerTest, SendsAgainWhatDidNotArrive)
{
    std::vector<ServerErrorType> failures;
    double lastFailure = 0;
    // The queue reports each failure and waits for a decision, which this delegate makes by asking
    // for another try.
    Server().RegisterNetworkErrorDel(Bind([&](ServerErrorType type) {
        failures.push_back(type);
        lastFailure = Time::RealtimeSinceStart();
        Server().RetryLastRequest();
    }));
    // The second answer has a good status but isn't sealed, as a page from someone else would be.
    // It counts as a network error, too, and not as malformed data.
    replies = {"HTTP/1.1 500 Oops\r\nContent-Length: 0\r\n\r\n", HttpAnswer("200 OK", "a foreign page"),
               Answer(R"([{"CID": 19, "N": 8}])")};
    const auto request = SendRequest("A");
    Await(*request, 0.1f);
    EXPECT_EQ(request->ResponseState(), ResponseStatus::success);
    EXPECT_EQ(failures, std::vector(2, ServerErrorType::NetworkError));
    EXPECT_GT(lastFailure, 10) << "A server in trouble isn't to be asked all the time.";
    ASSERT_EQ(requests.size(), 3);
    EXPECT_EQ(Read(requests[0]).substr(0, 8), R"(A {"n":7)");
    // The repeated message keeps its number, so it still counts as the same one, while "r" counts
    // the repetitions: 0, 1 and 2.
    EXPECT_EQ(Read(requests[2]).substr(0, 8), R"(A {"n":7)");
    EXPECT_NE(Read(requests[2]).find(R"("r":2)"), std::string::npos);
    // The query holds the message, so a logged address has to leave it out.
    for (const auto& [level, line] : log.lines)
        EXPECT_EQ(line.find("Q="), std::string::npos) << line;
}

TEST_F(ServerDataManagerTest, AfterAnErrorNothingIsSentUntilTheNextLogin)
{
    replies = {Answer(fmt::format(R"([{{"CID": 4, "Str": "{}"}}, {{"CID": 7}}])", MetaUTF8String::Encode("Profile blocked:me:5:spam"))),
               Answer("[]")};
    int otherLines = 0;
    Server().RegisterLineHandler(Bind([&](const JsonValue&) { ++otherLines; }));
    const auto failed = SendRequest("A");
    const auto flushed = SendRequest("B");
    Await(*flushed);
    EXPECT_EQ(otherLines, 1) << "The lines after the error count, too.";
    EXPECT_EQ(failed->ResponseState(), ResponseStatus::error);
    EXPECT_EQ(failed->ErrorType(), ServerErrorType::ProfileBlocked);
    EXPECT_EQ(failed->ResponseErrorString(), "me:5:spam");
    EXPECT_EQ(flushed->ResponseState(), ResponseStatus::flush);
    // A flushed request counts as an error here, like the failed one, though its state tells them
    // apart.
    EXPECT_TRUE(failed->AckResponse() && flushed->AckResponse());
    EXPECT_EQ(failed->Acknowledge(), Outcome::Failed);
    EXPECT_EQ(Server().GetErrorType(), ServerErrorType::ProfileBlocked);

    Server().ClearServerError();
    Await(*SendRequest("C"));
    // These are A and C. B was flushed without being sent, and clearing the error let the queue go
    // on.
    EXPECT_EQ(requests.size(), 2);
}

TEST_F(ServerDataManagerTest, ReportsRepliesThatMakeNoSense)
{
    // In turn: a number that doesn't fit the message number 1, a CID that is text, a line that is
    // no object, an error that is no text, and a list of texts holding a number. The last one
    // fails in the request's own handler, whose exception has to count as malformed data as well.
    for (const char* line : {R"({"CID": 19, "N": 7})", R"({"CID": "6"})", "5", R"({"CID": 4, "Str": [1]})", R"({"CID": 6, "S": [1]})"}) {
        // The error of the previous case would otherwise flush this request before it is sent.
        Server().Initialise();
        Server().SetMsgNonce(1);
        replies = {Answer(fmt::format(R"([{{"CID": 7}}, {}, {{"CID": 7}}])", line))};
        int otherLines = 0;
        Server().RegisterLineHandler(Bind([&](const JsonValue&) { ++otherLines; }));
        const auto request = SendRequest("A", {}, {}, {.line = Bind([](const JsonValue& json) { json.As<CardMessageResponseGeneric>(); })});
        Await(*request);
        EXPECT_EQ(request->ErrorType(), ServerErrorType::MalformedData) << line;
        EXPECT_TRUE(request->ResponseError()) << line;
        EXPECT_EQ(otherLines, 1) << "What came before the line has happened.";
    }
}

TEST_F(ServerDataManagerTest, TellsWhyTheServerCannotBeReached)
{
    std::vector<ServerErrorType> failures;
    Server().RegisterNetworkErrorDel(Bind([&](ServerErrorType type) { failures.push_back(type); }));
    // Some network answers in place of the game server, so the probe gets a good status with the
    // wrong text.
    probeAnswer = HttpAnswer("200 OK", "<html>Welcome to our hotel!</html>");
    const auto request = SendRequest("A");
    const auto next = SendRequest("B");
    AwaitThat([&] { return !failures.empty(); });
    EXPECT_EQ(failures, std::vector{ServerErrorType::Portal});
    EXPECT_EQ(Server().GetConnectivity(), MetaConnectivity::Wrong);
    // No message goes out until a probe has found the right server.
    EXPECT_TRUE(requests.empty());

    // Now a failed request awaits a decision, unlike in the counting test, so it can be given up.
    // That flushes the next one, and a second call finds nothing to give up.
    EXPECT_TRUE(Server().FailLastRequest());
    EXPECT_EQ(request->ErrorType(), ServerErrorType::UserCancel);
    Await(*next);
    EXPECT_EQ(next->ResponseState(), ResponseStatus::flush);
    EXPECT_FALSE(Server().FailLastRequest());
}

TEST_F(ServerDataManagerTest, ProbesTellWhoAnswers)
{
    // A right answer is the word from the settings, one bar and a number. These lack the bar or
    // the number, have too many parts, or bring a number beyond 64 bits or another word.
    for (const char* body :
         {"ItIsMeHere", "ItIsMeHere|", "ItIsMeHere|1|2", "ItIsMeHere|soon", "ItIsMeHere|99999999999999999999", "You|1"}) {
        probeAnswer = HttpAnswer("200 OK", body);
        EXPECT_EQ(Probe(), MetaConnectivity::Wrong) << body;
    }
    // An error status, an empty body or something that isn't HTTP means that nobody answered,
    // rather than the wrong server.
    for (const std::string_view answer :
         {"HTTP/1.1 503 No\r\nContent-Length: 2\r\n\r\nno", "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", "?"}) {
        probeAnswer = answer;
        EXPECT_EQ(Probe(), MetaConnectivity::Unreachable) << answer;
    }
    probeAnswer = HttpAnswer("200 OK", "ItIsMeHere|15778368000");
    // The probe is held open, so the connectivity can change by the timeout alone.
    answersProbes = false;
    Server().Initialise();
    while (Server().GetConnectivity() == MetaConnectivity::Undefined)
        World::Frame(20);
    EXPECT_EQ(Server().GetConnectivity(), MetaConnectivity::Unreachable) << "It takes longer than the server's settings allow.";
    answersProbes = true;
    EXPECT_EQ(Probe(), MetaConnectivity::OK);
}

TEST_F(ServerDataManagerTest, TheQuickestProbeSetsTheClock)
{
    const ServerTime time = ServerTime::FromSeconds(1'600'000'000);
    // The answer counts tenths of a second, so this is the moment of the 1'600'000'000 seconds
    // above.
    probeAnswer = HttpAnswer("200 OK", "ItIsMeHere|16000000000");
    // Returns how many seconds the game's clock is ahead of the time that the server told, after a
    // probe that took the given time.
    const auto getTimeAfterProbe = [&](float roundTrip) {
        answersProbes = false;
        // Enough time for the next probe to become due. It is held open, so the frame that follows
        // becomes its round trip.
        World::Frame(31);
        World::Frame(roundTrip);
        answersProbes = true;
        AwaitThat([] { return !WebRequest::IsAnyOpen(); });
        // Handles the answer without letting time pass, which would shift the result.
        World::Frame(0);
        return std::chrono::duration<double>(ServerClock::GetServerTime() - time.Time()).count();
    };
    // The clock is set back from the told time by half the round trip: 4 / 2 = 2.
    EXPECT_DOUBLE_EQ(getTimeAfterProbe(4), -2) << "It is never ahead of the server.";
    // The probe of 4 seconds was more exact, so the clock just runs on through both frames: -2 +
    // 31 + 5 = 34.
    EXPECT_DOUBLE_EQ(getTimeAfterProbe(5), -2 + 31 + 5) << "That was slower.";
    // Quicker than 4, so the clock is set anew, to 3 / 2 behind.
    EXPECT_DOUBLE_EQ(getTimeAfterProbe(3), -1.5);
    replies = {Answer(R"([{"CID": 19, "N": 8}, {"CID": 20, "D": "{\"TimeDiff\": 60}"}])")};
    const auto request = SendRequest("A");
    // Frames of no length, so the clock stands still while the reply comes.
    Await(*request, 0);
    EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();
    // The difference in the reply discards the best round trip so far. So even 6 seconds, slower
    // than all before, set the clock: 6 / 2 = 3 behind.
    EXPECT_DOUBLE_EQ(getTimeAfterProbe(6), -3) << "The server wants the clock to be set again.";
}
