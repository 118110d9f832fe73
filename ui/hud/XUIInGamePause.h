// XUIInGamePause.h: what the player sees while he pauses a mission: he can go on, begin anew, change options or leave.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIElement;
class UIImage;
class UITextBlock;
class XUIButtonHelper;

class XUIInGamePause final : public Widget
{
    REFLECTED_OBJECT(XUIInGamePause)

public:
    Ref<UIElement> uiElementEnergyStatic; ///< what a new start costs
    Ref<UIImage> uiImageEnergyStatic;
    Ref<UITextBlock> uiTextBlockEnergyStatic;
    Ref<XUIButtonHelper> buttonRestart;
    Ref<XUIButtonHelper> buttonQuit;
    Ref<XUIButtonHelper> buttonResume;
    Ref<XUIButtonHelper> buttonOptions;
    Ref<TimelineController> timelinePause; ///< has the ranges "Play" and "Default"

    /// Whoever shows the panel says what its buttons do.
    void Setup(Callback<void()> onRestart, Callback<void()> onQuit, Callback<void()> onResume);
    void Show();
    void Hide();

    void EachFrame() override;

private:
    /// Nothing if the mission costs none.
    void ShowEnergyCost();
    void ShowEnergyNumber();

    bool isShowing = false;
    std::int64_t energy = 0;
    bool isFree = false; ///< while a live tweak makes it so
};
