// AIAction_ZombieHit.h: zombies flinch, glow, and dissolve when they are dead.
#pragma once

#include <vector>

#include "ai/hits/AIAction_Hit.h"

class SceneObject;

class AIAction_ZombieHit : public AIAction_Hit
{
    REFLECTED_OBJECT(AIAction_ZombieHit)

public:
    float kneeDeathChance = 0.25f;              ///< that a head shot lets it fall forward, from 0 to 1
    std::string effects = "GLO_ZombieEyeGlows"; ///< the name of the objects that glow
    float headDamageMult = 5;                   ///< of head shots
    bool multiHitReact = true;                  ///< it flinches again before the last time is over
    float hitReactChance = 1;                   ///< that it flinches, from 0 to 1
    std::string type = "melee";                 ///< "boomer" and "spitter" glow in other colours

    void LateInit() override;
    void PostCharacterSetup() override;
    void TakeHit(HitInfo& hit) override;

private:
    void DoZombieProcessActionHit(HitInfo& hit);
    void HandleDeath(HitInfo& hit);
    void HandleHeadshot();
    void HandleDirectionalHit();

    std::vector<Ref<SceneObject>> effectsObj;
};

/// Who is dead isn't hit any more, and goes once all of it has dissolved.
class AIAction_DissolveHit final : public AIAction
{
    REFLECTED_OBJECT(AIAction_DissolveHit)

public:
    float dissolveDelay = 0.25f; ///< in seconds, after a hit
    int activeDissolvers = 0;    ///< that are still at work

    /// In seconds.
    void SetDissolveDelay(float delay) { dissolveDelayTimer = delay; }
    /// One of them is done.
    void DissolveComplete();

    bool ActionProcessHit(HitInfo& hit) override;
    void BrainUpdate() override;

private:
    float dissolveDelayTimer = 0;
};
