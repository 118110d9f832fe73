// XUIMiniCardGoldSquare.h: the boost of one of the player's perk slots, as a small square.
#pragma once

#include "player/CardStore.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UITextBlock;

class XUIMiniCardGoldSquare final : public Widget
{
    REFLECTED_OBJECT(XUIMiniCardGoldSquare)

public:
    /// Dark without a card of a boost, or if it isn't enabled. A dialog also tells in per cent what it does, and what the next level would.
    void Populate(const SharedCard& card, bool isEnabled, bool goldDialog) const;

    Ref<UITextBlock> uiTextBlock; ///< the level
    Ref<UITextBlock> uiTextBlockBoost;
    Ref<UITextBlock> uiTextBlockNextBoost;
    Ref<UITextBlock> uiTextBlockMultiLine; ///< in place of all that, while it has no level
};
