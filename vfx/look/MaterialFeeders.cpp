/*
 * Writes the state of objects, or animated values, into shader properties frame by frame. Some
 * components write to a material that is their renderer's own, others to the values that the
 * renderer keeps beside its material. Where a renderer or material is missing, nothing is written.
 * SetMaxShaderLOD differs, as it sets one limit for all shaders.
 */
#include "vfx/look/MaterialFeeders.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"

namespace
{

Material* GetOwnMaterial(const Component& component)
{
    Renderer* renderer = component.GetSceneObject().GetComponent<Renderer>();
    return renderer ? renderer->GetOwnMaterial() : nullptr;
}

/// What only this renderer shows, whoever shares its material. Null until there is a renderer.
ShaderValues* FindOwnValues(Ref<Renderer>& renderer, const SceneObject* object)
{
    // A renderer once found is kept, so naming another object later changes nothing while the
    // first renderer exists.
    if (!renderer && object)
        renderer = object->GetComponent<Renderer>();
    return renderer ? &renderer->ownValues : nullptr;
}

Vector4 ToVector(Vector3 v)
{
    return {v.x, v.y, v.z, 0};
}

} // namespace

void ShaderMotionVector::WhenStarted()
{
    // Otherwise the first frame would take the distance from some older prevPos for a movement.
    prevPos = GetTransform().GetPosition();
    motionDelta = {};
    mat = GetOwnMaterial(*this);
}

void ShaderMotionVector::EachFrame()
{
    const Vector3 position = GetTransform().GetPosition();
    // Smooths the movement. A steady 0.1 per frame adds 0.05 each time and loses a tenth of the
    // sum, so it levels off at 0.5. At rest, the sum fades by a tenth per frame.
    motionDelta = motionDelta * 0.9f + (position - prevPos) * 0.5f;
    prevPos = position;
    if (rotateObject)
        motionDelta = Quaternion::Euler(motionDelta.x, motionDelta.y, motionDelta.z) * GetTransform().GetForward();
    if (mat)
        mat->SetVector("_MotionVector", ToVector(motionDelta));
}

void ShaderMotionVector::ResetMotion()
{
    prevPos = GetTransform().GetPosition();
    motionDelta = {};
    // This can be called before WhenStarted has fetched the material.
    if (!mat)
        mat = GetOwnMaterial(*this);
    if (mat)
        mat->SetVector("_MotionVector", {});
}

void AnimateToMaterial::EachFrame()
{
    if (!propertyID)
        propertyID.emplace(ShaderConstantName);
    ShaderValues* values = FindOwnValues(thisRenderer, &GetSceneObject());
    if (values && useColourInsteadOfFloat)
        values->SetColor(*propertyID, AnimatedColour);
    else if (values)
        values->SetFloat(*propertyID, AnimatedFloat);
}

void ModifyGameObjectMaterial::EachFrame()
{
    if (!propertyID)
        propertyID.emplace(materialProperty);
    if (ShaderValues* values = FindOwnValues(thisRenderer, inGO))
        values->SetFloat(*propertyID, value_0);
}

void PlaneToMaterialPortal::EachFrame()
{
    if (!rend)
        rend = GetSceneObject().GetComponent<Renderer>();
    Material* material = rend ? rend->GetOwnMaterial() : nullptr;
    if (!material || !portalPosition)
        return;
    // The portal shader drops what lies behind this plane, so the forward direction of
    // portalPosition points to the side that stays visible.
    material->SetVector("_planePosition", ToVector(portalPosition->GetTransform().GetPosition()));
    material->SetVector("_planeNormal", ToVector(portalPosition->GetTransform().GetForward()));
}

void SetMaterialScale::WhenEnabled()
{
    m_Material = GetOwnMaterial(*this);
}

void SetMaterialScale::EachFrameLate()
{
    // Only x is passed on. The shader for moving pictures multiplies its texture coordinates by
    // it, so at 2 the picture repeats twice as often and keeps its size.
    objectScale = GetTransform().GetWorldScale().x;
    if (m_Material)
        m_Material->SetFloat("_ObjectScale", objectScale);
}

void SetMaxShaderLOD::EachFrame()
{
    Shader::maximumDetail = maxLOD;
}

#include "vfx/look/MaterialFeeders.described.h"
