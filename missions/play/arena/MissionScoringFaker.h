// MissionScoringFaker.h: makes up how somebody's score might grow, for those who try out how opponents look.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

class MissionScoringFaker
{
public:
    /// Where between its neighbours a new point lies: its time, and then its score. Pow makes the score a power of the time.
    enum class Method : std::int32_t { RandRand = 0, MidRand = 1, RandMid = 2, MidMid = 3, RandPow = 4, MidPow = 5 };

    /// Both are from 0 to 1.
    struct TimeScorePair {
        float time = 0, score = 0;
    };

    Method method = Method::MidMid;
    int minReps = 8, maxReps = 16; ///< how many points it adds: one more than a number from the first up to, but not including the second
    int preBakeCount = 2;          ///< into how many parts the curve of a power is cut before that, at least 1
    float power = 1;
    std::vector<TimeScorePair> scoring; ///< in the order of their times

    void Generate();
    /// Time and score in turn.
    void GenerateFromFloatArray(std::span<const float> values);
    /// That of the last point up to then. 0 without any.
    float GetScoreAtTime(float time) const;

    // ---- For the log

    void Dump(std::string_view prefix) const;
    /// With what the curve makes of that score, and by how much it grows.
    void Dump2(int score) const;

private:
    std::size_t FindIndex(float time) const;
};
