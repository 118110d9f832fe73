// MatchServices.h: what the game asks of matches against other players, and what these hear of it. See Hook.h.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"

class AIBrain;
class RequestHandle;
struct MatchReport;
struct MissionWeaponSpec;
struct RCHit;
struct ReplicaKey;
struct WeaponStats;

/// Whether the player may take part in matches.
struct MatchEntryTest {
    bool passed = true;                                     ///< He has a rifle that is good enough.
    std::shared_ptr<const MissionWeaponSpec> requiredStats; ///< null for none
    std::string swapToID;                                   ///< that rifle, if it isn't the one that he has equipped
};

struct MatchServices {
    static inline Hook<bool()> isMatchOn{[] { return false; }};
    static inline Hook<bool()> canTagInMatch{[] { return true; }};
    static inline Hook<bool(const ReplicaKey& player)> isOnPlayersTeam{[](const ReplicaKey&) { return false; }};
    /// What others are told that he is called. Empty if he takes no part.
    static inline Hook<std::string(const ReplicaKey& player)> clientName{[](const ReplicaKey&) { return std::string(); }};
    /// Of the figure that stands for him here, or null.
    static inline Hook<AIBrain*(const ReplicaKey& player)> replicaBrain{[](const ReplicaKey&) -> AIBrain* { return nullptr; }};
    /// Whether that figure shows here, and on the other player's device.
    static inline Global<Event<void(AIBrain& owner, bool localState, bool remoteState)>> replicaRenderStateChanged;
    static inline Global<Event<void(const ReplicaKey& player, int weaponIndex)>> replicaWeaponSwitched;
    /// Something odd, for the log of the match.
    static inline Global<Event<void(std::string_view text)>> matchLogged;
    /// Who listens may change the hit before it counts.
    static inline Global<Event<void(RCHit& hit)>> conditionHit;
    /// Who listens may change what a weapon can do that somebody brings into the match.
    static inline Global<Event<void(WeaponStats& stats)>> conditionWeapon;
    /// With which his figure begins. Nothing if no match has a say in it.
    static inline Hook<std::optional<float>(const ReplicaKey& player)> figureHealth{
        [](const ReplicaKey&) -> std::optional<float> { return std::nullopt; }};
    /// Whether the player may hear that he has that buff.
    static inline Hook<bool(std::string_view buffID)> canShowBuff{[](std::string_view) { return true; }};
    /// The player's scope has passed over somebody.
    static inline Global<Event<void()>> scopePassed;
    /// Tells the server how the match has ended.
    static inline Hook<std::shared_ptr<RequestHandle>(bool win)> endMatch{[](bool) { return std::shared_ptr<RequestHandle>(); }};
    /// For analytics. Nothing without a match.
    static Hook<std::optional<MatchReport>()> describeMatch;
    static inline Hook<MatchEntryTest()> testMatchEntry{[] { return MatchEntryTest(); }};
    /// Tells him in a dialog how he gets such a weapon. Whether he has one already.
    static inline Hook<bool(const std::shared_ptr<const MissionWeaponSpec>& requiredStats)> checkMatchWeapon{
        [](const std::shared_ptr<const MissionWeaponSpec>&) { return true; }};
};
