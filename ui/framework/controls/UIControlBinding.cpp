/*
 * Ties handlers for touch events, one for each kind, to a single control. It keeps a copy of each
 * handler, with which Unbind takes it off UIRoot again. Once the last is gone the control is
 * forgotten, and another may be bound.
 */
#include "ui/framework/controls/UIControlBinding.h"

#include "core/Helper.h"
#include "ui/framework/controls/UIControl.h"

void UIControlBinding::Bind(UIControl* newControl, UIRoot::TouchEvent event, Handler handler)
{
    if (!newControl)
        return;
    if (control && control != newControl)
        throw std::invalid_argument("Binding must be to the same UIControl as already used");
    // This replaces an earlier handler for the event. It may also clear control, if that handler
    // was the only one, so control is set afterwards.
    Unbind(event);
    control = newControl;
    UIRoot::AddTouchEvent(event, control, handler);
    handlers[static_cast<std::size_t>(event)] = std::move(handler);
}

void UIControlBinding::BindToChild(const UIElement* element, std::string_view name, UIRoot::TouchEvent event, Handler handler)
{
    Bind(Helper::FindInChildren<UIControl>(element, name), event, std::move(handler));
}

void UIControlBinding::Unbind(UIRoot::TouchEvent event)
{
    Handler& handler = handlers[static_cast<std::size_t>(event)];
    UIRoot::RemoveTouchEvent(event, control, handler);
    handler = nullptr;
    if (std::ranges::none_of(handlers, [](const Handler& each) { return bool(each); }))
        control = nullptr;
}

void UIControlBinding::Unbind()
{
    for (const auto event : {UIRoot::TouchEvent::Click, UIRoot::TouchEvent::Drag, UIRoot::TouchEvent::Release, UIRoot::TouchEvent::Leave})
        Unbind(event);
}
