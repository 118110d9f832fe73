/*
 * Picks one of the player's chests, shows it with a count, a caption and a timer, and lets a tap
 * open it or lead to the unlock dialog. Populate copies the chests and keeps the id of the picked
 * one, by which GetActiveChest finds it again for the other methods. EachFrame moves the timer and
 * populates anew when the cards change or the wait is over, but holds still while an action runs;
 * Act then populates by itself.
 */
#include "frontend/pvp/XUIPvPChestGroup.h"

#include "frontend/pvp/ModalDialog_PvPChestUnlock.h"
#include "player/ProfileManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum PvPChest::State;

void XUIPvPChestGroup::WhenBound()
{
    buttonAction->WhenClicked(Bind<&XUIPvPChestGroup::OnClickAction>(this));
}

// ---- Which one

void XUIPvPChestGroup::Populate(const std::vector<std::int64_t>& newChestSlots)
{
    cardsVersion = ProfileManager::CardsVersion();
    chests = PvPChests::GetAll();
    const auto isNew = [&](const PvPChest& chest) { return std::ranges::count(newChestSlots, chest.GetSlot()) > 0; };
    const auto newOne = std::ranges::find_if(chests, isNew);
    const PvPChest* active = PvPChests::FindFirst(chests);
    // A new chest takes the place of the first choice unless that one can be opened already. If
    // several are new, the one that comes first in the list is taken, whatever the order of the
    // slots passed in.
    if (newOne != chests.end() && active && active->state != Unlocked)
        active = &*newOne;
    // The id is kept instead of a pointer, because the next Populate replaces the contents of the
    // vector.
    activeID = active ? active->GetID() : MetaID();
    ShowActiveChest();
}

const PvPChest* XUIPvPChestGroup::GetActiveChest() const
{
    // A chest in the state Empty counts as none, just like an id that isn't found, so callers need
    // only test for null.
    const auto active = std::ranges::find_if(chests, [&](const PvPChest& chest) { return chest.GetID() == activeID; });
    return active == chests.end() || active->state == Empty ? nullptr : &*active;
}

bool XUIPvPChestGroup::IsInState(PvPChest::State state) const
{
    const PvPChest* chest = GetActiveChest();
    return chest && chest->state == state;
}

UIElement* XUIPvPChestGroup::GetActiveButton() const
{
    return HasChest() ? buttonAction->GetUI() : nullptr;
}

// ---- What it shows

void XUIPvPChestGroup::ShowActiveChest()
{
    constexpr Color valid{1, 1, 1, 1}, invalid{1, 1, 1, 0.25f};

    const PvPChest* chest = GetActiveChest();
    // Without a chest the picture for rank 0 stands in, drawn at a quarter of its opacity.
    const std::string sprite(PvPChest::GetPackSetupForRank(chest ? chest->rank : 0).GetSprite());
    SafeUI::SetSprite(uiImageChest, sprite);
    uiImageChest->SetVertexColour(chest ? valid : invalid);
    const bool isFull = chests.size() >= PvPChests::maxChestSlots;
    uiTextBlockCount->SetText(
        TextManager::Msg(!chest   ? "TX_PVP_League_ChestSlot_Empty"
                         : isFull ? "TX_PVP_League_ChestSlot_Full"
                                  : "TX_PVP_League_ChestSlot_Count",
                         {{"<VALUE>", FormatNumber(std::ssize(chests))}, {"<MAX>", FormatNumber(PvPChests::maxChestSlots)}}));
    buttonAction->SetManagedText(!chest                      ? "TX_PVP_League_ChestSlot_Info"
                                 : chest->state == Unlocked  ? "TX_PVP_League_ChestSlot_Open"
                                 : chest->state == Unlocking ? "TX_PVP_League_ChestSlot_Hurry"
                                                             : "TX_PVP_League_ChestSlot_Unlock");
    // Makes ShowTimer write its text even if this chest has as many seconds left as the one shown
    // before.
    shownSecond = -1;
    ShowTimer();
}

void XUIPvPChestGroup::ShowTimer()
{
    const PvPChest* chest = GetActiveChest();
    // Rounded up, so 1200 ms show as 2 seconds, and 0 isn't reached before the time is really
    // over.
    const std::int64_t second = chest ? std::chrono::ceil<std::chrono::seconds>(chest->GetTimeLeft()).count() : 0;
    // This runs every frame, but the text is made anew only when the second changes.
    if (std::exchange(shownSecond, second) == second)
        return;
    uiTextBlockTimer->SetText(!chest                      ? ""
                              : chest->state == Unlocked  ? TextManager::Msg("TX_PVP_League_ChestSlot_Ready")
                              : chest->state == Unlocking ? FormatTimeCountdown(std::chrono::seconds(second))
                                                          : FormatTimeShort(chest->GetUnlockTime()));
}

void XUIPvPChestGroup::EachFrame()
{
    if (action.IsRunning())
        return;
    const PvPChest* chest = GetActiveChest();
    // The copied chest keeps its state Unlocking after its time is over; Populate has to look the
    // chests up again to learn the new one.
    const bool isReady = chest && chest->state == Unlocking && chest->GetTimeLeft() <= std::chrono::milliseconds(0);
    // A version of -1 means that Populate hasn't run yet, so a card change alone doesn't fill the
    // panel. After a change the shown chest's slot is passed as if it were new, which keeps it on
    // show unless another can be opened. When its own wait is over no slot is passed, and
    // FindFirst decides.
    if (isReady || (cardsVersion != -1 && cardsVersion != ProfileManager::CardsVersion()))
        Populate(chest && !isReady ? std::vector{chest->GetSlot()} : std::vector<std::int64_t>());
    else
        ShowTimer();
}

// ---- What the player does

void XUIPvPChestGroup::OnClickAction()
{
    if (action.IsRunning())
        return;
    if (const PvPChest* chest = GetActiveChest())
        action = StartRoutine(Act(*chest));
    else
        ModalDialog_ToolTip::Show({.uiFocus = buttonAction->GetUI(),
                                   .texts = {TextManager::Msg("TX_PVP_League_EmptyChest_Tooltip")},
                                   .layout = ModalDialog_ToolTip::Layout::OnItem});
}

// The chest is taken by value: a reference into the vector would dangle if Populate ran during the
// wait.
Task<> XUIPvPChestGroup::Act(PvPChest chest)
{
    if (chest.state == Unlocked)
        co_await PvPChests::Open(chest);
    else
        co_await ModalDialog_PvPChestUnlock::Present(chest.GetID());
    // Runs even if the dialog was left without a change, and brings the panel up to date after
    // EachFrame stood still.
    Populate();
}

#include "frontend/pvp/XUIPvPChestGroup.described.h"
