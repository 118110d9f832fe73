// AIAction_CivilianToAlien.h: an alien that looks like a civilian, until it is shot or revealed.
#pragma once

#include "ai/hits/AIAction_Hit.h"

class SMk_Spawn;

/// The alien comes from the spawn point named as the civilian's with "_Transform" behind. A shot that kills the civilian kills the alien.
class AIAction_CivilianToAlien final : public AIAction_Hit
{
    REFLECTED_OBJECT(AIAction_CivilianToAlien)

public:
    std::string vfxCoverUpName = "PF_TransformToAlienSpotEffect"; ///< while one takes the other's place
    // The keys of what the player reads of it, before and after he has seen through it.
    std::string tagIDDisguise = "TX_EnemyTag_civilian";
    std::string tagID = "TX_EnemyTag_alien";
    std::string tagOverride = "primary"; ///< its TagType from then on

    /// The player sees through it.
    void DisguiseCompromised();
    /// The level reveals it. Nothing happens if it is dead, or revealed already.
    void MessageActivateTransform();
    bool HasTransformed() const { return hasTransformed; }

    // ---- Called by the clips of its death

    /// False if no alien came.
    bool TransformToAlien();
    void RemoveCivilianCharacter();

    void InitialiseAction() override;
    void PostCharacterSetup() override;
    int EvaluateWeight() override;
    void TakeHit(HitInfo& hit) override;

protected:
    bool CanBleed() const override { return false; }

private:
    enum class TransformSource : std::int32_t { None = -1, Reveal = 0, Death = 1 };

    bool CanHitHeadCollider(HitInfo& hit);
    void InitialiseSpawnedEnemy();
    void KillSpawnedEnemy();

    std::shared_ptr<SMk_Spawn> alienSpawn; ///< null if there is none
    Ref<AIBrain> alienBrain;
    bool hasTransformed = false;
    float deathTimer = 0;                 ///< in seconds, until the alien is killed
    std::shared_ptr<HitInfo> lastHitInfo; ///< that has killed the civilian
    TransformSource transformSource = TransformSource::None;
};
