// ControlEventBlock.h: keeps the player from pressing buttons for a while.
#pragma once

#include "ui/framework/root/UIManager.h"

/// While there is one, controls get no clicks, releases and leaves.
class ControlEventBlock
{
public:
    ControlEventBlock() { UIManager::PushBlockControlEvents(); }
    ~ControlEventBlock() { UIManager::PopBlockControlEvents(); }
    ControlEventBlock(const ControlEventBlock&) = delete;
    ControlEventBlock& operator=(const ControlEventBlock&) = delete;
};
