// EaseValue.h: values that change along a characteristic curve. What is stored names the curves by number.
#pragma once

#include "engine/Reflect.h"

/// Curves from a start value to an end value. Out ends slowly, In begins slowly, InOut does both and OutIn the opposite.
/// Back goes beyond the ends, Elastic swings around them, Flicker flashes twice first.
struct EasingFunctions {
    enum class EaseType {
        Linear,
        QuadEaseOut,
        QuadEaseIn,
        QuadEaseInOut,
        QuadEaseOutIn,
        ExpoEaseOut,
        ExpoEaseIn,
        ExpoEaseInOut,
        ExpoEaseOutIn,
        CubicEaseOut,
        CubicEaseIn,
        CubicEaseInOut,
        CubicEaseOutIn,
        QuartEaseOut,
        QuartEaseIn,
        QuartEaseInOut,
        QuartEaseOutIn,
        QuintEaseOut,
        QuintEaseIn,
        QuintEaseInOut,
        QuintEaseOutIn,
        CircEaseOut,
        CircEaseIn,
        CircEaseInOut,
        CircEaseOutIn,
        SineEaseOut,
        SineEaseIn,
        SineEaseInOut,
        SineEaseOutIn,
        ElasticEaseOut,
        ElasticEaseIn,
        ElasticEaseInOut,
        ElasticEaseOutIn,
        BounceEaseOut,
        BounceEaseIn,
        BounceEaseInOut,
        BounceEaseOutIn,
        BackEaseOut,
        BackEaseIn,
        BackEaseInOut,
        BackEaseOutIn,
        FlickerIn
    };

    /// Outside [0, duration] the curves go on by the same formula. What lasts no time is over.
    using Function = float(float time, float start, float change, float duration);

    static Function Linear;
    static Function QuadEaseOut, QuadEaseIn, QuadEaseInOut, QuadEaseOutIn;
    static Function ExpoEaseOut, ExpoEaseIn, ExpoEaseInOut, ExpoEaseOutIn;
    static Function CubicEaseOut, CubicEaseIn, CubicEaseInOut, CubicEaseOutIn;
    static Function QuartEaseOut, QuartEaseIn, QuartEaseInOut, QuartEaseOutIn;
    static Function QuintEaseOut, QuintEaseIn, QuintEaseInOut, QuintEaseOutIn;
    static Function CircEaseOut, CircEaseIn, CircEaseInOut, CircEaseOutIn;
    static Function SineEaseOut, SineEaseIn, SineEaseInOut, SineEaseOutIn;
    static Function ElasticEaseOut, ElasticEaseIn, ElasticEaseInOut, ElasticEaseOutIn;
    static Function BounceEaseOut, BounceEaseIn, BounceEaseInOut, BounceEaseOutIn;
    static Function BackEaseOut, BackEaseIn, BackEaseInOut, BackEaseOutIn;
    static Function FlickerIn;
};

/// A curve that somebody has chosen: EaseValue{EasingFunctions::EaseType::QuadEaseIn}.Calculate(time, duration)
struct EaseValue {
    REFLECTED(EaseValue)

    EasingFunctions::EaseType easeType = EasingFunctions::EaseType::Linear;

    /// 1 if stored data chose a type that doesn't exist.
    float Calculate(float time, float start, float change, float duration) const;
    /// From 0 to 1.
    float Calculate(float time, float duration) const { return Calculate(time, 0, 1, duration); }
};
