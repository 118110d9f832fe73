// Reports, and what our own people do about what stands in the chats.
#include "player/Profile.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/messages/ChatMessages.h"
#include "ui/text/TimeFormats.h"

namespace
{

/// By the numbers of ChatRoom::Kind. The ids begin at that place.
std::string ReadRoomID(const ServerMessage& message, std::size_t place)
{
    switch (message.i.at(0)) {
    case 0:
        // The id is taken as the client wrote it, and CheckIsInRoom lets kind 0 pass without
        // membership. Without the prefix, a private room's id could pass as that of an open one.
        if (!message.u.at(place).Text().starts_with("global."))
            throw Declined("There is no such room");
        return message.u[place].Text();
    case 1:
        return GetCartelRoomID(message.u.at(place).Text());
    case 2: {
        // Two ids, at place and place + 1. Their order doesn't matter, but the format must be the
        // one under which private rooms are stored, or the room isn't found.
        const std::string &first = message.u.at(place).Text(), &second = message.u.at(place + 1).Text();
        return fmt::format("private.{}.{}", std::min(first, second), std::max(first, second));
    }
    default:
        throw Declined("There is no such room");
    }
}

auto FindMessage(std::vector<ServerChatMessage>& messages, const MetaID& id)
{
    // Throws instead of returning end, so callers can dereference or erase the result at once.
    // It's an iterator into the vector passed in and ends with it.
    const auto found = std::ranges::find(messages, id, [](const ServerChatMessage& each) { return each.message.internalID; });
    if (found == messages.end())
        throw Declined("There is no such message");
    return found;
}

/// Whether he could read it.
void CheckIsInRoom(const ServerMessage& message, const std::string& id, const ServerChatRoom& room)
{
    const bool isOpen = message.i[0] == 0;
    // A cartel's room is recognised by its id, made from the cartel that the player is in now, and
    // a private one by its players.
    if (!isOpen && id != GetCartelRoomID(message.player.GetText("CartelUID")) &&
        std::ranges::count(room.players, message.player.publicID) == 0)
        throw Declined("There is no such room");
}

const MessageRegistration report("ReportChatAbuse", [](ServerMessage& message) {
    const CardRules rules(message);
    // The ids are the reported player, his message, and from place 2 on the room; the numbers are
    // the kind of room and the category.
    const std::string id = ReadRoomID(message, 2);
    auto room = message.records.Find<ServerChatRoom>(id);
    if (!room)
        throw Declined("There is no such room");
    CheckIsInRoom(message, id, *room);
    const auto reported = FindMessage(room->messages, message.u.at(1));
    // The named player must have written the message and mustn't be the reporter, and the message
    // must be a typed one. The category is checked as it becomes an index below: with 5
    // categories, 0 to 4 pass.
    if (reported->message.profileID != message.u.at(0) || message.u[0].Text() == message.player.publicID || !reported->message.IsTyped() ||
        message.i.at(1) < 0 || std::cmp_greater_equal(message.i[1], rules.GetConsts().chatAbuseCategories.size()))
        throw Declined("NotAllowed");
    MetaCard& card = message.player.GetCard("miscChatAbuse");
    const DateTime now = message.server.GetTime();
    // The quota is per calendar day, so reports from earlier days are forgotten first. With a
    // quota of 3 and three reports from yesterday, the list becomes empty and today's first one
    // passes.
    std::erase_if(card.timeStamps, [&](const ServerTime& each) { return QuantiseToDay(each.Time()) < QuantiseToDay(now); });
    if (std::cmp_greater_equal(card.timeStamps.size(), rules.GetConsts().chatAbuseDailyQuota))
        throw Declined("Quota");
    card.timeStamps.emplace_back(now);
    // A new id for each report, so that several about the same message stand side by side. The
    // message is copied, and so outlasts its deletion from the room.
    message.records.Get<ServerChatCopy>(MakeServerId()) = {
        .name = rules.GetConsts().chatAbuseCategories[static_cast<std::size_t>(message.i[1])],
        .by = message.player.publicID,
        .messages = {*reported}};
});

const MessageRegistration remove("AdminDeleteChatMessage", [](ServerMessage& message) {
    CheckPermit(message, CardRules(message).GetConsts(), MetaUserPermitIndex::DeleteChatMsg);
    // The room begins at place 1, as the first id is that of the message.
    const std::string id = ReadRoomID(message, 1);
    if (!message.records.Find<ServerChatRoom>(id))
        throw Declined("There is no such room");
    // Get gives the stored room itself, so that erasing takes effect there, while Find above gives
    // a copy.
    auto& messages = message.records.Get<ServerChatRoom>(id).messages;
    messages.erase(FindMessage(messages, message.u.at(0)));
});

const MessageRegistration writeRecruiting("AdminChatPutRecruitRoom", [](ServerMessage& message) {
    const CardRules rules(message);
    CheckPermit(message, rules.GetConsts(), MetaUserPermitIndex::ChatInRecruitRoom);
    const std::string& id = message.u.at(0).Text();
    // Without the prefix, the permit for recruiting would open other rooms than the global ones
    // for writing, too.
    if (!id.starts_with("global.") || !message.records.Find<ServerChatRoom>(id))
        throw ServerRefusal("Room deleted");
    ServerChatRoom& room = message.records.Get<ServerChatRoom>(id);
    room.Add(MakeChatMessage(message, message.player, MetaChatType::NewGlobal,
                             ReadChatLine(message, room, false, rules.GetConsts().chatMaxMessageLength_Zub)));
});

void KeepCopy(ServerMessage& message, const std::string& id)
{
    CheckPermit(message, CardRules(message).GetConsts(), MetaUserPermitIndex::SnapshotChat);
    // The whole room is copied as it is now. Later messages don't reach the copy unless it's kept
    // again under the same name, which replaces it.
    const auto room = message.records.Find<ServerChatRoom>(id);
    if (!room)
        throw Declined("There is no such room");
    const std::string name = MetaUTF8String::Decode(message.s.at(0)).text;
    // By its name, as the message may come twice.
    message.records.Get<ServerChatCopy>(id + "." + name) = {.name = name, .by = message.player.publicID, .messages = room->messages};
}
const MessageRegistration keepGlobal("AdminSnapshotGlobalChatRoomQ",
                                     [](ServerMessage& message) { KeepCopy(message, message.u.at(0).Text()); });
const MessageRegistration keepCartel("AdminSnapshotCartelChatRoomQ",
                                     [](ServerMessage& message) { KeepCopy(message, GetCartelRoomID(message.u.at(0).Text())); });
const MessageRegistration keepPrivate("AdminSnapshotPrivateChatRoomQ", [](ServerMessage& message) {
    // KeepCopy takes a finished id, so the two must be sorted here, as they are when the room is
    // made.
    const std::string &first = message.u.at(0).Text(), &second = message.u.at(1).Text();
    KeepCopy(message, fmt::format("private.{}.{}", std::min(first, second), std::max(first, second)));
});

} // namespace
