// UICamera.h: what the camera of a root can do besides showing it.
#pragma once

#include "engine/Component.h"
#include "engine/Map.h"

class UIRoot;

/// Carries whole trees, so that they stay in its view.
class UICamera final : public Component
{
    REFLECTED_OBJECT(UICamera)

public:
    /// What roots move in place of the camera, or null.
    Transform* GetTransformProxy() const { return transformProxy; }

    /// The whole hierarchy that the root is part of comes along.
    void AttachUIRoot(UIRoot& root);
    void DetatchUIRoot(UIRoot& root);

    void EachFrameLate() override;

protected:
    Ref<Transform> transformProxy;

private:
    struct Carried {
        Ref<UIRoot> root;
        Ref<Transform> top;
    };

    std::vector<Carried>::iterator Find(const UIRoot& root);
    static void Place(UIRoot& root);

    std::vector<Carried> attached;
};
