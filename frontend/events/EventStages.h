// EventStages.h: the stages of an event with missions: difficulties that open one after the other, or the slots of its raid bosses.
//
//     const EventSituation now = EventSituation::Look(event);
//     if (now.IsOpen(2))
//         World::StartTask(Play(now.GetMission(2), MakeMissionEvent(now, 2, energy)));
//
// All are plain functions of what the server has told, so that a screen looks anew whenever something has changed.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "frontend/events/EventItem.h"

struct EventMissionMatchDefinition;
struct MetaMissionData;
struct MissionEvent;
struct RaidBoss;
struct RaidSlot;

/// By its ids. All are empty if there is none.
struct EventMissionPlace {
    std::string region, set, mission;

    bool operator==(const EventMissionPlace&) const = default;
};

/// An event, as it is for the player at some moment.
struct EventSituation {
    LiveEvent event; ///< may be null
    std::shared_ptr<const EventMissionMatchDefinition> match;
    EventItem::ActiveState state = EventItem::ActiveState::Unknown;
    std::vector<std::int64_t> earned;                   ///< medals of each difficulty, since the present match began
    std::shared_ptr<const std::vector<RaidSlot>> slots; ///< of a raid; else null
    DateTime now;

    static EventSituation Look(LiveEvent event);

    bool IsRaid() const { return event && event->type == LeaderboardEventType::RaidBoss; }
    bool IsLive() const { return state == EventItem::ActiveState::Live; }
    int GetStageCount() const;
    bool IsOpen(int stage) const;
    std::int64_t GetEarned(int stage) const;
    /// In that slot now. Null if there is none.
    const RaidBoss* GetBoss(int slot, int historicDelta = 0) const;
    EventMissionPlace GetMission(int stage) const;
    /// Null if its region isn't loaded.
    std::shared_ptr<const MetaMissionData> GetMissionData(int stage) const;
    /// With which it is to be played. Empty if any will do.
    std::string GetWeaponType(int stage) const;
};

/// How many medals of the stage before it a difficulty takes: its entry, less those of all before it.
std::int64_t GetStageThreshold(const std::vector<std::int32_t>& unlocks, int stage);
/// When the match that is on began, in whole seconds. An event that has a match of its own has only that one.
ServerTime GetMatchStart(const EventItem& event, const EventMissionMatchDefinition& match);

// ---- What a stage shows

/// What a touch does.
enum class StageTap {
    None,
    Explain, ///< tells what the stage lacks, or collects what a boss has left
    Enter    ///< plays it, or buys it
};

struct StageView {
    int stage = 0;
    bool isShown = false;
    bool isLocked = false;
    bool isNext = false;          ///< the hardest that is open
    std::string title;            ///< difficulty, or the boss's name
    std::string value;            ///< what it brings, with its icon
    std::string picture;          ///< the path of a material, or empty
    std::string prompt;           ///< what it lacks, or how the boss is
    std::int64_t progress = 0;    ///< these two: how far its bar is filled
    std::int64_t progressMax = 0; ///< 0 for no bar
    bool isHealth = false;        ///< it's what the boss has left
    std::string progressText;     ///< on it
    std::string cartelInfo;       ///< how many members have attacked
    std::string weaponInfo;       ///< with what, and the boss's level
    std::string actionPrompt;     ///< above the button
    std::string actionText;       ///< on it, unless there is a price. Without either there is no button
    std::string actionCost;       ///< "commodityHard:20"
    bool isActionEnabled = false;
    StageTap panelTap = StageTap::None;
    StageTap buttonTap = StageTap::None;
    std::string smallText;   ///< all that fits on a small button,
    std::string smallSprite; ///< and the icon before it; may be empty

    bool operator==(const StageView&) const = default;
};
StageView DescribeStage(const EventSituation& situation, int stage);

/// What opens a stage at once: the first that is still closed, whichever was touched.
struct StageOffer {
    int stage = 0;
    std::string title, prompt, purchasePrompt, cost;
};
/// Nothing for an open one, and for one that is too far away.
std::optional<StageOffer> FindStageOffer(const EventSituation& situation, int stage);
/// Empty if it can't be bought.
std::string GetStageCost(const EventSituation& situation, int stage);
/// A stage that is bought now would be of no use any more.
bool IsTooLateToBuy(const EventItem& event);

/// All that the mission is told. The energy is what the player stakes.
std::shared_ptr<MissionEvent> MakeMissionEvent(const EventSituation& situation, int stage, int energy);
