/*
 * Puts together what others see of a player from his amounts, his look and his cartel; his team,
 * state and time are left to MatchRules::Join.
 */
#include "standin/matches/MatchSeats.h"

#include "standin/MessageRegistration.h"
#include "standin/players/PlayerLook.h"
#include "standin/players/ServerCartel.h"

MetaPvPProfile DescribeSeat(const ServerMessage& message, const ServerPlayer& player, const CardCatalogue& catalogue)
{
    const PlayerLook look(player, catalogue);
    // Without a cartel that can be found he gets a blank one, so its name and icon can be read
    // below.
    const ServerCartel cartel = ServerCartel::Find(message, player.GetText("CartelUID")).value_or(ServerCartel());
    return {.profileID = MetaID(player.publicID),
            .trophy = static_cast<std::int32_t>(player.GetAmount("commodityLTrophy")),
            .lbStanding = look.league,
            .streaks = static_cast<std::int32_t>(player.GetAmount("commodityPvPStreak")),
            .cartelName = {cartel.name},
            .cartelIcon = cartel.icon,
            .vipSub = player.Has("miscSub2") ? 1 : 0,
            .level = look.level,
            .xp = look.totalXP};
}
