// A vehicle that both games of a match have: that of the lobby's owner tells how far it has come.
#include "ai/brain/AIBrain.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/SplineFollower.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/ReplicaManager.h"

namespace
{

/// It is known by the key of the point where it has come into the level. Outside of matches it does nothing.
class AIAction_VehiclePVP final : public AIAction, public IPVPReplica
{
    REFLECTED_OBJECT(AIAction_VehiclePVP)

public:
    void BrainUpdate() override
    {
        // Stays null once a follower is known, so later updates return below and the events are
        // registered just once.
        const PVPMatch* match = follower ? nullptr : PVPManager::Instance()->SessionMatch().get();
        const auto spawner = OwnerBrain().MarkUpSpawner();
        // A follower can only be found here with both a match and a spawner, so past the next test
        // the spawner can be read for its key.
        follower = match && spawner ? OwnerBrain().GetSceneObject().GetComponentInChildren<SplineFollower>(true) : follower.Get();
        if (!match || !follower)
            return;
        key = spawner->replicaKey;
        // The owner of the lobby only sends and needs no replica. The other side registers under
        // the key, so that the steps sent reach OnDeserializeSplineFollow.
        if (match->LobbyOwner()) {
            follower->RegisterPreUpdateEvent(Bind<&AIAction_VehiclePVP::OnSplineFollowerParameterPreUpdate>(this));
            return;
        }
        follower->RegisterPostUpdateEvent(Bind<&AIAction_VehiclePVP::OnSplineFollowerParameterPostUpdate>(this));
        ReplicaManager::Instance()->RegisterReplica(key, std::static_pointer_cast<AIAction_VehiclePVP>(shared_from_this()));
    }
    void OnRemove() override { Leave(); }
    void OnPoolObjectDestroy() override { Leave(); }

    void OnDeserializeSplineFollow(int sequence, const SplineFollowData& step) override
    {
        // Replaces the step before, used or not. Whether it is new is decided later, when the
        // follower asks.
        latest = {.seqID = sequence, .id = step.id, .lookAheadDist = step.a, .distanceTravelled = step.b};
    }
    // Fires nothing itself, yet reports the shot as done.
    bool TakeKillShot(Vector3 /*source*/, Vector3 /*target*/, AIBrain* /*targetBrain*/) override { return true; }
    AIBrain* Brain() const override { return HasBrain() ? &OwnerBrain() : nullptr; }
    bool IsVehicle() const override { return true; }
    bool IsDead() const override { return false; }

private:
    // Both callbacks are emptied, whichever was set, because they are bound to this object and
    // must not be called after it has gone. A second call finds no follower and skips that part.
    // The manager may be gone by now, hence the test for null.
    void Leave()
    {
        if (follower) {
            follower->RegisterPreUpdateEvent({});
            follower->RegisterPostUpdateEvent({});
        }
        follower = nullptr;
        if (ReplicaManager* manager = ReplicaManager::NullableInstance())
            manager->RemoveReplica(*this);
    }
    void OnSplineFollowerParameterPreUpdate(int id, float lookAheadDist, float distance, float rest)
    {
        ReplicaManager::Instance()->Replicate(&IReplicator::ReplicateSplineFollow, key,
                                              SplineFollowData{.id = id, .a = lookAheadDist, .b = distance, .c = rest});
    }
    // Gives the follower a step only if it is newer than what it has processed: with 7 as the
    // latest, 6 gets it, while 7 or 8 gets nothing. So no step is handled twice.
    std::optional<SplineFollower::replicaData> OnSplineFollowerParameterPostUpdate(int processedSeq)
    {
        return latest && latest->seqID > processedSeq ? latest : std::nullopt;
    }

    TRANSIENT Ref<SplineFollower> follower; ///< null until it is found
    TRANSIENT ReplicaKey key;
    // Empty until the first step is heard, and the follower then gets nothing.
    TRANSIENT std::optional<SplineFollower::replicaData> latest;
};
DESCRIBE(AIAction_VehiclePVP, AIAction){.fields = {
                                            TRANSIENT_FIELD(follower, .isPublic = false),
                                            TRANSIENT_FIELD(key, .isPublic = false),
                                            TRANSIENT_FIELD(latest, .isPublic = false),
                                        }};

const AIActionRegistration<AIAction_VehiclePVP> vehicle("pathvehicle_pvp");

} // namespace
