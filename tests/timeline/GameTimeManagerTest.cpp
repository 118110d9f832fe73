/*
 * Checks how the time scales of named contexts become the engine's scale and fixed step. The
 * single test builds on itself: scales set in one part still hold in the next, until they are put
 * back to 1.
 */
#include "timeline/GameTimeManager.h"

#include <gtest/gtest.h>

#include "engine/Time.h"

namespace
{

TEST(GameTimeManagerTest, MultipliesTheScalesOfGlobalContexts)
{
    World::Reset();
    GameTimeManager& times = *GameTimeManager::Instance();
    EXPECT_FLOAT_EQ(times.TimeScale(GameTimeManager::projectileVFXTimeContextID), 0.1f);
    Time::scale = 0.75f;
    World::Frame(1);
    EXPECT_EQ(Time::scale, 0.75f); // Until there is a global context.

    times.SetTimeScale(GameTimeManager::slowMoPowerTimeContextID, 0.5f);
    times.SetTimeScale(GameTimeManager::slowMoBreachTimeContextID, 0.25f);
    times.SetTimeScale(GameTimeManager::projectileTimeContextID, 0.5f);
    // The scale is 0.5 * 0.25 = 0.125; the projectile context stays out of it. The fixed step
    // shrinks alike, 0.02 * 0.125 = 0.0025, and the real scalar is the inverse, 8.
    World::Frame(0.25f);
    EXPECT_EQ(Time::scale, 0.125f);
    EXPECT_FLOAT_EQ(Time::fixedStep, 0.0025f);
    EXPECT_EQ(times.TimeScalarReal(), 8);
    EXPECT_EQ(times.DeltaTime(GameTimeManager::projectileTimeContextID), 0.125f);

    // A negative scale counts as 0. That has no inverse, so the real scalar is 1.
    times.SetTimeScale(GameTimeManager::globalTimeContextID, -1);
    World::Frame(0.25f);
    EXPECT_EQ(Time::scale, 0);
    EXPECT_EQ(times.TimeScalarReal(), 1);
    for (const std::string_view context :
         {GameTimeManager::globalTimeContextID, GameTimeManager::slowMoPowerTimeContextID, GameTimeManager::slowMoBreachTimeContextID})
        times.SetTimeScale(context, 1);
    World::Frame(0.25f);
    EXPECT_EQ(Time::scale, 1);
    EXPECT_EQ(Time::fixedStep, 0.02f);

    World::Frame(300); // A call.
    EXPECT_EQ(times.DeltaTime(GameTimeManager::slowMoPowerTimeContextID), Time::maximumDelta);
}

} // namespace
