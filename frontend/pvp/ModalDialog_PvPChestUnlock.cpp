/*
 * Shows the player's PvP chests one at a time and lets him start the unlocking, pay to open a
 * chest at once, shorten the wait with an ad, or collect. Populate takes a snapshot of the chests,
 * and ShowActiveChest and ShowTimes draw the one at index. Clicks pass through Do, which holds one
 * action at a time. When an action has changed something, Refresh takes a new snapshot and looks
 * for the same chest in it. EachFrame does the same once a countdown has run out or the cards
 * version has changed.
 */
#include "frontend/pvp/ModalDialog_PvPChestUnlock.h"

#include "analytics/AnalyticsDataManager.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/store/AdManager.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;
using enum PvPChest::State;
using std::chrono::seconds;

// ---- Coming and going

Task<> ModalDialog_PvPChestUnlock::Present(MetaID chestID)
{
    co_await Await<ModalDialog_PvPChestUnlock>(&UIPrefabContainer::prefabDialogPvPChestUnlock, {.chestID = std::move(chestID)},
                                               {.fader = DialogBasePayload::FaderType::Dark});
}

bool ModalDialog_PvPChestUnlock::IsOpen()
{
    return FindOpen<ModalDialog_PvPChestUnlock>() != nullptr;
}

UIElement* ModalDialog_PvPChestUnlock::GetStartUnlockButton()
{
    // Null while the dialog is closed or the button is inactive. The same button also collects an
    // unlocked chest, so a result alone doesn't tell which of the two a click would do.
    const auto* dialog = FindOpen<ModalDialog_PvPChestUnlock>();
    return dialog && dialog->buttonPositiveAction->GetIsActive() ? dialog->buttonPositiveAction->GetUI() : nullptr;
}

void ModalDialog_PvPChestUnlock::WhenBound()
{
    buttonChestPrevious->WhenClicked(Bind(this, [](ModalDialog_PvPChestUnlock& self) { self.GoToNeighbour(-1); }));
    buttonChestNext->WhenClicked(Bind(this, [](ModalDialog_PvPChestUnlock& self) { self.GoToNeighbour(1); }));
    // The chest and its state are read at the click, so one binding serves whichever chest is
    // shown by then.
    buttonPositiveAction->WhenClicked(Bind(this, [](ModalDialog_PvPChestUnlock& self) {
        if (const PvPChest* chest = self.GetActiveChest())
            self.Do(chest->state == Unlocked ? self.Collect(*chest) : self.StartUnlocking(chest->GetID()));
    }));
    buttonPurchaseAction->onClick = Bind(this, [](ModalDialog_PvPChestUnlock& self) {
        if (const PvPChest* chest = self.GetActiveChest())
            self.Do(self.BuyAndOpen(*chest));
    });
    buttonSkipTime->onClick = Bind(this, [](ModalDialog_PvPChestUnlock& self) { self.Do(self.SkipTime()); });
}

void ModalDialog_PvPChestUnlock::Populate()
{
    chests = PvPChests::GetAll();
    const auto first = std::ranges::find_if(chests, [&](const PvPChest& chest) { return chest.GetID() == payload.chestID; });
    // An unknown ID falls back to the first chest: with 4 chests find_if ends at 4, and 4 % 4 is
    // 0. The max keeps the divisor from being 0 when there are no chests.
    index = static_cast<std::size_t>(first - chests.begin()) % std::max<std::size_t>(chests.size(), 1);
    cardsVersion = ProfileManager::CardsVersion();
    // OnHideComplete has cleaned up the model, so it must be loaded again even for the same card.
    shownModel.clear();
    ShowActiveChest();
}

void ModalDialog_PvPChestUnlock::OnHideComplete()
{
    // The action goes first, so that it can't come back to Refresh after the dialog has closed.
    action.Stop();
    chestModel->CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

// ---- Which chest

bool ModalDialog_PvPChestUnlock::GetIsOtherChestUnlocking() const
{
    const PvPChest* active = GetActiveChest();
    // Compares addresses, so the active chest has to be an element of chests and not a copy.
    return std::ranges::any_of(chests, [&](const PvPChest& chest) { return chest.state == Unlocking && &chest != active; });
}

void ModalDialog_PvPChestUnlock::Refresh()
{
    // The ID must be copied before chests is replaced, as index means nothing in the new list
    // until the chest is found again.
    const MetaID id = index < chests.size() ? chests[index].GetID() : MetaID();
    cardsVersion = ProfileManager::CardsVersion();
    chests = PvPChests::GetAll();
    const auto same = std::ranges::find_if(chests, [&](const PvPChest& chest) { return chest.GetID() == id; });
    const bool isFirstGone = same == chests.end() && index == 0;
    // If the chest is gone, the one before it is shown: index 2 becomes 1. At index 0 there is
    // none before it, and the dialog closes even if others are left. That case is tested above,
    // while index still has its old value.
    index = same != chests.end() ? static_cast<std::size_t>(same - chests.begin()) : std::max<std::size_t>(index, 1) - 1;
    if (isFirstGone || chests.empty())
        HideI();
    else
        ShowActiveChest();
}

void ModalDialog_PvPChestUnlock::GoToNeighbour(int direction)
{
    // Signed, so that a step back from index 0 gives -1 and is refused instead of wrapping round.
    // A running action blocks the step too, because its Refresh takes the chest at index for the
    // one it dealt with.
    const std::ptrdiff_t next = static_cast<std::ptrdiff_t>(index) + direction;
    if (next < 0 || next >= std::ssize(chests) || action.IsRunning())
        return;
    index = static_cast<std::size_t>(next);
    ShowActiveChest();
}

// ---- What it shows

void ModalDialog_PvPChestUnlock::ShowActiveChest()
{
    const PvPChest* chest = GetActiveChest();
    if (!chest)
        return;
    // The model is loaded only when the card differs from the one shown, so a Refresh on the same
    // chest leaves it alone.
    if (std::exchange(shownModel, chest->card->fID) != chest->card->fID)
        chestModel->Populate(shownModel);
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg(fmt::format("TX_DIALOG_PvPChestUnlock_Name_{}", chest->rank)));
    // A locked chest can't start while another one is unlocking. It then offers the purchase in
    // place of the unlock button.
    const bool isBlocked = chest->state == Locked && GetIsOtherChestUnlocking();
    buttonPositiveAction->SetManagedText(chest->state == Unlocked ? "TX_GENERIC_COLLECT" : "TX_DIALOG_PvPChestUnlock_Unlock_ButtonText");
    buttonPositiveAction->SetActive(chest->state == Unlocked || (chest->state == Locked && !isBlocked));
    const auto priceVisibility = chest->state == Unlocking || isBlocked ? Visible : Collapsed;
    buttonPurchaseAction->SetVisibility(priceVisibility);
    uiTextBlockPurchaseButtonHint->SetVisibility(priceVisibility);
    buttonChestPrevious->SetVisibility(index > 0 ? Visible : Hidden);
    buttonChestNext->SetVisibility(index + 1 < chests.size() ? Visible : Hidden);
    buttonSkipTime->Show({.cost = std::string(XUIPurchaseButton::viewAd)});
    // Makes ShowTimes draw at once, even if the new chest has as many seconds left as the previous
    // one.
    shownSecond = -1;
    ShowTimes();
}

void ModalDialog_PvPChestUnlock::ShowTimes()
{
    const PvPChest* chest = GetActiveChest();
    if (!chest)
        return;
    // Rounded up: 4.2 seconds show as 5, and 0 appears only when the time is really over. Called
    // each frame, the rest runs only when this number changes.
    const seconds left = std::chrono::ceil<seconds>(chest->GetTimeLeft());
    if (std::exchange(shownSecond, left.count()) == left.count())
        return;
    if (chest->state == Unlocking) {
        uiTextBlockInfo->SetText(FormatTimeCountdown(left));
        ShowPrice(left, "TX_DIALOG_PvPChestUnlock_Unlocking_ButtonText");
    } else if (chest->state == Locked && GetIsOtherChestUnlocking()) {
        uiTextBlockInfo->SetText(TextManager::Msg("TX_DIALOG_PvPChestUnlock_OtherUnlocking_Prompt"));
        // This chest's own countdown hasn't begun, so the price covers its full unlock time.
        ShowPrice(chest->GetUnlockTime(), "TX_DIALOG_PvPChestUnlock_OtherUnlocking_ButtonText");
    } else {
        uiTextBlockInfo->SetText(chest->state == Locked ? FormatTimeShort(chest->GetUnlockTime()) : "");
    }
    ShowAdOption(*chest);
}

void ModalDialog_PvPChestUnlock::ShowPrice(seconds time, const char* hint)
{
    uiTextBlockPurchaseButtonHint->SetText(TextManager::Msg(hint));
    buttonPurchaseAction->Show({.cost = fmt::format("commodityHard:{}", MetaConstsManager::TimeChestToHard(time))});
}

void ModalDialog_PvPChestUnlock::ShowAdOption(const PvPChest& chest)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The ad is offered only while enough of the wait is left, the reduction is above zero and an
    // ad is available.
    const bool isShown = chest.state == Unlocking && chest.GetTimeLeft() >= seconds(consts.uiPvPChestTimeReduceMinRemaining) &&
                         consts.advertChestTimeReduceB > 0 && AdManager::Instance()->GetHasItem(AdManager::Zone::PvPChestTime);
    buttonSkipTime->SetVisibility(isShown ? Visible : Collapsed);
    uiTextBlockSkipTimeButtonHint->SetVisibility(isShown ? Visible : Collapsed);
    if (isShown)
        uiTextBlockSkipTimeButtonHint->SetText(TextManager::Msg("TX_DIALOG_PvPChestUnlock_SkipTimeValue_V2",
                                                                {{"<VALUE>", FormatTimeShort(seconds(consts.advertChestTimeReduceB))}}));
}

void ModalDialog_PvPChestUnlock::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // While an action runs the snapshot stays as it is; a changed cards version is noticed on the
    // first free frame after it.
    if (action.IsRunning() || IsBusy())
        return;
    const PvPChest* chest = GetActiveChest();
    const bool isReady = chest && chest->state == Unlocking && chest->GetTimeLeft() <= std::chrono::milliseconds(0);
    if (isReady || cardsVersion != ProfileManager::CardsVersion())
        Refresh();
    else
        ShowTimes();
}

// ---- What the player does

void ModalDialog_PvPChestUnlock::Do(Task<> newAction)
{
    if (!action.IsRunning() && !IsBusy())
        action = StartRoutine(std::move(newAction));
}

// Takes the ID by value, as Refresh replaces the chests while this coroutine is still alive.
Task<> ModalDialog_PvPChestUnlock::StartUnlocking(MetaID id)
{
    co_await PvPChests::Unlock(id, false);
    Refresh();
}

Task<> ModalDialog_PvPChestUnlock::BuyAndOpen(PvPChest chest)
{
    // Taken before anything is spent, so that the deltas handed to Open cover this purchase.
    const auto before = PurchasePreCommodities::PrepareForPurchase();
    // Worked out before the server call, while the time still counts. With 90.7 seconds left it is
    // 90; a chest that hasn't started counts its whole unlock time.
    const seconds skipped = chest.state == Unlocking ? std::chrono::floor<seconds>(chest.GetTimeLeft()) : chest.GetUnlockTime();
    const bool isUnlocked =
        chest.state == Unlocking ? co_await PvPChests::FinishUnlocking(chest.GetID()) : co_await PvPChests::Unlock(chest.GetID(), true);
    if (isUnlocked)
        co_await PvPChests::Open(chest, before.GetPurchaseDeltas(), static_cast<std::int32_t>(skipped.count()));
    // Also after a failed purchase, so that the dialog shows the chest's present state.
    Refresh();
}

Task<> ModalDialog_PvPChestUnlock::Collect(PvPChest chest)
{
    co_await PvPChests::Open(chest);
    Refresh();
}

Task<> ModalDialog_PvPChestUnlock::SkipTime()
{
    const auto rewards =
        co_await AdManager::Instance()->Play(AdManager::Zone::PvPChestTime, buttonSkipTime->GetSceneObject().GetComponent<UIElement>());
    // Without rewards nothing has changed, and the countdown simply goes on.
    if (rewards)
        Refresh();
}

#include "frontend/pvp/ModalDialog_PvPChestUnlock.described.h"
