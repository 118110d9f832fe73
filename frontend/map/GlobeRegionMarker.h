// GlobeRegionMarker.h: floats over a region on a globe, and says what it's called.
//
//     marker->Populate("RegionMDE", 0);
//     marker->SetWorldPosition(region.vCentreBase);
#pragma once

#include "ui/framework/motion/XUIAlphaState.h"
#include "ui/widgets/motion/FloatHUDBase.h"

class GlobeRegionMarker final : public FloatHUDBase
{
    REFLECTED_OBJECT(GlobeRegionMarker)

public:
    /// The index counts from 0.
    void Populate(const std::string& newRegionID, int regionIndex);
    const std::string& GetRegionID() const { return regionID; }
    /// It has two looks: that of a region which can be seen now, and that of the others.
    void SetVisibility(bool show) const;
    void SetAlpha(float alpha) { alphaState.SetAlpha(alpha); }

    Ref<UIRoot> uiRootMarker; ///< the marker stands in a root of its own, which is moved
    Ref<UIElement> uiElementActive;
    Ref<UIElement> uiElementInactive;
    Ref<UITextBlock> uiTextBlockHeader;
    Ref<UITextBlock> uiTextBlockFooter;

protected:
    void WhenBound() override;

private:
    std::string regionID;
    XUIAlphaState alphaState;
};
