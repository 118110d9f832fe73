// EventBosses.h: what the server tells of a raid's bosses, and what the player does with them.
//
//     if (co_await bosses.Buy(slot) != EventBosses::Purchase::None)
//         Choose(slot);
#pragma once

#include "frontend/events/EventStages.h"

enum class RaidBossState : std::int32_t;

/// He is gone, and the player gets something for him.
bool IsCollectable(const RaidBoss& boss);

/// For one visit of the event. Bosses are named by their packs: see ExtractRBPack.
class EventBosses final : public std::enable_shared_from_this<EventBosses>
{
public:
    explicit EventBosses(LiveEvent event) : event(std::move(event)) {}

    /// All, or some, with "&" between their packs. One request goes at a time. Whether the server has told of them.
    Task<bool> Fetch(std::string packs = {});
    /// To be called once a second: fetches those of whom there is news. Others hit them, too, and find new ones.
    Task<> Poll(EventSituation situation);
    /// False if he has escaped, or others have just defeated him.
    Task<bool> CanBeFought(std::string pack);

    enum class Purchase {
        None,
        Found,
        KnownToCartel ///< somebody has found him a moment before
    };
    Task<Purchase> Buy(int slot);
    /// What the player gets for him is shown. False if he gets nothing.
    Task<bool> Collect(std::string pack);

    /// Another one whenever something new is known.
    int GetVersion() const { return version; }
    /// How often all were fetched. Then the event's places may be others, too.
    int GetRound() const { return round; }

private:
    /// The packs to be fetched: empty for all, and nothing if there is no news.
    std::optional<std::string> FindNews(const EventSituation& situation);

    const LiveEvent event;
    int version = 0;
    int round = 0;
    int foundBosses = 0;                    ///< of which the cartel's chat had told when all were fetched
    double nextPoll = 0;                    ///< in unscaled time
    std::vector<RaidBossState> knownStates; ///< of each slot, since bosses were fetched
    bool isFetching = false;
};
