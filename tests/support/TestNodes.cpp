// Types of nodes for the tests of graphs.
#include "engine/NumberText.h"
#include "graph/runtime/Calculation.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphEvents.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

/// Goes on in each step.
class Begin final : public ExecutionNode
{
    Next Execute(float /*timeStep*/) override { return then; }

    FlowOutput then{"EX"};
};

// Appends text and number to the shared notes, with a space after them. A missing text becomes
// "nothing".
class Note final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        *TestGraph::notes += text.Get().value_or("nothing") + ToText(number.Get()) + " ";
        return then;
    }

    Input<Text> text{"TXT", "Text", "What it writes"};
    Input<float> number{"VAL", "Value", "Follows the text"};
    FlowOutput then{"EX"};
};

// Holds up the flow until its time is used up, counted in the time steps it is given.
class Yield final : public FlowNode
{
public:
    void Initialise() override
    {
        FlowNode::Initialise();
        // Read once here: a later change of the input has no effect until the next initialisation.
        left = time;
    }
    Next Execute(float timeStep) override
    {
        // Exactly 0 still waits. A time of 1 in steps of 0.5 leaves 0.5, 0 and -0.5, so it waits
        // three times and goes on in the fourth. A negative time doesn't wait at all.
        if (!(left >= 0))
            return then;
        left -= timeStep;
        return Next::Wait;
    }

private:
    Input<float> time{"TM", "Time", "Time to Yield"};
    FlowOutput then{"EX"};
    float left = 0;
};

/// Runs its body that many times.
class Loop final : public FlowNode, public IGraphNodeBreakable
{
public:
    void Initialise() override
    {
        FlowNode::Initialise();
        passes = 0;
    }
    Next Execute(float /*timeStep*/) override
    {
        // With a count of 0 or less, the body is skipped.
        if (passes >= count)
            return completed;
        // The index is the number before the increase: a count of 3 gives 0, 1 and 2.
        index = passes++;
        // Puts itself on the stack, to have its turn again when the body has run out. Without this
        // there would be one pass, and "completed" would not be reached.
        GetGraph().PushExecutionNodeToStack(*this);
        return body;
    }
    // Uses up the passes, so that the next Execute leaves by "completed". The index keeps its last
    // value.
    void Break() override { passes = count; }

private:
    Input<std::int32_t> count{"EI"};
    FlowOutput body{"EXL"};
    FlowOutput completed{"EXC"};
    Output<std::int32_t> index{"CI"};
    int passes = 0;
};

/// How often it was processed, which is once between two initialisations.
class Count final : public GraphNode
{
public:
    void Process() override { count = ++processed; }

private:
    Output<std::int32_t> count{"OUT"};
    Input<float> any{"IN"};
    // Not set back by an initialisation, so the count runs on over several of them.
    std::int32_t processed = 0;
};

const NodeType nodes[] = {
    Node<Begin>("TestBegin", "Test/Begin"), Node<Note>("TestNote", "Test/Note"),
    Node<Yield>("TestYield", "Test/Yield"), Node<Loop>("TestLoop", "Test/Loop"),
    Node<Count>("TestCount", "Test/Count"), Calculation("TestAdd", "Test/Add", [](float a, float b) { return a + b; }, {"INA", "INB"}),
};

} // namespace
