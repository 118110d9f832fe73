// AnimateToTargetAdv.h: a burst of images that fly from one element to another, such as trophies into a badge.
#pragma once

#include "ui/framework/lookup/Widget.h"

class UIElement;
class UIImage;

/// Each image scatters, flies and vanishes, one after the other, in real time. Disabling it ends the burst.
class AnimateToTargetAdv final : public Widget
{
    REFLECTED_OBJECT(AnimateToTargetAdv)

public:
    /// Hides the images.
    void Setup();
    /// Begins the burst, as soon as the two elements have their places.
    void DoTween();

    std::vector<Ref<UIImage>> elements;
    Ref<UIElement> targetStartElement;
    Ref<UIElement> targetEndElement;
    // Where in these two, as parts of their sizes: 0.5 is the middle, and y grows upwards.
    float targetStartOffsetX = 0.5f;
    float targetStartOffsetY = 0.5f;
    float targetEndOffsetX = 0.5f;
    float targetEndOffsetY = 0.5f;

    // In seconds.
    float delay1 = 0.01f; ///< by which each image begins later than the one before
    float delay2 = 0.01f; ///< the same for its flight, which is added
    float time1 = 0.5f;   ///< to scatter
    float time2 = 1;      ///< to fly
    float time3 = 0.5f;   ///< to vanish

    float scaleUp = 1.2f; ///< while it flies
    float rndMin = -100;  ///< how far it scatters to each side, in layout units
    float rndMax = 100;

    void WhenDisabled() override;
    void EachFrame() override;

protected:
    void WhenBound() override { Setup(); }

private:
    void Play();

    int framesToWait = 0; ///< until the layout has placed new elements; 0 for none
};
