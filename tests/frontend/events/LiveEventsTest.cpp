/*
 * Checks live events from their JSON records to the texts a player reads. Records become events,
 * the manager chooses one of them for each place on the map, and free functions work out the
 * phase, the reward progress and the plays left. Time is the server's clock, which the tests set
 * by hand, so results are exact to the hour. The fixture sets the shared constants and the clock,
 * and a test changes them only for what it checks.
 */
#include "data/ZubJson.h"
#include "flow/LessonServices.h"
#include "frontend/events/EventRecords.h"
#include "frontend/events/LeaderboardManager.h"
#include "server/ServerClock.h"
#include "standin/DataFolder.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

using State = EventItem::ActiveState;
using Extended = EventItem::ActiveStateExt;
using std::chrono::hours;
using std::chrono::minutes;

constexpr DateTime march = std::chrono::sys_days(std::chrono::year(2024) / 3 / 1);

/// Results show for a day. The player may see all events.
class LiveEventsTest : public CardsTest
{
protected:
    LiveEventsTest()
    {
        // Without loaded constants, GetPhase answers Unknown, as the end of PhasesFollowEachOther
        // shows.
        MetaConstsManager::isLoaded = true;
        MetaConstsManager::metaConsts->leaderboardsEvent_DaysFinished = 1;
        ShowEvents("control");
        ServerClock::SetServerTime(march);
    }

    static void ShowEvents(std::string_view group) { MetaConstsManager::metaConsts->exp24Data = MetaABTestString(JsonValue(group)); }
    static LeaderboardManager& GetManager() { return *LeaderboardManager::Instance(); }
    // MakeEvent gives null for a record it can't use. Such records are dropped here, and the
    // others keep their order.
    static std::vector<LiveEvent> Read(std::string_view json)
    {
        std::vector<LiveEvent> events;
        for (const EventRecord& record : FromJson<std::vector<EventRecord>>(json))
            if (LiveEvent event = record.MakeEvent())
                events.push_back(std::move(event));
        return events;
    }
    static std::string GetCode(const LiveEvent& event) { return event ? event->code : "none"; }
};

TEST_F(LiveEventsTest, RecordsThatMakeNoEventAreLeftOut)
{
    // Seven records, of which the first and the last survive. The five between fail by a type in
    // the wrong case, month 13, hour 24, a date of four parts and no date at all.
    const std::vector<LiveEvent> events = Read(R"([
        {"Code": "boss", "Type": "ZombieRaidBoss", "Date": "2024-03-01", "StartHour": 7, "Theme": "Zombie", "Cat": "Cartel", "pinIndex": 4,
            "bossChances": [1, 2, 3, 4, 5, 6]},
        {"Code": "case", "Type": "killCount", "Date": "2024-3-1"},
        {"Code": "month", "Type": "KillCount", "Date": "2024-13-1"},
        {"Code": "hour", "Type": "KillCount", "Date": "2024-3-1", "StartHour": 24},
        {"Code": "parts", "Type": "KillCount", "Date": "2024-3-1-1"},
        {"Code": "never", "Type": "KillCount"},
        {"Code": "plain", "Type": "KillCount", "Date": "2024-3-1", "Theme": "Opera", "Cat": "cartel", "bossChances": [1, 2, 3, 4, 5]}
    ])");
    ASSERT_EQ(events.size(), 2);
    const EventItem& boss = *events[0];
    EXPECT_EQ(boss.type, LeaderboardEventType::RaidBoss);
    EXPECT_EQ(boss.fullTypeID, "ZombieRaidBoss");
    EXPECT_EQ(boss.date.Time(), march + hours(7));
    // The record says 4, the event -4: pins from the file change their sign, and the manager is
    // asked with the negative one.
    EXPECT_EQ(boss.pinIndex, -4);
    EXPECT_EQ(boss.theme, ThemeManager::Theme::Zombie);
    EXPECT_EQ(boss.cat, LeaderboardCategory::Cartel);
    // Of the six chances the third and fourth belong to the arena.
    EXPECT_EQ(boss.GetRaidBossChances_Arena(), std::pair(3.f, 4.f));
    EXPECT_TRUE(boss.leaderboard);
    const EventItem& plain = *events[1];
    // An unknown theme or a category in the wrong case doesn't cost the event its place, unlike a
    // wrong type. It becomes Unknown.
    EXPECT_EQ(plain.theme, ThemeManager::Theme::Unknown);
    EXPECT_EQ(plain.cat, LeaderboardCategory::Unknown);
    // Five chances are not a full set of six, so none of them is used.
    EXPECT_EQ(plain.GetRaidBossChances_Campaign(), std::pair(0.f, 0.f));
}

TEST_F(LiveEventsTest, PhasesFollowEachOther)
{
    struct Case {
        int hour; ///< since it began
        State state;
        Extended extended; ///< for who is no VIP
        int left = 0;      ///< in hours
    };
    const auto expect = [](const EventItem& event, std::initializer_list<Case> cases) {
        for (const Case& each : cases) {
            SCOPED_TRACE(each.hour);
            const EventPhase phase = GetPhase(event, march + hours(each.hour), false);
            EXPECT_EQ(phase.state, each.state);
            EXPECT_EQ(phase.extended, each.extended);
            EXPECT_EQ(phase.left, hours(each.left));
        }
    };
    // It lasts 3 * 24 + 12 = 84 hours. Before the start, the time left runs to the start, and then
    // to the end: at hour 83 there is 1 left. The results show for one more day, so at 84 + 24 =
    // 108 it is past.
    const EventItem plain{.date = ServerTime(march), .previewDays = 2, .durationDays = 3, .durationHours = 12};
    expect(plain, {{-49, State::Future, Extended::Future},
                   {-48, State::Preview, Extended::Preview_ToAll, 48},
                   {0, State::Live, Extended::Live, 84},
                   {83, State::Live, Extended::Live, 1},
                   {84, State::Finished, Extended::Finished},
                   {108, State::Past, Extended::Past}});
    // The first 6 hours belong to VIPs. At hour 2 others read that they get in after 6 - 2 = 4
    // hours, and from hour 6 they see the plain end, 24 - 6 = 18 hours away.
    const EventItem early{.date = ServerTime(march), .previewDays = 1, .durationDays = 1, .durationHoursShowcaseVIP = 6};
    expect(early, {{-1, State::Preview, Extended::Preview_ToVIP, 1},
                   {2, State::Live, Extended::Live_AccessIn, 4},
                   {6, State::Live, Extended::Live, 18}});
    // The same hour for a VIP, who has no wait.
    EXPECT_EQ(GetPhase(early, march + hours(2), true).extended, Extended::Live);
    // The VIP hours fill the whole day, so others never get in, and the 22 hours left run to the
    // end of the event.
    const EventItem closed{.date = ServerTime(march), .durationDays = 1, .durationHoursShowcaseVIP = 24};
    expect(closed, {{-1, State::Future, Extended::Future}, {2, State::Live, Extended::Live_VIPOnly, 22}});
    // An event without a length is over the moment it starts.
    expect({.date = ServerTime(march)}, {{0, State::Finished, Extended::Finished}});

    MetaConstsManager::isLoaded = false;
    EXPECT_EQ(GetPhase(plain, march, false).state, State::Unknown);
}

TEST_F(LiveEventsTest, APlaceShowsWhatConcernsThePlayerMost)
{
    // Each lasts for a day, and is announced a day before. Both places have one that is over.
    const auto make = [](std::string code, int day, int pin, LeaderboardEventType type = LeaderboardEventType::KillCount) {
        return std::make_shared<const EventItem>(EventItem{.code = std::move(code),
                                                           .type = type,
                                                           .pinIndex = pin,
                                                           .date = ServerTime(march + std::chrono::days(day)),
                                                           .previewDays = 1,
                                                           .durationDays = 1});
    };
    int changes = 0;
    // Counts the signals: handing over six events must bring one, not six.
    LeaderboardManager::eventsChanged->Add(Bind([&] { ++changes; }));
    // The list is out of order on purpose, so the choice must go by time and not by position.
    GetManager().SetEvents({make("later", 9, -2), make("second", 3, -2), make("first", 0, -2), make("oldest", -9, -2), make("old", -5, -2),
                            make("boss", 0, -1, LeaderboardEventType::RaidBoss)});
    EXPECT_EQ(changes, 1);
    // At hour 30, first is over but shows its results until 48, so it keeps the place. At 49 it is
    // past and second, announced from 48, takes over. At 120 second is past too, and later is
    // shown although its preview begins only at 192. At 288 nothing is left.
    for (const auto& [hour, code] :
         {std::pair(-30, "first"), {-20, "first"}, {0, "first"}, {30, "first"}, {49, "second"}, {24 * 5, "later"}, {24 * 12, "none"}}) {
        ServerClock::SetServerTime(march + hours(hour));
        EXPECT_EQ(GetCode(GetManager().GetActiveEvent(-2)), code) << hour;
    }

    ServerClock::SetServerTime(march);
    EXPECT_EQ(GetCode(GetManager().GetActiveEvent(LeaderboardEventType::RaidBoss)), "boss");
    EXPECT_EQ(GetCode(GetManager().GetActiveEvent(LeaderboardEventType::Unknown)), "first") << "Places come in the order of the file.";
    // One event for each of the two places, not all that are known.
    EXPECT_EQ(GetManager().GetActiveEvents().size(), 2);
    EXPECT_EQ(GetManager().GetActiveEvents(State::Preview).size(), 0);
    // The nearest one before it, and not oldest, which comes earlier in the list.
    EXPECT_EQ(GetCode(GetManager().GetPreviousEvent(*GetManager().GetActiveEvent(-2))), "old");
    EXPECT_EQ(GetManager().GetActiveEvent(-7), nullptr);
}

TEST_F(LiveEventsTest, WhoMayNotKnowOfEventsSeesNone)
{
    // The record names no pin, so the event has pin 0, by which it is asked for below.
    GetManager().SetEvents(Read(R"([{"Code": "arena", "Type": "Arena", "Date": "2024-3-1", "Days": 1}])"));
    LessonServices::isLessonDone = Bind([](std::string_view lesson) { return lesson != "arena"; });
    EXPECT_EQ(GetManager().GetActiveEvent(LeaderboardEventType::Arena), nullptr) << "He doesn't know the arena yet.";
    EXPECT_EQ(GetCode(GetManager().GetActiveEvent(LeaderboardEventType::Arena, true)), "arena");
    EXPECT_EQ(GetCode(GetManager().GetActiveEvent(0)), "arena") << "But he sees that there is something.";

    for (const auto& [group, seen] : {std::pair("block", "arena"), {"", "none"}}) {
        ShowEvents(group);
        EXPECT_EQ(GetCode(GetManager().GetActiveEvent(0)), seen) << group;
    }
    // The group set last in the loop still holds. Asked by type and with true, the manager ignores
    // it.
    EXPECT_EQ(GetCode(GetManager().GetActiveEvent(LeaderboardEventType::Arena, true)), "arena");
}

TEST_F(LiveEventsTest, OfTheSamplesEventsSomeAlwaysGoOnAndOneIsAboutToBegin)
{
    // Walks through two weeks hour by hour, 336 steps, so that a gap between two of the sample's
    // events can't slip through.
    for (int hour = 0; hour < 14 * 24; ++hour) {
        SCOPED_TRACE(hour);
        // The start is at 1:40, so the dates are also tried from a time that isn't a full hour.
        const DateTime start = march + minutes(100), now = start + hours(hour);
        ServerClock::SetServerTime(now);
        // The file is read again for each hour, since the folder works out its content from the
        // start and the present time.
        GetManager().SetEvents(Read(DataFolder("sample/data", start, now).Read("LBEvents.JSON").value()));
        EXPECT_GE(GetManager().GetActiveEvents(State::Live).size(), 2);
        EXPECT_GE(GetManager().GetActiveEvents(State::Preview).size(), 1);
        if (hour < 20)
            EXPECT_TRUE(GetManager().GetActiveEvents(State::Finished).empty()) << "Nobody has missed anything on the first day.";
    }
}

TEST_F(LiveEventsTest, TablesTellWhatPlacesAndPointsBring)
{
    // A record with a name begins a table, and those after it without one continue it. What comes
    // before the first name belongs to no table, and a record without places is left out.
    GetManager().SetRewardTables(MakeRewardTables(FromJson<std::vector<RewardRecord>>(R"([
        {"Places": [1], "Rewards": ["lost"]},
        {"Name": "places", "Places": [1], "Rewards": ["a"]}, {"Places": [2, 3], "Rewards": ["b"]}, {"Rewards": ["nobody's"]},
        {"Places": [4, 5, 10], "Rewards": ["c"]},
        {"Name": "points", "Places": [-1, 99]}, {"Places": [100, 199], "Rewards": ["d"]}, {"Places": [150, 499], "Rewards": ["e"]},
        {"Places": [500, -1], "Rewards": ["f"]}
    ])")));
    const EventRewardTable& places = *GetManager().GetRewardTable("places");
    // Counts places up to the last one, 10, and not the three groups.
    EXPECT_EQ(places.GetEntryCount(), 10);
    // The group of 4, 5 and 10 reaches from its first to its last number, so place 7 is in it.
    // Place 11 has no group.
    for (const auto& [place, reward] : {std::pair(1, "a"), {3, "b"}, {7, "c"}, {11, ""}}) {
        const auto* group = places.GetGroupForPosition(place);
        EXPECT_EQ(group ? group->rewards.front() : "", reward) << place;
    }

    const EventItem event{.rewardTable = "points"};
    const auto expect = [&](std::int64_t points, int group, std::int64_t current, std::int64_t total, std::string_view next) {
        const RewardProgress progress = GetRewardProgress(event, points);
        EXPECT_EQ(progress.group, group) << points;
        EXPECT_EQ(progress.current, current) << points;
        EXPECT_EQ(progress.total, total) << points;
        EXPECT_EQ(progress.nextRewards.empty() ? "" : progress.nextRewards.front(), next) << points;
    };
    // With 40 points he is in the group up to 99, and 100 bring the next reward.
    expect(40, 0, 40, 100, "d");
    // 150 lies in two groups, and the first counts. It runs from 100 to 199, so he has 50 of 100,
    // although the next group already begins at 150.
    expect(150, 1, 50, 100, "e");
    // The last group has no end, so the bar is full at 500 of 500, and there is no next reward.
    expect(800, 3, 500, 500, "");
    EXPECT_EQ(GetRewardProgress({.rewardTable = "none"}, 40).lastGroup, 0);
}

TEST_F(LiveEventsTest, PlaysComeBackWithTime)
{
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.eventLimitedPlayLimit = 5;
    consts.eventLimitedPlayRestoreTimer = 3600;
    const EventItem event{.date = ServerTime(march), .limitedPlay = true};
    // With an hour per play, 90 minutes after the start is within period 1, and the next play
    // comes when 2 hours are full.
    ServerClock::SetServerTime(march + minutes(90));
    EXPECT_EQ(GetLimitedPlayState(event).current, 5) << "He hasn't played yet.";
    EXPECT_EQ(GetLimitedPlayState(event).nextTopUp, ServerTime(march + hours(2)));
    EXPECT_EQ(GetLimitedPlayState({.date = event.date}).current, 0) << "This one has no limit.";

    struct Case {
        std::int64_t period, left;
        std::int32_t current;
        ServerTime date;
    };
    // Two plays left in the present period stay two. From period 0 they are filled up to 5, but 7,
    // which is above the limit, isn't cut. A card with the date of another event doesn't count, so
    // he has the full 5.
    for (const Case& each :
         {Case{1, 2, 2, event.date}, Case{0, 2, 5, event.date}, Case{0, 7, 7, event.date}, Case{1, 2, 5, ServerTime()}}) {
        ProfileManager::Instance()->AddCard(
            {.fID = "miscLimitedPlay", .iID = MetaID("plays"), .value = each.left, .timeStamps = {each.date}, .genericI = each.period});
        EXPECT_EQ(GetLimitedPlayState(event).current, each.current) << each.period << " " << each.left;
    }
    // Without a time to restore, there is no next play to announce.
    consts.eventLimitedPlayRestoreTimer = 0;
    EXPECT_EQ(GetLimitedPlayState(event).nextTopUp, std::nullopt);
}

TEST_F(LiveEventsTest, TextsTellItsPhaseAndRules)
{
    TextManager::Load({{"TX_EVENTMISSION_SHOWCASE_Timer_Live", "<C1><VALUE><C2> left"},
                       {"TX_LBEVENT_Type_Arena", "Arena"},
                       {"TX_UNITSVALUE_Percent", "<VALUE>%"},
                       {"TX_LBEVENT_Fair_Type", "Fair"},
                       {"TX_EVENTMISSION_RAIDBOSS_RulesLP_Body", "At least <VALUE>."}},
                      "en");
    // Without colours given, the tags vanish and the place for the time stays. With a time, as in
    // the next line, it is filled in.
    EXPECT_EQ(GetStateText(State::Live), "<VALUE> left");
    EXPECT_EQ(GetStateText(Extended::Live, hours(2), "<C:Y>", "<C:W>").find("VALUE"), std::string::npos);
    EXPECT_EQ(GetStateText(State::Future, hours(2)), "");

    EXPECT_EQ((EventItem{.type = LeaderboardEventType::Arena}.GetResolvedType()), "Arena");
    // The event's own text goes before that of its type.
    EXPECT_EQ((EventItem{.type = LeaderboardEventType::Arena, .localTextID = "Fair"}.GetResolvedType()), "Fair");
    EXPECT_EQ((EventItem{.localTextID = "Fair"}.GetResolvedLockedPrompt2()), "");
    MetaConstsManager::metaConsts->raidBossMinRewardDamagePcnt = 5;
    const EventItem boss{.type = LeaderboardEventType::RaidBoss, .cat = LeaderboardCategory::Cartel, .limitedPlay = true};
    // The 5 first becomes 5% by the text for percentages and is then put into the rules for
    // limited play.
    EXPECT_EQ(boss.GetRules().body, "At least 5%.");
    EXPECT_EQ(boss.GetCategoryName(), "_clan_lp");
}

} // namespace
