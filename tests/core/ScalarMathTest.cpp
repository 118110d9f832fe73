/*
 * Pins the edge cases of the scalar helpers: the ends of ranges, NaN, empty ranges, ties in
 * rounding and values too large to scale.
 */
#include "core/ScalarMath.h"

using namespace Zub;

TEST(ScalarMathTest, AnglesAreBroughtIntoRange)
{
    EXPECT_FLOAT_EQ(Math::MakeAnglePolar(-1), Math::TWOPI - 1);
    // A full negative turn gives the upper end, not 0.
    EXPECT_EQ(Math::MakeAnglePolar(-Math::TWOPI), Math::TWOPI);
    EXPECT_FLOAT_EQ(Math::MakeAngleBiPolar(4), 4 - Math::TWOPI);
    EXPECT_FLOAT_EQ(Math::MakeAngleBiPolar(-4), Math::TWOPI - 4);
    // The range is half open: PI turns into -PI, which stays as it is.
    EXPECT_EQ(Math::MakeAngleBiPolar(Math::PI), -Math::PI);
    EXPECT_EQ(Math::MakeAngleBiPolar(-Math::PI), -Math::PI);
    EXPECT_NEAR(Math::AngleDiff(0.1f, Math::TWOPI - 0.1f), -0.2f, 1e-6f);
    // The short way from 3 to -3 leads across PI, so halfway is -PI and not 0.
    EXPECT_NEAR(Math::InterpAngle(3, -3, 0.5f), -Math::PI, 1e-6f);
    EXPECT_EQ(std::bit_cast<std::uint32_t>(Math::DegToRad(1)), 0x3C8EFA35);
    EXPECT_EQ(std::bit_cast<std::uint32_t>(Math::RadToDeg(1)), 0x42652EE0);
}

TEST(ScalarMathTest, LimitsAndRepeats)
{
    const float nan = std::nanf("");
    EXPECT_EQ(Math::Min(nan, 1), 1);
    EXPECT_EQ(Math::Max(nan, 1), 1);
    // With the limits in reverse, 3 lies below the first and gives 5, while 6 lies above the
    // second and gives 4.
    EXPECT_EQ(Math::Limit(3, 5, 4), 5);
    EXPECT_EQ(Math::Limit(6, 5, 4), 4);

    EXPECT_EQ(Math::Wrap(-1, 0, 5), 4);
    EXPECT_EQ(Math::Wrap(12, 3, 6), 3);
    EXPECT_EQ(Math::Wrap(7, 3, 3), 3);
    // The distance of 4000000000 overflows an int. Modulo the span of 2000000001 it leaves
    // 1999999999, and adding the lower end gives -1.
    EXPECT_EQ(Math::Wrap(2000000000, -2000000000, 1), -1);
    EXPECT_EQ(Math::Wrap(-0.5f, 0.f, 2.f), 1.5f);
    EXPECT_EQ(Math::Wrap(7.5f, 3.f, 5.f), 3.5f);
}

TEST(ScalarMathTest, Rounding)
{
    // Ties round away from zero. Scaling 3e9 by 100 exceeds a 32-bit integer, yet it must come
    // back unchanged.
    struct {
        float value;
        int decimals;
        float rounded, truncated;
    } const cases[] = {
        {1.25f, 1, 1.3f, 1.2f},
        {-1.25f, 1, -1.3f, -1.2f},
        {-1.5f, 0, -2, -1},
        {0.00049f, 3, 0, 0},
        {3e9f, 2, 3e9f, 3e9f},
        {std::numeric_limits<float>::max(), 0, std::numeric_limits<float>::max(), std::numeric_limits<float>::max()},
    };
    for (const auto& [value, decimals, rounded, truncated] : cases) {
        EXPECT_EQ(Math::Round(value, decimals), rounded) << value;
        EXPECT_EQ(Math::Truncate(value, decimals), truncated) << value;
    }

    // Ties go to the even multiple, and an interval of 0 keeps the value. -7.6 / 5 is -1.52, which
    // rounds to -2 and gives -10.
    struct {
        float value, interval, snapped;
    } const snaps[] = {{2.5f, 1, 2}, {3.5f, 1, 4}, {-2.5f, 1, -2}, {5, 0, 5}, {0.74f, 0.5f, 0.5f}, {-7.6f, 5, -10}};
    for (const auto& [value, interval, snapped] : snaps)
        EXPECT_EQ(Math::Snap(value, interval), snapped) << value;
}

TEST(ScalarMathTest, InterpApproachesTheTarget)
{
    EXPECT_EQ(Math::Interp(3, 8, 1, 0.1f), 8);
    // The distance left is 8 * (1 - 0.5)^2 = 2, hence 6.
    EXPECT_EQ(Math::Interp(0, 8, 0.5f, 2), 6);
    EXPECT_EQ(Math::Interp(3, 8, 2, 0.1f), 8);
}

TEST(ScalarMathTest, IdentityMatricesMayBeOffByRounding)
{
    Matrix4x4 matrix;
    matrix(1, 2) = 0.000004f;
    EXPECT_TRUE(Math::IsApproximatelyIdentity(matrix));
    matrix(1, 2) = 0.000006f;
    EXPECT_FALSE(Math::IsApproximatelyIdentity(matrix));
}
