// MaterialFeeders.h: small components that tell shaders about their objects. Their fields are animated by clips and timelines.
#pragma once

#include <optional>
#include <string>

#include "engine/Component.h"
#include "engine/graphics/ShaderValues.h"

class Material;
class Renderer;

/// "_MotionVector": where the object is heading, so that its surface can trail behind.
class ShaderMotionVector final : public Component
{
    REFLECTED_OBJECT(ShaderMotionVector)

public:
    void WhenStarted() override;
    void EachFrame() override;
    /// As if it had always been where it is.
    CALLABLE void ResetMotion();

    Vector3 prevPos;
    Vector3 motionDelta;
    Ref<Material> mat;
    bool rotateObject = false; ///< the movement turns the direction in which the object looks
};

/// A number or colour for one renderer alone.
class AnimateToMaterial final : public Component
{
    REFLECTED_OBJECT(AnimateToMaterial)

public:
    void WhenCreated() override { EachFrame(); }
    void EachFrame() override;

    float AnimatedFloat = 0;
    Color AnimatedColour = Color::white;
    std::string ShaderConstantName; ///< read once
    bool useColourInsteadOfFloat = false;

private:
    Ref<Renderer> thisRenderer;
    std::optional<PropertyId> propertyID;
};

/// A number or colour for the renderer of another object alone.
class ModifyGameObjectMaterial final : public Component
{
    REFLECTED_OBJECT(ModifyGameObjectMaterial)

public:
    void WhenCreated() override { EachFrame(); }
    void EachFrame() override;

    Ref<SceneObject> inGO;
    std::string materialProperty; ///< read once
    float value_0 = 0;

private:
    Ref<Renderer> thisRenderer;
    std::optional<PropertyId> propertyID;
};

/// "_planePosition" and "_planeNormal": the plane of a portal, at which a surface can end.
class PlaneToMaterialPortal final : public Component
{
    REFLECTED_OBJECT(PlaneToMaterialPortal)

public:
    void EachFrame() override;

    Ref<SceneObject> portalPosition;
    Ref<Renderer> rend; ///< its own, if there is none
};

/// "_ObjectScale": how large the object is.
class SetMaterialScale final : public Component
{
    REFLECTED_OBJECT(SetMaterialScale)

public:
    void WhenEnabled() override;
    void EachFrameLate() override;

    Ref<Material> m_Material;
    float objectScale = 0;
};

/// How much detail surfaces may show while it lives.
class SetMaxShaderLOD final : public Component
{
    REFLECTED_OBJECT(SetMaxShaderLOD)

public:
    void EachFrame() override;

    int maxLOD = 300;
};
