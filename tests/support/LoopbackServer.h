// LoopbackServer.h: a small server for tests of what talks to the network.
#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <thread>

/// One conversation with a client, on the server's thread.
class LoopbackConnection
{
public:
    explicit LoopbackConnection(int socket) : socket(socket) {}

    /// What the client has sent so far, at least one byte; empty once it has left.
    std::string Read();
    void Write(std::string_view bytes);
    /// Whether the client leaves within that time.
    bool WaitForClose(int milliseconds);

    const int socket;
};

struct WebServerRequest {
    std::string line;                           ///< such as "GET /path HTTP/1.1"
    std::map<std::string, std::string> headers; ///< names in lower case
    std::string body;
};

/// Listens on a free port of this machine and serves one client after the other, each until the given function returns.
class LoopbackServer
{
public:
    using Serve = std::function<void(LoopbackConnection&)>;
    explicit LoopbackServer(Serve serve);
    /// A web server. The answer is written as raw bytes, so that it can be slow, cut off or nonsense.
    using Answer = std::function<void(const WebServerRequest&, LoopbackConnection&)>;
    explicit LoopbackServer(Answer answer);
    ~LoopbackServer();

    /// Such as "127.0.0.1:40123".
    std::string GetHost() const;

private:
    void Run();

    Serve serve;
    int listener;
    std::atomic<int> client = -1;
    std::jthread thread;
};
