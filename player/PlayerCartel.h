// PlayerCartel.h: which cartel a player is in, as others see it.
#pragma once

#include <cstdint>
#include <string>

struct PlayerCartel {
    enum class State { None, Loading, Known };
    State state = State::None;
    std::string name;           ///< once it's known
    std::int64_t iconCodex = 0; ///< its emblem

    bool operator==(const PlayerCartel&) const = default;
};
