// Recorder.h: a component that writes down its calls, for tests of the object model.
#pragma once

#include "engine/GlobalState.h"
#include "engine/SceneObject.h"

class Recorder : public Component
{
    REFLECTED_OBJECT(Recorder)

public:
    /// "name:call" of every call since the last TakeCalls, with a space between them.
    static std::string TakeCalls();

    std::string label;                      ///< stands in place of the object's name, if given
    TRANSIENT std::function<void()> during; ///< runs within the call named below
    TRANSIENT std::string duringCall;

    void WhenCreated() override { Record("create"); }
    void WhenEnabled() override { Record("enable"); }
    void WhenDisabled() override { Record("disable"); }
    void WhenStarted() override { Record("start"); }
    void EachFrame() override { Record("frame"); }
    void EachFrameLate() override { Record("late"); }
    void EachPhysicsStep() override { Record("physics"); }
    void WhenDestroyed() override { Record("destroy"); }
    void WhenPaused(bool paused) override { Record(paused ? "pause" : "resume"); }
    void WhenFocused(bool focused) override { Record(focused ? "focus" : "unfocus"); }
    void WhenQuitting() override { Record("quit"); }

    /// Runs the function within that call, each time.
    void During(std::string call, std::function<void()> function);

private:
    void Record(std::string_view call);

    static inline Global<std::string> calls;
};

/// A Recorder that has its turn before all others.
class EarlyRecorder : public Recorder
{
    REFLECTED_OBJECT(EarlyRecorder)

public:
    static constexpr int frameOrder = -10;
};
