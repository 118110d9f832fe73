// XUITauntIcon.h: a taunt, as a button from which the player chooses it, or as a bubble that shows it.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIControlTip;
struct PVPTauntDefinition;

class XUITauntIcon final : public Widget
{
    REFLECTED_OBJECT(XUITauntIcon)

public:
    Ref<UIElement> uiElementButton;
    Ref<XUIButtonHelper> xuiButton;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineButton; ///< has the ranges "Default" and "Play"
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementBubble;
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineBubble;          ///< has the range "Play"
    MARKED(SafeUIAttribute) std::vector<Ref<UIImage>> uiImagesTaunt;         ///< of both; none for a text
    MARKED(SafeUIAttribute) std::vector<Ref<UITextBlock>> uiTextBlocksTaunt; ///< the same, none for a picture
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> uiElementsTail;      ///< of the bubble: on the left and on the right
    MARKED(SafeUIAttribute) Ref<XUIControlTip> controlTip;

    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    void Bind(const PVPTauntDefinition& definition);
    /// A control of the panel, whose number is below 0.
    void Bind(int id, const std::string& sprite);
    int TauntID() const { return tauntID; }

    void ShowIcon();
    /// The button moves again and again, so that it catches the eye.
    void SetPlayAlways(bool playAlways);
    /// The bubble grows. Its tail points to who says it.
    void PlayAnim(bool pointsLeft);
    /// So that others see whether he listens.
    void ShowMute(bool muted);

protected:
    void WhenBound() override { ShowIcon(); }

private:
    void SetSprite(const std::string& sprite);

    int tauntID = 0;
};

/// Where a player's taunts show, beside his portrait.
class XUITauntIconHUD final : public Widget
{
    REFLECTED_OBJECT(XUITauntIconHUD)

public:
    int playerID = 0;    ///< 0 for the player himself
    int displaySide = 0; ///< of the bubble's tail: 0 for the left

    void EachFrame() override;
    void WhenDisabled() override { Release(); }

private:
    void Release();

    Ref<XUITauntIcon> icon;
    int shown = 0; ///< the taunt's number
};
