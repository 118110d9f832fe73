/*
 * Keeps two lists of enemies, tagged and untagged, and moves them from one to the other.
 * Registering adds to the untagged, tagging moves over, and losing the marker or the end of a
 * round moves back. Add refuses duplicates and puts newcomers at the end, so the untagged list is
 * also a queue.
 */
#include "ui/hud/EnemyTagManager.h"

#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "core/ScratchList.h"
#include "levelscript/markers/SMk_Spawn.h"

namespace
{

const ServiceRegistration<EnemyTagManager> service;

bool Contains(const std::vector<Ref<AIBrain>>& brains, const AIBrain& brain)
{
    return std::ranges::find(brains, &brain, &Ref<AIBrain>::Get) != brains.end();
}

void Add(std::vector<Ref<AIBrain>>& brains, AIBrain& brain)
{
    if (!Contains(brains, brain))
        brains.emplace_back(&brain);
}

/// Also those who are gone.
void Remove(std::vector<Ref<AIBrain>>& brains, const AIBrain& brain)
{
    std::erase_if(brains, [&](const Ref<AIBrain>& each) { return !each || each == &brain; });
}

} // namespace

void EnemyTagManager::RegisterEnemy(SMk_Spawn& spawn)
{
    AIBrain* brain = spawn.GetBrain();
    if (brain && brain->IsEnemy(false, false))
        RegisterEnemy(*brain);
}

void EnemyTagManager::RegisterEnemy(AIBrain& brain)
{
    if (brain.CanTag() && !IsTagged(brain))
        Add(untaggedEnemies, brain);
}

void EnemyTagManager::TagEnemy(AIBrain& brain)
{
    if (!brain.CanTag())
        return;
    // Runs for an enemy who is tagged already too; only the lists are guarded against duplicates.
    brain.OnTagBrain(true);
    Add(taggedEnemies, brain);
    Remove(untaggedEnemies, brain);
}

bool EnemyTagManager::IsTagged(const AIBrain& brain)
{
    return Contains(taggedEnemies, brain);
}

AIBrain* EnemyTagManager::GetUntaggedEnemy(bool getRandom)
{
    ScratchList<AIBrain*> living;
    // The dead and those who are gone may still be in the list, as not each path removes them, so
    // they are left out here.
    for (AIBrain* brain : untaggedEnemies)
        if (brain && !brain->IsDead())
            living.push_back(brain);
    if (living.empty())
        return nullptr;
    // The index must stay below the size, so this relies on RandomInt leaving out its upper bound.
    return living[getRandom ? std::size_t(Rand::RandomInt(0, int(living.size()))) : 0];
}

float EnemyTagManager::GetTaggingTime()
{
    // One second, before the buffs change it.
    return BuffManager::Instance()->ModifyStat(1, BuffManager::EnemyTagTimeHash);
}

void EnemyTagManager::OnDetachEnemyHUD(AIBrain& brain)
{
    // Must be read before Remove, after which IsTagged would be false. A living tagged enemy goes
    // to the end of the queue, an untagged one keeps his place, and a dead one leaves both lists.
    const bool canReturn = IsTagged(brain) && !brain.IsDead();
    Remove(taggedEnemies, brain);
    if (canReturn)
        Add(untaggedEnemies, brain);
    else if (brain.IsDead())
        Remove(untaggedEnemies, brain);
}

void EnemyTagManager::OnMissionEnd(SessionMission& /*mission*/)
{
    taggedEnemies.clear();
    untaggedEnemies.clear();
}

void EnemyTagManager::OnRoundEnd(int /*round*/)
{
    // Emptied first, so that IsTagged is already false for them when OnTagBrain is called, and the
    // loop runs over a list that no call can change.
    for (AIBrain* brain : std::exchange(taggedEnemies, {})) {
        if (!brain)
            continue;
        brain->OnTagBrain(false);
        Add(untaggedEnemies, *brain);
    }
}

#include "ui/hud/EnemyTagManager.described.h"
