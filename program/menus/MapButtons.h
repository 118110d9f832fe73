// MapButtons.h: what the sample's map has beside the game's own.
#pragma once

#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;

class MapButtons final : public Widget
{
    REFLECTED_OBJECT(MapButtons)

public:
    Ref<XUIButtonHelper> buttonCards;
    Ref<XUIButtonHelper> buttonShop;
    Ref<XUIButtonHelper> buttonRange;
    Ref<XUIButtonHelper> buttonDialogs;

protected:
    void WhenBound() override;
};
