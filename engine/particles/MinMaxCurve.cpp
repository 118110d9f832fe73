/*
 * Turns the settings for a number or a colour into a value, either directly by mode or through
 * tables that are sampled once and read for many particles. Take fills a table by calling the
 * slower Evaluate at even steps, the upper side first and then the lower one. The tables' own
 * Evaluate relies on that order.
 */
#include "engine/particles/MinMaxCurve.h"

float MinMaxCurve::Evaluate(float time, float place) const
{
    switch (mode) {
    case Mode::Curve:
        return curveMax.Evaluate(time) * curveMultiplier;
    case Mode::TwoCurves:
        return Lerp(curveMin.Evaluate(time), curveMax.Evaluate(time), place) * curveMultiplier;
    case Mode::TwoConstants:
        return Lerp(constantMin, constantMax, place);
    default:
        return constantMax;
    }
}

Color MinMaxGradient::Evaluate(float time, float place) const
{
    switch (mode) {
    case Mode::Gradient:
        return gradientMax.Evaluate(time);
    case Mode::TwoColors:
        return Lerp(colorMin, colorMax, place);
    case Mode::TwoGradients:
        return Lerp(gradientMin.Evaluate(time), gradientMax.Evaluate(time), place);
    case Mode::RandomColor:
        return gradientMax.Evaluate(place);
    default:
        return colorMax;
    }
}

void CurveTable::Take(const MinMaxCurve& newCurve)
{
    if (newCurve == curve)
        return;
    curve = newCurve;
    hasTwo = curve.HasTwo();
    maximum = curve.constantMax;
    minimum = hasTwo ? curve.constantMin : maximum;
    samples.clear();
    // Empty samples tell Evaluate to use minimum and maximum instead.
    if (!curve.HasCurve())
        return;
    // Side 1 is the upper curve and side 0 the lower. Each takes steps + 1 entries, so with 64
    // steps the lower one begins at index 65.
    for (int side = 1; side >= (hasTwo ? 0 : 1); --side) {
        for (int step = 0; step <= steps; ++step)
            samples.push_back(curve.Evaluate(float(step) / steps, float(side)));
    }
}

void GradientTable::Take(const MinMaxGradient& newGradient)
{
    // Colours are read from samples even in the plain mode, so a new table must be filled although
    // its gradient equals the default one.
    if (newGradient == gradient && !samples.empty())
        return;
    gradient = newGradient;
    isRandom = gradient.mode == MinMaxGradient::Mode::RandomColor;
    hasTwo = isRandom || gradient.mode == MinMaxGradient::Mode::TwoColors || gradient.mode == MinMaxGradient::Mode::TwoGradients;
    samples.clear();
    for (int side = 1; side >= (hasTwo ? 0 : 1); --side) {
        for (int step = 0; step <= steps; ++step)
            samples.push_back(gradient.Evaluate(float(step) / steps, isRandom ? float(step) / steps : float(side)));
    }
}

#include "engine/particles/MinMaxCurve.described.h"
