// FPSStats.h: how smoothly a mission ran, for analytics.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

/// Counts frames by their rate. A short hitch of slow frames counts, a longer one doesn't: the device was busy with something else.
class FPSStats
{
public:
    /// All in frames per second, but the last.
    struct FPSTotals {
        std::int32_t average = 0; ///< at most 60
        std::int32_t median = 0;
        std::int32_t min = 0;
        std::int32_t max = 0;
        std::int32_t acceptableShare = 0; ///< of frames from 30 on, in per cent

        bool operator==(const FPSTotals&) const = default;
    };

    void AddTimeDelta(float seconds);
    /// Rates that were hardly seen are left out. The last totals again while there is nothing to sum up.
    FPSTotals ProcessStats(bool reset);
    /// Begins anew: neither the last totals nor a hitch that goes on remain.
    void ResetStats();

private:
    void FlushStats();

    std::array<std::int32_t, 120> fpsTable{}; ///< frames by their whole rate
    std::vector<std::int32_t> fpsValueCache;  ///< the rates of the hitch that goes on
    FPSTotals totals;
};
