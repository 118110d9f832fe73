// SceneManager.h: objects made while playing are kept below one root for each kind, so that a kind can be found, hidden or emptied.
#pragma once

#include "core/Singletons.h"

enum class PartitionID { WarmUpPool, SceneGroups, Persistent, CraftWeapons, VFX, Skins, Spawned, DynamicHUD };

namespace Zub
{

/// Loads no scene, which is done by engine/Scene.h. The roots survive that.
class SceneManager : public MonoSingletonAuto<SceneManager>
{
    REFLECTED_OBJECT(SceneManager)

public:
    /// The object keeps its place in the world. Nothing happens while the program quits.
    static void AddToPartition(SceneObject& object, PartitionID id);
    /// Null while the program quits.
    static SceneObject* GetPartition(PartitionID id);
    /// The first object of that name, inactive ones included, or null.
    static SceneObject* FindInPartition(PartitionID id, std::string_view name);
    static SceneObject* FindInPartitions(std::string_view name);
    /// Destroys what is in the partition, unless it belongs to those that last as long as the program.
    static void FlushPartition(PartitionID id);
    static void FlushPartitions();

    static void RegisterScene(std::string scene);
    static void DeRegisterScene(std::string_view scene);
    static bool SceneRegistered(std::string_view scene);

    void WhenCreated() override;

private:
    struct Partition {
        Ref<SceneObject> root;
        bool persists;
    };

    std::vector<Partition> partitions; ///< by PartitionID
    std::vector<std::string> registeredScenes;
};

} // namespace Zub
