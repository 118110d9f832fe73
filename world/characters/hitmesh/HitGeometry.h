// HitGeometry.h: where rays, balls and boxes meet triangles.
#pragma once

#include "engine/Math.h"

/// Its front is the side from which the corners go clockwise.
using Triangle = std::array<Vector3, 3>;

/// A box that may be turned.
struct OBB {
    Vector3 c;                                                               ///< its middle
    std::array<Vector3, 3> d{Vector3::right, Vector3::up, Vector3::forward}; ///< its axes, of length 1
    Vector3 e;                                                               ///< half its size along each of them
};

/// Of length 1, in front of it. Zero if the triangle is but a line.
Vector3 GetNormal(const Triangle& triangle);
/// How much each corner counts at a point of the triangle.
Vector3 Barycentric(const Triangle& triangle, Vector3 point);
Vector3 ClosestPointToTriangle(Vector3 point, const Triangle& triangle);
/// Of the whole line, also behind the origin.
Vector3 ClosestPointToRay(Vector3 point, const Ray& ray);

/// How far along the ray it meets the front. One that begins in the triangle's plane doesn't. Edges and corners belong to it.
std::optional<float> RayTriangleIntersect(const Ray& ray, const Triangle& triangle);
/// Whether the ray gets into the ball within the distance, or begins there.
bool RaySphereIntersect(const Ray& ray, Vector3 center, float radius, float distance);

/// Where the middle of a ball is when it first touches the box on its way. It may touch it from the start.
std::optional<Vector3> AABBSweptSphereIntersect(float radius, Vector3 from, Vector3 to, const Bounds& box);
struct SphereContact {
    Vector3 point;
    float distance; ///< that the ball has flown by then; 0 if it touches the triangle from the start
};
/// A ball touches a triangle that is that far from it, which is a little more than its radius, when it comes to its plane.
float GetTouchDistance(float radius);
/// From behind, it only touches what it touches from the start.
std::optional<SphereContact> SweptSphereTriangleIntersect(float radius, Vector3 from, Vector3 to, const Triangle& triangle);

// ---- What only touches overlaps, too

bool OverlapOBBOBB(const OBB& a, const OBB& b);
bool AABBIntersectTriangle(const Bounds& box, const Triangle& triangle);
