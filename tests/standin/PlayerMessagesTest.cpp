/*
 * Plays through the messages of a player's account: buying, upgrades, missions, post, names,
 * rights and the change of devices. The requests go to a server in a temporary folder, and its
 * answers update the one ProfileManager, from which the tests read cards and money. Price lists
 * and tuning are written as files, so the expected sums follow from the numbers in the test.
 * Identity, staff and testers are files too: a new player or a new role counts after the next
 * Boot.
 */
#include <functional>
#include <set>

#include "devtools/DebugRequests.h"
#include "engine/Log.h"
#include "player/AccountRequests.h"
#include "player/CardRequests.h"
#include "player/LoginRequests.h"
#include "player/MissionRequests.h"
#include "player/PostRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerDataManager.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// A player with 1000 cash, 30 hard and 3 slow motions, as in the sample.
class PlayerMessagesTest : public StandInTest
{
protected:
    PlayerMessagesTest()
    {
        MetaConstsManager::isLoaded = true;
        // Replaced as a whole when a test writes the file again, so such a test has to name each
        // of these values that it needs. In timeToHard, 3600 seconds cost 36 hard, so ten minutes
        // cost 6.
        WriteDataFile("TweakG_WW500061.JSON", R"({"renameCost": ["commodityHard:1"], "rewardForRedeem": ["commodityCash:7"],
                                                  "energyCost": ["commodityHard:2"], "timeToHard": [0, 0, 3600, 36], "lootDropTime": 60,
                                                  "permit4730F": 131071, "permit6307F": 2})");
        Boot();
    }

    /// Whether it went well.
    static bool Boot()
    {
        Player().BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
        // Returned and not asserted, because a banned player's boot has to fail.
        return boot.GetResult() && !*boot.GetResult();
    }
    /// From now on somebody new plays on this device.
    static void BootAnotherPlayer()
    {
        // With no identity on the device the server makes a new player. Whoever wants the old one
        // back must have called GetIdentity() before.
        PlayerIdentity::DeleteUIDFile();
        EXPECT_TRUE(Boot());
    }
    /// That player plays again.
    static bool BootPlayer(const PlayerIdentity& identity)
    {
        identity.SaveUID();
        return Boot();
    }
    /// A game admin, unless it's another role.
    void BecomeStaff(std::string_view role = "4730") const
    {
        // Replaces the whole list, so a second call changes the role instead of adding one. The
        // role arrives with the profile, hence the boot after it.
        Files::Replace(serverFolder.path / "Staff.txt", fmt::format("nobody 6307\n{} {}\n", Player().GetProfile().adminID, role));
        EXPECT_TRUE(Boot());
        EXPECT_NE(Player().GetProfile().role, 0);
    }
    static PlayerIdentity GetIdentity() { return {.profileID = Player().GetUID(), .profileSecret = Player().GetSecret()}; }

    /// Whether the server has done it.
    static bool Does(const std::shared_ptr<RequestHandle>& request)
    {
        // Tells a refusal from an error: a refusal gives false, but an error fails the test. So
        // EXPECT_FALSE(Does(...)) asks for an orderly no, and a test that wants an error has to
        // await the request itself.
        Await(*request);
        EXPECT_FALSE(request->ResponseError()) << request->ResponseErrorString();
        return request->ResponseState() == ResponseStatus::success;
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }
    // The player must own such a card, as the result is dereferenced. If he has several, this
    // can't tell them apart.
    static MetaID IdOf(std::string_view friendlyID) { return Player().FindCard(friendlyID)->iID; }

    const LogCapture log;
};

// Of 1000 cash 400 are paid, and 3 slow motions become 5. The refused requests in between may
// change neither number, which the sums at the end show.
TEST_F(PlayerMessagesTest, PlayersPayForWhatTheyGet)
{
    WriteDataFile("Purchase.JSON", R"([{"id": "slow", "items": ["commoditySlowMo:2"], "costs": ["commodityCash:400"]}])");
    EXPECT_TRUE(Does(RequestPurchaseItem("slow")));
    EXPECT_EQ(Player().Cash(), 600);
    EXPECT_EQ(Player().Commodity("commoditySlowMo"), 5);
    EXPECT_FALSE(Does(RequestPurchaseItemMultiple("slow", 2))) << "He hasn't so much.";
    EXPECT_FALSE(Does(RequestPurchaseItem("nothing")));
    EXPECT_FALSE(Does(RequestConsume(IdOf("commoditySlowMo"), 6)));
    // A negative number would add to what he has, so it is refused, as is buying -3 energies
    // further down.
    EXPECT_FALSE(Does(RequestConsume(IdOf("commoditySlowMo"), -1)));
    EXPECT_TRUE(Does(RequestConsume(IdOf("commoditySlowMo"), 5)));
    EXPECT_FALSE(Does(RequestConsume(IdOf("perkCalm_1_0"), 1))) << "Its copies are for its ranks.";
    EXPECT_EQ(Player().Commodity("commoditySlowMo"), 0);
    EXPECT_EQ(Player().Cash(), 600);

    EXPECT_TRUE(Does(RequestPurchaseEnergy("commodityEnergy", 3)));
    // Three energies at 2 hard each leave 24 of 30.
    EXPECT_EQ(Player().Hard(), 24);
    EXPECT_FALSE(Does(RequestPurchaseEnergy("commodityEnergy", -3)));
    EXPECT_TRUE(Does(RequestAdvertReward("PvPChestExtra", false)));
    EXPECT_EQ(Player().Cash(), 700);
}

TEST_F(PlayerMessagesTest, OffersAreBoughtOnce)
{
    const auto offers = RequestOffers({"Nothing", "Starter"});
    ASSERT_TRUE(Does(offers));
    // There is an answer for each name asked, so "Starter" is at 1 even though "Nothing" has no
    // offer.
    const std::string first = offers->returnParam.value().at(1).iD;
    EXPECT_TRUE(Does(RequestOfferClick(first)));
    EXPECT_TRUE(Does(RequestOfferBuy(first)));
    EXPECT_EQ(Player().Cash(), 3000);
    EXPECT_FALSE(Does(RequestOfferBuy(first)));
    const auto next = RequestOffer("Starter", {});
    ASSERT_TRUE(Does(next));
    // After the purchase there is a new offer under the same name, with an id of its own.
    EXPECT_NE(next->returnParam.value().iD, first);
    // The ids given here are those that the player has already; as no other is left, the request
    // succeeds with an empty result.
    const auto none = RequestOffer("Starter", {next->returnParam->iD});
    EXPECT_TRUE(Does(none));
    EXPECT_FALSE(none->returnParam);
}

TEST_F(PlayerMessagesTest, PacksHaveWhatTheirTablesSay)
{
    // One rare card and two epic ones, of which far_1_0 belongs to a later region and must not
    // come from a pack yet.
    WriteDataFile("PerkCards.JSON", R"([
        {"friendlyID": "rare_1_0", "cardType": "perk", "baseID": "rare_1_0", "rank": 1, "rarity": "rare", "levelUpID": "rare_1_99"},
        {"friendlyID": "rare_1_99", "cardType": "perk", "baseID": "rare_1_0", "rank": 1, "level": 99, "levelUpID": "rare_2_0",
         "levelUpCost": ["commodityCash:1"]},
        {"friendlyID": "rare_2_0", "cardType": "perk", "baseID": "rare_1_0", "rank": 2},
        {"friendlyID": "epic_1_0", "cardType": "perk", "baseID": "epic_1_0", "rank": 1, "rarity": "epic", "levelUpID": "epic_1_99"},
        {"friendlyID": "epic_1_99", "cardType": "perk", "baseID": "epic_1_0", "rank": 1, "level": 99, "levelUpID": "epic_2_0",
         "levelUpCost": ["commodityCash:1"]},
        {"friendlyID": "epic_2_0", "cardType": "perk", "baseID": "epic_1_0", "rank": 2},
        {"friendlyID": "far_1_0", "cardType": "perk", "baseID": "far_1_0", "rarity": "epic", "minRegion": 1}])");
    WriteDataFile("GachaDecks.JSON", R"([{"name": "all", "region1": ["rare_1_0", "epic_1_0"], "region2": ["far_1_0"]}])");
    // The places in the lists are rarities: 2 fixed rare cards and 1 copy make three. The 4 random
    // ones are epic or legendary; as the deck has no legendary card, the share of 0.9 goes to the
    // epic one.
    WriteDataFile("Gacha.JSON", R"([{"name": "Pack", "override": "all", "commodities": ["commodityGold:[5-7]"],
        "nFixed": [0, 2], "dups": [0, 1], "nRandom": 4, "random": [0, 0, 0.1, 0.9]}])");
    WriteDataFile("Purchase.JSON", R"([{"id": "pack", "items": ["Pack"], "costs": ["commodityHard:1"]},
                                       {"id": "two", "items": ["Pack", "commodityCash:3", "Pack"], "costs": ["commodityHard:1"]},
                                       {"id": "far", "items": ["far_1_0"], "costs": ["commodityHard:1"]}])");
    ASSERT_TRUE(Does(RequestPurchaseItem("pack")));
    EXPECT_GE(Player().Commodity("commodityGold"), 5);
    EXPECT_LE(Player().Commodity("commodityGold"), 7);
    EXPECT_EQ(Player().Commodity("rare_1_0"), 2) << "Three cards: the value counts the spare ones.";
    EXPECT_EQ(Player().Commodity("epic_1_0"), 3) << "There are no legendary ones that he could have.";
    EXPECT_FALSE(Player().HasCard("far_1_0"));
    // Seven cards and the gold.
    EXPECT_EQ(Player().veryRawRewards.value().friendlyIDs2["1"].size(), 8);
    ASSERT_TRUE(Does(RequestPurchaseItem("two")));
    const auto& packs = Player().veryRawRewards.value().friendlyIDs2;
    ASSERT_EQ(packs.size(), 3);
    // What isn't from a pack comes together under "1", though it stands between the packs in the
    // list; each pack then has a number of its own.
    EXPECT_EQ(packs.at("1"), std::vector<std::string>{"commodityCash:3"});
    EXPECT_TRUE(packs.at("2").size() == 8 && packs.at("3").size() == 8);
    EXPECT_FALSE(Does(RequestPurchaseItem("far"))) << "The player hasn't come so far.";

    const auto chances = RequestLootProb("Pack");
    ASSERT_TRUE(Does(chances));
    ASSERT_EQ(chances->returnParam.value().probs.size(), 2);
    EXPECT_EQ(chances->returnParam->probs[1].rewards, std::vector<std::string>{"epic_1_0"});
    // Four of the seven cards are epic, and epic_1_0 is the only one that he can get.
    EXPECT_FLOAT_EQ(chances->returnParam->probs[1].prob, 4 / 7.f) << "of seven cards on average";
}

TEST_F(PlayerMessagesTest, CardsRiseByTheirCopies)
{
    // Both kinds get the same cards but for unlockRank. A rank leads to the next through a card
    // between them, which holds the price: perk_1_0, perk_1_2, perk_2_0. The level of that card is
    // the number of copies needed, here 2.
    for (const auto& [file, kind, points] :
         {std::tuple("PerkCards.JSON", "perk", "perkPoints"), std::tuple("SquadCards.JSON", "squad", "gearPoints")})
        WriteDataFile(file, fmt::format(R"([
            {{"friendlyID": "{0}_1_0", "cardType": "{0}", "baseID": "{0}_1_0", "rank": 1, "level": 0, "levelUpID": "{0}_1_2", "{1}": 5,
                "unlockRank": {2}}},
            {{"friendlyID": "{0}_1_2", "cardType": "{0}", "baseID": "{0}_1_0", "rank": 1, "level": 2, "levelUpID": "{0}_2_0",
                "levelUpCost": ["commodityCash:100"], "levelUpReward": ["commodityGold:20"]}},
            {{"friendlyID": "{0}_2_0", "cardType": "{0}", "baseID": "{0}_1_0", "rank": 2, "level": 0, "levelUpID": "{0}_2_3", "{1}": 8}},
            {{"friendlyID": "{0}_2_3", "cardType": "{0}", "baseID": "{0}_1_0", "rank": 2, "level": 3, "levelUpID": "{0}_3_0",
                "levelUpCost": ["commodityCash:100"]}},
            {{"friendlyID": "{0}_3_0", "cardType": "{0}", "baseID": "{0}_1_0", "rank": 3, "level": 0}}])",
                                        kind, points, std::string_view(kind) == "perk" ? 1 : 2));
    WriteDataFile("Purchase.JSON", R"([{"id": "perk", "items": ["perk_1_0"], "costs": ["commodityCash:10"]},
                                       {"id": "squad", "items": ["squad_1_0:2"], "costs": ["commodityCash:10"]}])");
    ASSERT_TRUE(Does(RequestPurchaseItem("perk")));
    EXPECT_EQ(Player().PerkPoints(), 5);
    ASSERT_TRUE(Does(RequestPurchaseItem("perk")));
    const MetaID perk = IdOf("perk_1_0");
    // He has the card and one spare copy, and the step takes two.
    EXPECT_FALSE(Does(RequestLevelUp(perk, 1, false))) << "One copy is missing.";
    ASSERT_TRUE(Does(RequestPurchaseItemMultiple("perk", 2)));
    EXPECT_EQ(Player().veryRawRewards.value().friendlyIDs, std::vector<std::string>{"perk_1_0:1"}) << "one, and one more";
    ASSERT_TRUE(Does(RequestLevelUp(perk, 1, false)));
    EXPECT_EQ(Player().FindCard(perk)->fID, "perk_2_0");
    // Four were bought: one is the card, two are used up and one is left.
    EXPECT_EQ(Player().FindCard(perk)->value, 1) << "the copy that the first rank didn't need";
    // Four purchases at 10 and the step at 100 leave 860.
    EXPECT_EQ(Player().Cash(), 860);
    EXPECT_EQ(Player().Commodity("commodityGold"), 20);
    EXPECT_EQ(Player().veryRawRewards.value().friendlyIDs, std::vector<std::string>{"commodityGold:20"});
    EXPECT_EQ(Player().PerkPoints(), 8);
    ASSERT_TRUE(Does(RequestPurchaseItem("perk")));
    EXPECT_EQ(Player().FindCard(perk)->value, 2) << "A copy is one of all ranks.";
    ASSERT_TRUE(Does(RequestPurchaseItem("perk")));
    // Rank 2 needs three copies for the last step, and he has them now, so a further one would be
    // worthless and isn't sold.
    EXPECT_FALSE(Does(RequestPurchaseItem("perk"))) << "He has all that the highest rank takes.";

    ASSERT_TRUE(Does(RequestPurchaseItem("squad")));
    // The squad's unlockRank is 2, so at rank 1 his 5 points don't count yet; after the step he
    // brings the 8 of rank 2.
    EXPECT_EQ(Player().SquadPoints(), 0) << "He is still locked.";
    ASSERT_TRUE(Does(RequestLevelUp(IdOf("squad_1_0"), 1, false)));
    EXPECT_EQ(Player().SquadPoints(), 8);
    EXPECT_EQ(Player().Cash(), 730);
}

TEST_F(PlayerMessagesTest, UpgradesTakeTheirTime)
{
    // One waiting time for each step. The first is 0, so the test sees a step that is done at once
    // and then one that takes 600 seconds.
    WriteDataFile("SniperWeapon.JSON", R"([{"friendlyID": "rifle", "cardType": "weapon", "deliveryTimes": [0, 600, 600]}])");
    WriteDataFile("SniperWeaponPart.JSON", R"([
        {"friendlyID": "scope1", "cardType": "wpart", "baseWeaponID": "rifle", "levelUpID": "scope2", "levelUpCost": ["commodityCash:100"]},
        {"friendlyID": "scope2", "cardType": "wpart", "baseWeaponID": "rifle", "level": 2}])");
    WriteDataFile("Purchase.JSON", R"([{"id": "rifle", "items": ["rifle", "scope1"], "costs": ["commodityCash:0"]}])");
    ASSERT_TRUE(Does(RequestPurchaseItem("rifle")));
    const MetaID rifle = IdOf("rifle");
    const MetaID scope = IdOf("scope1");
    EXPECT_TRUE(Does(RequestAttachIIDs(rifle, {scope})));
    EXPECT_EQ(Player().FindCard(rifle)->assignedIIDs, CardMessage::Ids{scope});

    EXPECT_TRUE(Does(RequestLevelUp(scope, 1, false)));
    // The card is still scope1 after the first step; the value counts the steps until scope2 is
    // reached.
    EXPECT_EQ(Player().FindCard(scope)->value, 1) << "The first takes no time.";
    EXPECT_TRUE(Does(RequestLevelUp(scope, 1, false)));
    EXPECT_TRUE(Player().FindCard(scope)->ValidTimeTillUpgrade());
    EXPECT_FALSE(Does(RequestLevelUp(scope, 1, false))) << "One after the other.";
    // Two steps were paid, and the refused third one cost nothing.
    EXPECT_EQ(Player().Cash(), 800);
    EXPECT_TRUE(Does(RequestFinishLevelUp(scope)));
    EXPECT_EQ(Player().Hard(), 24) << "for ten minutes";
    EXPECT_EQ(Player().FindCard(scope)->fID, "scope2");
    EXPECT_FALSE(Does(RequestLevelUp(scope, 1, true))) << "There is nothing beyond.";
    // The list replaces what was attached, so an empty one takes everything off.
    EXPECT_TRUE(Does(RequestAttachIIDs(rifle, {})));
    EXPECT_TRUE(Player().FindCard(rifle)->assignedIIDs.empty());
}

TEST_F(PlayerMessagesTest, UpgradesCanBeHadAtOnce)
{
    // At these rates 600 seconds cost 6 hard, 100 cash cost 1, and each second of a chest costs 1.
    WriteDataFile("TweakG_WW500061.JSON",
                  R"({"timeToHard": [0, 0, 3600, 36], "timeChestToHard": [0, 0, 3600, 3600], "cashToHard": [0, 0, 200, 2]})");
    WriteDataFile("SniperWeapon.JSON",
                  R"([{"friendlyID": "gun", "initialParts": ["grip_0"], "deliveryTimes": [600], "weaponPoints": 10}])");
    WriteDataFile("SniperWeaponPart.JSON", R"([
        {"friendlyID": "grip_0", "baseWeaponID": "gun", "levelUpID": "grip_1", "levelUpCost": ["commodityCash:100"], "weaponPoints": 1},
        {"friendlyID": "grip_1", "baseWeaponID": "gun", "level": 1, "weaponPoints": 5}])");
    WriteDataFile("MiscCards.JSON", R"([{"friendlyID": "chest_0", "levelUpID": "chest_1", "levelUpTime": 10}, {"friendlyID": "chest_1"}])");
    WriteDataFile("HeroCards.JSON", R"([
        {"friendlyID": "heroHero_1_1", "levelUpID": "heroHero_1_2", "levelUpCost": ["commodityXP:40"], "levelUpReward": ["commodityGold:3"]},
        {"friendlyID": "heroHero_1_2", "levelUpID": "heroHero_1_3", "levelUpCost": ["commodityXP:40"]}, {"friendlyID": "heroHero_1_3"}])");
    WriteDataFile("Purchase.JSON", R"([{"id": "gun", "items": ["gun", "chest_0"], "costs": ["commodityCash:0"]}])");
    ASSERT_TRUE(Does(RequestPurchaseItem("gun")));
    // 10 for the gun and 1 for the grip that comes with it; the better grip makes it 15.
    EXPECT_EQ(Player().WeaponPoints(), 11);
    ASSERT_TRUE(Does(RequestStartLevelUp("grip_0", true)));
    EXPECT_EQ(Player().Hard(), 23) << "6 for the time, 1 for the cash";
    EXPECT_EQ(Player().Cash(), 1000);
    EXPECT_EQ(Player().WeaponPoints(), 15);
    ASSERT_TRUE(Does(RequestLevelUp(IdOf("chest_0"), 1, true)));
    // The chest takes 10 seconds at its own rate, which leaves 13 of 23. At the rate for weapons
    // it would have been far less.
    EXPECT_EQ(Player().Hard(), 13);
    EXPECT_TRUE(Player().HasCard("chest_1"));

    // Even when it is to go at once, experience can't be replaced by hard: two levels would take
    // 80.
    EXPECT_FALSE(Does(RequestLevelUp(IdOf("heroHero_1_1"), 2, true))) << "His experience is enough for one.";
    EXPECT_TRUE(Does(RequestLevelUp(IdOf("heroHero_1_1"), 1, true)));
    EXPECT_TRUE(Player().HasCard("heroHero_1_2"));
    EXPECT_EQ(Player().Commodity("commodityGold"), 3);
}

// With 0 the player opens the drop, and with -1 he asks for the next. Asking succeeds even when
// nothing is due, but then it changes nothing.
TEST_F(PlayerMessagesTest, SupplyDropsComeInTime)
{
    WriteDataFile("Gacha.JSON", R"([{"name": "Supply", "commodities": ["commodityCash:200"]}])");
    const auto drops = [] { return Player().FindCard("miscSupplyDrop")->genericIntA; };
    EXPECT_EQ(drops(), (std::vector<std::int64_t>{1, 0}));
    EXPECT_TRUE(Does(RequestUpdateLootDrop(0)));
    EXPECT_EQ(Player().Cash(), 1200);
    EXPECT_FALSE(Does(RequestUpdateLootDrop(0))) << "It is empty.";
    EXPECT_TRUE(Does(RequestUpdateLootDrop(-1)));
    EXPECT_EQ(drops(), (std::vector<std::int64_t>{1, 0}));
    EXPECT_TRUE(Does(RequestUpdateLootDrop(-1)));
    EXPECT_EQ(drops(), (std::vector<std::int64_t>{1, 0})) << "The next one isn't due yet.";

    // This also removes lootDropTime, so the next drop is due at once.
    WriteDataFile("TweakG_WW500061.JSON", "{}"); // Without a wait.
    // The order counts: first the next drop is fetched, then it is opened. && keeps it and stops
    // if the first fails.
    EXPECT_TRUE(Does(RequestUpdateLootDrop(-1)) && Does(RequestUpdateLootDrop(0)));
    EXPECT_EQ(Player().Commodity("miscSupplyDrop"), 1) << "The next one is epic.";
    EXPECT_TRUE(Does(RequestUpdateLootDrop(-1)));
    EXPECT_EQ(drops(), (std::vector<std::int64_t>{2, 1}));
}

TEST_F(PlayerMessagesTest, PlayersHaveNamesAndFriends)
{
    // The first name is free and the second costs 1 hard; the empty one is refused and costs
    // nothing, so 29 are left.
    EXPECT_TRUE(Does(RequestProfileRename("Zoë")));
    EXPECT_TRUE(Does(RequestProfileRenameCost("Zoé")));
    EXPECT_FALSE(Does(RequestProfileRename("")));
    EXPECT_EQ(Player().GetPlayerName(), "Zoé");
    EXPECT_EQ(Player().Hard(), 29);
    // Stored so that there is something private to look for when the other player peeks at this
    // profile.
    EXPECT_TRUE(Does(RequestSetClientDataIndex({{ClientDataIndex::Tutorial}}, {"mine"})));
    const MetaID first = Player().GetAnalID();
    const std::string invitation = Player().InviteID();
    // Has to be asked for by the first player, before the device changes to the second, who will
    // redeem it.
    const auto code = RequestGenerateCode();
    ASSERT_TRUE(Does(code));

    BootAnotherPlayer();
    EXPECT_FALSE(Does(RequestRedeemInvite(Player().InviteID()))) << "his own";
    EXPECT_TRUE(Does(RequestRedeemInvite(invitation)));
    // An invitation counts once for each guest, so only 7 cash come in all.
    EXPECT_FALSE(Does(RequestRedeemInvite(invitation)));
    EXPECT_EQ(Player().Cash(), 1007);
    const auto peek = RequestPeekProfile(first);
    ASSERT_TRUE(Does(peek));
    EXPECT_EQ(peek->returnParam.value().name.text, "Zoé");
    EXPECT_FALSE(peek->returnParam->cards.empty());
    EXPECT_EQ(std::ranges::count(peek->returnParam->cards, "miscClientData", &MetaCard::fID), 0) << "Nobody else may read that.";

    const std::string& text = code->returnParam.value().code;
    EXPECT_FALSE(Does(RequestTransferProfile("guess", "", "")));
    EXPECT_FALSE(Does(RequestTransferProfile("", "", "")));
    // Verifying doesn't use the code up, as the transfer after it still works.
    EXPECT_TRUE(Does(RequestVerifyCode(text, "", "")));
    EXPECT_TRUE(Does(RequestTransferProfile(text, "", "")));
    // The device now plays as the first player, with his name and his hard; the second one's cash
    // is no longer seen here.
    EXPECT_EQ(Player().GetPlayerName(), "Zoé");
    EXPECT_EQ(Player().Hard(), 29);
    EXPECT_FALSE(Does(RequestTransferProfile(text, "", ""))) << "A code works once.";
}

TEST_F(PlayerMessagesTest, OnlyOurOwnPeopleHaveRightsOverOthers)
{
    // Kept before the device changes hands, since the test comes back to this player at the end.
    const PlayerIdentity player = GetIdentity();
    const MetaID publicID = Player().GetAnalID();
    BootAnotherPlayer();
    EXPECT_FALSE(Does(RequestBanProfile(publicID, 0, 1)));
    EXPECT_FALSE(Does(RequestGiftOtherUser(Player().GetAnalID(), "commodityHard:1000")));
    EXPECT_FALSE(Does(RequestAdminGetAdmins()));

    const PlayerIdentity admin = GetIdentity();
    BecomeStaff("6307");
    EXPECT_TRUE(Does(RequestBanProfile(publicID, 1, 1))) << "A moderator may do that in chats.";
    // The list builds all five requests before the first is awaited, so they are made while he is
    // a moderator. The last tries to ban himself in chats.
    for (const auto& refused : {RequestBanProfile(publicID, 0, 1), RequestGiftOtherUser(Player().GetAnalID(), "commodityHard:1000"),
                                RequestAdminChangePlayerRole(Player().GetAnalID(), MetaChatUserRole::GameAdmin),
                                RequestAdminReplaceProfileName(publicID, "Rude"), RequestBanProfile(Player().GetAnalID(), 1, 0)})
        EXPECT_FALSE(Does(refused)) << refused->RequestID();
    // From here on the same player is a game admin.
    BecomeStaff();
    EXPECT_TRUE(Does(RequestGiftOtherUser(publicID, "commodityHard:5")));
    // An empty name asks the server to choose one, which the peek below confirms.
    EXPECT_TRUE(Does(RequestAdminReplaceProfileName(publicID, "")));
    const auto renamed = RequestPeekProfile(publicID);
    EXPECT_TRUE(Does(renamed));
    EXPECT_FALSE(renamed->returnParam.value().name.text.empty()) << "The server has chosen one.";
    EXPECT_TRUE(Does(RequestAdminReplaceProfileName(publicID, "Nobody")));
    EXPECT_TRUE(Does(RequestBanProfile(publicID, 0, 1)));
    const auto bans = RequestAdminRecentBans();
    ASSERT_TRUE(Does(bans));
    // The moderator's ban in chats and the admin's from the game are kept side by side, and both
    // are lifted together below.
    ASSERT_EQ(bans->returnParam.value().size(), 2) << "one of them in chats";
    EXPECT_EQ(bans->returnParam->front().name.text, "Nobody");

    // Needs a real boot as the banned player, as the ban has to show at the login; the error type
    // proves that it isn't another failure.
    EXPECT_FALSE(BootPlayer(player));
    EXPECT_EQ(ServerDataManager::Instance()->GetErrorType(), ServerErrorType::ProfileBlocked);
    EXPECT_TRUE(BootPlayer(admin));
    EXPECT_TRUE(Does(RequestAdminUnban(*bans->returnParam)));
    EXPECT_TRUE(BootPlayer(player));
    // 30 and the gift of 5, which has outlived the ban.
    EXPECT_EQ(Player().Hard(), 35);
    EXPECT_EQ(Player().GetPlayerName(), "Nobody");
}

TEST_F(PlayerMessagesTest, NothingIsForNothing)
{
    UseSample();
    // A short summary is enough here: a request that took a payment or gave a card would change
    // one of the three numbers.
    const auto has = [] { return fmt::format("{} cards, {} cash, {} hard", Player().GetCards().size(), Player().Cash(), Player().Hard()); };
    const std::string before = has();
    // Functions and not requests, so each is sent in its turn, after the one before has been
    // checked.
    const std::function<std::shared_ptr<RequestHandle>()> refused[] = {
        [] { return RequestStartLevelUp("miscChest_2_0", false); },         [] { return RequestStartLevelUp("wpartRifleAmmo_1", false); },
        [] { return RequestStartLevelUp("wpartRifleHeavyAmmo_0", false); }, // He has no such rifle.
        [] { return RequestSellCards({IdOf("commodityCash")}); },           [] { return RequestConsumeToken({IdOf("weaponRifle")}); },
        [] { return RequestConsumeToken({IdOf("commodityCash")}); },        [] { return RequestPurchaseEnergy("weaponRifleEnergy", 1); },
    };
    for (const auto& request : refused) {
        // The difference of the pointers is the index in the list, which names the culprit when a
        // check fails.
        EXPECT_FALSE(Does(request())) << &request - refused;
        EXPECT_EQ(has(), before) << &request - refused;
    }
    EXPECT_TRUE(Does(RequestConsumeToken({IdOf("commoditySlowMo")})));
    EXPECT_TRUE(Does(RequestStartLevelUp("wpartRifleAmmo_0", false)));
    // The upgrade that he may have costs 50, and the token before it no cash.
    EXPECT_EQ(Player().Cash(), 950);

    BecomeStaff();
    // Added to what he has, the largest 64-bit number would overflow. So gifts are refused by
    // their sum, even from an admin.
    EXPECT_FALSE(Does(RequestGiftOtherUser(Player().GetAnalID(), "commodityCash:9223372036854775807")));
    EXPECT_FALSE(Does(RequestGiftOtherUser(Player().GetAnalID(), "miscChest_1_0:9223372036854775806")));
    EXPECT_TRUE(Does(RequestGiftOtherUser(Player().GetAnalID(), "miscChest_1_1")));
    EXPECT_TRUE(Does(RequestSellCards({IdOf("miscChest_1_1")})));
    EXPECT_EQ(Player().Cash(), 950);
}

TEST_F(PlayerMessagesTest, OnlyOneChestUnlocksAtATime)
{
    UseSample();
    // Lets everybody send the debug requests, without which the chests couldn't be handed out
    // here.
    Files::Replace(serverFolder.path / "Testers.txt", "all");
    ASSERT_TRUE(Does(DebugRequestAddReward({"miscChest_1_0", "miscChest_1_0"})));
    std::vector<MetaID> chests;
    // The two chests have the same name and differ only in their ids, so IdOf couldn't tell them
    // apart.
    for (const SharedCard& card : Player().GetCards())
        if (card->fID == "miscChest_1_0")
            chests.push_back(card->iID);
    ASSERT_EQ(chests.size(), 2);
    EXPECT_FALSE(Does(RequestSellCards({chests[0]}))) << "It's locked.";
    EXPECT_TRUE(Does(RequestLevelUp(chests[0], 1, false)));
    EXPECT_FALSE(Does(RequestLevelUp(chests[1], 1, false)));
    // Opening at once doesn't use the one place where a chest unlocks, so it works while the first
    // is still waiting.
    EXPECT_TRUE(Does(RequestLevelUp(chests[1], 1, true)));
    EXPECT_TRUE(Does(RequestSellCards({chests[1]})));
    // The first has to be finished before it is sold, as a locked chest isn't taken.
    EXPECT_TRUE(Does(RequestFinishLevelUp(chests[0])) && Does(RequestSellCards({chests[0]})));
}

TEST_F(PlayerMessagesTest, ShieldsLastAsLongAsTheirOfferSays)
{
    UseSample();
    const std::int64_t diamonds = Player().Hard();
    const auto getTime = [] {
        // Rounded, because a moment has passed since the purchase: 59 minutes and 59 seconds have
        // to count as one hour.
        return std::chrono::round<std::chrono::hours>(Player().FindCard("miscCrown_581310")->timeStamps.at(0).SpanToServer()).count();
    };
    ASSERT_TRUE(Does(RequestPurchaseItem("pvpShield")));
    EXPECT_EQ(getTime(), 1);
    ASSERT_TRUE(Does(RequestPurchaseItem("pvpShield")));
    EXPECT_EQ(getTime(), 2) << "Another one prolongs it.";
    // Two purchases at 5 each.
    EXPECT_EQ(Player().Hard(), diamonds - 10);
}

TEST_F(PlayerMessagesTest, ClientsThatLieGetNothing)
{
    UseSample();
    // "old" has an end in the past. "vip" may be bought repeatedly, yet a second purchase right
    // after the first is among the refusals below.
    Files::Replace(serverFolder.path / "content/server/Shop.json", R"({"offers": {"Starter": [
        {"ID": "old", "Cost": "commodityCash:1", "Rewards": ["commodityHard:2000"], "EndTime": "1577836800000000000"}], "VIP": [
        {"ID": "vip", "Cost": "commodityHard:10", "Rewards": ["miscSub2"], "isRepeatable": true}]}})");
    ASSERT_TRUE(Does(RequestOffers({"VIP"})) && Does(RequestOfferBuy("vip")));
    // Looked up once and before the refusals, so that these requests are about cards that he
    // really has.
    const MetaID weapons = IdOf("equipWeaponStory"), perks = IdOf("equipPerkStory"), rifle = IdOf("weaponRifle"),
                 perk = IdOf("perkCalm_1_0");
    const MetaID none = MetaID::Empty();
    // The whole cards as text, so that even a changed slot or time stamp is seen, and not just a
    // changed number.
    const auto has = [] {
        std::string cards;
        for (const SharedCard& card : Player().GetCards())
            cards += ToJson(*card) + "\n";
        return cards;
    };
    const std::string before = has();
    // Scores without a match, closed missions, offers that have ended, cards in wrong places, the
    // same perk twice, lists and texts far too long, and debug requests from somebody who isn't a
    // tester.
    const std::function<std::shared_ptr<RequestHandle>()> refused[] = {
        [] { return RequestArenaSetScore("mdeArena", "1", 2'147'483'647, 5, 0); },
        [] { return RequestStartMission("mdeRifle", "3", "", "", 0); },
        [] { return RequestStartMission("mdeBoss", "1", "", "", 0); },
        [] { return RequestStartMission("islCash", "1", "", "", 0); },
        [] { return RequestStartMission("mdeArena", "1", "", "", -3); },
        [] { return RequestOfferBuy("old"); },
        [] { return RequestOfferBuy("vip"); },
        [] { return RequestPurchaseItem("packSquadSure"); },
        [&] { return RequestAttachIIDs(weapons, {IdOf("commodityCash")}); },
        [&] { return RequestAttachIIDs(weapons, {none, rifle}); }, // The place of another type.
        [&] { return RequestAttachIIDs(weapons, {weapons}); },
        [&] { return RequestAttachIIDs(perks, {perk, perk}); },
        [&] { return RequestAttachIIDs(perks, CardMessage::Ids(100'000, none)); },
        [&] { return RequestAttachIIDs(rifle, {IdOf("squadMila_1_0")}); },
        [&] { return RequestCollectRewards({rifle}); },
        [] { return RequestSetClientDataIndex({{ClientDataIndex::Tutorial}}, {std::string(50'000'000 / 100, 'x')}); },
        [] { return DebugRequestAddReward({"commodityHard:1000000"}); },
        [] { return DebugRequestRemoveAllCards(); },
    };
    for (const auto& request : refused) {
        EXPECT_FALSE(Does(request())) << &request - refused;
        EXPECT_EQ(has(), before) << &request - refused;
    }
    // The same cards in their right places are accepted, which shows that the refusals were about
    // the places. An empty id keeps a place free, so the perk can stand in the second.
    EXPECT_TRUE(Does(RequestAttachIIDs(weapons, {rifle})));
    EXPECT_TRUE(Does(RequestAttachIIDs(perks, {none, perk})));

    // Now he is on the list, after another name on the same line. What was refused above, a debug
    // reward and a mission not yet open to him, is granted.
    Files::Replace(serverFolder.path / "Testers.txt", "nobody " + Player().GetProfile().adminID);
    EXPECT_TRUE(Does(DebugRequestAddReward({"commodityHard:5"})));
    EXPECT_TRUE(Does(RequestStartMission("mdeRifle", "3", "", "", 0)));
}

TEST_F(PlayerMessagesTest, AMissionBringsWhatItCan)
{
    UseSample();
    EXPECT_FALSE(Does(RequestEndMission2({.win = true, .objectives = std::vector{true}}, "", ""))) << "He hasn't begun one.";
    const MetaEndMissionData victory{.win = true, .objectives = std::vector{true}, .extraCashBonus = 20};
    ASSERT_TRUE(Does(RequestStartMission("mdeRifle", "1", "", "", 0)));
    // Asked in the same moment as the start. The three seconds that World::Frame lets pass are
    // enough for the server to believe it.
    EXPECT_FALSE(Does(RequestEndMission2(victory, "", ""))) << "Nobody wins at once.";
    World::Frame(3);
    EXPECT_TRUE(Does(RequestEndMission2(victory, "", "")));
    // The mission brings 200; the bonus of 20 that the game claims isn't paid, as he owns nothing
    // that gives one.
    EXPECT_EQ(Player().Cash(), 1200) << "He has nothing that would bring him more.";
    EXPECT_EQ(Player().Commodity("commodityGCash"), 1200);

    const auto lie = [] {
        // Taken inside, so that what he pays between two calls for the perk and the offer doesn't
        // enter the difference.
        const std::int64_t before = Player().Cash();
        EXPECT_TRUE(Does(RequestStartMission("mdeRifle", "1", "", "", 0)));
        World::Frame(3);
        EXPECT_TRUE(Does(RequestEndMission2(
            {.win = true, .objectives = std::vector{true}, .headShotBase = 2'000'000'000, .headShots = 99, .extraCashBonus = 2'000'000'000},
            "", "")));
        return Player().Cash() - before;
    };
    // The mission is won already, so it brings 20 of its 200. Of 99 claimed shots three are paid,
    // at 10 each, and the claimed base is ignored.
    EXPECT_EQ(lie(), 20 + 30) << "a tenth of the reward, and three shots in the head";
    ASSERT_TRUE(Does(RequestPurchaseItem("perkBounty")));
    EXPECT_EQ(lie(), 20 + 60) << "This perk could double these.";
    ASSERT_TRUE(Does(RequestOffers({"VIP"})) && Does(RequestOfferBuy("vip7")));
    // The fifth is taken of the 20 for the mission, which gives 4, and not of the shots.
    EXPECT_EQ(lie(), 20 + 60 + 4) << "VIPs get a fifth more.";

    EXPECT_TRUE(Does(RequestStartMission("mdeRifle", "2", "", "", 0))) << "The first has opened it.";
    // Losing needs no wait, unlike winning: there is no World::Frame before it.
    EXPECT_TRUE(Does(RequestEndMission2({}, "", "")));
    // The first victory and the three in lie().
    EXPECT_EQ(Player().Commodity("commodityWinSingle"), 4);
    EXPECT_EQ(Player().Commodity("commodityLoseSingle"), 1);

    EXPECT_TRUE(Does(RequestStartMission("islArena", "1", "", "", 1))) << "The arena is also on the islands, which are closed.";
    const std::int64_t energy = Player().Commodity("commodityEnergy");
    // Three energies are staked at once, and the reward below grows with them.
    ASSERT_TRUE(Does(RequestStartMission("mdeArena", "1", "", "", 3)));
    EXPECT_EQ(Player().Commodity("commodityEnergy"), energy - 3);
    World::Frame(3);
    EXPECT_TRUE(Does(RequestEndMission2({.win = true, .heroPointsBonusPercent = 100, .score = 900}, "", "")));
    EXPECT_EQ(Player().Commodity("commodityArenaHero"), 30) << "He has no perk that doubles them.";
    // The score has to be the one with which the mission ended, 900; one point more is refused.
    EXPECT_FALSE(Does(RequestArenaSetScore("mdeArena", "1", 901, 5, 0)));
    EXPECT_TRUE(Does(RequestArenaSetScore("mdeArena", "1", 900, 5, 0)));
    EXPECT_TRUE(Does(RequestArenaSetScore("mdeArena", "1", 900, 5, 0))) << "The game may ask again.";
}

TEST_F(PlayerMessagesTest, WhatComesAgainCountsOnce)
{
    const auto send = [](std::int32_t number, const std::string& advert) {
        // Sets the number of the next message by hand, which is how a repeated or late message is
        // made here.
        ServerDataManager::Instance()->SetMsgNonce(number);
        return Does(RequestAdvertReward(advert, false));
    };
    EXPECT_TRUE(send(70, "PvPChestExtra"));
    EXPECT_EQ(Player().Cash(), 1100);
    EXPECT_TRUE(send(70, "PvPChestExtra")) << "It gets its first answer.";
    // A number below the last one isn't answered again but refused.
    EXPECT_FALSE(send(69, "PvPChestExtra"));
    // After the restart 70 is still known, so the last number and its answer are kept with the
    // player. Of the five messages just 70 and 71 are paid, once each.
    RestartServer();
    EXPECT_TRUE(send(70, "PvPChestExtra"));
    EXPECT_TRUE(send(71, "PvPChestExtra"));
    EXPECT_EQ(Player().Cash(), 1200);
}

TEST_F(PlayerMessagesTest, PostWaitsUntilItIsOpened)
{
    std::vector<MetaMessage> post;
    // Takes the place of the usual handler, so it must pass on the other lines; otherwise the cash
    // and hard checked below would never change.
    ServerDataManager::Instance()->RegisterLineHandler(Bind([&](const JsonValue& line) {
        if (line["CID"] == JsonValue(static_cast<int>(MetaMessageResponseID::ResponseMessages)))
            post = ReadRecord<std::vector<MetaMessage>>(line);
        else
            Player().HandleMessages(line);
    }));
    Files::Replace(serverFolder.path / "Testers.txt", "all");
    EXPECT_TRUE(Does(DebugRequestAddPost(true, "TX_Title", "TX_Text", "commodityCash:50", {"commodityHard:1"}, false)));
    EXPECT_TRUE(Does(DebugRequestAddPost(false, "TX_Title", "TX_Text", "GOTO:SHOP", {"TX_Go"}, false)));
    // Both messages have to come back from what the server has saved.
    RestartServer();
    ASSERT_TRUE(Does(SendRequest("PostBox2")));
    ASSERT_EQ(post.size(), 2U);
    EXPECT_EQ(post[0].PreviewCard(), "commodityCash:50");
    EXPECT_EQ(post[1].Text(3), "GOTO:SHOP");
    // The ids are copied now, as the next PostBox2 replaces the whole list.
    const CardMessage reward{.u = CardMessage::Ids{post[0].internalID}}, text{.u = CardMessage::Ids{post[1].internalID}};

    EXPECT_TRUE(Does(SendRequest("ActionPost", reward)));
    // The card in the preview and the reward beside it are both paid: 50 cash and 1 hard.
    EXPECT_EQ(Player().Cash(), 1050);
    EXPECT_EQ(Player().Hard(), 31);
    EXPECT_FALSE(Does(SendRequest("ActionPost", reward))) << "It is gone.";
    EXPECT_TRUE(Does(SendRequest("ReadPost", text)));
    ASSERT_TRUE(Does(SendRequest("PostBox2")));
    ASSERT_EQ(post.size(), 1U);
    // Reading leaves the message in the box and just marks it; it goes only when it is dismissed.
    EXPECT_TRUE(post[0].IsRead());
    EXPECT_TRUE(Does(SendRequest("DismissPost", text)));
    ASSERT_TRUE(Does(SendRequest("PostBox2")));
    EXPECT_TRUE(post.empty());
}

TEST_F(PlayerMessagesTest, PlayersOfEarlierVersionsGoOn)
{
    const PlayerIdentity identity = GetIdentity();
    // The file is named after the private id of the player, which the game keeps to itself.
    const auto file = serverFolder.path / "players" / (identity.profileID.Text() + ".json");
    JsonValue player = JsonValue::Parse(Files::Read(file).value());
    // Makes a save as it was before players had public ids.
    player.TryGet<JsonMembers>()->erase("publicID");
    Files::Replace(file, player.ToText());
    // The running server holds the player in memory, so it has to start again to read the changed
    // file.
    RestartServer();
    ASSERT_TRUE(Boot());
    EXPECT_EQ(Player().GetUID(), identity.profileID);
    const MetaID publicID = Player().GetAnalID();
    EXPECT_TRUE(publicID.Valid());
    // The public id goes to others, so it must not be the one by which he logs in.
    EXPECT_NE(publicID, identity.profileID);
    RestartServer();
    ASSERT_TRUE(Boot());
    // After one more restart the id is the same, so it was saved and isn't made anew at each
    // start.
    EXPECT_EQ(Player().GetAnalID(), publicID);
}

TEST_F(PlayerMessagesTest, AnAccountsNameIsNoProof)
{
    const LoginIDs ann{.accountID = "ann", .provider = "G"};
    const MetaID first = Player().GetUID();
    // Links the account to the present player; after that, creating a profile with the same ids
    // leads back to him.
    ASSERT_TRUE(Does(RequestQueryGameCentre2(ann)));
    EXPECT_TRUE(Does(RequestCreateProfile2(ann)));
    EXPECT_EQ(Player().GetUID(), first) << "She has shown that it's hers.";
    // Without this file the server has no proof that the account belongs to anybody. The name
    // alone then brings a new player and not the old one. There is no restart, so the file is read
    // when it is asked for.
    std::filesystem::remove(serverFolder.path / "Accounts.txt");
    EXPECT_TRUE(Does(RequestCreateProfile2(ann)));
    EXPECT_NE(Player().GetUID(), first);
    EXPECT_TRUE(Does(RequestQueryGameCentre2(ann)));
    EXPECT_FALSE(Player().DoesProfilePermutationInferSocialAccount());
}

TEST_F(PlayerMessagesTest, EnergyComesBack)
{
    UseSample();
    EXPECT_EQ(Player().Energy(), 10);
    EXPECT_TRUE(Does(RequestConsume(IdOf("commodityEnergy"), 7)));
    // 10 less 7 and one bought give 4; at the same moment nothing has grown back.
    EXPECT_TRUE(Does(RequestPurchaseEnergy("commodityEnergy", 1)));
    EXPECT_EQ(Player().Commodity("commodityEnergy"), 4);
    SetFaults(R"({"secondsAhead": 1090})"); // Three come in 1080 seconds.
    EXPECT_TRUE(Does(RequestPurchaseEnergy("commodityEnergy", 1)));
    // In 1090 seconds three have come at 360 seconds each: 4 + 3 + 1 are 8. Buying first and
    // collecting later would have to give the same number.
    EXPECT_EQ(Player().Commodity("commodityEnergy"), 8) << "What has come is collected first.";
    SetFaults(R"({"secondsAhead": 86400})");
    EXPECT_TRUE(Does(RequestConsume(IdOf("commodityEnergy"), 9)));
    // After a day far more than ten would have come, but the card stops at 10, and 9 are used.
    EXPECT_EQ(Player().Commodity("commodityEnergy"), 1) << "The card holds ten.";
}

TEST_F(PlayerMessagesTest, NamesHaveTheirRules)
{
    WriteDataFile("TweakG_WW500061.JSON", R"({"renameCost": ["commodityHard:1"], "renameCoolDownMins": 10, "playerMaxNameLength": 4,
                                              "permit4730F": 1024})");
    // Five characters where four are allowed, a line break, and names of nothing but spaces, even
    // the wide one of East Asian scripts.
    for (const char* name : {"Zoë P", "a\nb", "  ", "\u3000"})
        EXPECT_FALSE(Does(RequestProfileRename(name))) << name;
    // Four characters but five bytes in UTF-8, so it passes only because characters are counted.
    EXPECT_TRUE(Does(RequestProfileRename("Zoë!")));
    EXPECT_FALSE(Does(RequestProfileRename("Zoé"))) << "Only the first is free.";
    EXPECT_TRUE(Does(RequestProfileRenameCost("Zoé")));
    EXPECT_FALSE(Does(RequestProfileRenameCost("Zoe"))) << "It is too early.";
    EXPECT_TRUE(Player().GetProfile().renameCool.IsInTheFuture());
    // One second after the ten minutes since the last change.
    SetFaults(R"({"secondsAhead": 601})");
    EXPECT_TRUE(Does(RequestProfileRenameCost("Zoe")));
    EXPECT_EQ(Player().Hard(), 28);
    BecomeStaff();
    // Beyond the ten minutes after the second change too, so the refusal below comes from the ban
    // on renaming and not from the wait.
    SetFaults(R"({"secondsAhead": 1300})");
    EXPECT_TRUE(Does(RequestAdminRenameBan(Player().GetAnalID(), 1)));
    EXPECT_FALSE(Does(RequestProfileRenameCost("Rude")));
}

TEST_F(PlayerMessagesTest, NothingLocksPlayersOut)
{
    // With all rights, so that the messages are turned down for what they contain and not for who
    // sends them.
    BecomeStaff();
    const MetaID self = Player().GetAnalID();
    const std::pair<const char*, CardMessage> messages[] = {
        {"ProfileLanguageChange", {.s = CardMessage::Texts{"\"x\""}}},
        {"AdminReplaceProfileName", {.s = CardMessage::Texts{"\x01\x02"}, .u = CardMessage::Ids{self}}},
        {"BanProfile", {.i = CardMessage::Numbers{1, 10'000'000}, .u = CardMessage::Ids{self}}},
    };
    for (const auto& [type, message] : messages) {
        // Awaited by hand, as an error is expected here and Does would report it as a failure.
        const auto request = SendRequest(type, message);
        Await(*request);
        EXPECT_TRUE(request->ResponseError()) << type;
        // Had the server saved one of these values, the profile might no longer be readable at the
        // next login.
        EXPECT_TRUE(Boot()) << type;
    }
    EXPECT_TRUE(Does(RequestQueryGameCentre2({})));
    EXPECT_TRUE(Does(RequestGetCards())) << "The one before was counted.";

    // Banning himself is the simplest way to be banned in a running session; there is no boot
    // between this and the next request.
    EXPECT_TRUE(Does(RequestBanProfile(self, 0, 1)));
    const auto request = RequestGetCards();
    Await(*request);
    EXPECT_EQ(request->ErrorType(), ServerErrorType::ProfileBlocked) << "A ban holds at once.";
}

TEST_F(PlayerMessagesTest, EachGameLearnsWhatHasChanged)
{
    // A multiset, so that a line sent twice is seen, and the lines of removed cards can be
    // counted.
    std::multiset<MetaMessageResponseID> lines;
    ServerDataManager::Instance()->RegisterLineHandler(Bind([&](const JsonValue& line) {
        // Notes the kind of the line and passes it on, so that the profile goes on changing as in
        // a game.
        lines.insert(static_cast<MetaMessageResponseID>(line["CID"].As<std::int32_t>()));
        Player().HandleMessages(line);
    }));
    const auto code = RequestGenerateCode();
    EXPECT_TRUE(Does(code));
    // The session is kept to speak later as the first device, after this one has become another.
    const MetaID first = Player().GetAnalID(), session = Player().GetSessionID();
    const std::size_t count = Player().GetCards().size();
    lines.clear();
    EXPECT_TRUE(Does(RequestRegisterNotificationsFB(1, "", "", 0)));
    EXPECT_EQ(lines, std::multiset{MetaMessageResponseID::ResponseProfile}) << "and nothing more";

    WriteDataFile("HotTweakG_WW500061.JSON", R"({"tweakVersion": 5})");
    // Consuming nothing changes no card; it is just a message whose answer can bring the news of
    // the tuning.
    EXPECT_TRUE(Does(RequestConsume(IdOf("commoditySlowMo"), 0)));
    EXPECT_TRUE(Player().newHotTweak);
    EXPECT_TRUE(Does(RequestHotTweak()));
    lines.clear();
    EXPECT_TRUE(Does(RequestConsume(IdOf("commoditySlowMo"), 0)));
    // Once the tuning has been fetched, the same message brings no lines at all.
    EXPECT_TRUE(lines.empty());

    BootAnotherPlayer();
    EXPECT_TRUE(Does(RequestPeekProfile(first)));
    // The second player's device takes over the first profile, cards included.
    EXPECT_TRUE(Does(RequestTransferProfile(code->returnParam.value().code, "", "")));
    // What each device has been told must outlive the restart, or the first one wouldn't hear that
    // its cards are gone.
    RestartServer();
    // The first device goes on.
    ServerDataManager::Instance()->SetSender(session.Text(), "1");
    // Well above the numbers used so far, so that the server doesn't take the message for a
    // repeated one.
    ServerDataManager::Instance()->SetMsgNonce(50);
    lines.clear();
    EXPECT_TRUE(Does(RequestRegisterNotificationsFB(1, "", "", 0)));
    // One line for each card that the first device had when it was counted.
    EXPECT_EQ(lines.count(MetaMessageResponseID::ResponseRemoveCard), count) << "They are on the other device now.";
    lines.clear();
    EXPECT_TRUE(Does(RequestRegisterNotificationsFB(1, "", "", 0)));
    // The removal is told once; the next answer has nothing new.
    EXPECT_TRUE(lines.empty());
}

} // namespace
