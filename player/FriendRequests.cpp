/*
 * Sends the requests about the player's friends and keeps the list that the server answers with.
 * Who calls gets a handle to wait for, while the list takes another way: a reader, registered by a
 * static object, turns the reply line into a new cashFriendData. Only the request for a link and
 * the one for candidates give their result through what they return.
 */
#include "player/FriendRequests.h"

#include "player/ProfileRegistration.h"

using Ids = CardMessage::Ids;
using Numbers = CardMessage::Numbers;
using Texts = CardMessage::Texts;

namespace
{

const ResponseRegistration friendsLine(MetaMessageResponseID::ResponseCashFriend, [](const JsonValue& line) {
    // A new object each time: whoever still holds the old pointer goes on reading an unchanged
    // list.
    cashFriendData = std::make_shared<const MetaCashFriends>(line["CashFriendData"].As<MetaCashFriends>());
});
const ProfileResetRegistration forget([] { cashFriendData = nullptr; });

} // namespace

std::shared_ptr<RequestHandle> RequestCFInfo()
{
    return SendRequest("CFInfoQ");
}

std::shared_ptr<RequestHandle> RequestCFRequest(const MetaID& player)
{
    return SendRequest("CFRequest", {.u = Ids{player}});
}

std::shared_ptr<RequestHandle> RequestCFAccept(const MetaID& player)
{
    return SendRequest("CFAccept", {.u = Ids{player}});
}

std::shared_ptr<RequestHandle> RequestCFRemove(const MetaID& player)
{
    return SendRequest("CFRemove", {.u = Ids{player}});
}

std::shared_ptr<RequestHandle> RequestCFAction(const MetaID& player)
{
    return SendRequest("CFAction", {.u = Ids{player}});
}

std::shared_ptr<RequestHandle> RequestCFActionAll()
{
    return SendRequest("CFActionAll");
}

std::shared_ptr<RequestHandleOf<std::string>> RequestCFCreateLink()
{
    const auto handle = std::make_shared<RequestHandleOf<std::string>>("CFCreateLinkQ");
    // The lambda holds the handle by value, so that it is still there when the reply comes, even
    // if the caller has dropped his. The code is the first text of the reply.
    SendRequest(handle, {},
                {.line = Bind([handle](const JsonValue& line) { handle->returnParam = line.As<CardMessageResponseGeneric>().s.at(0); })});
    return handle;
}

std::shared_ptr<RequestHandle> RequestCFStoreLink(std::string link)
{
    return SendRequest("CFStoreLink", {.s = Texts{std::move(link)}});
}

std::shared_ptr<RequestHandle> RequestCFUseLink()
{
    return SendRequest("CFUseLink");
}

std::shared_ptr<RequestHandle> RequestDebugCFReset()
{
    return SendRequest("DebugCFReset");
}

RecordRequest<std::vector<MetaFriendCandidate>> RequestFindFriendCandidates(std::int32_t count)
{
    return SendRecordRequest<std::vector<MetaFriendCandidate>>("FindFriendCandidates", {.i = Numbers{count}});
}

#include "player/FriendRequests.described.h"
