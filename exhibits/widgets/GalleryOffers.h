// GalleryOffers.h: the page of the gallery with small panels for offers, and with packs as a page of the shop shows them.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class UIStackPanel;
class XUIPanelBlackMarketMini;
class XUIPanelOfferLink;

class GalleryPageOffers final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageOffers)

public:
    Task<> PopulateAsync() override;

    Ref<XUIPanelOfferLink> link;
    Ref<XUIPanelBlackMarketMini> marketsBoth;
    Ref<XUIPanelBlackMarketMini> marketsPrompt;
    Ref<XUIPanelBlackMarketMini> marketsAction;
    Ref<UIStackPanel> tiles;
};
