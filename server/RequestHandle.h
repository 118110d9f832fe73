// RequestHandle.h: a request to the game server that is on its way, to wait for.
//
//     const Reply reply = co_await Replied(RequestProfileRename(name));
//     if (reply.outcome != Outcome::Done)
//         co_return; // It failed, of which the player is told where that is due, or the server declined.
#pragma once

#include "data/DataFileProvider.h"
#include "server/CardMessage.h"
#include "server/Reply.h"

enum class ResponseStatus : std::int32_t {
    unknown = 0, ///< not complete, or complete without the server
    success = 1,
    error = 2,
    graceful = 3, ///< the server declined, which is no error
    flush = 4     ///< never sent, since an earlier request had failed for good: that one has told the player
};

class RequestHandle : public IDataFileRequest, public std::enable_shared_from_this<RequestHandle>
{
public:
    using Listener = Callback<void(RequestHandle& handle)>;

    /// It is waiting from the beginning. The id is the type of the message; the listener is called when the request is complete.
    explicit RequestHandle(std::string id, Listener listener = {});

    /// Completes it with the outcome of the last reply.
    void ResponseHandler(bool error);
    /// Completes it with success, of which the server knows nothing.
    void Complete();
    /// Completes it with an error that is its own: other requests go on.
    void Fail(ServerErrorType type, std::string message);
    /// Completes it with the error of another one on which it depended. If that was flushed, the player isn't told of this one either.
    void FailWith(const IDataFileRequest& failed);
    /// To be given to the queue.
    Callback<void(bool error)> ServerResponseDelegate() { return Bind<&RequestHandle::ResponseHandler>(this); }

    /// To be called once it is complete, by this or by AckResponse.
    Outcome Acknowledge();
    /// True if it failed. What the server has declined counts as no error: who needs to know asks by Acknowledge.
    bool AckResponse() override;
    /// Who shows errors to the player listens to this.
    static inline Global<Event<void(RequestHandle& handle)>> acknowledged;

    const std::string& RequestID() const { return requestID; }
    bool ResponseComplete() const { return !KeepWaiting(); }
    bool ResponseAcked() const { return ackedResponse; }
    ResponseStatus ResponseState() const { return responseState; }
    bool ResponseError() const { return responseError; }
    bool ResponseFail() const { return responseState == ResponseStatus::graceful; } ///< the server declined, which is no error
    ServerErrorType ErrorType() const { return responseErrorType; }
    const std::string& ResponseErrorString() const { return responseErrorString; }
    const RewardTable& Rewards() const { return rewards; }

    /// For the log.
    std::string ToString() const override;

protected:
    std::string_view LogPrefix() const override { return "RH"; }

private:
    void Finish();

    std::string requestID;
    Listener listener;
    ResponseStatus responseState = ResponseStatus::unknown;
    bool responseError = false;
    bool ackedResponse = false;
    ServerErrorType responseErrorType = ServerErrorType::None;
    std::string responseErrorString;
    RewardTable rewards;
};

/// Brings a result, which the request's own lines fill in before it completes.
template<class T>
class RequestHandleOf : public RequestHandle
{
public:
    using RequestHandle::RequestHandle;

    T returnParam{};
};

/// Waits until the request is complete, and acknowledges it.
Task<Reply> Replied(std::shared_ptr<RequestHandle> request);

template<class T>
Task<ReplyOf<T>> Replied(std::shared_ptr<RequestHandleOf<T>> request)
{
    Reply reply = co_await Replied(std::shared_ptr<RequestHandle>(request));
    co_return ReplyOf<T>{std::move(reply), request->returnParam};
}

/// What a request does with its reply, before its handle completes.
struct ReplyHandling {
    Callback<void(const JsonValue& line)> line = {}; ///< for each line of the kind ResponseGeneric; see ReadRecord
    Callback<void()> succeeded = {};
};

/// Queues a request: SendRequest("PurchaseEnergy", {.s = CardMessage::Texts{kind}, .i = CardMessage::Numbers{count}}). Those whose type
/// ends in "Q" are quick: see ServerDataManager.
std::shared_ptr<RequestHandle> SendRequest(const std::string& type, CardMessage message = {}, RequestHandle::Listener listener = {},
                                           const ReplyHandling& handling = {});
void SendRequest(const std::shared_ptr<RequestHandle>& handle, CardMessage message, const ReplyHandling& handling = {});

/// A request for a record, which is its returnParam. That stays empty if the server has none to tell.
template<class Record>
using RecordRequest = std::shared_ptr<RequestHandleOf<std::optional<Record>>>;

template<class Record>
RecordRequest<Record> SendRecordRequest(const std::string& type, CardMessage message = {}, RequestHandle::Listener listener = {})
{
    const auto handle = std::make_shared<RequestHandleOf<std::optional<Record>>>(type, std::move(listener));
    SendRequest(handle, std::move(message),
                {.line = Bind([handle](const JsonValue& line) { handle->returnParam = ReadRecord<std::optional<Record>>(line); })});
    return handle;
}
