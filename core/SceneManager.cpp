/*
 * Groups scene objects under one parent per PartitionID, so that they can be found by name or
 * destroyed group by group. WhenCreated builds the parents below a common root and fills the table
 * that GetPartition reads for the other functions. A separate list keeps the names of registered
 * scenes. The static functions go through Instance(), and without a manager they change nothing
 * and return null or false.
 */
#include "core/SceneManager.h"

#include "core/Helper.h"
#include "engine/Scene.h"

namespace Zub
{

namespace
{

// These partitions are skipped by FlushPartition, and so by FlushPartitions too.
bool Persists(PartitionID id)
{
    return id == PartitionID::SceneGroups || id == PartitionID::Persistent || id == PartitionID::CraftWeapons;
}

} // namespace

void SceneManager::WhenCreated()
{
    SceneObject& root = SceneObject::Create("[Partitions]");
    Scene::KeepThroughLoads(root);
    for (const reflect::Enumerator& id : reflect::TypeOf<PartitionID>()->enumerators) {
        SceneObject& partition = SceneObject::Create(fmt::format("[{}] Partition : {}", id.value, id.name), &root.GetTransform());
        // GetPartition uses the enumerator's value as an index into this list, so the values must
        // run 0, 1, 2 and so on in the order of the enumerators.
        partitions.push_back({&partition, Persists(static_cast<PartitionID>(id.value))});
    }
}

void SceneManager::AddToPartition(SceneObject& object, PartitionID id)
{
    if (const SceneObject* partition = GetPartition(id))
        object.GetTransform().SetParent(&partition->GetTransform());
}

SceneObject* SceneManager::GetPartition(PartitionID id)
{
    const SceneManager* manager = Instance();
    return manager ? manager->partitions.at(static_cast<std::size_t>(id)).root.Get() : nullptr;
}

SceneObject* SceneManager::FindInPartition(PartitionID id, std::string_view name)
{
    SceneObject* found = nullptr;
    if (const SceneObject* partition = GetPartition(id))
        partition->VisitSubtree([&](SceneObject& object) {
            // The visit goes on after a match, so the check of found keeps the first one.
            if (!found && object.GetName() == name)
                found = &object;
        });
    return found;
}

SceneObject* SceneManager::FindInPartitions(std::string_view name)
{
    // If several partitions hold the name, the earliest enumerator wins.
    for (const reflect::Enumerator& id : reflect::TypeOf<PartitionID>()->enumerators)
        if (SceneObject* found = FindInPartition(static_cast<PartitionID>(id.value), name))
            return found;
    return nullptr;
}

void SceneManager::FlushPartition(PartitionID id)
{
    const SceneObject* partition = GetPartition(id);
    // GetPartition must come first: a result other than null shows that the manager exists and the
    // index is in range.
    if (!partition || Instance()->partitions[static_cast<std::size_t>(id)].persists)
        return;
    Helper::DestroyAllChildren(*partition);
}

void SceneManager::FlushPartitions()
{
    for (const reflect::Enumerator& id : reflect::TypeOf<PartitionID>()->enumerators)
        FlushPartition(static_cast<PartitionID>(id.value));
}

void SceneManager::RegisterScene(std::string scene)
{
    if (SceneManager* manager = Instance())
        manager->registeredScenes.push_back(std::move(scene));
}

void SceneManager::DeRegisterScene(std::string_view scene)
{
    if (SceneManager* manager = Instance()) {
        // Removes one entry only, so a scene registered twice still counts as registered until a
        // second call.
        const auto found = std::ranges::find(manager->registeredScenes, scene);
        if (found != manager->registeredScenes.end())
            manager->registeredScenes.erase(found);
    }
}

bool SceneManager::SceneRegistered(std::string_view scene)
{
    const SceneManager* manager = Instance();
    return manager && std::ranges::find(manager->registeredScenes, scene) != manager->registeredScenes.end();
}

} // namespace Zub

#include "core/SceneManager.described.h"
