// Whoever the player meets, he can ask to be a friend.
#include "engine/World.h"
#include "frontend/friends/FriendManager.h"
#include "frontend/social/PlayerMenu.h"

namespace
{

const PlayerMenuOption invite(
    PlayerMenuOption::Place::Invite, "TX_CHAT_PopupMenu_InviteCashFriend",
    [](const PlayerMenuSubject& who) {
        return who.player.Valid() && FriendManager::GetIsFriendSystemEnabled() &&
               FriendManager::Instance()->GetFriendStatus(who.player) == FriendManager::Status::Unknown;
    },
    [](PlayerMenuSubject who) { World::StartTask(FriendManager::Instance()->InvitePlayer(std::move(who.player))); });

} // namespace
