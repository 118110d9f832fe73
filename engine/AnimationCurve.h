// AnimationCurve.h: a number that changes over time as an author has drawn it.
#pragma once

#include "engine/Reflect.h"

struct Keyframe {
    REFLECTED(Keyframe)

    float time = 0;
    float value = 0;
    float inTangent = 0;  ///< the slope at which the curve arrives; if this or the one before is infinite, it jumps here
    float outTangent = 0; ///< and at which it leaves
    int tangentMode = 0;  ///< how the author's tool found the slopes; only kept

    bool operator==(const Keyframe&) const = default;
};

struct AnimationCurve {
    REFLECTED(AnimationCurve)

    /// How it goes on beyond its ends: the same way again, back and forth, or with the value at the end for all others.
    enum class WrapMode { Default = 0, Once = 1, Clamp = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

    std::vector<Keyframe> keys; ///< in the order of their times
    WrapMode before = WrapMode::Default;
    WrapMode after = WrapMode::Default;

    bool operator==(const AnimationCurve&) const = default;

    static AnimationCurve Linear(float startTime, float startValue, float endTime, float endValue);

    /// 0 without keys.
    float Evaluate(float time) const;

    /// Puts a key in its place and smooths the curve around it. Nothing happens if there is one at that time.
    void AddKey(float time, float value);
    /// Gives the key one slope for both sides. It lies between those towards its neighbours: in the middle for a weight of 0, at the one
    /// before for 1 and at the one behind for -1.
    void SmoothTangents(std::size_t key, float weight = 0);
};
