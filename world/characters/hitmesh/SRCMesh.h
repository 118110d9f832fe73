// SRCMesh.h: the hit mesh of what is stiff, such as a helmet.
#pragma once

#include "world/characters/hitmesh/DRCM.h"

/// Beside a MeshRenderer. It costs nothing while it only moves and turns.
class SRCMesh final : public DRCM
{
    REFLECTED_OBJECT(SRCMesh)

public:
    ObjectType GetObjectType() const override { return ObjectType::RigidMesh; }

protected:
    Matrix4x4 GetFrame() const override;
    void TransformVertices() override;
    std::string_view FindMistake() const override;

private:
    Matrix4x4 scale; ///< with which the triangles were taken
};
