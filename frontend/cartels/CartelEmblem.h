// CartelEmblem.h: what a cartel's emblem is made of. It travels as one number, its codex: four colours, a pattern and a sign, which are
// positions in the server's tables. What lies beyond a table counts as its last entry.
//
//     CartelEmblem emblem(cartel.icon);
//     emblem.sign = 4;
//     cartel.icon = emblem.GetCodex();
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Math.h"

struct CartelEmblem {
    /// Shown for who is in no cartel.
    static constexpr std::int32_t emptyIconCodex = 1013693;

    CartelEmblem() = default;
    explicit CartelEmblem(std::int32_t codex);
    std::int32_t GetCodex() const;

    std::int32_t baseColour = 0;
    std::int32_t patternColour = 0;
    std::int32_t signColour = 0;
    std::int32_t frameColour = 0;
    std::int32_t pattern = 0;
    std::int32_t sign = 0;

    // ---- The tables. They are empty until the server's constants have come

    /// Those that can't be read are magenta.
    static const std::vector<Color>& GetColours();
    static std::int32_t GetPatternCount();
    static std::int32_t GetSignCount();
    /// Patterns and signs are the same pictures.
    static std::string GetPicturePath(std::int32_t index);
};
