// SkinnedMeshRenderer.h: shows a mesh that bends with the bones of a figure.
#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"

class SkinnedMeshRenderer final : public Renderer
{
    REFLECTED_OBJECT(SkinnedMeshRenderer)

public:
    /// How many bones move a vertex, at most: the first ones of its weights.
    enum class Quality { Auto = 0, OneBone = 1, TwoBones = 2, FourBones = 4 };

    Ref<Mesh> mesh;
    /// One for each bind pose of the mesh. What a missing one moves stays where the mesh has it.
    std::vector<Ref<Transform>> bones;
    Ref<Transform> rootBone; ///< carries the local bounds; without one, the renderer itself does
    /// Stands for the box around the present pose, unless the renderer updates off screen.
    std::optional<Bounds> localBounds;
    bool updateWhenOffscreen = false;
    Quality quality = Quality::Auto;

    Mesh* GetMesh() override { return mesh; }
    const BonePose* GetPose() override;
    Bounds GetBounds() override;

    /// Makes the other mesh a copy of the one shown, as it is bent now, in the coordinates of the scene object without its scale.
    void Bake(Mesh& target);
    /// Only the places of its vertices, which the list then has in place of its own. Costs about half as much.
    void BakeVertices(std::vector<Vector3>& vertices);

private:
    template<class Visitor>
    void Bend(const Mesh& shown, Visitor visitor);
    const Transform* GetBone(std::size_t bone) const { return bone < bones.size() ? bones[bone].Get() : nullptr; }

    BonePose pose;
};
