// PlayerText.h: what the player has, as the game server says.
#pragma once

#include "engine/Component.h"

/// Writes it into the text block beside it while he is logged in.
class PlayerText : public Component
{
    REFLECTED_OBJECT(PlayerText)

public:
    void EachFrame() override;
};
