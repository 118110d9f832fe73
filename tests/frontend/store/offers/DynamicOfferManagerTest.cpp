/*
 * Checks which offers the manager hands out over time, how purchases, waits, logins, damaged files
 * and failing requests change that, and what scripts can read of it and of the player. The fixture
 * logs a player in, notes the server's time as begin and sets short waits, and the tests then move
 * the clock with GoTo() and ask with Ask(). Script values come through AskHost(), which runs a
 * small script and returns what it prints. Time and tuning are shared by server, manager and test,
 * so a test that changes them does so before it asks.
 */
#include "frontend/store/offers/DynamicOfferManager.h"

#include "engine/Files.h"
#include "flow/MissionServices.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/CardRequests.h"
#include "player/PlayerFile.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/MiniScriptManager.h"
#include "scripting/miniscript/MiniScriptSerializer.h"
#include "scripting/miniscript/ScriptCompiler.h"
#include "server/ServerClock.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// What a script reads by that path.
std::string AskHost(std::string_view path, std::string_view argument = {})
{
    // Path and argument are pasted in as they are, so neither may contain a quotation mark.
    const std::string source = fmt::format(R"(print hostValue("<E>{}", "{}"))", path, argument);
    // The script is serialized and read back before it runs, so each question also covers the way
    // through the serializer.
    Interpreter interpreter(MiniScriptSerializer::DeserializeScript(MiniScriptSerializer::SerializeScript(*CompileScript(source))));
    std::string output;
    interpreter.standardOutput = Bind([&](const std::string& text) { output += text; });
    // Errors land in the same text, so a script that fails shows its message in the comparison
    // instead of an empty answer.
    interpreter.errorOutput = interpreter.standardOutput;
    MiniScriptManager::Execute(interpreter);
    return output;
}

/// A player of the sample, without lessons.
class DynamicOfferManagerTest : public StandInTest
{
protected:
    DynamicOfferManagerTest()
    {
        UseSample();
        MetaConstsManager::isLoaded = true;
        TutorialManager::enableTutorial = false;
        LogIn();
        begin = ServerClock::GetServerTime();
        // Its packs aren't on this device.
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        // The tests count on these: an offer can be had for 2 hours, its type brings a new one
        // after 4, other offers wait 30 minutes, and the second defeat in a row can shorten the
        // wait.
        consts.dynamicOfferAvailabilityHours = 2;
        consts.dynamicOfferRepeatHours = 4;
        consts.dynamicOfferCooldownMinutes = 30;
        consts.dynamicOfferConsecutiveDeathsCooldownReset = 2;
    }

    // Tests also call it in their middle, as if he had closed the game and opened it again. What
    // the manager knows must survive that.
    static void LogIn()
    {
        ProfileManager::Instance()->BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
    }
    static DynamicOfferManager& Offers() { return *DynamicOfferManager::Instance(); }
    /// The id of the offer, or empty.
    static std::string Ask(const char* type, OfferSkip skip = {})
    {
        const auto asking = World::StartTask(Offers().RequestOffer(type, skip));
        Await(asking);
        // The reference points into the result held by the task handle, so the id is copied out
        // before the handle goes.
        const auto& offer = *asking.GetResult();
        return offer ? offer->id : "";
    }
    // Counted from begin, not from the last call, unlike a step: GoTo(45 min) and then GoTo(11
    // min) would go back. Server and client get the same time.
    void GoTo(std::chrono::minutes time)
    {
        SetFaults(fmt::format(R"({{"secondsAhead": {}}})", std::chrono::seconds(time).count()));
        ServerClock::SetServerTime(begin + time);
    }

    DateTime begin;
};

/// He plays about every hour, loses two missions of three, and opens the game anew every seven hours.
TEST_F(DynamicOfferManagerTest, ThreeDays)
{
    std::string story;
    for (int hour = 0; hour < 72; ++hour) {
        // Hour 4 is really minute 244, just past the 240 of the repeat, and hour 2 is minute 122,
        // just past the 120 in which an offer can be had.
        GoTo(std::chrono::minutes(61 * hour)); // Never just when something ends.
        if (hour % 7 == 6)
            LogIn();
        // Hours 0 and 1 of each three are defeats. The offers that come twice, at 1, 46 and 70,
        // all fall on the second of such a pair.
        if (hour % 3 != 2)
            Offers().IncrementReshowCount("DieAmmo");
        const std::string shown = Ask("DieAmmo");
        if (shown.empty())
            continue;
        story += fmt::format("{}:{} ", hour, shown);
        // Asked in small letters on purpose, as the type must be found whatever its case.
        const std::optional<ServerTime> end = Offers().GetAvailabilityEnd("dieammo");
        ASSERT_TRUE(end && end->IsInTheFuture()) << hour;
        EXPECT_LE(end->SpanToServer(), std::chrono::hours(2));
        EXPECT_EQ(Ask("DieAmmo"), "") << "Not twice at once.";
        // The next one then comes at 25 instead of 28, and the rhythm moves with it: 29, 33, 37.
        if (hour == 24)
            Offers().RemoveActiveOffer(shown); // As if he had bought it.
    }
    // A new one every four hours. That of hour 0 comes again after the second defeat, as do two others.
    EXPECT_EQ(story,
              "0:ammoStrong 1:ammoStrong 4:ammoCalm 8:ammoStrong 12:ammoCalm 16:ammoStrong 20:ammoCalm 24:ammoStrong 25:ammoCalm "
              "29:ammoStrong 33:ammoCalm 37:ammoStrong 41:ammoCalm 45:ammoStrong 46:ammoStrong 49:ammoCalm 53:ammoStrong 57:ammoCalm "
              "61:ammoStrong 65:ammoCalm 69:ammoStrong 70:ammoStrong ");
}

TEST_F(DynamicOfferManagerTest, SpendingAndPurchases)
{
    DynamicOfferManager& offers = Offers();
    MetaConstsManager::metaConsts->commodityCashSpendTrigger = 100;
    MetaConstsManager::metaConsts->commodityCashSpendTime = 10;
    // 60 frames of 0.01 s make 0.6 s, in which the manager can take note of what was spent.
    const auto pass = [] {
        for (int i = 0; i < 60; ++i)
            World::Frame(0.01f);
    };
    pass();
    EXPECT_FALSE(offers.HasExceededCashSpendTrigger());
    // What this costs must reach the 100 set above, or the trigger stays quiet.
    Await(*RequestPurchaseItem("perkCalm"));
    pass();
    EXPECT_TRUE(offers.HasExceededCashSpendTrigger());
    GoTo(std::chrono::minutes(11));
    // No frames pass this time: at minute 11 the clock alone must put the purchase outside the 10
    // that count.
    EXPECT_FALSE(offers.HasExceededCashSpendTrigger());

    // What he has bought is gone, and only comes back if somebody restores it.
    const std::string id = Ask("DieAmmo");
    ASSERT_FALSE(id.empty());
    // The listener is never removed, so what it writes to has to outlive the test. As a static
    // keeps its text, it is cleared for a repeated run.
    static std::string gone;
    gone.clear();
    offers.offerGone.Add(Bind([](const std::string& offer) { gone += offer; }));
    // Listeners hear of an id even if no such offer is active.
    offers.RemoveActiveOffer("another");
    offers.RemoveActiveOffer(id);
    EXPECT_EQ(gone, "another" + id);
    EXPECT_TRUE(offers.GetActiveOffers().empty());
    offers.RestoreOfferToActive(id);
    EXPECT_EQ(offers.GetActiveOffers().size(), 1);

    // What he has declined before a boss can be had until its time is over, also once the new region is open.
    EXPECT_EQ(Ask("Travel", {.coolDown = true}), "region");
    MissionServices::regionUnlocked->Broadcast("regionUnlocked");
    EXPECT_TRUE(offers.IsAvailable("Travel"));

    // That of the region waits as long as if it was still there.
    Files::Replace(serverFolder.path / "content/server/Shop.json",
                   R"({"offers": {"Region": [{"ID": "region", "Cost": "commodityCash:1", "Rewards": ["commodityHard:1"]}]}})");
    EXPECT_EQ(Ask("Region", {.coolDown = true}), "region");
    offers.ExpireRegionOffer();
    EXPECT_FALSE(offers.IsAvailable("Region"));
    // Cooldown and repeat count are skipped, but nothing comes: expiring the offer must not end
    // the wait that remains.
    EXPECT_EQ(Ask("Region", {.coolDown = true, .repeatCount = true}), "");
}

TEST_F(DynamicOfferManagerTest, ScriptsAskWhoThePlayerIs)
{
    const ProfileManager& player = *ProfileManager::Instance();
    // With no cash at all, a default of zero would look like a right answer below.
    ASSERT_GT(player.Cash(), 0);
    const std::string cash = std::to_string(player.Cash());
    // This and the next line prepare the rows for CheckDone and GetActiveTutorialKey.
    TutorialManager::Instance()->CheckAndSetDone("shop");
    TutorialManager::Instance()->RegisterAliasedKeys("pvpBot=2");
    // Everything is compared as printed text: true is 1, false is 0, and a missing value is null.
    const struct {
        std::string path, argument, value;
    } cases[] = {
        {"ProfileManager.MaxUnlockedRegion", "", "0"},
        {"ProfileManager.Commodity", "commodityCash", cash},
        {"ProfileManager.FindCard.V", "commodityCash", cash},
        {"ProfileManager.HasCard", "commodityCash", "1"},
        {"ProfileManager.HasCard", "weaponNone", "0"},
        {"ProfileManager.WeaponCards.Count", "", std::to_string(player.WeaponCards().size())},
        {"ProfileManager.EvaluateExpressionBool", "1<2", "1"},
        {"ProfileManager.GetName", "", player.GetPlayerName()},
        {"ProfileManager.GetMissionStat", "neverPlayed", "null"},
        {"TutorialManager.IsComplete", "playBoss1", "1"},
        {"TutorialManager.CheckDone", "shop", "1"},
        {"TutorialManager.GetActiveTutorialKey", "pvpBot", "2"},
        {"TutorialManager.GetActiveTutorial", "", "null"},
    };
    for (const auto& [path, argument, value] : cases)
        EXPECT_EQ(AskHost(path, argument), value) << path;
}

/// They know nothing of the player but what they ask for.
TEST_F(DynamicOfferManagerTest, WhatScriptsAskFor)
{
    DynamicOfferManager& offers = Offers();
    EXPECT_EQ(AskHost("DynamicOfferManager.ActiveOffers.ContainsKey", "DieAmmo"), "0");
    EXPECT_EQ(AskHost("DynamicOfferManager.ActiveReshowCount.Item", "DieAmmo"), "null");
    ASSERT_FALSE(Ask("DieAmmo").empty());
    // Past the 30 minutes of cooldown but within the 2 hours of the offer, so asking again raises
    // its count to 2 without bringing another.
    GoTo(std::chrono::minutes(45));
    Ask("DieAmmo");
    EXPECT_EQ(AskHost("DynamicOfferManager.ActiveOffers.Count"), "1");
    EXPECT_EQ(AskHost("DynamicOfferManager.ActiveOffers.ContainsKey", "dieAmmo"), "1");
    EXPECT_EQ(AskHost("DynamicOfferManager.ActiveOffers.Item.Cost", "DieAmmo"), offers.GetActiveOffers().at(0).cost);
    EXPECT_EQ(AskHost("DynamicOfferManager.ActiveReshowCount.Item", "DieAmmo"), "2");
    // 195 minutes are left, counted to the end of the 4 hours of repeat and not of the 2 hours in
    // which it can be had. The tolerance covers the time the test itself takes.
    EXPECT_NEAR(std::stod(AskHost("DynamicOfferManager.ActiveExpiryTimes.Item", "DieAmmo")), 4 * 60 - 45, 1);
    // Minutes since the first showing. The second one has not begun them anew.
    EXPECT_NEAR(offers.LastOfferTime(), 45, 1);

    // They can also end the wait for the next one, or begin it anew.
    offers.SetLastOfferTime(10);
    EXPECT_EQ(Ask("Travel"), "");
    // Infinitely long ago ends any cooldown, and the value must come through the login as well.
    offers.SetLastOfferTime(std::numeric_limits<double>::infinity());
    LogIn();
    EXPECT_EQ(Ask("Travel"), "region");
    // A time that is no number must not be kept. It reads as just now.
    offers.SetLastGachaTime(std::nan(""));
    EXPECT_NEAR(offers.LastGachaTime(), 0, 1);
}

/// A skin has no price of its own, and neither have further copies of a weapon, for which he hasn't come far enough.
TEST_F(DynamicOfferManagerTest, SellsWhatOnlyOffersSell)
{
    const auto ask = [](const char* purchase) {
        const auto asking = World::StartTask(Offers().RequestPersistentOffer(purchase));
        Await(asking);
        // Returned by value, since the result belongs to a handle that ends here.
        return *asking.GetResult();
    };
    EXPECT_FALSE(ask("weaponRifleOwl"));
    const auto offer = ask("wpnskinMeadow");
    ASSERT_TRUE(offer);
    // Bought by the id of the offer, as the skin itself can't be bought directly.
    Await(*RequestOfferBuy(offer->id));
    EXPECT_TRUE(ProfileManager::Instance()->HasCard("wpnskinMeadow"));
}

TEST_F(DynamicOfferManagerTest, EachPlayerHasHisOwn)
{
    MetaConstsManager::metaConsts->dynamicOfferAvailabilityHours = std::numeric_limits<std::int32_t>::max(); // No file has such a date.
    const std::string id = Ask("DieAmmo");
    ASSERT_FALSE(id.empty());
    const auto end = Offers().GetAvailabilityEnd("DieAmmo");
    LogIn();
    // Even an end this far away must come back from the login exactly as it was.
    EXPECT_EQ(Offers().GetAvailabilityEnd("DieAmmo"), end) << "He's the same.";

    const auto file = GetPlayerFile("offers");
    // Nothing at all, a broken text, a wrong root, a wrong type inside, and a version without
    // offers: each must count as no offers, not as an error.
    for (const char* damaged : {"", "{", "[]", R"({"offers": 5})", R"({"version": 7})"}) {
        Files::Replace(file, damaged);
        // Without this the manager would answer from memory and never look at the damaged file.
        Offers().Forget();
        EXPECT_FALSE(Offers().GetAvailabilityEnd("DieAmmo")) << damaged;
    }
    // The old offer and its wait are forgotten, so the same one can come at once.
    EXPECT_EQ(Ask("DieAmmo"), id);
}

/// Several ask at once, while requests fail.
TEST_F(DynamicOfferManagerTest, WhoeverAsksGetsAnAnswer)
{
    EXPECT_EQ(Ask(""), "");
    EXPECT_EQ(Ask("Nothing"), "");
    // Starts the request without waiting for it, so that the four below overlap. All waits are
    // skipped, so nothing but the shared request decides the answers.
    const auto ask = [](const char* type) { return World::StartTask(Offers().RequestOffer(type, {true, true, true})); };
    const std::array asking{ask("DieAmmo"), ask("dieAmmo"), ask("Travel"), ask("DieAmmo")};
    std::string shown;
    for (const auto& each : asking) {
        ASSERT_TRUE(Await(each));
        shown += each.GetResult()->value().id + " ";
    }
    EXPECT_EQ(shown, "ammoStrong ammoStrong region ammoStrong ") << "The server was asked once for each type.";

    // The two failures are used up by the next two requests, one of each kind, and the third gets
    // through.
    SetFaults(R"({"faults": [{"message": "Offer", "error": "GracefulFail:Later", "times": 2}]})");
    EXPECT_EQ(Ask("LowEnergy", {.coolDown = true}), "");
    const auto persistent = World::StartTask(Offers().RequestPersistentOffer("LowSlowMo"));
    ASSERT_TRUE(Await(persistent));
    EXPECT_FALSE(*persistent.GetResult());
    // Only the cooldown is skipped, so the failed attempt must not have begun the wait for a
    // repeat.
    EXPECT_EQ(Ask("LowEnergy", {.coolDown = true}), "lowEnergy");
}

} // namespace
