/*
 * Builds the names of both storage folders from the constants and the game's version: "tmp" and
 * version 1.2 give "tmp_1.2".
 */
#include "flow/boot/ProjectGlobals.h"

#include "data/LocalStorageManager.h"
#include "server/GlobalVersion.h"
#include "tuning/MetaConsts.h"

void ProjectGlobals::NameStorageFolders()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    LocalStorageManager::temporaryFolder = fmt::format("{}_{}", consts.storageTempDir, GlobalVersion::Version);
    LocalStorageManager::cacheFolder = fmt::format("{}_{}", consts.storageCacheDir, GlobalVersion::Version);
}
