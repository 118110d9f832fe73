/*
 * Runs a small HTTP server on this machine and checks it with real connections: several clients at
 * once, bodies that are too large, and a time without free file descriptors. Answers to requests
 * for parts of a file are checked without a connection.
 */
#include "standin/LoopbackServer.h"

#include <arpa/inet.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/World.h"
#include "engine/web/WebRequest.h"

TEST(LoopbackServerTest, ServesSeveralClientsAtOnce)
{
    World::Reset();
    std::atomic<int> clients = 0;
    const LoopbackServer server([&](const WebServerRequest&, LoopbackConnection& connection) {
        ++clients;
        // Holds each answer back until all three clients are in. A server that took them one by
        // one would keep the first waiting until it gave up.
        while (clients < 3 && !connection.WaitForClose(1)) {
        }
        connection.Write(HttpAnswer("200 OK", "all are here"));
    });
    std::vector<std::unique_ptr<WebRequest>> requests;
    for (int i = 0; i < 3; ++i) {
        requests.push_back(std::make_unique<WebRequest>("http://" + server.GetHost()));
        requests.back()->SetTimeout(10);
        requests.back()->Send();
    }
    for (const auto& request : requests) {
        while (!request->IsDone())
            WebRequest::UpdateAll();
        EXPECT_EQ(request->GetBody(), "all are here") << request->GetError();
    }
}

TEST(LoopbackServerTest, SendsWhatAClientLacksOfAFile)
{
    // Has to match the ten digits that are served below, so change both together.
    const std::string tag = "\"781e5e245d69b566979b86e28d23f2c7\"";
    const struct {
        std::map<std::string, std::string> headers;
        std::string_view status, body, range;
    } cases[] = {
        {{}, "200 OK", "0123456789", ""},
        {{{"if-none-match", tag}}, "304 Not Modified", "", ""},
        {{{"if-none-match", "\"older\""}}, "200 OK", "0123456789", ""},
        {{{"range", "bytes=4-"}}, "206 Partial Content", "456789", "bytes 4-9/10"},
        {{{"range", "bytes=4-5"}, {"if-range", tag}}, "206 Partial Content", "45", "bytes 4-5/10"},
        {{{"range", "bytes=9-999"}}, "206 Partial Content", "9", "bytes 9-9/10"},
        {{{"range", "bytes=4-"}, {"if-range", "\"older\""}}, "200 OK", "0123456789", ""},
        {{{"range", "bytes=10-"}}, "416 Range Not Satisfiable", "", "bytes */10"},
        {{{"range", "bytes=5-4"}}, "416 Range Not Satisfiable", "", "bytes */10"},
        {{{"range", "lines=1-2"}}, "200 OK", "0123456789", ""},
    };
    for (const auto& [headers, status, body, range] : cases) {
        const std::string answer = AnswerWithFile({.headers = headers}, "0123456789");
        SCOPED_TRACE(answer);
        EXPECT_TRUE(answer.starts_with(fmt::format("HTTP/1.1 {}\r\n", status)));
        EXPECT_TRUE(answer.ends_with(fmt::format("\r\n\r\n{}", body)));
        EXPECT_EQ(answer.find("Content-Range: ") != std::string::npos, !range.empty());
        // An empty range is found in any text, so for those cases only the line above tells
        // something.
        EXPECT_NE(answer.find(range), std::string::npos);
    }
}

TEST(LoopbackServerTest, ReadsNoMoreThanAGameSends)
{
    World::Reset();
    std::atomic<int> heard = 0;
    const LoopbackServer server([&](const WebServerRequest&, LoopbackConnection& connection) {
        ++heard;
        connection.Write(HttpAnswer("200 OK", "heard"));
    });
    for (const std::size_t megabytes : {1, 40}) {
        WebRequest request("http://" + server.GetHost());
        request.SetTimeout(10);
        request.SetBody(std::string(megabytes << 20, 'x'), "text/plain");
        request.Send();
        while (!request.IsDone())
            WebRequest::UpdateAll();
        EXPECT_EQ(request.GetBody() == "heard", megabytes == 1) << request.GetError();
    }
    // The body of 40 megabytes must be refused before the handler is called.
    EXPECT_EQ(heard, 1);
}

TEST(LoopbackServerTest, ServesAgainOnceFewerFilesAreOpen)
{
    const LoopbackServer server([](LoopbackConnection& connection) { connection.Write("hello"); });
    const std::string host = server.GetHost();
    // Opened before the limit falls, since a socket needs a descriptor. Connecting it later needs
    // no further one, and the system completes that even before the server accepts.
    const int client = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(std::stoi(host.substr(host.find(':') + 1))));
    rlimit usual{};
    getrlimit(RLIMIT_NOFILE, &usual);
    // Only the soft limit drops. The hard one stays, so that the process may raise it again.
    const rlimit none{0, usual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    const int failure = connect(client, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    // Gives the server time to fail at accepting the client. The limit holds for the whole
    // process, so the result of connect is checked only after it's lifted.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    setrlimit(RLIMIT_NOFILE, &usual);
    ASSERT_EQ(failure, 0);
    std::array<char, 5> answer{};
    EXPECT_EQ(recv(client, answer.data(), answer.size(), MSG_WAITALL), std::ssize(answer));
    close(client);
}
