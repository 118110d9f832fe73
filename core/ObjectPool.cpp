/*
 * Lends out scene objects and takes them back, so that they needn't be made anew. HandOut gets an
 * instance from Take, which prefers one that waits and makes another only below the capacity, then
 * places and activates it; Destroy undoes this and puts it on the heap of idle ones. isAvailable
 * tells on which side an instance is. Activating, deactivating and the pool events run the
 * components' own code, which may destroy the instance or give it back, so the state is checked
 * again after them.
 */
#include "core/ObjectPool.h"

#include "core/Helper.h"
#include "core/ScratchList.h"
#include "engine/ObjectTable.h"
#include "engine/Tween.h"
#include "engine/sound/Sound.h"

namespace
{

bool IsIdle(const Ref<PoolObject>& pooled)
{
    return pooled->IsAvailable();
}

/// What is pooled below would otherwise wait with the instance, and show up in its next use.
void GiveBackWhatIsBelow(const SceneObject& instance)
{
    // They are collected first, because giving one back moves it elsewhere in the hierarchy that
    // is being searched.
    ScratchList<Ref<PoolObject>> below;
    for (PoolObject* pooled : GetComponentsInChildren<PoolObject>(instance, true))
        if (&pooled->GetSceneObject() != &instance && !pooled->IsAvailable() && pooled->GetObjectPool())
            below.emplace_back(pooled);
    // Giving one back also returns what is pooled below it, so a later entry may be available by
    // now, which Destroy ignores, or gone.
    for (const Ref<PoolObject>& pooled : below)
        if (const std::shared_ptr<ObjectPool> pool = pooled ? pooled->GetObjectPool() : nullptr)
            pool->Destroy(pooled->GetSceneObject());
}

// Exceptions end here, one component at a time, so that the others still get the call and the pool
// finishes its own work.
void InvokeInterface(const SceneObject& object, void (IPoolRecycleable::*call)())
{
    for (IPoolRecycleable* component : GetComponentsInChildren<IPoolRecycleable>(object, true)) {
        try {
            (component->*call)();
        } catch (...) {
            Log::Exception(fmt::format("A component of the pooled \"{}\"", object.GetName()));
        }
    }
}

} // namespace

void PoolObject::LetGo()
{
    // Only leaves a mark. PoolInstances removes the empty entry later, so a loop over the list
    // isn't disturbed.
    if (const std::shared_ptr<ObjectPool> pool = GetObjectPool())
        pool->hasGaps = true;
}

ObjectPool::ObjectPool(const SceneObject& prefab) : prefabObject(&prefab), debugName(prefab.GetName())
{
    const auto* settings = prefab.GetComponent<PoolObject>();
    if (!settings)
        throw std::invalid_argument(fmt::format("\"{}\" has no PoolObject and can't be pooled.", debugName));
    // Copied once: later changes to the template's settings don't reach the pool, whose capacity
    // then changes through SetPoolSize.
    poolCapacity = settings->maxInstances;
    raisePoolEvents = settings->raisePoolEvents;
}

SceneObject* ObjectPool::Instantiate(Vector3 translation, Quaternion rotation, Transform* parent)
{
    return HandOut(translation, rotation, parent, true);
}

SceneObject* ObjectPool::InstantiateDisabled(Vector3 translation, Quaternion rotation, Transform* parent)
{
    return HandOut(translation, rotation, parent, false);
}

SceneObject* ObjectPool::HandOut(Vector3 translation, Quaternion rotation, Transform* parent, bool active)
{
    const Ref<PoolObject> pooled = Take();
    if (!pooled) {
        if (!std::exchange(hasWarned, true))
            Log::Warning(fmt::format("[POOL] All {} of \"{}\" are out, so some will be missing.", poolCapacity, debugName));
        return nullptr;
    }
    SceneObject& instance = pooled->GetSceneObject();
    Transform& transform = instance.GetTransform();
    transform.SetLocalPosition(translation);
    transform.SetLocalRotation(rotation);
    if (parent && ObjectTable::IsLiving(*parent))
        transform.SetParent(parent);
    // Comes after SetParent, which would otherwise leave its mark on the local scale.
    transform.SetLocalScale(pooled->originalScale);
    if (active)
        instance.SetActive(true);
    const auto isOut = [&] { return pooled && !pooled->isAvailable; }; // Its components may have ended it, or given it back.
    // Also raised for InstantiateDisabled, while the instance is still inactive.
    if (raisePoolEvents && isOut())
        InvokeInterface(instance, &IPoolRecycleable::PoolObject_Start);
    return isOut() ? &instance : nullptr;
}

PoolObject* ObjectPool::Take()
{
    PoolObject* taken = TakeIdle();
    // PoolInstances drops destroyed instances before it is counted. With a capacity of 16, all out
    // and one of them destroyed, 15 are left and a new one may be made.
    if (!taken && static_cast<int>(PoolInstances().size()) < poolCapacity)
        taken = InstantiateNewObject();
    if (taken) {
        taken->isAvailable = false;
        ++taken->useCount;
    }
    return taken;
}

PoolObject* ObjectPool::TakeIdle()
{
    while (!idle.empty()) {
        // std::greater turns the heap round, so that of 4, 1 and 7 the instance with poolID 1
        // comes first. Destroy must push with the same order.
        std::ranges::pop_heap(idle, std::greater(), &Idle::poolID);
        PoolObject* instance = idle.back().instance;
        idle.pop_back();
        if (instance && !instance->GetSceneObject().IsBeingDestroyed() && !instance->GetSceneObject().IsCondemned())
            return instance;
    }
    return nullptr;
}

PoolObject* ObjectPool::InstantiateNewObject()
{
    // The copy is made inactive, so that it isn't active before HandOut has placed it. Without a
    // delegate, a destroyed template yields nothing.
    SceneObject* made = instantiateDelegate ? instantiateDelegate() : prefabObject ? &World::InstantiateInactive(*prefabObject) : nullptr;
    if (!made)
        return nullptr;
    made->SetName(fmt::format("{}{}", made->GetName(), made->GetInstanceId()));
    // Read before the move to the partition, so that HandOut can restore the scale it was made
    // with.
    const Vector3 scale = made->GetTransform().GetLocalScale();
    Zub::SceneManager::AddToPartition(*made, warmUpPartition);
    auto& pooled = Helper::GetOrAddComponent<PoolObject>(*made);
    // Works only if a std::shared_ptr holds the pool. Otherwise the instance would find no owner
    // and be destroyed instead of waiting.
    pooled.objectPool = weak_from_this();
    // Numbers aren't used twice, even after instances were destroyed, so new ones come last in the
    // heap.
    pooled.poolID = numPoolObjects++;
    pooled.originalScale = scale;
    pooledObjects.emplace_back(&pooled);
    return &pooled;
}

void ObjectPool::Destroy(SceneObject& instance, Transform* newParent)
{
    const Ref<PoolObject> pooled = instance.GetComponent<PoolObject>();
    if (!pooled || pooled->isAvailable)
        return;
    if (const auto owner = pooled->GetObjectPool(); owner.get() != this) // It may also be a copy that somebody made of an instance.
        return owner ? owner->Destroy(instance, newParent) : World::Destroy(&instance);
    GiveBackWhatIsBelow(instance);
    if (pooled)
        instance.SetActive(false);
    if (!pooled || pooled->isAvailable)
        return; // One of its components ended it, or gave it back itself.
    Tween::CancelBelow(instance);
    Sound::LeaveObjects(instance);
    // The instance counts as waiting before its components hear of it. They may then take it out
    // again, and a second Destroy from there does nothing.
    pooled->isAvailable = true;
    idle.push_back({pooled->poolID, pooled});
    std::ranges::push_heap(idle, std::greater(), &Idle::poolID);
    if (raisePoolEvents)
        InvokeInterface(instance, &IPoolRecycleable::PoolObject_OnDestroy);
    if (!pooled || !pooled->isAvailable)
        return; // One of its components destroyed it, or took it out again.
    if (instance.IsBeingDestroyed())
        return; // It ends together with what is above it.
    if (newParent)
        instance.GetTransform().SetParent(newParent);
    else
        Zub::SceneManager::AddToPartition(instance, warmUpPartition);
}

void ObjectPool::WarmUp(int count)
{
    // All are held until the end, as an instance given back at once would be the next one taken.
    // If 5 wait and count is 8, these 5 are used and 3 are made.
    ScratchList<Ref<SceneObject>> taken;
    while (static_cast<int>(taken.size()) < count) {
        const PoolObject* pooled = Take();
        if (!pooled)
            break;
        taken.emplace_back(&pooled->GetSceneObject());
        // Called even if raisePoolEvents is off, unlike the other two events.
        InvokeInterface(pooled->GetSceneObject(), &IPoolRecycleable::PoolObject_Warmup);
    }
    for (const Ref<SceneObject>& instance : taken)
        if (instance)
            Destroy(*instance);
}

void ObjectPool::DestroyInstances()
{
    for (const Ref<PoolObject>& pooled : PoolInstances())
        World::Destroy(&pooled->GetSceneObject());
    // The pool can be used further and has its full capacity again, while poolIDs go on from where
    // they were.
    pooledObjects.clear();
    idle.clear();
}

void ObjectPool::Release()
{
    // Without the link, GetObjectPool returns null, and whoever gives the instance back finds no
    // pool for it.
    for (const Ref<PoolObject>& pooled : PoolInstances())
        pooled->objectPool.reset();
    pooledObjects.clear();
    idle.clear();
}

std::span<const Ref<PoolObject>> ObjectPool::PoolInstances()
{
    // The list is searched only after an instance has gone. The span that is returned holds until
    // the next instance is made or the list is cleared.
    if (std::exchange(hasGaps, false))
        std::erase(pooledObjects, nullptr);
    return pooledObjects;
}

int ObjectPool::BusyCount()
{
    // IsIdle is the projection here: instances for which it gives false are counted.
    return static_cast<int>(std::ranges::count(PoolInstances(), false, IsIdle));
}

void ObjectPool::SetPoolSize(int size)
{
    if (size < poolCapacity)
        Log::Error("[POOL] Can't reduce pool size! " + debugName);
    else
        poolCapacity = size;
}

#include "core/ObjectPool.described.h"
