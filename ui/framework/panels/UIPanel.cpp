#include "ui/framework/panels/UIPanel.h"

void UIPanel::AddChild(UIElement* child)
{
    InsertChild(-1, child);
}

void UIPanel::InsertChild(int index, UIElement* child)
{
    if (child) {
        child->GetTransform().SetParent(&GetTransform(), false);
        std::erase(children, child); // If that enabled it, it is in the list.
        const bool exists = index >= 0 && index < int(children.size());
        children.insert(exists ? children.begin() + index : children.end(), child);
        TakeOver(*child);
    }
    UIElement::AddChild(child);
}

void UIPanel::Unlist(UIElement& child)
{
    std::erase(children, &child);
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
    std::erase(children, nullptr);
    for (std::size_t i = 0; i < children.size(); ++i)
        TakeOver(*children[i]);
    for (const Transform* below : GetTransform().GetChildren()) {
        auto* element = below->GetSceneObject().GetComponent<UIElement>();
        if (element && !HasChild(element)) {
            TakeOver(*element);
            children.push_back(element);
        }
    }
}

#include "ui/framework/panels/UIPanel.described.h"
