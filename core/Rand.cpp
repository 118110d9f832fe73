/*
 * Draws normally distributed floats and random bytes from a generator's own state, and holds one
 * generator seeded by the device on first use.
 */
#include "core/Rand.h"

#include <random>

Rand::RandClass& Rand::Unrepeatable()
{
    static RandClass generator(std::random_device{}());
    return generator;
}

float Rand::RandClass::RandomFloatNormal(float mean, float standardDeviation)
{
    // Held without mean and deviation, so those of the current call apply.
    if (std::exchange(holdsNormal, false))
        return mean + heldNormal * standardDeviation;
    // A point in the unit circle gives two values.
    float x, y, squaredRadius;
    do {
        x = 2 * RandomFloat() - 1;
        y = 2 * RandomFloat() - 1;
        squaredRadius = x * x + y * y;
    } while (squaredRadius >= 1 || squaredRadius == 0);
    const float factor = std::sqrt(-2 * std::log(squaredRadius) / squaredRadius);
    heldNormal = y * factor;
    holdsNormal = true;
    return mean + x * factor * standardDeviation;
}

void Rand::RandClass::RandomFill(std::span<std::uint8_t> buffer)
{
    // Each byte costs a whole 64-bit draw, of which the low 8 bits stay.
    for (std::uint8_t& byte : buffer)
        byte = static_cast<std::uint8_t>(Random64());
}
