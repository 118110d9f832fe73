// RangeTitle.h: the name of the shooting range.
#pragma once

#include "engine/Component.h"

/// Lets the typer beside it type the name, once the texts of the player's language are there.
class RangeTitle : public Component
{
    REFLECTED_OBJECT(RangeTitle)

public:
    void WhenStarted() override;

private:
    Task<> ShowName();
};
