// XUIPanelDayReward.h: a day of a calendar, with the card that it brings.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"

class DailyCalendar;
class UIControl;
class UIImage;
class UITextBlock;
class XUIMiniCard;

class XUIPanelDayReward final : public Widget
{
    REFLECTED_OBJECT(XUIPanelDayReward)

public:
    /// It's hidden if there is no such day. A card that nobody has seen yet lies face down until Turn. Where the player can choose the
    /// reward, touches call back; others show the card.
    void Populate(const DailyCalendar& calendar, std::int64_t day, bool hidesNew, const Callback<void(UIControl&)>& onChoose);
    /// The card, if it lies face down, is turned over.
    void Turn();
    /// In full size.
    void ShowCard() const;
    void CleanUp();

    Ref<XUIMiniCard> card;
    Ref<UIImage> uiImageCollected;
    Ref<UITextBlock> uiTextBlockLabel;
    Ref<UITextBlock> uiTextBlockState;
    Ref<UIElement> uiElementOpen; ///< around the day that comes next

    void EachFrame() override;

private:
    void ShowFace();
    void ShowState(const DailyCalendar& calendar, std::int64_t day) const;

    std::string reward;
    Callback<void(UIControl&)> onChooseReward; ///< null if he can't choose it
    bool isOpen = false;                       ///< it's the next to collect, and seen
    bool isFaceDown = false;                   ///< and will be turned
    float angle = 0;                           ///< degrees that are left to turn
};
