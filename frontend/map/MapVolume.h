// MapVolume.h: a numbered box on a map, such as the ground of a region, on whose bottom its model stands.
#pragma once

#include "engine/Math.h"

struct MapVolume {
    MapVolume(int index, const Bounds& bounds) : index(index), bounds(bounds), vCentreBase(bounds.center - Vector3{0, bounds.extents.y, 0})
    {
    }
    /// It lets through what lies behind it, whatever the alpha.
    void SetDebugColor(Color colour) { dbgColor = {colour.r, colour.g, colour.b, 0.5f}; }

    int index;
    Bounds bounds;
    Vector3 vCentreBase; ///< the middle of its bottom
    Color dbgColor{1, 0, 1, 0.5f};
};
