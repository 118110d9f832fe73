// AIAction_Player.h: makes a brain the player's. The HUD reaches him through it.
#pragma once

#include "world/player/actions/AIAction_AttackerWeapon.h"

class Projectile;

class AIAction_Player : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_Player)

public:
    /// After the HUD's own frame: forgets the requests of the last one.
    void OnUpdateUI();
    ControlTrigger OnClickFire(bool pressed, bool held);
    ControlTrigger OnClickReload(bool pressed, bool held);
    ControlTrigger OnClickThermal(bool pressed, bool held);
    /// Whether he may take it now.
    bool OnClickWeapon(std::string_view weapon);
    /// The kill camera begins or ends. The target is null if the shot kills none.
    void OnProjectileCameraActive(bool active, Projectile* projectile, AIBrain* target);
};
