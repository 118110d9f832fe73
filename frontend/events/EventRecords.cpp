/*
 * Turns the rows of the server's event and reward files into what the game works with. MakeEvent
 * copies a record's common part and translates its words into enums and a start time, while
 * MakeRewardTables gathers consecutive rows into named tables. Rows that can't be used are logged
 * and left out, and the rest still loads.
 */
#include "frontend/events/EventRecords.h"

#include "core/EnumHelper.h"
#include "engine/Log.h"
#include "frontend/boards/LeaderboardEntries.h"

namespace
{

using enum LeaderboardEventType;
// Several words may mean one type: "ZombieRaidBoss" and "RaidBoss" both give RaidBoss. ListTypes
// offers all of them, so a new word needs only a line here.
constexpr std::pair<std::string_view, LeaderboardEventType> types[] = {{"ClanChest", ClanChest},
                                                                       {"KillCount", KillCount},
                                                                       {"ZombieKillCount", KillCount},
                                                                       {"RaidBoss", RaidBoss},
                                                                       {"ZombieRaidBoss", RaidBoss},
                                                                       {"HiddenTarget", HiddenTarget},
                                                                       {"PointsTarget", PointsTarget},
                                                                       {"Arena", Arena},
                                                                       {"PvP", PvP}};

/// Unknown for all other words.
LeaderboardEventType ReadType(std::string_view word)
{
    const auto* found = std::ranges::find(types, word, &std::pair<std::string_view, LeaderboardEventType>::first);
    return found == std::end(types) ? Unknown : found->second;
}

} // namespace

std::vector<std::string> EventRecord::ListTypes()
{
    std::vector<std::string> names;
    for (const auto& [name, type] : types)
        names.emplace_back(name);
    return names;
}

LiveEvent EventRecord::MakeEvent() const
{
    // Copies only the EventItem part; the record's own text fields stay behind.
    auto event = std::make_shared<EventItem>(static_cast<const EventItem&>(*this));
    event->type = ReadType(fullTypeID);
    // Only a day with two hyphens is read, as "2024-3-1" has; "2024-3" counts as no start.
    const auto start = std::ranges::count(day, '-') == 2 ? SafeExtractServerTime(day, startHour) : std::nullopt;
    if (event->type == LeaderboardEventType::Unknown || !start) {
        Log::Warning(fmt::format("LBEvents.JSON: the event \"{}\" is left out: its type is \"{}\", and it begins on \"{}\" at {}.", code,
                                 fullTypeID, day, startHour));
        return nullptr;
    }
    event->date = *start;
    // Unlike type and start, an unknown theme or category doesn't cost the event its place; it
    // becomes Unknown.
    event->theme = EnumHelper::EnumValue<ThemeManager::Theme>(themeName).value_or(ThemeManager::Theme::Unknown);
    event->cat = EnumHelper::EnumValue<LeaderboardCategory>(categoryName).value_or(LeaderboardCategory::Unknown);
    // Ends up negative or zero, whichever sign the file has: 3 and -3 both give -3.
    event->pinIndex = pinIndex > 0 ? -pinIndex : pinIndex;
    event->leaderboard = std::make_shared<LeaderboardEntries>(code);
    return event;
}

Map<std::string, EventRewardTable> MakeRewardTables(const std::vector<RewardRecord>& records)
{
    Map<std::string, EventRewardTable> tables;
    EventRewardTable* table = nullptr;
    for (const RewardRecord& record : records) {
        // A name starts its table empty, even if it appeared before; rows without one go on
        // filling the last.
        if (!record.name.empty())
            *(table = &tables[record.name]) = {};
        // A single place is both first and last, so {5} gives 5 to 5.
        if (table && !record.places.empty())
            table->groups.push_back({.min = record.places.front(), .max = record.places.back(), .rewards = record.rewards});
        else
            Log::Warning(fmt::format("LBRewards.JSON: rewards are left out that are {}.", table ? "for no place" : "in no table"));
    }
    return tables;
}

#include "frontend/events/EventRecords.described.h"
