// DeathMatrixManager.h: which death a figure dies, by what it is and what has killed it.
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "core/Singletons.h"
#include "engine/Map.h"
#include "flow/sessions/IGameSession.h"

class AIBrain;
class AnimatorController;
class IDataFileProvider;
class Material;

/// A row: for each thing that kills, the name of the death. That of the first one is the heading, which names these things.
struct DeathMatrixEntry {
    REFLECTED(DeathMatrixEntry)

    std::string enemyType;
    std::string hitModifierSuffix; ///< the row is only for hits with this HitModifierTypes. Empty for all
    std::string deathIndexNormal;
    std::string deathIndexSplash;
    std::string deathIndexFreeze;
    std::string deathIndexPetrify;
    std::string deathIndexOil;
    std::string deathIndexZap;
    std::string deathIndexGravity;

    std::array<std::string_view, 7> Cells() const;
    /// Of the heading: the numbers of all deaths by their names. Throws std::invalid_argument if two have the same name.
    Map<std::string, std::int32_t> ReadDeathTypes() const;
};

class DeathMatrixManager final : public MonoSingletonAuto<DeathMatrixManager>, public IGameSession
{
    REFLECTED_OBJECT(DeathMatrixManager)

public:
    /// The numbers of deaths, as controllers have them. From Splat on, their names in the file are these in small letters.
    enum class DeathOverrideTypes : std::int32_t {
        None = -1,
        Normal = 0,
        Splash = 1,
        Freeze = 2,
        Petrify = 3,
        Oil = 4,
        Zap = 5,
        Gravity = 6,
        Splat = 7,
        Boom = 8,
        Holo = 9,
        Transform = 10,
        Splat_Blue = 100,
        Splat_Green = 101,
        Splat_Pink = 102,
        Splat_Yellow = 103,
        Splat_Purple = 104,
        Splat_Orange = 105,
        Ragdoll = 200,
        Appear = 300
    };
    enum class HitModifierTypes : std::int32_t { NoModifier = 0, explodeDRC = 1, splash = 2, headshot = 3 };

    /// What a later file doesn't say stays as it was.
    void LoadData(IDataFileProvider& provider);

    /// The number of the death. The source is what has killed, such as "splash"; empty for "normal". In a match all dissolve alike.
    int GetDeathMatrixIndex(const AIBrain* ownerBrain, std::string_view deathSource, HitModifierTypes hitModifier) const;
    /// The number of the death, where the enemy's type is known.
    int GetDeathMatrixIndex(std::string_view enemyType, std::string_view deathSource, HitModifierTypes hitModifier) const;

    // ---- How it looks, as the DeathResources say. Deaths go by the names of DeathOverrideTypes, in any case

    /// That of "default" for a type without one. Null if there is neither.
    static AnimatorController* GetAnimatorOverrideController(std::string_view enemyType);
    /// Of the figures' shader. Empty if there is none.
    static std::string GetDeathShaderKeyword(std::string_view deathType);
    /// Those of all deaths.
    static std::vector<std::string> GetDeathShaderKeywords();
    /// Blends, dissolves and shines from now on as the death wants it. Dissolving begins at this value, from 0 to 1.
    static void SetPlayerMaterial(Material& material, std::string_view deathType, float initialDissolveValue);

    void OnMissionEnd(SessionMission& mission) override;
    void OnRoundStart(int round) override;

private:
    void ReadMatrix(const std::string& json);
    /// The death of the same name as the source. Unknown ones count as the first.
    int GetDeathTypeIndex(std::string_view name) const;
    const std::int32_t* Find(std::string_view row, std::string_view deathSource) const;

    Map<std::string, Map<std::string, std::int32_t>> deathMatrix; ///< by the enemy's type, perhaps with "_headshot", and the source
    Map<std::string, std::int32_t> deathTypeToIndex;
    DeathOverrideTypes overrideHitType = DeathOverrideTypes::None; ///< of all figures, unless it is None
};

struct DeathShaderInfo {
    REFLECTED(DeathShaderInfo)

    DeathMatrixManager::DeathOverrideTypes deathID = DeathMatrixManager::DeathOverrideTypes::None;
    Ref<Material> overrideMaterial; ///< null if the figure's own does
    std::string shaderKeyword;
};

/// Stands in a template that the game loads at its start.
class DeathResources final : public MonoSingleton<DeathResources>
{
    REFLECTED_OBJECT(DeathResources)

public:
    std::vector<Ref<AnimatorController>> animators; ///< "DeathVFXAnimator_Guard" is that of the type "guard"
    std::vector<DeathShaderInfo> deathShaderInfo;   ///< one for each death
};
