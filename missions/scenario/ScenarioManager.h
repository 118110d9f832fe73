// ScenarioManager.h: what happens in the level that is being played, and where everything in it is.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "flow/sessions/IGameSession.h"
#include "flow/sessions/MissionOrder.h"

class MarkUp;
class MessagerAction_Level;
class NavigationGraph;
class SMk_Base;
class SMk_Cover;
class SMk_Dressing;
class SMk_Empty;
class SMk_Interact;
class SMk_Message;
class SMk_Player;
class SMk_Spawn;
class SMk_SpawnController;
class SMk_Waypoint;
class TimelineController;
class WayPointPath;
struct ReplicaKey;
struct ScenarioData;
struct ScenarioUIData;
struct SquadCardDefinition;

/// Stands in a level, below another object: a level that doesn't show has its scenario built, too. Its parent also has the receiver of the
/// level's messages below it.
class ScenarioManager final : public MonoSingleton<ScenarioManager>, public IGameSession, public IGameFlow
{
    REFLECTED_OBJECT(ScenarioManager)

public:
    static constexpr int frameOrder = MissionOrder::scenario;

    ScenarioManager();

    // ---- Set in the level's scene

    Ref<SceneObject> markupPrefab;                ///< the template of a marker, with a MarkUp. Without it nothing is built
    std::vector<Ref<SceneObject>> markupSections; ///< "Miscellaneous", "PathsAndCover", "Dressing", "Player" and "Spawners": markers of
                                                  ///< these kinds stand below them

    // ---- Building it

    /// In place of what was there. The navigation may be null. Nobody appears before the session starts.
    void LoadScenario(std::shared_ptr<ScenarioData> data, std::shared_ptr<const NavigationGraph> navigation, int playsSinceBoot);
    /// Nothing is left of it.
    void ClearScenario();
    /// What was last built; empty after it was cleared.
    const std::shared_ptr<ScenarioData>& GetLoadedScenarioData() const { return loadedScenarioData; }
    /// The names of its groups of messages, by their numbers.
    std::string GetGroupName(int group) const;
    /// Shows what its author has switched on at the beginning, or hides it again.
    void ProcessEnableSets(bool turnOn);

    // ---- Markers and their records. What isn't there is null or an empty list.
    // With a wildcard, a part of the name will do if nothing has the whole name.

    std::shared_ptr<SMk_Spawn> FindSpawn(const MarkUp* marker);
    /// With fallback, the first one if there is none of that id.
    std::shared_ptr<SMk_Spawn> FindSpawnByMarkupID(std::string_view id, bool fallback = false);
    std::shared_ptr<SMk_Player> FindPlayerSpawn(const MarkUp* marker);
    std::shared_ptr<SMk_Player> FindPlayerSpawn(const ReplicaKey& key);
    std::shared_ptr<SMk_Player> FindPlayerSpawnByMarkupID(std::string_view id);
    std::shared_ptr<SMk_Player> FindPlayerSpawnByMarkupPointID(int id);
    /// The only one, or else the first of team 0.
    std::shared_ptr<SMk_Player> FirstPlayerSpawn();
    /// The one that is nearest to another one of his.
    std::shared_ptr<SMk_Player> FindClosestPlayerSpawn(const ReplicaKey& key, int sourcePointID);
    std::shared_ptr<SMk_Spawn> GetSpawnFromGameObject(const SceneObject& object);
    std::shared_ptr<SMk_SpawnController> GetSpawnControllerByName(std::string_view name);
    std::shared_ptr<SMk_Cover> FindCover(const MarkUp* marker);
    std::shared_ptr<SMk_Cover> GetCoverByName(std::string_view name);
    std::shared_ptr<SMk_Dressing> FindDressing(const MarkUp* marker);
    std::shared_ptr<SMk_Dressing> GetDressingByName(std::string_view name);
    std::shared_ptr<SMk_Interact> GetInteractByName(std::string_view name);
    std::shared_ptr<SMk_Empty> GetEmptyByName(std::string_view name);
    std::shared_ptr<WayPointPath> GetPathByName(std::string_view name, bool wildcardFallback);
    std::vector<std::shared_ptr<WayPointPath>> GetPathsByWildcard(std::string_view part);
    std::shared_ptr<WayPointPath> FindNearestWaypointPath(Vector3 position);
    std::shared_ptr<SMk_Waypoint> FindWayPoint(const MarkUp* marker);
    std::shared_ptr<WayPointPath> FindPathContainingWayPoint(const MarkUp* marker);
    /// Of covers. With a wildcard, only those whose names have that length, if it's above 0.
    std::vector<MarkUp*> GetMarkupByName(std::string_view coverName, bool wildcardFallback, int length);
    std::vector<MarkUp*> GetEmptyMarkupsByName(std::string_view name, bool wildcardFallback);
    std::vector<std::string> GetEmptyNamesContaining(std::string_view part) const;
    /// Those of players come last.
    std::vector<std::string> GetSpawnNamesContaining(std::string_view part) const;
    /// Where the player begins.
    Vector3 PlayerCameraPos();
    /// The object with the films of this play, or null.
    SceneObject* GetActiveCutscene();

    TRANSIENT std::vector<std::shared_ptr<SMk_Player>> playerSpawners;
    TRANSIENT std::vector<std::shared_ptr<SMk_Spawn>> spawnList; ///< without those of players
    TRANSIENT std::vector<std::shared_ptr<SMk_SpawnController>> spawnControllerList;
    TRANSIENT std::vector<std::shared_ptr<SMk_Cover>> coverList;
    TRANSIENT std::vector<std::shared_ptr<WayPointPath>> pathList;
    TRANSIENT std::vector<std::shared_ptr<SMk_Interact>> interactList;
    TRANSIENT std::vector<std::shared_ptr<SMk_Dressing>> dressingList;
    TRANSIENT std::vector<std::shared_ptr<SMk_Empty>> emptyMarkupList;
    TRANSIENT std::vector<std::shared_ptr<SMk_Message>> messageList;

    // ---- Figures come and go by name

    /// So many of his figures come, or all for -1. The player that cutscenes know is the one who is registered.
    std::vector<SceneObject*> ForcePlayerSpawn(int pointID, bool isRegistered, int count);
    void ReleasePlayerSpawn(int pointID);
    void SpawnManaged(std::string_view id);
    void ReleaseSpawn(std::string_view id);

    /// What dresses the level, by name: inactive objects, of which each SMk_Dressing shows a copy.
    TRANSIENT Map<std::string, Ref<SceneObject>> dressingItems;

    /// The folder of the assets that dress a level in that theme. Empty if there is none.
    static std::string_view RegionDressingPath(std::string_view dressingType);

    // ---- Its script

    void SendLevelMessage(std::string_view message, SceneObject* source);
    void FireOffMessageFromTimeline(TimelineController& timeline, std::string_view message);
    /// The last shot completes one, however many tell it. False if the level has no script that counts them, so that this was the only one.
    bool ObjectiveComplete();

    // ---- While it's played

    /// How long the player may remain unnoticed, in seconds.
    float GetAlertTimer();
    /// The player has moved on: removes figures far behind him.
    void UpdateAutoRemoveSpawns(Vector3 position, Vector3 facing);

    TRANSIENT bool isScenarioReplay = false;
    TRANSIENT bool prioritiseSuccessEvaluation = false;                   ///< who has won and lost at the same moment has won
    TRANSIENT std::shared_ptr<const SquadCardDefinition> partnerSquadDef; ///< the player's partner, or null

    // Brains take turns in looking for a free line of fire: in each frame those of one slot, and only until one has found it.
    static constexpr int rcSpreadIndexMax = 5;
    TRANSIENT int rcSpreadIndex = 0;
    TRANSIENT bool doneRayCastFireCheckThisFrame = false;

    void EachFrame() override;
    void EachFrameLate() override;
    void OnSessionStart(GameSession& session) override;
    void OnMissionEnd(SessionMission& mission) override;
    void OnSessionReleaseBegin(GameSession& session) override;
    void OnSessionReleaseEnd(GameSession& session) override;
    void OnRoundStart(int round) override;
    void OnScheduleRestart(const RestartReason& reason) override;

private:
    void Build();
    void BuildPath(const std::shared_ptr<WayPointPath>& path);
    void BuildWaypoint(SMk_Waypoint& waypoint);
    void PlacePlayerCamera() const;
    void BuildScript();
    void MakeDressingItems();
    /// Where the record says, by its name and of that type of MarkUp.
    MarkUp& MakeMarkup(SMk_Base& record, const std::string& name, std::string_view section, Vector3 rotation, int type = 0) const;
    const SceneObject& GetSection(std::string_view name) const;
    void StartScenario();
    void AwakeCutsceneContainer(bool wakeUp);
    void DisableCutsceneContainer();

    std::shared_ptr<ScenarioData> loadedScenarioData; ///< never null
    std::shared_ptr<const NavigationGraph> ground;
    Map<std::string, std::shared_ptr<SMk_Spawn>> spawnDictionary; ///< the first of each id
    Ref<SceneObject> cutsceneGameObject;
    Ref<MessagerAction_Level> levelMessageReceiver;
    bool processStartUpMessages = false; ///< is due in the next frame
    bool doSMKUpdates = false;           ///< spawn points live
};
