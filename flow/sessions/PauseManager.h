// PauseManager.h: lets the game stand still, as the player wishes or because he has left it for a while.
//
//     if (PauseManager::GamePaused())
//         return;
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"
#include "timeline/GameTimeManager.h"

/// For components that must do more than stand still with the game's time.
class IPauseable
{
public:
    virtual ~IPauseable() = default;
    virtual void OnPause(bool doPause) = 0;
};

/// All that goes by game time stops, and all sounds. A pause begins and ends when the frame's work is done.
class PauseManager final : public MonoSingletonAuto<PauseManager>, public IGameFlow, public IGameSession
{
    REFLECTED_OBJECT(PauseManager)

public:
    /// The game's time stops in the same frame.
    static constexpr int frameOrder = GameTimeManager::frameOrder - 1;

    static void PauseGame(bool pause, bool showPauseHUD);
    static bool GamePaused() { return NullableInstance() && NullableInstance()->gamePaused; }
    static inline Global<Event<void(bool isPaused)>> pauseChanged;

    /// Below it are components to be told, if they are active at that moment. It holds until the mission ends.
    void AddPauseableRoot(SceneObject& root) { pauseableRoots.emplace_back(&root); }

    bool hudIsHidden = false; ///< the level has hidden the HUD, so that the player couldn't go on from there

    void OnCreate() override;
    void EachFrameLate() override;
    void WhenPaused(bool paused) override;
    /// Only what can't wait goes on behind other windows.
    void WhenFocused(bool focused) override;
    Task<> OnBootStart(int bootCount) override;
    void OnMissionStart(SessionMission& mission) override;
    void OnMissionEnd(SessionMission& mission) override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    /// He is also away while a message box is open.
    void NoteAbsence(bool isAway);
    void PauseForAbsence();
    void ResumeAfterAbsence();
    /// Whether the player wouldn't find the way back to the game now.
    bool IsBadMoment() const;
    void UpdatePause();
    void TellPauseables();
    void ForgetMission();
    /// No part of the game stands still or is slow any more.
    void BeginAnew();

    std::vector<Ref<SceneObject>> pauseableRoots;
    std::vector<Ref<Component>> pauseableObjects; ///< those that were told of the last pause
    bool isInMission = false;
    bool canMissionWait = false; ///< it isn't one against others
    bool doPause = false;
    bool gamePaused = false;
    bool gameplayPauseRequest = false; ///< the game itself has asked for the pause
    bool showPauseHUDOnPause = false;
    bool appHasPaused = false;
    bool appHasUnpaused = false;
    bool isPlayerAway = false;
    bool hasBegunUnseen = false;   ///< the mission has, and waits as soon as he could see how to go on
    bool pausedFromDialog = false; ///< the game goes on when that is answered
};
