// XUIVIPIcon.h: the badge of a VIP.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"

class UIImage;
class UITextBlock;

// Its visibility isn't stored here: both methods go to the UIElement on the same scene object,
// which the badge therefore needs. They don't touch the picture or the text themselves.
class XUIVIPIcon final : public Widget
{
    REFLECTED_OBJECT(XUIVIPIcon)

public:
    UIElement::VisibilityType GetVisibility() const { return GetSceneObject().RequireComponent<UIElement>().GetVisibility(); }
    void SetVisibility(UIElement::VisibilityType visibility) const
    {
        GetSceneObject().RequireComponent<UIElement>().SetVisibility(visibility);
    }

    Ref<UIImage> uiImage;
    Ref<UITextBlock> uiImageTextBlock;
};
