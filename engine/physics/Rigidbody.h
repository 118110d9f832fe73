// Rigidbody.h: makes a scene object fall, bounce and be pushed.
#pragma once

#include <memory>

#include "engine/Component.h"
#include "engine/Math.h"

class btRigidBody;

enum class ForceMode {
    Force = 0,          ///< in newtons, for the length of the step
    Impulse = 1,        ///< in newton seconds
    VelocityChange = 2, ///< in metres a second, whatever the mass
    Acceleration = 5    ///< in metres a second, each second, whatever the mass
};

enum class CollisionDetectionMode { Discrete = 0, Continuous = 1, ContinuousDynamic = 2 };

/// Its shape are the colliders on its object and below, as far as no other body is nearer to them; its centre of mass is theirs.
/// It moves its object, unless it is kinematic: then it follows the object and pushes others away.
class Rigidbody final : public Component
{
    REFLECTED_OBJECT(Rigidbody)

public:
    Rigidbody();
    ~Rigidbody() override;

    void WhenEnabled() override;
    void WhenDisabled() override;

    // What isn't finite is refused with a line in the log, here and in all that follows.

    CALLABLE float GetMass() const { return mass; } ///< in kilograms
    CALLABLE void SetMass(float newMass);
    /// How much of the speed is lost in a second, as a share of it.
    CALLABLE float GetDrag() const { return drag; }
    CALLABLE void SetDrag(float newDrag);
    CALLABLE float GetAngularDrag() const { return angularDrag; }
    CALLABLE void SetAngularDrag(float newDrag);
    CALLABLE bool GetUseGravity() const { return useGravity; }
    CALLABLE void SetUseGravity(bool use);
    CALLABLE bool GetIsKinematic() const { return isKinematic; }
    CALLABLE void SetIsKinematic(bool kinematic);
    CALLABLE bool GetFreezeRotation() const { return freezeRotation; }
    CALLABLE void SetFreezeRotation(bool freeze);
    CALLABLE bool GetDetectCollisions() const { return detectCollisions; }
    CALLABLE void SetDetectCollisions(bool detect);
    /// Whatever isn't discrete doesn't pass through thin things at high speed.
    CALLABLE CollisionDetectionMode GetCollisionDetectionMode() const { return collisionDetectionMode; }
    CALLABLE void SetCollisionDetectionMode(CollisionDetectionMode mode);

    /// How fast it leaves what it is stuck in, in metres a second. At first there is no limit.
    void SetMaximumDepenetrationVelocity(float velocity) { maximumDepenetrationVelocity = velocity; }
    float GetMaximumDepenetrationVelocity() const { return maximumDepenetrationVelocity; }

    /// Bodies of the same company don't touch each other, unless it is 0.
    void SetCompanyId(std::int32_t id) { companyId = id; }
    std::int32_t GetCompanyId() const { return companyId; }

    CALLABLE Vector3 GetPosition() const;
    CALLABLE void SetPosition(Vector3 position);
    CALLABLE Quaternion GetRotation() const;
    CALLABLE void SetRotation(Quaternion rotation);
    /// In metres a second, of the centre of mass.
    CALLABLE Vector3 GetVelocity() const;
    CALLABLE void SetVelocity(Vector3 velocity);
    /// Around each axis, in radians a second.
    CALLABLE Vector3 GetAngularVelocity() const;
    CALLABLE void SetAngularVelocity(Vector3 velocity);
    Vector3 GetWorldCenterOfMass() const;

    /// They act in the next step, and wake the body. A kinematic one isn't moved.
    void AddForce(Vector3 force, ForceMode mode = ForceMode::Force);
    void AddForceAtPosition(Vector3 force, Vector3 position, ForceMode mode = ForceMode::Force);
    void AddTorque(Vector3 torque, ForceMode mode = ForceMode::Force);

    /// A body that has come to rest sleeps until something touches it.
    bool IsSleeping() const;
    void Sleep();
    void WakeUp();

private:
    friend class CharacterJoint;
    friend class Collider;
    friend class Simulation;
    struct Form;

    void Change();
    /// As it is after all changes so far; null while it is disabled.
    btRigidBody* FindBody() const;
    /// The body without what its colliders have done since: enough to set it going.
    btRigidBody* FindBodyToMove();
    bool Accepts(Vector3 value, const char* what) const;

    STORED float mass = 1;
    STORED float drag = 0;
    STORED float angularDrag = 0.05f;
    STORED bool useGravity = true;
    STORED bool isKinematic = false;
    STORED bool freezeRotation = false;
    STORED bool detectCollisions = true;
    STORED CollisionDetectionMode collisionDetectionMode = CollisionDetectionMode::Discrete;
    std::int32_t companyId = 0;
    float maximumDepenetrationVelocity = std::numeric_limits<float>::infinity();
    std::unique_ptr<Form> form; ///< while it is enabled
};
