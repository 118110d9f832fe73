/*
 * Turns values into JSON by appending to the one string text, either from a described type and a
 * pointer or from a JsonValue tree. The Write for described values picks a writer by kind, and the
 * writers call Write again for elements, fields and pointees, so nesting is plain recursion.
 * Commas need no state of their own, since Separate reads the end of text. Hooks and named
 * references hand over a JsonValue, which leads from the first walk into the second. The virtual
 * methods are the places where a derived writer changes the form.
 */
#include "engine/JsonWriter.h"

#include <array>
#include <charconv>
#include <cmath>

#include <fmt/core.h>

#include "engine/Utf8.h"

using reflect::Kind;
using reflect::Type;

void JsonWriter::Write(const Type& type, const void* value)
{
    // The matching decrement is at the end of this method, so each case has to leave the switch
    // with break, not return.
    if (++depth > MaximumJsonDepth)
        throw JsonError("A value is nested too deeply to be written, or contains itself.");
    // The elements of containers are reached through functions that could change them, but don't.
    void* container = const_cast<void*>(value);
    switch (type.kind) {
    case Kind::Bool:
        WriteBool(*static_cast<const bool*>(value));
        break;
    case Kind::Integer:
        WriteInteger(type, value);
        break;
    case Kind::Float:
        WriteReal(*static_cast<const float*>(value));
        break;
    case Kind::Double:
        WriteReal(*static_cast<const double*>(value));
        break;
    case Kind::Enum:
        WriteEnumerator(type, value);
        break;
    case Kind::String:
        WriteText(*static_cast<const std::string*>(value));
        break;
    case Kind::Utf16String:
        WriteText(ToUtf8(*static_cast<const std::u16string*>(value)));
        break;
    case Kind::Bytes:
        WriteBytes(*static_cast<const std::vector<std::uint8_t>*>(value));
        break;
    case Kind::Flags:
        // The elements of a vector<bool> are bits without an address, so they can't go through
        // Write, which needs a pointer.
        WriteList(*static_cast<const std::vector<bool>*>(value), [&](bool flag) { WriteBool(flag); });
        break;
    case Kind::List:
    case Kind::Set:
        text += '[';
        type.elements->ForEach(container, [&](const void*, void* element) {
            Separate();
            Write(*type.elements->value, element);
        });
        text += ']';
        break;
    case Kind::Map:
        text += '{';
        type.elements->ForEach(container, [&](const void* key, void* element) {
            Separate();
            WriteKey(*type.elements->key, key);
            text += ':';
            Write(*type.elements->value, element);
        });
        text += '}';
        break;
    case Kind::Optional:
        // An optional has no brackets: a value stands there bare, and an empty one is null.
        if (type.elements->size(value) == 0)
            text += "null";
        type.elements->ForEach(container, [&](const void*, void* element) { Write(*type.elements->value, element); });
        break;
    case Kind::Reference: {
        // The type comes with the pointee, so what is written follows the object found there.
        const reflect::Pointee pointee = type.elements->getPointee(value);
        pointee.object ? Write(*pointee.type, pointee.object) : void(text += "null");
        break;
    }
    case Kind::Object:
        WriteReference(type, value);
        break;
    case Kind::Class:
        WriteClass(type, container);
        break;
    // Fields of these kinds are left out by CanWrite, but an element of a list still needs
    // something in its place.
    case Kind::Callback:
    case Kind::Other:
        text += "null";
        break;
    }
    --depth;
}

// A JsonValue that holds none of the types asked for becomes null. Reals and texts go through the
// virtual writers, so a derived form applies here too.
void JsonWriter::Write(const JsonValue& json)
{
    if (const auto* value = json.TryGet<bool>())
        WriteBool(*value);
    else if (const auto* number = json.TryGet<std::int64_t>())
        WriteNumber(*number);
    else if (const auto* large = json.TryGet<std::uint64_t>())
        WriteNumber(*large);
    else if (const auto* real = json.TryGet<double>())
        WriteReal(*real);
    else if (const auto* string = json.TryGet<std::string>())
        WriteText(*string);
    else if (const auto* list = json.TryGet<JsonValue::List>())
        WriteList(*list, [&](const JsonValue& element) { Write(element); });
    else if (const auto* object = json.TryGet<JsonValue::Members>())
        WriteObject(*object);
    else
        text += "null";
}

void JsonWriter::Separate()
{
    // Right after an opening bracket comes the first element. A text that ends in a bracket
    // doesn't mislead this, because its closing quote comes last: after ["[" the last character is
    // a quote. A bracket must have been opened before the call, since text.back() needs a
    // character.
    if (text.back() != '[' && text.back() != '{')
        text += ',';
}

template<class List, class WriteElement>
void JsonWriter::WriteList(const List& list, WriteElement writeElement)
{
    text += '[';
    for (const auto& element : list) {
        Separate();
        writeElement(element);
    }
    text += ']';
}

void JsonWriter::WriteObject(const JsonValue::Members& object)
{
    text += '{';
    for (const auto& [key, value] : object) {
        Separate();
        WriteText(key);
        text += ':';
        Write(value);
    }
    text += '}';
}

void JsonWriter::WriteClass(const Type& type, void* object)
{
    // This hook replaces everything else: neither beforeSerialize nor the fields are used.
    if (type.hooks.toJson) {
        JsonValue json;
        type.hooks.toJson(object, json);
        return Write(json);
    }
    // The hook may change the object, so it has to run before any field is read.
    if (type.hooks.beforeSerialize)
        type.hooks.beforeSerialize(object);
    text += '{';
    WriteFields(type, object);
    text += '}';
}

void JsonWriter::WriteReference(const Type& type, const void* reference)
{
    Object* object = type.elements->getObject(reference);
    // A null reference, or a writer without nameObject, passes on a default JsonValue.
    Write(object && how.nameObject ? how.nameObject(*object) : JsonValue());
}

void JsonWriter::WriteBytes(const std::vector<std::uint8_t>& bytes)
{
    // The bytes 1 and 255 become [1,255].
    WriteList(bytes, [&](int byte) { WriteNumber(byte); });
}

void JsonWriter::WriteFields(const Type& type, const void* object)
{
    // Base fields go into the same braces as the others. Separate still works across the calls, as
    // text ends in { until some class has written a field.
    if (type.base && !how.basesLast)
        WriteFields(*type.base, object);
    for (const reflect::Field& field : type.members->fields) {
        // Skipped before Separate, or a comma would be left without a field.
        if (!field.serialized || !CanWrite(*field.type))
            continue;
        Separate();
        WriteText(field.key.empty() ? field.name : field.key);
        text += ':';
        Write(*field.type, field.In(object));
    }
    if (type.base && how.basesLast)
        WriteFields(*type.base, object);
}

bool JsonWriter::CanWrite(const Type& type) const
{
    return type.kind != Kind::Callback && type.kind != Kind::Other && (type.kind != Kind::Object || how.nameObject);
}

void JsonWriter::WriteKey(const Type& type, const void* key)
{
    // This relies on the order of Kind: whatever is declared after Utf16String is refused unless
    // it has a toJson hook.
    if (type.kind > Kind::Utf16String && !type.hooks.toJson)
        throw JsonError("Only numbers and texts can be keys in JSON.");
    const std::size_t begin = text.size();
    if (type.kind == Kind::Float)
        WriteNumber(*static_cast<const float*>(key)); // Where an infinite value would become null, a key stays what it is.
    else if (type.kind == Kind::Double)
        WriteNumber(*static_cast<const double*>(key));
    else
        Write(type, key);
    // What was written as a text has its quotes already; the rest gets them now, so that the key 5
    // becomes "5". This looks at the output, not the kind, because a hook or a derived
    // WriteEnumerator may have written a text.
    if (text[begin] != '"') {
        text.insert(begin, 1, '"');
        text += '"';
    }
}

void JsonWriter::WriteEnumerator(const Type& type, const void* value)
{
    WriteInteger(type, value);
}

void JsonWriter::WriteBool(bool value)
{
    text += value ? "true" : "false";
}

void JsonWriter::WriteInteger(const Type& type, const void* value)
{
    // An unsigned number beyond the signed range is negative here, and the cast restores it: -1
    // becomes 18446744073709551615.
    const std::int64_t number = reflect::GetInteger(type, value);
    type.isSigned ? WriteNumber(number) : WriteNumber(static_cast<std::uint64_t>(number));
}

// Float has its own overload because the shortest digits depend on the type: 0.1f gives 0.1, but
// widened to double it would give 0.10000000149011612.
void JsonWriter::WriteReal(float value)
{
    WriteStandardReal(value);
}

void JsonWriter::WriteReal(double value)
{
    WriteStandardReal(value);
}

/// A whole number keeps its ".0", so that it reads back as a real one. JSON has no infinity.
template<class Real>
void JsonWriter::WriteStandardReal(Real value)
{
    if (!std::isfinite(value)) {
        text += "null";
        return;
    }
    // The search starts here, since earlier text may contain points and letters. 3 becomes 3.0,
    // while 1e+20 stays.
    const std::size_t begin = text.size();
    WriteNumber(value);
    if (text.find_first_of(".e", begin) == std::string::npos)
        text += ".0";
}

template<class Number>
void JsonWriter::WriteNumber(Number number)
{
    // Enough for the longest results: 20 characters for a 64-bit integer, 24 for a double such as
    // -1.7976931348623157e+308. So the error code isn't looked at.
    std::array<char, 32> digits;
    text.append(digits.data(), std::to_chars(digits.begin(), digits.end(), number).ptr);
}

void JsonWriter::WriteText(std::string_view string)
{
    text += '"';
    for (std::size_t i = 0; i < string.size();) {
        // A byte below 0x80 is a whole character. Others are decoded by NextCodePoint, which has
        // to move i on, as the loop has no step of its own.
        const char32_t codePoint = static_cast<signed char>(string[i]) >= 0 ? string[i++] : NextCodePoint(string, i);
        const char letter = codePoint < 0x80 ? JsonEscapes[codePoint] : '\0';
        if (letter && letter != '/') // The slash needs none.
            (text += '\\') += letter;
        else if (codePoint < ' ' || IsHighSurrogate(codePoint) || IsLowSurrogate(codePoint))
            text += fmt::format("\\u{:04x}", static_cast<std::uint32_t>(codePoint));
        else if (codePoint < 0x80)
            text += static_cast<char>(codePoint);
        else
            AppendCodePoint(text, codePoint);
    }
    text += '"';
}
