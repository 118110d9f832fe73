// XUIPanelPurchaseCommodityVIPInfo.h: what VIPs get, and the offers that make the player one. A dialog and a page of the shop show it.
#pragma once

#include "player/MetaOffers.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
class XUIPanelPurchaseVIP;
class XUIPanelReward3D;
class XUIPanelVIPFreeGold;
class XUIPanelVIPReward;

class XUIPanelPurchaseCommodityVIPInfo final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPurchaseCommodityVIPInfo)

public:
    /// Shows all as it is now. Ends when the offers are there, too, and remembers that the player has seen them.
    Task<> Populate();
    void CleanUp();
    /// Whether he has bought one since it was populated, or that was forgotten.
    bool IsPurchaseMade() const { return isPurchaseMade; }
    void ForgetPurchase() { isPurchaseMade = false; }

    Ref<XUIPanelReward3D> vipReward3DUI; ///< what he gets at once
    Ref<XUIPanelVIPFreeGold> vipRewardFreeGold;
    std::vector<Ref<XUIPanelVIPReward>> vipRewardPanels;
    Ref<UITextBlock> uiTextBlockVIPInfo; ///< for a VIP also how long he still is one
    // Each is a line with a link in it: "See our <LINK>terms</LINK>."
    Ref<UITextBlock> uiTextBlockVIPInfoTOSPre;
    Ref<XUIButtonHelper> buttonVIPInfoTOS;
    Ref<UITextBlock> uiTextBlockVIPInfoTOSPost;
    Ref<UITextBlock> uiTextBlockVIPInfoPrivacyPre;
    Ref<XUIButtonHelper> buttonVIPInfoPrivacy;
    Ref<UITextBlock> uiTextBlockVIPInfoPrivacyPost;
    Ref<UIElement> uiElementVIPPurchases;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void ShowDescription();
    void ShowBenefits(bool includesGold) const;
    void ShowLinks() const;
    Task<std::vector<MetaOffer>> AddOffers();
    void NotePurchase() { isPurchaseMade = true; }

    std::vector<Ref<XUIPanelPurchaseVIP>> purchaseVIPPanels;
    bool isPurchaseMade = false;
    std::int64_t vipVersion = -1; ///< for which it shows the description
};
