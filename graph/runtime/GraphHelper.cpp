/*
 * Decides whether an output may feed an input of another type, and carries the values across.
 * IsCompatibleWith picks a way once from the two types, and Convert then follows it for each
 * value, so both must agree on what each TypeCompatibility means. Values travel in boxes: Box and
 * Unbox move them in and out, and Set writes a zero or default where Unbox fails. Types are
 * compared by address. The types of connectors form a linked list that WireType objects join as
 * they are constructed and that GetWireType searches.
 */
#include "graph/runtime/GraphHelper.h"

#include <cstring>

#include "core/StringHelper.h"
#include "engine/Math.h"
#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "graph/runtime/EaseEvent.h"
#include "graph/runtime/GraphNodeConnector.h"

namespace Zub::GraphHelper
{

namespace
{

using reflect::Kind;
using reflect::Type;
using reflect::Value;

// constinit makes it null before any constructor runs; otherwise WireType objects of another
// source file could join first and then be lost.
constinit const WireType* wireTypes = nullptr;

/// Null if it isn't that of a variable.
const Type* GetVariableType(const Type& type)
{
    return type.kind == Kind::Other && type.elements ? &GetStoredType(*type.elements->value) : nullptr;
}

bool IsPrimitive(const Type& type)
{
    return type.kind == Kind::Bool || type.kind == Kind::Integer || type.kind == Kind::Float || type.kind == Kind::Double;
}

bool IsBox(const Type& type)
{
    return &type == reflect::TypeOf<Value>();
}

bool IsObject(const Type& type)
{
    return type.IsA(*reflect::TypeOf<Object>());
}

/// Whether the given vector or colour becomes the wanted vector when parts are cut off, or are added with 0.
bool IsOtherVector(const Type& wanted, const Type& given)
{
    // Each pair holds one way only: Vector3 takes a Vector2, but Vector2 takes no Vector3.
    const auto is = [&](const Type* to, const Type* from) { return &wanted == to && &given == from; };
    return is(reflect::TypeOf<Vector3>(), reflect::TypeOf<Vector2>()) || is(reflect::TypeOf<Vector3>(), reflect::TypeOf<Vector4>()) ||
           is(reflect::TypeOf<Vector4>(), reflect::TypeOf<Color>());
}

// Lists are compared by their elements, at any depth. A list of boxes takes a list of ints, but a
// list of floats doesn't, as numbers aren't converted here.
bool IsAssignable(const Type& wanted, const Type& given)
{
    return &wanted == &given || IsBox(wanted) || (IsObject(wanted) && given.IsA(wanted)) ||
           (IsList(wanted) && IsList(given) && IsAssignable(GetElementType(wanted), GetElementType(given)));
}

/// Calls visitor(Value) for each element of the list in the box, which must be one.
template<class Visit>
void ForEachElement(const Value& box, Visit visitor)
{
    const Type* type = box.GetType();
    const void* list = box.Data();
    // A list may be in the box itself or behind a reference. Box turns a null reference into an
    // empty box, which callers must keep away from here.
    if (type->kind == Kind::Reference) {
        list = type->elements->getPointee(list).object;
        type = type->elements->value;
    }
    // A std::vector<bool> has no bools in memory to point to, so each is read out and boxed by
    // itself.
    if (type->kind == Kind::Flags) {
        for (const bool flag : *static_cast<const std::vector<bool>*>(list))
            visitor(Value(flag));
    } else {
        type->elements->ForEach(const_cast<void*>(list),
                                [&](const void*, const void* element) { visitor(Box(*type->elements->value, element)); });
    }
}

// Builds a new list and hands it over only if each element fitted, so one misfit leaves the result
// untouched. Lists of Kind::Flags are refused, since Unbox needs the address of an element to
// write to.
bool ConvertList(const Value& box, const Type& wanted, void* result)
{
    const Type& listType = GetStoredType(wanted);
    if (!box.GetType() || !IsList(GetStoredType(*box.GetType())) || listType.kind != Kind::List)
        return false;
    Value list = Value::DefaultOf(listType);
    bool isWhole = true;
    ForEachElement(box, [&](const Value& element) {
        isWhole = Unbox(element, *listType.elements->value, listType.elements->add(list.Data(), nullptr)) && isWhole;
    });
    return isWhole && Unbox(list, wanted, result);
}

std::string ToText(const Value& box)
{
    if (!box.GetType())
        return "Null";
    if (box.GetType() == reflect::TypeOf<EaseEvent>())
        return box.As<EaseEvent>().ToString();
    // An empty box comes back if the type has no text form; then the name of the type has to do.
    const Value text = reflect::Convert(box, *reflect::TypeOf<std::string>());
    return text.GetType() ? text.As<std::string>() : TypeNames::GetFullName(*box.GetType());
}

/// An enumeration and its numbers, or two whose numbers are of the same type.
bool HaveSameNumbers(const Type& a, const Type& b)
{
    // Equal size and sign let Unbox assign one as the other: an enumeration over std::int32_t fits
    // std::int32_t, but neither std::uint32_t nor std::int64_t.
    const auto isWhole = [](const Type& type) { return type.kind == Kind::Integer || type.kind == Kind::Enum; };
    return isWhole(a) && isWhole(b) && a.size == b.size && a.isSigned == b.isSigned;
}

// These must live as long as the program, because the list points at them. They are constructed in
// place in the array, so the address that each constructor registers is that of the element.
const WireType knownTypes[] = {
    WireType(*reflect::TypeOf<Text>()),
    WireType(*reflect::TypeOf<Ref<Object>>()),
    WireType(*reflect::TypeOf<Ref<SceneObject>>()),
    WireType(*reflect::TypeOf<Ref<::Component>>()),
    WireType(*reflect::TypeOf<Ref<Transform>>()),
    WireType(*reflect::TypeOf<Array<bool>>()),
    WireType(*reflect::TypeOf<Array<std::int32_t>>()),
    WireType(*reflect::TypeOf<Array<float>>()),
    WireType(*reflect::TypeOf<Array<std::string>>()),
    WireType(*reflect::TypeOf<Array<Vector2>>()),
    WireType(*reflect::TypeOf<Array<Vector3>>()),
    WireType(*reflect::TypeOf<Array<Vector4>>()),
    WireType(*reflect::TypeOf<Array<Color>>()),
    WireType(*reflect::TypeOf<Array<Value>>()),
    WireType(*reflect::TypeOf<Array<Ref<Object>>>()),
    WireType(*reflect::TypeOf<Array<Ref<SceneObject>>>()),
    WireType(*reflect::TypeOf<Array<Ref<::Component>>>()),
    WireType(*reflect::TypeOf<Array<Ref<Transform>>>()),
};

} // namespace

// The order of the tests matters, as the first that fits decides. Variables come first, since it
// is their content that counts unless the input wants the variable itself. Assignable types go
// before the test for text, so a string stays as it is while whatever else reaches a text input is
// turned into text.
TypeCompatibility IsCompatibleWith(const Type& lhs, const Type& rhs)
{
    using enum TypeCompatibility;
    const Type& wanted = GetStoredType(lhs);
    const bool wantsText = &wanted == reflect::TypeOf<std::string>();
    if (const Type* variable = GetVariableType(rhs)) {
        if (&lhs == &rhs)
            return Assignable;
        if (variable == &wanted || IsBox(wanted) || wantsText)
            return Implicit;
        if (IsList(wanted) && IsList(*variable))
            return IsAssignable(GetElementType(wanted), GetElementType(*variable)) ? VariableToObject : Invalid;
        return IsObject(wanted) && (IsObject(*variable) || IsBox(*variable)) ? VariableToObject : Invalid;
    }
    const Type& given = GetStoredType(rhs);
    if (IsAssignable(wanted, given))
        return IsList(wanted) && &wanted != &given ? ArrayToCollection : Assignable;
    if (IsPrimitive(wanted) && (IsPrimitive(given) || IsBox(given)))
        return Convertable;
    if (IsOtherVector(wanted, given))
        return Implicit;
    if (wantsText)
        return ToString;
    if (&given == reflect::TypeOf<std::string>())
        return IsPrimitive(wanted) ? Parsable : Invalid;
    // Whether the object has such a component shows only when a value arrives, so the wire is
    // accepted for any object.
    if (wanted.IsA(*reflect::TypeOf<::Component>()))
        return IsObject(given) || IsBox(given) ? Component : Invalid;
    return IsBox(given) && (IsObject(wanted) || lhs.kind == Kind::Reference) ? FromObject : Invalid;
}

bool Convert(TypeCompatibility compatibility, const Value& value, const Type& wanted, void* result)
{
    switch (compatibility) {
    case TypeCompatibility::Invalid:
        return false;
    case TypeCompatibility::Assignable:
        return Unbox(value, wanted, result);
    case TypeCompatibility::Convertable:
    case TypeCompatibility::Parsable:
        // Reports success even if nothing could be converted; the result is 0 then, and the input
        // doesn't fall back on its default.
        Set(wanted, result, reflect::Convert(value, wanted));
        return true;
    case TypeCompatibility::Implicit:
        // From Vector2 to Vector3, 8 bytes are copied and the last 4 stay 0. From Vector4 to
        // Vector3, 12 of the 16 are copied and the fourth part is dropped.
        if (value.GetType() && IsOtherVector(wanted, *value.GetType())) {
            std::memset(result, 0, wanted.size);
            std::memcpy(result, value.Data(), std::min(wanted.size, value.GetType()->size));
            return true;
        }
        // What was in a variable is taken as it stands if it fits, and else as text, which
        // succeeds only if the input can hold text.
        return value.GetType() && (Unbox(value, wanted, result) || Unbox(ToText(value), wanted, result));
    case TypeCompatibility::ToString:
        return Unbox(ToText(value), wanted, result);
    case TypeCompatibility::ArrayToCollection:
        return ConvertList(value, wanted, result);
    case TypeCompatibility::VariableToObject:
    case TypeCompatibility::Component:
    case TypeCompatibility::FromObject:
        // A list with an element that doesn't fit ends in Set, like a single object, and still
        // counts as converted.
        if (!IsList(GetStoredType(wanted)) || !ConvertList(value, wanted, result))
            Set(wanted, result, value);
        return true;
    }
    return false;
}

Value Box(const Type& type, const void* value)
{
    // A box is handed on as it is, so boxes don't nest.
    if (IsBox(type))
        return *static_cast<const Value*>(value);
    if (type.kind == Kind::Optional) {
        Value box;
        // Visits the content if there is one; an empty optional leaves the box empty.
        type.elements->ForEach(const_cast<void*>(value),
                               [&](const void*, const void* inside) { box = Box(*type.elements->value, inside); });
        return box;
    }
    // Null references and null objects become the empty box, so absence looks the same for all
    // types.
    const bool isAbsent = (type.kind == Kind::Reference && !type.elements->getPointee(value).object) ||
                          (type.kind == Kind::Object && !type.elements->getObject(value));
    return isAbsent ? Value() : Value::CopyOf(type, value);
}

bool Unbox(const Value& box, const Type& wanted, void* result)
{
    const Type* const type = box.GetType();
    if (type == &wanted || (type && HaveSameNumbers(*type, wanted))) {
        wanted.lifetime.assign(result, box.Data());
    } else if (IsBox(wanted)) {
        *static_cast<Value*>(result) = box;
    } else if (wanted.kind == Kind::Optional) {
        // Cleared before it is known whether the value fits. An empty box is a success and leaves
        // the optional empty.
        wanted.elements->clear(result);
        return !type || Unbox(box, *wanted.elements->value, wanted.elements->add(result, nullptr));
    } else if (wanted.kind == Kind::Reference && type == wanted.elements->value) {
        // The reference points at the data within the Value but shares ownership of the whole
        // Value, which therefore lives as long as the last reference.
        const auto keeper = std::make_shared<Value>(box);
        wanted.elements->setPointee(result, std::shared_ptr<void>(keeper, keeper->Data()));
    } else if (wanted.kind == Kind::Reference || wanted.kind == Kind::Object) {
        const Value reference = reflect::Convert(box, wanted);
        if (!reference.GetType())
            return false;
        wanted.lifetime.assign(result, reference.Data());
    } else {
        return false;
    }
    return true;
}

Value GetZero(const Type& type)
{
    Value zero = Value::DefaultOf(type);
    // The default of a type needn't be 0. An empty box makes Set overwrite it with zero bytes, or
    // clear what can be absent.
    Set(type, zero.Data(), {});
    return Box(type, zero.Data());
}

// Puts itself at the head of the list, so the type registered last is found first.
WireType::WireType(const Type& type) : type(type), next(std::exchange(wireTypes, this))
{
    if (IsList(GetStoredType(type)))
        name.emplace(GetStoredType(type));
}

// Takes off one layer only; a type without a wrapper is returned as it is.
const Type& GetStoredType(const Type& wireType)
{
    const bool isWrapped = wireType.kind == Kind::Optional || wireType.kind == Kind::Reference || wireType.kind == Kind::Object;
    return isWrapped ? *wireType.elements->value : wireType;
}

bool IsVector(const Type& type)
{
    static const std::array vectors{reflect::TypeOf<Vector2>(), reflect::TypeOf<Vector3>(), reflect::TypeOf<Vector4>(),
                                    reflect::TypeOf<Quaternion>(), reflect::TypeOf<Color>()};
    return std::ranges::find(vectors, &type) != vectors.end();
}

bool IsList(const Type& type)
{
    return type.kind == Kind::List || type.kind == Kind::Flags;
}

const Type& GetElementType(const Type& list)
{
    // For a list of references this is the class they point to. To write elements use
    // elements->value, as MakeList does.
    return list.kind == Kind::Flags ? *reflect::TypeOf<bool>() : GetStoredType(*list.elements->value);
}

Value MakeList(const Type& type, std::span<const Value> elements)
{
    Value list = Value::DefaultOf(type);
    // A misfit still takes its place: three elements with a wrong second one give a list of three
    // with 0, or nothing, in the middle.
    for (const Value& element : elements) {
        if (type.kind == Kind::Flags)
            list.As<std::vector<bool>>().push_back(element == Value(true));
        else
            Set(*type.elements->value, type.elements->add(list.Data(), nullptr), element);
    }
    return list;
}

std::vector<Value> GetElements(const Value& list)
{
    std::vector<Value> elements;
    ForEachElement(list, [&](Value element) { elements.push_back(std::move(element)); });
    return elements;
}

const Type* GetWireType(const Type& storedType)
{
    for (const WireType* known = wireTypes; known; known = known->next)
        if (&GetStoredType(known->type) == &storedType)
            return &known->type;
    // Objects, lists and strings travel in wrappers, so they have a wire type only if one was
    // registered. Other types, such as int, are their own.
    const bool needsWrapping = IsObject(storedType) || IsList(storedType) || storedType.kind == Kind::String;
    return !needsWrapping && CanBeHeld(storedType) ? &storedType : nullptr;
}

bool CanBeHeld(const Type& type)
{
    return type.lifetime.construct && type.lifetime.assign;
}

// The value is written in either case; false tells that it is a substitute. Trivial types get zero
// bytes rather than their default.
bool Set(const Type& type, void* value, const Value& box)
{
    if (Unbox(box, type, value))
        return true;
    if (type.lifetime.isTrivial)
        std::memset(value, 0, type.size);
    else
        type.lifetime.assign(value, Value::DefaultOf(type).Data());
    return false;
}

std::string FriendlyName(const Type* type)
{
    if (!type)
        return "Null";
    const Type& stored = GetStoredType(*type);
    if (&stored == reflect::TypeOf<Object>())
        return "VantorObject";
    // Goes by the element type, so a list of floats becomes "Float[]".
    if (IsList(stored))
        return FriendlyName(&GetElementType(stored)) + "[]";
    std::string name = TypeNames::GetFullName(stored);
    // Cuts off namespaces and outer classes: "A.B+C" becomes "C". If neither sign occurs, npos + 1
    // is 0 and nothing is erased.
    name.erase(0, name.find_last_of(".+") + 1);
    // Replaces within longer names as well, so "UInt32" becomes "UInt".
    for (const auto& [from, to] : {std::pair<std::string_view, std::string_view>{"Single", "Float"}, {"Int32", "Int"}, {"Boolean", "Bool"}})
        StringHelper::ReplaceAll(name, from, to);
    return name;
}

} // namespace Zub::GraphHelper
