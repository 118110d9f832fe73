// Curve.h: a smooth path through control points, which can be followed at an even speed.
#pragma once

#include <array>
#include <limits>
#include <vector>

#include "engine/Math.h"

/// An open curve begins at its second point and ends at the last but one; the outer points only shape its ends. A closed one goes through
/// all. Between equal points it has no length; three of them make a corner. Each change measures the whole curve again.
class Curve
{
public:
    /// t goes from 0 to 1 within the segment, not quite evenly.
    struct Place {
        int segment = 0;
        float t = 0;
    };
    struct NearestPlace {
        Place place;
        float squaredDistance = std::numeric_limits<float>::max(); ///< so without control points
    };

    Curve() = default;
    explicit Curve(std::vector<Vector3> points, bool isClosed = false);

    const std::vector<Vector3>& GetControlPoints() const { return points; }
    void SetControlPoints(std::vector<Vector3> newPoints);
    /// These two throw std::out_of_range if there is no such place in the list.
    void SetControlPoint(std::size_t index, Vector3 point);
    void InsertControlPoint(std::size_t index, Vector3 point);
    /// Nothing happens if there is no such point.
    void DeleteControlPoint(std::size_t index);
    /// Moves and stretches the points, so that each axis goes from -1 to 1. One along which all are equal becomes -1.
    void NormalizeControlPoints();

    bool IsClosed() const { return isClosed; }
    void SetClosed(bool closed);

    int GetSegmentCount() const { return static_cast<int>(lengths.size()) - 1; }
    float GetLength() const { return lengths.back(); }
    /// These are 0 for a segment that doesn't exist.
    float GetLength(int segment) const { return HasSegment(segment) ? lengths[segment + 1] - lengths[segment] : 0; }
    float GetLengthBefore(int segment) const { return HasSegment(segment) ? lengths[segment] : 0; }

    /// After that part of the whole length, from 0 to 1.
    Place FindPlace(float part) const;
    Vector3 GetPosition(Place place) const;
    /// In units for each t, so it changes along the curve.
    Vector3 GetVelocity(Place place) const;

    /// The first of several.
    NearestPlace FindNearest(Vector3 point) const;

private:
    bool HasSegment(int segment) const { return segment >= 0 && segment < GetSegmentCount(); }
    std::array<Vector3, 4> GetPoints(int segment) const;
    void Measure();

    std::vector<Vector3> points;
    std::vector<float> lengths{0}; ///< from the beginning to each segment, and to the end
    bool isClosed = false;
};
