// Band.h: a line through points, as triangles that face a camera.
#pragma once

#include "engine/Math.h"

class Camera;

struct BandPoint {
    Vector3 position; ///< in the world
    float width = 0;
    Color color = Color::white;
};

/// How the texture runs along the band: once over all of it, once a metre, or once over all with the same share for each piece between
/// two points, or once for each piece.
enum class BandTexture { Stretch = 0, Tile = 1, DistributePerSegment = 2, RepeatPerSegment = 3 };

/// The triangles of any number of bands, in the coordinates of a scene object. The lists are for a Mesh.
class Band
{
public:
    /// Two vertices for each point. Points in one place make nothing.
    void Add(std::span<const BandPoint> points, BandTexture texture, const Camera& camera, const Matrix4x4& toWorld);
    void Clear();

    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<Color> colors;
    std::vector<int> triangles;
};
