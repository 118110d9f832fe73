/*
 * Draws gradients as vertex colours on an even grid over the element. A changed property either
 * invalidates the mesh or, for the tint, just shows the material again. BuildMesh asks CountLines
 * how fine the grid must be, has UIQuads build it, and calls Evaluate for the place of each
 * vertex.
 */
#include "ui/render/UIGradient.h"

#include "core/ScratchList.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/render/UIQuads.h"

namespace
{

void Redraw(UIGradient& gradient)
{
    gradient.InvalidateMesh();
}

} // namespace

const UIPropertyHandlers<UIGradient> UIGradient::propertyHandlers{
    {UIProperty::GradientMode, Redraw},
    {UIProperty::Gradient1, Redraw},
    {UIProperty::Gradient2, Redraw},
    {UIProperty::Orientation, Redraw},
    {UIProperty::Subdivisions, Redraw},
    {UIProperty::BatchingGroup, Redraw},
    {UIProperty::TintColour, [](UIGradient& gradient) { gradient.ShowMaterial(); }},
};

int UIGradient::CountLines() const
{
    constexpr int maximum = 130; // Layouts come from the server, and each line costs memory.
    // With both ends in the list there are at least two lines, which BuildMesh needs as it divides
    // by the count less one.
    ScratchList<float> times(std::array{0.f, 1.f});
    const auto add = [&](const Gradient& gradient) {
        for (const Gradient::AlphaKey& key : gradient.alphaKeys)
            times.push_back(key.time);
        for (const Gradient::ColorKey& key : gradient.colorKeys)
            times.push_back(key.time);
    };
    add(gradient1);
    if (gradientMode == GradientModeType::Dual)
        add(gradient2);
    // Sorted first, since unique only drops equal neighbours.
    std::ranges::sort(times);
    const auto repeated = std::ranges::unique(times);
    // Keys at 0, 0.5 and 1 with 3 subdivisions give 3 + 7 = 10 lines.
    const int extra = (1 << std::clamp(subdivisions, 0, 7)) - 1;
    return std::min(int(times.size() - repeated.size()) + extra, maximum);
}

Color UIGradient::Evaluate(Vector2 place) const
{
    const float angle = orientation * std::numbers::pi_v<float> / 180;
    const float right = place.x - 0.5f;
    const float up = 0.5f - place.y;
    // Without a turn this is place.y, and at 90 degrees 1 - place.x. Slanted gradients can leave
    // the range from 0 to 1: at 45 degrees the upper right corner gives about -0.21.
    const Color first = gradient1.Evaluate(0.5f - (std::cos(angle) * up + std::sin(angle) * right));
    if (gradientMode == GradientModeType::Single)
        return first * 0.5f;
    const Color second = gradient2.Evaluate(0.5f + std::cos(angle) * right - std::sin(angle) * up);
    Color sum = first * first.a + second * second.a;
    // The alphas are added without a weight, so 1 and 0.5 make 1.5 before the halving.
    sum.a = first.a + second.a;
    return sum * 0.5f;
}

void UIGradient::BuildMesh(UIClipper::ClipStatus status)
{
    if (!drawing.CanBeSeen(status)) {
        drawing.End();
        return;
    }
    Mesh& mesh = drawing.Begin();
    ShowMaterial();

    const Size size = GetRenderSize();
    // The upper left corner as seen from the pivot: a size of 200 by 100 with the pivot at (0.5,
    // 0.5) gives (-100, -50).
    const Vector2 corner{-GetPivot().x * size.width, -GetPivot().y * size.height};
    const int count = CountLines();
    ScratchList<UIQuads::Line> columns, rows;
    for (int i = 0; i < count; ++i) {
        const float part = float(i) / float(count - 1);
        columns.push_back({corner.x + part * size.width});
        rows.push_back({corner.y + part * size.height});
    }
    const UIQuads& quads = UIQuads::Build(*this, status, columns, rows);
    ScratchList<Color> colors;
    for (const Vector2 place : quads.places)
        colors.push_back(Evaluate(place));
    quads.Write(mesh, Color::white);
    // Has to follow Write, which gives the vertices plain white.
    mesh.SetColors(colors);
}

void UIGradient::ShowMaterial()
{
    drawing.ShowMaterial({.source = Shader::Find("Zub/GUI/Transparent"), .batchingGroup = batchingGroup, .tint = tintColour});
}

// ---- Its life

void UIGradient::ForceCleanup()
{
    UIElement::ForceCleanup();
    drawing.ForceCleanup();
}

void UIGradient::WhenEnabled()
{
    UIElement::WhenEnabled();
    drawing.WhenEnabled();
}

void UIGradient::WhenDisabled()
{
    // The reverse of WhenEnabled: the drawing goes before the element.
    drawing.WhenDisabled();
    UIElement::WhenDisabled();
}

#include "ui/render/UIGradient.described.h"
