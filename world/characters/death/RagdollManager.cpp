/*
 * Holds the dead in the order they were registered, so that the front one is the oldest. While
 * more than maxDeadBodies lie there, EachFrameLate takes away one a frame. When a session begins
 * its release, the queue is emptied without removing anybody.
 */
#include "world/characters/death/RagdollManager.h"

#include "ai/brain/AIBrain.h"

RagdollManager& RagdollManager::Get()
{
    if (RagdollManager* manager = Instance())
        return *manager;
    return SceneObject::Create("RagdollManager", &SingletonGlobals::GetRoot().GetTransform()).AddComponent<RagdollManager>();
}

void RagdollManager::WhenCreated()
{
    constexpr float quick = 0.5f;
    for (PuppetStateSettings* settings : {&stateSettingsBullet, &stateSettingsExplosion, &stateSettingsMelee, &stateSettingsForceExit})
        settings->killDuration = quick;
    stateSettingsCrouchSlowMo.killDuration = 0; // Muscles that followed the rest of his clip would fling him away.
}

void RagdollManager::RegisterDeath(AIBrain& deadBrain)
{
    if (!deadBrain.IsPlayer() && std::ranges::find(deadQueue, &deadBrain, &Ref<AIBrain>::Get) == deadQueue.end())
        deadQueue.emplace_back(&deadBrain);
}

void RagdollManager::RemoveBrainFromDeathQueue(const AIBrain& brain)
{
    std::erase_if(deadQueue, [&](const Ref<AIBrain>& dead) { return dead.Get() == &brain; });
}

void RagdollManager::EachFrameLate()
{
    if (CurrentDeadBodies() <= maxDeadBodies)
        return;
    // It leaves the queue before its removal, and a brain that is null by now just uses up the
    // turn. With 12 dead and a limit of 10, this takes two frames.
    AIBrain* oldest = deadQueue.front();
    deadQueue.erase(deadQueue.begin());
    if (oldest)
        oldest->RemoveBrainAndRagdoll();
}

void RagdollManager::OnSessionReleaseBegin(GameSession& /*session*/)
{
    deadQueue.clear();
}

#include "world/characters/death/RagdollManager.described.h"
