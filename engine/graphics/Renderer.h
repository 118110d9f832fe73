// Renderer.h: shows triangles at the place of a scene object.
#pragma once

#include "engine/Component.h"
#include "engine/graphics/ShaderValues.h"

class Camera;
struct BonePose;
class Material;
class Mesh;

/// What all renderers have in common. They differ in where their mesh comes from.
class Renderer : public Component
{
    REFLECTED_OBJECT(Renderer)

public:
    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

    /// In the coordinates of the scene object; null while there is nothing to show.
    virtual Mesh* GetMesh() = 0;
    /// Before each camera looks at the mesh. What always faces its viewer turns here.
    virtual void FaceCamera(const Camera& /*camera*/) {}
    /// For a mesh that bends; null for others. It holds until the next call.
    virtual const BonePose* GetPose() { return nullptr; }
    /// The smallest box along the axes of the world that holds the mesh.
    virtual Bounds GetBounds();
    /// The metres by which it counts as farther away when things are put in order.
    virtual float GetSortingBias() const { return 0; }

    /// One for each part of the mesh; a part without one isn't drawn. Others may show the same materials.
    std::vector<Ref<Material>> materials;
    CALLABLE Material* GetMaterial() const;
    CALLABLE void SetMaterial(Material* material);
    /// A material that is only this renderer's: a copy replaces the one shown, unless that is its own already. It ends with the last
    /// renderer that shows it. One that is no longer shown serves as the next copy.
    Material* GetOwnMaterial(std::size_t part = 0);

    /// They go before the values of the materials.
    TRANSIENT ShaderValues ownValues;

    /// Within a queue, lower ones are drawn first, wherever they stand.
    int sortingOrder = 0;

    /// Whether it throws shadows, also from the back of its triangles, or is seen by its shadow alone.
    enum class ShadowCastingMode { Off = 0, On = 1, TwoSided = 2, ShadowsOnly = 3 };
    ShadowCastingMode shadowCastingMode = ShadowCastingMode::On;
    CALLABLE bool GetCastShadows() const { return shadowCastingMode != ShadowCastingMode::Off; }
    CALLABLE void SetCastShadows(bool cast) { shadowCastingMode = cast ? ShadowCastingMode::On : ShadowCastingMode::Off; }
    bool receiveShadows = true;

    /// The place of its light map in RenderSettings::lightMaps, or -1, and which part of that belongs to it.
    int lightmapIndex = -1;
    Vector4 lightmapScaleOffset{1, 1, 0, 0};
    /// Without a light map, the ambient light comes from the light probe nearest to its middle or, if it has one, to its anchor.
    enum class LightProbeUsage { Off = 0, BlendProbes = 1, UseProxyVolume = 2, CustomProvided = 4 };
    LightProbeUsage lightProbeUsage = LightProbeUsage::BlendProbes;
    Ref<Transform> probeAnchor;

    // Only kept so far: light maps don't change, all surfaces mirror the same, and sorting has no layers.
    enum class ReflectionProbeUsage { Off = 0, BlendProbes = 1, BlendProbesAndSkybox = 2, Simple = 3 };
    enum class MotionVectorMode { Camera = 0, Object = 1, ForceNoMotion = 2 };
    int realtimeLightmapIndex = -1;
    Vector4 realtimeLightmapScaleOffset{1, 1, 0, 0};
    ReflectionProbeUsage reflectionProbeUsage = ReflectionProbeUsage::BlendProbes;
    MotionVectorMode motionVectorGenerationMode = MotionVectorMode::Object;
    int sortingLayerID = 0;
    std::string sortingLayerName = "Default";

    /// In the order in which they were enabled. Only until one is enabled or disabled.
    static std::span<Renderer* const> GetEnabled();
    /// Once a frame: forgets renderers that were disabled, and ends the materials of those that were destroyed.
    static void TidyUp();

private:
    Material* FindSpareMaterial() const;

    std::vector<Ref<Material>> ownMaterials;
    std::size_t place = 0; ///< among the enabled ones
};
