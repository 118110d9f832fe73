// GameAsset.h: what the game's models have in common, whether they come from one template or are put together of many parts.
//
//     const auto factory = GameAssetManager::Instance()->GetAssetFactory("PF:templates/Balloon.json", context);
//     co_await factory->Load();
//     if (IGameAssetInstance* balloon = factory->Instantiate())
//         balloon->Show(true);
//     ...
//     factory->Unload(); // Once for each Load.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Ref.h"

class Animator;
class AssetRef;
struct Bounds;
class Component;
class Material;
class PoolObject;
class Renderer;
class SceneObject;
class ZubYieldInstruction;

/// A copy that a factory has made: a component of its root.
class IGameAssetInstance
{
public:
    virtual ~IGameAssetInstance() = default;

    virtual void Show(bool state) = 0;
    /// For all skins below it: see SkinnedMeshRenderer.
    virtual void SetSkinBounds(const Bounds& bounds) = 0;
    virtual void SetSkinUpdateOffscreen(bool update) = 0;
    /// Null if it has none.
    virtual Animator* GetAnimator() const = 0;
    virtual SceneObject& GetRoot() const = 0;
    /// All below it, inactive ones included.
    virtual const std::vector<Ref<Renderer>>& Renderers() = 0;
    /// Those that are its own.
    virtual const std::vector<Ref<Material>>& Materials() = 0;
    virtual void SetShadowCastReceive(bool cast, bool receive) = 0;
    /// Empty if it belongs to no pool.
    virtual std::string PooledInstanceName() const = 0;
};

/// Loads, copies and unloads one model. All who name the same key in the same context share the factory.
class IGameAssetFactory
{
public:
    virtual ~IGameAssetFactory() = default;

    /// Each takes a reference, which Unload gives back. They take effect in the order of the calls: who unloads during a load ends that
    /// only when it is done. The handles wait until all that was asked for has ended.
    virtual std::shared_ptr<ZubYieldInstruction> Load() = 0;
    virtual std::shared_ptr<ZubYieldInstruction> Unload() = 0;
    /// Within the call. Throws std::logic_error if the kind of factory can't.
    virtual void BlockingUnload() = 0;
    /// References of loads that have ended.
    virtual int LoadedRefs() const = 0;

    /// Null while it isn't loaded, or if that has failed.
    virtual IGameAssetInstance* Instantiate() = 0;
    /// The copy's object is inactive.
    virtual IGameAssetInstance* InstantiateDisabled() = 0;
    virtual SceneObject* Prefab() const = 0;
    virtual void ApplyMaterialColours(IGameAssetInstance& instance, const std::string& colourSet) = 0;
    /// Null if it has no pool.
    virtual PoolObject* WarmUpPool() = 0;

    /// Whether the bound packs have it.
    virtual bool AssetExists() const = 0;
    /// Frees what it keeps beside its references.
    virtual void Release() = 0;
};

namespace Helper
{

/// A copy of the loaded asset under the parent. Null if there is no parent, or no such scene object.
SceneObject* InstanceAsset(const SceneObject* parent, const AssetRef* asset);

} // namespace Helper

namespace ZubComponentExtensions
{

/// The first on the component's object or on an active one below. Null if there is none.
IGameAssetInstance* AssetInstance(const Component& component);

} // namespace ZubComponentExtensions
