// GameResourceHolder.h: shaders and effects that the game finds by name, as its first scene lists them.
#pragma once

#include "core/ObjectKeyValuePair.h"
#include "core/Singletons.h"

class Shader;
class ShaderVariantCollection;

struct AssetKeyValuePair {
    REFLECTED(AssetKeyValuePair)

    std::string key;
    Ref<SceneObject> value;
};

/// Of equal keys the last one counts.
class GameResourceHolder final : public MonoSingleton<GameResourceHolder>
{
    REFLECTED_OBJECT(GameResourceHolder)

public:
    std::vector<Ref<Shader>> shaderReferences;
    std::vector<ObjectKeyValuePair> shaderVariantCollections;
    std::vector<AssetKeyValuePair> vfxPrefabReferences;

    /// Null if it isn't listed.
    Shader* GetReferencedShader(std::string_view name) const;
    /// Null if the key stands for something else. Throws std::out_of_range for an unknown key.
    ShaderVariantCollection* GetShaderVariantCollection(std::string_view key) const;
    /// Null if there is none.
    SceneObject* GetReferencedVFXPrefab(std::string_view key) const;
};
