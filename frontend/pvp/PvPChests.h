// PvPChests.h: the chests that the player has won in matches. Each is a card in a slot of its own. One at a time can be unlocked, which
// takes time or diamonds; who opens it sells the card, and gets what is in it.
#pragma once

#include <optional>
#include <vector>

#include "analytics/ZubAmplitude.h"
#include "cards/CardLayoutPackSetup.h"
#include "engine/Task.h"
#include "player/CardStore.h"
#include "server/ServerTime.h"

struct PvPChest {
    enum class State { Empty = 0, Locked = 1, Unlocking = 2, Unlocked = 3 };

    SharedCard card;
    int rank = 0;
    State state = State::Empty; ///< as it was when the card was looked at

    std::int64_t GetSlot() const;
    const MetaID& GetID() const;
    /// Zero if it isn't being unlocked.
    std::chrono::milliseconds GetTimeLeft() const;
    /// Of one that is locked.
    std::chrono::seconds GetUnlockTime() const;
    CardLayoutPackSetup GetPackSetup() const { return GetPackSetupForRank(rank); }
    static CardLayoutPackSetup GetPackSetupForRank(int rank);
};

class PvPChests
{
public:
    static constexpr std::size_t maxChestSlots = 4;

    /// As they are now, in the order of the player's cards.
    static std::vector<PvPChest> GetAll();
    /// That which should be shown: the last one that is ready, or is being unlocked, or is there at all. Null if there is none.
    static const PvPChest* FindFirst(const std::vector<PvPChest>& chests);

    /// Each ends with whether that has happened. The player sees that he has to wait.
    static Task<bool> Unlock(MetaID id, bool immediate);
    static Task<bool> FinishUnlocking(MetaID id);
    /// Shows him what was in it. What he has paid, and how many seconds he has skipped by that, is for analytics.
    static Task<bool> Open(PvPChest chest, EventTable currencyUsed = {}, std::int32_t timeSkipped = 0);
};
