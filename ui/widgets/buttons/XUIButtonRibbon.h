// XUIButtonRibbon.h: a row of buttons, one of which is highlighted.
#pragma once

#include "ui/widgets/buttons/XUIButtonRibbonItem.h"

/// Stands beside a UIGrid, whose columns the buttons have in the order in which they were added.
class XUIButtonRibbon final : public Widget
{
    REFLECTED_OBJECT(XUIButtonRibbon)

public:
    /// The buttons are there already. Each has an id of its own.
    void AddButton(int buttonID, XUIButtonRibbonItem& uiButton, Callback<void(int buttonID)> onClick);
    /// Goes there within a few frames; the first time, at once. Without a button of that id, the others stay as wide as they are.
    void SelectButton(int buttonID) { buttonIDToHighlight = buttonID; }

    float animDuration = 0.125f; ///< in seconds

    void EachFrame() override;

private:
    struct Slot {
        int buttonID;
        Ref<XUIButtonRibbonItem> item;
    };

    std::vector<Slot> slots;
    int buttonIDToHighlight = -1;
    bool hasSelection = false;
};
