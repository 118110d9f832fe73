// What our own people do with the profiles of others.
#include "player/MetaProfiles.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"

namespace
{

/// By the numbers of MetaChatUserRole.
constexpr std::int32_t roles[]{0, 5148, 8514, 6307, 4730, 8514};

std::int64_t GetRole(const ServerPlayer& player)
{
    const JsonValue* role = player.profile.TryGet("NGC4826");
    return role ? role->As<std::int64_t>() : 0;
}

MetaUTF8String GetName(const ServerPlayer& player)
{
    const JsonValue* name = player.profile.TryGet("Name");
    return name ? name->As<MetaUTF8String>() : MetaUTF8String();
}

void CheckRole(const ServerMessage& message)
{
    if (GetRole(message.player) == 0)
        throw ServerRefusal("GracefulFail:The player has no right to do that");
}

/// The one whom the message names.
ServerPlayer& Target(ServerMessage& message)
{
    CheckRole(message);
    return message.GetOther(message.u.at(0));
}

std::int64_t& BanOf(ServerPlayer& player, std::int32_t type)
{
    return type == 0 ? player.bannedUntil : player.chatBannedUntil;
}

void SetBan(ServerPlayer& player, std::int32_t type, std::int64_t until)
{
    BanOf(player, type) = until;
    if (type != 0)
        player.profile["ChatBanUntil"] = until;
}

const MessageRegistration ban("BanProfile", [](ServerMessage& message) {
    const std::int64_t now = UnixTimeSeconds(message.server.GetTime());
    SetBan(Target(message), message.i.at(0), now + std::int64_t(message.i.at(1)) * 24 * 3600);
});
const MessageRegistration unban("AdminUnban", [](ServerMessage& message) {
    CheckRole(message);
    for (std::size_t k = 0; k < message.u.size(); ++k)
        SetBan(message.GetOther(message.u[k]), message.i.at(k), 0);
});
const MessageRegistration listBans("AdminRecentBansQ", [](ServerMessage& message) {
    CheckRole(message);
    std::vector<MetaBannedUser> users;
    for (const auto& [id, player] : message.server.GetPlayers().GetAll()) {
        if (player.bannedUntil != 0)
            users.push_back({MetaID(player.publicID), GetName(player), 0});
        if (player.chatBannedUntil != 0)
            users.push_back({MetaID(player.publicID), GetName(player), 1});
    }
    message.ReplyRecord(users);
});

const MessageRegistration listAdmins("AdminGetAdminsQ", [](ServerMessage& message) {
    CheckRole(message);
    std::vector<MetaAdminUser> users;
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        if (GetRole(player) != 0)
            users.push_back({MetaID(player.publicID), GetName(player)});
    message.ReplyRecord(users);
});
const MessageRegistration changeRole("AdminChangePlayerRole", [](ServerMessage& message) {
    Target(message).profile["NGC4826"] = std::span(roles)[static_cast<std::size_t>(message.i.at(0)) % std::size(roles)];
});

const MessageRegistration setRenameBan("AdminRenameBan",
                                       [](ServerMessage& message) { Target(message).profile["RB"] = message.i.at(0) != 0; });
const MessageRegistration setRemoteLog("AdminRemoteLog",
                                       [](ServerMessage& message) { Target(message).profile["RL"] = message.i.at(0) != 0; });
const MessageRegistration replaceName("AdminReplaceProfileName",
                                      [](ServerMessage& message) { Target(message).profile["Name"] = message.s.at(0); });
const MessageRegistration gift("GiftOtherUser", [](ServerMessage& message) { CardRules(message, Target(message)).Give(message.s.at(0)); });

} // namespace
