/*
 * Puts the VIP offer on the screen as a dialog and fills the hooks through which the screen flow
 * and the shop ask for it. Open waits until the dialog is closed. Populate chooses which button
 * closes it and starts the clock, while Populate_Async leaves the contents to vipInfoUI. When the
 * dialog has gone, OnHideComplete turns that panel's purchase flag into the answer and logs it
 * with the time spent.
 */
#include "frontend/store/vip/ModalDialog_PurchaseVIP.h"

#include "analytics/AnalyticsDataManager.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/ScreenSteps.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/rewards/RewardStage.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/store/vip/VIPOffer.h"
#include "frontend/store/vip/XUIPanelPurchaseCommodityVIPInfo.h"
#include "frontend/tutorial/TutorialManager.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/shell/ShopServices.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// The two ways in differ in who waits: the step between screens gets the task of Open and can
// await it, while the shop's hook starts the task and returns at once. The automatic check passes
// false, so the pair of screens has to match by itself.
const HookFiller<> answers[]{
    {ScreenSteps::vipOffer.isDue, [](MenuModes from, MenuModes to) { return ModalDialog_PurchaseVIP::GetAutoShowVIP(from, to, false); }},
    {ScreenSteps::vipOffer.show, [](MenuModes, MenuModes) { return ModalDialog_PurchaseVIP::Open(true); }},
    {ScreenSteps::isFirstVipDue, &VIPOffer::IsFirstDue},
    {ShopServices::isVIPDialogShown, &ModalDialog_PurchaseVIP::IsOpen},
    {ShopServices::openVIPOffer, [] { World::StartTask(ModalDialog_PurchaseVIP::Open(false)); }},
};

} // namespace

Task<> ModalDialog_PurchaseVIP::Open(bool isBetweenModes)
{
    co_await Await<ModalDialog_PurchaseVIP>(&UIPrefabContainer::prefabDialogPurchaseVIP, {isBetweenModes},
                                            {.fader = DialogBasePayload::FaderType::None, .ignoreBackgroundClick = true});
}

bool ModalDialog_PurchaseVIP::GetAutoShowVIP(MenuModes from, MenuModes to, bool forceModeMatches)
{
    // Who wants no lessons wants to be there at once.
    return *TutorialManager::enableTutorial && !IsOpen() && VIPOffer::IsDue(from, to, forceModeMatches);
}

void ModalDialog_PurchaseVIP::WhenBound()
{
    buttonVIPBack->WhenClicked(Bind<&ModalDialog_PurchaseVIP::HideI>(this));
    buttonVIPClose->WhenClicked(Bind<&ModalDialog_PurchaseVIP::HideI>(this));
}

void ModalDialog_PurchaseVIP::Populate()
{
    openedAt = Time::unscaledTime;
    // Just one of the two is active, and both hide the dialog.
    buttonVIPBack->SetActive(!payload.isBetweenModes);
    buttonVIPClose->SetActive(payload.isBetweenModes);
}

Task<> ModalDialog_PurchaseVIP::Populate_Async()
{
    co_await vipInfoUI->Populate();
}

void ModalDialog_PurchaseVIP::OnShowStart()
{
    if (XUIFullScreenCard* card = vipInfoUI->vipReward3DUI->fullScreenCardUI) // It came on the dialog's layer.
        RewardStage::Add(card->GetSceneObject());
    // The reward turns its own cameras on and off.
    HideWorld(DialogCameraHelper::AllBut({Layers::ZubUI_Overlay, Layers::ZubUI_Confirmation, Layers::ZubUI_ConfirmationOverlay,
                                          Layers::PuppetCollision, Layers::Tutorial_Foreground}),
              GetSceneObject().GetComponentsInChildren<Camera>(true));
}

void ModalDialog_PurchaseVIP::OnHideComplete()
{
    // The panel clears its flag each time it is populated, so this tells of this showing alone.
    // The answer is set before the base class finishes the hiding.
    answer = vipInfoUI->IsPurchaseMade();
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance())
        hub->LogStoreInteraction({.context = AnalyticsDataManager::BuildContextInformation(),
                                  .timeSpent = Time::unscaledTime - openedAt,
                                  .outcome = {answer ? "purchase_made" : "no_purchase"},
                                  .storeType = "VIP"});
    ModalDialogPrefabBase::OnHideComplete();
}

#include "frontend/store/vip/ModalDialog_PurchaseVIP.described.h"
