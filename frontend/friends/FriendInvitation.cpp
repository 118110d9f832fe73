// Whoever the player meets, he can ask to be a friend.
#include "core/EventManager.h"
#include "engine/World.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/social/PlayerMenu.h"

namespace
{

Task<> Invite(MetaID player)
{
    // InvitePlayer returns once the player has closed the message about it, so the event comes
    // after that, and not at all if he was declined or it failed.
    if (co_await FriendManager::Instance()->InvitePlayer(std::move(player)) == Outcome::Done)
        EventManager::BroadcastEvent("OnInviteFriendComplete"); // For graphs.
}

const PlayerMenuOption invite(
    PlayerMenuOption::Place::Invite, "TX_CHAT_PopupMenu_InviteCashFriend",
    [](const PlayerMenuSubject& who) {
        // A lapsed invitation is Unknown as well, so the option comes back when the earlier one
        // has timed out.
        return who.player.Valid() && FriendManager::GetIsFriendSystemEnabled() &&
               FriendManager::Instance()->GetFriendStatus(who.player) == FriendManager::Status::Unknown;
    },
    [](PlayerMenuSubject who) { World::StartTask(Invite(std::move(who.player))); });

} // namespace
