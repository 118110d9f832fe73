// LootDropManager.h: supply drops, which come by themselves while the player has room for them, and wait until he opens them.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/IGameFlow.h"
#include "core/MenuModes.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "player/CardStore.h"

class RequestHandle;

/// The server keeps them in a card of the player: a number for each place, when the last one came, and how many come until an epic one.
class LootDropManager : public MonoSingletonAuto<LootDropManager>, public IGameFlow
{
    REFLECTED_OBJECT(LootDropManager)

public:
    enum class ChestType : std::int32_t { Normal = 0, Epic = 1 };

    /// While so many wait, no other comes.
    static constexpr std::int32_t maxChestCount = 2;

    /// Between two drops, in seconds.
    static std::int32_t GetLootDropTime();

    bool GetIsActive() const { return FindCard() != nullptr; }
    /// Another number whenever a drop has come.
    std::int64_t GetDataVersion() const { return dataVersion; }
    /// While the player opens one, nothing that shows them may change.
    bool GetStallUIRefresh() const { return stallUIRefresh; }
    /// Below zero if it is late.
    ServerTime::Span GetTimeUntilNextDrop() const;
    ServerTime GetTimeOfNextDrop() const;
    /// -1 if there is nothing to be had.
    std::int64_t GetDropsUntilEpic() const;
    std::int32_t GetChestCount() const;
    std::vector<ChestType> GetChests() const;

    /// Opens the last one. Ends when the player has seen what was in it; returns false if there was none, or it failed.
    Task<bool> Collect();

    /// For analytics.
    struct Opened {
        std::vector<std::string> rewards;
        ChestType type = ChestType::Normal;
        std::int32_t queued = 0; ///< how many had waited
        std::chrono::seconds sinceLastDrop{};
        std::int64_t openDrops = 0; ///< how many he has opened so far
    };
    static inline Global<Event<void(const Opened& opened)>> chestOpened;

    /// What tells the player that the next one has come while he doesn't play.
    struct ReadyNotification {
        std::string id;
        std::string bodyKey;
        Map<std::string, std::string> payload;
        std::int32_t quietTimePriority = 0;
        std::chrono::seconds delay{};
    };
    /// Nothing if there is no room for it, or it has come already.
    std::optional<ReadyNotification> GetReadyNotification() const;

    Task<> OnBootStart(int bootCount) override;
    Task<> OnProfileReady(int bootCount) override;
    /// Asks the server for a drop when it is time for one.
    void EachFrame() override;

private:
    static SharedCard FindCard();
    static ServerTime::Span GetTimeSinceLastDrop(const MetaCard& card);
    bool IsDropDue() const;
    bool IsUpdateDue() const;
    Task<> Sync();
    void Reset();

    std::shared_ptr<RequestHandle> update; ///< the last one
    double noUpdateBefore = 0;             ///< by Time::unscaledTime
    bool hasNone = false;                  ///< the server has said so, and isn't asked again until the map next begins
    MenuModes lastMode = MenuModes::undefined;
    std::int64_t dataVersion = 0;
    bool stallUIRefresh = false;
};
