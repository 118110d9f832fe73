// MatchDefinition.h: a map on which players compete, and when it's on.
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/Reflect.h"
#include "server/ServerTime.h"

/// One kind of match, such as those of the arena, has a class of its own, which adds fields.
struct MatchDefinition {
    REFLECTED(MatchDefinition)

    virtual ~MatchDefinition() = default;
    const reflect::Type& GetType() const { return GetActualType(); }

    std::string friendlyID; ///< others in the same context have others
    std::string matchModes; ///< words that say how it's played, such as "ArmourBestOf3"

    // The mission whose level it uses
    std::string missionRegion;
    std::string missionUID;
    std::string missionStage; ///< a number

    std::string mapTitle; ///< the key of a text, or empty
    std::string iconPath;
    std::vector<std::string> iconColours;
    std::string iconPathWhite;
    std::int32_t autoTagTime = 0; ///< after so many seconds of a round, all see where the others are
    std::int32_t roundTime = 0;   ///< how long a round may last, in seconds

    TRANSIENT std::string context; ///< of the schedule to which it belongs: see MatchScheduleManager

    // In the player's language.
    std::string ResolvedMapTitle() const;
    std::string ResolvedMapInfo() const;
    std::string ResolvedMapRegion() const;
    std::string ResolvedMapRegionShort() const; ///< as on a luggage tag

private:
    virtual const reflect::Type& GetActualType() const { return reflectedType; }
};

/// Those that begin at the same moment take turns from then on, each as long as it says.
struct MatchScheduleItem {
    REFLECTED(MatchScheduleItem)

    std::string matchFID;       ///< the friendly id of the match
    std::string startDate;      ///< "2024-3-1"
    std::int32_t startTime = 0; ///< the hour of that day
    std::int32_t durationHours = 0;
    std::int32_t durationMinutes = 0;

    std::chrono::minutes GetDuration() const { return std::chrono::hours(durationHours) + std::chrono::minutes(durationMinutes); }
    /// Throws std::invalid_argument if there is no such day or hour.
    ServerTime StartDate() const;
};
