// A mission in which thirty men walk, aim and fire, with blood, marks on walls and the whole HUD, in processor time. A frame without
// drawing takes at most 3 times as long as its animation and physics: "to_steps". Also told, but not held, is how many times as long as
// the usual frame the longest one of a thousand takes, which says little on a busy machine. Before the alarm, frames take no memory.
#include <ctime>

#include "engine/animation/Animator.h"
#include "tests/engine/Allocations.h"
#include "tests/program/CrowdedYard.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

constexpr float frameTime = 1 / 60.f;

/// Of this thread, in microseconds.
double ReadProcessorTime()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e6 + double(time.tv_nsec) / 1e3;
}

/// Steps of the frame whose time is measured.
struct MeasuredStep {
    explicit MeasuredStep(const char* name) : update(&World::GetFrameLoop().Find(name)->update), original(*update) {}

    void Run()
    {
        const double start = ReadProcessorTime();
        original();
        time += ReadProcessorTime() - start;
    }

    Callback<void()>* update;
    Callback<void()> original;
    double time = 0; ///< since it was last set to 0
};
std::optional<MeasuredStep> physics, animation, drawing;

void MeasureSteps()
{
    *physics.emplace("Physics").update = Bind([] { physics->Run(); });
    *animation.emplace("Animation").update = Bind([] { animation->Run(); });
    *drawing.emplace("Draw").update = Bind([] { drawing->Run(); });
}

int CountShotsLeft(const std::vector<AIBrain*>& men)
{
    int shots = 0;
    for (const AIBrain* man : men)
        shots += man->GetShotsLeft();
    return shots;
}

/// The player hits one of them in the chest.
void Shoot(const AIBrain& man)
{
    WeaponController& rifle = *PlayerController::GetActivePlayer()->GetWeapon();
    const Vector3 chest = man.OwnerChar()->GetAnimBone(AnimBoneID::Shoulders)->GetPosition();
    rifle.SetSourcePosition(true, chest + Vector3{0, 0.5f, -1});
    rifle.SetTargetPosition(chest);
    rifle.FireNow(*rifle.GetWeaponStats(), nullptr, HitTestType::Normal);
}

double TakeMedian(std::vector<double> values)
{
    std::ranges::nth_element(values, values.begin() + std::ssize(values) / 2);
    return values[values.size() / 2];
}

void CrowdedFight(benchmark::State& state)
{
    CrowdedYard yard;
    if (!yard.Begin())
        return state.SkipWithError("The mission didn't begin.");
    BeaconManager::Instance()->CreateBeacon_AlertTimer();
    for (int i = 0; i < 600; ++i)
        World::Frame(frameTime);
    const std::vector<AIBrain*> men = CrowdedYard::FindMen();
    MeasureSteps();
    std::vector<double> frames, ratios;
    int shots = 0, frame = 0;
    for (auto _ : state) {
        const int before = CountShotsLeft(men);
        if (++frame % 40 == 0)
            Shoot(*men[std::size_t(frame / 40) % men.size()]);
        physics->time = animation->time = drawing->time = 0;
        const double start = ReadProcessorTime();
        World::Frame(frameTime);
        const double time = ReadProcessorTime() - start - drawing->time;
        frames.push_back(time);
        ratios.push_back(time / (physics->time + animation->time));
        shots += std::max(0, before - CountShotsLeft(men));
    }
    const double usual = TakeMedian(frames);
    state.counters["men"] = double(men.size());
    state.counters["shots"] = shots;
    state.counters["to_steps"] = TakeMedian(ratios);
    std::ranges::sort(frames);
    state.counters["longest"] = frames[frames.size() - 1 - frames.size() / 1000] / usual; // The machine itself holds up some.
    state.counters["usual"] = usual;
    physics.reset(), animation.reset(), drawing.reset();
}

/// Before the alarm. Nearly all frames take no memory: some of a man's lists still grow when he first finds a longer way, or is first aimed
/// at, and he asks to be told when he has stopped.
void CrowdedPatrol(benchmark::State& state)
{
    CrowdedYard yard;
    if (!yard.Begin())
        return state.SkipWithError("The mission didn't begin.");
    for (int i = 0; i < 900; ++i)
        World::Frame(frameTime);
    const std::size_t before = CountAllocations();
    for (auto _ : state)
        World::Frame(frameTime);
    const double allocations = double(CountAllocations() - before) / double(state.iterations());
    state.counters["allocations"] = allocations;
    if (allocations > 0.3)
        state.SkipWithError("Quiet frames take memory.");
}

BENCHMARK(CrowdedFight)->Iterations(3600)->Unit(benchmark::kMicrosecond);
BENCHMARK(CrowdedPatrol)->Iterations(600)->Unit(benchmark::kMicrosecond);

} // namespace
