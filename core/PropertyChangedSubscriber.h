// PropertyChangedSubscriber.h: tells a class of elements when a property changes on any of them.
//
//     PropertyChangedSubscriber<UIBorder>::Do(UIProperty::Thickness, Bind([](UIBorder& border) { border.InvalidateMeasure(); }));
#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

namespace Zub
{

/// One subscription. It lasts until Dispose, whether or not somebody holds it. All elements raise their changes through the table
/// TSource::PropertyChanged, which has Add(property, listener) and Remove(property, listener); the listener takes the element.
template<class TSource>
class PropertyChangedSubscriber : public std::enable_shared_from_this<PropertyChangedSubscriber<TSource>>
{
public:
    using Listener = Callback<void(TSource& source)>;

    static auto Do(int property, Listener onChanged) { return Subscribe(property, std::move(onChanged), false); }
    /// Only for the next change of any element.
    static auto DoOnce(int property, Listener onChanged) { return Subscribe(property, std::move(onChanged), true); }

    void Dispose() { TSource::PropertyChanged->Remove(property, Bind<&PropertyChangedSubscriber::Forward>(this)); }

private:
    static std::shared_ptr<PropertyChangedSubscriber> Subscribe(int property, Listener onChanged, bool once)
    {
        std::shared_ptr<PropertyChangedSubscriber> subscriber(new PropertyChangedSubscriber(property, std::move(onChanged), once));
        TSource::PropertyChanged->Add(property, Bind<&PropertyChangedSubscriber::Forward>(subscriber.get()));
        return subscriber;
    }

    PropertyChangedSubscriber(int property, Listener onChanged, bool once) : property(property), onChanged(std::move(onChanged)), once(once)
    {
    }

    void Forward(Component& sender)
    {
        const Ref<TSource> source = CastTo<TSource>(&sender);
        if (!source) // Another class, or destroyed by a listener before this one.
            return;
        if (once)
            Dispose();
        onChanged(*source);
    }

    int property;
    Listener onChanged;
    bool once;
};

} // namespace Zub
