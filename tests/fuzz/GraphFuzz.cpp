/*
 * Runs node graphs that are made in three ways: built by calls that the input's bytes choose, read
 * as JSON into a controller, and parsed from a graph's own text. The first two run by the world's
 * frames, and the last is executed directly. Nothing here compares results, so a target fails only
 * by what goes wrong while it runs. The targets share one world, and each resets it at its end so
 * that the next input starts without the objects of the last.
 */
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphData.h"
#include "graph/runtime/GraphJSON.h"
#include "tests/fuzz/Fuzz.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIBorder.h"

using namespace Zub;

namespace
{

/// All types of nodes, by name, so that an input means the same tomorrow.
const std::vector<const NodeType*>& GetNodeTypes()
{
    // Collected once, on the first call, and kept for the whole run. A node is chosen by its index
    // here, so the order is part of what an input means.
    static const auto types = [] {
        std::vector<const NodeType*> found;
        for (const reflect::Type* type : reflect::Type::GetAll())
            if (const NodeType* node = NodeType::From(type))
                found.push_back(node);
        std::ranges::sort(found, {}, &NodeType::name);
        return found;
    }();
    return types;
}

/// Each byte decides one thing. Behind the end there are zeros.
class Decisions
{
public:
    explicit Decisions(std::string_view input) : input(input) {}

    bool AreLeft() const { return !input.empty(); }
    std::size_t Next(std::size_t count)
    {
        // Without the cast, a byte from 0x80 up could be negative as a char and become a huge
        // number.
        const std::size_t byte = input.empty() ? 0 : static_cast<unsigned char>(input[0]);
        // An empty view must not lose a byte, so nothing is removed once the input has run out.
        input.remove_prefix(std::min<std::size_t>(input.size(), 1));
        // A byte of 200 with a count of 14 gives 4. A count of zero gives 0 instead of a division
        // by zero, and the byte is spent all the same.
        return count == 0 ? 0 : byte % count;
    }

private:
    std::string_view input;
};

// The mixture lets a conversion succeed for some types of inputs and fail for others.
const std::string texts[] = {"",    "0",    "1",         "2",         "-1",        "0.5",      "1000000000",
                             "NaN", "True", "UIElement", "Transform", "Vector3[]", "Position", "Open"};

template<class Connector>
Connector* Pick(GraphNode::ConnectorRange<Connector> connectors, Decisions& decisions)
{
    // The range is walked once to gather pointers, so that a connector can be taken by index. A
    // node without connectors gives null and spends no byte.
    std::vector<Connector*> all;
    for (Connector& connector : connectors)
        all.push_back(&connector);
    return all.empty() ? nullptr : all[decisions.Next(all.size())];
}

/// A text as a value of the input's type, or an object.
void SetDefault(GraphNodeInputConnectorBase& input, const std::string& text, SceneObject& object)
{
    // Objects cannot come from a text, so such inputs get the given object. Optional and untyped
    // inputs take the text itself, and the others take what it converts to. If Convert throws,
    // SetDefaultValue is not reached.
    const reflect::Type& type = input.GetGenericType();
    try {
        if (type.kind == reflect::Kind::Object)
            input.SetDefaultValue(Ref<SceneObject>(&object));
        else if (type.kind == reflect::Kind::Optional || &type == reflect::TypeOf<reflect::Value>())
            input.SetDefaultValue(text);
        else
            input.SetDefaultValue(reflect::Convert(text, type));
    } catch (const std::exception&) { // Whoever builds a graph goes on with the next value.
    }
}

} // namespace

/// Graphs of all types of nodes, with any defaults and wires, for ten frames.
FUZZ(Graph)
{
    const LogCapture log;
    if (!GetNodeTypes().empty()) {
        Decisions decisions(input);
        SceneObject& object = SceneObject::Create("graph");
        auto& panel = object.AddComponent<UIStackPanel>();
        for (int i = 0; i < 3; ++i)
            UIElement::Create<UIBorder>(&panel);
        auto& controller = object.AddComponent<GraphController>();
        const auto graph = std::make_shared<Graph>();
        controller.SetGraph(graph);
        // The first byte gives 1 to 32 nodes, so even an empty input builds one.
        for (std::size_t count = 1 + decisions.Next(32); count > 0; --count) {
            // One byte could not reach the later types, so two make a number up to 65535, whose
            // remainder is the index.
            const std::size_t type = decisions.Next(256) * 256 + decisions.Next(256); // There are more than 256.
            GraphNode* const node = graph->AddGraphNode(GetNodeTypes()[type % GetNodeTypes().size()]);
            if (!node)
                continue;
            // Up to three defaults are set before Create. The same connector may be drawn twice.
            for (std::size_t defaults = decisions.Next(4); defaults > 0; --defaults)
                if (GraphNodeInputConnectorBase* each = Pick(node->GetInputs(), decisions))
                    SetDefault(*each, texts[decisions.Next(std::size(texts))], object);
            node->Create();
        }
        // The bytes that are left become wires. Each round spends at least one, so the loop ends.
        // If they run out within a round, zeros choose the first node and the first connector.
        while (decisions.AreLeft() && !graph->GetNodes().empty()) {
            auto* const from = Pick(graph->GetNodes()[decisions.Next(graph->GetNodes().size())]->GetOutputs(), decisions);
            auto* const to = Pick(graph->GetNodes()[decisions.Next(graph->GetNodes().size())]->GetInputs(), decisions);
            if (from && to)
                from->AddConnection(*to);
        }
        graph->Initialise(false);
        for (int i = 0; i < 10; ++i)
            World::Frame(0.02f);
    }
    World::Reset();
}

/// A controller as layouts hold it: its graph runs for three frames and is written again.
FUZZ(StoredGraph)
{
    const LogCapture log;
    SceneObject& original = SceneObject::CreateTemplate("graph");
    auto& controller = original.AddComponent<GraphController>();
    // Whatever a reference in the text says, it is bound to the template itself, so no lookup can
    // fail here.
    const auto refer = [&](const JsonValue& /*json*/, const reflect::Type& type, void* reference) {
        reflect::SetReference(type, reference, &original);
    };
    try {
        ReadJson(input, *reflect::TypeOf<GraphController>(), &controller, {.readReference = refer});
    } catch (const JsonError&) { // What came before counts.
    }
    // The template is only read into, and its copy is what runs. The copy is held by a Ref and
    // tested after the frames, because its own graph may have destroyed it.
    const Ref<GraphController> copy = &World::Instantiate(controller);
    for (int i = 0; i < 3; ++i)
        World::Frame(0.02f);
    if (copy && copy->GetGraph())
        GraphData().ConstructDataFromGraph(*copy->GetGraph(), controller);
    World::Reset();
}

FUZZ(GraphText)
{
    const LogCapture log;
    // The text can refer to a list of objects, which here has this one entry.
    Object* const object = &SceneObject::Create("graph");
    try {
        // A null graph is a valid answer and is not run. Otherwise the graph goes through one
        // whole life without a controller: set up, one step of 0.02 seconds, and destroyed.
        if (const auto graph = GraphJSON::ConstructGraphFromJSON(input, {&object, 1})) {
            graph->Initialise(false);
            graph->Execute(0.02f);
            graph->Destroy();
        }
    } catch (const JsonError&) { // It is no such text.
    }
    World::Reset();
}
