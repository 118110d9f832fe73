// AIAction_Player.h: makes a brain the player's. The HUD reaches him through it.
#pragma once

#include "world/player/actions/AIAction_AttackerWeapon.h"

class Projectile;
class ShieldDestruction;

class AIAction_Player : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_Player)

public:
    void InitialiseAction() override;
    void PostCharacterSetup() override;
    void OnRemove() override;
    int EvaluateWeight() override { return Evaluation(ActionWeights::BACKGROUND, "Player"); }
    void BrainUpdate() override;
    bool ActionProcessHit(HitInfo& hit) override;

    // ---- For the HUD

    /// After the HUD's own frame: forgets the requests of the last one.
    void OnUpdateUI();
    ControlTrigger OnClickFire(bool pressed, bool held);
    ControlTrigger OnClickReload(bool pressed, bool held);
    ControlTrigger OnClickThermal(bool pressed, bool held);
    /// Whether he may take it now.
    bool OnClickWeapon(std::string_view weapon);
    /// The kill camera begins or ends. The target is null if the shot kills none.
    void OnProjectileCameraActive(bool active, Projectile* projectile, AIBrain* target);

private:
    /// To either side, in degrees.
    void SetWeaponAimAngles(float viewAngle);
    /// Whether his luck spares him the hit.
    bool Evades(const HitInfo& hit) const;
    /// Whether it takes all of it.
    bool TryHitShield(HitInfo& hit) const;

    TRANSIENT float timeSinceLastDamage = 0; ///< in seconds
};
