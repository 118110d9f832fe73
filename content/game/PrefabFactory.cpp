/*
 * Counts its own references to one template asset and makes copies of it while it has any. Load
 * and unload work comes through the queue of the base class, so the two don't overlap. Each copy
 * gets a PrefabInstance on its root, unless the template already has one, and that component acts
 * on the renderers below it.
 */
#include "content/game/PrefabFactory.h"

#include "content/AssetManager.h"
#include "core/Helper.h"
#include "engine/World.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

PrefabFactory::PrefabFactory(const std::string& assetPath) : AssetFactoryBase("PrefabFactory : " + assetPath), assetPath(assetPath) {}

Task<> PrefabFactory::LoadAssets()
{
    prefabAsset = AssetManager::LoadAsset(assetPath, true);
    // Counted before the wait: a load that fails has still taken its reference, and the matching
    // unload gives it back.
    ++references;
    if (!prefabAsset->Loaded())
        co_await prefabAsset;
}

Task<> PrefabFactory::UnloadAssets()
{
    // An unload without a load must not take away a reference that another user of the asset
    // holds.
    if (references > 0) {
        --references;
        prefabAsset->UnloadAsset();
    }
    co_return;
}

void PrefabFactory::BlockingUnload()
{
    throw std::logic_error("A factory of templates can't unload within the call.");
}

int PrefabFactory::LoadedRefs() const
{
    // The count of the asset, which includes other users; Prefab goes by this factory's own.
    return prefabAsset ? prefabAsset->AssetRefCount() : 0;
}

SceneObject* PrefabFactory::Prefab() const
{
    return references > 0 ? prefabAsset->GetAsset<SceneObject>() : nullptr;
}

IGameAssetInstance* PrefabFactory::Instantiate()
{
    const SceneObject* prefab = Prefab();
    return prefab ? &Helper::GetOrAddComponent<PrefabInstance>(World::Instantiate(*prefab)) : nullptr;
}

IGameAssetInstance* PrefabFactory::InstantiateDisabled()
{
    const SceneObject* prefab = Prefab();
    return prefab ? &Helper::GetOrAddComponent<PrefabInstance>(World::InstantiateInactive(*prefab)) : nullptr;
}

bool PrefabFactory::AssetExists() const
{
    return AssetManager::AssetExists(assetPath);
}

void PrefabInstance::Show(bool state)
{
    for (Renderer* renderer : GetSceneObject().GetComponentsInChildren<Renderer>(true))
        renderer->SetEnabled(state);
}

void PrefabInstance::SetSkinBounds(const Bounds& bounds)
{
    for (auto* skin : GetSceneObject().GetComponentsInChildren<SkinnedMeshRenderer>(true))
        skin->localBounds = bounds;
}

void PrefabInstance::SetSkinUpdateOffscreen(bool update)
{
    for (auto* skin : GetSceneObject().GetComponentsInChildren<SkinnedMeshRenderer>(true))
        skin->updateWhenOffscreen = update;
}

const std::vector<Ref<Renderer>>& PrefabInstance::Renderers()
{
    // Searched for once. Renderers added later are missing here, while Show looks for them afresh.
    if (myRenderers.empty()) {
        const auto found = GetSceneObject().GetComponentsInChildren<Renderer>(true);
        myRenderers.assign(found.begin(), found.end());
    }
    return myRenderers;
}

const std::vector<Ref<Material>>& PrefabInstance::Materials()
{
    static const std::vector<Ref<Material>> none;
    return none;
}

void PrefabInstance::SetShadowCastReceive(bool cast, bool receive)
{
    // A renderer may have been destroyed since the list was filled.
    for (const Ref<Renderer>& renderer : Renderers())
        if (renderer) {
            renderer->SetCastShadows(cast);
            renderer->receiveShadows = receive;
        }
}

#include "content/game/PrefabFactory.described.h"
