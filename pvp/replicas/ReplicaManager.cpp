/*
 * Keeps two tables, the figures of each player and the replicators. Match events that arrive
 * through MatchServices go through Replicate to every registered replicator, while lookups by key
 * find a figure, its brain or its scene object. Both tables are emptied at boot and when a
 * session's release begins, so figures and replicators must be registered anew after that.
 */
#include "pvp/replicas/ReplicaManager.h"

#include "ai/brain/AIBrain.h"
#include "missions/MatchServices.h"

namespace
{

const ServiceRegistration<ReplicaManager> service;
const HookFiller<ReplicaManager> answer(MatchServices::replicaBrain, [](const ReplicaManager& self, const ReplicaKey& player) {
    const IPVPReplica* replica = self.ReplicaInterface(player);
    return replica ? replica->Brain() : nullptr;
});

} // namespace

void ReplicaManager::OnCreate()
{
    // The owner's bindings go to all replicators before the render state does.
    MatchServices::replicaRenderStateChanged->Add(Bind(this, [](ReplicaManager& self, AIBrain& owner, bool localState, bool remoteState) {
        const ReplicaKey key = owner.replicaKey;
        self.Replicate(&IReplicator::ReplicateOwnerBindings, key, owner);
        self.Replicate(&IReplicator::ReplicateRenderState, key, localState, remoteState);
    }));
    MatchServices::replicaWeaponSwitched->Add(Bind(this, [](ReplicaManager& self, const ReplicaKey& player, int weaponIndex) {
        self.Replicate(&IReplicator::ReplicateWeaponSwitch, player, weaponIndex);
    }));
}

int ReplicaManager::RegisterReplica(const ReplicaKey& key, std::shared_ptr<IPVPReplica> replica)
{
    auto& ofPlayer = replicas[key];
    const auto isVehicle = [](const auto& each) { return each->IsVehicle(); };
    // A vehicle goes to the end, anything else before the first vehicle. With two figures and a
    // vehicle, a third figure gets index 2 and the vehicle moves from 2 to 3, so an index returned
    // earlier may no longer fit.
    const auto place = isVehicle(replica) ? ofPlayer.end() : std::ranges::find_if(ofPlayer, isVehicle);
    return static_cast<int>(ofPlayer.insert(place, std::move(replica)) - ofPlayer.begin());
}

void ReplicaManager::RemoveReplica(const IPVPReplica& replica)
{
    for (auto& [key, ofPlayer] : replicas)
        if (std::erase_if(ofPlayer, [&](const auto& each) { return each.get() == &replica; }) > 0 && ofPlayer.empty()) {
            // The key is copied because the reference points into the entry being erased, and the
            // return keeps the loop from stepping on from it.
            replicas.erase(ReplicaKey(key));
            return;
        }
}

IPVPReplica* ReplicaManager::ReplicaInterface(const ReplicaKey& key, std::size_t index) const
{
    const auto* ofPlayer = replicas.TryGet(key);
    return ofPlayer && index < ofPlayer->size() ? (*ofPlayer)[index].get() : nullptr;
}

std::vector<std::shared_ptr<IPVPReplica>> ReplicaManager::ReplicaInterfaces(const ReplicaKey& key) const
{
    const auto* ofPlayer = replicas.TryGet(key);
    return ofPlayer ? *ofPlayer : std::vector<std::shared_ptr<IPVPReplica>>();
}

SceneObject* ReplicaManager::ReplicaGameObject(const ReplicaKey& key) const
{
    const IPVPReplica* replica = ReplicaInterface(key);
    AIBrain* brain = replica ? replica->Brain() : nullptr;
    return brain ? &brain->GetSceneObject() : nullptr;
}

void ReplicaManager::RemoveReplicator(const IReplicator& replicator)
{
    if (const auto found = std::ranges::find(replicators, &replicator, &std::shared_ptr<IReplicator>::get); found != replicators.end())
        replicators.erase(found);
}

Task<> ReplicaManager::OnBootStart(int /*bootCount*/)
{
    replicas.clear();
    replicators.clear();
    co_return;
}

void ReplicaManager::OnSessionReleaseBegin(GameSession& /*session*/)
{
    replicas.clear();
    replicators.clear();
}

#include "pvp/replicas/ReplicaManager.described.h"
