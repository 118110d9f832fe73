// What figures do on their paths.
#include "ai/movement/AIAction_Patrol.h"

#include <set>

#include "ai/brain/AIBrainStatus.h"
#include "ai/combat/AIAction_AimAndFire.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "core/ScalarMath.h"
#include "levelscript/messages/Messager.h"
#include "tests/ai/movement/WalkingTest.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

// The interact action is there for the waypoint at which the walker uses something.
constexpr const char* patrols = "enemypatrol:pathName=Way enemypatrolpause interact";
constexpr float nobodyGoes = 12; ///< seconds that a test waits for somebody to go on

// Most timing here comes from Await, which runs the level until a walker has passed some x. The
// scripts are heard through markers that fall asleep when their message arrives.
class PatrolTest : public WalkingTest
{
protected:
    /// From the walker over A to B, which may have a script that hears what the others tell A.
    void LoadWay(std::string_view fields, bool hasScript = false) const
    {
        // The last gap takes the whole messages list or nothing, so the list brings its own comma.
        // It is an argument and not part of the format, which is why its braces aren't doubled.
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
    // The scripts answer a message by putting the marker of the same name to sleep, so an inactive
    // object means that it was heard.
    bool HasHeard(const char* message) const { return !scenario.GetEmptyByName(message)->MarkUpVal()->GetSceneObject().IsActive(); }
    static float GetX(const AIBrain& walker) { return walker.GetTransform().GetPosition().x; }
    /// The seconds until it is that far, up to nobodyGoes.
    static float Await(const AIBrain& walker, float x)
    {
        // A result of nobodyGoes or more means that the walker never got there, and 0 that it was
        // there already. In between, the result is exact to one frame of 0.05 seconds.
        float seconds = 0;
        for (; seconds < nobodyGoes && GetX(walker) < x; seconds += 0.05f)
            World::Frame(0.05f);
        return seconds;
    }
};

TEST_F(PatrolTest, FollowsAPathOfAnyName)
{
    // Colons and equals signs also separate the parts of an action's text, so a name with them
    // can't be told there. It comes from the pathID of the spawn point instead.
    for (const char* name : {"Old way", "Way:2", "Way=2", "Way,2"}) {
        Load(fmt::format(R"({{"paths": [{{"pathID": "{0}", "pathType": 3, "waypointList": [
                {{"markupID": "A", "markUpPos": {{"x": 5, "z": 5}}}}, {{"markupID": "B", "markUpPos": {{"x": 25, "z": 5}}}}]}}],
            "spawnPoints": [{{"markupID": "S", "pathID": "{0}"}}]}})",
                         name));
        const AIBrain& walker = MakeWalker({5, 0, 5}, "enemypatrol enemypatrolpause", scenario.FindSpawnByMarkupID("S"));
        // The walker starts on A at x = 5, so being a metre further means that it has found its
        // path and is heading for B.
        EXPECT_LT(Await(walker, 6), nobodyGoes) << name;
        World::DestroyImmediate(&walker.GetSceneObject());
    }
}

TEST_F(PatrolTest, AimsOnItsWayIfTheWaypointsSaySo)
{
    // Both waypoints get the same flags, so they hold for the whole way from one to the other.
    for (const int flags : {SMk_Waypoint::WPBehaviourFlags::MoveAndFire, 0}) {
        Load(fmt::format(R"({{"paths": [{{"pathID": "Way", "pathType": 3, "waypointList": [
                {{"markupID": "A", "markUpPos": {{"x": 2, "z": 2}}, "behaviourFlags": {0}}},
                {{"markupID": "B", "markUpPos": {{"x": 28, "z": 2}}, "behaviourFlags": {0}}}]}}]}})",
                         flags));
        AIBrain& walker = MakeWalker({2, 0, 2}, "aimandfire enemypatrol:pathName=Way enemypatrolpause");
        walker.BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
        float aimed = 0, walked = 0;
        for (int i = 0; i < 300; ++i) {
            World::Frame(0.02f);
            // Only frames at nearly full walking count, so that starting and stopping don't blur
            // the comparison.
            const bool walks = walker.GetAnimFloat(AnimationConstants::animVAR_MoveBlend, 0) > 0.9f;
            walked += walks ? 0.02f : 0;
            aimed += walks && walker.FindAction<AIAction_AimAndFire>()->ActionWeight() > 0 ? 0.02f : 0;
        }
        EXPECT_GT(walked, 2);
        // With the flag it must aim for more than half of the time it walks, and without it for no
        // more than that.
        EXPECT_EQ(aimed > walked / 2, flags != 0) << aimed << " of " << walked << " seconds";
        World::DestroyImmediate(&walker.GetSceneObject());
    }
}

// The ground is an L, and the way runs a metre from its outer edge and round its corner. A walker
// that overshoots in a frame of a third of a second would leave the ground there.
TEST_F(PatrolTest, StaysOnTheGroundAtAnySpeedAndFrameRate)
{
    Load(R"({"paths": [{"pathID": "Way", "pathType": 3, "waypointList": [
                {"markupID": "A", "markUpPos": {"x": 2, "z": 2}}, {"markupID": "B", "markUpPos": {"x": 18, "z": 1}},
                {"markupID": "C", "markUpPos": {"x": 19, "z": 18}}, {"markupID": "D", "markUpPos": {"x": 18, "z": 1}}]}]})",
         {"aa", " a"});
    for (const float frame : {1 / 60.f, 1 / 5.f, 1 / 3.f}) {
        AIBrain& walker = MakeWalker({2, 0, 2}, patrols);
        walker.BrainStatus()->NotifyStatusChange(AIStatus::Alert, true); // It runs.
        float farthest = 0;
        for (float time = 0; time < 40; time += frame) {
            World::Frame(frame);
            const Vector3 place = walker.GetTransform().GetPosition();
            const auto ground = NavigationGraph::GetActive()->FindNearest(place);
            // Height is left out, as only a step over the edge matters. The largest distance of
            // the whole walk is kept, so a short slip counts too.
            farthest = std::max(farthest, Zub::Math::MagnitudeXZ(place - ground->position));
        }
        EXPECT_LT(farthest, 0.25f) << frame;
        World::DestroyImmediate(&walker.GetSceneObject());
    }
}

// A is at x = 8, and each case is timed from x = 7.5 to 9. Whoever merely passes needs up to 2
// seconds, and a pause adds to that. A lower limit of nobodyGoes means that the walker must still
// be held when the test stops waiting, and the upper one leaves room for the last frame.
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
        // The time to get near A is checked apart from the stay, so a slow start can't pass for a
        // pause.
        EXPECT_LT(Await(walker, 7.5f), 5);
        const float seconds = Await(walker, 9);
        EXPECT_GE(seconds, each.shortest);
        EXPECT_LE(seconds, each.longest);
        // A held walker stands right on the waypoint, although the radius of 0.5 would let it
        // arrive earlier.
        if (seconds >= nobodyGoes)
            EXPECT_NEAR(GetX(walker), 8, 0.01f) << "It stands on its mark.";
        // Only navigateType 7 tells the level that the walker is ready. The case is recognised by
        // its label, so a new wording in the table must be repeated here. The string_view makes
        // this compare the text and not the pointers.
        EXPECT_EQ(HasHeard("READY"), std::string_view(each.what) == "uses something");
        // Concerns the two cases that wait for a script, navigateType 3 and 7. PATHGO mustn't be
        // heard while the walker is held, but once the condition is met it has to leave within 3
        // seconds and the message must have gone out.
        if (each.hasScript && seconds >= nobodyGoes) {
            EXPECT_FALSE(HasHeard("PATHGO"));
            Messager::Get(scenario.pathList.at(0)->waypointList.at(0)->MarkUpVal()->GetSceneObject()).messagerConditionMet = true;
            EXPECT_LT(Await(walker, 9), 3);
            EXPECT_TRUE(HasHeard("PATHGO"));
        }
        World::DestroyImmediate(&walker.GetSceneObject());
    }
}

// The first path has a single waypoint, so after 10 seconds the walker stands at its end. A new
// path must get it going from there, about 11.7 metres to B.
TEST_F(PatrolTest, TakesAnotherPathWhereverItStands)
{
    Load(R"({"paths": [
        {"pathID": "Way", "pathType": 3, "waypointList": [{"markupID": "A", "markUpPos": {"x": 8, "z": 5}}]},
        {"pathID": "Back", "pathType": 3, "waypointList": [{"markupID": "B", "markUpPos": {"x": 2, "z": 15}}]}]})");
    AIBrain& walker = MakeWalker({4, 0, 5}, patrols);
    Run(10);
    EXPECT_TRUE(walker.FindAction<AIAction_MoveTo>()->IsStationary()) << "The path has ended.";
    auto& patrol = *walker.FindAction<AIAction_Patrol>();
    // An unknown name is refused, and the walker must still be able to take a path that exists.
    EXPECT_FALSE(patrol.SetNewPath("Nowhere"));
    EXPECT_TRUE(patrol.SetNewPath("Back"));
    Run(12);
    EXPECT_LT(Distance(walker.GetTransform().GetPosition(), {2, 0, 15}), 1.3f);
}

TEST_F(PatrolTest, GetsToEachWaypointOnceInAnyOrder)
{
    // Each round loads the path anew, so that the walker chooses its order afresh.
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

// Forcing only works on a walker that is held: the call fails on the way to A and succeeds once it
// waits there. The script's condition is never met here, so nothing but the call can release it.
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
    // The level's data only turn a marker about the vertical axis here, so the pitch is set on the
    // object after loading.
    scenario.pathList.at(0)->waypointList.at(0)->MarkUpVal()->GetTransform().SetRotation(Quaternion::Euler(-10, 0, 0));
    AIBrain& walker = MakeWalker({6, 0, 5}, patrols);
    World::Frame(0.01f);
    World::Frame(0.01f);
    // The walker is 2 metres from A and radius2 is 4, so the pitch counts by half: -10 becomes -5.
    // Two frames of a hundredth of a second hardly move it, which the tolerance covers.
    EXPECT_NEAR(walker.FindAction<AIAction_Patrol>()->PitchFacing(), -5, 0.5f) << "It is half way to where it counts fully.";
}

/// On real ground with narrow places, of which long frames mustn't make a trap.
TEST_F(PatrolTest, ThievesOfTheFirstLessonWalkOnHoweverSlowTheFramesAre)
{
    // The path is relative, so the tests have to run from the folder that contains sample.
    const std::filesystem::path folder = "sample/data/Missions/RegionMDE";
    for (const int frames : {4, 5, 8, 60}) {
        SCOPED_TRACE(frames);
        const auto lesson = ScenarioData::Read(Files::Read(folder / "sc_yard4.json").value(), "sc_yard4.json");
        // Only the paths are taken over, so nothing else in the lesson can get in the way of the
        // thieves or send them elsewhere.
        const auto onlyWays = std::make_shared<ScenarioData>();
        onlyWays->paths = lesson->paths;
        const auto graph = NavigationGraph::FromJson(Files::Read(folder / lesson->NavMeshFileName()).value());
        scenario.LoadScenario(onlyWays, graph, 0);
        World::Frame(0.01f);

        std::vector<AIBrain*> thieves;
        // The spawn points are looked up in the lesson itself, since the level that was loaded has
        // none.
        for (const char* start : {"Runner 1", "Runner 2"})
            thieves.push_back(&MakeWalker(lesson->FindSpawnByMarkupID(start, false)->markUpPos, patrols));
        for (const AIBrain* thief : thieves)
            thief->BrainStatus()->NotifyStatusChange(AIStatus::Alert, true); // They run.
        // Pairs of thief and waypoint, so coming back to the same end adds nothing. Two thieves at
        // two ends make the 4 expected below.
        std::set<std::pair<AIBrain*, std::string>> arrivals;
        // Two minutes at any rate: 480 frames of a quarter second, or 7200 of a sixtieth.
        for (int frame = 0; frame < 120 * frames; ++frame) {
            World::Frame(1 / float(frames));
            for (AIBrain* thief : thieves) {
                const Vector3 place = thief->GetTransform().GetPosition();
                // Only the second minute counts, so a thief that gets caught somewhere during the
                // first one is noticed, even if it had reached both ends before.
                for (const auto& point : lesson->paths.front()->waypointList)
                    if (frame > 60 * frames && Zub::Math::MagnitudeXZ(point->markUpPos - place) < 1)
                        arrivals.emplace(thief, point->markupID);
            }
        }
        EXPECT_EQ(arrivals.size(), 4) << "In the second minute each of them still reaches both ends.";
        for (AIBrain* thief : thieves)
            World::DestroyImmediate(&thief->GetSceneObject());
    }
}

} // namespace
