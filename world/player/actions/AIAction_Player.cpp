#include "world/player/actions/AIAction_Player.h"

namespace
{

const AIActionRegistration<AIAction_Player> player("player");

} // namespace

void AIAction_Player::OnUpdateUI() {}

ControlTrigger AIAction_Player::OnClickFire(bool /*pressed*/, bool /*held*/)
{
    return {};
}

ControlTrigger AIAction_Player::OnClickReload(bool /*pressed*/, bool /*held*/)
{
    return {};
}

ControlTrigger AIAction_Player::OnClickThermal(bool /*pressed*/, bool /*held*/)
{
    return {};
}

bool AIAction_Player::OnClickWeapon(std::string_view /*weapon*/)
{
    return false;
}

void AIAction_Player::OnProjectileCameraActive(bool /*active*/, Projectile* /*projectile*/, AIBrain* /*target*/) {}

#include "world/player/actions/AIAction_Player.described.h"
