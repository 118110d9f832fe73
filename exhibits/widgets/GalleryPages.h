// GalleryPages.h: the pages of the gallery that fill what they show.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/widgets/motion/XUIElementTransitionHelper.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"

class XUIButtonHelper;
class XUIButtonMetaGameThermal;
class XUIButtonRibbon;
class XUIButtonSecondaryA;
class XUICountdown;
class XUIOptionPanelButton;
class XUIOptionPanelButtonRibbon;
class XUIOptionPanelCyclic;
class XUIOptionPanelRadioButton;
class XUIOptionPanelSlider;
class XUIOptionPanelText;
class XUIOptionPanelToggle;
class XUIPanelEnergyCost;
class XUIPanelStatistic;
class XUIProgressBar;
class XUIRosette;
class XUISliderHelper;
class XUITabBar;

// Apart from the bar that Update moves, what changes here after filling comes from handlers bound
// to this object: row clicks, cost clicks and the end of the countdown.
class GalleryPageBars final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageBars)

public:
    Task<> PopulateAsync() override;
    void Update() override;

    // At least one is needed, because Update writes to the first through at(0), which throws on an
    // empty list.
    std::vector<Ref<XUIProgressBar>> progressBars;
    Ref<XUISliderHelper> sliderLinked;
    Ref<XUISliderHelper> sliderLimited;
    Ref<XUICountdown> countdown;
    std::vector<Ref<XUIPanelStatistic>> statistics;
    std::vector<Ref<XUIPanelEnergyCost>> energyCosts;

private:
    void Begin();
    void ShowCosts(std::int32_t spend);

    // Seconds into the current fill of the first bar, kept from 0 to below 4.
    float time = 0;
};

class GalleryPageButtons final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageButtons)

public:
    Task<> PopulateAsync() override;

    std::vector<Ref<XUIButtonHelper>> buttonsOff;
    Ref<XUITabBar> tabBarPrimary;
    Ref<XUITabBar> tabBarSecondary;
    Ref<XUIButtonRibbon> ribbon;
    std::vector<Ref<XUIButtonSecondaryA>> secondaryButtons;
    Ref<XUIButtonMetaGameThermal> thermal;

private:
    void SwitchThermal();

    // Set by the first PopulateAsync and not cleared again, so one object is filled once.
    bool isFilled = false;
    // The state last passed to thermal; the widget itself isn't asked for it.
    bool isThermalOn = false;
};

/// A line of text repeats what the player changes.
class GalleryPageOptions final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageOptions)

public:
    Task<> PopulateAsync() override;

    Ref<XUIOptionPanelCyclic> cyclic;
    Ref<XUIOptionPanelSlider> slider;
    Ref<XUIOptionPanelRadioButton> radioButton;
    Ref<XUIOptionPanelButtonRibbon> ribbon;
    // PopulateAsync reaches for two of these through at() and throws if there are fewer.
    std::vector<Ref<XUIOptionPanelToggle>> toggles;
    Ref<XUIOptionPanelButton> button;
    // Three are needed, for the same reason.
    std::vector<Ref<XUIOptionPanelText>> texts;
    Ref<UITextBlock> uiTextBlockChange;

private:
    void Tell(const std::string& change);
};

// Gaining focus and a click on buttonSlide take the same path through Slide, and Update passes
// each tick on to the helper that moves the panels.
class GalleryPageMotion final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(GalleryPageMotion)

public:
    Task<> PopulateAsync() override;
    void OnGainFocus() override { Slide(); }
    void OnLoseFocus() override { slides.SetOffScreen(); }
    void Update() override { slides.Update(); }

    std::vector<Ref<XUIRosette>> rosettes;
    Ref<XUIButtonHelper> buttonSlide;
    std::vector<Ref<UIElement>> panels;

private:
    void Slide();

    // Holds one entry for each of panels, built anew in PopulateAsync.
    XUIElementTransitionHelper slides;
    // The direction the last Slide took; PopulateAsync sets it back to false.
    bool isOnScreen = false;
};
