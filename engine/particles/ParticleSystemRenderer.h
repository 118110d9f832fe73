// ParticleSystemRenderer.h: shows the particles of the system beside it, as pictures that face the camera or as meshes.
#pragma once

#include "engine/graphics/Renderer.h"

class ParticleSystem;
struct Particle;

/// Its material shows the particles.
class ParticleSystemRenderer final : public Renderer
{
    REFLECTED_OBJECT(ParticleSystemRenderer)

public:
    /// Stretched pictures lie along the flight, with their upper end at the particle. Horizontal ones lie on the ground, vertical ones
    /// stand on it.
    enum class RenderMode { Billboard = 0, Stretch = 1, HorizontalBillboard = 2, VerticalBillboard = 3, Mesh = 4, None = 5 };
    /// Which way billboards and meshes face: as the camera does, along the axes of the world or of the object, towards the camera, or where
    /// they fly to.
    enum class Alignment { View = 0, World = 1, Local = 2, Facing = 3, Velocity = 4 };
    enum class SortMode { None = 0, Distance = 1, OldestInFront = 2, YoungestInFront = 3 };

    KEY("al") Alignment alignment = Alignment::View;
    KEY("cvs") float cameraVelocityScale = 0;  ///< metres that the camera's speed adds to stretched ones, for each metre per second
    KEY("ls") float lengthScale = 2;           ///< of stretched ones, in heights
    KEY("maxps") float maxParticleSize = 0.5f; ///< of a picture, as a share of the view's height
    KEY("minps") float minParticleSize = 0;
    KEY("nd") float normalDirection = 1; ///< only kept: no shader lights pictures
    KEY("p") Vector3 pivot;              ///< how far they are moved aside, in their own sizes
    KEY("rm") RenderMode renderMode = RenderMode::Billboard;
    KEY("sf") float sortingFudge = 0; ///< the system counts as that much farther away
    KEY("sm") SortMode sortMode = SortMode::None;
    KEY("tm") Ref<Material> trailMaterial;
    KEY("vs") float velocityScale = 0; ///< metres that a particle's speed adds, for each metre per second
    std::vector<Ref<Mesh>> meshes;     ///< each particle is one of them

    ::Mesh* GetMesh() override { return mesh; }
    void FaceCamera(const Camera& camera) override;
    float GetSortingBias() const override { return sortingFudge; }
    void WhenDestroyed() override;

private:
    struct View;

    View Look(const Camera& camera, const ParticleSystem& system);
    void Sort(const View& view, const ParticleSystem& system) const;
    void AddPictures(const View& view, const ParticleSystem& system) const;
    void AddMeshes(const View& view, const ParticleSystem& system) const;
    void AddTrails(const Camera& camera, const ParticleSystem& system) const;
    void PassCustomData(const ParticleSystem& system);

    Ref<::Mesh> mesh; ///< its first part is the particles, the second their trails
    Ref<ParticleSystem> particleSystem;
    Ref<const Camera> lastCamera;
    Vector3 lastCameraPlace;
};
