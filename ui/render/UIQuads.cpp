#include "ui/render/UIQuads.h"

#include "engine/graphics/Mesh.h"
#include "ui/framework/element/UIElement.h"

namespace
{

using Line = UIQuads::Line;

/// The part of a grid between two columns and two rows.
struct Cell {
    Line left, right, top, bottom;

    /// From (0, 0) in its upper left corner to (1, 1).
    Vector2 GetUV(Vector2 part) const { return {std::lerp(left.uv, right.uv, part.x), 1 - std::lerp(top.uv, bottom.uv, part.y)}; }
    Vector2 GetPlace(Vector2 part) const
    {
        return {std::lerp(left.place, right.place, part.x), std::lerp(top.place, bottom.place, part.y)};
    }
};

constexpr std::array<Vector2, 4> corners{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

} // namespace

const UIQuads& UIQuads::Build(UIElement& element, UIClipper::ClipStatus status, std::span<const Line> columns, std::span<const Line> rows,
                              bool hollow)
{
    static UIQuads quads;
    quads.Clear();
    if (status == UIClipper::ClipStatus::Total || columns.empty() || rows.empty())
        return quads;

    const bool isCut = status == UIClipper::ClipStatus::Partial;
    const UIClipper::Area area = isCut ? UIClipper::ConvertClipPolygonToClipSpace(element, UIClipper::GetClipPolygon()) : UIClipper::Area{};
    const Vector2 skew = element.GetSkew();
    const Vector2 origin{columns.front().place, rows.front().place};
    const Vector2 size = Vector2{columns.back().place, rows.back().place} - origin;
    if (size.x == 0 || size.y == 0)
        return quads;
    const auto append = [&](const Cell& cell, Vector3 vertex, Vector2 part) {
        const Vector2 place = cell.GetPlace(part) - origin;
        quads.vertices.push_back(vertex);
        quads.uvs.push_back(cell.GetUV(part));
        quads.places.push_back({place.x / size.x, place.y / size.y});
    };
    const auto build = [&](const Cell& cell) {
        std::array<Vector3, 4> vertices;
        for (std::size_t i = 0; i < 4; ++i) {
            const Vector2 place = cell.GetPlace(corners[i]);
            vertices[i] = {place.x, -place.y, 0};
        }
        if (skew != Vector2::zero)
            element.SkewVertices(skew, vertices);
        const int first = int(quads.vertices.size());
        if (!isCut) {
            for (std::size_t i = 0; i < 4; ++i)
                append(cell, vertices[i], corners[i]);
            for (const int corner : {0, 1, 3, 1, 2, 3})
                quads.triangles.push_back(first + corner);
            return;
        }
        std::array<Vector2, 4> quad;
        for (std::size_t i = 0; i < 4; ++i)
            quad[i] = {vertices[i].x, -vertices[i].y};
        const UIClipper::Clipped cut = UIClipper::ClipVertices(quad, corners, area);
        for (std::size_t i = 0; i < cut.vertices.size(); ++i)
            append(cell, cut.vertices[i], {cut.uvs[i].x, 1 - cut.uvs[i].y});
        if (!cut.vertices.empty())
            for (const int corner : cut.triangles)
                quads.triangles.push_back(first + corner);
    };

    for (std::size_t row = 1; row < rows.size(); ++row) {
        for (std::size_t column = 1; column < columns.size(); ++column) {
            const bool isAtEdge = row == 1 || column == 1 || row + 1 == rows.size() || column + 1 == columns.size();
            const Cell cell{columns[column - 1], columns[column], rows[row - 1], rows[row]};
            if ((isAtEdge || !hollow) && cell.left.place != cell.right.place && cell.top.place != cell.bottom.place)
                build(cell);
        }
    }
    return quads;
}

void UIQuads::Clear()
{
    vertices.clear();
    uvs.clear();
    places.clear();
    triangles.clear();
}

void UIQuads::Append(const UIQuads& other)
{
    const int first = int(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    uvs.insert(uvs.end(), other.uvs.begin(), other.uvs.end());
    places.insert(places.end(), other.places.begin(), other.places.end());
    for (const int index : other.triangles)
        triangles.push_back(first + index);
}

void UIQuads::Write(Mesh& mesh, Color color) const
{
    static std::vector<Color> colors;
    colors.assign(vertices.size(), color);
    mesh.Clear();
    mesh.SetVertices(vertices);
    mesh.SetUvs(uvs);
    mesh.SetColors(colors);
    mesh.SetTriangles(triangles);
}
