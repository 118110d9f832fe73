/*
 * Checks how a graph pairs redirecting inputs and outputs by the number in their ID input. The
 * test first gives two outputs one number, then registers inputs that share a number, repeat or
 * have none. It ends by moving an input to another number.
 */
#include "graph/runtime/GraphNodeRedirectionManager.h"

#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

class Redirect final : public GraphNode
{
    Input<std::int32_t> id{"ID"};
};

const NodeType nodes[] = {Node<Redirect>("TestRedirect", "")};

TEST(GraphNodeRedirectionManagerTest, NodesMeetByTheirNumber)
{
    TestGraph test;
    GraphNodeRedirectionManager& wires = test.graph->GetRedirectionManager();
    GraphNode& source = test.Add("TestRedirect", {{"ID", 5}});
    GraphNode& other = test.Add("TestRedirect", {{"ID", 5}});
    wires.AddOutput(source);
    wires.AddOutput(other);
    EXPECT_EQ(wires.GetOutputLinkedToInput(5), &source) << "The first one keeps the number.";
    // With false, removing the output that lost the number leaves it taken. With true, number 5 is
    // freed although source held it.
    wires.RemoveOutput(other, false);
    EXPECT_TRUE(wires.ContainsOutput(5));
    wires.RemoveOutput(other, true);
    EXPECT_FALSE(wires.ContainsOutput(5));

    GraphNode& first = test.Add("TestRedirect", {{"ID", 3}});
    GraphNode& second = test.Add("TestRedirect", {{"ID", 3}});
    for (GraphNode* input : {&first, &second, &first})
        wires.AddInput(*input);
    wires.AddInput(test.Add("TestCount")); // It has no number.
    EXPECT_EQ(wires.GetInputsLinkedToOutput(3), (std::vector{&first, &second}));
    EXPECT_TRUE(wires.GetInputsLinkedToOutput(0).empty());

    // It moves to another number.
    first.FindInputConnector("ID")->SetDefaultValue(4);
    // The ID is already 4 while the entry still stands under 3. Only the call with false takes
    // that entry out.
    wires.RemoveInput(first, true);
    EXPECT_TRUE(wires.ContainsInput(3, first));
    wires.RemoveInput(first, false);
    wires.AddInput(first);
    EXPECT_EQ(wires.GetInputsLinkedToOutput(3), std::vector{&second});
    EXPECT_EQ(wires.GetInputsLinkedToOutput(4), std::vector{&first});
}

} // namespace
