/*
 * Keeps the tweaks from the data file and, for each type, a cache entry with the one that counts
 * now. LoadData asks for the file and Load replaces all items; EachFrame then renews the entries
 * that the menu mode needs, once for each new second of the server. The getters only read the
 * cache, and cacheVersion goes up when an entry changes or a new file has come.
 */
#include "tuning/LiveTweaksManager.h"

#include "core/MenuModes.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "server/ServerClock.h"

using enum LiveTweakItem::ItemType;

namespace
{

constexpr const char* fileName = "LiveTweaks.JSON";

/// Whether the mode shows or uses such tweaks.
bool NeedsType(MenuModes mode, LiveTweakItem::ItemType type)
{
    switch (mode) {
    case MenuModes::inGame:
    case MenuModes::missionComplete:
        return type == NoCampaignEnergyCost || type == NoEventEnergyCost;
    case MenuModes::pvp1v1Lobby:
        return type == ClanPointMult || type == PvPChestMult || type == PvPTrophyMult || type == NoPvPEnergyCost;
    case MenuModes::arenaMission:
        return type == ClanPointMult || type == NoArenaEnergyCost || (type >= ArenaCashMultZ1 && type <= ArenaCashMultZ9);
    case MenuModes::eventMission:
        return type == ClanPointMult || type == NoEventEnergyCost;
    case MenuModes::map:
        return true;
    case MenuModes::campaignMission:
        return type == NoCampaignEnergyCost;
    default:
        return false;
    }
}

} // namespace

void LiveTweaksManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2(fileName, Bind<&LiveTweaksManager::Load>(this));
}

void LiveTweaksManager::Load(const std::string& json)
{
    // The entries point into items, so they must be emptied before the items go.
    cache = {};
    items.clear();
    isNew = true;
    for (const auto& tweak : ZubJson::ToRecords<SSLiveTweakInfo>(json, fileName)) {
        // One bad record costs only itself; the others are still loaded.
        try {
            items.emplace_back(tweak);
        } catch (const std::invalid_argument& error) {
            Log::Warning(fmt::format("{}: {} is left out: {}", fileName, ToJson(tweak), error.what()));
        }
    }
}

std::optional<float> LiveTweaksManager::GetActiveValue(ItemType type) const
{
    const CacheEntry& entry = cache[static_cast<std::size_t>(type)];
    // This stands in for a tweak without values and relies on the order of the enum: the
    // multipliers come before NoArenaEnergyCost and get 1, the rest 0.
    const float neutral = type < NoArenaEnergyCost ? 1 : 0;
    return entry.isActive ? std::optional(entry.item->GetValue(0, neutral)) : std::nullopt;
}

std::optional<float> LiveTweaksManager::GetActiveArenaCashMult(int regionIndex) const
{
    // An index of 8 gives ArenaCashMultZ9, but 9 would already give NoArenaEnergyCost.
    if (regionIndex < 0 || regionIndex > 8)
        return std::nullopt;
    return GetActiveValue(static_cast<ItemType>(static_cast<int>(ArenaCashMultZ1) + regionIndex));
}

void LiveTweaksManager::EachFrame()
{
    const std::int64_t second = UnixTimeSeconds(ServerClock::GetServerTime());
    if (std::exchange(lastCacheSecond, second) == second)
        return;
    cacheVersion += std::exchange(isNew, false); // Tweaks that the new file lacks have ended.
    for (std::size_t type = 1; type < cache.size(); ++type)
        if (NeedsType(currentMenuMode, static_cast<ItemType>(type)))
            ValidateCachedEntry(static_cast<ItemType>(type));
}

void LiveTweaksManager::ValidateCachedEntry(ItemType type)
{
    CacheEntry& entry = cache[static_cast<std::size_t>(type)];
    const CacheEntry earlier = entry;
    // A tweak keeps its place until its schedule ends, even in hours when it isn't active. Only
    // then does the first scheduled one of that type, in the order of the file, follow.
    if (!entry.item || !entry.item->GetIsScheduled()) {
        const auto next =
            std::ranges::find_if(items, [&](const LiveTweakItem& item) { return item.GetItemType() == type && item.GetIsScheduled(); });
        entry.item = next == items.end() ? nullptr : &*next;
    }
    entry.isActive = entry.item && entry.item->GetIsActive();
    cacheVersion += entry != earlier;
}

#include "tuning/LiveTweaksManager.described.h"
