/*
 * Gives an element a collision plane and keeps track of its touch state. WhenEnabled finds or adds
 * the plane, and RenderOverride fits it to the rendered size. OnClick makes the state Pressed, and
 * both OnRelease and OnLeave turn it into Focus.
 */
#include "ui/framework/controls/UIControl.h"

#include "ui/framework/panels/UIPanel.h"
#include "ui/framework/view/UICollisionPlane.h"

const UIPropertyHandlers<UIControl> UIControl::propertyHandlers{
    {UIProperty::TabIndex, [](UIControl& control) { control.InvalidateMeasure(); }},
};

void UIControl::WhenEnabled()
{
    UISingleChildElement::WhenEnabled();
    planeCollider = GetSceneObject().GetComponent<UICollisionPlane>();
    if (!planeCollider)
        planeCollider = &GetSceneObject().AddComponent<UICollisionPlane>();
    planeCollider->SetEnabled(GetIsVisibleInHierarchy());
}

void UIControl::RenderOverride()
{
    if (planeCollider && ReadFlag(CoreFlags::RenderDirty)) {
        const Size size = GetRenderSize();
        const Vector2 pivot = GetPivot();
        planeCollider->SetExtents({size.width / 2, size.height / 2});
        // The centre is relative to the pivot, with y upwards. A size of 100 by 40 gives (50, -20)
        // for a pivot of (0, 0), and zero for one in the middle.
        planeCollider->SetCenter({size.width * (0.5f - pivot.x), -size.height * (0.5f - pivot.y), 0});
    }
    UISingleChildElement::RenderOverride();
}

void UIControl::OnClick(Vector2 /*position*/)
{
    state = StateType::Pressed;
}

void UIControl::OnRelease(Vector2 /*position*/)
{
    TakeFocus();
}

void UIControl::OnLeave(Vector2 /*position*/)
{
    TakeFocus();
}

void UIControl::TakeFocus()
{
    UIElement* panel = GetParent();
    while (panel && !CastTo<UIPanel>(panel))
        panel = panel->GetParent();
    // Without a panel above it, no other control loses the focus.
    if (panel) {
        panel->GetSceneObject().VisitSubtree([](SceneObject& object) {
            auto* control = object.GetComponent<UIControl>();
            // Controls in other states, such as Pressed, keep them.
            if (control && control->state == StateType::Focus)
                control->state = StateType::Normal;
        });
    }
    state = StateType::Focus;
}

#include "ui/framework/controls/UIControl.described.h"
