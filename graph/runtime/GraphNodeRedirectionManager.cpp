/*
 * Looks nodes up by number: many input nodes may share one, a single output node holds it. The
 * number is read from the node at each call, while the maps keep the one it had when added. So
 * after a change of number, only the removals without byID, which search for the pointer, still
 * find the old entry.
 */
#include "graph/runtime/GraphNodeRedirectionManager.h"

#include "graph/runtime/GraphNode.h"

namespace Zub
{

namespace
{

std::optional<std::int32_t> ReadID(const GraphNode& node)
{
    // Get is a full read, so it may run the node that feeds this input.
    const auto* id = node.FindInputConnector<std::int32_t>("ID");
    return id ? std::optional(id->Get()) : std::nullopt;
}

} // namespace

void GraphNodeRedirectionManager::AddInput(GraphNode& input)
{
    if (const auto id = ReadID(input); id && !ContainsInput(*id, input))
        inputs[*id].push_back(&input);
}

void GraphNodeRedirectionManager::AddOutput(GraphNode& output)
{
    // insert leaves an entry that is there: if A came with 7, B with 7 is ignored.
    if (const auto id = ReadID(output))
        outputs.insert({*id, &output});
}

void GraphNodeRedirectionManager::RemoveInput(GraphNode& input, bool byID)
{
    const auto id = ReadID(input);
    if (!id)
        return;
    const auto hasIt = [&](const auto& entry) { return std::ranges::find(entry.second, &input) != entry.second.end(); };
    const auto found = byID ? inputs.find(*id) : std::ranges::find_if(inputs, hasIt);
    if (found != inputs.end() && std::erase(found->second, &input) > 0 && found->second.empty())
        inputs.erase(found);
}

void GraphNodeRedirectionManager::RemoveOutput(GraphNode& output, bool byID)
{
    if (byID) {
        if (const auto id = ReadID(output))
            outputs.erase(*id);
        return;
    }
    const auto found = std::ranges::find(outputs, &output, [](const auto& entry) { return entry.second; });
    if (found != outputs.end())
        outputs.erase(found);
}

bool GraphNodeRedirectionManager::ContainsInput(std::int32_t id, const GraphNode& input) const
{
    const auto* nodes = inputs.TryGet(id);
    return nodes && std::ranges::find(*nodes, &input) != nodes->end();
}

std::vector<GraphNode*> GraphNodeRedirectionManager::GetInputsLinkedToOutput(std::int32_t id) const
{
    // The result is a copy, so a caller may add or remove nodes while going through it.
    const auto* nodes = inputs.TryGet(id);
    return nodes ? *nodes : std::vector<GraphNode*>();
}

GraphNode* GraphNodeRedirectionManager::GetOutputLinkedToInput(std::int32_t id) const
{
    GraphNode* const* node = outputs.TryGet(id);
    return node ? *node : nullptr;
}

} // namespace Zub
