// UIValueBinding.h: keeps a property of an element and a value of the game equal.
//
//     auto binding = std::make_shared<UiValueBinding<std::string>>();
//     binding->BindTo(textBlock, "Text", {}, Bind<&Player::GetName>(this));
#pragma once

#include "ui/framework/binding/UIBindingManager.h"
#include "ui/framework/binding/UIValue.h"

/// UIBindingManager keeps it from when it's bound until Unbind is called or the element ends.
class UIValueBinding : public std::enable_shared_from_this<UIValueBinding>
{
public:
    /// Which side gives the first value where both can.
    enum class Initialise { FromSource, FromTarget };

    virtual ~UIValueBinding() = default;

    /// Null while it isn't bound.
    UIElement* GetElement() const { return GetTarget().GetElement(); }
    std::string_view GetTargetPropertyName() const { return GetElement() ? GetTarget().GetProperty()->name : std::string_view(); }
    /// While it sets the property.
    bool IsPushing() const { return pushing; }

    /// Gives the element the source's value, if that changed.
    virtual void PushValue() = 0;
    /// Gives the source the element's value.
    virtual void PullValue() = 0;
    void Unbind();

protected:
    bool pushing = false;

private:
    virtual const UIValueTarget& GetTarget() const = 0;
    virtual void ForgetTarget() = 0;
};

template<class T>
class UiValueBinding final : public UIValueBinding
{
public:
    using Setter = Callback<void(T)>;
    using Getter = Callback<T()>;

    /// The source may have either or both. Null for an element leaves it unbound. Throws std::invalid_argument if the element has no such
    /// property.
    void BindTo(UIElement* element, std::string_view property, Setter setter, Getter getter, Initialise initialise = Initialise::FromSource)
    {
        BindToTarget(element, property);
        BindToSource(std::move(setter), std::move(getter));
        if (setterSource && (!getterSource || initialise == Initialise::FromTarget))
            PullValue();
        else
            PushValue();
    }
    /// To the first element of that class and name that the parent contains.
    template<class Element = UIElement>
    void BindToChild(const UIElement* parentElement, std::string_view childName, std::string_view property, Setter setter, Getter getter,
                     Initialise initialise = Initialise::FromSource)
    {
        BindTo(Helper::FindInChildren<Element>(parentElement, childName), property, std::move(setter), std::move(getter), initialise);
    }

    // The same one side at a time. No value moves before the next frame.

    void BindToSource(Setter setter, Getter getter)
    {
        setterSource = std::move(setter);
        getterSource = std::move(getter);
    }
    void BindToTarget(UIElement* element, std::string_view property)
    {
        Unbind();
        if (!element)
            return;
        UIValue<T> found;
        found.BindTo(element, property);
        previousValue = found.GetValue();
        target = found;
        if (auto* manager = UIBindingManager::Instance())
            manager->RegisterBinding(shared_from_this());
    }
    template<class Element = UIElement>
    void BindToTargetChild(const UIElement* parentElement, std::string_view childName, std::string_view property)
    {
        BindToTarget(Helper::FindInChildren<Element>(parentElement, childName), property);
    }

    void PushValue() override
    {
        if (!getterSource || !GetElement() || !target.GetProperty()->set)
            return;
        T value = getterSource();
        if (AreEqual(value, previousValue) || !GetElement())
            return;
        pushing = true;
        target.SetValue(value);
        pushing = false;
        previousValue = std::move(value);
    }
    void PullValue() override
    {
        if (!setterSource || !GetElement())
            return;
        previousValue = target.GetValue();
        setterSource(previousValue);
    }

private:
    static bool AreEqual(const T& a, const T& b)
    {
        if constexpr (std::is_floating_point_v<T>)
            return a == b || (std::isnan(a) && std::isnan(b));
        else
            return a == b;
    }
    const UIValueTarget& GetTarget() const override { return target; }
    void ForgetTarget() override { target = {}; }

    Setter setterSource;
    Getter getterSource;
    UIValue<T> target;
    T previousValue{}; ///< the last one that was pushed or pulled
};
