#include "content/GameAssetManager.h"

#include "content/AssetManager.h"
#include "content/PlayerPatchSettings.h"

Task<> GameAssetManager::OnBootStart(int bootCount)
{
    AssetManager::Instance()->ClearDeployedContentPacks(); // Whatever was wrong with one may be mended now.
    if (bootCount == 0)
        PlayerPatchSettingsManager::LoadPatchSettings();
    co_return;
}

#include "content/GameAssetManager.described.h"
