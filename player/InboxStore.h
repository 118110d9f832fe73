// InboxStore.h: the player's post, as far as this game has fetched it. Requests change it: see PostRequests.h.
#pragma once

#include <array>

#include "core/UnixTime.h"
#include "player/PostRequests.h"

/// A message is in one group at a time, whatever the server has said of it before.
class InboxStore
{
public:
    using Group = MetaMessage::InBoxGroup;

    /// Default for one that this game doesn't know.
    static Group GetGroup(const MetaMessage& message);

    const std::vector<MetaMessage>& GetMessages(Group group) const;
    /// Null if it isn't there.
    const MetaMessage* FindMessage(const MetaID& id) const;
    /// Another number after each change.
    int GetVersion() const { return version; }

    /// Takes the place of an older one of that id.
    void AddMessage(MetaMessage message);
    void RemoveMessage(const MetaID& id);
    void MarkAsRead(const MetaID& id, ServerTime time);
    /// It persists after its action, but what it brought is gone.
    void MarkAsDone(const MetaID& id, ServerTime time);

    // ---- What only this game is done with. The server still has it, and may send it again, which changes nothing.

    std::vector<MetaMessage> DrainMessages(Group group);
    void TakeOut(const MetaID& id);

    // ---- Fetching

    /// The server has sent all that there is: what wasn't added since the last call isn't there any more.
    void EndFetch();
    /// How many the server should have that aren't over.
    std::int32_t CountValid(DateTime now) const;
    std::string chatGroupTimeStamp = "0"; ///< as the server last told it, who wants it back

private:
    struct Place {
        std::vector<MetaMessage>* list = nullptr; ///< null for none
        std::size_t index = 0;
    };
    Place Find(const MetaID& id);
    template<class Visit>
    void VisitLists(Visit visit);

    std::array<std::vector<MetaMessage>, std::size_t(Group::TotalGroups)> inboxes; ///< each in the order in which they came
    std::vector<MetaMessage> takenOut;
    std::vector<MetaID> arrived; ///< since the last fetch ended
    int version = 0;
};

/// Of the player who is logged in. Empty again whenever the game boots.
inline Global<InboxStore> inboxStore;
