// GraphNodeRedirectionManager.h: wires of a graph that have a number instead of a line.
#pragma once

#include <vector>

#include "engine/Map.h"

namespace Zub
{

class GraphNode;

/// Where a numbered wire begins and where it comes out again. The number is what a node reads from its input "ID", a whole number; a node
/// without one isn't taken. Nodes stay until they are removed.
class GraphNodeRedirectionManager
{
public:
    /// A node where the wire comes out.
    void AddInput(GraphNode& input);
    /// The node where it begins: the first one that is added with a number keeps it.
    void AddOutput(GraphNode& output);
    /// By its present number, or whatever number it was added with.
    void RemoveInput(GraphNode& input, bool byID);
    /// By its present number, which removes whoever has that, or whatever number it was added with.
    void RemoveOutput(GraphNode& output, bool byID);

    bool ContainsInput(std::int32_t id, const GraphNode& input) const;
    bool ContainsOutput(std::int32_t id) const { return outputs.contains(id); }
    /// In the order in which they were added.
    std::vector<GraphNode*> GetInputsLinkedToOutput(std::int32_t id) const;
    /// Null if there is none.
    GraphNode* GetOutputLinkedToInput(std::int32_t id) const;

private:
    Map<std::int32_t, std::vector<GraphNode*>> inputs; ///< none is empty
    Map<std::int32_t, GraphNode*> outputs;
};

} // namespace Zub
