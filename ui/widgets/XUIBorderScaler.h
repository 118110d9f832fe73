// XUIBorderScaler.h: remembers how wide the borders of a card's template are, while the card scales them.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class XUIBorderScaler final : public Component
{
    REFLECTED_OBJECT(XUIBorderScaler)

public:
    RectOffset defaultBorderRarity;
    RectOffset defaultBorderEdge;
    bool initialised = false; ///< whether the card has filled it
};
