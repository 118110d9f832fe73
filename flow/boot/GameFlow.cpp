#include "flow/boot/GameFlow.h"

#include "content/GameAssetManager.h"

std::shared_ptr<ZubYieldInstruction> GameFlow::LoadAudio()
{
    return GameAssetManager::Instance()->LoadSceneProxyAsset("AudioAsset", "Assets/GameData/BuildPrefabs/PF_AudioScene.prefab", true);
}
