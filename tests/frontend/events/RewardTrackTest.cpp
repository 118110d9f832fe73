/*
 * Checks the track of rewards for points and the reading of an event's toast. The track is built
 * from the star rewards stored in the StarBarManager and belongs to the first points event of the
 * LeaderboardManager, so both must be filled before GetRewardTrack is asked. The toast needs
 * neither, as it comes from the event's setup alone.
 */
#include "frontend/events/points/RewardTrack.h"
#include "cards/StarBarManager.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/map/EventToast.h"
#include "server/ServerClock.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"

namespace
{

using EventTrackTest = CardsTest;

} // namespace

TEST_F(EventTrackTest, MarksAreReachedOneAfterTheOther)
{
    MetaConstsManager::isLoaded = true;
    const auto make = [](const char* code, const char* commodity) {
        return std::make_shared<const EventItem>(EventItem{.code = code,
                                                           .type = LeaderboardEventType::PointsTarget,
                                                           .pinIndex = *code == 'a' ? -1 : -2,
                                                           .date = ServerTime(ServerClock::GetServerTime()),
                                                           .durationDays = 1,
                                                           .commodityFID = commodity});
    };
    const LiveEvent event = make("a", "commodityXP"), second = make("b", "commodityCash");
    LeaderboardManager::Instance()->SetEvents({event, second});
    StarBarManager::StoreRewards(StarBarManager::Usage::PointsTarget,
                                 {{.region = 4, .index = 0, .stars = 10, .rewards = {"commodityCash:1"}},
                                  {.region = 4, .index = 1, .stars = 25, .rewards = {"commodityCash:2"}},
                                  {.region = 4, .index = 2, .stars = 50, .rewards = {"commodityCash:3"}}});
    const RewardTrack track = GetRewardTrack(*event);
    // Three marks make four sections: one before the first mark and one from each mark on. The
    // second ends at 24, a point before the mark at 25.
    ASSERT_EQ(track.size(), 4);
    EXPECT_EQ(track[1].max, 24);
    // The whole part counts finished sections, the rest is the share of the present one: 17 points
    // are 7 of the 15 between 10 and 25. From the last mark on, the track is full at 4.
    for (const auto& [points, position] : {std::pair(0, 0.f), {5, 0.5f}, {17, 1 + 7 / 15.f}, {25, 2.f}, {50, 4.f}, {60, 4.f}})
        EXPECT_FLOAT_EQ(GetTrackPosition(track, points), position) << points;
    EXPECT_EQ(GetRewardTrack(*second).size(), 0) << "The bar is that of the first one.";
    EXPECT_EQ(GetTrackPosition({}, 7), 0);
}

TEST(EventToast, ReadsWhatIsThere)
{
    // Spaces and the case of a key don't matter. Empty entries, unknown keys, values with too many
    // parts and words that are no colour are passed over, so the foreground stays white.
    const EventToast toast = GetToast({.toastSetup = {"", " BG : FF0000 ", "fg:1:2", "fg:zebra", "icon:", "icon:Event", "shape:round"}});
    EXPECT_EQ(toast.background, Color(1, 0, 0, 1));
    EXPECT_EQ(toast.foreground, Color::white);
    EXPECT_EQ(toast.icon, "Event");
}
