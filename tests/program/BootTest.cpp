/*
 * Boots the whole game against a server of the test's own and follows it until a question or the
 * menus appear. The tests set faults as JSON, put damaged files on the server or the device, or
 * hook into the boot steps, and do so before Start, since the boot runs on from there.
 * BootListener writes down which steps the boot announces, and the captured log shows what no
 * screen tells. Later tests work with a game that is already in its menus: they restart it, reload
 * its constants or end its session. The waiting is done by running frames, so the hooks run
 * between the lines of a test.
 */
#include <ranges>

#include "cards/LeagueManager.h"
#include "core/IGameFlow.h"
#include "core/Restart.h"
#include "engine/Log.h"
#include "engine/graphics/Shader.h"
#include "engine/platform/MessageBox.h"
#include "exhibits/range/SupplyBox.h"
#include "flow/boot/BootSteps.h"
#include "flow/boot/GameFlow.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/screens/BootUI.h"
#include "frontend/boards/LeaderboardItem.h"
#include "missions/data/MissionManager.h"
#include "player/AccountRequests.h"
#include "player/CardRequests.h"
#include "player/ErrorManager.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/BootTweaks.h"
#include "server/GlobalVersion.h"
#include "server/ServerClock.h"
#include "server/ServerDataManager.h"
#include "tests/support/ProgramTest.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaHotConsts.h"

/// Counts what the boot tells.
class BootListener final : public MonoSingletonAuto<BootListener>, public IGameFlow
{
    REFLECTED_OBJECT(BootListener)

public:
    Task<> OnBootStart(int bootCount) override { return Note("start", bootCount); }
    Task<> OnBootRetry(int attempt) override { return Note("retry", attempt); }
    Task<> OnEarlyTweakLoaded() override { return Note("tweak", 0); }
    Task<> OnProfileReady(int bootCount) override { return Note("profile", bootCount); }
    Task<> OnHotTweakReload() override { return Note("hot", 0); }
    // No task here, so it is written down at once and can't be made to throw as the others can.
    void OnBootComplete(int bootCount) override { heard += fmt::format("complete{} ", bootCount); }

    std::string heard;
    static inline Global<std::string> throwsAt; ///< once

private:
    // The step is taken by value, as the coroutine reads it again after a frame, when the caller's
    // text may be gone.
    Task<> Note(std::string step, int number)
    {
        // Written before the wait and the throw, so a step that fails is heard as well.
        // Note("retry", 1) adds "retry1 ", with the space that the expected texts end in.
        heard += fmt::format("{}{} ", step, number);
        co_await NextFrame{};
        // Cleared before the throw, or else the same step would fail again in the retry and the
        // boot would never get past it.
        if (*throwsAt == step) {
            throwsAt->clear();
            throw std::runtime_error("Oops");
        }
    }
};

DESCRIBE(BootListener, MonoSingletonBase){};

namespace
{

class BootTest : public ProgramTest
{
protected:
    static std::string& Heard() { return BootListener::Instance()->heard; }
    static ProfileManager& Player() { return *ProfileManager::Instance(); }

    const LogCapture log;
};

// Failure's functions take the fixture, and the fixture takes Failure as its parameter, so one of
// them has to be declared ahead.
class BootFailureTest;

/// What goes wrong until the player answers.
struct Failure {
    // Ends the name of the test, so it must be unique and made of letters and digits.
    const char* name;
    int stage;                   ///< as the log tells it
    const char* question;        ///< its title
    // One JSON object for the list of faults. Null leaves the server as it is.
    const char* fault = nullptr; ///< of the server
    // Called before the start, with the listener already there.
    void (*prepare)(BootFailureTest& test) = nullptr;
    // Called while the question is open, so that the retry finds things in order. Null where
    // clearing the faults is enough or the failure happens only once.
    void (*mend)(BootFailureTest& test) = nullptr;
};

class BootFailureTest : public BootTest, public testing::WithParamInterface<Failure>
{
public:
    BootFailureTest()
    {
        // So that the game has to tell its language.
        Files::Replace(serverFolder.path / "content/server/NewPlayer.json", R"({"profile": {"Name": "Recruit", "Language": 2}})");
    }

    // True the first time and false from then on. As region data, true makes the boot fail and
    // false lets it go on.
    static Task<bool> FailOnce() { co_return std::exchange(*fails, false); }
    static void ThrowOnce()
    {
        if (std::exchange(*fails, false))
            throw std::runtime_error("Oops");
    }

    using StandInTest::folder, StandInTest::RestartServer, StandInTest::server, StandInTest::WriteDataFile;

private:
    // FailOnce and ThrowOnce share it, so a failure of either uses it up for both.
    static inline Global<bool> fails = true;
};

TEST_P(BootFailureTest, LeadsToAQuestionAndThenToTheMenus)
{
    // Before the start, so that it hears the first attempt too.
    BootListener::Create();
    const Failure& failure = GetParam();
    // Doubled braces come out as single ones. A fault of {"message": "content"} thus becomes
    // {"faults": [{"message": "content"}]}.
    if (failure.fault)
        SetFaults(fmt::format(R"({{"faults": [{}]}})", failure.fault));
    if (failure.prepare)
        failure.prepare(*this);
    Start();
    ASSERT_TRUE(AwaitQuestion());
    EXPECT_EQ(MessageBox::GetTop()->title, failure.question);
    // The faults of these cases have no limit of times, so the retry would run into them again if
    // they were still set when the question is answered.
    SetFaults("{}");
    if (failure.mend)
        failure.mend(*this);
    MessageBox::Answer(0);
    ASSERT_TRUE(AwaitMenu());
    EXPECT_FALSE(MessageBox::GetTop());
    // The stage tells apart failures that ask the player the same question, such as 0 for the
    // login and 3 for the language.
    EXPECT_TRUE(log.Has(fmt::format("waiting for retry [{}]", failure.stage)));
    // Players whose public ID starts with "madeup" don't count. A retry that made a new profile
    // instead of using the first would give 2.
    const auto isReal = [](const auto& player) { return !player.second.publicID.starts_with("madeup"); };
    EXPECT_EQ(std::ranges::count_if(server->GetPlayers().GetAll(), isReal), 1) << "He is still the same";
    // What comes before the retry depends on where the boot failed, so only the rest is compared.
    // It also shows that the boot completes once. Without any retry, substr throws and the test
    // fails.
    const std::string_view heard = Heard();
    EXPECT_EQ(heard.substr(heard.find("retry")), "retry1 tweak0 profile0 complete0 ");
    const auto isCopy = [](const MenuController* menus) { return !menus->GetSceneObject().IsTemplate(); };
    // Templates are left out. A second copy would mean that the failed attempt had left its menus
    // behind.
    EXPECT_EQ(std::ranges::count_if(World::FindAllLoaded<MenuController>(), isCopy), 1);
}

// The empty first argument leaves out a prefix, and the last one names each test after its
// failure.
INSTANTIATE_TEST_SUITE_P(
    , BootFailureTest,
    testing::Values(
        Failure{"LogIn", 0, "Something went wrong", R"({"message": "CreateProfile2", "error": "Server refused"})"},
        Failure{"DeclinedLogIn", 0, "Something went wrong", R"({"message": "CreateProfile2", "error": "GracefulFail:Later"})"},
        Failure{"DeclinedProfile", 0, "Something went wrong", R"({"message": "Profile", "error": "GracefulFail:Later"})"},
        Failure{"ContentPatch", 1000, "Download failed", R"({"message": "content", "status": "404 Not Found"})"},
        Failure{"FirstStartWithoutServer", 0, "No connection", nullptr, [](BootFailureTest& test) { test.server.reset(); },
                [](BootFailureTest& test) { test.RestartServer(); }},
        Failure{"DiskFull", 1000, "Storage full", nullptr,
                [](BootFailureTest& test) { Files::Replace(test.folder.path / "StreamingAssets", "in the way"); },
                [](BootFailureTest& test) { std::filesystem::remove(test.folder.path / "StreamingAssets"); }},
        Failure{"PostPatchFiles", 1, "Something went wrong", nullptr,
                [](BootFailureTest&) {
                    BootSteps::postPatchFileGroups = {"PostBoot"};
                    // The request is exchanged only at the login, so the failure falls into the
                    // files fetched after it. A retry may set it again without harm, as ThrowOnce
                    // has used up its failure by then.
                    BootSteps::loggedIn->Add(Bind([](bool) {
                        ServerBoot::requestFiles = Bind([](std::string_view, IDataFileProvider& provider) {
                            provider.RequestDataFile("Gacha.JSON", Bind([](const std::string&) { BootFailureTest::ThrowOnce(); }));
                        });
                    }));
                }},
        Failure{"NoWeapons", 0, "Something went wrong", nullptr,
                [](BootFailureTest& test) { test.WriteDataFile("SniperWeapon.JSON", "[{"); },
                [](BootFailureTest& test) { test.WriteDataFile("SniperWeapon.JSON", *Files::Read("sample/data/SniperWeapon.JSON")); }},
        Failure{"Language", 3, "Something went wrong", R"({"message": "ProfileLanguageChange", "error": "Server refused"})"},
        Failure{"NotificationPrompt", 4, "Something went wrong", R"({"message": "RegisterNotificationsFB", "error": "Server refused"})"},
        Failure{"RegionData", 2, "Network error", nullptr,
                [](BootFailureTest&) { // The missions supply it when the program has begun.
                    // Set right away, it would be replaced by the one of the missions.
                    BootSteps::loggedIn->Add(Bind([](bool) { BootSteps::regionData = Bind(&BootFailureTest::FailOnce); }));
                }},
        Failure{"Exception", -1, "Something went wrong", nullptr, [](BootFailureTest&) { BootListener::throwsAt = "profile"; }}),
    [](const auto& info) { return info.param.name; });

TEST_F(BootTest, DamagedListsCostOnlyThemselves)
{
    // Each list breaks off inside its first object, so none of them can be parsed. All are damaged
    // at once, and the boot must still reach the menus, unlike with damaged weapons, which lead to
    // a question.
    for (const char* file : {"ArenaKillingSpree",
                             "ArenaMatchDefs",
                             "ArenaMatchFakeOpponents",
                             "ArenaMatchSchedule",
                             "BuffDefinitions",
                             "CardEventDefinitions",
                             "CardEventSchedule",
                             "DailyEvents",
                             "DeathMatrix",
                             "EnemyScoring",
                             "Experiments",
                             "LeaderBoards",
                             "Leagues",
                             "LiveTweaks",
                             "PVPMatchDefs1v1",
                             "PVPMatchSchedule1v1",
                             "PVPTauntDefinitions",

                             "ProjectileDefs",
                             "Purchase",
                             "RaidBoss",
                             "TutorialData",
                             "VIP",
                             "ZombMatchDefs",
                             "ZombMatchSchedule"})
        WriteDataFile(fmt::format("{}.JSON", file), R"([{"Code": "Week",)");
    WriteDataFile("Common/ScoreProfiles/AllScoreProfiles.json", "{");
    Start();
    ASSERT_TRUE(AwaitMenu());
    // A damaged list stays empty and keeps nothing of its readable beginning.
    EXPECT_EQ(LeagueManager::GetCount(), 0);
    EXPECT_TRUE(LeaderboardItem::GetAll().empty());
}

/// On a slow line each question takes long.
TEST_F(BootTest, AFirstStartAsksTwiceForAllItsDataFiles)
{
    // Each fault goes into the same rule for DataFilesCheck, and the number tells how many such
    // requests are acknowledged until the menus are there.
    const struct {
        std::string_view fault;
        int questions;
    } cases[] = {{R"("delay": 0)", 2},
                 {R"("failure": "ReplyLost")", 2}, // It asks again, and has one answer.
                 {R"("failure": "CutOff")", 2},
                 {R"("error": "GracefulFail:Later")", 7}}; // Whoever needs them asks for himself.

    WriteDataFile("LBEvents.JSON", "[]"); // One that is on may take place in another region, whose missions the game then fetches, too.
    // Another test asks for it. A server that has no such file is asked each time.
    WriteDataFile("Postcards.JSON", "[]");
    for (const auto& [fault, questions] : cases) {
        SCOPED_TRACE(fault);
        // The first case gives {"faults": [{"message": "DataFilesCheck", "every": 2, "times": 1,
        // "delay": 0}]}.
        SetFaults(fmt::format(R"({{"faults": [{{"message": "DataFilesCheck", "every": 2, "times": 1, {}}}]}})", fault));
        // Nothing that an earlier case fetched may remain, or this would be no first start.
        std::filesystem::remove_all(folder.path);
        std::filesystem::create_directories(folder.path);
        BeginAnew();
        // Each case has a counter of its own, held by its handler. A handler left from an earlier
        // case therefore can't change the number of this one. The comparison adds 1 for a matching
        // request and 0 for others.
        const auto asked = std::make_shared<int>(); // The game goes on when this case is over.
        RequestHandle::acknowledged->Add(Bind([=](RequestHandle& request) { *asked += request.RequestID() == "DataFilesCheck"; }));
        Start();
        ASSERT_TRUE(AwaitMenu());
        EXPECT_EQ(*asked, questions);
        // The missions must be there in every case, also when the common request was declined.
        EXPECT_TRUE(MissionManager::Instance()->MissionData("RegionMDE", "mdeRifle", "1"));
    }
}

TEST_F(BootTest, TheGameGoesOnWhereItWas)
{
    bool isDataLoaded = false;
    // Added before the start, as the event comes during the boot.
    BootSteps::dataLoaded->Add(Bind([&] { isDataLoaded = true; }));
    Start();
    ASSERT_TRUE(AwaitMenu());
    EXPECT_TRUE(isDataLoaded);
    EXPECT_GT(Shader::globals->GetVector("zubUnscaledTime").y, 0) << "Pictures move in the menus, too.";
    EXPECT_EQ(Player().GetPlayerName(), "Recruit");
    EXPECT_EQ(MetaConstsManager::metaConsts->errMaxAutoRetries, 2);
    const MetaID id = Player().GetUID();
    const std::int64_t cash = Player().Cash();
    auto& box = SceneObject::Create("Box").AddComponent<SupplyBox>();
    box.purchase = "slowMo1";
    box.Hit({});
    // The purchase costs 50, and the cash changes only after some frames, so it has to be awaited.
    EXPECT_TRUE(AwaitThat([&] { return Player().Cash() == cash - 50; }));

    // The server goes away and comes back between two requests. The game must go on without a new
    // boot.
    RestartServer();
    // Found before the box uses one, so that the count afterwards can be compared with what it
    // was.
    const SharedCard card = Player().FindCard("commoditySlowMo");
    box.purchase.clear();
    box.uses = "commoditySlowMo";
    box.Hit({});
    EXPECT_TRUE(AwaitThat([&] { return Player().Commodity("commoditySlowMo") == card->value - 1; }));

    // A login elsewhere ends this session. The player comes back by a restart.
    SetFaults(R"({"faults": [{"message": "Consume", "error": "Already logged in", "times": 1}]})");
    const auto refused = RequestConsume(card->iID, 1);
    Await(*refused);
    // True stands for a failed request here. The reload in ConstantsMayChangeInTheMenus expects
    // false for one that went well.
    EXPECT_TRUE(refused->AckResponse());
    EXPECT_FALSE(ProfileManager::ProfileValid());
    ASSERT_TRUE(MessageBox::GetTop());
    EXPECT_EQ(MessageBox::GetTop()->title, "Playing elsewhere");
    MessageBox::Answer(0);
    ASSERT_TRUE(AwaitThat(ProfileManager::ProfileValid));
    // The new session belongs to the same player, and the server has kept the purchase made before
    // its own restart.
    EXPECT_EQ(Player().GetUID(), id);
    EXPECT_EQ(Player().Cash(), cash - 50);
}

TEST_F(BootTest, ARestartFromTheRetryDialogBootsOnce)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    BootTweaks::Deserialize(R"({"requestTimeout": 2})"); // So long the game looks whether it has lost the whole network.
    // On a busy machine an answer takes long in the time of these frames, and each period has a free retry.
    MetaConstsManager::metaConsts->errAutoRetryPeriod = 1e6f;
    // Without a limit of times each attempt fails, so the automatic retries run out and the dialog
    // comes.
    SetFaults(R"({"faults": [{"message": "Consume", "status": "503 Busy"}]})");
    auto& box = SceneObject::Create("Box").AddComponent<SupplyBox>();
    box.uses = "commoditySlowMo";
    box.Hit({}); // The box waits for the request, and acknowledges its failure only after the game has begun to boot.
    ASSERT_TRUE(AwaitThat([] { return MessageBox::GetTop() != nullptr; }));
    // Lines from before the answer are dropped below, so that only this restart is counted.
    const std::size_t before = log.lines.size();
    MessageBox::Answer(0);
    EXPECT_TRUE(AwaitThat([] { return !ProfileManager::ProfileValid(); }));
    ASSERT_TRUE(AwaitThat(ProfileManager::ProfileValid));
    // Half a second of game time, in which a second boot would show if the late acknowledgement of
    // the box started one.
    for (int frame = 0; frame < 10; ++frame)
        World::Frame(0.05f);
    EXPECT_TRUE(ProfileManager::ProfileValid());
    EXPECT_EQ(std::ranges::count_if(log.lines | std::views::drop(before),
                                    [](const auto& line) { return line.second.find("[EM] SR") != line.second.npos; }),
              1);
}

TEST_F(BootTest, TheServersSettingsMayComeLate)
{
    // Neither the answer to this request nor the copy on the device can be read, so the timeout of
    // 70 can only come from the data file written below.
    SetFaults(R"({"faults": [{"message": "BootTweak", "failure": "Nonsense"}]})");
    Files::Replace(folder.path / GlobalVersion::TweakFileName(), "a damaged copy");
    WriteDataFile(GlobalVersion::TweakFileName(),
                  R"({"bootContentPacks": ["common"], "requestTimeout": 70, "devCapsMemDefaultLevelMax": 1, "warmupShaders": true})");
    Start();
    ASSERT_TRUE(AwaitMenu());
    EXPECT_EQ(BootTweaks::BootTweakData()->requestTimeout, 70);
    EXPECT_FALSE(log.Has("shader", LogLevel::Warning) || log.Has("shader", LogLevel::Error)) << "All that are to be ready are there.";
}

TEST_F(BootTest, TheBarGoesOnWhileTheBootDoes)
{
    float shown = 0;
    BootSteps::loggedIn->Add(Bind([&](bool) {
        // Holds up this step of the boot until the bar has passed 0.7, which shows that the other
        // work goes on meanwhile.
        BootSteps::regionData = Bind([&]() -> Task<bool> {
            const auto progress = std::dynamic_pointer_cast<ProgressData>(GameFlowController::Instance()->bootUI->GetProgress());
            const auto hasLoaded = [&] { return progress->ProgressCurrent("LUI") > 0.7f; }; // All but the menus.
            // The limit of frames lets the test fail instead of hanging when the bar stands still.
            // Then the value read below is at most 0.7.
            for (int frame = 0; !hasLoaded() && frame < 10'000; ++frame)
                co_await NextFrame{};
            shown = progress->ProgressCurrent("LUI");
            co_return false;
        });
    }));
    Start();
    ASSERT_TRUE(AwaitMenu());
    EXPECT_GT(shown, 0.7f) << "Or else the menus would wait for it.";
}

TEST_F(BootTest, ConstantsMayChangeInTheMenus)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    // Created only after the boot, so "hot0 " is all it has heard.
    BootListener::Create();
    const auto reload = GameFlowController::Instance()->ReloadHotTweak();
    Await(*reload);
    EXPECT_FALSE(reload->AckResponse());
    EXPECT_EQ(Heard(), "hot0 ");

    WriteDataFile(GlobalVersion::HotTweakFileName(), R"({"tweakVersion": 7})");
    // This time the test doesn't reload anything itself. A common request and a change of screens
    // must be enough to bring version 7.
    const auto any = RequestGetCards();
    Await(*any);
    // Another transition may still be under way, and has to end before this one is asked for.
    ASSERT_TRUE(AwaitThat([] { return !MenuController::GenericTransitionActive(); }));
    MenuController::TransitionToMode(MenuModes::armory);
    EXPECT_TRUE(AwaitThat([] { return MenuController::GetMode() == MenuModes::armory; }));
    EXPECT_EQ(MetaHotConstsManager::metaConsts->tweakVersion, 7) << "They are fetched between two screens.";

    // An exception in a listener must end up as an error of the request that Await returns from,
    // and not leave the test.
    BootListener::throwsAt = "hot";
    const auto failing = GameFlowController::Instance()->ReloadHotTweak();
    Await(*failing);
    EXPECT_TRUE(failing->ResponseError());
}

TEST_F(BootTest, MenusThatCannotBeShownEndInAQuestion)
{
    // The flag lives in the closure and not in the call, so the first call throws and the one
    // after the restart finds it false.
    GameFlow::showInPlaceOfMenus = Bind([isFirst = true]() mutable -> Task<bool> {
        if (std::exchange(isFirst, false))
            throw std::runtime_error("Oops");
        co_return true;
    });
    ProgramTest::Start();
    ASSERT_TRUE(AwaitQuestion());
    EXPECT_EQ(MessageBox::GetTop()->title, "Download failed");
    MessageBox::Answer(0);
    // Nothing opens the usual menus here, so the test waits for the second cycle and for the boot
    // screen to go away.
    EXPECT_TRUE(
        AwaitThat([] { return GameFlow::ShellCycleCount() == 1 && !GameFlowController::Instance()->bootUI->IsActiveAndEnabled(); }));
}

TEST_F(BootTest, ContentThatWasDamagedOnTheDeviceIsFetchedAnew)
{
    // The first boot fetches the content that is damaged afterwards.
    Start();
    ASSERT_TRUE(AwaitMenu());
    BeginAnew();
    const std::filesystem::path bundle = folder.path / "StreamingAssets/linux/common/menus.bundle";
    std::string content = Files::Read(bundle).value();
    // Flips the lowest bit of the byte in the middle: of 1000 bytes, number 500 goes from 0x41 to
    // 0x40, say. The size stays the same, so only a look at the content can find it.
    content[content.size() / 2] ^= 1;
    Files::Replace(bundle, content);
    Start();
    ASSERT_TRUE(AwaitQuestion());
    EXPECT_EQ(MessageBox::GetTop()->title, "Download failed");
    MessageBox::Answer(0);
    EXPECT_TRUE(AwaitMenu());
}

TEST_F(BootTest, ARestartMayComeAtAnyTime)
{
    Start();
    // The menus exist, but can't be used yet.
    ASSERT_TRUE(AwaitThat([] { return MenuController::NullableInstance() && !MenuController::MenuRunning(); }));
    ErrorManager::Instance()->ScheduleRestart({.errorData = "early"});
    // The new cycle must have begun, so that the next restart falls into its boot and not into the
    // first one.
    ASSERT_TRUE(AwaitThat([] { return GameFlow::ShellCycleCount() == 1; }));
    // The login goes on, whose session a second boot would end.
    ASSERT_TRUE(AwaitThat([] { return ProfileManager::ProfileValid(); }));
    ErrorManager::Instance()->ScheduleRestart({.errorData = "in the middle"});
    ASSERT_TRUE(AwaitMenu());
    MenuController::ForceRestart();
    ASSERT_TRUE(AwaitThat([] { return GameFlow::ShellCycleCount() == 2; }));
    ASSERT_TRUE(AwaitMenu());
    // Three restarts are asked for in this test, but only two errors may be logged.
    EXPECT_EQ(log.Count(LogLevel::Error), 2) << "Those that tell of restarts";
}

/// As after a change of language on a slow line.
TEST_F(BootTest, ANewBootEndsWhatWaitsForTheServerAndTellsNothingOfIt)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    SetFaults(R"({"faults": [{"message": "GetCards", "delay": 8, "times": 1}]})");
    // The handle is taken by value, so the coroutine keeps it until the request is done and
    // acknowledged.
    const auto ask = [](std::shared_ptr<RequestHandle> request) -> Task<Outcome> {
        co_await request;
        co_return request->Acknowledge();
    };
    const auto slow = World::StartTask(ask(RequestGetCards()));
    const auto behind = World::StartTask(ask(GameFlowController::Instance()->ReloadHotTweak())); // It stands for another request.
    // Lets both requests get under way before the restart.
    Run(0.1f);
    MenuController::ForceRestart();
    // Small steps, up to 20 seconds of game time, until the old session has ended.
    for (int frame = 0; frame < 2000 && ProfileManager::ProfileValid(); ++frame)
        World::Frame(0.01f);
    ASSERT_TRUE(AwaitThat([] { return GameFlow::ShellCycleCount() == 1; }));
    ASSERT_TRUE(AwaitMenu());
    // Both tasks must have ended by now, as the result is read only from a finished one. Failed
    // tells the caller that no answer came, while no question bothers the player.
    for (const auto& task : {slow, behind}) {
        ASSERT_FALSE(task.IsRunning());
        EXPECT_EQ(*task.GetResult(), Outcome::Failed);
    }
    EXPECT_FALSE(MessageBox::GetTop());
}

TEST_F(BootTest, TheMenusOpenShortlyBeforeAMaintenance)
{
    BootSteps::dataLoaded->Add(Bind([] {
        MetaHotConstsManager::metaConsts->scheduleDownDate = "1970-01-01";
        // The date is the first day of Unix time, so the seconds of the time alone give the
        // moment: a server clock of 1,700,000,000 leads to 1,700,000,240, four minutes ahead.
        MetaHotConstsManager::metaConsts->scheduleDownTime = static_cast<std::int32_t>(UnixTimeSeconds(ServerClock::GetServerTime()) + 240);
    }));
    Start();
    ASSERT_TRUE(AwaitQuestion());
    // The condition is asked again after each frame and answers any box it finds, so it doesn't
    // matter how many come before the map.
    EXPECT_TRUE(AwaitThat([] {
        if (MessageBox::GetTop())
            MessageBox::Answer(0);
        return MenuController::MenuRunning() && MenuController::GetMode() == MenuModes::map;
    }));
}

} // namespace
