// UIQuads.h: a grid of quads over an element, of which pictures, borders and gradients consist.
#pragma once

#include <span>
#include <vector>

#include "engine/Math.h"
#include "ui/framework/view/UIClipper.h"

class Mesh;

struct UIQuads {
    /// Where a column or a row of quads ends and the next one begins.
    struct Line {
        float place;  ///< from the element's pivot, in scaled units: to the right or downwards
        float uv = 0; ///< what the texture shows there, downwards in rows
    };

    /// Lays quads between neighbouring lines, of which the first lie left and above, the last right and below. They are skewed as the
    /// element is, and cut if the status is Partial. Hollow grids have only the quads at the edges. Nothing has no width or height.
    /// The result is valid until the next call.
    static const UIQuads& Build(UIElement& element, UIClipper::ClipStatus status, std::span<const Line> columns, std::span<const Line> rows,
                                bool hollow = false);

    void Clear();
    /// For meshes that consist of several grids.
    void Append(const UIQuads& other);
    /// Replaces what the mesh shows. The second coordinates are the caller's.
    void Write(Mesh& mesh, Color color) const;

    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<Vector2> places; ///< in the grid before it was skewed, from (0, 0) in the upper left corner to (1, 1)
    std::vector<int> triangles;

private:
    template<class T>
    using Corners = std::array<T, 4>;

    void Resize(std::size_t quadCount);
    void AppendCut(const Corners<Vector3>& quad, const Corners<Vector2>& quadUvs, const Corners<Vector2>& quadPlaces, UIClipper::Area area);
};
