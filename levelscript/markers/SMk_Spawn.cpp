#include "levelscript/markers/SMk_Spawn.h"

#include <algorithm>

#include "cards/kinds/SquadCardDefinition.h"
#include "engine/SceneObject.h"
#include "levelscript/markers/MarkUp.h"
#include "world/characters/EnemyCard.h"
#include "world/characters/EnemyManager.h"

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
    return spawnDeckID == "deckSetNPCBuddies";
}

bool SMk_Spawn::ParentTo(std::string_view /*parentName*/, bool /*reset*/, bool /*allowAttachToInactive*/, bool /*reparentToActiveCutscene*/)
{
    return false;
}

const std::vector<std::shared_ptr<const EnemyCard>>& SMk_Spawn::ResolvedEnemyCards()
{
    if (!std::exchange(hasResolvedEnemyCards, true)) {
        const auto decks = EnemyManager::Instance()->GetTokenizedImportEnemyDeck(spawnDeckID, "enemy", 0);
        if (const auto* lines = decks.TryGet(spawnCardID))
            for (const std::string& line : *lines)
                resolvedEnemyCards.push_back(std::make_shared<const EnemyCard>(line));
    }
    return resolvedEnemyCards;
}

std::vector<std::string> SMk_Spawn::GetEnemyIDs()
{
    std::vector<std::string> ids;
    for (const auto& card : ResolvedEnemyCards())
        ids.push_back(card->name);
    return ids;
}

void SMk_Spawn::AddBehaviour(std::string_view text)
{
    aiOverride += aiOverride.empty() ? '+' : ' ';
    aiOverride += text;
}

void SMk_Spawn::ApplyDeckAISupplements()
{
    for (const auto& card : ResolvedEnemyCards()) {
        if (!card->aiModifier.empty()) {
            std::string behaviour = card->aiModifier;
            std::ranges::replace(behaviour, '>', ':');
            AddBehaviour(behaviour);
        }
        if (!card->audio.empty())
            AddBehaviour("brain:audio=" + card->audio);
    }
}

std::vector<std::string> SMk_Spawn::GetEnemyEquipmentList()
{
    return {};
}

std::vector<std::string> SMk_Spawn::GetAIOverrideWeaponList()
{
    return {};
}

std::vector<std::string> SMk_Spawn::GetAIOverrideBulletSkinList()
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

void SMk_Player::Bind(std::vector<std::string> figures, const ReplicaKey& player)
{
    enemyIDs = std::move(figures);
    replicaKey = player;
}

std::vector<SMk_Spawn::WeaponIDKey> SMk_Player::GetWeaponIDKeys()
{
    return {};
}

void SMk_SpawnController::SMk_Update() {}

void SMk_SpawnController::DeactivateSpawns() {}

void SMk_SpawnController::PrepFromLoad() {}

#include "levelscript/markers/SMk_Spawn.described.h"
