// AIAction_Destructible.h: things that can be shot to pieces, such as barrels, and may hurt whoever stands beside them.
#pragma once

#include "ai/brain/AIAction.h"

class CharController;
class TimelineController;

/// They need no AIAction_Hit. A test shot finds the same victims as the real one, and leaves no trace.
class AIAction_Destructible final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Destructible)

public:
    std::string deadRange = "Dead"; ///< of its timeline. It must end with Continue, or the thing never goes
    bool removeAfterTLDeath = true; ///< once that is over
    float healthOverride = -1;      ///< unless above 0, it keeps its health, or has 1

    float splashRadius = 0; ///< in metres; 0 for no explosion
    float splashDamage = 0;
    bool allowSplashDamage = true;
    // The mission may tell how much.
    bool splashDamageEnemyHealthOverride = false; ///< as much as its enemies' health, multiplied by the next one
    float splashDamageMult = 1;
    bool useMissionMult = false; ///< more if its enemies have more health than usual

    bool canBeShot = true; ///< otherwise only the level's script destroys it
    bool splashHitOnly = false;
    bool firstHitDetonateOnly = false; ///< a shot that has gone through somebody doesn't count, if it explodes
    bool hitTargetCharOnly = false;    ///< its explosion hurts only that one
    TRANSIENT Ref<CharController> targetChar;

    void InitialiseAction() override;
    void PostCharacterSetup() override;
    int EvaluateWeight() override;
    bool CanActionProcessHit(HitInfo& hit) override;
    bool ActionProcessHit(HitInfo& hit) override;

private:
    bool Explodes() const { return allowSplashDamage && splashRadius > 0 && splashDamage > 0; }
    void DoSplashDamage(HitInfo& hit);

    Ref<TimelineController> timeline; ///< null if it has none
    bool isDead = false;
};
