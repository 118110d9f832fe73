// XUIPanelBase.h: the base of panels in lists and grids that can be touched as a whole.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

class UIControl;
class XUIButtonHelper;

/// Stands beside an XUIButtonHelper. Its owner lets it listen.
class XUIPanelBase : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIPanelBase)

public:
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    void SetVisibility(UIElement::VisibilityType visibility) { GetUI().SetVisibility(visibility); }
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

protected:
    /// What isn't to be had looks like this.
    static constexpr Color colourOff{0.35f, 0.35f, 0.35f, 1};

    XUIButtonHelper& GetButton() const;
    virtual void OnClick() {}
    void WhenBound() override;
};
