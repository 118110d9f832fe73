// SMk_Spawn.h: where figures come into a level.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "flow/sessions/ReplicaKey.h"
#include "levelscript/markers/SMk_Base.h"

class AIAction_SetBrainProperties;
class AIBrain;
class EnemyCard;
class SceneObject;
class SMk_SpawnController;
class TimelineController;
class Transform;
struct SquadCardDefinition;

/// Of enemies, civilians and the player's partner.
class SMk_Spawn : public SMk_Base
{
    REFLECTED_OBJECT(SMk_Spawn)

public:
    enum class SMk_SpawnType : std::int32_t { Single = 0, Continual = 1, Count = 2 };
    enum class SMk_MoveType : std::int32_t { Path = 0, Static = 1, ToTarget = 2, ParentTo = 3 };

    /// A weapon that its figures need, and the asset that has it.
    struct WeaponIDKey {
        std::string weaponID;
        std::string ownerID; ///< the player's id, or "scenario"
        std::string assetKey;
    };

    // ---- Figures come

    /// As the level starts.
    void CreateSpawnNode();
    /// The controller may be null, and the enemy's id empty for the point's own. False if nobody came.
    bool Spawn(std::shared_ptr<SMk_SpawnController> controller, std::string_view overrideEnemyID);
    /// In so many seconds. False if somebody is to come already.
    bool SpawnDelayed(float delay, std::shared_ptr<SMk_SpawnController> controller);
    /// Who is to come doesn't.
    void CancelDelayed() { spawnDelay = 0; }
    /// Once in each frame.
    void SMk_Update();

    // ---- Who is there

    /// The last one who came, or null.
    AIBrain* GetBrain() const;
    /// The last one who came and still lives. Null, too, once they were removed.
    AIBrain* GetFirstSpawnedBrain() const;
    AIBrain* GetLastSpawnedBrain() const;
    /// False if nobody came.
    bool IsDead();
    int NumberActiveBrains();
    /// Who are to come: one at most.
    int NumberPendingSpawns() const { return spawnDelay > 0 ? 1 : 0; }
    /// The player's partner comes here.
    bool IsBuddy() const;

    /// The last one who came, or those of a player point. Empty if they are gone.
    virtual std::vector<SceneObject*> GetFigures() const;
    /// Attaches them to the object of that name, which it prefers in the active cutscene if asked to. False if there is none,
    /// or only an inactive one that isn't allowed. With reset they move there.
    bool ParentTo(std::string_view parentName, bool reset, bool allowAttachToInactive, bool reparentToActiveCutscene);
    /// They go there, or stay where they are without reset, and those who come later stay at the object.
    void ParentTo(Transform& parent, SceneObject& parentObject, bool reset = true);
    /// False if nobody is there.
    bool MoveTo(const Transform& target);
    /// Of the prop at the marker.
    void ActivateSpawnNodeProp(std::string_view rangeToPlay);

    // ---- What its figures need

    /// Of those in its deck, in their order.
    std::vector<std::string> GetEnemyIDs();
    /// How the only one in its deck behaves, by the name of a preset. Empty if there are several.
    std::string GetCardTypeAudioString();
    std::vector<std::string> GetEnemyWeaponList();
    std::vector<std::string> GetEnemyEquipmentList();
    std::vector<std::string> GetAIOverrideWeaponList();
    std::vector<std::string> GetAIOverrideBulletSkinList();
    virtual std::vector<WeaponIDKey> GetWeaponIDKeys();
    /// What the text of its figures says of them. Null if it says nothing.
    std::shared_ptr<AIAction_SetBrainProperties> GetSpawnPointBrainProperties() const;
    /// Fills reachableCover. Nothing without a navigation graph.
    void PrecalcReachableCover();

    /// Lets its figures also behave as the text says, such as "brain:audio=guard".
    void AddBehaviour(std::string_view text);
    /// Lets its figures also behave as its deck says.
    void ApplyDeckAISupplements();

    // ---- Figures go

    /// In the next update.
    void RemoveSpawnedBrains();
    /// All of them at once, with the prop.
    void DestroySpawnNode();
    /// Tells the controller.
    void HandleDeath();
    void NotifySpawnNodeOfDeath(AIBrain& brain);
    void HandleTriggeredRemoval();
    /// With autoRespawn another one comes at once.
    void BrainRemoved(AIBrain& brain, bool autoRespawn);

    void PrepFromLoad() override;
    void PostScenarioSetup() override;

    // ---- What is stored

    // How the mission's criteria and scores know its figures.
    std::string instanceID;
    std::string classID;     ///< such as "enemy"; a "friendly" one is no enemy
    std::string screenName;  ///< the key of a text
    std::string tagOverride; ///< a TagType by name, or empty
    SMk_SpawnType spawnType = SMk_SpawnType::Single;
    SMk_MoveType moveType = SMk_MoveType::Path;
    std::string pathID;  ///< the path to follow; with ParentTo the object to attach to
    std::string coverID; ///< what the names of its covers have in common
    std::string CardID;
    std::string brainAIOverride;
    std::string spawnDeckID;
    std::string spawnCardID; ///< in the deck
    std::string aiPreset;    ///< replaces the behaviour of the enemy's definition
    std::string aiOverride;  ///< a text of behaviours; its lines are joined by "#" in the file
    std::string aiOverridePrefix;
    std::string spawnAnnotation;
    std::string eqp;     ///< more equipment, by its id
    std::string envprop; ///< a prop at the marker, by its id
    bool autoSpawn = true;
    bool isPlayer = false;
    bool isFriendly = false;
    std::string hiddenTargetID; ///< comes only if the live event has it
    bool autoRemove = false;    ///< its figures may vanish while the player is far away and looks elsewhere
    std::string parentNodeName; ///< what a player is attached to
    int spawnCount = -1;        ///< how many may come; below 0 for no end

    // ---- While the level is played

    TRANSIENT bool enabled = true;                                  ///< who is spawned by name only is off until then
    TRANSIENT ReplicaKey replicaKey;                                ///< whom its figure stands for in a match
    TRANSIENT std::string variantKey;                               ///< of the enemies' assets
    TRANSIENT std::shared_ptr<const SquadCardDefinition> buddyID;   ///< the partner's card, or null
    TRANSIENT std::shared_ptr<SMk_SpawnController> spawnController; ///< that ordered the last one, or null
    TRANSIENT std::vector<Ref<MarkUp>> reachableCover;              ///< the nearest first
    TRANSIENT Ref<SceneObject> parentGO;                            ///< to which its figures are attached, or null

protected:
    /// Null if nobody came. The new one is GetBrain, and the marker's object.
    AIBrain* DoSpawn(std::string_view enemyID);
    /// All that are still there, also the dead.
    std::vector<SceneObject*> GetAllFigures() const;

private:
    const std::vector<std::shared_ptr<const EnemyCard>>& ResolvedEnemyCards();
    /// Gives it its brain and its place.
    void SetUp(SceneObject& figure, std::string_view behaviour);
    std::string GetBehaviour(std::string_view enemyID) const;
    /// What is said of its figures as a whole, once for each choice that they have.
    std::vector<std::shared_ptr<AIAction_SetBrainProperties>> GetSpawnPointBrainPropertiesList() const;
    void PlaceProp();
    /// Still its own: pools lend figures to others, too.
    bool HasMade(const AIBrain* brain) const;

    std::vector<std::shared_ptr<const EnemyCard>> resolvedEnemyCards;
    bool hasResolvedEnemyCards = false;
    int spawned = 0;       ///< so many have come
    int reSpawnDelay = -1; ///< in updates
    float spawnDelay = 0;  ///< in seconds
    bool removesBrains = false;
    std::vector<Ref<AIBrain>> spawnedBrains; ///< who live
    std::vector<Ref<AIBrain>> allBrains;     ///< and who lie there
    mutable Ref<AIBrain> cachedBrain;
    Ref<SceneObject> envpropObj;
    Ref<TimelineController> envpropTimeline;
};

/// Of players: of several figures at once if the player has partners with him.
class SMk_Player final : public SMk_Spawn
{
    REFLECTED_OBJECT(SMk_Player)

public:
    /// -1 for all. Returns those that came; nobody comes if there aren't so many. The player that cutscenes know is the one who is
    /// registered.
    std::vector<SceneObject*> CreateSpawnNode(int maxSpawns, bool isRegistered);
    std::vector<SceneObject*> GetFigures() const override { return GetAllFigures(); }
    /// His weapon for the mission, and his gadgets.
    std::vector<WeaponIDKey> GetWeaponIDKeys() override;

    /// Tells who comes here from now on. The client's text is for the names of the figures. Without a behaviour the point keeps its own.
    void Bind(std::vector<std::string> figures, const ReplicaKey& player, std::string_view clientInfo = {},
              std::optional<std::string> behaviour = {});
    /// Tells who comes here for a while, such as a decoy. Only the last one can be taken back.
    void PushBinding(std::vector<std::string> figures, const ReplicaKey& player, std::string_view clientInfo,
                     std::optional<std::string> behaviour);
    void PopBinding();

    int markupPointID = 0;
    int teamID = 0;
    std::string editorCameraID; ///< the camera that its place was taken from

    TRANSIENT std::vector<std::string> enemyIDs; ///< the figures that come, all at once

private:
    struct Binding {
        std::vector<std::string> enemyIDs;
        ReplicaKey player;
        std::string debugTag;
        std::string aiOverride;
    };

    WeaponIDKey GetStandardWeapon();

    std::string debugTag;
    std::optional<Binding> previousBinding;
};

/// Keeps so many figures alive at its spawn points.
class SMk_SpawnController final : public SMk_Base
{
    REFLECTED_OBJECT(SMk_SpawnController)

public:
    /// Once in each frame, before the spawn points.
    void SMk_Update();
    /// One more, if there aren't enough. False if nobody is to come.
    bool Spawn();
    /// For as long as the level is played. It has expired once all who came are gone.
    void DeactivateSpawns();
    /// It counts anew, but an end remains one.
    void Init();

    // ---- Told by its spawn points

    void SpawnCompleted();
    void RegisterDeath();
    void RegisterRemoval();

    void PrepFromLoad() override;

    std::vector<std::string> spawnNodeNames;
    std::vector<float> spawnDelays;     ///< of each, in seconds; below 0 it is left out
    float respawnDelay = 0;             ///< in seconds
    bool autoRespawn = true;            ///< only kept: levels may have it off and mean nothing by it
    int targetSpawnCount = 1;           ///< figures at a time
    int totalSpawns = -1;               ///< in all; no end for 0 or less
    std::string randomPositionWildcard; ///< what the names of other places have in common where they may come; or empty
    bool countRemovals = false;         ///< who is removed counts as dead
    std::string spawnContainer;

    TRANSIENT Event<void()> onSpawn; ///< after each

private:
    /// Draws places of a list in a random order, each once before the next round. None comes twice in a row.
    class Lot
    {
    public:
        void Reset(std::size_t count);
        std::size_t Draw();

    private:
        void Mix();

        std::vector<std::size_t> order;
        std::size_t next = 0;
    };
    struct Node {
        std::weak_ptr<SMk_Spawn> spawn;
        float delay;
    };

    int CountActiveSpawns() const;
    void Send(std::string_view message) const;

    std::vector<Node> spawnNodes;
    Lot spawnLot;
    std::vector<Ref<MarkUp>> positionNodes;
    Lot positionLot;
    int activeSpawns = 0; ///< with those who are to come
    int deathCount = 0;
    int totalSpawnCount = 0; ///< ordered so far
    float respawnTimer = 0;  ///< in seconds, since it last tried
    bool isDeactivated = false;
    bool expired = false;
};
