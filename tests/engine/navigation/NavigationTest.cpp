/*
 * Checks the navigation graph and the follower that walks on it, using a small ground of letters.
 * The fixture builds the graph and makes it the active one, which is how a follower gets to it
 * without being handed it. Some tests question the graph directly for nearest places, paths and
 * obstructions; others create a follower, set its destination and step the world frame by frame,
 * because paths arrive in a later frame than the request. The last one damages sound data piece by
 * piece and expects the graph to refuse it.
 */
#include "engine/Json.h"
#include "engine/World.h"
#include "engine/navigation/NavigationGraph.h"
#include "engine/navigation/PathFollower.h"
#include "tests/engine/navigation/MakeGround.h"

namespace
{

// Rows run along z and letters along x, ten metres each. The ground is a strip at x 0 to 10 that
// goes up to z = 40, joined at z 0 to 10 with a hook that ends at x 20 to 30, z = 20. The island
// covers x 20 to 30 and z 30 to 40 at a height of 2.
struct NavigationTest : testing::Test {
    NavigationTest()
    {
        World::Reset();
        graph = std::make_shared<NavigationGraph>(MakeGround({"aaa", "a a", "a  ", "a b"}));
        NavigationGraph::SetActive(graph);
    }
    std::shared_ptr<const NavigationGraph> graph;
};

} // namespace

TEST_F(NavigationTest, FindsTheNearestPlace)
{
    EXPECT_TRUE(IsNear(graph->FindNearest({5, 1, 5})->position, {5, 0, 5}));
    for (const float far : {-500.f, -1e8f})
        EXPECT_LT(Distance(graph->FindNearest({far, 0, 5})->position, {0, 0, 5}), 0.01f) << "however far away";
    // The wall between them isn't as far as the ground below.
    EXPECT_LT(Distance(graph->FindNearest({12, 0, 15})->position, {10, 0, 15}), 0.01f);
    // This point is a metre below the island, with no ground under it.
    const auto island = graph->FindNearest({25, 1, 35});
    const auto ground = graph->FindNearest({5, 0, 35});
    EXPECT_NEAR(island->position.y, 2, 0.01f);
    EXPECT_FALSE(NavigationGraph::IsPathPossible(*island, *ground));
    // Given an island, the search keeps to it, even though another one is much nearer.
    EXPECT_EQ(graph->FindNearest({25, 1, 35}, ground->island)->island, ground->island);
    EXPECT_FALSE(graph->FindNearest({NAN, 0, 0}));
}

TEST_F(NavigationTest, PathsGoAroundCorners)
{
    const auto from = graph->FindNearest({5, 0, 15});
    const auto to = graph->FindNearest({25, 0, 15});
    ASSERT_TRUE(from && to);
    // The straight line would cross the hole at x 10 to 20, so the path bends at the hole's two
    // lower corners. Its length is 7.07 + 10 + 7.07, about 24.1 metres.
    const std::span<const Vector3> path = graph->FindPath(*from, *to);
    ASSERT_EQ(path.size(), 4);
    EXPECT_LT(Distance(path[1], {10, 0, 10}), 0.01f);
    EXPECT_LT(Distance(path[2], {20, 0, 10}), 0.01f);
    EXPECT_TRUE(graph->IsObstructed(*from, to->position));
    EXPECT_FALSE(graph->IsObstructed(*from, {5, 0, 38}));
}

TEST_F(NavigationTest, AFollowerWalksToItsDestination)
{
    auto& follower = SceneObject::Create("walker").AddComponent<PathFollower>();
    follower.GetTransform().SetPosition({5, 0, 15});
    follower.maximumSpeed = 5;
    follower.constrainInsideGraph = true;
    follower.destination = Vector3{25, 0, 15};
    int paths = 0;
    follower.GetSeeker()->pathCallback.Add(Bind([&paths](const NavigationPath&) { ++paths; }));
    World::Frame(0.02f);
    EXPECT_EQ(paths, 0) << "Never within the request.";
    float way = 0;
    // At 5 m/s the way takes about 4.8 seconds, or 240 frames, so 500 are a limit against hanging
    // and not a measure of speed.
    for (int i = 0; i < 500 && !follower.HasReachedEnd(); ++i) {
        const Vector3 before = follower.GetTransform().GetPosition();
        World::Frame(0.02f);
        way += Distance(before, follower.GetTransform().GetPosition());
        EXPECT_LT(Distance(graph->FindNearest(before)->position, before), 0.3f);
    }
    // More than one path shows that it goes on asking while it walks.
    EXPECT_GT(paths, 5);
    EXPECT_LT(Distance(follower.GetTransform().GetPosition(), {25, 0, 15}), 0.3f);
    EXPECT_NEAR(way, 24.2f, 1);

    // Towards the island it comes as near as it can.
    follower.destination = Vector3{25, 2, 35};
    // The way back around the hole is about 42 metres, 8.4 of these 16 seconds.
    for (int i = 0; i < 800; ++i)
        World::Frame(0.02f);
    EXPECT_LT(Distance(follower.GetTransform().GetPosition(), {10, 0, 35}), 1);
    EXPECT_TRUE(follower.HasReachedEnd() && follower.IsPathPartial());
}

TEST_F(NavigationTest, AFollowerStopsWithoutDestinationAndStaysAtItsEnd)
{
    auto& follower = SceneObject::Create("walker").AddComponent<PathFollower>();
    const auto run = [](float seconds) {
        for (float time = 0; time < seconds; time += 0.02f)
            World::Frame(0.02f);
    };
    follower.GetTransform().SetPosition({5, 0, 5});
    follower.destination = Vector3{25, 0, 5};
    run(1);
    const Vector3 place = follower.GetTransform().GetPosition();
    EXPECT_GT(place.x, 5.5f);
    follower.SearchPath(); // What was asked for before comes too late.
    follower.destination.reset();
    run(1);
    EXPECT_EQ(follower.GetTransform().GetPosition(), place);

    follower.destination = place + Vector3{0.5f, 0, 0};
    run(1.5f);
    int reached = 0;
    // A path that comes while the end isn't reached adds 100, so a sum from 3 to 9 proves both
    // that several paths came and that none of them made it set off again.
    follower.GetSeeker()->pathCallback.Add(Bind([&](const NavigationPath&) { reached += follower.HasReachedEnd() ? 1 : 100; }));
    run(2);
    EXPECT_TRUE(reached > 2 && reached < 10) << "It is there, whatever new path comes: " << reached;
    EXPECT_FALSE(follower.IsPathPartial());
}

/// Asks in each physics step, as who follows something that moves may do.
class EagerFollower final : public PathFollower
{
    REFLECTED_OBJECT(EagerFollower)

public:
    void EachPhysicsStep() override { SearchPath(); }
};
DESCRIBE(EagerFollower, PathFollower){};

// A request must not push out the one before it for good, or the eager follower would never move.
// The patient one would ask next after an interval far longer than the test, so it gets going only
// if it notices that its request was lost.
TEST_F(NavigationTest, WhoAsksAgainAndAgainStillGetsHisPath)
{
    auto& eager = SceneObject::Create("eager").AddComponent<EagerFollower>();
    auto& follower = SceneObject::Create("patient").AddComponent<PathFollower>();
    follower.repathInterval = 1000;
    for (PathFollower* each : {static_cast<PathFollower*>(&eager), &follower}) {
        each->GetTransform().SetPosition({5, 0, 5});
        each->destination = Vector3{25, 0, 5};
    }
    World::Frame(0.02f);
    follower.GetSeeker()->SetEnabled(false); // It forgets what it was asked.
    for (int i = 0; i < 50; ++i)
        World::Frame(0.02f);
    EXPECT_GT(eager.GetTransform().GetPosition().x, 5.5f);
    EXPECT_FALSE(follower.GetInterpolator().IsValid());
    follower.GetSeeker()->SetEnabled(true);
    for (int i = 0; i < 50; ++i)
        World::Frame(0.02f);
    EXPECT_GT(follower.GetTransform().GetPosition().x, 5.5f);
}

TEST_F(NavigationTest, DamagedGraphsAreRefused)
{
    const NavigationData sound = MakeGround({"aa"});
    // Each damage is done to a fresh copy, so that one fault alone has to cause the refusal.
    const auto refuses = [&](auto damage) {
        NavigationData data = sound;
        damage(data);
        EXPECT_THROW(NavigationGraph{data}, std::invalid_argument);
    };
    refuses([](NavigationData& data) { data.polygons.clear(); });
    // Two squares share an edge and have six vertices, so 99 is out of range.
    refuses([](NavigationData& data) { data.polygons[0][1] = 99; });
    refuses([](NavigationData& data) { data.polygons[0][1] = data.polygons[0][0]; });
    // Reversed corners turn the polygon upside down.
    refuses([](NavigationData& data) { std::ranges::reverse(data.polygons[0]); });
    refuses([](NavigationData& data) { data.vertices[0].x = INFINITY; });
    EXPECT_NO_THROW(NavigationGraph{sound});
    EXPECT_THROW(NavigationGraph::FromJson("[1]"), JsonError);
    // Coordinates may be left out. With zeros in their place this is a triangle that winds like
    // the squares.
    EXPECT_TRUE(NavigationGraph::FromJson(R"({"vertices": [{}, {"z": 1}, {"x": 1}], "polygons": [[0, 1, 2]]})"));
}
