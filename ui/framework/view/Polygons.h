// Polygons.h: polygons that are cut by others. Their points are rounded towards zero to a tenth.
#pragma once

#include <span>
#include <vector>

#include "engine/Math.h"

class Polygons
{
public:
    /// What two polygons have in common: nothing if that isn't exactly one piece. In the coordinates of a mesh, where y grows upwards, it
    /// runs clockwise if y grows downwards here.
    static std::vector<Vector2> Intersect(std::span<const Vector2> a, std::span<const Vector2> b);
    /// The boundary belongs to it.
    static bool Contains(std::span<const Vector2> polygon, Vector2 point);
    /// Appends three indices for each triangle that it consists of. They run as the polygon does, which is one that Intersect made.
    static void Triangulate(std::span<const Vector2> polygon, std::vector<int>& triangles);
};
