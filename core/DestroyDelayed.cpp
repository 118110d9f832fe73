#include "core/DestroyDelayed.h"

#include "core/ObjectPoolManager.h"
#include "engine/Time.h"

void DestroyDelayed::InitialiseDestroyDelayed(float newDelay)
{
    delay = delayTimer = newDelay;
    initialised = true;
}

void DestroyDelayed::ForceTimeout()
{
    delayTimer = 0;
    if (destroyOnTimeout) {
        ObjectPoolManager::Destroy(&GetSceneObject());
    } else {
        initialised = false; // When it is shown again, the time begins anew.
        GetSceneObject().SetActive(false);
    }
}

/// A pool may keep its events to itself, and so can't be relied on to tell.
void DestroyDelayed::WhenEnabled()
{
    const auto* pooled = GetSceneObject().GetComponent<PoolObject>();
    if (pooled && std::exchange(use, pooled->UseCount()) != pooled->UseCount())
        initialised = false;
}

void DestroyDelayed::EachFrame()
{
    if (!initialised)
        InitialiseDestroyDelayed(delay);
    delayTimer -= Time::delta;
    if (delayTimer <= 0)
        ForceTimeout();
}

#include "core/DestroyDelayed.described.h"
