// A token that the texts of players may have.
#include "world/player/actions/AIAction_AttackerWeapon.h"

namespace
{

/// Never has his hands: he works the bolt as a part of his shot, see AIAction_AttackerWeaponFire.
class AIAction_AttackerWeaponBolt final : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_AttackerWeaponBolt)

public:
    int EvaluateWeight() override { return ActionWeights::INACTIVE; }
};
DESCRIBE(AIAction_AttackerWeaponBolt, AIAction_AttackerWeapon){};

const AIActionRegistration<AIAction_AttackerWeaponBolt> bolt("attackerweaponbolt");

} // namespace
