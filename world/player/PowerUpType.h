// PowerUpType.h: what the player can switch on in a mission.
#pragma once

#include "engine/Reflect.h"

KNOWN_AS("PowerUp+PowerUpType")
enum class PowerUpType : std::int32_t { ArmourPiercing = -2, None = -1, Scanner = 0, Supercharge = 1, SlowMo = 2 };
