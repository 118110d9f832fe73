// XUIPanelShopFoldout_VIP.h: the shop's page for who wants to be a VIP.
#pragma once

#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIPanelPurchaseCommodityVIPInfo;

class XUIPanelShopFoldout_VIP final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(XUIPanelShopFoldout_VIP)

public:
    Task<> PopulateAsync() override;
    void OnGainFocus() override;
    void OnLoseFocus() override;
    void Shutdown() override;

    Ref<XUIPanelPurchaseCommodityVIPInfo> vipInfoUI;

private:
    bool isPopulated = false;
    double shownSince = 0; ///< in unscaled time
};
