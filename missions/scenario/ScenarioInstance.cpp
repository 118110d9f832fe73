/*
 * Brings the scenario of a mission from its files into the level. RequestLoadScenarioData fetches
 * the JSON and, if wanted, the navigation graph, from memory or through a data file provider.
 * ConditionForPVE then adapts the loaded data, and LoadScenarioAssets loads what it needs and
 * hands everything to the ScenarioManager. The later two use the loaded data without a check, so
 * the request must have succeeded before them. The files in memory are shared by all instances,
 * but each instance works on its own copy of the scenario.
 */
#include "missions/scenario/ScenarioInstance.h"

#include <algorithm>

#include "cards/loadouts/FigureLook.h"
#include "content/GameAssetManager.h"
#include "core/Collections.h"
#include "core/CopyObj.h"
#include "core/ObjectPoolManager.h"
#include "core/WaitingMark.h"
#include "data/DataFileManager.h"
#include "engine/InBackground.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/navigation/NavigationGraph.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioManager.h"
#include "server/RequestHandle.h"
#include "world/characters/ik/IKManager.h"

namespace
{

constexpr std::string_view packRoot = "Common/MissionWAD/0";
// Packs are named by the first and last number they cover, so this has to agree with the names of
// the packs that exist.
constexpr int filesPerPack = 5;
// This number is still allowed.
constexpr int highestFileNumber = 100;

/// The last ones that somebody has asked for, so that playing a mission again loads nothing.
template<class T>
class RecentFiles
{
public:
    /// Null if it isn't there.
    std::shared_ptr<T> Find(const std::string& path)
    {
        // A hit is added again, which moves it to the end and so keeps it from being dropped next.
        const std::shared_ptr<T>* found = files.TryGet(path);
        if (!found)
            return nullptr;
        // The pointer is copied first, because Add erases the very entry that the result of the
        // search points into.
        const std::shared_ptr<T> file = *found;
        Add(path, file);
        return file;
    }
    void Add(const std::string& path, std::shared_ptr<T> file)
    {
        // Writing to a key that exists would leave it at its old place. Only erasing it first
        // makes it the last.
        files.erase(path);
        files[path] = std::move(file);
        // The twelfth file pushes out the one at the front, which hasn't been asked for the
        // longest. Whoever still holds that file keeps it alive.
        if (files.size() > maximum)
            files.erase(std::string(files.begin()->first));
    }

private:
    static constexpr std::size_t maximum = 11;

    Map<std::string, std::shared_ptr<T>> files; ///< what was asked for last is the last
};
Global<RecentFiles<ScenarioData>> scenarios; ///< nobody changes these, but only copies
// Graphs are const, so instances share them without copying.
Global<RecentFiles<const NavigationGraph>> graphs;

/// The server can't send it, of which the player is told.
struct RequestFailure final : std::runtime_error {
    // Carries the request along, so that LoadScenarioData can pass on the server's own failure and
    // not just a text.
    RequestFailure(const std::string& pack, std::shared_ptr<IDataFileRequest> request)
        : std::runtime_error(fmt::format("{} can't be loaded.", pack)), request(std::move(request))
    {
    }

    std::shared_ptr<IDataFileRequest> request;
};

struct File {
    std::string content;
    bool wasOnDevice = false;
};

// Takes its strings by value, since a coroutine may go on after the caller's arguments are gone.
Task<File> LoadFile(std::string folder, std::string name)
{
    const std::string pack = fmt::format("{}/{}", packRoot, ScenarioInstance::BuildScenarioWadPath(folder, name));
    const auto provider = DataFileManager::Instance()->CreateDataFileProvider(name);
    // The callback and this coroutine share the reply, so it exists for whichever of them lasts
    // longer.
    const auto reply = std::make_shared<File>();
    provider->RequestDataFile(fmt::format("Missions/{}/{}", folder, name), pack,
                              Bind([reply](std::string content, bool cached) { *reply = {std::move(content), cached}; }));
    const std::shared_ptr<IDataFileRequest> request = provider->Finalize();
    co_await request;
    if (request->AckResponse())
        throw RequestFailure(pack, request);
    // Empty content is treated as a file that the pack doesn't have, and isn't passed on to a
    // parser.
    if (reply->content.empty())
        throw std::runtime_error(fmt::format("{} has no {}.", pack, name));
    co_return std::move(*reply);
}

} // namespace

// Each instance has its own loading mark, which lets LoadScenarioData run one load at a time for
// it.
ScenarioInstance::ScenarioInstance(std::string region, std::string id, bool startScenario, bool mergeAssets, int playsSinceBoot)
    : region(std::move(region)), id(std::move(id)), startScenario(startScenario), mergeAssets(mergeAssets), playsSinceBoot(playsSinceBoot),
      loading(std::make_shared<ZubYieldInstruction>("LoadScenario"))
{
}

ScenarioInstance::ScenarioInstance(const MissionInstance& mission, bool startScenario, bool mergeAssets)
    : ScenarioInstance(mission.regionHash, mission.GetMissionData()->scenarioAsset, startScenario, mergeAssets,
                       MissionManager::Instance()->PlaysSinceBoot(mission))
{
}

// Takes all digits of the name as one number and all other characters as the name of the pack.
// "desert7.json" has number 7, so first is 6 / 5 * 5 = 5 and the result ends in "desert_6_10.wad".
// Digits needn't stand together: "a1b2" counts as "ab" with 12.
std::string ScenarioInstance::BuildScenarioWadPath(std::string_view folder, std::string_view fileID)
{
    const auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
    // Only what follows the last dot is cut off. A name without a dot is used whole.
    const std::string_view name = fileID.substr(0, fileID.rfind('.'));
    std::string letters;
    std::string digits;
    for (const char letter : name)
        (isDigit(letter) ? digits : letters) += letter;
    const auto number = FromText<int>(digits);
    if (!number || *number > highestFileNumber)
        throw std::invalid_argument(fmt::format("No pack has \"{}\": its name needs a number from 0 to {}.", fileID, highestFileNumber));
    // Numbers count from 1 within the packs, so one is subtracted before rounding down. The
    // maximum puts 0 into the first pack, "1_5", and 100 lands in "96_100".
    const int first = std::max(*number - 1, 0) / filesPerPack * filesPerPack;
    return fmt::format("{}/{}_{}_{}.wad", folder, letters, first + 1, first + filesPerPack);
}

// ---- Its files

void ScenarioInstance::ForgetFiles()
{
    *scenarios = {};
    *graphs = {};
}

// Returns at once, and the result arrives in the request. The coroutine holds a shared pointer to
// the instance, which therefore must be owned by one already.
std::shared_ptr<RequestHandleOf<ScenarioLoadStatus>> ScenarioInstance::RequestLoadScenarioData(std::uint32_t assetFlags)
{
    auto request = std::make_shared<RequestHandleOf<ScenarioLoadStatus>>("LoadScenario " + id);
    GameSessionController::Instance()->StartCoroutine(LoadScenarioData(shared_from_this(), request, assetFlags));
    return request;
}

Task<> ScenarioInstance::LoadScenarioData(std::shared_ptr<ScenarioInstance> self, LoadRequest request, std::uint32_t assetFlags)
{
    // Checked again after every frame, as another waiting load may have taken its turn first.
    while (self->loading->KeepWaiting())
        co_await NextFrame{};
    const WaitingMark mark(self->loading);
    // What was loaded before is dropped at the start, so a failure can't leave the previous data
    // looking like the result of this request.
    self->loadedScenarioData = nullptr;
    self->loadedNavigation = nullptr;
    try {
        request->returnParam = co_await self->LoadFiles(assetFlags);
        request->Complete();
    } catch (const RequestFailure& failure) {
        // The scenario may already be there when its navigation file fails, so it's cleared again.
        // This handler has to stand before the general one, which would catch a RequestFailure
        // too.
        self->loadedScenarioData = nullptr;
        request->FailWith(*failure.request);
    } catch (const std::exception& problem) {
        self->loadedScenarioData = nullptr;
        Log::Exception(self->id);
        // Everything that isn't a failed request ends here, such as JSON that can't be read, a
        // missing file or a name without a usable number.
        request->Fail(ServerErrorType::MalformedData, problem.what());
    }
}

Task<ScenarioLoadStatus> ScenarioInstance::LoadFiles(std::uint32_t assetFlags)
{
    ScenarioLoadStatus status;
    // A mission without a scenario gets an empty one and loads no files, so later steps still have
    // data to work on.
    if (id.empty()) {
        loadedScenarioData = std::make_shared<ScenarioData>();
        co_return status;
    }

    const std::string name = id + ".json";
    const std::string path = fmt::format("{}/{}", region, name);
    std::shared_ptr<ScenarioData> data = scenarios->Find(path);
    // The status tells for each file where it came from: memory, the device, or neither of them.
    status.memCacheScenarioData = data != nullptr;
    if (!data) {
        const File file = co_await LoadFile(region, name);
        status.discCacheScenarioData = file.wasOnDevice;
        data = ScenarioData::Read(file.content, path);
        // Only reached if reading has worked, so a broken file isn't kept and will be fetched anew
        // next time.
        scenarios->Add(path, data);
    }
    // ConditionForPVE changes the records, so the instance gets a copy and the one in memory stays
    // as it was read.
    loadedScenarioData = CopyObj(data);

    const std::string navigationName = data->NavMeshFileName();
    // Stays true if no navigation is wanted, as then nothing has to be fetched for it.
    status.memCacheNavData = true;
    if (navigationName.empty() || !GameSession::CanLoadAssets(assetFlags, GameSession::includeScenarioNavData))
        co_return status;
    const std::string navigationPath = fmt::format("{}/{}", region, navigationName);
    loadedNavigation = graphs->Find(navigationPath);
    status.memCacheNavData = loadedNavigation != nullptr;
    if (!loadedNavigation) {
        File file = co_await LoadFile(region, navigationName);
        status.discCacheNavData = file.wasOnDevice;
        // Parsing runs in the background, so the text is moved into the task, which then owns it.
        // The graph is stored only once it's complete.
        loadedNavigation = co_await InBackground([content = std::move(file.content)] { return NavigationGraph::FromJson(content); });
        graphs->Add(navigationPath, loadedNavigation);
    }
    co_return status;
}

// Throws if a scenario that is to be started has no spawner with number 0 or the player has no
// skin parts. One that isn't started may lack both.
void ScenarioInstance::ConditionForPVE(const std::string& missionType, const std::string& variantKey)
{
    loadedScenarioData->ConditionForPVE(missionType, variantKey);
    // Without a player nobody could leave it again. The mission hasn't cost anything yet.
    if (startScenario && (!loadedScenarioData->GetPlayerSpawner(0) || GetGearSkinPartsList(missionType, {.includeFP = true}).empty()))
        throw std::runtime_error(fmt::format("The scenario \"{}\" has no place for a player, or he has no figure.", id));
}

// ---- What it needs

std::shared_ptr<ZubYieldInstructionOf<bool>> ScenarioInstance::LoadScenarioAssets(std::uint32_t assetFlags, int maxAssetsPerEnemy,
                                                                                  const std::string& variantKey)
{
    // The list is made from the data as it is now, so ConditionForPVE has to come first for its
    // variants and looks to count.
    std::vector<std::string> assets = loadedScenarioData->GetSpawnPointEnemyAssets(assetFlags, maxAssetsPerEnemy, variantKey);
    AddUnique(assets, loadedScenarioData->EnumerateDressingAssets());
    auto handle = std::make_shared<ZubYieldInstructionOf<bool>>("LoadScenarioAssets", true); // It waits until the task has begun, too.
    GameSessionController::Instance()->StartCoroutine(LoadAssets(shared_from_this(), handle, std::move(assets)));
    return handle;
}

Task<> ScenarioInstance::LoadAssets(std::shared_ptr<ScenarioInstance> self, std::shared_ptr<ZubYieldInstructionOf<bool>> handle,
                                    std::vector<std::string> assets)
{
    // The handle keeps others waiting until this coroutine is done, by which time the manager has
    // the scenario as well.
    const WaitingMark mark(handle);
    const auto load = GameAssetManager::Instance()->DeltaLoadFactoryAssets(
        fmt::format("{}:{}", self->region, self->id), GameAssetManager::assetContextGameSessionAll, self->mergeAssets, assets);
    handle->progress = load->progress;
    co_await load;
    // True if anything really had to be loaded or unloaded, false if all assets were there
    // already.
    handle->returnParam = load->returnParam.hardLoads > 0 || load->returnParam.hardUnloads > 0;
    // Comes after the wait, when the assets are loaded, and before the manager gets the scenario.
    IKManager::Instance()->RecordRefPoses();
    if (ScenarioManager* manager = ScenarioManager::Instance())
        manager->LoadScenario(self->loadedScenarioData, self->loadedNavigation, self->playsSinceBoot);
}

// Prepares a pool for each character asset, sized by how many enemies use it. The factories are
// those of the context that LoadAssets fills, so assets should be loaded first.
void ScenarioInstance::WarmUpObjectPools(int maxAssetsPerEnemy, const std::string& variantKey)
{
    constexpr int spare = 4;
    const ScenarioManager* manager = ScenarioManager::Instance();
    // Who plays at once what was only shown until now has loaded nothing himself.
    const auto& data = loadedScenarioData || !manager ? loadedScenarioData : manager->GetLoadedScenarioData();
    if (!data)
        return;
    Map<std::string, int> counts;
    for (const std::string& asset : data->GetSpawnPointCharacterAssetsForPooling(maxAssetsPerEnemy, variantKey))
        ++counts[asset];
    // An asset that was named 3 times gets a limit of 3 + 4 = 7 instances. Assets without a
    // factory or a pool are passed over.
    for (const auto& [asset, count] : counts) {
        const auto factory = GameAssetManager::Instance()->GetAssetFactory(asset, GameAssetManager::assetContextGameSessionAll);
        if (PoolObject* pool = factory ? factory->WarmUpPool() : nullptr) {
            pool->maxWarmUpInstances = count + spare;
            ObjectPoolManager::WarmUpPool(*pool);
        }
    }
}

// Releases by context and not by instance, so it covers whatever was loaded under that context,
// also by others.
Task<> ScenarioInstance::UnloadScenarioAssets()
{
    co_await GameAssetManager::Instance()->ReleaseFactoryAssets(GameAssetManager::assetContextGameSessionAll);
}

// ---- The level

void ScenarioInstance::ProcessEnableSets()
{
    // The work is the manager's, and without one nothing happens.
    if (ScenarioManager* manager = ScenarioManager::Instance())
        manager->ProcessEnableSets(true);
}
