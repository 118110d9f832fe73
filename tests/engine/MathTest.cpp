/*
 * Compares rotations, angles, smoothing, matrices, projections and bounds with results that can be
 * worked out by hand. Together the cases fix the conventions: forward is +z, angles are in
 * degrees, a positive yaw turns forward to the right, and projections look along -z. Vectors go
 * through ExpectNear, since rotations leave small rounding errors, while results that must be
 * exact are compared with EXPECT_EQ.
 */
#include "engine/Math.h"

namespace
{

// Measures the distance between the two points, so the tolerance limits the error as a whole and
// not per axis.
void ExpectNear(Vector3 actual, Vector3 expected, float tolerance = 1e-4f)
{
    EXPECT_LT(Distance(actual, expected), tolerance) << "(" << actual.x << ", " << actual.y << ", " << actual.z << ") instead of ("
                                                     << expected.x << ", " << expected.y << ", " << expected.z << ")";
}

} // namespace

TEST(MathTest, RotationsTurnAxesClockwise)
{
    // Several inputs aren't of unit length, such as the axis {0, 2, 0}, and must give the same
    // result as if they were. Looking straight down and turning a vector to its opposite leave the
    // axis open, so these need a choice of their own. Slerp goes 0.75 of 120 degrees, which is 90,
    // and RotateTowards stops at 90 of 100.
    struct {
        Quaternion rotation;
        Vector3 from, to;
    } const cases[] = {
        {Quaternion::Euler(0, 90, 0), Vector3::forward, {1, 0, 0}},
        {Quaternion::Euler(90, 0, 0), Vector3::forward, {0, -1, 0}},
        {Quaternion::Euler(0, 0, 90), Vector3::right, {0, 1, 0}},
        // Roll, then pitch, then yaw: right goes up, then forward, then right. Any other order ends elsewhere.
        {Quaternion::Euler(90, 90, 90), Vector3::right, {1, 0, 0}},
        {Quaternion::AngleAxis(90, {0, 2, 0}), Vector3::right, {0, 0, -1}},
        {Quaternion::LookRotation({3, 0, 0}), Vector3::forward, {1, 0, 0}},
        {Quaternion::LookRotation({0, 0, -1}, {1, 0, 0}), Vector3::up, {1, 0, 0}},
        {Quaternion::LookRotation({0, -2, 0}), Vector3::forward, {0, -1, 0}},
        {Quaternion::FromTo({0, 1, 0}, {0, -5, 0}), Vector3::up, {0, -1, 0}},
        {Quaternion::FromTo({1, 0, 0}, {0, 0, 3}), Vector3::right, {0, 0, 1}},
        {Slerp(Quaternion::identity, Quaternion::Euler(0, 120, 0), 0.75f), Vector3::forward, {1, 0, 0}},
        {RotateTowards(Quaternion::identity, Quaternion::Euler(0, 100, 0), 90), Vector3::forward, {1, 0, 0}},
        {Inverse(Quaternion::Euler(0, 90, 0)), Vector3::forward, {-1, 0, 0}},
    };
    for (const auto& [rotation, from, to] : cases)
        ExpectNear(rotation * from, to);
}

TEST(MathTest, EulerAnglesComeBack)
{
    // At a pitch of 90 or 270 yaw and roll turn about the same axis, so only their combination can
    // be recovered. The two cases with such a pitch have a roll of 0, which is how it comes back.
    for (const Vector3 angles : {Vector3{0, 0, 0}, {10, 20, 30}, {300, 200, 100}, {270, 45, 0}, {90, 315, 0}, {89, 10, 350}})
        ExpectNear(Quaternion::Euler(angles).GetEuler(), angles, 1e-2f);
    // Pitch comes back within 90 degrees of level, so 120 is expressed as 60 with yaw and roll
    // turned by 180, which is the same rotation.
    ExpectNear(Quaternion::Euler(120, 0, 0).GetEuler(), {60, 180, 180}, 1e-3f);
}

TEST(MathTest, Angles)
{
    EXPECT_NEAR(AngleBetween(Quaternion::identity, Quaternion::Euler(0, 0, 350)), 10, 1e-3f);
    EXPECT_NEAR(AngleBetween(Vector3{1, 0, 0}, Vector3{-3, 0, 0}), 180, 1e-3f);
    EXPECT_NEAR(SignedAngleBetween(Vector3::forward, Vector3::right, Vector3::up), 90, 1e-3f);
    EXPECT_NEAR(SignedAngleBetween(Vector3::right, Vector3::forward, Vector3::up), -90, 1e-3f);
    // Direction and length are blended separately: halfway between the lengths 2 and 4 is 3, and
    // at 45 degrees each part is 3 / sqrt(2) = 2.12132.
    ExpectNear(Slerp(Vector3{0, 0, 2}, Vector3{4, 0, 0}, 0.5f), {2.12132f, 0, 2.12132f});
}

TEST(MathTest, AnglesTakeTheShortWay)
{
    EXPECT_EQ(DeltaAngle(350, 10), 20);
    EXPECT_EQ(DeltaAngle(10, 350), -20);
    // 540 is 180 after a full turn is taken off, and exactly half a turn counts as positive.
    EXPECT_EQ(DeltaAngle(0, 540), 180);
    // The way from 350 to 20 is 30 degrees, so half of it ends at 365; the result isn't brought
    // back below 360.
    EXPECT_EQ(LerpAngle(350, 20, 0.5f), 365);
}

TEST(MathTest, SmoothDampArrivesWithoutSwinging)
{
    Vector3 position;
    Vector3 velocity;
    float furthest = 0;
    for (int frame = 0; frame < 100; ++frame) {
        // Velocity is carried from call to call, so the caller has to keep it along with the
        // position.
        position = SmoothDamp(position, {0, 10, 0}, velocity, 0.3f, 0.02f);
        furthest = std::max(furthest, position.y);
        if (frame == 14) // After 0.3 seconds, by the closed form of the spring: 10 * (1 - 3 * exp(-2)).
            EXPECT_NEAR(position.y, 5.94f, 0.25f);
    }
    EXPECT_NEAR(position.y, 10, 0.01f);
    EXPECT_LE(furthest, 10);

    float speed = 1000;
    // At this speed the step would go far past 10, so it ends on the target and the speed is
    // cleared. Otherwise the next step would leave it again.
    EXPECT_EQ(SmoothDamp(9.f, 10, speed, 0.3f, 0.1f), 10);
    EXPECT_EQ(speed, 0);
}

TEST(MathTest, MatricesPlaceThings)
{
    const Matrix4x4 pose = Matrix4x4::FromPose({10, 20, 30}, Quaternion::Euler(0, 90, 0), {1, 2, 3});
    // Scale comes first and gives (1, 2, 3), the yaw makes that (3, 2, -1), and the position is
    // added last.
    ExpectNear(pose.TransformPoint({1, 1, 1}), {13, 22, 29});
    // A direction is scaled and turned but not moved, hence the length 3.
    ExpectNear(pose.TransformDirection({0, 0, 1}), {3, 0, 0});
    ExpectNear(Inverse(pose).TransformPoint({13, 22, 29}), {1, 1, 1});
    ExpectNear(pose.GetRotation().GetEuler(), {0, 90, 0});
    ExpectNear(pose.GetScale(), {1, 2, 3});

    const Matrix4x4 inner = Matrix4x4::FromPose({1, 2, 3}, Quaternion::Euler(10, 20, 30), {2, 1, 0.5f});
    // The shortcut must give the same matrix as multiplying by the pose written out in full.
    const Matrix4x4 quick = pose.TransformPose({1, 2, 3}, Quaternion::Euler(10, 20, 30), {2, 1, 0.5f});
    for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(quick.elements[i], (pose * inner).elements[i], 1e-5f) << i;

    // Its last row isn't 0, 0, 0, 1, so an inverse made just for poses would fail here.
    const Matrix4x4 general{{2, 0, 1, 3, 1, 5, 0, 1, 0, 2, 4, 1, 3, 1, 1, 2}};
    const Matrix4x4 product = general * Inverse(general);
    for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(product.elements[i], Matrix4x4{}.elements[i], 1e-5f) << i;
    // A scale of 0 flattens space and can't be undone; the answer is a matrix of zeros, not
    // infinities.
    EXPECT_EQ(Inverse(Matrix4x4::FromPose({}, {}, {1, 0, 1})), (Matrix4x4{std::array<float, 16>{}}));
}

TEST(MathTest, ProjectionsFillTheScreen)
{
    const Matrix4x4 perspective = Matrix4x4::Perspective(90, 2, 1, 100);
    // With 90 degrees of height and an aspect of 2, the view at depth 10 reaches 10 up and 20 to
    // the side, so this point is a corner.
    ExpectNear(perspective.ProjectPoint({20, 10, -10}), {1, 1, 0.8181818f});
    ExpectNear(perspective.ProjectPoint({0, 0, -1}), {0, 0, -1});
    ExpectNear(Matrix4x4::Orthographic(0, 200, 0, 100, -1, 1).ProjectPoint({0, 100, 1}), {-1, 1, -1});

    const auto planes = GetFrustumPlanes(perspective);
    // Plane 4 is the near one: it lies at depth 1, and the point at depth 3 is 2 behind it.
    EXPECT_NEAR(planes[4].GetDistance({0, 0, -3}), 2, 1e-4f);
    // The view ends at x = 20 at this depth. The first box begins at 19 and reaches in, the second
    // begins at 23 and stays outside.
    EXPECT_TRUE((Bounds{{25, 0, -10}, {6, 1, 1}}).IsVisible(planes));
    EXPECT_FALSE((Bounds{{25, 0, -10}, {2, 1, 1}}).IsVisible(planes));
}

TEST(MathTest, BoundsGrowAndMeetRays)
{
    Bounds box{{0, 0, 0}, {1, 1, 1}};
    box.Encapsulate(Vector3{3, 0, 0});
    // The second vector is half the size: x now runs from -1 to 3, so the centre is 1 and the
    // extent 2.
    EXPECT_EQ(box, (Bounds{{1, 0, 0}, {2, 1, 1}}));
    EXPECT_TRUE(box.Contains({3, 1, 1}));
    EXPECT_FALSE(box.Contains({3.1f, 1, 1}));
    // This box begins at x = 3, where the other ends, and touching counts as meeting.
    EXPECT_TRUE(box.Intersects({{4, 0, 0}, {1, 1, 1}}));
    EXPECT_FALSE(box.Intersects({{4.5f, 0, 0}, {1, 1, 1}}));

    struct {
        Ray ray;
        // Counted in lengths of the ray's direction: from {5, 2, 0} along {-1, -1, 0} the box is
        // entered at 2, though the way is longer than that. A start inside gives 0, and a miss
        // gives nothing.
        std::optional<float> distance;
    } const cases[] = {
        {{{-5, 0, 0}, {1, 0, 0}}, 4},  {{{0, 0, 0}, {0, 1, 0}}, 0},   {{{-5, 0, 0}, {-1, 0, 0}}, {}},
        {{{-5, 2, 0}, {1, 0, 0}}, {}}, {{{5, 2, 0}, {-1, -1, 0}}, 2}, {{{-5, 0, 0}, {1, 1, 0}}, {}},
    };
    for (const auto& [ray, distance] : cases)
        EXPECT_EQ(box.Intersect(ray), distance);
    const Bounds turned = box.Transformed(Matrix4x4::FromPose({0, 5, 0}, Quaternion::Euler(0, 0, 90)));
    ExpectNear(turned.center, {0, 6, 0});
    // A quarter turn about z swaps the extents along x and y, and they remain positive.
    ExpectNear(turned.extents, {1, 2, 1});
}

TEST(MathTest, TypesAreReflected)
{
    Color color{1, 2, 3, 4};
    std::vector<std::pair<std::string_view, float>> fields;
    // In gives the address of the field within the color, which may be read as float because these
    // four fields are floats.
    for (const reflect::Field* field : reflect::Type::Find("Color")->AllFields())
        fields.emplace_back(field->name, *static_cast<float*>(field->In(&color)));
    EXPECT_EQ(fields, (std::vector<std::pair<std::string_view, float>>{{"r", 1}, {"g", 2}, {"b", 3}, {"a", 4}}));
}
