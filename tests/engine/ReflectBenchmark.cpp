// What a graph or a script pays for using members by name.
#include <benchmark/benchmark.h>

#include "engine/Reflect.h"

namespace
{

struct Door {
    REFLECTED(Door)

    int Open(int width) { return opened += width; }

    int opened = 0;
};

} // namespace

DESCRIBE(Door){.fields = {FIELD(opened)}, .methods = {METHOD(Open)}};

// Covers the whole way of a write: the lookup of "opened" in the type, then the store. The number
// grows, so each pass stores a new one.
static void SetIntegerByName(benchmark::State& state)
{
    Door door;
    int width = 0;
    for ([[maybe_unused]] auto _ : state)
        reflect::SetMember(*reflect::TypeOf<Door>(), &door, "opened", ++width);
    benchmark::DoNotOptimize(door);
}
BENCHMARK(SetIntegerByName);

// Looks the method up and builds its argument anew in each pass, so the difference to
// CallFoundMethod is the price of these two.
static void CallMethodByName(benchmark::State& state)
{
    Door door;
    for ([[maybe_unused]] auto _ : state) {
        std::array arguments{reflect::Value(2)};
        benchmark::DoNotOptimize(reflect::TypeOf<Door>()->FindMethod("Open")->Call(&door, arguments));
    }
}
BENCHMARK(CallMethodByName);

static void CallFoundMethod(benchmark::State& state)
{
    Door door;
    // Looked up before the timed loop, so only the call itself is measured.
    const reflect::Method& open = *reflect::TypeOf<Door>()->FindMethod("Open");
    std::array arguments{reflect::Value(2)};
    for ([[maybe_unused]] auto _ : state)
        benchmark::DoNotOptimize(open.Call(&door, arguments));
}
BENCHMARK(CallFoundMethod);
