// Math.h: vectors, rotations, matrices, colours and simple shapes. Left-handed, y up, clockwise front faces, angles in degrees.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>

#include "engine/Reflect.h"

inline constexpr float DegreesToRadians = std::numbers::pi / 180;
inline constexpr float RadiansToDegrees = 180 / std::numbers::pi;

// ---- Numbers

/// Equal up to the last digits of a computation.
inline bool IsNear(float a, float b)
{
    return std::abs(a - b) < std::max(std::max(std::abs(a), std::abs(b)) * 1e-6f, 1e-44f);
}
/// From a at t = 0 to b at t = 1, and no further.
constexpr float Lerp(float a, float b, float t)
{
    return a + (b - a) * std::clamp(t, 0.f, 1.f);
}
/// At most that far towards the target, and never past it.
constexpr float MoveTowards(float from, float target, float maximumChange)
{
    return from < target ? std::min(from + maximumChange, target) : std::max(from - maximumChange, target);
}
/// The shortest turn from one angle to another: above -180, up to 180.
inline float DeltaAngle(float from, float to)
{
    const float turn = std::fmod(to - from, 360.f);
    return turn > 180 ? turn - 360 : turn <= -180 ? turn + 360 : turn;
}
inline float LerpAngle(float a, float b, float t)
{
    return a + DeltaAngle(a, b) * std::clamp(t, 0.f, 1.f);
}

// ---- Vectors and colours

struct Vector2 {
    REFLECTED(Vector2)

    float x = 0;
    float y = 0;

    static const Vector2 zero, one;

    constexpr bool operator==(const Vector2&) const = default;
    constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
    constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
    constexpr Vector2 operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr Vector2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
};

struct Vector3 {
    REFLECTED(Vector3)

    float x = 0;
    float y = 0;
    float z = 0;

    static const Vector3 zero, one, right, up, forward;

    constexpr bool operator==(const Vector3&) const = default;
    constexpr Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr Vector3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    constexpr Vector3 operator/(float divisor) const { return {x / divisor, y / divisor, z / divisor}; }
};

struct Vector4 {
    REFLECTED(Vector4)

    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    constexpr bool operator==(const Vector4&) const = default;
    constexpr Vector4 operator+(Vector4 b) const { return {x + b.x, y + b.y, z + b.z, w + b.w}; }
    constexpr Vector4 operator-(Vector4 b) const { return {x - b.x, y - b.y, z - b.z, w - b.w}; }
    constexpr Vector4 operator*(float factor) const { return {x * factor, y * factor, z * factor, w * factor}; }
    constexpr Vector4 operator/(float divisor) const { return {x / divisor, y / divisor, z / divisor, w / divisor}; }
};

/// Each part goes from 0 to 255.
struct Color32 {
    REFLECTED(Color32)

    std::uint8_t r = 0;
    std::uint8_t g = 0;
    std::uint8_t b = 0;
    std::uint8_t a = 0;

    constexpr bool operator==(const Color32&) const = default;
};

/// Each part goes from 0 to 1; alpha 0 is invisible.
struct Color {
    REFLECTED(Color)

    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    static const Color white, black, clear;

    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator+(Color c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Color operator-(Color c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
    constexpr Color operator*(Color c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Color operator*(float factor) const { return {r * factor, g * factor, b * factor, a * factor}; }
    constexpr Color operator/(float divisor) const { return {r / divisor, g / divisor, b / divisor, a / divisor}; }
};

inline constexpr Vector2 Vector2::zero{0, 0}, Vector2::one{1, 1};
inline constexpr Vector3 Vector3::zero{0, 0, 0}, Vector3::one{1, 1, 1};
inline constexpr Vector3 Vector3::right{1, 0, 0}, Vector3::up{0, 1, 0}, Vector3::forward{0, 0, 1};
inline constexpr Color Color::white{1, 1, 1, 1}, Color::black{0, 0, 0, 1}, Color::clear{0, 0, 0, 0};

constexpr float Dot(Vector2 a, Vector2 b)
{
    return a.x * b.x + a.y * b.y;
}
constexpr float Dot(Vector3 a, Vector3 b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr float Dot(Vector4 a, Vector4 b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
/// Follows the left hand: right × up = forward.
constexpr Vector3 Cross(Vector3 a, Vector3 b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
/// Multiplies part by part.
constexpr Vector3 Scale(Vector3 a, Vector3 b)
{
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

// ---- For vectors of every size

template<class T>
concept Vector = requires(T a) { Dot(a, a); };
template<class T>
concept VectorOrColor = Vector<T> || std::same_as<T, Color>;

template<VectorOrColor T>
constexpr T operator-(T a)
{
    return a * -1;
}
/// The result's type keeps the compiler from trying this with two plain numbers, which it would take for a mistake.
template<VectorOrColor T>
constexpr std::enable_if_t<std::is_class_v<T>, T> operator*(float factor, T a)
{
    return a * factor;
}
template<VectorOrColor T>
constexpr T& operator+=(T& a, T b)
{
    return a = a + b;
}
template<VectorOrColor T>
constexpr T& operator-=(T& a, T b)
{
    return a = a - b;
}
template<VectorOrColor T>
constexpr T& operator*=(T& a, float factor)
{
    return a = a * factor;
}
template<VectorOrColor T>
constexpr T& operator/=(T& a, float divisor)
{
    return a = a / divisor;
}

template<Vector T>
constexpr float SquaredLength(T a)
{
    return Dot(a, a);
}
template<Vector T>
float Length(T a)
{
    return std::sqrt(Dot(a, a));
}
template<Vector T>
float Distance(T a, T b)
{
    return Length(a - b);
}
/// For positions that were computed; == compares exactly.
template<Vector T>
constexpr bool IsNear(T a, T b)
{
    return SquaredLength(a - b) < 1e-10f;
}
/// Length 1 in the same direction, or zero for a vector shorter than 0.00001.
template<Vector T>
T Normalize(T a)
{
    const float length = Length(a);
    return length > 1e-5f ? a / length : T{};
}
template<Vector T>
T ClampLength(T a, float maximum)
{
    const float length = Length(a);
    return length > maximum ? a * (maximum / length) : a;
}
/// At most that far towards the target, and never past it.
template<Vector T>
T MoveTowards(T from, T target, float maximumDistance)
{
    const float distance = Distance(from, target);
    return distance <= maximumDistance || distance == 0 ? target : from + (target - from) * (maximumDistance / distance);
}
/// From a at t = 0 to b at t = 1; beyond them it goes on.
template<VectorOrColor T>
constexpr T LerpUnclamped(T a, T b, float t)
{
    return a + (b - a) * t;
}
/// From a at t = 0 to b at t = 1, and no further.
template<VectorOrColor T>
constexpr T Lerp(T a, T b, float t)
{
    return LerpUnclamped(a, b, std::clamp(t, 0.f, 1.f));
}
/// In degrees from 0 to 180; 0 if either is zero.
template<Vector T>
float AngleBetween(T a, T b)
{
    const float lengths = std::sqrt(SquaredLength(a) * SquaredLength(b));
    return lengths < 1e-15f ? 0 : std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) * RadiansToDegrees;
}
/// The part of the vector that lies along the direction, which need not have length 1.
template<Vector T>
constexpr T Project(T a, T direction)
{
    const float squaredLength = SquaredLength(direction);
    return squaredLength == 0 ? T{} : direction * (Dot(a, direction) / squaredLength);
}

/// Follows the target like a damped spring that never swings past it and arrives in about that many seconds. The velocity is the
/// spring's memory: keep it between the calls.
template<class T>
    requires(Vector<T> || std::same_as<T, float>)
T SmoothDamp(T current, std::type_identity_t<T> target, T& velocity, float seconds, float deltaTime)
{
    const float stiffness = 2 / std::max(seconds, 0.0001f);
    const float x = stiffness * deltaTime;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const T offset = current - target;
    const T push = (velocity + offset * stiffness) * deltaTime;
    const T newOffset = (offset + push) * decay;
    float side;
    if constexpr (Vector<T>)
        side = Dot(offset, newOffset);
    else
        side = offset * newOffset;
    velocity = side < 0 ? T{} : (velocity - push * stiffness) * decay;
    return side < 0 ? target : target + newOffset;
}

/// AngleBetween with a sign: positive when a turns to b clockwise, seen from the tip of the axis.
float SignedAngleBetween(Vector3 a, Vector3 b, Vector3 axis);
/// Turns from one direction to the other, and changes the length evenly.
Vector3 Slerp(Vector3 a, Vector3 b, float t);

/// A rotation, if its length is 1. Positive angles turn clockwise, seen from the tip of the axis.
struct Quaternion {
    REFLECTED(Quaternion)

    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    static const Quaternion identity;

    static Quaternion AngleAxis(float degrees, Vector3 axis);
    /// About z (roll) first, then x (pitch, positive looks down), then y (yaw, positive looks right).
    static Quaternion Euler(Vector3 degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
    /// Turns the z axis along forward and the y axis as near to up as it can; identity if forward is zero.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::up);
    /// The shortest turn from one direction to the other.
    static Quaternion FromTo(Vector3 from, Vector3 to);

    /// The angles for Euler, each from 0 to 360.
    Vector3 GetEuler() const;

    constexpr bool operator==(const Quaternion&) const = default;
    /// First b, then this one.
    constexpr Quaternion operator*(Quaternion b) const
    {
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z, w * b.z + z * b.w + x * b.y - y * b.x,
                w * b.w - x * b.x - y * b.y - z * b.z};
    }
    constexpr Vector3 operator*(Vector3 v) const
    {
        const Vector3 axis{x, y, z};
        const Vector3 turned = Cross(axis, v) * 2;
        return v + turned * w + Cross(axis, turned);
    }
};
inline constexpr Quaternion Quaternion::identity{};

constexpr float Dot(Quaternion a, Quaternion b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
/// The same turn backwards, for a rotation.
constexpr Quaternion Inverse(Quaternion a)
{
    return {-a.x, -a.y, -a.z, a.w};
}
/// Identity for a quaternion of length 0.
Quaternion Normalize(Quaternion a);
/// In degrees, from 0 to 180.
float AngleBetween(Quaternion a, Quaternion b);
/// Both take the shorter way; t is held between 0 and 1.
Quaternion Slerp(Quaternion a, Quaternion b, float t);
Quaternion Lerp(Quaternion a, Quaternion b, float t);
Quaternion RotateTowards(Quaternion from, Quaternion target, float maximumDegrees);

/// Multiplies column vectors, so the translation is the last column. A new one is the identity.
struct Matrix4x4 {
    /// Column after column, as graphics libraries want it.
    std::array<float, 16> elements{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4x4 FromPose(Vector3 position, Quaternion rotation, Vector3 scale = Vector3::one);
    /// Projections take a view that looks along -z, as cameras make it, to depths from -1 to 1.
    static Matrix4x4 Perspective(float verticalDegrees, float aspect, float near, float far);
    static Matrix4x4 Frustum(float left, float right, float bottom, float top, float near, float far);
    static Matrix4x4 Orthographic(float left, float right, float bottom, float top, float near, float far);

    constexpr float& operator()(int row, int column) { return elements[column * 4 + row]; }
    constexpr float operator()(int row, int column) const { return elements[column * 4 + row]; }
    constexpr bool operator==(const Matrix4x4&) const = default;
    Matrix4x4 operator*(const Matrix4x4& b) const;
    Vector4 operator*(Vector4 v) const;

    /// For matrices that move, turn and scale. ProjectPoint also divides by the fourth row, as projections need.
    Vector3 TransformPoint(Vector3 point) const { return TransformDirection(point) + GetPosition(); }
    Vector3 TransformDirection(Vector3 direction) const
    {
        const auto [x, y, z] = direction;
        const float* m = elements.data();
        return {m[0] * x + m[4] * y + m[8] * z, m[1] * x + m[5] * y + m[9] * z, m[2] * x + m[6] * y + m[10] * z};
    }
    Vector3 ProjectPoint(Vector3 point) const;
    /// The same as *this * FromPose(position, rotation, scale), but quicker.
    Matrix4x4 TransformPose(Vector3 position, Quaternion rotation, Vector3 scale) const;

    Vector3 GetPosition() const { return {(*this)(0, 3), (*this)(1, 3), (*this)(2, 3)}; }
    /// That of the second and third column; scale does not matter.
    Quaternion GetRotation() const;
    /// The lengths of the columns, the first negative if the matrix mirrors.
    Vector3 GetScale() const;
    bool IsMirrored() const;
};
/// All zeros if there is none.
Matrix4x4 Inverse(const Matrix4x4& a);
Matrix4x4 Transpose(const Matrix4x4& a);

/// The user of a rectangle decides whether y grows up or down. Width and height may be negative.
struct Rect {
    REFLECTED(Rect)

    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    static constexpr Rect FromCorners(Vector2 minimum, Vector2 maximum)
    {
        return {minimum.x, minimum.y, maximum.x - minimum.x, maximum.y - minimum.y};
    }

    constexpr float GetRight() const { return x + width; }
    constexpr float GetTop() const { return y + height; }
    constexpr Vector2 GetMinimum() const { return {x, y}; }
    constexpr Vector2 GetMaximum() const { return {x + width, y + height}; }
    constexpr Vector2 GetCenter() const { return {x + width / 2, y + height / 2}; }
    constexpr Vector2 GetSize() const { return {width, height}; }
    constexpr bool operator==(const Rect&) const = default;

    /// The left and lower edge belong to it, the others don't.
    constexpr bool Contains(Vector2 point) const { return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height; }
    constexpr bool Overlaps(const Rect& other) const
    {
        return other.x + other.width > x && other.x < x + width && other.y + other.height > y && other.y < y + height;
    }
};

/// Whole units inwards from, or around, each side of a rectangle.
struct RectOffset {
    REFLECTED(RectOffset)

    std::int32_t left = 0;
    std::int32_t right = 0;
    std::int32_t top = 0;
    std::int32_t bottom = 0;

    constexpr std::int32_t GetHorizontal() const { return left + right; }
    constexpr std::int32_t GetVertical() const { return top + bottom; }
    constexpr bool operator==(const RectOffset&) const = default;
};

struct Ray {
    REFLECTED(Ray)

    Vector3 origin;
    Vector3 direction; ///< of length 1, where distances matter

    constexpr Vector3 GetPoint(float distance) const { return origin + direction * distance; }
};

/// The points p with Dot(normal, p) + distance = 0.
struct Plane {
    REFLECTED(Plane)

    Vector3 normal;
    float distance = 0;

    static constexpr Plane Through(Vector3 point, Vector3 normal) { return {normal, -Dot(normal, point)}; }

    /// Positive on the side to which the normal points.
    constexpr float GetDistance(Vector3 point) const { return Dot(normal, point) + distance; }
    /// How far along the ray it meets the plane, if it does.
    std::optional<float> Intersect(const Ray& ray) const;
};
/// Left, right, bottom, top, near, far of projection * view; the normals point inwards.
std::array<Plane, 6> GetFrustumPlanes(const Matrix4x4& viewProjection);

/// A box along the axes.
struct Bounds {
    REFLECTED(Bounds)

    Vector3 center;
    Vector3 extents; ///< half the size

    /// The smallest box that holds all points.
    static Bounds Around(std::span<const Vector3> points);
    static constexpr Bounds FromCorners(Vector3 minimum, Vector3 maximum) { return {(minimum + maximum) / 2, (maximum - minimum) / 2}; }

    constexpr Vector3 GetMinimum() const { return center - extents; }
    constexpr Vector3 GetMaximum() const { return center + extents; }
    constexpr Vector3 GetSize() const { return extents * 2; }
    constexpr bool operator==(const Bounds&) const = default;

    /// Grow to hold the point or box as well.
    void Encapsulate(Vector3 point) { Encapsulate(Bounds{point, {}}); }
    void Encapsulate(const Bounds& other);
    /// The faces belong to it.
    bool Contains(Vector3 point) const;
    bool Intersects(const Bounds& other) const;
    Vector3 GetClosestPoint(Vector3 point) const;
    /// How far along the ray it enters the box: 0 if it begins inside, nothing if it misses.
    std::optional<float> Intersect(const Ray& ray) const;
    /// Whether any of it may lie on the inner side of all planes; it may say so wrongly near a corner.
    bool IsVisible(std::span<const Plane> frustum) const;
    /// The smallest box that holds this one after the transformation.
    Bounds Transformed(const Matrix4x4& matrix) const;
};
