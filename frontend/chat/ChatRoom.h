// ChatRoom.h: a room in which players write to each other. ChatRooms has those of the player, and asks the server for what is new there.
//
//     if (shownVersion != room->GetVersion())
//         Show(room->GetMessages());
//     ...
//     if (co_await room->Send(text) != Outcome::Done)
//         entry->Show({.text = text}); // It's still his.
#pragma once

#include <unordered_set>

#include "frontend/chat/MetaChatMessage.h"

struct MetaMessage;

class ChatRoom
{
public:
    /// By these numbers the server knows them.
    enum class Kind : std::int32_t { Global = 0, Cartel = 1, Private = 2 };

    ChatRoom(Kind kind, MetaID id) : kind(kind), id(std::move(id)) {}
    explicit ChatRoom(MetaPrivateChatRoom room) : kind(Kind::Private), info(std::move(room)) {}

    Kind GetKind() const { return kind; }
    /// Not valid for a private one.
    const MetaID& GetID() const { return id; }
    /// What the server tells of a private one.
    const MetaPrivateChatRoom& GetInfo() const { return info; }

    // ---- What stands there

    /// All that the server has, the oldest first. Not everything is for this player: see IsForPlayer.
    const std::vector<MetaChatMessage>& GetMessages() const { return messages; }
    /// Another number after each change.
    int GetVersion() const { return version; }
    /// Whether the last that his cartel's room tells of that player is that he has left it, or was thrown out.
    bool TellsThatLeft(const MetaID& player) const;
    /// How many he hasn't seen that others have written. Of a private room it's only known whether there are any, which is 1.
    int CountUnseen() const;
    /// That moment is later than all that he has seen by now.
    void SetSeen(ServerTime until);
    /// When that was.
    ServerTime GetSeen() const { return seen; }

    // ---- What can be done there. Whoever calls shows that the player waits. Done means that the server has done it

    /// As the player has typed it.
    Task<Outcome> Send(const std::string& text) const;
    /// The category is a place in MetaConsts::chatAbuseCategories. If the server declines, the second text of the result is its reason.
    std::shared_ptr<RequestHandle> Report(const MetaChatMessage& message, std::int32_t category) const;
    Task<Outcome> Delete(MetaID message) const;
    /// Our own people keep a copy of all that stands there.
    Task<Outcome> Snapshot(const std::string& name) const;

    // ---- For ChatRooms

    /// Asks the server. Whether something has come that wasn't there before.
    static Task<bool> Fetch(std::shared_ptr<ChatRoom> room);
    /// Whether the server has told what stands there.
    bool IsKnown() const { return !hash.empty(); }
    /// The server doesn't have it any more.
    bool IsGone() const { return isGone; }
    /// The next answer has everything, whatever has changed.
    void ForgetHash() { hash.clear(); }
    void SetInfo(MetaPrivateChatRoom room) { info = std::move(room); }
    /// A notice from the player's post, which stays beside what the server has.
    void AddNotice(const MetaMessage& notice);
    /// How many have come that tell of a boss.
    int GetFoundBossCount() const { return foundBosses; }

    /// What the server has answered. Whether something is there that wasn't before.
    bool Take(MetaChatMessageAll all);

private:
    /// Shows these, and the notices.
    void Show(std::vector<MetaChatMessage> all);

    const Kind kind;
    const MetaID id;
    MetaPrivateChatRoom info;
    std::string hash;
    std::unordered_set<MetaID> fromServer; ///< what its last answer had
    std::vector<MetaChatMessage> notices;
    std::vector<MetaChatMessage> messages; ///< both, by their times
    bool isGone = false;
    int version = 0;
    int foundBosses = 0;
    ServerTime seen;
};

/// Whether the message is one that the player may see now. It depends on his cartel and his rank there.
bool IsForPlayer(const MetaChatMessage& message);
