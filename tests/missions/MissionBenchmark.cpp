// A mission in which thirty men walk, aim and fire, with blood, marks on walls and the whole HUD, in processor time. A frame without
// drawing takes at most 3 times as long as its animation and physics ("to_steps"), and the longest of a minute at most 4 times as long as
// the usual one ("longest"). The minute is played three times, frame by frame the same, and each frame counts as long as it took at best:
// so the rest of the machine hardly matters. Before the alarm, frames take no memory.
#include <ctime>

#include "core/Rand.h"
#include "tests/engine/Allocations.h"
#include "tests/missions/CrowdedYard.h"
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
void Shoot(AIBrain& man, bool kills)
{
    if (kills)
        man.SetFullHealth(1, 1);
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

/// In microseconds, without drawing.
struct FrameTimes {
    double whole, steps; ///< these are animation and physics
};
struct Fight {
    std::vector<FrameTimes> frames; ///< none if the mission didn't begin
    int shots = 0;
};

/// A minute of it. The first shots and the first death, for which much is made once, come before.
Fight PlayFight()
{
    constexpr int second = 60, betweenShots = 40, betweenDeaths = 30 * betweenShots;
    Fight fight;
    CrowdedYard yard;
    Rand::Unrepeatable() = Rand::RandClass(1);
    if (!yard.Begin())
        return fight;
    BeaconManager::Instance()->CreateBeacon_AlertTimer();
    for (int i = 0; i < 5 * second; ++i)
        World::Frame(frameTime);
    Shoot(*CrowdedYard::FindMen().back(), true);
    for (int i = 0; i < 5 * second; ++i)
        World::Frame(frameTime);
    const std::vector<AIBrain*> men = CrowdedYard::FindMen();
    MeasureSteps();
    for (int frame = 1; frame <= 60 * second; ++frame) {
        const int before = CountShotsLeft(men);
        if (frame % betweenShots == 0)
            Shoot(*men[std::size_t(frame / betweenShots) % men.size()], frame % betweenDeaths == 0);
        physics->time = animation->time = drawing->time = 0;
        const double start = ReadProcessorTime();
        World::Frame(frameTime);
        fight.frames.push_back({ReadProcessorTime() - start - drawing->time, physics->time + animation->time});
        fight.shots += std::max(0, before - CountShotsLeft(men));
    }
    physics.reset(), animation.reset(), drawing.reset();
    return fight;
}

void CrowdedFight(benchmark::State& state)
{
    std::vector<FrameTimes> least;
    for (auto _ : state) {
        const Fight fight = PlayFight();
        if (fight.frames.empty())
            return state.SkipWithError("The mission didn't begin.");
        if (least.empty())
            least = fight.frames;
        for (std::size_t i = 0; i < least.size(); ++i)
            least[i] = {std::min(least[i].whole, fight.frames[i].whole), std::min(least[i].steps, fight.frames[i].steps)};
        state.counters["shots"] = fight.shots;
    }
    std::vector<double> frames, ratios;
    for (const auto& [whole, steps] : least) {
        frames.push_back(whole);
        ratios.push_back(whole / steps);
    }
    const double usual = TakeMedian(frames), toSteps = TakeMedian(ratios), longest = std::ranges::max(frames) / usual;
    state.counters["usual"] = usual;
    state.counters["to_steps"] = toSteps;
    state.counters["longest"] = longest;
    if (toSteps > 3 || longest > 4)
        state.SkipWithError(fmt::format("{:.2f} times its steps, the longest {:.2f} times the usual one", toSteps, longest).c_str());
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

BENCHMARK(CrowdedFight)->Iterations(3)->Unit(benchmark::kSecond);
BENCHMARK(CrowdedPatrol)->Iterations(600)->Unit(benchmark::kMicrosecond);

} // namespace
