// MissionCriteriaUpdate.h: what a shot has done.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/Ref.h"

class AIBrain;
class HitInfo;
class WeaponController;

class MissionCriteriaUpdate
{
public:
    struct Kill {
        Ref<AIBrain> brain;
        std::shared_ptr<HitInfo> hit; ///< shared with the shot, which goes on to change it
    };

    /// Another shot begins, perhaps of no weapon.
    void Initialise(WeaponController* firedBy);
    /// The first hit counts, unless it was a forced kill.
    void AddBrainKilled(AIBrain& brain, HitInfo& hit);
    void RemoveBrainKilled(const AIBrain& brain);
    /// The hit that killed it, or null.
    HitInfo* GetBrainKilledEntry(const AIBrain& brain) const;
    int GetNumEnemyBrainsKilled() const;
    /// How many enemies the player has killed at once.
    int GetMultiKillHitCount() const;
    /// Tells it to each hit.
    void SetMultiKillHitCount(int count) const;
    /// What the kill camera shows: the target, which may be null, comes first. With checkRendering, the others only if they can be seen.
    std::vector<Kill> GetKillCamBrainsKilled(const AIBrain* target, bool checkRendering) const;
    /// Adds it up. With needsHitAction, only those killed that can react to hits.
    void AddFromCriteriaUpdate(const MissionCriteriaUpdate& other, bool needsHitAction);
    /// Kills those that are still alive, as the shot itself has gone astray. Whether there were any.
    bool ApplyAsFailsafe() const;

    Ref<WeaponController> weapon;
    std::vector<Kill> brainsKilled; ///< first those that are no enemies
    int numHits = 0;
    int raidBossHits = 0;
    std::int64_t raidBossDamage = 0;
};
