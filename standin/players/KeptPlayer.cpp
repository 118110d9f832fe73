/*
 * Copies players without what ties a record to one person. Make takes a copy and clears those
 * members; GiveTo lays the copy over another player, who keeps his own.
 */
#include "standin/players/KeptPlayer.h"

namespace
{

// Make and GiveTo both go through this list, so a text added here is cleared in copies and also
// kept by whoever receives one.
constexpr std::string ServerPlayer::* ownTexts[]{&ServerPlayer::id,           &ServerPlayer::publicID,    &ServerPlayer::secret,
                                                 &ServerPlayer::session,      &ServerPlayer::account,     &ServerPlayer::hotTweak,
                                                 &ServerPlayer::transferCode, &ServerPlayer::lastRequest, &ServerPlayer::lastReply};

} // namespace

KeptPlayer KeptPlayer::Make(const ServerPlayer& player, std::int32_t scope, std::string name, DateTime now)
{
    KeptPlayer kept{{MetaID(MakeServerId()), std::move(name), scope, ServerTime(now)}, player};
    for (std::string ServerPlayer::* own : ownTexts)
        (kept.player.*own).clear();
    kept.player.asTold.clear();
    return kept;
}

void KeptPlayer::GiveTo(ServerPlayer& other) const
{
    // Built aside, because the other player's own values are read until the last line replaces
    // him.
    ServerPlayer changed = player;
    for (std::string ServerPlayer::* own : ownTexts)
        changed.*own = other.*own;
    changed.asTold = other.asTold;
    changed.lastNumber = other.lastNumber;
    changed.transferCodeEnd = other.transferCodeEnd;
    for (const char* own : {"InviteID", "AdminID"})
        changed.profile[own] = other.profile[own];
    other = std::move(changed);
}

#include "standin/players/KeptPlayer.described.h"
