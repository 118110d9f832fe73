// GraphHelper.h: which values a wire may bring to an input of another type, and what becomes of them.
#pragma once

#include <string>

#include "data/TypeNames.h"
#include "engine/Reflect.h"

namespace Zub::GraphHelper
{

/// How a value becomes one of another type. It is found once, when a wire is bound.
enum class TypeCompatibility : std::int8_t {
    Invalid = -1,
    Assignable,        ///< it is one
    Convertable,       ///< between numbers and bools, also from a box
    Parsable,          ///< a text that spells a number or bool
    Implicit,          ///< between vectors of different length, and what is in a variable, also as text
    ToString,          ///< whatever it is, as text
    ArrayToCollection, ///< each element by itself
    VariableToObject,  ///< the object or list in a variable
    Component,         ///< an object, or the first component of that type that a scene object has
    FromObject         ///< what is in a box, if it is one
};

/// Whether an input of the type lhs takes what an output of the type rhs brings. A type is that of a connector, or as stored data name
/// it: a class of objects stands for references to them, and a list for an Array.
TypeCompatibility IsCompatibleWith(const reflect::Type& lhs, const reflect::Type& rhs);

/// Puts the value into the result, which holds one of the wanted type. If it fails, the input reads its default; a number that can't be
/// had is 0 instead, an object or text null or "Null".
bool Convert(TypeCompatibility compatibility, const reflect::Value& value, const reflect::Type& wanted, void* result);

// Values in boxes. In them a text is a std::string, not one that may be absent: nothing stands for an absent text, array or object.

reflect::Value Box(const reflect::Type& type, const void* value);
/// Takes the value out, if it is one of that type as it stands. An enumeration counts as its numbers.
bool Unbox(const reflect::Value& box, const reflect::Type& wanted, void* result);
/// Takes the value out of the box. What doesn't fit becomes 0, or absent.
bool Set(const reflect::Type& type, void* value, const reflect::Value& box);
/// 0, or nothing for what can be absent, in a box.
reflect::Value GetZero(const reflect::Type& type);

/// The type that stored data name for a connector's: UIElement for Ref<UIElement>, std::string for Text, std::vector<T> for Array<T>.
const reflect::Type& GetStoredType(const reflect::Type& wireType);
/// The other way round. Null for a class or list that no WireType made known, and for what can't be held.
const reflect::Type* GetWireType(const reflect::Type& storedType);
/// Whether its values can be made and assigned, as connectors and variables need it.
bool CanBeHeld(const reflect::Type& type);

// Types as stored data name them:

/// Vectors, quaternions and colours: nothing but floats.
bool IsVector(const reflect::Type& type);
bool IsList(const reflect::Type& type);
const reflect::Type& GetElementType(const reflect::Type& list);
/// What doesn't fit becomes 0, or absent.
reflect::Value MakeList(const reflect::Type& type, std::span<const reflect::Value> elements);
/// Each in a box, as the list is.
std::vector<reflect::Value> GetElements(const reflect::Value& list);

/// Makes the type of a connector known, before main() begins:
///     const GraphHelper::WireType types[] = {WireType(*reflect::TypeOf<Ref<UIElement>>()),
///     WireType(*reflect::TypeOf<Array<Ref<UIElement>>>())};
struct WireType {
    explicit WireType(const reflect::Type& type);

    const reflect::Type& type;
    std::optional<TypeNames::Array> name; ///< of a list
    const WireType* const next;
};

/// What authors call the type: "Float", "GameObject", "UIElement[]".
std::string FriendlyName(const reflect::Type* type);
/// For the texts of connectors.
template<class T>
const char* FriendlyName()
{
    static const std::string name = FriendlyName(reflect::TypeOf<T>());
    return name.c_str();
}

} // namespace Zub::GraphHelper
