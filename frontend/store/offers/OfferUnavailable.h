// OfferUnavailable.h: tells at the end of a short list of offers that there are no more now.
#pragma once

#include "engine/Component.h"

class UIElement;
class UIStackPanel;

/// It stands in the list itself, and shows as long as that has less than four things.
class OfferUnavailable final : public Component
{
    REFLECTED_OBJECT(OfferUnavailable)

public:
    void WhenStarted() override;
    void EachFrame() override;

private:
    Ref<UIElement> element;
    Ref<UIStackPanel> stackPanel;
};
