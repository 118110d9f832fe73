/*
 * Computes turns, matrices, planes and boxes for a 3D scene. Angles come in and go out in degrees,
 * and matrices are stored column by column, element (row, column) at column * 4 + row. Poses
 * become matrices through TurnAxes, and GetRotation leads back through LookRotation. For culling,
 * GetFrustumPlanes takes six planes from a matrix and Bounds::IsVisible tests a box against them.
 * Most of the special cases keep a zero length or a zero divisor from spreading.
 */
#include "engine/Math.h"

#include <cstring>

float SignedAngleBetween(Vector3 a, Vector3 b, Vector3 axis)
{
    // The cross product points along the axis for a positive turn and against it for a negative
    // one. From x to y is 90 about z, but -90 about -z.
    return std::copysign(AngleBetween(a, b), Dot(axis, Cross(a, b)));
}

Vector3 Slerp(Vector3 a, Vector3 b, float t)
{
    const float lengthA = Length(a);
    const float lengthB = Length(b);
    // So short a vector has no reliable direction to turn.
    if (lengthA < 1e-5f || lengthB < 1e-5f)
        return Lerp(a, b, t);
    t = std::clamp(t, 0.f, 1.f);
    // Direction and length are blended apart: halfway between lengths 2 and 4 the result has
    // length 3, where a straight blend would cut the corner.
    const Quaternion turn = Slerp(Quaternion::identity, Quaternion::FromTo(a, b), t);
    return turn * (a / lengthA) * std::lerp(lengthA, lengthB, t);
}

// ---- Quaternion

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis)
{
    // A quaternion holds half the angle: 90 degrees give a sine and a cosine of 45, both 0.7071. A
    // zero axis means no turn.
    const float half = degrees * DegreesToRadians / 2;
    const Vector3 imaginary = Normalize(axis) * std::sin(half);
    return axis == Vector3::zero ? identity : Quaternion{imaginary.x, imaginary.y, imaginary.z, std::cos(half)};
}

Quaternion Quaternion::Euler(Vector3 degrees)
{
    const Vector3 half = degrees * (DegreesToRadians / 2);
    const Quaternion yaw{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quaternion pitch{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quaternion roll{0, 0, std::sin(half.z), std::cos(half.z)};
    // The rightmost turn comes first: roll about z, then pitch about x, then yaw about y. GetEuler
    // relies on this order.
    return yaw * pitch * roll;
}

Vector3 Quaternion::GetEuler() const
{
    const Quaternion rotation = Normalize(*this);
    const Vector3 right = rotation * Vector3::right;
    const Vector3 up = rotation * Vector3::up;
    const Vector3 forward = rotation * Vector3::forward;
    // It is not negative, so the pitch lies between -90 and 90 before toDegrees moves it.
    const float level = std::hypot(right.y, up.y); // The cosine of the pitch.
    const bool isVertical = level < 1e-4f;         // Yaw and roll are then one turn, which counts as yaw.
    // When forward is vertical its x and z vanish and tell nothing of the yaw, so that is read
    // from the right axis instead.
    const Vector3 radians{std::atan2(-forward.y, level), isVertical ? std::atan2(-right.z, right.x) : std::atan2(forward.x, forward.z),
                          isVertical ? 0 : std::atan2(right.y, up.y)};
    const auto toDegrees = [](float angle) {
        const float degrees = angle * RadiansToDegrees;
        // -90 becomes 270. The remainder is for tiny negative angles, where adding 360 rounds to
        // exactly 360, which should be 0.
        return degrees < 0 ? std::fmod(degrees + 360, 360.f) : degrees;
    };
    return {toDegrees(radians.x), toDegrees(radians.y), toDegrees(radians.z)};
}

namespace
{

/// The axes must be of length 1 and at right angles.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward)
{
    // The largest of the four parts is found first, since the others are divided by it.
    const float trace = right.x + up.y + forward.z;
    Quaternion result;
    // Each branch computes the quaternion times four times its largest part, and Normalize removes
    // that factor. No turn has trace 3 and gives {0, 0, 0, 4}; half a turn about y has trace -1
    // and gives {0, 4, 0, 0}.
    if (trace > 0)
        result = {up.z - forward.y, forward.x - right.z, right.y - up.x, 1 + trace};
    else if (right.x >= up.y && right.x >= forward.z)
        result = {1 + right.x - up.y - forward.z, up.x + right.y, forward.x + right.z, up.z - forward.y};
    else if (up.y >= forward.z)
        result = {up.x + right.y, 1 + up.y - right.x - forward.z, forward.y + up.z, forward.x - right.z};
    else
        result = {forward.x + right.z, forward.y + up.z, 1 + forward.z - right.x - up.y, right.y - up.x};
    return Normalize(result);
}

} // namespace

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up)
{
    forward = Normalize(forward);
    if (forward == Vector3::zero)
        return identity;
    // The given up needn't be at a right angle to forward, as the real one is computed from right
    // below. If up is zero or parallel to forward, there is no right, and the shortest turn is
    // taken.
    const Vector3 right = Normalize(Cross(up, forward));
    return right == Vector3::zero ? FromTo(Vector3::forward, forward) : FromAxes(right, Cross(forward, right), forward);
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to)
{
    from = Normalize(from);
    to = Normalize(to);
    const float cosine = Dot(from, to);
    // For opposite directions both the cross product and 1 + cosine approach 0, which leaves
    // nothing to normalize. The helper axis is up unless from is itself nearly vertical.
    if (cosine < -0.99999f) { // Any axis at a right angle will do.
        const Vector3 axis = Cross(from, std::abs(from.y) < 0.9f ? Vector3::up : Vector3::right);
        return AngleAxis(180, axis);
    }
    const Vector3 axis = Cross(from, to);
    // These parts are the wanted ones times twice the cosine of half the angle, so no angle is
    // needed. At 90 degrees the axis has length 1 and w is 1, both 0.7071 once normalized.
    return Normalize(Quaternion{axis.x, axis.y, axis.z, 1 + cosine});
}

Quaternion Normalize(Quaternion a)
{
    const float length = std::sqrt(Dot(a, a));
    // A quaternion of zeros counts as no turn.
    return length == 0 ? Quaternion::identity : Quaternion{a.x / length, a.y / length, a.z / length, a.w / length};
}

float AngleBetween(Quaternion a, Quaternion b)
{
    const Quaternion turn = Inverse(a) * b; // The arc cosine would lose small angles.
    // A quaternion and its negative are the same turn, so the sign of w is dropped and the result
    // is at most 180.
    return 2 * std::atan2(Length(Vector3{turn.x, turn.y, turn.z}), std::abs(turn.w)) * RadiansToDegrees;
}

namespace
{

/// a * weightA + b * weightB, with b turned to the side of a.
Quaternion Blend(Quaternion a, Quaternion b, float weightA, float weightB)
{
    // Negating b keeps its turn but makes the blend take the shorter way.
    weightB = Dot(a, b) < 0 ? -weightB : weightB;
    return Normalize(Quaternion{a.x * weightA + b.x * weightB, a.y * weightA + b.y * weightB, a.z * weightA + b.z * weightB,
                                a.w * weightA + b.w * weightB});
}

} // namespace

Quaternion Slerp(Quaternion a, Quaternion b, float t)
{
    // Rounding can lift the product above 1, where the arc cosine is not a number. The absolute
    // value fits the change of sign in Blend.
    const float angle = std::acos(std::min(std::abs(Dot(a, b)), 1.f));
    // Both sines below would be nearly 0, and a straight blend is as good at such angles.
    if (angle < 1e-3f)
        return Lerp(a, b, t);
    t = std::clamp(t, 0.f, 1.f);
    // The usual division by the sine of the angle is missing because Blend normalizes anyway.
    return Blend(a, b, std::sin((1 - t) * angle), std::sin(t * angle));
}

Quaternion Lerp(Quaternion a, Quaternion b, float t)
{
    t = std::clamp(t, 0.f, 1.f);
    return Blend(a, b, 1 - t, t);
}

Quaternion RotateTowards(Quaternion from, Quaternion target, float maximumDegrees)
{
    const float angle = AngleBetween(from, target);
    // With 90 degrees to go and 30 allowed, t is a third. The test for 0 avoids a division by zero
    // when the maximum is negative; a negative t is clamped, so from stays.
    return angle <= maximumDegrees || angle == 0 ? target : Slerp(from, target, maximumDegrees / angle);
}

// ---- Matrix4x4

namespace
{

struct Axes {
    Vector3 x;
    Vector3 y;
    Vector3 z;
};

/// Where the three axes lead after a turn that follows the scale.
Axes TurnAxes(Quaternion q, Vector3 scale)
{
    // The names hold doubled products, xy being 2 * q.x * q.y. The formulas need q of length 1.
    // For 90 degrees about y, yy and wy are 1, so x leads to (0, 0, -1).
    const float x2 = q.x * 2, y2 = q.y * 2, z2 = q.z * 2;
    const float xx = q.x * x2, yy = q.y * y2, zz = q.z * z2, xy = q.x * y2, xz = q.x * z2, yz = q.y * z2;
    const float wx = q.w * x2, wy = q.w * y2, wz = q.w * z2;
    return {Vector3{1 - (yy + zz), xy + wz, xz - wy} * scale.x, Vector3{xy - wz, 1 - (xx + zz), yz + wx} * scale.y,
            Vector3{xz + wy, yz - wx, 1 - (xx + yy)} * scale.z};
}

} // namespace

Matrix4x4 Matrix4x4::FromPose(Vector3 position, Quaternion rotation, Vector3 scale)
{
    const auto [x, y, z] = TurnAxes(rotation, scale);
    // Each group of four is a column, so the position is in elements 12 to 14.
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

// Gives the same as *this * FromPose(...), but uses that the last row of a pose is 0, 0, 0, 1: the
// axes skip the fourth column, and the position adds it once.
Matrix4x4 Matrix4x4::TransformPose(Vector3 position, Quaternion rotation, Vector3 scale) const
{
    // Columns of four floats, which the processor reads, computes and writes at once.
    using Column = float __attribute__((ext_vector_type(4)));
    std::array<Column, 4> columns;
    std::memcpy(columns.data(), elements.data(), sizeof(columns));
    const auto turn = [&](Vector3 v) { return columns[0] * v.x + columns[1] * v.y + columns[2] * v.z; };
    const auto [x, y, z] = TurnAxes(rotation, scale);
    columns = {turn(x), turn(y), turn(z), turn(position) + columns[3]};
    Matrix4x4 product;
    std::memcpy(product.elements.data(), columns.data(), sizeof(columns));
    return product;
}

Matrix4x4 Matrix4x4::Perspective(float verticalDegrees, float aspect, float near, float far)
{
    // Half the height of the near plane: at 90 degrees it equals near.
    const float top = near * std::tan(verticalDegrees * DegreesToRadians / 2);
    return Frustum(-top * aspect, top * aspect, -top, top, near, far);
}

Matrix4x4 Matrix4x4::Frustum(float left, float right, float bottom, float top, float near, float far)
{
    const float width = right - left;
    const float height = top - bottom;
    const float depth = far - near;
    // The view looks along negative z, and the -1 makes w the distance in front of the eye. After
    // the division by w, near lies at -1 and far at 1. Near must not be 0, and no two opposite
    // sides may be equal.
    return {{2 * near / width, 0, 0, 0,                                                  //
             0, 2 * near / height, 0, 0,                                                 //
             (right + left) / width, (top + bottom) / height, -(far + near) / depth, -1, //
             0, 0, -2 * far * near / depth, 0}};
}

Matrix4x4 Matrix4x4::Orthographic(float left, float right, float bottom, float top, float near, float far)
{
    const float width = right - left;
    const float height = top - bottom;
    const float depth = far - near;
    // w stays 1, so size doesn't change with distance. The box maps to -1 to 1 on each axis, with
    // near at -1 as in Frustum.
    return {{2 / width, 0, 0, 0,  //
             0, 2 / height, 0, 0, //
             0, 0, -2 / depth, 0, //
             -(right + left) / width, -(top + bottom) / height, -(far + near) / depth, 1}};
}

Matrix4x4 Matrix4x4::operator*(const Matrix4x4& b) const
{
    Matrix4x4 product;
    for (int column = 0; column < 4; ++column) {
        const float* factors = &b.elements[column * 4];
        // A column of the product is this matrix applied to that column of b, so b acts first on a
        // vector.
        const Vector4 result = *this * Vector4{factors[0], factors[1], factors[2], factors[3]};
        product(0, column) = result.x;
        product(1, column) = result.y;
        product(2, column) = result.z;
        product(3, column) = result.w;
    }
    return product;
}

Vector4 Matrix4x4::operator*(Vector4 v) const
{
    const float* m = elements.data();
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w, m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
            m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w, m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
}

Vector3 Matrix4x4::ProjectPoint(Vector3 point) const
{
    const Vector4 result = *this * Vector4{point.x, point.y, point.z, 1};
    // The division makes distant things small under a perspective matrix. A point level with the
    // eye has w 0 and no finite result.
    return Vector3{result.x, result.y, result.z} / result.w;
}

Quaternion Matrix4x4::GetRotation() const
{
    const float* m = elements.data();
    // LookRotation normalizes, so scale drops out. The x column isn't consulted, which is why
    // GetScale can put a mirroring there.
    return Quaternion::LookRotation({m[8], m[9], m[10]}, {m[4], m[5], m[6]});
}

Vector3 Matrix4x4::GetScale() const
{
    const float* m = elements.data();
    const Vector3 x{m[0], m[1], m[2]}, y{m[4], m[5], m[6]}, z{m[8], m[9], m[10]};
    // A matrix doesn't tell which axis was mirrored, so x gets the sign, whatever scale it was
    // made from.
    return {IsMirrored() ? -Length(x) : Length(x), Length(y), Length(z)};
}

bool Matrix4x4::IsMirrored() const
{
    const float* m = elements.data();
    // This is the determinant of the upper 3x3 part, negative when the axes change from one
    // handedness to the other.
    return Dot({m[0], m[1], m[2]}, Cross({m[4], m[5], m[6]}, {m[8], m[9], m[10]})) < 0;
}

Matrix4x4 Inverse(const Matrix4x4& a)
{
    // By the 2x2 determinants of the first two and the last two columns.
    const std::array<float, 16>& m = a.elements;
    // Takes the given column and the next one: the product of one diagonal minus that of the
    // other.
    const auto minor = [&](int column, int row1, int row2) {
        return m[column * 4 + row1] * m[column * 4 + 4 + row2] - m[column * 4 + 4 + row1] * m[column * 4 + row2];
    };
    const float a01 = minor(0, 0, 1), a02 = minor(0, 0, 2), a03 = minor(0, 0, 3), a12 = minor(0, 1, 2), a13 = minor(0, 1, 3),
                a23 = minor(0, 2, 3);
    const float b01 = minor(2, 0, 1), b02 = minor(2, 0, 2), b03 = minor(2, 0, 3), b12 = minor(2, 1, 2), b13 = minor(2, 1, 3),
                b23 = minor(2, 2, 3);
    // Each pair of rows on the left meets the other two rows on the right, as in a01 * b23. For
    // the identity that product alone is 1 and the rest are 0.
    const float determinant = a01 * b23 - a02 * b13 + a03 * b12 + a12 * b03 - a13 * b02 + a23 * b01;
    Matrix4x4 inverse{{m[5] * b23 - m[6] * b13 + m[7] * b12, m[2] * b13 - m[1] * b23 - m[3] * b12,      //
                       m[13] * a23 - m[14] * a13 + m[15] * a12, m[10] * a13 - m[9] * a23 - m[11] * a12, //
                       m[6] * b03 - m[4] * b23 - m[7] * b02, m[0] * b23 - m[2] * b03 + m[3] * b02,      //
                       m[14] * a03 - m[12] * a23 - m[15] * a02, m[8] * a23 - m[10] * a03 + m[11] * a02, //
                       m[4] * b13 - m[5] * b03 + m[7] * b01, m[1] * b03 - m[0] * b13 - m[3] * b01,      //
                       m[12] * a13 - m[13] * a03 + m[15] * a01, m[9] * a03 - m[8] * a13 - m[11] * a01,  //
                       m[5] * b02 - m[4] * b12 - m[6] * b01, m[0] * b12 - m[1] * b02 + m[2] * b01,      //
                       m[13] * a02 - m[12] * a12 - m[14] * a01, m[8] * a12 - m[9] * a02 + m[10] * a01}};
    // A matrix that can't be inverted gives all zeros instead of infinities.
    for (float& element : inverse.elements)
        element = determinant == 0 ? 0 : element / determinant;
    return inverse;
}

Matrix4x4 Transpose(const Matrix4x4& a)
{
    Matrix4x4 transposed;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            transposed(row, column) = a(column, row);
    return transposed;
}

// ---- Plane

std::optional<float> Plane::Intersect(const Ray& ray) const
{
    // How fast the ray nears the plane along its normal. From a distance of 10 with direction (0,
    // -2, 0) and an upward normal it is 2, so the length is 5, counted in directions. If both
    // signs are negative, the ray hits from behind, which counts too. A parallel ray divides by 0,
    // but the check below discards that.
    const float approach = -Dot(normal, ray.direction);
    const float length = GetDistance(ray.origin) / approach;
    return approach != 0 && length >= 0 ? std::optional(length) : std::nullopt;
}

std::array<Plane, 6> GetFrustumPlanes(const Matrix4x4& viewProjection)
{
    std::array<Plane, 6> planes;
    for (int i = 0; i < 6; ++i) {
        const float sign = i % 2 == 0 ? 1 : -1;
        // A visible point has each coordinate between -w and w. So w + x >= 0 is the left plane
        // and w - x >= 0 the right, then bottom, top, near and far, with normals pointing inwards.
        const auto part = [&](int column) { return viewProjection(3, column) + sign * viewProjection(i / 2, column); };
        const Vector3 normal{part(0), part(1), part(2)};
        const float length = Length(normal);
        // Both parts are divided, so that GetDistance gives true lengths.
        planes[i] = {normal / length, part(3) / length};
    }
    return planes;
}

// ---- Bounds

namespace
{

Vector3 Minimum(Vector3 a, Vector3 b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}

Vector3 Maximum(Vector3 a, Vector3 b)
{
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

Vector3 Absolute(Vector3 a)
{
    return {std::abs(a.x), std::abs(a.y), std::abs(a.z)};
}

} // namespace

Bounds Bounds::Around(std::span<const Vector3> points)
{
    if (points.empty())
        return {};
    // Starts from a real point, since starting from zero would pull the origin into the box.
    Vector3 minimum = points.front(), maximum = minimum;
    for (const Vector3 point : points) {
        minimum = Minimum(minimum, point);
        maximum = Maximum(maximum, point);
    }
    return FromCorners(minimum, maximum);
}

void Bounds::Encapsulate(const Bounds& other)
{
    *this = FromCorners(Minimum(GetMinimum(), other.GetMinimum()), Maximum(GetMaximum(), other.GetMaximum()));
}

bool Bounds::Contains(Vector3 point) const
{
    // A point within the box is its own closest point, and so is one on its surface.
    return GetClosestPoint(point) == point;
}

bool Bounds::Intersects(const Bounds& other) const
{
    // Boxes that touch count as intersecting: centers 2 apart with extents of 1 leave a gap of 0.
    const Vector3 gap = Absolute(center - other.center) - extents - other.extents;
    return gap.x <= 0 && gap.y <= 0 && gap.z <= 0;
}

Vector3 Bounds::GetClosestPoint(Vector3 point) const
{
    return Minimum(Maximum(point, GetMinimum()), GetMaximum());
}

// Each axis limits the stretch of the ray between two sides of the box, and what is left after all
// three is inside. The result counts in lengths of the direction.
std::optional<float> Bounds::Intersect(const Ray& ray) const
{
    // Starting at 0 cuts off what lies behind the origin, and a ray that starts inside returns 0.
    float enter = 0;
    float leave = std::numeric_limits<float>::infinity();
    for (float Vector3::* axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        const float toCenter = center.*axis - ray.origin.*axis;
        const float speed = ray.direction.*axis;
        // A ray that doesn't move along this axis is either between the two sides all the way, or
        // misses.
        if (speed == 0) {
            if (std::abs(toCenter) > extents.*axis)
                return std::nullopt;
            continue;
        }
        const float halfway = toCenter / speed;
        // The absolute value keeps enter before leave when the ray runs backwards. A center 10
        // away with extent 1 at speed 2 gives 4.5 to 5.5.
        const float half = std::abs(extents.*axis / speed);
        enter = std::max(enter, halfway - half);
        leave = std::min(leave, halfway + half);
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

bool Bounds::IsVisible(std::span<const Plane> frustum) const
{
    // The product is how far the box reaches along the normal: extents of 1 and a normal of (0.6,
    // 0.8, 0) give 1.4, so the center may be that far outside. A box beyond a corner can still
    // pass, as each plane is asked alone.
    return std::ranges::all_of(frustum,
                               [&](const Plane& plane) { return plane.GetDistance(center) >= -Dot(Absolute(plane.normal), extents); });
}

Bounds Bounds::Transformed(const Matrix4x4& matrix) const
{
    const auto side = [&](Vector3 direction) { return Absolute(matrix.TransformDirection(direction)); };
    // Adding the absolute half edges gives a box with straight axes around the turned one. A cube
    // with extents of 1, turned by 45 degrees about z, gets 1.414 in x and y.
    return {matrix.TransformPoint(center), side({extents.x, 0, 0}) + side({0, extents.y, 0}) + side({0, 0, extents.z})};
}

#include "engine/Math.described.h"
