// What figures do on their paths.
#include "ai/movement/AIAction_Patrol.h"

#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "core/ScalarMath.h"
#include "levelscript/messages/Messager.h"
#include "tests/ai/movement/WalkingTest.h"

namespace
{

constexpr const char* patrols = "enemypatrol:pathName=Way enemypatrolpause interact";
constexpr float nobodyGoes = 12; ///< seconds that a test waits for somebody to go on

class PatrolTest : public WalkingTest
{
protected:
    /// From the walker over A to B, which may have a script that hears what the others tell A.
    void LoadWay(std::string_view fields, bool hasScript = false) const
    {
        Load(fmt::format(R"({{
            "paths": [{{"pathID": "Way", "pathType": 3, "waypointList": [
                {{"markupID": "A", "markUpPos": {{"x": 8, "z": 5}}, "radius": 0.5, {}}},
                {{"markupID": "B", "markUpPos": {{"x": 20, "z": 5}}, "markupYRot": 90, "radius": 0.5}}]}}],
            "emptyMarkUps": [{{"markupID": "READY"}}, {{"markupID": "PATHGO"}}]{}
        }})",
                         fields,
                         hasScript ? R"(, "messages": [
                {"fromMarkupName": "A", "toMarkupName": "READY", "messageParams": "ON:READY@->LEVEL_SLEEP"},
                {"fromMarkupName": "A", "toMarkupName": "PATHGO", "messageParams": "ON:PATHGO->LEVEL_SLEEP"}])"
                                   : ""));
    }
    bool HasHeard(const char* message) const { return !scenario.GetEmptyByName(message)->MarkUpVal()->GetSceneObject().IsActive(); }
    static float GetX(const AIBrain& walker) { return walker.GetTransform().GetPosition().x; }
    /// The seconds until it is that far, up to nobodyGoes.
    static float Await(const AIBrain& walker, float x)
    {
        float seconds = 0;
        for (; seconds < nobodyGoes && GetX(walker) < x; seconds += 0.05f)
            World::Frame(0.05f);
        return seconds;
    }
};

TEST_F(PatrolTest, StaysAsLongAsTheWaypointSays)
{
    const struct {
        const char* what;
        const char* fields;
        bool hasScript;
        float shortest, longest; ///< from half a metre before the waypoint to a metre behind it, in seconds
    } cases[] = {
        {"passes through", R"("navigateType": 0)", true, 0.5f, 2},
        {"pauses until somebody else ends it", R"("navigateType": 1)", false, nobodyGoes, nobodyGoes + 1},
        {"pauses", R"("navigateType": 2)", false, 2.5f, 4.5f},
        {"waits for the level", R"("navigateType": 3)", true, nobodyGoes, nobodyGoes + 1},
        {"the level has nothing to say", R"("navigateType": 3)", false, 0.5f, 3},
        {"is busy", R"("navigateType": 5)", false, 6, 9},
        {"stays", R"("navigateType": 6)", false, nobodyGoes, nobodyGoes + 1},
        {"uses something", R"("navigateType": 7)", true, nobodyGoes, nobodyGoes + 1},
        {"pauses for its time", R"("navigateType": 12, "value1": 5)", false, 6, 8},
        {"fires, then moves", R"("navigateType": 14)", false, 2.5f, 4.5f},
        {"is elsewhere at once", R"("navigateType": 8)", false, 0, 0.2f},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        LoadWay(each.fields, each.hasScript);
        AIBrain& walker = MakeWalker({4, 0, 5}, patrols);
        EXPECT_LT(Await(walker, 7.5f), 5);
        const float seconds = Await(walker, 9);
        EXPECT_GE(seconds, each.shortest);
        EXPECT_LE(seconds, each.longest);
        if (seconds >= nobodyGoes)
            EXPECT_NEAR(GetX(walker), 8, 0.01f) << "It stands on its mark.";
        EXPECT_EQ(HasHeard("READY"), std::string_view(each.what) == "uses something");
        if (each.hasScript && seconds >= nobodyGoes) {
            EXPECT_FALSE(HasHeard("PATHGO"));
            Messager::Get(scenario.pathList.at(0)->waypointList.at(0)->MarkUpVal()->GetSceneObject()).messagerConditionMet = true;
            EXPECT_LT(Await(walker, 9), 3);
            EXPECT_TRUE(HasHeard("PATHGO"));
        }
        World::DestroyImmediate(&walker.GetSceneObject());
    }
}

TEST_F(PatrolTest, TakesAnotherPathWhereverItStands)
{
    Load(R"({"paths": [
        {"pathID": "Way", "pathType": 3, "waypointList": [{"markupID": "A", "markUpPos": {"x": 8, "z": 5}}]},
        {"pathID": "Back", "pathType": 3, "waypointList": [{"markupID": "B", "markUpPos": {"x": 2, "z": 15}}]}]})");
    AIBrain& walker = MakeWalker({4, 0, 5}, patrols);
    Run(10);
    EXPECT_TRUE(walker.FindAction<AIAction_MoveTo>()->IsStationary()) << "The path has ended.";
    auto& patrol = *walker.FindAction<AIAction_Patrol>();
    EXPECT_FALSE(patrol.SetNewPath("Nowhere"));
    EXPECT_TRUE(patrol.SetNewPath("Back"));
    Run(12);
    EXPECT_LT(Distance(walker.GetTransform().GetPosition(), {2, 0, 15}), 1.3f);
}

TEST_F(PatrolTest, GetsToEachWaypointOnceInAnyOrder)
{
    for (int order = 0; order < 8; ++order) { // Some begin where it stands.
        Load(R"({"paths": [{"pathID": "Way", "pathType": 8, "waypointList": [
            {"markupID": "A", "markUpPos": {"x": 4, "z": 5}}, {"markupID": "B", "markUpPos": {"x": 9, "z": 5}},
            {"markupID": "C", "markUpPos": {"x": 9, "z": 10}}]}]})");
        AIBrain& walker = MakeWalker({4, 0, 5}, patrols);
        std::set<int> visited;
        for (int i = 0; i < 40; ++i) {
            Run(0.5f, 0.05f);
            const auto& nodes = scenario.pathList.at(0)->waypointList;
            for (int node = 0; node < 3; ++node)
                if (Distance(walker.GetTransform().GetPosition(), nodes[node]->markUpPos) < 2)
                    visited.insert(node);
        }
        EXPECT_EQ(visited.size(), 3u) << order;
        World::DestroyImmediate(&walker.GetSceneObject());
    }
}

TEST_F(PatrolTest, LevelLetsItGoOnWhenForced)
{
    LoadWay(R"("navigateType": 3)", true);
    AIBrain& walker = MakeWalker({4, 0, 5}, patrols);
    auto& pause = *walker.FindAction<AIAction_PatrolPause>();
    EXPECT_FALSE(pause.ForcePathContinue()) << "Nothing holds it.";
    Run(8);
    EXPECT_TRUE(pause.WaitingForCondition());
    EXPECT_TRUE(pause.ForcePathContinue());
    EXPECT_LT(Await(walker, 9), 3);
}

TEST_F(PatrolTest, LooksUpAndDownAsItsWaypointsAreTurned)
{
    LoadWay(R"("navigateType": 6, "behaviourFlags": 128, "radius2": 4)");
    scenario.pathList.at(0)->waypointList.at(0)->MarkUpVal()->GetTransform().SetRotation(Quaternion::Euler(-10, 0, 0));
    AIBrain& walker = MakeWalker({6, 0, 5}, patrols);
    World::Frame(0.01f);
    World::Frame(0.01f);
    EXPECT_NEAR(walker.FindAction<AIAction_Patrol>()->PitchFacing(), -5, 0.5f) << "It is half way to where it counts fully.";
}

} // namespace
