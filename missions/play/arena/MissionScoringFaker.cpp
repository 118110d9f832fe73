/*
 * Builds a step curve of score over time, both from 0 to 1, and looks values up in it. Generate
 * starts from fixed points and keeps splitting the gap between two neighbours, while
 * GenerateFromFloatArray takes its points as they are given. Both fill the same list, in which
 * FindIndex does a binary search, so the points have to stay sorted by time.
 */
#include "missions/play/arena/MissionScoringFaker.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "core/Rand.h"
#include "engine/Log.h"

void MissionScoringFaker::Generate()
{
    const bool isPower = method == Method::RandPow || method == Method::MidPow;
    const bool isMidTime = method == Method::MidRand || method == Method::MidMid || method == Method::MidPow;
    const bool isMidScore = method == Method::RandMid || method == Method::MidMid;
    const int parts = isPower ? std::max(preBakeCount, 1) : 1;
    scoring.clear();
    for (int i = 0; i < parts; ++i) {
        const float time = static_cast<float>(i) / static_cast<float>(parts);
        // The first score is a plain 0, as pow(0, 0) would be 1. Two parts and a power of 2 give 0
        // -> 0 and 0.5 -> 0.25, before the end at 1 -> 1.
        scoring.push_back({time, i == 0 ? 0 : std::pow(time, power)});
    }
    scoring.push_back({1, 1});

    const auto choose = [](bool isMiddle, float from, float to) {
        return isMiddle ? std::midpoint(from, to) : Rand::RandomFloat(from, to);
    };
    for (int count = Rand::RandomInt(minReps, maxReps) + 1; count > 0; --count) {
        // The last point has no successor, so a time that finds it goes into the last gap.
        const std::size_t index = std::min(FindIndex(Rand::RandomFloat()), scoring.size() - 2);
        // Copies, because the insertion may move the vector's memory.
        const TimeScorePair from = scoring[index], to = scoring[index + 1];
        const float time = choose(isMidTime, from.time, to.time);
        const float score = isPower ? std::pow(time, power) : choose(isMidScore, from.score, to.score);
        scoring.insert(scoring.begin() + static_cast<std::ptrdiff_t>(index) + 1, {time, score});
    }
}

void MissionScoringFaker::GenerateFromFloatArray(std::span<const float> values)
{
    scoring.clear();
    // A time without its score at the end is dropped.
    for (std::size_t i = 0; i + 1 < values.size(); i += 2)
        scoring.push_back({values[i], values[i + 1]});
}

float MissionScoringFaker::GetScoreAtTime(float time) const
{
    return scoring.empty() ? 0 : scoring[FindIndex(time)].score;
}

std::size_t MissionScoringFaker::FindIndex(float time) const
{
    const auto next = std::ranges::upper_bound(scoring, time, {}, &TimeScorePair::time);
    // A time before the first point gives 0, and so does an empty list, which callers have to rule
    // out themselves. With points at 0, 0.5 and 1, a time of 0.7 gives index 1.
    return static_cast<std::size_t>(std::max<std::ptrdiff_t>(next - scoring.begin() - 1, 0));
}

void MissionScoringFaker::Dump(std::string_view prefix) const
{
    for (const TimeScorePair& point : scoring)
        Log::Error(fmt::format("{} {:.4f} -> {:.4f}", prefix, point.time, point.score));
}

void MissionScoringFaker::Dump2(int score) const
{
    float before = 0;
    for (const TimeScorePair& point : scoring) {
        const float scaled = point.score * static_cast<float>(score);
        Log::Error(fmt::format(" {:.4f} -> {:.4f} {}", point.time, scaled, scaled - std::exchange(before, scaled)));
    }
}
