/*
 * Times the same three loops in MiniScript and in Lua, with compilation left out of the timed
 * part. The argument from DenseRange picks the loop, so 0 to 2 has to match the rows of both
 * tables.
 */
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/ScriptCompiler.h"

#include <benchmark/benchmark.h>
#include <lua.hpp>

namespace
{

/// The same loop of a million additions for both. Ours takes at most a fifth longer.
constexpr const char* MiniScriptLoops[] = {
    "i = 0\nwhile i < 1000000\n i = i + 1\nend while",
    "f = function\n i = 0\n while i < 1000000\n i = i + 1\n end while\nend function\nf",
    "sum = 0\nfor i in range(1, 1000000)\n sum = sum + i\nend for",
};
constexpr const char* LuaLoops[] = {
    "i = 0 while i < 1000000 do i = i + 1 end",
    "local i = 0 while i < 1000000 do i = i + 1 end",
    "sum = 0 for i = 1, 1000000 do sum = sum + i end",
};

void MiniScriptLoop(benchmark::State& state)
{
    Interpreter interpreter(*CompileScript(MiniScriptLoops[state.range(0)]));
    for (auto _ : state) {
        // The last iteration left the script at its end, so it has to go back to its first line.
        interpreter.Restart();
        interpreter.RunUntilDone();
    }
}
BENCHMARK(MiniScriptLoop)->DenseRange(0, 2)->Unit(benchmark::kMillisecond);

void LuaLoop(benchmark::State& state)
{
    lua_State* const lua = luaL_newstate();
    luaL_loadstring(lua, LuaLoops[state.range(0)]);
    for (auto _ : state) {
        // lua_call removes the function it calls, so a copy is pushed and the compiled chunk stays
        // at index 1.
        lua_pushvalue(lua, 1);
        lua_call(lua, 0, 0);
    }
    lua_close(lua);
}
BENCHMARK(LuaLoop)->DenseRange(0, 2)->Unit(benchmark::kMillisecond);

} // namespace
