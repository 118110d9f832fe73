/*
 * Makes shared, constant items from the records of the leaderboard file, and answers for their
 * seasons and places. LoadData builds a new list and puts it in place of the old one as a whole;
 * the lookups search that list. Whatever concerns seasons goes by GetActiveSchedule and the
 * server's clock. Requests for places turn a history index into the start of a season and leave
 * the rest to the item's LeaderboardEntries, which keeps the answers.
 */
#include "frontend/boards/LeaderboardItem.h"

#include "core/EnumHelper.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/LeaderboardInfo.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"

namespace
{

using ItemPtr = std::shared_ptr<const LeaderboardItem>;

const BootFiles files(ProfileManager::idBoot4, &LeaderboardItem::LoadData);
Global<std::vector<ItemPtr>> items;

ItemPtr MakeItem(LeaderboardInfo info)
{
    auto item = std::make_shared<LeaderboardItem>();
    item->code = std::move(info.code);
    item->commodity = std::move(info.commodity);
    // A name that the enum doesn't know doesn't cost the board its entry: it becomes Unknown here,
    // and Fixed for the two schedules.
    item->cat = EnumHelper::EnumValue<LeaderboardCategory>(info.category).value_or(LeaderboardCategory::Unknown);
    item->resetSchedule = EnumHelper::EnumValue<LeaderboardPeriod>(info.reset).value_or(LeaderboardPeriod::Fixed);
    item->rewardSchedule = EnumHelper::EnumValue<LeaderboardPeriod>(info.rewards).value_or(LeaderboardPeriod::Fixed);
    item->rewardTable = std::move(info.rewardTable);
    item->rewardCrown = std::move(info.rewardCrown);
    // This comes after the schedules, as GetActiveSchedule reads both of them. The code is taken
    // from the item, since that of the record has been moved away.
    item->entries = std::make_shared<LeaderboardEntries>(item->code, item->GetActiveSchedule(), item->resetSchedule);
    return item;
}

ItemPtr FindIn(const std::vector<ItemPtr>& list, std::string LeaderboardItem::* field, std::string_view value)
{
    // The pointer to a member lets one search serve codes and commodities. If several boards count
    // the same commodity, the first in the file is found.
    const auto found = std::ranges::find_if(list, [&](const ItemPtr& item) { return (*item).*field == value; });
    // An empty value finds nothing, even if some board has left that field empty.
    return found == list.end() || value.empty() ? nullptr : *found;
}

} // namespace

void LeaderboardItem::LoadData(IDataFileProvider& provider)
{
    static constexpr const char* file = "LeaderBoards.JSON";
    provider.RequestDataFile2(file, Bind([](const std::string& json) {
                                  std::vector<ItemPtr> loaded;
                                  for (LeaderboardInfo& info : ZubJson::ToRecords<LeaderboardInfo>(json, file)) {
                                      // The check comes before MakeItem, which moves the code out
                                      // of the record.
                                      if (FindIn(loaded, &LeaderboardItem::code, info.code))
                                          Log::Error(fmt::format("{}: the code {} stands there twice; the first counts", file, info.code));
                                      else
                                          loaded.push_back(MakeItem(std::move(info)));
                                  }
                                  items = std::move(loaded);
                              }));
}

const std::vector<ItemPtr>& LeaderboardItem::GetAll()
{
    // The next LoadData replaces what this reference shows, so whoever needs a board for longer
    // should copy its pointer, not keep an iterator.
    return *items;
}

ItemPtr LeaderboardItem::Find(std::string_view code)
{
    return FindIn(*items, &LeaderboardItem::code, code);
}

ItemPtr LeaderboardItem::FindByCommodity(std::string_view friendlyID)
{
    return FindIn(*items, &LeaderboardItem::commodity, friendlyID);
}

// ---- Seasons

LeaderboardPeriod LeaderboardItem::GetActiveSchedule() const
{
    // Rewards go before resets: a board that resets daily but rewards weekly has weekly seasons,
    // and the reset decides only if the rewards are Fixed.
    return rewardSchedule != LeaderboardPeriod::Fixed ? rewardSchedule : resetSchedule;
}

ServerTime LeaderboardItem::GetLBFetchDate(std::int32_t historyIndex) const
{
    // An index of 9 counts as 6, and -1 as 0.
    return GetSeasonStart(GetActiveSchedule(), ServerClock::GetServerTime(), std::clamp(historyIndex, 0, maxHistory));
}

std::string LeaderboardItem::GetHistoryText(std::int32_t historyIndex) const
{
    // The value of the period is the index, so the order must follow that of the enum.
    constexpr std::array names{"", "Daily", "Weekly", "Monthly"};
    const LeaderboardPeriod period = GetActiveSchedule();
    if (historyIndex < 1 || period == LeaderboardPeriod::Fixed)
        return TextManager::Msg("TX_LEADERBOARD_Session_Current");
    // For weekly seasons, 1 gives "TX_LEADERBOARD_Session_WeeklySingle", and 3 gives
    // "TX_LEADERBOARD_Session_WeeklyPlural" with 3 as its value.
    const std::string key =
        fmt::format("TX_LEADERBOARD_Session_{}{}", names[static_cast<std::size_t>(period)], historyIndex == 1 ? "Single" : "Plural");
    return TextManager::Msg(key, {{"<VALUE>", FormatNumber(historyIndex)}});
}

std::optional<ServerTime::Span> LeaderboardItem::GetTimeRemaining() const
{
    const auto season = GetSeason(GetActiveSchedule(), ServerClock::GetServerTime());
    return season ? std::optional(season->end.SpanToServer()) : std::nullopt;
}

std::string LeaderboardItem::GetTimeRemainingAsText() const
{
    const auto time = GetTimeRemaining();
    return time ? TextManager::Msg("TX_LEADERBOARD_TimeRemaining", {{"<VALUE>", FormatTimeCountdown(*time)}}) : "";
}

// ---- Places

Task<std::shared_ptr<const MetaLB>> LeaderboardItem::RequestTopN(std::int32_t historyIndex, std::int32_t count) const
{
    // The index is turned into a date at the call, so the request stays with that season even if
    // the next one begins while it waits.
    return entries->RequestTopN(GetLBFetchDate(historyIndex), count);
}

Task<std::int32_t> LeaderboardItem::RequestPlayerRank() const
{
    return entries->RequestPlayerRank(GetLBFetchDate());
}

std::shared_ptr<const MetaLB> LeaderboardItem::GetTopN(std::int32_t historyIndex) const
{
    return entries->GetTopN(GetLBFetchDate(historyIndex));
}

std::string LeaderboardItem::GetTitle() const
{
    return UIPalette::Expand(TextManager::Msg(fmt::format("TX_LEADERBOARD_Title_{}", code)));
}
