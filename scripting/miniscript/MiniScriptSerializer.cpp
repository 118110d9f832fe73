#include "scripting/miniscript/MiniScriptSerializer.h"

#include "core/EnumHelper.h"
#include "data/Base85.h"
#include "data/ProjectKeys.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/Utf8.h"
#include "scripting/miniscript/ScriptObjects.h"
#include "scripting/miniscript/ScriptOperations.h"

namespace
{

/// How a source text says that a string is to be enciphered.
constexpr std::string_view SecretMarker = "<E>";
constexpr std::int32_t NoSourceLine = -999;
/// A function is a text within the text of its operand, so that each level doubles the size of what is in it.
constexpr int MaximumNesting = 10;

// ---- Reading

std::vector<ScriptLine> ReadLines(std::string_view json);

template<class T>
double ReadNumber(std::string_view text)
{
    const auto number = FromText<T>(text);
    if (!number)
        throw std::invalid_argument(fmt::format("'{}' is no number", text));
    return static_cast<double>(*number);
}

ScriptOperand ReadOperand(const JsonValue& json);

std::vector<ScriptOperand> ReadOperands(std::string_view json)
{
    std::vector<ScriptOperand> operands;
    for (const JsonValue& operand : FromJson<std::vector<JsonValue>>(json))
        operands.push_back(ReadOperand(operand));
    return operands;
}

/// The body, then the name and the default of each parameter.
std::shared_ptr<const ScriptRoutine> ReadFunction(const std::vector<std::string>& texts)
{
    if (texts.size() % 2 == 0)
        throw std::invalid_argument("A function needs a body and a default for each parameter");
    auto routine = std::make_shared<ScriptRoutine>();
    routine->lines = ReadLines(texts[0]);
    for (std::size_t i = 1; i < texts.size(); i += 2)
        routine->parameters.push_back({texts[i], ReadOperand(JsonValue::Parse(texts[i + 1]))});
    return routine;
}

void ExpectObject(const JsonValue& json)
{
    if (!json.TryGet<JsonValue::Members>())
        throw std::invalid_argument("An object is expected");
}

ScriptOperand ReadOperand(const JsonValue& json)
{
    if (json.IsNull())
        return {};
    ExpectObject(json);
    const auto type = static_cast<ValueTypes>(json["t"].As<std::int32_t>());
    const auto text = json["s"].As<std::string>();
    switch (type) {
    case ValueTypes::ValNumber:
        return {.type = type, .number = ReadNumber<double>(text)};
    case ValueTypes::ValTemp:
        return {.type = type, .number = ReadNumber<std::int32_t>(text)};
    case ValueTypes::ValString:
    case ValueTypes::ValEString:
    case ValueTypes::ValVar:
        return {.type = type, .text = text};
    case ValueTypes::ValList:
        return {.type = type, .elements = ReadOperands(text)};
    case ValueTypes::ValSeqElem: {
        ScriptOperand operand{.type = type, .elements = ReadOperands(text)};
        if (operand.elements.size() < 2)
            throw std::invalid_argument("An element needs a sequence and an index");
        return operand;
    }
    case ValueTypes::ValFunction:
        return {.type = type, .routine = ReadFunction(FromJson<std::vector<std::string>>(text))};
    default:
        return {};
    }
}

/// "ValNumber : 3", or nothing.
std::string Describe(const JsonValue& operand)
{
    const auto* const type = operand["t"].TryGet<std::int64_t>();
    const auto* const text = operand["s"].TryGet<std::string>();
    const bool isKnown = type && *type >= 0 && *type <= static_cast<std::int64_t>(ValueTypes::ValSeqElem);
    return isKnown ? fmt::format("{} : {}", EnumHelper::EnumName(static_cast<ValueTypes>(*type)), text ? *text : "") : std::string();
}

ScriptLine ReadLine(const JsonValue& json)
{
    try {
        ExpectObject(json);
        const auto opcode = json["o"].As<std::int32_t>();
        if (opcode < 0 || opcode > static_cast<std::int32_t>(ScriptOpcode::LastStored))
            throw std::invalid_argument(fmt::format("There is no operation {}", opcode));
        return {static_cast<ScriptOpcode>(opcode), ReadOperand(json["l"]), ReadOperand(json["ra"]), ReadOperand(json["rb"]),
                std::max(json["x"].As<std::int32_t>(), 0)};
    } catch (const std::exception& error) {
        Log::Exception("A line of a script");
        Log::Error(fmt::format("[MDC] {} o:{} l:{} ra:{} rb:{}", error.what(), json["o"].ToText(), Describe(json["l"]),
                               Describe(json["ra"]), Describe(json["rb"])));
        throw;
    }
}

std::vector<ScriptLine> ReadLines(std::string_view json)
{
    std::vector<ScriptLine> lines;
    for (const JsonValue& line : FromJson<std::vector<JsonValue>>(json))
        lines.push_back(ReadLine(line));
    return lines;
}

// ---- Writing

class ScriptWriter
{
public:
    explicit ScriptWriter(bool debug) : debug(debug) {}

    std::string Write(const std::vector<ScriptLine>& lines)
    {
        std::string text = "[";
        for (const ScriptLine& line : lines) {
            text += text.size() == 1 ? "\n  " : ",\n  ";
            text += Write(line).ToText();
        }
        return text + "\n]";
    }

private:
    JsonValue Write(const ScriptLine& line)
    {
        JsonValue::Members members{{"o", static_cast<int>(line.opcode)}};
        for (const auto& [key, operand] : {std::pair("l", &line.result), {"ra", &line.a}, {"rb", &line.b}})
            if (!operand->IsEmpty())
                members[key] = Write(*operand);
        members["x"] = line.sourceLine > 0 ? line.sourceLine : NoSourceLine;
        if (debug)
            members["debug"] = Describe(line);
        return members;
    }

    static JsonValue::List Describe(const ScriptLine& line)
    {
        JsonValue::List texts{fmt::format("[LOC] ?? {}", line.sourceLine), "[TAC] " + DescribeLine(line),
                              fmt::format("[TAC][OP] {}", EnumHelper::EnumName(line.opcode))};
        for (const auto& [name, operand] : {std::pair("LHS", &line.result), {"RHSA", &line.a}, {"RHSB", &line.b}})
            if (!operand->IsEmpty())
                texts.emplace_back(fmt::format("[TAC][{}] {} {}", name, EnumHelper::EnumName(operand->type), DescribeOperand(*operand)));
        return texts;
    }

    JsonValue Write(const ScriptOperand& operand)
    {
        const auto value = [](ValueTypes type, JsonValue text) {
            return JsonValue::Members{{"t", static_cast<int>(type)}, {"s", std::move(text)}};
        };
        switch (operand.type) {
        case ValueTypes::ValNumber:
            return value(operand.type, ScriptNumberText(operand.number));
        case ValueTypes::ValTemp:
            return value(operand.type, ToText(static_cast<std::int32_t>(operand.number)));
        case ValueTypes::ValString:
            if (operand.text.starts_with(SecretMarker))
                return value(ValueTypes::ValEString, MiniScriptSerializer::EncipherText(WithoutMarkers(operand.text)));
            return value(operand.type, operand.text);
        case ValueTypes::ValEString:
        case ValueTypes::ValVar:
            return value(operand.type, operand.text);
        case ValueTypes::ValList:
        case ValueTypes::ValSeqElem:
            return value(operand.type, WriteElements(operand.elements));
        case ValueTypes::ValFunction:
            return value(operand.type, WriteFunction(*operand.routine));
        default:
            return value(ValueTypes::ValEmpty, nullptr);
        }
    }

    std::string WriteElements(const std::vector<ScriptOperand>& elements)
    {
        JsonValue::List list;
        for (const ScriptOperand& element : elements)
            list.push_back(Write(element));
        return JsonValue(std::move(list)).ToText();
    }

    std::string WriteFunction(const ScriptRoutine& routine)
    {
        if (++nesting > MaximumNesting)
            throw ScriptError("Too many functions lie within each other to be stored");
        JsonValue::List texts{Write(routine.lines)};
        for (const auto& [name, defaultValue] : routine.parameters) {
            texts.emplace_back(name);
            texts.emplace_back(Write(defaultValue).ToText());
        }
        --nesting;
        return JsonValue(std::move(texts)).ToText();
    }

    static std::string WithoutMarkers(std::string text)
    {
        for (std::size_t found = 0; (found = text.find(SecretMarker, found)) != text.npos;)
            text.erase(found, SecretMarker.size());
        return text;
    }

    const bool debug;
    int nesting = 0;
};

} // namespace

ScriptRoutine MiniScriptSerializer::DeserializeScript(std::string_view json)
{
    return {.parameters = {}, .lines = ReadLines(json)};
}

std::string MiniScriptSerializer::SerializeScript(const ScriptRoutine& script, bool debug)
{
    return ScriptWriter(debug).Write(script.lines);
}

std::string MiniScriptSerializer::EncipherText(std::string_view text)
{
    std::string ascii;
    for (std::size_t i = 0; i < text.size();) {
        const char32_t character = NextCodePoint(text, i);
        ascii += character < 0x80 ? static_cast<char>(character) : '?';
    }
    return Base85V2::Encode(EncryptAes(ascii, ProjectKeys::DataFiles()));
}

std::string MiniScriptSerializer::EValStrict(ScriptValue value)
{
    const auto* const string = value.As<ScriptString>();
    const auto bytes = string && string->isEnciphered ? Base85V2::Decode(string->text) : std::nullopt;
    const auto text = bytes ? DecryptAes(*bytes, ProjectKeys::DataFiles()) : std::nullopt;
    if (!text)
        throw ScriptError("[MINI] Error : 1");
    return *text;
}
