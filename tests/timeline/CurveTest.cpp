/*
 * Compares curves and splines with points worked out by hand, and with dense samples where no
 * simple formula exists. The tests of Curve mostly use a square, whose symmetry tells where equal
 * shares of the length must end. The test of Spline takes each kind at its start, middle and end,
 * and checks velocity and acceleration against differences of nearby values.
 */
#include "timeline/Curve.h"

#include <cmath>

#include <gtest/gtest.h>

#include "core/Rand.h"
#include "timeline/Spline.h"

namespace
{

// Corners in order around a square with sides of 4, in the plane y = 0.
const std::vector<Vector3> Square{{0, 0, 0}, {4, 0, 0}, {4, 0, 4}, {0, 0, 4}};

void ExpectNear(Vector3 actual, Vector3 expected, float tolerance = 1e-4f)
{
    EXPECT_LT(Distance(actual, expected), tolerance) << actual.x << " " << actual.y << " " << actual.z;
}

} // namespace

TEST(Curve, RunsThroughItsPoints)
{
    const Curve open(Square);
    // An open curve runs only from the second point to the last but one. The outer two merely
    // shape its ends, so four points make one segment.
    EXPECT_EQ(open.GetSegmentCount(), 1);
    ExpectNear(open.GetPosition({0, 0}), Square[1]);
    ExpectNear(open.GetPosition({0, 1}), Square[2]);

    const Curve closed(Square, true);
    EXPECT_EQ(closed.GetSegmentCount(), 4);
    for (int segment = 0; segment < 4; ++segment) {
        ExpectNear(closed.GetPosition({segment, 0}), Square[segment]);
        // The last segment leads back to the start: (3 + 1) % 4 is 0.
        ExpectNear(closed.GetPosition({segment, 1}), Square[(segment + 1) % 4]);
        // All four sides are equally long, so a quarter of the length ends at each corner: 0.5 at
        // the third. Comparing positions leaves open which of the two segments meeting there is
        // found.
        ExpectNear(closed.GetPosition(closed.FindPlace(0.25f * static_cast<float>(segment))), Square[segment]);
    }
    EXPECT_FLOAT_EQ(closed.GetLengthBefore(3) + closed.GetLength(3), closed.GetLength());
    // Segments outside 0 to 3 measure 0, and so does the length before them, even just past the
    // end.
    EXPECT_EQ(closed.GetLength(-1) + closed.GetLength(4) + closed.GetLengthBefore(4), 0);
}

TEST(Curve, IsFollowedAtAnEvenSpeed)
{
    // Unevenly spaced on purpose: equal steps of t would cover unequal distances here. Six points
    // make three segments.
    const Curve curve({{-5, 0, 0}, {0, 0, 0}, {5, 1, 0}, {10, 4, 0}, {12, 9, 2}, {12, 15, 4}});
    float length = 0;
    Vector3 last = curve.GetPosition(curve.FindPlace(0));
    for (int i = 1; i <= 1000; ++i) {
        const Vector3 position = curve.GetPosition(curve.FindPlace(static_cast<float>(i) / 1000));
        // The tolerance is a fiftieth of a step, which also covers that a straight line is a
        // little shorter than the curve.
        EXPECT_NEAR(Distance(position, last), curve.GetLength() / 1000, curve.GetLength() / 50000);
        length += Distance(position, last);
        last = position;
    }
    EXPECT_NEAR(length, curve.GetLength(), 0.01f);
    // The whole length ends at the last but one point.
    ExpectNear(last, {12, 9, 2});
    EXPECT_EQ(curve.FindPlace(5).segment, 2) << "beyond the end";
}

TEST(Curve, MeasuresAnewWhenItChanges)
{
    Curve curve(Square);
    // Its neighbours shape this one segment just as they do each side of the closed square, so
    // closing must give four times its length.
    const float side = curve.GetLength();
    curve.SetClosed(true);
    EXPECT_NEAR(curve.GetLength(), 4 * side, 0.01f);
    // An index equal to the size appends, here between the last corner and the first.
    curve.InsertControlPoint(4, {-4, 0, 2});
    EXPECT_EQ(curve.GetSegmentCount(), 5);
    curve.DeleteControlPoint(4);
    // Only four points are left, so index 4 names none, and nothing is deleted. Setting a point
    // there throws, as seen below.
    curve.DeleteControlPoint(4);
    EXPECT_NEAR(curve.GetLength(), 4 * side, 0.01f);
    curve.NormalizeControlPoints();
    // Each axis is stretched to run from -1 to 1, so 0 becomes -1 and 4 becomes 1. All y are
    // equal, which leaves nothing to stretch, and they become -1.
    EXPECT_EQ(curve.GetControlPoints(), (std::vector<Vector3>{{-1, -1, -1}, {1, -1, -1}, {1, -1, 1}, {-1, -1, 1}}));
    EXPECT_THROW(curve.SetControlPoint(4, {}), std::out_of_range);
    EXPECT_THROW(curve.InsertControlPoint(5, {}), std::out_of_range);
}

TEST(Curve, FindsTheNearestPlace)
{
    // A fixed seed gives the same points in each run, so a failure can be repeated.
    Rand::RandClass random(7);
    const auto randomPoint = [&] { return Vector3{random.RandomFloat(-5, 5), random.RandomFloat(-5, 5), random.RandomFloat(-5, 5)}; };
    for (int round = 0; round < 50; ++round) {
        std::vector<Vector3> points(6);
        for (Vector3& point : points)
            point = randomPoint();
        const Curve curve(points, round % 2 == 0);
        const Vector3 point = randomPoint();

        const Curve::NearestPlace nearest = curve.FindNearest(point);
        EXPECT_NEAR(SquaredLength(curve.GetPosition(nearest.place) - point), nearest.squaredDistance, 1e-4f);
        // No sample may be nearer than the place found, but for rounding. Steps of 1/64 are exact
        // in binary, so t reaches 1 and the ends are sampled too.
        for (int segment = 0; segment < curve.GetSegmentCount(); ++segment)
            for (float t = 0; t <= 1; t += 1 / 64.f)
                EXPECT_GE(SquaredLength(curve.GetPosition({segment, t}) - point), nearest.squaredDistance - 1e-4f);
    }

    const Curve::Place corner = Curve(Square, true).FindNearest(Square[1]).place;
    EXPECT_EQ(corner.segment, 0) << "the first of two segments that meet there";
    EXPECT_EQ(corner.t, 1);
}

TEST(Curve, NeedsNeitherPointsNorLength)
{
    // Without points, positions are the origin, and the nearest place is as far away as a float
    // can tell.
    const Curve empty;
    EXPECT_EQ(empty.GetLength(), 0);
    ExpectNear(empty.GetPosition(empty.FindPlace(0.5f)), {});
    EXPECT_EQ(empty.FindNearest({1, 2, 3}).squaredDistance, std::numeric_limits<float>::max());

    // A single point has no segment, yet it is the position everywhere. From z = 5 to z = 3 is 2,
    // squared 4.
    const Curve point({{1, 2, 3}});
    ExpectNear(point.GetPosition(point.FindPlace(0.5f)), {1, 2, 3});
    EXPECT_EQ(point.FindNearest({1, 2, 5}).squaredDistance, 4);
}

TEST(Spline, RunsBetweenItsPoints)
{
    // Without symmetry, so that points taken in the wrong order show.
    const Vector3 a{1, 2, 0}, b{3, -1, 2}, c{4, 4, 4}, d{9, 0, -3};
    struct Case {
        const char* name;
        CurvePiece piece;
        Vector3 start, middle, end;
    };
    // The middles are the weights of the points at t = 0.5, which add up to 1: for CatmullRom 2 *
    // 0.5625 - 2 * 0.0625. For KochanekBartels the middle is (b + c) / 2 plus an eighth of the
    // tangent at b less the one at c. Full tension makes both tangents zero; in "bent", 1.125 is
    // 1.5 * 1.5 / 2.
    const Case cases[] = {
        {"CatmullRom", Spline::CatmullRom(a, b, c, d), b, (b + c) * 0.5625f - (a + d) * 0.0625f, c},
        {"Bezier", Spline::Bezier(a, b, c, d), a, (a + b * 3 + c * 3 + d) / 8, d},
        {"QuadraticBezier", Spline::QuadraticBezier(b, c, d), b, (b + c * 2 + d) / 4, d},
        {"BSpline", Spline::BSpline(a, b, c, d), (a + b * 4 + c) / 6, (a + b * 23 + c * 23 + d) / 48, (b + c * 4 + d) / 6},
        {"QuadraticBSpline", Spline::QuadraticBSpline(a, b, c), (a + b) / 2, (a + b * 6 + c) / 8, (b + c) / 2},
        {"SmoothStep", Spline::SmoothStep(b, c), b, (b + c) / 2, c},
        {"as CatmullRom", Spline::KochanekBartels(a, b, c, d, 0, 0, 0), b, (b + c) * 0.5625f - (a + d) * 0.0625f, c},
        {"tense", Spline::KochanekBartels(a, b, c, d, 1, 0.5f, 0.5f), b, (b + c) / 2, c},
        {"bent", Spline::KochanekBartels(a, b, c, d, 0, 0.5f, -0.5f), b,
         (b + c) / 2 + ((b - a) * 0.375f + (c - b) * 0.375f - (c - b) * 0.125f - (d - c) * 1.125f) / 8, c},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.name);
        ExpectNear(expected.piece.GetPosition(0), expected.start);
        ExpectNear(expected.piece.GetPosition(0.5f), expected.middle);
        ExpectNear(expected.piece.GetPosition(1), expected.end);
        // Differences to both sides of the middle. For a cubic that is exact for the acceleration
        // but slightly off for the velocity, hence the wider tolerance.
        const float step = 1 / 64.f;
        ExpectNear(expected.piece.GetVelocity(0.5f),
                   (expected.piece.GetPosition(0.5f + step) - expected.piece.GetPosition(0.5f - step)) / (2 * step), 0.01f);
        ExpectNear(expected.piece.GetAcceleration(0.5f),
                   (expected.piece.GetVelocity(0.5f + step) - expected.piece.GetVelocity(0.5f - step)) / (2 * step), 0.01f);
    }

    const Vector3 points[] = {a, b, c, d};
    // Index 1 runs from b to c, with the same middle as CatmullRom above.
    ExpectNear(Spline::GetPosition(points, 1, 0.5f), (b + c) * 0.5625f - (a + d) * 0.0625f);
    // An index past the end still ends at the last point.
    ExpectNear(Spline::GetPosition(points, 7, 1), d);
    // Three points are too few for a piece, and give the origin.
    ExpectNear(Spline::GetPosition(std::span(points, 3), 1, 0.5f), {});
}
