// Nodes that decide where a path goes on, let it wait, or repeat a part of it.
#include "graph/runtime/Graph.h"

namespace Zub
{

namespace
{

class Branch final : public FlowNode
{
    Next Execute(float /*timeStep*/) override { return condition ? whenTrue : whenFalse; }

    Input<bool> condition{"CON", "Condition", "Condition"};
    FlowOutput whenTrue{"EXT", "True ▶", "Execution Path if Condition is True"};
    FlowOutput whenFalse{"EXF", "False ▶", "Execution Path if Condition is False"};
};

/// Ends the innermost loop.
class Break final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        GetGraph().BreakExecutionNodeOnStack(*this);
        return Next::End;
    }
};

/// Lets one path through, and another one after each reset, which is let through itself.
class DoOnce final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        if (std::exchange(isDone, true) && !reset.IsTaken())
            return Next::End;
        return then;
    }

    FlowInput reset{"R", "Reset", "Reset"};
    FlowOutput then{"EX", "▶", "Execution Flow"};
    bool isDone = false;
};

class FlipFlop final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        isB = !isB;
        return isB ? a : b;
    }

    FlowOutput a{"EXA", "A ▶", "Execution Path A"};
    FlowOutput b{"EXB", "B ▶", "Execution Path B"};
    bool isB = false; ///< comes next
};

class Gate final : public FlowNode
{
public:
    void Create() override { isOpen = !startsClosed; }

private:
    Next Execute(float /*timeStep*/) override
    {
        if (open.IsTaken())
            isOpen = true;
        else if (close.IsTaken())
            isOpen = false;
        else if (toggle.IsTaken())
            isOpen = !isOpen;
        else if (isOpen)
            return then;
        return Next::End;
    }

    FlowInput open{"EXO", "▶ Open", "Open execution flow"};
    FlowInput close{"EXC", "▶ Close", "Close execution flow"};
    FlowInput toggle{"EXT", "▶ Toggle", "Toggle Open/Close"};
    Input<bool> startsClosed{"SC", "Start Closed", "Start with execution flow closed"};
    FlowOutput then{"EX", "▶", "Execution Flow (if gate is open)"};
    bool isOpen = true;
};

/// Runs its body again and again, until that has a Break.
class LoopNode : public FlowNode, public IGraphNodeBreakable
{
public:
    void Initialise() override
    {
        FlowNode::Initialise();
        isBroken = false;
    }
    void Break() final { isBroken = true; }

protected:
    /// The body begins, and the path comes back when it ends.
    Next Repeat(const FlowOutput& body)
    {
        GetGraph().PushExecutionNodeToStack(*this);
        return body;
    }

    bool isBroken = false;
};

class ForLoop final : public LoopNode
{
public:
    void Initialise() override
    {
        LoopNode::Initialise();
        next.reset();
    }

private:
    Next Execute(float /*timeStep*/) override
    {
        if (!next) { // Only now is it known what an outer loop brings.
            next = start;
            index = start;
        }
        const std::int64_t behind = std::int64_t{end} + (includesEnd ? 1 : 0);
        if (isBroken || *next >= behind)
            return completed;
        index = static_cast<std::int32_t>((*next)++);
        return Repeat(body);
    }

    Input<std::int32_t> start{"SI", "Start", "Start Index"};
    Input<std::int32_t> end{"EI", "End", "End Index"};
    Input<bool> includesEnd{"IE", "Include End", "<= End if included, < End if not"};
    FlowOutput body{"EXL", "Loop Body ▶", "Execution Path For Each Loop Iteration"};
    Output<std::int32_t> index{"CI", "Index", "Current Loop Index"};
    FlowOutput completed{"EXC", "Completed ▶", "Execution Path on Completion of Loop"};
    std::optional<std::int64_t> next; ///< null until it begins
};

/// Goes through the collection that it finds first, each time.
class Iterator final : public LoopNode
{
public:
    void Initialise() override
    {
        LoopNode::Initialise();
        next = 0;
    }

private:
    Next Execute(float /*timeStep*/) override
    {
        if (!elements)
            elements = collection;
        if (!elements || isBroken || next == elements->size())
            return completed;
        object = (*elements)[next];
        index = static_cast<std::int32_t>(next++);
        return Repeat(body);
    }

    Input<Array<reflect::Value>> collection{"COL", "Collection", "Collection to iterate over", nullptr};
    FlowOutput body{"EXI", "Iterator ▶", "Execution Path For Each Iteration"};
    FlowOutput completed{"EXC", "Completed ▶", "Execution Path on Completion of Iteration"};
    Output<reflect::Value> object{"OB", "Object", "Current Object"};
    Output<std::int32_t> index{"CI", "Index", "Current Loop Index"};
    Array<reflect::Value> elements;
    std::size_t next = 0;
};

class While final : public LoopNode
{
public:
    void Initialise() override
    {
        LoopNode::Initialise();
        hasRepeated = false;
    }

private:
    Next Execute(float /*timeStep*/) override
    {
        if (std::exchange(hasRepeated, true))
            GetGraph().ForgetValues(*this); // The last pass may have changed the condition.
        return !isBroken && condition ? Repeat(body) : completed;
    }

    Input<bool> condition{"CON", "Condition", "Condition"};
    FlowOutput body{"EXL", "Loop Body ▶", "Execution Path For Each Loop Iteration"};
    FlowOutput completed{"EXC", "Completed ▶", "Execution Path on Completion of Loop"};
    bool hasRepeated = false;
};

/// Lets the path wait for one step at least, unless the time is below 0.
class Yield final : public FlowNode
{
public:
    void Initialise() override
    {
        FlowNode::Initialise();
        left.reset();
    }

private:
    Next Execute(float timeStep) override
    {
        if (!left)
            left = time;
        if (!(*left >= 0))
            return then;
        *left -= timeStep;
        return Next::Wait;
    }

    Input<float> time{"TM", "Time", "Time to Yield"};
    FlowOutput then{"EX"};
    std::optional<float> left; ///< in seconds; null until it begins
};

const NodeType nodes[] = {
    Node<Branch>("GraphNodeFlowBranch", "Flow/Branch"),
    Node<Break>("GraphNodeFlowBreak", "Flow/Break"),
    Node<DoOnce>("GraphNodeFlowDoOnce", "Flow/Do Once"),
    Node<FlipFlop>("GraphNodeFlowFlipFlop", "Flow/Flip Flop"),
    Node<Gate>("GraphNodeFlowGate", "Flow/Gate"),
    Node<ForLoop>("GraphNodeFlowForLoop", "Flow/For Loop"),
    Node<Iterator>("GraphNodeFlowIterator", "Flow/Iterator"),
    Node<While>("GraphNodeFlowWhile", "Flow/While"),
    Node<Yield>("GraphNodeFlowYield", "Flow/Yield"),
};

} // namespace

} // namespace Zub
