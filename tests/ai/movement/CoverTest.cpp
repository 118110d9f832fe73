// How figures take cover.
#include "ai/movement/AIAction_SeekCover.h"

#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_InCover.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "tests/ai/movement/WalkingTest.h"

namespace
{

constexpr const char* takesCover = "enemyseekcover incover";

// Guards are made by hand, then alerted, and the tests ask which cover each has chosen. A level
// with a spawn point must be loaded before MakeGuard.
class CoverTest : public WalkingTest
{
protected:
    /// Three in a row, of which the last two have similar names, and a spawn point beside the first.
    void LoadCovers(std::string_view spawnFields = R"("coverID": "")") const
    {
        // fmt prints a doubled brace as a single one, so only the last {} is a gap. What
        // spawnFields holds lands there as it is, so it must be complete JSON fields without a
        // comma at the end.
        Load(fmt::format(R"({{
            "coverpoints": [
                {{"markupID": "Wall", "markUpPos": {{"x": 6, "z": 5}}, "coverType": 1}},
                {{"markupID": "Camp_1", "markUpPos": {{"x": 12, "z": 5}}, "coverType": 2}},
                {{"markupID": "Camp_2", "markUpPos": {{"x": 18, "z": 5}}, "coverType": 2}}],
            "spawnPoints": [{{"markupID": "Camp_A", "markUpPos": {{"x": 2, "z": 5}}, "autoSpawn": false, {}}}]
        }})",
                         spawnFields));
    }
    // The guard gets the first spawn point of the loaded level, whose coverID decides which covers
    // he may take.
    AIBrain& MakeGuard(std::string_view actions = takesCover) const { return MakeWalker({2, 0, 5}, actions, scenario.spawnList.at(0)); }
    static void Alert(const AIBrain& guard) { guard.BrainStatus()->NotifyStatusChange(AIStatus::Alert, true); }
    static std::string GetCover(const AIBrain& guard)
    {
        // Gives an empty name while no cover is chosen. The guard must have the enemyseekcover
        // action, since the result of FindAction is dereferenced at once.
        const auto& cover = guard.FindAction<AIAction_SeekCover>()->ChosenCoverPoint();
        return cover ? cover->markupID : "";
    }
};

TEST_F(CoverTest, OnlyWhoIsAlertRunsToACoverOfHisOwn)
{
    LoadCovers();
    AIBrain &first = MakeGuard(), &second = MakeGuard(), &calm = MakeGuard();
    Run(1);
    calm.BrainStatus()->NotifyStatusChange(AIStatus::Asleep, false);
    // The order matters: the first one alerted takes Wall, 4 metres away, so the second has to go
    // on to Camp_1, 10 metres away.
    Alert(first);
    Alert(second);
    Run(6);
    EXPECT_EQ(GetCover(first), "Wall");
    EXPECT_EQ(GetCover(second), "Camp_1");
    EXPECT_EQ(GetCover(calm), "");
    EXPECT_LT(Zub::Math::MagnitudeXZ(first.GetTransform().GetPosition() - Vector3{6, 0, 5}), 0.01f);
    EXPECT_LT(Zub::Math::MagnitudeXZ(second.GetTransform().GetPosition() - Vector3{12, 0, 5}), 0.01f);
    EXPECT_TRUE(first.FindAction<AIAction_InCover>()->IsInCover());
    // Wall has coverType 1, where stoodUp goes to 0. Camp_1 has coverType 2, where it goes to 1.
    EXPECT_NEAR(first.OwnerAnim()->GetNumber(Animator::HashOf("stoodUp")), 0, 0.05f) << "It crouches,";
    EXPECT_NEAR(second.OwnerAnim()->GetNumber(Animator::HashOf("stoodUp")), 1, 0.05f) << "and it stands.";

    first.BrainStatus()->NotifyStatusChange(AIStatus::Passive, true);
    Run(2);
    EXPECT_TRUE(first.FindAction<AIAction_InCover>()->IsInCover()) << "It stays there.";
    // With his cover switched off, the second guard has to look for another. Wall is still held by
    // the first, so only Camp_2 is left.
    scenario.GetCoverByName("Camp_1")->MarkUpVal()->GetSceneObject().SetActive(false);
    Run(5);
    EXPECT_EQ(GetCover(second), "Camp_2");
    // Whoever disappears must give his cover back, or it would stay taken.
    World::DestroyImmediate(&second.GetSceneObject());
    EXPECT_FALSE(scenario.GetCoverByName("Camp_2")->MarkUpVal()->IsUsed());
}

// Two guards choose one after the other. The name of a single cover leaves nothing for the second.
// WILDCARD allows the covers named like the spawn point: Camp_A goes with Camp_1 and Camp_2, but
// not with Wall, though that is nearest. An unknown name such as nowhere restricts nobody.
TEST_F(CoverTest, SpawnPointTellsWhichCoversAreAllowed)
{
    const struct {
        const char *id, *first, *second;
    } cases[] = {{"", "Wall", "Camp_1"},
                 {"Camp_2", "Camp_2", ""},
                 {"WILDCARD", "Camp_1", "Camp_2"},
                 {"NONE", "", ""},
                 {"nowhere", "Wall", "Camp_1"}};
    for (const auto& [id, first, second] : cases) {
        SCOPED_TRACE(id);
        LoadCovers(fmt::format(R"("coverID": "{}")", id));
        AIBrain &one = MakeGuard(), &other = MakeGuard();
        Alert(one);
        Alert(other);
        // This is enough time to choose a cover; nobody needs to arrive.
        Run(0.2f);
        EXPECT_EQ(GetCover(one), first);
        EXPECT_EQ(GetCover(other), second);
        // The guards go before the next case loads its level, so that each case begins with just
        // its own two.
        for (AIBrain* guard : {&one, &other})
            World::DestroyImmediate(&guard->GetSceneObject());
    }
}

TEST_F(CoverTest, RadiusTellsHowNearHeMustCome)
{
    // The distance is the radius without its sign, but at least 0.7: -2 gives 2, while 0 and -0.5
    // both give 0.7. Only the first pair names its type, from which the type of the list is
    // deduced.
    for (const auto& [radius, distance] : {std::pair(1.5f, 1.5f), {0.f, 0.7f}, {-0.5f, 0.7f}, {-2.f, 2.f}}) {
        Load(fmt::format(R"({{"coverpoints": [{{"markupID": "Wall", "markUpPos": {{"x": 20, "z": 5}}, "coverType": 2, "radius": {}}}]}})",
                         radius));
        AIBrain& guard = MakeWalker({2, 0, 5}, takesCover);
        Alert(guard);
        Run(0.2f);
        EXPECT_EQ(guard.FindAction<AIAction_MoveTo>()->atTargetPosDist, distance) << radius;
        World::DestroyImmediate(&guard.GetSceneObject());
    }
}

// The bomber starts at x = 2 and must die near Way1 at x = 16. In the last case he is sent to Way
// at x = 8 first, which is only a stage, so exploding there fails the test. With a radius of 1 he
// may stop a metre early, which the tolerance of 1.1 allows for.
TEST_F(CoverTest, ABomberExplodesAtHisWhereverHeStops)
{
    const struct {
        float radius;
        bool isAlert;
        const char* first; ///< the cover to which he is sent
    } cases[] = {{0, true, "Way1"}, {1, true, "Way1"}, {0.6f, true, "Way1"}, {0.3f, true, "Way1"}, {0, false, "Way1"}, {0, true, "Way"}};
    for (const auto& [radius, isAlert, first] : cases) {
        SCOPED_TRACE(fmt::format("{} {} {}", radius, isAlert, first));
        Load(fmt::format(R"({{
            "coverpoints": [
                {{"markupID": "Way", "markUpPos": {{"x": 8, "z": 5}}, "coverType": 8}},
                {{"markupID": "Way1", "markUpPos": {{"x": 16, "z": 5}}, "coverType": 2, "radius": {}}}],
            "spawnPoints": [{{"markupID": "Camp", "markUpPos": {{"x": 2, "z": 5}}, "autoSpawn": false, "coverID": "{}"}}]
        }})",
                         radius, first));
        const AIBrain& bomber = MakeGuard("hit enemysuicidebomber:splashRadius=4:splashDamage=60:seekCoverOnPassive=true incover");
        // A passive bomber sets out too, because his actions contain seekCoverOnPassive=true.
        bomber.BrainStatus()->NotifyStatusChange(isAlert ? AIStatus::Alert : AIStatus::Passive, true);
        Run(20);
        EXPECT_TRUE(bomber.IsDead());
        EXPECT_NEAR(bomber.GetTransform().GetPosition().x, 16, 1.1f);
        World::DestroyImmediate(&bomber.GetSceneObject());
    }
}

// A cover of type 8 leads on to another one. Its ARRIVE message puts HEARD to sleep, so an
// inactive HEARD proves that the guard really came by and didn't go straight to Way1.
TEST_F(CoverTest, WayToOneTellsItsScriptsToo)
{
    Load(R"({
        "coverpoints": [
            {"markupID": "Way", "markUpPos": {"x": 8, "z": 5}, "coverType": 8},
            {"markupID": "Way1", "markUpPos": {"x": 16, "z": 5}, "coverType": 1}],
        "spawnPoints": [{"markupID": "Camp", "markUpPos": {"x": 2, "z": 5}, "autoSpawn": false, "coverID": "Way"}],
        "emptyMarkUps": [{"markupID": "HEARD"}],
        "messages": [{"fromMarkupName": "Way", "toMarkupName": "HEARD", "messageParams": "ON:ARRIVE@->LEVEL_SLEEP"}]
    })");
    const AIBrain& guard = MakeGuard();
    Alert(guard);
    // By now he has chosen Way but not yet covered the 6 metres to it, so HEARD must still be
    // awake.
    Run(0.5f);
    EXPECT_EQ(GetCover(guard), "Way");
    EXPECT_TRUE(scenario.GetEmptyByName("HEARD")->MarkUpVal()->GetSceneObject().IsActive());
    Run(7);
    EXPECT_EQ(GetCover(guard), "Way1");
    EXPECT_TRUE(guard.FindAction<AIAction_InCover>()->IsInCover());
    EXPECT_FALSE(scenario.GetEmptyByName("HEARD")->MarkUpVal()->GetSceneObject().IsActive());
}

TEST_F(CoverTest, MovesOnAfterItsTime)
{
    LoadCovers();
    AIBrain& guard = MakeGuard("enemyseekcover incover:moveCoverMin=3");
    Alert(guard);
    std::set<std::string> covers;
    std::string last;
    int changes = 0;
    for (int i = 0; i < 60; ++i) {
        Run(0.5f);
        const std::string cover = GetCover(guard);
        // The first choice isn't a change, as there is no last cover yet. A move with a moment
        // without cover in between counts once: losing the cover counts, finding the next one
        // doesn't.
        changes += !last.empty() && cover != last;
        last = cover;
        covers.insert(cover);
    }
    EXPECT_GE(changes, 3);
    EXPECT_LE(changes, 8);
    EXPECT_GE(covers.size(), 2u);
}

/// Whatever a level asks of them, they don't get lost or stuck.
TEST_F(CoverTest, CrowdGetsOnForMinutes)
{
    constexpr int walkers = 40;
    constexpr float minutes = 2;
    std::string waypoints, covers;
    const auto makePlace = [] {
        const int square = Rand::RandomInt(8); // Around a hole in the middle.
        // Skips cell 4, the middle of three by three: square 3 stays 3, but square 4 becomes 5,
        // where x begins at 20 and z at 10.
        const int cell = square < 4 ? square : square + 1;
        return fmt::format(R"("markUpPos": {{"x": {}, "z": {}}}, "markupYRot": {})", 10 * (cell % 3) + Rand::RandomFloat(0.5f, 9.5f),
                           10 * (cell / 3) + Rand::RandomFloat(0.5f, 9.5f), Rand::RandomInt(360));
    };
    constexpr std::array goOn{0, 2, 5, 12, 14}; // Types of waypoints that hold nobody for ever.
    for (int path = 0; path < 10; ++path) {
        waypoints += fmt::format(R"({}{{"pathID": "Way{}", "pathType": {}, "waypointList": [)", path ? "," : "", path, path % 2 ? 2 : 0);
        // The flags come out as 0, 1, 16384 or 16385, and the radius may be negative, so that the
        // crowd meets many combinations.
        for (int i = 0; i < 4; ++i)
            waypoints +=
                fmt::format(R"({}{{"markupID": "W{}{}", {}, "navigateType": {}, "value1": {}, "radius": {}, "behaviourFlags": {}}})",
                            i ? "," : "", path, i, makePlace(), goOn[Rand::RandomInt(int(goOn.size()))], Rand::RandomInt(4),
                            Rand::RandomFloat(-1, 2), Rand::RandomInt(2) + 16384 * Rand::RandomInt(2));
        waypoints += "]}";
    }
    for (int i = 0; i < 20; ++i)
        covers += fmt::format(R"({}{{"markupID": "Cover{}", {}, "coverType": {}}})", i ? "," : "", i, makePlace(), 1 + i % 2);
    Load(fmt::format(R"({{"paths": [{}], "coverpoints": [{}]}})", waypoints, covers), {"aaa", "a a", "aaa"});

    struct Walker {
        AIBrain* brain;
        // Where it last made headway, which may be up to 1.5 metres from where it is.
        Vector3 place;
        float stands = 0; ///< in seconds
    };
    std::vector<Walker> crowd;
    // Each of the ten paths gets four walkers. Every fourth walker only patrols and has no action
    // for covers. All start with z below 9, in the row that has no hole.
    for (int i = 0; i < walkers; ++i) {
        const Vector3 start{Rand::RandomFloat(0, 30), 0, Rand::RandomFloat(0, 9)};
        crowd.push_back({&MakeWalker(start, fmt::format("enemypatrol:pathName=Way{} enemypatrolpause {}", i % 10,
                                                        i % 4 ? "enemyseekcover incover:moveCoverMin=2:moveCoverMax=6" : "")),
                         start});
    }
    const std::shared_ptr<const NavigationGraph> graph = NavigationGraph::GetActive();
    for (float time = 0; time < 60 * minutes;) {
        const float frame = Rand::RandomFloat(0.005f, 0.1f);
        World::Frame(frame);
        time += frame;
        // One frame in a hundred or so alerts or calms somebody, which makes about 23 changes in
        // the two minutes.
        if (Rand::RandomInt(100) == 0)
            crowd[Rand::RandomInt(walkers)].brain->BrainStatus()->NotifyStatusChange(
                Rand::RandomInt(2) ? AIStatus::Alert : AIStatus::Passive, true);
        for (const auto& cover : scenario.coverList)
            ASSERT_LE(cover->MarkUpVal()->markupOwners.size(), 1u);
        for (Walker& walker : crowd) {
            const Vector3 place = walker.brain->GetTransform().GetPosition();
            // One check does for three numbers, as a NaN or an infinity in any of them makes the
            // sum not finite.
            ASSERT_TRUE(std::isfinite(place.x + place.y + place.z));
            ASSERT_LT(Distance(graph->FindNearest(place)->position, place), 1)
                << walker.brain->FindAction<AIAction_MoveTo>()->ActionStatus();
            const auto* inCover = walker.brain->FindAction<AIAction_InCover>();
            // The place only moves on after 1.5 metres, so shuffling on the spot is no progress,
            // while a slow walk is. Sitting in cover isn't being stuck. The null check is for the
            // walkers without that action.
            const bool goes = Distance(place, walker.place) > 1.5f || (inCover && inCover->IsInCover());
            walker.stands = goes ? 0 : walker.stands + frame;
            if (goes)
                walker.place = place;
            std::string status;
            // Gathered only when the check below is about to fail, to tell what each action was
            // doing.
            if (walker.stands >= 30)
                walker.brain->ForEachAction([&](AIAction& action) { status += action.ActionStatus() + "\n"; });
            ASSERT_LT(walker.stands, 30) << time << " " << status;
        }
    }
}

} // namespace
