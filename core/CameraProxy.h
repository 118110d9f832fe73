// CameraProxy.h: stands in for a camera in a scene.
#pragma once

#include "engine/GlobalState.h"
#include "engine/graphics/Camera.h"

class CameraProxy : public Component
{
    REFLECTED_OBJECT(CameraProxy)

public:
    float fieldOfView = 60; ///< in degrees
    Ref<Camera> editorCamera;

    /// Those that are enabled, in that order.
    static std::span<CameraProxy* const> GlobalActiveList() { return *globalActiveList; }

    void WhenEnabled() override { globalActiveList->push_back(this); }
    void WhenDisabled() override { std::erase(*globalActiveList, this); }

private:
    static inline Global<std::vector<CameraProxy*>> globalActiveList;
};
