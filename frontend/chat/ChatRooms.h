// ChatRooms.h: the rooms in which the player can write: that for all, his cartel's and private ones. In the menus it asks the server by
// itself what is new there.
//
//     if (const auto& room = ChatRooms::Instance()->CartelRoom())
//         badge->Show({.alert = room->CountUnseen()});
#pragma once

#include <optional>

#include "core/Singletons.h"
#include "frontend/chat/ChatRoom.h"
#include "server/ServerPoll.h"

class ChatRooms final : public MonoSingletonAuto<ChatRooms>
{
    REFLECTED_OBJECT(ChatRooms)

public:
    using Room = std::shared_ptr<ChatRoom>;

    /// Another one after each change of cartels. Null for who is in none.
    const Room& CartelRoom();
    /// Null until the server has chosen one by language and country, which it does when the player first wants to see it.
    const Room& GlobalRoom() const { return globalRoom; }
    /// The one with the newest message first. None for who has switched them off.
    const std::vector<Room>& PrivateRooms() const { return privateRooms; }
    /// Another number after each change of that list, or of what a row tells.
    int GetPrivateVersion() const { return privateVersion; }
    int CountUnseenPrivate() const;
    /// How many messages have come that tell of a boss somebody in the cartel has found.
    int CountFoundBosses() const { return cartelRoom ? cartelRoom->GetFoundBossCount() : 0; }

    // ---- What the player does

    /// He looks at it, so that what is new there comes soon. None if he doesn't any more.
    void SetShown(std::optional<ChatRoom::Kind> kind, Room privateRoom = nullptr);
    /// He has seen all up to that moment.
    void MarkAsSeen(ChatRoom& room, ServerTime until);
    /// Ends when what is new there now has come, for who has changed something.
    Task<> Refresh(Room room);
    Task<> RefreshPrivateRooms() { return privatePoll->Refresh(); }
    /// Done when he isn't in that private room any more. He waits for it.
    Task<Outcome> Leave(Room room);
    /// All rooms, whatever has changed there.
    void FetchAnew();

    // ---- What the server says of private rooms

    /// Whether there is something new in it.
    bool Take(MetaPrivateChatRoomResp answer);
    /// The player isn't in the one with that key any more.
    void Remove(const std::string& key);

    /// Somebody else may be the player now.
    void BeginAnew();

    void OnCreate() override { BeginAnew(); }
    void EachFrame() override;
    void LetGo() override;

private:
    Task<bool> FetchCartel();
    Task<bool> FetchPrivateRooms();
    Task<bool> FetchShown();
    Task<> FindGlobalRoom();
    void StorePrivateSeen();

    Room cartelRoom, globalRoom;
    Room polledCartelRoom; ///< whose messages were asked for last
    std::vector<Room> privateRooms;
    std::string privateStamp;
    int privateVersion = 0;
    Map<std::string, ServerTime> privateSeen; ///< by the keys of the rooms, as preferences have it

    std::optional<ChatRoom::Kind> shown;
    Room shownPrivate;

    // Nothing before the first player, and after the last.
    std::optional<ServerPoll> cartelPoll, privatePoll, shownPoll;
};
