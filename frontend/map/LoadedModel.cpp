/*
 * Loads a template, waits for it, and puts a copy under a parent; the resulting object owns both
 * the copy and one use of the asset.
 */
#include "frontend/map/LoadedModel.h"

#include "content/AssetManager.h"
#include "content/AssetRef.h"
#include "core/Helper.h"
#include "engine/World.h"

Task<std::shared_ptr<LoadedModel>> LoadedModel::Load(std::string path, Ref<Transform> parent)
{
    const auto asset = AssetManager::LoadAsset(path, true);
    auto model = std::make_shared<LoadedModel>(asset); // Gives it back if nobody waits any more.
    co_await asset;
    const auto* original = asset->GetAsset<SceneObject>();
    // The parent can be gone after the wait. Returning null drops the model, whose destructor
    // still unloads the asset.
    if (!original || !parent)
        co_return nullptr;
    model->copy = &World::Instantiate(*original, parent);
    co_return model;
}

LoadedModel::~LoadedModel()
{
    // The copy goes before the template it was made from.
    World::Destroy(copy);
    asset->UnloadAsset();
}

const Transform* LoadedModel::FindPlace(std::string_view name) const
{
    const SceneObject* place = copy ? Helper::FindInChildren(copy, name) : nullptr;
    return place ? &place->GetTransform() : nullptr;
}
