#include <ranges>

#include "core/IGameFlow.h"
#include "core/Restart.h"
#include "engine/Log.h"
#include "engine/platform/MessageBox.h"
#include "flow/boot/BootSteps.h"
#include "flow/menus/MenuController.h"
#include "program/range/SupplyBox.h"
#include "server/CardRequests.h"
#include "server/ErrorManager.h"
#include "server/MetaConsts.h"
#include "server/ProfileManager.h"
#include "server/ServerBoot.h"
#include "server/ServerDataManager.h"
#include "tests/support/ProgramTest.h"

/// Counts what the boot tells.
class BootListener final : public MonoSingletonAuto<BootListener>, public IGameFlow
{
    REFLECTED_OBJECT(BootListener)

public:
    Task<> OnBootStart(int bootCount) override { return Note("start", bootCount); }
    Task<> OnBootRetry(int attempt) override { return Note("retry", attempt); }
    Task<> OnEarlyTweakLoaded() override { return Note("tweak", 0); }
    Task<> OnProfileReady(int bootCount) override { return Note("profile", bootCount); }
    void OnBootComplete(int bootCount) override { heard += fmt::format("complete{} ", bootCount); }

    std::string heard;
    static inline Global<std::string> throwsAt; ///< once

private:
    Task<> Note(std::string step, int number)
    {
        heard += fmt::format("{}{} ", step, number);
        co_await NextFrame{};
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

/// What goes wrong until the player answers.
struct Failure {
    const char* name;
    int stage;                   ///< as the log tells it
    const char* question;        ///< its title
    const char* fault = nullptr; ///< of the server
    void (*prepare)() = nullptr;
};

class BootFailureTest : public BootTest, public testing::WithParamInterface<Failure>
{
public:
    BootFailureTest()
    {
        // So that the game has to tell its language.
        Files::Replace(serverFolder.path / "content/server/NewPlayer.json", R"({"profile": {"Name": "Recruit", "Language": 2}})");
    }

    static Task<bool> FailOnce() { co_return std::exchange(*fails, false); }
    static void ThrowOnce()
    {
        if (std::exchange(*fails, false))
            throw std::runtime_error("Oops");
    }

private:
    static inline Global<bool> fails = true;
};

TEST_P(BootFailureTest, LeadsToAQuestionAndThenToTheMenus)
{
    BootListener::Create();
    const Failure& failure = GetParam();
    if (failure.fault)
        SetFaults(fmt::format(R"({{"faults": [{}]}})", failure.fault));
    if (failure.prepare)
        failure.prepare();
    Start();
    ASSERT_TRUE(AwaitQuestion());
    EXPECT_EQ(MessageBox::GetTop()->title, failure.question);
    EXPECT_TRUE(log.Has(fmt::format("waiting for retry [{}]", failure.stage)));
    SetFaults("{}");
    MessageBox::Answer(0);
    ASSERT_TRUE(AwaitMenu());
    EXPECT_FALSE(MessageBox::GetTop());
    const std::string_view heard = Heard();
    EXPECT_EQ(heard.substr(heard.find("retry")), "retry1 tweak0 profile0 complete0 ");
    const auto isCopy = [](const MenuController* menus) { return !menus->GetSceneObject().IsTemplate(); };
    EXPECT_EQ(std::ranges::count_if(World::FindAllLoaded<MenuController>(), isCopy), 1);
}

INSTANTIATE_TEST_SUITE_P(
    , BootFailureTest,
    testing::Values(Failure{"LogIn", 0, "Something went wrong", R"({"message": "CreateProfile2", "error": "Server refused"})"},
                    Failure{"ContentPatch", 1000, "Download failed", R"({"message": "content", "status": "404 Not Found"})"},
                    Failure{"PostPatchFiles", 1, "Network Error", nullptr,
                            [] {
                                BootSteps::postPatchFileGroups = {"PostBoot"};
                                BootSteps::loggedIn->Add(Bind([](bool) {
                                    ServerBoot::requestFiles = Bind([](std::string_view, IDataFileProvider& provider) {
                                        provider.RequestDataFile("Gacha.JSON",
                                                                 Bind([](const std::string&) { BootFailureTest::ThrowOnce(); }));
                                    });
                                }));
                            }},
                    Failure{"Language", 3, "Something went wrong", R"({"message": "ProfileLanguageChange", "error": "Server refused"})"},
                    Failure{"NotificationPrompt", 4, "Network error", nullptr,
                            [] { BootSteps::notificationPrompt = Bind(&BootFailureTest::FailOnce); }},
                    Failure{"RegionData", 2, "Network error", nullptr, [] { BootSteps::regionData = Bind(&BootFailureTest::FailOnce); }},
                    Failure{"Exception", -1, "Something went wrong", nullptr, [] { BootListener::throwsAt = "profile"; }}),
    [](const auto& info) { return info.param.name; });

TEST_F(BootTest, TheGameGoesOnWhereItWas)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    EXPECT_EQ(Player().GetPlayerName(), "Recruit");
    EXPECT_EQ(MetaConstsManager::metaConsts->errMaxAutoRetries, 2);
    const MetaID id = Player().GetUID();
    const std::int64_t cash = Player().Cash();
    auto& box = SceneObject::Create("Box").AddComponent<SupplyBox>();
    box.purchase = "slowMo1";
    box.Hit({});
    EXPECT_TRUE(AwaitThat([&] { return Player().Cash() == cash - 50; }));

    RestartServer();
    const SharedCard card = Player().FindCard("commoditySlowMo");
    box.purchase.clear();
    box.uses = "commoditySlowMo";
    box.Hit({});
    EXPECT_TRUE(AwaitThat([&] { return Player().Commodity("commoditySlowMo") == card->value - 1; }));

    // A login elsewhere ends this session. The player comes back by a restart.
    SetFaults(R"({"faults": [{"message": "Consume", "error": "Already logged in", "times": 1}]})");
    const auto refused = RequestConsume(card->iID, 1);
    Await(*refused);
    EXPECT_TRUE(refused->AckResponse());
    EXPECT_FALSE(ProfileManager::ProfileValid());
    ASSERT_TRUE(MessageBox::GetTop());
    EXPECT_EQ(MessageBox::GetTop()->title, "Playing elsewhere");
    MessageBox::Answer(0);
    ASSERT_TRUE(AwaitThat(ProfileManager::ProfileValid));
    EXPECT_EQ(Player().GetUID(), id);
    EXPECT_EQ(Player().Cash(), cash - 50);
}

TEST_F(BootTest, ARestartFromTheRetryDialogBootsOnce)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    // On a busy machine an answer takes long in the time of these frames, and each period has a free retry.
    MetaConstsManager::metaConsts->errAutoRetryPeriod = 1e6f;
    SetFaults(R"({"faults": [{"message": "Consume", "status": "503 Busy"}]})");
    auto& box = SceneObject::Create("Box").AddComponent<SupplyBox>();
    box.uses = "commoditySlowMo";
    box.Hit({}); // The box waits for the request, and acknowledges its failure only after the game has begun to boot.
    ASSERT_TRUE(AwaitThat([] { return MessageBox::GetTop() != nullptr; }));
    const std::size_t before = log.lines.size();
    MessageBox::Answer(0);
    EXPECT_TRUE(AwaitThat([] { return !ProfileManager::ProfileValid(); }));
    ASSERT_TRUE(AwaitThat(ProfileManager::ProfileValid));
    for (int frame = 0; frame < 10; ++frame)
        World::Frame(0.05f);
    EXPECT_TRUE(ProfileManager::ProfileValid());
    EXPECT_EQ(std::ranges::count_if(log.lines | std::views::drop(before),
                                    [](const auto& line) { return line.second.find("[EM] SR") != line.second.npos; }),
              1);
}

} // namespace
