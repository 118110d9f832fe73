/*
 * Feeds the shader of figures from two sides. One component writes global values, the light in
 * each frame and the menu flag before a camera draws; the other writes the spot of a hit into the
 * materials it was given. Colours and spots outlast their component unless it clears them, so both
 * do that at their end.
 */
#include "world/characters/FigureShaderControllers.h"

#include "core/Layers.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"

namespace
{

const PropertyId rimColor("_RimColor"), directionalColor("_DirectionalColor"), ambientColor("_AmbientColor"), bloodCenter("_BloodCenter");

void SetDirection(PropertyId property, Vector3 direction)
{
    const Vector3 unit = Normalize(direction);
    Shader::globals->SetVector(property, {unit.x, unit.y, unit.z, 0});
}

} // namespace

void CharacterShaderController::WhenEnabled()
{
    Camera::beforeDrawing->Add(Bind<&CharacterShaderController::BeforeDrawing>(this));
}

void CharacterShaderController::WhenDisabled()
{
    Camera::beforeDrawing->Remove(Bind<&CharacterShaderController::BeforeDrawing>(this));
}

void CharacterShaderController::BeforeDrawing(Camera& camera)
{
    static const PropertyId isMenu("_IsMenu");
    const auto shows = [&](Layers layer) { return (camera.cullingMask >> static_cast<int>(layer) & 1) != 0; };
    // A camera that shows the Default layer as well isn't one of a menu. The value is global, so
    // it is set anew for each camera.
    Shader::globals->SetFloat(isMenu, shows(Layers::ZubUI_Character) && !shows(Layers::Default) ? 1 : 0);
}

void CharacterShaderController::EachFrame()
{
    static const PropertyId rim("_RimDir"), shine("_SpecDir"), shineInMenus("_UISpecDir");
    SetDirection(rim, playerRimDir);
    SetDirection(shine, playerSpecDir);
    SetDirection(shineInMenus, playerUISpecDir);
    Shader::globals->SetColor(rimColor, playerRimColor);
    Shader::globals->SetColor(directionalColor, playerDirectionalColor);
    Shader::globals->SetColor(ambientColor, playerAmbientColor);
}

void CharacterShaderController::WhenDestroyed()
{
    for (const PropertyId color : {rimColor, directionalColor, ambientColor})
        Shader::globals->SetColor(color, Color::clear);
}

void BloodShaderController::SetSkinMaterials(std::vector<Ref<Material>> skinMaterials)
{
    materials = std::move(skinMaterials);
}

void BloodShaderController::ClearSkinMaterials()
{
    // The list is emptied first, so a second call does nothing. A zero vector has the diameter 0,
    // which draws no spot.
    for (const Ref<Material>& material : std::exchange(materials, {}))
        if (material)
            material->SetVector(bloodCenter, {});
}

void BloodShaderController::WhenStarted()
{
    time = 0;
}

void BloodShaderController::PoolObject_OnDestroy()
{
    ClearSkinMaterials(); // Whoever gets them next has no spot.
    time = 0;
}

void BloodShaderController::EachFrame()
{
    if (materials.empty())
        return;
    const Vector3 place = GetTransform().GetPosition();
    // With the default sizes the diameter is 0.5 at first, 0.6 after 0.1 seconds, and 0.65 from
    // 0.15 seconds on.
    for (const Ref<Material>& material : materials)
        if (material)
            material->SetVector(bloodCenter, {place.x, place.y, place.z, startDecalSize + std::min(time, maxDecalSize)});
    time += Time::delta;
}

#include "world/characters/FigureShaderControllers.described.h"
