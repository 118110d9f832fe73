// XUITopStripEnergy.h: the counter of an energy that comes back with time. Its icon fills again and again until there is all of it.
//
//     energy->Show("commodityEventEnergy");
#pragma once

#include "engine/Tween.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;

/// A touch offers more, or explains it.
class XUITopStripEnergy final : public Widget
{
    REFLECTED_OBJECT(XUITopStripEnergy)

public:
    /// By its friendly id. What has no card changes nothing, and an empty one hides it.
    void Show(const std::string& commodity);
    void Hide();
    /// Does at once what it does each second by itself.
    void UpdateValues();

    /// The number pulses when there is more than was shown last, by any of these counters. From now on, that is what the player has.
    static void RefreshValueStore();

    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> button;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageEmptyEnergy; ///< behind the icon
    Ref<UIImage> uiImageEnergy;
    Ref<UITextBlock> uiTextBlockValue;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockCap;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void OnClickEnergy();
    void Pulse(float progress);

    std::string energyCommodity; ///< empty for none
    std::int32_t energyCap = 0;
    float energyMonitorTimer = 0; ///< in seconds, until it looks again
    bool showFilling = false;
    bool showHighlightAnimation = false; ///< as soon as one can see it
    Tween pulse;
};
