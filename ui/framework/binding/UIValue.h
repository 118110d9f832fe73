// UIValue.h: a property of an element that is found by its name.
//
//     UIValue<float> width;
//     width.BindTo(border, "Width");
//     width.SetValue(width + 10);
#pragma once

#include <stdexcept>

#include "core/Helper.h"
#include "ui/framework/element/UIElement.h"

/// What doesn't depend on the type.
class UIValueTarget
{
public:
    /// There is no element, or no longer.
    struct NotBoundException : std::logic_error {
        NotBoundException() : std::logic_error("Not bound to an element") {}
    };

    UIElement* GetElement() const { return element; }
    const reflect::Property* GetProperty() const { return property; }

protected:
    /// Throws std::invalid_argument if the element's class has no such property.
    void Bind(UIElement& newElement, std::string_view name);
    /// These throw NotBoundException.
    reflect::Value Read() const;
    void Write(const reflect::Value& value) const;

private:
    Ref<UIElement> element;
    const reflect::Property* property = nullptr;
};

/// The property may be of another type, if its values can be converted.
template<class T>
class UIValue : public UIValueTarget
{
public:
    /// Null is ignored.
    void BindTo(UIElement* element, std::string_view property)
    {
        if (element)
            Bind(*element, property);
    }
    /// To the first element of that class and name that the parent contains.
    template<class Element = UIElement>
    void BindToChild(const UIElement* parentElement, std::string_view childName, std::string_view property)
    {
        BindTo(Helper::FindInChildren<Element>(parentElement, childName), property);
    }

    /// Throws NotBoundException, or std::invalid_argument if it can't be converted.
    T GetValue() const { return reflect::Convert(Read(), *reflect::TypeOf<T>()).template As<T>(); }
    operator T() const { return GetValue(); }
    /// Throws NotBoundException, or std::logic_error if the property can't be set.
    void SetValue(T value) const { Write(std::move(value)); }
};
