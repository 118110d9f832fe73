/*
 * Brings the program up and then stays as the object on which the boots run. StartProgram prepares
 * the cache, settings, texts and Core in a fixed order and hands over to GameFlow::GameShell.
 * Later the IGameFlow callbacks clear the restart flags, activate objects after a boot and leave
 * the menus when a restart is scheduled. The idle time is measured from lastActivity, which other
 * code refreshes through ResetInactivityTimeOut.
 */
#include "flow/boot/GameFlowController.h"

#include "content/GameAssetManager.h"
#include "core/Core.h"
#include "core/FlowAnalytics.h"
#include "core/GameResourceHolder.h"
#include "core/Restart.h"
#include "data/DataFileServices.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/platform/Application.h"
#include "engine/platform/Device.h"
#include "flow/boot/BootNotices.h"
#include "flow/boot/GameFlow.h"
#include "flow/boot/ProjectGlobals.h"
#include "flow/boot/SplashUI.h"
#include "flow/menus/MenuController.h"
#include "flow/screens/BootUI.h"
#include "platform/OptionsHelpers.h"
#include "player/LoginRequests.h"
#include "player/NetworkErrorIcon.h"
#include "server/BootTweaks.h"
#include "server/GlobalVersion.h"
#include "server/ServerDataFileProvider.h"
#include "tuning/MetaConsts.h"
#include "tuning/TweakLoader.h"
#include "ui/framework/input/InputManager.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"

// ---- The program's start

void GameFlowController::WhenStarted()
{
    NetworkErrorIcon::Instance()->iconTexture = errorIconTexture;
    StartRoutine(StartProgram());
}

Task<> GameFlowController::StartProgram()
{
    if (splashUI)
        splashUI->Show(true);
    co_await NextFrame{};
    co_await NextFrame{}; // The splash shows.
    // The topmost parent is kept, with all that hangs below it, so this object may stand at any
    // depth of its scene.
    const Transform* root = &GetTransform();
    while (root->GetParent())
        root = root->GetParent();
    Scene::KeepThroughLoads(root->GetSceneObject());
    co_await DeployCacheContent();
    // Has to come before Core::Init, as it also names the storage folders, and these must be set
    // before anybody asks for the LocalStorageManager.
    co_await LoadTweak();
    try {
        // A missing file counts as an empty set of texts and not as an error.
        TextManager::ForceLoadMinimalTextRaw(Assets::ReadFile(minimalText).value_or("{}"));
    } catch (const std::exception&) {
        Log::Exception(minimalText); // Then the game shows the keys of its texts until it is logged in.
    }
    co_await BootNotices::ShowOutage();
    Core::Init();
    Log::Info(fmt::format("[ver] sv:{} os:{} dm:{}", OptionsHelpers::GetVersionText(), Device::GetOperatingSystem(), Device::GetModel()));
    Application::KeepAwake(true);
    // The idle time counts from here, so the start-up above isn't taken for a player who has gone
    // away.
    InitInactivityTimeOut();
    StartRoutine(GameFlow::GameShell());
}

Task<> GameFlowController::DeployCacheContent()
{
    constexpr std::string_view project = "tav1";
    constexpr const char* manifest = "mf.json";
    // Nothing is copied if the package has no manifest, or if the cache is already marked with
    // this version.
    if (!std::filesystem::exists(Files::packageFolder / manifest) ||
        DataFileServices::CheckStreamingAssetsCacheContentVersion(project, GlobalVersion::Version))
        co_return;
    try {
        co_await DataFileServices::DeployFromStreamingAssets(manifest);
        // The mark is written only after the copying has succeeded. If that throws, the check
        // above fails again at the next start and the copying is repeated.
        DataFileServices::WriteStreamingAssetsCacheContentVersion(project, GlobalVersion::Version);
        Log::Info(fmt::format("[SDATA][DPL] CC Deployed : {}", GlobalVersion::Version));
    } catch (const std::exception&) {
        Log::Exception("[SDATA][DPL]"); // The server has these files, too.
    }
}

/// The settings without which the game can't talk to its server come from there, or else from an earlier run.
Task<> GameFlowController::LoadTweak()
{
    try {
        co_await TweakLoader::CacheTweakAsync(GlobalVersion::TweakFileName());
    } catch (const std::exception&) {
        Log::Exception("The server's settings"); // Such as a sign-in page.
    }
    // A try of its own, so that a failed download doesn't keep the constants from being read.
    try {
        ServerDataFileProvider provider("MetaConsts");
        MetaConstsManager::LoadData(provider, true);
    } catch (const std::exception&) {
        Log::Exception("The server's settings");
        // The lines below dereference the constants and the boot settings, so there must be some
        // even when reading has failed.
        BootTweaks::UseDefaults();
    }
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    FlowAnalytics::echo = consts.echoFlowAnalyticsLive;
    ProjectGlobals::NameStorageFolders();
    // A list from the server goes before that of the package. If both are missing the map is an
    // empty string.
    const std::string& languages = BootTweaks::BootTweakData()->languageInfo;
    LanguageManager::languageMapJson =
        languages.empty() ? Files::Read(Files::packageFolder / "texts/Languages.json").value_or("") : languages;
}

void GameFlowController::OnWillSaveScene()
{
    if (bootUI)
        bootUI->GetSceneObject().SetActive(false);
}

// ---- Its boots

TaskHandle GameFlowController::StartFlowStage(Task<> routine, const std::string& stageName)
{
    // Name and count are set before the routine starts, so it finds itself counted: during the
    // first boot FlowStageCount("Boot") is 1.
    gameFlowStage = stageName;
    ++flowStageCounts[stageName];
    return StartRoutine(std::move(routine));
}

int GameFlowController::FlowStageCount(const std::string& stageName) const
{
    const int* count = flowStageCounts.TryGet(stageName);
    return count ? *count : 0;
}

Task<> GameFlowController::OnBootStart(int newBootCount)
{
    bootCount = newBootCount;
    Restart::pending = false;
    // If this stayed set after a restart, GameFlow::Boot would discard each successful attempt and
    // begin another.
    Restart::forced = false;
    // There is nothing to wait for, but co_return makes this a coroutine, as the Task it returns
    // needs.
    co_return;
}

void GameFlowController::OnBootComplete(int /*bootCount*/)
{
    // Only the pending restart is dropped. A forced one stays, and GameFlow::RunGame still acts on
    // it.
    Restart::pending = false;
    for (SceneObject* object : postBootAwakeList)
        if (object)
            object->SetActive(true);
}

void GameFlowController::OnTweakLoaded()
{
    // LoadTweak has set this at the start, and it has to be set again when the constants are
    // loaded anew.
    FlowAnalytics::echo = MetaConstsManager::metaConsts->echoFlowAnalyticsLive;
}

void GameFlowController::OnScheduleRestart(const RestartReason& /*reason*/)
{
    MenuController::PanicExit();
}

void GameFlowController::WhenPaused(bool paused)
{
    FlowAnalytics::OnApplicationPause(paused);
}

void GameFlowController::ShowDefaultCamera(bool show)
{
    const GameFlowController* flow = Instance();
    if (flow && flow->defaultCamera)
        flow->defaultCamera->GetSceneObject().SetActive(show);
}

std::shared_ptr<ZubYieldInstruction> GameFlowController::LoadCommonComponents()
{
    return GameAssetManager::Instance()->LoadSingletonAsset<GameResourceHolder>("Assets/GameData/GameResource/Prefabs/GameResources.prefab",
                                                                                true);
}

std::shared_ptr<RequestHandle> GameFlowController::ReloadHotTweak()
{
    // The caller gets the handle at once. The routine holds it too, and ends it on each of its
    // paths with FailWith, Fail or Complete.
    const auto handle = std::make_shared<RequestHandle>("Hot Tweak Reload");
    StartRoutine(FetchHotTweak(handle));
    return handle;
}

Task<> GameFlowController::FetchHotTweak(std::shared_ptr<RequestHandle> handle)
{
    const auto request = RequestHotTweak();
    co_await request;
    // True means here that the request has failed, and the handle takes over its error.
    if (request->AckResponse())
        co_return handle->FailWith(*request);
    try {
        // Broadcast tells all listeners before it rethrows, so the handle can fail although the
        // others have reloaded.
        co_await GameFlow::Broadcast(Bind([](IGameFlow& listener) { return listener.OnHotTweakReload(); }));
    } catch (const std::exception& problem) {
        co_return handle->Fail(ServerErrorType::MalformedData, problem.what());
    }
    handle->Complete();
}

// ---- Whether the player is still there

void GameFlowController::InitInactivityTimeOut()
{
    // A new start of the count also drops a result that a developer has forced.
    ResetInactivityTimeOut();
    if (GameFlowController* flow = Instance())
        flow->forceTimeoutResult = InactivityTimeOutResult::noRestart;
}

void GameFlowController::ResetInactivityTimeOut()
{
    if (GameFlowController* flow = Instance())
        flow->lastActivity = Time::unscaledTime;
}

GameFlowController::InactivityTimeOutResult GameFlowController::TestInactivityTimeOut(int seconds)
{
    const GameFlowController* flow = Instance();
    // Checked before the forced result, so that one has no effect while the time-out is off or
    // seconds is 0.
    if (!flow || seconds <= 0 || !*enableInactivityTimeOut)
        return InactivityTimeOutResult::noRestart;
    // The only way to silentRestart: the measurement below never gives it.
    if (flow->forceTimeoutResult != InactivityTimeOutResult::noRestart)
        return flow->forceTimeoutResult;
    // With a limit of 300 and the last activity at 100, a question at 400 still gives noRestart,
    // and one at 401 gives notifyRestart.
    const double idle = Time::unscaledTime - flow->lastActivity;
    if (Zub::InputManager::TouchCount() > 0)
        ResetInactivityTimeOut(); // It counts from the next question on.
    return idle > seconds ? InactivityTimeOutResult::notifyRestart : InactivityTimeOutResult::noRestart;
}

#include "flow/boot/GameFlowController.described.h"
