/*
 * Checks at what hour, and under what title, local notifications reach the system. The fixture
 * boots a player and sets the clock to noon, so that a delay of 2 hours means 14 o'clock. The
 * tests that schedule something then pause the world and read with Tell what the system was given.
 * Nothing is handed over before the pause, and resuming empties the list again, so a test has to
 * look while the world is paused. The tests of friendly hours and quiet periods call the
 * calculations directly and need no pause.
 */
#include "platform/ZubNotificationManager.h"

#include <cstdlib>

#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/platform/Notifications.h"
#include "engine/platform/Preferences.h"
#include "platform/NotifStats.h"
#include "platform/NotificationConsent.h"
#include "platform/PlatformEvents.h"
#include "platform/ZubNotificationTask.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerClock.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using namespace PushNotifType;
using namespace std::chrono;

namespace
{

constexpr double hour = 3600;

/// The day of the test, in UTC.
constexpr sys_days wednesday = 2020y / January / 1;

/// A player who wants notifications of all kinds, at noon on a Wednesday.
class ZubNotificationManagerTest : public StandInTest
{
protected:
    // The tuning has to be in place and marked as loaded before the boot, and the manager is
    // created only after the boot and the question for permission.
    ZubNotificationManagerTest()
    {
        Preferences::DeleteAll();
        TextManager::Load(R"({"en": {}})"); // Each key shows itself.
        consts.serverNotifsEnabled = AlertsMask;
        consts.qtNotifWeekdayEndTime = 6 * 3600;
        consts.qtNotifWeekdayReleaseTime = 8 * 3600;
        consts.qtNotifWeekdayReleaseGapTime = 1800;
        MetaConstsManager::isLoaded = true;
        ProfileManager::Instance()->BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
        MetaConstsManager::metaConsts->serverNotifsEnabled = AlertsMask;
        Await(World::StartTask(NotificationConsent::ShowAskPermissionNativeDialog(0)));
        ZubNotificationManager::Create();
        World::Frame(0.01f);
        // Booting has used up some time, so only the rest up to noon is added: if 3 seconds have
        // passed since unixStart, the clock moves by 43,197 seconds instead of 43,200.
        Time::unscaledTime += 12 * hour - static_cast<double>(Time::UnixMilliseconds() - Time::unixStart) / 1000;
    }
    // Preferences outlive a test, so they are deleted at the end as well as at the beginning.
    ~ZubNotificationManagerTest() override { Preferences::DeleteAll(); }

    static ZubNotificationManager& Manager() { return *ZubNotificationManager::Instance(); }
    /// What the system has: each title with the hours from the beginning of the day.
    static std::string Tell()
    {
        std::string told;
        // A unit of 36 seconds is a hundredth of an hour. Rounding to whole units hides the few
        // seconds that pass between scheduling and pausing: 30.5 hours are 3,050 units and come
        // out as "30.5".
        for (const Notification& notification : Notifications::GetScheduled())
            told += fmt::format("{} {:g}, ", notification.title,
                                std::round(duration<double, std::ratio<36>>(notification.time - wednesday).count()) / 100);
        return told;
    }

    MetaConsts& consts = *MetaConstsManager::metaConsts;
    const LogCapture log;
};

TEST_F(ZubNotificationManagerTest, ComeWhileThePlayerIsAway)
{
    consts.notifStats = true;
    Manager().ScheduleLocalNotification({.userID = "A", .titleText = "a", .userInfo = {{"CO", "tea"}}}, 2 * hour);
    const int cake = Manager().ScheduleLocalNotification({.userID = "B", .titleText = "b", .userInfo = {{"CO", "cake"}}}, 3 * hour);
    // A delay of zero, or one far beyond what a clock can hold, is refused with -1 and leaves
    // nothing to be handed over later.
    EXPECT_EQ(Manager().ScheduleLocalNotification({.titleText = "past"}, 0), -1);
    EXPECT_EQ(Manager().ScheduleLocalNotification({.titleText = "too far"}, 1e300), -1);
    EXPECT_EQ(Tell(), "");
    World::SetPaused(true);
    EXPECT_EQ(Tell(), "a 14, b 15, ");
    // This is what the system reports when the player taps a notification. It has to be copied
    // while the list is still filled, as resuming empties it.
    Notifications::opened = Notifications::GetScheduled().front();
    // Cancelling also works after the hand-over: the number returned by the scheduling call still
    // leads to the system's entry.
    Manager().CancelNotification(cake);
    EXPECT_EQ(Tell(), "a 14, ");

    std::vector<std::string> opened;
    PlatformEvents::notificationOpened->Add(
        Bind([&](const std::string& type, const std::string& context) { opened.push_back(type + " " + context); }));
    // It is now 14:30, later than "a" at 14:00 and earlier than "b" at 15:00.
    Time::unscaledTime += 2.5 * hour;
    World::SetPaused(false);
    World::Frame(0.01f);
    EXPECT_EQ(Tell(), "");
    // The handler gets the kind of the notification, "local", and the text given as "CO" in its
    // userInfo.
    EXPECT_EQ(opened, std::vector<std::string>{"local tea"});
    EXPECT_EQ(NotifStats::Load().sent.size(), 1u) << "The other's time hadn't come";

    // UpdateFromStats takes the counts over from the stats and saves them, which is why the
    // history is loaded once more before it is checked. The stats must be empty afterwards, or the
    // same opening would be counted twice.
    NotifHistory history = NotifHistory::Load();
    history.UpdateFromStats();
    history = NotifHistory::Load();
    EXPECT_EQ(history.sent["tea"], 1);
    EXPECT_EQ(history.TotalOpened(), 1);
    EXPECT_TRUE(NotifStats::Load().opened.empty());
}

TEST_F(ZubNotificationManagerTest, WaitInQuietTimes)
{
    using enum ZubNotifData::QuietTimeRule;

    const auto schedule = [](const char* title, double delay, int priority, ZubNotifData::QuietTimeRule rule = Reschedule) {
        return Manager().ScheduleLocalNotification({.titleText = title, .quietTimePriority = priority, .quietTimeRule = rule},
                                                   delay * hour);
    };
    // Quiet times end at 6:00 and release what they held back from 8:00 on, one notification each
    // half hour. "most" has the highest priority and gets 32, which is 8:00 on the next day, and
    // "second" gets 32.5. "least" doesn't appear in the list at all. "loud" ignores the rule and
    // stays at 4:00, and "early" at 6:30 is already past the quiet time, so it keeps its hour
    // although the release begins later.
    consts.serverNotifsEnabled = AlertsMask | QuietTime;
    schedule("least", 13, 1);
    schedule("most", 14, 5);
    schedule("second", 15, 3);
    schedule("loud", 16, 0, Ignore);
    EXPECT_EQ(schedule("never", 16, 9, Remove), -1);
    schedule("early", 18.5, 0);
    // Noon plus 365 days and 13 hours is hour 8,785, or 1:00 at night. It is released at 8:00 of
    // that same day, hour 8,792, and not in the queue of the first night.
    schedule("in a year", 365 * 24 + 13, 0);
    World::SetPaused(true);
    EXPECT_EQ(Tell(), "loud 28, early 30.5, most 32, second 32.5, in a year 8792, ");
    World::SetPaused(false);

    // With a release time of zero, the end of the quiet time counts instead: 1:00 becomes 6:00,
    // hour 30.
    consts.qtNotifWeekdayReleaseTime = 0;
    schedule("at the end", 13, 0);
    World::SetPaused(true);
    EXPECT_EQ(Tell(), "at the end 30, ");
}

TEST_F(ZubNotificationManagerTest, ComeOnlyToWhomWantsThem)
{
    // There are three texts but only two days, so the third text is never used. The days count
    // from the moment of leaving: noon plus 48 hours is 60, and plus 168 hours is 180.
    consts.comebackNotifText = {"TX_A_Body", "TX_B_Body", "TX_C_Body"};
    consts.comebackNotifDays = {2, 7};
    consts.notifAddTitles = true;
    // The title's key is made from the body's, TX_A_Body leading to TX_A_Title. For B there is no
    // such title, so the default one is taken.
    TextManager::Append(TextManager::Texts{{"TX_A_Title", "a"}, {"NOTIF_Default_Title", "game"}});
    const auto leave = [] {
        World::SetPaused(true);
        const std::string told = Tell();
        World::SetPaused(false);
        return told;
    };
    EXPECT_EQ(leave(), "a 60, game 180, ");
    // In the saved flags, ComebackAlerts means that the player does not want this kind. Without
    // the bit, as in the next call, the notifications come back.
    Await(World::StartTask(NotificationConsent::SaveServerProfileNotifFlags(GamePermission | DevicePermission | ComebackAlerts)));
    EXPECT_EQ(leave(), "");
    Await(World::StartTask(NotificationConsent::SaveServerProfileNotifFlags(GamePermission | DevicePermission)));
    EXPECT_NE(leave(), "");
    // Opting out here outweighs the permissions, which are still set.
    Await(World::StartTask(NotificationConsent::SaveGDPROptedOutFlag(true)));
    EXPECT_EQ(leave(), "");
}

TEST_F(ZubNotificationManagerTest, KeepFriendlyHours)
{
    // Both arguments and result of the function are in seconds from now, and now is noon. The last
    // friendly hour counts as a whole, so 20:54 is left alone. What falls outside moves on to the
    // next 9:00, never back. The tolerance of 0.001 hours, 3.6 seconds, allows for the clock
    // running on.
    const auto get = [](double hours) { return ZubNotificationTask::GetIdealSecondsFromNow(hours * hour, 9, 20) / hour; };
    EXPECT_DOUBLE_EQ(get(1), 1);
    EXPECT_DOUBLE_EQ(get(8.9), 8.9) << "20:54";
    EXPECT_NEAR(get(9), 21, 0.001) << "21:00 becomes 9:00";
    EXPECT_NEAR(get(19.5), 21, 0.001) << "7:30, too";
}

TEST(QuietTimesTest, GoByTheDayOfTheWeek)
{
    const auto hours = [](int start, int end) { return QuietTimePeriod{.startTime = start * 1h, .endTime = end * 1h}; };
    const QuietTimes day{.weekday = hours(0, 6), .weekend = hours(0, 8)};
    const QuietTimes night{.weekday = hours(22, 6), .weekend = hours(23, 9)};
    const QuietTimes mixed{.weekday = hours(22, 6), .weekend = hours(0, 8)};
    // The end of a period still belongs to it: 6:00 is quiet, 6:01 isn't. A Friday evening already
    // goes by the weekend, so in "night" 22:00 is free and 23:00 is quiet. On Monday at 8:00 the
    // weekend's night, which lasts until 9:00, isn't over yet. In "mixed" a Sunday at 23:00 is
    // quiet by the weekday's hours, while Friday at 23:00 is not, as the weekend's period begins
    // at midnight.
    const struct {
        const QuietTimes& times;
        int day; ///< after a Sunday
        minutes time;
        bool isQuiet;
    } cases[]{
        {day, 2, 6h, true},    {day, 2, 6h + 1min, false}, {day, 6, 7h, true},     {day, 1, 7h, false},    {night, 5, 22h, false},
        {night, 5, 23h, true}, {night, 0, 8h, true},       {night, 1, 8h, true},   {night, 1, 22h, true},  {night, 4, 22h + 1min, true},
        {mixed, 0, 23h, true}, {mixed, 0, 7h, true},       {mixed, 5, 23h, false}, {mixed, 6, 23h, false},
    };
    // A local day without a time zone, so that the result doesn't depend on where the test runs.
    const local_days sunday(2020y / January / 5);
    for (const auto& each : cases)
        EXPECT_EQ(each.times.Find(sunday + days(each.day) + each.time).has_value(), each.isQuiet)
            << "day " << each.day << " at " << each.time.count();
}

} // namespace
