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
    if (destroyOnTimeout)
        ObjectPoolManager::Destroy(&GetSceneObject());
    else
        GetSceneObject().SetActive(false);
}

void DestroyDelayed::WhenStarted()
{
    if (!initialised)
        InitialiseDestroyDelayed(delay);
}

void DestroyDelayed::EachFrame()
{
    delayTimer -= Time::delta;
    if (delayTimer <= 0)
        ForceTimeout();
}

#include "core/DestroyDelayed.described.h"
