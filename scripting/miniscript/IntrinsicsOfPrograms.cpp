#include "engine/Time.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/ScriptOperations.h"
#include "scripting/miniscript/StandardIntrinsics.h"

namespace
{

ScriptValue Print(IntrinsicCall& call)
{
    if (call.interpreter.standardOutput)
        call.interpreter.standardOutput(std::string(TextOf(call.heap, call.arguments[0])->text));
    return {};
}

ScriptValue Wait(IntrinsicCall& call)
{
    const double end = call.partialResult.IsUnset() ? Time::unscaledTime + call.Number(0) : call.partialResult.AsNumber();
    return Time::unscaledTime < end ? call.Wait(end) : ScriptValue();
}

ScriptValue Yield(IntrinsicCall& call)
{
    call.interpreter.Yield();
    return {};
}

template<ScriptType type>
Intrinsic TypeFunction(std::string name)
{
    return {std::move(name), {}, [](IntrinsicCall& call) -> ScriptValue { return &call.interpreter.GetElements().TypeMap(type); }};
}

} // namespace

std::vector<Intrinsic> IntrinsicsOfPrograms()
{
    return {
        TypeFunction<ScriptType::Function>("funcRef"),
        TypeFunction<ScriptType::List>("list"),
        TypeFunction<ScriptType::Map>("map"),
        TypeFunction<ScriptType::Number>("number"),
        TypeFunction<ScriptType::String>("string"),
        {"print", {{"s", ""}}, Print},
        {"refEquals", {{"a"}, {"b"}}, [](IntrinsicCall& call) -> ScriptValue { return call.arguments[0].IsSame(call.arguments[1]); }},
        {"time", {}, [](IntrinsicCall&) -> ScriptValue { return Time::unscaledTime; }},
        {"wait", {{"seconds", 1.0}}, Wait},
        {"yield", {}, Yield},
    };
}
