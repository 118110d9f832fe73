// TestGraph.h: graphs that a test builds by hand, and calculations by name.
#pragma once

#include <gtest/gtest.h>

#include "engine/GlobalState.h"
#include "engine/World.h"
#include "graph/runtime/Graph.h"

namespace reflect
{

/// For messages of failed tests.
inline void PrintTo(const Value& value, std::ostream* stream)
{
    const Value text = Convert(value, *TypeOf<std::string>());
    *stream << (text.GetType() ? text.As<std::string>() : value.GetType() ? "a value without a text" : "nothing");
}

} // namespace reflect

/// For types of nodes that only tests need, see tests/support/TestNodes.cpp.
class TestGraph
{
public:
    /// What the nodes "TestNote" have written.
    static inline Global<std::string> notes;

    TestGraph() { World::Reset(); }
    ~TestGraph() { graph->Destroy(); }
    TestGraph(const TestGraph&) = delete;
    TestGraph& operator=(const TestGraph&) = delete;

    /// A node as a stored graph would make it: with the defaults of some inputs, and created.
    Zub::GraphNode& Add(std::string_view type, std::initializer_list<std::pair<std::string_view, reflect::Value>> defaults = {})
    {
        Zub::GraphNode* const node = graph->AddGraphNode(reflect::Type::Find(type));
        if (!node)
            throw std::invalid_argument(fmt::format("There is no node {}.", type));
        for (const auto& [input, value] : defaults)
            Find(node->FindInputConnector(input), *node, input).SetDefaultValue(value);
        node->Create();
        return *node;
    }
    void Wire(Zub::GraphNode& from, std::string_view output, Zub::GraphNode& to, std::string_view input)
    {
        Find(from.FindOutputConnector(output), from, output).AddConnection(Find(to.FindInputConnector(input), to, input));
    }
    /// Once all is wired.
    void Begin() { graph->Initialise(false); }
    void Step(float seconds = 0.1f)
    {
        graph->ResetTerminatedExecutionNodes();
        graph->Execute(seconds);
    }

    /// What has been written since the last call.
    static std::string TakeNotes() { return std::exchange(*notes, ""); }

    const std::shared_ptr<Zub::Graph> graph = std::make_shared<Zub::Graph>();

private:
    template<class Connector>
    static Connector& Find(Connector* found, const Zub::GraphNode& node, std::string_view name)
    {
        return found ? *found : throw std::invalid_argument(fmt::format("{} has no connector {} there.", node.GetType().name, name));
    }
};

/// What a node works out that has those values on its inputs, in their order: one value for each output. A text is a std::string.
inline std::vector<reflect::Value> Calculate(std::string_view type, const std::vector<reflect::Value>& values)
{
    TestGraph test;
    Zub::GraphNode& node = test.Add(type);
    auto value = values.begin();
    for (Zub::GraphNodeInputConnectorBase& input : node.GetInputs())
        if (value != values.end())
            input.SetDefaultValue(*value++);
    test.Begin();
    std::vector<reflect::Value> results;
    for (Zub::GraphNodeOutputConnectorBase& output : node.GetOutputs())
        results.push_back(output.GetValue());
    return results;
}
