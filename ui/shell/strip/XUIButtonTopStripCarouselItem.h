// XUIButtonTopStripCarouselItem.h: one of the items in the middle of the top strip.
#pragma once

#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
struct TopStripItem;
struct UINotifyCounts;

/// Stands beside an XUIButtonHelper.
class XUIButtonTopStripCarouselItem final : public Widget
{
    REFLECTED_OBJECT(XUIButtonTopStripCarouselItem)

public:
    static constexpr Color colourHidden{103 / 255.f, 112 / 255.f, 117 / 255.f, 128 / 255.f};
    static constexpr Color colourDefault{103 / 255.f, 112 / 255.f, 117 / 255.f, 1};
    static constexpr Color colourSelected{1, 1, 1, 1};
    static constexpr float textScaleHidden = 0.65f;
    static constexpr float textScaleDefault = 0.7f;
    static constexpr float textScaleSelected = 0.75f;

    XUIButtonHelper& GetButtonUI() const { return GetSceneObject().RequireComponent<XUIButtonHelper>(); }
    void Populate(const TopStripItem& item);
    void SetText(const std::string& text);
    void ShowNotify(const UINotifyCounts& notify);
    /// The farther it is from the chosen item, the less it shows. Between two items it's in between.
    void Skin(float distanceToSelected);
};
