// ScoringFuncDisp.h: shows how the score of a made-up opponent grows in the course of a match.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"
#include "missions/play/arena/MissionScoringFaker.h"

/// Red, in a square at the lower left of the screen: the time goes from left to right, and the score from the bottom to the top.
class ScoringFuncDisp final : public Component
{
    REFLECTED_OBJECT(ScoringFuncDisp)

public:
    // See MissionScoringFaker.
    MissionScoringFaker::Method msfMethod = MissionScoringFaker::Method::MidMid;
    int msfMinReps = 8;
    int msfMaxReps = 16;
    int msfPreBakeSteps = 2;
    float msfPower = 1;
    int sampleScore = 12'000; ///< for which the log tells the steps of a new curve

    // Whoever sets one of these gets it in the next frame.
    bool refresh = false;  ///< another curve
    bool refresh2 = false; ///< that of a real match, to compare

    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

    /// In pixels from the lower left corner.
    std::vector<Vector2> GetPlot() const;

private:
    void Generate();
    void Draw();

    TRANSIENT MissionScoringFaker msf;
};
