// The speeds that graphs have to hold against the same in Lua.
#include <benchmark/benchmark.h>
#include <lua.hpp>

#include "engine/World.h"
#include "graph/runtime/Calculation.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphData.h"

using namespace Zub;

namespace
{

/// An event that tells its listeners at once.
Event<void()>& GetAlarm()
{
    static Event<void()> alarm;
    return alarm;
}

// Begins a flow when the alarm has sounded. Hear runs within the call of the alarm and only sets a
// flag, so the rest of the graph waits for its next step.
class AlarmListener final : public EventNode
{
public:
    void Create() override { GetAlarm().Add(Bind<&AlarmListener::Hear>(this)); }
    // The alarm is static and outlives the graphs. A listener that isn't taken out would leave it
    // with a binding to a node that is gone.
    void Destroy() override { GetAlarm().Remove(Bind<&AlarmListener::Hear>(this)); }

private:
    void Hear() { eventReceived = true; }
};

// Passes the flow on each time it is executed, without waiting, so that every step runs the nodes
// behind it.
class Ever final : public ExecutionNode
{
public:
    Next Execute(float /*timeStep*/) override { return then; }

private:
    FlowOutput then{"EX"};
};

// Ends a flow and stores its input. Reading the value is what makes the chain of additions behind
// VAL calculate.
class Keep final : public FlowNode
{
public:
    Next Execute(float /*timeStep*/) override
    {
        kept = value;
        return Next::End;
    }

private:
    Input<float> value{"VAL"};
    Output<float> kept{"OUT"};
};

class WaitLong final : public ExecutionNode
{
    FlowOutput then{"EX"};

public:
    // Takes the time once, at the beginning; after that only the remainder counts.
    void Initialise() override
    {
        ExecutionNode::Initialise();
        left = time;
    }
    Next Execute(float timeStep) override
    {
        // At 1e9 neighbouring floats are 64 apart, so taking away 0.01 leaves the value as it is
        // and each measured step goes the way of waiting.
        left -= timeStep;
        return left < 0 ? Next::End : Next::Wait;
    }

private:
    Input<float> time{"TM", "", "", 1e9f};
    float left = 0;
};

// The references below pick the types by their index, so the order here must fit theirs.
const NodeType nodes[] = {
    Calculation("BenchmarkAdd", "", [](float a, float b) { return a + b; }, {"INA", "INB"}),
    Node<AlarmListener>("BenchmarkListener", ""),
    Node<Ever>("BenchmarkEver", ""),
    Node<Keep>("BenchmarkKeep", ""),
    Node<WaitLong>("BenchmarkWait", ""),
};
const NodeType &add = nodes[0], &listener = nodes[1], &ever = nodes[2], &keep = nodes[3], &waitLong = nodes[4];

void Wire(GraphNode& from, std::string_view output, GraphNode& to, std::string_view input)
{
    from.FindOutputConnector(output)->AddConnection(*to.FindInputConnector(input));
}

// Makes a graph in which the beginning runs a Keep node that reads a chain of additions. With 2
// additions, VAL reads the first sum and its INA reads the second; with 0, VAL has no wire.
std::shared_ptr<Graph> MakeGraph(const NodeType& beginning, int additions)
{
    auto graph = std::make_shared<Graph>();
    GraphNode& first = *graph->AddGraphNode(&beginning);
    GraphNode& last = *graph->AddGraphNode(&keep);
    Wire(first, "EX", last, "EX");
    GraphNode* reader = &last;
    std::string_view input = "VAL";
    for (int i = 0; i < additions; ++i) {
        GraphNode& sum = *graph->AddGraphNode(&add);
        sum.FindInputConnector<float>("INB")->SetDefault(1);
        // The exchange gives "VAL" in the first round and "INA" from then on, as only the first
        // sum is read by the Keep node.
        Wire(sum, "OUTA", *reader, std::exchange(input, "INA"));
        reader = &sum;
    }
    // Create comes before Initialise; it is here that listeners join the alarm.
    for (const auto& node : graph->GetNodes())
        node->Create();
    graph->Initialise(false);
    return graph;
}

void Step(Graph& graph)
{
    // Nodes that have ended are reset first, so that they can run again. Otherwise only the first
    // step would do the full work.
    graph.ResetTerminatedExecutionNodes();
    graph.Execute(0.01f);
}

/// At most 0.6 of LuaTenCalls.
void GraphTenAdditions(benchmark::State& state)
{
    const auto graph = MakeGraph(ever, 10);
    for (auto _ : state)
        Step(*graph);
}
BENCHMARK(GraphTenAdditions);

/// Runs the function that the text returns.
void RunLua(benchmark::State& state, const char* text)
{
    lua_State* const lua = luaL_newstate();
    luaL_openlibs(lua);
    // Leaves one value on top of the stack: the function, or the message if the text fails. After
    // an error is reported the loop below has no iterations, so the message is never called.
    if (luaL_dostring(lua, text))
        state.SkipWithError(lua_tostring(lua, -1));
    for (auto _ : state) {
        // A call takes its function off the stack, so a copy is called and the original stays for
        // the next iteration.
        lua_pushvalue(lua, -1);
        lua_call(lua, 0, 0);
    }
    lua_close(lua);
}

void LuaTenCalls(benchmark::State& state)
{
    // The ten nested calls stand for the ten sums of the graph: 0 and ten times 1 make 10.
    RunLua(state, R"(
        local function add(a, b) return a + b end
        local kept = 0
        return function()
            kept = add(add(add(add(add(add(add(add(add(add(0, 1), 1), 1), 1), 1), 1), 1), 1), 1), 1)
        end)");
}
BENCHMARK(LuaTenCalls);

/// At most 0.8 of LuaEvent.
void GraphEvent(benchmark::State& state)
{
    std::vector<std::shared_ptr<Graph>> graphs;
    for (int i = 0; i < 500; ++i)
        graphs.push_back(MakeGraph(listener, 2));
    for (auto _ : state) {
        // One alarm reaches all 500 listeners before the first graph steps, just as the Lua text
        // calls every hear before any step.
        GetAlarm()();
        for (const auto& graph : graphs)
            Step(*graph);
    }
    // Takes the listeners out of the static alarm before their graphs go.
    for (const auto& graph : graphs)
        graph->Destroy();
}
BENCHMARK(GraphEvent);

void LuaEvent(benchmark::State& state)
{
    RunLua(state, R"(
        local function add(a, b) return a + b end
        local objects = {}
        for i = 1, 500 do
            local object = {a = 0, b = 1, c = 1, kept = 0, received = false}
            object.hear = function() object.received = true end
            object.step = function()
                if object.received then
                    object.received = false
                    object.kept = add(add(object.a, object.b), object.c)
                end
            end
            objects[i] = object
        end
        return function()
            for i = 1, 500 do objects[i].hear() end
            for i = 1, 500 do objects[i].step() end
        end)");
}
BENCHMARK(LuaEvent);

/// At most the time of LuaWait.
void GraphWait(benchmark::State& state)
{
    std::vector<std::shared_ptr<Graph>> graphs;
    // No additions, so that only the waiting is measured.
    for (int i = 0; i < 500; ++i)
        graphs.push_back(MakeGraph(waitLong, 0));
    for (auto _ : state)
        for (const auto& graph : graphs)
            Step(*graph);
}
BENCHMARK(GraphWait);

void LuaWait(benchmark::State& state)
{
    RunLua(state, R"(
        local objects = {}
        for i = 1, 500 do objects[i] = {left = 1e9} end
        return function()
            for i = 1, 500 do
                local object = objects[i]
                object.left = object.left - 0.01
                if object.left < 0 then object.left = 1e9 end
            end
        end)");
}
BENCHMARK(LuaWait);

/// 30 nodes with 60 stored values, in at most the time of CopyTemplate.
void BuildStoredGraph(benchmark::State& state)
{
    World::Reset();
    auto& controller = SceneObject::Create("stored").AddComponent<GraphController>();
    GraphData data;
    // 28 additions, the beginning and the Keep node make the 30 nodes.
    const auto original = MakeGraph(ever, 28);
    for (const auto& node : original->GetNodes())
        for (GraphNodeInputConnectorBase& input : node->GetInputs())
            input.UnBind(); // So that all have values to be stored.
    data.ConstructDataFromGraph(*original, controller);
    // The data is made once, outside the loop; only building a graph from it is measured.
    for (auto _ : state)
        data.ConstructGraphFromData(controller);
}
BENCHMARK(BuildStoredGraph);

} // namespace
