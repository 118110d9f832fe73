#include "flow/boot/ProjectGlobals.h"

#include "data/LocalStorageManager.h"
#include "engine/platform/Device.h"
#include "server/GlobalVersion.h"
#include "tuning/MetaConsts.h"

namespace
{

Global<std::optional<bool>> isLowMemoryDevice; ///< once somebody has asked

} // namespace

bool ProjectGlobals::LowMemoryDevice()
{
    if (!*isLowMemoryDevice) {
        const std::int64_t megabytes = Device::GetMemory().total / (1024 * 1024);
        isLowMemoryDevice = megabytes > 0 && megabytes < MetaConstsManager::metaConsts->devCapsLowMemID;
        Log::Info(fmt::format("[MEM] - {} Device test result : {}", Device::GetModel(), **isLowMemoryDevice ? "True" : "False"));
    }
    return **isLowMemoryDevice;
}

void ProjectGlobals::NameStorageFolders()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    LocalStorageManager::temporaryFolder = fmt::format("{}_{}", consts.storageTempDir, GlobalVersion::Version);
    LocalStorageManager::cacheFolder = fmt::format("{}_{}", consts.storageCacheDir, GlobalVersion::Version);
}
