/*
 * Blurs a small copy of the camera's picture and mixes it back in, for bloom, depth of field, heat
 * or plain blur. PrePostProcess prepares a camera before it draws: it may send the picture to a
 * texture, and switches the shader keywords. PostProcess takes that texture after drawing, shares
 * its settings, and runs the passes for filtering, blurring and mixing. Textures are borrowed
 * along the way, and each has to be given back.
 */
#include "vfx/look/PostProcess.h"

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "vfx/EffectServices.h"
#include "vfx/look/RenderTargetManager.h"

namespace
{

using Type = PostProcess::PostProcessType;

/// Passes of the shader: what of the picture is blurred, and how the blurred one comes back in.
struct Passes {
    std::size_t prefilter;
    std::size_t final;
};

// Passes 0 and 1 aren't named here, as Blur uses them for its two directions. The default serves
// Type::Blur; None and WeaponFieldOfView don't get this far, since AfterDrawing returns before.
Passes GetPasses(Type type)
{
    switch (type) {
    case Type::BloomDOF:
        return {3, 4};
    case Type::Bloom:
        return {5, 6};
    case Type::Thermal:
        return {3, 7};
    default:
        return {8, 9};
    }
}

} // namespace

void PostProcess::WhenCreated()
{
    RenderTargetManager::Create(); // It tells of the camera's steps.
    postProcessMatDOF = &World::CreateAsset<Material>(*Shader::Find("ZUB/PostProcess/DOFBloom"));
}

void PostProcess::WhenDestroyed()
{
    // WhenCreated made this material for this component alone, so it has to go with it.
    World::Destroy(postProcessMatDOF);
}

void PostProcess::AfterDrawing(Camera& camera)
{
    RenderTexture* source = camera.target ? camera.target.Get() : RenderTargetManager::Instance()->GetCurrentTexture();
    if (!source)
        return;
    camera.target = nullptr;
    // No effect is wanted, but the picture is still in its texture and has to be copied out.
    if (postProcessType == Type::None || postProcessType == Type::WeaponFieldOfView)
        return Drawing::Copy(*source, nullptr);
    // Without an object to focus on, the distance set before is used.
    if (focusTransform)
        depthDist = Distance(GetTransform().GetPosition(), focusTransform->GetPosition());
    ShareSettings();

    const Passes passes = GetPasses(postProcessType);
    // Each step halves the size: 1920 becomes 480 at 2. The clamp keeps the shift within what an
    // int allows, and a side never gets smaller than 1.
    const auto shrink = [this](int size) { return std::max(size >> std::clamp(blurDownsample, 0, 30), 1); };
    RenderTexture& small = RenderTexture::Borrow(shrink(source->GetWidth()), shrink(source->GetHeight()), RenderTexture::Content::Colors);
    Drawing::Copy(*source, &small, *postProcessMatDOF, passes.prefilter);
    RenderTexture& blurred = Blur(small);
    postProcessMatDOF->SetTexture("_BlurTex", &blurred);
    Shader::globals->SetVector("_ZUBProjection", {flipProjection ? -1.f : 1.f, 0, 0, 0});
    if (blitToSelf) {
        // A texture can't be read while it is drawn into.
        RenderTexture& result = RenderTexture::Borrow(source->GetWidth(), source->GetHeight(), RenderTexture::Content::Colors);
        Drawing::Copy(*source, &result, *postProcessMatDOF, passes.final);
        Drawing::Copy(result, source);
        result.GiveBack();
    } else {
        Drawing::Copy(*source, nullptr, *postProcessMatDOF, passes.final);
    }
    // This may be the small texture itself or a later one. Blur has given back the others, so this
    // is the last one still borrowed.
    blurred.GiveBack();
}

void PostProcess::ShareSettings() const
{
    ShaderValues& globals = Shader::globals;
    // The globals are shared by all shaders, so they are set again before each use. A plain blur
    // leaves those for bloom as they were.
    if (postProcessType != Type::Blur) {
        globals.SetFloat("_BloomCutoff", bloomCutoff);
        globals.SetFloat("_BloomStrength", bloomStrength);
    }
    if (postProcessType == Type::BloomDOF) {
        globals.SetFloat("depthFar", depthDist);
        globals.SetFloat("apatureDOF", DOFApature);
    }
    if (postProcessType == Type::BloomDOF || postProcessType == Type::Blur)
        globals.SetFloat("_Blur", blurSize);
    if (postProcessType == Type::Blur)
        postProcessMatDOF->SetColor("_TintColor", tintColor);
}

// Takes over the texture it is given: the caller must give back the returned one, not the one
// passed in. With numBlurs at 0, they are the same, and nothing is blurred.
RenderTexture& PostProcess::Blur(RenderTexture& small) const
{
    RenderTexture* blurred = &small;
    for (int i = 1; i <= numBlurs; ++i) {
        // Each round reaches further, and less far in a smaller picture, whose pixels cover more.
        // A blurSize of 4 with blurDownsample at 1 gives 2, 4 and 6.
        const float offset = blurSize * float(i) / std::exp2(float(blurDownsample));
        postProcessMatDOF->SetVector("_Parameter", {offset, -offset, 0, 0});
        for (const std::size_t direction : {0, 1}) {
            RenderTexture& next = RenderTexture::Borrow(small.GetWidth(), small.GetHeight(), RenderTexture::Content::Colors);
            Drawing::Copy(*blurred, &next, *postProcessMatDOF, direction);
            // The old texture goes back only now, after it has been read, so no more than two are
            // held at a time.
            std::exchange(blurred, &next)->GiveBack();
        }
    }
    return *blurred;
}

void PrePostProcess::WhenCreated()
{
    RenderTargetManager::Create();
}

void PrePostProcess::BeforeCulling(Camera& camera)
{
    if (preProcessType != Type::WeaponFieldOfView)
        return;
    if (const std::span<Transform* const> children = GetTransform().GetChildren(); !children.empty()) {
        // The lens fills the view, however far it zooms.
        Transform& lens = *children.front();
        const Vector3 place = lens.GetLocalPosition();
        // At a field of view of 45 degrees the lens is 0.45 away, at 22.5 about 1.09.
        lens.SetLocalPosition({place.x, place.y, 0.45f / std::tan(camera.fieldOfView * DegreesToRadians)});
        lens.SetLocalScale({1, 1, 0.01f});
    }
    camera.target = &RenderTargetManager::Instance()->GetPostProcessRenderTexture(false);
    // This has to come after the lens is placed, which needs the field of view that the camera had
    // until now.
    camera.fieldOfView = EffectServices::scopeFieldOfView();
}

void PrePostProcess::BeforeDrawing(Camera& camera)
{
    if (renderToTexture)
        camera.target = &RenderTargetManager::Instance()->GetPostProcessRenderTexture(RenderTargetManager::IsScreenLarge());
    // Keywords hold for every shader that knows them, so AfterDrawing switches them off again, or
    // the next camera would draw with them too.
    Shader::SetGlobalKeyword("DOF_ON", preProcessType == Type::BloomDOF || preProcessType == Type::Bloom);
    Shader::SetGlobalKeyword("HEAT_ON", preProcessType == Type::Thermal);
}

void PrePostProcess::AfterDrawing(Camera& camera)
{
    // These are the two cases in which BeforeDrawing or BeforeCulling took a texture. The camera
    // must let go of it before it is released.
    if (renderToTexture || preProcessType == Type::WeaponFieldOfView) {
        camera.target = nullptr;
        RenderTargetManager::Instance()->ReleasePostProcessRenderTexture();
    }
    Shader::SetGlobalKeyword("HEAT_ON", false);
    Shader::SetGlobalKeyword("DOF_ON", false);
}

#include "vfx/look/PostProcess.described.h"
