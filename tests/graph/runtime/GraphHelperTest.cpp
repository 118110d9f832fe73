/*
 * Checks which types of outputs may be wired to which inputs and what arrives there. A table of
 * type pairs is put to GraphHelper and then to real connectors, which have to agree with its
 * verdict and deliver the converted value. Lists and variables follow the same pattern: set an
 * output, bind an input, read it. Variables can also be written by the node at the other end of
 * the wire, which the Increment node does.
 */
#include "graph/runtime/GraphHelper.h"

#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "graph/runtime/EaseEvent.h"
#include "graph/runtime/GraphEvents.h"
#include "graph/runtime/Variable.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;
using Way = GraphHelper::TypeCompatibility;

namespace
{

// Holds a value that others can read and write. Process copies the stored value to the output, and
// a write through a wire arrives in ValueSet; it has to change the stored value, or the next
// Process would undo it.
template<class T>
class VariableNode final : public GraphNode
{
public:
    void Process() override { value->SetValue(stored); }

private:
    void ValueSet(const T& newValue) { stored = newValue; }

    VariableOutput<T> value{"VAL", "Value", "Value", Tell<&VariableNode::ValueSet>};
    Input<T> initial{"VAL"};
    // Has to stand below the input it reads, as members are initialised in the order of their
    // declaration.
    T stored = initial.Get();

public:
    // Replaces what was read during construction, so that a value given to the input in between
    // counts.
    void Create() override { stored = initial.Get(); }
};

/// Adds one to a variable.
class Increment final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        // The input hands over the variable itself and not its value. Without one the pointer is
        // null and nothing happens.
        if (Variable<float>* target = variable)
            target->SetValue(target->GetValue() + 1);
        return Next::End;
    }

    Input<Variable<float>*> variable{"VAR"};
};

const NodeType nodes[] = {
    Node<VariableNode<float>>("TestFloatVariable", ""),
    Node<VariableNode<Text>>("TestTextVariable", ""),
    Node<VariableNode<Ref<Object>>>("TestObjectVariable", ""),
    Node<VariableNode<Array<std::int32_t>>>("TestArrayVariable", ""),
    Node<Increment>("TestIncrement", ""),
};

/// A node with an output of any type, and one with an input.
class AnyOutput final : public GraphNode
{
public:
    // Another call adds another connector under the same name, so keep the returned reference
    // instead of looking it up by name.
    DynamicOutput& Add(const reflect::Type& type) { return AddConnector<DynamicOutput>("OUT", type); }
};
class AnyInput final : public GraphNode
{
public:
    DynamicInput& Add(const reflect::Type& type) { return AddConnector<DynamicInput>("IN", type); }
};
const NodeType anyNodes[] = {Node<AnyOutput>("TestAnyOutput", ""), Node<AnyInput>("TestAnyInput", "")};

// One row of the table: the types at both ends of a wire, the expected verdict, the value put into
// the output and the one read at the input.
struct Case {
    const reflect::Type* input;
    const reflect::Type* output;
    Way compatibility;
    reflect::Value given = {};
    reflect::Value read = {};
};

// The receiving type comes first, so a row reads as "float from int".
template<class To, class From>
Case Of(Way compatibility, reflect::Value given = {}, reflect::Value read = {})
{
    return {reflect::TypeOf<To>(), reflect::TypeOf<From>(), compatibility, std::move(given), std::move(read)};
}

TEST(GraphHelperTest, WiresConvertWhatTheyBring)
{
    TestGraph test;
    SceneObject& object = SceneObject::Create("Door");
    auto& camera = object.AddComponent<Camera>();
    // The door has a camera and no light. A wire from it to a Light input is still allowed, and
    // reads an empty value.
    const reflect::Value door = Ref<SceneObject>(&object);
    const reflect::Value lens = Ref<Camera>(&camera);
    using Box = reflect::Value;
    // Halves round to the even number: 2.5 gives 2 and 3.5 gives 4. A float of 3e10 is beyond an
    // int32, which ends near 2.1e9, and reads 0; so does a text like "far" at a float input. The
    // verdict goes by the types alone, so a permitted wire can still read empty: a box that holds
    // a camera gives no SceneObject, and neither 3 nor a door gives a list.
    const Case cases[] = {
        Of<float, std::int32_t>(Way::Convertable, 3, 3.f),
        Of<std::int32_t, float>(Way::Convertable, 2.5f, 2),
        Of<std::int32_t, float>(Way::Convertable, 3.5f, 4),
        Of<std::int32_t, float>(Way::Convertable, 3e10f, 0),
        Of<bool, float>(Way::Convertable, 0.1f, true),
        Of<float, bool>(Way::Convertable, true, 1.f),
        Of<float, Box>(Way::Convertable, std::string("2.5"), 2.5f),
        Of<float, Box>(Way::Convertable, Vector2(1, 2), 0.f),
        Of<float, Box>(Way::Convertable, {}, 0.f),
        Of<float, Text>(Way::Parsable, std::string("2.5"), 2.5f),
        Of<float, Text>(Way::Parsable, std::string("far"), 0.f),
        Of<float, Text>(Way::Parsable, {}, 0.f),
        Of<LogLevel, Text>(Way::Invalid),
        Of<Vector2, Text>(Way::Invalid),
        Of<Text, float>(Way::ToString, 2.5f, std::string("2.5")),
        Of<Text, bool>(Way::ToString, true, std::string("True")),
        Of<Text, LogLevel>(Way::ToString, LogLevel::Warning, std::string("Warning")),
        Of<Text, Ref<SceneObject>>(Way::ToString, door, std::string("Door")),
        Of<Text, Box>(Way::ToString, {}, std::string("Null")),
        Of<Text, std::optional<EaseEvent>>(Way::ToString, EaseEvent{"Open", 0.5f}, std::string("Open, 0.5")),
        Of<Vector3, Vector2>(Way::Implicit, Vector2(1, 2), Vector3(1, 2, 0)),
        Of<Vector3, Vector4>(Way::Implicit, Vector4(1, 2, 3, 4), Vector3(1, 2, 3)),
        Of<Vector4, Color>(Way::Implicit, Color::white, Vector4(1, 1, 1, 1)),
        Of<Vector2, Vector3>(Way::Invalid),
        Of<Vector4, Vector3>(Way::Invalid),
        Of<Color, Vector4>(Way::Invalid),
        Of<Vector3, Box>(Way::Invalid),
        Of<LogLevel, std::int32_t>(Way::Invalid),
        Of<std::int32_t, LogLevel>(Way::Invalid),
        Of<Box, float>(Way::Assignable, 1.5f, 1.5f),
        Of<Ref<Component>, Ref<Camera>>(Way::Assignable, lens, Ref<Component>(&camera)),
        Of<Ref<Camera>, Ref<SceneObject>>(Way::Component, door, lens),
        Of<Ref<Light>, Ref<SceneObject>>(Way::Component, door, {}),
        Of<Ref<Camera>, Ref<Component>>(Way::Component, Ref<Component>(&camera), lens),
        Of<Ref<Camera>, Box>(Way::Component, door, lens),
        Of<Ref<SceneObject>, Box>(Way::FromObject, door, door),
        Of<Ref<SceneObject>, Box>(Way::FromObject, lens, {}),
        Of<Ref<SceneObject>, Ref<Component>>(Way::Invalid),
        Of<Array<Box>, Box>(Way::FromObject, 3, {}),
        Of<Array<Box>, Box>(Way::FromObject, door, {}),
        Of<Array<std::int32_t>, Array<Box>>(Way::Invalid),
        Of<Array<std::int32_t>, std::int32_t>(Way::Invalid),
    };
    // One pair of nodes serves the whole table; each row adds fresh connectors to them.
    auto& output = dynamic_cast<AnyOutput&>(test.Add("TestAnyOutput"));
    auto& input = dynamic_cast<AnyInput&>(test.Add("TestAnyInput"));
    test.Begin();
    for (const Case& each : cases) {
        const std::string names = GraphHelper::FriendlyName(each.input) + " from " + GraphHelper::FriendlyName(each.output);
        EXPECT_EQ(GraphHelper::IsCompatibleWith(*each.input, *each.output), each.compatibility) << names;
        DynamicOutput& from = output.Add(*each.output);
        DynamicInput& to = input.Add(*each.input);
        from = each.given;
        // Bind has to refuse exactly the pairs that are called Invalid.
        EXPECT_EQ(to.Bind(from), each.compatibility != Way::Invalid) << names;
        if (each.compatibility != Way::Invalid)
            EXPECT_EQ(to.Get(), each.read) << names;
    }
}

TEST(GraphHelperTest, ListsAreConvertedElementByElement)
{
    TestGraph test;
    auto& output = dynamic_cast<AnyOutput&>(test.Add("TestAnyOutput"));
    auto& input = dynamic_cast<AnyInput&>(test.Add("TestAnyInput"));
    SceneObject& object = SceneObject::Create("Door");
    using Boxes = std::vector<reflect::Value>;
    const std::pair<reflect::Value, Boxes> cases[] = {
        {std::vector<std::int32_t>{1, 2}, {1, 2}},
        {std::vector<bool>{true, false}, {true, false}},
        {std::vector<std::string>{"a"}, {std::string("a")}},
        {std::vector<Ref<SceneObject>>{&object}, {Ref<SceneObject>(&object)}},
    };
    DynamicInput& boxes = input.Add(*reflect::TypeOf<Array<reflect::Value>>());
    for (const auto& [list, elements] : cases) {
        // An output takes the type that wires use for lists, so the type of the std::vector is
        // translated first.
        DynamicOutput& lists = output.Add(*GraphHelper::GetWireType(*list.GetType()));
        lists = list;
        // The same input is bound again for each list, and has to read from the latest output.
        EXPECT_TRUE(boxes.Bind(lists));
        EXPECT_EQ(*boxes.Get().As<Array<reflect::Value>>(), elements);
    }
    // References to a derived class arrive as references to its base, here SceneObject as Object.
    DynamicOutput& sceneObjects = output.Add(*reflect::TypeOf<Array<Ref<SceneObject>>>());
    sceneObjects = std::vector<Ref<SceneObject>>{&object};
    DynamicInput& objects = input.Add(*reflect::TypeOf<Array<Ref<Object>>>());
    EXPECT_TRUE(objects.Bind(sceneObjects));
    EXPECT_EQ(*objects.Get().As<Array<Ref<Object>>>(), std::vector<Ref<Object>>{&object});
}

TEST(GraphHelperTest, VariablesAreReadByAllAndWrittenThroughWires)
{
    TestGraph test;
    GraphNode& speed = test.Add("TestFloatVariable", {{"VAL", 5.f}});
    GraphNode& increment = test.Add("TestIncrement");
    GraphNode& begin = test.Add("TestBegin");
    test.Wire(begin, "EX", increment, "EX");
    // The same output serves both kinds of readers: this input gets the variable to write to,
    // while the sum below gets its value as a plain float.
    test.Wire(speed, "VAL", increment, "VAR");
    GraphNode& sum = test.Add("TestAdd");
    test.Wire(speed, "VAL", sum, "INA");
    test.Begin();
    test.Step();
    test.Step();
    // 5 and one more in each of the two steps.
    EXPECT_EQ(sum.FindOutputConnector("OUTA")->GetValue(), reflect::Value(7.f));

    SceneObject& object = SceneObject::Create("Door");
    auto& camera = object.AddComponent<Camera>();
    auto& input = dynamic_cast<AnyInput&>(test.Add("TestAnyInput"));
    const std::vector<std::int32_t> numbers{1, 2};
    const struct {
        const char* variable;
        reflect::Value value;
        const reflect::Type* input;
        reflect::Value read;
    } cases[] = {
        {"TestFloatVariable", 2.5f, reflect::TypeOf<Text>(), std::string("2.5")},
        {"TestFloatVariable", 2.5f, reflect::TypeOf<reflect::Value>(), 2.5f},
        {"TestTextVariable", std::string("text"), reflect::TypeOf<Text>(), std::string("text")},
        {"TestObjectVariable", reflect::Value(), reflect::TypeOf<Text>(), reflect::Value()},
        {"TestObjectVariable", Ref<Object>(&object), reflect::TypeOf<Ref<SceneObject>>(), Ref<SceneObject>(&object)},
        {"TestObjectVariable", Ref<Object>(&object), reflect::TypeOf<Ref<Camera>>(), Ref<Camera>(&camera)},
    };
    // An empty object reference reads as an empty value at a text input, unlike the empty box in
    // the table of conversions, which reads "Null". An object also gives its camera to a Camera
    // input.
    for (const auto& [name, value, type, read] : cases) {
        GraphNode& variable = test.Add(name, {{"VAL", value}});
        // These nodes are added after the graph has begun and no step follows, so they are
        // initialised by hand.
        variable.Initialise();
        DynamicInput& reader = input.Add(*type);
        EXPECT_TRUE(reader.Bind(*variable.FindOutputConnector("VAL"))) << name;
        EXPECT_EQ(reader.Get(), read) << name;
    }
    GraphNode& array = test.Add("TestArrayVariable", {{"VAL", numbers}});
    array.Initialise();
    DynamicInput& reader = input.Add(*reflect::TypeOf<Array<std::int32_t>>());
    EXPECT_TRUE(reader.Bind(*array.FindOutputConnector("VAL")));
    EXPECT_EQ(*reader.Get().As<Array<std::int32_t>>(), numbers);
    // A plain float output converts to an int input, but the output of a float variable doesn't.
    EXPECT_FALSE(input.Add(*reflect::TypeOf<std::int32_t>()).Bind(*speed.FindOutputConnector("VAL"))) << "It is no float.";
}

TEST(GraphHelperTest, AuthorsReadShortNamesOfTypes)
{
    // Arrays are named after their elements with "[]" behind, and a missing type has a name too.
    // Some names differ from those in the code: SceneObject reads "GameObject" and Text reads
    // "String".
    const std::pair<const reflect::Type*, const char*> cases[] = {
        {nullptr, "Null"},
        {reflect::TypeOf<float>(), "Float"},
        {reflect::TypeOf<std::uint32_t>(), "UInt"},
        {reflect::TypeOf<Text>(), "String"},
        {reflect::TypeOf<Array<bool>>(), "Bool[]"},
        {reflect::TypeOf<Ref<SceneObject>>(), "GameObject"},
        {reflect::TypeOf<Ref<Object>>(), "VantorObject"},
    };
    for (const auto& [type, name] : cases)
        EXPECT_EQ(GraphHelper::FriendlyName(type), name);
}

} // namespace
