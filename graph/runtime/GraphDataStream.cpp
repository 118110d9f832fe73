/*
 * Packs typed values into accessors, each with a type name, a key and one 32-bit number, and reads
 * them back. The type decides what the number means: the value itself, the bits of a float, a
 * place in the byte stream, an index into the object table, or the length of a list. Writing and
 * reading must therefore treat each type alike, and a change to one side needs the same change on
 * the other. Reading checks places and lengths before it uses them and throws on what it can't
 * read, while writing leaves out what it can't store.
 */
#include "graph/runtime/GraphDataStream.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "data/TypeNames.h"
#include "engine/Log.h"
#include "engine/Math.h"
#include "engine/SceneObject.h"
#include "graph/runtime/EaseEvent.h"
#include "graph/runtime/GraphHelper.h"

namespace Zub
{

namespace
{

using reflect::Kind;
using reflect::Type;
using reflect::Value;

/// Before a text stands its length in bytes.
using TextLength = std::int16_t;

/// Equal bytes are stored once if they are found so near to the beginning: to search more takes longer than they are worth.
constexpr std::size_t searchedBytes = 1 << 16;

} // namespace

GraphDataStream::StreamAccessor::StreamAccessor(std::string key, const Type& type, std::int32_t value)
    : valueType(TypeNames::GetFullName(type)), key(std::move(key)), value(value)
{
}

// ---- Reading

Value GraphDataStream::GetValue(std::span<const StreamAccessor> accessors, std::size_t& bytesLeft) const
{
    // There must be at least one accessor.
    const StreamAccessor& first = accessors[0];
    const auto fail = [&](const char* reason) {
        throw std::runtime_error(fmt::format("the stored {:.100} {:.100} can't be read: {}", first.valueType, first.key, reason));
    };
    // Compares before it subtracts, because the unsigned count would otherwise wrap around to a
    // huge one.
    const auto spend = [&](std::size_t bytes) { bytes > bytesLeft ? fail("there are too many values") : void(bytesLeft -= bytes); };

    const Type* const type = TypeNames::Find(first.valueType);
    if (!type && first.value == -1)
        return {}; // No object, for an input that takes those of an interface. Interfaces are no types here.
    if (!type)
        fail("there is no such type");
    if (!GraphHelper::IsList(*type)) {
        Value value;
        try {
            value = ConvertToValueObject(*type, first.value);
        } catch (const std::exception& exception) {
            // Thrown again with the type and key, which the conversion doesn't know.
            fail(exception.what());
        }
        // Only texts are charged by their size here. The bytes are spent once the text is read,
        // but its 16-bit length keeps a single one below 32 KiB.
        spend(value.GetType() == reflect::TypeOf<std::string>() ? value.As<std::string>().size() : 0);
        return value;
    }

    // The list's own accessor counts too: 3 elements need a span of at least 4.
    if (first.value < 0 || static_cast<std::size_t>(first.value) >= accessors.size())
        fail("elements are missing");
    // Paid before any element is read, so a great length fails early. Texts in the list are
    // charged for their bytes on top of this.
    spend(first.value * sizeof(Value));
    std::vector<Value> elements;
    // Each element sees its own accessor alone. A list within a list thus fails, as its elements
    // are missing, unless it is empty.
    for (const StreamAccessor& accessor : accessors.subspan(1, first.value))
        elements.push_back(GetValue({&accessor, 1}, bytesLeft));
    return GraphHelper::MakeList(*type, elements);
}

Value GraphDataStream::ConvertToValueObject(const Type& type, std::int32_t value) const
{
    // The number holds the bits of the float, not its rounded value: 1.0 is stored as 1065353216.
    if (type.kind == Kind::Float)
        return std::bit_cast<float>(value);
    if (type.kind == Kind::String)
        return ReadText(value);
    // Enumerators are stored by name, so they may change their numbers without harm to stored
    // graphs, but not their names.
    if (type.kind == Kind::Enum) {
        Value enumerator = reflect::Convert(ReadText(value), type);
        return enumerator.GetType() ? enumerator : throw std::runtime_error("it has no such value");
    }
    if (GraphHelper::IsVector(type))
        return Value::CopyOf(type, Find(value, type.size));
    if (&type == reflect::TypeOf<EaseEvent>()) {
        const std::optional<EaseEvent> event = EaseEvent::FromString(ReadText(value));
        return event ? Value(*event) : Value();
    }
    if (!type.IsA(*reflect::TypeOf<Object>()))
        return reflect::Convert(value, type); // Nothing for a box: what it holds is stored by its own type.

    // An index outside of the table, such as the -1 written for null, gives no object and no
    // error.
    Object* object = value >= 0 && static_cast<std::size_t>(value) < objectReferences.size() ? objectReferences[value].Get() : nullptr;
    // Layouts refer to a scene object and to its transform in the same way.
    if (const auto* component = CastTo<Component>(object); component && &type == reflect::TypeOf<SceneObject>())
        object = &component->GetSceneObject();
    else if (const auto* sceneObject = CastTo<SceneObject>(object); sceneObject && type.IsA(*reflect::TypeOf<Component>()))
        object = sceneObject->GetComponent(type);
    return object ? Value(Ref<Object>(object)) : Value();
}

const std::uint8_t* GraphDataStream::Find(std::int32_t place, std::size_t size) const
{
    // The size is compared with what is left behind the place, so no sum can overflow. With 10
    // bytes, place 8 and size 4, only 2 are left and it throws.
    if (place < 0 || static_cast<std::size_t>(place) > dataStream.size() || size > dataStream.size() - place)
        throw std::runtime_error("it lies outside of the stored bytes");
    return dataStream.data() + place;
}

std::string GraphDataStream::ReadText(std::int32_t place) const
{
    TextLength length = 0;
    // Copied rather than read through a pointer, since a text may begin at any byte and needn't be
    // aligned.
    std::memcpy(&length, Find(place, sizeof length), sizeof length);
    if (length < 1)
        return {};
    // The first check covered only the length. Now that it is known, the whole text must lie
    // within the bytes as well.
    const std::uint8_t* const text = Find(place, sizeof length + length) + sizeof length;
    return {text, text + length};
}

// ---- Writing

void GraphDataStream::AddValue(std::vector<StreamAccessor>& accessors, const std::string& key, const Type& type, const Value& value)
{
    if (!GraphHelper::IsList(type)) {
        if (const auto stored = AddValueToDataStream(type, value))
            accessors.emplace_back(key, type, *stored);
        return;
    }
    // A list without a value leaves no accessor, unlike an empty list, which is stored with the
    // length 0.
    if (!value.GetType())
        return;
    const std::vector<Value> elements = GraphHelper::GetElements(value);
    const std::size_t place = accessors.size();
    // The list comes before its elements, as GetValue expects: two floats at "12:CON" give
    // "12:CON" with the value 2, then "12:CON:0" and "12:CON:1".
    accessors.emplace_back(key, type, static_cast<std::int32_t>(elements.size()));
    for (std::size_t i = 0; i < elements.size(); ++i) {
        // An element in a box is stored by the type it really has, and an empty one by that of the
        // list.
        const Type& elementType =
            elements[i].GetType() ? GraphHelper::GetStoredType(*elements[i].GetType()) : GraphHelper::GetElementType(type);
        const auto stored = AddValueToDataStream(elementType, elements[i]);
        // Cutting back to place removes the list's accessor and those of the elements so far.
        // Bytes already added for them stay in the stream.
        if (!stored) // Its place in the list means something, so the list is nothing without it.
            return accessors.resize(place);
        accessors.emplace_back(fmt::format("{}:{}", key, i), elementType, *stored);
    }
}

std::optional<std::int32_t> GraphDataStream::AddValueToDataStream(const Type& type, const Value& value)
{
    // Objects, texts and boxes come before the test for a missing value, because they have a form
    // for nothing: -1 or an empty text. Other types are left out then.
    if (type.IsA(*reflect::TypeOf<Object>()))
        return GetObjectReferenceIndex(value.GetType() ? value.GetType()->elements->getObject(value.Data()) : nullptr);
    if (type.kind == Kind::String)
        return AddText(value.GetType() ? value.As<std::string>() : "");
    if (&type == reflect::TypeOf<Value>())
        return -1;
    if (!value.GetType())
        return {};
    if (type.kind == Kind::Float)
        return std::bit_cast<std::int32_t>(value.As<float>());
    if (type.kind == Kind::Enum) {
        const reflect::Enumerator* const enumerator = type.FindEnumerator(reflect::GetInteger(type, value.Data()));
        return enumerator ? AddText(enumerator->name) : std::nullopt;
    }
    if (GraphHelper::IsVector(type))
        return AddBytes({static_cast<const std::uint8_t*>(value.Data()), type.size});
    if (&type == reflect::TypeOf<EaseEvent>())
        return AddText(value.As<EaseEvent>().ToString());
    // What remains, such as integers and bools, must fit the number of the accessor itself.
    const Value number = reflect::Convert(value, *reflect::TypeOf<std::int32_t>());
    return number.GetType() ? std::optional(number.As<std::int32_t>()) : std::nullopt;
}

std::optional<std::int32_t> GraphDataStream::AddText(std::string_view text)
{
    if (text.size() > std::numeric_limits<TextLength>::max()) {
        Log::Error(fmt::format("A text of {} bytes is too long for a stored graph.", text.size()));
        return {};
    }
    // The text follows its two bytes of length, so "abc" takes 5 bytes.
    const auto length = static_cast<TextLength>(text.size());
    std::vector<std::uint8_t> bytes(sizeof length + text.size());
    std::memcpy(bytes.data(), &length, sizeof length);
    std::ranges::copy(text, bytes.begin() + sizeof length);
    return AddBytes(bytes);
}

std::int32_t GraphDataStream::AddBytes(std::span<const std::uint8_t> bytes)
{
    // A match needn't begin where another value does. An empty text is two zero bytes, and may
    // share them with a vector that holds zeros. Stored bytes must therefore never be changed in
    // place.
    const auto searched = std::span(dataStream).first(std::min(dataStream.size(), searchedBytes));
    if (const auto found = std::ranges::search(searched, bytes); !found.empty())
        return static_cast<std::int32_t>(found.begin() - searched.begin());
    const std::size_t place = dataStream.size();
    dataStream.insert(dataStream.end(), bytes.begin(), bytes.end());
    return static_cast<std::int32_t>(place);
}

std::int32_t GraphDataStream::GetObjectReferenceIndex(Object* object)
{
    // Matches the reading side, where -1 is no object.
    if (!object)
        return -1;
    // An object that several inputs use gets one entry, and all of them store its index. Entries
    // must keep their order, as accessors refer to them by it.
    const auto found = std::ranges::find(objectReferences, object, &Ref<Object>::Get);
    if (found != objectReferences.end())
        return static_cast<std::int32_t>(found - objectReferences.begin());
    objectReferences.emplace_back(object);
    return static_cast<std::int32_t>(objectReferences.size() - 1);
}

} // namespace Zub

#include "graph/runtime/GraphDataStream.described.h"
