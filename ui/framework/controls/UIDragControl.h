// UIDragControl.h: a control that follows the finger, or moves another element with it.
#pragma once

#include "timeline/EaseValue.h"
#include "ui/framework/controls/UIControl.h"

class UIScrollViewer;

/// Near an edge of a scroll viewer that it's in, it pushes the content on.
class UIDragControl : public UIControl
{
    REFLECTED_OBJECT(UIDragControl)

public:
    enum class DragAxisType { X, Y, XY };

    CALLABLE DragAxisType GetDragAxis() const { return dragAxis; }
    CALLABLE void SetDragAxis(DragAxisType value) { Change(dragAxis, value, UIProperty::DragAxis); }
    /// What is moved in place of the control, if not null.
    CALLABLE UIElement* GetDragRootElement() const { return dragRootElement; }
    CALLABLE void SetDragRootElement(UIElement* value) { Change(dragRootElement, value, UIProperty::DragRootElement); }
    /// By how much it's nearer to the viewer meanwhile.
    CALLABLE int GetDragZOffset() const { return dragZOffset; }
    CALLABLE void SetDragZOffset(int value) { Change(dragZOffset, value, UIProperty::DragZOffset); }
    /// Whether it returns to its place when it's let go. If not, it keeps its z-index, too.
    CALLABLE bool GetReleaseReset() const { return releaseReset; }
    CALLABLE void SetReleaseReset(bool value) { Change(releaseReset, value, UIProperty::ReleaseReset); }
    CALLABLE EasingFunctions::EaseType GetReleaseEaseType() const { return releaseEaseType; }
    CALLABLE void SetReleaseEaseType(EasingFunctions::EaseType value) { Change(releaseEaseType, value, UIProperty::ReleaseEaseType); }
    /// In seconds.
    CALLABLE float GetReleaseDuration() const { return releaseDuration; }
    CALLABLE void SetReleaseDuration(float value) { Change(releaseDuration, value, UIProperty::ReleaseDuration); }
    /// Whether it stays within its parent.
    CALLABLE bool GetConstrainToDragParent() const { return constrainToDragParent; }
    CALLABLE void SetConstrainToDragParent(bool value) { Change(constrainToDragParent, value, UIProperty::ConstrainToDragParent); }

    /// What is moved.
    UIElement& GetDragTarget() { return dragRootElement ? *dragRootElement : *this; }
    /// From where it returns, in layout units from its place.
    void SetReleaseOffset(Vector2 offset) { releaseOffset = offset; }
    /// Where the control is within the element that it can be dragged through, from (0, 0) in the upper left corner to (1, 1). That element
    /// is the parent of the drag root or, if it isn't constrained to a parent, the root of the tree. Always (0, 0) if there is none.
    CALLABLE Vector2 GetNormalisedPosition() const;
    CALLABLE void SetNormalisedPosition(Vector2 value);

    void OnClick(Vector2 position) override;
    void OnDrag(Vector2 position) override;
    void OnRelease(Vector2 position) override;
    void OnLeave(Vector2 position) override;
    bool CanRaycastThrough() const override { return false; }
    void EachFrame() override;
    void ForceUpdate() override { EachFrame(); }

protected:
    DragAxisType dragAxis = DragAxisType::XY;
    Ref<UIElement> dragRootElement;
    int dragZOffset = 0;
    bool releaseReset = true;
    EasingFunctions::EaseType releaseEaseType = EasingFunctions::EaseType::QuadEaseInOut;
    float releaseDuration = 0.5f;
    bool constrainToDragParent = true;

private:
    const UIElement* GetRange() const;
    /// What the axis and the parent leave of an offset, in scaled units.
    Vector2 Constrain(Vector2 offset);
    /// Scrolls as far as the target, at that offset, reaches into the edges of the window. Returns how far the content moved.
    Vector2 PushContent(UIScrollViewer& viewer, Vector2 offset);
    void BeginReturn();
    void MoveTo(Vector2 offset);

    TRANSIENT float releaseTimer = 0; ///< seconds until it's back
    TRANSIENT Vector2 releaseOffset;
    TRANSIENT Vector2 grip; ///< where the finger holds the control
    TRANSIENT int oldZIndex = 0;
};
