// LeaderboardItem.h: the leaderboards on which players, or cartels, compete from season to season for the most of a commodity. Those of
// "LeaderBoards.JSON".
//
//     if (const auto board = LeaderboardItem::Find("Week"))
//         const auto lastWeek = co_await board->RequestTopN(1);
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "cards/LeaderboardCategory.h"
#include "engine/Task.h"
#include "frontend/boards/LeaderboardSeason.h"

class IDataFileProvider;
class LeaderboardEntries;
struct MetaLB;

/// It never changes. Others may hold it, also after the next boot has brought new ones.
struct LeaderboardItem {
    /// How many seasons back one can look.
    static constexpr std::int32_t maxHistory = 6;

    std::string code;
    std::string commodity; ///< the friendly id of what counts
    LeaderboardCategory cat = LeaderboardCategory::Unknown;
    LeaderboardPeriod resetSchedule = LeaderboardPeriod::Fixed;  ///< after which the count begins anew
    LeaderboardPeriod rewardSchedule = LeaderboardPeriod::Fixed; ///< after which the best get something
    std::string rewardTable;
    std::string rewardCrown; ///< its id, perhaps with a text after ":"
    std::shared_ptr<LeaderboardEntries> entries;

    // ---- The lists of the file

    /// In the order of the file. The lists are replaced by each boot.
    static const std::vector<std::shared_ptr<const LeaderboardItem>>& GetAll();
    /// Null if there is none.
    static std::shared_ptr<const LeaderboardItem> Find(std::string_view code);
    static std::shared_ptr<const LeaderboardItem> FindByCommodity(std::string_view friendlyID);
    static void LoadData(IDataFileProvider& provider);

    // ---- Seasons, by how far they lie back: 0 is the present one. Those beyond the history count as the nearest

    /// By which the seasons go. Fixed for a board without any.
    LeaderboardPeriod GetActiveSchedule() const;
    std::int32_t GetMaxHistory() const { return GetActiveSchedule() == LeaderboardPeriod::Fixed ? 0 : maxHistory; }
    /// The earliest moment for a board without seasons.
    ServerTime GetLBFetchDate(std::int32_t historyIndex = 0) const;
    /// "This season" or "2 weeks ago".
    std::string GetHistoryText(std::int32_t historyIndex) const;
    /// Nothing for a board without seasons.
    std::optional<ServerTime::Span> GetTimeRemaining() const;
    std::string GetTimeRemainingAsText() const;

    // ---- Its places: see LeaderboardEntries

    Task<std::shared_ptr<const MetaLB>> RequestTopN(std::int32_t historyIndex, std::int32_t count = -1) const;
    Task<std::int32_t> RequestPlayerRank() const;
    /// Without asking the server.
    std::shared_ptr<const MetaLB> GetTopN(std::int32_t historyIndex) const;

    std::string GetTitle() const;
    /// The friendly id of the crown that the best gets. Empty for none.
    std::string ExtractRewardCrownID() const { return rewardCrown.substr(0, rewardCrown.find(':')); }
};
