// UICameraFollowers.h: keeps cameras and objects of the interface in step with others.
#pragma once

#include "engine/Component.h"

class Camera;

/// Its camera becomes an orthographic one that stands where the first camera is that shows the layer, and sees as much.
class UICopyCameraSettingsFromCamera final : public Component
{
    REFLECTED_OBJECT(UICopyCameraSettingsFromCamera)

public:
    std::string sourceLayer; ///< by its name in Layers, whatever its case

    void WhenEnabled() override;
    void EachFrameLate() override;

private:
    Ref<Camera> cameraSource;
    Ref<Camera> cameraTarget;
};

/// Its camera is enabled while that of the parent object is, and sees as much.
class UICopyCameraSettingsFromParent final : public Component
{
    REFLECTED_OBJECT(UICopyCameraSettingsFromParent)

public:
    void WhenCreated() override;
    void EachFrameLate() override;

private:
    Ref<Camera> parentCamera;
    Ref<Camera> thisCamera;
};

/// Puts its object where the camera sees another one: in pixels from the middle of the screen, with the distance as its depth.
class WorldToUISpace final : public Component
{
    REFLECTED_OBJECT(WorldToUISpace)

public:
    CALLABLE Camera* GetMapCamera() const { return mapCamera; }
    CALLABLE void SetMapCamera(Camera* value);
    CALLABLE SceneObject* GetGoEffectRoot() const { return goEffectRoot; }
    CALLABLE void SetGoEffectRoot(SceneObject* value);

    void EachFrame() override;

protected:
    Ref<Camera> mapCamera;
    Ref<SceneObject> goEffectRoot;
};

/// Stands on the x axis of the world, a hundred times nearer to its middle than the parent object.
class UICommodityCameraPositioner final : public Component
{
    REFLECTED_OBJECT(UICommodityCameraPositioner)

public:
    void EachFrame() override;
};
