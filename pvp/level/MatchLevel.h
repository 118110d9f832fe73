// MatchLevel.h: where the players of a match stand in its level, round after round, and what comes and goes with them.
#pragma once

#include <cstdint>
#include <span>

#include "core/Singletons.h"
#include "pvp/level/MatchScenario.h"
#include "world/player/AimBlend.h"

class PVPMatch;
struct MetaPvPProfile;
class ScenarioManager;
class SessionScenario;

/// Of so many places, that which a player with this seed gets in a round, which count from 1: each one comes once before any comes again.
/// Both games reckon it for both players, also who has come back to the match.
int GetPlaceOfRound(std::span<const int> places, std::uint64_t seed, int round);

class MatchLevel final : public MonoSingletonAuto<MatchLevel>
{
    REFLECTED_OBJECT(MatchLevel)

public:
    /// The point where he stands in this round. Nothing if he doesn't.
    std::optional<int> GetPlace(const ReplicaKey& player) const;
    /// What the player's last shot has hit: he looks there if it has won the round. The target may be null.
    void SetAimCameraOverride(const AimBlend& blend, SceneObject* target);
    /// The other one lives, although a shot here has killed his figure.
    void RestoreOpponents(const PVPMatch& match);

    /// False without a match. Throws std::runtime_error if there is no place for somebody.
    bool OnScenarioDataLoaded(SessionScenario& loaded);

    void OnCreate() override;

private:
    void PrepareRound(PVPMatch& match);
    void SpawnPlayerItems(PVPMatch& match, const ReplicaKey& player, ScenarioManager& scenario);
    void TrySpawnDecoy(const PVPMatch& match, const ReplicaKey& player, ScenarioManager& scenario);
    void OnSpawnsComplete(const ReplicaKey& player, ScenarioManager& scenario) const;
    void StartRound(PVPMatch& match);
    void EndRound(PVPMatch& match, const struct RoundResult& result);
    void ClearRound(PVPMatch& match);
    /// For the round that isn't over yet, as the server counts them.
    static int FindNextPlace(const PVPMatch& match, const MetaPvPProfile& profile, const std::vector<int>& points);
    void SpawnIntroCamera(const PVPMatch& match, ScenarioManager& scenario);
    void UpdateIntroCamera(PVPMatch& match);

    MatchPlaces places;
    Map<ReplicaKey, int> placed;
    std::vector<int> decoys; ///< the points where they stand
    float introCameraBlend = 0;
    std::optional<AimBlend> aimBlend; ///< nothing before the player's last shot of the round
    Ref<SceneObject> aimTarget;
};
