/*
 * Scales the speed of particles, time modifiers, line waves and moving materials in slow motion.
 * Objects are added and removed with the effects below them. Update works out step and scalar with
 * GetVFXTimeStep, and has UpdateComponentTime pass the speed on only if it changed, or if new
 * effects came while it isn't the usual one. The step itself is just kept, for owners to count
 * with.
 */
#include "vfx/VFXTimeControlContainer.h"

#include "core/Collections.h"
#include "core/ScratchList.h"
#include "engine/Time.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/particles/ParticleSystem.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimeModifier.h"
#include "timeline/TimelineController.h"
#include "vfx/EffectServices.h"
#include "vfx/LineBeams.h"

namespace
{

/// The properties by which shaders move a picture. The visitor is given those that the renderer's material has.
template<class Visitor>
void ForEachSpeed(const Renderer& renderer, Visitor visit)
{
    static const std::array<PropertyId, 2> speeds{"_fps", "_AnimationSpeed"};
    for (const PropertyId speed : speeds)
        if (const Material* material = renderer.GetMaterial(); material && material->HasProperty(speed))
            visit(speed);
}

} // namespace

VFXTimeControlContainer::TimeStep VFXTimeControlContainer::GetVFXTimeStep(bool isPlayer)
{
    // While paused, the step is 0 but the scalar keeps its default of 1, so countdowns by the step
    // stand still and the effects are told the usual speed.
    if (EffectServices::isPaused())
        return {0};
    GameTimeManager& times = *GameTimeManager::Instance();
    // Slowed projectile time goes before the player's own scalar, whoever the effects belong to.
    // Step and scalar come from two contexts here, so don't work one out from the other.
    if (const float scale = times.TimeScale(GameTimeManager::projectileTimeContextID); scale < 1)
        return {times.DeltaTime(GameTimeManager::projectileVFXTimeContextID), scale};
    const float scalar = isPlayer ? GameTimeManager::TimeScalarPlayer() : 1;
    return {Time::delta * scalar, scalar};
}

void VFXTimeControlContainer::AddChildComponents(const SceneObject* parentObj)
{
    if (!parentObj)
        return;
    AddUnique(allParticles, GetComponentsInChildren<ParticleSystem>(*parentObj, true));
    for (TimelineController* timeline : GetComponentsInChildren<TimelineController>(*parentObj, true))
        AddUnique(allTimeModifiers, &timeline->GetTimeModifierComponent());
    AddUnique(allLineWaves, GetComponentsInChildren<LineWave>(*parentObj, true));
    for (Renderer* renderer : GetComponentsInChildren<Renderer>(*parentObj, true)) {
        ForEachSpeed(*renderer, [&](PropertyId speed) {
            // Its own, since a new speed in a shared material would show on other renderers too.
            Material* material = renderer->GetOwnMaterial();
            // An object may be added twice. The first base speed must stay, as the material may
            // hold a scaled one by now: 10 at half speed would be read as 5, and then be scaled
            // again to 2.5.
            const auto isSame = [&](const MovingMaterial& other) { return other.material == material && other.speed == speed; };
            if (std::ranges::none_of(allMaterials, isSame))
                allMaterials.push_back({material, speed, material->GetFloat(speed)});
        });
    }
    hasNewEffects = true;
}

void VFXTimeControlContainer::RemoveChildComponents(const SceneObject* parentObj)
{
    if (!parentObj)
        return;
    for (const ParticleSystem* system : GetComponentsInChildren<ParticleSystem>(*parentObj, true))
        std::erase(allParticles, system);
    for (TimelineController* timeline : GetComponentsInChildren<TimelineController>(*parentObj, true))
        std::erase(allTimeModifiers, &timeline->GetTimeModifierComponent());
    for (const LineWave* wave : GetComponentsInChildren<LineWave>(*parentObj, true))
        std::erase(allLineWaves, wave);
    // A material with both speeds has two entries, and both go at once.
    for (const Renderer* renderer : GetComponentsInChildren<Renderer>(*parentObj, true))
        std::erase_if(allMaterials, [&](const MovingMaterial& moving) { return moving.material == renderer->GetMaterial(); });
}

void VFXTimeControlContainer::Clear()
{
    allParticles.clear();
    allTimeModifiers.clear();
    allLineWaves.clear();
    allMaterials.clear();
    Initialise();
}

void VFXTimeControlContainer::Initialise()
{
    prevUseUnscaledTime = false;
    // With 1 here, an Update at the usual speed finds no change and tells the effects nothing. A
    // new container has 0 instead, so its first Update tells them in any case.
    prevSimulationSpeed = prevTimeScalar = 1;
    prevTimeStep = 0;
}

void VFXTimeControlContainer::Update(bool isPlayer)
{
    auto [timeStep, timeScalar] = GetVFXTimeStep(isPlayer);
    bool useUnscaledTime = false;
    // A scalar of 0 isn't passed on as a speed but counts as the usual one. The step is left alone
    // and may well be 0.
    if (timeScalar == 0)
        timeScalar = 1;
    float simulationSpeed = timeScalar;
    if (timeScalar != 1 && EffectServices::isFinalKillShot()) {
        // Then particles move by exactly this step, however slow the game is.
        useUnscaledTime = true;
        // If 0.02 real seconds went by and the step is 0.005, the speed is 0.25, and 0.02 * 0.25
        // is the step again. The check keeps a frame without length from dividing by 0.
        simulationSpeed = Time::unscaledDelta > 0 ? timeStep / Time::unscaledDelta : 1;
    }
    const bool isChanged = useUnscaledTime != prevUseUnscaledTime || simulationSpeed != prevSimulationSpeed || timeScalar != prevTimeScalar;
    // At the usual speed, new effects run as their authors want them.
    if (isChanged || (hasNewEffects && timeScalar != 1))
        UpdateComponentTime(useUnscaledTime, simulationSpeed, timeScalar);
    hasNewEffects = false;
    prevTimeStep = timeStep;
}

void VFXTimeControlContainer::UpdateComponentTime(bool useUnscaledTime, float simulationSpeed, float timeScalar)
{
    prevUseUnscaledTime = useUnscaledTime;
    prevSimulationSpeed = simulationSpeed;
    prevTimeScalar = timeScalar;
    for (ParticleSystem* system : allParticles) {
        if (system) {
            system->main.useUnscaledTime = useUnscaledTime;
            system->main.simulationSpeed = simulationSpeed;
        }
    }
    for (TimeModifier* modifier : allTimeModifiers)
        if (modifier)
            modifier->SetTimeScale(timeScalar);
    for (LineWave* wave : allLineWaves)
        if (wave)
            wave->timeScalar = timeScalar;
    // Starts from the base speed each time, so changes don't pile up: 10 becomes 5 at half speed,
    // and 10 again at 1.
    for (const MovingMaterial& moving : allMaterials)
        if (moving.material)
            moving.material->SetFloat(moving.speed, moving.baseSpeed * timeScalar);
}
