// UIClipper.h: keeps what is drawn within the elements that clip their contents.
#pragma once

#include <span>

#include "engine/Math.h"

class UIElement;

/// An area is a polygon. Its points count from the upper left corner of the outermost container that clips, y downwards: so what it holds
/// stays as it is when that moves, turns or grows. While nothing clips, they count from the corner of the root. Without points it's empty.
class UIClipper
{
public:
    enum class ClipStatus : std::int8_t { Invalid = -1, None = 0, Partial = 1, Total = 2 };
    enum class ClipMethod : std::uint8_t {
        Simple, ///< areas are rectangles along the axes
        Complex ///< any polygon, for what is turned. Areas within such a one are of the same kind.
    };
    using Area = std::span<const Vector2>;

    /// While one lives, what is rendered is clipped to the element's rectangle, and to the areas that were there before.
    /// This is how a container renders its contents.
    class Scope
    {
    public:
        Scope(UIElement& container, ClipMethod method);
        ~Scope();
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;
    };
    /// While one lives, nothing is clipped.
    class Suspension
    {
    public:
        Suspension();
        ~Suspension();
        Suspension(const Suspension&) = delete;
        Suspension& operator=(const Suspension&) = delete;

    private:
        std::size_t previous;
    };

    static bool NeedsClipping();
    /// The area that everything is clipped to. Only while NeedsClipping.
    static Area GetClipPolygon();
    static ClipMethod GetClipMethod();
    static ClipStatus CalculateClipStatus(UIElement& element, Area area);
    /// The element's four corners, from the upper left one clockwise. They stay valid until the next call for the element.
    static Area CalculateClipRect(UIElement& element, bool useClipBorder);
    /// The boundary belongs to it.
    static bool PointInPolygon(Vector2 point, Area area);

    // For the builders of meshes, when their status is Partial. What these return stays valid until the next call.

    /// The area from the element's pivot, y downwards and without the element's own rotation and scale: there quads are cut.
    static Area ConvertClipPolygonToClipSpace(UIElement& element, Area area);

    struct Clipped {
        std::span<const Vector3> vertices; ///< in the coordinates of the mesh, y upwards; none if nothing is left
        std::span<const Vector2> uvs;      ///< none if none were given
        std::span<const int> triangles;
    };
    /// Cuts a quad: a rectangle or, for slanted glyphs, a parallelogram, whose corners may run either way. The uvs are those of the
    /// corners, v downwards; there may be none.
    static Clipped ClipVertices(std::span<const Vector2> quad, std::span<const Vector2> uvs, Area area);
    /// Cuts any polygon, whose uvs follow from its place in vertexRect. Without uvRect there are none.
    static Clipped ClipVerticesNonQuad(std::span<const Vector2> polygon, const Rect& vertexRect, const Rect* uvRect, Area area);
};
