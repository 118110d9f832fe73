/*
 * Serves HTTP on the loopback address, with one request and one answer to a connection. Run
 * accepts clients on the server's own thread and gives each an entry in the list and a thread in
 * Converse, which calls the given function. The constructor that takes an Answer wraps it, so that
 * ReadRequest parses the request first. The mutex guards the list and the sockets in it, where -1
 * marks a client that is done. The destructor depends on its order: stop accepting, wake the
 * clients, wait for their threads, then close the listener.
 */
#include "standin/LoopbackServer.h"

#include <csignal>
#include <regex>
#include <sstream>
#include <system_error>

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "core/Hashes.h"
#include "engine/Log.h"

namespace
{

constexpr std::size_t maxHead = 1 << 20, maxBody = 16 << 20; ///< in bytes: more than any game sends

/// Hears the rest first, or else the client might never read the answer.
void RefuseTooLarge(LoopbackConnection& connection, std::size_t left)
{
    // Beginning with 1 lets the first round run; a read of 0 bytes means that the client has left.
    // The minimum keeps the unsigned rest from wrapping: with 100 left and 300 read it becomes 0.
    for (std::size_t count = 1; left > 0 && count > 0; left -= std::min(left, count))
        count = connection.Read().size();
    connection.Write(HttpAnswer("413 Content Too Large", fmt::format("A request has at most {} bytes.", maxBody)));
}

/// Nothing if the client leaves before its request is whole, or if it is too large.
std::optional<WebServerRequest> ReadRequest(LoopbackConnection& connection)
{
    std::string received;
    // Asks before it reads, so a body that came in the same read as the head needs no further one,
    // which would only wait in vain.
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
    // The condition also stores where the head ends. It stops at the blank line or beyond maxHead,
    // and npos tells the second case from the first.
    if (!receiveUntil([&] { return (headEnd = received.find("\r\n\r\n")) != std::string::npos || received.size() > maxHead; }))
        return std::nullopt;
    if (headEnd == std::string::npos) {
        RefuseTooLarge(connection, 0);
        return std::nullopt;
    }

    WebServerRequest request;
    // The 2 extra bytes keep the last header's line break, so every line ends in "\r". Each
    // getline stops behind that, and ignore() skips the "\n" before the next name. After the last
    // header nothing is left, and the loop ends.
    std::istringstream head(received.substr(0, headEnd + 2));
    std::getline(head, request.line, '\r');
    for (std::string name, value; std::getline(head.ignore(), name, ':') && std::getline(head, value, '\r');) {
        // The parameter is an unsigned char because tolower is undefined for negative values.
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
        // A value of nothing but spaces gives npos, which the minimum turns into the length, so
        // the value is empty. If a name comes twice, the last one counts.
        request.headers[name] = value.substr(std::min(value.find_first_not_of(' '), value.size()));
    }
    // What remains is the beginning of the body.
    received.erase(0, headEnd + 4);
    const auto length = request.headers.find("content-length");
    // A length that isn't a number throws here; Converse logs that and closes the connection
    // without an answer.
    if (length != request.headers.end() && std::stoull(length->second) > maxBody) {
        // The difference can't wrap: at most maxHead and one read of 65536 bytes have been
        // received, far less than maxBody.
        RefuseTooLarge(connection, std::stoull(length->second) - received.size());
        return std::nullopt;
    }
    if (length != request.headers.end() && !receiveUntil([&] { return received.size() >= std::stoul(length->second); }))
        return std::nullopt;
    // Without a length, the body is whatever came along with the head.
    request.body = received;
    return request;
}

int GetLateness()
{
    // Read from the environment once, at the first request; later changes have no effect. Text
    // that isn't a number counts as 0.
    static const char* const milliseconds = std::getenv("LATE");
    return milliseconds ? std::atoi(milliseconds) : 0;
}

} // namespace

std::string LoopbackConnection::Read()
{
    std::string bytes(65536, '\0');
    // recv gives 0 when the client has closed and -1 on an error or after the time limit that Run
    // sets. Both become an empty string, so a client that stays silent too long looks like one
    // that has left.
    bytes.resize(std::max<ssize_t>(recv(socket, bytes.data(), bytes.size(), 0), 0));
    return bytes;
}

void LoopbackConnection::Write(std::string_view bytes)
{
    while (!bytes.empty()) {
        // The system may take only part of the bytes, so the loop sends the rest.
        const ssize_t count = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0)
            return; // The client has left, as it may.
        bytes.remove_prefix(count);
    }
}

bool LoopbackConnection::WaitForClose(int milliseconds)
{
    // Only the closing is asked for, so bytes that arrive unread don't end the wait.
    pollfd waiting{socket, POLLRDHUP, 0};
    return poll(&waiting, 1, milliseconds) > 0;
}

std::string HttpAnswer(std::string_view status, std::string_view body, std::string_view headers)
{
    return fmt::format("HTTP/1.1 {}\r\nConnection: close\r\nContent-Length: {}\r\n{}\r\n{}", status, body.size(), headers, body);
}

std::string AnswerWithFile(const WebServerRequest& request, std::string_view content)
{
    const auto getHeader = [&](const char* name) {
        const auto header = request.headers.find(name);
        return header == request.headers.end() ? "" : header->second;
    };
    // The tag comes from the content alone, so it changes exactly when the file does, and a client
    // can tell whether its copy or its partial download still fits.
    const std::string tag = fmt::format("\"{}\"", MD5Digits(content));
    const std::string tagHeader = fmt::format("ETag: {}\r\n", tag);
    if (getHeader("if-none-match") == tag)
        return fmt::format("HTTP/1.1 304 Not Modified\r\nConnection: close\r\n{}\r\n", tagHeader);

    const std::string range = getHeader("range");
    const std::string rangeOf = getHeader("if-range");
    std::smatch bounds;
    // At most 18 digits, so that stoull and the 1 added below can't overflow.
    static const std::regex oneRange(R"(bytes=(\d{1,18})-(\d{0,18}))");
    // Other forms, such as "bytes=-500" or several ranges, get the whole file, and so does a
    // client whose part belongs to another content.
    if (!std::regex_match(range, bounds, oneRange) || (!rangeOf.empty() && rangeOf != tag))
        return HttpAnswer("200 OK", content, tagHeader);
    const std::size_t first = std::stoull(bounds[1]);
    // One past the last byte, while the header names the last byte itself. Of 1000 bytes,
    // "bytes=200-499" gives first 200 and end 500, so 300 bytes; "bytes=200-" ends at 1000.
    std::size_t end = content.size();
    if (bounds[2].length() > 0)
        end = std::min<std::size_t>(std::stoull(bounds[2]) + 1, end);
    // True for a start at or beyond the end of the file, and for a backward range: "5-3" gives
    // first 5 and end 4.
    if (first >= end)
        return HttpAnswer("416 Range Not Satisfiable", "", fmt::format("Content-Range: bytes */{}\r\n", content.size()));
    return HttpAnswer("206 Partial Content", content.substr(first, end - first),
                      fmt::format("{}Content-Range: bytes {}-{}/{}\r\n", tagHeader, first, end - 1, content.size()));
}

LoopbackServer::LoopbackServer(Serve serve, std::uint16_t port)
    : serve(std::move(serve)), listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    const int yes = 1; // Or else the port would be taken for a minute after a restart.
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 || listen(listener, 100) != 0) {
        // Kept before close, which may change errno. The listener has to be closed here because
        // the destructor doesn't run when a constructor throws.
        const int error = errno;
        close(listener);
        throw std::system_error(error, std::generic_category(), fmt::format("Port {} can't be listened to", port));
    }
    // Last, since Run uses the listener and the other members at once.
    thread = std::jthread([this] { Run(); });
}

LoopbackServer::LoopbackServer(Answer answer, std::uint16_t port)
    : LoopbackServer(Serve([answer = std::move(answer)](LoopbackConnection& connection) {
                         if (const auto request = ReadRequest(connection)) {
                             // Serves as a delay that ends early if the client leaves or the
                             // server shuts down.
                             connection.WaitForClose(GetLateness());
                             answer(*request, connection);
                         }
                     }),
                     port)
{
}

LoopbackServer::~LoopbackServer()
{
    // Makes the waiting accept4 fail with EINVAL, upon which Run returns. Once that thread is
    // joined, no client can be added.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    {
        // Under the lock no Converse can close a socket between the check and the shutdown, after
        // which its number might belong to something else.
        const std::lock_guard lock(mutex);
        for (const Client& client : clients)
            if (client.socket != -1)
                shutdown(client.socket, SHUT_RDWR);
    }
    // Outside the lock, because each Converse needs the mutex to finish; waiting with it held
    // would never end.
    clients.clear(); // Waits for their threads.
    close(listener);
}

std::string LoopbackServer::GetHost() const
{
    sockaddr_in address{};
    socklen_t length = sizeof address;
    // Asks the system, since for port 0 only it knows which one was chosen.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
    return fmt::format("127.0.0.1:{}", ntohs(address.sin_port));
}

bool LoopbackServer::IsBusy() const
{
    const std::lock_guard lock(mutex);
    // Clients that are done stay in the list until the next one comes, so its size wouldn't tell.
    return std::ranges::any_of(clients, [](const Client& client) { return client.socket != -1; });
}

void LoopbackServer::Run()
{
    sigset_t brokenPipe; // OpenSSL would end the program with it when a client leaves early. The clients' threads inherit this.
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
    for (;;) {
        const int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (socket == -1 && errno == EINVAL)
            return;         // The server ends.
        if (socket == -1) { // The client has left already, or too many files are open now.
            // The same error may return at once, and without a pause the loop would use a whole
            // processor.
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            continue;
        }
        const timeval patience{10, 0}; // A client that hangs must not hang the tests.
        setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        const std::lock_guard lock(mutex);
        // Erasing joins the thread. One marked -1 needs the mutex no more, so this can't block for
        // good.
        std::erase_if(clients, [](const Client& client) { return client.socket == -1; });
        // A list, because the thread keeps this reference while other entries come and go. The
        // lock is held until the thread is stored, so that the entry can't be marked as done
        // before.
        Client& client = clients.emplace_back(socket);
        client.thread = std::jthread([this, &client] { Converse(client); });
    }
}

void LoopbackServer::Converse(Client& client)
{
    LoopbackConnection connection(client.socket);
    try {
        serve(connection);
    } catch (const std::exception&) {
        Log::Exception("LoopbackServer");
    }
    shutdown(client.socket, SHUT_RDWR); // At once, or else the client might send its next request here.
    const std::lock_guard lock(mutex);
    // Closed and marked in one step under the lock, so nobody uses the number after the system may
    // have given it away again.
    close(std::exchange(client.socket, -1));
}
