#include "ui/framework/view/Polygons.h"

#include <numeric>

#include <clipper.hpp>

namespace
{

constexpr float scale = 10;

ClipperLib::IntPoint ToWhole(Vector2 point)
{
    const auto toWhole = [](float value) { return ClipperLib::cInt(std::clamp(value * scale, -1e9f, 1e9f)); };
    return {toWhole(point.x), toWhole(point.y)};
}

/// In memory that the next call for the same place uses again.
const ClipperLib::Path& ToPath(std::span<const Vector2> polygon, ClipperLib::Path& path)
{
    path.clear();
    for (const Vector2 point : polygon)
        path.push_back(ToWhole(point));
    return path;
}

/// Twice the area of the triangle; negative if it runs the other way than what Intersect makes.
float ComputeTurn(Vector2 a, Vector2 b, Vector2 c)
{
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

} // namespace

std::vector<Vector2> Polygons::Intersect(std::span<const Vector2> a, std::span<const Vector2> b)
{
    static ClipperLib::Clipper clipper;
    static ClipperLib::Path pathA, pathB;
    static ClipperLib::Paths pieces;
    clipper.Clear();
    clipper.AddPath(ToPath(a, pathA), ClipperLib::ptSubject, true);
    clipper.AddPath(ToPath(b, pathB), ClipperLib::ptClip, true);
    clipper.Execute(ClipperLib::ctIntersection, pieces, ClipperLib::pftNonZero, ClipperLib::pftNonZero);
    std::vector<Vector2> common;
    if (pieces.size() == 1)
        for (const ClipperLib::IntPoint& point : pieces.front())
            common.push_back(Vector2{float(point.X), float(point.Y)} / scale);
    return common;
}

bool Polygons::Contains(std::span<const Vector2> polygon, Vector2 point)
{
    static ClipperLib::Path path;
    return ClipperLib::PointInPolygon(ToWhole(point), ToPath(polygon, path)) != 0;
}

void Polygons::Triangulate(std::span<const Vector2> polygon, std::vector<int>& triangles)
{
    std::vector<int> rest(polygon.size());
    std::iota(rest.begin(), rest.end(), 0);
    // A corner can be cut off if it points outwards and no other lies within it.
    const auto isEar = [&](int a, int b, int c) {
        const auto isWithin = [&](int other) {
            const Vector2 point = polygon[other];
            return other != a && other != b && other != c && ComputeTurn(polygon[a], polygon[b], point) > 0 &&
                   ComputeTurn(polygon[b], polygon[c], point) > 0 && ComputeTurn(polygon[c], polygon[a], point) > 0;
        };
        return ComputeTurn(polygon[a], polygon[b], polygon[c]) > 0 && std::ranges::none_of(rest, isWithin);
    };
    while (rest.size() >= 3) {
        const std::size_t count = rest.size();
        std::size_t tip = 1;
        while (tip < count && !isEar(rest[tip - 1], rest[tip], rest[(tip + 1) % count]))
            ++tip;
        if (tip == count)
            return; // What is left has no area.
        triangles.insert(triangles.end(), {rest[tip - 1], rest[tip], rest[(tip + 1) % count]});
        rest.erase(rest.begin() + std::ptrdiff_t(tip));
    }
}
