/*
 * Loads the globe's prefab for a region and keeps one instance of it, with the asset and its path
 * remembered between calls.
 */
#include "flow/menus/EarthSphere.h"

#include "content/AssetManager.h"
#include "core/StringHelper.h"

namespace
{

Global<std::shared_ptr<AssetRef>> assetRefEarthSphere;
Global<std::string> earthSpherePath; ///< of that asset
Global<Ref<SceneObject>> goEarthSphere;

} // namespace

Task<Ref<SceneObject>> EarthSphere::LoadAndCreateEarthSphere(std::string root)
{
    const std::string path = StringHelper::ToLower("assets/content/" + root + "/interface/earthsphere/prefabs/pf_earthsphere.prefab");
    // The same path again reuses the asset, loaded or still loading.
    if (path != *earthSpherePath) {
        ReleaseEarthSphere();
        earthSpherePath = path;
        assetRefEarthSphere = AssetManager::LoadAsset(path, true);
    }
    const std::shared_ptr<AssetRef> asset = *assetRefEarthSphere;
    if (!asset->Loaded())
        co_await asset;
    // During the wait somebody may have released the asset or asked for another region. The local
    // pointer then differs, and this request gives up.
    if (asset != *assetRefEarthSphere)
        co_return nullptr;
    const auto* original = asset->GetAsset<SceneObject>();
    if (!original) {
        ReleaseEarthSphere(); // The next one who asks tries again.
        co_return nullptr;
    }
    // Asking twice for one region also gives a new globe, and the earlier one is destroyed.
    World::Destroy(*goEarthSphere);
    goEarthSphere = &World::Instantiate(*original);
    co_return *goEarthSphere;
}

void EarthSphere::ReleaseEarthSphere()
{
    World::Destroy(*goEarthSphere);
    earthSpherePath->clear();
    AssetManager::UnloadAsset(std::exchange(*assetRefEarthSphere, nullptr));
}
