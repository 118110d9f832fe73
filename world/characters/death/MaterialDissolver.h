// MaterialDissolver.h: lets a figure dissolve, in the way of its death.
//
//     dissolvers.StartDissolve("freeze", Bind<&Death::Remove>(this), 0);
//     dissolvers.OverrideCurveValue(value); // In each frame, from 0 (all there) to 1 (gone).
#pragma once

#include <string_view>
#include <vector>

#include "core/ObjectPool.h"

class Material;

/// On an object that has renderers below it.
class MaterialDissolver final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(MaterialDissolver)

public:
    std::vector<Ref<Material>> dissolveMaterials; ///< empty for all that are below it. A set leaves those alone that name theirs
    TRANSIENT Callback<void()> onDissolveComplete;
    std::string materialVariableName = "_DissolveValue";
    TRANSIENT float overrideCurveValue = -1; ///< the last one that it was given, or -1

    void UpdateMaterialValues(float value);
    void OverrideCurveValue(float value);
    /// Writes the last value again.
    void MaterialDissolverUpdate();
    /// Calls back once, as soon as a value is 1.
    void StartDissolve(Callback<void()> onComplete, float initialValue);
    void HandleDissolveComplete();
    /// Of all deaths' keywords, the materials have this one alone. It may be empty.
    void ActivateDissolverKeyword(std::string_view keyword);
    /// Whole again, and no longer in the way of any death.
    void ResetDissolver();
    /// Takes the materials below the owner, if it has none yet.
    void Initialise(const SceneObject& owner);
    /// Those that are shown now: the figure gets others when it comes back from its pool.
    void TakeMaterials(const SceneObject& owner);

    void PoolObject_OnDestroy() override { ResetDissolver(); }
};

/// All of a figure that dissolves together: what is below its parent.
class MaterialDissolverSetManager final : public Component
{
    REFLECTED_OBJECT(MaterialDissolverSetManager)

public:
    TRANSIENT std::vector<Ref<MaterialDissolver>> materialDissolvers; ///< empty until the first use

    void Initialise();
    /// The death goes by its name in DeathMatrixManager::DeathOverrideTypes; nothing is dissolved for an empty one. Each dissolver calls
    /// back.
    void StartDissolve(std::string_view dissolverID, const Callback<void()>& onComplete, float initialValue);
    void OverrideCurveValue(float value);
    void ResetDissolvers();
};
