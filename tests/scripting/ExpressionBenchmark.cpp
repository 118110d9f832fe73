#include "scripting/expressions/ExpressionContext.h"

#include <benchmark/benchmark.h>

namespace
{

/// Ten terms; under 150 ns.
void CompiledCriterion(benchmark::State& state)
{
    ExpressionContext context;
    std::string text;
    for (int i = 0; i < 10; ++i) {
        const std::string name = "parameter" + std::to_string(i);
        context.SetParameterValue(name, i);
        text += (i ? "&&(" : "(") + name + ">=" + std::to_string(i) + ")";
    }
    const DynamicExpressionEval criterion(text, context);
    for (auto _ : state)
        benchmark::DoNotOptimize(criterion.Evaluate());
}
BENCHMARK(CompiledCriterion);

} // namespace
