/*
 * Checks how AimLimits keeps an angle in degrees between two limits, and how the limits themselves
 * move. Set gives new limits, at once with a pace of -1 or gradually otherwise, Approach lets time
 * pass for them, and Clamp applies what they are at that moment.
 */
#include "world/player/AimLimits.h"

TEST(AimLimitsTest, TurnsToTheNearestAngleWithin)
{
    // Angles are taken round the circle: 181 is the same as -179, so it goes to -95, while 179
    // goes to 95. The weight scales the limits towards straight ahead: 60 at a weight of 0.5 lets
    // 30 of the 50 degrees through.
    const struct {
        float minimum, maximum, weight, angle, expected;
    } cases[] = {
        {-95, 95, 1, 300, -60}, {-95, 95, 1, 181, -95},  {-95, 95, 1, 179, 95}, {10, 40, 1, -20, 10}, {10, 40, 1, 170, 40},
        {-40, -10, 1, 20, -10}, {-60, 60, 0.5f, 50, 30}, {-60, 60, 0, 50, 0},   {30, 30, 1, 0, 30},
    };
    for (const auto& each : cases) {
        AimLimits limits;
        limits.Set(each.minimum, each.maximum, -1);
        EXPECT_NEAR(limits.Clamp(each.angle, each.weight), each.expected, 0.001f)
            << each.minimum << " " << each.maximum << " " << each.angle;
    }
}

TEST(AimLimitsTest, StopsAtTheNearSideHoweverQuickHeTurns)
{
    AimLimits limits;
    limits.Set(-95, 95, -1);
    // The third argument is a turn added to the angle. -90 less 200 is -290, which is also 70 and
    // would lie within the limits, but he has to stop at -95 on the way.
    EXPECT_EQ(limits.Clamp(-90, 1, -200), -95);
    EXPECT_EQ(limits.Clamp(270, 1, 30), -60);
    EXPECT_EQ(limits.Clamp(-90, 1, 500), 95);
    limits.Set(-180, 180, -1);
    EXPECT_EQ(limits.Clamp(170, 1, 20), 190) << "All the way round is no limit.";
}

TEST(AimLimitsTest, ComesToNewLimitsAtTheSamePaceInLongAndShortFrames)
{
    AimLimits quick, slow;
    for (AimLimits* limits : {&quick, &slow}) {
        limits->Set(-100, 100, -1);
        limits->Set(-20, 20, 0.5f);
    }
    // Half of the gap is left after each second: from 100 towards 20 it's 60 after one and 40
    // after two. A step of half the gap times the seconds would already arrive at 20 in the one
    // long frame.
    slow.Approach(2);
    quick.Approach(1);
    quick.Approach(1);
    EXPECT_NEAR(slow.Clamp(90, 1), 40, 0.01f);
    EXPECT_NEAR(quick.Clamp(90, 1), 40, 0.01f);
    quick.Clamp(90, 0); // Looking straight ahead for a moment narrows nothing for good.
    EXPECT_NEAR(quick.Clamp(90, 1), 40, 0.01f);
}
