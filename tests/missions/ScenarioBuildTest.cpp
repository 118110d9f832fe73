/*
 * Builds scenarios from JSON in a small level and checks the markers, the lookups by name or
 * place, and when the script's messages run. The fixture resets the world and makes a level with
 * its ScenarioManager; Load then parses a scenario and hands it to that manager, replacing the one
 * before. Script effects are observed through NotingAction, whose Take returns what was noted
 * since the last call, so a test must take the notes of one step before it goes on to the next.
 * World::Frame has to run for messages to begin and for removed markers to disappear.
 */
#include "engine/Log.h"
#include "engine/navigation/NavigationGraph.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Message.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/levelscript/messages/NotingAction.h"
#include "tests/support/ScenarioLevel.h"
#include "tests/support/TemporaryFolder.h"
#include "timeline/TimelineController.h"

namespace
{

class ScenarioBuildTest : public testing::Test
{
protected:
    ScenarioBuildTest()
    {
        // The world is shared by all tests of the program, so what an earlier one left must go
        // before the level is made.
        World::Reset();
        manager = &MakeScenarioLevel();
    }

    // Passes no navigation graph, which also takes away the active one of an earlier scenario.
    ScenarioData& Load(std::string_view json) const
    {
        const auto data = ScenarioData::Read(json, "test");
        manager->LoadScenario(data, nullptr, 0);
        return *data;
    }
    static std::size_t CountMarkers() { return World::FindAllLoaded<MarkUp>().size() - 2; } // Without the template and the receiver.

    Ref<ScenarioManager> manager;
    const LogCapture log;
};

TEST_F(ScenarioBuildTest, OfDoubledNamesTheFirstIsFound)
{
    Load(R"({
        "spawnPoints": [{"markupID": "Camp", "markUpPos": {"x": 1}}, {"markupID": "Camp"}, {"markupID": ""}],
        "spawnControllers": [{"markupID": "Waves", "spawnNodeNames": ["Camp", "Cave"], "spawnDelays": [0, 0]}, {"markupID": "Waves"}],
        "coverpoints": [{"markupID": "Rock", "startActive": false, "markupRot": {"y": 90}}],
        "messages": [{"fromMarkupName": "Camp", "toMarkupName": "nowhere", "messageParams": "ON:DEATH->TIMELINE:Fall"}]
    })");
    EXPECT_EQ(manager->spawnList.size(), 3u);
    EXPECT_EQ(manager->spawnControllerList.size(), 1u);
    // Three spawn points, one controller, one cover and one message make 6. Spawn points with a
    // doubled or empty name are kept, but the second controller named "Waves" is dropped.
    EXPECT_EQ(CountMarkers(), 6u);
    const auto camp = manager->FindSpawnByMarkupID("Camp");
    EXPECT_EQ(camp, manager->spawnList[0]);
    EXPECT_EQ(manager->FindSpawn(camp->MarkUpVal()), camp);
    EXPECT_EQ(camp->MarkUpVal()->GetTransform().GetParent()->GetName(), "Spawners");
    EXPECT_EQ(camp->MarkUpVal()->GetTransform().GetPosition(), Vector3(1, 0, 0));
    EXPECT_EQ(MarkUpManager::Instance()->FindMarkupByName("Camp"), camp->MarkUpVal());
    // "Cave" is no spawn point, just a name in the list of the controller "Waves". With the flag
    // the lookup gives "Camp"; without it, nothing.
    EXPECT_EQ(manager->FindSpawnByMarkupID("Cave", true), camp);
    EXPECT_FALSE(manager->FindSpawnByMarkupID("Cave"));

    const MarkUp* rock = manager->GetCoverByName("Rock")->MarkUpVal();
    // A marker with startActive false is built and can be found, but is switched off.
    EXPECT_FALSE(rock->GetSceneObject().IsActiveSelf());
    EXPECT_NEAR(rock->GetTransform().GetForward().x, 1, 0.001f);

    manager->ClearScenario();
    // Cleared markers are counted after a frame has passed, since that is when they are gone.
    World::Frame(0);
    EXPECT_EQ(CountMarkers(), 0u);
    EXPECT_FALSE(manager->FindSpawnByMarkupID("Camp", true));
}

TEST_F(ScenarioBuildTest, AWaypointLooksWhereItsAuthorHasTurnedIt)
{
    Load(R"({"paths": [{"pathID": "Way", "waypointList": [{"markupID": "Level", "markupYRot": 90},
                                                          {"markupID": "Steep", "markupYRot": 90, "markupRot": {"x": 30, "y": 180}}]}]})");
    const auto& way = manager->pathList.at(0)->waypointList;
    EXPECT_LT(Distance(way[0]->MarkUpVal()->GetTransform().GetForward(), Vector3::right), 0.001f);
    // markupRot wins over markupYRot when both are given. A pitch of 30 and a turn of 180 make the
    // direction (0, -0.5, -0.87); with the 90 of markupYRot, z would be 0.
    EXPECT_NEAR(way[1]->MarkUpVal()->GetTransform().GetForward().y, -0.5f, 0.001f);
    EXPECT_LT(way[1]->MarkUpVal()->GetTransform().GetForward().z, -0.8f);
}

TEST_F(ScenarioBuildTest, AnyListMayBeAbsent)
{
    for (const char* list : {"playerMarkups", "coverpoints", "paths", "spawnPoints", "messages", "interacts", "emptyMarkUps",
                             "spawnControllers", "dressings"}) {
        // Each round gives one list with a single empty record and leaves out all others, so both
        // missing lists and missing fields are covered. The outer doubled braces are fmt's
        // escapes.
        Load(fmt::format(R"({{"{}": [{{}}]}})", list));
        World::Frame(0.1f);
    }
    Load("{}");
    World::Frame(0.1f);
    // Nobody called ClearScenario: loading the empty scenario has removed the markers of the one
    // before.
    EXPECT_EQ(CountMarkers(), 0u);
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
    EXPECT_EQ(manager->GetGroupName(5), "GROUP:5");
}

TEST_F(ScenarioBuildTest, ALevelThatDoesntShowIsBuiltToo)
{
    // Objects below an inactive parent are easily missed by searches, so markers, receiver and
    // manager must be found here all the same.
    World::FindSceneObject("Level")->SetActive(false);
    Load(R"({"spawnPoints": [{"markupID": "Camp"}], "completeLevelMessageCount": 3, "groupNames": "First\r\nSecond"})");
    EXPECT_TRUE(MarkUpManager::Instance()->FindMarkupByName("Camp"));
    // The JSON has no messages, so this one was added by the manager while building.
    EXPECT_EQ(manager->messageList.size(), 1u) << "The music begins with the mission.";
    EXPECT_TRUE(manager->messageList[0]->toMarkup);
    EXPECT_EQ(World::FindAllLoaded<MessagerAction_Level>()[0]->objectiveCount, 3);
    // Names are split at the line break and counted from 0, so 1 is "Second". Negative groups have
    // fixed names.
    EXPECT_EQ(manager->GetGroupName(1), "Second");
    EXPECT_EQ(manager->GetGroupName(-1), "NonReplayOnly");
    EXPECT_EQ(ScenarioManager::Instance(), manager);
}

TEST_F(ScenarioBuildTest, TheScriptBeginsOnceInEachRound)
{
    // The notes read as receiver and number, in the order of the messages. The one in group -2
    // begins at startup too but must stay silent in both rounds.
    Load(R"({
        "emptyMarkUps": [{"markupID": "Camp"}, {"markupID": "Tent"}],
        "interacts": [{"markupID": "Gate"}],
        "messages": [
            {"fromMarkupName": "Camp", "toMarkupName": "Tent", "messageParams": "ON:STARTUP->NOTE:1"},
            {"fromMarkupName": "Camp", "toMarkupName": "Camp", "messageParams": "ON:STARTUP->NOTE:2"},
            {"fromMarkupName": "Gate", "toMarkupName": "Camp", "messageParams": "ON:OPEN->NOTE:3"},
            {"fromMarkupName": "Camp", "toMarkupName": "Tent", "group": -2, "messageParams": "ON:STARTUP->NOTE:again"}
        ]
    })");
    World::Frame(0.1f);
    EXPECT_EQ(NotingAction::Take(), "") << "Nobody plays yet.";
    for (int round = 0; round < 2; ++round) {
        manager->OnRoundStart(round);
        World::Frame(0.1f);
        // A second frame, because a startup message that repeats itself would show up here.
        World::Frame(0.1f);
        EXPECT_EQ(NotingAction::Take(), "Tent:1 Camp:2 ");
    }

    auto& timeline = SceneObject::Create("Grille").AddComponent<TimelineController>();
    manager->GetInteractByName("Gate")->timeline = &timeline;
    // The manager finds the interact that owns this timeline, here "Gate", and sends OPEN in its
    // name, which sets off the third message.
    manager->FireOffMessageFromTimeline(timeline, "OPEN");
    EXPECT_EQ(NotingAction::Take(), "Camp:3 ");
}

TEST_F(ScenarioBuildTest, NothingBeginsInAMissionThatTheServerRefuses)
{
    const TemporaryPackageFolder package;
    const auto script = std::make_shared<MissionScript>();
    const auto session = std::make_shared<GameSession>(MadeUpMission(script));
    // Starts the same session again and steps the world for up to 100 frames until the attempt is
    // over. One more frame gives startup messages their chance to run before the notes are taken.
    const auto tryToStart = [&](bool refuses) {
        script->refusesStart = refuses;
        GameSessionController::SetNextSession(session);
        const auto start = GameSessionController::ProcessPendingSession(nullptr);
        for (int frame = 0; frame < 100 && start->KeepWaiting(); ++frame)
            World::Frame(0.1f);
        World::Frame(0.1f);
        // Compared with refuses both ways, so an accepted start must also clear the failure of the
        // refused one before it.
        EXPECT_EQ(session->Fail(), refuses);
        return NotingAction::Take();
    };
    tryToStart(true);
    Load(R"({
        "emptyMarkUps": [{"markupID": "Camp"}],
        "messages": [{"fromMarkupName": "Camp", "toMarkupName": "Camp", "messageParams": "ON:STARTUP->NOTE:1"}]
    })");
    EXPECT_EQ(tryToStart(true), "");
    EXPECT_EQ(tryToStart(false), "Camp:1 ");
    GameSessionController::ReleaseSession(false);
    // The release takes several frames; they are run here so that it doesn't reach into the next
    // test.
    for (int frame = 0; frame < 100 && session->KeepWaiting(); ++frame)
        World::Frame(0.1f);
}

TEST_F(ScenarioBuildTest, FindsPathsByNameAndPlace)
{
    Load(R"({"paths": [
        {"pathID": "Trail North", "markUpPos": {"x": 5}, "waypointList": [{"markupID": "1"}]},
        {"pathID": "Trail", "markUpPos": {"x": -5}, "pathType": 5, "waypointList": [{"markupID": "2"}, {"markupID": "3", "markUpPos": {"x": 9}}]}
    ]})");
    // A whole name goes before a part: "Trail North" comes first in the list and contains "Trail"
    // too. For "rail", which is nobody's whole name, the first path containing it is taken.
    EXPECT_EQ(manager->GetPathByName("Trail", true), manager->pathList[1]);
    EXPECT_EQ(manager->GetPathByName("rail", true), manager->pathList[0]);
    EXPECT_FALSE(manager->GetPathByName("rail", false));
    // From x = 1 it is 4 to the place of the first path and 6 to that of the second.
    EXPECT_EQ(manager->FindNearestWaypointPath({1, 0, 0}), manager->pathList[0]);
    EXPECT_TRUE(manager->pathList[1]->splinePath);
    const auto third = manager->pathList[1]->waypointList[1];
    EXPECT_EQ(manager->FindWayPoint(third->MarkUpVal()), third);
    EXPECT_EQ(manager->FindPathContainingWayPoint(third->MarkUpVal()), manager->pathList[1]);
    EXPECT_FALSE(manager->FindPathContainingWayPoint(nullptr));
}

TEST_F(ScenarioBuildTest, FindsCoverByPartsOfItsName)
{
    Load(R"({"coverpoints": [{"markupID": "Rock1"}, {"markupID": "Rock12"}, {"markupID": "Tree"}]})");
    const auto count = [this](const char* name, bool wildcard, int length) {
        return manager->GetMarkupByName(name, wildcard, length).size();
    };
    // "Rock12" contains "Rock1" as well but has 6 letters, not 3, so just the exact match is left.
    EXPECT_EQ(count("Rock1", true, 3), 1u) << "The whole name needs no length.";
    EXPECT_EQ(count("Rock", true, 0), 2u);
    // A length of 0 accepts names of any length; 6 leaves "Rock12" alone.
    EXPECT_EQ(count("Rock", true, 6), 1u);
    EXPECT_EQ(count("Rock", false, 0), 0u);
    // An empty name is part of every name, yet finds nothing.
    EXPECT_EQ(count("", true, 0), 0u);
}

TEST_F(ScenarioBuildTest, TheGroundOfTheLevelBeforeGoes)
{
    NavigationData ground{{{0, 0, 0}, {0, 0, 9}, {9, 0, 0}}, {{0, 1, 2}}};
    const auto graph = std::make_shared<const NavigationGraph>(ground);
    // One triangle is enough, as the test compares which graph is active and doesn't search for
    // ways on it.
    manager->LoadScenario(std::make_shared<ScenarioData>(), graph, 0);
    EXPECT_EQ(NavigationGraph::GetActive(), graph);
    Load("{}");
    EXPECT_FALSE(NavigationGraph::GetActive());
}

} // namespace
