// Graphs as data, as text, and as the controllers that run them.
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Transform.h"
#include "graph/runtime/EaseEvent.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphData.h"
#include "graph/runtime/GraphJSON.h"
#include "sceneio/SceneSerialization.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

using reflect::Value;

/// An input of each kind that can be stored.
class Holder final : public GraphNode
{
    Input<bool> flag{"B"};
    Input<std::int32_t> whole{"I"};
    Input<float> real{"F"};
    Input<Text> text{"T"};
    Input<Vector2> pair{"V2"};
    Input<Vector3> triple{"V3"};
    Input<Quaternion> rotation{"Q"};
    Input<Color> colour{"C"};
    Input<ConnectorFlags> choice{"E"};
    Input<EaseEvent> event{"EV"};
    Input<Ref<Transform>> object{"O"};
    // Has no fixed type. The test below puts in a reference to a scene object and expects a
    // reference back.
    Input<Value> any{"ANY"};
    Input<Array<bool>> flags{"AB"};
    Input<Array<std::int32_t>> numbers{"AI"};
    Input<Array<std::string>> texts{"AT"};
};

const NodeType nodes[] = {Node<Holder>("TestHolder", "")};

/// Of the input's default. That of a list are its elements.
std::vector<Value> GetValues(const GraphNode& node, std::string_view input)
{
    // An empty box has no type, so that is checked before the type is used. Lists are taken apart
    // because their elements can be compared and printed one by one.
    const Value value = node.FindInputConnector(input)->GetDefaultValue();
    return value.GetType() && GraphHelper::IsList(GraphHelper::GetStoredType(*value.GetType())) ? GraphHelper::GetElements(value)
                                                                                                : std::vector{value};
}

GraphController& ReadController(std::string_view json)
{
    // The controller sits on a template, which doesn't run itself. Tests instantiate it to get a
    // graph that does.
    SceneObject& object = SceneObject::CreateTemplate("Panel");
    auto& controller = object.AddComponent<GraphController>();
    ReadJson(json, *reflect::TypeOf<GraphController>(), &controller);
    return controller;
}

// Mixes good records with broken ones. Node 5 has an unknown type, one wire names an output that
// doesn't exist, and another starts at node 5, so only the wire from 7 to 3 remains. The text
// begins at byte 1 of the stream: a length of 2 in two bytes, low byte first, then "hi". The
// second record for 3:TXT must not replace the first. The number for 3:VAL isn't an offset but the
// bits of the float 0.5.
constexpr std::string_view greeting = R"({
    "graphData": {
        "nd": [{"i": 7, "x": 1, "y": 2, "t": "TestBegin"}, {"i": 3, "t": "TestNote"}, {"i": 5, "t": "TestNoSuchNode"}],
        "cd": [{"oi": 7, "oc": "EX", "ii": 3, "ic": "EX"}, {"oi": 7, "oc": "NO", "ii": 3, "ic": "EX"},
               {"oi": 5, "oc": "EX", "ii": 3, "ic": "EX"}]},
    "defaultValueStream": {"ds": [0, 2, 0, 104, 105], "ref": []},
    "defaultValueStreamAccessor": [
        {"t": "System.String", "k": "3:TXT", "v": 1}, {"t": "String", "k": "3:TXT", "v": 0}, {"t": "Single", "k": "3:VAL", "v": 1056964608}],
    "variableStreamAccessor": [{"t": "TestNoSuchType", "k": "Foe", "v": -1}]
})";

TEST(StoredGraphTest, RunsAsItsRecordsSay)
{
    World::Reset();
    const GraphController& original = ReadController(greeting);
    std::vector<GraphController*> copies;
    for (int i = 0; i < 2; ++i)
        copies.push_back(World::Instantiate(original.GetSceneObject()).GetComponent<GraphController>());
    World::Frame(0.1f);
    // There are two notes for two copies, so the template added none.
    EXPECT_EQ(TestGraph::TakeNotes(), "hi0.5 hi0.5 ");
    // The copies share the stored records by pointer, but each builds a graph of its own from
    // them.
    EXPECT_EQ(copies[0]->graphData, original.graphData);
    EXPECT_NE(copies[0]->GetGraph(), copies[1]->GetGraph());
}

// Each case spoils only the record of the text. The node, its wire and its value of 0.5 must
// survive, and the note then writes "nothing" for the absent text.
TEST(StoredGraphTest, WhatIsWrongCostsItselfAlone)
{
    World::Reset();
    GraphController& controller = ReadController(greeting);
    // The stream has five bytes. At 4 only one byte is left for a length of two, -1 lies before
    // the start and 1 << 30 far behind the end. Other cases name an unknown type, or a Vector3
    // whose twelve bytes don't fit. The last one is a valid number, but the input takes a text.
    for (const auto& [type, value] : std::initializer_list<std::pair<const char*, int>>{{"System.String", 4},
                                                                                        {"System.String", -1},
                                                                                        {"System.String", 1 << 30},
                                                                                        {"System.Nothing", 0},
                                                                                        {"VantorEngine.Vector3", 0},
                                                                                        {"UIElement+VisibilityType", 1},
                                                                                        {"System.Int32[]", 3},
                                                                                        {"System.Int32[]", -1},
                                                                                        {"System.Int32[]", 2},
                                                                                        {"System.Int32", 5}}) {
        auto& accessor = controller.defaultValueStreamAccessor[0];
        accessor.valueType = type;
        accessor.value = value;
        // The capture has to begin before the instantiation, since that is when the records are
        // read and the error is logged.
        const LogCapture log;
        // The copy still runs in the next frame although it is already marked for destruction. It
        // is gone afterwards, so each case gets exactly one note.
        World::Destroy(&World::Instantiate(controller.GetSceneObject()));
        EXPECT_EQ(log.Count(LogLevel::Error), 1u) << type << " " << value;
        EXPECT_TRUE(log.Has("TXT")) << type << " " << value;
        World::Frame(0.1f);
        EXPECT_EQ(TestGraph::TakeNotes(), "nothing0.5 ") << type << " " << value;
    }
}

// Sends values from a graph to the controller's streams and back into the graph of a copy. The
// object is a template, so that references to it and to its transform can be followed into the
// copy.
TEST(StoredGraphTest, KeepsAllKindsOfValues)
{
    TestGraph test;
    SceneObject& object = SceneObject::CreateTemplate("Lamp");
    auto& controller = object.AddComponent<GraphController>();
    // The values are chosen to be awkward: a letter of two bytes, a name with a comma, and an
    // empty text between two others.
    const GraphNode& holder = test.Add("TestHolder", {{"B", true},
                                                      {"I", -7},
                                                      {"F", 0.1f},
                                                      {"T", std::string("é")},
                                                      {"V3", Vector3{1, 2, 3}},
                                                      {"Q", Quaternion{1, 2, 3, 4}},
                                                      {"C", Color{0.1f, 0.2f, 0.3f, 1}},
                                                      {"E", ConnectorFlags::EventFlow},
                                                      {"EV", EaseEvent{"Open, wide", 0.5f}},
                                                      {"O", Ref<Transform>(&object.GetTransform())},
                                                      {"ANY", Ref<SceneObject>(&object)},
                                                      {"AB", std::vector{true, false}},
                                                      {"AI", std::vector<std::int32_t>{4, 5, 6}},
                                                      {"AT", std::vector<std::string>{"a", "", "c"}}});
    auto data = std::make_shared<GraphData>();
    // Splits the graph in two: the nodes and wires go into data, the defaults into the
    // controller's streams. The controller needs both, so data is handed over before the object is
    // instantiated.
    data->ConstructDataFromGraph(*test.graph, controller);
    controller.graphData = data;

    const SceneObject& copy = World::Instantiate(object);
    const GraphNode& built = *copy.GetComponent<GraphController>()->GetGraph()->FindGraphNode(holder.GetID());
    for (const char* input : {"B", "I", "F", "T", "V3", "Q", "C", "E", "EV", "AB", "AI", "AT"})
        EXPECT_EQ(GetValues(built, input), GetValues(holder, input)) << input;
    // A reference to the template or its transform must lead to the copy's own, or every copy
    // would act on the template.
    EXPECT_EQ(GetValues(built, "O")[0].As<Ref<Transform>>(), &copy.GetTransform());
    EXPECT_EQ(GetValues(built, "ANY")[0].As<Ref<Object>>(), &copy);
}

TEST(StoredGraphTest, IsPartOfLayouts)
{
    TestGraph test;
    SceneObject& object = SceneObject::CreateTemplate("Lamp");
    auto& controller = object.AddComponent<GraphController>();
    // A layout refers to an object and to its transform by the same number.
    for (const auto& [owner, type] : std::initializer_list<std::pair<Object*, const char*>>{
             {&object, "VantorEngine.GameObject"}, {&object.GetTransform(), "VantorEngine.Transform"}}) {
        GraphNode& note = test.Add("TestNote");
        test.Wire(test.Add("TestBegin"), "EX", note, "EX");
        // Reads the name of the owner through a reference of the general type Object. The type
        // given as text says whether the object or its transform is meant, which the shared number
        // can't tell.
        test.Wire(test.Add("GraphNodeGetUString", {{"INA1", Ref<Object>(owner)}, {"INB", std::string(type)}, {"INC", std::string("Name")}}),
                  "OUTA", note, "TXT");
    }
    auto data = std::make_shared<GraphData>();
    data->ConstructDataFromGraph(*test.graph, controller);
    controller.graphData = data;

    // The streams are filled by now. A layout written before ConstructDataFromGraph would lack the
    // defaults.
    const std::string layout = SceneSerialization::Serialize(object);
    // The new name is set before the first frame. Notes that say "Copy" and not "Lamp" prove that
    // both references lead to this object.
    World::Instantiate(*SceneSerialization::Deserialize(layout)[0]).SetName("Copy");
    World::Frame(0.1f);
    EXPECT_EQ(TestGraph::TakeNotes(), "Copy0 Copy0 ") << layout;
}

TEST(StoredGraphTest, IsWrittenAsOthersReadIt)
{
    TestGraph test;
    auto& controller = SceneObject::Create("Panel").AddComponent<GraphController>();
    GraphNode& note = test.Add("TestNote", {{"TXT", std::string("é")}, {"VAL", 0.5f}});
    test.Wire(test.Add("TestNote", {{"TXT", std::string("é")}}), "EX", note, "EX");
    GraphNode& pair = test.Add("GraphNodeGeneralBindVector2", {{"IN", Vector2{1, 2}}});
    test.Wire(pair, "OUT", test.Add("GraphNodeGeneralBindVector2"), "IN");
    GraphData data;
    data.ConstructDataFromGraph(*test.graph, controller);
    // The text takes a length of 2 and the two UTF-8 bytes of é. It is written once although two
    // notes hold it, so both records point to 0. The vector follows at byte 4 as two floats, low
    // byte first: 0, 0, 128, 63 is 1 and 0, 0, 0, 64 is 2.
    EXPECT_EQ(ToJson(controller.defaultValueStream), R"({"ds":[2,0,195,169,0,0,128,63,0,0,0,64],"ref":[]})");
    // Texts and vectors are recorded by their offset, while a single float is kept in the record
    // itself as its bits. Node 4 has its input wired and gets no record here.
    EXPECT_EQ(ToJson(controller.defaultValueStreamAccessor),
              R"([{"t":"System.String","k":"1:TXT","v":0},{"t":"System.Single","k":"1:VAL","v":1056964608},)"
              R"({"t":"System.String","k":"2:TXT","v":0},{"t":"System.Single","k":"2:VAL","v":0},)"
              R"({"t":"VantorEngine.Vector2","k":"3:IN","v":4}])");
    EXPECT_EQ(ToJson(data.nodeConnectionData), R"([{"ii":1,"ic":"EX","oi":2,"oc":"EX"},{"ii":4,"ic":"IN","oi":3,"oc":"OUT"}])");

    // A flagged input keeps what its wire brings.
    GraphNodeInputConnectorBase& wired = *test.graph->FindGraphNode(4)->FindInputConnector("IN");
    wired.WriteFlag(ConnectorFlags::ConvertBoundToDefault, true);
    // Before this the wire would bring only the zero of an output that isn't initialised.
    test.Begin();
    GraphNode* const alone = &wired.GetNode();
    // Only the given node is written, into streams that start anew, so its vector now lies at 0.
    // Taking over the wired value also clears the flag, which makes it a single event.
    data.ConstructDataFromNodesOnController({&alone, 1}, controller);
    EXPECT_EQ(ToJson(controller.defaultValueStreamAccessor), R"([{"t":"VantorEngine.Vector2","k":"4:IN","v":0}])");
    EXPECT_FALSE(wired.ReadFlag(ConnectorFlags::ConvertBoundToDefault));
}

// Compares both settings of resetOnEnable. Disabling and enabling matters only once the graph has
// run a frame.
TEST(StoredGraphTest, BeginsAnewWhenItIsEnabledAfterAFrame)
{
    for (const bool resetOnEnable : {true, false}) {
        World::Reset();
        GraphController& original = ReadController(greeting);
        original.resetOnEnable = resetOnEnable;
        auto& controller = *World::Instantiate(original.GetSceneObject()).GetComponent<GraphController>();
        // A weak pointer, because a shared one would keep the old graph alive and it could never
        // expire.
        const std::weak_ptr<Graph> first = controller.GetGraph()->weak_from_this();
        const auto enableAgain = [&] {
            controller.SetEnabled(false);
            controller.SetEnabled(true);
        };
        enableAgain();
        EXPECT_FALSE(first.expired());
        World::Frame(0.1f);
        // Goes through the controller and not straight to the transform, so that the old position
        // can be restored when the graph begins anew.
        controller.ModifyProperty(&controller.GetTransform(), "LocalPosition", Vector3{1, 2, 3});
        enableAgain();
        EXPECT_EQ(first.expired(), resetOnEnable);
        EXPECT_EQ(controller.GetTransform().GetLocalPosition(), resetOnEnable ? Vector3() : Vector3(1, 2, 3));
    }
}

// ---- As text

TEST(GraphJSONTest, ReadsValuesAsPeopleWriteThem)
{
    World::Reset();
    SceneObject& object = SceneObject::Create("Lamp");
    Object* const objects[] = {&object, &object.GetTransform()};
    // Builds a graph of one node whose only default is the given text, and returns what the input
    // made of it. The doubled braces are fmt's way to write single ones.
    const auto read = [&](std::string_view input, std::string_view text) {
        const auto graph = GraphJSON::ConstructGraphFromJSON(
            fmt::format(R"({{"nodes": [{{"id": 4, "t": "TestHolder", "d": [{{"iC": "{}", "v": "{}"}}]}}]}})", input, text), objects);
        return GetValues(*graph->FindGraphNode(4), input);
    };
    // Text that can't be read gives the zero of its type and no exception. In a list this hits one
    // element only, so "4,five,6" becomes 4, 0, 6, but a pair with three parts is refused whole.
    // Commas split an event yet belong to a plain text. An object is given by its index in the
    // list above: 1 is the transform, and 2 lies past the end and gives nothing.
    const std::tuple<const char*, const char*, std::vector<Value>> cases[] = {
        {"B", " Yes ", {true}},
        {"B", "trueish", {true}},
        {"B", "0", {false}},
        {"I", "-7", {-7}},
        {"I", "much", {0}},
        {"F", "0.5", {0.5f}},
        {"T", "a,b", {std::string("a,b")}},
        {"V2", "1, 2", {Vector2{1, 2}}},
        {"V2", "1,2,3", {Vector2{}}},
        {"C", "1,0.5,0,1", {Color{1, 0.5f, 0, 1}}},
        {"E", "DoNotProcess", {ConnectorFlags::DoNotProcess}},
        {"EV", "Open,0.5", {EaseEvent{"Open", 0.5f}}},
        {"EV", "Open", {EaseEvent{}}},
        {"O", "1", {Ref<Transform>(&object.GetTransform())}},
        {"O", "2", {Value()}},
        {"AI", "4,five,6", {4, 0, 6}},
        {"AB", "yes,no", {true, false}},
    };
    for (const auto& [input, text, expected] : cases)
        EXPECT_EQ(read(input, text), expected) << input << " " << text;
}

TEST(GraphJSONTest, MakesWiresAndVariables)
{
    TestGraph test;
    // Node 3 is wired to node 1 before that one is listed, so wires can't be made while the nodes
    // are still being read. The wire to node 9 and the input NO lead nowhere and are passed over.
    const auto graph = GraphJSON::ConstructGraphFromJSON(R"({
        "variables": [{"n": "Speed", "v": 0.5}, {"n": "Speed", "v": 1}, {"n": "Nothing", "v": null}],
        "nodes": [
            {"id": 3, "t": "GraphNodeVariableFloat", "d": [{"iC": "VAR", "v": "Speed"}], "c": [{"oC": "VAL", "tID": 1, "tC": "VAL"}]},
            {"id": 2, "t": "TestBegin", "c": [{"oC": "EX", "tID": 1, "tC": "EX"}, {"oC": "EX", "tID": 9, "tC": "EX"}]},
            {"id": 1, "t": "TestNote", "d": [{"iC": "TXT", "v": "runs"}, {"iC": "NO", "v": "1"}]}]
    })");
    graph->Initialise(false);
    graph->Execute(0.1f);
    // The first "Speed" of 0.5 stands against the second of 1.
    EXPECT_EQ(TestGraph::TakeNotes(), "runs0.5 ");
    // The repeated name and the variable without a value add none.
    EXPECT_EQ(graph->GetVariableManager().GetVariables().size(), 1u);
    graph->Destroy();

    std::vector<std::string> mistakes;
    // An editor also writes positions, objects and groups. They must not be reported as mistakes.
    const std::string_view fromEditor = R"({"objects": [], "nodes": [{"id": 1, "p": {"x": 5, "y": 2}, "t": "TestBegin"}], "groups": []})";
    GraphJSON::ConstructGraphFromJSON(fromEditor, {}, &mistakes)->Destroy();
    EXPECT_EQ(mistakes, std::vector<std::string>());

    // An empty text means no graph and gives null, whereas valid JSON that isn't an object throws.
    EXPECT_EQ(GraphJSON::ConstructGraphFromJSON(""), nullptr);
    EXPECT_THROW(GraphJSON::ConstructGraphFromJSON("[]"), JsonError);
}

TEST(SubGraphTest, WiresAcrossItsEdgeLeadFromNodeToNode)
{
    TestGraph test;
    const GraphNode& begin = test.Add("TestBegin");
    const GraphNode& value = test.Add("GraphNodeGeneralBindFloat", {{"IN", 5.f}});
    // The outer float goes in here and comes out of the node below. No wire joins the two; they
    // meet by the number 1.
    const GraphNode& from = test.Add("GraphNodeUtilityRedirectOutFloat", {{"ID", 1}});
    GraphNode& to = test.Add("GraphNodeUtilityRedirectInFloat", {{"ID", 1}});
    GraphNode& note = test.Add("TestNote", {{"TXT", std::string("inside")}});
    test.Wire(to, "OUT", note, "VAL");
    // With the IDs filled in, the text reads "0,1,EX,5,EX||0,x,EX,1,EX|0,2,OUT,3,IN|0,1". The
    // first part leads control from the begin node to the note, the fourth brings the 5 to the
    // redirection. The empty part, the one with x for an ID and the one that is too short must do
    // no harm to the others.
    test.Add("GraphNodeSubGraphExecution", {{"I", fmt::format("0,{},EX,{},EX||0,x,EX,1,EX|0,{},OUT,{},IN|0,1", begin.GetID(), note.GetID(),
                                                              value.GetID(), from.GetID())}});
    test.Begin();
    test.Step();
    EXPECT_EQ(TestGraph::TakeNotes(), "inside5 ");
}

} // namespace
