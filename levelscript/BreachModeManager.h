// BreachModeManager.h: slow motion while the player breaks into a room full of enemies.
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"

class AIBrain;
class MarkUp;
class SMk_Spawn;

/// Slows the game down for some seconds of real time, or until the last of the enemies has fallen. It stands still in the pause.
class BreachModeManager final : public MonoSingletonAuto<BreachModeManager>, public IGameSession
{
    REFLECTED_OBJECT(BreachModeManager)

public:
    enum class BreachState : std::int32_t { Inactive = 0, Enter = 1, Active = 2, Exit = 3 };

    /// The marker gets the message "BREACHCOMPLETE" in the end. Sounds change, too, if a player's point has begun it. Both may be null.
    void BeginBreach(MarkUp* marker, const SMk_Spawn* spawn);
    /// The breach lasts until he has fallen, too.
    void RegisterBreachEnemy(AIBrain& brain);
    /// Time runs on as usual, as when the last enemy has fallen.
    void EndBreachMode();

    /// Not 0 while there is a breach.
    int GetNumBreachEnemies() const { return static_cast<int>(breachEnemies.size()); }
    BreachState GetState() const { return breachState; }
    /// How much of the slow motion is over, from 0 to 1. 0 while time still slows down, and at the end.
    float GetBreachTimerNormalised() const;
    /// How far time has slowed down: from 0 to 1, and back at the end.
    float GetBreachTransitionTimerNormalised() const { return breachState == BreachState::Inactive ? 0 : transitionProgress; }

    // In seconds of real time
    float baseBreachTimeDuration = 10; ///< before buffs
    float breachSlowMoEnter = 1;       ///< until time is slow
    float breachSlowMoExit = 1;        ///< until it is as usual

    void EachFrame() override;
    void OnMissionStart(SessionMission& mission) override;
    void OnMissionEnd(SessionMission& mission) override;

private:
    /// Whether time has its new speed.
    bool UpdateSlowMoRate(float target, float duration, bool transitionIn);
    void RestartTransition();
    bool CheckForEndOfSlowMo();
    void BreachComplete();
    void SetSlowMoRate(float rate);
    void Reset();

    void BreachStartSFX();
    /// With the sound of time that is released.
    void BreachEndSFX();
    void StopAllSFX();

    std::vector<Ref<AIBrain>> breachEnemies;
    BreachState breachState = BreachState::Inactive;
    float breachTimeDuration = 5; ///< of this breach, in seconds
    float breachTimer = 0;        ///< of that
    float transitionTimer = 0;    ///< since time began to change, in seconds
    float transitionProgress = 0; ///< from 0 to 1, and back
    float slowMoRate = 1;         ///< game seconds in a real second
    float fromSlowMoRate = 1;
    Ref<MarkUp> breachMarkup;
    bool sfxPlaying = false;
};
