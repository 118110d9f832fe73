/*
 * Sends the questions and orders about cartels. The data of a cartel, its members and its cards
 * come in separate lines: a registered handler stores the record with its frame number in a
 * global, and Ask moves it into the handle when the request succeeds. The other requests use
 * SendRecordRequest or SendRequest and need no such store.
 */
#include "player/CartelRequests.h"

#include "engine/Time.h"
#include "player/ProfileRegistration.h"

using Ids = CardMessage::Ids;
using Listener = RequestHandle::Listener;

namespace
{

/// Cartels come in lines that are for no request. They are kept until the request has heard that it succeeded, which is in the same frame:
/// what is older belongs to another reply.
template<class Record>
struct Received {
    // Nothing has come yet. The record is empty then, too, so there is nothing that could be
    // handed over.
    std::int32_t frame = -1;
    std::optional<Record> record;
};
Global<Received<MetaCartel>> receivedCartel;
Global<Received<std::vector<MetaCartelMember>>> receivedMembers;
Global<Received<std::vector<MetaCard>>> receivedCards;

const ResponseRegistration cartelLine(MetaMessageResponseID::ResponseCartel, [](const JsonValue& line) {
    receivedCartel = {Time::frameCount, line["CartelData"].As<MetaCartel>()};
});
const ResponseRegistration membersLine(MetaMessageResponseID::ResponseCartelMembers, [](const JsonValue& line) {
    receivedMembers = {Time::frameCount, line["Members"].As<std::vector<MetaCartelMember>>()};
});
const ResponseRegistration cardsLine(MetaMessageResponseID::ResponseCartelCards, [](const JsonValue& line) {
    // The cards are read from the line itself, not from a member of it as above, and are stored as
    // Unwrap gives them.
    auto cards = ReadRecord<std::vector<MetaCard>>(line);
    for (MetaCard& card : cards)
        card = card.Unwrap();
    receivedCards = {Time::frameCount, std::move(cards)};
});

// The callback holds the handle, which keeps it alive until the answer. It holds the store by
// reference, so that has to be one of the globals above and never a local variable.
template<class Record>
RecordRequest<Record> Ask(const char* type, const MetaID& cartel, Global<Received<Record>>& received, Listener listener)
{
    const auto handle = std::make_shared<typename RecordRequest<Record>::element_type>(type, std::move(listener));
    const auto take = [handle, &received] {
        // Taking the record also empties the store, so no later request gets the same one.
        Received<Record> last = std::exchange(*received, {});
        // A line of frame 500 is taken by a success in frame 500 and dropped by one in 501. Then
        // returnParam isn't set although the request succeeded, and callers have to expect that.
        if (last.frame == Time::frameCount)
            handle->returnParam = std::move(last.record);
    };
    SendRequest(handle, {.u = Ids{cartel}}, {.succeeded = Bind(take)});
    return handle;
}

} // namespace

RecordRequest<MetaCartel> RequestCartelData(const MetaID& cartel, Listener listener)
{
    return Ask("CartelDataQ", cartel, receivedCartel, std::move(listener));
}

RecordRequest<std::vector<MetaCartelMember>> RequestCartelMembers(const MetaID& cartel, Listener listener)
{
    return Ask("CartelMembers", cartel, receivedMembers, std::move(listener));
}

RecordRequest<std::vector<MetaCard>> RequestCartelCards(const MetaID& cartel, Listener listener)
{
    return Ask("CartelCardsQ", cartel, receivedCards, std::move(listener));
}

RecordRequest<MetaCartelMember> RequestCartelMember(Listener listener)
{
    return SendRecordRequest<MetaCartelMember>("CartelMemberQ", {}, std::move(listener));
}

RecordRequest<MetaCartelMember> RequestCartelMemberUpdate(Listener listener)
{
    return SendRecordRequest<MetaCartelMember>("CartelMemberUpdate", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestCartelMemberOffline(Listener listener)
{
    return SendRequest("CartelMemberOffline", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestCartelUpdateChat(std::vector<MetaID> messages, Listener listener)
{
    return SendRequest("CartelChatGetItems", {.u = std::move(messages)}, std::move(listener));
}

// The text goes through MetaUTF8String::Encode before it is put into the message, so callers pass
// it as plain text.
std::shared_ptr<RequestHandle> RequestCartelMotdPut(std::string_view text, Listener listener)
{
    return SendRequest("CartelMotdPut", {.s = CardMessage::Texts{MetaUTF8String::Encode(text)}}, std::move(listener));
}

// The cards are named by friendly ids, which are texts and so go into .s.
std::shared_ptr<RequestHandle> RequestCartelDonate(std::vector<std::string> friendlyIDs, Listener listener)
{
    return SendRequest("CartelDonate", {.s = std::move(friendlyIDs)}, std::move(listener));
}
