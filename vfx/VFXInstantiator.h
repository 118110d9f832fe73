// VFXInstantiator.h: puts an effect below its object.
#pragma once

#include <string>

#include "engine/Component.h"

class VFXInstantiator final : public Component
{
    REFLECTED_OBJECT(VFXInstantiator)

public:
    std::string vfxPrefabID; ///< see GameResourceHolder::GetReferencedVFXPrefab

    /// It is made once, as soon as there is a template.
    void WhenEnabled() override;

private:
    Ref<SceneObject> prefabInstance;
};
