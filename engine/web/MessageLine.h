// MessageLine.h: a line to a server that only listens, such as one that collects logs.
#pragma once

#include <memory>
#include <string>

/// Messages go out in their order, each with its length before it (RFC 5425), from a thread of its own. The line opens with the first one,
/// and again when the server has closed it. To an address "https://host:port" it is encrypted, and the server's certificate is checked;
/// "http://" sends in the clear.
class MessageLine
{
public:
    explicit MessageLine(std::string address);
    /// What hasn't gone out is lost.
    ~MessageLine();
    MessageLine(const MessageLine&) = delete;
    MessageLine& operator=(const MessageLine&) = delete;

    /// For any thread. While the server can't be reached, the latest messages wait, at most mostWaiting.
    void Send(std::string message);

    static constexpr std::size_t mostWaiting = 10'000;

private:
    struct State;
    std::unique_ptr<State> state;
};
