/*
 * Gives shaders the field of view of the camera on the same object, just before that camera draws.
 * It listens from WhenEnabled to WhenDisabled and passes over other cameras.
 */
#include "world/weapons/marks/TracerRenderer.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Shader.h"

void TracerRenderer::WhenEnabled()
{
    Camera::beforeDrawing->Add(Bind<&TracerRenderer::BeforeDrawing>(this));
}

void TracerRenderer::WhenDisabled()
{
    Camera::beforeDrawing->Remove(Bind<&TracerRenderer::BeforeDrawing>(this));
}

void TracerRenderer::BeforeDrawing(Camera& camera)
{
    static const PropertyId cameraParams = "cameraParams";
    if (&camera.GetSceneObject() != &GetSceneObject())
        return;
    const float degrees = camera.fieldOfView;
    // At 60 degrees the second number is 0.0001 + sin(1.2) * 0.002, about 0.00196.
    Shader::globals->SetVector(cameraParams, {degrees, 0.0001f + std::sin(degrees / 50) * 0.002f, 0, 0});
}

#include "world/weapons/marks/TracerRenderer.described.h"
