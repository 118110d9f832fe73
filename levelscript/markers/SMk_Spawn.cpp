#include "levelscript/markers/SMk_Spawn.h"

#include "cards/kinds/SquadCardDefinition.h"
#include "engine/SceneObject.h"
#include "levelscript/markers/MarkUp.h"

void SMk_Spawn::CreateSpawnNode() {}

// NOLINTNEXTLINE(performance-unnecessary-value-param)
bool SMk_Spawn::Spawn(std::shared_ptr<SMk_SpawnController> /*controller*/, std::string_view /*overrideEnemyID*/)
{
    return false;
}

void SMk_Spawn::SMk_Update() {}

AIBrain* SMk_Spawn::GetBrain() const
{
    return nullptr;
}

bool SMk_Spawn::IsDead()
{
    return false;
}

int SMk_Spawn::NumberActiveBrains()
{
    return 0;
}

bool SMk_Spawn::IsBuddy() const
{
    return false;
}

bool SMk_Spawn::ParentTo(std::string_view /*parentName*/, bool /*reset*/, bool /*allowAttachToInactive*/, bool /*reparentToActiveCutscene*/)
{
    return false;
}

std::vector<std::string> SMk_Spawn::GetEnemyEquipmentList()
{
    return {};
}

std::vector<std::string> SMk_Spawn::GetAIOverrideWeaponList()
{
    return {};
}

std::vector<SMk_Spawn::WeaponIDKey> SMk_Spawn::GetWeaponIDKeys()
{
    return {};
}

void SMk_Spawn::PrecalcReachableCover() {}

void SMk_Spawn::RemoveSpawnedBrains() {}

void SMk_Spawn::DestroySpawnNode() {}

void SMk_Spawn::HandleDeath() {}

void SMk_Spawn::NotifySpawnNodeOfDeath(AIBrain& /*brain*/) {}

void SMk_Spawn::HandleTriggeredRemoval() {}

void SMk_Spawn::BrainRemoved(AIBrain& /*brain*/, bool /*autoRespawn*/) {}

void SMk_Spawn::PrepFromLoad() {}

void SMk_Spawn::PostScenarioSetup() {}

std::vector<SceneObject*> SMk_Player::CreateSpawnNode(int /*maxSpawns*/, bool /*isRegistered*/)
{
    return {};
}

void SMk_Player::DestroySpawnNode() {}

std::vector<SMk_Spawn::WeaponIDKey> SMk_Player::GetWeaponIDKeys()
{
    return {};
}

void SMk_SpawnController::SMk_Update() {}

void SMk_SpawnController::DeactivateSpawns() {}

void SMk_SpawnController::PrepFromLoad() {}

#include "levelscript/markers/SMk_Spawn.described.h"
