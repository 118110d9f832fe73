// LiveTweakItem.h: changes to the game's numbers that the server schedules.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Reflect.h"
#include "server/ServerTime.h"

/// A tweak as the data file has it.
struct SSLiveTweakInfo {
    REFLECTED(SSLiveTweakInfo)

    KEY("Name") std::string name;
    KEY("StartDate") std::string startDate; ///< as in "2024-03-01", on the server's clock
    KEY("StartHour") std::int32_t startHour = 0;
    KEY("EndDate") std::string endDate;
    KEY("EndHour") std::int32_t endHour = 0;
    KEY("Duration") std::int32_t duration = 0; ///< in hours from the start, or from that of each period
    KEY("Type") std::string type;
    KEY("Value") std::vector<float> value;
    KEY("Repeat") std::string repeat; ///< "Days", or anything else for a tweak that doesn't repeat
    KEY("RepeatPeriod") std::int32_t repeatPeriod = 0;
};

class LiveTweakItem
{
public:
    enum class ItemType : std::int32_t {
        Unknown = 0,
        ClanPointMult = 1,
        FreeChestMult = 2, ///< of the time until the next free chest
        PvPChestMult = 3,  ///< of the time in which a chest opens
        PvPTrophyMult = 4,
        ArenaCashMultZ1 = 5, ///< one for each region
        ArenaCashMultZ2 = 6,
        ArenaCashMultZ3 = 7,
        ArenaCashMultZ4 = 8,
        ArenaCashMultZ5 = 9,
        ArenaCashMultZ6 = 10,
        ArenaCashMultZ7 = 11,
        ArenaCashMultZ8 = 12,
        ArenaCashMultZ9 = 13,
        NoArenaEnergyCost = 14,
        NoCampaignEnergyCost = 15,
        NoEventEnergyCost = 16,
        NoPvPEnergyCost = 17,
    };

    /// Throws std::invalid_argument for an unknown type, days that don't exist and an end before the start.
    explicit LiveTweakItem(const SSLiveTweakInfo& info);

    ItemType GetItemType() const { return itemType; }
    float GetValue(std::size_t index, float defaultValue) const { return index < values.size() ? values[index] : defaultValue; }

    /// From its start to its end, both included.
    bool GetIsScheduled() const;
    bool GetIsScheduled(DateTime now) const;
    /// In some hours of that time, or all of it.
    bool GetIsActive() const;
    bool GetIsActive(DateTime now) const;

private:
    ServerTime startTime;
    ServerTime endTime;
    std::chrono::hours duration;
    std::chrono::hours period{}; ///< 0 if it doesn't repeat
    ItemType itemType;
    std::vector<float> values;
};
