// CharacterSkinFactory.h: puts figures together, of a rig and the parts that their skin names.
//
//     const auto factory = GameAssetManager::Instance()->GetAssetFactory<CharacterSkinFactory>("SK:guardHead1+guardBody", context);
//     co_await factory->Load();
//     if (CharacterSkinInstance* figure = factory->Instantiate(static_cast<int>(Layers::Default), ""))
//         ...
//         CharacterSkinFactory::Destroy(*figure); // It returns to its pool.
//     factory->Unload();
#pragma once

#include "content/game/AssetFactoryBase.h"
#include "engine/Map.h"

class CharacterAvatarRoot;
class CharacterCombiner;
class CharacterSkinInstance;
struct CharacterArchetypeDefinition;
struct CharacterSkinDefinition;
class Material;
class Renderer;
class SkinnedMeshRenderer;

/// The template is a whole figure outside every scene, so that a plain copy is complete.
class CharacterSkinFactory : public AssetFactoryBase
{
public:
    static constexpr std::string_view keyPrefix = "SK:"; ///< of the keys by which GameAssetManager has them

    /// The argument may be several skins with "+" between them.
    explicit CharacterSkinFactory(const std::string& skinID);

    void BlockingUnload() override;
    int LoadedRefs() const override { return loadedRefs; }
    IGameAssetInstance* Instantiate() override;
    /// Null, too, if all figures of the pool are out. The colour set may be empty.
    CharacterSkinInstance* Instantiate(int layer, const std::string& colourSet);
    /// Skins can't do that: null.
    IGameAssetInstance* InstantiateDisabled() override { return nullptr; }
    SceneObject* Prefab() const override { return rootGo; }
    void ApplyMaterialColours(IGameAssetInstance& instance, const std::string& colourSet) override;
    PoolObject* WarmUpPool() override;
    bool AssetExists() const override;
    /// Ends all its figures, also those that are out, and gives back its assets.
    void Release() override;

    static void Destroy(const CharacterSkinInstance& instance);
    /// Whether nobody has a figure of it, and none is on its way.
    bool Unused() const { return !KeepWaiting() && PoolBusyCount() == 0; }
    int PoolBusyCount() const;

    // Null if there is none.
    std::shared_ptr<const CharacterSkinDefinition> SkinDefinition() const;
    std::shared_ptr<const CharacterArchetypeDefinition> ArchetypeDefinition() const;

protected:
    using PartAssets = Map<std::string, std::shared_ptr<AssetRef>>;

    /// The first takes a reference to each asset, which the last unload gives back, or a release.
    Task<> LoadAssets() override;
    Task<> UnloadAssets() override;
    /// By the names of the parts.
    virtual Map<std::string, std::string> GetPartPaths() const;
    virtual CharacterSkinInstance& AddInstance(SceneObject& figure, const CharacterSkinDefinition& skin);
    virtual void DestroySkin();

    static Task<PartAssets> LoadParts(Map<std::string, std::string> paths);
    static void UnloadParts(const PartAssets& parts);
    /// Makes the parts below the figure, and hangs them on its bones.
    void AddParts();
    void DestroyParts();

    const std::string skinDefinitionID;
    Ref<SceneObject> rootGo;                              ///< the template. Null while it isn't loaded, or if there is no rig for it
    PartAssets partAssetsMap;                             ///< templates of parts, and materials, whose keys are "Head|1"
    Map<std::string, Ref<SceneObject>> partGameObjectMap; ///< the parts of the template

private:
    void CreateSkin();
    void CombineMeshes();
    void ReplaceMaterials();
    /// Not those of what the figure holds.
    std::vector<Renderer*> FindPartRenderers() const;
    void MakeOwnMaterials(const std::vector<Renderer*>& renderers);
    void MovePiecesToBones();

    std::shared_ptr<AssetRef> targetRigAsset; ///< null for none
    Ref<CharacterAvatarRoot> avatar;
    std::vector<SkinnedMeshRenderer*> rigRenderers; ///< as long as there is a template
    std::vector<Ref<SceneObject>> movedPieces;      ///< of the parts, which hang on bones
    Ref<CharacterCombiner> combiner;                ///< null for figures whose looks are the same each time
    std::vector<Ref<Material>> instantiatedMaterials;
    int loadedRefs = 0;
};
