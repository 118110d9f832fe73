#include "engine/Json.h"

#include <simdjson.h>

#include "engine/Files.h"
#include "engine/JsonReader.h"
#include "engine/JsonWriter.h"

namespace
{

using reflect::Type;

// ---- Two kinds of JSON to read from, with the same functions

/// Reads what follows a backslash and returns where it ends.
const char* AppendEscaped(std::string& text, const char* escape)
{
    if (*escape == 'u') {
        std::uint16_t unit = 0;
        const char* end = escape + 5;
        if (std::from_chars(escape + 1, end, unit, 16).ptr != end)
            FailReading("a \\u needs four hexadecimal digits");
        AppendUtf16Unit(text, unit);
        return end;
    }
    const std::size_t letter = JsonEscapeLetters.find(*escape);
    if (letter == std::string_view::npos)
        FailReading("there is no such character after a backslash");
    text += JsonEscapedCharacters[letter];
    return escape + 1;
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

/// The same for a string that nobody reads again: the result, which is never longer, takes its place.
std::string_view UnescapeInPlace(const char* begin)
{
    std::string buffer;
    const std::string_view text = Unescape(begin, buffer);
    std::memmove(const_cast<char*>(begin), text.data(), text.size());
    return {begin, text.size()};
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
            visit(*end == '"' ? std::string_view(begin, end) : UnescapeInPlace(begin), TextValue(member.value()));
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
        return number && *number >= 0 ? std::optional<std::uint64_t>(*number) : Get<std::uint64_t>();
    }
    std::optional<double> GetDouble() const
    {
        if (const auto* number = json.TryGet<std::int64_t>())
            return static_cast<double>(*number);
        const auto* large = json.TryGet<std::uint64_t>();
        return large ? static_cast<double>(*large) : Get<double>();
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

// ---- Texts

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

/// Where the last thing before the place ends that isn't a space.
const char* SkipSpaceBack(const char* begin, const char* place)
{
    while (place > begin && std::string_view(" \t\r\n").find(place[-1]) != std::string_view::npos)
        --place;
    return place;
}

/// Where a comma is missing, it's behind the last value, perhaps lines before the next one, at which the reader stops.
const char* FindMissing(const char* begin, const char* place)
{
    const char* end = SkipSpaceBack(begin, place);
    return end > begin && std::string_view(",:[{").find(end[-1]) == std::string_view::npos ? end : place;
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
    JsonReader<TextValue> reader(how);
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
                    FailReading("more follows after the end");
                read(reader, TextValue(element.value()));
            }
            if (count == 0)
                FailReading("there is no value");
            if (document.current_location().error() != simdjson::OUT_OF_BOUNDS)
                FailReading("more follows after the end");
            return;
        } catch (const std::exception& exception) {
            if (how.faults) // A comma too many may have cost the record above it before the reader got lost.
                JsonValue::Parse(text, how.file);
            reason = exception.what();
            static_cast<void>(document.current_location().get(place)); // Fails at the end, where the place is already.
            const char* end = SkipSpaceBack(padded.data(), place);
            if (place < padded.data() + size - 1 && *place == ']' && end[-1] == ',') { // The last bracket isn't the text's own.
                reason = "there is a comma too many";
                place = end - 1;
            }
            place = FindMissing(padded.data(), place);
        }
    }
    // Counted in the text itself, because keys may have lost their escapes.
    const auto offset = static_cast<std::size_t>(std::max<std::ptrdiff_t>(place - padded.data() - 1, 0));
    const auto line = 1 + std::ranges::count(text.substr(0, offset), '\n');
    const std::string path = reader.GetPath();
    throw JsonError(fmt::format("{}:{}: {}{}{}", how.file.empty() ? "JSON" : how.file, line, path, path.empty() ? "" : ": ", reason));
}

} // namespace

void ReadJson(std::string_view text, const Type& type, void* value, const JsonReading& how)
{
    Parse(text, how, [&](JsonReader<TextValue>& reader, TextValue json) { reader.Read(json, type, value); });
}

JsonValue::JsonValue() noexcept = default;
JsonValue::JsonValue(const JsonValue&) = default;
JsonValue::JsonValue(JsonValue&&) noexcept = default;
JsonValue& JsonValue::operator=(const JsonValue&) = default;
JsonValue& JsonValue::operator=(JsonValue&&) noexcept = default;
JsonValue::~JsonValue() = default;
JsonValue::JsonValue(bool value) : content(value) {}
JsonValue::JsonValue(double value) : content(value) {}
JsonValue::JsonValue(std::string value) : content(std::move(value)) {}
JsonValue::JsonValue(List value) : content(std::move(value)) {}
JsonValue::JsonValue(Members value) : content(std::move(value)) {}
bool JsonValue::operator==(const JsonValue&) const = default;

void JsonValue::SetInteger(std::int64_t value, bool isPositive)
{
    if (isPositive && value < 0)
        content = static_cast<std::uint64_t>(value);
    else
        content = value;
}

void JsonValue::Read(const Type& type, void* value, const JsonReading& how) const
{
    JsonReader<TreeValue> reader(how);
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
    JsonWriter writer(how);
    writer.Write(type, value);
    return std::move(writer.text);
}

JsonValue JsonValue::Parse(std::string_view text, std::string file)
{
    JsonValue tree;
    ::Parse(text, {.file = std::move(file)}, [&](JsonReader<TextValue>& reader, TextValue json) { tree = reader.ToTree(json); });
    return tree;
}

std::string JsonValue::ToText() const
{
    const JsonWriting how;
    JsonWriter writer(how);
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
