#include "program/Boots.h"

#include <ranges>

#include "data/DataFileManager.h"
#include "engine/Log.h"
#include "engine/platform/MessageBox.h"
#include "program/Managers.h"
#include "program/range/SupplyBox.h"
#include "server/CardRequests.h"
#include "server/MetaConsts.h"
#include "server/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "tests/support/StandInTest.h"

namespace
{

/// The whole game against the server and the content that ./play starts.
class BootsTest : public StandInTest
{
protected:
    BootsTest()
    {
        std::filesystem::remove_all(serverFolder.path / "content");
        std::filesystem::copy("sample", serverFolder.path / "content", std::filesystem::copy_options::recursive);
        CreateManagers();
    }

    /// For ten seconds at most.
    template<class Condition>
    static bool AwaitThat(Condition isSo)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!isSo() && std::chrono::steady_clock::now() < end) {
            World::Frame(0.05f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isSo();
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }

    const LogCapture log;
};

TEST_F(BootsTest, TheGameGoesOnWhereItWas)
{
    ASSERT_TRUE(AwaitThat(ProfileManager::ProfileValid));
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

TEST_F(BootsTest, ARestartFromTheRetryDialogBootsOnce)
{
    ASSERT_TRUE(AwaitThat(ProfileManager::ProfileValid));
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
