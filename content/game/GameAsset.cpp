/*
 * Copies a loaded asset into the scene and finds the instance component of an object, with null
 * where there is nothing.
 */
#include "content/game/GameAsset.h"

#include "content/AssetRef.h"
#include "engine/World.h"

SceneObject* Helper::InstanceAsset(const SceneObject* parent, const AssetRef* asset)
{
    const auto* original = asset ? asset->GetAsset<SceneObject>() : nullptr;
    return parent && original ? &World::Instantiate(*original, &parent->GetTransform()) : nullptr;
}

IGameAssetInstance* ZubComponentExtensions::AssetInstance(const Component& component)
{
    return component.GetSceneObject().GetComponentInChildren<IGameAssetInstance>();
}
