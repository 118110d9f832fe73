// GraphData.h: a graph as it is stored: its nodes, and the wires between them, by name.
#pragma once

#include <span>

#include "engine/Reflect.h"

namespace Zub
{

class Graph;
class GraphController;
class GraphNode;

/// Any number of controllers may share it. The values of inputs and variables stand in the streams of each.
struct GraphData {
    REFLECTED(GraphData)

    struct GraphNodeData {
        REFLECTED(GraphNodeData)

        KEY("i") std::int32_t id = 0;
        float x = 0; ///< where authors see it
        float y = 0;
        std::string t; ///< its type: "GraphNodeFlowBranch"
    };
    /// From an output to an input.
    struct GraphNodeConnectionData {
        REFLECTED(GraphNodeConnectionData)

        KEY("ii") std::int32_t iID = 0; ///< the node with the input
        KEY("ic") std::string iC;       ///< the reference name of the input
        KEY("oi") std::int32_t oID = 0;
        KEY("oc") std::string oC;
    };

    KEY("nd") std::vector<GraphNodeData> nodeData;
    KEY("cd") std::vector<GraphNodeConnectionData> nodeConnectionData;

    /// Gives the controller a new graph, ready to run. What is wrong in the data costs itself alone.
    void ConstructGraphFromData(GraphController& controller) const;

    /// What these nodes are now, with the wires between them. The controller gets the values of their inputs and of the variables that they
    /// use. Inputs with ConnectorFlags::ConvertBoundToDefault keep what they read now, and lose the flag.
    void ConstructDataFromNodesOnController(std::span<GraphNode* const> nodes, GraphController& controller);
    void ConstructDataFromGraph(const Graph& graph, GraphController& controller);
};

} // namespace Zub
