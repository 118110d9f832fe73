/*
 * Compares meshes built by UIQuads::Build from column and row lines, clipped and whole. The Grid
 * element keeps the quads of its latest build, and Look samples them at a point, so two meshes can
 * be compared by what they show even if their triangles differ. The second test calls Build
 * directly and counts the quads that are left.
 */
#include "ui/render/UIQuads.h"

#include "tests/ui/framework/Interface.h"

namespace
{

/// Shows a grid over its whole rectangle.
class Grid final : public UIElement
{
    REFLECTED_OBJECT(Grid)

public:
    UIQuads quads;

protected:
    bool HasMesh() const override { return true; }
    void BuildMesh(UIClipper::ClipStatus status) override
    {
        const Size size = GetRenderSize();
        const float left = -GetPivot().x * size.width;
        const float top = -GetPivot().y * size.height;
        // A line pairs a position, relative to the pivot, with a texture coordinate. At a width of
        // 100 and a pivot of 0.5 the columns are -50, -25 and 50. The coordinates rise from 0.5 to
        // 1 and fall to 0, so both cells are stretched differently and a cut that blends wrongly
        // shows up.
        const UIQuads::Line columns[] = {{left, 0.5f}, {left + size.width / 4, 1}, {left + size.width, 0}};
        const UIQuads::Line rows[] = {{top, 0}, {top + size.height / 2, 0.25f}, {top + size.height, 1}};
        quads = UIQuads::Build(*this, status, columns, rows);
    }
};
DESCRIBE(Grid, UIElement){};

/// What the grid shows at a point of its mesh: the texture's coordinates and the place; nothing outside its triangles.
std::optional<std::array<Vector2, 2>> Look(const UIQuads& quads, Vector2 point)
{
    for (std::size_t i = 0; i < quads.triangles.size(); i += 3) {
        const auto corner = [&](std::size_t number) { return std::size_t(quads.triangles[i + number]); };
        const auto place = [&](std::size_t number) { return Vector2{quads.vertices[corner(number)].x, quads.vertices[corner(number)].y}; };
        const auto cross = [](Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; };
        // Solves p = x * a + y * b for the weights of the second and third corner; the first one
        // gets the rest. With a = (10, 0), b = (0, 10) and p = (2, 5), x is 20 / 100 = 0.2, y is
        // 50 / 100 = 0.5, and the first corner weighs 0.3.
        const Vector2 a = place(1) - place(0), b = place(2) - place(0), p = point - place(0);
        const float x = cross(p, b) / cross(a, b), y = cross(a, p) / cross(a, b);
        if (x < 0 || y < 0 || x + y > 1)
            continue;
        const auto blend = [&](const std::vector<Vector2>& list) {
            return list[corner(0)] * (1 - x - y) + list[corner(1)] * x + list[corner(2)] * y;
        };
        return std::array{blend(quads.uvs), blend(quads.places)};
    }
    return std::nullopt;
}

} // namespace

TEST(UIQuadsTest, WhatIsClippedEqualsThatPartOfTheWhole)
{
    const Interface ui;
    auto& window = UIElement::Create<UIDecorator>(ui.root);
    auto& grid = UIElement::Create<Grid>(&window);
    window.SetWidth(100);
    window.SetHeight(80);
    window.SetClipMethod(UIClipper::ClipMethod::Complex);
    for (const Vector2 skew : {Vector2{}, Vector2{30, 20}}) {
        for (const Vector2 pivot : {Vector2{0.5f, 0.5f}, Vector2{0.2f, 1}}) {
            grid.SetSkew(skew);
            grid.SetPivot(pivot);
            grid.SetOffset({});
            window.SetClipContents(false);
            World::Frame(0.1f);
            // A copy, because the clipped build below overwrites the grid's quads.
            const UIQuads whole = grid.quads;
            window.SetClipContents(true);
            grid.SetOffset({35, 25});
            World::Frame(0.1f);
            // Without a partial clip the comparison below would say nothing about cutting.
            ASSERT_EQ(grid.GetActiveClipStatus(), UIClipper::ClipStatus::Partial);

            int visible = 0;
            for (float x = 0.5f; x < 100; x += 7) {
                for (float y = 0.5f; y < 80; y += 7) { // Within the grid's rectangle, downwards.
                    const Vector2 point{x - pivot.x * 100, pivot.y * 80 - y};
                    // Moved by 35 and 25 within a window of 100 by 80, the grid keeps 65 by 55 of
                    // itself in view. Beyond that the clipped mesh must have no triangle. The
                    // point itself turns y round, since the mesh counts upwards from the pivot.
                    const auto expected = x < 65 && y < 55 ? Look(whole, point) : std::nullopt;
                    const auto actual = Look(grid.quads, point);
                    ASSERT_EQ(actual.has_value(), expected.has_value()) << x << ", " << y;
                    if (!expected)
                        continue;
                    ++visible;
                    EXPECT_LT(Distance((*actual)[0], (*expected)[0]), 0.01f);
                    EXPECT_LT(Distance((*actual)[1], (*expected)[1]), 0.01f);
                }
            }
            // 10 columns by 8 rows of samples lie in the visible part, so this fails if the
            // comparison hardly took place.
            EXPECT_GT(visible, 40);
        }
    }
}

TEST(UIQuadsTest, LeavesOutWhatIsEmptyOrInside)
{
    const Interface ui;
    auto& grid = UIElement::Create<Grid>(ui.root);
    const UIQuads::Line lines[] = {{0}, {10}, {20}, {30}};
    const UIQuads::Line noCorners[] = {{0}, {0}, {30}, {30}};
    const UIQuads::Line nothing[] = {{0}, {10}, {0}};
    const auto count = [&](std::span<const UIQuads::Line> columns, std::span<const UIQuads::Line> rows, bool hollow) {
        // A quad is two triangles of three indices each.
        return UIQuads::Build(grid, UIClipper::ClipStatus::None, columns, rows, hollow).triangles.size() / 6;
    };
    EXPECT_EQ(count(lines, lines, false), 9);
    // Hollow leaves out the middle one of the nine cells.
    EXPECT_EQ(count(lines, lines, true), 8);
    // Equal lines enclose no width, so just the middle column remains, with its three rows. Made
    // hollow in both directions, as in the next check, it loses that middle too.
    EXPECT_EQ(count(noCorners, lines, false), 3);
    EXPECT_EQ(count(noCorners, noCorners, true), 0);
    // The last line is back at the first, so nothing is drawn although the first two lines are 10
    // apart.
    EXPECT_EQ(count(nothing, lines, false), 0);
}
