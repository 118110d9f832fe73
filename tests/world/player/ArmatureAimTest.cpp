/*
 * Checks the turn that brings an eye, fixed to an arm that rotates about the origin, to look at a
 * target in the plane. The result is applied to the eye with Turn and the line of sight compared
 * with the way to the target. Where no turn is found, the result is empty.
 */
#include "world/player/ArmatureAim.h"

#include <gtest/gtest.h>

namespace
{

// Counterclockwise for a positive angle in radians.
Vector2 Turn(Vector2 v, float angle)
{
    return {v.x * std::cos(angle) - v.y * std::sin(angle), v.x * std::sin(angle) + v.y * std::cos(angle)};
}

TEST(ArmatureAimTest, TheEyeSeesTheTarget)
{
    constexpr ArmatureEye eyes[] = {{{0.3f, 0}, {1, 0}}, {{0.1f, 0.4f}, {2, 0}}, {{0.2f, -0.3f}, {1, 1}}, {{-0.4f, 0.1f}, {1, -0.2f}}};
    constexpr Vector2 targets[] = {{5, 0}, {0.6f, 0.6f}, {-3, 0.01f}, {0, -40}};
    for (const ArmatureEye& eye : eyes)
        for (const Vector2 target : targets) {
            const std::optional<float> turn = FindArmatureTurn(eye, target);
            ASSERT_TRUE(turn);
            EXPECT_LE(std::abs(*turn), 3.1416f);
            const Vector2 way = target - Turn(eye.position, *turn);
            const Vector2 look = Turn(eye.direction, *turn);
            // The product of two vectors equals that of their lengths only if they point the same
            // way, so looking exactly away fails too. For the first eye and {0, -40} the turn is a
            // quarter clockwise: the eye is at {0, -0.3}, and both sides are 39.7.
            EXPECT_NEAR(Dot(way, look), Length(way) * Length(look), 0.001f) << target.x << ' ' << target.y;
        }
}

TEST(ArmatureAimTest, SomeItCanNeverSee)
{
    EXPECT_FALSE(FindArmatureTurn({{0, 0}, {1, 0}}, {5, 5})) << "The eye is in the joint.";
    EXPECT_FALSE(FindArmatureTurn({{1, 0}, {1, 0}}, {0.5f, 0})) << "It's always behind the eye.";
    // The line of sight stays at a distance of 1 from the joint however the arm turns, so a target
    // at 0.5 is never on it.
    EXPECT_FALSE(FindArmatureTurn({{0, 1}, {1, 0}}, {0.5f, 0})) << "The eye looks past it.";
}

} // namespace
