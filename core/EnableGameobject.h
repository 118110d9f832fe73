// EnableGameobject.h: switches another object on or off.
#pragma once

#include "engine/SceneObject.h"

/// Whenever it becomes enabled. It never undoes that.
class EnableGameobject : public Component
{
    REFLECTED_OBJECT(EnableGameobject)

public:
    KEY("ObjectEnable") Ref<SceneObject> objectEnable;
    bool disable = false; ///< off instead of on

    void WhenEnabled() override
    {
        if (objectEnable)
            objectEnable->SetActive(!disable);
    }
};
