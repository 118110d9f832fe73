// ReplicaManager.h: brings what players do in a match to whoever tells others, and finds the figures that stand for them here.
#pragma once

#include <memory>
#include <vector>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "flow/sessions/IGameSession.h"
#include "pvp/replicas/IPVPReplica.h"
#include "pvp/replicas/IReplicator.h"
#include "pvp/replicas/ReplicaHash.h"

class ReplicaManager final : public MonoSingletonAuto<ReplicaManager>, public IGameFlow, public IGameSession
{
    REFLECTED_OBJECT(ReplicaManager)

public:
    // ---- Figures. Of those of one player the first is what others see, and his vehicle is the last

    /// Returns its index among those of that player.
    int RegisterReplica(const ReplicaKey& key, std::shared_ptr<IPVPReplica> replica);
    void ReleaseReplica(const ReplicaKey& key) { replicas.erase(key); }
    /// That figure alone. Nothing if it isn't there.
    void RemoveReplica(const IPVPReplica& replica);
    void ReleaseReplicas() { replicas.clear(); }
    /// Null if there is none.
    IPVPReplica* ReplicaInterface(const ReplicaKey& key, std::size_t index = 0) const;
    std::vector<std::shared_ptr<IPVPReplica>> ReplicaInterfaces(const ReplicaKey& key) const;
    /// Null if there is none.
    SceneObject* ReplicaGameObject(const ReplicaKey& key) const;

    // ---- Who hears of what they do

    void RegisterReplicator(std::shared_ptr<IReplicator> replicator) { replicators.push_back(std::move(replicator)); }
    void RemoveReplicator(const IReplicator& replicator);
    /// Calls an operation of all: Replicate(&IReplicator::ReplicateLook, key, look). What one throws is logged, and the others are called.
    template<class... Parameters, class... Arguments>
    void Replicate(void (IReplicator::*operation)(Parameters...), Arguments&&... arguments)
    {
        const std::vector<std::shared_ptr<IReplicator>> all = replicators; // One may leave meanwhile.
        for (const auto& replicator : all) {
            try {
                ((*replicator).*operation)(arguments...);
            } catch (const std::exception&) {
                Log::Exception("A replicator");
            }
        }
    }

    void OnCreate() override;
    Task<> OnBootStart(int bootCount) override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    Map<ReplicaKey, std::vector<std::shared_ptr<IPVPReplica>>> replicas;
    std::vector<std::shared_ptr<IReplicator>> replicators;
};
