// CardMaterialManager.h: the pictures and models of cards and maps, some of which stay loaded when nobody shows them any more.
//
//     picture = CardMaterialManager::Instance()->LoadAsset("cards/Rifle.json", CardMaterialManager::CardGFXType::Small);
//     co_await picture;
//     if (auto* material = picture->GetAsset<Material>()) ...
//     ...
//     picture = nullptr;
//
// Who only wants to see one on the screen has an XUIImageLoader.
#pragma once

#include "content/AssetRef.h"
#include "core/Singletons.h"
#include "engine/Map.h"

class CardMaterialManager final : public MonoSingletonAuto<CardMaterialManager>
{
    REFLECTED_OBJECT(CardMaterialManager)

public:
    /// Of each kind only so many are loaded at a time. Small pictures and those of the HUD share their places.
    enum class CardGFXType { Large, Small, HUD, MapIcon, BuildingBanner, BuildingThumbnail, MapModel, CharHead, SpinForCashUI };

    /// Materials, bare textures, models. The asset is there as long as anybody has a copy of this, so nobody calls UnloadAsset.
    /// Null, with an error in the log, if no pack has it; null, too, if all places of its kind are in use.
    std::shared_ptr<AssetRef> LoadAsset(const std::string& path, CardGFXType type);
    /// For who will want it soon. False if he would get null.
    bool PreLoadAsset(const std::string& path, CardGFXType type) { return LoadAsset(path, type) != nullptr; }
    bool AreAssetsLoading() const;
    /// Of all that nobody has.
    void UnloadAllAssets();

    bool asyncLoad = false; ///< beside the frames, if the server allows that

    void WhenDestroyed() override;

private:
    struct Place {
        std::shared_ptr<AssetRef> asset;
        CardGFXType type;
        std::weak_ptr<const void> users;
        std::uint64_t released = 0; ///< the higher, the later
    };

    /// Gives the asset of the longest unused place back, if there is no free one. False if all are in use.
    bool MakeRoom(CardGFXType type);

    Map<std::string, std::shared_ptr<Place>> places; ///< by path in lower case
    std::uint64_t releaseCount = 0;
};
