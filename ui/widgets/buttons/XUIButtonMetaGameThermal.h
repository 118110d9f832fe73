// XUIButtonMetaGameThermal.h: a button whose bar is blue while what it stands for is on.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;

/// Stands beside an XUIButtonHelper, to which its owner listens.
class XUIButtonMetaGameThermal final : public Widget
{
    REFLECTED_OBJECT(XUIButtonMetaGameThermal)

public:
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    XUIButtonHelper& GetButton() const;
    void SetActive(bool active) { GetSceneObject().SetActive(active); }
    void SetVisibility(UIElement::VisibilityType visibility) { GetUI().SetVisibility(visibility); }
    void SetState(bool isActivated);

    MARKED(SafeUIAttribute) Ref<UIImage> uiImageProgress;

protected:
    void WhenBound() override { SetState(false); }
};
