// What players change of their own profiles, and what they see of others.
#include <numeric>

#include "player/MetaProfiles.h"
#include "player/PlayerNames.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/messages/ChatMessages.h"
#include "standin/messages/PlayerEvents.h"
#include "standin/players/ServerCartel.h"

namespace
{

// GenerateCode adds this to the Unix time, and FindByCode compares the sum with the same clock, so
// a code works for one day.
constexpr std::int64_t codeLifetime = 24 * 3600; ///< in seconds

// Both rename messages end up here, after their own checks. It throws before it writes anything,
// so a refused name leaves the profile as it was.
void Rename(ServerMessage& message, const MetaConsts& consts)
{
    const std::string name = MetaUTF8String::Decode(message.s.at(0)).text;
    // In UTF-8 each byte of the form 10xxxxxx continues a character and isn't counted. "é" has the
    // bytes C3 A9: only C3 counts, so the length is 1.
    const auto length = std::ranges::count_if(name, [](char byte) { return (byte & 0xC0) != 0x80; }); // In code points.
    constexpr std::int32_t usualMax = 100;
    // A limit of 0 or less in the constants counts as not set, and then 100 applies.
    if (!ValidatePlayerName(name) || !IsOneLine(name) || length > (consts.playerMaxNameLength > 0 ? consts.playerMaxNameLength : usualMax))
        throw Declined("This can't be a name");
    // AdminRenameBan sets "RB". A profile without it may be renamed.
    if (const JsonValue* isBanned = message.player.profile.TryGet("RB"); isBanned && isBanned->As<bool>())
        throw Declined("The player may not change his name");
    // The text is stored encoded, as it came, and not the decoded one that was checked, because
    // whoever reads "Name" decodes it.
    message.player.profile["Name"] = message.s[0];
    // From now on ProfileRename is declined as long as the constants name a cost.
    message.player.hasNamed = true;
}

/// What his game has noted, whom he has muted, and how often he has complained.
constexpr std::array<std::string_view, 3> privateCards{"miscClientData", "miscChatMute", "miscChatAbuse"};

/// What everybody may see of a player.
JsonValue Peek(const ServerMessage& message, const ServerPlayer& player)
{
    JsonValue::Members peek;
    // Without a cartel that can be found, these four members are missing from the reply
    // altogether, rather than being empty.
    if (const std::optional<ServerCartel> cartel = ServerCartel::Find(message, player.GetText("CartelUID"))) {
        peek["CartelUID"] = cartel->id;
        peek["CartelName"] = MetaUTF8String::Encode(cartel->name);
        peek["Icon"] = cartel->icon;
        peek["Rank"] = static_cast<int>(cartel->GetMember(player.publicID).rank);
    }
    // What the profile lacks is left out. The admin messages write "NGC4826", "RL" and "RB".
    for (const char* member : {"InviteID", "Name", "Language", "NGC4826", "RL", "RB", "Specere"})
        if (const JsonValue* value = player.profile.TryGet(member))
            peek[member] = *value;
    // Cards leave the server only through this filter when others look: a new card with private
    // content has to be added to privateCards.
    JsonValue::List cards;
    for (const MetaCard& card : player.cards)
        if (std::ranges::count(privateCards, card.fID) == 0)
            cards.push_back(WrapCard(card));
    peek["Cards"] = std::move(cards);
    return peek;
}

/// The player who has made that code for another device.
const ServerPlayer& FindByCode(const ServerMessage& message)
{
    const std::string& code = message.s.at(0);
    // An empty code finds nobody, whatever the players hold. The code has to end later than now,
    // so in the very second of its end it is refused already.
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        if (!code.empty() && player.transferCode == code && player.transferCodeEnd > UnixTimeSeconds(message.server.GetTime()))
            return player;
    throw Declined("The code isn't valid");
}

// The text k goes to places[k]. Both messages for client data come here, and at(k) throws if there
// are fewer texts than places.
void SetClientTexts(ServerMessage& message, const CardMessage::Numbers& places)
{
    std::vector<std::string>& texts = message.player.GetCard("miscClientData").genericStringA;
    for (std::size_t k = 0; k < places.size(); ++k) {
        // A negative place becomes a huge number by this cast, so the one comparison below refuses
        // it as well as 100 and more.
        const auto place = static_cast<std::size_t>(places[k]);
        if (place >= 100)
            throw std::out_of_range("There is no such place for a text.");
        // The list only grows, and texts at other places stay. With two texts so far, place 5
        // makes it six long, with empty ones at 2 to 4.
        texts.resize(std::max(texts.size(), place + 1));
        texts[place] = message.s.at(k);
    }
    constexpr std::size_t maxSize = 262'144;
    // The sum covers all that the card holds now, not only what this message brought, and counts
    // bytes, not characters.
    if (std::accumulate(texts.begin(), texts.end(), std::size_t(0), [](std::size_t sum, const auto& each) { return sum + each.size(); }) >
        maxSize)
        throw Declined(fmt::format("All texts of a player together have at most {} bytes", maxSize));
}

// The first name is free, and so are later ones if the constants name no cost. Otherwise the game
// has to send ProfileRenameCost.
const MessageRegistration rename("ProfileRename", [](ServerMessage& message) {
    const CardRules rules(message);
    if (message.player.hasNamed && !rules.GetConsts().renameCost.empty())
        throw Declined("Only the first name is free");
    Rename(message, rules.GetConsts());
});
// The order matters: first the waiting time, then the name, then the payment. Rename throws on a
// bad name, so nobody pays for one that he doesn't get.
const MessageRegistration renameForACost("ProfileRenameCost", [](ServerMessage& message) {
    CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    const DateTime now = message.server.GetTime();
    const JsonValue* coolDown = message.player.profile.TryGet("RenameCool");
    if (coolDown && coolDown->As<ServerTime>().Time() > now)
        throw Declined("It is too early for another name");
    Rename(message, consts);
    if (!consts.renameCost.empty())
        rules.Pay(consts.renameCost.front());
    // The wait is stored as the time when it ends. With 0 minutes that is now, and the comparison
    // above then lets the next change through at once.
    ServerTime(now + std::chrono::minutes(consts.renameCoolDownMins)).ToJson(message.player.profile["RenameCool"]);
});

// The text is parsed as JSON and not stored as plain text, so a language has to come with its
// quotation marks.
const MessageRegistration changeLanguage("ProfileLanguageChange", [](ServerMessage& message) {
    message.player.profile["Language"] = JsonValue::Parse(message.s.at(0));
});
const MessageRegistration setNotAvailable("ProfileNotAvailable",
                                          [](ServerMessage& message) { message.player.profile["NotAvailable"] = message.i.at(0) != 0; });
const MessageRegistration registerNotifications("RegisterNotificationsFB", [](ServerMessage& message) {
    message.player.profile["PushFBaseID"] = message.s.at(0);
    message.player.profile["PushNotifs"] = message.i.at(0);
    message.player.profile["UtcOffset"] = message.i.at(1);
});

const MessageRegistration setClientData2("SetClientData2", [](ServerMessage& message) { SetClientTexts(message, message.i); });
// This message names no places, so its texts fill them from the start: three texts go to 0, 1 and
// 2, and those further on stay.
const MessageRegistration setClientData("SetClientData", [](ServerMessage& message) {
    CardMessage::Numbers places(message.s.size());
    std::iota(places.begin(), places.end(), 0);
    SetClientTexts(message, places);
});

// No reply is built here: whoever is registered for CameIn does his part first, and the flag
// leaves the telling to the server.
const MessageRegistration getCards("GetCards", [](ServerMessage& message) {
    PlayerEventRegistration::TellAll(PlayerEvent::CameIn, message);
    message.tellsAll = true;
});
const MessageRegistration peekProfile("ProfilePeek", [](ServerMessage& message) {
    // Residents of cartels are looked for first, and only if none has that id is it taken for
    // another player's. A missing id throws here, so u[0] below needs no check.
    const std::optional<ServerPlayer> resident = ServerCartel::FindResident(message, message.u.at(0).Text());
    message.ReplyRecord(Peek(message, resident ? *resident : message.GetOther(message.u[0])));
});

const MessageRegistration redeemInvite("RedeemInvite", [](ServerMessage& message) {
    ServerPlayer& player = message.player;
    const auto& players = message.server.GetPlayers().GetAll();
    // His own invitation doesn't count: the keys of the players are their ids, and the entry with
    // his is passed over.
    const bool isKnown = std::ranges::any_of(
        players, [&](const auto& entry) { return entry.first != player.id && entry.second.GetText("InviteID") == message.s.at(0); });
    if (!isKnown || !player.GetText("InviterID").empty())
        throw Declined("The invitation isn't valid");
    // This is also the mark that he has redeemed one: the check above declines any further
    // invitation as soon as it is there.
    player.profile["InviterID"] = message.s[0];
    player.profile["InviteUsed"] = true; // The reward is the same as that for who has come by a link.
    CardRules rules(message);
    for (const std::string& reward : rules.GetConsts().rewardForRedeem)
        rules.Give(reward);
});

const MessageRegistration generateCode("GenerateCode", [](ServerMessage& message) {
    ServerPlayer& player = message.player;
    // A player has one code at a time, so a new one makes the one before it useless.
    player.transferCode = MakeServerId().substr(0, 8);
    player.transferCodeEnd = UnixTimeSeconds(message.server.GetTime()) + codeLifetime;
    message.ReplyRecord(MetaTransferCode{player.transferCode, ServerTime::FromSeconds(player.transferCodeEnd)});
});
// It shows whose profile a code leads to and changes nothing, so the same code still works for
// TransferProfile.
const MessageRegistration verifyCode("VerifyCode", [](ServerMessage& message) { message.ReplyRecord(Peek(message, FindByCode(message))); });
/// Both players change places, so that nothing is lost, and friends find each where he is now. Only how their games log in stays with
/// these.
const MessageRegistration transferProfile("TransferProfile", [](ServerMessage& message) {
    // FindByCode gives a player who can't be changed, so GetOther fetches the same one again by
    // his public id.
    ServerPlayer& other = message.GetOther(MetaID(FindByCode(message).publicID));
    // Everything is swapped first, and then what belongs to the log-in is swapped back. The ids
    // are also the keys of all players, so without that the entries would no longer fit their
    // keys.
    std::swap(other, message.player);
    for (std::string ServerPlayer::* own : {&ServerPlayer::id, &ServerPlayer::secret, &ServerPlayer::session, &ServerPlayer::account,
                                            &ServerPlayer::hotTweak, &ServerPlayer::lastRequest, &ServerPlayer::lastReply})
        std::swap(other.*own, message.player.*own);
    // These stay with the log-in too. They stand apart because the loop above takes only members
    // that are a std::string.
    std::swap(other.asTold, message.player.asTold);
    std::swap(other.lastNumber, message.player.lastNumber);
    // After the swap the sender has the profile that made the code, so code and end are read from
    // him. The code is taken from the profile as it goes into the reply.
    const ServerTime end = ServerTime::FromSeconds(message.player.transferCodeEnd);
    message.ReplyRecord(MetaTransferCode{std::exchange(message.player.transferCode, ""), end});
});

} // namespace
