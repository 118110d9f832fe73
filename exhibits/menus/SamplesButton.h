// SamplesButton.h: leads from the map to what the sample has beside the game's own screens.
#pragma once

#include "ui/framework/lookup/Widget.h"

/// Beside an XUIButtonHelper.
class SamplesButton final : public Widget
{
    REFLECTED_OBJECT(SamplesButton)

protected:
    void WhenBound() override;
};
