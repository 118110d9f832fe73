// Nodes that calculate with vectors.
#include "graph/runtime/Calculation.h"

namespace Zub
{

namespace
{

constexpr ConnectorText single[] = {{"INA", "Value", "Value"}};
// The list says nothing of types; those come from the function. INB is a vector for Add but a
// plain number for Multiply and Divide, though both use this list.
constexpr ConnectorText dual[] = {{"INA", "Value 1"}, {"INB", "Value 2"}};
// For MultiplyAndAdd the middle entry is the factor, for ScaleAndAdd it is a second vector. In
// both, the last entry is what gets added.
constexpr ConnectorText triple[] = {{"INA", "Value 1"}, {"INB", "Value 2"}, {"INC", "Value 3"}};

// The concept Vector keeps these templates to vector types. One body serves Vector2, Vector3 and
// Vector4, each of which gets its own node in the table below.
template<Vector T>
T Add(T a, T b)
{
    return a + b;
}
template<Vector T>
T Subtract(T a, T b)
{
    return a - b;
}
template<Vector T>
T Multiply(T a, float factor)
{
    // One number stretches all parts alike. To multiply by a vector, with a factor for each part,
    // there is ScaleParts.
    return a * factor;
}
template<Vector T>
T Divide(T a, float divisor)
{
    return a / divisor;
}
template<Vector T>
T MultiplyAndAdd(T a, float factor, T c)
{
    // The product comes first, then the sum: (1, 2) with the factor 3 and (10, 20) gives (13, 26).
    return a * factor + c;
}

/// Part by part.
template<Vector T>
T ScaleParts(T a, T b);
// The general template has no body, so each vector type needs a specialisation like this one, and
// a type without it fails when linking. (2, 3) and (4, 5) give (8, 15).
template<>
Vector2 ScaleParts(Vector2 a, Vector2 b)
{
    return {a.x * b.x, a.y * b.y};
}
template<>
Vector3 ScaleParts(Vector3 a, Vector3 b)
{
    // For three parts there is a ready function, Scale; the other two sizes are written out by
    // hand.
    return Scale(a, b);
}
template<>
Vector4 ScaleParts(Vector4 a, Vector4 b)
{
    // The fourth part is multiplied like the rest, with no special role for w.
    return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w};
}
template<Vector T>
T ScaleAndAdd(T a, T b, T c)
{
    // This works through the specialisations above, so it covers just the types that have one. (1,
    // 2) scaled by (3, 4) plus (5, 6) gives (8, 14).
    return ScaleParts(a, b) + c;
}

template<Vector T>
float DotProduct(T a, T b)
{
    // Dot is called here for three vector types, while DotProduct<Vector2> names a single function
    // that can be handed to Calculation. The result is a number: (1, 2) and (3, 4) give 3 + 8 =
    // 11.
    return Dot(a, b);
}

// The first text can't be derived from the menu path: MulAdd is MAdd there and ScaleAdd is SAdd.
// Cross stands once and without a type, as it is offered for Vector3 alone.
const NodeType nodes[] = {
    Calculation("GraphNodeVector2Add", "Math/Vector/Vector2/Add", Add<Vector2>, dual),
    Calculation("GraphNodeVector3Add", "Math/Vector/Vector3/Add", Add<Vector3>, dual),
    Calculation("GraphNodeVector4Add", "Math/Vector/Vector4/Add", Add<Vector4>, dual),
    Calculation("GraphNodeVector2Subtract", "Math/Vector/Vector2/Sub", Subtract<Vector2>, dual),
    Calculation("GraphNodeVector3Subtract", "Math/Vector/Vector3/Sub", Subtract<Vector3>, dual),
    Calculation("GraphNodeVector4Subtract", "Math/Vector/Vector4/Sub", Subtract<Vector4>, dual),
    Calculation("GraphNodeVector2Multiply", "Math/Vector/Vector2/Mul", Multiply<Vector2>, dual),
    Calculation("GraphNodeVector3Multiply", "Math/Vector/Vector3/Mul", Multiply<Vector3>, dual),
    Calculation("GraphNodeVector4Multiply", "Math/Vector/Vector4/Mul", Multiply<Vector4>, dual),
    Calculation("GraphNodeVector2Divide", "Math/Vector/Vector2/Div", Divide<Vector2>, dual),
    Calculation("GraphNodeVector3Divide", "Math/Vector/Vector3/Div", Divide<Vector3>, dual),
    Calculation("GraphNodeVector4Divide", "Math/Vector/Vector4/Div", Divide<Vector4>, dual),
    Calculation("GraphNodeVector2MAdd", "Math/Vector/Vector2/MulAdd", MultiplyAndAdd<Vector2>, triple),
    Calculation("GraphNodeVector3MAdd", "Math/Vector/Vector3/MulAdd", MultiplyAndAdd<Vector3>, triple),
    Calculation("GraphNodeVector4MAdd", "Math/Vector/Vector4/MulAdd", MultiplyAndAdd<Vector4>, triple),
    Calculation("GraphNodeVector2Scale", "Math/Vector/Vector2/Scale", ScaleParts<Vector2>, dual),
    Calculation("GraphNodeVector3Scale", "Math/Vector/Vector3/Scale", ScaleParts<Vector3>, dual),
    Calculation("GraphNodeVector4Scale", "Math/Vector/Vector4/Scale", ScaleParts<Vector4>, dual),
    Calculation("GraphNodeVector2SAdd", "Math/Vector/Vector2/ScaleAdd", ScaleAndAdd<Vector2>, triple),
    Calculation("GraphNodeVector3SAdd", "Math/Vector/Vector3/ScaleAdd", ScaleAndAdd<Vector3>, triple),
    Calculation("GraphNodeVector4SAdd", "Math/Vector/Vector4/ScaleAdd", ScaleAndAdd<Vector4>, triple),
    Calculation("GraphNodeVector2Normalise", "Math/Vector/Vector2/Normalise", Normalize<Vector2>, single),
    Calculation("GraphNodeVector3Normalise", "Math/Vector/Vector3/Normalise", Normalize<Vector3>, single),
    Calculation("GraphNodeVector4Normalise", "Math/Vector/Vector4/Normalise", Normalize<Vector4>, single),
    Calculation("GraphNodeVector2Dot", "Math/Vector/Vector2/Dot", DotProduct<Vector2>, dual),
    Calculation("GraphNodeVector3Dot", "Math/Vector/Vector3/Dot", DotProduct<Vector3>, dual),
    Calculation("GraphNodeVector4Dot", "Math/Vector/Vector4/Dot", DotProduct<Vector4>, dual),
    Calculation("GraphNodeVector3Cross", "Math/Vector/Vector3/Cross", Cross, dual),
    Calculation("GraphNodeVector2Magnitude", "Math/Vector/Vector2/Magnitude", Length<Vector2>, single),
    Calculation("GraphNodeVector3Magnitude", "Math/Vector/Vector3/Magnitude", Length<Vector3>, single),
    Calculation("GraphNodeVector4Magnitude", "Math/Vector/Vector4/Magnitude", Length<Vector4>, single),
};

} // namespace

} // namespace Zub
