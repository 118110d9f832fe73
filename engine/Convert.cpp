// Values of one type made into another: see reflect::Convert.
#include "engine/NumberText.h"
#include "engine/SceneObject.h"
#include "engine/Utf8.h"

namespace reflect
{

namespace
{

constexpr bool IsWhole(Kind kind)
{
    return kind == Kind::Integer || kind == Kind::Enum || kind == Kind::Bool;
}

/// Only of 64 bits without a sign is the upper half beyond a std::int64_t.
bool IsUnsigned64(const Type& type)
{
    return type.size == 8 && !type.isSigned;
}

template<class T>
const T& As(const void* data)
{
    // Nothing is checked here: the caller must have made sure of the type by its kind and size.
    return *static_cast<const T*>(data);
}

/// Of any type but a bool.
Value MakeWhole(std::int64_t number, bool isUnsigned64, const Type& wanted)
{
    // A std::uint64_t arrives with its bits unchanged, so from 2^63 on it looks negative. Such a
    // number fits only an unsigned type of 64 bits, and a truly negative one fits any but that. So
    // -1 is refused for a std::uint64_t, and 2^64 - 1 for a std::int64_t.
    const bool isHuge = isUnsigned64 && number < 0;
    if (number < 0 && isHuge != IsUnsigned64(wanted))
        return {};
    Value made = Value::DefaultOf(wanted);
    // Whatever SetInteger refuses ends as an empty value, not as a changed number.
    return SetInteger(wanted, made.Data(), number) ? made : Value();
}

Value MakeWhole(double number, const Type& wanted)
{
    // In the usual rounding mode halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
    const double rounded = std::nearbyint(number);
    // The range is checked before the cast, which is undefined for numbers outside it. NaN fails
    // every comparison and so gives an empty value. -0.4 has been rounded to -0, which counts as
    // >= 0, and becomes 0.
    if (IsUnsigned64(wanted))
        return rounded >= 0 && rounded < 0x1p64 ? MakeWhole(static_cast<std::int64_t>(static_cast<std::uint64_t>(rounded)), true, wanted)
                                                : Value();
    // The upper bound is excluded because 2^63 is one more than a std::int64_t holds.
    return rounded >= -0x1p63 && rounded < 0x1p63 ? MakeWhole(static_cast<std::int64_t>(rounded), false, wanted) : Value();
}

/// From a std::int64_t, std::uint64_t, float or double.
template<class T>
Value ConvertNumber(T number, const Type& wanted)
{
    // Compared before any rounding, so 0.3 is true although it would become 0 as an integer.
    if (wanted.kind == Kind::Bool)
        return number != 0;
    if (wanted.kind == Kind::Float)
        return static_cast<float>(number);
    if (wanted.kind == Kind::Double)
        return static_cast<double>(number);
    if (!IsWhole(wanted.kind))
        return {};
    if constexpr (std::is_integral_v<T>)
        return MakeWhole(static_cast<std::int64_t>(number), !std::is_signed_v<T>, wanted);
    else
        return MakeWhole(number, wanted);
}

// Declared ahead because it and FieldsToText call each other, for classes within classes.
std::optional<std::string> ToText(const Type& type, const void* data);

/// "(1, 0.5, 0)"
std::optional<std::string> FieldsToText(const Type& type, const void* data)
{
    std::string text;
    for (const Field* field : type.AllFields()) {
        const std::optional<std::string> part = ToText(*field->type, field->In(data));
        // One field without a text, such as an empty object reference, leaves the whole class
        // without one.
        if (!part)
            return {};
        text += (text.empty() ? "(" : ", ") + *part;
    }
    // Still empty only if there are no fields, as the first part brings its bracket along.
    return text.empty() ? std::nullopt : std::optional(text + ")");
}

std::optional<std::string> ToText(const Type& type, const void* data)
{
    switch (type.kind) {
    case Kind::Bool:
        return ::ToText(As<bool>(data));
    case Kind::Enum:
        // A number that no enumerator has is written as digits by the case below.
        if (const Enumerator* enumerator = type.FindEnumerator(GetInteger(type, data)))
            return std::string(enumerator->name);
        [[fallthrough]];
    case Kind::Integer:
        return IsUnsigned64(type) ? ::ToText(As<std::uint64_t>(data)) : ::ToText(GetInteger(type, data));
    case Kind::Float:
        return ::ToText(As<float>(data));
    case Kind::Double:
        return ::ToText(As<double>(data));
    case Kind::String:
        return As<std::string>(data);
    case Kind::Utf16String:
        return ToUtf8(As<std::u16string>(data));
    case Kind::Object:
        if (const ::Object* object = type.elements->getObject(data))
            return object->GetName();
        return {};
    case Kind::Class:
        return FieldsToText(type, data);
    default:
        return {};
    }
}

template<class T>
Value Parse(std::string_view text)
{
    const std::optional<T> value = ::FromText<T>(text);
    return value ? Value(*value) : Value();
}

Value FromText(const std::string& text, const Type& wanted)
{
    switch (wanted.kind) {
    case Kind::Bool:
        return Parse<bool>(text);
    case Kind::Float:
        return Parse<float>(text);
    case Kind::Double:
        return Parse<double>(text);
    case Kind::Enum:
        // The name is tried first, then a number, which must belong to an enumerator. So the
        // digits that ToText writes for an unnamed number aren't read back.
        if (const Enumerator* enumerator = wanted.FindEnumerator(text))
            return MakeWhole(enumerator->value, false, wanted);
        if (const auto number = ::FromText<std::int64_t>(text); number && wanted.FindEnumerator(*number))
            return MakeWhole(*number, false, wanted);
        return {};
    case Kind::Integer:
        // Read at the full 64 bits, then narrowed by Convert. This goes no deeper, since the
        // parsed value is no longer a text; if parsing failed, it has no type and Convert returns
        // an empty value.
        return Convert(IsUnsigned64(wanted) ? Parse<std::uint64_t>(text) : Parse<std::int64_t>(text), wanted);
    default:
        return {};
    }
}

Value ConvertReference(const Value& value, const Type& wanted)
{
    Value made = Value::DefaultOf(wanted);
    // A value without a type becomes the default reference, which is a success, unlike the empty
    // value returned on failure.
    if (!value.GetType())
        return made;
    const Elements& elements = *value.GetType()->elements;
    if (wanted.kind == Kind::Object)
        return SetReference(wanted, made.Data(), elements.getObject(value.Data())) ? made : Value();

    // If it points to nothing, the checks below don't apply and the default reference is returned,
    // whatever the two element types are.
    const Pointee pointee = elements.getPointee(value.Data());
    if (pointee.object && !pointee.type->IsA(*wanted.elements->value))
        return {};
    if (pointee.object && elements.isConst && !wanted.elements->isConst)
        return {}; // Others share the object because nobody can change it.
    // The new pointer keeps a copy of the old one, whose exact type nobody knows here, and that keeps the object.
    if (pointee.object)
        wanted.elements->setPointee(made.Data(), std::shared_ptr<void>(std::make_shared<Value>(value), pointee.object));
    return made;
}

} // namespace

bool SetReference(const Type& type, void* reference, ::Object* object)
{
    if (type.elements->setObject(reference, object))
        return true;
    const auto* sceneObject = CastTo<SceneObject>(object);
    // If the reference doesn't take the scene object itself, it gets the first of its components
    // that it takes; any_of stops there, so later ones can't overwrite it.
    return sceneObject && std::ranges::any_of(sceneObject->GetComponents(),
                                              [&](Component* component) { return type.elements->setObject(reference, component); });
}

Value Convert(const Value& value, const Type& wanted)
{
    const Type* const type = value.GetType();
    // Types are compared by address. This also lets classes through, which otherwise convert only
    // to text.
    if (type == &wanted)
        return value;
    const bool wantsReference = wanted.kind == Kind::Object || wanted.kind == Kind::Reference;
    if (wantsReference && (!type || type->kind == wanted.kind))
        return ConvertReference(value, wanted);
    // An enumerator isn't carried over to another enum by its number; that way is open only
    // through an integer or a text.
    if (!type || wantsReference || (type->kind == Kind::Enum && wanted.kind == Kind::Enum))
        return {};

    // Comes before the checks on the source's kind, because enums, objects and classes have a text
    // too.
    if (wanted.kind == Kind::String || wanted.kind == Kind::Utf16String) {
        const std::optional<std::string> text = ToText(*type, value.Data());
        return !text ? Value() : wanted.kind == Kind::String ? Value(*text) : Value(ToUtf16(*text));
    }
    if (type->kind == Kind::String)
        return FromText(value.As<std::string>(), wanted);
    if (type->kind == Kind::Utf16String)
        return FromText(ToUtf8(value.As<std::u16string>()), wanted);
    if (type->kind == Kind::Float)
        return ConvertNumber(value.As<float>(), wanted);
    if (type->kind == Kind::Double)
        return ConvertNumber(value.As<double>(), wanted);
    if (!IsWhole(type->kind))
        return {};
    const std::int64_t number = GetInteger(*type, value.Data());
    // Without the cast back, 2^64 - 1 would reach a double as -1.
    return IsUnsigned64(*type) ? ConvertNumber(static_cast<std::uint64_t>(number), wanted) : ConvertNumber(number, wanted);
}

} // namespace reflect
