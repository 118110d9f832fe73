/*
 * Copies stored values into properties of an element, found by name through reflection, when a
 * control changes its state. EachFrameLate notices the change, and Apply runs the entries for the
 * new state in their order. A ModifierValue is a tagged record: its type picks the one field in
 * use, both when the constructor reads a property and when Apply writes it.
 */
#include "ui/framework/controls/UIControlStateModifier.h"

using ValueType = UIControlStateModifier::ModifierValue::ValueType;

namespace
{

/// Null if stored data chose a type that doesn't exist.
const reflect::Field* FindField(ValueType type)
{
    // The enumerator serves as the index of the field, so both lists must keep the same order.
    // Field 0 is the type itself, in the place of Type_Invalid; Type_Float is 4, and field 4 is
    // floatValue.
    const auto fields = reflect::TypeOf<UIControlStateModifier::ModifierValue>()->AllFields();
    // A negative stored number becomes huge here and fails the range check.
    const auto index = static_cast<std::size_t>(type);
    return type != ValueType::Type_Invalid && index <= static_cast<std::size_t>(ValueType::Type_Vector4) ? fields[index] : nullptr;
}

ValueType FindValueType(const reflect::Type& property)
{
    if (property.kind == reflect::Kind::Enum)
        return ValueType::Type_Enum;
    if (property.kind == reflect::Kind::Object)
        return ValueType::Type_Object;
    for (const reflect::Enumerator& each : reflect::TypeOf<ValueType>()->enumerators) {
        const auto type = static_cast<ValueType>(each.value);
        const reflect::Field* field = type == ValueType::Type_Enum ? nullptr : FindField(type); // That one holds an integer, too.
        if (field && field->type == &property)
            return type;
    }
    return ValueType::Type_Invalid;
}

} // namespace

UIControlStateModifier::ModifierValue::ModifierValue(std::string_view property, UIElement& target)
{
    const reflect::Member member = target.GetType().FindMember(property);
    if (!member)
        return;
    type = FindValueType(member.GetType());
    if (const reflect::Field* field = FindField(type)) {
        // An enumeration is held as its integer, so the value is converted to the type of the
        // field before it's copied there.
        const reflect::Value value = reflect::Convert(member.Get(&target), *field->type);
        field->type->lifetime.assign(field->In(this), value.Data());
    }
    if (type == ValueType::Type_Object)
        objectType = member.GetType().elements->value->name;
}

void UIControlStateModifier::ModifierValue::Apply(std::string_view propertyName, UIElement& target) const
{
    const reflect::Member member = target.GetType().FindMember(propertyName);
    const reflect::Field* field = FindField(type);
    if (!member || !field)
        return;
    if (type == ValueType::Type_Enum && member.GetType().kind != reflect::Kind::Enum)
        throw std::invalid_argument(fmt::format("{} of {} is no enumeration.", propertyName, target.GetType().name));
    member.Set(&target, reflect::Value::CopyOf(*field->type, field->In(this)));
}

void UIControlStateModifier::WhenStarted()
{
    control = FindControl();
    element = GetSceneObject().GetComponent<UIElement>();
}

void UIControlStateModifier::EachFrameLate()
{
    // previousState is empty at first, which equals no state, so the first look at a control
    // applies its state, too.
    if (!control || control->GetState() == previousState)
        return;
    previousState = control->GetState(); // Before the first value that doesn't fit, which would be tried in each frame.
    Apply(*previousState);
}

void UIControlStateModifier::Apply(UIControl::StateType state)
{
    // Apply is public and may be called before WhenStarted has looked up the element.
    if (!element)
        element = GetSceneObject().GetComponent<UIElement>();
    if (!element)
        return;
    for (const ModifierInfo& modifier : modifiers)
        if (modifier.state == state)
            modifier.Apply(*element);
}

#include "ui/framework/controls/UIControlStateModifier.described.h"
