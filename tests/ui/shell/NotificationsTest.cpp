/*
 * Follows a local notification from the pause that schedules it to the analytics event that
 * reports it. Pausing fills the schedule, resuming empties it, and the notification that was
 * opened in between must be named when the session ends.
 */
#include "engine/platform/Notifications.h"
#include "analytics/AnalyticsDataManager.h"
#include "engine/platform/Preferences.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/ProgramTest.h"

namespace
{

using NotificationsTest = ProgramTest;

TEST_F(NotificationsTest, BringThePlayerBack)
{
    // Preferences outlast a run, so they are deleted before and after.
    Preferences::DeleteAll();
    const auto service = AnalyticsRecorder::Install();
    Start();
    ASSERT_TRUE(AwaitMenu());
    EXPECT_TRUE(Notifications::GetScheduled().empty());
    World::SetPaused(true);
    // A copy, so that comeback stays valid when the schedule is emptied.
    const std::vector<Notification> scheduled = Notifications::GetScheduled();
    const auto comeback = std::ranges::find(scheduled, "Where are you?", &Notification::title);
    ASSERT_NE(comeback, scheduled.end());
    // Set while the game is still paused, as resuming is when it's taken up.
    Notifications::opened = *comeback;
    World::SetPaused(false);
    EXPECT_TRUE(Notifications::GetScheduled().empty());
    Run(0.5f);
    AnalyticsDataManager& analytics = *AnalyticsDataManager::Instance();
    analytics.ForceSessionSave();  // As happens from time to time.
    analytics.OnProfileChanging(); // The session ends, and tells how it came about.
    const auto told = std::ranges::find_if(service->events, [](const auto& event) {
        // Events without this parameter give null and are passed over.
        const JsonValue* type = event.parameters.TryGet("notif_type");
        return type && *type == JsonValue("local");
    });
    ASSERT_NE(told, service->events.end());
    EXPECT_EQ(JsonValue(told->parameters)["notif_context"], JsonValue("COMEBACK_NotRecentlyPlayed-0"));
    Preferences::DeleteAll();
}

} // namespace
