// How paths run through a graph, and when its nodes work out their values anew.
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphEvents.h"

namespace Zub
{

namespace
{

using detail::Effort;

constexpr std::size_t maximumStack = 1000;
/// Of all execution nodes of a graph together.
constexpr std::size_t maximumDependencies = 1'000'000;

/// So many nodes are initialised, or looked at, in the time in which one runs.
constexpr std::size_t glancesPerRun = 16;

// Rounds down: 15 glances cost nothing and 40 count as two runs.
void CountGlances(std::size_t glances)
{
    Effort::spent += static_cast<int>(glances / glancesPerRun);
}

} // namespace

// ---- Initialising

void Graph::Initialise(bool reinitialise)
{
    // Execute and RunPath compare this count to notice that a node had the graph initialised under
    // them and that the paths they were walking are gone.
    ++initialisations;
    paths.clear();
    endedPaths = 0;
    firstPath = 0;
    for (const auto& node : nodes)
        node->AddWires();
    for (const auto& node : nodes)
        node->Connect();
    FindDependencies();
    // A node counts as a full run here and a dependency as a glance: 10 nodes with 32 dependencies
    // make (160 + 32) / 16 = 12.
    CountGlances(nodes.size() * glancesPerRun + dependencyNodes.size());

    if (reinitialise)
        for (const auto& node : nodes)
            node->state = detail::Source::New;
    const auto initialise = [](GraphNode& node) {
        if (node.state == detail::Source::New)
            node.Initialise();
    };
    // What an execution node reads from is initialised before the node itself, and sources come
    // before their readers.
    for (const auto& node : nodes) {
        if (node->isExecutionNode)
            for (GraphNode* dependency : static_cast<ExecutionNode&>(*node).dependencyNodes)
                initialise(*dependency);
        initialise(*node);
    }

    for (const auto& node : nodes) {
        if (!node->isExecutionNode)
            continue;
        auto& first = static_cast<ExecutionNode&>(*node);
        first.visits = first.lastPath = 0;
        // A path begins at each execution node into which no execution wire leads, also at one
        // that has no such input.
        bool isInitial = true;
        for (const GraphNodeInputConnectorBase& input : node->GetInputs())
            isInitial = isInitial && !(input.IsExecutionFlow() && input.GetNewestConnection());
        if (isInitial)
            AddPath(paths.size(), first, &first);
    }
}

void Graph::FindDependencies()
{
    dependencyNodes.clear();
    eventSources.clear();
    std::vector<std::size_t> ends;
    for (const auto& node : nodes) {
        if (node->isExecutionNode)
            AppendDependencies(*node);
        else
            FindEventSources(*node);
        ends.push_back(dependencyNodes.size());
    }
    // The spans are taken only now, because dependencyNodes may have moved while it grew. With
    // ends of 3, 3 and 5, the first node gets entries 0 to 2, the second none, and the third 3 and
    // 4.
    std::size_t begin = 0;
    for (std::size_t i = 0; i < nodes.size(); begin = ends[i++])
        if (nodes[i]->isExecutionNode)
            static_cast<ExecutionNode&>(*nodes[i]).dependencyNodes = std::span(dependencyNodes).subspan(begin, ends[i] - begin);
}

// Walks depth first against the direction of the wires, with a stack of its own instead of
// recursion. If the reader reads A and A reads B, it appends B, then A. The mark gives a node at
// most one place in the reader's part and ends circles.
void Graph::AppendDependencies(GraphNode& reader)
{
    ++lastMark;
    // A node comes back to the top when all of its sources have been appended.
    OpenNodes open{{&reader, false}};
    while (!open.empty()) {
        // A copy, as the stack grows below and may move its elements.
        const auto [node, isDone] = open.back();
        if (isDone) {
            open.pop_back();
            if (node != &reader)
                dependencyNodes.push_back(node);
            continue;
        }
        if (node->mark == lastMark) {
            open.pop_back();
            continue;
        }
        if (dependencyNodes.size() > maximumDependencies)
            return Complain(reader, "reads from too many nodes");
        node->mark = lastMark;
        open.back().second = true;
        if (node == &reader)
            AddSourcesOfHearers(reader, open);
        for (const GraphNodeInputConnectorBase& input : node->GetInputs()) {
            if (input.IsEventFlow()) {
                for (GraphNode* source : GraphNodesConnectedToInput(input, false))
                    open.emplace_back(source, false);
            } else if (input.GetSource() && !input.GetSource()->GetNode().isExecutionNode) {
                open.emplace_back(&input.GetSource()->GetNode(), false);
            }
        }
    }
}

// Nodes that hear the reader's events work within its run, so what they read counts as read by the
// reader too. The hearers themselves aren't added here.
void Graph::AddSourcesOfHearers(const GraphNode& node, OpenNodes& open)
{
    for (const GraphNodeOutputConnectorBase& output : node.GetOutputs()) {
        if (!output.IsEventFlow())
            continue;
        for (const auto& connection : output.GetConnections()) {
            const GraphNode& hearer = connection->targetInput.GetNode();
            if (hearer.isExecutionNode)
                continue;
            for (const GraphNodeInputConnectorBase& input : hearer.GetInputs())
                if (!input.IsEventFlow() && input.GetSource() && !input.GetSource()->GetNode().isExecutionNode)
                    open.emplace_back(&input.GetSource()->GetNode(), false);
        }
    }
}

// Follows event wires backwards, also through nodes in between, and collects the execution nodes
// from which events can reach the processor. The mark lets each source in once, so circles end.
void Graph::FindEventSources(GraphNode& processor)
{
    ++lastMark;
    std::vector<const ExecutionNode*> found;
    std::vector<const GraphNode*> open{&processor};
    while (!open.empty()) {
        const GraphNode* const node = open.back();
        open.pop_back();
        for (GraphNodeInputConnectorBase& input : node->GetInputs()) {
            if (!input.IsEventFlow() || !static_cast<EventInput&>(input).GetProcessor())
                continue;
            for (GraphNode* source : GraphNodesConnectedToInput(input, true)) {
                if (std::exchange(source->mark, lastMark) == lastMark)
                    continue;
                open.push_back(source);
                if (source->isExecutionNode)
                    found.push_back(static_cast<const ExecutionNode*>(source));
            }
        }
    }
    // HasRunningEventSource asks this flag first: a node without sources has no entry in
    // eventSources, and at() would throw.
    processor.hasEventSources = !found.empty();
    if (!found.empty())
        eventSources.emplace(&processor, std::move(found));
}

// ---- Paths

void Graph::AddPath(std::size_t index, ExecutionNode& first, ExecutionNode* initial)
{
    // The insertion may move other paths, so no reference to a path may be held across it. A path
    // without an initial node is removed after it has ended.
    Visit(*paths.insert(paths.begin() + static_cast<std::ptrdiff_t>(index), {&first, initial, ++lastPath, {}, {}}), first);
}

// Keeps each node once in path.visited and counts in node.visits the paths that hold it. If path 1
// visits a node, then path 2, then path 1 again, lastPath is 2 at the third visit, so only the
// search in path.visited shows that the node is there already, and visits stays 2.
void Graph::Visit(Path& path, ExecutionNode& node)
{
    if (std::exchange(node.lastPath, path.number) == path.number)
        return;
    if (node.visits > 0) { // Perhaps by this path, and by another one since.
        CountGlances(path.visited.size());
        if (std::ranges::find(path.visited, &node) != path.visited.end())
            return;
    }
    path.visited.push_back(&node);
    ++node.visits;
}

// For a node that stays in its path: visits and lastPath are left as they are.
void Graph::InitialiseAgain(ExecutionNode& node)
{
    node.Initialise();
    for (GraphNode* dependency : node.dependencyNodes)
        dependency->Initialise();
    CountGlances(node.dependencyNodes.size());
}

// The Processing bit stays set while a node waits between steps, so such a source counts as
// running too.
bool Graph::HasRunningEventSource(const GraphNode& node) const
{
    return node.hasEventSources && std::ranges::any_of(eventSources.at(&node), [](const ExecutionNode* source) {
               return (source->state & detail::Source::Processing) != 0;
           });
}

// Called when a path enters a node afresh. If path 1 used a dependency in step 4 and path 2 comes
// to it in step 5, it is initialised again; if path 2 comes in step 4 as well, it keeps its value.
// Both exchanges run before the test, so that reader and step are up to date whatever it decides.
void Graph::ForgetOthers(const Path& path, ExecutionNode& node)
{
    for (GraphNode* dependency : node.dependencyNodes) {
        const bool isOfOther = std::exchange(dependency->reader, path.number) != path.number;
        const bool isOfEarlierStep = std::exchange(dependency->step, stepCount) != stepCount;
        if (isOfOther && isOfEarlierStep && !dependency->CanProcess() && !IsInUse(*dependency, path))
            dependency->Initialise();
    }
}

void Graph::ForgetValues(const ExecutionNode& node) const
{
    for (GraphNode* dependency : node.dependencyNodes)
        if (!HasRunningEventSource(*dependency))
            dependency->Initialise();
    CountGlances(node.dependencyNodes.size());
}

// In use means that a running event source can reach the node, or that another path stands at a
// Processing node which depends on it.
bool Graph::IsInUse(const GraphNode& node, const Path& exceptBy) const
{
    CountGlances(paths.size());
    return HasRunningEventSource(node) || std::ranges::any_of(paths, [&](const Path& path) {
               if (&path == &exceptBy || !path.node || !(path.node->state & detail::Source::Processing))
                   return false;
               CountGlances(path.node->dependencyNodes.size());
               return std::ranges::find(path.node->dependencyNodes, &node) != path.node->dependencyNodes.end();
           });
}

void Graph::ResetTerminatedExecutionNodes()
{
    if (endedPaths == 0)
        return;
    endedPaths = 0;
    for (Path& path : paths) {
        if (!path.node) {
            // Must be set before ResetPath, which visits the new start. For a spawned path it
            // stays null, and the path is erased below.
            path.node = path.initial;
            ResetPath(path);
        }
    }
    std::erase_if(paths, [](const Path& path) { return !path.node; });
}

void Graph::ResetPath(Path& path)
{
    for (ExecutionNode* node : path.visited) {
        node->Initialise();
        for (GraphNode* dependency : node->dependencyNodes)
            if (!HasRunningEventSource(*dependency))
                dependency->Initialise();
        --node->visits;
        // Otherwise Visit would take the node for one already listed and leave it out of the
        // emptied path.visited, for instance the initial node right below.
        if (node->lastPath == path.number)
            node->lastPath = 0;
    }
    path.visited.clear();
    if (path.node)
        Visit(path, *path.node);
}

bool Graph::Execute(float seconds)
{
    if (isRunning)
        return false;
    /// It may destroy the graph when it ends.
    struct Step {
        explicit Step(Graph& graph) : graph(graph) { graph.isRunning = true, ++Effort::runningSteps; }
        ~Step()
        {
            // The outermost step clears the count; one that ran within another adds its share. If
            // 30 were spent before a nested step that spends 12, the outer one goes on with 42.
            Effort::spent = --Effort::runningSteps == 0 ? 0 : Effort::spent + spentBefore;
            graph.isRunning = false;
            // If this was the last owner, the graph is destroyed as this destructor ends, so
            // nothing may touch it afterwards. Execute has read its return value by then.
            const auto last = std::move(graph.self);
        }
        Graph& graph;
        int spentBefore = std::exchange(Effort::spent, 0);
    };
    const Step step(*this);
    timeStep = seconds;
    ++stepCount;
    hasContinued = false;
    const std::uint32_t begun = initialisations;
    // Goes on where the last step ran out of effort. If that was after path 2 of 0 to 4, this step
    // runs 3 and 4, and the following one begins at 0 again.
    for (std::size_t i = std::exchange(firstPath, 0); i < paths.size() && begun == initialisations; ++i) {
        RunPath(i);
        if (Effort::spent >= Effort::maximumInStep) {
            firstPath = i + 1 < paths.size() ? i + 1 : 0;
            break;
        }
    }
    return hasContinued;
}

void Graph::RunPath(std::size_t index)
{
    runningPath = index;
    const std::uint32_t begun = initialisations;
    // The path is looked up by index each time, since a node may insert paths while it runs.
    while (ExecutionNode* const node = paths[index].node) {
        Visit(paths[index], *node);
        if (showsEvents) {
            node->ForgetEvents();
            for (GraphNode* dependency : node->dependencyNodes)
                dependency->ForgetEvents();
        }
        // A node that waited, or a loop that the path returns to, is still Processing and keeps
        // what its dependencies have worked out.
        if (!(node->state & detail::Source::Processing))
            ForgetOthers(paths[index], *node);
        // Set before the node runs, because IsInUse and HasRunningEventSource go by it.
        node->state |= detail::Source::Processing;
        ++Effort::spent;
        const Next next = node->Execute(timeStep);
        if (next.waits || begun != initialisations)
            return;

        Path& path = paths[index]; // The node may have begun others.
        CountGlances(path.stack.size());
        // A node that has put itself on the stack is a loop whose body is still to run, so it
        // stays Processing until it runs without doing so again.
        if (std::ranges::find(path.stack, node) == path.stack.end())
            node->state = detail::Source::Initialised | detail::Source::Processed;
        if (next.target) {
            path.node = static_cast<ExecutionNode*>(&next.target->GetNode());
            path.node->entrance = next.target;
            hasContinued = true;
        } else if (path.stack.empty()) {
            path.node = nullptr;
            ++endedPaths;
        } else {
            Resume(path);
        }
        // A node to which the path comes right back runs again in the next step.
        if (path.node == node || Effort::spent >= Effort::maximumInStep)
            return;
    }
}

// Returns to the innermost loop and initialises what was first visited after it, last one first.
// With Start, Loop, A and B visited, B and A are made ready for the next round. The loop is off
// the stack now and must push itself again to get another.
void Graph::Resume(Path& path)
{
    ExecutionNode* const loop = path.stack.back();
    path.stack.pop_back();
    if (loop != path.node)
        for (std::size_t i = path.visited.size(); i-- > 0 && path.visited[i] != loop;)
            InitialiseAgain(*path.visited[i]);
    path.node = loop;
}

// ---- What nodes ask for

Graph::Path* Graph::FindPath(const ExecutionNode& node)
{
    // Answers only for the node at which the running path stands; requests from other nodes come
    // to nothing.
    return isRunning && runningPath < paths.size() && paths[runningPath].node == &node ? &paths[runningPath] : nullptr;
}

void Graph::PushExecutionNodeToStack(ExecutionNode& node)
{
    Path* const path = FindPath(node);
    if (!path)
        return;
    // A node can be on the stack more than once, so a body that leads back into its loop could
    // make it grow without end.
    if (path->stack.size() == maximumStack)
        return Complain(node, "is within too many loops");
    path->stack.push_back(&node);
}

void Graph::BreakExecutionNodeOnStack(ExecutionNode& node)
{
    if (const Path* path = FindPath(node)) {
        // From the innermost outwards, past nodes that can't be broken. The stack stays as it is:
        // the path still returns to the loop, which then has to act on the Break.
        for (std::size_t i = path->stack.size(); i-- > 0;)
            if (auto* loop = dynamic_cast<IGraphNodeBreakable*>(path->stack[i]))
                return loop->Break();
    }
}

// The loop to which the path will return, not the node that ran before this one.
ExecutionNode* Graph::PreviousExecutionNode(const ExecutionNode& node)
{
    const Path* const path = FindPath(node);
    return path && !path->stack.empty() ? path->stack.back() : nullptr;
}

void Graph::SpawnExecutionPath(const FlowOutput& output)
{
    if (!isRunning || !output.GetTarget())
        return;
    auto& first = static_cast<ExecutionNode&>(output.GetTarget()->GetNode());
    // Some path holds this node already, perhaps one spawned a moment ago. It can be spawned again
    // when ResetPath has brought visits back to 0.
    if (first.visits > 0)
        return;
    first.entrance = output.GetTarget();
    // Right behind the running path, whose index thus stays valid, and so that Execute reaches the
    // new one in the same step if effort is left.
    AddPath(runningPath + 1, first, nullptr);
}

} // namespace Zub
