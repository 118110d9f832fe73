/*
 * Starts a game session for one scenario in a level that is already awake, and then drives its
 * guards by keys. Begin does the starting once; EachFrame collects the guards anew and gives them
 * orders. One guard at a time can be the leaver: SendOneAway chooses him, opens the exit and sends
 * him to it, and EachFrame closes the exit as soon as IsLeaving denies that he is on his way.
 */
#include "exhibits/characters/GuardDrill.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "core/IProgress.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "flow/level/LevelController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/player/PlayerController.h"

namespace
{

/// Those who live and can take cover.
std::vector<AIBrain*> FindGuards()
{
    // The result holds plain pointers, so it is meant for the current frame only; EachFrame asks
    // again in the next one.
    std::vector<AIBrain*> guards;
    for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
        if (brain && !brain->IsDead() && brain->GetSceneObject().IsActive() && brain->FindAction<AIAction_SeekCover>())
            guards.push_back(brain);
    return guards;
}

} // namespace

void GuardDrill::WhenStarted()
{
    StartRoutine(Begin());
}

Task<> GuardDrill::Begin()
{
    while (!LevelController::LevelAwake())
        co_await NextFrame{};
    const auto session = std::make_shared<GameSession>(level, std::make_shared<ScenarioInstance>(region, scenario, true, false));
    // Physics and the playing mode wait until the session has started, and the player is looked up
    // only after that.
    co_await GameSessionController::StartSession(session, nullptr);
    Physics::isRunning = true;
    LevelController::SetMode(LevelController::Mode::playing);
    const PlayerController* player = PlayerController::GetActivePlayer();
    if (AIBrain* brain = player ? player->GetSceneObject().GetComponent<AIBrain>() : nullptr) {
        constexpr float endless = 1e9f; // There is no mission that he could lose.
        brain->SetFullHealth(endless, endless);
    }
}

void GuardDrill::EachFrame()
{
    const std::vector<AIBrain*> guards = FindGuards();
    if (Input::WentDown(KeyCode::A))
        for (const AIBrain* guard : guards)
            guard->BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
    if (Input::WentDown(KeyCode::C))
        for (const AIBrain* guard : guards)
            guard->BrainStatus()->NotifyStatusChange(AIStatus::Passive, true);
    if (Input::WentDown(KeyCode::N))
        for (const AIBrain* guard : guards)
            guard->FindAction<AIAction_SeekCover>()->ForceNewRandomCover();
    if (Input::WentDown(KeyCode::E) && !leaver)
        SendOneAway(guards);
    // This also runs in the frame in which SendOneAway chose him. ForceNewCover must therefore
    // have set the chosen cover by the time it returns, or the exit would close at once.
    if (leaver && !IsLeaving(*leaver)) {
        leaver = nullptr;
        OpenExit(false); // Or the others would find it, too.
    }
}

void GuardDrill::SendOneAway(const std::vector<AIBrain*>& guards)
{
    const auto found = std::ranges::find_if(guards, [](const AIBrain* guard) {
        const auto& spawner = guard->MarkUpSpawner();
        return spawner && spawner->autoSpawn; // Others wait for a controller, which is for the level to decide.
    });
    // Without a guard from an automatic spawn point nothing changes, and the exit stays shut.
    if (found == guards.end())
        return;
    leaver = *found;
    leaver->MarkUpSpawner()->spawnCount = -1; // As often as one leaves.
    // The exit is switched on before he is sent there, since its object is inactive between two
    // departures.
    OpenExit(true);
    leaver->BrainStatus()->NotifyStatusChange(AIStatus::Alert, true);
    leaver->FindAction<AIAction_SeekCover>()->ForceNewCover(exit);
}

bool GuardDrill::IsLeaving(const AIBrain& guard) const
{
    const auto* action = guard.FindAction<AIAction_SeekCover>();
    // He stops counting as leaving when he dies, has no cover chosen or has chosen another one.
    return action && !guard.IsDead() && action->ChosenCoverPoint() && action->ChosenCoverPoint()->markupID == exit;
}

void GuardDrill::OpenExit(bool open) const
{
    ScenarioManager* manager = ScenarioManager::Instance();
    const std::shared_ptr<SMk_Cover> cover = manager ? manager->GetCoverByName(exit) : nullptr;
    // A missing manager, cover or markup object is passed over, so a wrong exit name opens
    // nothing.
    if (cover && cover->MarkUpVal())
        cover->MarkUpVal()->GetSceneObject().SetActive(open);
}

#include "exhibits/characters/GuardDrill.described.h"
