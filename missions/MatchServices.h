// MatchServices.h: what the game asks of matches against other players, and what these hear of it. Whoever has an answer says so.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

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

/// Until then a callback has the answer that holds without them, and nobody listens to the events.
struct MatchServices {
    static inline Global<Callback<bool()>> isMatchOn{Bind(+[] { return false; })};
    static inline Global<Callback<bool()>> canTagInMatch{Bind(+[] { return true; })};
    static inline Global<Callback<bool(const ReplicaKey& player)>> isOnPlayersTeam{Bind(+[](const ReplicaKey&) { return false; })};
    /// What others are told that he is called. Empty if he takes no part.
    static inline Global<Callback<std::string(const ReplicaKey& player)>> clientName{
        Bind(+[](const ReplicaKey&) { return std::string(); })};
    /// Of the figure that stands for him here, or null.
    static inline Global<Callback<AIBrain*(const ReplicaKey& player)>> replicaBrain{
        Bind(+[](const ReplicaKey&) -> AIBrain* { return nullptr; })};
    /// Whether that figure shows here, and on the other player's device.
    static inline Global<Event<void(AIBrain& owner, bool localState, bool remoteState)>> replicaRenderStateChanged;
    static inline Global<Event<void(const ReplicaKey& player, int weaponIndex)>> replicaWeaponSwitched;
    /// Something odd, for the log of the match.
    static inline Global<Event<void(std::string_view text)>> matchLogged;
    /// Who listens may change the hit before it counts.
    static inline Global<Event<void(RCHit& hit)>> conditionHit;
    /// The same with what a weapon can do that somebody brings into the match.
    static inline Global<Event<void(WeaponStats& stats)>> conditionWeapon;
    /// With which his figure begins. Nothing if no match has a say in it.
    static inline Global<Callback<std::optional<float>(const ReplicaKey& player)>> figureHealth{
        Bind(+[](const ReplicaKey&) -> std::optional<float> { return std::nullopt; })};
    /// Whether the player may hear that he has that buff.
    static inline Global<Callback<bool(std::string_view buffID)>> canShowBuff{Bind(+[](std::string_view) { return true; })};
    /// The player's scope has passed over somebody.
    static inline Global<Event<void()>> scopePassed;
    /// Tells the server how the match has ended.
    static inline Global<Callback<std::shared_ptr<RequestHandle>(bool win)>> endMatch{
        Bind(+[](bool) { return std::shared_ptr<RequestHandle>(); })};
    /// For analytics. Without an answer there is nothing to tell.
    static inline Global<Callback<std::optional<MatchReport>()>> describeMatch;
    static inline Global<Callback<MatchEntryTest()>> testMatchEntry{Bind(+[] { return MatchEntryTest(); })};
    /// Tells him in a dialog how he gets such a weapon. Whether he has one already.
    static inline Global<Callback<bool(const std::shared_ptr<const MissionWeaponSpec>& requiredStats)>> checkMatchWeapon{
        Bind(+[](const std::shared_ptr<const MissionWeaponSpec>&) { return true; })};
};
