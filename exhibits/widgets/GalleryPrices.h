// GalleryPrices.h: the page of the gallery with purchase buttons.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class UITextBlock;
class XUIPurchaseButton;
class XUIPurchaseButtonGlow;

class GalleryPagePrices final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPagePrices)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIPurchaseButton>> buttonsPrice;
    std::vector<Ref<UITextBlock>> textBlocksHeading; ///< of each
    std::vector<Ref<XUIPurchaseButtonGlow>> glows;
};
