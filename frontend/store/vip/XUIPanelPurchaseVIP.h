// XUIPanelPurchaseVIP.h: sells the player a while as a VIP.
#pragma once

#include "player/MetaOffers.h"
#include "ui/framework/lookup/Widget.h"

class XUIPurchaseButton;

/// Dead for who is one already.
class XUIPanelPurchaseVIP final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPurchaseVIP)

public:
    static XUIPanelPurchaseVIP& Create(Transform& parent);
    /// The callback comes when he has bought it.
    void Populate(MetaOffer newOffer, Callback<void()> whenBought);

    Ref<XUIPurchaseButton> buttonPurchase;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void ShowWhetherForSale();
    Task<> Buy();

    MetaOffer offer;
    Callback<void()> onPurchase;
    bool isForSale = false;
    bool isBusy = false;
    std::int64_t vipVersion = -1; ///< for which it shows whether it can be bought
};
