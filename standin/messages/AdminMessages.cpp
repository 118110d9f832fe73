// What our own people do with the profiles of others.
#include "engine/NumberText.h"
#include "player/MetaProfiles.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/messages/ChatMessages.h"

namespace
{

/// By the numbers of MetaChatUserRole.
constexpr std::int32_t roles[]{0, 5148, 8514, 6307, 4730, 8514};

// 0 stands for a player without a role, whether the member is missing or was set to 0.
std::int64_t GetRole(const ServerPlayer& player)
{
    const JsonValue* role = player.profile.TryGet("NGC4826");
    return role ? role->As<std::int64_t>() : 0;
}

// Without a name the result is empty, so that the lists below can still show the player by his id.
MetaUTF8String GetName(const ServerPlayer& player)
{
    const JsonValue* name = player.profile.TryGet("Name");
    return name ? name->As<MetaUTF8String>() : MetaUTF8String();
}

using Permit = MetaUserPermitIndex;

// It returns nothing, so it can stop a message only by throwing. Callers have to call it before
// they change anything.
void CheckPermit(const ServerMessage& message, Permit permit)
{
    CheckPermit(message, CardRules(message, message.player).GetConsts(), permit);
}

/// The one whom the message names, if the sender's role allows that.
ServerPlayer& Target(ServerMessage& message, Permit permit)
{
    // The permit comes first, so a sender without it is turned away before the id is even looked
    // up.
    CheckPermit(message, permit);
    return message.GetOther(message.u.at(0));
}

// Type 0 is the ban of the whole profile, and every other number is that of the chat.
std::int64_t& BanOf(ServerPlayer& player, std::int32_t type)
{
    return type == 0 ? player.bannedUntil : player.chatBannedUntil;
}

// Every ban is set and lifted here, with 0 for none, because that of the chat stands in the
// profile as well and both have to agree.
void SetBan(ServerPlayer& player, std::int32_t type, std::int64_t until)
{
    BanOf(player, type) = until;
    if (type != 0)
        player.profile["ChatBanUntil"] = until;
}

const MessageRegistration ban("BanProfile", [](ServerMessage& message) {
    constexpr std::int64_t moderator = 6307;

    const std::int32_t type = message.i.at(0), days = message.i.at(1);
    // Each type of ban needs its own permit, so the type is read before the target.
    ServerPlayer& target = Target(message, type == 0 ? Permit::ProfileBan : Permit::ChatBan);
    // This limit holds for moderators alone: other roles with the permit may also ban those who
    // have a role.
    if (GetRole(message.player) == moderator && GetRole(target) != 0)
        throw Declined("Moderators only ban those who just play");
    // Days are widened before they are multiplied, since from 24856 days on the seconds no longer
    // fit into 32 bits. Two days are 172800 seconds from now.
    SetBan(target, type, UnixTimeSeconds(message.server.GetTime()) + std::int64_t(days) * 24 * 3600);
});
// The type k belongs to the user k. The permit is checked once for all of them, which is why this
// doesn't go through Target.
const MessageRegistration unban("AdminUnban", [](ServerMessage& message) {
    CheckPermit(message, Permit::UnbanUsers);
    for (std::size_t k = 0; k < message.u.size(); ++k)
        SetBan(message.GetOther(message.u[k]), message.i.at(k), 0);
});
const MessageRegistration listBans("AdminRecentBansQ", [](ServerMessage& message) {
    CheckPermit(message, Permit::UnbanUsers);
    std::vector<MetaBannedUser> users;
    // Anything but 0 counts, without a look at the clock. Who is banned in both ways stands in the
    // list twice, with type 0 and with type 1.
    for (const auto& [id, player] : message.server.GetPlayers().GetAll()) {
        if (player.bannedUntil != 0)
            users.push_back({MetaID(player.publicID), GetName(player), 0});
        if (player.chatBannedUntil != 0)
            users.push_back({MetaID(player.publicID), GetName(player), 1});
    }
    message.ReplyRecord(users);
});

const MessageRegistration listAdmins("AdminGetAdminsQ", [](ServerMessage& message) {
    CheckPermit(message, Permit::ShowInternalDetails);
    std::vector<MetaAdminUser> users;
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        if (GetRole(player) != 0)
            users.push_back({MetaID(player.publicID), GetName(player)});
    message.ReplyRecord(users);
});
const MessageRegistration changeRole("AdminChangePlayerRole", [](ServerMessage& message) {
    // The remainder keeps the index inside the table: 7 gives 1 and so 5148. Number 0 takes the
    // role away, as GetRole then returns 0.
    Target(message, Permit::ChangeRole).profile["NGC4826"] = std::span(roles)[static_cast<std::size_t>(message.i.at(0)) % std::size(roles)];
});

// Rename reads this mark, so it stops both messages with which a player changes his name himself.
const MessageRegistration setRenameBan("AdminRenameBan", [](ServerMessage& message) {
    Target(message, Permit::ShowInternalDetails).profile["RB"] = message.i.at(0) != 0;
});
const MessageRegistration setRemoteLog("AdminRemoteLog", [](ServerMessage& message) {
    Target(message, Permit::ShowInternalDetails).profile["RL"] = message.i.at(0) != 0;
});
/// Without a new name the server chooses one.
const MessageRegistration replaceName("AdminReplaceProfileName", [](ServerMessage& message) {
    ServerPlayer& player = Target(message, Permit::RenameProfile);
    const std::string name = MetaUTF8String::Decode(message.s.at(0)).text;
    // An empty name becomes "Player " and the first four characters of his AdminID. The result is
    // encoded again, as names are stored that way.
    player.profile["Name"] = MetaUTF8String::Encode(name.empty() ? "Player " + player.GetText("AdminID").substr(0, 4) : name);
});
/// A number alone is one of diamonds.
const MessageRegistration gift("GiftOtherUser", [](ServerMessage& message) {
    const std::string& reward = message.s.at(0);
    // The rules are made for the target and not for the sender, so the gift lands with him. "50"
    // turns into "commodityHard:50", while a text that is no number is given as it stands.
    CardRules(message, Target(message, Permit::Gift)).Give(FromText<std::int64_t>(reward) ? "commodityHard:" + reward : reward);
});

} // namespace
