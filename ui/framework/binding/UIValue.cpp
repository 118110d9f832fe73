/*
 * Finds a property by its name through reflection, then reads and writes it on the element that
 * Bind stored.
 */
#include "ui/framework/binding/UIValue.h"

void UIValueTarget::Bind(UIElement& newElement, std::string_view name)
{
    const reflect::Property* found = newElement.GetType().FindProperty(name);
    if (!found)
        throw std::invalid_argument(fmt::format("{} has no property {}.", newElement.GetType().name, name));
    // Both are set only after the search succeeded, so a Bind that throws leaves the former target
    // in place.
    element = &newElement;
    property = found;
}

reflect::Value UIValueTarget::Read() const
{
    if (!element)
        throw NotBoundException();
    return reflect::Member{.property = property}.Get(element);
}

void UIValueTarget::Write(const reflect::Value& value) const
{
    if (!element)
        throw NotBoundException();
    if (!property->set)
        throw std::logic_error("No Property Set Found");
    reflect::Member{.property = property}.Set(element, value);
}
