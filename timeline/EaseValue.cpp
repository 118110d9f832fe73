/*
 * Computes eased values. A family starts from a curve that begins slowly, and the templates Out,
 * InOut and OutIn derive the others by mirroring and halving it. The macros turn these curves over
 * a part of the time into the public functions of time, start, change and duration.
 * EaseValue::Calculate picks one of them from a table by its stored number, so the table and the
 * enum must keep the same order.
 */
#include "timeline/EaseValue.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace
{

constexpr float Pi = std::numbers::pi_v<float>;

/// The part of the change that is done after that part of the time. The other curves of a family are made from the one that begins slowly.
using Curve = float(float part);

template<int power>
float Power(float part)
{
    // One factor is already there, so a power of 3 multiplies twice: 0.5 gives 0.125.
    float result = part;
    for (int i = 1; i < power; ++i)
        result *= part;
    return result;
}

float Exponential(float part)
{
    // The formula alone would begin at 2^-10, about 0.001, and cause a small jump.
    return part == 0 ? 0 : std::exp2(10 * (part - 1));
}

float Circular(float part)
{
    // A quarter of a circle: 0.6 gives 1 - 0.8 = 0.2. Below 0 the root would be NaN.
    return 1 - std::sqrt(std::max(0.f, 1 - part * part)); // A time may be rounded up beyond the end.
}

float Sine(float part)
{
    return 1 - std::cos(part * Pi / 2);
}

float Swing(float part, float period)
{
    // Counting from the end puts a crest of the cosine there, so the result at 1 is exactly 1
    // whatever the period.
    return std::exp2(10 * (part - 1)) * std::cos((part - 1) * 2 * Pi / period);
}
float Elastic(float part)
{
    return Swing(part, 0.3f);
}
float SlowElastic(float part)
{
    return Swing(part, 0.45f);
}

float Overshoot(float part, float overshoot)
{
    // Negative until part reaches overshoot / (overshoot + 1), which is about 0.63 for Back, and
    // exactly 1 at the end.
    return part * part * ((overshoot + 1) * part - overshoot);
}
float Back(float part)
{
    return Overshoot(part, 1.70158f); // by 10 % of the way
}
float FarBack(float part)
{
    // Alone this goes about 20 % too far, but InOut halves it to 10 % again.
    return Overshoot(part, 1.70158f * 1.525f);
}

float Bounce(float part)
{
    // Four parabolas, counted from the end, each touching 0 where the next begins. A part of 0.25
    // leaves 0.75, in the third arc: 1 - (0.035 + 0.9375) is about 0.027.
    const float left = 1 - part;
    const auto bounce = [left](float centre, float height) {
        const float distance = left - centre / 2.75f;
        return 1 - (7.5625f * distance * distance + height);
    };
    return left < 1 / 2.75f      ? bounce(0, 0)
           : left < 2 / 2.75f    ? bounce(1.5f, 0.75f)
           : left < 2.5f / 2.75f ? bounce(2.25f, 0.9375f)
                                 : bounce(2.625f, 0.984375f);
}

float Same(float part)
{
    return part;
}

float Flicker(float part)
{
    // Peaks of 1 at 0.1 and 0.4, back to 0 at 0.2 and 0.6, then a steady rise to the end.
    const float tenths = part * 10;
    if (tenths < 2)
        return tenths < 1 ? tenths : 2 - tenths;
    if (tenths < 6)
        return (tenths < 4 ? tenths - 2 : 6 - tenths) / 2;
    return (tenths - 6) / 4;
}

template<Curve in>
float Out(float part)
{
    // The curve backwards and upside down: with Power<2>, 0.5 gives 1 - 0.25 = 0.75.
    return part == 1 ? 1 : 1 - in(1 - part); // The end is exact, although an elastic curve doesn't begin at 0.
}

template<Curve in>
float InOut(float part)
{
    // Each half runs at double speed over half the height: with Power<2>, 0.25 gives 0.125 and
    // 0.75 gives 0.875.
    return part < 0.5f ? in(2 * part) / 2 : (1 + Out<in>(2 * part - 1)) / 2;
}

template<Curve in>
float OutIn(float part)
{
    // With Power<2>, 0.25 gives 0.375 and 0.75 gives 0.625.
    return part < 0.5f ? Out<in>(2 * part) / 2 : (1 + in(2 * part - 1)) / 2;
}

} // namespace

// change is a difference, not the end value: Linear from 10 with a change of 5 is at 12.5 halfway.
#define EASE(name, curve)                                                                                                                  \
    float EasingFunctions::name(float time, float start, float change, float duration)                                                     \
    {                                                                                                                                      \
        return start + change * curve(duration == 0 ? 1 : time / duration);                                                                \
    }
// inOut is passed separately because some families don't build it from in.
#define EASE_FAMILY(name, in, inOut)                                                                                                       \
    EASE(name##EaseOut, Out<in>)                                                                                                           \
    EASE(name##EaseIn, in)                                                                                                                 \
    EASE(name##EaseInOut, inOut)                                                                                                           \
    EASE(name##EaseOutIn, OutIn<in>)

EASE(Linear, Same)
EASE_FAMILY(Quad, Power<2>, InOut<Power<2>>)
EASE_FAMILY(Expo, Exponential, InOut<Exponential>)
EASE_FAMILY(Cubic, Power<3>, InOut<Power<3>>)
EASE_FAMILY(Quart, Power<4>, InOut<Power<4>>)
EASE_FAMILY(Quint, Power<5>, InOut<Power<5>>)
EASE_FAMILY(Circ, Circular, InOut<Circular>)
EASE_FAMILY(Sine, Sine, OutIn<Sine>) // Its InOut is quick at both ends, and what is stored has been tuned to that.
EASE_FAMILY(Elastic, Elastic, InOut<SlowElastic>)
EASE_FAMILY(Bounce, Bounce, InOut<Bounce>)
EASE_FAMILY(Back, Back, InOut<FarBack>)
EASE(FlickerIn, Flicker)

#define FAMILY(name)                                                                                                                       \
    EasingFunctions::name##EaseOut, EasingFunctions::name##EaseIn, EasingFunctions::name##EaseInOut, EasingFunctions::name##EaseOutIn

/// In the order of EaseType.
static constexpr EasingFunctions::Function* Functions[] = {
    EasingFunctions::Linear, FAMILY(Quad),   FAMILY(Expo), FAMILY(Cubic),
    FAMILY(Quart),           FAMILY(Quint),  FAMILY(Circ), FAMILY(Sine),
    FAMILY(Elastic),         FAMILY(Bounce), FAMILY(Back), EasingFunctions::FlickerIn};

float EaseValue::Calculate(float time, float start, float change, float duration) const
{
    // As an unsigned number a negative type becomes huge, so one comparison catches both ends.
    const auto index = static_cast<std::uint32_t>(easeType);
    return index < std::size(Functions) ? Functions[index](time, start, change, duration) : 1;
}

#include "timeline/EaseValue.described.h"
