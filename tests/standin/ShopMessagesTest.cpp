/*
 * Boots a player of the sample and checks what adverts, missions, offers and packs bring him, and
 * when the server refuses them. Each test sends its requests through Does, where a refusal gives
 * false but an error fails the test, and then compares answers and balances with what it expects.
 * Time is set, not added: LetPass counts from one fixed moment, so a test moves on by passing
 * larger numbers. An offer is asked for before it is bought, and tests that need certain offers
 * write their own Shop.json first.
 */
#include "devtools/DebugRequests.h"
#include "engine/Files.h"
#include "player/CardRequests.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/RewardLists.h"

namespace
{

/// A player of the sample who sends whatever brings him something, as a changed game would.
class ShopMessagesTest : public StandInTest
{
protected:
    // The clock is set before the player boots, so that he starts at the moment from which LetPass
    // counts.
    ShopMessagesTest()
    {
        UseSample();
        LetPass(0);
        MetaConstsManager::isLoaded = true;
        Player().BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
    }

    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        Await(*request);
        EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();
        return request->ResponseState() == ResponseStatus::success;
    }
    // Goes on after a refusal, so the result is how many of the tries were granted, wherever they
    // fell.
    static int CountAdverts(const char* zone, int tries)
    {
        int count = 0;
        for (int i = 0; i < tries; ++i)
            count += Does(RequestAdvertReward(zone, false));
        return count;
    }
    /// Since noon of the next day.
    void LetPass(int seconds) const { SetFaults(fmt::format(R"({{"secondsAhead": {}}})", 86'400 + seconds)); }
    static ProfileManager& Player() { return *ProfileManager::Instance(); }
};

TEST_F(ShopMessagesTest, AdvertsBringNothingBeyondTheirLimits)
{
    constexpr int minute = 60;
    constexpr int day = 24 * 60 * minute;
    const std::int64_t energy = Player().Commodity("commodityEnergy");
    // Five of the eight are granted, and each brings 2 energy, which makes the 10 below.
    EXPECT_EQ(CountAdverts("Energy", 8), 5);
    EXPECT_EQ(Player().Commodity("commodityEnergy"), energy + 10);

    EXPECT_EQ(CountAdverts("Cash", 3), 1) << "The next one has to wait.";
    LetPass(5 * minute);
    EXPECT_EQ(CountAdverts("Cash", 3), 1);
    // With true he pays instead of watching, as the diamond below shows, but the limit holds for
    // that too.
    EXPECT_FALSE(Does(RequestAdvertReward("Energy", true)));
    LetPass(day);
    EXPECT_EQ(CountAdverts("Energy", 1), 1);

    const std::int64_t hard = Player().Hard();
    EXPECT_TRUE(Does(RequestAdvertReward("SupplyChestExtra", true)));
    EXPECT_EQ(Player().Hard(), hard - 1) << "He hasn't watched it.";
    EXPECT_FALSE(Does(RequestAdvertReward("Nothing", false)));
}

TEST_F(ShopMessagesTest, AMissionIsDoubledOnce)
{
    const auto play = [](bool win) {
        EXPECT_TRUE(Does(RequestStartMission("mdeRifle", "1", "", "", 0)));
        World::Frame(3); // Nobody wins at once.
        EXPECT_TRUE(Does(RequestEndMission2({.win = win, .objectives = std::vector{win}}, "", "")));
    };
    EXPECT_EQ(CountAdverts("DoubleMissionRewards", 1), 0) << "There was none.";
    // What a mission pays is measured, not written down, so the test doesn't depend on the figure:
    // he has before + earned after the mission, and before + 2 * earned once it is doubled.
    const std::int64_t before = Player().Cash();
    play(true);
    const std::int64_t earned = Player().Cash() - before;
    EXPECT_GT(earned, 0);
    EXPECT_EQ(CountAdverts("DoubleMissionRewards", 3), 1);
    EXPECT_EQ(Player().Cash(), before + 2 * earned);
    EXPECT_EQ(CountAdverts("MissionRetry", 1), 0) << "He has won.";

    // A lost mission can't be doubled, but an advert gives one free retry. Mission 2 costs energy
    // all the same and doesn't use the retry up: mission 1 is then free once, and costs energy
    // again the next time.
    play(false);
    EXPECT_EQ(CountAdverts("DoubleMissionRewards", 1), 0);
    EXPECT_EQ(CountAdverts("MissionRetry", 2), 1);
    std::int64_t energy = Player().Commodity("commodityEnergy");
    EXPECT_TRUE(Does(RequestStartMission("mdeRifle", "2", "", "", 0)));
    EXPECT_LT(Player().Commodity("commodityEnergy"), energy) << "Another mission isn't free.";
    energy = Player().Commodity("commodityEnergy");
    play(true);
    EXPECT_EQ(Player().Commodity("commodityEnergy"), energy);
    play(true);
    EXPECT_LT(Player().Commodity("commodityEnergy"), energy);

    const std::int64_t cash = Player().Cash();
    EXPECT_TRUE(Does(RequestStartMission("mdeArena", "1", "", "", 1)));
    World::Frame(3);
    EXPECT_TRUE(Does(RequestEndMission2({.win = true, .score = 900}, "", "")));
    EXPECT_GT(Player().Cash(), cash);
    EXPECT_EQ(CountAdverts("DoubleMissionRewards", 1), 0) << "The arena pays by itself.";
}

TEST_F(ShopMessagesTest, OffersEnd)
{
    const auto getOffer = [](const char* type) {
        const auto request = RequestOffer(type, {});
        EXPECT_TRUE(Does(request));
        return request->returnParam.value_or(MetaOffer());
    };
    const MetaOffer sale = getOffer("CashMiddle");
    ASSERT_TRUE(sale.endTime);
    // At 60 seconds the sale is still on, with the same end. At 121 another has taken its place,
    // and the old iD buys nothing.
    LetPass(60);
    EXPECT_EQ(getOffer("CashMiddle").endTime, sale.endTime) << "Asking again changes nothing.";
    LetPass(121);
    EXPECT_NE(getOffer("CashMiddle").iD, sale.iD);
    EXPECT_FALSE(Does(RequestOfferBuy(sale.iD)));
    // Unlike the sale, this one can be bought twice and keeps its iD.
    const std::string usual = getOffer("CashSmall").iD;
    EXPECT_TRUE(Does(RequestOfferBuy(usual)));
    EXPECT_TRUE(Does(RequestOfferBuy(usual)));
    EXPECT_EQ(getOffer("CashSmall").iD, usual);

    EXPECT_FALSE(Does(RequestPurchaseItem("regionISL"))) << "Too dear.";
}

TEST_F(ShopMessagesTest, AWeaponIsOfferedToWhomItHelps)
{
    // The first rifle in this order that helps him is offered: the Heron to begin with, the Lynx
    // once he has the Magpie, and none when he has the Lynx.
    Files::Replace(serverFolder.path / "content/server/Shop.json",
                   R"({"offers": {"First": [{"ID": "magpie", "Cost": "commodityCash:1", "Rewards": ["weaponRifleMagpie"]}],
                                  "Rifles": [{"ID": "heron", "Cost": "commodityCash:1", "Rewards": ["weaponRifleHeron"]},
                                             {"ID": "kestrel", "Cost": "commodityCash:1", "Rewards": ["weaponRifleKestrel"]},
                                             {"ID": "lynx", "Cost": "commodityCash:1", "Rewards": ["weaponRifleLynx"]}]}})");
    // Without an offer the default MetaOffer gives an empty iD, which the last check awaits.
    const auto getOffer = [](const char* type) {
        const auto request = RequestOffer(type, {});
        EXPECT_TRUE(Does(request));
        return request->returnParam.value_or(MetaOffer()).iD;
    };
    EXPECT_EQ(getOffer("Rifles"), "heron") << "His own does less damage.";
    ASSERT_TRUE(Does(RequestOfferBuy(getOffer("First"))));
    EXPECT_EQ(getOffer("Rifles"), "lynx") << "The Magpie does more than the Heron, and the Kestrel is for the next region.";
    ASSERT_TRUE(Does(RequestOfferBuy("lynx")));
    EXPECT_EQ(getOffer("Rifles"), "");
}

TEST_F(ShopMessagesTest, TheBlackMarketAlwaysHasSomethingElse)
{
    Files::Replace(serverFolder.path / "Testers.txt", "all");
    ASSERT_TRUE(Does(DebugRequestAddReward({"weaponRifleLynx", "weaponPistol", "commodityCash:9000"})));
    std::string last;
    for (int i = 0; i < 4; ++i) {
        const auto request = RequestOffer("BlackMarket", {last}); // Of weapons he has the best.
        ASSERT_TRUE(Does(request) && request->returnParam);
        // std::exchange gives the iD of the round before and stores the new one, which is then
        // bought. In the first round the old one is empty, so any offer will do.
        EXPECT_NE(std::exchange(last, request->returnParam->iD), request->returnParam->iD);
        EXPECT_TRUE(Does(RequestOfferBuy(last)));
    }
}

TEST_F(ShopMessagesTest, PacksBringWhatThePlayerCanUse)
{
    // Three draws from a deck of two: both skins come, and the third draw turns into cash. The
    // pack costs 0, so nothing hides that gain.
    WriteDataFile("Gacha.JSON", R"([{"name": "Skins", "override": "Skins", "nRandom": 3, "random": [1]}])");
    WriteDataFile("GachaDecks.JSON", R"([{"name": "Skins", "region1": ["bltskinStone", "bltskinFrost"]}])");
    WriteDataFile("Purchase.JSON", R"([{"id": "skins", "items": ["Skins"], "costs": ["commodityCash:0"]}])");
    const std::int64_t cash = Player().Cash(), points = Player().WeaponPoints();
    EXPECT_FALSE(Does(RequestPurchaseItemMultiple("skins", 2))) << "The first one would bring all.";
    ASSERT_TRUE(Does(RequestPurchaseItem("skins")));
    EXPECT_TRUE(Player().HasCard("bltskinStone"));
    EXPECT_TRUE(Player().HasCard("bltskinFrost"));
    // The two skins bring weapon points as well, 25 and 40, which makes 65.
    EXPECT_EQ(Player().WeaponPoints(), points + 25 + 40);
    EXPECT_GT(Player().Cash(), cash) << "There was no third one.";
    EXPECT_FALSE(Does(RequestPurchaseItem("skins"))) << "Now he has all.";
}

TEST_F(ShopMessagesTest, WhatHeHasBringsItsPriceInstead)
{
    // The first time six of the nine Veras are taken, and the other three come as 900 cash. The
    // second time he can use neither the skin nor her, so he gets 10 hard and 3000 cash. The offer
    // costs 1 cash and brings 1 back, so his cash rises by just 3000.
    Files::Replace(serverFolder.path / "content/server/Shop.json",
                   R"({"offers": {"Both": [{"ID": "both", "Cost": "commodityCash:1", "isRepeatable": true,
                                            "Rewards": ["bltskinFrost", "squadVera_1_0:9", "commodityCash:1"]}]}})");
    ASSERT_TRUE(Does(RequestOffer("Both", {})));
    const auto buy = [] {
        const auto request = RequestOfferBuy("both");
        EXPECT_TRUE(Does(request));
        return GetVeryRawRewardsList(request->Rewards());
    };
    using List = std::vector<std::string>;
    EXPECT_EQ(buy(), (List{"bltskinFrost", "squadVera_1_0:6", "commodityCash:900", "commodityCash:1"}))
        << "Seven of her are enough for her last rank.";
    const std::int64_t hard = Player().Hard(), cash = Player().Cash();
    EXPECT_EQ(buy(), (List{"commodityHard:10", "commodityCash:3000", "commodityCash:1"}));
    EXPECT_EQ(Player().Hard(), hard + 10);
    EXPECT_EQ(Player().Cash(), cash + 3000);
}

TEST_F(ShopMessagesTest, ACompleteSquadBuysNoPack)
{
    Files::Replace(serverFolder.path / "content/server/Shop.json",
                   R"({"offers": {"All": [{"ID": "all", "Cost": "commodityCash:0", "Rewards": ["squadMila_1_0:9", "squadOtto_1_0:9",
                       "squadJun_1_0:9", "squadVera_1_0:9", "squadKofi_1_0:9", "squadInes_1_0:9", "squadEmil_1_0:9"]}],
                       "Tokens": [{"ID": "tokens", "Cost": "commodityCash:0", "Rewards": ["commodityTGachaSquad:3"]}]}})");
    // With an incomplete squad the pack can be bought, so the refusal at the end is due to what he
    // has got since.
    ASSERT_TRUE(Does(RequestPurchaseItem("packSquad")));
    ASSERT_TRUE(Does(RequestOffer("All", {})));
    ASSERT_TRUE(Does(RequestOfferBuy("all")));
    // Noted after the other purchases. The tokens cost 0, so the refused pack has to leave his
    // cash as it is here.
    const std::int64_t cash = Player().Cash();
    EXPECT_TRUE(Does(RequestOffer("Tokens", {})) && Does(RequestOfferBuy("tokens")));
    EXPECT_FALSE(Does(RequestPurchaseItem("packSquad"))) << "On average it would bring more than it costs.";
    EXPECT_EQ(Player().Cash(), cash);
}

} // namespace
