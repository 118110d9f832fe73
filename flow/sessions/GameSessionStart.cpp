/*
 * Brings a session from its start request to a playable level, or leaves the player in the menus.
 * Start resets the state, runs Load and turns exceptions into error flags; a refusal comes back as
 * sessionFail without an exception. Load takes the level, weapons, scenario data and assets in
 * turn, and sends the mission request before the assets so that both waits overlap. BeginMission
 * then waits for the reply, shows the level and announces the mission. A session that goes on
 * skips the level and the weapons, and also the scenario unless a match begins.
 */
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "core/Core.h"
#include "core/FlowAnalytics.h"
#include "core/GameResourceHolder.h"
#include "core/IProgress.h"
#include "core/SceneManager.h"
#include "engine/Time.h"
#include "engine/graphics/ShaderVariantCollection.h"
#include "flow/FlowServices.h"
#include "flow/level/LevelController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"
#include "flow/sessions/SessionScenario.h"
#include "server/RequestHandle.h"
#include "tuning/MetaConsts.h"

namespace
{

// The groups of the progress
constexpr const char* levelGroup = "gs0";
constexpr const char* weaponsGroup = "gs1";
constexpr const char* scenarioGroup = "gs2";
constexpr const char* assetsGroup = "gs3";
constexpr const char* missionGroup = "gs4";

// What needed no loading, or came from this device
constexpr int cachedAssets = 2;
// The values are separate bits, which Load joins with "or": scenario and navigation data both from
// the disc give 4 | 8 = 12, and cached assets on top make it 14.
constexpr int cachedDiscScenario = 4;
constexpr int cachedDiscNavData = 8;
constexpr int cachedMemScenario = 16;
constexpr int cachedMemNavData = 32;

// A type of its own lets Start tell a failed request from other errors: both set sessionError, but
// only this one sets requestError.
struct RequestFailure final : std::runtime_error {
    using std::runtime_error::runtime_error;
};

void Complete(IProgress* progress, const char* group)
{
    if (progress)
        progress->SetProgress(group, 1);
}

/// Without it the game only hesitates when something is first seen.
void WarmUpShaders()
{
    const GameResourceHolder* resources = GameResourceHolder::Instance();
    if (!resources || !MetaConstsManager::metaConsts->warmupShaders)
        return;
    // A missing collection is logged and swallowed here. If the exception got out, Start would
    // count the whole session as failed.
    try {
        if (const ShaderVariantCollection* shaders = resources->GetShaderVariantCollection("UI Shader Variants"))
            shaders->WarmUp();
    } catch (const std::out_of_range&) {
        Log::Exception("The start of a session");
    }
}

void ShowLevel()
{
    GameAssetManager::Instance()->ActivateLevelRoots(true);
    Zub::SceneManager::GetPartition(PartitionID::Spawned)->SetActive(true);
}

} // namespace

void GameSession::AddProgressKeys(IProgress& progress)
{
    // These are the same keys that the loading steps report to later.
    for (const char* group : {levelGroup, weaponsGroup, scenarioGroup, assetsGroup, missionGroup})
        progress.AddProgressGroup("GSX", group);
}

Task<> GameSession::Start(std::shared_ptr<IProgress> progress, std::uint32_t assetIncludes, bool goesOn)
{
    const double begin = Time::RealtimeSinceStart();
    // One session object can be started several times, so the results of the last run are cleared
    // first.
    sessionError = requestError = sessionFail = isLoaded = false;
    // This has to come before Load, which decides by missionInstance whether there is a match to
    // begin and a mission to request.
    if (goesOn && !missionInstance)
        PromoteMissionInstance();
    const bool logs = logFlowAnalytics && assetIncludes == includeAll;
    // The key is read once before the first wait, so the events at the start and at the end carry
    // the same one. Only starts that include all assets are logged.
    const std::string analyticsKey = logs && CheckMission() ? CheckMission()->FlowAnalyticsKey() : "";
    co_await NextFrame{};
    if (logs)
        FlowAnalytics::LogAnalyticsEvent(goesOn ? "sessionContinue" : "sessionStart", analyticsKey);

    int cacheStatus = 0;
    try {
        cacheStatus = co_await Load(progress, assetIncludes, goesOn);
        // Also set when the match or the mission was refused, because Load returns normally then.
        // After an exception it stays false.
        isLoaded = true;
        if (!sessionFail)
            LevelController::SetMode(missionInstance ? LevelController::Mode::playing : LevelController::Mode::ui);
    } catch (const std::exception& problem) {
        Log::Exception(ToString());
        sessionError = true;
        requestError = dynamic_cast<const RequestFailure*>(&problem) != nullptr;
    }
    if (sessionError || sessionFail) {
        GameAssetManager::Instance()->ActivateLevelRoots(false); // The player stays in the menus.
        co_return;
    }
    if (logs && goesOn)
        FlowAnalytics::LogAnalyticsEvent("sessionContinueComplete", analyticsKey);
    else if (logs)
        FlowAnalytics::LogAnalyticsEvent("sessionStartComplete", analyticsKey,
                                         {.seconds = static_cast<int>(Time::RealtimeSinceStart() - begin), .filter = cacheStatus});
}

Task<int> GameSession::Load(std::shared_ptr<IProgress> progress, std::uint32_t assetIncludes, bool goesOn)
{
    // A match decides who stands in the level. What was loaded before there was one has to be loaded again.
    const bool beginsMatch = missionInstance && startAliasedMatch;
    // A fresh start loads the scenario if there is one. A session that goes on keeps what it has,
    // unless a match begins now.
    const bool loadsScenario = scenarioInstance && (!goesOn || beginsMatch);
    int cacheStatus = 0;
    if (!goesOn) {
        BindSessionContent();
        if (CanLoadAssets(assetIncludes, includeLevelScene))
            co_await LoadLevel(progress);
        // Completed even if the level was left out by the flags or there is none, so that the
        // progress doesn't hang at this group.
        Complete(progress.get(), levelGroup);
        FlowServices::clearScenario->Broadcast("clearScenario");
        if (CanLoadAssets(assetIncludes, includeMiscWeapons))
            co_await (*FlowServices::loadMiscWeapons)();
        Complete(progress.get(), weaponsGroup);
    }
    if (loadsScenario)
        cacheStatus = co_await LoadScenarioData(assetIncludes);
    // The match starts after the scenario data is there and before ConditionScenario adapts it. On
    // a refusal nothing is thrown; Start sees sessionFail and hides the level.
    if (beginsMatch && !co_await (*FlowServices::startAliasedMatch)(shared_from_this())) {
        sessionFail = true;
        co_return 0;
    }
    if (loadsScenario)
        ConditionScenario();
    if (!goesOn)
        Complete(progress.get(), scenarioGroup);

    // The player pays for the mission now, so all that he can't play without is there. The server answers while the rest is loaded.
    const std::shared_ptr<RequestHandle> request = missionInstance ? missionInstance->RequestStartMission() : nullptr;
    if (loadsScenario) {
        const auto assets = scenarioInstance->LoadScenarioAssets(assetIncludes, MaxAssetsPerEnemy(), VariantKey());
        // Progress is passed on only if there is something to wait for; assets that are ready at
        // once go straight to the completed group below.
        if (progress && assets->KeepWaiting())
            progress->SetProgress(assetsGroup, assets->progress);
        co_await assets;
        if (!assets->returnParam)
            cacheStatus |= cachedAssets;
    }
    if (!goesOn)
        Complete(progress.get(), assetsGroup);
    // Done for sessions that go on as well, since the scenario has to be started for each mission,
    // even when its data was kept.
    if (scenarioInstance) {
        scenarioInstance->ProcessEnableSets();
        if (scenarioInstance->StartScenario())
            co_await Core::UnloadUnusedAssets();
    }
    if (!goesOn)
        WarmUpShaders();

    // The reply to the request sent above is awaited only now that the rest is ready. With no
    // mission at all there is nobody to ask, and a level, if the session has one, is shown right
    // away.
    if (request)
        co_await BeginMission(request);
    else if (!CheckMission() && !levelDefinitionKey.empty())
        ShowLevel();
    if (request && !sessionFail)
        Complete(progress.get(), missionGroup);
    co_return cacheStatus;
}

Task<> GameSession::LoadLevel(std::shared_ptr<IProgress> progress) const
{
    if (levelDefinitionKey.empty())
        co_return;
    const LevelDefinitionData* level = LevelData::Instance()->LevelDefinition(levelDefinitionKey);
    if (!level)
        throw std::runtime_error(fmt::format("There is no level \"{}\".", levelDefinitionKey));
    co_await GameAssetManager::Instance()->LoadLevelDataAsync(levelDefinitionKey, level->assetPaths, progress, levelGroup);
    while (LevelController::IsLevelLoading()) // It shows all sections in the end.
        co_await NextFrame{};
    // Unloaded before the throw, so that no partial level is left behind as if it were complete.
    if (LevelController::IsLevelIncomplete()) {
        co_await GameAssetManager::Instance()->UnloadLevelDataAsync(); // The next start tries again.
        throw std::runtime_error(fmt::format("The level \"{}\" is incomplete.", levelDefinitionKey));
    }
    // Must follow the wait above: hidden any earlier, the sections would be shown again when
    // loading ends.
    ShowAllSceneSections(false);
}

Task<int> GameSession::LoadScenarioData(std::uint32_t assetIncludes) const
{
    const auto reply = co_await Replied(scenarioInstance->RequestLoadScenarioData(assetIncludes));
    if (reply.outcome == Outcome::Failed)
        throw RequestFailure("The scenario can't be loaded.");
    const ScenarioLoadStatus& status = reply.result;
    // For example, a scenario from memory with navigation data from the disc gives 16 | 8 = 24; if
    // nothing was cached the result is 0.
    co_return (status.memCacheScenarioData ? cachedMemScenario : 0) | (status.discCacheScenarioData ? cachedDiscScenario : 0) |
        (status.memCacheNavData ? cachedMemNavData : 0) | (status.discCacheNavData ? cachedDiscNavData : 0);
}

void GameSession::ConditionScenario() const
{
    // The rifle type is the fallback, also without a mission. Arena and themed missions keep their
    // own type. For a match the service may adapt the scenario itself and return true, which ends
    // the work here; otherwise it is conditioned with the PVP type.
    std::string type(MissionWords::rifleMissionType);
    if (const auto& mission = CheckMission(); mission && mission->IsPVP()) {
        if ((*FlowServices::adaptToMatch)(*scenarioInstance))
            return;
        type = MissionWords::pvpMissionType;
    } else if (mission) {
        const std::string missionType = mission->MissionType();
        if (missionType == MissionWords::arenaMissionType || ThemeManager::GetIsThemedMissionType(missionType))
            type = missionType;
    }
    scenarioInstance->ConditionForPVE(type, VariantKey());
}

Task<> GameSession::BeginMission(std::shared_ptr<RequestHandle> request)
{
    // The pools are filled before the wait for the server, so that this work overlaps with the
    // request already under way.
    if (scenarioInstance && missionInstance->MissionType() == MissionWords::arenaMissionType)
        scenarioInstance->WarmUpObjectPools(MaxAssetsPerEnemy(), VariantKey());
    const Reply reply = co_await Replied(request);
    if (reply.outcome == Outcome::Failed)
        throw RequestFailure("The server can't begin the mission.");
    // There are three ways on: a failed request has thrown above, a declined one ends quietly with
    // sessionFail, and otherwise the mission begins.
    sessionFail = reply.outcome == Outcome::Declined;
    if (sessionFail)
        co_return;
    // The level is made visible first, so that listeners to OnMissionStart find its objects
    // active. missionStarted is set only after they have all been called.
    ShowLevel();
    GameSessionController::OnMissionStart(*missionInstance);
    missionInstance->missionStarted = true;
}

int GameSession::MaxAssetsPerEnemy() const
{
    // The limit is 1 for arena missions and 0 for others or without a mission. Loading and the
    // warming of the pools both use this method, so they work with the same number.
    return CheckMission() && CheckMission()->MissionType() == MissionWords::arenaMissionType ? 1 : 0;
}

std::string GameSession::VariantKey() const
{
    return CheckMission() ? CheckMission()->regionHash : "";
}
