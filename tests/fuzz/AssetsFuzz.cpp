#include "content/AssetManager.h"
#include "engine/Json.h"
#include "tests/fuzz/Fuzz.h"
#include "tests/support/TemporaryFolder.h"

/// The input is what a pack tells of itself, or the list of all assets and their packs.
FUZZ(ContentDescription)
{
    static const TemporaryPersistentFolder folder;
    static const std::filesystem::path pack = folder.path / "StreamingAssets" / AssetManager::ResolveContentPlatform() / "pack";
    World::Reset(); // The manager forgets no path.
    AssetManager& manager = *AssetManager::Instance();
    Files::ReplaceInCache(pack / "contentinfo.txt", input);
    manager.BindContent({"pack"}, false);
    for (const auto& asset : manager.FileList()->assetInfo.assetInfoList) {
        const std::filesystem::path bundle = std::filesystem::path(asset->NormalisedBundlePath()).lexically_normal();
        if (*bundle.begin() == "..")
            std::abort();
        AssetManager::LoadAsset(asset->sourcePath, false)->UnloadAsset();
    }
    try {
        AssetAddressMap::Parse(input).AssetPackID("a");
    } catch (const JsonError&) {
    }
}
