// What bosses do: they summon missiles, and vanish to come back elsewhere.
#include "ai/bosses/AIAction_BasicCharge.h"
#include "ai/bosses/AIAction_Summon.h"
#include "ai/bosses/AIAction_Teleport.h"
#include "ai/brain/BehaviourText.h"
#include "ai/movement/AIAction_Patrol.h"
#include "content/GameAssetManager.h"
#include "data/DataTable.h"
#include "tests/ai/movement/WalkingTest.h"
#include "tests/support/ArrivalAction.h"
#include "tests/world/characters/SampleFigures.h"
#include "timeline/TimelineController.h"
#include "world/weapons/HitInfo.h"

namespace
{

// Runs whole frames until at least that time has passed, so it may overshoot by part of a frame.
// Pass(1 / 60.f) is exactly one frame, which the loops below rely on to look at the world between
// frames.
void Pass(float seconds, float frame = 1 / 60.f)
{
    for (float time = 0; time < seconds; time += frame)
        World::Frame(frame);
}

class ChargeTest : public BrainTest
{
protected:
    static AIBrain& MakeVictim()
    {
        AIBrain& victim = MakeBrain("addcomponent_charcontroller sethealth hit", SceneObject::Create("victim"));
        victim.GetTransform().SetPosition({0, 0, 10});
        victim.PostCharacterSetup();
        return victim;
    }
    // The default argument is evaluated at each call, so each missile gets a figure of its own.
    // The charge must know its target before PostCharacterSetup, because a missile that launches
    // by itself starts from there.
    static AIBrain& MakeMissile(AIBrain& victim, std::string_view actions, SceneObject& figure = SceneObject::Create("missile"))
    {
        AIBrain& missile = MakeBrain(fmt::format("addcomponent_charcontroller brain:hasPathBrain=false sethealth {}", actions), figure);
        auto& charge = GetCharge(missile);
        charge.targetChar = victim.OwnerChar();
        charge.SetTargetTransform(&victim.GetTransform());
        missile.PostCharacterSetup();
        return missile;
    }
    // Searches by kind, so it also finds actions derived from the basic charge.
    static AIAction_BasicCharge& GetCharge(AIBrain& missile) { return *missile.FindActionOfKind<AIAction_BasicCharge>(); }
};

} // namespace

TEST_F(ChargeTest, WaitsForItsLaunchThenHitsItsTargetAndEnds)
{
    // The missile must end with its impact whether it has a destructible body, takes hits like a
    // man or has nothing of the sort.
    for (const char* body : {"destructible:healthOverride=10", "hit", ""}) {
        for (const bool hasTimeline : {false, true}) { // Which lacks the range of the impact.
            SCOPED_TRACE(fmt::format("{} {}", body, hasTimeline));
            World::Reset();
            AIBrain& victim = MakeVictim();
            SceneObject& figure = SceneObject::Create("missile");
            if (hasTimeline)
                figure.AddComponent<TimelineController>();
            // Held by Ref, because the missile may be destroyed by its own impact; the Ref then
            // tests as null, where a plain reference would dangle.
            const Ref<AIBrain> missile =
                &MakeMissile(victim, fmt::format("{} basiccharge:speed=10:acceleration=50:overrideDamage=30", body), figure);
            // Without a launch it waits for as long as it takes.
            Pass(5);
            EXPECT_EQ(missile->GetTransform().GetPosition(), Vector3::zero);
            // The delay is still running after 0.45 seconds. After 0.95 it is on its way but
            // hasn't arrived, and after 1.95 it must have struck.
            GetCharge(*missile).Launch(0.5f);
            Pass(0.45f);
            EXPECT_EQ(missile->GetTransform().GetPosition(), Vector3::zero);
            Pass(0.5f);
            EXPECT_GT(missile->GetTransform().GetPosition().z, 1);
            EXPECT_EQ(victim.GetHealth(), 100);
            Pass(1);
            // The damage is that of overrideDamage, 100 less 30.
            EXPECT_EQ(victim.GetHealth(), 70);
            EXPECT_TRUE(!missile || missile->IsDead());
        }
    }
}

TEST_F(ChargeTest, ItsExplosionHurtsTheTargetOnce)
{
    AIBrain& victim = MakeVictim();
    // With a destructible body and no manual check of the hit, both the impact and the explosion
    // could hurt the target. A health of 70 proves that it paid once.
    const Ref<AIBrain> missile =
        &MakeMissile(victim, "destructible:healthOverride=10 basiccharge:speed=10:acceleration=50:overrideDamage=30:manualHitCheck=false");
    GetCharge(*missile).Launch(0);
    Pass(3);
    EXPECT_EQ(victim.GetHealth(), 70);
    EXPECT_TRUE(!missile || missile->IsDead());
}

TEST_F(ChargeTest, EndsBehindATargetThatHasSteppedAside)
{
    AIBrain& victim = MakeVictim();
    // Nobody calls Launch here: with simultaneousCharge=false the missile sets off by itself once
    // its charge-up of at most 1.25 seconds is over.
    const Ref<AIBrain> missile =
        &MakeMissile(victim, "hit basiccharge:speed=10:acceleration=50:simultaneousCharge=false:chargeUpTimeMax=1.25");
    Pass(1.5f);
    // Two metres to the side in 40 frames, a small step at a time as a walking man would do it.
    for (int step = 1; step <= 40; ++step) {
        victim.GetTransform().SetPosition({0.05f * static_cast<float>(step), 0, 10});
        Pass(1 / 60.f);
    }
    Vector3 place;
    // The place is noted before each frame, because the missile may be gone after it. The loop
    // ends with its death and gives up after 100 frames.
    for (int i = 0; i < 100 && missile && !missile->IsDead(); ++i) {
        place = missile->GetTransform().GetPosition();
        Pass(1 / 60.f);
    }
    // It flew straight on, with x still 0, and ended about level with the target instead of
    // turning after him or flying away for good.
    EXPECT_NEAR(place.z, 10, 0.4f);
    EXPECT_EQ(place.x, 0);
}

TEST_F(ChargeTest, FliesOnWhileItsTargetMovesAwayFromIt)
{
    // One steps back from 10 to 12.4 metres. The other runs at 12 metres a second, faster than the
    // missile's speed of 10, so it can only be caught because the missile goes on accelerating.
    // Neither retreat may be mistaken for having flown past the target.
    for (const float lasts : {0.2f, 5.f}) { // In seconds: who steps back as it sets off, and who runs ahead of it.
        SCOPED_TRACE(lasts);
        World::Reset();
        AIBrain& victim = MakeVictim();
        const Ref<AIBrain> missile = &MakeMissile(victim, "hit basiccharge:speed=10:acceleration=5:overrideDamage=30");
        GetCharge(*missile).Launch(0);
        for (float time = 0; time < 5; time += 1 / 60.f) {
            victim.GetTransform().SetPosition({0, 0, 10 + 12 * std::min(time, lasts)});
            Pass(1 / 60.f);
            // The missile needs longer than a second for either of them, so an earlier wound would
            // mean that it struck from afar.
            if (time < 1)
                EXPECT_EQ(victim.GetHealth(), 100) << time;
        }
        EXPECT_EQ(victim.GetHealth(), 70);
        EXPECT_TRUE(!missile || missile->IsDead());
    }
}

// ---- Teleports

namespace
{

class TeleportTest : public WalkingTest
{
protected:
    /// Where it is after so many seconds.
    static Vector3 GetPlace(const AIBrain& brain, float seconds = 0)
    {
        // The world runs first and the place is read afterwards, so successive calls add up:
        // asking for 8 seconds and then for 12 looks at the twentieth.
        Run(seconds);
        return brain.GetTransform().GetPosition();
    }
};

// Two paths: the one he starts on, with a single waypoint, and another with two, whose full ID is
// longer than the name the tests ask for.
constexpr const char* paths = R"({"paths": [
    {"pathID": "Way", "pathType": 3, "waypointList": [{"markupID": "A", "markUpPos": {"x": 5, "z": 5}, "navigateType": 6}]},
    {"pathID": "Roof 1", "pathType": 3, "waypointList": [
        {"markupID": "B", "markUpPos": {"x": 15, "z": 5}, "navigateType": 6},
        {"markupID": "C", "markUpPos": {"x": 25, "z": 15}, "navigateType": 6}]}]})";

} // namespace

TEST_F(TeleportTest, VanishesAndComesBackAtTheWaypoint)
{
    Load(paths);
    AIBrain& boss = MakeWalker({5, 0, 5}, "enemypatrol:pathName=Way enemypatrolpause teleport testarrivals");
    Run(1);
    auto& teleport = *boss.FindAction<AIAction_Teleport>();
    const WayPointPath* way = boss.FindAction<AIAction_Patrol>()->GetPath();
    // The numbers are the first and last index to choose from. Refused are a path that doesn't
    // exist, the very waypoint he stands at, indices beyond the two that the roof has, and index 1
    // of his own path, which has one waypoint.
    const struct {
        const char* path;
        int first, last;
        bool isThere;
    } choices[] = {{"Cellar", 0, 0, false}, {"Way", 0, 0, false}, {"Roof", 2, 5, false}, {"", 1, 1, false}, {"Roof", 1, 0, true}};
    // The accepted row has to stay last: its choice, waypoint C, is where BeginTeleport takes him
    // below.
    for (const auto& [path, first, last, isThere] : choices)
        EXPECT_EQ(teleport.CalculateTeleportPathNode(path, first, last, way, false), isThere) << path << first;

    // Keeps him away once he has vanished, until the flag is cleared.
    teleport.haltTeleportIn = true;
    teleport.BeginTeleport();
    // After 1.9 seconds he is fading but can still be hit; after 4.8 he hasn't moved yet but can't
    // be hit any more; after 13.8 he is at his goal, unseen.
    EXPECT_LT(Distance(GetPlace(boss, 1.9f), {5, 0, 5}), 0.1f);
    EXPECT_TRUE(teleport.IsTeleportPhaseHittable());
    EXPECT_LT(Distance(GetPlace(boss, 2.9f), {5, 0, 5}), 0.1f);
    EXPECT_FALSE(teleport.IsTeleportPhaseHittable());
    EXPECT_LT(Distance(GetPlace(boss, 9), {25, 0, 15}), 0.1f);
    EXPECT_EQ(teleport.GetTeleportPhase(), AIAction_Teleport::TeleportPhase::moving) << "It is to stay away.";
    teleport.haltTeleportIn = false;
    // Once released he begins to appear within 2.2 seconds, and two more complete it.
    Run(2.2f);
    EXPECT_EQ(teleport.GetTeleportPhase(), AIAction_Teleport::TeleportPhase::transitionIn);
    Run(2);
    EXPECT_FALSE(teleport.IsTeleporting());
    EXPECT_TRUE(teleport.IsTeleportPhaseHittable());
    EXPECT_LT(Distance(GetPlace(boss, 5), {25, 0, 15}), 0.1f);
    // He arrived at A at the start and at C by teleport; B, on the same path as C, is passed over.
    EXPECT_EQ(boss.FindAction<ArrivalAction>()->arrivals, "AC");
}

TEST_F(TeleportTest, ObeysTheScriptOfItsGoalOnceItIsBack)
{
    // The script at A sends him to the roof, and the one at B summons, waits until DONE is
    // reported and sends him back. Both ask for indices 0 to 0, so C is not a choice.
    Load(R"({"paths": [
        {"pathID": "Way", "pathType": 3, "waypointList": [{"markupID": "A", "markUpPos": {"x": 5, "z": 5}, "navigateType": 6,
            "behaviourFlags": 65537, "wpScript": "..bosstwin\n..teleport(Roof,0,0)\nWAIT"}]},
        {"pathID": "Roof", "pathType": 3, "waypointList": [{"markupID": "B", "markUpPos": {"x": 15, "z": 5}, "navigateType": 6,
            "behaviourFlags": 65537, "wpScript": "..bosstwin\n..summon()->DONE\nWAIT\n..teleport(Way,0,0)\nWAIT"},
            {"markupID": "C", "markUpPos": {"x": 25, "z": 5}}]}]})");
    AIBrain& boss = MakeWalker({5, 0, 5}, "enemypatrol:pathName=Way enemypatrolpause teleport summon:initialSummonDelay=12 bosstwin");
    const auto& summon = *boss.FindAction<AIAction_Summon>();
    // The three looks are at 8, 20 and 29 seconds. At the first he is at B, but his summoning must
    // not have begun; at the second it is under way; at the third it has ended and the script has
    // taken him home.
    EXPECT_LT(Distance(GetPlace(boss, 8), {15, 0, 5}), 0.1f);
    EXPECT_EQ(summon.GetSummonState(), AIAction_Summon::SummonState::None) << "Nobody sees him.";
    EXPECT_LT(Distance(GetPlace(boss, 12), {15, 0, 5}), 0.1f);
    EXPECT_EQ(summon.GetSummonState(), AIAction_Summon::SummonState::Summoning);
    EXPECT_LT(Distance(GetPlace(boss, 9), {5, 0, 5}), 0.1f);
}

TEST_F(TeleportTest, WaitsAtItsGoalAndGoesOn)
{
    // With 3 seconds the wait is shorter than his absence, with 6 it is longer. In both cases he
    // has to be at B when he reappears and walk on only then.
    for (const int wait : {3, 6}) { // Seconds, of which it is away for four.
        SCOPED_TRACE(wait);
        // The text goes through fmt::format, so braces that belong to the JSON are doubled and the
        // single pair takes the wait.
        Load(fmt::format(R"({{"paths": [
            {{"pathID": "Way", "pathType": 3, "waypointList": [{{"markupID": "A", "markUpPos": {{"x": 5, "z": 5}}, "navigateType": 6,
                "behaviourFlags": 65537, "wpScript": "..bosstwin\n..teleport(Roof,0,0)\nWAIT"}}]}},
            {{"pathID": "Roof", "pathType": 3, "waypointList": [
                {{"markupID": "B", "markUpPos": {{"x": 15, "z": 5}}, "navigateType": 12, "value1": {}}},
                {{"markupID": "C", "markUpPos": {{"x": 25, "z": 5}}, "navigateType": 6}}]}}]}})",
                         wait));
        AIBrain& boss = MakeWalker({5, 0, 5}, "enemypatrol:pathName=Way enemypatrolpause teleport bosstwin");
        EXPECT_LT(Distance(GetPlace(boss, 8.5f), {15, 0, 5}), 0.1f) << "It doesn't walk unseen.";
        EXPECT_LT(Distance(GetPlace(boss, 20), {25, 0, 5}), 0.5f);
        // The next round loads the paths anew and makes another boss, so this one mustn't go on
        // walking.
        World::DestroyImmediate(&boss.GetSceneObject());
    }
}

TEST_F(TeleportTest, GlidesOnFromWaypointsThatSaySo)
{
    Load(R"({"paths": [{"pathID": "Way", "pathType": 0, "waypointList": [
        {"markupID": "A", "markUpPos": {"x": 5, "z": 5}, "navigateType": 5}, {"markupID": "B", "markUpPos": {"x": 25, "z": 5}},
        {"markupID": "C", "markUpPos": {"x": 25, "z": 15}, "navigateType": 5},
        {"markupID": "D", "markUpPos": {"x": 5, "z": 15}, "navigateType": 5}]}]})");
    AIBrain& boss = MakeWalker({5, 0, 5}, "enemypatrol:pathName=Way enemypatrolpause phase teleport bosstwin testarrivals");
    // He glides from A to B, which has no navigateType of its own, and must then move on to C.
    // Both B and C have x = 25 while A and D have 5, so an x above 20 four seconds later rules out
    // a return.
    EXPECT_LT(Distance(GetPlace(boss, 5), {25, 0, 5}), 0.1f);
    EXPECT_GT(GetPlace(boss, 4).x, 20) << "He doesn't go back.";
    Run(30);
    // After D the path starts again with A. Only the beginning is compared, because the number of
    // rounds in 39 seconds doesn't matter.
    EXPECT_EQ(boss.FindAction<ArrivalAction>()->arrivals.substr(0, 6), "ABCDAB");
}

TEST_F(TeleportTest, GoesToEachWaypointOfItsPathOnce)
{
    Load(R"({"paths": [{"pathID": "Way", "pathType": 8, "waypointList": [
        {"markupID": "A", "markUpPos": {"x": 5, "z": 5}}, {"markupID": "B", "markUpPos": {"x": 15, "z": 5}},
        {"markupID": "C", "markUpPos": {"x": 25, "z": 5}}, {"markupID": "D", "markUpPos": {"x": 25, "z": 15}}]}]})");
    // The short delays let him visit all four waypoints within the ten seconds that are watched.
    AIBrain& ghost = MakeWalker({5, 0, 5}, "enemypatrol:pathName=Way enemypatrolpause teleportweb:startWithTeleportIn=true:fadeInDelay=0.2:"
                                           "transitionOutDelay=0.2:transitionOutDuration=0.2:moveDelay=0.2");
    std::vector<Vector3> places;
    // Looks ten times a second and notes a place only if it is more than a metre from the last.
    // The waypoints are at least 10 metres apart, so walking between them would leave many places
    // instead of four. The check for an empty list has to come before places.back().
    for (int i = 0; i < 100; ++i)
        if (const Vector3 place = GetPlace(ghost, 0.1f); places.empty() || Distance(place, places.back()) > 1)
            places.push_back(place);
    EXPECT_EQ(places.size(), 4u);
    // Compares all pairs, not just neighbours, so coming back to an earlier waypoint would show.
    for (std::size_t i = 0; i < places.size(); ++i)
        for (std::size_t j = 0; j < i; ++j)
            EXPECT_GT(Distance(places[i], places[j]), 1);
}

TEST_F(TeleportTest, GlidesExactlyToItsGoalInFramesOfAnyLength)
{
    // The goal is 5 metres away, half a second at a speed of 10. A frame of 0.3 seconds covers 3
    // metres, so the second one would overshoot by a metre unless the last step is cut to what is
    // left.
    for (const float frame : {0.01f, 0.07f, 0.3f}) {
        AIBrain& boss =
            MakeBrain("addcomponent_charcontroller sethealth phase:transitionOutDuration=0:phaseSpeed=10", SceneObject::Create("boss"));
        boss.PostCharacterSetup();
        boss.FindAction<AIAction_Phase>()->ActivatePhaseToLocation({0, 3, 4});
        Pass(0.3f, frame);
        EXPECT_LT(Length(boss.GetTransform().GetPosition()), 4.9f) << frame;
        Pass(1.2f, frame);
        // Compared without tolerance: he has to end on the goal itself and not merely near it.
        EXPECT_EQ(boss.GetTransform().GetPosition(), Vector3(0, 3, 4)) << frame;
    }
}

// ---- Summoning

namespace
{

class SummonTest : public testing::Test
{
protected:
    SummonTest() : scenario(MakeScenarioLevel())
    {
        // The counter is static and keeps its value from the test before.
        completed = 0;
        AIBehaviourData::presets.Set({{"missile", "addcomponent_charcontroller brain:hasPathBrain=false sethealth "
                                                  "destructible:healthOverride=10 curvedcharge:speed=9:acceleration=8:curveOffset=1"}});
        // Awaits all looks a missile may have, because the spawner chooses among them; one that
        // still had to load would come late and upset the counts.
        for (const std::string& look : EnemyManager::Instance()->AllEnemyAssets("missile", 1, ""))
            SampleFigures::Await(
                *GameAssetManager::Instance()->GetAssetFactory(look, GameAssetManager::assetContextGameSessionAll)->Load());
    }

    /// So many spawn points for missiles. Whoever they fly at stands ten metres before the boss.
    AIAction_Summon& MakeBoss(int spawnPoints, std::string_view summon)
    {
        std::string spawns;
        // Each entry ends with a comma, which the point named Other after the list needs, so the
        // JSON stays valid even with no missile points at all. Other doesn't begin with Air and so
        // is no place for a missile.
        for (int i = 0; i < spawnPoints; ++i)
            spawns += fmt::format(R"({{"markupID": "Air {}", "spawnType": 1, "spawnDeckID": "deckSetStage", "spawnCardID": "missile",
                "aiPreset": "missile", "aiOverride": "+curvedcharge:targetName=Goal", "autoSpawn": false}},)",
                                  i);
        scenario.LoadScenario(ScenarioData::Read(fmt::format(R"({{"spawnPoints": [{}{{"markupID": "Other", "autoSpawn": false}}],
            "emptyMarkUps": [{{"markupID": "Goal", "markUpPos": {{"z": 10}}}}]}})",
                                                             spawns),
                                                 "test"),
                              nullptr, 0);
        World::Frame(0.01f);
        SceneObject& figure = SceneObject::Create("boss");
        // Its name begins with the summonPosPrefix of the text below, which gives the missiles a
        // place above the boss. It has to exist before the brain is made.
        SceneObject::Create("air_a", &figure.GetTransform()).GetTransform().SetLocalPosition({0, 2, 0});
        // Equal bounds for summonDelay fix the pause at 0.2 seconds, which the tests that count
        // missiles after half a second rely on. The caller's text comes last and may add to it.
        AIBrain& boss = *AIBrainManager::Instance()->CreateBrain(
            nullptr, figure,
            fmt::format("PRESET: addcomponent_charcontroller sethealth summon:summonSpawnName=Air:summonPosPrefix=air:summonDelayMin=0.2:"
                        "summonDelayMax=0.2:{}",
                        summon));
        boss.PostCharacterSetup();
        auto& action = *boss.FindAction<AIAction_Summon>();
        // DONE is reported when a summons has ended. The plus turns the lambda into a plain
        // function pointer, so it can't capture anything, and the counter has to be static.
        action.RegisterNodeScriptCallback(Bind(+[](std::string_view) { ++completed; }), "DONE");
        return action;
    }
    int CountMissiles() const
    {
        // Counts spawn points with somebody alive, which is the number of missiles as long as each
        // point has one at a time.
        return static_cast<int>(
            std::ranges::count_if(scenario.spawnList, [](const auto& spawn) { return spawn->NumberActiveBrains() > 0; }));
    }

    static inline int completed = 0; ///< summons
    const SampleFigures figures;
    ScenarioManager& scenario;
    const LogCapture log;
};

} // namespace

TEST_F(SummonTest, LaunchesThoseThatAreThereAndEndsOnceTheyAreGone)
{
    // The parameters of the command overrule the text: a count of 1 becomes 2. Five missiles from
    // two places come down to two. With no place at all there is an error, but the summons still
    // ends, or a script that waits for it would hang. Sequential launches send three through a
    // single place, one at a time.
    const struct {
        const char* what;
        int spawnPoints;
        const char* summon;
        const char* parameters;
        int together; ///< most missiles at a time
        int errors;
    } cases[] = {
        {"all at once", 4, "summonCount=3", "", 3, 0},
        {"the script's count", 4, "summonCount=1", "2,0.1,0.1,0.5", 2, 0},
        {"too few places to come from", 2, "summonCount=5", "", 2, 0},
        {"nowhere to come from", 0, "summonCount=2", "", 0, 1},
        {"one after the other", 1, "launchType=Sequential", "3", 1, 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        completed = 0;
        // The log goes on through all the cases, so only the errors added since this point are
        // counted.
        const int errors = log.Count(LogLevel::Error);
        AIAction_Summon& summon = MakeBoss(each.spawnPoints, each.summon);
        summon.ActivateSummon(each.parameters);
        int together = 0;
        // At most 30 seconds. It stops once the end is reported, and the most missiles seen at one
        // look are kept.
        for (int i = 0; i < 300 && completed == 0; ++i) {
            Pass(0.1f);
            together = std::max(together, CountMissiles());
        }
        EXPECT_EQ(together, each.together);
        EXPECT_EQ(completed, 1);
        EXPECT_EQ(summon.GetSummonState(), AIAction_Summon::SummonState::None);
        EXPECT_EQ(log.Count(LogLevel::Error) - errors, each.errors);
        World::DestroyImmediate(&summon.OwnerBrain().GetSceneObject());
    }
}

TEST_F(SummonTest, AnotherCountMeanwhileDoesntKeepThemFromFlying)
{
    AIAction_Summon& summon = MakeBoss(4, "summonCount=4");
    summon.ActivateSummon("");
    Pass(0.5f);
    // With 0.2 seconds between them, two of the four have come after half a second.
    EXPECT_EQ(CountMissiles(), 2);
    // Lowers the count to 1 while two are already waiting. Those two still have to be launched and
    // end, and the summons must be reported once, not twice.
    summon.ActivateSummon("1");
    Pass(12);
    EXPECT_EQ(CountMissiles(), 0);
    EXPECT_EQ(completed, 1);
}

TEST_F(SummonTest, ThoseThatWaitEndWithTheirBoss)
{
    // Death, immediate destruction and removal together with the body; missiles that haven't been
    // launched depend on the boss in all three.
    void (*const ends[])(AIBrain& boss) = {[](AIBrain& boss) { boss.SetHealth(0); }, [](AIBrain& boss) { boss.InstantDestroy(); },
                                           [](AIBrain& boss) { boss.RemoveBrainAndRagdoll(); }};
    for (const auto end : ends) {
        AIAction_Summon& summon = MakeBoss(4, "summonCount=4");
        summon.ActivateSummon("");
        Pass(0.5f);
        EXPECT_EQ(CountMissiles(), 2);
        end(summon.OwnerBrain());
        // Long enough for the two outstanding missiles to have come as well, if the summons had
        // gone on without him.
        Pass(10);
        EXPECT_EQ(CountMissiles(), 0);
    }
}

// ---- Commands

TEST(BossTwinTest, ObeysWhatItUnderstands)
{
    // There is no fixture here to clear the world of what earlier tests left.
    World::Reset();
    SceneObject& figure = SceneObject::Create("boss");
    AIBrain& boss = *AIBrainManager::Instance()->CreateBrain(
        nullptr, figure, "PRESET: addcomponent_charcontroller sethealth enemypatrol enemypatrolpause summon summon2 teleport bosstwin");
    boss.PostCharacterSetup();
    const auto& summon = *boss.FindAction<AIAction_Summon>();
    const auto& summon2 = *boss.FindAction<AIAction_Summon2>();
    const auto& teleport = *boss.FindAction<AIAction_Teleport>();
    // Hands the command straight to the action, as a waypoint's script would, so no path or
    // walking is needed.
    const auto tell = [&boss](std::string_view command) { boss.FindAIAction("bosstwin")->ProcessActionString(command, ""); };

    // Ignored without any effect: nothing at all, a name without parentheses, an unknown name,
    // unbalanced parentheses and too few arguments.
    for (const char* command : {"", "summon", "dance(2)", "summon(2(3)", "teleport(Roof,0)"})
        tell(command);
    // Three arguments are the right number, so the command is accepted and its indices are read as
    // numbers; a word in their place throws.
    EXPECT_THROW(tell("teleport(Roof,first,0)"), std::invalid_argument);
    EXPECT_EQ(summon.GetSummonState(), AIAction_Summon::SummonState::None);
    EXPECT_FALSE(teleport.IsTeleporting());

    tell("summon()->DONE");
    EXPECT_EQ(summon.GetSummonState(), AIAction_Summon::SummonState::Summoning);
    // Without a count of its own the command takes one from 3 to 5.
    EXPECT_TRUE(summon.summonCount >= 3 && summon.summonCount <= 5) << summon.summonCount;
    // A count given while he is already summoning takes effect at once.
    tell("summon(2,0.5)");
    EXPECT_EQ(summon.summonCount, 2);
    // The second summons is an action with its own count and launches one after the other, so the
    // first one's count of 2 isn't touched.
    tell("summon2(4)");
    EXPECT_EQ(summon2.summonCount, 4);
    EXPECT_EQ(summon2.launchType, AIAction_Summon::LaunchType::Sequential);
    // Leaves him away on purpose by setting haltTeleportIn; only teleportin() brings him back, and
    // it goes straight to the phase of appearing.
    tell("teleportout(Roof,0,0)");
    EXPECT_TRUE(teleport.IsTeleporting() && teleport.haltTeleportIn);
    tell("teleportin()");
    EXPECT_EQ(teleport.GetTeleportPhase(), AIAction_Teleport::TeleportPhase::transitionIn);
}
