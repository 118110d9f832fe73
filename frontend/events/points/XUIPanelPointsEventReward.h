// XUIPanelPointsEventReward.h: a mark on the track of an event, with its reward and the part of the bar that leads there.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIElement;
class UIGrid;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIMiniCard;
class XUINotifyIcon;

class XUIPanelPointsEventReward final : public Widget
{
    REFLECTED_OBJECT(XUIPanelPointsEventReward)

public:
    enum class State { Locked, Waiting, Collected };

    /// There may be no rewards. Touches on the card and on the button below it call back.
    void Populate(std::int64_t points, const std::vector<std::string>& rewards, const Callback<void()>& onClick);
    /// How much of its part of the bar is filled, from 0 to 1.
    void ShowProgress(float part, State newState);
    State GetState() const { return state; }
    UIElement& GetCardElement() const;

    Ref<XUIMiniCard> miniCard; ///< of the first one
    Ref<UITextBlock> uiTextBlockFurtherRewards;
    // In layout units.
    std::int32_t cardHeightLarge = 130; ///< once it's reached
    std::int32_t cardHeightSmall = 110;
    std::int32_t cardHeightFurther = 22; ///< so much smaller it is with further rewards below it
    Ref<XUINotifyIcon> notifyIcon;       ///< while it waits
    Ref<XUIButtonHelper> buttonCollect;
    Ref<UIImage> uiImageState;
    Ref<UIGrid> uiGridProgressLayout; ///< two columns: the filled part and the rest
    Ref<UIBorder> uiBorderProgress;
    Ref<UIElement> uiElementProgressGlow; ///< over that
    Ref<UIBorder> uiBorderMarker;         ///< where the reward is reached
    Ref<UITextBlock> uiTextBlockValue;

private:
    State state = State::Locked;
    std::optional<float> shownPart;
};
