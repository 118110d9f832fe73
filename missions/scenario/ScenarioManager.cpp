/*
 * Finds the records of the level being played and runs its script on the events of the session. A
 * lookup by name or marker takes the first match in list order. OnSessionStart lets figures
 * appear, then StartScenario sets two flags: EachFrame uses up the one for the STARTUP messages,
 * while EachFrameLate updates the spawn points as long as the other is set. The end of the
 * mission, a restart and the release of the session clear that second flag. The scenario itself is
 * emptied last, in OnSessionReleaseEnd, because the release before it still works on the records.
 */
#include "missions/scenario/ScenarioManager.h"

#include <algorithm>

#include "cards/buffs/BuffManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "core/Collections.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/SessionScenario.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Message.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioUIData.h"
#include "timeline/TimelineController.h"

namespace
{

/// The first one, or null.
template<class Record, class Matches>
std::shared_ptr<Record> FindFirst(const std::vector<std::shared_ptr<Record>>& records, Matches matches)
{
    const auto found = std::ranges::find_if(records, [&](const auto& record) { return matches(*record); });
    return found == records.end() ? nullptr : *found;
}

// The predicate holds only a view of the name, so it must be used up while the text still exists.
// The callers here pass it straight to FindFirst.
auto IsNamed(std::string_view name)
{
    return [name](const SMk_Base& record) { return record.markupID == name; };
}

// A record may have no marker. Without the test for null, a null marker would match the first such
// record instead of nothing.
auto IsAt(const MarkUp* marker)
{
    return [marker](const SMk_Base& record) { return marker && record.MarkUpVal() == marker; };
}

/// Those with the whole name or, with a wildcard, with a part of it that `isWanted` lets pass. Each marker once.
template<class Record, class IsWanted>
std::vector<MarkUp*> FindMarkers(const std::vector<std::shared_ptr<Record>>& records, std::string_view name, bool wildcardFallback,
                                 IsWanted isWanted)
{
    std::vector<MarkUp*> found;
    // Each text contains the empty one, so with a wildcard an empty name would bring in every
    // marker that isWanted lets pass.
    if (name.empty())
        return found;
    for (const auto& record : records)
        if (MarkUp* marker = record->MarkUpVal(); marker && record->markupID == name)
            AddUnique(found, marker);
    // One marker with the whole name is enough to rule out the parts: "door" finds "door" alone if
    // it is there, otherwise both "door_a" and "old_door". A record with the whole name but no
    // marker doesn't count as found.
    if (found.empty() && wildcardFallback)
        for (const auto& record : records)
            if (MarkUp* marker = record->MarkUpVal(); marker && record->markupID.find(name) != std::string::npos && isWanted(*marker))
                AddUnique(found, marker);
    return found;
}

template<class Record>
void AddNamesContaining(std::string_view part, const std::vector<std::shared_ptr<Record>>& records, std::vector<std::string>& names)
{
    // Names are appended as they come, so duplicates stay, and an empty part takes all of them.
    for (const auto& record : records)
        if (record->markupID.find(part) != std::string::npos)
            names.push_back(record->markupID);
}

} // namespace

// ---- Player points

std::shared_ptr<SMk_Player> ScenarioManager::FindPlayerSpawn(const MarkUp* marker)
{
    return FindFirst(playerSpawners, IsAt(marker));
}

std::shared_ptr<SMk_Player> ScenarioManager::FindPlayerSpawn(const ReplicaKey& key)
{
    return FindFirst(playerSpawners, [&](const SMk_Player& player) { return player.replicaKey == key; });
}

std::shared_ptr<SMk_Player> ScenarioManager::FindPlayerSpawnByMarkupID(std::string_view id)
{
    return FindFirst(playerSpawners, IsNamed(id));
}

std::shared_ptr<SMk_Player> ScenarioManager::FindPlayerSpawnByMarkupPointID(int id)
{
    return FindFirst(playerSpawners, [id](const SMk_Player& player) { return player.markupPointID == id; });
}

std::shared_ptr<SMk_Player> ScenarioManager::FirstPlayerSpawn()
{
    // A lone point counts whatever its team. Of points with the teams 3, 0 and 0 the second is
    // taken, and teams 1 and 2 give null.
    return playerSpawners.size() == 1 ? playerSpawners.front()
                                      : FindFirst(playerSpawners, [](const SMk_Player& player) { return player.teamID == 0; });
}

std::shared_ptr<SMk_Player> ScenarioManager::FindClosestPlayerSpawn(const ReplicaKey& key, int sourcePointID)
{
    const auto source = FindPlayerSpawnByMarkupPointID(sourcePointID);
    std::shared_ptr<SMk_Player> closest;
    if (!source)
        return closest;
    const auto getDistance = [&](const SMk_Player& player) { return Length(player.markUpPos - source->markUpPos); };
    // The source is left out by its point id, and it needn't have the key itself. As only a
    // shorter distance replaces the closest, the earlier one wins a tie: with distances 4, 3 and 3
    // it is the second.
    for (const auto& player : playerSpawners)
        if (player->replicaKey == key && player->markupPointID != sourcePointID &&
            (!closest || getDistance(*player) < getDistance(*closest)))
            closest = player;
    return closest;
}

Vector3 ScenarioManager::PlayerCameraPos()
{
    // This is simply the first in the list, which may differ from what FirstPlayerSpawn chooses.
    return playerSpawners.empty() ? Vector3() : playerSpawners.front()->markUpPos;
}

// ---- Spawn points

std::shared_ptr<SMk_Spawn> ScenarioManager::FindSpawn(const MarkUp* marker)
{
    // Goes by the name of the marker's object, not by the marker itself as FindCover does. The
    // object must therefore be named like the id of its record, and of several points with one id
    // the dictionary's is found.
    return marker ? FindSpawnByMarkupID(marker->GetSceneObject().GetName()) : nullptr;
}

std::shared_ptr<SMk_Spawn> ScenarioManager::FindSpawnByMarkupID(std::string_view id, bool fallback)
{
    if (const auto* spawn = spawnDictionary.TryGet(id))
        return *spawn;
    return fallback && !spawnList.empty() ? spawnList.front() : nullptr;
}

std::shared_ptr<SMk_Spawn> ScenarioManager::GetSpawnFromGameObject(const SceneObject& object)
{
    // IsAt matches nothing for null, so an object without a MarkUp has no spawn point.
    return FindFirst(spawnList, IsAt(object.GetComponent<MarkUp>()));
}

std::shared_ptr<SMk_SpawnController> ScenarioManager::GetSpawnControllerByName(std::string_view name)
{
    return FindFirst(spawnControllerList, IsNamed(name));
}

// ---- Other markers

std::shared_ptr<SMk_Cover> ScenarioManager::FindCover(const MarkUp* marker)
{
    return FindFirst(coverList, IsAt(marker));
}

std::shared_ptr<SMk_Cover> ScenarioManager::GetCoverByName(std::string_view name)
{
    return FindFirst(coverList, IsNamed(name));
}

std::shared_ptr<SMk_Dressing> ScenarioManager::FindDressing(const MarkUp* marker)
{
    return FindFirst(dressingList, IsAt(marker));
}

std::shared_ptr<SMk_Dressing> ScenarioManager::GetDressingByName(std::string_view name)
{
    return FindFirst(dressingList, IsNamed(name));
}

std::shared_ptr<SMk_Interact> ScenarioManager::GetInteractByName(std::string_view name)
{
    return FindFirst(interactList, IsNamed(name));
}

std::shared_ptr<SMk_Empty> ScenarioManager::GetEmptyByName(std::string_view name)
{
    return FindFirst(emptyMarkupList, IsNamed(name));
}

std::vector<MarkUp*> ScenarioManager::GetMarkupByName(std::string_view coverName, bool wildcardFallback, int length)
{
    // The length is that of the object's name and matters only for matches by a part. With "cover"
    // and 8, an object named "cover_01" passes and "cover_012" doesn't.
    return FindMarkers(coverList, coverName, wildcardFallback, [length](const MarkUp& marker) {
        return length < 1 || marker.GetSceneObject().GetName().size() == static_cast<std::size_t>(length);
    });
}

std::vector<MarkUp*> ScenarioManager::GetEmptyMarkupsByName(std::string_view name, bool wildcardFallback)
{
    return FindMarkers(emptyMarkupList, name, wildcardFallback, [](const MarkUp&) { return true; });
}

std::vector<std::string> ScenarioManager::GetEmptyNamesContaining(std::string_view part) const
{
    std::vector<std::string> names;
    AddNamesContaining(part, emptyMarkupList, names);
    return names;
}

std::vector<std::string> ScenarioManager::GetSpawnNamesContaining(std::string_view part) const
{
    std::vector<std::string> names;
    AddNamesContaining(part, spawnList, names);
    AddNamesContaining(part, playerSpawners, names);
    return names;
}

// ---- Paths

std::shared_ptr<WayPointPath> ScenarioManager::GetPathByName(std::string_view name, bool wildcardFallback)
{
    // Otherwise a path with an empty pathID would match.
    if (name.empty())
        return nullptr;
    if (auto path = FindFirst(pathList, [name](const WayPointPath& each) { return each.pathID == name; }))
        return path;
    const auto similar = wildcardFallback ? GetPathsByWildcard(name) : std::vector<std::shared_ptr<WayPointPath>>();
    return similar.empty() ? nullptr : similar.front();
}

std::vector<std::shared_ptr<WayPointPath>> ScenarioManager::GetPathsByWildcard(std::string_view part)
{
    std::vector<std::shared_ptr<WayPointPath>> found;
    // An empty part finds no path here, whereas GetEmptyNamesContaining takes it to fit every
    // name.
    if (!part.empty())
        std::ranges::copy_if(pathList, std::back_inserter(found),
                             [part](const auto& path) { return path->pathID.find(part) != std::string::npos; });
    return found;
}

std::shared_ptr<WayPointPath> ScenarioManager::FindNearestWaypointPath(Vector3 position)
{
    // Squared lengths have the same order as lengths, so no root is needed. What counts is the
    // position of the path's own record, not those of its waypoints.
    const auto nearest =
        std::ranges::min_element(pathList, {}, [&](const auto& path) { return SquaredLength(path->markUpPos - position); });
    return nearest == pathList.end() ? nullptr : *nearest;
}

std::shared_ptr<SMk_Waypoint> ScenarioManager::FindWayPoint(const MarkUp* marker)
{
    const auto path = FindPathContainingWayPoint(marker);
    return path ? FindFirst(path->waypointList, IsAt(marker)) : nullptr;
}

std::shared_ptr<WayPointPath> ScenarioManager::FindPathContainingWayPoint(const MarkUp* marker)
{
    // Searches the waypoints of one path after another. FindWayPoint then searches the path it
    // gets once more for the record.
    return FindFirst(pathList, [marker](const WayPointPath& path) { return FindFirst(path.waypointList, IsAt(marker)) != nullptr; });
}

// ---- Figures come and go by name

std::vector<SceneObject*> ScenarioManager::ForcePlayerSpawn(int pointID, bool isRegistered, int count)
{
    const auto player = FindPlayerSpawnByMarkupPointID(pointID);
    if (!player)
        return {};
    // The point is enabled only for this one call. Afterwards it is off, even if it was on before.
    player->enabled = true;
    auto figures = player->CreateSpawnNode(count, isRegistered);
    player->enabled = false;
    return figures;
}

void ScenarioManager::ReleasePlayerSpawn(int pointID)
{
    if (const auto player = FindPlayerSpawnByMarkupPointID(pointID))
        player->DestroySpawnNode();
}

void ScenarioManager::SpawnManaged(std::string_view id)
{
    const auto spawn = FindSpawnByMarkupID(id);
    if (!spawn)
        return;
    // Both flags are on only while CreateSpawnNode runs. Each call leaves the point disabled,
    // without autoSpawn and with a spawnCount of -1, whatever it had before.
    spawn->autoSpawn = true;
    spawn->enabled = true;
    spawn->CreateSpawnNode();
    spawn->enabled = false;
    spawn->spawnCount = -1;
    spawn->autoSpawn = false;
}

void ScenarioManager::ReleaseSpawn(std::string_view id)
{
    if (const auto spawn = FindSpawnByMarkupID(id))
        spawn->DestroySpawnNode();
}

void ScenarioManager::UpdateAutoRemoveSpawns(Vector3 position, Vector3 facing)
{
    constexpr float keptDistance = 5; // in metres
    // Height is left out of both vectors, so a point on another floor is judged by its place on
    // the map. Someone who looks straight up or down has no direction left, and nothing is
    // removed.
    facing.y = 0;
    for (const auto& spawn : spawnList) {
        Vector3 way = spawn->markUpPos - position;
        way.y = 0;
        // Only the sign of the product matters, so facing needn't have length 1. For a player at
        // the origin who faces +z, a point at z = -6 goes (36 >= 25, product below 0), while those
        // at -4 and +6 stay. The distance is that to the spawn point, not to where its figures are
        // now.
        if (spawn->autoRemove && SquaredLength(way) >= keptDistance * keptDistance && Dot(way, facing) < 0)
            spawn->RemoveSpawnedBrains();
    }
}

// ---- Its script

void ScenarioManager::SendLevelMessage(std::string_view message, SceneObject* source)
{
    // Without a source, the manager's own object stands as the sender.
    if (levelMessageReceiver)
        levelMessageReceiver->DoAction("SENDMESSAGE", message, source ? *source : GetSceneObject());
}

void ScenarioManager::FireOffMessageFromTimeline(TimelineController& timeline, std::string_view message)
{
    const auto send = [&](const SMk_Base& record) {
        const MarkUp* marker = record.MarkUpVal();
        if (Messager* messager = marker ? marker->GetSceneObject().GetComponentInChildren<Messager>() : nullptr)
            messager->MessageSend(message);
    };
    // Loops over a copy, as a message may set off something that changes the list. The copied
    // pointers also keep the records alive until the loop ends.
    for (const auto& interact : std::vector(interactList))
        if (interact->GetTimeline() == &timeline)
            send(*interact);
    for (const auto& dressing : std::vector(dressingList))
        if (dressing->timeline == &timeline)
            send(*dressing);
}

bool ScenarioManager::ObjectiveComplete()
{
    if (!levelMessageReceiver)
        return false;
    MissionInstance* mission = MissionManager::Current();
    // Without a mission there is no last shot to ask, so each call sends the message. True means
    // that the level has a receiver, not that this call has sent something.
    if (!mission || mission->lastShot.CompleteObjective())
        levelMessageReceiver->DoAction("DIRECTMESSAGE", "KILLSHOT_OBJECTIVECOMPLETE", GetSceneObject());
    return true;
}

// ---- While it's played

float ScenarioManager::GetAlertTimer()
{
    // The data gives the base value, and the buffs in force change it.
    return BuffManager::Instance()->ModifyStat(loadedScenarioData->alertTimer, BuffManager::EnemyAlertTimeHash);
}

void ScenarioManager::OnSessionStart(GameSession& session)
{
    // The server may have refused the mission, which the player can then try again. Until it begins, nobody appears.
    if (session.Fail() || !session.ScenarioInstance() || !session.ScenarioInstance()->StartScenario())
        return;
    // The -1 asks for all of his figures, and true registers them. Here and below, copies allow
    // the lists to change meanwhile.
    for (const auto& player : std::vector(playerSpawners))
        player->CreateSpawnNode(-1, true);
    for (const auto& spawn : std::vector(spawnList))
        spawn->CreateSpawnNode();
    StartScenario();
}

void ScenarioManager::OnRoundStart(int /*round*/)
{
    // A new round only starts the script again; this handler lets no figures appear.
    StartScenario();
}

void ScenarioManager::StartScenario()
{
    // The films are chosen and woken before LEVELINIT goes out, so the script can count on them.
    // STARTUP follows only with the next EachFrame.
    AwakeCutsceneContainer(true);
    if (levelMessageReceiver)
        levelMessageReceiver->MessageSend("LEVELINIT");
    processStartUpMessages = true;
    doSMKUpdates = true;
}

void ScenarioManager::EachFrame()
{
    // The flag is cleared before anything is sent. If a message leads to StartScenario, the flag
    // it sets survives and STARTUP is sent again in the next frame.
    if (!std::exchange(processStartUpMessages, false))
        return;
    // They are gathered before the first message goes out, so messages may change messageList. The
    // test in the second loop passes over those that have gone by then.
    std::vector<Ref<Messager>> messagers; // One may have several links.
    for (const auto& message : messageList)
        if (const MarkUp* marker = message->fromMarkup)
            if (Messager* messager = marker->GetSceneObject().GetComponent<Messager>())
                AddUnique(messagers, Ref<Messager>(messager));
    for (const Ref<Messager>& messager : messagers)
        if (messager)
            messager->MessageSend("STARTUP");
}

void ScenarioManager::EachFrameLate()
{
    // Counting by index and asking for the size at each step keeps the loops valid when a list
    // grows, and what is added to the list being gone through still has its turn in this frame.
    // The copied pointer keeps a record alive during its own update.
    if (doSMKUpdates) { // These may add others.
        for (std::size_t i = 0; i < spawnControllerList.size(); ++i)
            std::shared_ptr(spawnControllerList[i])->SMk_Update();
        for (std::size_t i = 0; i < spawnList.size(); ++i)
            std::shared_ptr(spawnList[i])->SMk_Update();
    }
    doneRayCastFireCheckThisFrame = false;
    // Runs from 0 to 4 and back to 0, so each slot has its turn in every fifth frame, whether
    // spawn points are updated or not.
    rcSpreadIndex = (rcSpreadIndex + 1) % rcSpreadIndexMax;
}

void ScenarioManager::OnMissionEnd(SessionMission& /*mission*/)
{
    doSMKUpdates = false;
}

void ScenarioManager::OnScheduleRestart(const RestartReason& /*reason*/)
{
    // Also drops a STARTUP that is still due. StartScenario sets both flags again, for example
    // through OnRoundStart.
    processStartUpMessages = false;
    doSMKUpdates = false;
}

void ScenarioManager::OnSessionReleaseBegin(GameSession& /*session*/)
{
    // Stops the updates first, so that EachFrameLate doesn't run points whose figures are being
    // removed.
    doSMKUpdates = false;
    // What was counted in this play must not carry over to the next one of the same mission.
    if (MissionInstance* mission = MissionManager::Current())
        mission->lastShot = {};
    for (const auto& spawn : std::vector(spawnList))
        spawn->DestroySpawnNode();
    for (const auto& player : std::vector(playerSpawners))
        player->DestroySpawnNode();
    ProcessEnableSets(false);
    DisableCutsceneContainer();
}

void ScenarioManager::OnSessionReleaseEnd(GameSession& /*session*/)
{
    ClearScenario();
}

// ---- Films

SceneObject* ScenarioManager::GetActiveCutscene()
{
    // Finds the object without showing it, so it can be asked for before the scenario starts. If
    // there is none, each call looks again.
    if (!cutsceneGameObject)
        AwakeCutsceneContainer(false);
    return cutsceneGameObject;
}

void ScenarioManager::DisableCutsceneContainer()
{
    if (cutsceneGameObject)
        cutsceneGameObject->SetActive(false);
    // Forgotten as well as hidden, so that GetActiveCutscene looks it up anew.
    cutsceneGameObject = nullptr;
}

void ScenarioManager::AwakeCutsceneContainer(bool wakeUp)
{
    // With the container "A" and the replay container "B", a first play shows A and a replay B. If
    // the replay container is "SKIP", a replay wakes A too but has it skipped at once; if it is
    // empty, a replay has no films.
    const std::string& replay = loadedScenarioData->cutsceneContainerReplay;
    const bool isSkipped = isScenarioReplay && replay == "SKIP";
    const std::string& name = isScenarioReplay && !isSkipped ? replay : loadedScenarioData->cutsceneContainer;
    cutsceneGameObject = name.empty() ? nullptr : LevelObjects::Find(name);
    if (!cutsceneGameObject || !wakeUp)
        return;
    LevelObjects::SetActive(*cutsceneGameObject, true);
    LevelObjects::ExpandLinks(*cutsceneGameObject);
    if (CutsceneManager* films = CutsceneManager::Instance(); films && isSkipped)
        films->ForceCutsceneSkip();
}

#include "missions/scenario/ScenarioManager.described.h"
