// CastHit.h: where a ray or a moving sphere hits a collider.
#pragma once

#include "engine/Math.h"
#include "engine/Ref.h"

class Collider;

struct CastHit {
    Ref<Collider> collider;
    Vector3 point;
    Vector3 normal;
    float distance = 0; ///< along the ray; 0 for a sphere that touches the collider already
    /// Of a ray that hits a hollow mesh: the number of the triangle through all parts of the mesh, else -1; how much each of its
    /// corners counts at the point; and the texture coordinates there.
    int triangle = -1;
    Vector3 cornerWeights;
    Vector2 uv;
};
