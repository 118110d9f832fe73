#include "levelscript/cutscenes/CutsceneManager.h"

bool CutsceneManager::IsPlaying()
{
    const CutsceneManager* manager = Instance();
    return manager && manager->cutscenePlaying;
}

bool CutsceneManager::PlayCutscene(TimelineController& /*timeline*/)
{
    return false;
}

void CutsceneManager::DeactivateCutscene() {}

void CutsceneManager::RegisterCutsceneActor(AIBrain& /*actor*/) {}

bool CutsceneManager::MoveToStartPosition(SceneObject& /*item*/, std::string_view /*name*/)
{
    return false;
}

void CutsceneManager::SkipClicked() {}

void CutsceneManager::ForceCutsceneSkip() {}

#include "levelscript/cutscenes/CutsceneManager.described.h"
