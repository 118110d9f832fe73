// DestroyDelayed.h: an object that goes by itself after a while.
#pragma once

#include "core/ObjectPool.h"

/// The time runs while the object is active. A pooled object goes back to its pool, and has the whole time again when it is next used.
class DestroyDelayed : public Component
{
    REFLECTED_OBJECT(DestroyDelayed)

public:
    float delay = 0;              ///< in seconds of game time
    bool pooledObject = false;    ///< stored in content; the object's PoolObject decides
    bool destroyOnTimeout = true; ///< otherwise the object is only deactivated

    /// Begins anew with another delay.
    void InitialiseDestroyDelayed(float newDelay);
    void ForceTimeout();
    /// Changes the time left.
    void ForceTime(float time)
    {
        delayTimer = time;
        initialised = true;
    }

    void WhenEnabled() override;
    void EachFrame() override;

private:
    bool initialised = false;
    float delayTimer = 0; ///< seconds left
    int use = 0;          ///< of the pooled object, to which the timer belongs
};
