/*
 * Ties accounts of game services to profiles. A link stands in two places, in the record of the
 * account and in the player, and Link writes both at once, after it has ruled out that either side
 * belongs elsewhere.
 */
#include "standin/players/ServerAccount.h"

#include "standin/StandIn.h"

std::string ServerAccount::GetID(const ServerMessage& message, const std::string& account, const std::string& provider)
{
    return account.empty() || !message.server.IsProven(account) ? "" : provider + ":" + account;
}

const ServerPlayer* ServerAccount::FindOwner(ServerMessage& message, const std::string& id)
{
    return id.empty() ? nullptr : message.server.GetPlayers().Find(message.records.Get<ServerAccount>(id).player);
}

ServerAccount::Permutation ServerAccount::Link(ServerMessage& message, const std::string& id)
{
    ServerPlayer& player = message.player;
    const bool hasAccount = !player.account.empty();
    if (id.empty() || player.id.empty())
        return hasAccount ? Permutation::NoAuthAccountProfLinked : Permutation::NoAuthAccountProfNotLinked;
    if (player.account == id)
        return Permutation::AuthAccountLinkedToThisProf;
    // This looks up the player himself, so a record whose player can't be found counts as free and
    // is linked anew below.
    if (FindOwner(message, id))
        return hasAccount ? Permutation::AuthAccountLinkedProfLinkedToOther : Permutation::AuthAccountLinkedProfNotLinked;
    if (hasAccount)
        return Permutation::AuthAccountNotLinkedProfLinked;
    message.records.Get<ServerAccount>(id).player = player.id;
    player.account = id;
    return Permutation::AuthAccountJustLinkedToThisProf;
}

#include "standin/players/ServerAccount.described.h"
