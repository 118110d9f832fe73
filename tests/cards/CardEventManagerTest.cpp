/*
 * Checks which pack each group of the schedule offers at a given time, and what a pack costs. A
 * test sets a schedule, moves the server clock with Pass and reads the current pack and its
 * remaining minutes through Describe. Which pack is shown also depends on the region the player
 * has reached, and which purchase is best depends on what the player owns.
 */
#include "cards/CardEventManager.h"

#include "cards/PurchaseItem.h"
#include "engine/Log.h"
#include "server/ServerClock.h"
#include "server/ServerTime.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

namespace
{

class CardEventManagerTest : public CardsTest
{
protected:
    CardEventManagerTest()
    {
        std::vector<CardEventItem> packs;
        for (const char* id : {"A", "B", "Inland", "Coast"})
            packs.push_back({.friendlyID = id, .purchaseUIDs = {"one", "many"}});
        CardEventManager::SetItems(packs);
    }

    // Counts from start and not from the last call, so the times in a test may be in any order.
    static void Pass(int minutes) { ServerClock::SetServerTime(start + std::chrono::minutes(minutes)); }
    /// "A 15" for the pack and the minutes that are left; empty for none.
    static std::string Describe(std::string_view group)
    {
        const auto now = CardEventManager::Instance()->ScheduledEventItem(group);
        const auto left = now ? std::chrono::round<std::chrono::minutes>(now->endTime - ServerClock::GetServerTime()).count() : 0;
        return now ? fmt::format("{} {}", now->eventItem.friendlyID, left) : "";
    }

    // Eight in the morning on the date that the schedules use, which makes it minute 0.
    static inline const DateTime start = SafeExtractServerTime("2024-03-01", 8)->Time();
    LogCapture log;
};

TEST_F(CardEventManagerTest, PacksTakeTurns)
{
    const auto turn = [](const char* pack, const char* group, int hour, int hours, int minutes) {
        return CardEventScheduleItem{.friendlyID = pack,
                                     .startDate = "2024-03-01",
                                     .startTime = hour,
                                     .durationHours = hours,
                                     .durationMinutes = minutes,
                                     .groupName = group};
    };
    // In "shop", A and B start together and form a round of 60 + 30 = 90 minutes that repeats. The
    // later B starts at 13:00, which is minute 300.
    CardEventManager::SetSchedule({turn("A", "shop", 8, 1, 0), turn("B", "shop", 8, 0, 30), turn("B", "shop", 13, 1, 0),
                                   turn("A", "always", 8, 24, 0), turn("A", "later", 23, 1, 0)});
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
    // Minute 135 is 45 into the second round, so A has 15 left; 160 is 70 into it, so B has 20. At
    // 60 A is still there with nothing left, while 180 begins a new round. At 300 the round would
    // give A with 30 minutes, but the turn that starts then replaces it.
    for (const auto& [minutes, expected] : std::vector<std::pair<int, std::string>>{
             {-1, ""}, {0, "A 60"}, {60, "A 0"}, {61, "B 29"}, {135, "A 15"}, {160, "B 20"}, {180, "A 60"}, {300, "B 60"}}) {
        Pass(minutes);
        EXPECT_EQ(Describe("shop"), expected) << minutes;
    }
    EXPECT_EQ(Describe("later") + Describe("none"), "");
    CardEventManager& events = *CardEventManager::Instance();
    // The clock still stands at 13:00, so "later", which starts at 23:00, isn't among them.
    EXPECT_EQ(events.ScheduledEventItems().size(), 2);
    // Its one turn lasts 24 hours.
    EXPECT_TRUE(events.GetIsInfiniteEvent("always"));
    EXPECT_FALSE(events.GetIsInfiniteEvent("shop"));

    MetaPurchaseManager::SetPurchaseItems({{.items = {"", "B"}, .id = "one"}, {.items = {"Inland"}, .id = "other"}});
    EXPECT_EQ(events.Find("B")->groupName, "shop");
    // Found through what the purchase contains: "one" holds B, which is on offer now. Inland is in
    // no turn, so "other" finds nothing.
    EXPECT_EQ(events.Find("one")->eventItem.friendlyID, "B");
    EXPECT_FALSE(events.Find("other") || events.Find("") || events.Find("nothing"));
}

/// Each region can have a pack of its own, up to the last one that there is.
TEST_F(CardEventManagerTest, GoesByTheRegion)
{
    CardEventManager::SetSchedule({{.friendlyID = "A",
                                    .startDate = "2024-03-01",
                                    .durationHours = 1,
                                    .groupName = "shop",
                                    .regionFriendlyIDs = {"Inland", "", "Coast"}}});
    Pass(0);
    // Regions count from 0, so the last playable one is 2, and region 5 is treated like it.
    MetaConstsManager::metaConsts->uiMissionMaxPlayableRegion = 3;
    std::string packs;
    for (const int region : {0, 1, 2, 5}) {
        Own("commoditySniperRgn", region);
        packs += Describe("shop").substr(0, 2);
    }
    // Two letters for each region: "In" for 0, "A " for 1, whose entry is empty so that the pack
    // of the turn itself is used, and "Co" for both 2 and 5.
    EXPECT_EQ(packs, "InA CoCo");
}

TEST_F(CardEventManagerTest, WhatMakesNoSenseOffersNothing)
{
    const auto turn = [](const char* group, const char* pack, const char* date, int minutes) {
        return CardEventScheduleItem{.friendlyID = pack, .startDate = date, .durationMinutes = minutes, .groupName = group};
    };
    // The groups fail for a length of 0, an unknown pack, a date that can't be read and a negative
    // length. In "back" the turn of B would be fine alone, but the whole group is dropped.
    CardEventManager::SetSchedule({turn("noTime", "A", "2024-03-01", 0), turn("noPack", "C", "2024-03-01", 5),
                                   turn("noDate", "A", "soon", 5), turn("back", "A", "2024-03-01", -5),
                                   turn("back", "B", "2024-03-01", 10)});
    Pass(1);
    EXPECT_TRUE(CardEventManager::Instance()->ScheduledEventItems().empty());
    // Five turns but four errors, as the two of "back" are told once.
    EXPECT_EQ(log.Count(LogLevel::Error), 4);
}

TEST_F(CardEventManagerTest, WhoCanPayBuysMore)
{
    MetaPurchaseManager::SetPurchaseItems({{.items = {"A"}, .costs = {"commodityHard:10"}, .id = "one"},
                                           {.items = {"A", "A"}, .costs = {"free", "commodityHard:100"}, .id = "many"}});
    const CardEventItem pack{.purchaseUIDs = {"one", "many"}};
    Own("commodityHard", 99);
    // 99 is one short of the price of "many", so the cheaper purchase remains the best.
    EXPECT_EQ(pack.BestPurchaseUID(), "one");
    EXPECT_EQ(pack.BestPurchaseUIDCost(), "commodityHard:10");
    Own("commodityHard", 100);
    EXPECT_EQ(pack.BestPurchaseUID(), "many");
    // Both arguments are positions in purchaseUIDs: 1 is "many", which holds A twice. Position 2
    // is past the end and gives empty text.
    EXPECT_EQ(pack.NumCardPulls(1), 2);
    EXPECT_EQ(pack.PurchaseUID(2) + pack.BestPurchaseGuaranteedUID() + pack.Commodity(2), "");
}

} // namespace
