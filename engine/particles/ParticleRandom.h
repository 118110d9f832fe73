// ParticleRandom.h: random numbers for particles, which follow from a seed and from who asks.
#pragma once

#include <cstdint>

#include "engine/Math.h"

class ParticleRandom
{
public:
    explicit ParticleRandom(std::uint32_t seed) : state(seed) {}

    /// From 0 to 1.
    float Next() { return ToShare(Mix(state += 0x9E3779B9)); }
    float Next(float from, float to) { return from + (to - from) * Next(); }
    /// Any direction is as likely as any other.
    Vector3 NextDirection()
    {
        const float z = Next(-1, 1), turn = Next(0, 2 * std::numbers::pi_v<float>), width = std::sqrt(1 - z * z);
        return {std::cos(turn) * width, std::sin(turn) * width, z};
    }

    /// What the particle draws for that purpose: the same all its life.
    static float Of(std::uint32_t particle, std::uint32_t purpose) { return ToShare(Mix(particle * 0x85EBCA6B + purpose * 0x9E3779B9)); }
    static std::uint32_t Mix(std::uint32_t number)
    {
        number = (number ^ number >> 16) * 0x7FEB352D;
        number = (number ^ number >> 15) * 0x846CA68B;
        return number ^ number >> 16;
    }

private:
    static float ToShare(std::uint32_t number) { return float(number >> 8) * 0x1p-24f; }

    std::uint32_t state;
};
