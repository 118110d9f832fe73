// XUIPanelMissionSelectRegionLocked.h: tells what the player has to do before he may enter a region.
#pragma once

#include <string>

#include "ui/framework/lookup/Widget.h"

class UIElement;
class UITextBlock;
class XUIButtonHelper;
class XUIMiniCard;
class XUIPurchaseButton;

class XUIPanelMissionSelectRegionLocked final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMissionSelectRegionLocked)

public:
    /// The index counts from 0.
    void Show(const std::string& regionID, int regionIndex);
    void Hide();

    Ref<UITextBlock> uiTextBlockStory;
    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<XUIButtonHelper> buttonPerks; ///< shows those that can be had from there on, if there are any
    // The region behind the last open one may be for sale, together with a card.
    Ref<UIElement> uiElementPurchase;
    Ref<UITextBlock> uiTextBlockPurchaseTitle;
    Ref<UITextBlock> uiTextBlockPurchaseInfo;
    Ref<UITextBlock> uiTextBlockPurchasePromptPre; ///< these three make one line, with the region in the middle
    Ref<UITextBlock> uiTextBlockPurchaseZone;
    Ref<UITextBlock> uiTextBlockPurchasePromptPost;
    Ref<XUIMiniCard> miniCardPurchaseReward;
    Ref<XUIPurchaseButton> buttonPurchase;

protected:
    void WhenBound() override;

private:
    void ShowPurchase();
    Task<> Purchase();

    int regionIndex = 0;
};
