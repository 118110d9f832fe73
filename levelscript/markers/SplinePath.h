// SplinePath.h: the curve of a path, on the path's marker.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "timeline/Curve.h"

class SplinePath final : public Component
{
    REFLECTED_OBJECT(SplinePath)

public:
    void WhenStarted() override;

    /// Lays the curve through the points, as the object stands now. Without points nothing changes.
    void Refresh();

    std::vector<Vector3> points; ///< in the object's own space
    TRANSIENT Curve spline;      ///< in the world
};
