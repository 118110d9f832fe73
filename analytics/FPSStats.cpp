/*
 * Sums up frame rates as a histogram with one counter for each whole rate. AddTimeDelta fills it,
 * holding slow frames back in a cache until a faster one shows that the hitch is over.
 * ProcessStats turns the counters into totals, which it keeps for calls that find no frames.
 */
#include "analytics/FPSStats.h"

#include "engine/NumberText.h"

namespace
{

constexpr std::int32_t fpsAcceptableShareThreshold = 30;
constexpr std::int32_t fpsCountThreshold = 4; ///< a rate that was seen less often is left out
constexpr std::int32_t fpsMinThreshold = 4;   ///< below it a frame isn't counted at all
constexpr std::int32_t fpsFrameDropThreshold = 10;
constexpr std::size_t fpsFrameDropDuration = 8; ///< of the longest hitch that counts, in frames
constexpr std::int32_t fpsMaxFrameRate = 60;

struct RateCount {
    std::int32_t rate;
    std::int32_t count;
};

// The rates have to ascend. With 4 frames at 30 and 4 at 60 the middle falls between them, which
// gives (30 + 60 + 1) / 2 = 45; with a fifth frame at 60 it gives 60.
std::int32_t FindMedian(const std::vector<RateCount>& rates, std::int32_t total)
{
    std::int32_t before = 0;
    for (std::size_t i = 0; i < rates.size(); before += rates[i++].count) {
        if (total / 2 >= before + rates[i].count)
            continue;
        const bool isBetween = total % 2 == 0 && i > 0 && before == total / 2;
        return isBetween ? (rates[i - 1].rate + rates[i].rate + 1) / 2 : rates[i].rate;
    }
    return 0;
}

} // namespace

void FPSStats::AddTimeDelta(float seconds)
{
    if (seconds <= 0)
        return;
    const std::int32_t rate = ToInteger(1 / seconds + 0.5f);
    // Rates from 4 to 119 pass, so each one, cached or not, is a valid index into the table.
    if (rate < fpsMinThreshold || rate >= static_cast<std::int32_t>(fpsTable.size()))
        return;
    if (rate >= fpsFrameDropThreshold) {
        FlushStats();
        ++fpsTable[rate];
    } else if (fpsValueCache.size() < fpsFrameDropDuration) {
        // Up to eight slow frames wait here; the ninth in a row empties the cache and isn't kept
        // itself.
        fpsValueCache.push_back(rate);
    } else {
        fpsValueCache.clear();
    }
}

void FPSStats::FlushStats()
{
    for (const std::int32_t rate : fpsValueCache)
        ++fpsTable[rate];
    fpsValueCache.clear();
}

void FPSStats::ResetStats()
{
    *this = {}; // A mission that ends at once has no frames, and mustn't tell those of the one before.
}

FPSStats::FPSTotals FPSStats::ProcessStats(bool reset)
{
    // On a reset, a hitch that still goes on is counted as finished. Otherwise it stays in the
    // cache and out of these totals.
    if (reset)
        FlushStats();
    std::vector<RateCount> rates;
    RateCount top{};
    for (std::int32_t rate = 0; const std::int32_t count : fpsTable) {
        if (count > 0)
            top = {rate, count};
        if (count >= fpsCountThreshold)
            rates.push_back(top);
        ++rate;
    }
    if (top.count == 0)
        return totals;
    const bool isSparse = rates.empty();
    // If no rate was seen four times, the highest one seen stands for all, and the acceptable
    // share is 0.
    if (isSparse)
        rates.push_back(top);

    std::int32_t total = 0, acceptable = 0;
    std::int64_t sum = 0;
    for (const auto& [rate, count] : rates) {
        total += count;
        acceptable += rate >= fpsAcceptableShareThreshold && !isSparse ? count : 0;
        sum += std::int64_t{rate} * count;
    }
    // Only the average is capped, so max can be above it at 119. The share is rounded down: 5 of 9
    // frames give 55.
    totals = {.average = std::min(ToInteger(static_cast<double>(sum) / total + 0.5), fpsMaxFrameRate),
              .median = FindMedian(rates, total),
              .min = rates.front().rate,
              .max = rates.back().rate,
              .acceptableShare = static_cast<std::int32_t>(std::int64_t{acceptable} * 100 / total)};
    if (reset)
        fpsTable.fill(0);
    return totals;
}
