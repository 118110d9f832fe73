/*
 * Applies the look of a level and connects cameras with their effects. When a mission starts or a
 * controller is enabled, the level's values are set first and those of the first fitting stage on
 * top. Trails are written into a fixed array during a frame, counted off at its end and drawn
 * after the game's camera. The camera events are passed on to the effects beside each camera,
 * which share one borrowed texture.
 */
#include "vfx/look/RenderTargetManager.h"

#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "vfx/EffectServices.h"
#include "vfx/look/PostProcess.h"
#include "vfx/look/RenderSettingsController.h"

namespace
{

const ServiceRegistration<RenderTargetManager> service; // Menus have pictures that move, too.

// This and the two templates below take a whole controller or one of its stages, as both name
// these fields alike.
template<class Settings>
void SetFog(const Settings& settings)
{
    RenderSettings::fog = settings.fog;
    RenderSettings::fogColor = settings.fogColor;
    RenderSettings::fogStart = settings.fogStartDistance;
    RenderSettings::fogEnd = settings.fogEndDistance;
}

template<class Settings>
void SetCamera(const Settings& settings)
{
    Camera* camera = EffectServices::camera(EffectServices::cameraMainGame);
    if (!camera)
        return;
    camera->backgroundColor = settings.fogColor;
    // With 0 the clip distance stays as it is. For a stage that is the level's, since
    // SetRenderSettingsForMission has set the level's before.
    if (settings.cameraFarClip > 0)
        camera->farClip = settings.cameraFarClip;
}

// The light is always the controller's: a stage has values for it but no light of its own.
template<class Settings>
void SetLight(const RenderSettingsController& controller, const Settings& settings)
{
    if (!controller.lightTransform)
        return;
    controller.lightTransform->SetRotation(settings.lightRotation);
    if (Light* light = controller.GetLight()) {
        light->color = settings.lightColor;
        light->intensity = settings.lightIntensity;
    }
}

template<class Effect>
void ForEffect(Camera& camera, void (Effect::*call)(Camera&))
{
    Effect* effect = camera.GetSceneObject().GetComponent<Effect>();
    // An effect that is switched off is skipped, as is a camera without one.
    if (effect && effect->IsActiveAndEnabled())
        (effect->*call)(camera);
}

} // namespace

void RenderTargetManager::OnCreate()
{
    instanceMaterial = &World::CreateAsset<Material>(*Shader::Find("Zub/Particles/Additive"));
    constexpr Vector2 uvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    // Texture coordinates are set just once, because the setters for trails touch only position
    // and colour. They follow the outline of each quad.
    for (std::size_t i = 0; i < corners.size(); ++i)
        corners[i] = {.color = Color::clear, .uv = uvs[i % 4], .uv2 = {1, 0}};
    Camera::beforeCulling->Add(Bind<&RenderTargetManager::BeforeCulling>(this));
    Camera::beforeDrawing->Add(Bind<&RenderTargetManager::BeforeDrawing>(this));
    Camera::afterDrawing->Add(Bind<&RenderTargetManager::AfterDrawing>(this));
}

void RenderTargetManager::WhenDestroyed()
{
    // The events are static and outlast this object, so each handler added in OnCreate has to be
    // taken out again.
    Camera::beforeCulling->Remove(Bind<&RenderTargetManager::BeforeCulling>(this));
    Camera::beforeDrawing->Remove(Bind<&RenderTargetManager::BeforeDrawing>(this));
    Camera::afterDrawing->Remove(Bind<&RenderTargetManager::AfterDrawing>(this));
}

void RenderTargetManager::EachFrame()
{
    static const PropertyId zubUnscaledTime = "zubUnscaledTime";
    const auto time = float(Time::unscaledTime);
    // Unscaled time keeps effects moving where the game's time is slowed or stopped.
    Shader::globals->SetVector(zubUnscaledTime, {time / 20, time, time * 2, time * 3});
}

void RenderTargetManager::OnMissionStart(std::string missionHash, std::string stageHash, bool enableTorch)
{
    // Both hashes must be stored before the settings are applied, because the search for a stage
    // reads them.
    currentMissionHash = std::move(missionHash);
    currentStageHash = std::move(stageHash);
    SetGlobalRenderSettingsForMission();
    SetRenderSettingsForMission();
    SetTorchSettingsForMission(enableTorch);
}

void RenderTargetManager::SetRenderSettingsController(RenderSettingsController* controller)
{
    renderController = controller;
}

void RenderTargetManager::SetGlobalRenderSettingsForMission(const RenderSettingsController* controller)
{
    if (!controller)
        return;
    Shader::globals->SetTexture("zubEnvironmentCube", controller->environmentCubemap);
    Shader::globals->SetTexture("zubWeaponCube", controller->weaponCubemap);
    Shader::SetGlobalKeyword("SHVERTBAKE_ON", controller->vertexBakeSH);
}

void RenderTargetManager::SetRenderSettingsForMission(const RenderSettingsController* controller)
{
    if (!controller)
        return;
    // The level's values are all set again on each call, so nothing of an earlier stage remains
    // where the new one leaves something out.
    SetFog(*controller);
    Shader::globals->SetColor("shClamp", controller->shClamp);
    Shader::globals->SetColor("shadowColor", controller->shadowColor);
    Shader::globals->SetColor("characterAmbient", controller->characterAmbient * 2);
    Shader::globals->SetColor("characterDirectional", controller->characterDirectional * 2);
    SetCamera(*controller);
    SetLight(*controller, *controller);

    const std::string& mission = currentMissionHash;
    const std::string& stage = currentStageHash;
    // Without a mission or a stage the level's own values stay.
    if (mission.empty() || stage.empty())
        return;
    const auto settings = std::ranges::find_if(controller->stages, [&](const RenderSettingsController::EnvironmentSettings& each) {
        // Order decides: an entry with an empty stageHash that stands before one for a certain
        // stage of the same mission hides it.
        return each.missionHash == mission && (each.stageHash.empty() || each.stageHash == stage);
    });
    if (settings == controller->stages.end())
        return;
    SetFog(*settings);
    // Only red is tested, so a colour such as (0, 0.5, 0.5) also counts as not set.
    if (settings->characterAmbient.r != 0)
        Shader::globals->SetColor("characterAmbient", settings->characterAmbient * 2);
    if (settings->characterDirectional.r != 0)
        Shader::globals->SetColor("characterDirectional", settings->characterDirectional * 2);
    SetCamera(*settings);
    SetLight(*controller, *settings);
}

void RenderTargetManager::SetTorchSettingsForMission(bool enableTorch, const RenderSettingsController* controller)
{
    // Sets the light either way, so a mission without torches turns it on again.
    if (Light* light = controller ? controller->GetLight() : nullptr)
        light->SetEnabled(!enableTorch);
}

void RenderTargetManager::RenderSettingsControllerDisabled()
{
    Shader::SetGlobalKeyword("SHVERTBAKE_ON", false);
    for (const char* light : {"shClamp", "shadowColor", "characterAmbient", "characterDirectional"}) // They would light the menus.
        Shader::globals->SetColor(light, Color::clear);
    RenderSettings::fog = false;
}

bool RenderTargetManager::IsScreenLarge()
{
    // The longer side counts, whichever way the screen is held: 2400 x 1080 is large, 1920 x 1080
    // isn't.
    return std::max(Screen::width, Screen::height) > 2000;
}

RenderTexture& RenderTargetManager::GetPostProcessRenderTexture(bool halfSize)
{
    // The old texture goes back before the next is borrowed, so references from an earlier call
    // must not be used any more.
    ReleasePostProcessRenderTexture();
    RenderTexture& texture =
        RenderTexture::Borrow(std::max(Screen::width >> int(halfSize), 1), std::max(Screen::height >> int(halfSize), 1));
    texture.SetName("zubBackBuffer");
    Shader::globals->SetTexture("zubBackBuffer", &texture);
    postProcessRenderTexture = &texture;
    return texture;
}

void RenderTargetManager::ReleasePostProcessRenderTexture()
{
    // The member is cleared along with the giving back, so a second call does nothing.
    if (RenderTexture* texture = std::exchange(postProcessRenderTexture, nullptr))
        texture->GiveBack();
}

void RenderTargetManager::WarmupPostProcess()
{
    RenderTexture& texture = GetPostProcessRenderTexture(IsScreenLarge());
    Material& material = World::CreateAsset<Material>(*Shader::Find("ZUB/PostProcess/DOFBloom"));
    // The number of passes comes from the shader's definition, so a pass that is added there is
    // run here too.
    for (std::size_t pass = 0; pass < material.GetShader()->GetDefinition().passes.size(); ++pass)
        Drawing::Copy(texture, nullptr, material, pass);
    World::Destroy(&material);
    ReleasePostProcessRenderTexture();
}

Vertex* RenderTargetManager::FindCorner(int index)
{
    // Callers count along two edges, but a quad is stored as an outline, so corners 2 and 3 change
    // places. With two trails finished, corner 2 lands at 2 * 4 + 3 = 11. Once 50 are finished
    // there is no place left, and the setters drop what they get.
    constexpr int places[] = {0, 1, 3, 2};
    return numTrails < maximumTrails ? &corners[numTrails * 4 + places[index & 3]] : nullptr;
}

void RenderTargetManager::SetVertexPosition(int index, Vector3 position)
{
    if (Vertex* corner = FindCorner(index))
        corner->position = position;
}

void RenderTargetManager::SetVertexColour(int index, Color colour)
{
    if (Vertex* corner = FindCorner(index))
        corner->color = colour;
}

void RenderTargetManager::SetTrailMaterial(Material* material)
{
    instanceMaterial = material;
}

void RenderTargetManager::UpdateTrailRenderIndex()
{
    // Writing starts again at the first quad, while the count for drawing is kept. NextTrail
    // counts beyond the limit, so 53 trails become 50 here. A second call without new trails in
    // between leaves none to draw.
    numTrailsToRender = std::min(std::exchange(numTrails, 0), maximumTrails);
}

void RenderTargetManager::DrawTrails() const
{
    if (instanceMaterial && numTrailsToRender > 0)
        Drawing::Quads(std::span(corners).first(std::size_t(numTrailsToRender) * 4), *instanceMaterial);
}

void RenderTargetManager::BeforeCulling(Camera& camera)
{
    ForEffect(camera, &PrePostProcess::BeforeCulling);
}

void RenderTargetManager::BeforeDrawing(Camera& camera)
{
    ForEffect(camera, &PrePostProcess::BeforeDrawing);
}

void RenderTargetManager::AfterDrawing(Camera& camera)
{
    // Trails come before the effects, so that they are part of the picture that is processed.
    // Other cameras don't show them.
    if (&camera == EffectServices::camera(EffectServices::cameraMainGame))
        DrawTrails();
    // The first gives the texture back that the second one shows.
    ForEffect(camera, &PostProcess::AfterDrawing);
    ForEffect(camera, &PrePostProcess::AfterDrawing);
}

#include "vfx/look/RenderTargetManager.described.h"
