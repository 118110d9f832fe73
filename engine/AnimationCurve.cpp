/*
 * Gives the value of a keyframed curve at a time. A time outside the keys is first brought between
 * them by the wrap mode of that side, then a binary search finds the two keys around it and a
 * cubic Hermite polynomial blends them. The searches need the keys sorted by time, an order that
 * AddKey keeps.
 */
#include "engine/AnimationCurve.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace
{

/// Files hold the largest number in place of infinity.
bool IsEndless(float slope)
{
    return std::abs(slope) >= std::numeric_limits<float>::max();
}

float Wrap(float time, float start, float end, AnimationCurve::WrapMode mode)
{
    const float length = end - start;
    const float passed = time - start;
    // Rounding down makes this work before the start, too: from 0 to 2, a time of -0.5 gives
    // floor(-0.25) = -1 and so 1.5.
    if (mode == AnimationCurve::WrapMode::Loop && length > 0)
        return start + passed - std::floor(passed / length) * length;
    // The remainder lies between -length and length, and its sign marks the way back: from 0 to 2,
    // a time of 3 gives remainder(3, 4) = -1 and so 1.
    if (mode == AnimationCurve::WrapMode::PingPong && length > 0)
        return start + std::abs(std::remainder(passed, 2 * length));
    return std::clamp(time, start, end);
}

float Evaluate(const Keyframe& from, const Keyframe& to, float time)
{
    if (IsEndless(from.outTangent) || IsEndless(to.inTangent))
        return from.value;
    const float length = to.time - from.time;
    const float t = (time - from.time) / length;
    const float rest = 1 - t;
    // Slopes are per unit of time while t runs from 0 to 1, hence the factor length.
    return rest * rest * ((1 + 2 * t) * from.value + t * length * from.outTangent) +
           t * t * ((1 + 2 * rest) * to.value - rest * length * to.inTangent);
}

} // namespace

AnimationCurve AnimationCurve::Linear(float startTime, float startValue, float endTime, float endValue)
{
    const float slope = (endValue - startValue) / (endTime - startTime);
    return {.keys = {{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}}};
}

float AnimationCurve::Evaluate(float time) const
{
    if (keys.empty())
        return 0;
    const float start = keys.front().time, end = keys.back().time;
    if (time < start || time > end)
        time = Wrap(time, start, end, time < start ? before : after);
    // The first key later than the time. The one before it is not later, so the two never share a
    // time and the division by their distance is sound.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Keyframe::time);
    if (next == keys.begin())
        return next->value;
    return next == keys.end() ? keys.back().value : ::Evaluate(next[-1], *next, time);
}

void AnimationCurve::AddKey(float time, float value)
{
    const auto next = std::ranges::lower_bound(keys, time, {}, &Keyframe::time);
    if (next != keys.end() && next->time == time)
        return;
    const std::size_t added = next - keys.begin();
    keys.insert(next, {.time = time, .value = value});
    // The new key changes the slopes of its neighbours as well, so up to three keys are smoothed,
    // and their former tangents are lost.
    for (std::size_t key = added > 0 ? added - 1 : 0; key < std::min(added + 2, keys.size()); ++key)
        SmoothTangents(key);
}

void AnimationCurve::SmoothTangents(std::size_t key, float weight)
{
    const auto slopeFrom = [&](std::size_t first) {
        return (keys[first + 1].value - keys[first].value) / (keys[first + 1].time - keys[first].time);
    };
    if (key >= keys.size() || keys.size() < 2)
        return;
    // The first and the last key have one neighbour, so both slopes are taken from the same
    // segment there.
    const float slopeBefore = slopeFrom(key > 0 ? key - 1 : 0);
    const float slopeBehind = slopeFrom(std::min(key, keys.size() - 2));
    keys[key].inTangent = keys[key].outTangent = ((1 + weight) * slopeBefore + (1 - weight) * slopeBehind) / 2;
}

#include "engine/AnimationCurve.described.h"
