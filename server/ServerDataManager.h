// ServerDataManager.h: the line to the game server. Requests wait in a queue and go out one at a time. Features use SendRequest.
#pragma once

#include <deque>

#include "core/Singletons.h"
#include "server/CardMessage.h"
#include "server/Reply.h"
#include "server/ServerProbe.h"

/// The server counts requests, so that it does nothing twice when an answer was lost and the request comes again. Quick ones change
/// nothing there, and aren't counted.
///
/// A request that doesn't reach the server stays the first in the queue, which then stands still until somebody decides what to do:
/// RetryLastRequest or FailLastRequest. After an error that the server sends, all others fail too, until the next login.
class ServerDataManager : public MonoSingletonAuto<ServerDataManager>
{
    REFLECTED_OBJECT(ServerDataManager)

public:
    using ResponseHandler = Callback<void(bool error)>;
    using LineHandler = Callback<void(const JsonValue& line)>;

    /// The message's type is also the request's name. The line handler gets the lines of the reply that are for the request itself.
    void AddMessage(const std::string& type, CardMessage message, ResponseHandler handler, LineHandler lineHandler = {});
    void AddMessageQuick(const std::string& type, CardMessage message, ResponseHandler handler, LineHandler lineHandler = {});
    /// With the one that is on its way.
    int RequestsInQueue() const { return static_cast<int>(requestQueue.size()) + (exchange != nullptr); }
    MetaConnectivity GetConnectivity() const { return probe.GetConnectivity(); }
    const ProbedClocks& GetClocks() const { return probe.GetClocks(); }

    /// What the server said last, until it is cleared: while a request completes, why it failed.
    ServerErrorType GetErrorType() const { return serverErrorType; }
    const std::string& GetErrorString() const { return serverErrorMessage; }
    /// While a request completes: what the reply rewards the player with.
    const RewardTable& GetRewards() const { return rewards; }
    /// Whether nothing can be sent until the next login.
    bool ServerErrorFatal() const;
    void SetServerError(ServerErrorType type, std::string message);
    void ClearServerError();

    /// Who decides about requests that didn't reach the server. As long as nobody does, they are sent again.
    void RegisterNetworkErrorDel(Callback<void(ServerErrorType type)> listener) { networkErrorDel = std::move(listener); }
    void RetryLastRequest();
    /// False if there is none.
    bool FailLastRequest();

    /// The server has told the player that he isn't in his cartel any more.
    static inline Global<Event<void()>> kickedFromCartel;

    /// Forgets all errors, as each boot does. Requests that have no answer yet fail, so that nobody waits for ever.
    void Initialise();
    /// Who sends requests from now on: a session, or else a profile. The second number is that of the boot.
    void SetSender(std::string id, std::string random);
    /// Opens a session, whose first request gets that number.
    void SetMsgNonce(std::int32_t value);
    /// Gets all lines that are neither for a request nor for this class.
    void RegisterLineHandler(LineHandler handler) { otherLines = std::move(handler); }

    void EachFrame() override;

private:
    struct MetaRequest {
        std::string type;
        CardMessage message;
        bool quick;
        ResponseHandler handler;
        LineHandler lineHandler;
        std::int32_t retry = 0; ///< how often it was sent before
    };
    struct Exchange;

    bool SafeToSend() const;
    void SendNext();
    void FlushNext();
    static void Complete(const MetaRequest& request, bool error);
    void Receive();
    /// Waits for a decision about the first request.
    void Hold(ServerErrorType type);
    void HandleReply(const MetaRequest& request, const struct MetaResponse& reply);
    /// True if the line makes the request fail.
    bool HandleLine(const MetaRequest& request, const JsonValue& line);
    bool HandleResponseError(const std::string& text);

    std::deque<MetaRequest> requestQueue;
    std::shared_ptr<Exchange> exchange; ///< null while nothing is on its way
    bool isHeld = false;                ///< the first request has failed, and somebody must decide
    ServerProbe probe;

    ServerErrorType serverErrorType = ServerErrorType::None;
    std::string serverErrorMessage;
    RewardTable rewards;
    Callback<void(ServerErrorType type)> networkErrorDel;

    CardMessageHeader header{.p = "NewUser"}; ///< of the next request
    std::optional<std::int32_t> recMsgNonce;  ///< of the last reply; nothing before the login
    LineHandler otherLines;
};
