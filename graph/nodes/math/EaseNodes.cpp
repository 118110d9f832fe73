// Nodes that lead a value from a start to an end along a characteristic curve, at the time that the graph gives them.
#include <bit>

#include "graph/runtime/GraphNode.h"
#include "timeline/EaseValue.h"

namespace Zub
{

namespace
{

// Computes the value between a start and an end for a given time, along a chosen curve. Process
// treats the value as a row of floats, eases each on its own and puts them together again. The
// node keeps no clock; its time input says how far it is. The template arguments set the defaults
// and, through them, the type.
template<auto usualStart, auto usualEnd>
class Ease final : public GraphNode
{
    using T = decltype(usualStart);
    using Parts = std::array<float, sizeof(T) / 4>;

    void Process() override
    {
        const EaseValue ease{type};
        const float length = duration;
        // A duration of 0 or less counts as over. This also keeps the clamp below valid, which
        // needs an upper bound not below 0.
        if (length <= 0) {
            result = end;
            return;
        }
        // Compiles only if T is trivially copyable and its size is a multiple of 4.
        auto parts = std::bit_cast<Parts>(start.Get());
        const auto last = std::bit_cast<Parts>(end.Get());
        // With a length of 2, a time of 3 counts as 2 and one of -1 as 0.
        const float now = std::clamp(time.Get(), 0.f, length);
        // parts[i] is still the start when it is read. Calculate takes the change, not the end:
        // from 2 to 5 that is 3.
        for (std::size_t i = 0; i < parts.size(); ++i)
            parts[i] = ease.Calculate(now, parts[i], last[i] - parts[i], length);
        result = std::bit_cast<T>(parts);
    }

    Input<EasingFunctions::EaseType> type{"ET", "Ease Type", "Ease Type"};
    Input<float> duration{"D", "Duration", "Duration of ease", 2};
    Input<float> time{"T", "Time", "Current time"};
    Input<T> start{"S", "Start Value", "Start value (at T=0)", usualStart};
    Input<T> end{"E", "End Value", "End value (at T=Duration)", usualEnd};
    Output<T> result{"OUTA", GraphHelper::FriendlyName<T>(), "Output"};
};

const NodeType nodes[] = {
    Node<Ease<0.f, 1.f>>("GraphNodeMathEaseFloat", "Math/Misc/Ease <float>"),
    Node<Ease<Vector2{}, Vector2::one>>("GraphNodeMathEaseVector2", "Math/Misc/Ease <Vector2>"),
    Node<Ease<Vector3{}, Vector3::one>>("GraphNodeMathEaseVector3", "Math/Misc/Ease <Vector3>"),
    Node<Ease<Vector4{}, Vector4{1, 1, 1, 0}>>("GraphNodeMathEaseVector4", "Math/Misc/Ease <Vector4>"),
    Node<Ease<Color::white, Color{1, 1, 1, 0}>>("GraphNodeMathEaseColour", "Math/Misc/Ease <Colour>"),
};

} // namespace

} // namespace Zub
