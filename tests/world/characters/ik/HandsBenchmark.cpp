// Bringing both hands to a weapon that is on its way from the hip to the eye takes at most four times as long as bending two arms, and no
// memory.
#include <benchmark/benchmark.h>

#include "core/Helper.h"
#include "tests/engine/Allocations.h"
#include "tests/world/characters/ik/PlayersArms.h"

namespace
{

void BendTwoArms(benchmark::State& state)
{
    PlayersArms arms;
    arms.Frame();
    std::array<IKSolver, 2> solvers;
    for (const bool isRight : {false, true}) {
        const auto find = [&](const char* bone) {
            return Helper::FindInChildren<Transform>(&arms.animator->GetSceneObject(), std::string(isRight ? "R_" : "L_") + bone);
        };
        IKSolver& solver = solvers[isRight];
        solver.SetChain(find("Arm_Upper"), find("Arm_Lower"), find("Wrist"));
        solver.SetIKPosition(solver.bone3->GetPosition() + Vector3{0, 0.05f, 0});
        solver.SetIKRotation(solver.bone3->GetRotation());
    }
    for (auto _ : state)
        for (IKSolver& solver : solvers) {
            solver.SetIKPositionWeight(1);
            solver.SetIKRotationWeight(1);
            solver.Solve();
        }
}
BENCHMARK(BendTwoArms);

void HoldWeapon(benchmark::State& state)
{
    PlayersArms arms;
    arms.AddGun();
    arms.player->ikAimBlend = 1;
    arms.player->sightsZoomBlend = 0.5f;
    arms.Frame();
    const std::size_t before = CountAllocations();
    for (auto _ : state)
        arms.ik->Solve();
    state.counters["allocations"] = static_cast<double>(CountAllocations() - before);
}
BENCHMARK(HoldWeapon);

} // namespace
