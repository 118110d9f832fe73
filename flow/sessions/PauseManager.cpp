/*
 * Stops and restarts the game's time, its sounds and the components that want to be told. Requests
 * and absences only leave their wish in flags; EachFrameLate turns these into doPause, and
 * UpdatePause acts once that differs from gamePaused. An absence is a program in the background, a
 * lost focus or an open message box. What happens on return depends on whether the mission can
 * wait, whether the game itself asked for the pause, and whether a dialog caused it.
 */
#include "flow/sessions/PauseManager.h"

#include "core/SceneManager.h"
#include "engine/platform/MessageBox.h"
#include "engine/sound/Sound.h"
#include "flow/FlowServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/SessionMission.h"
#include "player/ErrorManager.h"
#include "vfx/EffectServices.h"

namespace
{

const ServiceRegistration<PauseManager> service;
const HookFiller isPaused(EffectServices::isPaused, &PauseManager::GamePaused);

} // namespace

void PauseManager::PauseGame(bool pause, bool showPauseHUD)
{
    PauseManager& manager = *Instance();
    manager.doPause = manager.gameplayPauseRequest = pause;
    manager.showPauseHUDOnPause = showPauseHUD;
}

void PauseManager::OnCreate()
{
    // UpdatePause and BeginAnew use its instance without a check, so it has to exist first.
    GameTimeManager::Create();
    MessageBox::openChanged->Add(Bind<&PauseManager::NoteAbsence>(this));
}

// ---- The player leaves the program and comes back, or has to answer something first

void PauseManager::WhenPaused(bool paused)
{
    Sound::SetVolume("Group/All", paused ? 0 : 1); // Menus go on, but who does something else doesn't hear them.
    NoteAbsence(paused);
}

void PauseManager::NoteAbsence(bool isAway)
{
    isPlayerAway = isAway || MessageBox::GetTop();
    if (!isAway) {
        // Coming back to a message box that is still open resumes nothing; closing the box does.
        appHasUnpaused = !MessageBox::GetTop();
        return;
    }
    appHasPaused = true;
    // Suppose he left a mission that can wait, and then a box opens. The pause stands already and
    // isn't the game's own, so pausedFromDialog stays false, and closing the box doesn't send him
    // straight back into play.
    const bool waitsForPlayer = isInMission && doPause && !gameplayPauseRequest && !pausedFromDialog; // He was away before.
    pausedFromDialog = !waitsForPlayer && (ErrorManager::Instance()->ErrorDialogOpen() || (isInMission && MessageBox::GetTop()));
}

void PauseManager::WhenFocused(bool focused)
{
    if (focused || canMissionWait)
        NoteAbsence(!focused);
    else
        isPlayerAway = true; // A mission may begin before he is back.
}

void PauseManager::EachFrameLate()
{
    hasBegunUnseen = hasBegunUnseen && isPlayerAway;
    // Once the moment is good, the absence is noted as if it began now, and the lines below pause
    // in this same frame.
    if (hasBegunUnseen && !IsBadMoment()) {
        hasBegunUnseen = false;
        NoteAbsence(true);
    }
    // If he leaves and returns within one frame, the pause comes now and the return in the next
    // frame, as the second flag isn't read before.
    if (std::exchange(appHasPaused, false))
        PauseForAbsence();
    else if (std::exchange(appHasUnpaused, false))
        ResumeAfterAbsence();
    UpdatePause();
}

void PauseManager::PauseForAbsence()
{
    if (!isInMission && !pausedFromDialog)
        return;
    // A mission that can't wait stops here too, but without the pause HUD unless the game had
    // asked for a pause; ResumeAfterAbsence then lets it go on by itself.
    doPause = true;
    showPauseHUDOnPause =
        (showPauseHUDOnPause || !pausedFromDialog) && isInMission && (gameplayPauseRequest || canMissionWait) && !IsBadMoment();
}

/// The mission waits until the player goes on, if it can and he sees how.
void PauseManager::ResumeAfterAbsence()
{
    // A bad moment lifts even a pause that the game asked for, since the player couldn't end it
    // himself.
    if (IsBadMoment() || (!gameplayPauseRequest && (pausedFromDialog || !canMissionWait)))
        doPause = false;
    pausedFromDialog = false;
}

bool PauseManager::IsBadMoment() const
{
    return hudIsHidden || MenuController::GenericTransitionActive() || FlowServices::isCameraShowing("ProjectileGame");
}

// ---- The pause

void PauseManager::UpdatePause()
{
    if (gamePaused == doPause)
        return;
    // Set before anyone is told, so that a listener who asks GamePaused gets the new state.
    gamePaused = doPause;
    TellPauseables();
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::globalTimeContextID, gamePaused ? 0 : 1);
    // Read at both ends of a pause: the flag has to keep its value until then, or the HUD isn't
    // told to go.
    if (showPauseHUDOnPause)
        FlowServices::showPauseHUD->Broadcast("showPauseHUD", gamePaused);
    if (gamePaused)
        Sound::Play("Hud/Select");
    // The pause has buttons, which are heard. Within these groups the kill camera has others wait, also after a pause.
    for (const char* group : {"Group/MusicMaster", "Group/Sfx_Mission"})
        Sound::SetPaused(group, gamePaused);
    pauseChanged->Broadcast("A pause", gamePaused);
}

void PauseManager::TellPauseables()
{
    // Collected only when a pause begins. Its end goes to the same components, even if their root
    // has been dropped since.
    if (gamePaused) {
        pauseableObjects.clear();
        for (const Ref<SceneObject>& root : pauseableRoots)
            if (root)
                for (IPauseable* found : root->GetComponentsInChildren<IPauseable>())
                    pauseableObjects.emplace_back(dynamic_cast<Component*>(found));
    }
    // Walks a copy, as an OnPause that leads back here may change the list. One that throws is
    // logged, and the rest are still told.
    for (const Ref<Component>& told : std::vector(pauseableObjects)) {
        try {
            if (auto* living = CastTo<IPauseable>(told))
                living->OnPause(gamePaused);
        } catch (...) {
            Log::Exception("OnPause");
        }
    }
}

// ---- What becomes of the mission

Task<> PauseManager::OnBootStart(int /*bootCount*/)
{
    BeginAnew();
    co_return;
}

void PauseManager::OnMissionStart(SessionMission& mission)
{
    // Has to come first, as it clears the flags and roots that are set below.
    ForgetMission();
    hudIsHidden = false;
    isInMission = true;
    canMissionWait = mission.CanPauseMissionType();
    hasBegunUnseen = isPlayerAway && canMissionWait;
    for (const PartitionID id : {PartitionID::Skins, PartitionID::VFX})
        AddPauseableRoot(*Zub::SceneManager::GetPartition(id));
}

void PauseManager::OnMissionEnd(SessionMission& /*mission*/)
{
    ForgetMission();
}

void PauseManager::OnSessionReleaseBegin(GameSession& /*session*/)
{
    BeginAnew();
}

// Leaves doPause and the told components alone, so a pause in force outlasts the mission and can
// still be ended properly.
void PauseManager::ForgetMission()
{
    pauseableRoots.clear();
    gameplayPauseRequest = false;
    isInMission = canMissionWait = hasBegunUnseen = false;
}

void PauseManager::BeginAnew()
{
    ForgetMission();
    // Hands back its own HUD flag, so that a pause HUD on show is told to go. UpdatePause then
    // acts at once instead of late in the frame.
    PauseGame(false, showPauseHUDOnPause);
    UpdatePause();
    GameTimeManager::Instance()->ResetTimeScales();
}

#include "flow/sessions/PauseManager.described.h"
