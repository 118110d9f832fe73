// Messager.h: runs the commands that a level's script has tied to an object's messages.
//
//     marker->RequireComponent<Messager>().MessageSend("DEATH");
#pragma once

#include <string_view>

#include "engine/Component.h"

class Messager final : public Component
{
    REFLECTED_OBJECT(Messager)

public:
    /// The case of letters doesn't matter. Commands see the source, or this object if it's null.
    void MessageSend(std::string_view message, SceneObject* source = nullptr);

    TRANSIENT bool messagerConditionMet = false; ///< figures that pause at the object until then go on
};
