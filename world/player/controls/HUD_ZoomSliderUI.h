// HUD_ZoomSliderUI.h: places the zoom slider at the left or the right edge of the screen, where it's mirrored.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"

class UITextBlock;

class HUD_ZoomSliderUI final : public Widget
{
    REFLECTED_OBJECT(HUD_ZoomSliderUI)

public:
    Ref<UIElement> uiGridHUDRoot;
    Ref<UIElement> uiImageBackground;
    Ref<UIElement> uiBorderFill; ///< how far it's zoomed in
    Ref<UIElement> uiBorderPuck;
    Ref<UITextBlock> uiTextBlockFactor;

    /// Unless it's forced, nothing changes if it's at that side.
    void Layout(bool onRight, bool force);
    /// By where it is now.
    void LayoutFromPosition();
    /// As LayoutFromPosition, in the next two frames, once its place is known.
    void TriggerAutoLayout() { autoLayoutCounter = 2; }

    void EachFrame() override;

private:
    int autoLayoutCounter = 0;
};
