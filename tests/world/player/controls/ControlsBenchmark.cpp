// A frame with all controls bound takes at most 4 times as long as asking for their keys, and no memory.
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/input/Input.h"
#include "tests/engine/Allocations.h"
#include "tuning/MetaConsts.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

// The yardstick for ControlsFrame: ten keys asked for in two ways and the wheel twice, 22 plain
// queries in each round.
void AskForKeys(benchmark::State& state)
{
    World::Reset();
    constexpr std::array keys{KeyCode::Mouse0, KeyCode::R,      KeyCode::Mouse1, KeyCode::Q,   KeyCode::T,
                              KeyCode::Alpha1, KeyCode::Alpha2, KeyCode::Alpha3, KeyCode::Tab, KeyCode::Escape};
    MeasureWithoutAllocating(state, [&] {
        for (const KeyCode key : keys) {
            // DoNotOptimize uses the result, without which the compiler could drop the call and
            // the yardstick would be too short.
            benchmark::DoNotOptimize(Input::WentDown(key));
            benchmark::DoNotOptimize(Input::IsHeld(key));
        }
        benchmark::DoNotOptimize(Input::GetAxis("Mouse ScrollWheel"));
        benchmark::DoNotOptimize(Input::GetAxis("Mouse ScrollWheel"));
    });
}
BENCHMARK(AskForKeys);

void ControlsFrame(benchmark::State& state)
{
    World::Reset();
    MetaConstsManager::isLoaded = true;
    PlatformInputManager& controls = *PlatformInputManager::Instance();
    // The path is relative and value() throws when there is nothing to read, so the benchmark has
    // to run from the folder that contains the sample.
    controls.SetControlDefinitions(Files::Read("sample/data/ControlDefinitions.JSON").value());
    // One frame runs before the measuring, so that what happens only once isn't counted as time or
    // memory of a round.
    World::Frame(0.02f);
    MeasureWithoutAllocating(state, [&] {
        controls.EachFrame();
        benchmark::DoNotOptimize(controls.GetWeaponFire(nullptr));
        benchmark::DoNotOptimize(controls.GetWeaponReload(nullptr));
        benchmark::DoNotOptimize(controls.GetWeaponThermal(nullptr));
        benchmark::DoNotOptimize(controls.GetWeaponZoomInOut(true));
        // The aim is invalidated before each update, so that a round can't get by with the result
        // of the one before.
        controls.InvalidateAimInputs();
        controls.UpdateAimInputs(nullptr);
        benchmark::DoNotOptimize(controls.GetAim());
    });
}
BENCHMARK(ControlsFrame);

} // namespace
