/*
 * Shares loaded assets by path and keeps a limited number of each kind. LoadAsset finds or makes a
 * Place and hands out a pointer whose last copy, when dropped, marks the Place as released but
 * leaves it loaded. When a kind is full, MakeRoom unloads the one released longest ago.
 * UnloadAllAssets drops whatever has no users.
 */
#include "ui/widgets/pictures/CardMaterialManager.h"

#include "content/AssetManager.h"
#include "core/StringHelper.h"

namespace
{

// In the order of CardGFXType, which is the index. A new kind needs its number here, or at()
// throws in MakeRoom.
constexpr std::array<std::size_t, 9> placesOfTypes{4, 150, 150, 64, 4, 64, 64, 35, 10};

} // namespace

std::shared_ptr<AssetRef> CardMaterialManager::LoadAsset(const std::string& path, CardGFXType type)
{
    if (!AssetManager::AssetExists(path)) {
        Log::Error("[ASSET] - CardMaterialManager asset does not exist : " + path);
        return nullptr;
    }
    if (type == CardGFXType::HUD)
        type = CardGFXType::Small;
    const std::string key = StringHelper::ToLower(path);
    const auto* known = places.TryGet(key);
    if (!known && !MakeRoom(type))
        return nullptr;
    const std::shared_ptr<Place> place = known ? *known : std::make_shared<Place>(AssetManager::LoadAsset(path, asyncLoad), type);
    if (!known) {
        places[key] = place;
    } else if (place->asset->Loaded() && !place->asset->Asset()) { // That has failed, but may work now.
        place->asset->UnloadAsset();
        place->asset = AssetManager::LoadAsset(path, asyncLoad);
    }
    std::shared_ptr<const void> use = place->users.lock();
    if (!use) {
        // Nothing is deleted at the end of use: the function notes the order of release. It holds
        // the Place, which can thus outlive its entry in the map.
        use = std::shared_ptr<const void>(place.get(), [place](const void*) {
            place->users.reset(); // It would keep this function, which keeps the place.
            if (CardMaterialManager* manager = NullableInstance())
                place->released = ++manager->releaseCount;
        });
        place->users = use;
    }
    // Points to the AssetRef but shares ownership with use, so dropping the last copy runs the
    // function above.
    return {use, place->asset.get()};
}

bool CardMaterialManager::MakeRoom(CardGFXType type)
{
    std::size_t count = 0;
    const std::string* longestUnused = nullptr;
    std::uint64_t released = 0;
    for (const auto& [key, place] : places) {
        if (place->type != type)
            continue;
        ++count;
        // One that is still loading can't give way. With releases 5 and 9, the Place with 5 goes.
        if (place->users.expired() && place->asset->Loaded() && (!longestUnused || place->released < released)) {
            longestUnused = &key;
            released = place->released;
        }
    }
    if (count < placesOfTypes.at(std::size_t(type)))
        return true;
    if (!longestUnused)
        return false;
    // Copied, because the pointer leads into the entry that erase removes.
    const std::string key = *longestUnused;
    places.at(key)->asset->UnloadAsset();
    places.erase(key);
    return true;
}

bool CardMaterialManager::AreAssetsLoading() const
{
    return std::ranges::any_of(places, [](const auto& each) { return !each.second->asset->Loaded(); });
}

void CardMaterialManager::UnloadAllAssets()
{
    for (auto each = places.begin(); each != places.end();) {
        if (each->second->users.expired()) {
            AssetManager::UnloadAsset(each->second->asset);
            each = places.erase(each);
        } else {
            ++each;
        }
    }
}

void CardMaterialManager::WhenDestroyed()
{
    for (const auto& [key, place] : places)
        AssetManager::UnloadAsset(place->asset);
}

#include "ui/widgets/pictures/CardMaterialManager.described.h"
