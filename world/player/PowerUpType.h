// PowerUpType.h: what the player can switch on in a mission.
#pragma once

#include <string_view>

#include "engine/Reflect.h"

KNOWN_AS("PowerUp+PowerUpType")
enum class PowerUpType : std::int32_t { ArmourPiercing = -2, None = -1, Scanner = 0, Supercharge = 1, SlowMo = 2 };

/// What the gadget with that friendly id switches on.
constexpr PowerUpType GetGadgetPowerupType(std::string_view weaponFID)
{
    if (weaponFID == "weaponGadgetScanner")
        return PowerUpType::Scanner;
    return weaponFID == "weaponGadgetSlowMo" ? PowerUpType::SlowMo : PowerUpType::None;
}
