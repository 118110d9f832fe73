/*
 * Checks when the freeze after the last shot stops the global time and when it lets it go on, with
 * and without a transformation. Wait alternates Update with frames of a tenth of a second, and the
 * test reads the speed in between.
 */
#include "missions/play/LastShotFreeze.h"

#include "engine/World.h"
#include "timeline/GameTimeManager.h"
#include "tuning/MetaConsts.h"

namespace
{

float GetSpeed()
{
    return GameTimeManager::Instance()->TimeScale(GameTimeManager::globalTimeContextID);
}

void Wait(LastShotFreeze& freeze, float seconds, bool isTransforming)
{
    for (float time = 0; time < seconds; time += 0.1f) {
        freeze.Update(0, isTransforming);
        World::Frame(0.1f);
    }
}

TEST(LastShotFreezeTest, TimeStandsStillFromTheImpactUntilThePlayerGoesOn)
{
    for (const bool isTransforming : {false, true}) {
        World::Reset();
        MetaConstsManager::metaConsts->projectileCameraRampMs = 500;
        LastShotFreeze freeze;
        EXPECT_FALSE(freeze.Update(0.1f, isTransforming)) << "It still flies.";
        World::Frame(0.1f);
        // After this second, time already stands still if nothing transforms. Otherwise it still
        // runs at full speed, and stops within the next two seconds.
        Wait(freeze, 1, isTransforming);
        EXPECT_EQ(GetSpeed(), isTransforming ? 1 : 0);
        Wait(freeze, 2, isTransforming);
        EXPECT_EQ(GetSpeed(), 0);
        EXPECT_TRUE(freeze.Update(0, isTransforming));
        freeze.End();
        Wait(freeze, 1, isTransforming);
        EXPECT_EQ(GetSpeed(), 1);
    }
}

} // namespace
