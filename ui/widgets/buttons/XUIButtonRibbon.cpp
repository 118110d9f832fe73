/*
 * Each frame turns the selected id into highlight flags on the items, moves their animation on by
 * one shared step and copies the resulting star widths into the grid's columns. SelectButton only
 * stores the id, so its effect shows with the next EachFrame.
 */
#include "ui/widgets/buttons/XUIButtonRibbon.h"

#include "engine/Time.h"
#include "ui/framework/panels/UIGrid.h"

void XUIButtonRibbon::AddButton(int buttonID, XUIButtonRibbonItem& uiButton, Callback<void(int buttonID)> onClick)
{
    uiButton.SetClickDelegate(buttonID, std::move(onClick));
    uiButton.HighlightButton(false);
    uiButton.InstallEventHandlers();
    slots.push_back({buttonID, &uiButton});
}

void XUIButtonRibbon::EachFrame()
{
    for (const Slot& slot : slots)
        slot.item->HighlightButton(slot.buttonID == buttonIDToHighlight);
    if (std::ranges::find(slots, buttonIDToHighlight, &Slot::buttonID) == slots.end())
        return;
    // The first selection that matches a button gets a step of 1 and is there at once. Later ones
    // get their share of the duration: 0.025 s of 0.125 s is 0.2 a frame.
    const bool isAnimated = std::exchange(hasSelection, true) && animDuration > 0;
    const float step = isAnimated ? Time::delta / animDuration : 1;

    bool isChanged = false;
    for (const Slot& slot : slots)
        isChanged |= slot.item->UpdateAnimation(step);
    if (!isChanged)
        return;
    auto& grid = GetSceneObject().RequireComponent<UIGrid>();
    std::vector<UIGridColumn> columns = grid.GetColumnDefinitions();
    for (std::size_t i = 0; i < std::min(columns.size(), slots.size()); ++i)
        columns[i].width = {UIGridUnitType::Star, slots[i].item->GetButtonStarWidth()};
    grid.SetColumnDefinitions(columns);
}

#include "ui/widgets/buttons/XUIButtonRibbon.described.h"
