#include "ui/framework/element/UIDecorator.h"

#include "ui/framework/root/UIManager.h"

using Flags = UIElement::InvalidateFlags;

const UIPropertyHandlers<UIDecorator> UIDecorator::propertyHandlers{
    {UIProperty::Border, [](UIDecorator& decorator) { decorator.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh); }},
    {UIProperty::Padding, [](UIDecorator& decorator) { decorator.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh); }},
    {UIProperty::ClipToInside, [](UIDecorator& decorator) { decorator.InvalidateRenderRecursive(); }},
};

void UIDecorator::RenderOverride()
{
    clipBorder = {};
    if (clipToInside) {
        const auto scaled = [](int side) { return int(side * UIManager::GetDefinitionScalar()); };
        clipBorder = {scaled(border.left + padding.left), scaled(border.right + padding.right), scaled(border.top + padding.top),
                      scaled(border.bottom + padding.bottom)};
    }
    UISingleChildElement::RenderOverride();
}

#include "ui/framework/element/UIDecorator.described.h"
