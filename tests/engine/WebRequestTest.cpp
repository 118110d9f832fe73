/*
 * Sends requests to a small server within the test program and checks what arrives at both ends. A
 * test gives the LoopbackServer a handler that writes raw bytes, so that broken answers can be
 * sent, too; Exchange then sends a WebRequest and waits for its end. A failure is either a network
 * error or an HTTP error status, and a body goes into the request or to a DownloadHandler. Where a
 * transfer has to be caught halfway, the tests call Send themselves and poll with AwaitThat.
 */
#include "engine/web/WebRequest.h"

#include <chrono>
#include <fstream>
#include <ranges>

#include <netinet/in.h>
#include <openssl/ssl.h>
#include <sys/socket.h>

#include "engine/World.h"
#include "standin/LoopbackServer.h"
#include "tests/support/AwaitThat.h"

using namespace std::chrono_literals;

namespace
{

class WebRequestTest : public testing::Test
{
protected:
    WebRequestTest() { World::Reset(); }
};

// The tests read the results right after this call, so Await may come back only when the request
// has ended.
void Exchange(WebRequest& request)
{
    request.Send();
    Await(request);
}

/// Gives every client the same bytes.
LoopbackServer::Answer Say(std::string answer)
{
    return [answer = std::move(answer)](const WebServerRequest&, LoopbackConnection& connection) { connection.Write(answer); };
}

// Keeps what a handler is told. A piece is added before the handler refuses or throws, so received
// also holds the one that was turned down; a length of -1 means that none was announced.
struct RecordingHandler : DownloadHandler {
    void ReceiveContentLength(std::int64_t bytes) override { length = bytes; }
    bool ReceiveData(std::string_view piece) override
    {
        received += piece;
        if (throwing)
            throw std::runtime_error("disk full");
        return !refusing;
    }
    void CompleteContent() override { complete = true; }

    bool refusing = false;
    bool throwing = false;
    std::int64_t length = -1;
    std::string received;
    bool complete = false;
};

} // namespace

TEST_F(WebRequestTest, SendsHeadersAndReadsTheAnswer)
{
    WebServerRequest seen;
    LoopbackServer server([&](const WebServerRequest& request, LoopbackConnection& connection) {
        // Stored before the answer is written, so it is complete once the client has the answer.
        seen = request;
        connection.Write("HTTP/1.1 206 Partial Content\r\nETag: \"v7\"\r\nContent-Length: 5\r\n\r\nhello");
    });
    WebRequest request("http://" + server.GetHost() + "/a/b?c=1");
    request.AddHeader("range", "bytes=10000-");
    // An empty value has to be sent as well, not taken as a wish to drop the header.
    request.AddHeader("If-None-Match", "");
    // A line break in a value would begin a header of its own, so AddHeader throws at once.
    EXPECT_THROW(request.AddHeader("X", "1\r\nHost: elsewhere"), std::invalid_argument);
    EXPECT_FALSE(request.IsDone());
    Exchange(request);

    EXPECT_EQ(seen.line, "GET /a/b?c=1 HTTP/1.1");
    EXPECT_EQ(seen.headers.at("range"), "bytes=10000-");
    EXPECT_EQ(seen.headers.at("if-none-match"), "");
    EXPECT_EQ(request.GetError(), "");
    EXPECT_FALSE(request.IsNetworkError() || request.IsHttpError());
    EXPECT_EQ(request.GetResponseCode(), 206);
    EXPECT_EQ(request.GetResponseHeader("Etag"), "\"v7\"");
    EXPECT_EQ(request.GetResponseHeader("Date"), std::nullopt);
    EXPECT_EQ(request.GetBody(), "hello");
    EXPECT_EQ(request.GetDownloadedBytes(), 5);
}

TEST_F(WebRequestTest, SendsFormsAndBodies)
{
    WebServerRequest seen;
    LoopbackServer server([&](const WebServerRequest& request, LoopbackConnection& connection) {
        seen = request;
        connection.Write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    });
    // The length is given because the first byte is zero, where a plain literal would end. The
    // bytes also resemble the start of a boundary line, and the form must carry them unchanged.
    const std::string binary("\0\r\n--\xFF", 6);
    WebRequest form("http://" + server.GetHost());
    form.SetForm(std::array{FormField{.name = "HB", .content = binary, .fileName = "HB.dat"}});
    Exchange(form);
    EXPECT_EQ(seen.line, "POST / HTTP/1.1");
    EXPECT_TRUE(seen.headers.contains("content-length")); // so it was not sent in chunks
    const std::string type = seen.headers.at("content-type");
    // The 9 skips "boundary=". In the body, two hyphens stand before the boundary, and two more
    // behind it close the form.
    const std::string boundary = "--" + type.substr(type.find("boundary=") + 9);
    EXPECT_TRUE(seen.body.starts_with(boundary));
    EXPECT_NE(seen.body.find("name=\"HB\"; filename=\"HB.dat\""), std::string::npos);
    EXPECT_NE(seen.body.find("\r\n\r\n" + binary + "\r\n" + boundary + "--"), std::string::npos);
    EXPECT_EQ(form.GetUploadProgress(), 1);

    WebRequest put("http://" + server.GetHost());
    put.SetBody("{}", "application/json");
    put.SetMethod("PUT");
    Exchange(put);
    EXPECT_EQ(seen.line, "PUT / HTTP/1.1");
    EXPECT_EQ(seen.headers.at("content-type"), "application/json");
    EXPECT_EQ(seen.body, "{}");
}

TEST_F(WebRequestTest, CanBeAwaited)
{
    LoopbackServer server(Say("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello"));
    // The address is taken by value and the request is held by a shared_ptr, so both live on in
    // the coroutine while it is suspended.
    const auto download = [](std::string address) -> Task<std::string> {
        const auto request = std::make_shared<WebRequest>(std::move(address));
        request->Send();
        co_await request;
        co_return request->GetBody();
    };
    const ResultHandle<std::string> result = World::StartTask(download("http://" + server.GetHost()));
    Await(result);
    ASSERT_NE(result.GetResult(), nullptr);
    EXPECT_EQ(*result.GetResult(), "hello");
}

TEST_F(WebRequestTest, TellsNetworkErrorsFromErrorStatuses)
{
    // An error status comes with a complete answer, so its body is kept; 304 isn't an error. A
    // network error keeps what came before the break, such as the 3 bytes "cut" of 9 announced. A
    // length of 67108865 is one byte above 64 * 1024 * 1024 and is refused before any of the body
    // is kept. A redirect may not lead to a file.
    const struct {
        std::string answer;
        bool networkError, httpError;
        std::string_view body;
    } cases[] = {
        {"HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone", false, true, "gone"},
        {"HTTP/1.1 304 Not Modified\r\n\r\n", false, false, ""},
        {"HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\ncut", true, false, "cut"},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n3\r\nabc\r\nnonsense", true, false, "abc"},
        {"HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\n\r\n", true, false, ""},
        {"\x01\x02 no web server at all", true, false, ""},
        {"", true, false, ""},
        {"HTTP/1.1 200 OK\r\nContent-Length: 67108865\r\n\r\nmore than 64 MB", true, false, ""},
    };
    for (const auto& [answer, networkError, httpError, body] : cases) {
        SCOPED_TRACE(answer);
        LoopbackServer server(Say(answer));
        WebRequest request("http://" + server.GetHost());
        Exchange(request);
        EXPECT_EQ(request.IsNetworkError(), networkError);
        EXPECT_EQ(request.IsHttpError(), httpError);
        EXPECT_EQ(request.GetError().empty(), !networkError && !httpError);
        EXPECT_EQ(request.GetBody(), body);
    }
    // The constructor and Send don't throw for addresses like these; the failure shows as a
    // network error once the request has ended.
    for (const char* address : {"http://127.0.0.1:1", "nonsense://x", ""}) {
        WebRequest request(address);
        Exchange(request);
        EXPECT_TRUE(request.IsNetworkError()) << address;
    }
}

TEST_F(WebRequestTest, SendsNoBodyToAnotherHost)
{
    std::atomic<int> requests = 0;
    LoopbackServer server([&](const WebServerRequest& request, LoopbackConnection& connection) {
        ++requests;
        std::string host = request.headers.at("host");
        // Another name for the same server: the port stays, so the count would also show a request
        // that followed this redirect.
        if (request.line.find("/away") != std::string::npos)
            host.replace(0, host.find(':'), "localhost");
        // Status 307 asks for the same method and body again, so following it would send the body
        // a second time.
        if (request.line.find("/end") == std::string::npos)
            connection.Write(fmt::format("HTTP/1.1 307 Moved\r\nLocation: http://{}/end\r\nContent-Length: 0\r\n\r\n", host));
        else
            connection.Write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    });
    const auto send = [&](const char* path, bool withBody) {
        WebRequest request("http://" + server.GetHost() + path);
        if (withBody)
            request.SetBody("secret", "text/plain");
        requests = 0;
        Exchange(request);
        return request.GetError();
    };
    EXPECT_EQ(send("/here", true), "");
    EXPECT_EQ(send("/away", false), "");
    EXPECT_EQ(requests, 2);
    EXPECT_EQ(send("/away", true), "The server redirects to another host");
    EXPECT_EQ(requests, 1);
}

TEST_F(WebRequestTest, EndsSlowAnswersByTimeoutAbortAndDestruction)
{
    // Here come counts the connections and left those that the client has closed; when both are
    // equal, the client has let go of all of them.
    std::atomic<int> come = 0;
    std::atomic<int> left = 0;
    LoopbackServer server([&](const WebServerRequest&, LoopbackConnection& connection) {
        ++come;
        connection.Write("HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\nhalf");
        left += connection.WaitForClose(10000);
    });
    const std::string address = "http://" + server.GetHost();

    WebRequest late(address);
    late.SetTimeout(0.1f);
    Exchange(late);
    EXPECT_TRUE(late.IsNetworkError());

    WebRequest aborted(address);
    aborted.Send();
    // Once half of the body has arrived, the server has counted this connection in come. Without
    // the wait, the comparison below could hold before the request has even connected.
    AwaitThat([&] { return aborted.GetBody() == "half"; });
    EXPECT_EQ(aborted.GetDownloadProgress(), 0.5f);
    EXPECT_FALSE(aborted.IsDone());
    aborted.Abort();
    // Abort takes effect at once, with no waiting in between.
    EXPECT_TRUE(aborted.IsDone() && aborted.IsNetworkError());
    AwaitThat([&] { return left == come; });

    auto dropped = std::make_unique<WebRequest>(address);
    dropped->Send();
    AwaitThat([&] { return dropped->GetBody() == "half"; });
    dropped.reset();
    AwaitThat([&] { return left == come; });
}

TEST_F(WebRequestTest, HandsTheBodyToItsHandler)
{
    // Longer than one piece, so that the handler has to be called several times. Views in the
    // table below look into this string, which therefore has to outlive them.
    const std::string content(100'000, 'x');
    const std::string whole = fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", content.size(), content);
    // A body that lacks its last byte is handed over as far as it came, but CompleteContent isn't
    // called. The page of an error status doesn't reach the handler at all.
    const struct {
        std::string answer;
        RecordingHandler handler;
        bool complete;
        std::string_view received;
        std::string_view error;
    } cases[] = {
        {whole, {}, true, content, ""},
        {whole.substr(0, whole.size() - 1), {}, false, std::string_view(content).substr(1), "transfer closed"},
        {"HTTP/1.1 500 Oops\r\nContent-Length: 4\r\n\r\npage", {}, false, "", "HTTP status 500"},
    };
    for (const auto& [answer, initial, complete, received, error] : cases) {
        LoopbackServer server(Say(answer));
        auto handler = std::make_shared<RecordingHandler>(initial);
        WebRequest request("http://" + server.GetHost());
        request.SetDownloadHandler(handler);
        Exchange(request);
        EXPECT_EQ(handler->complete, complete);
        EXPECT_EQ(handler->received, received);
        EXPECT_TRUE(request.GetError().starts_with(error)) << request.GetError();
    }

    for (const bool throwing : {false, true}) {
        LoopbackServer server(Say(whole));
        auto handler = std::make_shared<RecordingHandler>();
        (throwing ? handler->throwing : handler->refusing) = true;
        WebRequest request("http://" + server.GetHost());
        request.SetDownloadHandler(handler);
        Exchange(request);
        EXPECT_EQ(handler->length, 100'000);
        EXPECT_LE(handler->received.size(), 16384u); // the first piece and no more
        EXPECT_TRUE(request.IsNetworkError());
        // What the handler throws becomes the error text; a mere refusal gives another text.
        EXPECT_EQ(request.GetError() == "disk full", throwing);
    }
}

/// Each open connection is a file for the system, which lets a program have a thousand or fewer.
TEST_F(WebRequestTest, SendsManyRequestsWithFewConnections)
{
    LoopbackServer server(Say(HttpAnswer("200 OK", "")));
    std::vector<std::unique_ptr<WebRequest>> requests;
    // All are sent before the first is awaited, so the requests have to share connections or wait
    // for one.
    for (int i = 0; i < 500; ++i) {
        requests.push_back(std::make_unique<WebRequest>("http://" + server.GetHost()));
        requests.back()->Send();
    }
    const int port = std::stoi(server.GetHost().substr(server.GetHost().find(':') + 1));
    const auto leadsToServer = [&](int file) { // Unlike the server's own ends, which are open here, too.
        // Numbers that aren't connected sockets make getpeername fail and don't count. The port
        // comes in network byte order.
        sockaddr_in peer{};
        socklen_t length = sizeof peer;
        return getpeername(file, reinterpret_cast<sockaddr*>(&peer), &length) == 0 && ntohs(peer.sin_port) == port;
    };
    std::ptrdiff_t mostConnections = 0;
    AwaitThat([&] {
        mostConnections = std::max(mostConnections, std::ranges::count_if(std::views::iota(0, 1000), leadsToServer));
        return std::ranges::all_of(requests, [](const auto& request) { return request->IsDone(); });
    });
    EXPECT_LT(mostConnections, 100);
    EXPECT_TRUE(std::ranges::none_of(requests, [](const auto& request) { return request->IsNetworkError(); }));
}

TEST_F(WebRequestTest, LetsHandlersSendRequestsWhenTheyEnd)
{
    LoopbackServer server(Say(HttpAnswer("200 OK", "")));
    struct Chain : RecordingHandler {
        Chain(std::vector<std::unique_ptr<WebRequest>>& next, std::string address) : next(next), address(std::move(address)) {}
        ~Chain() override
        {
            for (int i = 0; i < 10; ++i) {
                next.push_back(std::make_unique<WebRequest>(address));
                next.back()->Send();
            }
        }
        std::vector<std::unique_ptr<WebRequest>>& next;
        std::string address;
    };
    std::vector<std::unique_ptr<WebRequest>> next;
    auto first = std::make_unique<WebRequest>("http://" + server.GetHost());
    // The request alone holds the handler, so its end destroys the handler, whose destructor sends
    // ten new requests. Sending has to work even at that moment.
    first->SetDownloadHandler(std::make_shared<Chain>(next, first->GetAddress()));
    first->Send();
    first.reset();
    AwaitThat([&] { return next.size() == 10 && next.back()->IsDone(); });
}

TEST_F(WebRequestTest, ReadsFiles)
{
    // A space, a percent sign with digits, # and ? have a meaning in web addresses. Here they
    // belong to the name of the file and must not be decoded or cut off.
    const std::string path = testing::TempDir() + "/a b%20#?ä.txt";
    // The temporary stream closes at the end of the statement, so the content is in the file
    // before the request reads it.
    std::ofstream(path) << "content";
    WebRequest found("FILE://" + path);
    Exchange(found);
    EXPECT_EQ(found.GetBody(), "content");
    EXPECT_EQ(found.GetResponseCode(), 200);
    std::remove(path.c_str());

    WebRequest missing("file://" + path);
    Exchange(missing);
    EXPECT_TRUE(missing.IsHttpError());
    EXPECT_NE(missing.GetError(), "");
}

TEST_F(WebRequestTest, RefusesServersWithoutATrustedCertificate)
{
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    // Valid from a minute ago for an hour, so the dates are no ground for a refusal. The signature
    // comes last because it covers the dates and the key; it is made with the certificate's own
    // key, so no authority stands behind it.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_set_pubkey(certificate.get(), key.get());
    X509_sign(certificate.get(), key.get(), EVP_sha256());

    std::atomic<bool> trusted = false;
    LoopbackServer server([&](LoopbackConnection& connection) {
        const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
        SSL_CTX_use_certificate(context.get(), certificate.get());
        SSL_CTX_use_PrivateKey(context.get(), key.get());
        const std::unique_ptr<SSL, decltype(&SSL_free)> session(SSL_new(context.get()), SSL_free);
        SSL_set_fd(session.get(), connection.socket);
        char byte;
        // Becomes true only if the handshake succeeds and the client goes on to send at least one
        // byte.
        trusted = SSL_accept(session.get()) == 1 && SSL_read(session.get(), &byte, 1) == 1;
    });
    WebRequest request("https://" + server.GetHost());
    Exchange(request);
    EXPECT_NE(request.GetError().find("certificate"), std::string::npos) << request.GetError();
    EXPECT_FALSE(trusted);
}
