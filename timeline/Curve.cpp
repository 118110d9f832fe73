/*
 * Lays a smooth curve through control points and finds places on it by length or by nearness.
 * Changes to the points or to the closing end in Measure, which keeps the running sums of the
 * segments' lengths. FindPlace looks a part of the whole length up in these sums and returns a
 * segment with its t, which GetPosition and GetVelocity turn into vectors. FindNearest goes
 * through the segments and solves a polynomial for each.
 */
#include "timeline/Curve.h"

#include <span>
#include <stdexcept>

#include "core/ScalarMath.h"
#include "timeline/Spline.h"

namespace
{

CurvePiece GetPiece(const std::array<Vector3, 4>& points)
{
    // Otherwise the curve would go past the place and back.
    if (points[1] == points[2])
        return {points[1], {}, {}, {}};
    // The piece runs from the second point to the third; the outer two only shape its ends.
    return Spline::CatmullRom(points[0], points[1], points[2], points[3]);
}

/// From its beginning to t, by the rule of Gauss and Legendre for five places.
float MeasurePiece(const CurvePiece& piece, float t)
{
    // The places are meant for -1 to 1 and are mapped to 0 to t, so for t = 1 the middle one
    // becomes 0.5. The weights add up to 2, which the factor t / 2 makes good.
    static constexpr float places[] = {-0.90617985f, -0.53846931f, 0, 0.53846931f, 0.90617985f};
    static constexpr float weights[] = {0.23692688f, 0.47862867f, 0.5688889f, 0.47862867f, 0.23692688f};
    float speeds = 0;
    for (int i = 0; i < 5; ++i)
        speeds += weights[i] * Length(piece.GetVelocity(t / 2 * (1 + places[i])));
    return t / 2 * speeds;
}

/// Where the piece has that length, from 0 to 1.
float FindLength(const CurvePiece& piece, float wholeLength, float length)
{
    // A piece that stays in one place has no length to divide by.
    if (wholeLength == 0)
        return 0;
    // Starts as if the speed were even: 2 of 8 begins at 0.25. Newton's steps then correct t by
    // the excess over the speed, since the speed is the slope of the length.
    float t = length / wholeLength;
    for (int step = 0; step < 10; ++step) {
        const float excess = MeasurePiece(piece, t) - length;
        if (std::abs(excess) < 1e-6f)
            break;
        t = std::clamp(t - excess / Length(piece.GetVelocity(t)), 0.f, 1.f);
    }
    return t;
}

/// The coefficients, beginning with the constant.
using Polynomial = std::span<const double>;

double Evaluate(Polynomial polynomial, double t)
{
    double value = 0;
    for (std::size_t i = polynomial.size(); i-- > 0;)
        value = value * t + polynomial[i];
    return value;
}

struct Crossings {
    // A fifth degree changes its sign at most five times, and its extremes, at most four, get the
    // 1 added to them. Only the first count entries are set.
    std::array<double, 6> places;
    int count = 0;

    void Add(double place) { places[count++] = place; }
    auto begin() const { return places.begin(); }
    auto end() const { return places.begin() + count; }
};

/// Where a polynomial of at most the fifth degree changes its sign between 0 and 1: at most once between two of its extremes.
Crossings FindCrossings(Polynomial polynomial)
{
    Crossings crossings;
    // A constant has no crossings. This ends the recursion, which loses one degree with each call.
    if (polynomial.size() < 2)
        return crossings;
    std::array<double, 5> coefficients;
    // The derivative: 3 + 2t + 5t² becomes 2 + 10t.
    for (std::size_t i = 1; i < polynomial.size(); ++i)
        coefficients[i - 1] = polynomial[i] * static_cast<double>(i);
    const Polynomial slope(coefficients.data(), polynomial.size() - 1);

    Crossings extremes = FindCrossings(slope);
    // The end closes the last stretch, as the 0 below opens the first.
    extremes.Add(1);
    double from = 0;
    for (const double to : extremes) {
        double low = from, high = to;
        from = to;
        // Zero counts as not negative, so a curve that touches zero from above and turns back has
        // no crossing there.
        const bool isNegative = Evaluate(polynomial, low) < 0;
        if (isNegative == Evaluate(polynomial, high) < 0)
            continue;
        // Halving 30 times narrows the stretch to less than a billionth.
        for (int step = 0; step < 30; ++step) {
            const double middle = (low + high) / 2;
            ((Evaluate(polynomial, middle) < 0) == isNegative ? low : high) = middle;
        }
        crossings.Add(low);
    }
    return crossings;
}

} // namespace

Curve::Curve(std::vector<Vector3> points, bool isClosed) : points(std::move(points)), isClosed(isClosed)
{
    Measure();
}

void Curve::SetControlPoints(std::vector<Vector3> newPoints)
{
    points = std::move(newPoints);
    Measure();
}

void Curve::SetControlPoint(std::size_t index, Vector3 point)
{
    points.at(index) = point;
    Measure();
}

void Curve::InsertControlPoint(std::size_t index, Vector3 point)
{
    // An index equal to the size is allowed and appends the point.
    if (index > points.size())
        throw std::out_of_range("a curve has no place for that control point");
    points.insert(points.begin() + static_cast<std::ptrdiff_t>(index), point);
    Measure();
}

void Curve::DeleteControlPoint(std::size_t index)
{
    // Unlike the other two, this ignores an index that doesn't exist.
    if (index >= points.size())
        return;
    points.erase(points.begin() + static_cast<std::ptrdiff_t>(index));
    Measure();
}

void Curve::NormalizeControlPoints()
{
    for (float Vector3::* axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        if (points.empty())
            return;
        const auto [minimum, maximum] = std::ranges::minmax(points, {}, axis);
        const float start = minimum.*axis, extent = maximum.*axis - start;
        // Maps each axis to -1 to 1 by itself: 2, 4 and 6 become -1, 0 and 1. Where the points
        // don't differ there is nothing to divide by, and they get -1.
        for (Vector3& point : points)
            point.*axis = extent == 0 ? -1 : (point.*axis - start) / extent * 2 - 1;
    }
    Measure();
}

void Curve::SetClosed(bool closed)
{
    if (closed == isClosed)
        return;
    isClosed = closed;
    Measure();
}

void Curve::Measure()
{
    const int count = static_cast<int>(points.size());
    // Entry i is the length at which segment i begins, and the last entry is the whole length, so
    // there is one more than there are segments.
    lengths.assign(1, 0);
    // A closed curve has a segment for each point. An open one uses its first and last point only
    // for the shape: six points make three segments. One to three points still make one.
    const int segments = isClosed ? count : std::min(count, std::max(1, count - 3));
    for (int segment = 0; segment < segments; ++segment)
        lengths.push_back(lengths.back() + MeasurePiece(GetPiece(GetPoints(segment)), 1));
}

std::array<Vector3, 4> Curve::GetPoints(int segment) const
{
    std::array<Vector3, 4> around;
    const int count = static_cast<int>(points.size());
    // With six points, segment 0 takes 5, 0, 1 and 2 if closed, and 0, 1, 2 and 3 if open. An open
    // curve with fewer than four repeats its last point.
    for (int i = 0; i < 4 && count > 0; ++i)
        around[i] = points[isClosed ? Zub::Math::Wrap(segment - 1 + i, 0, count) : std::clamp(segment + i, 0, count - 1)];
    return around;
}

Curve::Place Curve::FindPlace(float part) const
{
    const float length = std::clamp(part, 0.f, 1.f) * GetLength();
    // Skips the leading 0, so that a length of 0 falls into segment 0 and not before it. With sums
    // of 0, 2 and 5, a length of 3 finds the 5, which is segment 1, and goes 1 into it.
    const auto end = std::lower_bound(lengths.begin() + 1, lengths.end(), length);
    if (end == lengths.end())
        return {};
    const int segment = static_cast<int>(end - lengths.begin()) - 1;
    return {segment, FindLength(GetPiece(GetPoints(segment)), GetLength(segment), length - lengths[segment])};
}

Vector3 Curve::GetPosition(Place place) const
{
    return GetPiece(GetPoints(place.segment)).GetPosition(std::clamp(place.t, 0.f, 1.f));
}

Vector3 Curve::GetVelocity(Place place) const
{
    return GetPiece(GetPoints(place.segment)).GetVelocity(std::clamp(place.t, 0.f, 1.f));
}

Curve::NearestPlace Curve::FindNearest(Vector3 point) const
{
    NearestPlace nearest;
    for (int segment = 0; segment < GetSegmentCount(); ++segment) {
        const std::array<Vector3, 4> around = GetPoints(segment);
        const auto consider = [&](float t, Vector3 position) {
            const float squaredDistance = SquaredLength(position - point);
            if (squaredDistance < nearest.squaredDistance)
                nearest = {{segment, t}, squaredDistance};
        };
        // The ends are tried by themselves, since the nearest place may be there without any
        // extreme.
        consider(0, around[1]);
        consider(1, around[2]);

        // The distance has its extremes where the curve runs across the line to the point.
        const CurvePiece piece = GetPiece(around);
        const Vector3 offset[] = {piece.constant - point, piece.linear, piece.square, piece.cube};
        // The product of the offset from the point and the velocity, which is half the slope of
        // the squared distance. Degrees 3 and 2 make 5, hence six coefficients; each j is the
        // factor from the derivative.
        std::array<double, 6> approach{};
        for (int i = 0; i < 4; ++i)
            for (int j = 1; j < 4; ++j)
                approach[i + j - 1] += j * Dot(offset[i], offset[j]);
        // Farthest places are among these too, but consider keeps a place only if it is nearer
        // than the best so far.
        for (const double t : FindCrossings(approach))
            consider(static_cast<float>(t), piece.GetPosition(static_cast<float>(t)));
    }
    return nearest;
}
