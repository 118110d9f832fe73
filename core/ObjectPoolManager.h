// ObjectPoolManager.h: one pool for each template that has a PoolObject.
#pragma once

#include "core/ObjectPool.h"

class ObjectPoolManager : public MonoSingletonAuto<ObjectPoolManager>
{
    REFLECTED_OBJECT(ObjectPoolManager)

public:
    /// Makes the pool if there is none. Throws std::invalid_argument if the template has no PoolObject.
    static std::shared_ptr<ObjectPool> GetPool(const SceneObject& prefab);
    /// Makes none, but returns null.
    static std::shared_ptr<ObjectPool> TryGetPool(const SceneObject& prefab);

    // An instance from the template's pool: null without a template, or if all are out. See ObjectPool. Where no place is given, it is
    // the template's own.
    static SceneObject* Instantiate(const SceneObject* prefab, Transform* parent = nullptr);
    static SceneObject* Instantiate(const SceneObject* prefab, Vector3 translation, Quaternion rotation, Transform* parent = nullptr);
    static SceneObject* InstantiateDisabled(const SceneObject* prefab, Transform* parent = nullptr);
    static SceneObject* InstantiateDisabled(const SceneObject* prefab, Vector3 translation, Quaternion rotation,
                                            Transform* parent = nullptr);

    /// Gives an instance back to its pool, or destroys an object that has none. Tells whether there was a pool.
    static bool Destroy(SceneObject* instance, Transform* newParent = nullptr);

    /// Destroys the pool's instances and, if asked to, forgets the pool.
    static void EmptyPool(const SceneObject& prefab, bool remove);
    /// Forgets all pools. The instances stay, and are destroyed when somebody gives them back.
    static void ReleaseAllPools();

    /// Makes instances ahead of need, as many as the template asks for.
    static void WarmUpPool(const PoolObject& settings);
    /// The instances among them are left out.
    static void WarmUpObjectPools(std::span<PoolObject* const> poolObjects);
};
