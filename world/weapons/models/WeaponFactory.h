// WeaponFactory.h: puts the models of weapons together.
//
//     const auto factory = GameAssetManager::Instance()->GetAssetFactory<WeaponFactory>(WeaponFactory::EncodeAssetKey(weaponID), context);
//     co_await factory->Load();
//     if (IGameAssetInstance* weapon = factory->Instantiate())
//         ...
//     factory->Unload();
#pragma once

#include <string_view>

#include "content/game/AssetFactoryBase.h"

/// Of a pair it makes one weapon at a time. Its template is outside every scene.
class WeaponFactory final : public AssetFactoryBase
{
public:
    static constexpr const char* fallbackModel = "Assets/Content/Base/WEP_Weapon/Prefabs/PF_WEP_RFL_Standard01.prefab";

    // ---- Keys: "WP:" and all that a weapon needs. Parts look as they do at first, whoever has them.

    /// Empty if there is no model: for bare hands or without a card. The second says for whom it is; with the player's own profile id, the
    /// key has the scopes and crosshairs of all levels of his sights: an upgrade may end between loading the weapon and taking it up.
    static std::string EncodeAssetKey(std::string_view weaponFID, std::string_view keyID = {});
    /// As it was last encoded for them. Throws std::out_of_range if it never was.
    static const std::string& GetAssetKey(std::string_view weaponFID, std::string_view keyID = {});

    /// The argument is a key without its prefix.
    explicit WeaponFactory(const std::string& data);

    void BlockingUnload() override;
    int LoadedRefs() const override { return static_cast<int>(loads.size()); }
    IGameAssetInstance* Instantiate() override;
    IGameAssetInstance* InstantiateDisabled() override;
    SceneObject* Prefab() const override { return runtimePrefabRoot; }
    void ApplyMaterialColours(IGameAssetInstance& /*instance*/, const std::string& /*colourSet*/) override {}
    PoolObject* WarmUpPool() override { return nullptr; }
    /// Whether the bound packs have the main model.
    bool AssetExists() const override;
    void Release() override {}

    /// Whether its weapon comes as a pair.
    bool IsDualWield() const { return isDualWield; }
    /// Makes it the first one of a pair. It must be a whole weapon.
    static void ConvertToDualWield(const IGameAssetInstance& weapon);

private:
    using LoadedAssets = std::vector<std::shared_ptr<AssetRef>>;

    Task<> LoadAssets() override;
    Task<> UnloadAssets() override;
    void ComposeWeapon(const LoadedAssets& assets);

    std::string name; ///< of the weapon, and for whom it is
    std::string weaponType;
    std::vector<std::string> models;   ///< paths. The main model comes first.
    std::vector<std::string> overlays; ///< and what else must be there to show it
    bool isDualWield = false;

    std::vector<LoadedAssets> loads; ///< what each of them has taken, models first
    Ref<SceneObject> runtimePrefabRoot;
};
