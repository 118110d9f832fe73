// SpeedGoals.h: what benchmarks ask for, so that the end of a run tells which of it holds:
//
//     BENCHMARK(MapFrame)->ArgName("idle")->Arg(false)->Arg(true);
//     const SpeedGoal quietMap("A quiet frame of the map", "MapFrame/idle:0", "200 idle components", "MapFrame/idle:1");
//
// build/release/benchmarks --goals runs only benchmarks with goals, each for a moment, and fails if one is missed. Of repeated runs the
// quickest counts, so that the rest of the machine hardly matters.
#pragma once

#include <string>

class SpeedGoal
{
public:
    /// Both are called as the run names them; what follows after a further "/" may be left out. The first takes at most so many times as
    /// long as the second.
    SpeedGoal(std::string what, std::string benchmark, std::string comparedWith, std::string reference, double atMost = 1);

    std::string what, benchmark, comparedWith, reference;
    double atMost;
};
