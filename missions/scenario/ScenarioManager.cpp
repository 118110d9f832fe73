#include "missions/scenario/ScenarioManager.h"

#include "cards/kinds/SquadCardDefinition.h"
#include "engine/Map.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionInstance.h"

std::shared_ptr<SMk_Spawn> ScenarioManager::FindSpawn(const MarkUp* /*marker*/)
{
    return nullptr;
}

std::shared_ptr<SMk_Spawn> ScenarioManager::FindSpawnByMarkupID(std::string_view /*id*/, bool /*fallback*/)
{
    return nullptr;
}

std::shared_ptr<SMk_Player> ScenarioManager::FindPlayerSpawn(const MarkUp* /*marker*/)
{
    return nullptr;
}

std::shared_ptr<SMk_Player> ScenarioManager::FindPlayerSpawn(const ReplicaKey& /*key*/)
{
    return nullptr;
}

std::shared_ptr<SMk_Cover> ScenarioManager::FindCover(const MarkUp* /*marker*/)
{
    return nullptr;
}

std::shared_ptr<SMk_Interact> ScenarioManager::GetInteractByName(std::string_view /*name*/)
{
    return nullptr;
}

std::shared_ptr<SMk_Empty> ScenarioManager::GetEmptyByName(std::string_view /*name*/)
{
    return nullptr;
}

std::shared_ptr<WayPointPath> ScenarioManager::GetPathByName(std::string_view /*name*/, bool /*wildcardFallback*/)
{
    return nullptr;
}

std::shared_ptr<WayPointPath> ScenarioManager::FindNearestWaypointPath(Vector3 /*position*/)
{
    return nullptr;
}

std::vector<MarkUp*> ScenarioManager::GetMarkupByName(std::string_view /*coverName*/, bool /*wildcardFallback*/, int /*length*/)
{
    return {};
}

std::vector<MarkUp*> ScenarioManager::GetEmptyMarkupsByName(std::string_view /*name*/, bool /*wildcardFallback*/)
{
    return {};
}

Vector3 ScenarioManager::PlayerCameraPos()
{
    return {};
}

std::string_view ScenarioManager::RegionDressingPath(std::string_view dressingType)
{
    static const Map<std::string, std::string> folders{{"dobo", "Assets/Content/DOB_DoboEvent/Base/Environment/Prefabs"},
                                                       {"Alien Tech", "Assets/Content/Base/Environment/Dressings/Prefabs"},
                                                       {"Bug Event", "Assets/Content/BUG_BugEvent/Base/Environment/Prefabs"}};
    const std::string* folder = folders.TryGet(dressingType);
    return folder ? std::string_view(*folder) : std::string_view();
}

SceneObject* ScenarioManager::GetActiveCutscene()
{
    return nullptr;
}

void ScenarioManager::SendLevelMessage(std::string_view /*message*/, SceneObject* /*source*/) {}

void ScenarioManager::FireOffMessageFromTimeline(TimelineController& /*timeline*/, std::string_view /*message*/) {}

bool ScenarioManager::ObjectiveComplete()
{
    return false;
}

void ScenarioManager::SetCriteriaFailsafe(const MissionCriteriaUpdate& update)
{
    lastShot = std::make_shared<MissionCriteriaUpdate>();
    lastShot->Initialise(update.weapon);
    lastShot->AddFromCriteriaUpdate(update, false);
}

bool ScenarioManager::ApplyCriteriaFailsafe()
{
    const auto shot = std::exchange(lastShot, nullptr);
    return shot && shot->ApplyAsFailsafe();
}

void ScenarioManager::UseFailsafeToUpdateCriteria()
{
    const auto shot = std::exchange(lastShot, nullptr);
    if (MissionInstance* mission = MissionManager::Current(); shot && mission)
        mission->ProcessCriteriaUpdate(*shot, true, true);
}

float ScenarioManager::GetAlertTimer()
{
    return 0;
}

void ScenarioManager::UpdateAutoRemoveSpawns(Vector3 /*position*/, Vector3 /*facing*/) {}

#include "missions/scenario/ScenarioManager.described.h"
