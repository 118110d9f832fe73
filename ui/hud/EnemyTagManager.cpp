#include "ui/hud/EnemyTagManager.h"

void EnemyTagManager::RegisterEnemy(SMk_Spawn& /*spawn*/) {}

void EnemyTagManager::RegisterEnemy(AIBrain& /*brain*/) {}

void EnemyTagManager::TagEnemy(AIBrain& /*brain*/) {}

bool EnemyTagManager::IsTagged(const AIBrain& /*brain*/)
{
    return false;
}

AIBrain* EnemyTagManager::GetUntaggedEnemy(bool /*getRandom*/)
{
    return nullptr;
}

float EnemyTagManager::GetTaggingTime()
{
    return 0;
}

#include "ui/hud/EnemyTagManager.described.h"
