/*
 * Accepts connections on the loopback address and handles them one after another on a thread of
 * its own. The constructor binds and listens before it starts that thread, so a client can connect
 * as soon as it returns. Each accepted socket goes to the serve function and is closed when that
 * returns; the second constructor first reads and parses an HTTP request for its answer function.
 * The destructor shares the client's socket number with the thread and shuts both sockets down, to
 * wake the thread before joining it.
 */
#include "tests/support/LoopbackServer.h"

#include <csignal>
#include <sstream>

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace
{

/// Nothing if the client leaves before its request is whole.
std::optional<WebServerRequest> ReadRequest(LoopbackConnection& connection)
{
    std::string received;
    // The condition is tested before each read: if the bytes at hand are enough, another read
    // would only wait for a client that has nothing more to say.
    const auto receiveUntil = [&](auto isEnough) {
        while (!isEnough()) {
            const std::string more = connection.Read();
            if (more.empty())
                return false;
            received += more;
        }
        return true;
    };
    std::size_t headEnd = 0;
    if (!receiveUntil([&] { return (headEnd = received.find("\r\n\r\n")) != std::string::npos; }))
        return std::nullopt;

    WebServerRequest request;
    // The two bytes more keep the last header's line end, which the loop below needs to find the
    // end of its value.
    std::istringstream head(received.substr(0, headEnd + 2));
    std::getline(head, request.line, '\r');
    // Each round skips the '\n' that the last one left. "Content-Length: 5" becomes
    // "content-length" with "5". After the last header nothing is left to read, which ends the
    // loop.
    for (std::string name, value; std::getline(head.ignore(), name, ':') && std::getline(head, value, '\r');) {
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
        // A value that is empty or all spaces gives npos, which min turns into the value's size,
        // so an empty string is stored.
        request.headers[name] = value.substr(std::min(value.find_first_not_of(' '), value.size()));
    }
    received.erase(0, headEnd + 4);
    const auto length = request.headers.find("content-length");
    // Without this header the body is whatever came along with the head.
    if (length != request.headers.end() && !receiveUntil([&] { return received.size() >= std::stoul(length->second); }))
        return std::nullopt;
    request.body = received;
    return request;
}

} // namespace

std::string LoopbackConnection::Read()
{
    std::string bytes(65536, '\0');
    // recv gives 0 when the client has closed and -1 on an error or when its time is up. Both
    // become an empty string.
    bytes.resize(std::max<ssize_t>(recv(socket, bytes.data(), bytes.size(), 0), 0));
    return bytes;
}

void LoopbackConnection::Write(std::string_view bytes)
{
    // send may take only a part of the bytes, so the rest is offered again.
    while (!bytes.empty()) {
        const ssize_t count = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0)
            return; // The client has left, as it may.
        bytes.remove_prefix(count);
    }
}

bool LoopbackConnection::WaitForClose(int milliseconds)
{
    pollfd waiting{socket, POLLRDHUP, 0};
    // poll gives 0 when the time runs out, and more once the client has closed its side or the
    // connection has failed.
    return poll(&waiting, 1, milliseconds) > 0;
}

LoopbackServer::LoopbackServer(Serve serve) : serve(std::move(serve)), listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // The port is left at 0, so the system picks a free one, which GetHost asks for.
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 || listen(listener, 100) != 0)
        throw std::runtime_error("The test's server can't listen");
    thread = std::jthread([this] { Run(); });
}

LoopbackServer::LoopbackServer(Answer answer)
    : LoopbackServer(Serve([answer = std::move(answer)](LoopbackConnection& connection) {
          if (const auto request = ReadRequest(connection))
              answer(*request, connection);
      }))
{
}

LoopbackServer::~LoopbackServer()
{
    // This ends a blocked accept, and the next line a blocked recv. The listener is closed only
    // after the join, as the thread uses it until then.
    shutdown(listener, SHUT_RDWR);
    shutdown(client, SHUT_RDWR);
    thread.join();
    close(listener);
}

std::string LoopbackServer::GetHost() const
{
    sockaddr_in address{};
    socklen_t length = sizeof address;
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
    return fmt::format("127.0.0.1:{}", ntohs(address.sin_port));
}

void LoopbackServer::Run()
{
    sigset_t brokenPipe; // OpenSSL would end the program with it when a client leaves early.
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
    while ((client = accept(listener, nullptr, nullptr)) != -1) {
        const timeval patience{10, 0}; // A client that hangs must not hang the tests.
        setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        LoopbackConnection connection(client);
        serve(connection);
        // The number is taken back before the socket is closed, as the system may give it to
        // another file at once, which the destructor would then shut down.
        close(client.exchange(-1));
    }
}
