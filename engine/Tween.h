// Tween.h: values that change evenly, or with an ease, over some time.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Math.h"
#include "engine/SceneObject.h"

/// In begins slowly, Out ends slowly, InOut does both. Back goes a little beyond the ends.
enum class Ease {
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InSine,
    OutSine,
    InOutSine,
    InBack,
    OutBack,
    InOutBack
};

/// The progress in value after that part of the time, both from 0 to 1.
float Evaluate(Ease ease, float progress);

/// Manual time goes on by what Tween::manualDelta is set to.
enum class TweenTime { Game, Real, Manual };

/// What to change, and how. T is float, a vector or a colour.
template<class T>
struct TweenValues {
    T from{};
    T to{};
    float duration = 0; ///< in seconds
    float delay = 0;    ///< in seconds, during which nothing is called
    Ease ease = Ease::Linear;
    TweenTime time = TweenTime::Game;
    Callback<void(T)> step = {}; ///< in every frame, the last time with the final value
    Callback<void()> done = {};  ///< after the last step
};

/// A handle of a running tween, which may be dropped. The tween belongs to a scene object and ends with it, calling nobody.
class Tween
{
public:
    Tween() = default;
    /// Tween::Start<float>(GetSceneObject(), {.to = 1, .duration = 0.2f, .step = Bind<&Card::SetAlpha>(this)});
    template<class T>
    static Tween Start(SceneObject& owner, TweenValues<T> values)
    {
        TweenValues<float> progress{.to = 1,
                                    .duration = values.duration,
                                    .delay = values.delay,
                                    .ease = values.ease,
                                    .time = values.time,
                                    .done = std::move(values.done)};
        if (values.step)
            progress.step = Bind([from = values.from, to = values.to, step = std::move(values.step)](float part) {
                step(part == 1 ? to : from + (to - from) * part); // The end is exact.
            });
        return StartProgress(owner, std::move(progress));
    }

    void Cancel() const;
    bool IsRunning() const;

    static void Cancel(const SceneObject& owner);
    /// Those of the object and of all below it.
    static void CancelBelow(const SceneObject& top);
    static bool IsRunning(const SceneObject& owner);
    static void SetPaused(const SceneObject& owner, bool paused);

    /// How far the next frame takes the tweens with manual time, in seconds. It is used up by that frame.
    static inline Global<float> manualDelta = 0.f;

    /// Once a frame.
    static void UpdateAll();

private:
    struct Running;
    explicit Tween(std::weak_ptr<Running> running) : running(std::move(running)) {}
    static Tween StartProgress(SceneObject& owner, TweenValues<float> progress);

    std::weak_ptr<Running> running; ///< its callbacks may keep the memory of whoever holds this
};
