/*
 * Checks the geometry behind hits: rays, moving balls and boxes against triangles, spheres and
 * each other. Most cases use one triangle, or boxes that reach 1 m from their centre, so each
 * expected distance can be worked out by hand. The closest point on a triangle is compared with a
 * search over many points instead.
 */
#include "world/characters/hitmesh/HitGeometry.h"

#include <random>

#include <gtest/gtest.h>

namespace
{

/// Seen from in front, where z is negative.
constexpr Triangle front{Vector3{0, 0, 0}, {0, 2, 0}, {2, 0, 0}};

TEST(HitGeometryTest, RaysOnlyHitFronts)
{
    // Two swapped corners turn the winding round, and with it the side that can be hit.
    const Triangle back{front[0], front[2], front[1]};
    struct Case {
        const char* what;
        Triangle triangle;
        Ray ray;
        std::optional<float> distance;
    };
    // Edges and corners belong to the triangle: (1, 1) lies on its long side, where x + y = 2. A
    // ray that starts in the plane doesn't hit, and neither does one at a triangle whose corners
    // lie in a line.
    for (const auto& [what, triangle, ray, distance] : {
             Case{"front", front, {{0.5f, 0.5f, -3}, {0, 0, 1}}, 3},
             Case{"back", back, {{0.5f, 0.5f, -3}, {0, 0, 1}}, {}},
             Case{"behind", front, {{0.5f, 0.5f, 3}, {0, 0, 1}}, {}},
             Case{"away", front, {{0.5f, 0.5f, -3}, {0, 0, -1}}, {}},
             Case{"edge", front, {{1, 1, -3}, {0, 0, 1}}, 3},
             Case{"corner", front, {{0, 0, -3}, {0, 0, 1}}, 3},
             Case{"beside", front, {{1.1f, 1, -3}, {0, 0, 1}}, {}},
             Case{"from its plane", front, {{0.5f, 0.5f, 0}, {0, 0, 1}}, {}},
             Case{"line", {Vector3{}, {1, 0, 0}, {2, 0, 0}}, {{1, 0, -3}, {0, 0, 1}}, {}},
         })
        EXPECT_EQ(RayTriangleIntersect(ray, triangle), distance) << what;
}

TEST(HitGeometryTest, FindsTheClosestPoint)
{
    // With a fixed seed a failure can be repeated.
    std::minstd_rand random(1);
    const auto draw = [&] {
        std::uniform_real_distribution<float> range(-1, 1);
        return Vector3{range(random), range(random), range(random)};
    };
    for (int i = 0; i < 500; ++i) {
        Triangle triangle{draw(), draw(), draw()};
        if (i % 10 == 0)
            triangle[i % 3] = triangle[(i + 1) % 3]; // But a line.
        // Twice the range puts many of the points well away from the triangle.
        const Vector3 point = draw() * 2;
        const float found = Distance(ClosestPointToTriangle(point, triangle), point);
        float closest = 100;
        constexpr int steps = 40;
        // The weights s and t run over a grid with s + t at most 1, which gives 861 points on the
        // triangle.
        for (int a = 0; a <= steps; ++a)
            for (int b = 0; a + b <= steps; ++b) {
                const float s = float(a) / steps, t = float(b) / steps;
                closest = std::min(closest, Distance(point, triangle[0] * (1 - s - t) + triangle[1] * s + triangle[2] * t));
            }
        EXPECT_LE(found, closest + 1e-4f);
        // Sides are at most 3.47 long, so neighbours in the grid are less than 0.09 apart. An
        // answer nearer than the grid by over 0.1 can't lie on the triangle.
        EXPECT_GE(found, closest - 0.1f) << "It lies beside the triangle.";
    }
}

TEST(HitGeometryTest, BallsTouchWhatTheyPass)
{
    struct Case {
        const char* what;
        Vector3 from, to;
        std::optional<float> distance;
    };
    // A ball of radius 1 that comes from -5 touches when its centre is at -1, after 4. There is a
    // little slack at the side: 1.04 away still touches, 1.05 doesn't.
    for (const auto& [what, from, to, distance] : {
             Case{"hits", {0.5f, 0.5f, -5}, {0.5f, 0.5f, 5}, 4},
             Case{"ends before", {0.5f, 0.5f, -5}, {0.5f, 0.5f, -1.5f}, {}},
             Case{"touches from the start", {0.5f, 0.5f, -0.5f}, {0.5f, 0.5f, -5}, 0},
             Case{"from behind", {0.5f, 0.5f, 5}, {0.5f, 0.5f, -5}, {}},
             Case{"just beside", {-1.04f, 1, 0}, {-1.04f, 1, 0}, 0},
             Case{"too far beside", {-1.05f, 1, 0}, {-1.05f, 1, 0}, {}},
         }) {
        const auto contact = SweptSphereTriangleIntersect(1, from, to, front);
        EXPECT_EQ(contact ? std::optional(contact->distance) : std::nullopt, distance) << what;
    }
    const Bounds box{{}, {1, 1, 1}};
    // The answer is the centre of the ball at the first touch: the box begins at -1 and the radius
    // adds 1. A ball that already touches gives its start.
    EXPECT_EQ(AABBSweptSphereIntersect(1, {0, 0, -5}, {0, 0, 5}, box), (Vector3{0, 0, -2}));
    EXPECT_EQ(AABBSweptSphereIntersect(1, {0, 0, -1.5f}, {0, 0, -1.4f}, box), (Vector3{0, 0, -1.5f}));
    EXPECT_FALSE(AABBSweptSphereIntersect(1, {0, 0, -5}, {0, 0, -2.1f}, box));
    // The ray passes 0.6 above the centre and enters at z = -0.8, since 0.36 + 0.64 = 1. That is
    // 4.2 from its origin.
    const Ray ray{{0, 0.6f, -5}, {0, 0, 1}};
    EXPECT_TRUE(RaySphereIntersect(ray, {}, 1, 4.21f));
    EXPECT_FALSE(RaySphereIntersect(ray, {}, 1, 4.19f));
    EXPECT_FALSE(RaySphereIntersect({ray.origin, {0, 0, -1}}, {}, 1, 100));
    EXPECT_TRUE(RaySphereIntersect({{0, 0.6f, 0}, {0, 0, 1}}, {}, 1, 0));
}

TEST(HitGeometryTest, TellsWhetherBoxesOverlap)
{
    const auto turned = [](Vector3 center, Quaternion turn) {
        return OBB{center, {turn * Vector3::right, turn * Vector3::up, turn * Vector3::forward}, {1, 1, 1}};
    };
    const OBB box = turned({}, Quaternion::identity);
    EXPECT_TRUE(OverlapOBBOBB(box, box));
    EXPECT_TRUE(OverlapOBBOBB(box, turned({2, 2, 2}, {}))) << "They share a corner.";
    EXPECT_FALSE(OverlapOBBOBB(box, turned({2.1f, 0, 0}, {})));
    // Turned by 45 degrees the box reaches 1.414 to the side, and 1 + 1.414 is just more than 2.4.
    EXPECT_TRUE(OverlapOBBOBB(box, turned({2.4f, 0, 0}, Quaternion::Euler(0, 45, 0))));
    // Along x and y the boxes do overlap. Only the diagonal parts them: the centres are 3.11 apart
    // there, and the halves add up to 2.41.
    EXPECT_FALSE(OverlapOBBOBB(box, turned({2.2f, 2.2f, 0}, Quaternion::Euler(0, 0, 45)))) << "Only their corners are near.";

    // A large triangle cuts through the box without touching any of its corners, whichever side it shows.
    const Bounds small{{}, {1, 1, 1}};
    const Triangle large{Vector3{-9, -9, 0.3f}, {0, 9, 0.1f}, {9, -9, 0.2f}};
    EXPECT_TRUE(AABBIntersectTriangle(small, large));
    EXPECT_TRUE(AABBIntersectTriangle(small, {large[0], large[2], large[1]}));
    EXPECT_TRUE(AABBIntersectTriangle(small, {Vector3{0.1f, 0, 0}, {0.2f, 0, 0}, {0.1f, 0.2f, 0}})) << "It is within.";
    // The box around this triangle starts at 0 and overlaps, but the long side runs along x + y =
    // 2.5, and the corner of the box gets only to 2.
    EXPECT_FALSE(AABBIntersectTriangle(small, {Vector3{2.5f, 0, 0}, {0, 2.5f, 0}, {2.5f, 2.5f, 0}})) << "The box around it isn't enough.";
}

} // namespace
