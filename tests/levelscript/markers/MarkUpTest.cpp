/*
 * Checks how MarkUpManager registers markers, finds them by name, type and place, and hands them
 * to owners, and how MarkUpMessager tells them of changed ground. Add makes a marker and registers
 * it. ReEvaluateMarkUps then decides which markers are valid, and the lists of valid markers rest
 * on that decision until the next one. Claims and releases change these lists at once. The world,
 * the services and the active ground are global, so the fixture sets them up anew before each
 * test.
 */
#include "levelscript/markers/MarkUp.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/MarkUpMessager.h"
#include "levelscript/markers/SMk_Cover.h"

namespace
{

using Names = std::vector<std::string>;

/// Two squares of ground with a gap between them: x from 0 to 10, and from 20 to 30.
std::shared_ptr<const NavigationGraph> MakeGround(float height = 0)
{
    NavigationData ground;
    // Four corners for each square, so the second polygon uses 4 to 7. No corner is shared, which
    // is why no way leads across the gap.
    for (const float x : {0.f, 20.f})
        for (const Vector3 corner : {Vector3{0, 0, 0}, Vector3{0, 0, 10}, Vector3{10, 0, 10}, Vector3{10, 0, 0}})
            ground.vertices.push_back(corner + Vector3{x, height, 0});
    ground.polygons = {{0, 1, 2, 3}, {4, 5, 6, 7}};
    return std::make_shared<const NavigationGraph>(ground);
}

class MarkUpTest : public testing::Test
{
protected:
    MarkUpTest()
    {
        World::Reset();
        SceneObject& services = SceneObject::Create("Services");
        services.AddComponent<MarkUpManager>();
        services.AddComponent<MarkUpMessager>();
        NavigationGraph::SetActive(MakeGround());
    }

    /// As a scenario makes them.
    static MarkUp& Add(const std::string& name, int types = MarkUp::CoverPoint, Vector3 position = {})
    {
        auto& marker = SceneObject::Create(name).AddComponent<MarkUp>();
        marker.GetTransform().SetPosition(position);
        marker.markupTypeMask = types;
        MarkUpManager::Instance()->RegisterMarkup(marker);
        std::make_shared<SMk_Cover>()->SetMarkUpVal(&marker);
        return marker;
    }
    static MarkUpOwner& AddOwner() { return SceneObject::Create("Brain").AddComponent<MarkUpOwner>(); }
    static Names GetNames(const std::vector<MarkUp*>& markers)
    {
        Names names;
        for (const MarkUp* marker : markers)
            names.push_back(marker->GetName());
        return names;
    }
    // Doesn't evaluate anything itself: before the first evaluation it returns nothing.
    static Names GetFreeCovers() { return GetNames(MarkUpManager::Instance()->GetValidMarkupLists(MarkUp::CoverPoint)); }
};

// The type belongs to the marker and is copied, but a record belongs to one marker, so the copy
// starts without one.
TEST_F(MarkUpTest, CopyHasNoRecord)
{
    auto& marker = SceneObject::CreateTemplate("Cover 1").AddComponent<MarkUp>();
    marker.markupTypeMask = MarkUp::CoverPoint;
    marker.smkOwner = std::make_shared<SMk_Cover>();

    const MarkUp& copy = World::Instantiate(marker);
    EXPECT_EQ(copy.markupTypeMask, MarkUp::CoverPoint);
    EXPECT_EQ(copy.smkOwner, nullptr);
    EXPECT_NE(marker.smkOwner, nullptr);
}

// The name leads to the marker registered first, whatever its type, and upper and lower case
// differ. The list of a type holds one marker for each name, again the first.
TEST_F(MarkUpTest, FirstOfANameIsFound)
{
    auto& markers = *MarkUpManager::Instance();
    const MarkUp& first = Add("Gate", 0);
    MarkUp& second = Add("Gate");
    Add("Gate");
    markers.ReEvaluateMarkUps("Test");
    EXPECT_EQ(markers.FindMarkupByName("Gate"), &first);
    EXPECT_EQ(markers.FindMarkupByName("gate"), nullptr);
    EXPECT_EQ(markers.GetValidMarkupLists(MarkUp::CoverPoint), std::vector{&second}) << "the first cover of that name";

    World::DestroyImmediate(&first.GetSceneObject());
    // Two others of that name still exist, but neither moves up. Only a newly registered marker
    // takes the name.
    EXPECT_EQ(markers.FindMarkupByName("Gate"), nullptr);
    const MarkUp& third = Add("Gate", 0);
    EXPECT_EQ(markers.FindMarkupByName("Gate"), &third);
    markers.RemoveMarkup(second);
    // The name is cleared although it led to the third marker: removing goes by name, not by
    // marker.
    EXPECT_EQ(markers.FindMarkupByName("Gate"), nullptr);
    EXPECT_EQ(GetFreeCovers(), Names());
}

TEST_F(MarkUpTest, ClaimedCoverIsFreeAgainOnceItsOwnerLeaves)
{
    auto& markers = *MarkUpManager::Instance();
    MarkUp& cover = Add("Cover 1");
    Add("Cover 2");
    // Nobody has evaluated the markers yet.
    EXPECT_EQ(GetFreeCovers(), Names()) << "not before somebody looks";

    MarkUpOwner &guard = AddOwner(), &other = AddOwner();
    EXPECT_TRUE(guard.ClaimMarkup(cover)) << "also before its first frame";
    // Refused even to the owner that already holds it.
    EXPECT_FALSE(guard.ClaimMarkup(cover));
    World::Frame(0.1f);
    markers.ReEvaluateMarkUps("Test");
    EXPECT_EQ(GetFreeCovers(), Names{"Cover 2"});
    EXPECT_FALSE(markers.MarkupIsValid(cover, MarkUp::CoverPoint));

    // Claiming by type takes whatever is still free, here Cover 2, so the next owner gets nothing.
    EXPECT_TRUE(other.ClaimMarkup(MarkUp::CoverPoint)) << "the other one";
    EXPECT_FALSE(AddOwner().ClaimMarkup(MarkUp::CoverPoint));
    guard.ReleaseMarkups();
    // Free at once, without another evaluation. The same holds below, when an owner is destroyed
    // without releasing.
    EXPECT_EQ(GetFreeCovers(), Names{"Cover 1"});
    EXPECT_TRUE(markers.MarkupIsValid(cover, MarkUp::CoverPoint));
    EXPECT_FALSE(markers.MarkupIsValid(cover, MarkUp::WayPoint));
    World::DestroyImmediate(&other.GetSceneObject());
    EXPECT_EQ(GetFreeCovers(), (Names{"Cover 1", "Cover 2"}));
}

// Only the marker's own switch counts, not that of its parents. Cover 1 is therefore free while
// the level is off, and Cover 2 isn't even when the level is on.
TEST_F(MarkUpTest, SleepingCoverIsNotFree)
{
    // The level is off while it's built for the next play.
    SceneObject& level = SceneObject::Create("Level");
    level.SetActive(false);
    for (const char* name : {"Cover 1", "Cover 2"})
        Add(name).GetTransform().SetParent(&level.GetTransform());
    MarkUpManager::Instance()->FindMarkupByName("Cover 2")->GetSceneObject().SetActive(false);
    MarkUpManager::Instance()->ReEvaluateMarkUps("Test");
    EXPECT_EQ(GetFreeCovers(), Names{"Cover 1"});
    level.SetActive(true);
    World::Frame(0.1f);
    EXPECT_EQ(GetFreeCovers(), Names{"Cover 1"});
}

// A waypoint may lie up to about 1 beside the ground: 10.9 passes and 11.1 doesn't, as the edge is
// at 10. Its height of 5 does no harm. For a physical cover the height counts instead, 0.9 against
// 1.1, and it needs a parent object. A path isn't listed even on good ground.
TEST_F(MarkUpTest, GroundDecidesOnWaypointsAndPhysicalCovers)
{
    const auto look = [](int types) {
        MarkUpManager::Instance()->ReEvaluateMarkUps("Test");
        return GetNames(MarkUpManager::Instance()->GetValidMarkupLists(types));
    };
    Add("near", MarkUp::WayPoint, {10.9f, 5, 5});
    Add("far", MarkUp::WayPoint, {11.1f, 0, 5});
    Add("path", MarkUp::Path, {5, 0, 5});
    for (const float height : {0.9f, 1.1f}) {
        SceneObject& box = SceneObject::Create("Box");
        MarkUp& marker = Add(height < 1 ? "low" : "high", MarkUp::CoverPointPhysics, {5, height, 5});
        marker.parentObject = &box;
    }
    Add("without", MarkUp::CoverPointPhysics);
    // -1 has all bits set and so asks for all types.
    EXPECT_EQ(look(-1), (Names{"low", "near"}));

    MarkUpManager::Instance()->FindMarkupByName("far")->GetTransform().SetPosition({5, 0, 5});
    EXPECT_EQ(look(MarkUp::WayPoint), (Names{"near", "far"})) << "it has moved";
    NavigationGraph::SetActive(nullptr);
    EXPECT_EQ(look(-1), Names());
}

// Seen from x = 9 the covers are 1, 4 and 8 away, which gives their order. The island is left out
// because of the gap.
TEST_F(MarkUpTest, FindsWhatCanBeReachedNearestFirst)
{
    auto& markers = *MarkUpManager::Instance();
    Add("island", MarkUp::CoverPoint, {21, 0, 5});
    Add("far", MarkUp::CoverPoint, {1, 0, 5});
    MarkUp& near = Add("near", MarkUp::CoverPoint, {8, 0, 5});
    Add("between", MarkUp::CoverPoint, {5, 0, 5});
    markers.ReEvaluateMarkUps("Test");
    const Vector3 from{9, 0, 5};
    EXPECT_EQ(GetNames(markers.GetValidMarkupLists_Reachable(MarkUp::CoverPoint, from)), (Names{"near", "between", "far"}));
    // From 16 the island at 21 is 5 away and the cover at 8 is 8 away. Whether a way leads there
    // doesn't matter here.
    EXPECT_EQ(markers.FindNearestMarkup(MarkUp::CoverPoint, {16, 0, 5})->GetName(), "island") << "as the crow flies";
    EXPECT_EQ(markers.FindNearestMarkup(MarkUp::WayPoint, from), nullptr);

    MarkUpOwner& guard = AddOwner();
    guard.ClaimMarkup(near);
    EXPECT_EQ(GetNames(markers.GetValidMarkupLists_Reachable(MarkUp::CoverPoint, from)), (Names{"between", "far"}));
    // Takes covers until none is free.
    while (guard.ClaimMarkup(MarkUp::CoverPoint)) {
    }
    EXPECT_EQ(markers.GetValidMarkupLists_Reachable(MarkUp::CoverPoint, from), std::vector<MarkUp*>());
    EXPECT_EQ(GetNames(markers.GetMarkupLists_Reachable(MarkUp::CoverPoint, from)), (Names{"near", "between", "far"}))
        << "though all are taken";

    // Now beyond the gap. The list changes without an evaluation, so the place is looked up anew
    // for each request.
    near.GetTransform().SetPosition({25, 0, 5});
    EXPECT_EQ(GetNames(markers.GetMarkupLists_Reachable(MarkUp::CoverPoint, from)), (Names{"between", "far"}));
    NavigationGraph::SetActive(nullptr);
    EXPECT_EQ(markers.GetMarkupLists_Reachable(MarkUp::CoverPoint, from), std::vector<MarkUp*>());
}

TEST_F(MarkUpTest, EndOfAScenarioLeavesOnlyPersistentMarkers)
{
    auto& markers = *MarkUpManager::Instance();
    for (int play = 0; play < 2; ++play) {
        // A Ref turns false once its object is destroyed, which shows that Reset removes the
        // objects and not just their entries.
        Ref<MarkUp> cover = &Add("Cover");
        // Added in the first round only, so finding it in the second proves that it has survived a
        // Reset.
        if (play == 0)
            Add("Receiver", 0).persistent = true;
        SceneObject::Create("inner", &cover->GetTransform()).AddComponent<MarkUp>(); // It registers itself.
        // A proxy doesn't register, so it can't be found by name.
        SceneObject::Create("proxy").AddComponent<MarkUp>().proxy = true;
        World::Frame(0.1f);
        EXPECT_NE(markers.FindMarkupByName("inner"), nullptr);
        EXPECT_EQ(markers.FindMarkupByName("proxy"), nullptr);
        markers.Reset();
        EXPECT_FALSE(cover);
        EXPECT_EQ(markers.FindMarkupByName("inner"), nullptr);
        EXPECT_NE(markers.FindMarkupByName("Receiver"), nullptr);
    }
}

TEST_F(MarkUpTest, AllLookForCoverInTwoFrames)
{
    auto& markers = *MarkUpManager::Instance();
    EXPECT_FALSE(markers.HasForcedCoverReEvaluation());
    Add("Cover");
    markers.ForceCoverReEvaluation();
    EXPECT_EQ(GetFreeCovers(), Names{"Cover"});
    // The demand holds for the current frame and the next one, so that everybody gets to see it,
    // and then lapses by itself.
    for (const bool isForced : {true, true, false}) {
        EXPECT_EQ(markers.HasForcedCoverReEvaluation(), isForced);
        World::Frame(0.1f);
    }
}

TEST_F(MarkUpTest, MarkersHearThatTheGroundHasChanged)
{
    // In the middle of the gap, 5 away from either square, so the message finds no ground for it.
    MarkUp& waypoint = Add("Waypoint", MarkUp::WayPoint, {15, 0, 5});
    const MarkUp& gone = Add("Gone");
    Add("Path", MarkUp::Path);
    // Returns how many markers have heard it: the waypoint and the cover, but not the path.
    EXPECT_EQ(MarkUpMessager::BroadcastMarkupMessage("NavMeshUpdate"), 2);
    EXPECT_FALSE(waypoint.validated);
    World::DestroyImmediate(&gone.GetSceneObject());
    waypoint.GetTransform().SetPosition({25, 0, 5});
    EXPECT_EQ(MarkUpMessager::BroadcastMarkupMessage("NavMeshUpdate"), 1);
    EXPECT_TRUE(waypoint.validated);

    EXPECT_EQ(MarkUpMessager::BroadcastMarkupMessage("Other"), 0);
    MarkUpMessager::ReleaseMessageReceivers();
    EXPECT_EQ(MarkUpMessager::BroadcastMarkupMessage("NavMeshUpdate"), 0);
}

} // namespace
