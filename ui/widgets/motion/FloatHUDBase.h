// FloatHUDBase.h: the base of markers that float over something in the world, such as the parts of a weapon.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class Camera;
class UIRoot;

/// In each frame the marker is told to update, and then placed.
class FloatHUDBase : public Widget
{
    REFLECTED_OBJECT(FloatHUDBase)

public:
    /// In layout units.
    struct Edges {
        float left = 0;
        float right = 0;
        float top = 0;
        float bottom = 0;
    };
    /// How much stays free at each edge of the screen. Below 0 there is more room.
    void SetBorder(Edges free) { border = free; }
    /// How far the marker is from these borders. Below 0 it's beyond.
    Edges GetDistanceToBorder() const { return distanceToBorder; }

    void SetGameCamera(Camera* camera);
    void SetUICamera(Camera* camera);
    void SetWorldPosition(Vector3 position) { worldPosition = position; }

    TRANSIENT Ref<UIRoot> uiRoot;
    TRANSIENT Ref<Transform> attachTransform; ///< what it follows, if anything
    TRANSIENT Ref<Transform> floatingTransform;
    float zOffset = 0; ///< its depth in the interface

    void EachFrame() override;

protected:
    virtual void UpdateUI() {}

private:
    Ref<Camera> gameCamera;
    Ref<Camera> uiCamera;
    Vector3 worldPosition;
    Edges border;
    Edges distanceToBorder;
};
