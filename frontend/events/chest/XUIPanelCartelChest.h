// XUIPanelCartelChest.h: the chest that the player's cartel fills together, how far it is, and what it brings.
//
//     chest->Populate(); // Once the cartel is known. From then on it follows the event by itself.
#pragma once

#include "engine/Task.h"
#include "frontend/events/EventItem.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIBorder;
class UIElement;
class UIGrid;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIRewardLines;

/// On an element, which is gone while there is no such event.
class XUIPanelCartelChest final : public Widget
{
    REFLECTED_OBJECT(XUIPanelCartelChest)

public:
    /// Where the cartel is looked at it tells its points, otherwise the player's reward.
    void Populate(bool forCartelView = false);
    bool IsVisible() const;

    Ref<UIBorder> uiBorderColour; ///< that of the event
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockInfo; ///< why he can't take part, or that it's over
    Ref<UITextBlock> uiTextBlockTime;
    Ref<XUIButtonHelper> buttonInfo; ///< tells before it begins how it's filled

    Ref<UIElement> uiElementProgress; ///< on the way to the next level, with the next four
    Ref<XUIButtonHelper> buttonProgress;
    Ref<UIGrid> uiGridProgressLayout; ///< two columns: the filled part and the rest
    Ref<UIBorder> uiBorderProgress;
    Ref<UITextBlock> uiTextBlockProgressValue;

    Ref<XUIButtonHelper> buttonChest; ///< tells what the level brings
    Ref<UIImage> uiImageChest;
    Ref<UITextBlock> uiTextBlockChest; ///< which level it is

    Ref<UIElement> uiElementReward;
    Ref<UITextBlock> uiTextBlockRewardPrompt;
    Ref<XUIRewardLines> rewardLines;
    Ref<UIElement> uiElementTotal;
    Ref<UITextBlock> uiTextBlockTotalPrompt;
    Ref<UITextBlock> uiTextBlockTotal;
    // Both have the ranges "Dead:Range" and "Animation:Range".
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineText;   ///< plays while the points grow,
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineReward; ///< and when a level is reached
    Ref<XUIButtonHelper> buttonInbox;                               ///< where the reward lies when it's over

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void Refresh();
    void ShowPreview();
    void ShowLocked();
    void ShowRunning();
    void ShowEnded();
    void ShowTime() const;
    void ShowBar(float value, std::int64_t total) const;
    void ShowLevel(const EventItem& shown, std::int64_t points, bool showNext) const;
    void ShowTotal(const EventItem& shown, std::int64_t points) const;
    /// Level by level.
    Task<> CountUp(std::int64_t points);

    bool isPopulated = false;
    bool isForCartelView = false;
    LiveEvent event;
    LiveEvent previous; ///< before this one is announced
    EventItem::ActiveState state = {};
    std::int64_t shownSecond = -1; ///< of unscaled time
    TaskHandle counting;
};
