#include "ui/framework/panels/UIPanel.h"

bool UIPanel::HasChild(const UIElement* element) const
{
    return element && std::ranges::find(children, element) != children.end();
}

void UIPanel::AddChild(UIElement* child)
{
    InsertChild(-1, child);
}

void UIPanel::InsertChild(int index, UIElement* child)
{
    if (child) {
        child->GetTransform().SetParent(&GetTransform(), false);
        const bool exists = index >= 0 && index < int(children.size());
        children.insert(exists ? children.begin() + index : children.end(), child);
    }
    UIElement::AddChild(child);
}

void UIPanel::RemoveChild(UIElement* child)
{
    std::erase(children, child);
    UIElement::RemoveChild(child);
}

void UIPanel::ReOrderChildren(std::span<const int> order)
{
    UIElement::ReOrderChildren(order);
}

void UIPanel::InvalidateRenderRecursive()
{
    UIElement::InvalidateRenderRecursive();
    VisitChildren([](UIElement& child) { child.InvalidateRenderRecursive(); });
}

void UIPanel::RenderOverride()
{
    VisitChildren([](UIElement& child) { child.Render(); });
}

void UIPanel::OnChildDesiredSizeChanged(UIElement& child)
{
    UIElement::OnChildDesiredSizeChanged(child);
}

void UIPanel::RefreshChildren()
{
    for (const Transform* below : GetTransform().GetChildren())
        if (auto* element = below->GetSceneObject().GetComponent<UIElement>(); element && !HasChild(element))
            children.push_back(element);
}

#include "ui/framework/panels/UIPanel.described.h"
