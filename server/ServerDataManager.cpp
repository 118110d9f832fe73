/*
 * Sends queued requests to the game server one at a time and hands out the replies line by line.
 * EachFrame drives it: SendNext moves the first request into exchange, and Receive takes it out
 * again, to pass the reply to HandleReply or to put the request back at the front and hold the
 * queue. header.n, the number of the next request, and recMsgNonce, that of the last reply, must
 * keep step with the server's count. serverErrorType ties the parts together: handlers read it
 * while Complete runs, and a fatal one makes EachFrame flush the queue instead of sending.
 */
#include "server/ServerDataManager.h"

#include "engine/Json.h"
#include "engine/Time.h"
#include "engine/web/WebRequest.h"
#include "server/BootTweaks.h"
#include "server/MetaResponse.h"
#include "server/MetaUTF8String.h"
#include "server/ServerClock.h"
#include "server/ServerTransport.h"

namespace
{

/// What the server writes for each error.
const std::map<std::string_view, ServerErrorType> errorTypes{
    {"Already logged in", ServerErrorType::MultipleActiveLogIns},
    {"Retry timeout", ServerErrorType::TimeOut},
    {"User cancel", ServerErrorType::UserCancel},
    {"Network error", ServerErrorType::NetworkError},
    {"Forced update", ServerErrorType::ForcedUpdate},
    {"Data update", ServerErrorType::DataUpdate},
    {"Server maintenance", ServerErrorType::ServerMaintenance},
    {"Malformed data", ServerErrorType::MalformedData},
    {"Kicked from cartel", ServerErrorType::KickedFromCartel},
    {"ProfileError4", ServerErrorType::ProfileError4},
    {"ProfileError5", ServerErrorType::ProfileError5},
    {"ProfileError7", ServerErrorType::ProfileError7},
    {"AppStoreError", ServerErrorType::AppStoreError},
    {"Room deleted", ServerErrorType::ChatRoomDeleted},
    {"Profile blocked", ServerErrorType::ProfileBlocked},
    {"Device unsupported", ServerErrorType::DeviceUnsupported},
    {"Server refused", ServerErrorType::ServerRefused},
    {"No connection", ServerErrorType::NoConnection},
    {"Possible portal", ServerErrorType::Portal},
    {"GracefulFail", ServerErrorType::GracefulFail},
    {"BeingAttacked", ServerErrorType::BeingAttacked},
    {"ForceNewProfile", ServerErrorType::ForceNewProfile},
};

/// In seconds. Some lists take the server long.
double GetPatience(std::string_view type)
{
    const bool isLong = type == "AdminRecentBans" || type == "AdminUnban" || type == "AdminGetAdmins";
    return isLong ? 60 : BootTweaks::BootTweakData()->requestTimeout;
}

} // namespace

/// A request on its way.
struct ServerDataManager::Exchange {
    MetaRequest request;
    std::unique_ptr<WebRequest> web;
    // Counts from when the exchange is made, right after Send, so time spent in the queue uses up
    // none of the patience.
    double start = Time::RealtimeSinceStart();
};

void ServerDataManager::AddMessage(const std::string& type, CardMessage message, ResponseHandler handler, LineHandler lineHandler)
{
    requestQueue.emplace_back(type, std::move(message), false, std::move(handler), std::move(lineHandler));
}

void ServerDataManager::AddMessageQuick(const std::string& type, CardMessage message, ResponseHandler handler, LineHandler lineHandler)
{
    requestQueue.emplace_back(type, std::move(message), true, std::move(handler), std::move(lineHandler));
}

bool ServerDataManager::ServerErrorFatal() const
{
    return serverErrorType != ServerErrorType::None && !IsDecline(serverErrorType);
}

void ServerDataManager::SetServerError(ServerErrorType type, std::string message)
{
    serverErrorType = type;
    serverErrorMessage = std::move(message);
    Log::Error(fmt::format("Server Error : {} : {}", reflect::TypeOf<ServerErrorType>()->FindEnumerator(std::int64_t(type))->name,
                           serverErrorMessage));
}

void ServerDataManager::ClearServerError()
{
    serverErrorType = ServerErrorType::None;
    serverErrorMessage.clear();
}

void ServerDataManager::Initialise()
{
    // The request on its way goes back to the front, so that the handlers are called in the order
    // of the requests.
    if (exchange)
        requestQueue.push_front(std::move(std::exchange(exchange, nullptr)->request));
    // Requests that a handler adds meanwhile fail in this loop, too.
    while (!requestQueue.empty())
        FlushNext();
    isHeld = false;
    recMsgNonce.reset();
    probe.RetryConnectivity();
    ClearServerError();
}

void ServerDataManager::SetSender(std::string id, std::string random)
{
    header.p = std::move(id);
    header.k = std::move(random);
}

// After SetMsgNonce(5) the next request is sent as 5, and the next reply that opens with a number
// must have 6.
void ServerDataManager::SetMsgNonce(std::int32_t value)
{
    header.n = value;
    recMsgNonce = value;
}

void ServerDataManager::EachFrame()
{
    // Both the probe and GetPatience read requestTimeout from these tweaks, so nothing may start
    // before they are there.
    if (!BootTweaks::BootTweakData())
        return;
    probe.Update();
    // One request fails per frame. The error stays, so requests added later fail as well.
    if (ServerErrorFatal())
        FlushNext();
    Receive();
    if (SafeToSend())
        SendNext();
}

// Undefined means that the probe has no answer yet, and the queue just waits. Unreachable and
// Wrong do get to SendNext, which holds the queue.
bool ServerDataManager::SafeToSend() const
{
    return !exchange && !isHeld && !requestQueue.empty() && !ServerErrorFatal() && GetConnectivity() != MetaConnectivity::Undefined;
}

void ServerDataManager::SendNext()
{
    // The request hasn't left the queue yet, so it stays the first, and its retry count doesn't
    // change.
    if (GetConnectivity() != MetaConnectivity::OK) {
        Hold(GetConnectivity() == MetaConnectivity::Wrong ? ServerErrorType::Portal : ServerErrorType::NoConnection);
        return;
    }
    constexpr std::int64_t tenthOfASecond = 100;
    // This refers into the queue: type and message must be written out before the request is moved
    // into the Exchange, and pop_front comes last.
    MetaRequest& request = requestQueue.front();
    header.r = request.retry;
    header.t = UnixTimeMilliseconds(ServerClock::GetServerTime()) / tenthOfASecond;
    auto web = ServerTransport::MakeRequest(request.type, WriteRequest(request.message, header));
    web->Send();
    exchange = std::make_shared<Exchange>(std::move(request), std::move(web));
    requestQueue.pop_front();
}

void ServerDataManager::Receive()
{
    if (!exchange)
        return;
    const WebRequest& web = *exchange->web;
    const bool isLate = Time::RealtimeSinceStart() - exchange->start > GetPatience(exchange->request.type);
    // An empty body counts as no reply. Once there is a reply it's used, even if it's late.
    const bool hasReply = web.IsDone() && web.GetError().empty() && !web.GetBody().empty();
    if (!hasReply && !isLate)
        return; // Also after a failure, so that a server in trouble isn't asked all the time.

    // Cleared before any handler runs, so that a handler that calls Initialise can't complete this
    // request a second time. ended keeps alive the WebRequest that web refers to.
    const std::shared_ptr<Exchange> ended = std::exchange(exchange, nullptr);
    std::string problem = web.IsDone() ? web.GetError() : "time-out";
    std::optional<MetaResponse> reply;
    if (hasReply) {
        try {
            // If the body can't be read as a whole, reply stays empty and the request is sent
            // again. A bad line inside a readable reply is fatal instead, see HandleReply.
            reply.emplace(web.GetBody());
        } catch (const std::exception& exception) {
            problem = exception.what();
        }
    }
    if (reply) {
        HandleReply(ended->request, *reply);
    } else {
        Log::Error(fmt::format("[SR] /{} : {}", ended->request.type, problem)); // Not its address, which has the message in it.
        // Only retry changes. header.n stays, so the request comes again under the same number.
        ++ended->request.retry;
        requestQueue.push_front(std::move(ended->request));
        Hold(ServerErrorType::NetworkError);
    }
}

// isHeld is set before the listener is called, as RetryLastRequest and FailLastRequest do nothing
// without it. So the listener may decide at once.
void ServerDataManager::Hold(ServerErrorType type)
{
    isHeld = true;
    if (networkErrorDel)
        networkErrorDel(type);
    else
        RetryLastRequest();
}

void ServerDataManager::RetryLastRequest()
{
    if (!isHeld)
        return;
    isHeld = false;
    // Makes the connectivity Undefined, so that SafeToSend waits for a fresh answer. The probe's
    // pause after failures also spaces out the retries.
    probe.RetryConnectivity();
}

bool ServerDataManager::FailLastRequest()
{
    if (!isHeld || requestQueue.empty())
        return false;
    const MetaRequest request = std::move(requestQueue.front());
    requestQueue.pop_front();
    // UserCancel isn't a decline, so it's fatal: EachFrame then flushes what is left in the queue.
    SetServerError(ServerErrorType::UserCancel, "");
    Complete(request, true);
    return true;
}

void ServerDataManager::FlushNext()
{
    if (requestQueue.empty())
        return;
    const MetaRequest request = std::move(requestQueue.front());
    requestQueue.pop_front();
    // The handler sees Flush as the reason. Afterwards the earlier error returns, unless the
    // handler has set or cleared the error itself.
    const ServerErrorType type = std::exchange(serverErrorType, ServerErrorType::Flush);
    Complete(request, true);
    if (serverErrorType == ServerErrorType::Flush)
        serverErrorType = type;
}

void ServerDataManager::Complete(const MetaRequest& request, bool error)
{
    try {
        if (request.handler)
            request.handler(error);
    } catch (const std::exception&) {
        Log::Exception(request.type); // The numbers of the requests must stay right, whatever the caller does.
    }
}

void ServerDataManager::HandleReply(const MetaRequest& request, const MetaResponse& reply)
{
    // Counted up before the handlers run, so that a number that one of them sets with SetMsgNonce
    // isn't raised by one afterwards.
    const std::int32_t sent = header.n++;
    const std::optional<std::int32_t> received = recMsgNonce;
    bool error = false;
    try {
        // HandleLine is called for the remaining lines even after one has failed; only an
        // exception ends the loop.
        for (const JsonValue& line : reply.data)
            error |= HandleLine(request, line);
    } catch (const std::exception& exception) {
        SetServerError(ServerErrorType::MalformedData, exception.what());
        error = true;
    }
    // The handler may read the rewards and the error during this call. Both a decline and the
    // rewards are cleared after it.
    Complete(request, error);
    rewards.clear();
    if (error)
        return;
    const bool isDeclined = IsDecline(serverErrorType);
    if (isDeclined)
        ClearServerError();
    // A request sent as 7 has made header.n 8. That stays after a counted one, and goes back to 7
    // after a quick or declined one.
    if (isDeclined || request.quick) // The server didn't count the request.
        header.n = sent;
    if (request.quick && !isDeclined) // It counts its own answers, also where it declines, but not those to quick requests.
        recMsgNonce = received;
}

bool ServerDataManager::HandleLine(const MetaRequest& request, const JsonValue& line)
{
    const auto* kind = line["CID"].TryGet<std::int64_t>();
    if (!kind)
        throw JsonError("A line of the reply has no kind.");
    switch (static_cast<MetaMessageResponseID>(*kind)) {
    case MetaMessageResponseID::ResponseFinished:
        return false;
    case MetaMessageResponseID::ResponseError:
        return HandleResponseError(line["Str"].As<MetaUTF8String>().text);
    case MetaMessageResponseID::ResponseGeneric:
        if (request.lineHandler)
            request.lineHandler(line);
        return false;
    case MetaMessageResponseID::ResponseOpen:
        // Before the login there is no number to compare. Later, if the last was 7, this reply
        // must say 8; otherwise the exception makes HandleReply report MalformedData.
        if (recMsgNonce && line["N"] != JsonValue(++*recMsgNonce))
            throw std::runtime_error("The reply belongs to another request.");
        return false;
    case MetaMessageResponseID::ResponseTimeSync:
        probe.RetryTimeSync(ReadRecord<JsonValue>(line)["TimeDiff"].As<std::int32_t>());
        return false;
    case MetaMessageResponseID::ResponseVeryRawRewards:
        // Kept for GetRewards until the request has completed. The line still goes on to
        // otherLines.
        rewards = ReadRecord<MetaVeryRawRewards>(line).friendlyIDs2;
        [[fallthrough]];
    default:
        if (otherLines)
            otherLines(line);
        return false;
    }
}

/// The text is a key, perhaps followed by ":" and a detail.
bool ServerDataManager::HandleResponseError(const std::string& text)
{
    // "Profile blocked:12:99" gives the key "Profile blocked" and the message "12:99". Without a
    // colon the whole text is both key and message.
    const std::size_t end = std::min(text.find(':'), text.size());
    const auto type = errorTypes.find(std::string_view(text).substr(0, end));
    SetServerError(type == errorTypes.end() ? ServerErrorType::ServerRefused : type->second,
                   end == text.size() ? text : text.substr(end + 1));
    if (serverErrorType == ServerErrorType::KickedFromCartel)
        kickedFromCartel->Broadcast("ServerDataManager::kickedFromCartel");
    // For a decline this is false, so the handler is called without an error and finds the reason
    // in GetErrorType().
    return !IsDecline(serverErrorType);
}

#include "server/ServerDataManager.described.h"
