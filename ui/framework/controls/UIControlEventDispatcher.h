// UIControlEventDispatcher.h: hands the touches of a control on by name, to whoever registers for them.
#pragma once

#include "ui/framework/controls/UIControlBinding.h"

class IUIEventDispatcher
{
public:
    virtual ~IUIEventDispatcher() = default;
    /// The name is "OnClick", "OnDrag", "OnRelease" or "OnLeave".
    virtual void OnEvent(UIControl& control, std::string_view eventName, std::string_view id) = 0;
};

class IUIEventDispatchProvider
{
public:
    virtual ~IUIEventDispatchProvider() = default;
    /// Those to be told of the next event.
    virtual std::vector<IUIEventDispatcher*> EventDispatchers() = 0;
};

/// Stands on the object of the control.
class UIControlEventDispatcher final : public Component
{
    REFLECTED_OBJECT(UIControlEventDispatcher)

public:
    std::string ID; ///< tells dispatchers which control it is

    /// An object of the world. They are asked in this order, each once.
    void RegisterEventDispatchProvider(IUIEventDispatchProvider& provider);
    void DeregisterEventDispatchProvider(IUIEventDispatchProvider& provider);

    void WhenCreated() override;

private:
    void Dispatch(std::string_view eventName);
    void LetGo() override { binding.Unbind(); }

    Ref<UIControl> control;
    UIControlBinding binding;
    std::vector<Ref<IUIEventDispatchProvider>> eventDispatchProviders;
};
