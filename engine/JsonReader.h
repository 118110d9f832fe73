// JsonReader.h: the walk that fills described values from JSON, whatever the JSON is read from.
#pragma once

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <optional>
#include <stdexcept>

#include <fmt/core.h>

#include "engine/Json.h"
#include "engine/NearNames.h"
#include "engine/Utf8.h"

/// The reason alone: whoever began the reading adds the place and throws a JsonError.
[[noreturn]] inline void FailReading(const char* reason)
{
    throw std::runtime_error(reason);
}

/// Finds fields fast when a text has them in the order of declaration, as written ones do.
class JsonFieldFinder
{
public:
    explicit JsonFieldFinder(const reflect::Type& type) : type(type), fields(type.AllFields()) {}

    const reflect::Field* Find(std::string_view name)
    {
        // Without the check for an empty name, "" would match a field whose key is empty.
        if (next < fields.size() && (fields[next]->name == name || (fields[next]->key == name && !name.empty())))
            return fields[next++];
        const reflect::Field* field = type.FindField(name);
        // The guess goes on behind the field that was found: if c of the fields a, b, c, d comes
        // first, next becomes 3 and d is then found at once. An unknown name leaves next alone, so
        // one strange key doesn't spoil the guess.
        if (field)
            next = static_cast<std::size_t>(std::ranges::find(fields, field) - fields.begin()) + 1;
        return field;
    }

private:
    const reflect::Type& type;
    std::span<const reflect::Field* const> fields;
    std::size_t next = 0;
};

/// Json is a value that is cheap to copy and may be readable only once:
///     bool IsNull(), IsText();
///     std::optional<...> GetBool(), GetInteger(), GetUnsigned(), GetDouble();
///     std::optional<std::string_view> GetText(std::string& buffer);
///     bool ForEachElement(visit(Json)), ForEachMember(visit(std::string_view name, Json));    false if it is no list, or no object
/// Names stay valid until the object ends. A Json with rules of its own for some types has also:
///     bool ReadSpecially(JsonReader<Json>& reader, const reflect::Type& type, void* value);    false if this type has none
template<class Json>
class JsonReader
{
    using Kind = reflect::Kind;
    using Type = reflect::Type;

public:
    explicit JsonReader(const JsonReading& how) : how(how) {}

    // The value must already be constructed and of the given type, since it is assigned to or
    // filled in place. On failure an exception leaves it partly filled.
    void Read(Json json, const Type& type, void* value)
    {
        // The path has a step for each open list or object. A value inside 200 of them is still
        // read, and one inside 201 fails.
        if (path.size() > MaximumJsonDepth)
            FailReading("this is nested too deeply");
        // This comes before the test for null, so that a Json with rules of its own can treat null
        // in its own way.
        if constexpr (requires { json.ReadSpecially(*this, type, value); }) {
            if (json.ReadSpecially(*this, type, value))
                return;
        }
        // Null goes no further, so neither readReference nor a class's fromJson is called for it
        // below.
        if (json.IsNull())
            return Clear(type, value);
        switch (type.kind) {
        case Kind::Bool:
            *static_cast<bool*>(value) = Expect(json.GetBool(), "true or false is expected");
            break;
        case Kind::Integer:
            ReadInteger(json, type, value);
            break;
        case Kind::Float:
            *static_cast<float*>(value) = ReadFloat(json);
            break;
        case Kind::Double:
            *static_cast<double*>(value) = ReadReal(json);
            break;
        case Kind::Enum:
            // A text is only looked up as a name here, even "2". Map keys differ: there, ReadKey
            // takes "2" as a number.
            if (json.IsText())
                ReadEnumerator(ReadText(json), type, value);
            else
                ReadInteger(json, type, value);
            break;
        case Kind::String:
            *static_cast<std::string*>(value) = ReadText(json);
            break;
        case Kind::Utf16String:
            *static_cast<std::u16string*>(value) = ToUtf16(ReadText(json));
            break;
        case Kind::Bytes:
            ReadBytes(json, *static_cast<std::vector<std::uint8_t>*>(value));
            break;
        case Kind::Flags:
            ReadFlags(json, *static_cast<std::vector<bool>*>(value));
            break;
        case Kind::List:
            ReadList(json, type, value);
            break;
        case Kind::Set:
            ReadSet(json, type, value);
            break;
        case Kind::Map:
            ReadMap(json, type, value);
            break;
        case Kind::Optional:
            Read(json, *type.elements->value, type.elements->add(value, nullptr));
            break;
        case Kind::Class:
            ReadClass(json, type, value);
            break;
        case Kind::Reference: {
            // The new object is filled completely before the pointer is set. If reading fails, the
            // pointer still leads to what it led to before, and others who share the old object
            // never see it change.
            const std::shared_ptr<void> object = type.elements->value->Create();
            Read(json, *type.elements->value, object.get());
            type.elements->setPointee(value, object);
            break;
        }
        case Kind::Object:
            if (how.readReference)
                how.readReference(ToTree(json), type, value);
            break;
        // The value keeps what it holds, and the JSON is not looked at, whatever it is.
        case Kind::Callback:
        case Kind::Other:
            break;
        }
    }

    JsonValue ToTree(Json json)
    {
        if constexpr (requires { json.GetTree(); })
            return json.GetTree();
        else
            return MakeTree(json);
    }

    /// Where the reading stopped: "data[3].cost"
    std::string GetPath() const
    {
        // The keys are views into names that the Json owns, so this must be called while those
        // names are still valid.
        std::string text;
        for (const Step& step : path) {
            // A step in a list has a default key, whose data is null. The steps "data", 3 and
            // "cost" give "data", then "data[3]", then "data[3].cost".
            if (step.key.data())
                text += fmt::format("{}{:.100}", text.empty() ? "" : ".", step.key);
            else
                text += fmt::format("[{}]", step.index);
        }
        return text;
    }

private:
    struct Step {
        std::string_view key;
        std::size_t index = 0;
    };

    template<class T>
    static T Expect(const std::optional<T>& value, const char* otherwise)
    {
        if (!value)
            FailReading(otherwise);
        return *value;
    }

    JsonValue MakeTree(Json json)
    {
        // MakeTree calls itself without going through Read, so it needs the depth check as well.
        if (path.size() > MaximumJsonDepth)
            FailReading("this is nested too deeply");
        if (json.IsNull())
            return {};
        // The view may lie in the shared buffer. The JsonValue made from it copies the text, so
        // the next text can't change it.
        if (json.IsText())
            return ReadText(json);
        if (const auto value = json.GetBool())
            return *value;
        // The order matters: a whole number stays exact as std::int64_t if it fits, one from 2^63
        // on is left to GetUnsigned, and only what neither gives becomes a double.
        if (const auto value = json.GetInteger())
            return *value;
        if (const auto value = json.GetUnsigned())
            return *value;
        if (const auto value = json.GetDouble())
            return *value;
        JsonValue::List list;
        if (ForEachElement(json, [&](Json element) { list.push_back(MakeTree(element)); })) {
            list.shrink_to_fit();
            return list;
        }
        JsonValue::Members object;
        // If a key stands twice, the last value wins, and neither handWritten nor faults is asked,
        // unlike in ReadMap.
        if (!ForEachMember(json, [&](std::string_view key, Json member) { object[key] = MakeTree(member); }))
            FailReading("a value is expected");
        object.shrink_to_fit();
        return object;
    }

    /// After an exception, the path still leads to where it was thrown.
    template<class Visit>
    bool ForEachElement(Json& json, Visit visit)
    {
        // The step is pushed before it is known whether this is a list, and popped again if it
        // isn't, so a caller can try ForEachMember next.
        path.push_back({});
        const bool isList = json.ForEachElement([&](Json element) {
            visit(element);
            // The index is raised after the visit, so that it is the element's own during it. The
            // step is fetched anew through back() because nested steps may have moved the vector's
            // memory.
            ++path.back().index;
        });
        path.pop_back();
        return isList;
    }
    template<class Visit>
    bool ForEachMember(Json& json, Visit visit)
    {
        path.push_back({});
        const bool isObject = json.ForEachMember([&](std::string_view key, Json member) {
            // One step serves all members of the object in turn. The key is set before the visit,
            // so that an error inside names the right member.
            path.back().key = key;
            visit(key, member);
        });
        path.pop_back();
        return isObject;
    }

    // The result may point into buffer, which the next call overwrites. Callers must copy or use
    // it before they read another text.
    std::string_view ReadText(Json& json) { return Expect(json.GetText(buffer), "a text is expected"); }

    static double ReadReal(Json& json) { return Expect(json.GetDouble(), "a number is expected"); }

    static float ReadFloat(Json& json)
    {
        const double real = ReadReal(json);
        const auto rounded = static_cast<float>(real);
        // 1e39 is finite as a double but infinite as a float, so it is refused. An infinity that
        // the Json itself gives passes, and a tiny number such as 1e-50 becomes 0 without an
        // error.
        if (std::isinf(rounded) && !std::isinf(real))
            FailReading("the number is too large or too small");
        return rounded;
    }

    static void ReadInteger(Json& json, const Type& type, void* value)
    {
        // Numbers from 2^63 on don't fit the std::int64_t used below, so this type has a path of
        // its own. Here 5.0 is not tried as a double.
        if (type.size == sizeof(std::uint64_t) && !type.isSigned) {
            const std::uint64_t number = Expect(json.GetUnsigned(), "a whole number from 0 on is expected");
            std::memcpy(value, &number, sizeof(number));
            return;
        }
        std::optional<std::int64_t> number = json.GetInteger();
        if (!number) { // Some programs write whole numbers as 5.0.
            const double real = Expect(json.GetDouble(), "a whole number is expected");
            // 5.0 becomes 5, while 5.5 fails. Up to 1e15 a double holds each whole number exactly
            // and the cast can't overflow. NaN fails the first comparison, as it equals nothing,
            // and infinity fails the second.
            if (real != std::trunc(real) || std::abs(real) > 1e15)
                FailReading("a whole number is expected");
            number = static_cast<std::int64_t>(real);
        }
        if (!reflect::SetInteger(type, value, *number))
            FailReading("the number is too large or too small");
    }

    static void ReadEnumerator(std::string_view name, const Type& type, void* value)
    {
        const reflect::Enumerator* enumerator = type.FindEnumerator(name);
        if (!enumerator)
            throw std::runtime_error(fmt::format("{} has no {:.100}{}", type.name, name, ListNearNames(name, type.enumerators)));
        reflect::SetInteger(type, value, enumerator->value);
    }

    void ReadBytes(Json& json, std::vector<std::uint8_t>& bytes)
    {
        // The old bytes are gone even if the JSON turns out to be no list, and a bad byte leaves
        // those before it in place.
        bytes.clear();
        if (!ForEachElement(json, [&](Json byte) { ReadInteger(byte, *reflect::TypeOf<std::uint8_t>(), &bytes.emplace_back()); }))
            FailReading("a list is expected");
    }

    void ReadFlags(Json& json, std::vector<bool>& flags)
    {
        flags.clear();
        // The elements of a std::vector<bool> are packed bits without addresses, so Read can't
        // fill them in place as it does for other lists.
        if (!ForEachElement(json, [&](Json flag) { flags.push_back(Expect(flag.GetBool(), "true or false is expected")); }))
            FailReading("a list is expected");
    }

    /// Reads what is added to a list or map, and takes it back if it is a record that must be left out.
    void ReadAdded(Json json, const reflect::Elements& elements, void* container, const void* key)
    {
        const std::size_t size = elements.size(container);
        void* const element = elements.add(container, key);
        // If the size didn't grow, the key was there already and element is the older value. For
        // {"a": 1, "a": 2}, the second add leaves the size at 1.
        if (elements.size(container) == size && !ReplaceValue(*elements.value, element))
            return;
        const bool isRecord = elements.value->kind == Kind::Class || elements.value->kind == Kind::Reference;
        // Errors in other values go on to the nearest record around them that stands in a list or
        // map. In [[1, "x"]], read as lists of numbers, "x" passes through both lists.
        if (!how.faults || !isRecord)
            return Read(json, *elements.value, element);
        const std::size_t depth = path.size();
        try {
            // Read would accept null and leave a default record in the container. When faults are
            // collected, such a record is noted and left out instead.
            if (json.IsNull())
                FailReading("a record is expected");
            Read(json, *elements.value, element);
        } catch (const std::exception& error) {
            how.faults->leftOut.push_back(fmt::format("{}: {}", GetPath(), error.what()));
            // The path is noted first and only then cut back to the container's step, which
            // ForEachElement goes on counting. The index follows the text, not the container: if
            // data[3] is left out, data[4] becomes element 3 but is still called data[4].
            path.resize(depth);
            // This removes only what this call has added: with faults given, a key that was there
            // before has already returned above.
            elements.takeBack(container, key);
        }
    }

    /// For a key that stands twice in a map. The server's last word counts, and what people write has a mistake there: false if the second
    /// value is left out.
    bool ReplaceValue(const Type& type, void* value)
    {
        constexpr const char* reason = "this key stands there twice";
        // This is asked before handWritten, so with both set the fault is noted and reading goes
        // on. {"a": 1, "a": 2} then gives 1; with neither set it gives 2.
        if (how.faults) {
            how.faults->leftOut.push_back(fmt::format("{}: {}", GetPath(), reason));
            return false;
        }
        if (how.handWritten)
            FailReading(reason);
        // The value starts afresh, or fields that the second record lacks would keep what the
        // first one gave them.
        type.lifetime.destroy(value);
        type.lifetime.construct(value);
        return true;
    }

    void ReadList(Json& json, const Type& type, void* list)
    {
        const reflect::Elements& elements = *type.elements;
        // A std::array has neither clear nor add. Elements that the text doesn't reach keep what
        // they hold: 7, 8, 9 read from [1, 2] becomes 1, 2, 9. Surplus elements are ignored.
        if (elements.clear)
            elements.clear(list);
        const auto readElement = [&](Json element) {
            if (elements.add)
                ReadAdded(element, elements, list, nullptr);
            else if (const std::size_t index = path.back().index; index < elements.size(list)) // A std::array: its elements are there.
                Read(element, *elements.value, static_cast<std::byte*>(list) + index * elements.value->size);
        };
        if (!ForEachElement(json, readElement))
            FailReading("a list is expected");
    }

    void ReadSet(Json& json, const Type& type, void* set)
    {
        const reflect::Elements& elements = *type.elements;
        elements.clear(set);
        const auto readElement = [&](Json element) {
            // An element must be complete before it is added, since its value decides its place in
            // the set. A bad element is not left out here, even with faults given: the error goes
            // on to the record around the set.
            const std::shared_ptr<void> key = elements.value->Create();
            Read(element, *elements.value, key.get());
            elements.add(set, key.get());
        };
        if (!ForEachElement(json, readElement))
            FailReading("a list is expected");
    }

    void ReadMap(Json& json, const Type& type, void* map)
    {
        const reflect::Elements& elements = *type.elements;
        elements.clear(map);
        const auto readMember = [&](std::string_view name, Json member) {
            // ReadKey has no case for plain strings and would refuse them, so they must be handled
            // here.
            if (elements.key->kind == Kind::String) {
                const std::string key(name);
                return ReadAdded(member, elements, map, &key);
            }
            // The key must outlive ReadAdded, which may need it again to take the element back.
            const std::shared_ptr<void> key = elements.key->Create();
            ReadKey(name, *elements.key, key.get());
            ReadAdded(member, elements, map, key.get());
        };
        if (!ForEachMember(json, readMember))
            FailReading("an object is expected");
    }

    static void ReadKey(std::string_view text, const Type& type, void* key)
    {
        if (type.hooks.fromJson)
            return type.hooks.fromJson(key, text);
        switch (type.kind) {
        case Kind::Utf16String:
            *static_cast<std::u16string*>(key) = ToUtf16(text);
            return;
        case Kind::Bool:
            *static_cast<bool*>(key) = text == "true";
            // Both arms are void: any text other than these two words fails.
            return text == "true" || text == "false" ? void() : FailReading("the key does not fit");
        case Kind::Float:
            *static_cast<float*>(key) = ReadNumberKey<float>(text);
            return;
        case Kind::Double:
            *static_cast<double*>(key) = ReadNumberKey<double>(text);
            return;
        case Kind::Enum:
            // "Red" is looked up as a name, while "2" and "-1" fall through to be read as numbers.
            // An empty key falls through, too, and fails in ReadNumberKey.
            if (!text.empty() && text.front() != '-' && !(text.front() >= '0' && text.front() <= '9'))
                return ReadEnumerator(text, type, key);
            [[fallthrough]];
        case Kind::Integer: {
            const bool isLarge = type.size == sizeof(std::uint64_t) && !type.isSigned;
            // SetInteger takes a std::int64_t, so a large unsigned number travels as the signed
            // one with the same bits: 2^64 - 1 as -1. A key "-1" for such a type already fails in
            // ReadNumberKey, since std::from_chars takes no minus sign for unsigned types.
            const auto number = isLarge ? static_cast<std::int64_t>(ReadNumberKey<std::uint64_t>(text)) : ReadNumberKey<std::int64_t>(text);
            return reflect::SetInteger(type, key, number) ? void() : FailReading("the key does not fit");
        }
        default:
            FailReading("the key does not fit");
        }
    }

    template<class T>
    static T ReadNumberKey(std::string_view text)
    {
        T number{};
        const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
        // The whole key must be the number: "12a" stops early, and an empty text, a leading space
        // or a plus sign is an error.
        if (error != std::errc() || end != text.end())
            FailReading("the key does not fit");
        return number;
    }

    void ReadClass(Json& json, const Type& type, void* object)
    {
        // Such a class takes over completely: its fields are not walked, and afterDeserialize is
        // not called from here.
        if (type.hooks.fromJson)
            return type.hooks.fromJson(object, ToTree(json));
        JsonFieldFinder fields(type);
        const auto readMember = [&](std::string_view name, Json member) {
            const reflect::Field* field = fields.Find(name);
            // A field that isn't serialized counts as unknown for hand-written text unless
            // transientFields is set. Otherwise it is skipped silently, and only names without any
            // field get into unknownKeys.
            if (field && (field->serialized || how.transientFields))
                Read(member, *field->type, field->In(object));
            else if (how.handWritten)
                throw std::runtime_error(fmt::format("{} has no such field{}", type.name, ListNearFields(name, type)));
            else if (how.faults && !field)
                how.faults->unknownKeys.insert(fmt::format("{}.{:.100}", type.name, name));
        };
        const auto readElement = [&](Json element) {
            const std::size_t index = path.back().index;
            // Elements go by their index in AllFields, whether the field is serialized or not. Too
            // few leave the remaining fields as they are; one too many is an error, unlike in a
            // std::array.
            if (index >= type.AllFields().size())
                FailReading("the list is too long");
            Read(element, *type.AllFields()[index]->type, type.AllFields()[index]->In(object));
        };
        if (!ForEachMember(json, readMember) && !(how.handWritten && ForEachElement(json, readElement)))
            FailReading("an object is expected");
        // This runs only after all members were read without an exception, so classes held in
        // fields have had their own call before.
        if (type.hooks.afterDeserialize)
            type.hooks.afterDeserialize(object);
    }

    static void Clear(const Type& type, void* value)
    {
        // These become new, default values. Lists, sets, maps and optionals go through clear
        // below, while numbers, classes and a std::array, which has no clear, stay as they are.
        if (type.kind == Kind::String || type.kind == Kind::Utf16String || type.kind == Kind::Bytes || type.kind == Kind::Flags ||
            type.kind == Kind::Reference || type.kind == Kind::Object) {
            type.lifetime.destroy(value);
            type.lifetime.construct(value);
        } else if (type.elements && type.elements->clear) {
            type.elements->clear(value);
        }
    }

    // Only a reference is kept, so the JsonReading must outlive the reader.
    const JsonReading& how;
    // Outermost step first. An exception leaves the steps in place for GetPath, so whoever catches
    // one and reads on must cut the path back, as ReadAdded does.
    std::vector<Step> path;
    std::string buffer;
};
