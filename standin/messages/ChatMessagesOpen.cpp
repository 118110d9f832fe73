// The rooms in which many write: that for all players of a language, and those of the cartels.
#include "standin/messages/ChatMessages.h"

#include "core/Hashes.h"
#include "frontend/cartels/CartelHelpers.h"
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/StandIn.h"
#include "standin/players/ServerCartel.h"

namespace
{

using Permit = MetaCartelPermitIndex;

// ---- The room for all

constexpr std::string_view globalPrefix = "global.";

// The pointers are borrowed from the server's players and are meant for use within the same
// message.
std::vector<const ServerPlayer*> GetMadeUpPlayers(const ServerMessage& message)
{
    std::vector<const ServerPlayer*> players;
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        if (player.madeUpPace != 0)
            players.push_back(&player);
    return players;
}

/// As others have written there before, in the room's language.
void Begin(const ServerMessage& message, ServerChatRoom& room, const std::string& language)
{
    const ServerChatTexts chat = ServerChatTexts::Read(message);
    for (const ServerChatTexts::Written& written : chat.global) {
        const ServerPlayer* sender = message.server.GetPlayers().FindPublic(written.player);
        // A text whose writer isn't among the players is left out; the others still appear.
        if (!sender)
            continue;
        std::vector<std::string> texts = written.texts;
        // One text alone is something typed, so it gets the key that ReadChatLine also expects and
        // is translated. Several texts are passed on as they are.
        if (texts.size() == 1)
            texts = {"TX_CHATMESSAGE_Player", chat.Translate(texts.front(), language)};
        MetaChatMessage made = MakeChatMessage(message, *sender, written.type, std::move(texts));
        // MakeChatMessage has put in the present time. The written one must replace it before Add,
        // which sorts by it.
        made.timeStamp = written.time;
        room.Add(std::move(made));
    }
}

ServerChatRoom& GetGlobalRoom(ServerMessage& message)
{
    const std::string& id = message.u.at(0).Text();
    // Cartel rooms are records of the same type, so the prefix keeps their ids out of the messages
    // for the global room. Find comes before Get because Get would make a room for an unknown id.
    if (!id.starts_with(globalPrefix) || !message.records.Find<ServerChatRoom>(id))
        throw ServerRefusal("Room deleted");
    return message.records.Get<ServerChatRoom>(id);
}

const MessageRegistration findRoom("ChatFindChatRoom3", [](ServerMessage& message) {
    const std::string& language = message.s.at(0);
    // One to eight letters or hyphens, such as "de" or "pt-BR"; anything else leads to the room
    // "global.en". The cast is needed because isalpha is undefined for negative values.
    const bool isCode = !language.empty() && language.size() <= 8 && std::ranges::all_of(language, [](char letter) {
        return std::isalpha(static_cast<unsigned char>(letter)) || letter == '-';
    });
    const std::string id = std::string(globalPrefix) + (isCode ? language : "en");
    // Only a new room is filled with the prepared texts. Get makes the record even if there are
    // none, so GetGlobalRoom finds it afterwards.
    if (!message.records.Find<ServerChatRoom>(id))
        Begin(message, message.records.Get<ServerChatRoom>(id), language);
    message.Reply({id});
});
const MessageRegistration getGlobal("ChatGetAllQ", [](ServerMessage& message) {
    // The client sends the hash of its last answer and the number of messages it wants. If nothing
    // has changed for it, the reply has no messages.
    message.ReplyRecord(GetGlobalRoom(message).Tell(message, message.s.at(0), message.i.at(0)));
});
const MessageRegistration writeGlobal("ChatPut2", [](ServerMessage& message) {
    // The rules are kept in a variable because consts refers to what they hold and is used further
    // down.
    const CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    // This closes the room for writing only; ChatGetAllQ doesn't look at it.
    if (consts.chatGlobalRoomType != 1)
        throw Declined("Players can't write that");
    ServerChatRoom& room = GetGlobalRoom(message);
    const std::vector<std::string> texts =
        ReadChatLine(message, room, false, GetMaxLength(message, consts.chatMaxMessageLength, consts.chatMaxMessageLength_Zub));
    room.Add(MakeChatMessage(message, message.player, MetaChatType::NewGlobal, texts));
    const ServerChatTexts chat = ServerChatTexts::Read(message);
    // The language comes from the room's id, "global.de" giving "de", and not from the writer's
    // game, since everyone in the room reads the answer.
    AnswerChat(message, room, GetMadeUpPlayers(message), MetaChatType::NewGlobal,
               chat.Translate(chat.answers, message.u[0].Text().substr(globalPrefix.size())));
});

/// Only one each while, of which a card tells.
void StartCooldown(const ServerMessage& message, MetaCard& card, std::int32_t seconds)
{
    const ServerTime now(message.server.GetTime());
    // The first time stamp is the end of the wait. With 3600 seconds from 12:00 the card refuses
    // until 13:00, and at 13:00 exactly it lets the player through again.
    if (!card.timeStamps.empty() && card.timeStamps.front() > now)
        throw Declined("TooOften");
    card.timeStamps = {ServerTime(now.Time() + std::chrono::seconds(seconds))};
}
const MessageRegistration seekCartel("ChatSeekCartel", [](ServerMessage& message) {
    const std::int32_t cooldown = CardRules(message).GetConsts().chatSeekCartelMsgCooldown;
    if (MetaID(message.player.GetText("CartelUID")).Valid())
        throw Declined("AlreadyInCartel");
    // The room is looked up before the card is stamped, so a wrong room id is refused without
    // starting the wait.
    ServerChatRoom& room = GetGlobalRoom(message);
    StartCooldown(message, message.player.GetCard("miscCrown_InviteMe"), cooldown);
    room.Add(MakeChatMessage(message, message.player, MetaChatType::SeekCartel,
                             {"TX_CHATMESSAGE_SeekCartel", std::to_string(message.player.GetAmount("commodityTrophy")), "", "", "0"}));
});
const MessageRegistration recruit("ChatCartelRecruit", [](ServerMessage& message) {
    const std::int32_t cooldown = CardRules(message).GetConsts().chatCartelRecruitMsgCooldown;
    // Taken by reference from the records, unlike in FindOwnCartel, because the card below has to
    // stay with the cartel. The wait is thus shared: after one member's call the others have to
    // wait too.
    ServerCartel& cartel = ServerCartel::Get(message, message.player.GetText("CartelUID"));
    ServerChatRoom& room = GetGlobalRoom(message);
    constexpr const char* card = "miscCrown_ClnRecruit";
    // The card is made at the first call. It has no time stamps yet, so StartCooldown lets it
    // pass.
    if (std::ranges::find(cartel.cards, card, &MetaCard::fID) == cartel.cards.end())
        cartel.cards.push_back({.fID = card, .iID = MetaID(MakeServerId())});
    // Searched anew, because push_back may have moved the cards and made earlier iterators
    // invalid.
    StartCooldown(message, *std::ranges::find(cartel.cards, card, &MetaCard::fID), cooldown);
    room.Add(MakeChatMessage(message, message.player, MetaChatType::CartelRecruit, {"TX_CHATMESSAGE_Recruit", "0"}));
});

// ---- The cartels' rooms

ServerCartel FindOwnCartel(const ServerMessage& message)
{
    // This is a copy for reading. Changes to it don't reach the stored cartel; for those there is
    // ServerCartel::Get, as in ChatCartelRecruit.
    std::optional<ServerCartel> cartel = ServerCartel::Find(message, message.player.GetText("CartelUID"));
    if (!cartel)
        throw Declined("NoSuchCartel");
    return *std::move(cartel);
}

void CheckRank(const ServerMessage& message, const MetaConsts& consts, const ServerCartel& cartel, Permit permit)
{
    // The order has to match the values of MetaCartelRank, since the rank is used as the index.
    const std::array ranks{&consts.cartelLeaderPermit, &consts.cartelCoLeaderPermit, &consts.cartelElderPermit, &consts.cartelMemberPermit};
    const auto rank = static_cast<std::size_t>(cartel.GetMember(message.player.publicID).rank);
    const auto index = static_cast<std::size_t>(permit);
    // The casts turn a negative value into a huge one, so one comparison catches both ends. A rank
    // without a list, or a permit beyond the end of its list, counts as not allowed.
    if (rank >= ranks.size() || index >= ranks[rank]->size() || !(*ranks[rank])[index])
        throw Declined("NotAllowed");
}

const MessageRegistration getCartel("CartelChatGetAllQ", [](ServerMessage& message) {
    const ServerCartel cartel = FindOwnCartel(message);
    // A smaller value is a higher rank, so elders and those above them see who asks to join.
    // CartelActionRequest draws the same line for answering.
    const bool hasRequests = cartel.GetMember(message.player.publicID).rank <= MetaCartelRank::Elder;
    // A copy, or an empty room if there is none yet, so that mere reading makes no record.
    const ServerChatRoom room = message.records.Find<ServerChatRoom>(GetCartelRoomID(cartel.id)).value_or(ServerChatRoom());
    message.ReplyRecord(room.Tell(message, message.s.at(0), message.i.at(0), hasRequests));
});

const MessageRegistration writeCartel("CartelChatPut2", [](ServerMessage& message) {
    const CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    const ServerCartel cartel = FindOwnCartel(message);
    const bool notifies = message.i.at(0) != 0;
    const std::int32_t minutes = message.i.at(1);
    // Writing to chosen members needs a permit of its own; without recipients the line is for the
    // whole cartel.
    if (!message.u.empty())
        CheckRank(message, consts, cartel, Permit::ChatRecipients);
    if (notifies)
        CheckRank(message, consts, cartel, Permit::ChatPushNotif);
    ServerChatRoom& room = message.records.Get<ServerChatRoom>(GetCartelRoomID(cartel.id));
    const std::vector<std::string> texts =
        ReadChatLine(message, room, true, GetMaxLength(message, consts.chatMaxMessageLength, consts.chatMaxMessageLength_Zub));
    MetaChatMessage written = MakeChatMessage(message, message.player, MetaChatType::NewCartel, texts);
    const std::vector<const ServerPlayer*> members = cartel.GetPlayers(message);
    // This has to live until AnswerChat is done, because others holds pointers into it.
    const std::deque<ServerPlayer> residents = cartel.GetResidents();
    // Each recipient has to be a member or a resident of this very cartel, and one stranger
    // refuses the whole line. Somebody named twice is entered once. The room is changed only after
    // all these checks.
    for (const MetaID& recipient : message.u) {
        const auto isHe = [&](const std::string& id) { return id == recipient.Text(); };
        if (std::ranges::none_of(members, isHe, &ServerPlayer::publicID) && std::ranges::none_of(residents, isHe, &ServerPlayer::publicID))
            throw Declined("NotAllowed");
        if (std::ranges::count(written.recip, recipient) == 0)
            written.recip.push_back(recipient);
    }
    constexpr std::int32_t mostMinutes = 60 * 24 * 7;
    // From 0 to 10080 minutes, a week. 0 means that the line doesn't expire.
    if (minutes < 0 || minutes > mostMinutes)
        throw Declined("NotAllowed");
    const ServerTime end(message.server.GetTime() + std::chrono::minutes(minutes));
    // With 90 minutes at 12:00 Tell shows the line until just before 13:30. The entry isn't
    // deleted then; it stays until newer ones push it out.
    room.Add(std::move(written), minutes > 0 ? std::optional(end) : std::nullopt);

    std::vector<const ServerPlayer*> others;
    // Only made-up members and residents may be picked to answer, so nothing is ever written in a
    // real member's name.
    for (const ServerPlayer* member : members)
        if (member->madeUpPace != 0)
            others.push_back(member);
    for (const ServerPlayer& resident : residents)
        others.push_back(&resident);
    const ServerChatTexts chat = ServerChatTexts::Read(message);
    // Here the writer's language decides, as the id of a cartel's room has none. The answer has no
    // recipients and no end, even if the line itself had them.
    AnswerChat(message, room, others, MetaChatType::NewCartel, chat.Translate(chat.answers, GetLanguage(message)));
});

/// He finds the answer in his post box, by which he can join.
const MessageRegistration answerRequest("CartelActionRequest", [](ServerMessage& message) {
    const ServerCartel cartel = FindOwnCartel(message);
    const ServerChatRoom room = message.records.Find<ServerChatRoom>(GetCartelRoomID(cartel.id)).value_or(ServerChatRoom());
    const auto request =
        std::ranges::find(room.messages, message.u.at(0), [](const ServerChatMessage& each) { return each.message.internalID; });
    // The test for the end has to come first, as the others read the message found. An id of some
    // other kind of message is refused like an unknown one.
    if (request == room.messages.end() || request->message.msgType != MetaChatType::CartelJoinRequest ||
        cartel.GetMember(message.player.publicID).rank > MetaCartelRank::Elder)
        throw Declined("NotAllowed");
    const std::string player = request->message.SenderID().Text();
    const bool isAccepted = message.i.at(0) != 0;
    // Whether he is accepted or not, the request goes from the room and from the records, so it
    // can't be answered twice. The room above is a copy, so this doesn't touch what request points
    // to.
    RemoveJoinRequests(message, cartel.id, player);
    message.records.Remove<ServerCartelRequest>(player);
    // Nobody is entered into the cartel here; both answers are only posts with the cartel's name,
    // its id and who has answered.
    SendPost(message, player,
             {.msgType = isAccepted ? MetaMessageType::MsgTypeCartelJoinAccept : MetaMessageType::MsgTypeCartelJoinDeny,
              .strs = {{cartel.name}, {cartel.id}, {message.player.publicID}}});
});

const MessageRegistration inviteSeeker("CartelInviteMember2", [](ServerMessage& message) {
    const ServerCartel cartel = FindOwnCartel(message);
    // The right to invite is checked before anything is sent. The post has the same three texts as
    // an answer to a request.
    CheckRank(message, CardRules(message).GetConsts(), cartel, Permit::Invite);
    SendPost(message, message.u.at(0).Text(),
             {.msgType = MetaMessageType::MsgTypeCartelInvite, .strs = {{cartel.name}, {cartel.id}, {message.player.publicID}}});
});

// ---- Translations

const MessageRegistration translate("TranslateQ", [](ServerMessage& message) {
    const ServerChatTexts texts = ServerChatTexts::Read(message);
    const std::string language = MetaUTF8String::Decode(message.s.at(0)).text;
    const auto* known = texts.translations.TryGet(language);
    // Language and text arrive encoded, while the table has plain text, so both are decoded before
    // the lookup.
    const std::string* translated = known ? known->TryGet(MetaUTF8String::Decode(message.s.at(1)).text) : nullptr;
    // Unlike ServerChatTexts::Translate, which falls back to the original, this tells the client
    // that there is none.
    if (!translated)
        throw Declined("There is no translation");
    // The number and the language go back just as they came; only the translation is encoded anew.
    message.ReplyRecord(JsonValue(
        JsonValue::Members{{"Hash", message.i.at(0)}, {"TransLang", message.s[0]}, {"Text", MetaUTF8String::Encode(*translated)}}));
});

} // namespace
