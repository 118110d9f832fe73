/*
 * Turns the touches of the control on the same object into named events. WhenCreated binds one
 * callback per event; each runs Dispatch, which asks the registered providers for their
 * dispatchers at that moment and hands them the control, the name and the ID. LetGo ends the
 * binding.
 */
#include "ui/framework/controls/UIControlEventDispatcher.h"

#include "ui/framework/controls/UIControl.h"

void UIControlEventDispatcher::WhenCreated()
{
    control = GetSceneObject().GetComponent<UIControl>();
    using enum UIRoot::TouchEvent;
    for (const auto& [event, name] : {std::pair(Click, "OnClick"), {Drag, "OnDrag"}, {Release, "OnRelease"}, {Leave, "OnLeave"}})
        binding.Bind(control, event, ::Bind(this, [name](UIControlEventDispatcher& self, Vector2 /*position*/) { self.Dispatch(name); }));
}

void UIControlEventDispatcher::RegisterEventDispatchProvider(IUIEventDispatchProvider& provider)
{
    if (std::find(eventDispatchProviders.begin(), eventDispatchProviders.end(), &provider) == eventDispatchProviders.end())
        eventDispatchProviders.push_back(&provider);
}

void UIControlEventDispatcher::DeregisterEventDispatchProvider(IUIEventDispatchProvider& provider)
{
    std::erase(eventDispatchProviders, &provider);
}

void UIControlEventDispatcher::Dispatch(std::string_view eventName)
{
    // A callback that registers or deregisters would invalidate the iterators of the member. One
    // that is deregistered meanwhile is still told this time.
    const auto providers = eventDispatchProviders; // They may come and go meanwhile.
    for (const Ref<IUIEventDispatchProvider>& provider : providers)
        if (provider)
            for (IUIEventDispatcher* dispatcher : provider->EventDispatchers())
                dispatcher->OnEvent(*control, eventName, ID);
}

#include "ui/framework/controls/UIControlEventDispatcher.described.h"
