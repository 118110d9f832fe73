/*
 * Drives sessions through their whole life: loading, start, play, end, release, suspension and
 * replay. A mission made of a shared script notes each request and callback in one string of
 * steps, and a probe among the session listeners adds the events to the same string, so a single
 * comparison shows the order of both. Sessions are started through GameSessionController, and the
 * tests run world frames until the wait handles are done. The script also says which step fails.
 */
#include "flow/sessions/GameSession.h"

#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "core/SceneManager.h"
#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "flow/level/LevelController.h"
#include "flow/sessions/GameSessionController.h"
#include "player/ErrorManager.h"
#include "sceneio/scenes/SceneCollection.h"
#include "tests/flow/sessions/MadeUpMission.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

/// Notes in the mission's script what becomes of sessions.
class SessionProbe final : public MonoSingletonAuto<SessionProbe>, public IGameSession
{
    REFLECTED_OBJECT(SessionProbe)

public:
    // The listeners must hear of the start before the mission is marked as started. If the mark
    // came first, "too late" would appear among the steps and fail the comparisons.
    void OnMissionStart(SessionMission& mission) override { Note(mission.missionStarted ? "too late, " : "MissionStart, "); }
    void OnMissionEnd(SessionMission& /*mission*/) override { Note("MissionEnd, "); }
    void OnSessionStart(GameSession& /*session*/) override { Note("SessionStart, "); }
    void OnSessionReleaseBegin(GameSession& /*session*/) override { Note("ReleaseBegin, "); }
    void OnSessionReleaseEnd(GameSession& /*session*/) override { Note("ReleaseEnd, "); }

    // Must be set before any session event arrives, since Note uses it without a check. The
    // fixture does so in its constructor.
    TRANSIENT std::shared_ptr<MissionScript> script;

private:
    void Note(const char* event) const { script->steps += event; }
};

/// A listener that the others must not suffer from.
class FaultyListener final : public MonoSingletonAuto<FaultyListener>, public IGameSession
{
    REFLECTED_OBJECT(FaultyListener)

public:
    // Gives it a weight of its own among the session listeners; under other keys it weighs 0.
    int SortWeight(std::string_view key) const override { return key == "IGameSession" ? 1 : 0; }
    // The exception must end up in the log, while the probe still notes MissionStart and the
    // session still starts.
    void OnMissionStart(SessionMission& /*mission*/) override { throw std::runtime_error("a fault"); }
};

} // namespace

DESCRIBE(SessionProbe, MonoSingletonAuto<SessionProbe>, IGameSession){};
DESCRIBE(FaultyListener, MonoSingletonAuto<FaultyListener>, IGameSession){};

namespace
{

class GameSessionTest : public testing::Test
{
protected:
    GameSessionTest()
    {
        World::Reset();
        Scene::Provide("Island", Bind([] { return std::vector{&SceneObject::CreateTemplate("Beach")}; }));
        // Has to be in the cache before the level data is loaded below. It ties the group "island"
        // to the scene that was provided above as "Island".
        Files::ReplaceInCache(package.path / "data/SceneAssets.JSON", R"([{"groupID": "island", "assetPaths": ["scenes/Island.json"]}])");
        const auto provider = PackageFileProvider::Create("");
        LevelData::Instance()->LoadData(*provider);
        // The data is complete only when the provider's handle is done, so frames run until then.
        WaitFor(*provider->Finalize());
        // The probe and the missions write into the same script, which puts their steps in one
        // order.
        SessionProbe::Instance()->script = script;
        script->level = "island";
    }

    static void WaitFor(const WaitHandle& handle)
    {
        // Gives up after a hundred frames, so that a handle that never finishes fails the test
        // instead of blocking it.
        for (int frame = 0; frame < 100 && handle.KeepWaiting(); ++frame)
            World::Frame(0.1f);
        EXPECT_FALSE(handle.KeepWaiting());
    }
    // Returns when the pending session has been processed, whether it succeeded or not; tests look
    // at Error and Fail themselves.
    static void Start(const std::shared_ptr<GameSession>& session)
    {
        GameSessionController::SetNextSession(session);
        WaitFor(*GameSessionController::ProcessPendingSession(nullptr));
    }
    // Every call makes a new mission, but all of them share the fixture's script.
    std::shared_ptr<GameSession> MakeMission() const { return std::make_shared<GameSession>(MadeUpMission(script)); }
    // Empties the steps as it reads them, so the next comparison sees just what came since.
    std::string TakeSteps() const { return std::exchange(script->steps, ""); }
    static bool IsLevelShown() { return World::FindSceneObject("Beach"); }

    const TemporaryPackageFolder package;
    const std::shared_ptr<MissionScript> script = std::make_shared<MissionScript>();
    const LogCapture log;
};

TEST_F(GameSessionTest, WithoutALevelItIsReadyAtOnceAndCanBeReleased)
{
    // A session with neither level nor mission: it has nothing to load and tells its listeners of
    // no MissionStart.
    const auto session = std::make_shared<GameSession>("");
    Start(session);
    EXPECT_EQ(GameSessionController::ActiveSession(), session);
    EXPECT_FALSE(session->Error() || session->Fail());
    GameSessionController::ReleaseSession(true);
    EXPECT_EQ(GameSessionController::ActiveSession(), nullptr);
    // A session is itself a wait handle; here it is waited for until its release is over.
    WaitFor(*session);
    EXPECT_EQ(TakeSteps(), "SessionStart, ReleaseBegin, ReleaseEnd, ");
}

TEST_F(GameSessionTest, TheServerIsAskedOnceTheScenarioIsThere)
{
    FaultyListener::Create();
    const auto session = MakeMission();
    Start(session);
    // The scenario's data comes first, then its condition for the region. The server is asked to
    // start before the assets are loaded, and MissionStart follows when all of it is done.
    EXPECT_EQ(TakeSteps(), "data, rifle in coast, start, assets, sets, MissionStart, SessionStart, ");
    EXPECT_TRUE(session->MissionInstance()->missionStarted && IsLevelShown());
    EXPECT_TRUE(log.Has("a fault"));

    // Updates were already counted while the session started, so the count begins anew and one
    // frame must add exactly one.
    script->updates = 0;
    World::Frame(0.1f);
    EXPECT_EQ(script->updates, 1);
    session->Release(true);
    WaitFor(*session);
    EXPECT_EQ(script->updates, 1) << "The level is gone.";
}

TEST_F(GameSessionTest, TellsWhyItCantStart)
{
    // A step that ends in an error makes the session an error. A start that the server refuses
    // politely is a fail instead, and there SessionStart is still told. In both cases the mission
    // doesn't count as started and the level stays hidden.
    const struct {
        const char* failingStep;
        bool refusesStart;
        const char* steps;
        bool isError;
    } cases[] = {
        {"data", false, "data, ", true},
        {"start", false, "data, rifle in coast, start, assets, sets, ", true},
        {"", true, "data, rifle in coast, start, assets, sets, SessionStart, ", false},
    };
    for (const auto& [failingStep, refusesStart, steps, isError] : cases) {
        script->failingStep = failingStep;
        script->refusesStart = refusesStart;
        // The mode given here is where the player is to go on a failure, and is read back as
        // FailTargetMode.
        const auto session = std::make_shared<GameSession>(MadeUpMission(script), MenuModes::map);
        Start(session);
        EXPECT_EQ(TakeSteps(), steps);
        EXPECT_EQ(session->Error(), isError);
        EXPECT_EQ(session->Fail(), !isError);
        EXPECT_EQ(session->FailTargetMode(), MenuModes::map);
        EXPECT_FALSE(session->MissionInstance()->missionStarted);
        EXPECT_EQ(script->updates, 0) << "Nobody plays it.";
        EXPECT_FALSE(IsLevelShown());
        GameSessionController::ReleaseSession(true);
        WaitFor(*session);
        // Throws away the steps of the release, so the next case compares its own steps alone.
        TakeSteps();
    }

    // The level data has no group of this name.
    const auto nowhere = std::make_shared<GameSession>("an unknown level");
    Start(nowhere);
    EXPECT_TRUE(nowhere->Error());
}

TEST_F(GameSessionTest, DoesntBeginInALevelThatLacksAScene)
{
    // Takes the place of the island that the fixture provided. Its collection asks for Spawns,
    // which nobody provides yet.
    Scene::Provide("Island", Bind([] {
                       SceneObject& level = SceneObject::CreateTemplate("Level");
                       auto& scenes = level.AddComponent<SceneCollection>();
                       scenes.scenePaths = {"scenes/Spawns.json"};
                       level.AddComponent<LevelController>().sceneCollection = &scenes;
                       return std::vector{&level};
                   }));
    const auto session = MakeMission();
    Start(session);
    EXPECT_TRUE(session->Error());
    // The level comes before the mission: as it is incomplete, not even the scenario's data is
    // asked for.
    EXPECT_EQ(TakeSteps(), "");

    Scene::Provide("Spawns", Bind([] {
                       SceneObject& root = SceneObject::CreateTemplate("Spawns");
                       root.AddComponent<SceneRoot>().sceneRootName = "Spawns";
                       return std::vector{&root};
                   }));
    // A new session looks for the scene again; the earlier lack must not be remembered.
    const auto next = MakeMission();
    Start(next);
    EXPECT_FALSE(next->Error()) << "It has come meanwhile.";
    EXPECT_TRUE(World::FindSceneObject("Spawns"));
}

TEST_F(GameSessionTest, CanBeTriedAgain)
{
    script->failingStep = "data";
    const auto session = MakeMission();
    Start(session);
    EXPECT_TRUE(session->Error());
    TakeSteps();
    script->failingStep.clear();
    // The very same session is started a second time. Its error has to be cleared, and all steps
    // run from the beginning.
    Start(session);
    EXPECT_FALSE(session->Error());
    EXPECT_EQ(TakeSteps(), "data, rifle in coast, start, assets, sets, MissionStart, SessionStart, ") << "Nothing had been loaded.";
}

TEST_F(GameSessionTest, CanLoadFirstAndBeginLater)
{
    const auto whole = MakeMission();
    whole->SetUserData("BotName", std::string("Ann"));
    // The remake takes over the mission and the user data but leaves out the start: neither
    // "start" nor MissionStart is among its steps.
    const auto session = std::make_shared<GameSession>(*whole, GameSession::Remake{});
    Start(session);
    EXPECT_EQ(TakeSteps(), "data, rifle in coast, assets, sets, SessionStart, ");
    EXPECT_EQ(std::any_cast<std::string>(session->GetUserData("BotName")), "Ann");

    // Both promotions come before the second start. It then asks the server and enables the sets
    // again, but loads neither data nor assets anew.
    session->PromoteMissionInstance();
    session->PromoteScenarioInstance();
    Start(session);
    EXPECT_EQ(TakeSteps(), "start, sets, MissionStart, SessionStart, ") << "It isn't released in between.";
    EXPECT_TRUE(IsLevelShown());
    EXPECT_EQ(GameSessionController::CompletedSession(), nullptr);
}

TEST_F(GameSessionTest, EndsItsMissionOnce)
{
    const auto session = MakeMission();
    Start(session);
    TakeSteps();
    GameSessionController::OnMissionComplete(true, MenuModes::missionComplete, "");
    // The mission is ending already, so this call must not send "lost" or a second MissionEnd. The
    // first result stands.
    GameSessionController::OnMissionComplete(false, MenuModes::map, "restart");
    WaitFor(*session);
    EXPECT_EQ(TakeSteps(), "MissionEnd, won, answered, scores, finished, ");
    EXPECT_TRUE(session->MissionInstance()->showMissionComplete);
    const auto replay = GameSessionController::PendingSession();
    ASSERT_TRUE(replay);
    // The replay has no mission of its own before it starts, just a reference to one begun anew,
    // which therefore isn't marked as ending.
    EXPECT_FALSE(replay->MissionInstance());
    ASSERT_TRUE(replay->ReferenceMissionInstance());
    EXPECT_FALSE(replay->ReferenceMissionInstance()->missionEnding);

    Start(replay);
    // Starting the replay first releases the finished session, and then loads without asking the
    // server to start.
    EXPECT_EQ(TakeSteps(), "ReleaseBegin, ReleaseEnd, data, rifle in coast, assets, sets, SessionStart, ");
    EXPECT_EQ(GameSessionController::CompletedSession(), session);
}

TEST_F(GameSessionTest, AFailedEndLeadsNowhere)
{
    // Neither step is part of a start, so the mission begins normally and fails at its end: once
    // when the result is sent, once when the scores are asked for.
    for (const char* step : {"lost", "scores"}) {
        script->failingStep = step;
        const auto session = MakeMission();
        Start(session);
        GameSessionController::OnMissionComplete(false, MenuModes::map, "");
        WaitFor(*session);
        EXPECT_FALSE(GameSessionController::PendingSession());
        // The steps aren't emptied between the rounds, so a "finished" of either round would be
        // found.
        EXPECT_FALSE(script->steps.find("finished") != std::string::npos) << step;
    }
}

TEST_F(GameSessionTest, AFaultAtTheEndDoesntKeepThePlayerThere)
{
    // Here the mission's own callback throws after the server has answered. The end must still
    // come to a close, or WaitFor would fail.
    script->failingStep = "answered";
    const auto session = MakeMission();
    Start(session);
    GameSessionController::OnMissionComplete(true, MenuModes::map, "");
    WaitFor(*session);
    EXPECT_TRUE(ErrorManager::Instance()->ErrorDialogOpen()) << "It leads to a restart.";
}

TEST_F(GameSessionTest, ShowsALevelAgainThatStayedLoaded)
{
    const auto visit = [] {
        const auto level = std::make_shared<GameSession>("island");
        Start(level);
        EXPECT_TRUE(IsLevelShown());
        World::StartTask(level->SuspendSessionAsync());
        World::Frame(0.1f);
        EXPECT_FALSE(IsLevelShown());
        // An empty session follows the suspended level; the level must stay hidden behind it.
        Start(std::make_shared<GameSession>("", nullptr, true));
        EXPECT_FALSE(IsLevelShown());
    };
    visit();
    // Counted after a first visit, so what is made just once doesn't disturb the comparison. Ten
    // more visits must leave no object behind.
    const std::size_t objects = World::FindAllLoaded<Object>().size();
    for (int i = 0; i < 10; ++i)
        visit();
    EXPECT_EQ(World::FindAllLoaded<Object>().size(), objects);

    const auto level = std::make_shared<GameSession>("island");
    Start(level);
    World::StartTask(level->SuspendSessionAsync());
    World::Frame(0.1f);
    // The suspended session itself is started again, which must show the level and make the
    // partition of spawned objects active again.
    Start(level);
    EXPECT_TRUE(IsLevelShown() && Zub::SceneManager::GetPartition(PartitionID::Spawned)->IsActive()) << "The player comes back.";

    // This time the session's assets are unloaded, so the start has to bring the level back by
    // loading it.
    World::StartTask(level->UnloadSessionAssets(false, true)); // As before a download.
    World::Frame(0.1f);
    Start(level);
    EXPECT_TRUE(IsLevelShown());
}

TEST_F(GameSessionTest, OneStartsAfterTheOther)
{
    const auto level = std::make_shared<GameSession>("island"), next = MakeMission();
    GameSessionController::StartSession(level, nullptr);
    bool isTold = false;
    // Requested while the first session is still on its way, as no frame has run since. The first
    // must finish starting and be released completely before the second asks for its data.
    GameSessionController::StartSession(next, nullptr, Bind([&](bool) { isTold = true; }));
    WaitFor(*next);
    EXPECT_EQ(GameSessionController::ActiveSession(), next);
    EXPECT_EQ(GameSessionController::CompletedSession(), level);
    EXPECT_TRUE(isTold);
    EXPECT_TRUE(script->steps.starts_with("SessionStart, ReleaseBegin, ReleaseEnd, data, ")) << script->steps;

    // Nobody waits for this release. The next start needs the same island and must not lose it to
    // the unloading that is still going on.
    GameSessionController::ReleaseSession(true);
    Start(std::make_shared<GameSession>("island"));
    EXPECT_TRUE(IsLevelShown()) << "The last release is over before the level is loaded anew.";
}

} // namespace
