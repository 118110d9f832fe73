// ControlTrigger.h: what the player is told who presses a control.
#pragma once

struct ControlTrigger {
    bool canStart = false;   ///< what it stands for would begin now
    bool isDisabled = false; ///< the control shows that it can't be used
};
