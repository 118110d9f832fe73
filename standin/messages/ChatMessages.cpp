// What stands in the chats, and who may write there.
#include <random>

#include "core/Hashes.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "player/ProfileManager.h"
#include "standin/CardContent.h"
#include "standin/DataTimes.h"
#include "standin/StandIn.h"
#include "standin/messages/ChatMessages.h"
#include "standin/players/PlayerLook.h"
#include "standin/players/ServerCartel.h"
#include "tuning/MetaConsts.h"
#include "ui/text/LanguageManager.h"

namespace
{

// A profile without this entry counts as role 0. GetUserRole shows that as an ordinary player,
// while CheckPermit has a mask of its own for it.
std::int64_t GetRole(const ServerPlayer& player)
{
    const JsonValue* role = player.profile.TryGet("NGC4826");
    return role ? role->As<std::int64_t>() : 0;
}

MetaChatUserRole GetUserRole(const ServerPlayer& player)
{
    // Numbers that aren't listed are shown as Player, just as CheckPermit gives them no rights at
    // all.
    switch (GetRole(player)) {
    case 4730:
    case 5148:
        return MetaChatUserRole::ZubMember;
    case 6307:
        return MetaChatUserRole::ChatModerator;
    case 8514:
        return MetaChatUserRole::CustomerSupport;
    default:
        return MetaChatUserRole::Player;
    }
}

// Sets one bit for each numbered crown card whose first time stamp is still ahead: "miscCrown_5"
// gives bit 5, so 32. Cards such as "miscCrown_InviteMe", which StartCooldown stamps, have no
// number after the prefix and set no bit. Numbers from 64 on are left out, because shifting a
// 64-bit value that far is undefined.
std::int64_t GetCrownMask(const ServerMessage& message, const ServerPlayer& player)
{
    constexpr std::string_view crown = "miscCrown_";
    std::uint64_t mask = 0;
    for (const MetaCard& card : player.cards)
        if (card.fID.starts_with(crown) && !card.timeStamps.empty() && card.timeStamps.front().Time() > message.server.GetTime())
            if (const auto number = FromText<std::uint32_t>(std::string_view(card.fID).substr(crown.size())); number && *number < 64)
                mask |= std::uint64_t(1) << *number;
    return static_cast<std::int64_t>(mask);
}

std::int64_t GetTotalXP(const ServerMessage& message, const ServerPlayer& player)
{
    return PlayerLook(player, CardContent(message.server.GetContent() / "data").catalogue).totalXP;
}

std::string ReadText(const std::string& sent)
{
    // Whatever the decoder throws becomes a Declined, so that malformed text ends as an ordinary
    // refusal.
    try {
        return MetaUTF8String::Decode(sent).text;
    } catch (const std::exception&) {
        throw Declined("There is no text");
    }
}

/// Templates with which players tell their cartel of a success. The others are for the server alone.
bool IsSuccess(std::string_view key)
{
    // Only the beginning is compared, so each entry stands for a whole family of keys.
    // ReadChatLine applies this to the first text alone; the rest are its values.
    return std::ranges::any_of(
        std::array<std::string_view, 3>{"TX_CARTELMESSAGE_Brag_", "TX_CARTELMESSAGE_DynamicBrag_", "TX_CARTELMESSAGE_RaidBossDiscovered"},
        [&](std::string_view prefix) { return key.starts_with(prefix); });
}

/// Ids of cards, amounts and levels are short, and have no markup.
bool IsValue(std::string_view text)
{
    constexpr std::size_t maxLength = 64;
    return text.size() <= maxLength && text.find_first_of("<>") == std::string_view::npos;
}

/// Whoever writes that often isn't a player.
void CheckPace(const ServerMessage& message, const ServerChatRoom& room)
{
    constexpr std::ptrdiff_t most = 8;
    constexpr std::chrono::seconds span(10);
    const DateTime now = message.server.GetTime();
    // Counts the player's messages in this room alone, including those the server has written in
    // his name. With 8 of them younger than 10 seconds the next is refused; one exactly 10 seconds
    // old no longer counts.
    if (std::ranges::count_if(room.messages, [&](const ServerChatMessage& each) {
            return each.message.profileID.Text() == message.player.publicID && each.message.timeStamp.Time() > now - span;
        }) >= most)
        throw Declined("TooOften");
}

} // namespace

// ---- Rooms

void ServerChatRoom::Add(MetaChatMessage message, std::optional<ServerTime> visibleTo)
{
    // The list has to stay sorted by time, since AnswerChat takes the last entry for the latest.
    // Messages of the same time keep the order in which they came. A line written while an answer
    // is still to come is placed before that answer.
    const auto place =
        std::ranges::upper_bound(messages, message.timeStamp, {}, [](const ServerChatMessage& each) { return each.message.timeStamp; });
    // Inserted first and trimmed after, so a message older than all others in a full room is
    // itself the one that goes.
    messages.insert(place, {std::move(message), visibleTo});
    if (messages.size() > maxMessages)
        messages.erase(messages.begin());
}

MetaChatMessageAll ServerChatRoom::Tell(const ServerMessage& message, const std::string& knownHash, std::int32_t count,
                                        bool hasRequests) const
{
    const ServerTime now(message.server.GetTime());
    const MetaID player(message.player.publicID);
    MetaChatMessageAll all;
    // A message has to pass four tests: its time has come, join requests are wanted or it is none,
    // it hasn't expired, and it is for all or the player is its writer or a recipient. An answer
    // dated ahead thus stays hidden until its time.
    for (const ServerChatMessage& each : messages)
        if (each.message.timeStamp <= now && (hasRequests || each.message.msgType != MetaChatType::CartelJoinRequest) &&
            (!each.visibleTo || *each.visibleTo > now) &&
            (each.message.recip.empty() || each.message.profileID == player || std::ranges::count(each.message.recip, player) > 0))
            all.messages.push_back(each.message);
    // A negative count becomes 0 and one of 250 becomes 100. The cut comes after the filter, so
    // hidden messages don't use up places.
    const std::size_t most = std::clamp<std::size_t>(static_cast<std::size_t>(std::max(count, 0)), 0, maxMessages);
    if (all.messages.size() > most)
        all.messages.erase(all.messages.begin(), all.messages.end() - static_cast<std::ptrdiff_t>(most));
    // The hash covers just what this player is told, after the cut. It therefore changes when an
    // answer falls due or a message expires, though nobody has written. It has eight hex digits,
    // then the length of the JSON in hex: 255 bytes add "ff".
    const std::string text = ZubJson::ToJson(all.messages, ZubJson::JsonLib::MapperJson);
    all.hash = fmt::format("{:08x}{:x}", static_cast<std::uint32_t>(StringHelper::GetHashCode(text)), text.size());
    return all.hash == knownHash ? MetaChatMessageAll() : all;
}

// Takes name, XP, crowns and rank as they are now, so a stored message keeps showing the sender as
// he was then. Callers that need another time overwrite timeStamp before they add the message,
// because ServerChatRoom::Add sorts by it.
MetaChatMessage MakeChatMessage(const ServerMessage& message, const ServerPlayer& sender, MetaChatType type, std::vector<std::string> texts)
{
    const auto cartel = ServerCartel::Find(message, sender.GetText("CartelUID"));
    MetaChatMessage made{.internalID = MetaID(MakeServerId()),
                         .timeStamp = ServerTime(message.server.GetTime()),
                         .msgType = type,
                         .name = {ReadText(sender.GetText("Name"))},
                         .profileID = MetaID(sender.publicID),
                         .xp = static_cast<std::int32_t>(GetTotalXP(message, sender)),
                         .cb = GetCrownMask(message, sender),
                         .memberFlags = MetaChatMessage::PackFlags(
                             cartel ? cartel->GetMember(sender.publicID).rank : MetaCartelRank::Unknown,
                             static_cast<std::int32_t>(sender.GetAmount("miscLeagueLevel")), GetUserRole(sender), sender.Has("miscSub2"))};
    for (std::string& text : texts)
        made.strs.push_back({std::move(text)});
    // Without a cartel these fields keep their defaults, and the rank above is Unknown.
    if (cartel) {
        made.cartelID = MetaID(cartel->id);
        made.cartelName.text = cartel->name;
        made.cartelIcon = cartel->icon;
    }
    return made;
}

std::string GetCartelRoomID(const std::string& cartel)
{
    return "cartel." + cartel;
}

void TellCartelRoom(ServerMessage& message, const std::string& cartel, const ServerPlayer& player, const char* text)
{
    message.records.Get<ServerChatRoom>(GetCartelRoomID(cartel))
        .Add(MakeChatMessage(message, player, MetaChatType::NewCartel, {text, ReadText(player.GetText("Name"))}));
}

void AskCartelRoom(ServerMessage& message, const std::string& cartel, const std::string& text)
{
    const ServerPlayer& player = message.player;
    // The earlier request goes first, so a player has at most one in each cartel's room, however
    // often he asks.
    RemoveJoinRequests(message, cartel, player.publicID);
    MetaChatMessage request =
        MakeChatMessage(message, player, MetaChatType::CartelJoinRequest,
                        {ReadText(player.GetText("Name")), text, player.publicID, "", ToText(GetTotalXP(message, player))});
    message.records.Get<ServerChatRoom>(GetCartelRoomID(cartel)).Add(std::move(request));
}

void RemoveJoinRequests(ServerMessage& message, const std::string& cartel, const std::string& player)
{
    // Get makes a record where there is none, so Find is asked first; a cartel without a room
    // doesn't get an empty one here.
    if (message.records.Find<ServerChatRoom>(GetCartelRoomID(cartel)))
        std::erase_if(message.records.Get<ServerChatRoom>(GetCartelRoomID(cartel)).messages, [&](const ServerChatMessage& each) {
            return each.message.msgType == MetaChatType::CartelJoinRequest && each.message.SenderID().Text() == player;
        });
}

// ---- Made-up players

ServerChatTexts ServerChatTexts::Read(const ServerMessage& message)
{
    const auto file = message.server.GetContent() / "server/Chat.json";
    // Without the file all lists are empty: new rooms begin without messages, and AnswerChat does
    // nothing.
    return std::filesystem::exists(file) ? ReadWithTimes<ServerChatTexts>(file, message.server.GetTime()) : ServerChatTexts();
}

std::string ServerChatTexts::Translate(const std::string& text, const std::string& language) const
{
    // Looks up the language first and then the whole text. If either is missing, the text comes
    // back unchanged, so callers needn't check.
    const auto* known = translations.TryGet(language);
    const std::string* translated = known ? known->TryGet(text) : nullptr;
    return translated ? *translated : text;
}

std::vector<std::string> ServerChatTexts::Translate(std::vector<std::string> texts, const std::string& language) const
{
    for (std::string& text : texts)
        text = Translate(text, language);
    return texts;
}

std::string GetLanguage(const ServerMessage& message)
{
    const JsonValue* mask = message.player.profile.TryGet("Language");
    const auto file = message.server.GetContent() / "texts/Languages.json";
    if (!mask || !std::filesystem::exists(file))
        return "";
    const auto languages = FromJsonFile<std::vector<LanguageInfo>>(file);
    // The profile holds a bit mask, not an index: a language with maskBitIndex 3 is found by the
    // value 8. A mask with several bits set matches none and gives "".
    const auto found = std::ranges::find(languages, mask->As<std::int64_t>(),
                                         [](const LanguageInfo& each) { return std::int64_t(1) << each.maskBitIndex; });
    return found == languages.end() ? "" : found->languageCodeISO;
}

void AnswerChat(const ServerMessage& message, ServerChatRoom& room, const std::vector<const ServerPlayer*>& players, MetaChatType type,
                const std::vector<std::string>& texts)
{
    const ServerTime now(message.server.GetTime());
    // The last message is the latest, so if it lies ahead, an answer is already on its way.
    // Several lines written within these seconds thus get one answer, not one each.
    const bool isComing = !room.messages.empty() && room.messages.back().message.timeStamp > now;
    if (players.empty() || texts.empty() || isComing)
        return;
    std::minstd_rand random{std::random_device()()};
    const auto pick = [&](const auto& list) { return list[random() % list.size()]; };
    MetaChatMessage answer = MakeChatMessage(message, *pick(players), type, {"TX_CHATMESSAGE_Player", pick(texts)});
    // Between 3000 and 5999 milliseconds from now. Nothing has to wake up for it: the answer is
    // stored at once, and Tell holds it back until then.
    answer.timeStamp = ServerTime(now.Time() + std::chrono::milliseconds(3000 + random() % 3000));
    room.Add(std::move(answer));
}

// ---- What clients may do

std::vector<std::string> ReadChatLine(const ServerMessage& message, const ServerChatRoom& room, bool isCartel, std::int32_t maxLength)
{
    // Ban and pace come before any decoding, so a player who may not write is refused whatever his
    // text is.
    if (message.player.chatBannedUntil > UnixTimeSeconds(message.server.GetTime()))
        throw Declined("Banned");
    CheckPace(message, room);
    std::vector<std::string> texts;
    std::ranges::transform(message.s, std::back_inserter(texts), &ReadText);
    // A typed line is exactly this key and the text. Anything else has to pass as a success
    // message further down.
    if (texts.size() == 2 && texts[0] == "TX_CHATMESSAGE_Player") {
        constexpr std::ptrdiff_t mostLines = 10; // Nobody is to push what others write out of sight.
        const std::size_t length = StringHelper::ConvertToUtf32(texts[1]).size();
        // The length is in code points, not bytes, so "ä" counts as one. The signed limit is
        // compared with cmp_greater, as a plain comparison would turn a negative one into a huge
        // number. Nine line breaks, which make ten lines, still pass.
        if (texts[1].find_first_not_of(" \t\r\n") == std::string::npos || std::cmp_greater(length, maxLength) ||
            std::ranges::count(texts[1], '\n') >= mostLines)
            throw Declined("The text is empty or too long");
        return texts;
    }
    constexpr std::size_t mostTexts = 4;
    // The key has to satisfy IsValue like the values after it, so it too may have 64 bytes at
    // most.
    if (!isCartel || texts.empty() || texts.size() > mostTexts || !IsSuccess(texts[0]) || !std::ranges::all_of(texts, &IsValue))
        throw Declined("Players can't write that");
    return texts;
}

void CheckPermit(const ServerMessage& message, const MetaConsts& consts, MetaUserPermitIndex permit)
{
    const std::int64_t role = GetRole(message.player);
    // Each role has its own mask, and an unknown role gets 0, which permits nothing. The permit is
    // the number of a bit: permit 3 with mask 8 gives 8 >> 3 & 1, so 1, and passes.
    const std::int64_t mask = role == 4730   ? consts.permit4730F
                              : role == 5148 ? consts.permit5148F
                              : role == 6307 ? consts.permit6307F
                              : role == 8514 ? consts.permit8514F
                              : role == 0    ? consts.permit0F
                                             : 0;
    if (!(mask >> static_cast<int>(permit) & 1))
        throw Declined("The player has no right to do that");
}

bool IsOneLine(std::string_view text)
{
    // Bytes of UTF-8 letters beyond ASCII are negative where char is signed. Without the test for
    // >= 0 they would count as control characters, and a name with "é" would be refused.
    return std::ranges::none_of(text, [](char letter) { return (letter >= 0 && letter < ' ') || letter == '\x7F'; });
}

std::int32_t GetMaxLength(const ServerMessage& message, std::int32_t usual, std::int32_t forStaff)
{
    const std::int64_t role = GetRole(message.player);
    // Role 6307 isn't among these and keeps the usual length.
    return role == 4730 || role == 5148 || role == 8514 ? forStaff : usual;
}

#include "standin/messages/ChatMessages.described.h"
