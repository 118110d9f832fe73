// A frame of the player with all his actions, but for the ray of his aim, takes at most 4 times as long as his animator, and no memory.
#include "tests/engine/Allocations.h"
#include "tests/world/player/ArmedPlayer.h"

namespace
{

void PlayerAnimator(benchmark::State& state)
{
    const ArmedPlayer armed;
    for (auto _ : state)
        armed.animator->Advance(ArmedPlayer::frame);
}
BENCHMARK(PlayerAnimator);

void PlayerAimRay(benchmark::State& state)
{
    const ArmedPlayer armed;
    MeasureWithoutAllocating(state, [&] {
        Vector3 from, direction;
        RCHit hit;
        benchmark::DoNotOptimize(armed.player->DoAimRayCast(from, direction, hit));
    });
}
BENCHMARK(PlayerAimRay);

void PlayerFrame(benchmark::State& state)
{
    const ArmedPlayer armed("PRESET: sethealth player attackermove playermovement moveto attackerweaponfire attackerweaponreload "
                            "attackerweaponidle attackerweaponswitch attackergadget attackerdeath attackerkillshot");
    armed.brain->SetFullHealth(100, 100);
    MeasureWithoutAllocating(state, [&] {
        armed.player->EachFrame();
        armed.brain->EachFrame();
        armed.player->EachFrameLate();
        armed.brain->EachFrameLate();
    });
}
BENCHMARK(PlayerFrame);

} // namespace
