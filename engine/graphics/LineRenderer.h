// LineRenderer.h: a line through points, as a band that faces every camera.
#pragma once

#include "engine/Gradient.h"
#include "engine/graphics/Band.h"
#include "engine/graphics/Renderer.h"

class LineRenderer final : public Renderer
{
    REFLECTED_OBJECT(LineRenderer)

public:
    using TextureMode = BandTexture;

    std::vector<Vector3> points;
    bool pointsInWorld = true; ///< and not in the coordinates of the scene object
    float startWidth = 1;      ///< in metres
    float endWidth = 1;
    Gradient colors; ///< from the first point to the last
    TextureMode textureMode = TextureMode::Stretch;

    Mesh* GetMesh() override;
    void FaceCamera(const Camera& camera) override;
    void WhenDestroyed() override;

private:
    Ref<Mesh> mesh;
};
