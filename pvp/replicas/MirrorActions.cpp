// A mirror of the player outside of matches: a second figure that does what he does.
#include "ai/brain/AIBrain.h"
#include "pvp/replicas/AIAction_PVPReplica.h"
#include "pvp/replicas/AIAction_PlayerLocal.h"
#include "pvp/replicas/ReplicaManager.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerWeaponFire.h"

namespace
{

/// Of both figures. No bot has such a number, and enemies belong to nobody.
const ReplicaKey mirrorKey{.profileID = {}, .botID = 1'000'000};

// The half that tells: where the player aims, stands and turns goes out on each update, and
// AIAction_PVEReplica hears of it through ReplicaManager.
class AIAction_Player_PVELocal final : public AIAction_PlayerLocal
{
    REFLECTED_OBJECT(AIAction_Player_PVELocal)

public:
    // Has to be the key under which the mirror registers, because OnAttackerWeaponPreFire looks
    // for the body by the key of this brain.
    void InitialiseAction() override { OwnerBrain().replicaKey = mirrorKey; }
    void BrainUpdate() override
    {
        PlayerController* player = Player();
        if (!player)
            return;
        ReplicaManager& replicas = *ReplicaManager::Instance();
        // Without a camera only the aim point is left out; position and rotation are still told.
        if (const std::optional<Vector3> point = FindAimPoint(*player))
            replicas.Replicate(&IReplicator::ReplicateTargetPosition, mirrorKey, *point);
        replicas.Replicate(&IReplicator::ReplicatePosition, mirrorKey, player->GetTransform().GetPosition());
        replicas.Replicate(&IReplicator::ReplicateRotation, mirrorKey, player->GetTransform().GetRotation().GetEuler());
    }
    void UserEvent(std::string_view id, void* data) override
    {
        // The event is handed on to be changed in place: if the mirror takes the shot, it is
        // marked as processed for the sender.
        if (data && id == AIAction_AttackerWeaponFire::eventID_attackerWeaponPreFire)
            OnAttackerWeaponPreFire(*static_cast<AttackerWeaponPreFireEvent*>(data));
    }
};
DESCRIBE(AIAction_Player_PVELocal, AIAction_PlayerLocal){};

// The half that hears: it is replica and replicator in one, so what the manager tells it as a
// replicator goes straight into its own OnDeserialize methods, with no server in between.
class AIAction_PVEReplica final : public AIAction_PVPReplica, public IReplicator
{
    REFLECTED_OBJECT(AIAction_PVEReplica)

public:
    void InitialiseAction() override
    {
        OwnerBrain().weaponOwnerType = WeaponOwner::Player;
        OwnerBrain().replicaKey = mirrorKey;
        // Registered twice: as a replica so that a shot that kills can find it, and as a
        // replicator so that it hears what the player does. Leave has to undo both.
        ReplicaManager::Instance()->RegisterReplica(mirrorKey, AsReplica());
        ReplicaManager::Instance()->RegisterReplicator(std::static_pointer_cast<AIAction_PVEReplica>(shared_from_this()));
    }
    bool IsDead() const override { return false; }

    // The keys go unread in these methods, so whatever is told to the replicators is taken as the
    // player's doing.
    void ReplicateLook(const ReplicaKey& /*key*/, Vector2 look) override { OnDeserializeLook(look); }
    void ReplicateTargetPosition(const ReplicaKey& /*key*/, Vector3 position) override { OnDeserializeTargetPosition(position, false); }
    void ReplicatePosition(const ReplicaKey& /*key*/, Vector3 position) override { OnDeserializePosition(position); }
    void ReplicateRotation(const ReplicaKey& /*key*/, Vector3 angles) override { OnDeserializeRotation(angles); }
    void ReplicateWeaponSwitch(const ReplicaKey& /*key*/, int weaponIndex) override { OnDeserializeWeaponSwitch(weaponIndex); }
    void ReplicateRenderState(const ReplicaKey& /*key*/, bool localState, bool /*remoteState*/) override
    {
        // The mirror stands on this device, so the local state is the one that counts.
        OnDeserializeRenderState(localState);
    }

protected:
    // May come twice, so taking the replicator away must bear that it has already gone. The
    // manager itself can be null by then.
    void Leave() override
    {
        AIAction_PVPReplica::Leave();
        if (ReplicaManager* manager = ReplicaManager::NullableInstance())
            manager->RemoveReplicator(*this);
    }
};
DESCRIBE(AIAction_PVEReplica, AIAction_PVPReplica){};

/// Holds its place, and does nothing.
class AIAction_PlayerReplicaMovement final : public AIAction
{
    REFLECTED_OBJECT(AIAction_PlayerReplicaMovement)

public:
    int EvaluateWeight() override { return Evaluation(ActionWeights::BACKGROUND, "STANDS"); }
};
DESCRIBE(AIAction_PlayerReplicaMovement, AIAction){};

const AIActionRegistration<AIAction_Player_PVELocal> local("player_pvelocal");
const AIActionRegistration<AIAction_PVEReplica> replica("player_pvereplica");
const AIActionRegistration<AIAction_PlayerReplicaMovement> movement("playerreplicamovement");

} // namespace
