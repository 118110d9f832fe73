#include "levelscript/cutscenes/CutsceneManager.h"

bool CutsceneManager::IsPlaying()
{
    const CutsceneManager* manager = Instance();
    return manager && manager->cutscenePlaying;
}

void CutsceneManager::DeactivateCutscene() {}

void CutsceneManager::SkipClicked() {}

void CutsceneManager::ForceCutsceneSkip() {}

#include "levelscript/cutscenes/CutsceneManager.described.h"
