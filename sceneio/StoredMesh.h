// StoredMesh.h: a mesh that has no file, as documents hold it within a MeshFilter.
#pragma once

#include "engine/Math.h"

class Mesh;

struct StoredMesh {
    REFLECTED(StoredMesh)

    static StoredMesh Of(const Mesh& mesh);
    /// A new one, which nobody owns. Triangles that can't be are an error.
    Mesh& Make() const;

    std::string n; ///< its name
    std::vector<Vector3> vx;
    std::vector<int> tri;   ///< the triangles of all parts
    std::vector<int> parts; ///< how many indices each part has, if there are several
    std::vector<Vector2> uv;
    std::vector<Vector2> uv2;
    std::vector<Color> col;
    std::vector<Vector3> nor;
    std::vector<Vector4> tan;
};
