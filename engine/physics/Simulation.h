// Simulation.h: what the physics library knows of colliders, bodies and joints. For engine/physics/ alone.
#pragma once

#include <map>

#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <btBulletDynamicsCommon.h>

#include "engine/SceneObject.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Rigidbody.h"

inline btVector3 ToBullet(Vector3 v)
{
    return {v.x, v.y, v.z};
}
inline btQuaternion ToBullet(Quaternion q)
{
    return {q.x, q.y, q.z, q.w};
}
inline Vector3 FromBullet(const btVector3& v)
{
    return {v.x(), v.y(), v.z()};
}
inline Quaternion FromBullet(const btQuaternion& q)
{
    return {q.x(), q.y(), q.z(), q.w()};
}
/// Where an object stands and how it is turned, without its scale.
btTransform PoseOf(const Transform& transform);

/// Lets no quick body pass through thin things: the library does so for single shapes only. And bodies that are stuck come out no faster
/// than they may.
class BodyWorld final : public btDiscreteDynamicsWorld
{
public:
    using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;

private:
    void integrateTransforms(btScalar seconds) override;
    void solveConstraints(btContactSolverInfo& info) override;
};

/// A tree of all colliders answers questions. Beside it stands the library's world, in which bodies move among the landscape: there,
/// a body is one thing, whose parts are its colliders. Both keep up with the objects before they are used.
class Simulation
{
public:
    /// That of this world, made when first needed.
    static const std::shared_ptr<Simulation>& Get();
    /// Null before that.
    static Simulation* Find();

    Simulation();
    Simulation(const Simulation&) = delete;
    ~Simulation();

    /// Makes what has changed anew and follows what has moved.
    void Refresh();
    /// The same as far as rays on these layers can tell. Figures walk one after the other, each with a look at the ground, and the parts of
    /// their bodies needn't follow each time.
    void RefreshLayers(std::uint32_t layers);
    /// The same as far as one of them goes: a fall sets a dozen bodies going, one after the other, and a figure that appears is measured
    /// while all others have moved.
    void RefreshOnly(Collider& collider);
    void RefreshOnly(Rigidbody& body);
    /// The part of it that takes longest: those of new colliders.
    void MakeShapes();
    void Step(float seconds);

    /// Calls visitor(Collider&) for those on the layers that the ray may hit, if a sphere of that radius moves along it.
    template<class Visitor>
    void VisitAlong(const Ray& ray, float distance, float radius, std::uint32_t layers, Visitor&& visitor);

    void MarkStale(Collider& collider) { staleColliders.emplace_back(&collider); }
    void MarkStale(Rigidbody& body) { staleBodies.emplace_back(&body); }
    void MarkJointsStale() { jointsAreStale = true; }
    /// All colliders below that belong to the body, or did.
    void MarkCollidersStale(const Rigidbody& body);

    /// What sleeps at it wakes up: it may have to fall now.
    void WakeNeighbours(const btCollisionObject& object);

    btDbvt tree;
    btDefaultCollisionConfiguration configuration;
    std::unique_ptr<btCollisionDispatcher> dispatcher;
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    BodyWorld world;
    std::vector<Rigidbody*> bodies;
    std::vector<CharacterJoint*> joints;

private:
    struct Touch {
        Contact seenFromFirst;
        bool isPresent = false;
        bool isNew = true;
        bool isAwake = true;
    };

    /// Null for a part of the landscape.
    static Rigidbody* FindBody(const Collider& collider);
    bool HasStale() const { return !staleColliders.empty() || !staleBodies.empty() || jointsAreStale; }
    void Renew(Collider& collider);
    void Renew(Rigidbody& body);
    void ListMoved();
    void FollowMoved(std::uint32_t layers);
    void Follow(Collider& collider) const;
    void Follow(Rigidbody& body) const;
    void MoveObjects();
    void TellContacts();
    void GatherContacts();

    std::vector<Ref<Collider>> movedColliders; ///< and not yet followed
    std::vector<Ref<Rigidbody>> movedBodies;
    std::vector<Ref<Collider>> staleColliders;
    std::vector<Ref<Rigidbody>> staleBodies;
    bool jointsAreStale = false;
    btAlignedObjectArray<const btDbvtNode*> stack;                  ///< kept between questions
    std::map<std::pair<std::int32_t, std::int32_t>, Touch> touches; ///< by the ids of both colliders
};

struct Collider::Form {
    explicit Form(Collider& collider);
    ~Form();

    /// Takes it out of the landscape.
    void Leave();

    std::shared_ptr<Simulation> simulation;
    std::shared_ptr<btCollisionShape> shape; ///< null if there is nothing to hit
    btCollisionObject object;                ///< stands where the shape stands
    btDbvtNode* leaf = nullptr;
    Vector3 scale;
    Ref<Rigidbody> body;
    std::uint64_t hierarchy = 0; ///< the hierarchyChanges when the body was last looked for
    bool isLandscape = false;
    bool hasMoved = false; ///< and is in the list of those
};

struct Rigidbody::Form {
    struct Part {
        Ref<Collider> collider;
        std::shared_ptr<btCollisionShape> shape;
    };

    explicit Form(Rigidbody& body);
    ~Form();

    /// They are made anew.
    void BreakJoints();

    std::shared_ptr<Simulation> simulation;
    std::vector<Part> parts; ///< in the order of the compound's children
    std::unique_ptr<btCompoundShape> compound;
    btRigidBody body;
    btTransform center; ///< of mass, with the axes of inertia, in the pose of the object
    Vector3 velocity;   ///< before this step, in which contacts may have ended it
    Vector3 position;   ///< where the object was when both agreed last
    Quaternion rotation;
    int stepsAtRest = 0; ///< of a kinematic body
    bool isInWorld = false;
    bool hasMoved = false; ///< and is in the list of those
};

struct CharacterJoint::Form {
    explicit Form(CharacterJoint& owner);
    ~Form();

    /// If both bodies are there.
    void Build();
    void Break();

    std::shared_ptr<Simulation> simulation;
    CharacterJoint& joint;
    btTransform frameInThis;  ///< in the pose of the object
    btTransform frameInOther; ///< in that of the connected body
    std::unique_ptr<btGeneric6DofSpring2Constraint> constraint;
};

template<class Visitor>
void Simulation::VisitAlong(const Ray& ray, float distance, float radius, std::uint32_t layers, Visitor&& visitor)
{
    struct Bridge final : btDbvt::ICollide {
        Bridge(Visitor& visitor, std::uint32_t layers) : visitor(visitor), layers(layers) {}
        using btDbvt::ICollide::Process;
        void Process(const btDbvtNode* leaf) override
        {
            auto& collider = *static_cast<Collider*>(leaf->data);
            if (layers >> collider.GetSceneObject().GetLayer() & 1)
                visitor(collider);
        }
        Visitor& visitor;
        std::uint32_t layers;
    } bridge(visitor, layers);
    const btVector3 from = ToBullet(ray.origin), direction = ToBullet(ray.direction), margin(radius, radius, radius);
    const auto invert = [](float part) { return part == 0 ? BT_LARGE_FLOAT : 1 / part; };
    const btVector3 inverse(invert(direction.x()), invert(direction.y()), invert(direction.z()));
    unsigned int signs[3] = {inverse.x() < 0, inverse.y() < 0, inverse.z() < 0};
    tree.rayTestInternal(tree.m_root, from, from + direction * distance, inverse, signs, distance, -margin, margin, stack, bridge);
}
