/*
 * Turns keys and lists of assets into factories and loaders, which are kept by context.
 * GetAssetFactory makes a factory through the creator that is registered for its prefix, and
 * remembers it. Delta loads pass the context's former loader to the new one, which then takes its
 * place, so ReleaseFactoryAssets and the next boot find the latest.
 */
#include "content/GameAssetManager.h"

#include "content/AssetManager.h"
#include "content/PlayerPatchSettings.h"
#include "content/game/PrefabFactory.h"
#include "platform/DeviceSettings.h"

namespace
{

const ServiceRegistration<GameAssetManager> service;

} // namespace

void GameAssetManager::WhenCreated()
{
    RegisterAssetFactory<PrefabFactory>("PF");
    DeviceSettings::Create(); // It must hear of the login.
}

Task<> GameAssetManager::OnBootStart(int bootCount)
{
    regionContentMap.reset();
    // Both resets come before the early return below, so they happen on the first boot too.
    AssetManager::Instance()->ClearDeployedContentPacks(); // Whatever was wrong with one may be mended now.
    if (bootCount == 0) {
        PlayerPatchSettingsManager::LoadPatchSettings();
        co_return;
    }
    // The loaders are copied because the loop below waits: meanwhile other code may change the
    // map, which would break an iteration over it. The copies also keep the loaders alive until
    // they are done.
    std::vector<std::shared_ptr<AssetFactoryLoader>> loaders;
    for (const auto& [context, loader] : assetFactoryLoaders)
        loaders.push_back(loader);
    for (const auto& loader : loaders)
        co_await loader->UnloadAssets();
}

void GameAssetManager::RegisterAssetFactory(const std::string& prefix, AssetFactoryCreator creator)
{
    if (!assetFactoryCreators.emplace(prefix, std::move(creator)).second)
        throw std::invalid_argument(fmt::format("There is a factory for \"{}\" already.", prefix));
}

std::shared_ptr<IGameAssetFactory> GameAssetManager::GetAssetFactory(const std::string& keyID, const std::string& context)
{
    auto& cache = assetFactoryCaches[context];
    if (const auto found = cache.find(keyID); found != cache.end())
        return found->second;
    // The first colon splits the key, so the argument may contain more of them:
    // "PF:templates/Balloon.json" gives "PF" and "templates/Balloon.json".
    const std::size_t colon = keyID.find(':');
    if (colon == std::string::npos)
        throw std::invalid_argument(fmt::format("\"{}\" is no key of an asset factory.", keyID));
    const auto creator = assetFactoryCreators.find(keyID.substr(0, colon));
    // Null isn't cached, so the same key works once its prefix has been registered.
    if (creator == assetFactoryCreators.end())
        return nullptr;
    return cache[keyID] = creator->second(keyID.substr(colon + 1));
}

std::shared_ptr<AssetFactoryLoader> GameAssetManager::DeltaLoadFactoryAssets(const std::string& id, const std::string& context, bool merge,
                                                                             const std::vector<std::string>& assets)
{
    // This points into the map, so the new loader must be made before the assignment below
    // replaces the old one.
    const auto* previous = assetFactoryLoaders.TryGet(context);
    auto loader = AssetFactoryLoader::Load(id, context, assets, previous ? previous->get() : nullptr, merge);
    return assetFactoryLoaders[context] = std::move(loader);
}

std::shared_ptr<AssetFactoryLoader> GameAssetManager::LoadFactoryAssets(const std::string& id, const std::string& context,
                                                                        const std::vector<std::string>& assets)
{
    // This loader isn't entered in assetFactoryLoaders, so neither ReleaseFactoryAssets nor
    // OnBootStart unloads it.
    return AssetFactoryLoader::Load(id, context, assets, nullptr, false);
}

std::shared_ptr<ZubYieldInstruction> GameAssetManager::ReleaseFactoryAssets(const std::string& context)
{
    if (const auto* loader = assetFactoryLoaders.TryGet(context))
        return (*loader)->UnloadAssets();
    return std::make_shared<ZubYieldInstruction>("Advance");
}

std::string GameAssetManager::GetFreeContextID(const std::string& prefix)
{
    // The insertion both tests and reserves the name. If "Card0" and "Card1" are taken, "Card"
    // gives "Card2"; once "Card0" is freed, it is given out again.
    for (int number = 0;; ++number)
        if (std::string id = prefix + std::to_string(number); contextIDs.insert(id).second)
            return id;
}

bool GameAssetManager::UseLoMemAssets()
{
    return DeviceSettings::Instance()->UseSmallMemoryModel();
}

#include "content/GameAssetManager.described.h"
