/*
 * Checks rays, rectangles, boxes, poses, colours and mesh helpers on cases small enough to work
 * out by hand. Floats are compared exactly where the results come out exact, and with a tolerance
 * where a rotation or a division by three rounds.
 */
#include "core/Geometry.h"

#include "core/ColourHSV.h"
#include "core/MeshEdges.h"

using namespace EdgeHelpers;

TEST(GeometryTest, PointsMeetTheWholeLineOfARay)
{
    const Ray ray{{1, 0, 0}, {0, 0, 2}};
    // The direction has length 2, which must not scale the result, and the point lies behind the
    // origin. The offset 3, 4 gives the distance 5.
    EXPECT_EQ(ClosestPointOnRay(ray, {4, 4, -7}), (Vector3{1, 0, -7}));
    EXPECT_EQ(DistanceToRay(ray, {4, 4, -7}), 5);
    EXPECT_EQ(DistanceToRay(ray, {1, 0, 9}), 0);
}

TEST(GeometryTest, RectanglesGrowAndMove)
{
    const Rect rect{10, 20, 100, 50};
    EXPECT_EQ(ShrinkRect(rect, 5), (Rect{15, 25, 90, 40}));
    EXPECT_EQ(ShrinkRect(rect, -2048, 0), (Rect{-2038, 20, 4196, 50}));
    EXPECT_EQ(OffsetRect(rect, 1, -2), (Rect{11, 18, 100, 50}));
    // Scales around the centre at 60, 45, whereas ShrinkRect takes an amount off each side.
    EXPECT_EQ(InflateRect(rect, 2), (Rect{-40, -5, 200, 100}));
    EXPECT_EQ(InflateRect(rect, 1, 0.5f), (Rect{10, 32.5f, 100, 25}));
}

TEST(GeometryTest, BoxesAndPointsAreCompared)
{
    const Bounds box{{0, 0, 0}, {2, 2, 2}};
    EXPECT_TRUE(ContainsBounds(box, box));
    EXPECT_FALSE(ContainsBounds(box, {{1.5f, 0, 0}, {1, 1, 1}}));
    const Vector2 points[] = {{1, 2}, {3, 4}};
    EXPECT_TRUE(ArraysEqual(points, std::array{Vector2{1, 2}, Vector2{3, 4.000001f}}));
    EXPECT_FALSE(ArraysEqual(points, std::array{Vector2{1, 2}, Vector2{3, 4.0001f}}));
    EXPECT_FALSE(ArraysEqual(points, std::array{Vector2{1, 2}}));
}

TEST(GeometryTest, AnInversePoseLeadsBack)
{
    const TransPosRot pose{{1, 2, 3}, Quaternion::Euler(0, 90, 0)};
    const TransPosRot back = Inverse(pose);
    const Vector3 world = pose.rot * Vector3{4, 5, 6} + pose.pos;
    // The inverse adds its position before it rotates, the reverse of the order in which pose is
    // applied.
    EXPECT_LT(Distance(back.rot * (world + back.pos), {4, 5, 6}), 1e-5f);
}

TEST(GeometryTest, ColoursHaveHues)
{
    // A hue of -1 stands for greys, which have none. For 0.25, 0.5, 0.375 the range is 0.25 and
    // green leads: 60 * (2 + 0.125 / 0.25) = 150.
    struct {
        Color colour;
        ColourHSV hsv;
    } const cases[] = {
        {{1, 0, 0, 0.5f}, {0, 1, 1, 0.5f}}, {{0.25f, 0.5f, 0.375f, 1}, {150, 0.5f, 0.5f, 1}},
        {{0.5f, 0, 1, 1}, {270, 1, 1, 1}},  {{0.3f, 0.3f, 0.3f, 1}, {-1, 0, 0.3f, 1}},
        {{2, 2, 2, 1}, {-1, 0, 2, 1}},      {{0, 0, 0, 1}, {-1, 0, 0, 1}},
    };
    for (const auto& [colour, hsv] : cases) {
        const ColourHSV converted = ColourHSV::FromColour(colour);
        EXPECT_EQ((std::array{converted.h, converted.s, converted.v, converted.a}), (std::array{hsv.h, hsv.s, hsv.v, hsv.a}));
        EXPECT_EQ(converted.ToColour(), colour);
    }
    EXPECT_EQ((ColourHSV{360, 1, 1, 1}).ToColour(), (Color{1, 0, 0, 1}));
}

TEST(GeometryTest, HuesBlendTheShortWay)
{
    EXPECT_EQ(ColourHSV::Lerp(Color{1, 0, 0, 0}, Color{0, 1, 0, 1}, 0.5f), (Color{1, 1, 0, 0.5f}));
    // From 350 to 10 is 20 degrees upwards, and 360 is not folded to 0. Downwards, 10 - 15 = -5
    // becomes 355.
    EXPECT_EQ(ColourHSV::Lerp(ColourHSV{350, 1, 1}, ColourHSV{10, 1, 1}, 0.5f).h, 360);
    EXPECT_EQ(ColourHSV::Lerp(ColourHSV{10, 1, 1}, ColourHSV{350, 1, 1}, 0.75f).h, 355);
    // A colour without a hue takes the other's; black takes the saturation too.
    EXPECT_EQ(ColourHSV::Lerp(ColourHSV{-1, 0, 1}, ColourHSV{200, 1, 1}, 0.25f).h, 200);
    const ColourHSV fromBlack = ColourHSV::Lerp(ColourHSV{-1, 0, 0}, ColourHSV{200, 0.5f, 1}, 0.25f);
    EXPECT_EQ((std::array{fromBlack.h, fromBlack.s, fromBlack.v}), (std::array{200.f, 0.5f, 0.25f}));
}

TEST(GeometryTest, OutlinesOfMeshes)
{
    const std::vector<std::int32_t> square{0, 1, 2, 2, 1, 3};
    const std::vector<Edge> boundary = SortEdges(FindBoundary(GetEdges(square)));
    // The edge 1-2 belongs to both triangles and drops out. The third number is where the edge's
    // triangle begins in the indices.
    EXPECT_EQ(boundary, (std::vector<Edge>{{0, 1, 0}, {1, 3, 3}, {3, 2, 3}, {2, 0, 0}}));
    EXPECT_EQ(SortEdges({{0, 1}, {2, 0}, {1, 2}}), (std::vector<Edge>{{0, 1}, {1, 2}, {2, 0}}));
    EXPECT_EQ(FindCorners(std::vector<std::int32_t>{0, 1, 2, 2, 1, 3, 1, 4, 3}), (std::vector<std::int32_t>{0, 2, 3, 4}));
}

TEST(GeometryTest, MeshesAreRefined)
{
    const std::vector<Vector3> corners{{0, 0, 0}, {0, 4, 0}, {4, 0, 0}};
    std::vector<Vector3> vertices = corners;
    std::vector<std::int32_t> indices{0, 1, 2};
    // The area 8 exceeds 3, so the centroid makes three triangles of 8/3. With the limit 0.5 these
    // split into 8/9 each, and those once more: 3 + 9 splits.
    EXPECT_EQ(SubDivideMeshByArea(vertices, indices, 3), 1);
    EXPECT_EQ(indices, (std::vector<std::int32_t>{0, 1, 3, 1, 2, 3, 2, 0, 3}));
    EXPECT_TRUE(IsNear(vertices[3], {4 / 3.f, 4 / 3.f, 0}));
    EXPECT_EQ(SubDivideMeshByArea(vertices, indices, 0.5f), 3 + 9);

    vertices = corners;
    indices = {0, 1, 2};
    // The long side, about 5.66, is halved at 2, 2; the sides of 4 stay.
    EXPECT_EQ(SubDivideMeshByEdgeLength(vertices, indices, 5), 1);
    EXPECT_EQ(indices, (std::vector<std::int32_t>{1, 3, 0, 3, 2, 0}));
    EXPECT_EQ(vertices.at(3), Vector3(2, 2, 0));
    EXPECT_THROW(SubDivideMeshByArea(vertices, indices, 0), std::invalid_argument);

    const std::vector<Vector3> close{{0, 0, 0}, {0.05f, 0, 0}, {1, 0, 0}, {0.12f, 0, 0}};
    indices = {0, 1, 2, 3};
    WeldVertices(close, indices, 0.1f);
    // 0.12 is near 0.05 but not near 0, so it goes to vertex 1 although that one itself went to 0:
    // merging doesn't chain.
    EXPECT_EQ(indices, (std::vector<std::int32_t>{0, 0, 2, 1}));
}
