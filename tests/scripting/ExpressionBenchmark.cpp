/*
 * Compares the time that a criterion of ten comparisons takes as a compiled expression and as a
 * Lua chunk. Parameters and parsing are done before the timed loops, so evaluation alone is
 * measured.
 */
#include "scripting/expressions/ExpressionContext.h"

#include <benchmark/benchmark.h>
#include <lua.hpp>

namespace
{

constexpr int terms = 10;

// Parameter i is set to i, so each term is true and none lets the rest be skipped.
std::string WriteCriterion(std::string_view conjunction)
{
    std::string text;
    for (int i = 0; i < terms; ++i)
        text += fmt::format("{}(parameter{}>={})", i ? conjunction : "", i, i);
    return text;
}

/// Less than LuaCriterion takes.
void CompiledCriterion(benchmark::State& state)
{
    ExpressionContext context;
    for (int i = 0; i < terms; ++i)
        context.SetParameterValue(fmt::format("parameter{}", i), i);
    const DynamicExpressionEval criterion(WriteCriterion("&&"), context);
    for (auto _ : state)
        benchmark::DoNotOptimize(criterion.Evaluate());
}
BENCHMARK(CompiledCriterion);

void LuaCriterion(benchmark::State& state)
{
    lua_State* const lua = luaL_newstate();
    for (int i = 0; i < terms; ++i) {
        lua_pushnumber(lua, i);
        lua_setglobal(lua, fmt::format("parameter{}", i).c_str());
    }
    luaL_loadstring(lua, ("return " + WriteCriterion(" and ")).c_str());
    for (auto _ : state) {
        // lua_call removes the function it calls, so a copy is pushed and the chunk stays at index
        // 1.
        lua_pushvalue(lua, 1);
        lua_call(lua, 0, 1);
        benchmark::DoNotOptimize(lua_toboolean(lua, -1));
        lua_pop(lua, 1);
    }
    lua_close(lua);
}
BENCHMARK(LuaCriterion);

} // namespace
