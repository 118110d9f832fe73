// XUIPanelLeaderboardRewardItem.h: what places on a leaderboard bring, such as "Top 10" and a chest. A touch tells more of it.
#pragma once

#include "cards/FriendlyIDData.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIPanel;
class XUIButtonHelper;
class XUIMiniCard;
class XUIPanelWeaponInfo;

class XUIPanelLeaderboardRewardItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelLeaderboardRewardItem)

public:
    /// Null if there is no such template.
    static XUIPanelLeaderboardRewardItem* Create(UIPanel& uiParent);

    /// The last of the places, and what they bring, of which the first is shown: "commodityCash:100", a card or a pack.
    void Populate(std::int64_t lastPlace, const std::vector<std::string>& rewards);
    /// Where the player stands.
    void ShowHighlighted(bool highlight);
    bool IsHighlighted() const { return isHighlighted; }
    void ShowAnimated();

    Ref<XUIButtonHelper> buttonPanel;
    Ref<UITextBlock> uiTextBlockPositionL1;
    Ref<UITextBlock> uiTextBlockPositionL2;
    Ref<UIImage> uiImageState;
    Ref<UIElement> uiElementCard;
    Ref<XUIMiniCard> miniCard;
    Ref<UITextBlock> uiTextBlockCard;
    Ref<UIElement> uiElementCommodity;
    Ref<UIImage> uiImageCommodity;
    Ref<UITextBlock> uiTextBlockCommodity;
    Ref<UIElement> uiElementGacha;
    Ref<UIImage> uiImageGacha;
    Ref<XUIPanelWeaponInfo> weaponInfoUI;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockFurtherRewards;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineAnimate; ///< has a range "Play"

    // ---- What changes its colour when it's highlighted

    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsBackground;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsBorders;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsContents;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsContentsDark;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsGlow;
    Color colourBackgroundDefault = Color::black;
    Color colourBorderDefault = Color::black;
    Color colourContentsDefault = Color::black;
    Color colourContentsDarkDefault = Color::black;
    Color colourGlowDefault = Color::black;
    Color colourBackgroundHighlight = Color::black;
    Color colourBorderHighlight = Color::black;
    Color colourContentsHighlight = Color::black;
    Color colourContentsDarkHighlight = Color::black;
    Color colourGlowHighlight = Color::black;

protected:
    void WhenBound() override;

private:
    void ShowReward();
    void Explain();

    std::optional<FriendlyIDData> firstReward;
    bool isHighlighted = false;
};
