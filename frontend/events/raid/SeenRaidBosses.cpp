/*
 * Keeps in the player's preferences, by outcome and slot, when the last boss seen there was found.
 * Each key holds one text of times with colons between them, and the slot is the index. A boss
 * counts as seen if the time at his slot is his own, so a new boss in the same slot is news again.
 */
#include "frontend/events/raid/SeenRaidBosses.h"

#include <ranges>

#include "data/PlayerPrefsHelper.h"
#include "engine/NumberText.h"
#include "engine/platform/Preferences.h"
#include "frontend/raids/RaidSlots.h"

namespace
{

/// Null for a state that isn't remembered.
const char* GetKey(RaidBossState state)
{
    using enum RaidBossState;
    // States that share a key are one piece of news: going from Defeated_TokensToCollect to
    // Defeated_XPToCollect isn't celebrated again.
    switch (state) {
    case Active:
    case WaitingForResults:
        return "UI_LastSeenRaidBossData_Active";
    case Defeated_TokensToCollect:
    case Defeated_XPToCollect:
        return "UI_LastSeenRaidBossData_Defeated";
    case Escaped_XPToCollect:
        return "UI_LastSeenRaidBossData_Escaped";
    default:
        return nullptr;
    }
}

/// When the last one of each slot was found. Slots that nobody has seen have 0.
std::vector<std::int64_t> Read(const char* key)
{
    std::vector<std::int64_t> times;
    const std::string text = PlayerPrefsHelper::ReadString(key, "");
    // A part that can't be read becomes 0 instead of being left out, as the later slots would
    // otherwise move up.
    if (!text.empty())
        for (const auto part : std::views::split(text, ':'))
            times.push_back(FromText<std::int64_t>(std::string_view(part.begin(), part.end())).value_or(0));
    return times;
}

} // namespace

bool HasSeenRaidBoss(const RaidBoss& boss)
{
    const char* key = GetKey(boss.state);
    const std::vector<std::int64_t> times = key ? Read(key) : std::vector<std::int64_t>();
    return boss.slot >= 0 && boss.slot < std::ssize(times) && times[static_cast<std::size_t>(boss.slot)] == boss.timeFoundRaw;
}

void NoteSeenRaidBoss(const RaidBoss& boss)
{
    const char* key = GetKey(boss.state);
    if (!key || boss.slot < 0 || HasSeenRaidBoss(boss))
        return;
    std::vector<std::int64_t> times = Read(key);
    // Only ever lengthens the list: slot 2 noted in an empty one gives two zeros before its time,
    // and later slots are kept.
    times.resize(std::max(times.size(), static_cast<std::size_t>(boss.slot) + 1));
    times[static_cast<std::size_t>(boss.slot)] = boss.timeFoundRaw;
    std::string text;
    for (const std::int64_t time : times)
        text += fmt::format("{}{}", text.empty() ? "" : ":", time);
    PlayerPrefsHelper::WriteString(key, text);
    Preferences::Save();
}
