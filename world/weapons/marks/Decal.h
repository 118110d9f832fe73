// Decal.h: a mark on the level's surfaces, such as a bullet hole.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Material;
class Mesh;

/// Its object is a box of size 1: what lies in it gets the mark, as seen along its forward axis. Only a MeshCollider takes marks.
class Decal final : public Component
{
    REFLECTED_OBJECT(Decal)

public:
    Ref<Material> material;
    Rect picture{0, 0, 1, 1};    ///< the part of the material's picture that it shows, whose whole is from 0 to 1
    float maxAngle = 180;        ///< in degrees: surfaces that are turned away further stay clean
    float pushDistance = 0.009f; ///< above the surface, as a share of its size
    int devCapsPerfLevel = 0;    ///< slower devices do without it

    /// Together with others, it stays when this object goes, until the session ends. Otherwise the object shows it.
    void BuildDecal(bool batched);
    /// The box around it, along the axes of the world.
    Bounds GetBounds() const;

    void WhenDestroyed() override;

private:
    Ref<Mesh> ownMesh;
};
