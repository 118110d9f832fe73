#include "engine/Json.h"

#include <charconv>
#include <cmath>
#include <cstring>

#include <fmt/core.h>
#include <simdjson.h>

#include "engine/Files.h"
#include "engine/Utf8.h"

namespace
{

using reflect::Field;
using reflect::Kind;
using reflect::Type;

/// Deep enough for any real text, and shallow enough for the stack.
constexpr std::size_t MaximumDepth = 200;

[[noreturn]] void Fail(const char* reason)
{
    throw std::runtime_error(reason);
}

/// The characters that may follow a backslash, and what they stand for.
constexpr std::string_view EscapeLetters = "\"\\bfnrt/";
constexpr std::string_view EscapedCharacters = "\"\\\b\f\n\r\t/";

// ---- Two kinds of JSON to read from, with the same functions

char32_t ReadHexUnit(const char* digits)
{
    std::uint16_t unit = 0;
    if (std::from_chars(digits, digits + 4, unit, 16).ptr != digits + 4)
        Fail("a \\u needs four hexadecimal digits");
    return unit;
}

/// Reads what follows a backslash and returns where it ends. Half a surrogate pair is kept.
const char* AppendEscaped(std::string& text, const char* escape)
{
    if (*escape != 'u') {
        const std::size_t letter = EscapeLetters.find(*escape);
        if (letter == std::string_view::npos)
            Fail("there is no such character after a backslash");
        text += EscapedCharacters[letter];
        return escape + 1;
    }
    const char32_t unit = ReadHexUnit(escape + 1);
    escape += 5;
    if (IsHighSurrogate(unit) && escape[0] == '\\' && escape[1] == 'u') {
        if (const char32_t low = ReadHexUnit(escape + 2); IsLowSurrogate(low)) {
            AppendCodePoint(text, 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00));
            return escape + 6;
        }
    }
    AppendCodePoint(text, unit);
    return escape;
}

/// The next quote or backslash; a string has one at its end.
const char* FindSpecial(const char* place)
{
    while (*place != '"' && *place != '\\')
        ++place;
    return place;
}

/// The string that begins there, behind its quote. It lies in the JSON itself, or in the buffer if it had escapes.
std::string_view Unescape(const char* begin, std::string& buffer)
{
    const char* end = FindSpecial(begin);
    if (*end == '"')
        return {begin, end};
    buffer.assign(begin, end);
    while (*end == '\\') {
        begin = AppendEscaped(buffer, end + 1);
        end = FindSpecial(begin);
        buffer.append(begin, end);
    }
    return buffer;
}

/// A value in a text, which can be read once and from front to back.
class TextValue
{
public:
    TextValue(simdjson::ondemand::value json) : json(json) {}

    bool IsNull() { return json.is_null(); }
    bool IsText() { return json.type().value() == simdjson::ondemand::json_type::string; }

    std::optional<bool> GetBool() { return Get(json.get_bool()); }
    std::optional<std::int64_t> GetInteger() { return Get(json.get_int64()); }
    std::optional<std::uint64_t> GetUnsigned() { return Get(json.get_uint64()); }
    std::optional<double> GetDouble() { return Get(json.get_double()); }
    std::optional<std::string_view> GetText(std::string& buffer)
    {
        simdjson::ondemand::raw_json_string text;
        if (json.get_raw_json_string().get(text) != simdjson::SUCCESS)
            return {};
        return Unescape(text.raw(), buffer);
    }

    /// False if it is no list, or no object.
    template<class Visit>
    bool ForEachElement(Visit visit)
    {
        simdjson::ondemand::array list;
        if (json.get_array().get(list) != simdjson::SUCCESS)
            return false;
        for (auto element : list)
            visit(TextValue(element.value()));
        return true;
    }
    template<class Visit>
    bool ForEachMember(Visit visit)
    {
        simdjson::ondemand::object object;
        if (json.get_object().get(object) != simdjson::SUCCESS)
            return false;
        for (auto member : object) {
            // The key must stay valid as long as the document, and is quicker to read where it stands.
            const char* begin = member.key().value().raw();
            const char* end = FindSpecial(begin);
            visit(*end == '"' ? std::string_view(begin, end) : member.unescaped_key().value(), TextValue(member.value()));
        }
        return true;
    }

private:
    template<class T>
    static std::optional<T> Get(simdjson::simdjson_result<T> result)
    {
        return result.error() == simdjson::SUCCESS ? std::optional(result.value_unsafe()) : std::nullopt;
    }

    simdjson::ondemand::value json;
};

class TreeValue
{
public:
    TreeValue(const JsonValue& json) : json(json) {}

    bool IsNull() const { return json.IsNull(); }
    bool IsText() const { return json.TryGet<std::string>(); }
    const JsonValue& GetTree() const { return json; }

    std::optional<bool> GetBool() const { return Get<bool>(); }
    std::optional<std::int64_t> GetInteger() const { return Get<std::int64_t>(); }
    std::optional<std::uint64_t> GetUnsigned() const
    {
        const auto* number = json.TryGet<std::int64_t>();
        return number && *number >= 0 ? std::optional<std::uint64_t>(*number) : std::nullopt;
    }
    std::optional<double> GetDouble() const
    {
        const auto* number = json.TryGet<std::int64_t>();
        return number ? static_cast<double>(*number) : Get<double>();
    }
    std::optional<std::string_view> GetText(std::string&) const
    {
        const auto* text = json.TryGet<std::string>();
        return text ? std::optional<std::string_view>(*text) : std::nullopt;
    }

    template<class Visit>
    bool ForEachElement(Visit visit) const
    {
        const auto* list = json.TryGet<JsonValue::List>();
        for (std::size_t i = 0; list && i < list->size(); ++i)
            visit(TreeValue((*list)[i]));
        return list;
    }
    template<class Visit>
    bool ForEachMember(Visit visit) const
    {
        const auto* object = json.TryGet<JsonValue::Members>();
        if (object) {
            for (const auto& [key, value] : *object)
                visit(key, TreeValue(value));
        }
        return object;
    }

private:
    template<class T>
    std::optional<T> Get() const
    {
        const T* value = json.TryGet<T>();
        return value ? std::optional(*value) : std::nullopt;
    }

    const JsonValue& json;
};

// ---- Reading

/// Finds fields fast when a text has them in the order of declaration, as written ones do.
class FieldFinder
{
public:
    explicit FieldFinder(const Type& type) : type(type), fields(type.AllFields()) {}

    const Field* Find(std::string_view name)
    {
        if (next < fields.size() && (fields[next]->name == name || fields[next]->key == name))
            return fields[next++];
        const Field* field = type.FindField(name);
        if (field)
            next = static_cast<std::size_t>(std::ranges::find(fields, field) - fields.begin()) + 1;
        return field;
    }

private:
    const Type& type;
    std::span<const Field* const> fields;
    std::size_t next = 0;
};

template<class Json>
class Reader
{
public:
    explicit Reader(const JsonReading& how) : how(how) {}

    void Read(Json json, const Type& type, void* value)
    {
        if (path.size() > MaximumDepth)
            Fail("this is nested too deeply");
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
            *static_cast<float*>(value) = static_cast<float>(ReadReal(json));
            break;
        case Kind::Double:
            *static_cast<double*>(value) = ReadReal(json);
            break;
        case Kind::Enum:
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
            const std::shared_ptr<void> object = type.elements->value->Create();
            Read(json, *type.elements->value, object.get());
            type.elements->setPointee(value, object);
            break;
        }
        case Kind::Object:
            if (how.readReference)
                how.readReference(ToTree(json), type, value);
            break;
        case Kind::Callback:
        case Kind::Other:
            break;
        }
    }

    JsonValue ToTree(Json json)
    {
        if constexpr (std::is_same_v<Json, TreeValue>)
            return json.GetTree();
        if (path.size() > MaximumDepth)
            Fail("this is nested too deeply");
        if (json.IsNull())
            return {};
        if (json.IsText())
            return ReadText(json);
        if (const auto value = json.GetBool())
            return *value;
        if (const auto value = json.GetInteger())
            return *value;
        if (const auto value = json.GetDouble())
            return *value;
        JsonValue::List list;
        if (ForEachElement(json, [&](Json element) { list.push_back(ToTree(element)); }))
            return list;
        JsonValue::Members object;
        if (!ForEachMember(json, [&](std::string_view key, Json member) { object[key] = ToTree(member); }))
            Fail("a value is expected");
        return object;
    }

    /// Where the reading stopped: "data[3].cost"
    std::string GetPath() const
    {
        std::string text;
        for (const Step& step : path) {
            if (step.key.data())
                text.append(text.empty() ? "" : ".").append(step.key);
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
            Fail(otherwise);
        return *value;
    }

    /// After an exception, the path still leads to where it was thrown.
    template<class Visit>
    bool ForEachElement(Json& json, Visit visit)
    {
        path.push_back({});
        const bool isList = json.ForEachElement([&](Json element) {
            visit(element);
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
            path.back().key = key;
            visit(key, member);
        });
        path.pop_back();
        return isObject;
    }

    std::string_view ReadText(Json& json) { return Expect(json.GetText(buffer), "a text is expected"); }

    static double ReadReal(Json& json) { return Expect(json.GetDouble(), "a number is expected"); }

    static void ReadInteger(Json& json, const Type& type, void* value)
    {
        if (type.size == sizeof(std::uint64_t) && !type.isSigned) {
            const std::uint64_t number = Expect(json.GetUnsigned(), "a whole number from 0 on is expected");
            std::memcpy(value, &number, sizeof(number));
            return;
        }
        std::optional<std::int64_t> number = json.GetInteger();
        if (!number) { // Some programs write whole numbers as 5.0.
            const double real = Expect(json.GetDouble(), "a whole number is expected");
            if (real != std::trunc(real) || std::abs(real) > 1e15)
                Fail("a whole number is expected");
            number = static_cast<std::int64_t>(real);
        }
        if (!reflect::SetInteger(type, value, *number))
            Fail("the number is too large or too small");
    }

    static void ReadEnumerator(std::string_view name, const Type& type, void* value)
    {
        const reflect::Enumerator* enumerator = type.FindEnumerator(name);
        if (!enumerator)
            throw std::runtime_error(fmt::format("{} has no {}", type.name, name));
        reflect::SetInteger(type, value, enumerator->value);
    }

    void ReadBytes(Json& json, std::vector<std::uint8_t>& bytes)
    {
        bytes.clear();
        if (!ForEachElement(json, [&](Json byte) { ReadInteger(byte, *reflect::TypeOf<std::uint8_t>(), &bytes.emplace_back()); }))
            Fail("a list is expected");
    }

    void ReadFlags(Json& json, std::vector<bool>& flags)
    {
        flags.clear();
        if (!ForEachElement(json, [&](Json flag) { flags.push_back(Expect(flag.GetBool(), "true or false is expected")); }))
            Fail("a list is expected");
    }

    void ReadList(Json& json, const Type& type, void* list)
    {
        const reflect::Elements& elements = *type.elements;
        if (elements.clear)
            elements.clear(list);
        const auto readElement = [&](Json element) {
            if (elements.add)
                Read(element, *elements.value, elements.add(list, nullptr));
            else if (const std::size_t index = path.back().index; index < elements.size(list)) // A std::array: its elements are there.
                Read(element, *elements.value, static_cast<std::byte*>(list) + index * elements.value->size);
        };
        if (!ForEachElement(json, readElement))
            Fail("a list is expected");
    }

    void ReadSet(Json& json, const Type& type, void* set)
    {
        const reflect::Elements& elements = *type.elements;
        elements.clear(set);
        const auto readElement = [&](Json element) {
            const std::shared_ptr<void> key = elements.value->Create();
            Read(element, *elements.value, key.get());
            elements.add(set, key.get());
        };
        if (!ForEachElement(json, readElement))
            Fail("a list is expected");
    }

    void ReadMap(Json& json, const Type& type, void* map)
    {
        const reflect::Elements& elements = *type.elements;
        elements.clear(map);
        const auto readMember = [&](std::string_view name, Json member) {
            if (elements.key->kind == Kind::String) {
                const std::string key(name);
                return Read(member, *elements.value, elements.add(map, &key));
            }
            const std::shared_ptr<void> key = elements.key->Create();
            ReadKey(name, *elements.key, key.get());
            Read(member, *elements.value, elements.add(map, key.get()));
        };
        if (!ForEachMember(json, readMember))
            Fail("an object is expected");
    }

    static void ReadKey(std::string_view text, const Type& type, void* key)
    {
        std::int64_t number = 0;
        const bool isNumber = std::from_chars(text.begin(), text.end(), number).ptr == text.end() && !text.empty();
        if (type.hooks.fromJson)
            type.hooks.fromJson(key, text);
        else if (type.kind == Kind::Enum && !isNumber)
            ReadEnumerator(text, type, key);
        else if ((type.kind != Kind::Integer && type.kind != Kind::Enum) || !isNumber || !reflect::SetInteger(type, key, number))
            Fail("the key does not fit");
    }

    void ReadClass(Json& json, const Type& type, void* object)
    {
        if (type.hooks.fromJson)
            return type.hooks.fromJson(object, ToTree(json));
        FieldFinder fields(type);
        const auto readMember = [&](std::string_view name, Json member) {
            const Field* field = fields.Find(name);
            if (field && field->serialized)
                Read(member, *field->type, field->In(object));
            else if (how.handWritten)
                throw std::runtime_error(fmt::format("{} has no such field", type.name));
        };
        const auto readElement = [&](Json element) {
            const std::size_t index = path.back().index;
            if (index >= type.AllFields().size())
                Fail("the list is too long");
            Read(element, *type.AllFields()[index]->type, type.AllFields()[index]->In(object));
        };
        if (!ForEachMember(json, readMember) && !(how.handWritten && ForEachElement(json, readElement)))
            Fail("an object is expected");
        if (type.hooks.afterDeserialize)
            type.hooks.afterDeserialize(object);
    }

    static void Clear(const Type& type, void* value)
    {
        if (type.kind == Kind::String || type.kind == Kind::Utf16String || type.kind == Kind::Bytes || type.kind == Kind::Flags ||
            type.kind == Kind::Reference || type.kind == Kind::Object) {
            type.lifetime.destroy(value);
            type.lifetime.construct(value);
        } else if (type.elements && type.elements->clear) {
            type.elements->clear(value);
        }
    }

    const JsonReading& how;
    std::vector<Step> path;
    std::string buffer;
};

/// Where a text goes wrong that simdjson refuses before it reads any value: at a byte that is not UTF-8, or in a string that the line
/// or the text ends.
std::size_t FindBrokenString(std::string_view text)
{
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find('\n', begin), text.size());
        const std::string_view line = text.substr(begin, end - begin);
        bool inString = false;
        for (std::size_t i = 0; i < line.size(); ++i) {
            if (line[i] == '\\')
                ++i;
            else if (line[i] == '"')
                inString = !inString;
        }
        if (inString || !simdjson::validate_utf8(line))
            return begin;
        begin = end + 1;
    }
    return 0;
}

/// read(reader, json) with the whole text as one value. Every failure becomes a JsonError.
template<class Read>
void Parse(std::string_view text, const JsonReading& how, Read read)
{
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    // As a list of one element, a text that is only a number or a string needs no code of its own.
    std::string padded;
    padded.reserve(text.size() + 2 + simdjson::SIMDJSON_PADDING);
    padded.append("[").append(text).append("]");
    const std::size_t size = padded.size();
    padded.resize(padded.capacity());

    simdjson::ondemand::parser parser;
    simdjson::ondemand::document document;
    Reader<TextValue> reader(how);
    std::string reason;
    const char* place = padded.data() + size;
    if (const auto error = parser.iterate(padded.data(), size, padded.size()).get(document)) {
        reason = simdjson::error_message(error);
        place = padded.data() + 1 + FindBrokenString(text);
    } else {
        try {
            std::size_t count = 0;
            for (auto element : document.get_array()) {
                if (++count > 1)
                    Fail("more follows after the end");
                read(reader, TextValue(element.value()));
            }
            if (count == 0)
                Fail("there is no value");
            if (document.current_location().error() != simdjson::OUT_OF_BOUNDS)
                Fail("more follows after the end");
            return;
        } catch (const std::exception& exception) {
            reason = exception.what();
            static_cast<void>(document.current_location().get(place)); // Fails at the end, where the place is already.
        }
    }
    const auto line = 1 + std::count(padded.c_str(), place, '\n');
    const std::string path = reader.GetPath();
    throw JsonError(fmt::format("{}:{}: {}{}{}", how.file.empty() ? "JSON" : how.file, line, path, path.empty() ? "" : ": ", reason));
}

// ---- Writing

class Writer
{
public:
    explicit Writer(const JsonWriting& how) : how(how) {}

    void Write(const Type& type, const void* value)
    {
        if (++depth > MaximumDepth)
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
            WriteList(*static_cast<const std::vector<std::uint8_t>*>(value), [&](int byte) { WriteNumber(byte); });
            break;
        case Kind::Flags:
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
                Write(*type.elements->value, element);
            });
            text += '}';
            break;
        case Kind::Optional:
            if (type.elements->size(value) == 0)
                text += "null";
            type.elements->ForEach(container, [&](const void*, void* element) { Write(*type.elements->value, element); });
            break;
        case Kind::Reference: {
            const reflect::Pointee pointee = type.elements->getPointee(value);
            pointee.object ? Write(*pointee.type, pointee.object) : void(text += "null");
            break;
        }
        case Kind::Object: {
            Object* object = type.elements->getObject(value);
            Write(object && how.nameObject ? how.nameObject(*object) : JsonValue());
            break;
        }
        case Kind::Class:
            WriteClass(type, container);
            break;
        case Kind::Callback:
        case Kind::Other:
            text += "null";
            break;
        }
        --depth;
    }

    void Write(const JsonValue& json)
    {
        if (const auto* value = json.TryGet<bool>())
            WriteBool(*value);
        else if (const auto* number = json.TryGet<std::int64_t>())
            WriteNumber(*number);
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

    std::string text;

private:
    /// Before every element but the first.
    void Separate()
    {
        if (text.back() != '[' && text.back() != '{')
            text += ',';
    }

    template<class List, class WriteElement>
    void WriteList(const List& list, WriteElement writeElement)
    {
        text += '[';
        for (const auto& element : list) {
            Separate();
            writeElement(element);
        }
        text += ']';
    }

    void WriteObject(const JsonValue::Members& object)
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

    void WriteClass(const Type& type, void* object)
    {
        if (type.hooks.toJson) {
            JsonValue json;
            type.hooks.toJson(object, json);
            return Write(json);
        }
        if (type.hooks.beforeSerialize)
            type.hooks.beforeSerialize(object);
        text += '{';
        WriteFields(type, object);
        text += '}';
    }

    void WriteFields(const Type& type, const void* object)
    {
        if (type.base && !how.basesLast)
            WriteFields(*type.base, object);
        for (const Field& field : type.members->fields) {
            const Kind kind = field.type->kind;
            if (!field.serialized || kind == Kind::Callback || kind == Kind::Other || (kind == Kind::Object && !how.nameObject))
                continue;
            Separate();
            WriteText(field.key.empty() ? field.name : field.key);
            text += ':';
            Write(*field.type, field.In(object));
        }
        if (type.base && how.basesLast)
            WriteFields(*type.base, object);
    }

    void WriteKey(const Type& type, const void* key)
    {
        const std::size_t begin = text.size();
        Write(type, key);
        if (text[begin] != '"') {
            text.insert(begin, 1, '"');
            text += '"';
        }
        text += ':';
    }

    void WriteEnumerator(const Type& type, const void* value)
    {
        const reflect::Enumerator* enumerator = how.enumeratorNames ? type.FindEnumerator(reflect::GetInteger(type, value)) : nullptr;
        enumerator ? WriteText(enumerator->name) : WriteInteger(type, value);
    }

    void WriteBool(bool value) { text += value ? "true" : "false"; }

    void WriteInteger(const Type& type, const void* value)
    {
        const std::int64_t number = reflect::GetInteger(type, value);
        type.isSigned ? WriteNumber(number) : WriteNumber(static_cast<std::uint64_t>(number));
    }

    /// A whole number keeps its ".0", so that it reads back as a real one. JSON has no infinity.
    template<class Real>
    void WriteReal(Real value)
    {
        if (!std::isfinite(value)) {
            text += "null";
            return;
        }
        const std::size_t begin = text.size();
        WriteNumber(value);
        if (text.find_first_of(".e", begin) == std::string::npos)
            text += ".0";
    }

    template<class Number>
    void WriteNumber(Number number)
    {
        std::array<char, 32> digits;
        text.append(digits.data(), std::to_chars(digits.begin(), digits.end(), number).ptr);
    }

    void WriteText(std::string_view string)
    {
        text += '"';
        for (std::size_t i = 0; i < string.size();) {
            const char32_t codePoint = static_cast<signed char>(string[i]) >= 0 ? string[i++] : NextCodePoint(string, i);
            const std::size_t escape = codePoint < 0x80 ? EscapedCharacters.find(static_cast<char>(codePoint)) : std::string::npos;
            if (escape < EscapedCharacters.size() - 1) // The slash needs none.
                (text += '\\') += EscapeLetters[escape];
            else if (codePoint < ' ' || IsHighSurrogate(codePoint) || IsLowSurrogate(codePoint))
                text += fmt::format("\\u{:04x}", static_cast<std::uint32_t>(codePoint));
            else if (codePoint < 0x80)
                text += static_cast<char>(codePoint);
            else
                AppendCodePoint(text, codePoint);
        }
        text += '"';
    }

    const JsonWriting& how;
    std::size_t depth = 0;
};

} // namespace

void ReadJson(std::string_view text, const Type& type, void* value, const JsonReading& how)
{
    Parse(text, how, [&](Reader<TextValue>& reader, TextValue json) { reader.Read(json, type, value); });
}

void JsonValue::Read(const Type& type, void* value, const JsonReading& how) const
{
    Reader<TreeValue> reader(how);
    try {
        reader.Read(*this, type, value);
    } catch (const std::exception& error) {
        const std::string path = reader.GetPath();
        throw JsonError(fmt::format("{}{}{}", path, path.empty() ? "" : ": ", error.what()));
    }
}

void ReadJsonFile(const std::filesystem::path& path, const Type& type, void* value, JsonReading how)
{
    const auto text = Files::Read(path);
    if (!text)
        throw JsonError(fmt::format("There is no file {}.", path.string()));
    how.file = path.string();
    ReadJson(*text, type, value, how);
}

std::string ToJson(const Type& type, const void* value, const JsonWriting& how)
{
    Writer writer(how);
    writer.Write(type, value);
    return std::move(writer.text);
}

JsonValue JsonValue::Parse(std::string_view text, std::string file)
{
    JsonValue tree;
    ::Parse(text, {.file = std::move(file)}, [&](Reader<TextValue>& reader, TextValue json) { tree = reader.ToTree(json); });
    return tree;
}

std::string JsonValue::ToText() const
{
    const JsonWriting how;
    Writer writer(how);
    writer.Write(*this);
    return std::move(writer.text);
}

const JsonValue& JsonValue::operator[](std::string_view key) const
{
    static const JsonValue none;
    const auto* object = TryGet<Members>();
    const JsonValue* member = object ? object->TryGet(key) : nullptr;
    return member ? *member : none;
}

const JsonValue& JsonValue::operator[](std::size_t index) const
{
    static const JsonValue none;
    const auto* list = TryGet<List>();
    return list && index < list->size() ? (*list)[index] : none;
}

#include "engine/Json.described.h"
