/*
 * Follows a request from the queue to its acknowledgement. SendRequest queues the message with a
 * callback that runs the request's own success step and then completes the handle. Completion
 * records the outcome, ends the waiting and calls the listener; whoever waited then acknowledges
 * the handle, which broadcasts it and turns its state into an Outcome.
 */
#include "server/RequestHandle.h"

#include "engine/Log.h"
#include "server/ServerDataManager.h"

RequestHandle::RequestHandle(std::string id, Listener listener)
    : IDataFileRequest("RH"), requestID(std::move(id)), listener(std::move(listener))
{
    SetWaiting();
}

void RequestHandle::ResponseHandler(bool error)
{
    // These values belong to the last reply, so they are copied before Finish lets anyone read
    // them from the handle.
    if (const auto* server = ServerDataManager::Instance()) {
        responseErrorType = server->GetErrorType();
        responseErrorString = server->GetErrorString();
        rewards = server->GetRewards();
    }
    responseError = error;
    // The order matters: a decline is graceful whatever the error flag says, and a flush is told
    // apart from other errors only if the flag is set.
    responseState = IsDecline(responseErrorType)                  ? ResponseStatus::graceful
                    : !error                                      ? ResponseStatus::success
                    : responseErrorType == ServerErrorType::Flush ? ResponseStatus::flush
                                                                  : ResponseStatus::error;
    Finish();
}

// The state stays unknown, since no reply stands behind this success. Acknowledge still gives
// Done, because it looks only for an error or a decline.
void RequestHandle::Complete()
{
    responseError = false;
    Finish();
}

void RequestHandle::Fail(ServerErrorType type, std::string message)
{
    responseErrorType = type;
    responseErrorString = std::move(message);
    responseError = true;
    responseState = ResponseStatus::error;
    Finish();
}

void RequestHandle::FailWith(const IDataFileRequest& failed)
{
    const auto* request = dynamic_cast<const RequestHandle*>(&failed);
    if (!request) { // Files of the package tell their reasons only to the log.
        Fail(ServerErrorType::MalformedData, failed.ToString());
        return;
    }
    responseErrorType = request->responseErrorType;
    responseErrorString = request->responseErrorString;
    responseError = true;
    // Taking over the state, and not just the error, is what keeps a flush recognisable as one.
    responseState = request->responseState;
    Finish();
}

void RequestHandle::Finish()
{
    // Before the listener, so that it finds the request complete and may acknowledge it.
    ClearWaiting();
    if (listener)
        listener(*this);
}

bool RequestHandle::AckResponse()
{
    if (!ResponseComplete())
        Log::Error("[RH] OMG - ack-ing incomplete request : " + requestID);
    ackedResponse = true;
    if (responseError)
        Log::Error(
            fmt::format("[RH] {} {}", requestID, reflect::TypeOf<ResponseStatus>()->FindEnumerator(std::int64_t(responseState))->name));
    // Sent for successes too, and after ackedResponse is set, so listeners see the request as
    // acknowledged.
    acknowledged->Broadcast("RequestHandle::acknowledged", *this);
    return responseError;
}

Outcome RequestHandle::Acknowledge()
{
    if (AckResponse())
        return Outcome::Failed;
    return ResponseFail() ? Outcome::Declined : Outcome::Done;
}

Task<Reply> Replied(std::shared_ptr<RequestHandle> request)
{
    // Acknowledging must wait for this, as AckResponse logs an error for an incomplete request.
    co_await request;
    const Outcome outcome = request->Acknowledge();
    co_return {outcome, request->ErrorType(), request->ResponseErrorString(), request->Rewards()};
}

std::string RequestHandle::ToString() const
{
    return fmt::format("{} : {} : ACK :{}", IDataFileRequest::ToString(), requestID, ackedResponse ? "True" : "False");
}

std::shared_ptr<RequestHandle> SendRequest(const std::string& type, CardMessage message, RequestHandle::Listener listener,
                                           const ReplyHandling& handling)
{
    auto handle = std::make_shared<RequestHandle>(type, std::move(listener));
    SendRequest(handle, std::move(message), handling);
    return handle;
}

void SendRequest(const std::shared_ptr<RequestHandle>& handle, CardMessage message, const ReplyHandling& handling)
{
    // The callback holds the handle, which thus lives until the reply even if the caller drops it.
    const auto complete = [handle, succeeded = handling.succeeded](bool error) {
        auto& server = *ServerDataManager::Instance();
        try {
            // Runs before ResponseHandler, so that results are in place when waiters wake. It is
            // skipped for a decline, which may come without the error flag.
            if (!error && succeeded && !IsDecline(server.GetErrorType()))
                succeeded();
        } catch (const std::exception& exception) { // As if the game couldn't read the reply.
            server.SetServerError(ServerErrorType::MalformedData, exception.what());
            error = true;
        }
        handle->ResponseHandler(error);
    };
    const std::string& type = handle->RequestID();
    const auto add = type.ends_with('Q') ? &ServerDataManager::AddMessageQuick : &ServerDataManager::AddMessage;
    (ServerDataManager::Instance()->*add)(type, std::move(message), Bind(complete), handling.line);
}
