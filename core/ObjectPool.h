// ObjectPool.h: scene objects that are made and thrown away often wait for their next use instead.
#pragma once

#include "core/SceneManager.h"
#include "engine/Callback.h"

class ObjectPool;

/// The components of a pooled object, at any depth and inactive ones too, learn what happens to it.
class IPoolRecycleable
{
public:
    virtual ~IPoolRecycleable() = default;
    /// Taken before anybody needs it: it stays inactive and is given back at once.
    virtual void PoolObject_Warmup() {}
    /// Handed out: it has its place and, unless it was taken disabled, is active.
    virtual void PoolObject_Start() {}
    /// Given back: it is inactive already.
    virtual void PoolObject_OnDestroy() {}
};

/// On a template it sets the limits of its pool; an instance knows its pool by it.
class PoolObject : public Component
{
    REFLECTED_OBJECT(PoolObject)

public:
    int maxInstances = 16;
    int maxWarmUpInstances = 8;
    bool raisePoolEvents = true; ///< whether components learn that an instance is handed out and given back

    TRANSIENT std::string pooledInstanceName; ///< for reports

    /// Null on a template, and after the pool was released.
    std::shared_ptr<ObjectPool> GetObjectPool() const { return objectPool.lock(); }
    bool IsAvailable() const { return isAvailable; }
    /// Counts the instances of a pool from 0.
    int PoolID() const { return poolID; }
    /// How often it was taken from the pool.
    int UseCount() const { return useCount; }

private:
    friend class ObjectPool;

    void LetGo() override;

    std::weak_ptr<ObjectPool> objectPool;
    bool isAvailable = false;
    int poolID = 0;
    int useCount = 0;
    Vector3 originalScale;
};

/// All instances of one template. Those that somebody destroys leave by themselves, and make room for new ones.
class ObjectPool : public std::enable_shared_from_this<ObjectPool>
{
public:
    /// Throws std::invalid_argument if the template has no PoolObject.
    explicit ObjectPool(const SceneObject& prefab);

    /// Null if all are out, or if its own components end the instance at once. The place counts from where the instance waited, which
    /// usually is the origin of the world; it stays there when it then goes below the parent. Its scale is the template's, below a parent
    /// as well, even if that is just growing.
    SceneObject* Instantiate(Vector3 translation, Quaternion rotation, Transform* parent = nullptr);
    /// As Instantiate, but the caller activates it.
    SceneObject* InstantiateDisabled(Vector3 translation, Quaternion rotation, Transform* parent = nullptr);
    /// Takes the instance back, to wait below the new parent or else in the partition. A second time does nothing. Pooled objects below it
    /// go back to their own pools first, and all tweens end.
    void Destroy(SceneObject& instance, Transform* newParent = nullptr);

    /// Has that many instances wait, if the size allows it.
    void WarmUp(int count);
    /// With those that are out.
    void DestroyInstances();
    /// The instances stay, but no longer belong to a pool.
    void Release();

    const std::string& DebugName() const { return debugName; }
    /// Null once the template is destroyed.
    const SceneObject* PrefabObject() const { return prefabObject; }
    /// In the order of their making.
    std::span<const Ref<PoolObject>> PoolInstances();
    int BusyCount();
    bool IsBusy() { return BusyCount() > 0; }
    /// The most instances there can be. It only grows.
    void SetPoolSize(int size);
    /// Makes the instances in place of copying the template.
    void SetInstantiateDelegate(Callback<SceneObject*()> instantiate) { instantiateDelegate = std::move(instantiate); }

    PartitionID warmUpPartition = PartitionID::WarmUpPool; ///< where instances wait

private:
    friend class PoolObject;

    /// An instance that waits. Those that were destroyed since then are found out when their turn comes.
    struct Idle {
        int poolID;
        Ref<PoolObject> instance;
    };

    /// The oldest one that waits, or a new one.
    PoolObject* Take();
    PoolObject* TakeIdle();
    PoolObject* InstantiateNewObject();
    SceneObject* HandOut(Vector3 translation, Quaternion rotation, Transform* parent, bool active);

    std::vector<Ref<PoolObject>> pooledObjects;
    bool hasGaps = false;   ///< some of them were destroyed
    std::vector<Idle> idle; ///< a heap with the lowest poolID first
    Ref<const SceneObject> prefabObject;
    int poolCapacity;
    bool raisePoolEvents;
    bool hasWarned = false; ///< that all are out
    std::string debugName;
    int numPoolObjects = 0; ///< ever made
    Callback<SceneObject*()> instantiateDelegate;
};
