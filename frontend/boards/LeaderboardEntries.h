// LeaderboardEntries.h: who stands where on a leaderboard, as the server last told. Each board and each event has one.
//
//     const auto page = co_await event->leaderboard->RequestTopN(event->date);
//     if (page) // Else nothing has ever come.
//         for (const MetaLBSlot& slot : page->topN) ...
#pragma once

#include <map>

#include "core/UnixTime.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "server/MetaID.h"
#include "server/MetaUTF8String.h"
#include "server/RequestHandle.h"
#include "server/ServerTime.h"

enum class LeaderboardPeriod : std::int32_t;

/// A place on a board. On one of cartels, those things that belong to a player are empty.
struct MetaLBSlot {
    REFLECTED(MetaLBSlot)

    KEY("Name") MetaUTF8String name;
    KEY("ProfileID") MetaID profileID; ///< by which analytics know the player. On a board of cartels it's the cartel's
    KEY("League") std::int32_t league = 0;
    KEY("HeadPack") std::int64_t headPack = 0; ///< the codex of his picture
    KEY("CartelName") MetaUTF8String cartelName;
    KEY("CartelIcon") std::int32_t cartelIcon = 0;
    KEY("NumMembers") std::int32_t numMembers = 0;
    KEY("Weapon") std::string weapon; ///< its friendly id
    KEY("WeaponSkin") std::string weaponSkin;
    KEY("Value") std::int64_t value = 0; ///< what counts
    KEY("CartelID") MetaID cartelID;
    KEY("TimeStamp") ServerTime timeStamp; ///< when he reached it
    KEY("Level") std::int32_t level = 0;
    KEY("XP") std::int64_t xp = 0;
};

struct MetaLB {
    REFLECTED(MetaLB)

    KEY("Rank") std::int32_t rank = -1; ///< the player's, or his cartel's
    KEY("TopN") std::vector<MetaLBSlot> topN;
    KEY("AroundUs") std::vector<MetaLBSlot> aroundUs;
};

/// A page of the board of that code, for the season that began then. The earliest moment stands for a board without seasons.
RecordRequest<MetaLB> RequestLB(std::string code, ServerTime seasonStart, bool ourRank, std::int32_t topCount, std::int32_t aroundUs,
                                RequestHandle::Listener listener = {});

/// What has come is kept for as long as MetaConsts::leaderboardsFetchInterval_... say; that of a season that is over, for good. Nothing
/// is asked twice at a time.
class LeaderboardEntries final : public std::enable_shared_from_this<LeaderboardEntries>
{
public:
    /// An event has no seasons: all that is asked for is its present board.
    explicit LeaderboardEntries(std::string code);
    /// The places may begin anew more often than the seasons do.
    LeaderboardEntries(std::string code, LeaderboardPeriod seasons, LeaderboardPeriod resets);

    /// The first places, and those around the player. A negative count stands for as many as the server recommends. If nothing new comes,
    /// it's what was known before; null if nothing was.
    Task<std::shared_ptr<const MetaLB>> RequestTopN(ServerTime seasonStart, std::int32_t count = -1);
    /// The player's place, or that of his cartel: 0 if he has none, -1 while it isn't known.
    Task<std::int32_t> RequestPlayerRank(ServerTime seasonStart);

    // ---- The same without asking the server

    std::shared_ptr<const MetaLB> GetTopN(ServerTime seasonStart) const;
    std::int32_t GetPlayerRank() const { return playerRank; }

    /// All is asked for again, and shown until the answer has come.
    void ForceOutOfDate() { ++version; }
    /// All boards ask for everything again, as after the player has changed to another cartel.
    static void ForceAllOutOfDate() { ++*commonVersion; }

private:
    /// When something was asked for, and whether that still holds.
    struct Age {
        DateTime time;
        std::int64_t version = -1;
    };
    struct Page {
        std::shared_ptr<const MetaLB> content;
        Age age;
        std::int32_t count = 0; ///< of places that were asked for
        TaskHandle running;
    };

    std::int64_t GetVersion() const { return version + *commonVersion; }
    Age GetNewAge() const;
    bool IsPast(ServerTime seasonStart) const;
    bool IsFresh(const Age& age, std::int32_t minutes) const;
    bool IsFresh(const Page& page, ServerTime seasonStart, std::int32_t count) const;
    Task<> FetchPage(ServerTime seasonStart, std::int32_t count);
    Task<> FetchPlayerRank(ServerTime seasonStart);
    void SetPlayerRank(std::int32_t rank, const Age& age, ServerTime seasonStart);

    const std::string code;
    const LeaderboardPeriod seasons;
    const LeaderboardPeriod resets;
    std::map<ServerTime, Page> pages; ///< by the start of the season
    std::int32_t playerRank = -1;
    Age rankAge;
    ServerTime rankSeason;
    TaskHandle rankRunning;
    std::int64_t version = 0;

    static inline Global<std::int64_t> commonVersion = 0;
};
