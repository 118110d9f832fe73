#include <cmath>
#include <numbers>

#include "engine/NumberText.h"
#include "engine/Utf8.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/ScriptOperations.h"
#include "scripting/miniscript/StandardIntrinsics.h"

namespace
{

/// A function of the number x alone.
template<auto calculate>
Intrinsic Function(std::string name, std::string parameter = "x")
{
    return {std::move(name), {{std::move(parameter), 0.0}}, [](IntrinsicCall& call) -> ScriptValue { return calculate(call.Number(0)); }};
}

/// A function of the bits of two whole numbers.
template<auto combine>
Intrinsic BitFunction(std::string name)
{
    return {std::move(name), {{"i", 0.0}, {"j", 0.0}}, [](IntrinsicCall& call) -> ScriptValue {
                return static_cast<double>(combine(call.Integer(0), call.Integer(1)));
            }};
}

ScriptValue Round(IntrinsicCall& call)
{
    const double scale = std::pow(10, std::trunc(call.Number(1)));
    return std::round(call.Number(0) * scale) / scale;
}

/// From "from" to "to", both included. Without a step it counts by 1, up or down.
ScriptValue Range(IntrinsicCall& call)
{
    const double from = call.Number(0), to = call.Number(1), step = call.arguments[2].IsNull() ? (to < from ? -1 : 1) : call.Number(2);
    const double count = std::floor((to - from) / step) + 1;
    auto* const list = call.heap.New<ScriptList>(call.heap);
    if (step == 0)
        throw ScriptError("A range needs a step other than 0");
    if (!(count >= 1))
        return list;
    if (call.isForLoop && count < 0x1p53) {
        list->numbers = {from, step, static_cast<std::size_t>(count)};
        return list;
    }
    call.heap.RequireRoom(count * sizeof(ScriptValue));
    list->values.resize(static_cast<std::size_t>(count));
    for (std::size_t i = 0; i < list->values.size(); ++i)
        list->values[i] = from + step * static_cast<double>(i);
    return list;
}

ScriptValue RandomNumber(IntrinsicCall& call)
{
    Rand::RandClass& random = call.interpreter.GetRandom();
    if (!call.arguments[0].IsNull())
        random.SetSeed(static_cast<std::uint64_t>(call.Integer(0)));
    return static_cast<double>(random.Random64() >> 11) * 0x1p-53;
}

ScriptValue Character(IntrinsicCall& call)
{
    std::string text;
    AppendCodePoint(text, static_cast<char32_t>(std::clamp<std::int64_t>(call.Integer(0), 0, 0x10FFFF)));
    return call.heap.NewString(text);
}

/// The number that a string spells, or 0.
ScriptValue NumberIn(IntrinsicCall& call)
{
    constexpr std::size_t longest = 1000; // Whatever is longer is no number.
    const auto* const string = call.arguments[0].As<ScriptString>();
    if (string && string->text.size() > longest)
        return 0;
    return string ? FromText<double>(string->text).value_or(0) : call.Number(0);
}

} // namespace

std::vector<Intrinsic> IntrinsicsOfNumbers()
{
    return {
        Function<[](double x) { return std::abs(x); }>("abs"),
        Function<[](double x) { return std::acos(x); }>("acos"),
        Function<[](double x) { return std::asin(x); }>("asin"),
        {"atan", {{"y", 0.0}, {"x", 1.0}}, [](IntrinsicCall& call) -> ScriptValue { return std::atan2(call.Number(0), call.Number(1)); }},
        BitFunction<[](std::int64_t i, std::int64_t j) { return i & j; }>("bitAnd"),
        BitFunction<[](std::int64_t i, std::int64_t j) { return i | j; }>("bitOr"),
        BitFunction<[](std::int64_t i, std::int64_t j) { return i ^ j; }>("bitXor"),
        Function<[](double x) { return std::ceil(x); }>("ceil"),
        {"char", {{"codePoint", 65.0}}, Character},
        Function<[](double x) { return std::cos(x); }>("cos", "radians"),
        Function<[](double x) { return std::floor(x); }>("floor"),
        {"log",
         {{"x", 0.0}, {"base", 10.0}},
         [](IntrinsicCall& call) -> ScriptValue { return std::log(call.Number(0)) / std::log(call.Number(1)); }},
        {"pi", {}, [](IntrinsicCall&) -> ScriptValue { return std::numbers::pi; }},
        {"range", {{"from", 0.0}, {"to", 0.0}, {"step"}}, Range},
        {"rnd", {{"seed"}}, RandomNumber},
        {"round", {{"x", 0.0}, {"decimalPlaces", 0.0}}, Round},
        Function<[](double x) { return (x > 0) - (x < 0); }>("sign"),
        Function<[](double x) { return std::sin(x); }>("sin", "radians"),
        Function<[](double x) { return std::sqrt(x); }>("sqrt"),
        {"str", {{"x", ""}}, [](IntrinsicCall& call) -> ScriptValue { return TextOf(call.heap, call.arguments[0]); }},
        Function<[](double x) { return std::tan(x); }>("tan", "radians"),
        {"val", {{"self", 0.0}}, NumberIn, {ScriptType::String, ScriptType::Number}},
    };
}
