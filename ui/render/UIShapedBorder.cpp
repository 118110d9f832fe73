/*
 * Draws one quad on which a shader shows the outline or the filling of a rounded rectangle.
 * Changed shape properties lead to UpdateShape, which derives the border that layout uses and
 * invalidates the element, so that BuildMesh runs again. BuildMesh hands size, radii and line to
 * the shader as own values, while the colour goes into the mesh, which is why a new colour needs a
 * new mesh, too.
 */
#include "ui/render/UIShapedBorder.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIQuads.h"

const UIPropertyHandlers<UIShapedBorder> UIShapedBorder::propertyHandlers{
    {UIProperty::Type, [](UIShapedBorder& border) { border.UpdateShape(); }},
    {UIProperty::Shape, [](UIShapedBorder& border) { border.UpdateShape(); }},
    {UIProperty::Colour, [](UIShapedBorder& border) { border.UpdateShape(); }},
    {UIProperty::Radius, [](UIShapedBorder& border) { border.UpdateShape(); }},
    {UIProperty::LineWeight, [](UIShapedBorder& border) { border.UpdateShape(); }},
    {UIProperty::CastShadows, [](UIShapedBorder& border) { border.OnCastShadowsChanged(border.castShadows); }},
    {UIProperty::ReceiveShadows, [](UIShapedBorder& border) { border.OnReceiveShadowsChanged(border.receiveShadows); }},
};

void UIShapedBorder::UpdateShape()
{
    // Overwrites the other three radii for good: {4, 8, 2, 6} becomes {4, 4, 4, 4}, and a later
    // change to Freeform doesn't bring them back.
    if (shape == ShapeType::RoundedRectangle)
        radius = {radius.x, radius.x, radius.x, radius.x};
    // The border takes whole units, while the shader gets the unrounded weight. In the default
    // rounding mode a half goes to the even neighbour: 2.5 gives 2, and 3.5 gives 4.
    const int line = int(std::nearbyint(lineWeight));
    SetBorder({line, line, line, line});
    Invalidate(InvalidateFlags::Render | InvalidateFlags::Mesh);
}

void UIShapedBorder::BuildMesh(UIClipper::ClipStatus status)
{
    if (!drawing.CanBeSeen(status)) {
        drawing.End();
        return;
    }
    Mesh& mesh = drawing.Begin(castShadows, receiveShadows);
    drawing.ShowMaterial({.source = Shader::Find("Zub/GUI/ShapedBorder")});

    static const PropertyId widthId = "_Width", heightId = "_Height", radiusId = "_Radius", lineWeightId = "_LineWeight";
    const Size size = GetRenderSize();
    drawing.ownValues.SetFloat(widthId, size.width);
    drawing.ownValues.SetFloat(heightId, size.height);
    drawing.ownValues.SetVector(radiusId, UIUtility::AdjustForDefinition(radius));
    drawing.ownValues.SetFloat(lineWeightId, type == BorderType::Filled ? 0 : UIUtility::AdjustForDefinition(lineWeight));
    drawing.ShowOwnValues();

    // Lines are counted from the pivot: with a pivot of 0.5 and a width of 200, the columns lie at
    // -100 and 100.
    const float left = -GetPivot().x * size.width;
    const float top = -GetPivot().y * size.height;
    const UIQuads::Line columns[] = {{left, 0}, {left + size.width, 1}};
    const UIQuads::Line rows[] = {{top, 0}, {top + size.height, 1}};
    UIQuads::Build(*this, status, columns, rows).Write(mesh, colour);
}

// ---- Its life

void UIShapedBorder::ForceCleanup()
{
    UIDecorator::ForceCleanup();
    drawing.ForceCleanup();
}

void UIShapedBorder::WhenEnabled()
{
    UIDecorator::WhenEnabled();
    UpdateShape();
    drawing.WhenEnabled();
}

void UIShapedBorder::WhenDisabled()
{
    drawing.WhenDisabled();
    UIDecorator::WhenDisabled();
}

#include "ui/render/UIShapedBorder.described.h"
