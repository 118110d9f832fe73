/*
 * Takes a level through the modes of its logic controller. Boot switches the children off and
 * moves on to loading at its first update, and loading starts LoadLevel. That coroutine loads the
 * scenes, sends the events, activates the children and at last sets levelIsReady, or sets
 * isIncomplete and stops if scenes are missing.
 */
#include "flow/level/LevelController.h"

#include <fmt/ranges.h>

#include "core/Core.h"
#include "core/Helper.h"
#include "engine/Log.h"
#include "flow/FlowServices.h"
#include "flow/boot/GameFlowController.h"
#include "platform/ActivityIndicatorView.h"
#include "sceneio/SceneMarkers.h"
#include "sceneio/scenes/SceneCollection.h"

bool LevelController::SetMode(Mode newMode)
{
    return Instance() && Instance()->logicController.SetLogicMode(static_cast<int>(newMode));
}

LevelController::Mode LevelController::CurrentMode()
{
    // Without a level the answer is boot, the same as for one that has just started.
    return Instance() ? static_cast<Mode>(Instance()->logicController.CurrentMode()) : Mode::boot;
}

void LevelController::WhenStarted()
{
    // The logic controller knows modes only as numbers, so the enum is cast here and cast back in
    // CurrentMode.
    const auto add = [this](Mode mode, LogicModeHandlers handlers) {
        logicController.RegisterLogicMode(static_cast<int>(mode), std::move(handlers));
    };
    add(Mode::boot, {.begin = Bind(+[](int) { Instance()->EnableChildren(false); }), .update = Bind(+[] { SetMode(Mode::loading); })});
    // LoadLevel doesn't change the mode when it is done: it stays loading until somebody calls
    // SetMode.
    add(Mode::loading, {.begin = Bind(+[](int) { Instance()->StartCoroutine(Instance()->LoadLevel()); })});
    add(Mode::ui, {});
    add(Mode::playing, {.begin = Bind(+[](int) {
                            FlowServices::showCamera->Broadcast("showCamera", "MainGame", false);
                            FlowServices::showCamera->Broadcast("showCamera", "MainGameWeapon", true);
                            FlowServices::enableScenarioEssentials->Broadcast("enableScenarioEssentials", true);
                        }),
                        .end = Bind(+[](int) { FlowServices::enableScenarioEssentials->Broadcast("enableScenarioEssentials", false); })});
    // Comes after all modes are registered, as it needs the handlers of boot.
    SetMode(Mode::boot);
}

void LevelController::EachFrame()
{
    logicController.UpdateController();
    // A level counts as activity in each frame, so TestInactivityTimeOut finds next to no idle
    // time while one is updated.
    GameFlowController::ResetInactivityTimeOut();
}

Task<> LevelController::LoadLevel()
{
    co_await EndOfFrame{};
    if (sceneCollection) {
        const auto load = sceneCollection->LoadAsync(false);
        co_await load;
        if (!load->missingScenes.empty()) {
            // levelIsReady stays false on this path. Without this flag IsLevelLoading would go on
            // answering true for an active level.
            isIncomplete = true;
            Log::Error(fmt::format("The level {} lacks {}.", GetName(), fmt::join(load->missingScenes, ", ")));
            co_return;
        }
        co_await EndOfFrame{};
    }
    co_await EndOfFrame{};
    EventManager::BroadcastEvent("OnSceneReady", this);
    co_await Core::UnloadUnusedAssets();
    EventManager::BroadcastEvent("OnLevelReady", this);
    EnableChildren(true);
    EnableLoadDisabledChildren(true);
    // A level that was switched off while it loaded keeps its scenes hidden.
    ShowScenes(IsActiveAndEnabled());
    AwakeLevel();
    // The default camera goes only now, when the level's own objects are active and can draw.
    GameFlowController::ShowDefaultCamera(false);
    co_await EndOfFrame{};
    co_await EndOfFrame{};
    // Set two waits after the level has awoken, and until then IsLevelLoading still answers true.
    levelIsReady = true;
}

bool LevelController::IsLevelLoading()
{
    const LevelController* level = Instance();
    return level && level->IsActiveAndEnabled() && !level->levelIsReady && !level->isIncomplete;
}

void LevelController::AwakeLevel()
{
    if (!Instance())
        return;
    // Set before the event is sent, so that its listeners already find the level awake.
    Instance()->levelAwake = true;
    EventManager::BroadcastEvent("OnLevelAwake", Instance());
}

void LevelController::SetComplete()
{
    if (Instance())
        Instance()->levelRunning = false;
}

void LevelController::ShowSpinner(bool show)
{
    if (show)
        ActivityIndicatorView::StartActivityIndicator(0.5f, 0.5f);
    else
        ActivityIndicatorView::StopActivityIndicator();
}

void LevelController::EnableChildren(bool enabled) const
{
    Helper::SetChildrenActive(GetTransform(), enabled);
}

void LevelController::EnableLoadDisabledChildren(bool enabled) const
{
    for (const Ref<SceneObject>& child : Helper::FetchChildList(GetTransform()))
        if (child && child->GetComponent<DisabledOnLoad>())
            Helper::SetChildrenActive(child->GetTransform(), enabled);
}

void LevelController::ShowScenes(bool show) const
{
    // Before the collection is loaded this does nothing. LoadLevel calls it again once the scenes
    // are there.
    if (sceneCollection && sceneCollection->Loaded())
        sceneCollection->ActivateRootNodes(show);
}

SceneObject* LevelController::ReferencedObject(std::string_view key) const
{
    // Searched from the back, so of two entries with the same key the last counts.
    for (const ObjectKeyValuePair& reference : objectRefs | std::views::reverse)
        if (reference.key == key)
            return CastTo<SceneObject>(reference.value);
    return nullptr;
}

void LevelController::EnableObject(std::string_view key, bool state) const
{
    // An unknown key is passed over in silence.
    if (SceneObject* object = ReferencedObject(key))
        object->SetActive(state);
}

#include "flow/level/LevelController.described.h"
