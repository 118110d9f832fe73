/*
 * Keeps a small panel in step with LootDropManager. DoUpdate compares the number of chests and the
 * time of the next drop with what was last shown, and lays the panel out again only if they
 * differ. Populate forgets that state, blanks the panel and calls DoUpdate at once. A tap runs the
 * handler if there is one, or else opens the shop.
 */
#include "frontend/cards/XUIPanelLootDropMini.h"

#include "engine/World.h"
#include "frontend/cards/LootDropManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/options/XUICountdown.h"

using VisibilityType = UIElement::VisibilityType;

void XUIPanelLootDropMini::WhenBound()
{
    XUIPanelBase::WhenBound();
    notificationWidget->Hide(true);
}

void XUIPanelLootDropMini::OnClick()
{
    using enum LootDropManager::ChestType;

    const LootDropManager& drops = *LootDropManager::Instance();
    if (!drops.GetIsActive())
        return;
    // Called through a local copy, so that the handler can set another one while it runs.
    if (const auto action = onClickDel) {
        action();
        return;
    }
    const auto chests = drops.GetChests();
    // The test for empty must come first, since back() needs at least one element.
    const bool isEpic = !chests.empty() && chests.back() == Epic; // The last one is opened first.
    World::StartTask(ShopServices::openShop(StoreType::Gacha, isEpic ? "gachaSupplyDropE" : "gachaSupplyDrop"));
}

void XUIPanelLootDropMini::Populate()
{
    // Without this, DoUpdate would find nothing changed and leave the panel blank.
    shown.reset();
    notificationWidget->Hide(true);
    countdownAction->Stop();
    LayOut("", false);
    DoUpdate();
}

void XUIPanelLootDropMini::DoUpdate()
{
    const LootDropManager& drops = *LootDropManager::Instance();
    // What is shown isn't recorded here, so a change during a stall is picked up by the first call
    // after it.
    if (!drops.GetIsActive() || drops.GetStallUIRefresh())
        return;
    const State now{.chests = drops.GetChestCount(), .nextDrop = drops.GetTimeOfNextDrop()};
    if (shown == now)
        return;
    shown = now;
    if (now.chests > 0) {
        // The text for the tap goes into the text block on the countdown's own object, so the
        // countdown is stopped first.
        countdownAction->Stop();
        const std::string text = UIPalette::Expand(TextManager::TokenisedMsg("TX_MAINMENU_Panel_SupplyDrop_TapToCollect"));
        countdownAction->GetSceneObject().RequireComponent<UITextBlock>().SetText(text);
        LayOut("", true);
    } else {
        countdownAction->Show({.key = "TX_MAINMENU_Panel_SupplyDrop_NextTime", .icon = "MET_Icon_Clock", .end = now.nextDrop});
        LayOut(UIPalette::Expand(TextManager::Msg("TX_MAINMENU_Panel_SupplyDrop_NextGift")), true);
    }
    notificationWidget->Show(now.chests, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
}

void XUIPanelLootDropMini::LayOut(const std::string& prompt, bool hasAction) const
{
    auto& action = countdownAction->GetSceneObject().RequireComponent<UITextBlock>();
    uiTextBlockPrompt->SetText(prompt);
    uiTextBlockPrompt->SetVisibility(prompt.empty() ? VisibilityType::Collapsed : VisibilityType::Visible);
    // With both, the prompt takes row 0 and the action row 1. One that stands alone starts in row
    // 0 and spans both.
    uiTextBlockPrompt->SetRowSpan(hasAction ? 1 : 2);
    action.SetVisibility(hasAction ? VisibilityType::Visible : VisibilityType::Collapsed);
    action.SetRow(prompt.empty() ? 0 : 1);
    action.SetRowSpan(prompt.empty() ? 2 : 1);
}

#include "frontend/cards/XUIPanelLootDropMini.described.h"
