// How ScenarioManager builds a scenario. The level may be inactive then: no component of a marker has had its first call, and whoever
// searches has to look at inactive objects, too.
#include <ranges>

#include "content/GameAssetManager.h"
#include "content/game/GameAsset.h"
#include "core/SceneManager.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/navigation/NavigationGraph.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Interact.h"
#include "levelscript/markers/SMk_Message.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioManager.h"
#include "missions/scenario/ScenarioUIData.h"
#include "world/player/PlayerController.h"

namespace
{

/// What one record throws costs only itself.
template<class Record, class Function>
void ForEach(const std::vector<std::shared_ptr<Record>>& records, Function function)
{
    // The try is inside the loop, so the records after a faulty one still get their turn. What the
    // faulty one had done before it threw is not undone.
    for (const std::shared_ptr<Record>& record : records)
        try {
            function(record);
        } catch (...) {
            Log::Exception(fmt::format("The marker \"{}\" of a scenario", record->markupID));
        }
}

} // namespace

// Empty data instead of null, because the functions here read loadedScenarioData without a test.
ScenarioManager::ScenarioManager() : loadedScenarioData(std::make_shared<ScenarioData>()) {}

void ScenarioManager::LoadScenario(std::shared_ptr<ScenarioData> data, std::shared_ptr<const NavigationGraph> navigation,
                                   int playsSinceBoot)
{
    // Clearing must come first: it replaces the data and drops the navigation, and would throw
    // away the new ones if they were already stored.
    ClearScenario();
    // A count of 0 is the first play; from 1 on it is a replay.
    isScenarioReplay = playsSinceBoot > 0;
    loadedScenarioData = std::move(data);
    ground = std::move(navigation);
    if (ground)
        NavigationGraph::SetActive(ground);
    // Without the prefab no marker can be made. The data is kept then, but nothing is built.
    if (markupPrefab)
        Build();
}

void ScenarioManager::ClearScenario()
{
    // The flags go down before anything is taken apart, so that neither start-up messages nor
    // marker updates are asked for on a scenario that is half gone.
    processStartUpMessages = doSMKUpdates = false;
    // The records have to drop their nodes while the lists still hold them; the lists are emptied
    // further down.
    for (const auto& spawn : spawnList)
        spawn->DestroySpawnNode();
    for (const auto& player : playerSpawners)
        player->DestroySpawnNode();
    if (levelMessageReceiver)
        Messager::Get(levelMessageReceiver->GetSceneObject()).Clear();
    if (MarkUpManager* markers = MarkUpManager::Instance())
        markers->Reset();
    MessagerAction_Level::ForgetVars();
    // No script runs any more. The level stays for the next mission, which finds it as this one has.
    for (const auto& interact : interactList)
        interact->Reset();
    DisableCutsceneContainer();
    LevelObjects::PutBack();
    // The map holds only references, so clearing it alone would leave the items in the world.
    for (const auto& [reference, item] : dressingItems)
        World::Destroy(item);
    dressingItems.clear();

    playerSpawners.clear();
    spawnList.clear();
    spawnDictionary.clear();
    spawnControllerList.clear();
    coverList.clear();
    pathList.clear();
    interactList.clear();
    dressingList.clear();
    emptyMarkupList.clear();
    messageList.clear();
    // Fresh empty data rather than null keeps later readers, such as GetGroupName, working between
    // two scenarios.
    loadedScenarioData = std::make_shared<ScenarioData>();
    prioritiseSuccessEvaluation = false;
    // Only the graph of this scenario is taken out of use. If another one has been made active
    // since, it stays.
    if (ground && NavigationGraph::GetActive() == ground)
        NavigationGraph::SetActive(nullptr);
    ground = nullptr;
}

// ---- Building

void ScenarioManager::Build()
{
    // The order below follows what needs what: items and receiver first, then the markers, then
    // the script, and last the second setup step of records that may look for others. Moving a
    // step up can make it search for something that does not exist yet.
    ScenarioData& data = *loadedScenarioData;
    prioritiseSuccessEvaluation = data.prioritiseSuccessEvaluation;
    MakeDressingItems();
    // So that markers and links find the receiver by its name, even if its component has never started.
    const Transform* parent = GetTransform().GetParent();
    // The receiver is looked for from the parent down, so it may stand beside this object. The
    // true lets inactive objects count.
    levelMessageReceiver = parent ? parent->GetSceneObject().GetComponentInChildren<MessagerAction_Level>(true) : nullptr;
    MarkUpManager* markers = MarkUpManager::Instance();
    if (MarkUp* marker = levelMessageReceiver ? levelMessageReceiver->GetSceneObject().GetComponent<MarkUp>() : nullptr; marker && markers)
        markers->RegisterMarkup(*marker);

    // Figures at waypoints use interacts, controllers know spawn points, and links any markers by their names.
    const auto build = [this](const auto& records, auto& list, std::string_view section, int type = 0) {
        // The record enters its list last. If its preparation throws, the list does not get it,
        // although its marker already exists.
        ForEach(records, [&](const auto& record) {
            MakeMarkup(*record, record->markupID, section, record->markupRot, type);
            record->PrepFromLoad();
            list.push_back(record);
        });
    };
    ForEach(data.emptyMarkUps, [this](const auto& empty) {
        MarkUp& marker = MakeMarkup(*empty, empty->markupID, "Miscellaneous", {0, empty->markUpRotY, 0});
        marker.markupObject = &marker.GetSceneObject();
        empty->PrepFromLoad();
        emptyMarkupList.push_back(empty);
    });
    build(data.coverpoints, coverList, "PathsAndCover", MarkUp::CoverPoint);
    build(data.dressings, dressingList, "Dressing");
    // These must be in interactList before the paths are built, since BuildWaypoint searches that
    // list for a place to move a waypoint to.
    ForEach(data.interacts, [this](const auto& interact) {
        MakeMarkup(*interact, interact->markupID, "Miscellaneous", {0, interact->markUpRotY, 0});
        interact->PrepFromLoad();
        interactList.push_back(interact);
    });
    ForEach(data.paths, [this](const auto& path) { BuildPath(path); });
    build(data.playerMarkups, playerSpawners, "Player");
    for (const auto& player : playerSpawners)
        player->isPlayer = true;
    // This needs the player markers, as the camera goes to the first of them.
    PlacePlayerCamera();
    build(data.spawnPoints, spawnList, "Spawners");
    // try_emplace keeps the first spawn point of an id; a later one with the same id stays in
    // spawnList but is not found by name.
    for (const auto& spawn : spawnList)
        spawnDictionary.try_emplace(spawn->markupID, spawn);
    ForEach(data.spawnControllers, [this](const auto& controller) {
        MakeMarkup(*controller, controller->markupID, "Spawners", controller->markupRot);
        if (GetSpawnControllerByName(controller->markupID))
            return; // Only the first of an id is used.
        controller->PrepFromLoad();
        spawnControllerList.push_back(controller);
    });

    BuildScript();
    // The markers are evaluated again only when all of them and the links exist.
    if (markers)
        markers->ReEvaluateMarkUps("Scenario Load");
    // By now all the markers have been made and the messages read, so this step may refer to any
    // of them, whatever their order in the data.
    ForEach(data.spawnPoints, [](const auto& spawn) { spawn->PostScenarioSetup(); });
    ForEach(dressingList, [](const auto& dressing) { dressing->InstantiateDressingItem(); });
    ForEach(coverList, [](const auto& cover) { cover->PostScenarioSetup(); });
}

// Makes the object for one record and ties the two together. The object is created inactive and
// gets its name, place and type while it sleeps, so its components do not wake up with the values
// of the prefab.
MarkUp& ScenarioManager::MakeMarkup(SMk_Base& record, const std::string& name, std::string_view section, Vector3 rotation, int type) const
{
    SceneObject& object = World::InstantiateInactive(*markupPrefab, &GetSection(section).GetTransform());
    object.SetName(name);
    object.GetTransform().SetPosition(record.markUpPos);
    object.GetTransform().SetRotation(Quaternion::Euler(rotation));
    MarkUp& marker = object.RequireComponent<MarkUp>();
    marker.markupTypeMask = type;
    // Registering comes after the name and the type are set, so the manager meets the marker with
    // its final ones.
    if (MarkUpManager* markers = MarkUpManager::Instance())
        markers->RegisterMarkup(marker);
    record.SetMarkUpVal(&marker);
    // This is last, because activating may run the first calls of the components, and they should
    // find the record already linked. A record that does not start active leaves its object
    // asleep.
    object.SetActive(record.startActive);
    return marker;
}

const SceneObject& ScenarioManager::GetSection(std::string_view name) const
{
    // Empty references in the list are passed over. For an unknown section the markers go below
    // this object itself, so a missing section costs only the grouping.
    const auto section =
        std::ranges::find_if(markupSections, [name](const Ref<SceneObject>& each) { return each && each->GetName() == name; });
    return section == markupSections.end() ? GetSceneObject() : **section;
}

void ScenarioManager::BuildPath(const std::shared_ptr<WayPointPath>& path)
{
    // Unlike the other records, a path is listed before its marker is made, so it stays in the
    // list even if a later step throws.
    pathList.push_back(path);
    MakeMarkup(*path, path->pathID, "PathsAndCover", path->markupRot, MarkUp::Path);
    ForEach(path->waypointList, [this](const auto& waypoint) { BuildWaypoint(*waypoint); });
    using enum WayPointPath::PathType;
    // The curve is set up after the loop because BuildWaypoint may still move points onto an
    // interact. Only SplineLoop passes true.
    if (path->pathType == Spline || path->pathType == Flight || path->pathType == SplineLoop)
        path->SetupSplinePath(path->pathType == SplineLoop);
}

void ScenarioManager::BuildWaypoint(SMk_Waypoint& waypoint)
{
    // A rotation of exactly zero means that only the turn around the vertical axis was given, so
    // that one is used.
    Vector3 rotation = waypoint.markupRot == Vector3() ? Vector3{0, waypoint.markupYRot, 0} : waypoint.markupRot;
    const bool isForPlayer = waypoint.IsFlagSet(SMk_Waypoint::WPBehaviourFlags::PlayerInteract);
    // A waypoint looks for an interact only if its radius is above 0. Despite the name, radius2 is
    // compared with the plain distance, not with its square.
    if (waypoint.navigateType == SMk_Waypoint::SMk_WayPointType::Interact && waypoint.radius2 > 0)
        for (const auto& interact : interactList) {
            const Transform* place = isForPlayer ? interact->interactPointPlayer : interact->interactPoint;
            // An interact without a point for this kind of user is skipped, and so is one exactly
            // at the radius. With a radius of 2, a distance of 1.9 matches and 2.0 does not.
            if (!place || Distance(place->GetPosition(), waypoint.markUpPos) >= waypoint.radius2)
                continue;
            // The record itself is moved, so MakeMarkup below and the later curve use the place of
            // the interact. The first match in list order wins, even if another is nearer.
            waypoint.markUpPos = place->GetPosition();
            rotation = place->GetRotation().GetEuler();
            waypoint.markupYRot = rotation.y;
            waypoint.smkWaypointInteract = interact;
            break;
        }
    MarkUp& marker = MakeMarkup(waypoint, waypoint.markupID, "PathsAndCover", rotation, MarkUp::WayPoint);
    marker.markupObject = &marker.GetSceneObject();
}

/// The player sees the level from his point while nobody stands there.
void ScenarioManager::PlacePlayerCamera() const
{
    const Camera* camera = PlayerController::GetMainCamera();
    if (!camera)
        return;
    Transform* holder = camera->GetTransform().GetParent();
    // If the level hangs below the holder of the camera, moving the holder would drag the level
    // along. The camera is then only switched on.
    if (holder && !GetTransform().IsChildOf(holder) && !playerSpawners.empty()) { // The level itself stays where it is.
        holder->SetPosition(playerSpawners.front()->markUpPos);
        holder->SetRotation(Quaternion::Euler(playerSpawners.front()->markupRot));
    }
    camera->GetSceneObject().SetActive(true);
}

void ScenarioManager::MakeDressingItems()
{
    // An unknown theme gives an empty folder, which is worth a warning only if there are dressings
    // that need it.
    const std::string_view folder = RegionDressingPath(loadedScenarioData->activeDressingKey);
    if (folder.empty() && !loadedScenarioData->dressings.empty())
        Log::Warning(fmt::format("The scenario {} has dressings, but no theme \"{}\" for them.", loadedScenarioData->scenarioID,
                                 loadedScenarioData->activeDressingKey));
    for (const auto& dressing : loadedScenarioData->dressings) {
        const std::string asset = ScenarioData::GetDressingAsset(folder, *dressing);
        // One item is made for each prefab reference, so ten dressings with the same reference
        // load a single one.
        if (asset.empty() || dressingItems.contains(dressing->prefabReference))
            continue;
        const auto factory = GameAssetManager::Instance()->GetAssetFactory(asset, GameAssetManager::assetContextGameSessionAll);
        // A missing factory or a failed instance leaves the reference out of the map, and the
        // other dressings go on.
        if (IGameAssetInstance* item = factory ? factory->InstantiateDisabled() : nullptr) {
            // The partition marks the item as spawned, apart from the objects of the level.
            // ClearScenario destroys it through dressingItems.
            Zub::SceneManager::AddToPartition(item->GetRoot(), PartitionID::Spawned);
            dressingItems[dressing->prefabReference] = &item->GetRoot();
        }
    }
}

std::string_view ScenarioManager::RegionDressingPath(std::string_view dressingType)
{
    // The names are compared exactly, upper and lower case included. The views point to literals,
    // so they stay valid for the caller.
    if (dressingType == "dobo")
        return "Assets/Content/DOB_DoboEvent/Base/Environment/Prefabs";
    if (dressingType == "Alien Tech")
        return "Assets/Content/Base/Environment/Dressings/Prefabs";
    if (dressingType == "Bug Event")
        return "Assets/Content/BUG_BugEvent/Base/Environment/Prefabs";
    return {};
}

void ScenarioManager::BuildScript()
{
    // Without a receiver only the music is left out; the messages of the scenario itself are still
    // prepared.
    if (levelMessageReceiver) {
        SceneObject& receiver = levelMessageReceiver->GetSceneObject();
        receiver.SetActive(true);
        // Data that gives 0 or less still asks for one message, so the level cannot count as
        // complete before any has come.
        levelMessageReceiver->objectiveCount = std::max(loadedScenarioData->completeLevelMessageCount, 1);
        // The music is a message from the receiver to itself, put before those of the scenario.
        // The flag sets it apart from what the data contains.
        const auto music = std::make_shared<SMk_Message>();
        music->fromMarkupName = music->toMarkupName = receiver.GetName();
        music->messageParams = "ON:STARTUP->LEVEL_LEVELAUDIO:MissionStart";
        music->autoAddedMessage = true;
        music->PrepFromLoad();
        messageList.push_back(music);
    }
    ForEach(loadedScenarioData->messages, [this](const auto& message) {
        message->PrepFromLoad();
        messageList.push_back(message);
    });
}

// ---- What belongs to it

std::string ScenarioManager::GetGroupName(int group) const
{
    // The two replay groups are fixed values, so they are tested before the number is used as a
    // position in the list of names.
    if (group == Messager::Groups::ReplayOnly)
        return "ReplayOnly";
    if (group == Messager::Groups::NonReplayOnly)
        return "NonReplayOnly";
    const std::vector<std::string_view> names = StringHelper::SplitParts(loadedScenarioData->groupNames, "\r\n");
    // A number outside the list still gives something readable: 7 with only three names becomes
    // "GROUP:7".
    return group >= 0 && group < std::ssize(names) ? std::string(names[static_cast<std::size_t>(group)]) : fmt::format("GROUP:{}", group);
}

void ScenarioManager::ProcessEnableSets(bool turnOn)
{
    for (const std::string_view entry : StringHelper::SplitParts(loadedScenarioData->enableSets, ",\n")) {
        const bool isOpposite = entry.starts_with('!');
        // The bool serves as the number of characters to skip, 1 with the mark and 0 without.
        const std::string_view name = entry.substr(isOpposite);
        // The mark turns the wish around: "!Fog" is switched off when the sets are turned on, and
        // on when they are turned off.
        const bool state = turnOn != isOpposite;
        // A scene section of that name goes first; only if there is none is a single object looked
        // for. A name that fits neither is passed over.
        if (GameSessionController::ShowNamedSceneSection(name, state))
            continue;
        if (SceneObject* object = LevelObjects::Find(name))
            LevelObjects::SetActive(*object, state);
    }
}
