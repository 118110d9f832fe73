// PrefabFactory.h: makes game assets of a single object template.
#pragma once

#include "content/game/AssetFactoryBase.h"
#include "engine/Component.h"

class PrefabFactory final : public AssetFactoryBase
{
public:
    explicit PrefabFactory(const std::string& assetPath);

    void BlockingUnload() override;
    int LoadedRefs() const override;
    IGameAssetInstance* Instantiate() override;
    IGameAssetInstance* InstantiateDisabled() override;
    SceneObject* Prefab() const override;
    void ApplyMaterialColours(IGameAssetInstance& /*instance*/, const std::string& /*colourSet*/) override {}
    PoolObject* WarmUpPool() override { return nullptr; }
    bool AssetExists() const override;
    void Release() override {}

private:
    Task<> LoadAssets() override;
    Task<> UnloadAssets() override;

    const std::string assetPath;
    std::shared_ptr<AssetRef> prefabAsset; ///< null until it is first loaded
    int references = 0;                    ///< this factory's; others may use the asset, too
};

/// On the root of each copy, also of what other factories make of several templates.
class PrefabInstance : public Component, public IGameAssetInstance
{
    REFLECTED_OBJECT(PrefabInstance)

public:
    void Show(bool state) override;
    void SetSkinBounds(const Bounds& bounds) override;
    void SetSkinUpdateOffscreen(bool update) override;
    Animator* GetAnimator() const override { return nullptr; }
    SceneObject& GetRoot() const override { return GetSceneObject(); }
    const std::vector<Ref<Renderer>>& Renderers() override;
    const std::vector<Ref<Material>>& Materials() override;
    void SetShadowCastReceive(bool cast, bool receive) override;
    std::string PooledInstanceName() const override { return {}; }

private:
    std::vector<Ref<Renderer>> myRenderers; ///< empty until somebody asks
};

/// A mark for the tools that write scenes.
class PrefabSceneAutoSave final : public Component
{
    REFLECTED_OBJECT(PrefabSceneAutoSave)
};
