/*
 * Checks the grid of cells a gradient is made of, the colours at its corners and its look when
 * drawn. Colour keys become lines in the mesh, because colours are only blended evenly between
 * vertices. Each change of mode, angle or keys shows in the mesh after the next World::Frame.
 */
#include "ui/render/UIGradient.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/render/CanvasPictureTest.h"

namespace
{

constexpr Color red{1, 0, 0, 1}, blue{0, 0, 1, 1}, green{0, 1, 0, 1};

// Alpha runs from 1 at the start to lastAlpha at the end, apart from the colour keys.
Gradient MakeGradient(std::vector<Gradient::ColorKey> colors, float lastAlpha = 1)
{
    return {.alphaKeys = {{1, 0}, {lastAlpha, 1}}, .colorKeys = std::move(colors)};
}

const Mesh& GetMesh(const UIElement& element)
{
    return *element.GetSceneObject().RequireComponent<MeshFilter>().mesh;
}

} // namespace

TEST(UIGradientTest, HasALineForEachKey)
{
    const Interface ui;
    auto& gradient = UIElement::Create<UIGradient>(ui.root);
    const auto countCells = [&](UIGradient::GradientModeType mode, int subdivisions) {
        gradient.SetGradientMode(mode);
        gradient.SetSubdivisions(subdivisions);
        World::Frame(0.1f);
        // Each cell is two triangles, thus six indices.
        return GetMesh(gradient).GetTriangles().size() / 6;
    };
    using enum UIGradient::GradientModeType;
    EXPECT_EQ(countCells(Single, 0), 1);
    gradient.SetGradient1(MakeGradient({{red, 0}, {green, 0.3f}, {blue, 1}}));
    gradient.SetGradient2(MakeGradient({{red, 0.3f}, {green, 0.4f}, {blue, 0.5f}}));
    // The key at 0.3 splits both axes in two; those at 0 and 1 lie on the edges. The second
    // gradient doesn't count in this mode.
    EXPECT_EQ(countCells(Single, 0), 2 * 2);
    // Five parts need four inner lines: the one of the key and three more, as halving twice gives
    // at 0.25, 0.5 and 0.75.
    EXPECT_EQ(countCells(Single, 2), 5 * 5);
    // The inner keys of both are 0.3, 0.4 and 0.5, with the shared 0.3 counted once, so there are
    // four parts.
    EXPECT_EQ(countCells(Dual, 0), 4 * 4);
    EXPECT_EQ(countCells(Single, -1), 2 * 2);
    EXPECT_LT(countCells(Single, 30), 20000) << "Not as many as the memory holds.";
}

TEST(UIGradientTest, RunsFromAboveClockwise)
{
    const Interface ui;
    auto& gradient = UIElement::Create<UIGradient>(ui.root);
    gradient.SetGradient1(MakeGradient({{red, 0}, {blue, 1}}));
    gradient.SetGradient2(MakeGradient({{green, 0}, {green, 1}}, 0));
    // A pivot off the middle must not shift the colours at the corners.
    gradient.SetPivot({0.2f, 0});
    struct Case {
        UIGradient::GradientModeType mode;
        float orientation;
        std::array<Color, 4> corners; ///< from the upper left one clockwise
    };
    using enum UIGradient::GradientModeType;
    const Color both{0.5f, 0.5f, 0, 1}, other{0, 0.5f, 0.5f, 1}; // The second one vanishes to the right.
    // At 0 degrees the first colour is above, at 90 on the right. In dual mode the second gradient
    // runs from left to right and is added to the first: half red and half green make the upper
    // left corner.
    for (const Case& each : {Case{Single, 0, {red * 0.5f, red * 0.5f, blue * 0.5f, blue * 0.5f}},
                             {Single, 90, {blue * 0.5f, red * 0.5f, red * 0.5f, blue * 0.5f}},
                             {Dual, 0, {both, red * 0.5f, blue * 0.5f, other}}}) {
        gradient.SetGradientMode(each.mode);
        gradient.SetOrientation(each.orientation);
        World::Frame(0.1f);
        const std::span<const Color> colors = GetMesh(gradient).GetColors();
        for (std::size_t i = 0; i < 4; ++i) {
            const Color difference = colors[i] - each.corners[i];
            EXPECT_LT(std::abs(difference.r) + std::abs(difference.g) + std::abs(difference.b) + std::abs(difference.a), 0.001f)
                << each.orientation << " degrees, corner " << i;
        }
    }
    const auto& renderer = gradient.GetSceneObject().RequireComponent<MeshRenderer>();
    gradient.SetTintColour(blue);
    // Halved like the colours of the vertices, and passed on without waiting for a frame.
    EXPECT_EQ(renderer.GetMaterial()->GetColor("_TintColor"), blue * 0.5f);
}

using UIGradientPictureTest = CanvasPictureTest;

/// Above at angles of 0, 30 and 60 degrees, below two at once, skewed, and cut by a window.
TEST_F(UIGradientPictureTest, DrawsGradients)
{
    for (int i = 0; i < 6; ++i) {
        // Three columns 52 apart and two rows 46 apart, each window 44 x 40.
        auto& window = Add<UIDecorator>({float(6 + i % 3 * 52), float(4 + i / 3 * 46), 44, 40});
        auto& gradient = UIElement::Create<UIGradient>(&window);
        gradient.SetGradient1(MakeGradient({{red, 0}, {Color::white, 0.5f}, {blue, 1}}));
        gradient.SetGradient2(MakeGradient({{green, 0}, {Color::black, 1}}));
        gradient.SetSubdivisions(4);
        gradient.SetOrientation(float(i < 3 ? i * 30 : 30));
        gradient.SetGradientMode(i == 3 ? UIGradient::GradientModeType::Dual : UIGradient::GradientModeType::Single);
        gradient.SetSkew(i == 4 ? Vector2{10, 0} : Vector2{});
        window.SetClipContents(i == 5);
        // Moved by 15 and 10, the last gradient sticks out of its window, so that the clipping has
        // something to cut.
        gradient.SetOffset(i == 5 ? Vector2{15, 10} : Vector2{});
    }
    ExpectFrame("ui/render/Gradients.png");
}
