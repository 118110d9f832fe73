/*
 * Checks threads: copies of a part of a graph that run on controllers of their own, below the
 * object of the graph that started them. The fixture puts the test graph on a GraphController, and
 * World::Frame() then drives graph and threads alike, which Frame() turns into the notes of a
 * single frame.
 */
#include "engine/Log.h"
#include "engine/Transform.h"
#include "graph/runtime/GraphController.h"
#include "tests/graph/TestGraph.h"

using namespace Zub;

namespace
{

class ThreadNodes : public testing::Test
{
protected:
    // The controller gets its graph while this is still empty. The tests add their nodes
    // afterwards and then call Begin().
    ThreadNodes() { controller.SetGraph(test.graph); }

    std::string Frame()
    {
        World::Frame(0.02f);
        return TestGraph::TakeNotes();
    }
    // Each thread is one child of the controller's object.
    std::size_t CountThreads() const { return controller.GetTransform().GetChildren().size(); }

    TestGraph test;
    GraphController& controller = SceneObject::Create("Graph").AddComponent<GraphController>();
};

TEST_F(ThreadNodes, AThreadRunsBesideItsGraphUntilItIsComplete)
{
    // TestBegin sends a path in each frame, and without this node each of them would start a
    // thread.
    GraphNode& once = test.Add("GraphNodeFlowDoOnce");
    GraphNode& thread = test.Add("GraphNodeFlowThread");
    GraphNode& body = test.Add("GraphNodeFlowSequence");
    GraphNode& note = test.Add("TestNote", {{"TXT", std::string("thread")}});
    GraphNode& complete = test.Add("GraphNodeFlowThreadComplete");
    GraphNode& frozen = test.Add("GraphNodeGeneralBindFloat");
    GraphNode& source = test.Add("TestAdd", {{"INA", 1.f}, {"INB", 2.f}});
    GraphNode& sum = test.Add("TestAdd", {{"INB", 10.f}});
    GraphNode& time = test.Add("GraphNodeTimeActive");
    GraphNode& isLate = test.Add("GraphNodeComparisonGTFloat", {{"INB", 0.05f}});
    test.Wire(test.Add("TestBegin"), "EX", once, "EX");
    test.Wire(once, "EX", thread, "EX");
    test.Wire(thread, "EX", body, "EX");
    test.Wire(body, "EX1", note, "EX");
    test.Wire(body, "EX2", complete, "EX");
    test.Wire(source, "OUTA", frozen, "IN");
    test.Wire(frozen, "OUT", sum, "INA");
    test.Wire(sum, "OUTA", note, "VAL");
    test.Wire(time, "AT", isLate, "INA");
    // The path reaches the complete node in each pass, but the thread ends only once its active
    // time is above 0.05.
    test.Wire(isLate, "OUTA", complete, "COM");
    test.Begin();
    Frame();
    // Stops the test here if there is no thread, since the next line takes the first child.
    ASSERT_EQ(CountThreads(), 1U);
    const auto* running = controller.GetTransform().GetChildren()[0]->GetSceneObject().GetComponent<GraphController>();
    EXPECT_EQ(running->GetName(), "Thread");
    EXPECT_FALSE(running->GetGraph()->FindGraphNode(source.GetID())) << "Its value is enough.";
    EXPECT_TRUE(running->GetGraph()->FindGraphNode(sum.GetID()));
    // Would make the sum 112 if the thread still asked the source. It keeps the 3 from its start,
    // and 3 + 10 gives 13.
    source.FindInputConnector<float>("INA")->SetDefault(100);
    std::string notes;
    for (int i = 0; i < 6; ++i)
        notes += Frame();
    // Frames take 0.02 seconds, so the third pass, at 0.06, is the first one above 0.05. The other
    // three frames stay silent.
    EXPECT_EQ(notes, "thread13 thread13 thread13 ");
    EXPECT_EQ(CountThreads(), 0U);
}

TEST_F(ThreadNodes, NoGraphFillsTheWorldWithThreads)
{
    GraphNode& thread = test.Add("GraphNodeFlowThread");
    test.Wire(test.Add("TestBegin"), "EX", thread, "EX");
    test.Wire(thread, "EX", thread, "EX"); // Each thread starts another one in each frame.
    test.Begin();
    const LogCapture log;
    // If each thread adds one in a frame, their number doubles, and seven doublings already pass
    // 100. Twenty frames therefore reach the limit with room to spare.
    for (int i = 0; i < 20; ++i)
        Frame();
    // A hundred threads and the controller of the graph itself.
    EXPECT_EQ(controller.GetSceneObject().GetComponentsInChildren<GraphController>().size(), 101U);
    EXPECT_TRUE(log.Has("starts too many threads", LogLevel::Error));
}

} // namespace
