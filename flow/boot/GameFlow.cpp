/*
 * Runs the endless cycle of boot, menus and restart. GameShell awaits Boot, which makes attempts
 * until one succeeds without a restart being asked for, then tells the IGameFlow singletons and
 * awaits RunGame until the menus are released. Restart::forced ties the parts together: it ends
 * the waiting loops here, and GameFlowController::OnBootStart clears it again. Exceptions from an
 * attempt or from the menus are caught and lead to the same wait for the player's answer.
 */
#include "flow/boot/GameFlow.h"

#include "content/GameAssetManager.h"
#include "core/FlowAnalytics.h"
#include "core/GameResourceHolder.h"
#include "core/Restart.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/ShaderVariantCollection.h"
#include "engine/platform/MessageBox.h"
#include "flow/boot/BootAttempt.h"
#include "flow/boot/DownloadObb.h"
#include "flow/boot/GameFlowController.h"
#include "flow/boot/SplashUI.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/screens/BootUI.h"
#include "player/ErrorManager.h"
#include "server/ServerDataManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIManager.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr int allDetail = 800;

/// Without it the game only hesitates when something is first seen.
void WarmUpShaders()
{
    const GameResourceHolder* resources = GameResourceHolder::Instance();
    if (!resources)
        return;
    try {
        if (const ShaderVariantCollection* shaders = resources->GetShaderVariantCollection("Game Shader Variants")) {
            // Lowered just for the warm-up: the line after the catch sets it back, also when the
            // warm-up throws.
            Shader::maximumDetail = 200;
            shaders->WarmUp();
        }
    } catch (const std::exception&) {
        Log::Exception("The first screen");
    }
    Shader::maximumDetail = allDetail;
}

/// What the attempt throws makes it fail.
Task<std::optional<BootStage>> TryToBoot(int bootCount, int attempt)
{
    try {
        co_return co_await RunBootAttempt(bootCount, attempt);
    } catch (const std::exception&) {
        Log::Exception("The boot");
    }
    // Boot takes an empty result for success, so a caught exception has to come back as a stage.
    co_return BootStage::Unexpected;
}

/// Ends when the player has answered the question that the failure has led to, or else this one.
Task<> BootErrorWaitRestart(BootStage stage)
{
    co_await EndOfFrame{};
    Log::Info(fmt::format("[SDATA] - Boot Error - waiting for retry [{}]", int(stage)));
    // Only Restart::forced ends this loop, so whichever question is open, its answer must lead
    // there. When a box closes without that, and the program isn't about to exit, the next frame
    // shows the error again.
    while (!*Restart::forced) {
        if (!MessageBox::GetTop() && !World::GetExitCode())
            ErrorManager::Instance()->ShowError(
                {stage == BootStage::Unexpected ? ServerErrorType::MalformedData : ServerErrorType::NetworkError});
        co_await EndOfFrame{};
    }
    GameFlowController::Instance()->bootUI->ShowBootUI(false);
    GameFlowController::ShowDefaultCamera(true);
    co_await RealSeconds{1};
    GameFlowController::ShowDefaultCamera(false);
    Log::Info("[SDATA] ******** CONTINUE POST BOOT ERROR ********");
}

} // namespace

Task<> GameFlow::GameShell()
{
    TextManager::ValidateGameText("MinimalTextJSON");
    // Stands before the loop, so the file is waited for once and not again after a restart.
    co_await DownloadObb::DownloadObb_Async();
    for (int bootCount = 0;; ++bootCount) {
        // Set before the boot starts, so that ShellCycleCount already gives the new number while
        // it runs.
        shellCycleCount = bootCount;
        co_await GameFlowController::Instance()->StartFlowStage(Boot(bootCount), "Boot");
        SingletonGlobals::Broadcast<IGameFlow>([bootCount](IGameFlow& listener) { listener.OnBootComplete(bootCount); });
        co_await RunGame(bootCount);
    }
}

Task<> GameFlow::Boot(int bootCount)
{
    FlowAnalytics::LogAnalyticsEvent("startBoot", std::to_string(bootCount));
    GameFlowController::ShowDefaultCamera(false);
    Shader::maximumDetail = allDetail;
    RenderSettings::shadowDistance = 10'000.f;
    UIManager::SetTimeSystem(false);
    for (int attempt = 0;; ++attempt) {
        const std::optional<BootStage> failure = co_await TryToBoot(bootCount, attempt);
        if (!failure && !*Restart::forced) // Somebody may have asked for a restart meanwhile.
            co_return;
        // A success that a restart has overtaken has no stage and is passed on as Unexpected. As
        // forced is set by then, the wait shows no question and the next attempt follows.
        co_await BootErrorWaitRestart(failure.value_or(BootStage::Unexpected));
    }
}

Task<> GameFlow::RunGame(int bootCount)
{
    // C++ allows no co_await in a catch block, so the handler only notes the failure and the
    // waiting is done after it.
    bool hasFailed = false;
    try {
        if (co_await showInPlaceOfMenus())
            co_await StayInPlaceOfMenus();
        else
            co_await ShowMenus(bootCount);
    } catch (const std::exception& problem) {
        Log::Exception("The menus");
        if (!*Restart::forced)
            ErrorManager::Instance()->PatchError(problem, true); // Most often some of the content is missing.
        hasFailed = true;
    }
    if (hasFailed)
        co_await BootErrorWaitRestart(BootStage::Unexpected);
    // Reached after a normal end and after a failure, so the next boot doesn't begin with the old
    // menus.
    co_await MenuController::ReleaseMenuController();
}

Task<> GameFlow::ShowMenus(int bootCount)
{
    co_await MenuController::LoadAndCreateMenuController(GameFlowController::Instance()->bootUI->GetProgress());
    GameFlowController::ShowDefaultCamera(true);
    while (!MenuController::MenuRunning() && !*Restart::forced)
        co_await NextFrame{};
    if (!MenuController::MenuRunning())
        co_return; // There is nothing to leave yet.
    // A restart that was forced meanwhile skips these steps, but not the wait below: menus that
    // run must still be left in an orderly way.
    if (!*Restart::forced) {
        FlowAnalytics::LogAnalyticsEvent("loadedUIShell", "");
        if (MetaConstsManager::metaConsts->warmupShaders)
            WarmUpShaders();
        FlowAnalytics::LogAnalyticsEvent("shaderWarmUp", "");
        if (MenuController::GetMode() == MenuModes::booted)
            co_await MenuController::Instance()->SetFrontendInitialMode(bootCount);
    }
    // When they are left they end what goes on in them, and then switch themselves off.
    while (MenuController::Instance() && MenuController::Instance()->GetSceneObject().IsActive())
        co_await NextFrame{};
}

Task<> GameFlow::StayInPlaceOfMenus()
{
    GameFlowController::Instance()->splashUI->Show(false);
    GameFlowController::Instance()->bootUI->ShowBootUI(false);
    while (!*Restart::forced)
        co_await NextFrame{};
}

Task<> GameFlow::Broadcast(Callback<Task<>(IGameFlow& listener)> step)
{
    std::exception_ptr error;
    // The loop goes over a copy, because listeners may come and go while a step is awaited. Each
    // is tested again when its turn comes.
    const auto all = SingletonGlobals::FilterSingletons<IGameFlow>();
    for (const Ref<IGameFlow>& listener : std::vector<Ref<IGameFlow>>(all.begin(), all.end())) {
        try {
            if (listener)
                co_await step(*listener);
        } catch (const std::exception&) {
            Log::Exception("IGameFlow");
            error = std::current_exception();
        }
    }
    // Only the last error is kept. If the second and the fourth listener throw, both are logged
    // and the fourth's exception goes to the caller.
    if (error)
        std::rethrow_exception(error);
}

bool GameFlow::CheckBootToTutorial()
{
    return ScreenSteps::isTutorialExpected();
}

std::shared_ptr<ZubYieldInstruction> GameFlow::LoadAudio()
{
    return GameAssetManager::Instance()->LoadSceneProxyAsset("AudioAsset", "Assets/GameData/BuildPrefabs/PF_AudioScene.prefab", true);
}

Task<> GameFlow::LoadForMenus(std::shared_ptr<IProgress> progress)
{
    // All three loads are requested while this array is built, so none waits for the one before
    // it. They are awaited in this order, so a group may be marked complete later than its load
    // has ended.
    const std::pair<const char*, std::shared_ptr<ZubYieldInstruction>> loads[] = {
        {"mca", MenuController::LoadMenuControllerAssets()}, {"aud", LoadAudio()}, {"gcc", GameFlowController::LoadCommonComponents()}};
    for (const auto& [group, load] : loads)
        progress->AddProgressGroup("LUI", group);
    // All four groups are known before the first wait. When this task ends three of them stand at
    // 1, and this one is still open.
    progress->AddProgressGroup("LUI", menusGroup);
    for (const auto& [group, load] : loads) {
        co_await load;
        progress->SetProgress(group, 1);
    }
}
