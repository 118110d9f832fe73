/*
 * Plots a generated score curve as a red line over the picture and builds it anew on demand. The
 * public settings reach msf only through Generate, which runs at creation and when EachFrame finds
 * refresh set. Draw is registered with the overlay while the component is enabled, and asks
 * GetPlot each time for the points of whatever curve msf holds then.
 */
#include "devtools/ScoringFuncDisp.h"

#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"

namespace
{

/// Of a match that ended with 18000 points: time and score in turn.
constexpr float scoreSHP_6_18000[]{0,       0,       0.0453f, 0.0016f, 0.0861f, 0.0037f, 0.1081f, 0.0042f, 0.1323f, 0.0047f, 0.15f,
                                   0.0105f, 0.1772f, 0.0145f, 0.1921f, 0.0174f, 0.2278f, 0.0203f, 0.2482f, 0.0261f, 0.2626f, 0.0319f,
                                   0.3134f, 0.0361f, 0.3401f, 0.0461f, 0.3722f, 0.0516f, 0.3972f, 0.0811f, 0.4238f, 0.0879f, 0.4577f,
                                   0.0948f, 0.5454f, 0.0964f, 0.5565f, 0.0979f, 0.5796f, 0.114f,  0.5984f, 0.2283f, 0.6754f, 0.6869f,
                                   0.7229f, 0.6893f, 0.7632f, 0.6877f, 0.7664f, 0.9078f, 0.833f,  0.9292f, 0.8421f, 0.9442f, 0.8697f,
                                   0.9592f, 0.9287f, 0.9742f, 0.9514f, 0.9766f, 0.9571f, 1,       1,       1};

} // namespace

void ScoringFuncDisp::WhenCreated()
{
    Generate();
    msf.Dump("");
}

void ScoringFuncDisp::WhenEnabled()
{
    Overlay::drawing->Add(Bind<&ScoringFuncDisp::Draw>(this));
}

void ScoringFuncDisp::WhenDisabled()
{
    Overlay::drawing->Remove(Bind<&ScoringFuncDisp::Draw>(this));
}

void ScoringFuncDisp::EachFrame()
{
    if (std::exchange(refresh, false)) {
        Generate();
        msf.Dump("");
        msf.Dump2(sampleScore);
    }
    // Comes after the other flag, so that the real match is what shows if both were set in one
    // frame.
    if (std::exchange(refresh2, false))
        msf.GenerateFromFloatArray(scoreSHP_6_18000);
}

void ScoringFuncDisp::Generate()
{
    msf.method = msfMethod;
    msf.minReps = msfMinReps;
    msf.maxReps = msfMaxReps;
    msf.preBakeCount = msfPreBakeSteps;
    msf.power = msfPower;
    msf.Generate();
}

// Samples the curve, then stretches it so that the last sample lies at the right edge of the
// square, and the lowest and highest scores at its bottom and top. On a screen of 1280 by 720,
// with scores from 0 to 18000, a score of 9000 is drawn at a height of 9000 / 18000 * 720 = 360
// pixels.
std::vector<Vector2> ScoringFuncDisp::GetPlot() const
{
    constexpr float step = 0.01f;
    std::vector<Vector2> points;
    for (float time = 0; time < 1; time += step)
        points.emplace_back(time, msf.GetScoreAtTime(time));
    const float length = points.back().x;
    const auto [lowest, highest] = std::ranges::minmax(points, {}, &Vector2::y);
    const float height = highest.y - lowest.y;
    const auto side = static_cast<float>(std::min(Screen::width, Screen::height));
    for (Vector2& point : points) // One without height lies flat at the bottom.
        point = Vector2{point.x / length, height > 0 ? (point.y - lowest.y) / height : 0} * side;
    return points;
}

void ScoringFuncDisp::Draw()
{
    constexpr float thickness = 2;
    // The plot counts y from the bottom: with a height of 720, 0 becomes 720.
    const auto fromTop = [](Vector2 point) { return Vector2{point.x, static_cast<float>(Screen::height) - point.y}; };
    Vector2 last;
    for (const Vector2 point : GetPlot())
        Overlay::Line(fromTop(std::exchange(last, point)), fromTop(point), {1, 0, 0, 1}, thickness);
}

#include "devtools/ScoringFuncDisp.described.h"
