// DRCMesh.h: the hit mesh of what bones move, such as a part of a figure.
#pragma once

#include "world/characters/hitmesh/DRCM.h"

struct DRCFace {
    Vector3 point;
    Vector3 normal;
};

/// Beside a SkinnedMeshRenderer.
class DRCMesh final : public DRCM
{
    REFLECTED_OBJECT(DRCMesh)

public:
    /// All questions of a frame share a pose, as it costs more than they do.
    bool bTransformOnce = true;

    ObjectType GetObjectType() const override { return ObjectType::SkinnedMesh; }

    // ---- For what sticks to the figure. The weights are those of a hit, which stays the same place of the mesh

    bool CanStickObjectToMesh() const;
    /// Of those that move the triangle, the one next to the point. Null if there is none.
    Transform* GetClosestBone(int triangle, Vector3 barycentricCoordinate) const;
    /// In the world, by the bones as they are now.
    std::optional<DRCFace> GetPointOnSkinnedMesh(int triangle, Vector3 barycentricCoordinate) const;

protected:
    void TransformVertices() override;
    std::string_view FindMistake() const override;
    Triangle GetTriangle(int triangle) const override;

private:
    static constexpr float leastWeight = 1e-5f;

    Transform* GetBone(int bone) const;
    Vector3 GetSkinnedVertex(int vertex) const;
};
