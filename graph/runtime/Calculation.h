// Calculation.h: types of nodes that only calculate. Each is a row with its function, whose parameters are the inputs:
//
//     constexpr ConnectorText values[] = {{"INA", "Value 1", "Value"}, {"INB", "Value 2", "Value"}}; // what a family shares
//
//     const NodeType nodes[] = {
//         Calculation("GraphNodeMathAddFloat", "Math/Basic/Add <float>", [](float a, float b) { return a + b; }, values),
//         Calculation("GraphNodeSplitVector2", "Split/Vector2", [](Vector2 v) { return std::tuple(v.x, v.y); },
//                     {{"IN", "Vector2", "Value to Split"}}, {{"X", "X", "Vector2.x"}, {"Y", "Y", "Vector2.y"}}),
//     };
//
// The output is called "OUTA", if nothing else is said; a std::tuple makes several. A function that takes a std::string or a std::vector
// fails without one, and so does one that takes a SceneObject&; who can do without takes Text, Array<T> or SceneObject*. When it fails, its
// readers use their defaults.
#pragma once

#include "graph/runtime/Carried.h"
#include "graph/runtime/GraphNode.h"

namespace Zub
{

namespace detail
{

template<std::size_t index, class T>
struct InputOf {
    explicit InputOf(const NodeType& type) : input(type.details.inputs[index]) {}
    Input<typename Carried<T>::Type> input;
};
template<std::size_t index, class T>
struct OutputOf {
    explicit OutputOf(const NodeType& type) : output(type.details.outputs[index]) {}
    void Set(T&& result) { output = Carried<T>::Take(std::move(result)); }
    Output<typename Carried<T>::Type> output;
};

template<class Result>
struct OutputsOf : OutputOf<0, Result> {
    static constexpr std::size_t count = 1;
    using OutputOf<0, Result>::OutputOf;
};
template<class Indexes, class... Results>
struct SeveralOutputs;
template<std::size_t... index, class... Results>
struct SeveralOutputs<std::index_sequence<index...>, Results...> : OutputOf<index, Results>... {
    static constexpr std::size_t count = sizeof...(Results);
    explicit SeveralOutputs(const NodeType& type) : OutputOf<index, Results>(type)... {}
    void Set(std::tuple<Results...>&& results) { (OutputOf<index, Results>::Set(std::move(std::get<index>(results))), ...); }
};
template<class... Results>
struct OutputsOf<std::tuple<Results...>> : SeveralOutputs<std::index_sequence_for<Results...>, Results...> {
    using SeveralOutputs<std::index_sequence_for<Results...>, Results...>::SeveralOutputs;
};

/// One class for all functions of the same signature.
template<class Indexes, class Result, class... Parameters>
class CalculationNode;
template<std::size_t... index, class Result, class... Parameters>
class CalculationNode<std::index_sequence<index...>, Result, Parameters...> final : public GraphNode,
                                                                                    InputOf<index, Parameters>...,
                                                                                    OutputsOf<Result>
{
public:
    CalculationNode() : InputOf<index, Parameters>(GetType())..., OutputsOf<Result>(GetType()) {}

    void Process() override
    {
        const auto function = reinterpret_cast<Result (*)(Parameters...)>(GetType().details.function);
        OutputsOf<Result>::Set(function(Carried<Parameters>::Pass(InputOf<index, Parameters>::input.Get())...));
    }
};

template<std::size_t inputCount, std::size_t outputCount, class Result, class... Parameters>
NodeType MakeCalculation(const char* name, const char* path, Result (*function)(Parameters...), const ConnectorText* inputs,
                         const ConnectorText* outputs)
{
    static_assert(inputCount == sizeof...(Parameters), "Each parameter needs a name.");
    static_assert(outputCount == OutputsOf<Result>::count, "Each result needs a name.");
    using Made = CalculationNode<std::index_sequence_for<Parameters...>, Result, Parameters...>;
    return {name,
            path,
            sizeof(Made),
            []() -> GraphNode* { return new Made; },
            {reinterpret_cast<void (*)()>(function), {inputs, inputs + inputCount}, {outputs, outputs + outputCount}}};
}

} // namespace detail

template<class Function, std::size_t inputCount, std::size_t outputCount = 1>
NodeType Calculation(const char* name, const char* path, Function function, const ConnectorText (&inputs)[inputCount],
                     const ConnectorText (&outputs)[outputCount] = {{"OUTA", "Result", "Result"}})
{
    return detail::MakeCalculation<inputCount, outputCount>(name, path, +function, inputs, outputs);
}

} // namespace Zub
