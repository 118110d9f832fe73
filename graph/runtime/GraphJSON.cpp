/*
 * Turns JSON text into a graph in two stages: reflection reads the text into a GraphDocument, then
 * a TextReader makes variables, nodes and wires from it, in that order. The default of an input is
 * text that ConvertValueToObject reads by the type the input wants, while a variable takes its
 * type from its JSON value. A name, id or value that doesn't fit gets a line in the caller's list,
 * if there is one, and the reading goes on.
 */
#include "graph/runtime/GraphJSON.h"

#include "core/StringHelper.h"
#include "data/ZubJson.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "graph/runtime/EaseEvent.h"
#include "graph/runtime/Graph.h"

namespace Zub
{

namespace
{

using reflect::Kind;
using reflect::Type;
using reflect::Value;

struct GraphNodeDefaultJSON {
    REFLECTED(GraphNodeDefaultJSON)

    std::string iC; ///< the input
    std::string v;
};
struct GraphNodeConnectionJSON {
    REFLECTED(GraphNodeConnectionJSON)

    std::string oC; ///< the output
    std::int32_t tID = 0;
    std::string tC; ///< the input of that node
};
struct GraphNodeJSON {
    REFLECTED(GraphNodeJSON)

    std::int32_t id = 0;
    JsonValue p; ///< where an editor shows it
    std::string t;
    std::vector<GraphNodeDefaultJSON> d;
    std::vector<GraphNodeConnectionJSON> c;
};
struct GraphNodeVariableJSON {
    REFLECTED(GraphNodeVariableJSON)

    std::string n;
    JsonValue v;
};
struct GraphDocument {
    REFLECTED(GraphDocument)

    JsonValue objects; ///< who reads the text has them already
    std::vector<GraphNodeJSON> nodes;
    std::vector<GraphNodeVariableJSON> variables;
    JsonValue groups; ///< an editor's, too
};

// The fields' names are the keys in the text, so renaming one cuts it off from stored graphs. The
// reader uses neither p nor objects nor groups, but they stay described, so that the strict pass
// in ConstructGraphFromJSON knows their keys.
DESCRIBE(GraphNodeDefaultJSON){.fields = {FIELD(iC), FIELD(v)}};
DESCRIBE(GraphNodeConnectionJSON){.fields = {FIELD(oC), FIELD(tID), FIELD(tC)}};
DESCRIBE(GraphNodeJSON){.fields = {FIELD(id), FIELD(p), FIELD(t), FIELD(d), FIELD(c)}};
DESCRIBE(GraphNodeVariableJSON){.fields = {FIELD(n), FIELD(v)}};
DESCRIBE(GraphDocument){.fields = {FIELD(objects), FIELD(nodes), FIELD(variables), FIELD(groups)}};

/// By its first word, of which only four letters count.
bool IsTrue(std::string_view text)
{
    constexpr std::string_view space = " \t\r\n";
    // For text of blanks alone the search gives npos, which min turns into the whole length, so
    // that nothing is left and the answer is false.
    text.remove_prefix(std::min(text.find_first_not_of(space), text.size()));
    // The cut at four letters makes "Truest" true, but "yes, do" gives "yes," and is false.
    const std::string word = StringHelper::ToLower(text.substr(0, std::min<std::size_t>(text.find_first_of(space), 4)));
    return word == "1" || word == "t" || word == "true" || word == "y" || word == "yes";
}

/// Nothing if it isn't written as the type demands.
Value ReadVector(const Type& type, std::string_view text)
{
    std::vector<float> numbers;
    for (const std::string_view part : StringHelper::Split(text, ",")) {
        const auto number = FromText<float>(part);
        if (!number)
            return {};
        numbers.push_back(*number);
    }
    // The type must be nothing but floats in a row. For one of three floats "1, 0.5, 0" gives 3 *
    // 4 = 12 bytes and fits; two numbers give 8 and so an empty value.
    return numbers.size() * sizeof(float) == type.size ? Value::CopyOf(type, numbers.data()) : Value();
}

// The wanted type picks the way of reading, and what none of the cases knows goes to
// reflect::Convert. A result without a type means that the text didn't fit, which SetDefault looks
// for.
Value ConvertValueToObject(const Type& type, std::string_view text, std::span<Object* const> objects)
{
    if (type.kind == Kind::String)
        return std::string(text);
    if (type.kind == Kind::Bool)
        return IsTrue(text);
    if (GraphHelper::IsVector(type))
        return ReadVector(type, text);
    if (&type == reflect::TypeOf<EaseEvent>()) {
        const auto event = EaseEvent::FromString(text);
        return event ? Value(*event) : Value();
    }
    if (type.IsA(*reflect::TypeOf<Object>())) {
        // Unsigned and compared with the size, so a number past the end gives an empty value.
        // Without any objects, each number does.
        const auto index = FromText<std::uint32_t>(text);
        return index && *index < objects.size() ? Value(Ref<Object>(objects[*index])) : Value();
    }
    if (GraphHelper::IsList(type)) {
        std::vector<Value> elements;
        for (const std::string_view part : StringHelper::Split(text, ","))
            elements.push_back(ConvertValueToObject(GraphHelper::GetElementType(type), part, objects));
        return GraphHelper::MakeList(type, elements);
    }
    return reflect::Convert(std::string(text), type);
}

/// Nothing for null and for objects, which no variable holds.
Value ReadVariable(const JsonValue& json)
{
    if (const auto* flag = json.TryGet<bool>())
        return *flag;
    // Tried before double, so that 3 becomes a 32-bit integer while 0.5 falls through and becomes
    // a float.
    if (const auto* number = json.TryGet<std::int64_t>())
        return reflect::Convert(*number, *reflect::TypeOf<std::int32_t>());
    if (const auto* number = json.TryGet<double>())
        return static_cast<float>(*number);
    if (const auto* text = json.TryGet<std::string>())
        return *text;
    if (const auto* list = json.TryGet<JsonValue::List>()) {
        std::vector<Value> elements;
        // Calls itself for each element, so lists may nest, and a null in one leaves an empty
        // value in its place.
        std::ranges::transform(*list, std::back_inserter(elements), ReadVariable);
        return elements;
    }
    return {};
}

/// Whether the text says so or otherwise. Whatever else it says counts as no.
bool IsBool(std::string_view text)
{
    // Serves SetDefault's note alone, as the value comes from IsTrue: "maybe" is stored as false,
    // and this is what gets it noted.
    const std::string word = StringHelper::ToLower(text);
    return IsTrue(text) || word == "0" || word == "f" || word == "false" || word == "n" || word == "no";
}

// Holds the document by reference and the objects as a span, so both must outlive it. Good for one
// Read, which moves the graph out.
class TextReader
{
public:
    TextReader(const GraphDocument& document, std::span<Object* const> objects, std::vector<std::string>* mistakes)
        : document(document), objects(objects), mistakes(mistakes)
    {
    }

    std::shared_ptr<Graph> Read()
    {
        for (const GraphNodeVariableJSON& variable : document.variables) {
            if (const Value value = ReadVariable(variable.v); value.GetType())
                graph->GetVariableManager().Add(variable.n, *value.GetType(), value);
            else if (mistakes)
                mistakes->push_back(fmt::format("the variable {} has no value", variable.n));
        }
        for (const GraphNodeJSON& data : document.nodes)
            MakeNode(data);
        // A second pass, because a wire may lead to a node that stands further down and must exist
        // by then.
        for (const GraphNodeJSON& data : document.nodes)
            for (const GraphNodeConnectionJSON& wire : data.c)
                Wire(data, wire);
        return std::move(graph);
    }

private:
    template<class... Arguments>
    void Note(const GraphNodeJSON& node, fmt::format_string<Arguments...> problem, Arguments&&... arguments)
    {
        if (mistakes)
            mistakes->push_back(
                fmt::format("node {} ({}): {}", node.id, node.t, fmt::format(problem, std::forward<Arguments>(arguments)...)));
    }

    void MakeNode(const GraphNodeJSON& data)
    {
        // Asked before the node is added: a new one has the id 0 until SetID, so an entry with id
        // 0 could find itself. A double is only noted and is made all the same.
        if (graph->FindGraphNode(data.id))
            Note(data, "another one has that id, too");
        GraphNode* const node = graph->AddGraphNode(TypeNames::Find(data.t));
        if (!node)
            return Note(data, "there is no such type of node");
        node->SetID(data.id);
        for (const GraphNodeDefaultJSON& each : data.d)
            SetDefault(data, *node, each);
        // A node whose Create throws a std::exception stays in the graph, and its wires are still
        // tried.
        Try(data, [&] { node->Create(); });
    }
    /// Authors find nowhere else what a node has.
    template<class Connectors>
    static std::string ListNames(const Connectors& connectors)
    {
        std::string names;
        for (const auto& connector : connectors)
            names += fmt::format(" {}", connector.GetReferenceName());
        // Each name brings its own leading space, so the callers write "only{}" without one.
        return names.empty() ? " none" : names;
    }
    void SetDefault(const GraphNodeJSON& data, const GraphNode& node, const GraphNodeDefaultJSON& given)
    {
        GraphNodeInputConnectorBase* const input = node.FindInputConnector(given.iC);
        if (!input)
            return Note(data, "there is no input {}, only{}", given.iC, ListNames(node.GetInputs()));
        Try(data, [&] {
            const Type& type = GraphHelper::GetStoredType(input->GetGenericType());
            const Value value = ConvertValueToObject(type, given.v, objects);
            if (!value.GetType() || (type.kind == Kind::Bool && !IsBool(given.v)))
                Note(data, "{} takes no \"{}\"", given.iC, given.v);
            // Reached even after a note: then an empty value goes in, or false for a bool that
            // says neither yes nor no.
            input->SetDefaultValue(value);
        });
    }
    void Wire(const GraphNodeJSON& data, const GraphNodeConnectionJSON& wire)
    {
        GraphNode* const from = graph->FindGraphNode(data.id);
        if (!from)
            return;
        GraphNode* const to = graph->FindGraphNode(wire.tID);
        GraphNodeOutputConnectorBase* const output = from->FindOutputConnector(wire.oC);
        GraphNodeInputConnectorBase* const input = to ? to->FindInputConnector(wire.tC) : nullptr;
        if (!output)
            Note(data, "there is no output {}, only{}", wire.oC, ListNames(from->GetOutputs()));
        if (!to)
            Note(data, "{} leads to node {}, which there isn't", wire.oC, wire.tID);
        else if (!input)
            Note(data, "{} leads to {} of node {}, which has no such input, only{}", wire.oC, wire.tC, wire.tID,
                 ListNames(to->GetInputs()));
        // Tested only now, so that one wire can yield two lines, one for a missing output and one
        // for a missing target.
        if (!output || !input)
            return;
        output->AddConnection(*input);
        // Null from GetBoundTarget means that the node binds nothing here, which is no mistake;
        // only a Bind that was tried and refused gets noted. The connection stays in either case.
        if (from->GetBoundTarget(*output) && !input->Bind(*output))
            Note(data, "{} brings nothing that {} of node {} takes", wire.oC, wire.tC, wire.tID);
    }

    template<class Function>
    void Try(const GraphNodeJSON& data, Function function)
    {
        // Whatever isn't a std::exception passes through. Note would drop the text without a list,
        // so then the log gets it instead.
        try {
            function();
        } catch (const std::exception& exception) {
            if (mistakes)
                Note(data, "{}", exception.what());
            else
                Log::Exception("A graph");
        }
    }

    const GraphDocument& document;
    const std::span<Object* const> objects;
    std::vector<std::string>* const mistakes;
    std::shared_ptr<Graph> graph = std::make_shared<Graph>();
};

} // namespace

std::shared_ptr<Graph> GraphJSON::ConstructGraphFromJSON(std::string_view json, std::span<Object* const> objects,
                                                         std::vector<std::string>* mistakes)
{
    if (mistakes) // Then also a key that there isn't is one.
        FromJson<GraphDocument>(json, {.handWritten = true});
    const auto document = ZubJson::ToObject<std::optional<GraphDocument>>(json, ZubJson::JsonLib::VantorJson);
    return document ? TextReader(*document, objects, mistakes).Read() : nullptr;
}

} // namespace Zub
