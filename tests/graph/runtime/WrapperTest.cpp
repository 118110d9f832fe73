/*
 * Turns the getters and setters of an engine object into nodes and checks when they are called. A
 * split node has one output for each getter and calls it only when that output is read. A set node
 * writes when control passes through it, and only those parts that have a wire. Both take their
 * object from the input IN.
 */
#include "graph/runtime/Wrapper.h"

#include "engine/Transform.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

// Shared by the whole file, so a test sets it to zero before it counts.
int reads = 0;

Vector3 CountRead(const Transform& transform)
{
    ++reads;
    return transform.GetLocalPosition();
}

// A part can be a member function, a free function or a lambda. One that takes no argument, like
// NOW, is read without any object.
const NodeType nodes[] = {
    SplitObject<Transform>("TestSplitTransform", "Test/Split",
                           {Of<&Transform::GetParent>("PAR", "Parent", "Parent Transform"), Of<CountRead>("LP"),
                            Of<[](const Transform& transform) { return transform.GetName(); }>("NAM")}),
    SetObject<Transform>(
        "TestSetTransform", "Test/Set",
        {To<[](Transform& transform, Transform* parent) { transform.SetParent(parent); }>("PAR"), To<&Transform::SetLocalPosition>("LP")}),
    SplitObject<Array<Vector2>>("TestSplitTime", "Test/Time", {Of<[] { return 5; }>("NOW")}),
};

TEST(WrapperTest, ObjectsAreReadPartByPart)
{
    TestGraph test;
    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& object = SceneObject::Create("Object", &parent.GetTransform());
    object.GetTransform().SetLocalPosition({1, 2, 3});
    GraphNode& split = test.Add("TestSplitTransform");
    test.Begin();
    const auto read = [&](std::string_view part) { return split.FindOutputConnector(part)->GetValue(); };
    // With no object there is no exception: a reference comes back empty and a vector as zero.
    EXPECT_EQ(read("PAR"), reflect::Value());
    EXPECT_EQ(read("LP"), reflect::Value(Vector3())) << "Without an object.";
    reads = 0;

    split.FindInputConnector("IN")->SetDefaultValue(Ref<Transform>(&object.GetTransform()));
    EXPECT_EQ(read("PAR"), reflect::Value(Ref<Transform>(&parent.GetTransform())));
    EXPECT_EQ(read("NAM"), reflect::Value(std::string("Object")));
    // Reading two other parts didn't call the getter of LP.
    EXPECT_EQ(reads, 0);
    EXPECT_EQ(read("OUT"), split.FindInputConnector("IN")->GetDefaultValue());
    EXPECT_EQ(read("LP"), reflect::Value(Vector3(1, 2, 3)));
    object.GetTransform().SetLocalPosition({4, 5, 6});
    EXPECT_EQ(read("LP"), reflect::Value(Vector3(4, 5, 6))) << "It is read anew each time.";

    GraphNode& time = test.Add("TestSplitTime");
    EXPECT_EQ(time.FindOutputConnector("NOW")->GetValue(), reflect::Value(5)) << "It needs no object.";
}

TEST(WrapperTest, OnlyWiredPartsAreWritten)
{
    TestGraph test;
    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& object = SceneObject::Create("Object", &parent.GetTransform());
    GraphNode& set = test.Add("TestSetTransform", {{"IN", Ref<Transform>(&object.GetTransform())}, {"LP", Vector3(7, 8, 9)}});
    GraphNode& begin = test.Add("TestBegin");
    test.Wire(begin, "EX", set, "EXI");
    test.Wire(set, "EXO", test.Add("TestNote", {{"TXT", std::string("set")}}), "EX");
    test.Begin();
    test.Step();
    EXPECT_EQ(TestGraph::TakeNotes(), "set0 ");
    // The default of 7, 8, 9 isn't written because LP has no wire, but control still went on to
    // the note.
    EXPECT_EQ(object.GetTransform().GetLocalPosition(), Vector3());

    GraphNode& split = test.Add("TestSplitTransform", {{"IN", Ref<Transform>(&parent.GetTransform())}});
    parent.GetTransform().SetLocalPosition({1, 2, 3});
    test.Wire(split, "LP", set, "LP");
    test.Wire(split, "PAR", set, "PAR");
    // Nodes and wires were added after Begin, so the graph is initialised again before they are
    // used.
    test.graph->Initialise(true);
    // The wires are there now, yet in this mode the step writes nothing.
    set.FindInputConnector("MOD")->SetDefaultValue(WrapperMode::Get);
    test.Step();
    EXPECT_EQ(object.GetTransform().GetLocalPosition(), Vector3());
    set.FindInputConnector("MOD")->SetDefaultValue(WrapperMode::Set);
    test.Step();
    EXPECT_EQ(object.GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(object.GetTransform().GetParent(), nullptr) << "The parent has none, and that was written, too.";
}

} // namespace
