// UIButtonFadeIn.h: lets a button appear: a thin line that grows to its full width, then to its full height, while what covers it fades.
#pragma once

#include "engine/Component.h"
#include "engine/Tween.h"

class UIBorder;
class UIElement;

/// Without an element to scale and a border that covers it nothing happens, and nobody is called. It runs in real time.
class UIButtonFadeIn final : public Component
{
    REFLECTED_OBJECT(UIButtonFadeIn)

public:
    // In seconds.
    float startDelay = 0.25f;
    float delay0 = 0; ///< before the width grows
    float time1 = 0.1f;
    float delay1 = 0; ///< before the height grows
    float time2 = 0.1f;
    float time3 = 0.3f; ///< for the cover to fade

    float startScaleX = 0.025f;
    float startScaleY = 0.05f;
    Ease easyingType1 = Ease::Linear;
    Ease easyingType2 = Ease::Linear;
    Ease easyingType3 = Ease::Linear;
    Ref<UIBorder> coveringBorder;
    Ref<UIElement> scalingElement;
    Ref<UIBorder> borderTop; ///< Both edges or none. They slide apart as the height grows.
    Ref<UIBorder> borderBottom;
    bool fadeInOnEnable = false;

    /// Takes the place of one that still runs. Who waits for that is called with those who wait for this one.
    void FadeIn(Callback<void()> onComplete = {});
    void ShowCovering();
    void HideCovering(const Callback<void()>& onComplete = {});

    void WhenEnabled() override;

private:
    bool HasEdges() const { return borderTop && borderBottom; }
    void SetCoveringVisible(bool visible);
    void ScaleWidth(float scale);
    void ScaleHeight(float scale);
    void SetAlpha(float alpha);
    void Complete();
    void LetGo() override;

    std::vector<Tween> running;
    Event<void()> completed;
};
