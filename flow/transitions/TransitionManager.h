// TransitionManager.h: covers the whole screen while it changes, with one transition at a time.
//
//     TransitionManager::StartTransitionOutAndHold(TransitionManager::Type::fade);
//     while (!TransitionManager::TransitionComplete())
//         co_await NextFrame{};
//     ... // The screen is black.
//     TransitionManager::ForceStopTransition();
//     TransitionManager::StartTransitionIn(TransitionManager::Type::fade);
#pragma once

#include "core/Singletons.h"

class TransitionController;

class TransitionManager final : public MonoSingletonAuto<TransitionManager>
{
    REFLECTED_OBJECT(TransitionManager)

public:
    enum class Type { fade };

    // ---- These do nothing while there is a transition already, even one that is only held.

    /// In uncovers the screen, out covers it.
    static void StartTransitionIn(Type id) { Start(id, false, false); }
    static void StartTransitionOut(Type id) { Start(id, true, false); }
    /// The transition stays when it's complete, until it's stopped: a screen that has faded out stays black.
    static void StartTransitionInAndHold(Type id) { Start(id, false, true); }
    static void StartTransitionOutAndHold(Type id) { Start(id, true, true); }

    /// Its cover is gone at once.
    static void ForceStopTransition();
    /// Also if there is none.
    static bool TransitionComplete();

    /// Transitions run in real time, whatever the game's time does, and by this factor faster.
    void SetTimeScale(float scl) { transitionTimeScale = scl; }
    float TimeScale() const { return transitionTimeScale; }

    void OnCreate() override;
    void EachFrame() override;

private:
    static void Start(Type id, bool isOut, bool hold);
    void Stop();

    std::vector<Ref<TransitionController>> transitionControllers; ///< by type
    Ref<TransitionController> currentTransition;                  ///< running or held
    float transitionTimeScale = 1;
};
