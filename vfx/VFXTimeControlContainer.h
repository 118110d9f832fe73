// VFXTimeControlContainer.h: lets the effects of a weapon follow slow motion.
#pragma once

#include <vector>

#include "engine/Ref.h"
#include "engine/graphics/ShaderValues.h"

class LineWave;
class Material;
class ParticleSystem;
class SceneObject;
class TimeModifier;

/// Each weapon and each muzzle flash has one, and updates it in each frame.
class VFXTimeControlContainer
{
public:
    struct TimeStep {
        float timeStep;       ///< of this frame, in seconds
        float timeScalar = 1; ///< how fast effects are, compared with the game
    };
    /// For effects of the player, or of others.
    static TimeStep GetVFXTimeStep(bool isPlayer);

    /// With the effects of all objects below. Materials that move by themselves become their renderer's own.
    void AddChildComponents(const SceneObject* parentObj);
    /// They keep the speed that they have.
    void RemoveChildComponents(const SceneObject* parentObj);
    /// Forgets all effects, and what time it was.
    void Clear();
    /// Forgets the time alone: the effects are as fast as the game.
    void Initialise();

    void Update(bool isPlayer);
    // As of the last update. Owners count the lives of their effects down by these steps.
    float GetLastTimeScalar() const { return prevTimeScalar; }
    float GetLastTimeStep() const { return prevTimeStep; }

    const std::vector<Ref<ParticleSystem>>& GetAllParticles() const { return allParticles; }

private:
    /// One whose shader moves a picture, so many times in a second.
    struct MovingMaterial {
        Ref<Material> material;
        PropertyId speed;
        float baseSpeed;
    };

    void UpdateComponentTime(bool useUnscaledTime, float simulationSpeed, float timeScalar);

    std::vector<Ref<ParticleSystem>> allParticles;
    std::vector<Ref<TimeModifier>> allTimeModifiers;
    std::vector<Ref<LineWave>> allLineWaves;
    std::vector<MovingMaterial> allMaterials;

    // What all of them were told last. At first nothing, which 0 stands for.
    bool prevUseUnscaledTime = false;
    float prevSimulationSpeed = 0;
    float prevTimeScalar = 0;
    bool hasNewEffects = false; ///< that weren't told yet
    float prevTimeStep = 0;
};
