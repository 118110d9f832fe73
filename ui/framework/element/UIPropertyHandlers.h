// UIPropertyHandlers.h: what the classes of elements do when one of their properties changes.
//
// In the class:            static const UIPropertyHandlers<UIDial> propertyHandlers;
// In its .cpp file:        const UIPropertyHandlers<UIDial> UIDial::propertyHandlers{
//                              {UIProperty::Radius, [](UIDial& dial) { dial.InvalidateMesh(); }}};
#pragma once

#include "core/PropertyChangedSubscriber.h"
#include "ui/framework/element/UIProperty.h"

class UIElement;

/// By property, what hears of a change on any element.
class UIPropertyListeners
{
public:
    using Listener = Callback<void(UIElement& sender)>;

    void Add(int property, Listener listener) { events.at(property).Add(std::move(listener)); }
    void Remove(int property, const Listener& listener) { events.at(property).Remove(listener); }
    void Call(UIProperty property, UIElement& sender) const
    {
        events[static_cast<std::size_t>(property)].Broadcast("PropertyChanged", sender);
    }

private:
    std::array<Event<void(UIElement&)>, 200> events;
};

/// The common part of all UIPropertyHandlers: a list of them.
class UIPropertyHandlersBase
{
public:
    /// Sorted by the names of the classes, in which order the handlers of one property run. UIManager does this when it is created;
    /// until then none of them runs.
    static void SubscribeAll();

protected:
    explicit UIPropertyHandlersBase(const reflect::Type& elementClass);
    ~UIPropertyHandlersBase() = default;

private:
    virtual void Subscribe() const = 0;

    const reflect::Type& elementClass;
    const UIPropertyHandlersBase* next;
};

template<class T>
class UIPropertyHandlers final : UIPropertyHandlersBase
{
public:
    struct Handler {
        UIProperty property;
        void (*action)(T& element);
    };

    UIPropertyHandlers(std::initializer_list<Handler> handlers) : UIPropertyHandlersBase(*reflect::TypeOf<T>()), handlers(handlers) {}

private:
    void Subscribe() const override
    {
        for (const Handler& handler : handlers)
            Zub::PropertyChangedSubscriber<T>::Do(static_cast<int>(handler.property), Bind(handler.action));
    }

    const std::vector<Handler> handlers;
};
