// UICanvas.h: a panel whose children stand where their offsets say.
#pragma once

#include "ui/framework/panels/UIPanel.h"

/// Each child is as large as it wants to be. The canvas itself asks for no space.
class UICanvas final : public UIPanel
{
    REFLECTED_OBJECT(UICanvas)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;
};
