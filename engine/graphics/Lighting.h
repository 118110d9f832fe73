// Lighting.h: which lights a camera's picture shows, and what reaches each object of them.
#pragma once

#include <vector>

class Camera;
class Light;
class Renderer;
struct CameraBlock;
struct ObjectLight;

/// For DrawList, anew for each picture.
class Lighting
{
public:
    /// Chooses the lights and describes them.
    void Begin(const Camera& camera, CameraBlock& block);
    /// Draws the sun's shadows, if there are any, as far as something can show them. It changes the target.
    void DrawShadows(const Camera& camera, float reach, CameraBlock& block);

    ObjectLight GetLight(Renderer& renderer) const;

private:
    const Light* sun = nullptr;
    std::vector<const Light*> lights;
    bool hasShadows = false;
};
