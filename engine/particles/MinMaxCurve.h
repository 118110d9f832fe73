// MinMaxCurve.h: numbers and colours of particles, which may change over time and differ from one particle to the next.
#pragma once

#include "engine/AnimationCurve.h"
#include "engine/Gradient.h"

/// In files that people write, a number is [3] and a choice between two is [3, 1, "TwoConstants"].
struct MinMaxCurve {
    REFLECTED(MinMaxCurve)

    /// Where there are two, each particle has its own place between them.
    enum class Mode { Constant = 0, Curve = 1, TwoCurves = 2, TwoConstants = 3 };

    MinMaxCurve() = default;
    MinMaxCurve(float constant) : constantMax(constant) {}
    MinMaxCurve(float from, float to) : constantMax(to), constantMin(from), mode(Mode::TwoConstants) {}
    MinMaxCurve(AnimationCurve curve, float multiplier = 1) : mode(Mode::Curve), curveMultiplier(multiplier), curveMax(std::move(curve)) {}

    KEY("cmax") float constantMax = 0; ///< also the only one
    KEY("cmin") float constantMin = 0;
    KEY("cmod") Mode mode = Mode::Constant;
    KEY("cmul") float curveMultiplier = 1; ///< of the curves alone
    KEY("acmax") AnimationCurve curveMax;  ///< also the only one
    KEY("acmin") AnimationCurve curveMin;

    bool operator==(const MinMaxCurve&) const = default;
    bool HasTwo() const { return mode == Mode::TwoCurves || mode == Mode::TwoConstants; }
    bool HasCurve() const { return mode == Mode::Curve || mode == Mode::TwoCurves; }
    /// The place between the two goes from 0 to 1.
    float Evaluate(float time, float place) const;
};

struct MinMaxGradient {
    REFLECTED(MinMaxGradient)

    /// RandomColor takes any moment of the gradient.
    enum class Mode { Color = 0, Gradient = 1, TwoColors = 2, TwoGradients = 3, RandomColor = 4 };

    MinMaxGradient() = default;
    MinMaxGradient(Color color) : colorMax(color) {}
    MinMaxGradient(Gradient gradient) : mode(Mode::Gradient), gradientMax(std::move(gradient)) {}

    KEY("cmax") Color colorMax = Color::white; ///< also the only one
    KEY("cmin") Color colorMin = Color::white;
    KEY("m") Mode mode = Mode::Color;
    KEY("gmax") Gradient gradientMax; ///< also the only one
    KEY("gmin") Gradient gradientMin;

    bool operator==(const MinMaxGradient&) const = default;
    Color Evaluate(float time, float place) const;
};

/// A MinMaxCurve for many particles in each frame: curves become small tables. Their time goes from 0 to 1.
class CurveTable
{
public:
    /// Costs little while the curve is as it was.
    void Take(const MinMaxCurve& newCurve);
    bool HasTwo() const { return hasTwo; }
    float Evaluate(float time, float place) const
    {
        if (samples.empty())
            return minimum + (maximum - minimum) * place;
        const float position = std::clamp(time, 0.f, 1.f) * steps;
        const int step = std::min(int(position), steps - 1);
        const float* from = samples.data() + step;
        const float upper = from[0] + (from[1] - from[0]) * (position - float(step));
        if (!hasTwo)
            return upper;
        from += steps + 1;
        const float lower = from[0] + (from[1] - from[0]) * (position - float(step));
        return lower + (upper - lower) * place;
    }

private:
    static constexpr int steps = 64;

    MinMaxCurve curve;
    std::vector<float> samples; ///< of the upper curve, then of the lower one; none for constants
    float minimum = 0;
    float maximum = 0;
    bool hasTwo = false;
};

class GradientTable
{
public:
    void Take(const MinMaxGradient& newGradient);
    bool HasTwo() const { return hasTwo; }
    Color Evaluate(float time, float place) const
    {
        const int step = int(std::clamp(isRandom ? place : time, 0.f, 1.f) * steps + 0.5f);
        const Color upper = samples[step];
        return hasTwo && !isRandom ? LerpUnclamped(samples[steps + 1 + step], upper, place) : upper;
    }

private:
    static constexpr int steps = 128; ///< finer, as the nearest one counts

    MinMaxGradient gradient;
    std::vector<Color> samples;
    bool hasTwo = false; ///< the place matters
    bool isRandom = false;
};
