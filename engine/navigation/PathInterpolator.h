// PathInterpolator.h: a place that moves along a path.
#pragma once

#include <vector>

#include "engine/Math.h"

class PathInterpolator
{
public:
    /// Begins at the start.
    void SetPath(const std::vector<Vector3>& newCorners);
    bool IsValid() const { return !corners.empty(); }
    const std::vector<Vector3>& GetCorners() const { return corners; }

    Vector3 GetPosition() const;
    Vector3 GetEnd() const { return corners.empty() ? Vector3() : corners.back(); }
    /// From the place to the end, along the path.
    float GetRemainingDistance() const;

    /// Moves on to the place where the path leaves the circle for the first time, seen from above, or to its end if it doesn't.
    void MoveToCircle(Vector3 center, float radius);

private:
    std::vector<Vector3> corners;
    std::size_t segment = 0; ///< the place is between this corner and the next one
    float part = 0;          ///< from 0 to 1
};
