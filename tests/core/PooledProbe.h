// PooledProbe.h: a component for tests that writes down what its pool tells it.
#pragma once

#include "core/ObjectPool.h"

class PooledProbe : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(PooledProbe)

public:
    void WhenEnabled() override { Call(*whenEnabled); }
    void WhenDisabled() override { Call(*whenDisabled); }
    void PoolObject_Warmup() override { *log += "warm "; }
    void PoolObject_Start() override
    {
        *log += GetSceneObject().IsActive() ? "start " : "start inactive ";
        if (*throwing)
            throw std::runtime_error("no");
    }
    void PoolObject_OnDestroy() override { *log += GetSceneObject().IsActive() ? "end active " : "end "; }

    static inline Global<std::string> log;
    static inline Global<bool> throwing = false;
    static inline Global<Callback<void()>> whenEnabled;
    static inline Global<Callback<void()>> whenDisabled;

private:
    static void Call(const Callback<void()>& callback)
    {
        if (callback)
            callback();
    }
};
