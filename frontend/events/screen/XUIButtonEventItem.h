// XUIButtonEventItem.h: the buttons of an event's stages: a large one for the overview, and a small one beside what the player takes along.
//
//     button->onTap = Bind<&MenuMode_EventMission::OnTapStage>(this);
//     button->Show(DescribeStage(situation, 2));
#pragma once

#include "engine/Callback.h"
#include "frontend/events/EventStages.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class XUIButtonHelper;
class XUIProgressBar;
class XUIPurchaseButton;

class XUIButtonEventItemBase : public Widget
{
    REFLECTED_OBJECT(XUIButtonEventItemBase)

public:
    /// What is as before isn't touched.
    void Show(const StageView& newView);
    virtual void ShowHighlighted(bool highlighted);
    /// What leads to the stage, for lessons.
    virtual XUIButtonHelper* GetButton() const { return nullptr; }
    /// It is gone, and gives back the picture.
    void CleanUp();

    TRANSIENT Callback<void(int stage, StageTap tap)> onTap;

    Ref<UIBorder> uiBorderStage; ///< in its colour
    std::vector<Color> stageColours{
        {0.384f, 0.38f, 0.369f, 1}, {0.78f, 0.494f, 0.424f, 1}, {0.573f, 0.757f, 0.827f, 1}, {0.902f, 0.769f, 0.271f, 1}};
    Ref<UIImage> uiImageMain;
    Color colourImageDefault = Color::white;
    Color colourImageGreyed{0.35f, 0.35f, 0.35f, 1}; ///< while the stage is closed
    Ref<UIElement> uiElementLocked;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementHighlight;

    void WhenDestroyed() override { imageLoader.CleanUp(); }

protected:
    void WhenBound() override;
    virtual void ShowTexts(const StageView& view);
    void Tap(StageTap tap) const;

    TRANSIENT StageView view;

private:
    XUIImageLoader imageLoader;
};

class XUIButtonEventItem final : public XUIButtonEventItemBase
{
    REFLECTED_OBJECT(XUIButtonEventItem)

public:
    XUIButtonHelper* GetButton() const override;

    Ref<XUIButtonHelper> buttonPanel; ///< all of it
    Ref<UITextBlock> uiTextBlockHeaderLeft;
    Ref<UITextBlock> uiTextBlockHeaderRight;
    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<XUIProgressBar> progressBar;
    Ref<UITextBlock> uiTextBlockProgress;
    Ref<UITextBlock> uiTextBlockCartelInfo;
    Ref<UITextBlock> uiTextBlockWeaponInfo;
    Ref<UITextBlock> uiTextBlockActionPrompt;
    Ref<XUIPurchaseButton> buttonAction;

protected:
    void WhenBound() override;
    void ShowTexts(const StageView& view) override;
};

class XUIButtonEventItemMini final : public XUIButtonEventItemBase
{
    REFLECTED_OBJECT(XUIButtonEventItemMini)

public:
    XUIButtonHelper* GetButton() const override { return buttonAction; }

    Ref<UIImage> uiImageValue;
    Ref<UITextBlock> uiTextBlockValue;
    Ref<XUIButtonHelper> buttonAction;

protected:
    void WhenBound() override;
    void ShowTexts(const StageView& view) override;
};
