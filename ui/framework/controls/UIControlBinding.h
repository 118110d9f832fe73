// UIControlBinding.h: callbacks for the touches of a control that somebody else owns.
#pragma once

#include "ui/framework/root/UIRoot.h"

class UIControl;

/// Up to one callback for each event of one control. They are removed when it is destroyed.
class UIControlBinding
{
public:
    using Handler = UIRoot::TouchEventHandler;

    UIControlBinding() = default;
    ~UIControlBinding() { Unbind(); }
    UIControlBinding(const UIControlBinding&) = delete;
    UIControlBinding& operator=(const UIControlBinding&) = delete;

    /// Takes the place of an earlier handler. Null is ignored. Throws std::invalid_argument if another living control is bound.
    void Bind(UIControl* newControl, UIRoot::TouchEvent event, Handler handler);
    /// To the control of that name below the element.
    void BindToChild(const UIElement* element, std::string_view name, UIRoot::TouchEvent event, Handler handler);
    /// Once nothing is bound, another control can be.
    void Unbind(UIRoot::TouchEvent event);
    void Unbind();

private:
    Ref<UIControl> control;
    std::array<Handler, 4> handlers; ///< by event
};
