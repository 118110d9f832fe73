// AIAction_Hit.h: turns hits into damage, and the last one into a death.
#pragma once

#include "ai/brain/AIAction.h"

class AIAction_Hit : public AIAction
{
    REFLECTED_OBJECT(AIAction_Hit)

public:
    float headshotMultiplier = 1;  ///< of their damage
    std::string buffTypes;         ///< what else changes damage, as "AlienDamage.RobotDamage"; the mission's theme tells if it's empty
    std::string vfx;               ///< the projectile whose blood shows in place of the shot's own
    bool allowHeadRemoval = false; ///< by a head shot that kills

    std::string deathSound = "NSV/NME_Die";
    std::string timelineDeath;            ///< a range of the figure's timeline, in place of its clips
    float deathEffectExplosionDelay = -1; ///< in seconds; below 0 as long as for all figures
    bool reparentOnDeath = true;          ///< leaves the vehicle that carries it

    bool allowRagdoll = true;
    bool doRDCrouchCheck = true; ///< those who crouch fall otherwise
    bool fallForward = false;
    bool ragdollExitHeli = false; ///< falls out of what it looks out of
    float scaleForce = 1;         ///< of bullets
    float blastMult = 2;          ///< the same for two weapons at once
    float flyUpBoost = 2000;      ///< of explosions

    void InitialiseAction() override;
    void LateInit() override;
    int EvaluateWeight() override;
    bool ActionProcessHit(HitInfo& hit) override;
    /// Whether a clip or effect shows the death, now or soon. If not, the ragdoll does.
    bool DoDeathAnimAndVFX(HitInfo* hit);
    /// A scale of 0 or less counts as none.
    virtual void DoRagdoll(HitInfo& hit, float forceScale);
    /// The same when the clip of the death asks for it.
    void DoRagdoll_DAC(HitInfo& hit, float forceScale);

protected:
    /// Changes the hit's damage.
    virtual void ApplyBuffs(HitInfo& /*hit*/) {}
};
