/*
 * Turns a grid of lines into quads, skews them, cuts them at the clip polygon and writes them to a
 * mesh. Lines count downwards, while vertices and uvs count upwards, so y is turned over on the
 * way. Vertices, uvs and places stay equally long, with one entry for each vertex, and triangles
 * are indices into them. Build reuses one static result, so whoever needs it for longer has to
 * copy or append it first.
 */
#include "ui/render/UIQuads.h"

#include "engine/graphics/Mesh.h"
#include "ui/framework/element/UIElement.h"

namespace
{

using Line = UIQuads::Line;

/// Four values, for the corners of a cell from the upper left one clockwise, which depend on its column and its row.
template<class Make>
auto MakeCorners(std::span<const Line> columns, std::span<const Line> rows, Make make)
{
    return std::array{make(columns[0], rows[0]), make(columns[1], rows[0]), make(columns[1], rows[1]), make(columns[0], rows[1])};
}

} // namespace

const UIQuads& UIQuads::Build(UIElement& element, UIClipper::ClipStatus status, std::span<const Line> columns, std::span<const Line> rows,
                              bool hollow)
{
    static UIQuads quads;
    // Fewer than two lines measure 0, so Build returns before it asks an empty span for its front.
    const auto measure = [](std::span<const Line> lines) { return lines.empty() ? 0 : lines.back().place - lines.front().place; };
    const Vector2 size{measure(columns), measure(rows)};
    const bool isCut = status == UIClipper::ClipStatus::Partial;
    if (status == UIClipper::ClipStatus::Total || size.x == 0 || size.y == 0) {
        quads.Clear();
        return quads;
    }
    const Vector2 origin{columns.front().place, rows.front().place};
    const UIClipper::Area area = isCut ? UIClipper::ConvertClipPolygonToClipSpace(element, UIClipper::GetClipPolygon()) : UIClipper::Area{};
    const Vector2 skew = element.GetSkew();
    // Room for every cell: 4 by 4 lines give 9 quads with 36 vertices. Cut quads have no fixed
    // number of vertices and are appended to empty lists instead.
    quads.Resize(isCut ? 0 : (columns.size() - 1) * (rows.size() - 1)); // What was there before need not be written twice.
    std::size_t count = 0;                                              ///< of whole quads

    for (std::size_t row = 0; row + 1 < rows.size(); ++row) {
        for (std::size_t column = 0; column + 1 < columns.size(); ++column) {
            const auto x = columns.subspan(column, 2), y = rows.subspan(row, 2);
            // With 4 lines each way, only the middle one of the 9 cells isn't at the edge, and
            // hollow leaves it out.
            const bool isAtEdge = row == 0 || column == 0 || row + 2 == rows.size() || column + 2 == columns.size();
            if ((hollow && !isAtEdge) || x[0].place == x[1].place || y[0].place == y[1].place)
                continue;
            auto vertices = MakeCorners(x, y, [](Line a, Line b) { return Vector3{a.place, -b.place, 0}; });
            const auto uvs = MakeCorners(x, y, [](Line a, Line b) { return Vector2{a.uv, 1 - b.uv}; });
            const auto places =
                MakeCorners(x, y, [&](Line a, Line b) { return Vector2{(a.place - origin.x) / size.x, (b.place - origin.y) / size.y}; });
            // Skewing comes before the cut, so that the clip area bounds the slanted shape. Places
            // were taken from the straight lines and don't change.
            if (skew != Vector2::zero)
                element.SkewVertices(skew, vertices);
            if (isCut) {
                quads.AppendCut(vertices, uvs, places, area);
                continue;
            }
            const std::size_t first = 4 * count;
            std::ranges::copy(vertices, &quads.vertices[first]);
            std::ranges::copy(uvs, &quads.uvs[first]);
            std::ranges::copy(places, &quads.places[first]);
            int* triangle = &quads.triangles[6 * count];
            // Corners go clockwise from the upper left, so the second quad, which starts at vertex
            // 4, has the triangles 4, 5, 7 and 5, 6, 7.
            for (const int corner : {0, 1, 3, 1, 2, 3})
                *triangle++ = int(first) + corner;
            ++count;
        }
    }
    // Skipped cells left unused room at the end, which is dropped here.
    if (!isCut)
        quads.Resize(count);
    return quads;
}

void UIQuads::Resize(std::size_t quadCount)
{
    vertices.resize(4 * quadCount);
    uvs.resize(4 * quadCount);
    places.resize(4 * quadCount);
    triangles.resize(6 * quadCount);
}

void UIQuads::AppendCut(const Corners<Vector3>& quad, const Corners<Vector2>& quadUvs, const Corners<Vector2>& quadPlaces,
                        UIClipper::Area area)
{
    Corners<Vector2> outline;
    // Turns y downwards again, as the lines have it, for the clipping.
    std::ranges::transform(quad, outline.begin(), [](Vector3 vertex) { return Vector2{vertex.x, -vertex.y}; });
    constexpr Corners<Vector2> parts{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
    const UIClipper::Clipped cut = UIClipper::ClipVertices(outline, parts, area);
    const int first = int(vertices.size());
    for (std::size_t i = 0; i < cut.vertices.size(); ++i) {
        const Vector2 part{cut.uvs[i].x, 1 - cut.uvs[i].y};
        // Two opposite corners are enough, because uvs and places form upright rectangles even if
        // the quad is skewed. Between (0.2, 1) and (0.6, 0), the part (0.5, 0.25) gives (0.4,
        // 0.75).
        const auto blend = [&](const Corners<Vector2>& corners) {
            return Vector2{std::lerp(corners[0].x, corners[2].x, part.x), std::lerp(corners[0].y, corners[2].y, part.y)};
        };
        vertices.push_back(cut.vertices[i]);
        uvs.push_back(blend(quadUvs));
        places.push_back(blend(quadPlaces));
    }
    // If nothing is left of the quad, its triangles would point to vertices that were never added.
    if (!cut.vertices.empty())
        for (const int corner : cut.triangles)
            triangles.push_back(first + corner);
}

void UIQuads::Clear()
{
    vertices.clear();
    uvs.clear();
    places.clear();
    triangles.clear();
}

// Indices move up by the number of vertices already here. The other one must be a different
// object, since a vector can't insert a range of its own elements.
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
    // One colour for each vertex, to match the other lists. Places aren't written to the mesh.
    colors.assign(vertices.size(), color);
    mesh.Clear();
    mesh.SetVertices(vertices);
    mesh.SetUvs(uvs);
    mesh.SetColors(colors);
    mesh.SetTriangles(triangles);
}
