// ModalDialog_PointsEvent.h: an event that is won by points: what they bring, who has the most, and the rules.
#pragma once

#include "frontend/events/EventItem.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIBorder;
class XUIButtonHelper;
class XUIImageSourceHelper;
class XUIPointsBoard;
class XUIPointsBoost;
class XUIPointsTrack;
class XUITabBar;

/// When the event ends, its results show at once. An event without rewards on the way has no page for them.
class ModalDialog_PointsEvent final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PointsEvent)

public:
    struct Payload {
        LiveEvent event;
    };
    static constexpr bool isSingle = true;
    /// Null if it can't be shown, or if there is one.
    static ModalDialog_PointsEvent* Show(LiveEvent event);

    enum Tab : int { Progress = 0, Leaderboard = 1, Info = 2 };

    Ref<UIBorder> uiBorderColour; ///< that of the event
    Ref<XUIImageSourceHelper> imageIcon;
    Ref<UITextBlock> uiTextBlockState;
    Ref<XUITabBar> tabBar;

    Ref<UIElement> uiElementPageProgress;
    Ref<UITextBlock> uiTextBlockScorePrompt;
    Ref<UITextBlock> uiTextBlockScore;
    Ref<UITextBlock> uiTextBlockHeader; ///< how points are won
    Ref<UIElement> uiElementDetails;    ///< what the player has got to do with his cartel's chest
    Ref<UIBorder> uiBorderDetailsBackground;
    Ref<UITextBlock> uiTextBlockDetails;
    Ref<XUIPointsTrack> rewardTrack;

    // ---- Below the first page: what helps now

    Ref<XUIPointsBoost> boost;
    Ref<XUIButtonHelper> buttonMission; ///< to where a target is hidden

    Ref<XUIPointsBoard> pageLeaderboard;
    Ref<UIElement> uiElementPageInfo;
    Ref<UITextBlock> uiTextBlockInfo;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; } ///< so that rewards hide it
    void Populate() override;
    void OnShowStart() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowTab(int tab);
    void ShowEvent();
    void ShowHelp();
    void ShowState();
    void ShowDetails();

    Tab firstTab = Progress;
    EventItem::ActiveState shownState = {};
    std::int64_t shownSecond = -1; ///< of unscaled time; -1 until it's shown
};
