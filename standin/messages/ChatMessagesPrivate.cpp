// Private rooms, and whom a player doesn't want to hear.
#include "core/Hashes.h"
#include "player/Profile.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/messages/ChatMessages.h"

namespace
{

// Keeps the conversations of two players and the lists of whom they have muted. The messages stand
// in one room record shared by both, under an id made from their two public ids, while a list per
// player names the rooms that he sees. Both ways of writing end in Write, which checks consent and
// mutes, adds the message and then puts the room on both lists. Asking for the rooms goes through
// Greet first, so that a greeting can stand among them, and then describes the listed rooms from
// the asker's side.
std::string GetRoomID(const std::string& first, const std::string& second)
{
    // Sorting gives both players the same id: "b" writing to "a" and "a" writing to "b" both get
    // private.a.b.
    return fmt::format("private.{}.{}", std::min(first, second), std::max(first, second));
}

PrivateChatStatus GetStatus(const ServerPlayer& player)
{
    // Without the entry the player counts as opted in.
    const JsonValue* status = player.profile.TryGet("PMStatus");
    return status ? static_cast<PrivateChatStatus>(status->As<std::int64_t>()) : PrivateChatStatus::OptIn;
}

bool HasMuted(const ServerPlayer& player, const std::string& other)
{
    // The muted ids stand in genericStringA; whoever has no such card has muted nobody.
    const auto card = std::ranges::find(player.cards, "miscChatMute", &MetaCard::fID);
    return card != player.cards.end() && std::ranges::count(card->genericStringA, other) > 0;
}

void List(ServerMessage& message, const std::string& player, const std::string& room)
{
    // A room that is listed already keeps its place, so further messages add no duplicates.
    auto& list = message.records.Get<ServerChatList>(player).rooms;
    if (std::ranges::count(list, room) == 0)
        list.push_back(room);
}

/// The other one of a room in which the sender is.
const ServerPlayer* FindOther(const ServerMessage& message, const ServerChatRoom& room)
{
    const auto other = std::ranges::find_if(room.players, [&](const std::string& each) { return each != message.player.publicID; });
    return other == room.players.end() ? nullptr : message.server.GetPlayers().FindPublic(*other);
}

/// The first two ids of the message name the room.
ServerChatRoom& GetRoom(ServerMessage& message)
{
    const std::string id = GetRoomID(message.u.at(0).Text(), message.u.at(1).Text());
    // Find comes before Get, so that an unknown id is refused here. A stranger to the room gets
    // the same refusal as for a missing one.
    const auto room = message.records.Find<ServerChatRoom>(id);
    if (!room || std::ranges::count(room->players, message.player.publicID) == 0)
        throw Declined("There is no such room");
    return message.records.Get<ServerChatRoom>(id);
}

void Write(ServerMessage& message, const std::string& player)
{
    const ServerPlayer* other = message.server.GetPlayers().FindPublic(player);
    if (!other || player == message.player.publicID)
        throw Declined("There is no such player");
    // The two sides are judged differently: the receiver must have opted in, while a sender is
    // refused just for OptOut, so one with ApproveFirst can still write. Of the mutes, the
    // receiver's count here.
    if (GetStatus(*other) != PrivateChatStatus::OptIn || GetStatus(message.player) == PrivateChatStatus::OptOut ||
        HasMuted(*other, message.player.publicID))
        throw Declined("PMOptedOut");
    const CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    const std::string id = GetRoomID(player, message.player.publicID);
    ServerChatRoom& room = message.records.Get<ServerChatRoom>(id);
    const std::vector<std::string> texts =
        ReadChatLine(message, room, false, GetMaxLength(message, consts.chatPMMaxMessageLength, consts.chatPMMaxMessageLength_Zub));
    // Empty at the first message. Describe takes the first id as the owner, so the order matters:
    // here it's whoever writes first.
    if (room.players.empty())
        room.players = {message.player.publicID, player};
    room.Add(MakeChatMessage(message, message.player, MetaChatType::NewGlobal, texts));
    // A made-up player has his answer arranged here, after the message that it answers has been
    // added.
    if (other->madeUpPace != 0) {
        const ServerChatTexts chat = ServerChatTexts::Read(message);
        AnswerChat(message, room, {other}, MetaChatType::NewGlobal, chat.Translate(chat.privateAnswers, GetLanguage(message)));
    }
    List(message, message.player.publicID, id);
    List(message, player, id);
}

/// So that a player without others has a private room, too.
void Greet(ServerMessage& message)
{
    if (message.records.Find<ServerChatList>(message.player.publicID).value_or(ServerChatList()).hasBegun)
        return;
    // Set before looking for the greeting, so that a missing sender or text isn't looked up again
    // at later requests.
    message.records.Get<ServerChatList>(message.player.publicID).hasBegun = true;
    const ServerChatTexts chat = ServerChatTexts::Read(message);
    const ServerChatTexts::Written& greeting = chat.greeting;
    const ServerPlayer* sender = message.server.GetPlayers().FindPublic(greeting.player);
    if (!sender || greeting.texts.empty())
        return;
    const std::string id = GetRoomID(sender->publicID, message.player.publicID);
    ServerChatRoom& room = message.records.Get<ServerChatRoom>(id);
    // The greeter stands first and so counts as the owner.
    room.players = {sender->publicID, message.player.publicID};
    MetaChatMessage written = MakeChatMessage(message, *sender, MetaChatType::NewGlobal,
                                              {"TX_CHATMESSAGE_Player", chat.Translate(greeting.texts.front(), GetLanguage(message))});
    constexpr std::chrono::minutes delay(3);
    // Three minutes ahead of the server's clock: asked at 12:00, the greeting bears 12:03.
    written.timeStamp = ServerTime(message.server.GetTime() + delay);
    room.Add(std::move(written));
    // Just the player's own list gets the room; the greeter's stays as it is.
    List(message, message.player.publicID, id);
}

/// As the sender sees it. Nothing if nobody has written there yet.
std::optional<MetaPrivateChatRoom> Describe(const ServerMessage& message, const std::string& id)
{
    const auto room = message.records.Find<ServerChatRoom>(id);
    const ServerPlayer* other = room ? FindOther(message, *room) : nullptr;
    if (!other)
        return std::nullopt;
    const std::vector<MetaChatMessage> messages = room->Tell(message, "", ServerChatRoom::maxMessages).messages;
    if (messages.empty())
        return std::nullopt;
    const MetaChatMessage& last = messages.back();
    // A message without text, made just to read from it how the other player is shown in chats,
    // such as his name, league and cartel.
    const MetaChatMessage look = MakeChatMessage(message, *other, MetaChatType::NewGlobal, {});
    // The text is cut after the first \x1F: with it at position 3, the rest begins at 4. Without
    // one, find gives npos, and adding 1 wraps to 0, so the whole text stays. A room counts as
    // unread while its last message is the other's. Both ids must stand in the room, or at(1)
    // throws.
    return MetaPrivateChatRoom{.timeStamp = last.timeStamp,
                               .name = look.name,
                               .lastMessage = {last.Text(1).substr(last.Text(1).find('\x1F') + 1)},
                               .lastSender = last.profileID,
                               .otherID = look.profileID,
                               .xp = look.xp,
                               .cb = look.cb,
                               .league = look.League(),
                               .cartelID = look.cartelID,
                               .cartelName = look.cartelName,
                               .cartelIcon = look.cartelIcon,
                               .uids = {MetaID(room->players.at(0)), MetaID(room->players.at(1))},
                               .owner = room->players[0] == message.player.publicID,
                               .unread = last.profileID.Text() != message.player.publicID};
}

const MessageRegistration writeToPlayer("PrivateChatDirectPM", [](ServerMessage& message) { Write(message, message.u.at(0).Text()); });
// GetRoom makes sure that the sender belongs to the room. Write then does its own checks again, so
// that a mute or an opt-out also stops messages in a room that exists already.
const MessageRegistration writeToRoom("PrivateChatPutMsg", [](ServerMessage& message) {
    const ServerPlayer* other = FindOther(message, GetRoom(message));
    Write(message, other ? other->publicID : "");
});
const MessageRegistration getRooms("PrivateChatGetRoomsQ", [](ServerMessage& message) {
    // Must come before the list is read, or the greeting's room would be absent from this answer.
    Greet(message);
    MetaPrivateChatRoomResp answer;
    for (const std::string& id : message.records.Find<ServerChatList>(message.player.publicID).value_or(ServerChatList()).rooms)
        if (auto room = Describe(message, id))
            answer.rooms.push_back(*std::move(room));
    std::ranges::stable_sort(answer.rooms, std::ranges::greater(), &MetaPrivateChatRoom::timeStamp);
    // Cut after sorting, so that the newest rooms remain. A negative limit counts as 0, and the
    // min keeps resize from adding empty rooms.
    answer.rooms.resize(std::min(answer.rooms.size(), static_cast<std::size_t>(std::max(message.i.at(0), 0))));
    const std::string text = ZubJson::ToJson(answer.rooms, ZubJson::JsonLib::MapperJson);
    // This is no time but a hash of the rooms as they stand after sorting and cutting. If the
    // message brings the same one in s[0], nothing has changed and the rooms are left out. Reading
    // the hash as unsigned and adding 1 gives 1 to 4294967296, so it's never 0: a hash of -1
    // becomes 4294967296.
    answer.timeStamp = std::to_string(1 + static_cast<std::int64_t>(static_cast<std::uint32_t>(StringHelper::GetHashCode(text))));
    if (answer.timeStamp == message.s.at(0))
        answer.rooms.clear();
    message.ReplyRecord(answer);
});
const MessageRegistration getMessages("PrivateChatGetAllMsgQ", [](ServerMessage& message) {
    message.ReplyRecord(GetRoom(message).Tell(message, message.s.at(0), message.i.at(1)));
});
/// The other one keeps it. If he writes again, it's there again.
const MessageRegistration leave("PrivateChatLeave", [](ServerMessage& message) {
    // Called for its check alone: it throws if the sender isn't in the room.
    GetRoom(message);
    std::erase(message.records.Get<ServerChatList>(message.player.publicID).rooms,
               GetRoomID(message.u.at(0).Text(), message.u.at(1).Text()));
    message.Reply({});
});
const MessageRegistration setStatus("PrivateChatSetPMStatus", [](ServerMessage& message) {
    const std::int32_t status = message.i.at(0);
    // GetStatus casts whatever is stored, so numbers outside the enumeration have to stop here.
    if (status < 0 || status > static_cast<std::int32_t>(PrivateChatStatus::ApproveFirst))
        throw Declined("There is no such choice");
    message.player.profile["PMStatus"] = status;
});

/// The first ids are those to mute, with their names, and the others those to unmute.
const MessageRegistration updateMutes("ChatUpdateMutes", [](ServerMessage& message) {
    const std::int32_t most = CardRules(message).GetConsts().chatMaxMuteUsers;
    // A negative count wraps to a huge number here, but the next line refuses it by i[0] before
    // it's used.
    const auto added = static_cast<std::size_t>(message.i.at(0));
    if (message.i[0] < 0 || added > message.u.size() || added != message.s.size())
        throw Declined("Each needs a name");
    MetaCard& card = message.player.GetCard("miscChatMute");
    for (std::size_t i = 0; i < message.u.size(); ++i) {
        const std::string& id = message.u[i].Text();
        const auto known = std::ranges::find(card.genericStringA, id);
        // genericStringA holds the ids and genericStringA2 the names at the same index, so both
        // lose their entry together; the name goes first, as erasing the id invalidates known. An
        // id to be muted is removed as well and added again below, which avoids duplicates and
        // renews its name. With a and b muted, an update that mutes c and unmutes a leaves b and
        // c.
        if (known != card.genericStringA.end()) {
            card.genericStringA2.erase(card.genericStringA2.begin() + (known - card.genericStringA.begin()));
            card.genericStringA.erase(known);
        }
        if (i >= added)
            continue;
        // Ids to unmute don't get here, so they need neither this check nor a name.
        message.CheckPlayer(id);
        MetaUTF8String::Decode(message.s[i]); // Others couldn't read it either.
        card.genericStringA.push_back(id);
        card.genericStringA2.push_back(message.s[i]);
    }
    // Counted after the unmuting, so that at the limit one player can be exchanged for another in
    // a single message.
    if (std::cmp_greater(card.genericStringA.size(), most))
        throw Declined("TooMany");
    ++card.genericI;
});

} // namespace
