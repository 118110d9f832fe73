// AIAction_HitVariants.h: figures that hits hurt in ways of their own.
#pragma once

#include "ai/hits/AIAction_Hit.h"

/// How much it suffers depends on the type of the weapon.
class AIAction_HitSponge final : public AIAction_Hit
{
    REFLECTED_OBJECT(AIAction_HitSponge)

public:
    // Of all damage.
    float rifle = 5;
    float assault = 1;
    float shotgun = 3.5f;
    float automatic = 1;
    float pistol = 1;
    // Of head shots, in addition. A weapon of another type has the usual one.
    float rifleHead = 2;
    float assaultHead = 1.5f;
    float shotgunHead = 3;
    float automaticHead = 1.5f;
    float pistolHead = 2;

    std::string ActionStatus() override;

protected:
    void ApplyBuffs(HitInfo& hit) override;
};

/// Bears so many shots, whatever they are.
class AIAction_HitCivilian final : public AIAction_Hit
{
    REFLECTED_OBJECT(AIAction_HitCivilian)

public:
    bool doEnemyCheck = true; ///< those of enemies hurt him as much as anybody
    float hitCount = 6;
    float rejectDelay = 0.2f;     ///< in seconds of real time, after each hit
    float nexthitAllowedTime = 0; ///< such a time; unless it is above 0, there is no delay

    bool CanActionProcessHit(HitInfo& hit) override;
    void TakeHit(HitInfo& hit) override;
    void PostCharacterSetup() override;

protected:
    void ApplyBuffs(HitInfo& hit) override { SpareFriend(hit); }
};

/// Its clips tell when it can be hurt.
class AIAction_HitVulnerable final : public AIAction_Hit
{
    REFLECTED_OBJECT(AIAction_HitVulnerable)

public:
    bool animValControl = true;         ///< otherwise it never counts as vulnerable
    bool triggerOnVulnerableHit = true; ///< the clips hear of it
    bool rejectIfNotVulnerable = false; ///< otherwise it can always be hurt

    void TakeHit(HitInfo& hit) override;
    std::string ActionStatus() override;

private:
    bool isVulnerable = false; ///< it was, when it was hit last
};
