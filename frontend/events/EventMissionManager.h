// EventMissionManager.h: the missions that are played for events, and their rules.
//
// It remembers nothing of a mission: who starts one fills its MissionEvent.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/Singletons.h"
#include "frontend/events/EventItem.h"
#include "missions/schedule/MatchDefinition.h"

class IDataFileProvider;
struct MetaMissionData;

/// A mission for each difficulty.
struct EventMissionMatchDefinition : MatchDefinition {
    REFLECTED(EventMissionMatchDefinition)

    std::vector<std::string> missionStages; ///< by difficulty
    std::string evtContext;                 ///< the schedule to which it belongs. Of any other text, only events name it
    std::string evtContent;

private:
    const reflect::Type& GetActualType() const override { return reflectedType; }
};

struct EventMissionMatchScheduleItem : MatchScheduleItem {
    REFLECTED(EventMissionMatchScheduleItem)

    std::string evtContext;
};

class EventMissionManager final : public MonoSingletonAuto<EventMissionManager>
{
    REFLECTED_OBJECT(EventMissionManager)

public:
    static constexpr int costStaminaMin = 1; ///< the smallest energy that a mission takes

    using Match = std::shared_ptr<const EventMissionMatchDefinition>;

    // ---- Data

    void LoadData(IDataFileProvider& provider);
    /// In the order of the file.
    const std::vector<Match>& EventMatchDefinitions() const { return matches; }
    /// Of any schedule, or of none. Null if there is none.
    Match EventMatchDefinition(std::string_view friendlyID) const;

    void OnCreate() override;

private:
    void SetMatches(std::vector<EventMissionMatchDefinition> definitions);

    TRANSIENT std::vector<Match> matches;
};

/// The mission that is played for the event now. Null if there is none of that difficulty, or if its region isn't loaded.
std::shared_ptr<const MetaMissionData> GetScheduledMatchData(const EventItem& event, int difficulty);
std::string GetDifficultyText(int difficulty);

// ---- Medals for kills

/// How many a mission can bring at most, and why.
struct KillMedalLimit {
    int base = 0; ///< of its difficulty
    int squad = 0;
    int perks = 0;
    int energy = 0; ///< for more than the smallest
    int overkill = 0;
    int weapon = 0;      ///< by the buffs of the equipped one,
    int weaponBonus = 0; ///< and by what it's worth in such events

    int GetTotal() const { return base + squad + perks + energy + overkill + weapon + weaponBonus; }
};
KillMedalLimit GetKillMedalsMax(const EventItem& event, int difficulty, int energy);

// ---- Overkill: once all have collected enough points, everything counts more for a while

struct OverkillPoints {
    std::int64_t points = 0;
    std::int64_t threshold = 0;
    std::int64_t triggered = 0; ///< how often it has been so far
    std::int64_t reduction = 0; ///< which the threshold already has, and which may leave nothing of it
    bool exists = false;        ///< not in events for which the settings name no thresholds

    /// What a bar shows, which is full at the threshold.
    std::int64_t GetClamped() const { return threshold > 0 ? std::min(points, threshold) : points; }
};
OverkillPoints GetOverkillPoints(const EventItem& event);
/// Zero if it isn't on.
ServerTime::Span GetOverkillTimeRemaining(const EventItem& event);
inline bool GetIsOverkillActive(const EventItem& event)
{
    return GetOverkillTimeRemaining(event) > ServerTime::Span::zero();
}

// ---- Hidden targets. Missions are named by the ids of set and mission, with ":" between them

struct HiddenTarget {
    LiveEvent event; ///< null if the mission hides none
    bool isCollected = false;
};
HiddenTarget FindHiddenTarget(std::string_view mission);
/// The event in whose missions the player can find some now, or null.
LiveEvent FindHiddenTargetEvent();
/// Whether a target of that id may appear in the mission that the player has chosen.
bool CanSpawnHiddenTarget(std::string_view hiddenTargetID);
