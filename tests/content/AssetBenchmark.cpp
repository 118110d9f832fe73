/*
 * Measures how long it takes to read pack descriptions, to bind packs and to fetch assets that are
 * already loaded. Ten packs with 20,000 assets are described on disk. Reading alone is the
 * yardstick for binding, and a plain hash map lookup is the yardstick for fetching. Setup stays
 * outside the timed loops, and checks after two of them report an error if the work had no effect.
 */
#include <benchmark/benchmark.h>

#include "content/AssetManager.h"
#include "data/ZubJson.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

constexpr int assetCount = 20'000;
constexpr int packCount = 10;

// Asset 1234 becomes PF_Skin_01234 in Team34. The padded digits keep all the paths equally long.
std::string MakePath(int asset)
{
    return fmt::format("Assets/Content/Base/Characters/Skins/Team{:02}/PF_Skin_{:05}.prefab", asset % 50, asset);
}

std::string GetPackName(int pack)
{
    return fmt::format("pack{}", pack);
}

std::filesystem::path GetPackFolder(int pack)
{
    return AssetManager::PackageBundlePathRoot(true) + "/" + AssetManager::ResolveContentPlatform() + "/" + GetPackName(pack);
}

/// Packs that are installed, without their bundles: what is loaded from them is known to be missing.
struct InstalledPacks {
    InstalledPacks()
    {
        World::Reset();
        for (int pack = 0; pack < packCount; ++pack) {
            ContentPackage package;
            package.contentSystemVersion = ContentPackage::currentSystemVersion;
            package.packageID = GetPackName(pack);
            names.push_back(package.packageID);
            // Packs take every tenth asset: 1234 goes to pack4 and into Skins012.bundle. Each
            // bundle name recurs in all packs, with ten assets in each.
            for (int asset = pack; asset < assetCount; asset += packCount) {
                const std::string path = MakePath(asset);
                const std::string bundle = fmt::format("Skins{:03}.bundle", asset / 100);
                package.assetList.assetInfo.assetInfoList.push_back(std::make_shared<const AssetInfo>(
                    bundle, path, path, "linux/" + package.packageID, std::vector<std::string>{"linux/pack0/shaders.bundle"}));
            }
            Files::ReplaceInCache(GetPackFolder(pack) / ContentPackage::fileName, ZubJson::ToJson(package, ZubJson::JsonLib::VantorJson));
        }
    }

    const TemporaryPersistentFolder folder;
    std::vector<std::string> names;
};

void ReadDescriptions(benchmark::State& state)
{
    const InstalledPacks packs;
    std::vector<ContentPackage> kept; // As the game has the old ones while it reads others.
    for (auto _ : state) {
        std::vector<ContentPackage> packages;
        for (int pack = 0; pack < packCount; ++pack)
            packages.push_back(ZubJson::ToObject<ContentPackage>(Files::Read(GetPackFolder(pack) / ContentPackage::fileName).value(),
                                                                 ZubJson::JsonLib::VantorJson));
        // The earlier set is freed within the timed loop, so its cost counts too.
        kept = std::move(packages);
    }
}
BENCHMARK(ReadDescriptions)->Unit(benchmark::kMillisecond);

/// At most 2 times as long as ReadDescriptions.
void BindPacks(benchmark::State& state)
{
    const InstalledPacks packs;
    for (auto _ : state)
        AssetManager::Instance()->BindContent(packs.names, false);
    // Looks for asset 19999, in the last pack, as a bind that failed could otherwise pass for a
    // fast one.
    if (!AssetManager::AssetExists(MakePath(assetCount - 1)))
        state.SkipWithError("The packs are not bound.");
}
BENCHMARK(BindPacks)->Unit(benchmark::kMillisecond);

void LookUpPaths(benchmark::State& state)
{
    std::unordered_map<std::string, int> assets;
    std::vector<std::string> paths;
    for (int asset = 0; asset < assetCount; ++asset) {
        paths.push_back(MakePath(asset));
        assets[paths.back()] = asset;
    }
    // Steps through the first 1000 paths in turn, as the loop in LoadLoadedAssets does, so that
    // the two times can be compared.
    int i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(assets.find(paths[std::size_t(++i % 1000)]));
}
BENCHMARK(LookUpPaths);

/// At most 4 times as long as LookUpPaths.
void LoadLoadedAssets(benchmark::State& state)
{
    const InstalledPacks packs;
    const LogCapture log;
    AssetManager::Instance()->BindContent(packs.names, false);
    std::vector<std::string> paths;
    // Loading once beforehand leaves only repeated loads to be timed. The bundles are absent, so
    // no asset comes of it, but the reference still counts as loaded.
    for (int asset = 0; asset < 1000; ++asset) {
        paths.push_back(MakePath(asset));
        AssetManager::LoadAsset(paths.back(), true);
    }
    int i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(AssetManager::LoadAsset(paths[std::size_t(++i % 1000)], true));
    if (!AssetManager::FindAsset(paths[0])->Loaded())
        state.SkipWithError("Nothing is loaded.");
}
BENCHMARK(LoadLoadedAssets);

} // namespace
