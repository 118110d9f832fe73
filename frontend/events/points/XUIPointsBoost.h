// XUIPointsBoost.h: for a while, points of an event count more: for an advert, or for diamonds.
#pragma once

#include "engine/Task.h"
#include "ui/framework/lookup/Widget.h"

class UITextBlock;
class XUIPurchaseButton;

class XUIPointsBoost final : public Widget
{
    REFLECTED_OBJECT(XUIPointsBoost)

public:
    void Populate();
    /// Works out the times anew: at least once a second.
    void ShowTimes();

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UITextBlock> uiTextBlockTime; ///< that is left of one
    Ref<XUIPurchaseButton> buttonAdvert;
    Ref<UITextBlock> uiTextBlockAdvertHeading;
    Ref<XUIPurchaseButton> buttonPurchase;
    Ref<UITextBlock> uiTextBlockPurchaseHeading;

protected:
    void WhenBound() override;

private:
    void Get(Task<> task);
    Task<> Watch();
    Task<> Buy();

    TaskHandle running;
};
