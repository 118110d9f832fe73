// Nodes that run a part of their graph as a graph of its own, beside this one.
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "graph/nodes/member/BindNodes.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphData.h"

namespace Zub
{

namespace
{

/// Of one graph at the same time, with those that they have started.
constexpr int maximumThreads = 100;

int CountThreads(const GraphController& controller)
{
    int count = 0;
    for (const Transform* child : controller.GetTransform().GetChildren())
        if (const auto* thread = child->GetSceneObject().GetComponent<GraphController>(); thread && thread->isThread)
            count += 1 + CountThreads(*thread);
    return count;
}

/// That which has started the thread, or the thread that did so, and so on.
const GraphController& GetMainController(const GraphController& controller)
{
    const Transform* const parent = controller.isThread ? controller.GetTransform().GetParent() : nullptr;
    const auto* const starter = parent ? parent->GetSceneObject().GetComponent<GraphController>() : nullptr;
    return starter ? GetMainController(*starter) : controller;
}

/// What a thread takes along, each node once.
class Selection
{
public:
    /// The nodes to which paths lead from there, what hears their events, such as eases, and what all of these read.
    explicit Selection(GraphNode& first)
    {
        std::vector<GraphNode*> open{&first};
        while (!open.empty()) {
            GraphNode& node = *open.back();
            open.pop_back();
            if (!Add(node))
                continue;
            std::vector<GraphNode*> following;
            for (const GraphNodeOutputConnectorBase& output : node.GetOutputs()) {
                if (output.IsExecutionFlow()) {
                    if (const FlowInput* target = static_cast<const FlowOutput&>(output).GetTarget())
                        following.push_back(&target->GetNode());
                } else if (output.IsEventFlow()) {
                    for (const auto& connection : output.GetConnections())
                        if (GraphNode& hearer = connection->targetInput.GetNode(); !dynamic_cast<ExecutionNode*>(&hearer))
                            following.push_back(&hearer);
                }
            }
            open.insert(open.end(), following.rbegin(), following.rend());
            AddSources(node);
        }
    }

    std::span<GraphNode* const> GetNodes() const { return nodes; }

private:
    bool Add(GraphNode& node)
    {
        if (!known.insert(&node).second)
            return false;
        nodes.push_back(&node);
        return true;
    }
    /// Of a bind node, its readers take the value that it has now.
    void AddSources(GraphNode& reader)
    {
        std::vector<GraphNode*> open{&reader};
        while (!open.empty()) {
            GraphNode& node = *open.back();
            open.pop_back();
            for (GraphNodeInputConnectorBase& input : node.GetInputs()) {
                if (input.IsExecutionFlow())
                    continue;
                for (GraphNode* source : node.GetGraph().GraphNodesConnectedToInput(input, false)) {
                    if (dynamic_cast<GraphNodeGeneralBindBase*>(source))
                        input.WriteFlag(ConnectorFlags::ConvertBoundToDefault, true);
                    else if (Add(*source))
                        open.push_back(source);
                }
            }
        }
    }

    std::vector<GraphNode*> nodes;
    std::unordered_set<const GraphNode*> known;
};

/// The path ends here. What follows runs on an object "Thread" below that of this graph, until a ThreadComplete or that object's end.
class Thread final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        GraphController* const controller = GetGraph().GetController();
        if (!then.GetTarget() || !controller)
            return Next::End;
        if (CountThreads(GetMainController(*controller)) >= maximumThreads) {
            GetGraph().Complain(*this, "starts too many threads");
            return Next::End;
        }
        const Selection selection(then.GetTarget()->GetNode());
        detail::Effort::spent += static_cast<int>(selection.GetNodes().size());
        SceneObject& object = SceneObject::Create("Thread", &controller->GetTransform());
        object.SetActive(false); // It builds its graph when it becomes active.
        auto& thread = object.AddComponent<GraphController>();
        thread.isThread = true;
        const auto data = std::make_shared<GraphData>();
        data->ConstructDataFromNodesOnController(selection.GetNodes(), thread);
        // Another node lets the thread begin, and begin again once its path has ended.
        const std::int32_t id = std::ranges::max(data->nodeData, {}, &GraphData::GraphNodeData::id).id + 1;
        data->nodeData.push_back({.id = id, .t = "GraphNodeEventUpdate"});
        data->nodeConnectionData.push_back(
            {.iID = then.GetTarget()->GetNode().GetID(), .iC = std::string(then.GetTarget()->GetReferenceName()), .oID = id, .oC = "EX"});
        thread.graphData = data;
        object.SetActive(true);
        return Next::End;
    }

    FlowOutput then{"EX"};
};

/// Ends the thread that runs it; anywhere else the object of its graph.
class ThreadComplete final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        if (GraphController* controller = GetGraph().GetController(); controller && isComplete)
            World::Destroy(&controller->GetSceneObject());
        return Next::End;
    }

    Input<bool> isComplete{"COM", "Complete", "Complete?"};
};

const NodeType nodes[] = {
    Node<Thread>("GraphNodeFlowThread", "Flow/Thread"),
    Node<ThreadComplete>("GraphNodeFlowThreadComplete", "Flow/Thread Complete"),
};

} // namespace

} // namespace Zub
