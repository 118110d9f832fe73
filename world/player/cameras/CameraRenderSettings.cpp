/*
 * Swaps the global ambient light and fog switch just before its own camera draws and puts the old
 * values back right after, so the other cameras keep theirs. Both handlers are told of other
 * cameras, too, hence the comparison of objects.
 */
#include "world/player/cameras/CameraRenderSettings.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"

void CameraRenderSettings::WhenEnabled()
{
    Camera::beforeDrawing->Add(Bind<&CameraRenderSettings::BeforeDrawing>(this));
    Camera::afterDrawing->Add(Bind<&CameraRenderSettings::AfterDrawing>(this));
}

void CameraRenderSettings::WhenDisabled()
{
    Camera::beforeDrawing->Remove(Bind<&CameraRenderSettings::BeforeDrawing>(this));
    Camera::afterDrawing->Remove(Bind<&CameraRenderSettings::AfterDrawing>(this));
}

void CameraRenderSettings::BeforeDrawing(Camera& camera)
{
    if (&camera.GetSceneObject() != &GetSceneObject())
        return;
    // There is room for one set of old values, so BeforeDrawing and AfterDrawing must alternate
    // for this camera.
    previousAmbientColor = std::exchange(*RenderSettings::ambientColor, newAmbientColor);
    previousFogState = std::exchange(*RenderSettings::fog, newFogStage);
}

void CameraRenderSettings::AfterDrawing(Camera& camera)
{
    if (&camera.GetSceneObject() != &GetSceneObject())
        return;
    RenderSettings::ambientColor = previousAmbientColor;
    RenderSettings::fog = previousFogState;
}

#include "world/player/cameras/CameraRenderSettings.described.h"
