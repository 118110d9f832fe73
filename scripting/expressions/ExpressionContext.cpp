/*
 * Keeps whole numbers by name and evaluates expressions over them. A name gets its number once,
 * and that number is its slot in whichever map is current, so compiled expressions survive
 * pushing, popping and clearing. ExpressionEvaluator caches compiled texts in the context, while
 * DynamicExpressionEval holds its own together with the values that names are compared with. Both
 * read through ValueOf, which turns to the matcher when the current map has no value.
 */
#include "scripting/expressions/ExpressionContext.h"

#include "engine/Log.h"

namespace
{

/// Of the capture that names exactly this, or else of the first that contains the name.
std::string_view AccessKey(std::string_view name, const std::vector<std::string>& captures)
{
    std::string_view key;
    // With "kills,wins:a" and "kills:b" the name kills first gets a, then b from the exact
    // capture, which ends the search. A second colon ends the key. The result points into
    // captures.
    for (const std::string_view capture : captures) {
        const std::size_t colon = capture.find(':');
        const bool isExact = capture.substr(0, colon) == name;
        if (colon == capture.npos || (!isExact && (!key.empty() || capture.find(name) == capture.npos)))
            continue;
        key = capture.substr(colon + 1);
        key = key.substr(0, key.find(':'));
        if (isExact)
            break;
    }
    return key;
}

} // namespace

std::optional<std::int64_t> ExpressionContext::TryGetParameterValue(std::string_view parameter) const
{
    const int* const number = numbers.TryGet(parameter);
    const auto& map = maps[current];
    return number && static_cast<std::size_t>(*number) < map.size() ? map[*number] : std::nullopt;
}

void ExpressionContext::SetParameterValue(std::string_view parameter, std::int64_t value)
{
    const std::size_t number = NumberOf(parameter);
    auto& map = maps[current];
    // Slots in between are filled with nullopt, so their names still count as lacking.
    if (number >= map.size())
        map.resize(number + 1);
    map[number] = value;
}

void ExpressionContext::ForceValidateKey(std::string_view parameter)
{
    // Tests for presence, not for 0. Once added, the parameter is read from this map and the
    // matcher is no longer asked for it.
    if (!TryGetParameterValue(parameter))
        SetParameterValue(parameter, 0);
}

std::vector<std::string> ExpressionContext::ParameterKeys() const
{
    std::vector<std::string> keys;
    for (std::size_t i = 0; i < maps[current].size(); ++i)
        if (maps[current][i])
            keys.push_back(names[i]);
    return keys;
}

void ExpressionContext::PushParameterMap()
{
    if (current + 1 == maps.size())
        maps.emplace_back();
    maps[current + 1] = maps[current];
    ++current;
}

void ExpressionContext::PopParameterMap()
{
    if (current == 0)
        throw std::logic_error("The last parameter map can't be popped");
    --current;
}

int ExpressionContext::NumberOf(std::string_view name)
{
    const auto [number, isNew] = numbers.try_emplace(name, static_cast<int>(names.size()));
    if (isNew)
        names.emplace_back(name);
    return number->second;
}

float ExpressionContext::ValueOf(int number)
{
    const auto& map = maps[current];
    if (static_cast<std::size_t>(number) < map.size() && map[number])
        return static_cast<float>(*map[number]);
    // The name goes out as a copy, which stays valid even if the matcher makes the context add
    // names.
    return customMatchEval ? static_cast<float>(customMatchEval(std::string(names[number]))) : 0;
}

float ExpressionEvaluator::Evaluate(std::string_view expression, ExpressionContext& context)
{
    if (expression.empty())
        return 0;
    const auto [compiled, isNew] = context.compiled.try_emplace(expression);
    if (isNew) {
        try {
            compiled->second = Expression::Compile(expression, context);
        } catch (const std::invalid_argument& error) {
            // The entry keeps its default Expression, so later calls get 0 without compiling or
            // logging again.
            Log::Error(fmt::format("ExpressionEval exception: {} :{}", expression, error.what()));
        }
    }
    return compiled->second.Evaluate(context);
}

std::vector<std::string> ExpressionEvaluator::ExtractParameters(std::string_view expression, ExpressionContext& context)
{
    std::vector<std::string> names = Expression::NamesIn(expression);
    for (const std::string& name : names)
        context.ForceValidateKey(name);
    return names;
}

DynamicExpressionEval::DynamicExpressionEval(std::string_view expression, ExpressionContext& context,
                                             const std::vector<std::string>& captures)
    : context(&context)
{
    Expression::Targets compared;
    // Compiling comes first: if it throws, the current map has not yet gained the parameters.
    compiled = Expression::Compile(expression, context, &compared);
    ExpressionEvaluator::ExtractParameters(expression, context);
    for (auto& [name, target] : compared)
        if (const std::string_view key = AccessKey(name, captures); !key.empty())
            targets.emplace_back(key, std::move(target));
}

float DynamicExpressionEval::PRValue(std::string_view accessKey) const
{
    // The first match counts: for "kills>=10&&kills<20" with kills captured it is 10.
    const auto target = std::ranges::find(targets, accessKey, &Expression::Targets::value_type::first);
    return target != targets.end() ? target->second.Evaluate(*context) : 9999;
}
