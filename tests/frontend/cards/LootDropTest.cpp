#include "frontend/cards/LootDropManager.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/HeroCardDefinition.h"
#include "core/MenuModes.h"
#include "flow/LessonServices.h"
#include "frontend/cards/LevelUpSequence.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/RequestHandle.h"
#include "server/ServerClock.h"
#include "server/ServerDataManager.h"
#include "tests/support/StandInTest.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"

namespace
{

/// A new player, for whom a supply drop waits, and the next one is due.
class LootDropTest : public StandInTest
{
protected:
    LootDropTest()
    {
        WriteDataFile("TweakG_WW500061.JSON", R"({"lootDropTime": 60})");
        WriteDataFile("Gacha.JSON", R"([{"name": "Supply", "commodities": ["commodityCash:200"]}])");
        MetaConstsManager::isLoaded = true;
        // The constants in memory get the same 60 as the data file; steps of 61 seconds further
        // down are chosen to outlast it.
        MetaConstsManager::metaConsts->lootDropTime = 60;
        ProfileManager::Instance()->BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
        // Bound only after the boot, so signs raised while booting don't enter the count.
        UIHelper::pushWaitState = Bind([this](float) { ++waitSigns; });
        UIHelper::popWaitState = Bind([this] { --waitSigns; });
    }

    static void AwaitReplies()
    {
        // A frame has to pass first: a request that has just fallen due isn't in the queue before
        // it, and the wait would end at once.
        World::Frame(0.01f);
        AwaitThat([] { return ServerDataManager::Instance()->RequestsInQueue() == 0; });
    }
    static bool Collect()
    {
        const auto collecting = World::StartTask(Drops().Collect());
        Await(collecting);
        // A task that hasn't finished has no result, and counts as a failure just like a result of
        // false.
        return collecting.GetResult() && *collecting.GetResult();
    }

    static LootDropManager& Drops() { return *LootDropManager::Instance(); }
    static ProfileManager& Player() { return *ProfileManager::Instance(); }

    // Signs pushed less signs popped, so 0 once each has been taken down.
    int waitSigns = 0;
    const LogCapture log;
};

TEST_F(LootDropTest, ComeWhileThereIsRoom)
{
    using enum LootDropManager::ChestType;

    EXPECT_EQ(Drops().GetChests(), std::vector{Normal});
    AwaitReplies();
    EXPECT_EQ(Drops().GetChestCount(), 1) << "The player isn't in the menus.";
    currentMenuMode = MenuModes::map;
    AwaitThat([] { return Drops().GetDataVersion() == 1; });
    EXPECT_EQ(Drops().GetChests(), (std::vector{Normal, Normal}));
    // The countdown began anew at 60 with the second chest; the margin of 10 seconds covers the
    // frames run since.
    EXPECT_GT(Drops().GetTimeUntilNextDrop(), std::chrono::seconds(50));
    EXPECT_EQ(Drops().GetDropsUntilEpic(), 2);
    EXPECT_FALSE(Drops().GetReadyNotification()) << "There is no room for another.";

    std::vector<std::string> opened;
    // Runs within Collect(): the wait sign is already down by then, while the stall lasts until
    // Collect() is over.
    LootDropManager::chestOpened->Add(Bind([&](const LootDropManager::Opened& chest) {
        opened = chest.rewards;
        EXPECT_TRUE(Drops().GetStallUIRefresh());
        EXPECT_EQ(waitSigns, 0);
    }));
    EXPECT_TRUE(Collect());
    EXPECT_EQ(opened, std::vector<std::string>{"commodityCash:200"});
    // The 1000 he had and the chest's 200.
    EXPECT_EQ(Player().Cash(), 1200);
    // One of the two chests is gone, so there is room again and the notification exists.
    EXPECT_EQ(Drops().GetReadyNotification()->id, "LootDrop-Ready");
    EXPECT_TRUE(Collect());
    EXPECT_FALSE(Collect()) << "There is no other.";
    EXPECT_FALSE(Drops().GetStallUIRefresh());
    EXPECT_EQ(waitSigns, 0);
}

TEST_F(LootDropTest, BeginForWhoeverHasHadNone)
{
    Player().RemoveCard(Player().FindCard("miscSupplyDrop")->iID);
    ASSERT_FALSE(Drops().GetIsActive());
    currentMenuMode = MenuModes::map;
    // The map alone isn't enough; the drop stays away until lessonValue below answers 1 for
    // supplyDrop.
    LessonServices::isLessonDone = Bind([](std::string_view) { return false; });
    World::Frame(1);
    AwaitReplies();
    EXPECT_FALSE(Drops().GetIsActive()) << "He doesn't know yet what it is.";
    LessonServices::lessonValue = Bind([](std::string_view key) -> std::string { return key == "supplyDrop" ? "1" : ""; });
    EXPECT_TRUE(AwaitThat([] { return Drops().GetIsActive(); }));
    EXPECT_TRUE(AwaitThat([this] { return waitSigns == 0; }));
}

TEST_F(LootDropTest, AreAskedForOnceWhereThereAreNone)
{
    Player().RemoveCard(Player().FindCard("miscSupplyDrop")->iID);
    ASSERT_FALSE(Drops().GetIsActive());
    LessonServices::isLessonDone = Bind([](std::string_view) { return true; });
    SetFaults(R"({"faults": [{"message": "UpdateLootDrop", "error": "GracefulFail:No"}]})");
    int asked = 0;
    RequestHandle::acknowledged->Add(Bind([&](RequestHandle& request) { asked += request.RequestID() == "UpdateLootDrop"; }));
    for (const MenuModes mode : {MenuModes::map, MenuModes::armory, MenuModes::map}) {
        currentMenuMode = mode;
        for (int minute = 0; minute < 3; ++minute) {
            // Each step outlasts the 60 seconds, so the six steps in the map would leave time for
            // six requests, yet only its two beginnings may bring one.
            World::Frame(61);
            AwaitReplies();
            World::Frame(0.01f);
        }
    }
    EXPECT_EQ(asked, 2) << "Whenever the map begins.";
}

TEST_F(LootDropTest, WaitAfterAFailure)
{
    // The first refusal meets Collect(), the second the request made once the map shows.
    SetFaults(R"({"faults": [{"message": "UpdateLootDrop", "error": "GracefulFail:Later", "times": 2}]})");
    EXPECT_FALSE(Collect());
    EXPECT_FALSE(Drops().GetStallUIRefresh());
    EXPECT_EQ(waitSigns, 0);
    currentMenuMode = MenuModes::map;
    AwaitReplies();
    EXPECT_EQ(Drops().GetChestCount(), 1);
    World::Frame(30);
    AwaitReplies();
    EXPECT_EQ(Drops().GetChestCount(), 1) << "It isn't asked again at once.";
    // 30 + 31 seconds pass the 60, and with both refusals used up the next request succeeds.
    World::Frame(31);
    AwaitThat([] { return Drops().GetChestCount() == 2; });
}

TEST_F(LootDropTest, LevelsAreOfferedAsTheServerWants)
{
    CardCatalogue catalogue;
    for (int level = 1; level <= 5; ++level) {
        HeroCardDefinition hero;
        hero.friendlyID = fmt::format("heroHero_1_{}", level);
        hero.cardType = "hero";
        hero.level = level;
        hero.levelUpID = level < 5 ? fmt::format("heroHero_1_{}", level + 1) : "";
        hero.levelUpCost = {"commodityXP:50"};
        catalogue.Add(std::move(hero));
    }
    CardDefinitionManager::SetCatalogue(std::move(catalogue));
    // Tells whether a level is offered for that much XP. AddCard has to replace the card here: if
    // it added up, the third check would hold 49 + 500 + 149 = 698. The result is read without
    // waiting, so the sequence must finish within StartTask.
    const auto check = [&](const char* mode, std::int64_t xp) {
        MetaConstsManager::metaConsts->exp18Data = MetaABTestString(JsonValue(mode));
        MetaCard card = *Player().FindCard("commodityXP");
        card.value = xp;
        Player().AddCard(card);
        const auto sequence = World::StartTask(CheckForAutoLevelUp());
        return *sequence.GetResult();
    };
    // A level costs 50. The first mode offers it from exactly 50 on, "later" only from 150, three
    // times the cost, and "user" not even at 500.
    EXPECT_FALSE(check("", 49) || check("user", 500) || check("later", 149));
    EXPECT_TRUE(check("", 50) && check("later", 150));
}

} // namespace
