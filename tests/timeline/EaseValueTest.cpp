/*
 * Compares easing curves with listed values and checks what they share at their ends. The first
 * test samples chosen types at a quarter, half and three quarters of the time, through both forms
 * of Calculate. The second walks the reflected enumerators, so a type added later is tested at its
 * ends without being listed here.
 */
#include "timeline/EaseValue.h"

#include <cmath>

#include <gtest/gtest.h>

#include "engine/Reflect.h"

using EaseType = EasingFunctions::EaseType;

TEST(EaseValue, FollowsTheCurveOfItsType)
{
    struct Case {
        EaseType type;
        float quarter, half, threeQuarters; ///< of the change, at these parts of the time
    };
    // QuadEaseIn at a quarter of the time has made 0.25 * 0.25 = 0.0625 of the change. Back and
    // elastic curves overshoot, so a fraction may be below 0 or above 1.
    const Case cases[] = {
        {EaseType::Linear, 0.25f, 0.5f, 0.75f},
        {EaseType::QuadEaseIn, 0.0625f, 0.25f, 0.5625f},
        {EaseType::QuadEaseOut, 0.4375f, 0.75f, 0.9375f},
        {EaseType::QuadEaseInOut, 0.125f, 0.5f, 0.875f},
        {EaseType::QuadEaseOutIn, 0.375f, 0.5f, 0.625f},
        {EaseType::CubicEaseInOut, 0.0625f, 0.5f, 0.9375f},
        {EaseType::QuartEaseOut, 0.68359375f, 0.9375f, 0.99609375f},
        {EaseType::QuintEaseIn, 0.0009765625f, 0.03125f, 0.2373046875f},
        {EaseType::ExpoEaseIn, 0.00552427f, 0.03125f, 0.1767767f},
        {EaseType::ExpoEaseInOut, 0.015625f, 0.5f, 0.984375f},
        {EaseType::CircEaseOut, 0.6614378f, 0.8660254f, 0.9682458f},
        {EaseType::SineEaseIn, 0.0761205f, 0.2928932f, 0.6173166f},
        {EaseType::SineEaseInOut, 0.3535534f, 0.5f, 0.6464466f},
        {EaseType::ElasticEaseOut, 0.9116117f, 1.015625f, 1.0055243f},
        {EaseType::ElasticEaseInOut, 0.0119693f, 0.5f, 0.9880307f},
        {EaseType::BounceEaseOut, 0.47265625f, 0.765625f, 0.97265625f},
        {EaseType::BackEaseIn, -0.0641366f, -0.0876975f, 0.1825903f},
        {EaseType::BackEaseInOut, -0.0996818f, 0.5f, 1.0996818f},
        {EaseType::FlickerIn, 0.25f, 0.5f, 0.375f},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(static_cast<int>(expected.type));
        const EaseValue ease{expected.type};
        EXPECT_NEAR(ease.Calculate(1, 4), expected.quarter, 1e-5f);
        // Here the arguments are time, start, change and duration. For QuadEaseIn, half the time
        // makes a quarter of the change: 10 - 2 * 0.25 = 9.5.
        EXPECT_NEAR(ease.Calculate(2, 10, -2, 4), 10 - 2 * expected.half, 1e-5f);
        EXPECT_NEAR(ease.Calculate(3, 4), expected.threeQuarters, 1e-5f);
    }
}

TEST(EaseValue, ReachesItsEnds)
{
    for (const reflect::Enumerator& type : reflect::TypeOf<EaseType>()->enumerators) {
        SCOPED_TRACE(type.name);
        const EaseValue ease{static_cast<EaseType>(type.value)};
        // An elastic curve begins in the middle of a small swing.
        EXPECT_NEAR(ease.Calculate(0, 5, 3, 2), 5, type.name.starts_with("Elastic") ? 0.002f : 1e-5f);
        EXPECT_NEAR(ease.Calculate(2, 5, 3, 2), 8, 1e-5f);
        EXPECT_EQ(ease.Calculate(0, 5, 3, 0), 8) << "What lasts no time is over.";
        EXPECT_NEAR(ease.Calculate(2.000001f, 5, 3, 2), 8, 0.01f) << "A time may be rounded up.";
        // These curves meet the middle at half time: 5 + 3 * 0.5 = 6.5.
        if (type.name.ends_with("OutIn"))
            EXPECT_NEAR(ease.Calculate(1, 5, 3, 2), 6.5f, 0.001f);
    }
    // Also fixes 42 as the first number past the types, which the loop below relies on.
    EXPECT_EQ(reflect::TypeOf<EaseType>()->enumerators.size(), 42u);
    // For a number that is no type a plain 1 is expected, not the 3.5 of a linear ease.
    for (int type : {-1, 42})
        EXPECT_EQ(EaseValue{static_cast<EaseType>(type)}.Calculate(0.5f, 2, 3, 1), 1);
}
