// CharacterStates.h: how a figure moves, as a number and as a text for developers.
#pragma once

#include <cstdint>
#include <string_view>

struct CharacterStates {
    static constexpr std::int32_t Idle = 0;
    static constexpr std::int32_t Walk = 1;
    static constexpr std::int32_t Jump = 2;
    static constexpr std::int32_t Count = 3;

    static constexpr std::string_view ToString(std::int32_t state)
    {
        constexpr std::string_view names[Count] = {"IDLE", "WALK", "JUMP"};
        return state >= 0 && state < Count ? names[state] : "UNKNOWN";
    }
};
