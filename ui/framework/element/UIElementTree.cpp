// Whom an element belongs to, and what happens to it when that changes.

#include "core/Layers.h"
#include "engine/World.h"
#include "engine/graphics/Renderer.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/view/UICollisionPlane.h"

void UIElement::WhenEnabled()
{
    WriteFlag(CoreFlags::ActiveInHierarchy, true);
    InvalidateMeasure();
    if (root && root->IsDeactivated())
        return;
    previousClipStatus = UIClipper::ClipStatus::Invalid;
    ResetPrevPosition();
    RefreshParentChildRelationships();
    if (UIElement* above = parent) {
        WriteFlag(CoreFlags::NeverMeasured, above->ReadFlag(CoreFlags::NeverMeasured));
        WriteFlag(CoreFlags::NeverArranged, above->ReadFlag(CoreFlags::NeverArranged));
        if (!above->HasChild(this)) {
            above->ListNewChild(*this);
            above->InvalidateMeasure();
        }
    }
    InvalidateMeasure();
    InvalidateArrange();
    InvalidateRender();
    ApplyRotation();
    ApplyScale();
    ShowParts(GetIsVisibleInHierarchy()); // Something above it may have been hidden or shown meanwhile.
}

void UIElement::WhenDisabled()
{
    if (root && !root->IsDeactivated()) {
        LeaveQueue(Pass::Measure);
        LeaveQueue(Pass::Arrange);
    }
    WriteFlag(CoreFlags::ActiveInHierarchy, false);
}

void UIElement::WhenDestroyed()
{
    LeaveQueue(Pass::Measure);
    LeaveQueue(Pass::Arrange);
    if (parent)
        parent->InvalidateMeasure();
    if (UIElement* above = lister)
        above->LetGoOf(*this);
    VisitChildren([](UIElement& child) { child.lister = nullptr; }); // Or each would look for itself in what may be a long list.
    parent = nullptr;
    root = nullptr;
}

void UIElement::RefreshParentChildRelationships()
{
    const UIElement* oldParent = parent;
    const UIRoot* oldRoot = root;
    RefreshParent();
    // A root among the children of another tree has no parent there.
    if (lister && lister != parent && (parent || !GetTransform().IsChildOf(&lister->GetTransform())))
        lister->LetGoOf(*this);
    if (root != oldRoot) {
        LeaveQueue(Pass::Measure);
        LeaveQueue(Pass::Arrange);
    }
    RefreshChildren();
    if (parent == oldParent)
        return;
    MarkAbove();
    const auto isVisible = [](const UIElement* element) { return !element || element->GetIsVisibleInHierarchy(); };
    if (visibility == VisibilityType::Visible && isVisible(parent) != isVisible(oldParent))
        OnVisibilityChangedRecursive(isVisible(parent));
}

void UIElement::RefreshParent()
{
    WriteFlag(CoreFlags::MeasureDirty, true);
    const Transform* above = GetTransform().GetParent();
    parent = above ? above->GetSceneObject().GetComponentInParent<UIElement>(true) : nullptr;
    root = parent ? parent->root : nullptr;
    for (above = parent ? &parent->GetTransform() : nullptr; above && !root; above = above->GetParent()) {
        auto* found = above->GetSceneObject().GetComponent<UIRoot>();
        if (found && (!found->GetPassthrough() || !found->parent))
            root = found;
    }
    if (!root)
        root = const_cast<UIRoot*>(AsRoot());
}

void UIElement::TakeOver(UIElement& child)
{
    if (child.lister && child.lister != this)
        child.lister->LetGoOf(child);
    child.lister = this;
}

void UIElement::LetGoOf(UIElement& child)
{
    if (!HasChild(&child))
        return;
    child.lister = nullptr;
    Unlist(child);
    InvalidateMeasure();
}

void UIElement::AddChild(UIElement* child)
{
    if (!child)
        return;
    VisitElements(child->GetSceneObject(), [](UIElement& element) { element.RefreshParentChildRelationships(); });
    child->ResetPrevPosition();
    child->JoinLayer();
    child->InvalidateMeasure();
    child->InvalidateRenderRecursive(); // Something else may clip it now.
    InvalidateMeasure();
}

void UIElement::RemoveChild(UIElement* child)
{
    if (!child)
        return;
    LetGoOf(*child);
    SceneObject& object = child->GetSceneObject();
    object.SetActive(object.IsActive());
    object.GetTransform().SetParent(nullptr);
    VisitElements(object, [](UIElement& element) { element.RefreshParentChildRelationships(); });
    InvalidateMeasure();
}

void UIElement::DestroyChild(UIElement* child)
{
    if (!child)
        return;
    RemoveChild(child);
    World::Destroy(&child->GetSceneObject());
}

void UIElement::ReOrderChildren(std::span<const int> /*order*/)
{
    InvalidateMeasure();
}

void UIElement::JoinLayer()
{
    if (!root || root == this)
        return;
    const int layer = root->GetSceneObject().GetLayer();
    GetSceneObject().VisitSubtree([&](SceneObject& object) {
        if (object.GetLayer() == int(Layers::Default) || object.GetLayer() == int(Layers::ZubUI))
            object.SetLayer(layer);
    });
}

void UIElement::TraverseApplyLayer()
{
    if (!root || root->GetLayer() == root->GetPreviousLayer())
        return;
    GetSceneObject().VisitSubtree([&](SceneObject& object) {
        if (object.GetLayer() == root->GetPreviousLayer())
            object.SetLayer(root->GetLayer());
    });
}

// ---- Visibility

bool UIElement::GetIsVisibleInHierarchy() const
{
    for (const UIElement* element = this; element; element = element->parent)
        if (element->visibility != VisibilityType::Visible)
            return false;
    return true;
}

void UIElement::OnVisibilityChanged()
{
    if (visibility != VisibilityType::Visible || GetIsVisibleInHierarchy())
        OnVisibilityChangedRecursive(visibility == VisibilityType::Visible);
    if (parent)
        parent->OnChildDesiredSizeChanged(*this);
    Invalidate(InvalidateFlags::Render | InvalidateFlags::ParentMeasure);
}

void UIElement::OnVisibilityChangedRecursive(bool visible)
{
    if (visible && visibility != VisibilityType::Visible)
        return;
    if (visible) {
        InvalidateMesh();
        InvalidateRender();
    }
    VisitChildren([&](UIElement& child) { child.OnVisibilityChangedRecursive(visible); });
    VisibilityChanged(visible);
    ShowParts(visible);
}

void UIElement::ShowParts(bool visible)
{
    if (HasMesh())
        if (auto* renderer = GetSceneObject().GetComponent<Renderer>())
            renderer->SetEnabled(visible);
    if (auto* plane = GetSceneObject().GetComponent<UICollisionPlane>())
        plane->SetEnabled(visible);
}
