// UIDrawing.h: what an element draws itself with: a mesh, its share in a material, and what the shader gets for it alone.
#pragma once

#include "engine/graphics/ShaderValues.h"
#include "ui/framework/drawing/UIMaterial.h"
#include "ui/framework/view/UIClipper.h"

class Mesh;
class MeshRenderer;
class UIElement;

/// A member of the element that it draws. The element passes on WhenEnabled and ForceCleanup after its base class's, WhenDisabled before.
class UIDrawing
{
public:
    explicit UIDrawing(UIElement& element) : element(element) {}

    // ---- In BuildMesh: if the element can't be seen, or has nothing to show, End. Otherwise Begin, then ShowMaterial and ShowOwnValues.

    bool CanBeSeen(UIClipper::ClipStatus status) const;
    /// The mesh, which is the element's from now on.
    Mesh& Begin(bool castsShadows = false, bool receivesShadows = false);
    /// Gives mesh and material back.
    void End();
    bool HasBegun() const { return mesh; }
    /// Null while there is none.
    Material* GetMaterial() const { return material.Get(); }

    // ---- Also when something changes later. Null if nothing is drawn: then it waits until something is.

    Material* ShowMaterial(const UIMaterial::Look& look);
    /// The renderer, for what the element adds to them.
    MeshRenderer* ShowOwnValues();

    /// The shader gets them for this element alone, whatever its material is.
    ShaderValues ownValues;

    void WhenEnabled();
    void WhenDisabled();
    void ForceCleanup();

private:
    UIElement& element;
    UIMaterial material;
    Ref<Mesh> mesh;
    Ref<MeshRenderer> renderer;
};
