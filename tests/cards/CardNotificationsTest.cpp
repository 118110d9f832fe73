/*
 * Checks which local notifications are scheduled when the player leaves the game, and how the
 * arena pot fills with time. Each test sets tuning values and definitions, hands the player cards
 * through Own and compares Leave's one-line summary of texts and hours. The fixture sets up texts,
 * permissions and the login state before it creates the notification manager. Keys that have no
 * loaded text show up in the expectations as the keys themselves.
 */
#include "cards/ArenaRewardPot.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "cards/kinds/MiscCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/platform/Notifications.h"
#include "flow/LessonServices.h"
#include "platform/NotificationConsent.h"
#include "platform/ZubNotificationManager.h"
#include "server/CardMessage.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using namespace std::chrono;

namespace
{

/// A player who wants notifications of all kinds.
class CardNotificationsTest : public CardsTest
{
protected:
    CardNotificationsTest()
    {
        TextManager::Load(R"({"en": {"TX_NOTIF_WPartUpgraded_Body": "<PART> of <WEAPON>"}})");
        consts.serverNotifsEnabled = PushNotifType::AlertsMask & ~PushNotifType::QuietTime;
        auto& player = *ProfileManager::Instance();
        player.logInStatus = ProfileManager::LogInStatus::Ended;
        // D is a JSON text inside the JSON message, and fmt needs its literal braces doubled.
        player.HandleMessages(JsonValue(JsonValue::Members{
            {"CID", static_cast<int>(MetaMessageResponseID::ResponseProfile)},
            {"D", fmt::format(R"({{"PushNotifs": {}}})", PushNotifType::GamePermission | PushNotifType::DevicePermission)}}));
        ZubNotificationManager::Create();
        World::Frame(0);
    }

    // Negative hours lie in the past, and fractions are kept down to the millisecond: -2.5 becomes
    // -9,000,000 ms.
    static ServerTime InHours(double hours)
    {
        return ServerTime(ServerClock::GetServerTime() + milliseconds(static_cast<std::int64_t>(hours * 3'600'000)));
    }
    static void Own(MetaCard card)
    {
        // The instance ID is made from the friendly ID, so owning the same name again replaces the
        // earlier card instead of adding a second one. The tests rely on this to change a value
        // between two calls of Leave.
        card.iID = MetaID(card.fID);
        ProfileManager::Instance()->AddCard(card);
    }
    /// What comes while the player is away, and after how many hours.
    static std::string Leave()
    {
        const auto now = ServerClock::GetServerTime();
        // Pausing the world stands for leaving the game. The schedule has to be read before the
        // world is resumed below.
        World::SetPaused(true);
        std::string told;
        // A unit of 36 seconds is a hundredth of an hour, so rounding and dividing by 100 gives
        // hours with two decimals: 12,600 seconds are 350 units, printed as 3.5.
        for (const Notification& notification : Notifications::GetScheduled())
            told += fmt::format("{} {:g}, ", notification.text,
                                std::round(duration<double, std::ratio<36>>(notification.time - now).count()) / 100);
        World::SetPaused(false);
        return told;
    }

    MetaConsts& consts = *MetaConstsManager::metaConsts;
};

TEST_F(CardNotificationsTest, EnergyTellsWhenItIsFull)
{
    // A rate of 24 is one unit an hour, so the 6 units from 4 to the cap of 10 take 6 hours. The
    // PvP energy has a rate of 0 and can't fill, so it is owned here without adding a
    // notification.
    Define<CommodityCardDefinition>(R"([
        {"friendlyID": "commodityEnergy", "produceFID": "commodityEnergy", "produceRate": 24, "produceCap": 10},
        {"friendlyID": "commodityPvPEnergy", "produceFID": "commodityPvPEnergy", "produceRate": 0, "produceCap": 10}])");
    UseDefinitions();
    Own({.fID = "commodityPvPEnergy"});
    Own({.fID = "commodityEnergy", .value = 4, .lastCollectTime = InHours(0)});
    EXPECT_EQ(Leave(), "TX_NOTIF_EnergyRestored 6, ");
    const auto boost = [](double hours) {
        return std::vector{MetaCardProductionBoost{.end = UnixTimeSeconds(InHours(hours).Time()), .multiplier = 2}};
    };
    // The boost outlasts the filling: 6 units at 2 an hour take 3 hours.
    Own({.fID = "commodityEnergy", .value = 4, .lastCollectTime = InHours(0), .pBValues = boost(5)});
    EXPECT_EQ(Leave(), "TX_NOTIF_EnergyRestored 3, ");
    // The boost gives 2 units in its single hour, and the other 4 come at the plain rate, which
    // makes 5 hours.
    Own({.fID = "commodityEnergy", .value = 4, .lastCollectTime = InHours(0), .pBValues = boost(1)});
    EXPECT_EQ(Leave(), "TX_NOTIF_EnergyRestored 5, ");
    Own({.fID = "commodityEnergy", .value = 10, .lastCollectTime = InHours(0)});
    EXPECT_EQ(Leave(), "");
}

TEST_F(CardNotificationsTest, WhatIsBeingMadeTellsWhenItIsReady)
{
    consts.pvpChestForgotNotifHours = 4;
    Define<MiscCardDefinition>(R"([{"friendlyID": "miscChest_1_0", "cardType": "misc"},
                                   {"friendlyID": "miscChest_1_1", "cardType": "misc"},
                                   {"friendlyID": "miscChest_2_0", "cardType": "misc"}])");
    Define<WeaponCardDefinition>(R"([{"friendlyID": "rifle", "cardType": "weapon"}])");
    Define<WeaponPartCardDefinition>(
        R"([{"friendlyID": "wpartBarrel_0", "cardType": "wpart", "wpart": "barrel", "baseWeaponID": "rifle"}])");
    UseDefinitions();
    // Neither chest has a levelUpTime, so both are still waiting to be opened. They share one
    // reminder, 4 hours after leaving.
    Own({.fID = "miscChest_1_0"});
    Own({.fID = "miscChest_1_1"});
    EXPECT_EQ(Leave(), "TX_NOTIF_PvPChestToUnlock_Body 4, ");
    // As soon as one chest is being unlocked, the reminder for the waiting ones is gone and the
    // time of the running one is told instead.
    Own({.fID = "miscChest_2_0", .levelUpTime = InHours(2)});
    // The part's wpart and baseWeaponID fill the two placeholders of the text loaded by the
    // fixture.
    Own({.fID = "wpartBarrel_0", .levelUpTime = InHours(3)});
    EXPECT_EQ(Leave(), "TX_NOTIF_PvPChest2Unlocked_Body 2, TX_WeaponPart_barrel of TX_WeaponName_rifle 3, ");
}

TEST_F(CardNotificationsTest, TheArenaPotFillsByItself)
{
    // Gives the cash in the pot, its limit and the whole minutes to the next top-up, or -1 if none
    // is due.
    const auto tell = [] {
        const ArenaRewardPot pot = ArenaRewardPot::Get();
        const auto next = pot.timeOfNextTopUp;
        return fmt::format("{}/{} {}", pot.current, pot.total, next ? duration_cast<minutes>(next->SpanToServer()).count() : -1);
    };
    // The region card below has the value 7, beyond both entries, and the last one, 400, then
    // applies.
    consts.arenaPotMaxCash = {100, 400};
    consts.arenaPotTopUpCash = {50};
    consts.arenaPotTopUpMinutes = 60;
    Own({.fID = "commoditySniperRgn", .value = 7});
    EXPECT_EQ(tell(), "400/400 -1") << "without a card";
    EXPECT_EQ(Leave(), "");
    // Two whole hours add 2 x 50 to the 100, and the third top-up is 30 minutes away. The missing
    // 200 need four top-ups, the first after half an hour and three more hourly, hence 3.5 hours.
    Own({.fID = "commodityArenaPot", .value = 100, .timeStamps = {InHours(-2.5)}});
    EXPECT_EQ(tell(), "200/400 30");
    EXPECT_EQ(Leave(), "TX_NOTIF_ArenaPotFull_Body 3.5, ");
    // Nine top-ups would make 550, but the pot stops at 400.
    Own({.fID = "commodityArenaPot", .value = 100, .timeStamps = {InHours(-9)}});
    EXPECT_EQ(tell(), "400/400 60");
    EXPECT_EQ(Leave(), "") << "He has seen it.";
    // A time stamp in the future must not take cash away through a negative number of top-ups.
    Own({.fID = "commodityArenaPot", .value = 100, .timeStamps = {InHours(9)}});
    EXPECT_EQ(ArenaRewardPot::Get().current, 100) << "The server's clock was ahead.";
    // An interval of 0 means no top-ups: the pot keeps its 100, and there is neither a next time
    // nor a time when it is full.
    consts.arenaPotTopUpMinutes = 0;
    EXPECT_EQ(tell(), "100/400 -1");
    EXPECT_FALSE(ArenaRewardPot::GetTimeTilPotFull());
}

TEST_F(CardNotificationsTest, TheRewardOfTheDayWaits)
{
    consts.dailyLoginEnabled.FromJson(JsonValue(true));
    consts.dailyLoginRewards.assign(7, "commodityCash:100");
    consts.dailyLoginRewards[1] = "commodityHard:5";
    consts.notifDailyLoginRemindHours = 12;
    TextManager::Append(TextManager::Texts{{"TX_NOTIF_DailyLogin_commodityHard", "gold"}});
    // The card's value is an index into the rewards, counted from 0. Index 1 is the commodityHard
    // entry, whose own text is "gold".
    Own({.fID = "miscDailyLogin", .value = 1, .timeStamps = {InHours(1)}});
    EXPECT_EQ(Leave(), "gold 1, ");
    // This reward has been ready for an hour, so the reminder comes after the 12 hours set above,
    // counted from leaving.
    Own({.fID = "miscDailyLogin", .value = 0, .timeStamps = {InHours(-1)}});
    EXPECT_EQ(Leave(), "TX_NOTIF_DailyLogin 12, ");
    LessonServices::isLessonDone = Bind([](std::string_view lesson) { return lesson != "dailyReward"; });
    EXPECT_EQ(Leave(), "") << "He hasn't come so far.";
    // With the lessons done again, only the missing day can keep the next notification away.
    LessonServices::isLessonDone = Bind([](std::string_view) { return true; });
    // Seven rewards have the indices 0 to 6, so 7 is just past the end.
    Own({.fID = "miscDailyLogin", .value = 7, .timeStamps = {InHours(1)}});
    EXPECT_EQ(Leave(), "") << "There is no such day.";
}

} // namespace
