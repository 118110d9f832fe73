#include "ai/brain/AIBrainManager.h"

#include "ai/brain/AIBrain.h"

void AIBrainManager::LoadData(IDataFileProvider& /*provider*/) {}

AIBrain* AIBrainManager::CreateBrain(std::shared_ptr<SMk_Spawn> /*spawn*/, SceneObject& /*figure*/, // NOLINT: will keep it
                                     std::string_view /*behaviour*/)
{
    return nullptr;
}

bool AIBrainManager::SetActionParameters(AIBrain& /*brain*/, std::string_view /*behaviour*/)
{
    return false;
}

void AIBrainManager::DecodeAIStrings(std::vector<std::string>& /*behaviours*/, std::string_view /*source*/) {}

AIBrainManager::Nearest AIBrainManager::FindNearestEnemy(Vector3 /*from*/, Vector3 /*direction*/, const AIBrain* /*ignore*/,
                                                         const CharController* /*targeting*/, bool /*facing*/, bool /*ignoreHeight*/)
{
    return {};
}

void AIBrainManager::KillAllEnemiesTargetingChar(const CharController& /*target*/) {}

#include "ai/brain/AIBrainManager.described.h"
