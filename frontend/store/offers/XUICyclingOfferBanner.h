// XUICyclingOfferBanner.h: a banner in which the packs that are for sale now take turns. A touch shows the whole offer.
#pragma once

#include "frontend/store/offers/OfferController.h"
#include "ui/framework/lookup/Widget.h"

class XUICyclingOfferBanner final : public Widget
{
    REFLECTED_OBJECT(XUICyclingOfferBanner)

public:
    // For the screen around it. New layouts can come from then on.
    void Show();
    void Hide();
    /// At once, if there is another one.
    void ShowNext();

    void WhenEnabled() override;
    void EachFrame() override;

private:
    void UpdateVisibility(bool isAllowed);
    void ShowPanelForGacha(std::size_t index);
    Task<> Make(OfferItemData offer);
    void Slide();

    Ref<OfferController> activeOfferController;
    std::string shownPack;           ///< its id, empty for none
    std::size_t shownGachaIndex = 0; ///< among the packs for sale
    float refreshTimer = 0;          ///< seconds of real time until the next one
    float slideTime = 0;             ///< since the present one has come
    bool requestedVisible = true;
    TaskHandle populating;
};
