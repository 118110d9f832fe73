// Graph.h: a running graph: its nodes, and the paths that run through them.
#pragma once

#include <unordered_map>

#include "graph/runtime/GraphNode.h"
#include "graph/runtime/GraphNodeRedirectionManager.h"
#include "graph/runtime/GraphVariableManager.h"

namespace Zub
{

class GraphController;

/// Made by std::make_shared. Whoever holds it calls Destroy before letting go of it.
///     graph->AddGraphNode(...), the defaults of its inputs, Create; then AddConnection; then Initialise; then Execute in each frame
class Graph final : public std::enable_shared_from_this<Graph>
{
public:
    Graph() = default;
    Graph(const Graph&) = delete;
    Graph& operator=(const Graph&) = delete;

    /// Tells each node that it ends, once.
    void Destroy();

    /// The component that runs it, or null.
    GraphController* GetController() const;
    void SetController(GraphController* newController);
    GraphNodeRedirectionManager& GetRedirectionManager() { return redirectionManager; }
    GraphVariableManager& GetVariableManager() { return variableManager; }
    /// How long a step takes, by the clock of the interface.
    static float GetDeltaTime();

    // ---- Nodes

    /// Null if that is no type of node, or with a message if making one fails. New nodes have the ids 1, 2, ...
    GraphNode* AddGraphNode(const reflect::Type* type);
    /// Ends all wires from and to it. The node isn't told.
    void RemoveGraphNode(std::int32_t id);
    /// In the order in which they were added.
    std::span<const std::unique_ptr<GraphNode>> GetNodes() const { return nodes; }
    /// The first of that id, or null.
    GraphNode* FindGraphNode(std::int32_t id) const;

    /// Each once, in the order of nodes and their outputs. Wires count whether they bind or not.
    std::vector<GraphNodeOutputConnectorBase*> OutputsConnectedToInput(const GraphNodeInputConnectorBase& input,
                                                                       bool includeExecutionNodes) const;
    std::vector<GraphNode*> GraphNodesConnectedToInput(const GraphNodeInputConnectorBase& input, bool includeExecutionNodes) const;

    // ---- Execution

    /// Finds where paths begin and initialises the nodes: all of them, or only those that never were. Within a step it ends that step
    /// after the node that runs.
    void Initialise(bool reinitialise);
    /// Paths that have ended begin again; those that a node has spawned go.
    void ResetTerminatedExecutionNodes();
    /// One step of that many seconds: each path runs until it comes to a node that waits, or ends. Returns whether any went on from a
    /// node to the next. Within a step of the same graph it does nothing.
    bool Execute(float seconds);
    /// Of the last step.
    float GetTimeStep() const { return timeStep; }
    /// How many there were, with the one that runs.
    std::uint32_t GetStepCount() const { return stepCount; }
    std::size_t GetExecutionPathCount() const { return paths.size(); }

    // A node calls these while it runs.

    /// The path comes back to the node when what it leads to now has ended.
    void PushExecutionNodeToStack(ExecutionNode& node);
    /// Asks the innermost loop around the node to end.
    void BreakExecutionNodeOnStack(ExecutionNode& node);
    /// The innermost loop around the node, or null.
    ExecutionNode* PreviousExecutionNode(const ExecutionNode& node);
    /// What the node reads is worked out anew: it may have changed within this step.
    void ForgetValues(const ExecutionNode& node) const;
    /// Begins another path, which runs in this step, too; of several, the last one runs first. Nothing happens if any path has been at
    /// its first node since it began.
    void SpawnExecutionPath(const FlowOutput& output);

    /// An error in the log, but only the first one of the graph: each frame could bring the same.
    void Complain(const GraphNode& node, std::string_view whatItDoes);

private:
    friend class GraphNode;

    struct Path {
        ExecutionNode* node;    ///< null once the path has ended
        ExecutionNode* initial; ///< where it begins again; null if it was spawned
        std::uint32_t number;
        std::vector<ExecutionNode*> visited; ///< since it began, each once
        std::vector<ExecutionNode*> stack;   ///< loops to which it comes back, the innermost last
    };

    void FindDependencies();
    void AppendDependencies(GraphNode& reader);
    using OpenNodes = std::vector<std::pair<GraphNode*, bool>>;
    /// What those read that aren't executed and hear the events of the node, such as the eases of a transition.
    static void AddSourcesOfHearers(const GraphNode& node, OpenNodes& open);
    void FindEventSources(GraphNode& processor);
    void AddPath(std::size_t index, ExecutionNode& first, ExecutionNode* initial);
    void RunPath(std::size_t index);
    void Resume(Path& path);
    void ResetPath(Path& path);
    static void Visit(Path& path, ExecutionNode& node);
    static void InitialiseAgain(ExecutionNode& node);
    /// What the node reads is worked out anew if another path has read it in an earlier step: it may have changed since.
    void ForgetOthers(const Path& path, ExecutionNode& node);
    /// Whether a node reads from it at which another path waits.
    bool IsInUse(const GraphNode& node, const Path& exceptBy) const;
    /// That which runs, if it has come to that node.
    Path* FindPath(const ExecutionNode& node);
    /// Whether an execution node that still runs may send it events.
    bool HasRunningEventSource(const GraphNode& node) const;

    Ref<GraphController> controller;
    GraphNodeRedirectionManager redirectionManager;
    GraphVariableManager variableManager;
    std::vector<std::unique_ptr<GraphNode>> nodes;
    std::vector<std::unique_ptr<GraphNode>> removedNodes; ///< callbacks may still lead to them
    std::vector<GraphNode*> dependencyNodes;              ///< of all execution nodes, one after the other
    /// The execution nodes whose events reach a node that isn't executed, directly or through others such.
    std::unordered_map<const GraphNode*, std::vector<const ExecutionNode*>> eventSources;
    std::vector<Path> paths;
    std::size_t firstPath = 0; ///< of the next step; not 0 if the last one had no time for all
    std::size_t runningPath = 0;
    std::size_t endedPaths = 0;
    std::int32_t lastID = 0;
    std::uint32_t lastPath = 0;
    std::uint32_t lastMark = 0;
    std::uint32_t initialisations = 0; ///< a step that sees it change ends
    std::uint32_t stepCount = 0;
    float timeStep = 0;
    bool showsEvents = false; ///< some node does
    bool isDestroyed = false;
    bool isRunning = false;
    bool hasContinued = false;
    bool hasComplained = false;
    std::shared_ptr<Graph> self; ///< held by a step in which it was destroyed
};

} // namespace Zub
