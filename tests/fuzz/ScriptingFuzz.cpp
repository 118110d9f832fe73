/*
 * Evaluates expressions, and runs scripts from source and from their stored form. Errors that
 * these throw are accepted.
 */
#include "engine/Log.h"
#include "scripting/expressions/ExpressionContext.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/MiniScriptSerializer.h"
#include "scripting/miniscript/ScriptCompiler.h"
#include "tests/fuzz/Fuzz.h"

FUZZ(Expression)
{
    ExpressionContext context;
    try {
        DynamicExpressionEval(input, context, {"kills:all"}).Evaluate();
    } catch (const std::invalid_argument&) {
    }
}

FUZZ(MiniScript)
{
    try {
        // The limits on memory and steps end a script that loops or grows for ever.
        Interpreter interpreter(*CompileScript(input), {.memory = 1 << 20, .steps = 10'000});
        interpreter.RunUntilDone(1);
    } catch (const ScriptError&) {
    }
}

FUZZ(StoredScript)
{
    const LogCapture log;
    try {
        // A stored script skips the compiler, so the interpreter meets code that no compiler made.
        Interpreter interpreter(MiniScriptSerializer::DeserializeScript(input), {.memory = 1 << 20, .steps = 10'000});
        interpreter.RunUntilDone(1);
    } catch (const std::exception&) {
    }
}
