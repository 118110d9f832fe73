// TunableSettings.h: what the remote tuning service can change in a running game.
#pragma once

#include <cstdint>
#include <string>

#include "engine/Reflect.h"

struct TunableSettings {
    REFLECTED(TunableSettings)

    std::int32_t settingA = 1;
    std::string settingB = "default";
};
