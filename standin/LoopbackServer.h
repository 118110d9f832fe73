// LoopbackServer.h: a small web server for whoever plays the part of one on this machine.
#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

/// One conversation with a client, on a thread of its own.
class LoopbackConnection
{
public:
    explicit LoopbackConnection(int socket) : socket(socket) {}

    /// What the client has sent so far, at least one byte; empty once it has left.
    std::string Read();
    void Write(std::string_view bytes);
    /// Whether the client leaves within that time, or the server ends.
    bool WaitForClose(int milliseconds);

    const int socket;
};

struct WebServerRequest {
    std::string line;                           ///< such as "GET /path HTTP/1.1"
    std::map<std::string, std::string> headers; ///< names in lower case
    std::string body;
};

/// A whole answer. The status is such as "200 OK", and each header ends in a line break.
std::string HttpAnswer(std::string_view status, std::string_view body, std::string_view headers = "");
/// The answer to whoever asks for that file: all of it, a range to go on from, or only word that he has it already.
std::string AnswerWithFile(const WebServerRequest& request, std::string_view content);

/// Listens on this machine only. Several clients are served at once, each on its own thread until the given function returns: what these
/// share must bear that. An exception that leaves the function is logged.
class LoopbackServer
{
public:
    using Serve = std::function<void(LoopbackConnection&)>;
    /// Port 0 is any free one. Throws std::system_error if another program has the port.
    explicit LoopbackServer(Serve serve, std::uint16_t port = 0);
    /// A web server. The answer is written as raw bytes, so that it can be slow, cut off or nonsense. LATE=150 in the environment delays
    /// each by so many milliseconds, as a busy machine would.
    using Answer = std::function<void(const WebServerRequest&, LoopbackConnection&)>;
    explicit LoopbackServer(Answer answer, std::uint16_t port = 0);
    ~LoopbackServer();

    /// Such as "127.0.0.1:40123".
    std::string GetHost() const;
    /// Whether it serves anybody now.
    bool IsBusy() const;

private:
    struct Client {
        int socket; ///< -1 once it is closed
        std::jthread thread;
    };

    void Run();
    void Converse(Client& client);

    Serve serve;
    int listener;
    mutable std::mutex mutex; ///< for the clients
    std::list<Client> clients;
    std::jthread thread;
};
