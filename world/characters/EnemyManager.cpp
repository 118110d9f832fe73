#include "world/characters/EnemyManager.h"

void EnemyManager::LoadData(IDataFileProvider& /*provider*/) {}

std::shared_ptr<const EnemyDefinition> EnemyManager::GetEnemyDefinition(std::string_view /*friendlyID*/) const
{
    return {};
}

SceneObject* EnemyManager::InstantiateEnemy(std::string_view /*enemyID*/, std::string_view /*variantKey*/, Vector3 /*position*/,
                                            Quaternion /*rotation*/)
{
    return nullptr;
}

SceneObject* EnemyManager::InstantiateProp(std::string_view /*id*/, bool /*isActive*/)
{
    return nullptr;
}

std::vector<std::string> EnemyManager::AllEnemyAssets(std::string_view /*enemyID*/, int /*maxAssets*/, std::string_view /*variantKey*/)
{
    return {};
}

Map<std::string, std::vector<std::string>> EnemyManager::GetTokenizedImportEnemyDeck(std::string_view /*deckID*/,
                                                                                     std::string_view /*pattern*/, int /*level*/) const
{
    return {};
}

void EnemyManager::SetEnemySkinParts(std::string_view /*fid*/, std::string_view /*factoryPrefix*/,
                                     const std::vector<std::string>& /*parts*/)
{
}

#include "world/characters/EnemyManager.described.h"
