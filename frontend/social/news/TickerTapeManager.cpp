/*
 * Loads messages with a start and an end, and keeps track of the one that runs now. LoadData turns
 * the file into items and SetItems replaces the old ones. EachFrame lets Validate choose when the
 * server's minute changes, and GetActiveMessage returns that choice. cacheVersion grows with each
 * change, so a reader can compare numbers instead of texts.
 */
#include "frontend/social/news/TickerTapeManager.h"

#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"

namespace
{

const BootFiles files(ProfileManager::idBoot3, &TickerTapeManager::LoadData);

} // namespace

std::optional<TickerTapeManager::TickerTapeItem> TickerTapeManager::TickerTapeItem::Create(const SSTickerTapeInfo& info)
{
    const std::optional<ServerTime> start = SafeExtractServerTime(info.startDate, info.startHour);
    const std::optional<ServerTime> end = SafeExtractServerTime(info.endDate, info.endHour);
    // One bad date drops this item alone. LoadData keeps the others.
    if (!start || !end)
        return std::nullopt;
    return TickerTapeItem{.startTime = *start, .endTime = *end, .messageKey = info.message, .actionURL = info.actionURL};
}

void TickerTapeManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile("TickerTape.JSON", Bind(this, [](TickerTapeManager& self, const std::string& json) {
                                 std::vector<TickerTapeItem> loaded;
                                 for (const SSTickerTapeInfo& info : ZubJson::ToRecords<SSTickerTapeInfo>(json, "TickerTape.JSON"))
                                     if (auto item = TickerTapeItem::Create(info))
                                         loaded.push_back(std::move(*item));
                                 self.SetItems(std::move(loaded));
                             }));
}

void TickerTapeManager::SetItems(std::vector<TickerTapeItem> newItems)
{
    items = std::move(newItems);
    // It's an index into the old list and could lie beyond the end of the new one.
    cachedItem.reset();
    ++cacheVersion;
    // No minute of the clock is -1, so the next EachFrame chooses at once.
    lastCacheMinute = -1;
}

void TickerTapeManager::OnBootComplete(int /*bootCount*/)
{
    ++cacheVersion; // Texts may be in another language.
    lastCacheMinute = -1;
}

const TickerTapeManager::TickerTapeItem* TickerTapeManager::GetActiveMessage() const
{
    // Points into items, so SetItems ends its life.
    return cachedItem ? &items[*cachedItem] : nullptr;
}

void TickerTapeManager::EachFrame()
{
    if (items.empty())
        return;
    // Whole minutes: 125 and 179 seconds are both minute 2, and 180 is the first of minute 3. An
    // end within a minute is noticed when the next one begins.
    const std::int64_t minute = UnixTimeSeconds(ServerClock::GetServerTime()) / 60;
    if (std::exchange(lastCacheMinute, minute) != minute)
        Validate();
}

void TickerTapeManager::Validate()
{
    const DateTime now = ServerClock::GetServerTime();
    // The running one stays even if an earlier one in the list has begun. If item 1 runs from 9 to
    // 11 and item 0 from 10 to 12, item 0 has to wait until 11 is over.
    if (cachedItem && items[*cachedItem].GetIsScheduled(now))
        return;
    const auto next = std::ranges::find_if(items, [now](const TickerTapeItem& each) { return each.GetIsScheduled(now); });
    const auto old = cachedItem;
    cachedItem = next == items.end() ? std::nullopt : std::optional(std::size_t(next - items.begin()));
    // Also when the last one ends and nothing follows, but not when there was nothing before
    // either.
    if (old != cachedItem)
        ++cacheVersion;
}

#include "frontend/social/news/TickerTapeManager.described.h"
