/*
 * Writes and reads described values as JSON, with JsonLib choosing the form. ReadRecords is the
 * tolerant way for data files: it collects unknown keys and unreadable records, logs them, and
 * turns a JsonError into false, upon which ToRecords gives an empty list. Layout stands apart from
 * this and works on the text alone.
 */
#include "data/ZubJson.h"

#include "core/StringHelper.h"
#include "data/DataFileManager.h"
#include "data/RezeZovo.h"
#include "engine/Log.h"

namespace
{

/// Moves the content out if it is a T and a T is wanted.
template<class T>
void Take(JsonValue& json, const reflect::Type& type, void* value)
{
    T* content = json.TryGet<T>();
    if (content && &type == reflect::TypeOf<T>())
        *static_cast<T*>(value) = std::move(*content);
}

void ReadAsItIs(std::string_view text, const reflect::Type& type, void* value)
{
    JsonValue json = JsonValue::Parse(text);
    // A JsonValue takes the text whole, whatever kind it is. The calls of Take below are for a
    // caller who wants one certain kind.
    if (&type == reflect::TypeOf<JsonValue>()) {
        *static_cast<JsonValue*>(value) = std::move(json);
        return;
    }
    // At most one of these fits, since the wanted type has to be the very T. If none does, the
    // value stays as it was, without an error.
    Take<JsonValue::Members>(json, type, value);
    Take<JsonValue::List>(json, type, value);
    Take<std::string>(json, type, value);
    Take<std::int64_t>(json, type, value);
    Take<std::uint64_t>(json, type, value);
    Take<double>(json, type, value);
    Take<bool>(json, type, value);
}

bool Has(std::string_view text, char character)
{
    return text.find(character) != text.npos;
}

} // namespace

std::string ZubJson::ToJson(const reflect::Type& type, const void* value, JsonLib lib)
{
    switch (lib) {
    case JsonLib::MapperJson:
        return ::ToJson(type, value, {.basesLast = true});
    case JsonLib::RezeZovo:
        return RezeZovo::Serialize(type, value);
    case JsonLib::CompactJson:
    case JsonLib::VantorJson:
        return ::ToJson(type, value);
    }
    // Only a number outside the enumeration gets here, as each of its names has a case above.
    return {};
}

void ZubJson::ToObject(std::string_view json, const reflect::Type& type, void* value, JsonLib lib)
{
    // The value stays as the caller made it. A std::optional thus remains empty, which the
    // ToObject with a Wrapper reports as a JsonError.
    if (json.empty())
        return;
    switch (lib) {
    case JsonLib::MapperJson:
    case JsonLib::VantorJson:
        ReadJson(json, type, value);
        break;
    case JsonLib::RezeZovo:
        RezeZovo::Deserialize(json, type, value);
        break;
    case JsonLib::CompactJson:
        ReadAsItIs(json, type, value);
        break;
    }
}

bool ZubJson::ReadRecords(std::string_view json, std::string_view file, const reflect::Type& type, void* list,
                          std::vector<std::string>* leftOut)
{
    // leftOut isn't touched here, so it keeps what the caller had in it.
    if (json.empty())
        return true;
    // The first bracket decides, whatever stands before it. A bare list has to go through
    // TopTailJsonData, because the type read here is an object with the field data.
    const std::size_t begin = json.find_first_of("[{");
    const bool isBare = begin != json.npos && json[begin] == '[';
    JsonFaults faults;
    try {
        ReadJson(isBare ? DataFileManager::TopTailJsonData(json) : std::string(json), type, list,
                 {.file = std::string(file), .faults = &faults});
    } catch (const JsonError& error) {
        Log::Error(error.what());
        // The message takes the place of the records, so a caller who only asks whether leftOut is
        // empty learns of a damaged list too.
        if (leftOut)
            *leftOut = {error.what()};
        return false;
    }
    for (const std::string& key : faults.unknownKeys)
        Log::Warning(fmt::format("{}: the key {} is unknown.", file, key));
    for (const std::string& record : faults.leftOut)
        Log::Warning(fmt::format("{}: a record is left out: {}", file, record));
    // Moved only now, as the loop above still needs the texts for the log.
    if (leftOut)
        *leftOut = std::move(faults.leftOut);
    return true;
}

std::string ZubJson::Layout(std::string json)
{
    // The pairs run in this order over the whole text, and later ones build on the breaks of
    // earlier ones: the last finds a } only where a break follows it already. {"a":{"b":1}} ends
    // as six lines: {, "a":, {, "b":1, } and }.
    constexpr std::pair<std::string_view, std::string_view> breaks[] = {
        {"{", "{\n"},   {"}}", "}\n}"},     {"}]", "}\n]"},   {"]}", "]\n}"},   {",\"", ",\n\""},
        {":{", ":\n{"}, {":[{", ":\n[\n{"}, {"},", "\n},\n"}, {"}\n", "\n}\n"},
    };
    for (const auto& [from, to] : breaks)
        StringHelper::ReplaceAll(json, from, to);

    std::string text;
    int depth = 0;
    for (std::size_t begin = 0; begin < json.size();) {
        // The last line may have no break after it; begin then lands beyond the size, which ends
        // the loop.
        const std::size_t end = std::min(json.find('\n', begin), json.size());
        const std::string_view line = std::string_view(json).substr(begin, end - begin);
        begin = end + 1;
        // Two pairs can put a break at the same place: "}}," becomes a }, an empty line and "},".
        if (line.empty())
            continue;
        // Closing brackets count before the line is written and opening ones after it, so both
        // stand at the depth of what surrounds them. Below 0, the cast to size_t would ask for an
        // enormous number of tabs.
        depth = std::max(0, depth - Has(line, '}') - Has(line, ']'));
        text.append(static_cast<std::size_t>(depth), '\t').append(line) += '\n';
        depth += Has(line, '{') + Has(line, '[');
    }
    return text;
}
