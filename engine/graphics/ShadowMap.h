// ShadowMap.h: how far the sun's light gets.
#pragma once

class Camera;
class Light;
struct CameraBlock;

/// For Lighting.
class ShadowMap
{
public:
    /// Draws what lies between the sun and the things that the camera sees, up to a distance in metres. It changes target and view.
    static void Draw(const Camera& camera, const Light& sun, float distance, CameraBlock& block);
};
