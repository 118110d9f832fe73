// XUIPanelCartelChest.h: the chest that the player's cartel fills together, how far it is, and what it brings.
//
//     chest->Populate(); // Once the cartel is known. From then on it follows the event by itself.
#pragma once

#include "cards/CardLayoutPackSetup.h"
#include "engine/Task.h"
#include "frontend/events/EventItem.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/text/UIPalette.h"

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

    // Of the ground, and of the texts on it: until it's over, from then on, and while he has no part in it.
    Color colourPanel_PreAndActive = detail::Rgb(0x77C1FE);
    Color colourPanel_PostEvent = detail::Rgb(0xFFAB00);
    Color colourPanel_Grey = detail::Rgb(0x323232);
    Color colourAccent_PreAndActive = detail::Rgb(0x032845);
    Color colourAccent_PostEvent = detail::Rgb(0x602B06);
    Color colourAccent_Grey = detail::Rgb(0xF1F1F1);
    CardLayout::PackType eventCardPack = CardLayout::PackType::Cardpack_PvPGiant; ///< what the chest looks like

    Ref<UIBorder> uiBorderBackground;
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
    // Both have the ranges "Dead:Range" and "Animation:Range". The second one changes level and reward by its event "ChangeReward".
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineText;   ///< plays while the points grow,
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineReward; ///< and when a level is reached
    Ref<XUIButtonHelper> buttonInbox;                               ///< where the reward lies when it's over

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    enum class PanelStyle { PreAndActive, PostEvent, Grey };

    void Refresh();
    void SetPanelStyle(PanelStyle style) const;
    void ShowPreview();
    void ShowLocked();
    void ShowRunning();
    void ShowEnded();
    void ShowTime() const;
    void ShowInbox() const;
    void ShowBar(float value, std::int64_t total) const;
    void ShowLevel(const EventItem& shown, std::int64_t points, bool showNext) const;
    void ShowTotal(const EventItem& shown, std::int64_t points) const;
    /// Level by level.
    Task<> CountUp(std::int64_t points);
    /// Ends when the next level is to be shown.
    Task<> PlayLevelUp();

    bool isPopulated = false;
    bool isForCartelView = false;
    LiveEvent event;
    LiveEvent previous; ///< before this one is announced
    EventItem::ActiveState state = {};
    std::int64_t shownSecond = -1; ///< of unscaled time
    TaskHandle counting;
    bool isRewardChanging = false;
};
