#include "flow/boot/GameFlowController.h"

#include "content/GameAssetManager.h"
#include "core/GameResourceHolder.h"
#include "core/Restart.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/input/InputManager.h"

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

void GameFlowController::InitInactivityTimeOut()
{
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
    if (!flow || seconds <= 0 || !*enableInactivityTimeOut)
        return InactivityTimeOutResult::noRestart;
    if (flow->forceTimeoutResult != InactivityTimeOutResult::noRestart)
        return flow->forceTimeoutResult;
    const double idle = Time::unscaledTime - flow->lastActivity;
    if (Zub::InputManager::TouchCount() > 0)
        ResetInactivityTimeOut(); // It counts from the next question on.
    return idle > seconds ? InactivityTimeOutResult::notifyRestart : InactivityTimeOutResult::noRestart;
}

Task<> GameFlowController::OnBootStart(int newBootCount)
{
    bootCount = newBootCount;
    Restart::pending = false;
    Restart::forced = false;
    co_return;
}

#include "flow/boot/GameFlowController.described.h"
