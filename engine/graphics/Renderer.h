// Renderer.h: shows triangles at the place of a scene object.
#pragma once

#include "engine/Component.h"
#include "engine/graphics/ShaderValues.h"

class Camera;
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
    /// The smallest box along the axes of the world that holds the mesh.
    Bounds GetBounds();

    /// One for each part of the mesh; a part without one isn't drawn. Others may show the same materials.
    std::vector<Ref<Material>> materials;
    Material* GetMaterial() const;
    void SetMaterial(Material* material);
    /// A material that is only this renderer's: when first asked for, a copy replaces the one shown. It ends with the
    /// last renderer that shows it.
    Material* GetOwnMaterial(std::size_t part = 0);

    /// They go before the values of the materials.
    TRANSIENT ShaderValues ownValues;

    /// Within a queue, lower ones are drawn first, wherever they stand.
    int sortingOrder = 0;
    /// Kept for who asks: there are no shadows yet.
    bool castsShadows = true;
    bool receivesShadows = true;

    /// In the order in which they were enabled. Only until one is enabled or disabled.
    static std::span<Renderer* const> GetEnabled();
    /// Once a frame: forgets renderers that were disabled, and ends the materials of those that were destroyed.
    static void TidyUp();

private:
    std::vector<Ref<Material>> ownMaterials;
    std::size_t place = 0; ///< among the enabled ones
};
