// XUIPanelPurchaseVIP.h: sells the player a while as a VIP.
#pragma once

#include "player/MetaOffers.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class XUIButtonHelper;
class XUIPurchaseButton;
class XUIPurchaseButtonGlow;

/// Dead and grey for who is one, from then on.
class XUIPanelPurchaseVIP final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPurchaseVIP)

public:
    static XUIPanelPurchaseVIP& Create(Transform& parent);
    /// The callback comes when he has bought it.
    void Populate(MetaOffer newOffer, Callback<void()> whenBought);

    Ref<XUIButtonHelper> buttonPanel; ///< all of it does what the purchase button does
    Ref<XUIPurchaseButton> buttonPurchase;
    Ref<UITextBlock> uiTextBlockSubtext; ///< no offer has a text for it
    MARKED(SafeUIAttribute) Ref<XUIPurchaseButtonGlow> buttonGlow;
    MARKED(SafeUIAttribute) std::vector<Ref<TimelineController>> animationTimelines;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElements; ///< the borders, images and texts that turn grey

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void FollowVIP();
    void DisablePanel();
    Task<> Buy();

    MetaOffer offer;
    Callback<void()> onPurchase;
    bool playerIsVIP = false;
    bool isBusy = false;
    std::int64_t vipVersion = -1; ///< for which it shows whether it can be bought
};
