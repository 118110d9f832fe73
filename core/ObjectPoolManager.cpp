/*
 * Finds the pool for a template and passes calls on to it. Pools are kept by the template's
 * instance id and made at the first GetPool, whereas an instance that comes back finds its pool
 * through its own PoolObject, without the map. The map's shared pointers keep the pools alive, as
 * instances hold only weak ones. Forgetting a pool therefore cuts its instances off from it.
 */
#include "core/ObjectPoolManager.h"

#include "engine/Map.h"

namespace
{

Global<Map<std::int32_t, std::shared_ptr<ObjectPool>>> objectPools; ///< by the template's instance id

} // namespace

std::shared_ptr<ObjectPool> ObjectPoolManager::GetPool(const SceneObject& prefab)
{
    if (std::shared_ptr<ObjectPool> known = TryGetPool(prefab))
        return known;
    // The pool is made before the map gets an entry, so a template that is refused with an
    // exception leaves no null behind.
    return (*objectPools)[prefab.GetInstanceId()] = std::make_shared<ObjectPool>(prefab);
}

std::shared_ptr<ObjectPool> ObjectPoolManager::TryGetPool(const SceneObject& prefab)
{
    const auto* known = objectPools->TryGet(prefab.GetInstanceId());
    return known ? *known : nullptr;
}

SceneObject* ObjectPoolManager::Instantiate(const SceneObject* prefab, Transform* parent)
{
    if (!prefab)
        return nullptr;
    // These are the template's local values, which the pool applies as local ones before it sets
    // the parent.
    const Transform& place = prefab->GetTransform();
    return Instantiate(prefab, place.GetLocalPosition(), place.GetLocalRotation(), parent);
}

SceneObject* ObjectPoolManager::Instantiate(const SceneObject* prefab, Vector3 translation, Quaternion rotation, Transform* parent)
{
    return prefab ? GetPool(*prefab)->Instantiate(translation, rotation, parent) : nullptr;
}

SceneObject* ObjectPoolManager::InstantiateDisabled(const SceneObject* prefab, Transform* parent)
{
    if (!prefab)
        return nullptr;
    const Transform& place = prefab->GetTransform();
    return InstantiateDisabled(prefab, place.GetLocalPosition(), place.GetLocalRotation(), parent);
}

SceneObject* ObjectPoolManager::InstantiateDisabled(const SceneObject* prefab, Vector3 translation, Quaternion rotation, Transform* parent)
{
    return prefab ? GetPool(*prefab)->InstantiateDisabled(translation, rotation, parent) : nullptr;
}

bool ObjectPoolManager::Destroy(SceneObject* instance, Transform* newParent)
{
    const auto* pooled = instance ? instance->GetComponent<PoolObject>() : nullptr;
    // This pointer keeps the pool alive through the call, even if a component has the manager
    // forget it meanwhile.
    const std::shared_ptr<ObjectPool> pool = pooled ? pooled->GetObjectPool() : nullptr;
    if (pool)
        pool->Destroy(*instance, newParent);
    else
        World::Destroy(instance);
    // Also true if the instance was back already and the pool ignored the call.
    return pool != nullptr;
}

void ObjectPoolManager::EmptyPool(const SceneObject& prefab, bool remove)
{
    if (const std::shared_ptr<ObjectPool> pool = TryGetPool(prefab))
        pool->DestroyInstances();
    // A pool that is kept retains its size and numbering. After a removal, the next GetPool reads
    // the template's settings anew.
    if (remove)
        objectPools->erase(prefab.GetInstanceId());
}

void ObjectPoolManager::ReleaseAllPools()
{
    // The map is emptied before the loop, so a pool that is asked for meanwhile goes into the new
    // map and isn't released.
    for (const auto& [id, pool] : std::exchange(*objectPools, {})) {
        if (!pool->PrefabObject())
            Log::Error("ZOMG Pool Key is NULL! - " + pool->DebugName());
        pool->Release();
    }
}

void ObjectPoolManager::WarmUpPool(const PoolObject& settings)
{
    // The smaller number counts: 8 and 16 give 8, while 20 and 4 give 4. Instances that wait
    // already are included, so a second call adds none to them.
    GetPool(settings.GetSceneObject())->WarmUp(std::min(settings.maxWarmUpInstances, settings.maxInstances));
}

void ObjectPoolManager::WarmUpObjectPools(std::span<PoolObject* const> poolObjects)
{
    // An instance has a PoolObject as well, and without this test it would become the template of
    // another pool.
    for (const PoolObject* settings : poolObjects)
        if (!settings->GetObjectPool())
            WarmUpPool(*settings);
}

#include "core/ObjectPoolManager.described.h"
