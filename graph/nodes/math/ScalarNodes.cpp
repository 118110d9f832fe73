// Nodes that calculate with single numbers, mix two values or draw one by chance.
#include "core/Rand.h"
#include "graph/runtime/Calculation.h"

namespace Zub
{

namespace
{

// The entries of a list stand in the order of the function's parameters, since Add or Atan2 hand
// over no names of their own. Here the one entry serves the functions of one parameter, such as
// Negate and Absolute.
constexpr ConnectorText single[] = {{"INA", "Value", "Value"}};
constexpr ConnectorText dual[] = {{"INA", "Value 1", "Value"}, {"INB", "Value 2", "Value"}};
// Limit takes value, minimum and maximum in just this order. Swapping two entries would still
// compile, as all three parameters have the same type, but would clamp the wrong number.
constexpr ConnectorText limits[] = {
    {"VAL", "Value", "Value to clamp"}, {"MIN", "Min", "Minimum allowed value"}, {"MAX", "Max", "Maximum allowed value"}};
// These name the three parts of the tuple that Sign returns, in its order: the number, then
// whether it is positive, then whether it is negative.
constexpr ConnectorText signs[] = {{"OUTA", "Result", "Result"}, {"POS", "Is Positive"}, {"NEG", "Is Negative"}};

// Whole numbers that grow too large begin again at the other end.

template<class T>
T Add(T a, T b)
{
    return a + b;
}
template<class T>
T Subtract(T a, T b)
{
    return a - b;
}
template<class T>
T Multiply(T a, T b)
{
    return a * b;
}
std::int32_t DivideWhole(std::int32_t a, std::int32_t b)
{
    // A zero divisor gives 0 instead of stopping the program. The division runs in 64 bits because
    // -2147483648 / -1 is 2147483648, which doesn't fit in 32; the cast then brings it back to
    // -2147483648. Fractions are cut off towards zero, so -7 / 2 is -3.
    return b == 0 ? 0 : static_cast<std::int32_t>(std::int64_t{a} / b);
}
float Divide(float a, float b)
{
    // Zero needs no special case as it does in DivideWhole: floats give infinity for 1 / 0 and NaN
    // for 0 / 0.
    return a / b;
}
template<class T>
T Negate(T value)
{
    return -value;
}
template<class T>
T Absolute(T value)
{
    return std::abs(value);
}

// std::max and the like would treat what isn't a number otherwise.

template<class T>
T Maximum(T a, T b)
{
    // A comparison with NaN is false, so b comes out whenever either value is NaN: (NaN, 1) gives
    // 1, but (1, NaN) gives NaN. The order of the operands therefore matters.
    return a > b ? a : b;
}

template<class T>
T Minimum(T a, T b)
{
    // Like Maximum, this yields b when either value is NaN, so both nodes treat such input alike.
    return a < b ? a : b;
}

/// The limits may be the wrong way round.
template<class T>
T Limit(T value, T minimum, T maximum)
{
    // The minimum is tested first and needs no order of the limits, which std::clamp demands. With
    // the limits 10 and 0, a value of 5 becomes 10 and a value of 20 becomes 0. A NaN value fails
    // both tests and comes out unchanged.
    return value < minimum ? minimum : value > maximum ? maximum : value;
}

template<class T>
std::tuple<T, bool, bool> Sign(T value)
{
    // Zero counts as positive, so the number is 1 or -1 and never 0: Sign(0) gives 1, true, false.
    // NaN fails the test and is reported as negative. The two flags are always opposites.
    const bool isPositive = value >= 0;
    return {T(isPositive ? 1 : -1), isPositive, !isPositive};
}

float Draw(float minimum, float maximum)
{
    return Rand::Unrepeatable().RandomFloat(minimum, maximum);
}

std::int32_t Draw(std::int32_t minimum, std::int32_t maximum)
{
    // The upper limit is raised to the lower one if it lies below it, so the generator never gets
    // a reversed range: limits of 10 and 3 are passed on as 10 and 10.
    return Rand::Unrepeatable().RandomInt(minimum, std::max(minimum, maximum));
}

Color Draw(Color minimum, Color maximum)
{
    // Each channel is drawn by itself between its own two limits. A colour between black and white
    // is therefore not bound to be a grey, as it would be if one draw served all channels.
    return {Draw(minimum.r, maximum.r), Draw(minimum.g, maximum.g), Draw(minimum.b, maximum.b), Draw(minimum.a, maximum.a)};
}

/// One draw for all who read it.
template<auto usualMinimum, auto usualMaximum>
class Random final : public GraphNode
{
    using T = decltype(usualMinimum);

    // The type of the limits picks the overload of Draw. A Random of another type needs its own
    // overload above, as those for float, whole number and colour.
    void Process() override { result = Draw(minimum, maximum); }

    Input<T> minimum{"MIN", "Min", "Minumum Value", usualMinimum};
    Input<T> maximum{"MAX", "Max", "Maximum Value", usualMaximum};
    Output<T> result{"OUTA", "Result", "Result"};
};

// The type of the first template argument sets that of both ends and of the result, so the second
// argument has to fit it. The arguments also supply the usual values of the two inputs.
template<auto usualStart, auto usualEnd>
class Interpolation final : public GraphNode
{
    using T = decltype(usualStart);

    // Get() takes the plain values out of the inputs, so that Lerp is chosen by T and not by the
    // type of a connector. The factor is passed on unchanged.
    void Process() override { result = Lerp(start.Get(), end.Get(), t.Get()); }

    Input<T> start{"S", "Start", "Start Value", usualStart};
    Input<T> end{"E", "End", "End Value", usualEnd};
    Input<float> t{"T", "T", "Interpolation Value Between Start & End [0..1]"};
    Output<T> result{"OUTA", "Result", "Result"};
};

float ToRadians(float degrees)
{
    // A factor alone can't be given to Calculation, which takes a function, hence this and
    // ToDegrees. 180 degrees become about 3.14159.
    return degrees * DegreesToRadians;
}
float ToDegrees(float radians)
{
    return radians * RadiansToDegrees;
}

// Templates are named with their type, as in Add<float>, because Calculation needs one definite
// function. The C functions keep their own rules: Sqrt of a negative number and Asin or Acos of
// one outside -1 to 1 give NaN, angles are in radians, and Atan2 takes y from INA and x from INB.
const NodeType nodes[] = {
    Calculation("GraphNodeMathAddFloat", "Math/Basic/Add <float>", Add<float>, dual),
    Calculation("GraphNodeMathAddInt", "Math/Basic/Add <int>", Add<std::int32_t>, dual),
    Calculation("GraphNodeMathSubFloat", "Math/Basic/Sub <float>", Subtract<float>, dual),
    Calculation("GraphNodeMathSubInt", "Math/Basic/Sub <int>", Subtract<std::int32_t>, dual),
    Calculation("GraphNodeMathMulFloat", "Math/Basic/Mul <float>", Multiply<float>, dual),
    Calculation("GraphNodeMathMulInt", "Math/Basic/Mul <int>", Multiply<std::int32_t>, dual),
    Calculation("GraphNodeMathDivFloat", "Math/Basic/Div <float>", Divide, dual),
    Calculation("GraphNodeMathDivInt", "Math/Basic/Div <int>", DivideWhole, dual),
    Calculation("GraphNodeMathNegateFloat", "Math/Basic/Neg <float>", Negate<float>, single),
    Calculation("GraphNodeMathNegateInt", "Math/Basic/Neg <int>", Negate<std::int32_t>, single),
    Calculation("GraphNodeMathSignFloat", "Math/Basic/Sign <float>", Sign<float>, single, signs),
    Calculation("GraphNodeMathSignInt", "Math/Basic/Sign <int>", Sign<std::int32_t>, single, signs),
    Calculation("GraphNodeMathSqrt", "Math/Basic/Sqrt", sqrtf, single),

    Calculation("GraphNodeMathAbsFloat", "Math/Limit/Abs <Float>", Absolute<float>, single),
    Calculation("GraphNodeMathAbsInt", "Math/Limit/Abs <Int>", Absolute<std::int32_t>, single),
    Calculation("GraphNodeMathMaxFloat", "Math/Limit/Max <float>", Maximum<float>, dual),
    Calculation("GraphNodeMathMaxInt", "Math/Limit/Max <int>", Maximum<std::int32_t>, dual),
    Calculation("GraphNodeMathMinFloat", "Math/Limit/Min <float>", Minimum<float>, dual),
    Calculation("GraphNodeMathMinInt", "Math/Limit/Min <int>", Minimum<std::int32_t>, dual),
    Calculation("GraphNodeMathClampFloat", "Math/Limit/Clamp <float>", Limit<float>, limits),
    Calculation("GraphNodeMathClampInt", "Math/Limit/Clamp <int>", Limit<std::int32_t>, limits),
    Calculation("GraphNodeMathCeil", "Math/Limit/Ceil", ceilf, single),
    Calculation("GraphNodeMathFloor", "Math/Limit/Floor", floorf, single),
    Calculation("GraphNodeMathRound", "Math/Limit/Round", nearbyintf, single), // Halves go to the even neighbour.

    Calculation("GraphNodeMathSin", "Math/Trigonometry/Sin", sinf, single),
    Calculation("GraphNodeMathCos", "Math/Trigonometry/Cos", cosf, single),
    Calculation("GraphNodeMathTan", "Math/Trigonometry/Tan", tanf, single),
    Calculation("GraphNodeMathAsin", "Math/Trigonometry/Asin", asinf, single),
    Calculation("GraphNodeMathAcos", "Math/Trigonometry/Acos", acosf, single),
    Calculation("GraphNodeMathAtan", "Math/Trigonometry/Atan", atanf, single),
    Calculation("GraphNodeMathAtan2", "Math/Trigonometry/Atan2", atan2f, dual),

    Calculation("GraphNodeMathDegToRad", "Math/Misc/DegToRad", ToRadians, {{"D", "Degrees", "Angle in degrees"}},
                {{"R", "Radians", "Angle in radians"}}),
    Calculation("GraphNodeMathRadToDeg", "Math/Misc/RadToDeg", ToDegrees, {{"R", "Radians", "Angle in radians"}},
                {{"D", "Degrees", "Angle in degrees"}}),
    Node<Random<0.f, 1.f>>("GraphNodeMathRandomFloat", "Math/Misc/Random <Float>"),
    Node<Random<0, 100>>("GraphNodeMathRandomInt", "Math/Misc/Random <Int>"),
    Node<Random<Color::black, Color::white>>("GraphNodeMathRandomColour", "Math/Misc/Random <Color>"),

    Node<Interpolation<0.f, 1.f>>("GraphNodeMathLerpFloat", "Math/Lerp/Lerp <Float>"),
    Node<Interpolation<Vector2{}, Vector2{}>>("GraphNodeMathLerpVector2", "Math/Lerp/Lerp <Vector2>"),
    Node<Interpolation<Vector3{}, Vector3{}>>("GraphNodeMathLerpVector3", "Math/Lerp/Lerp <Vector3>"),
    Node<Interpolation<Vector4{}, Vector4{}>>("GraphNodeMathLerpVector4", "Math/Lerp/Lerp <Vector4>"),
    Node<Interpolation<Color{}, Color{}>>("GraphNodeMathLerpColor", "Math/Lerp/Lerp <Color>"),
};

} // namespace

} // namespace Zub
