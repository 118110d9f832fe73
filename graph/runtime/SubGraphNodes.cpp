// Where an author has drawn a part of a graph as one box, a node stands for its edge and lists the wires that cross it.
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "graph/runtime/Graph.h"

namespace Zub
{

namespace
{

/// For a running graph there is no edge: these wires lead right from node to node.
class SubGraph final : public GraphNode
{
    void AddWires() override
    {
        const std::string list = crossingWires.Get().value_or("");
        for (const std::string_view wire : StringHelper::SplitParts(list, "|")) {
            // Behind anything: the id of a node, its output, the id of another one, its input.
            const std::vector<std::string_view> fields = StringHelper::SplitParts(wire, ",");
            if (fields.size() < 5)
                continue;
            detail::Effort::spent += 1 + static_cast<int>(GetGraph().GetNodes().size() / 16);
            if (!detail::Effort::IsAllowed())
                return GetGraph().Complain(*this, "lists too many wires");
            const GraphNode* const from = FindNode(fields[1]);
            const GraphNode* const to = FindNode(fields[3]);
            GraphNodeOutputConnectorBase* const output = from ? from->FindOutputConnector(fields[2]) : nullptr;
            GraphNodeInputConnectorBase* const input = to ? to->FindInputConnector(fields[4]) : nullptr;
            if (output && input && !output->IsConnectedTo(*input))
                output->AddConnection(*input);
        }
    }
    GraphNode* FindNode(std::string_view id) const
    {
        const auto number = FromText<std::int32_t>(id);
        return number ? GetGraph().FindGraphNode(*number) : nullptr;
    }

    /// "0,3,OUTA,7,VAL|0,3,EX,7,EX"
    Input<Text> crossingWires{"I", "Info", ""};
};

const NodeType nodes[] = {
    Node<SubGraph>("GraphNodeSubGraph", ""),
    Node<SubGraph>("GraphNodeSubGraphExecution", ""),
};

} // namespace

} // namespace Zub
