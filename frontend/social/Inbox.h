// Inbox.h: fetches the player's post, does what needs no player, and knows what he hasn't seen yet.
//
//     co_await InboxManager::Instance()->Refresh(); // Somebody has written to him just now.
//     for (const MetaMessage& message : InboxManager::Instance()->GetMessages(MetaMessage::InBoxGroup::News)) ...
#pragma once

#include <optional>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "core/UnixTime.h"
#include "engine/Map.h"
#include "player/InboxStore.h"
#include "server/ServerPoll.h"

struct MetaConsts;

/// What the game does with a message.
enum class PostDuty {
    Show,    ///< it's for the player to say
    Collect, ///< at once, or ends it: the server has one message for both
    Dismiss,
    TakeOut, ///< of this game alone
    Nothing  ///< and the player doesn't see it
};
PostDuty GetPostDuty(const MetaMessage& message, DateTime now, const MetaConsts& consts);
/// As of now.
bool IsShown(const MetaMessage& message);

class InboxManager final : public MonoSingletonAuto<InboxManager>, public IGameFlow
{
    REFLECTED_OBJECT(InboxManager)

public:
    using Group = MetaMessage::InBoxGroup;

    /// Some may be none that the player sees: see IsShown.
    const std::vector<MetaMessage>& GetMessages(Group group) const { return inboxStore->GetMessages(group); }
    /// Those for the cartel's room, which then belong to the caller.
    std::vector<MetaMessage> DrainMessages(Group group) { return inboxStore->DrainMessages(group); }
    /// In the menus the game looks at the post by itself, every now and then. This ends with the newest, or when that has failed.
    Task<> Refresh();
    /// As Refresh, while the player waits: ends after some seconds in any case, see uiBootNewsCheckTimeout.
    Task<> RefreshSoon();

    // ---- What is new. A group is seen when its page shows, which lasts beyond the run.

    std::int64_t GetUnseenCount(Group group) const;
    bool IsUnseen(const MetaMessage& message) const;
    void MarkAsSeen(Group group);
    /// Texts that the player hasn't opened.
    static std::int64_t GetUnreadCount(Group group);

    /// The server says that something has changed among the player's friends.
    static inline Global<Event<void()>> friendsChanged;

    void OnCreate() override { BeginAnew(); }
    void EachFrame() override;
    Task<> OnProfileReady(int bootCount) override;
    void LetGo() override { poll.reset(); }

private:
    void BeginAnew();
    /// Returns whether there was something new.
    Task<bool> Look();
    /// Fulfils the duties.
    Task<> Tidy();
    ServerTime GetLastSeen(Group group) const;

    std::optional<ServerPoll> poll;
    bool fetchesAll = true;                  ///< whatever the number says
    std::int32_t surplus = 0;                ///< of the server's number at the last fetch: another one tells of news
    std::vector<MetaID> finished;            ///< that persist after their action
    std::vector<MetaID> declined;            ///< since something new came, so that they aren't tried all the time
    mutable Map<Group, ServerTime> lastSeen; ///< as far as they were asked for
};
