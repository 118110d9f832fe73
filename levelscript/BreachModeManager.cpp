#include "levelscript/BreachModeManager.h"

#include <cmath>

#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "core/Collections.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "flow/sessions/PauseManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "timeline/GameTimeManager.h"
#include "tuning/MetaConsts.h"

// ---- The breach

void BreachModeManager::BeginBreach(MarkUp* marker, const SMk_Spawn* spawn)
{
    breachMarkup = marker;
    breachTimeDuration = BuffManager::Instance()->ModifyStat(baseBreachTimeDuration, BuffManager::BreachTimeHash);
    breachTimer = 0;
    RestartTransition();
    breachState = BreachState::Enter;
    if (dynamic_cast<const SMk_Player*>(spawn))
        BreachStartSFX();
}

void BreachModeManager::RegisterBreachEnemy(AIBrain& brain)
{
    AddUnique(breachEnemies, Ref<AIBrain>(&brain));
}

void BreachModeManager::EndBreachMode()
{
    if (breachState == BreachState::Inactive)
        return;
    if (breachTimer < breachTimeDuration) {
        transitionTimer = transitionProgress = 0; // fromSlowMoRate stays as the breach found it: time is as usual at once.
        breachTimer = breachTimeDuration;
    }
    BreachEndSFX();
    breachState = BreachState::Exit;
}

void BreachModeManager::EachFrame()
{
    if (PauseManager::GamePaused())
        return;
    std::erase_if(breachEnemies, [](const Ref<AIBrain>& brain) { return !brain || brain->IsDead() || !brain->IsActiveAndEnabled(); });
    switch (breachState) {
    case BreachState::Inactive:
        SetSlowMoRate(1);
        break;
    case BreachState::Enter:
        if (UpdateSlowMoRate(MetaConstsManager::metaConsts->breachSlowMoScale, breachSlowMoEnter, true))
            breachState = BreachState::Active;
        break;
    case BreachState::Active:
        if (CheckForEndOfSlowMo())
            UpdateSlowMoRate(1, breachSlowMoExit, false);
        if (breachEnemies.empty())
            EndBreachMode();
        break;
    case BreachState::Exit:
        if (UpdateSlowMoRate(1, breachSlowMoExit, false))
            BreachComplete();
        break;
    }
}

bool BreachModeManager::CheckForEndOfSlowMo()
{
    if (breachTimer >= breachTimeDuration)
        return true;
    breachTimer += Time::unscaledDelta;
    if (breachTimer < breachTimeDuration)
        return false;
    RestartTransition();
    BreachEndSFX();
    return true;
}

void BreachModeManager::BreachComplete()
{
    breachEnemies.clear();
    breachState = BreachState::Inactive;
    const Ref<MarkUp> marker = std::exchange(breachMarkup, nullptr); // Its script may begin the next breach.
    if (Messager* messager = marker ? marker->GetSceneObject().GetComponent<Messager>() : nullptr)
        messager->MessageSend("BREACHCOMPLETE");
}

float BreachModeManager::GetBreachTimerNormalised() const
{
    return breachState == BreachState::Active && breachTimeDuration > 0 ? std::min(breachTimer / breachTimeDuration, 1.f) : 0;
}

void BreachModeManager::OnMissionStart(SessionMission& /*mission*/)
{
    Reset();
}

void BreachModeManager::OnMissionEnd(SessionMission& /*mission*/)
{
    Reset();
}

void BreachModeManager::Reset()
{
    breachEnemies.clear();
    breachMarkup = nullptr;
    breachState = BreachState::Inactive;
    transitionTimer = transitionProgress = breachTimer = 0;
    fromSlowMoRate = 1;
    SetSlowMoRate(1);
    StopAllSFX();
}

// ---- The speed of time

void BreachModeManager::SetSlowMoRate(float rate)
{
    slowMoRate = rate;
    GameTimeManager::Instance()->SetTimeScale(GameTimeManager::slowMoBreachTimeContextID, rate);
}

void BreachModeManager::RestartTransition()
{
    transitionTimer = transitionProgress = 0;
    fromSlowMoRate = slowMoRate;
}

bool BreachModeManager::UpdateSlowMoRate(float target, float duration, bool transitionIn)
{
    constexpr float tolerance = 0.01f;
    transitionTimer += Time::unscaledDelta;
    const float part = duration > 0 ? std::min(transitionTimer / duration, 1.f) : 1;
    transitionProgress = transitionIn ? part : 1 - part;
    SetSlowMoRate(std::lerp(fromSlowMoRate, target, part));
    return std::abs(slowMoRate - target) <= tolerance;
}

// ---- Sounds

namespace
{

constexpr const char* breachLoop = "Hud/Breach_Loop";

void SetSounds(float pitch, float musicLowPass, float musicHighPass, float volume)
{
    constexpr float fadeTime = 0.1f; // in seconds
    Sound::SetPitch("Group/Music", pitch);
    Sound::SetLowPass("Group/Music", musicLowPass, fadeTime);
    Sound::SetHighPass("Group/Music", musicHighPass, fadeTime);
    Sound::SetVolume("Group/Sfx_Ingame", volume);
    Sound::SetPitch("Group/Sfx_Ingame", pitch);
}

} // namespace

void BreachModeManager::BreachStartSFX()
{
    if (std::exchange(sfxPlaying, true))
        return;
    Sound::Play(breachLoop);
    SetSounds(0.5f, 8000, 2500, 0.8f);
}

void BreachModeManager::BreachEndSFX()
{
    if (sfxPlaying)
        Sound::Play("Hud/Breach_Release");
    StopAllSFX();
}

void BreachModeManager::StopAllSFX()
{
    if (!std::exchange(sfxPlaying, false))
        return;
    Sound::Stop(breachLoop);
    SetSounds(1, 22000, 0, 1);
}

#include "levelscript/BreachModeManager.described.h"
