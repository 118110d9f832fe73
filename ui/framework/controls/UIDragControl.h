// UIDragControl.h: a control that follows the finger, or moves another element with it.
#pragma once

#include "timeline/EaseValue.h"
#include "ui/framework/controls/UIControl.h"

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

    void OnClick(Vector2 position) override;
    void OnDrag(Vector2 position) override;
    void OnRelease(Vector2 position) override;
    void OnLeave(Vector2 position) override;
    bool CanRaycastThrough() const override { return false; }
    void EachFrame() override;

protected:
    DragAxisType dragAxis = DragAxisType::XY;
    Ref<UIElement> dragRootElement;
    int dragZOffset = 0;
    bool releaseReset = true;
    EasingFunctions::EaseType releaseEaseType = EasingFunctions::EaseType::QuadEaseInOut;
    float releaseDuration = 0.5f;
    bool constrainToDragParent = true;

private:
    void BeginReturn();
    void MoveTo(Vector2 offset);

    TRANSIENT float releaseTimer = 0; ///< seconds until it's back
    TRANSIENT Vector2 releaseOffset;
    TRANSIENT Vector2 grip; ///< where the finger holds the control
    TRANSIENT int oldZIndex = 0;
};
