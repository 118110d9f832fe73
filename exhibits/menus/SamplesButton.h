// SamplesButton.h: "./play --scene Samples" shows the menus, with a button on the map that leads to what the sample has beside the game's
// own screens.
#pragma once

#include "engine/Component.h"
#include "ui/framework/lookup/Widget.h"

/// Stands in that scene, after which the menus come all the same.
class SamplesMenus final : public Component
{
    REFLECTED_OBJECT(SamplesMenus)

public:
    void WhenStarted() override;
};

/// Beside an XUIButtonHelper.
class SamplesButton final : public Widget
{
    REFLECTED_OBJECT(SamplesButton)

protected:
    void WhenBound() override;
};
