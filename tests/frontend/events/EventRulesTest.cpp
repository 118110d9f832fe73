/*
 * Checks how a player's cards turn into an event's points, overkill, medals and hidden targets,
 * and when he can take part in it. A test builds an EventItem with Make, hands out cards with Give
 * and asks the rules about them. Rules that look the event up for themselves see it only after
 * TakePlace. Cards, constants, clock and events live in global managers, so each step of a test
 * builds on what the earlier ones left there.
 */
#include "analytics/UserProperties.h"
#include "cards/StarBarManager.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/Participation.h"
#include "missions/EventServices.h"
#include "missions/data/MissionSelection.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

using namespace std::chrono_literals;
using enum LeaderboardEventType;

namespace
{

/// An event that began yesterday, and ends tomorrow. The player is in no cartel.
class EventRulesTest : public CardsTest
{
protected:
    EventRulesTest()
    {
        MetaConstsManager::isLoaded = true;
        MetaConstsManager::metaConsts->exp24Data = MetaABTestString(JsonValue("control"));
        ServerClock::SetServerTime(now);
        ProfileManager::Instance()->SetSession(MetaID("session"), MetaID("mila"));
        EventMissionManager::Create();
    }

    static EventItem Make(LeaderboardEventType type, LeaderboardCategory category = LeaderboardCategory::Personal)
    {
        return {.code = "fair", .type = type, .cat = category, .date = start, .durationDays = 2, .commodityFID = "commodityXP"};
    }
    // The manager gets a list with a copy of this one event. A test that changes its own EventItem
    // afterwards has to call this again before the manager knows of it.
    static void TakePlace(EventItem event)
    {
        LeaderboardManager::Instance()->SetEvents({std::make_shared<const EventItem>(std::move(event))});
    }
    // The fID serves as the iID too. The tests change a value by giving a card of the same fID
    // again, and count on the newer one being read.
    static void Give(MetaCard card)
    {
        card.iID = MetaID(card.fID);
        ProfileManager::Instance()->AddCard(std::move(card));
    }

    static constexpr DateTime now = std::chrono::sys_days(std::chrono::year(2024) / 3 / 2);
    static inline const ServerTime start{now - 24h};
};

} // namespace

TEST_F(EventRulesTest, PointsAreThoseOfThisEvent)
{
    const std::int64_t second = UnixTimeSeconds(start.Time());
    // The 99 points of another event carry the same time as those of this one, so only the code
    // tells them apart. They must not show in any result.
    const auto note = [](const char* card, std::int64_t time, std::int64_t value) {
        Give({.fID = card, .lBValues = {{.code = "other", .time = time, .value = 99}, {.code = "fair", .time = time, .value = value}}});
    };
    EventItem event = Make(PointsTarget);
    note("commodityXP", second - 86'400, 70);
    EXPECT_EQ(GetTotalTrackedCommodity(event), 0) << "That was the one before.";
    EXPECT_TRUE(GetPlayerContributions(event).empty());
    // The time fits now, but a total below zero is reported as 0.
    note("commodityXP", second, -5);
    EXPECT_EQ(GetTotalTrackedCommodity(event), 0);
    note("commodityXP", second, 70);
    note("commodityCash", second, 400);
    EXPECT_EQ(GetPlayerContribution(event), 70);
    event.commodityStarBarFID = "commodityCash";
    EXPECT_EQ(GetTotalTrackedCommodity(event), 70) << "The board still goes by the other.";
    EXPECT_EQ(GetPlayerContribution(event), 400);
    EXPECT_EQ(GetTotalTrackedCommodity(Make(ClanChest, LeaderboardCategory::Cartel)), 0) << "He has no cartel.";

    TakePlace(event);
    UserProperties user;
    UserPropertySource::AskAll(user);
    EXPECT_EQ(user.eventContribution, 400);
    EXPECT_EQ(user.eventIds, std::vector<std::string>{"2024-03-01 00:00 AM|fair|PointsTarget|Unknown|commodityXP|Personal|"});
    EXPECT_EQ(StarBarManager::findActiveEvent(StarBarManager::Usage::PointsTarget)->date, start.Time());
    EXPECT_FALSE(StarBarManager::findActiveEvent(StarBarManager::Usage::KillCount));

    EXPECT_TRUE(GetIsPlayer({.profileID = MetaID("mila")}, LeaderboardCategory::Personal));
    EXPECT_FALSE(GetIsPlayer({.profileID = MetaID("mila")}, LeaderboardCategory::Cartel));
    EXPECT_FALSE(GetIsPlayer({}, LeaderboardCategory::Cartel)) << "Two without a cartel aren't in the same.";
}

TEST_F(EventRulesTest, OverkillComesAtItsThreshold)
{
    MetaConstsManager::metaConsts->zombOverKillThreshSingle = {100, 200, 400};
    const EventItem event = Make(KillCount);
    // The second number picks the threshold: 1 gives 200, and 5 lies past the end, so the last
    // one, 400, holds. The third is taken off it: 400 - 50 = 350, while 400 - 500 stops at 0.
    // Points are shown up to the threshold, but a threshold of 0 sets no limit, so all 390 remain.
    const struct {
        std::int64_t points, triggered, reduction;
        std::int64_t threshold, shown;
    } cases[] = {{250, 1, 0, 200, 200}, {150, 1, 0, 200, 150}, {390, 5, 50, 350, 350}, {390, 5, 500, 0, 390}};
    for (const auto& each : cases) {
        Give({.fID = "miscOverKill",
              .timeStamps = {start, ServerTime(now + 1h)},
              .genericI = each.points,
              .genericI2 = each.triggered,
              .genericI3 = each.reduction});
        const OverkillPoints overkill = GetOverkillPoints(event);
        EXPECT_EQ(overkill.threshold, each.threshold);
        EXPECT_EQ(overkill.GetClamped(), each.shown);
    }
    EXPECT_EQ(GetOverkillTimeRemaining(event), 1h);
    // It differs only in its start, an hour later, so the card's first stamp no longer fits and
    // its overkill doesn't count.
    EventItem other = event;
    other.date = ServerTime(start.Time() + 1h);
    EXPECT_FALSE(GetIsOverkillActive(other));
    EXPECT_EQ(GetOverkillPoints(other).points, 0);

    // A mission's medals: more energy and overkill raise what it can bring.
    MetaConstsManager::metaConsts->zombKillCountLevelAward = {10, 20, 30};
    MetaConstsManager::metaConsts->zombStaminaMultipliers = {1, 1.5f};
    MetaConstsManager::metaConsts->zombOverKillMultiplier = 3;
    // Level 2 is worth 30, and a second energy makes that 30 * 1.5 = 45. With overkill the extras
    // are added and not multiplied: 30 + 15 + 60 = 105, where 45 * 3 would be 135.
    EXPECT_EQ(GetKillMedalsMax(other, 2, 1).GetTotal(), 30);
    EXPECT_EQ(GetKillMedalsMax(other, 2, 2).GetTotal(), 45);
    EXPECT_EQ(GetKillMedalsMax(event, 2, 2).GetTotal(), 105);
}

TEST_F(EventRulesTest, EachMissionHidesOneTarget)
{
    EventItem event = Make(HiddenTarget);
    event.missions = {"mdeRifle:1", "mdeRifle:2"};
    event.hiddenTargetID = "lantern";
    TakePlace(event);
    EXPECT_TRUE(EventServices::isHiddenTargetEventOn());
    const auto canSpawn = [](const char* id) { return EventServices::canSpawnHiddenTarget(id); };
    EXPECT_TRUE(canSpawn("lantern")) << "Whoever tries a level alone sees it.";
    EXPECT_FALSE(canSpawn("parrot"));

    MissionSelection::regionID = "RegionMDE";
    MissionSelection::rawMissionType = "rifle";
    // From here on a level is chosen, mdeRifle:2, and the answer depends on whether its own target
    // has been collected. That of mdeRifle:1 alone doesn't matter.
    MissionSelection::ChangeSetup() = {.setID = "mdeRifle", .missionID = "2"};
    Give({.fID = "miscHiddenTarg", .timeStamps = {start}, .genericStringA = {"mdeRifle:1"}});
    EXPECT_TRUE(canSpawn("lantern"));
    EXPECT_TRUE(FindHiddenTarget("mdeRifle:1").isCollected);
    EXPECT_EQ(FindHiddenTarget("mdeRifle:3").event, nullptr);
    Give({.fID = "miscHiddenTarg", .timeStamps = {start}, .genericStringA = {"mdeRifle:1", "mdeRifle:2"}});
    EXPECT_FALSE(canSpawn("lantern"));

    event.cat = LeaderboardCategory::Cartel;
    TakePlace(event);
    EXPECT_EQ(GetParticipation(event), Participation::NoCartel);
    EXPECT_FALSE(canSpawn("lantern"));
    EXPECT_FALSE(EventServices::isHiddenTargetEventOn());
    // Being blocked comes before having no cartel: he still has none, yet the answer changes.
    MetaConstsManager::metaConsts->exp24Data = MetaABTestString(JsonValue("block"));
    MetaConstsManager::metaConsts->eventHeroLevelUnlock = 9;
    EXPECT_EQ(GetParticipation(event), Participation::Blocked);
    EXPECT_FALSE(EventServices::canPlayEvents());
}
