// DeathTestManager.h: lets figures die without anybody having hit them.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Map.h"
#include "engine/Math.h"

class DeathAnimatorController;
class SkinnedMeshRenderer;

/// Above the figures, which must be there when it starts.
class DeathTestManager final : public Component
{
    REFLECTED_OBJECT(DeathTestManager)

public:
    std::vector<Ref<SceneObject>> vfxObjects; ///< effects to copy, by their names. Of two with the same name the first counts
    std::string testVFXAttach;                ///< what shows at each figure after its death. Empty for nothing
    float testVFXDelay = 0.25f;               ///< in seconds

    void WhenStarted() override;

    /// All die the death of that number in DeathMatrixManager::DeathOverrideTypes. Below 0, each dies its usual one.
    CALLABLE void ActivateDeath(int index);
    /// It is one of vfxObjects, or else one that figures show in the game.
    CALLABLE void ActivateTestVFX();
    CALLABLE void ResetRagdoll();
    /// The angles are in degrees. With a figure's skin, the effect may come out of that. Null if there is no such effect.
    SceneObject* SpawnVFX(std::string_view vfxName, SkinnedMeshRenderer* smr, Vector3 pos, Vector3 rot) const;

private:
    Task<> ShowEffectLater();

    std::vector<Ref<DeathAnimatorController>> deathAnimControllers;
    Map<std::string, Ref<SceneObject>> vfxDictionary;
};
