/*
 * Shows the VIP panel as a page of the shop, filled once until Shutdown, and logs each visit from
 * gaining the focus to losing it.
 */
#include "frontend/store/vip/XUIPanelShopFoldout_VIP.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/Time.h"
#include "frontend/store/vip/XUIPanelPurchaseCommodityVIPInfo.h"

Task<> XUIPanelShopFoldout_VIP::PopulateAsync()
{
    if (isPopulated)
        co_return;
    co_await vipInfoUI->Populate();
    // Set only when the offers are there. Shutdown clears it, so the next call fills the page
    // anew.
    isPopulated = true;
}

void XUIPanelShopFoldout_VIP::OnGainFocus()
{
    shownSince = Time::unscaledTime;
    // The panel isn't populated again on each visit, so its flag is cleared here; otherwise an
    // earlier purchase would be logged once more.
    vipInfoUI->ForgetPurchase();
}

void XUIPanelShopFoldout_VIP::OnLoseFocus()
{
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance())
        hub->LogStoreInteraction({.context = AnalyticsDataManager::BuildContextInformation(),
                                  .timeSpent = Time::unscaledTime - shownSince,
                                  .outcome = {vipInfoUI->IsPurchaseMade() ? "purchase_made" : "no_purchase"},
                                  .storeType = "VIP"});
}

void XUIPanelShopFoldout_VIP::Shutdown()
{
    isPopulated = false;
    vipInfoUI->CleanUp();
}

#include "frontend/store/vip/XUIPanelShopFoldout_VIP.described.h"
