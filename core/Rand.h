// Rand.h: random numbers. The same seed gives the same draws on every device, and several features rely on that.
#pragma once

#include <cstdint>
#include <span>

#include "engine/GlobalState.h"

/// What the generators make of their 32-bit draws. Ranges include the lower bound and not the upper, except that a float can round
/// up to it.
template<class Generator>
class RandomRanges
{
public:
    /// From 0 up.
    std::int32_t Random31() { return static_cast<std::int32_t>(Draw() >> 1); }

    /// Equal bounds draw nothing. A range of negative size counts as its unsigned 32-bit number.
    std::int32_t RandomInt(std::int32_t minval, std::int32_t maxval)
    {
        const auto size = static_cast<std::uint32_t>(maxval) - static_cast<std::uint32_t>(minval);
        return size == 0 ? minval : static_cast<std::int32_t>(static_cast<std::uint32_t>(minval) + Draw() % size);
    }
    std::int32_t RandomInt(std::int32_t maxval) { return RandomInt(0, maxval); }

    float RandomFloat() { return static_cast<float>(Random31()) * 0x1p-31f; }
    float RandomFloat(float maxval) { return RandomFloat() * maxval; }
    float RandomFloat(float minval, float maxval) { return minval + (maxval - minval) * RandomFloat(); }

private:
    std::uint32_t Draw() { return static_cast<Generator*>(this)->Random32(); }
};

class Rand
{
public:
    /// The main generator: a 64-bit xorshift with a multiplied output. A copy goes on with the same draws.
    class RandClass : public RandomRanges<RandClass>
    {
    public:
        explicit RandClass(std::uint64_t seed) { SetSeed(seed); }

        /// A normal value that is still held back, see RandomFloatNormal, survives this.
        void SetSeed(std::uint64_t seed)
        {
            state = seed ^ 0x38ECAC5FB3251641;
            state = Random64();
        }
        std::uint64_t Random64()
        {
            state ^= state >> 21;
            state ^= state << 35;
            state ^= state >> 4;
            return state * 0x2545F4914F6CDD1D;
        }
        std::uint32_t Random32() { return static_cast<std::uint32_t>(Random64()); }

        /// Normally distributed. Each second value comes from the draws of the first.
        float RandomFloatNormal(float mean, float standardDeviation);
        void RandomFill(std::span<std::uint8_t> buffer);

    private:
        std::uint64_t state;
        float heldNormal = 0;
        bool holdsNormal = false;
    };

    /// The fast generator: 32-bit and linear, for what only has to look random.
    class RandomFastClass : public RandomRanges<RandomFastClass>
    {
    public:
        explicit RandomFastClass(std::uint32_t seed) : state(seed) {}

        std::uint32_t Random32() { return state = state * 1664525 + 1013904223; }
        std::uint64_t Random64()
        {
            const std::uint64_t high = Random32();
            return high << 32 | Random32();
        }

    private:
        std::uint32_t state;
    };

    // The shared main generator. It begins each run with the seed 1.
    static RandClass& GetRandState() { return shared; }
    static void SetRandomState(const RandClass& state) { shared = state; }
    static void SetRandomSeed(std::uint64_t seed) { shared->SetSeed(seed); }
    static std::uint64_t Random64() { return shared->Random64(); }
    static std::uint32_t Random32() { return shared->Random32(); }
    static std::int32_t RandomInt() { return shared->Random31(); }
    static std::int32_t RandomInt(std::int32_t maxval) { return shared->RandomInt(maxval); }
    static std::int32_t RandomInt(std::int32_t minval, std::int32_t maxval) { return shared->RandomInt(minval, maxval); }
    static float RandomFloat() { return shared->RandomFloat(); }
    static float RandomFloat(float maxval) { return shared->RandomFloat(maxval); }
    static float RandomFloat(float minval, float maxval) { return shared->RandomFloat(minval, maxval); }

    // The shared fast generator.
    static RandomFastClass& GetRandomFastState() { return sharedFast; }
    static void SetRandomFastSeed(std::uint32_t seed) { sharedFast = RandomFastClass(seed); }
    static float RandomFastFloat(float maxval) { return sharedFast->RandomFloat(maxval); }
    static float RandomFastFloat(float minval, float maxval) { return sharedFast->RandomFloat(minval, maxval); }

    /// A third one, for choices that differ in each run and must not disturb the draws of the others.
    static RandClass& Unrepeatable();

private:
    static inline Global<RandClass> shared{RandClass(1)};
    static inline Global<RandomFastClass> sharedFast{RandomFastClass(1)};
};
