/*
 * Checks the nodes that reach into objects by the names of types and members, along with those for
 * components, variables, bound values and transforms. Hatch and Skylight supply described members
 * to read and write: a Skylight adds none of its own, so whatever is found on it comes from its
 * base. Getters are read straight after Begin(), whereas setters do their work in a Step(). What
 * doesn't fit shows as a default value or an unchanged object, not as a failed test run.
 */
#include "engine/Log.h"
#include "engine/physics/Rigidbody.h"
#include "graph/runtime/Calculation.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

using reflect::Value;

/// Has members of all kinds.
class Hatch : public Component
{
    REFLECTED_OBJECT(Hatch)

public:
    float GetWidth() const { return width; }
    // The throw comes before the assignment, so a refused width leaves the old one in place.
    void SetWidth(float newWidth) { width = newWidth < 0 ? throw std::invalid_argument("No hatch is so narrow.") : newWidth; }
    // Changes the object when read, so a result of 1 on a new hatch shows that a getter called it
    // exactly once.
    int CountVisitors() { return ++visitors; }
    bool HasKeptSecret() const { return secret == 1; }
    // The prefix tells a call of this method from a plain write to the field colour.
    void Paint(std::string newColour) { colour = "painted " + newColour; }

    std::string colour = "white";
    Ref<SceneObject> room;
    int visitors = 0;

private:
    // Described as not public. HasKeptSecret() compares it with this first value to find out
    // whether a node wrote it anyway.
    int secret = 1;
    float width = 2;
};
DESCRIBE(Hatch, Component){
    .fields = {FIELD(colour), FIELD(room), FIELD(visitors), FIELD(secret, .isPublic = false), FIELD(width, .isPublic = false)},
    .properties = {PROPERTY(Width, GetWidth, SetWidth)},
    .methods = {METHOD(CountVisitors), METHOD(Paint)},
};
class Skylight final : public Hatch
{
    REFLECTED_OBJECT(Skylight)
};
DESCRIBE(Skylight, Hatch){};

/// Reads the members of a Skylight.
Value Get(std::string_view node, const char* type, const char* member)
{
    // Each call makes a skylight of its own, so no call sees the visitors that another one
    // counted.
    TestGraph test;
    const Ref<Object> skylight = &SceneObject::Create("Skylight").AddComponent<Skylight>();
    GraphNode& getter = test.Add(node, {{"INA1", skylight}, {"INB", std::string(type)}, {"INC", std::string(member)}});
    test.Begin();
    return getter.FindOutputConnector("OUTA")->GetValue();
}

TEST(MemberNodes, ReadWhatFits)
{
    EXPECT_EQ(Get("GraphNodeGetUFloat", "Skylight", "Width"), Value(2.f));
    EXPECT_EQ(Get("GraphNodeGetUFloat", "Hatch", "Width"), Value(2.f)) << "A skylight is a hatch.";
    // The object is no Transform, so the getter gives the default of its own type, 0, though the
    // object does have a Width of 2.
    EXPECT_EQ(Get("GraphNodeGetUFloat", "VantorEngine.Transform", "Width"), Value(0.f));
    EXPECT_EQ(Get("GraphNodeGetUFloat", "", "Width"), Value(0.f));
    // A method without parameters can be read like a field.
    EXPECT_EQ(Get("GraphNodeGetUInt", "Hatch", "CountVisitors"), Value(1));
    EXPECT_EQ(Get("GraphNodeGetUFloat", "Hatch", "CountVisitors"), Value(0.f)) << "No number becomes another one.";
    // The field holds 1, but it isn't public, so the default comes back.
    EXPECT_EQ(Get("GraphNodeGetUInt", "Hatch", "secret"), Value(0));
    EXPECT_EQ(Get("GraphNodeGetUString", "Hatch", "colour"), Value(std::string("white")));
    EXPECT_EQ(Get("GraphNodeGetUGameObject", "Hatch", "gameObject"), Value(Ref<SceneObject>(World::FindSceneObject("Skylight"))));
}

TEST(MemberNodes, CustomOnesHaveAnyType)
{
    TestGraph test;
    auto& skylight = SceneObject::Create("Skylight").AddComponent<Skylight>();
    SceneObject& room = SceneObject::Create("Room");
    const std::pair<std::string_view, Value> member[] = {{"INA1", Ref<Object>(&skylight)}, {"INB", std::string("Hatch")}};
    // IND names the type of the value. The connectors that carry it, INE here and OUTA on the
    // getter, depend on that name, which is why INE gets its value after the node has been added.
    GraphNode& setter =
        test.Add("GraphNodeSetCustom", {member[0], member[1], {"INC", std::string("room")}, {"IND", std::string("GameObject")}});
    GraphNode& getter =
        test.Add("GraphNodeGetCustom", {member[0], member[1], {"INC", std::string("room")}, {"IND", std::string("GameObject")}});
    setter.FindInputConnector("INE")->SetDefaultValue(Ref<SceneObject>(&room));
    test.Begin();
    // The setter has no wire at its entrance, and the step runs it nevertheless.
    test.Step();
    EXPECT_EQ(skylight.room, &room);
    EXPECT_EQ(getter.FindOutputConnector("OUTA")->GetValue().As<Ref<SceneObject>>(), &room);

    // Without a type in IND there is no output at all, rather than one with an empty value.
    const GraphNode& untyped = test.Add("GraphNodeGetCustom", {member[0], member[1], {"INC", std::string("room")}});
    EXPECT_EQ(untyped.FindOutputConnector("OUTA"), nullptr);
}

TEST(MemberNodes, ATypeThatCannotBeCopiedCostsOnlyItsValue)
{
    TestGraph test;
    const Value name = std::string("LayoutAssets");
    GraphNode& getter = test.Add("GraphNodeGetCustom", {{"IND", name}});
    // INE must exist even for this type, as it is used without a check. The 7 doesn't fit the
    // type, and the step below must get over that.
    test.Add("GraphNodeSetCustom", {{"IND", name}}).FindInputConnector("INE")->SetDefaultValue(7);
    test.graph->GetVariableManager().Add("Assets", *reflect::Type::Find("LayoutAssets"), {});
    test.Begin();
    test.Step();
    // The output is there, but what it holds is empty.
    EXPECT_EQ(getter.FindOutputConnector("OUTA")->GetValue(), Value());
    // The manager was asked to add a variable of this type above and must have taken none.
    EXPECT_TRUE(test.graph->GetVariableManager().GetVariables().empty());
}

TEST(MemberNodes, WriteWhatHasExactlyTheirType)
{
    const auto set = [](std::string_view node, const char* member, const Value& value) {
        TestGraph test;
        auto& skylight = SceneObject::Create("Skylight").AddComponent<Skylight>();
        // The SetComponent nodes take the scene object at INA and look for the component
        // themselves, while the others take the component at INA1.
        const bool isOld = node.starts_with("GraphNodeSetComponent");
        GraphNode& setter = test.Add(
            node, {{isOld ? "INA" : "INA1", isOld ? Value(Ref<SceneObject>(&skylight.GetSceneObject())) : Value(Ref<Object>(&skylight))},
                   {"INB", std::string("Hatch")},
                   {"INC", std::string(member)},
                   {"IND", value}});
        test.Wire(test.Add("TestBegin"), "EX", setter, "EX");
        test.Wire(setter, "EX", test.Add("TestNote"), "EX");
        test.Begin();
        test.Step();
        // Checked for each call, so a value that is refused or a setter that throws must not hold
        // up the path.
        EXPECT_EQ(TestGraph::TakeNotes(), "nothing0 ") << "The path goes on in any case.";
        // Colour, visitors and width, then "told" if the secret was overwritten. An untouched
        // skylight gives "white 0 2".
        return fmt::format("{} {} {}{}", skylight.colour, skylight.visitors, skylight.GetWidth(), skylight.HasKeptSecret() ? "" : " told");
    };
    EXPECT_EQ(set("GraphNodeSetUFloat", "Width", 5.f), "white 0 5");
    // A method with one parameter can be written like a field, and "painted" proves that it was
    // called.
    EXPECT_EQ(set("GraphNodeSetUString", "Paint", std::string("red")), "painted red 0 2");
    EXPECT_EQ(set("GraphNodeSetUString", "colour", std::string("red")), "red 0 2");
    EXPECT_EQ(set("GraphNodeSetUInt", "visitors", 3), "white 3 2");
    // The field is an integer and the value a float. It isn't converted, even though 3 would fit.
    EXPECT_EQ(set("GraphNodeSetUFloat", "visitors", 3.f), "white 0 2");
    EXPECT_EQ(set("GraphNodeSetCInt", "visitors", 3), "white 0 2") << "Its condition is false.";
    // The SetComponent nodes also know a property by the name of its setter, "set_Width" for
    // Width.
    EXPECT_EQ(set("GraphNodeSetComponentFloat", "set_Width", 5.f), "white 0 5");
    EXPECT_EQ(set("GraphNodeSetComponentInt", "visitors", 3), "white 3 2");
    EXPECT_EQ(set("GraphNodeSetUInt", "secret", 3), "white 0 2") << "It isn't public.";
    // Unlike the node above, this one writes fields that aren't public. Graphs may rely on that
    // difference, so keep both.
    EXPECT_EQ(set("GraphNodeSetComponentInt", "secret", 3), "white 0 2 told");

    // Must exist before the call whose message it is to catch.
    const LogCapture log;
    // SetWidth() throws here. The message ends up in the log, the width stays 2, and the lambda
    // still finds the note behind the setter.
    EXPECT_EQ(set("GraphNodeSetUFloat", "Width", -1.f), "white 0 2");
    EXPECT_TRUE(log.Has("No hatch is so narrow."));
}

TEST(MemberNodes, AWiredObjectCountsAlone)
{
    TestGraph test;
    auto& skylight = SceneObject::Create("Skylight").AddComponent<Skylight>();
    GraphNode& getter =
        test.Add("GraphNodeGetUFloat", {{"INA1", Ref<Object>(&skylight)}, {"INB", std::string("Hatch")}, {"INC", std::string("Width")}});
    GraphNode& object = test.Add("GraphNodeGeneralBindComponent");
    test.Wire(object, "OUT", getter, "INA2");
    test.Begin();
    // INA2 is wired but brings no object yet. The getter must not fall back on the skylight in
    // INA1, which would give 2.
    EXPECT_EQ(getter.FindOutputConnector("OUTA")->GetValue(), Value(0.f));
    object.FindInputConnector("IN")->SetDefaultValue(Ref<Component>(&skylight));
    // Makes the getter work out its output again from the changed input.
    getter.Initialise();
    EXPECT_EQ(getter.FindOutputConnector("OUTA")->GetValue(), Value(2.f));

    // What names its type while it runs can't make it call a member that the object lacks.
    GraphNode& name = test.Add("GraphNodeGeneralBindString", {{"IN", std::string("Transform")}});
    // Until now INB was "Hatch" by default. From here on the wire decides, and both the name and
    // the object are a Transform.
    test.Wire(name, "OUT", getter, "INB");
    object.FindInputConnector("IN")->SetDefaultValue(Ref<Component>(&skylight.GetTransform()));
    getter.Initialise();
    // A Transform has no Width, and the 2 from the last reading must not remain either.
    EXPECT_EQ(getter.FindOutputConnector("OUTA")->GetValue(), Value(0.f));
}

TEST(ComponentNodes, FindThoseOfAType)
{
    TestGraph test;
    SceneObject& root = SceneObject::Create("Root");
    SceneObject& hidden = SceneObject::Create("Hidden", &root.GetTransform());
    SceneObject& shown = SceneObject::Create("Shown", &root.GetTransform());
    hidden.AddComponent<Skylight>();
    // Leaves one match that is inactive and one that is active, so each flag can be told by the
    // names it brings.
    hidden.SetActive(false);
    shown.AddComponent<Hatch>();
    const auto find = [&](std::string_view node, const char* type, bool inChildren, bool withInactive) {
        GraphNode& finder =
            test.Add(node, {{"INA", Ref<SceneObject>(&root)}, {"INB", std::string(type)}, {"INC", inChildren}, {"IND", withInactive}});
        test.Begin();
        const Value found = finder.FindOutputConnector("OUTA")->GetValue();
        std::string names;
        // Node names that end in "s" give a collection and the others a single component, which is
        // put into a vector to share the loop.
        if (found.GetType())
            for (const Value& each : node.ends_with('s') ? GraphHelper::GetElements(found) : std::vector{found})
                names += each.As<Ref<Component>>()->GetName() + " ";
        // Keeps two results apart: an empty collection becomes an empty string, and no value at
        // all becomes "nothing".
        return found.GetType() ? names : "nothing";
    };
    // Hidden holds a Skylight, which counts as a Hatch.
    EXPECT_EQ(find("GraphNodeGetGenericComponents", "Hatch", true, true), "Hidden Shown ");
    EXPECT_EQ(find("GraphNodeGetGenericComponents", "Hatch", true, false), "Shown ");
    // The search stops at the root, which has no hatch. The type is known, so the collection is
    // empty but present.
    EXPECT_EQ(find("GraphNodeGetGenericComponents", "Hatch", false, true), "");
    EXPECT_EQ(find("GraphNodeGetGenericComponents", "Nothing", true, true), "nothing");
    // This node finds the type although its name is written in lower case.
    EXPECT_EQ(find("GraphNodeGetGenericComponent", "transform", false, false), "Root ");
    EXPECT_EQ(find("GraphNodeGetComponent", "transform", false, false), "nothing") << "Older ones want the whole name.";
    EXPECT_EQ(find("GraphNodeGetComponents", "Skylight", true, true), "Hidden ");

    GraphNode& children = test.Add("GraphNodeGetChildren", {{"GO", Ref<SceneObject>(&root)}});
    test.Begin();
    // The inactive child is counted, too.
    EXPECT_EQ(GraphHelper::GetElements(children.FindOutputConnector("CHLD")->GetValue()).size(), 2u);
}

TEST(VariableNodes, ThoseOfANameAndTypeShareOne)
{
    TestGraph test;
    const auto add = [&](const char* type, const char* name) -> GraphNode& { return test.Add(type, {{"VAR", std::string(name)}}); };
    GraphNode& first = add("GraphNodeVariableFloat", "Speed");
    GraphNode& second = add("GraphNodeVariableFloat", "Speed");
    GraphNode& other = add("GraphNodeVariableInt", "Speed");
    GraphNode& setter = test.Add("GraphNodeSetFloat", {{"VAL", 5.f}});
    // The wire picks the variable to write, so the setter needs no name of its own.
    test.Wire(first, "VAL", setter, "VAR");
    test.Begin();
    EXPECT_EQ(second.FindOutputConnector("VAL")->GetValue(), Value(0.f));
    test.Step();
    EXPECT_EQ(second.FindOutputConnector("VAL")->GetValue(), Value(5.f));
    // The write also reaches the input of the node that merely shares the variable.
    EXPECT_EQ(second.FindInputConnector("VAL")->GetDefaultValue(), Value(5.f));
    // The same name with another type is a separate value, so the 5 doesn't show up here.
    EXPECT_EQ(other.FindOutputConnector("VAL")->GetValue(), Value(0));

    // The variable lasts as long as somebody has its name.
    const auto& variables = test.graph->GetVariableManager().GetVariables();
    first.FindInputConnector("VAR")->SetDefaultValue(std::string("Pace"));
    // Just the second node is left. The integer node is called "Speed" as well, but its type is
    // another one and it isn't counted.
    EXPECT_EQ(variables.TryGet("Speed")->referenceCount, 1);
    second.FindInputConnector("VAR")->SetDefaultValue(std::string("Pace"));
    // The last float node has gone, and the entry goes with it, although the integer node keeps
    // the name.
    EXPECT_FALSE(variables.contains("Speed"));
    EXPECT_EQ(variables.TryGet("Pace")->referenceCount, 2);
}

TEST(BindNodes, AlwaysPassOnTheValueOfJustThen)
{
    TestGraph test;
    GraphNode& source = test.Add("GraphNodeGeneralBindFloat", {{"IN", 1.f}});
    GraphNode& relay = test.Add("GraphNodeGeneralBindFloat");
    test.Wire(source, "OUT", relay, "IN");
    test.Begin();
    EXPECT_EQ(relay.FindOutputConnector("OUT")->GetValue(), Value(1.f));
    source.FindInputConnector("IN")->SetDefaultValue(2.f);
    // Neither Begin() nor Step() runs after the change, so the relay has to ask its source at the
    // moment of reading.
    EXPECT_EQ(relay.FindOutputConnector("OUT")->GetValue(), Value(2.f));
}

TEST(SetTransformNode, WritesWhatIsWired)
{
    TestGraph test;
    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& child = SceneObject::Create("Child", &parent.GetTransform());
    // LS has a value but no wire, so the scale must stay at 1.
    GraphNode& setter = test.Add("GraphNodeSetTransform", {{"IN", Ref<Transform>(&child.GetTransform())}, {"LS", Vector3{9, 9, 9}}});
    test.Wire(test.Add("GraphNodeGeneralBindVector3", {{"IN", Vector3{1, 2, 3}}}), "OUT", setter, "LP");
    // Wires the child in as its own parent, which the setter must refuse while it still writes the
    // position.
    test.Wire(test.Add("GraphNodeGeneralBindTransform", {{"IN", Ref<Transform>(&child.GetTransform())}}), "OUT", setter, "PAR");
    test.Begin();
    test.Step();
    EXPECT_EQ(child.GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(child.GetTransform().GetLocalScale(), Vector3(1, 1, 1));
    EXPECT_EQ(child.GetTransform().GetParent(), &parent.GetTransform()) << "Nothing hangs below itself.";
}

} // namespace
