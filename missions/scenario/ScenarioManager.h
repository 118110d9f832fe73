// ScenarioManager.h: what happens in the level that is being played, and where everything in it is.
#pragma once

#include "core/Singletons.h"
#include "engine/Map.h"
#include "flow/sessions/MissionOrder.h"

class MarkUp;
class MissionCriteriaUpdate;
class SMk_Cover;
class SMk_Empty;
class SMk_Interact;
class SMk_Player;
class SMk_Spawn;
class TimelineController;
class WayPointPath;
struct ReplicaKey;
struct SquadCardDefinition;

/// Stands in a level.
class ScenarioManager final : public MonoSingleton<ScenarioManager>
{
    REFLECTED_OBJECT(ScenarioManager)

public:
    static constexpr int frameOrder = MissionOrder::scenario;

    // ---- Markers and their records. What isn't there is null or an empty list.
    // With a wildcard, a part of the name will do if nothing has the whole name.

    std::shared_ptr<SMk_Spawn> FindSpawn(const MarkUp* marker);
    /// With fallback, the first one if there is none of that id.
    std::shared_ptr<SMk_Spawn> FindSpawnByMarkupID(std::string_view id, bool fallback = false);
    std::shared_ptr<SMk_Player> FindPlayerSpawn(const MarkUp* marker);
    std::shared_ptr<SMk_Player> FindPlayerSpawn(const ReplicaKey& key);
    std::shared_ptr<SMk_Cover> FindCover(const MarkUp* marker);
    std::shared_ptr<SMk_Interact> GetInteractByName(std::string_view name);
    std::shared_ptr<SMk_Empty> GetEmptyByName(std::string_view name);
    std::shared_ptr<WayPointPath> GetPathByName(std::string_view name, bool wildcardFallback);
    std::shared_ptr<WayPointPath> FindNearestWaypointPath(Vector3 position);
    /// Of covers. With a wildcard, only those whose names have that length, if it's above 0.
    std::vector<MarkUp*> GetMarkupByName(std::string_view coverName, bool wildcardFallback, int length);
    std::vector<MarkUp*> GetEmptyMarkupsByName(std::string_view name, bool wildcardFallback);
    /// Where the player begins.
    Vector3 PlayerCameraPos();

    TRANSIENT std::vector<std::shared_ptr<SMk_Spawn>> spawnList; ///< without those of players
    TRANSIENT std::vector<std::shared_ptr<SMk_Cover>> coverList;
    TRANSIENT std::vector<std::shared_ptr<WayPointPath>> pathList;

    /// What dresses the level, by name: inactive objects, of which each SMk_Dressing shows a copy.
    TRANSIENT Map<std::string, Ref<SceneObject>> dressingItems;

    /// The folder of the assets that dress a level in that theme. Empty if there is none.
    static std::string_view RegionDressingPath(std::string_view dressingType);

    // ---- Its script

    /// The object with the films of this play, or null.
    SceneObject* GetActiveCutscene();
    void SendLevelMessage(std::string_view message, SceneObject* source);
    void FireOffMessageFromTimeline(TimelineController& timeline, std::string_view message);
    /// The last shot completes one. False if the level has no script that counts them, so that this was the only one.
    bool ObjectiveComplete();

    // ---- While it's played

    /// Keeps what the last shot is going to do, in case it goes astray.
    void SetCriteriaFailsafe(const MissionCriteriaUpdate& update);
    /// Does it, once. Whether that killed anybody.
    bool ApplyCriteriaFailsafe();
    /// Only lets the mission count it, once, before the shot has hit.
    void UseFailsafeToUpdateCriteria();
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

private:
    TRANSIENT std::shared_ptr<MissionCriteriaUpdate> lastShot; ///< until it is done
};
