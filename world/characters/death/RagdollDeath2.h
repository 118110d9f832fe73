// RagdollDeath2.h: lets a figure fall when it dies, and pushes it.
//
//     ragdoll.ApplyHitToRagdoll("Head", hit.hitPoint, push, brain);
#pragma once

#include <string_view>
#include <vector>

#include "core/ObjectPool.h"
#include "engine/Math.h"
#include "engine/physics/BipedRagdollCreator.h"
#include "engine/physics/PuppetController.h"

class AIBrain;
class Animator;
enum class Layers;

/// Beside or above the bodies that fall. While the figure lives, they follow it. Forces are in newtons and fade away within a moment.
class RagdollDeath2 final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(RagdollDeath2)

public:
    enum class RagdollDeathType : std::int32_t {
        Normal = 0,
        Explosion = 1,
        Melee = 2,
        Exit = 3,
        // A clip shows how these begin. It calls EnableRagdoll when the body is to fall.
        CrouchedSlowMo = 4,
        ZombieFallForward = 5,
        ZombieStoodHeadshot = 6,
        AlienTransformShedSkin = 7
    };

    Ref<PuppetController> ragwalker;
    std::string deathExplodeAnim = "trDeath"; ///< the trigger of who is blown away
    bool invertDirection = false;             ///< shots pull
    std::uint32_t groundLayers = 1;           ///< a bit for each layer that it can fall on

    TRANSIENT bool doCrouchCheck = true;                                   ///< in slow motion, who crouches sinks down in a way of his own
    TRANSIENT RagdollDeathType normalDeathType = RagdollDeathType::Normal; ///< of who is shot

    /// He lives, and stands where his object is.
    void ResetRagdollDeath();
    void PrepForNextSpawn();
    /// Of the bodies and of the figure that they belong to.
    void SetPuppetCollisionLayer(Layers layer);

    void EnableRagdoll(bool enable, RagdollDeathType deathType);
    /// The clip of the death is over. Nothing happens if he falls already.
    void EnableRagdoll();

    // The body goes by its bone's name. If there is none, he falls without a push. The brain, which may be null, is his.

    void ApplyHitToRagdoll(std::string_view rigidBodyName, Vector3 force, AIBrain* brain);
    /// He falls out of what has carried him.
    void ApplyExitHitToRagdoll(std::string_view rigidBodyName, Vector3 force, AIBrain* brain);
    /// Everything flies away from there. The radius is in metres, below 0 for a usual one; the boost lifts him in addition.
    void ApplyExplosiveHitToRagdoll(Vector3 position, float radius, float flyUpBoost);

    /// Null if there is none.
    Rigidbody* GetRigidbodyByName(std::string_view rigidBodyName) const;
    /// A death is under way: its bodies don't lie still yet.
    bool IsRagdolled() const { return isRagdolled; }
    /// They do, since the last one.
    bool HasComeToRest() const { return ragdollSleeping; }
    /// In metres per second.
    float YSpeed() const;
    /// Of its root, in metres. Infinity if there is no ground within 100 m.
    float GetGroundHeight();
    /// It comes down on the floor now.
    bool RagdollFloorColliding() { return YSpeed() < 0 && GetGroundHeight() < 1; }

    void WhenStarted() override;
    void EachPhysicsStep() override;
    void PoolObject_OnDestroy() override;

private:
    struct Limb {
        Ref<Rigidbody> body;
        Vector3 force;
        float blastWeight = 0;    ///< its share of an explosion
        bool canBePushed = false; ///< one of the bones of a figure with two legs
    };

    /// Once there are bodies.
    void FindLimbs();
    void SetKinematic(bool kinematic);
    void BeginPush(float seconds);
    void Push(std::string_view rigidBodyName, Vector3 force);
    Animator* GetAnimator();
    bool SinksDown();

    std::vector<Limb> limbs;
    Ref<AIBrain> brain;
    RagdollDeathType deathTypeAtKillTime = RagdollDeathType::Normal;
    bool isRagdolled = false;
    bool ragdollSleeping = false;
    float applyForceTimer = 0; ///< in seconds since the push began
    float applyForceDuration = 0;
    float heightAboveGround = 0;
    int lastHeightAssesFrame = -1;
};

/// The bodies of a figure of the game.
class Ragwalker_Game final : public PuppetController
{
    REFLECTED_OBJECT(Ragwalker_Game)

public:
    Ref<SceneObject> ownerObject; ///< shows with them. Null if they are always there

    /// They wait for the figure's life to begin.
    void ActivatePuppet(bool active);
};

/// The build gives the bones below it what they need to fall.
class ZubBipedRagdollCreator final : public BipedRagdollCreator
{
    REFLECTED_OBJECT(ZubBipedRagdollCreator)

public:
    /// Finds the bones by the names that all rigs of the game have.
    void SetupBoneReferences();
    CALLABLE void OnWillSaveScene();
};
