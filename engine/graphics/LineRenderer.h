// LineRenderer.h: a line through points, as a band that faces every camera.
#pragma once

#include "engine/Gradient.h"
#include "engine/graphics/Renderer.h"

class LineRenderer final : public Renderer
{
    REFLECTED_OBJECT(LineRenderer)

public:
    /// How the texture runs along the line: once over all of it, once a metre, or once over all with the same share for each piece between
    /// two points, or once for each piece.
    enum class TextureMode { Stretch = 0, Tile = 1, DistributePerSegment = 2, RepeatPerSegment = 3 };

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
