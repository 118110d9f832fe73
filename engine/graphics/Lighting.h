// Lighting.h: which lights a camera's picture shows, and what reaches each object of them.
#pragma once

#include <array>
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
    void ChooseSuns(int layers);

    const Light* sun = nullptr;          ///< of most layers: only this one throws shadows
    std::array<const Light*, 32> suns{}; ///< of each layer
    std::vector<const Light*> lights;    ///< the suns of other layers, then points and spots
    bool hasShadows = false;
};
