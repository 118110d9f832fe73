/*
 * Sends queued messages to a server over a connection that curl opens and encrypts, but on which
 * no HTTP is spoken. Send only puts a message into the queue; the thread in Run takes it out,
 * opens the line if need be and writes. A message that fails goes back to the front and is tried
 * again after a pause, so the order stays. The destructor ends the thread before it frees what the
 * thread uses.
 */
#include "engine/web/MessageLine.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include <curl/curl.h>
#include <poll.h>

namespace
{

constexpr std::chrono::seconds pauseAfterFailure{5};
constexpr long longestConnect = 20; ///< in seconds, like the next
constexpr int longestSilence = 20;  ///< of a server that takes nothing

} // namespace

struct MessageLine::State {
    explicit State(std::string address) : address(std::move(address)) {}

    void Run()
    {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [&] { return isEnding || !messages.empty(); });
            // Ending comes before waiting messages, so the destructor needn't wait until the queue
            // is empty.
            if (isEnding)
                return;
            std::string message = std::move(messages.front());
            messages.pop_front();
            // The network is used without the lock, so that Send never waits for the server.
            lock.unlock();
            // The length counts bytes: "hello" goes out as "5 hello".
            const bool isSent = (IsOpen() || Open()) && Write(fmt::format("{} {}", message.size(), message));
            // Part of the message may be out already. A new connection lets the next try begin
            // with its length again.
            if (!isSent)
                Close();
            lock.lock();
            if (!isSent) {
                messages.push_front(std::move(message));
                // New messages don't shorten this pause, as only isEnding is asked; the destructor
                // does.
                changed.wait_for(lock, pauseAfterFailure, [&] { return isEnding.load(); });
            }
        }
    }

    /// The server never speaks, so an end is all that there can be to read.
    bool IsOpen() const
    {
        char byte = 0;
        std::size_t read = 0;
        // CURLE_AGAIN means that nothing is there to read and the connection stands. After the
        // server has closed it, curl reports success with 0 bytes, or an error.
        return easy && curl_easy_recv(easy, &byte, 1, &read) == CURLE_AGAIN;
    }

    bool Open()
    {
        Close();
        easy = curl_easy_init();
        if (!easy)
            return false;
        curl_easy_setopt(easy, CURLOPT_URL, address.c_str());
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(easy, CURLOPT_CONNECT_ONLY, 1L);
        curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, longestConnect);
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(easy, CURLOPT_SSL_ENABLE_ALPN, 0L);
        // Connecting through the multi handle, not curl_easy_perform, lets the destructor wake the
        // thread from its wait.
        curl_multi_add_handle(multi, easy);
        for (int running = 1; running > 0 && !isEnding;) {
            if (curl_multi_perform(multi, &running) != CURLM_OK)
                return false;
            if (running > 0)
                curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
        }
        int left = 0;
        const CURLMsg* result = curl_multi_info_read(multi, &left);
        // If isEnding stopped the loop, there is no result yet, and that counts as a failure.
        return result && result->msg == CURLMSG_DONE && result->data.result == CURLE_OK;
    }

    bool Write(std::string_view bytes) const
    {
        curl_socket_t socket = CURL_SOCKET_BAD;
        curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &socket);
        for (int waits = 0; !bytes.empty() && !isEnding;) {
            std::size_t sent = 0;
            const CURLcode result = curl_easy_send(easy, bytes.data(), bytes.size(), &sent);
            bytes.remove_prefix(sent);
            if (result == CURLE_OK)
                continue;
            // 200 waits of at most 100 ms make up the 20 seconds. They are short because isEnding
            // is looked at only between them.
            if (result != CURLE_AGAIN || ++waits > longestSilence * 10)
                return false;
            pollfd waiting{.fd = socket, .events = POLLOUT, .revents = 0};
            poll(&waiting, 1, 100);
        }
        return bytes.empty();
    }

    void Close()
    {
        if (!easy)
            return;
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(std::exchange(easy, nullptr));
    }

    const std::string address;
    CURLM* const multi = curl_multi_init();
    CURL* easy = nullptr; ///< only for the thread

    std::mutex mutex; ///< for the messages
    std::condition_variable changed;
    std::deque<std::string> messages;
    // Atomic, since Open and Write read it without the lock.
    std::atomic<bool> isEnding = false;
    std::thread thread;
};

MessageLine::MessageLine(std::string address) : state(std::make_unique<State>(std::move(address)))
{
    // Only now, when all of the state exists, may the thread start.
    state->thread = std::thread(&State::Run, state.get());
}

MessageLine::~MessageLine()
{
    {
        // Without the lock the flag could change just after Run has looked at it and before it
        // sleeps, and the notification would be missed.
        const std::lock_guard lock(state->mutex);
        state->isEnding = true;
    }
    state->changed.notify_all();
    // This ends a wait in Open. If it comes before that wait, the next one returns at once.
    curl_multi_wakeup(state->multi);
    state->thread.join();
    state->Close();
    curl_multi_cleanup(state->multi);
}

void MessageLine::Send(std::string message)
{
    {
        const std::lock_guard lock(state->mutex);
        // The oldest message makes room for the new one.
        if (state->messages.size() >= mostWaiting)
            state->messages.pop_front();
        state->messages.push_back(std::move(message));
    }
    state->changed.notify_all();
}
