// XUIPurchaseButtonGlow.h: what shines around a purchase button, in the colour of what it costs.
#pragma once

#include <string_view>

#include "ui/framework/lookup/Widget.h"

class UIImage;

class XUIPurchaseButtonGlow final : public Widget
{
    REFLECTED_OBJECT(XUIPurchaseButtonGlow)

public:
    /// "commodityHard", or a cost of that.
    void SetGlowType(std::string_view commodity);
    void SetColour(Color colour);

    Color glowCash;
    Color glowHard;
    Color glowOther;
    std::vector<Ref<UIImage>> glowElements;
};
