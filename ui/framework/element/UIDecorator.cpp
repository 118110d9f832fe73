/*
 * Handles the space that border and padding take around a single child. Derived classes that draw
 * a frame use MeasureWithFrame and ArrangeWithinFrame for their size, while RenderOverride tells
 * the clipping how far inside the edges the child may show.
 */
#include "ui/framework/element/UIDecorator.h"

#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"

using Flags = UIElement::InvalidateFlags;

const UIPropertyHandlers<UIDecorator> UIDecorator::propertyHandlers{
    {UIProperty::Border, [](UIDecorator& decorator) { decorator.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh); }},
    {UIProperty::Padding, [](UIDecorator& decorator) { decorator.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh); }},
    {UIProperty::ClipToInside, [](UIDecorator& decorator) { decorator.InvalidateRenderRecursive(); }},
};

void UIDecorator::RenderOverride()
{
    // Has to be set before the base class renders the child, whose clipping depends on it. It's
    // emptied first, so that nothing remains once clipToInside is switched off.
    clipBorder = {};
    if (clipToInside) {
        const auto scaled = [](int side) { return int(side * UIManager::GetDefinitionScalar()); };
        clipBorder = {scaled(border.left + padding.left), scaled(border.right + padding.right), scaled(border.top + padding.top),
                      scaled(border.bottom + padding.bottom)};
    }
    UISingleChildElement::RenderOverride();
}

Size UIDecorator::MeasureWithFrame(Size available)
{
    const UIRoot* top = GetRoot();
    const float scale = UIManager::GetDefinitionScalar() * (top && top->GetIs3DUI() ? top->GetZIndexScale() : 1);
    const Size frame =
        Size{float(border.GetHorizontal() + padding.GetHorizontal()), float(border.GetVertical() + padding.GetVertical())} * scale;
    // Named with its class so that the call isn't virtual: a derived MeasureOverride that uses
    // this function would otherwise call itself without end. With 100 available and a frame of 20,
    // the child is asked with 80; if it wants 50, the result is 70.
    const Size content =
        UIDecorator::MeasureOverride({std::max(0.0f, available.width - frame.width), std::max(0.0f, available.height - frame.height)});
    return {content.width + frame.width, content.height + frame.height};
}

Size UIDecorator::ArrangeWithinFrame(Size size)
{
    Rect rect{0, 0, size.width, size.height};
    // Takes off the border first, then the padding. If 5 and 10 remain on each side after the
    // adjustment, a width of 100 leaves the child 70, beginning at 15. A frame larger than the
    // space leaves 0, not a negative size.
    for (const RectOffset& inset : {UIUtility::AdjustForDefinition(border), UIUtility::AdjustForDefinition(padding)})
        rect = {rect.x + float(inset.left), rect.y + float(inset.top), std::max(0.0f, rect.width - float(inset.GetHorizontal())),
                std::max(0.0f, rect.height - float(inset.GetVertical()))};
    if (child[0])
        child[0]->Arrange(rect);
    return size;
}

#include "ui/framework/element/UIDecorator.described.h"
