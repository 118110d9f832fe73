// What the services of the platform cost: handing over notifications when the player leaves, and a frame of all of them.
#include <benchmark/benchmark.h>

#include "engine/World.h"
#include "engine/platform/Notifications.h"
#include "platform/NotificationConsent.h"
#include "platform/ZubNotificationManager.h"
#include "platform/ZubVantorSocialHelper.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/ZubVantorSocialUserMonitor.h"

namespace
{

// A component that does next to nothing, so that its frames show the bare cost of calling
// components.
class Idle : public Component
{
    REFLECTED_OBJECT(Idle)

public:
    // Keeps the compiler from treating the body as empty.
    void EachFrame() override { benchmark::DoNotOptimize(this); }
};

} // namespace

// Stands at global scope, so the unnamed namespace is closed before it and opened again after it.
DESCRIBE(Idle, Component){};

namespace
{

/// Half of them in the quiet times.
void HandOver(benchmark::State& state)
{
    World::Reset();
    MetaConstsManager::metaConsts->serverNotifsEnabled = PushNotifType::AlertsMask;
    // The quiet times end at noon, 43200 seconds into the day, and the notifications are an hour
    // apart, so they fall on both sides of it.
    MetaConstsManager::metaConsts->qtNotifWeekdayEndTime = MetaConstsManager::metaConsts->qtNotifWeekendEndTime = 12 * 3600;
    ZubNotificationManager& manager = *ZubNotificationManager::Instance();
    for (auto _ : state) {
        for (int k = 0; k < state.range(0); ++k)
            manager.ScheduleLocalNotification({.userID = "A", .titleText = "a", .bodyText = "b", .userInfo = {{"CO", "c"}}},
                                              3600.0 * (k + 1));
        // Each round is timed with the scheduling, the leaving and the return.
        manager.WhenPaused(true);
        manager.WhenPaused(false);
    }
}
BENCHMARK(HandOver)->Arg(20)->Arg(200);

void FrameOfServices(benchmark::State& state)
{
    // Setup stays outside the loop, so only the frames are timed.
    World::Reset();
    ZubNotificationManager::Create();
    ZubVantorSocialHelper::Create();
    ZubVantorSocialUserMonitor::Create();
    for (auto _ : state)
        World::Frame(0.01f);
}
BENCHMARK(FrameOfServices);

// Gives a measure against which to read the frame of the services.
void FrameOf50IdleComponents(benchmark::State& state)
{
    World::Reset();
    for (int k = 0; k < 50; ++k)
        SceneObject::Create("Idle").AddComponent<Idle>();
    for (auto _ : state)
        World::Frame(0.01f);
}
BENCHMARK(FrameOf50IdleComponents);

} // namespace
