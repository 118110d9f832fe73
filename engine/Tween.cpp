/*
 * Runs values over time for scene objects and shapes their progress by an ease. StartProgress puts
 * a tween in a shared list, and UpdateAll takes the running ones a frame further, calling step and
 * at last done. Handles hold weak pointers, so they keep nothing running. Cancelling, like the
 * loss of the owner, makes IsRunning false, and UpdateAll drops such tweens from the list after
 * its round.
 */
#include "engine/Tween.h"

#include <numbers>

#include "engine/Log.h"
#include "engine/Time.h"

namespace
{

float EvaluateIn(Ease in, float t, float overshoot)
{
    switch (in) {
    case Ease::InQuad:
        return t * t;
    case Ease::InCubic:
        return t * t * t;
    case Ease::InSine:
        return 1 - std::cos(t * std::numbers::pi_v<float> / 2);
    case Ease::InBack:
        return t * t * ((overshoot + 1) * t - overshoot);
    default:
        return t;
    }
}

} // namespace

float Evaluate(Ease ease, float progress)
{
    constexpr float overshoot = 1.70158f; // 10 % of the way
    if (ease == Ease::Linear)
        return progress;
    // The eases after Linear stand in threes, In, Out and InOut, and this arithmetic depends on
    // that order. OutCubic is 5, so index is 4, the remainder 1, and 5 - 1 gives InCubic.
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InQuad);
    const Ease in = static_cast<Ease>(static_cast<int>(ease) - index % 3);
    switch (index % 3) {
    case 0:
        return EvaluateIn(in, progress, overshoot);
    case 1:
        return 1 - EvaluateIn(in, 1 - progress, overshoot);
    default:
        // Each half runs at double speed over half the way: InOutQuad at 0.25 gives 0.5 * 0.5 / 2
        // = 0.125, and at 0.75 the mirrored 0.875.
        return progress < 0.5f ? EvaluateIn(in, 2 * progress, 1.525f * overshoot) / 2
                               : 1 - EvaluateIn(in, 2 - 2 * progress, 1.525f * overshoot) / 2;
    }
}

struct Tween::Running {
    Ref<SceneObject> owner;
    TweenValues<float> progress;
    float elapsed; ///< negative during the delay
    std::int32_t startFrame;
    bool paused = false;
    bool ended = false;

    static inline Global<std::vector<std::shared_ptr<Running>>> all;

    bool IsRunning() const { return owner && !ended; }

    float GetDelta() const
    {
        if (startFrame == Time::frameCount) // The time of that frame passed before.
            return 0;
        return progress.time == TweenTime::Game ? Time::delta : progress.time == TweenTime::Real ? Time::unscaledDelta : *manualDelta;
    }

    void Update()
    {
        if (paused || !IsRunning())
            return;
        elapsed += GetDelta();
        if (elapsed < 0)
            return;
        // With a duration of 0 this is true at once, so the division below is never by zero.
        const bool atEnd = elapsed >= progress.duration;
        if (progress.step)
            progress.step(atEnd ? 1 : Evaluate(progress.ease, elapsed / progress.duration));
        // The step may have cancelled the tween or destroyed its owner; then done isn't called.
        if (!atEnd || !IsRunning())
            return;
        ended = true;
        if (progress.done)
            progress.done();
    }
};

Tween Tween::StartProgress(SceneObject& owner, TweenValues<float> progress)
{
    const float delay = progress.delay;
    // A delay of 0.5 starts elapsed at -0.5, and steps begin once it reaches 0.
    Running::all->push_back(std::make_shared<Running>(&owner, std::move(progress), -delay, Time::frameCount));
    return Tween(Running::all->back());
}

void Tween::Cancel() const
{
    if (const auto tween = running.lock())
        tween->ended = true;
}

bool Tween::IsRunning() const
{
    const auto tween = running.lock();
    return tween && tween->IsRunning();
}

void Tween::Cancel(const SceneObject& owner)
{
    for (const auto& tween : *Running::all)
        if (tween->owner == &owner)
            tween->ended = true;
}

void Tween::CancelBelow(const SceneObject& top)
{
    for (const auto& tween : *Running::all)
        if (tween->IsRunning() && tween->owner->GetTransform().IsChildOf(&top.GetTransform()))
            tween->ended = true;
}

bool Tween::IsRunning(const SceneObject& owner)
{
    return std::ranges::any_of(*Running::all, [&](const auto& tween) { return tween->IsRunning() && tween->owner == &owner; });
}

void Tween::SetPaused(const SceneObject& owner, bool paused)
{
    for (const auto& tween : *Running::all)
        if (tween->owner == &owner)
            tween->paused = paused;
}

void Tween::UpdateAll()
{
    // Callbacks may start others, whose turn comes in the next frame.
    for (std::size_t i = 0, count = Running::all->size(); i < count; ++i) {
        // A copy, since a callback that starts a tween can move the list's memory while this one
        // still runs.
        const std::shared_ptr<Running> tween = (*Running::all)[i];
        try {
            tween->Update();
        } catch (...) {
            tween->ended = true;
            Log::Exception("Tween");
        }
    }
    std::erase_if(*Running::all, [](const auto& tween) { return !tween->IsRunning(); });
    manualDelta = 0;
}
