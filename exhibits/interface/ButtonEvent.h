// ButtonEvent.h: buttons that graphs can hear.
#pragma once

#include "engine/Component.h"

class UIControl;

/// Broadcasts an event when the UIButton beside it is pushed.
class ButtonEvent final : public Component
{
    REFLECTED_OBJECT(ButtonEvent)

public:
    std::string event;

    void WhenCreated() override;

private:
    void Broadcast(UIControl& button);
};
