// UIViewportOffset.h: places what viewports show on screens of other proportions.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;
class UIElement;

/// Moves the viewport on its object, once, to the right: by that many layout units times the proportions of the screen.
class UIViewportOffset final : public Component
{
    REFLECTED_OBJECT(UIViewportOffset)

public:
    float offsetXMultiplier = 1.72f;

    void WhenStarted() override;
};

/// Slides its object sideways while a part of the camera's viewport is beside the screen, so that the rest still shows its middle.
class OffsetXInClippedViewport final : public Component
{
    REFLECTED_OBJECT(OffsetXInClippedViewport)

public:
    bool calcMaxOffset = false; ///< the offset follows from the viewport in the element around it, and from how far away the object is
    float maxOffset = -120;     ///< where the object is once the whole viewport is to the left of the screen
    Ref<Camera> camera;

    /// What the distance is measured to. Otherwise it's the first active object directly below.
    Transform* GetTrackTransform() const { return trackTransform; }
    void SetTrackTransform(Transform* value) { trackTransform = value; }
    void SetPos();

    void WhenStarted() override;
    void WhenEnabled() override { SetPos(); }
    void EachFrameLate() override { SetPos(); }

private:
    float ComputeMaxOffset() const;

    Ref<Transform> trackTransform;
    Ref<UIElement> element;
    float previousWidth = 0; ///< of the viewport
};
