// LiveTweaksManager.h: which of the server's scheduled tweaks apply now.
//
//     const float trophies = won * LiveTweaksManager::Instance()->GetActivePvPTrophyMult().value_or(1);
#pragma once

#include "core/Singletons.h"
#include "tuning/LiveTweakItem.h"

class IDataFileProvider;

/// Of each type there is at most one tweak at a time: the first of the file, until its time is over. It is judged once a second, and
/// only in those menu modes that show or use its type; in the others things stay as they were.
class LiveTweaksManager : public MonoSingletonAuto<LiveTweaksManager>
{
    REFLECTED_OBJECT(LiveTweaksManager)

public:
    using ItemType = LiveTweakItem::ItemType;

    /// Requests the file with all tweaks, which takes the place of those before. What is wrong in it is logged and left out.
    void LoadData(IDataFileProvider& provider);

    /// Nothing while no such tweak is active.
    std::optional<float> GetActiveValue(ItemType type) const;
    std::optional<float> GetActiveClanPointMult() const { return GetActiveValue(ItemType::ClanPointMult); }
    std::optional<float> GetActiveFreeChestMult() const { return GetActiveValue(ItemType::FreeChestMult); }
    std::optional<float> GetActivePvPChestMult() const { return GetActiveValue(ItemType::PvPChestMult); }
    std::optional<float> GetActivePvPTrophyMult() const { return GetActiveValue(ItemType::PvPTrophyMult); }
    /// Regions count from 0. There are tweaks for nine.
    std::optional<float> GetActiveArenaCashMult(int regionIndex) const;
    bool GetActiveNoEnergyCost_Arena() const { return GetActiveValue(ItemType::NoArenaEnergyCost).has_value(); }
    bool GetActiveNoEnergyCost_Campaign() const { return GetActiveValue(ItemType::NoCampaignEnergyCost).has_value(); }
    bool GetActiveNoEnergyCost_Event() const { return GetActiveValue(ItemType::NoEventEnergyCost).has_value(); }
    bool GetActiveNoEnergyCost_PvP() const { return GetActiveValue(ItemType::NoPvPEnergyCost).has_value(); }

    /// Another number whenever a tweak begins, ends or changes: screens compare it with the one that they have shown.
    std::int64_t GetCacheVersion() const { return cacheVersion; }

    void EachFrame() override;

private:
    struct CacheEntry {
        const LiveTweakItem* item = nullptr;
        bool isActive = false;

        bool operator==(const CacheEntry&) const = default;
    };

    void Load(const std::string& json);
    void ValidateCachedEntry(ItemType type);

    std::vector<LiveTweakItem> items;
    std::array<CacheEntry, 18> cache; ///< one for each type
    bool isNew = false;               ///< loaded since the last check
    std::int64_t cacheVersion = 0;
    std::int64_t lastCacheSecond = -1;
};
