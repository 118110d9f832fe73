/*
 * Keeps a Bullet world in line with the scene's colliders, bodies and joints. Changes and moves
 * are first put on lists, and a refresh works these off: Renew builds a thing anew, Follow only
 * moves it. Colliders come before bodies and bodies before joints, as each is built on the one
 * before. Step refreshes, keeps the speeds, lets Bullet compute, writes the poses back to the
 * objects and then tells components which contacts began, last or ended. A body's pose in Bullet
 * is that of its centre of mass, so form.center stands between it and the object's pose.
 */
#include "engine/physics/Simulation.h"

#include "engine/ComponentCalls.h"
#include "engine/GlobalState.h"
#include "engine/HierarchyChanges.h"
#include "engine/MovedTransforms.h"
#include "engine/SceneObject.h"
#include "engine/physics/Physics.h"

namespace
{

// Forms of bodies hold shares as well, so the simulation outlives this pointer for as long as one
// of them is left.
Global<std::shared_ptr<Simulation>> current;

/// Where a collider moves less than this in its body, it hasn't: such are the errors of computing it.
constexpr float smallestMove = 0.001f;
/// A kinematic body that is further than this from its last place was put there, and has no speed.
constexpr float largestMove = 2;
/// A leaf of the tree is larger than its collider by this, so that small moves don't change the tree.
constexpr float treeMargin = 0.05f;

/// The scene object whose layer counts, and which is told of contacts.
const Component& OwnerOf(const btCollisionObject& object)
{
    return *static_cast<const Component*>(object.getUserPointer());
}

// Only an object that stands for a single collider can be a trigger. A body's owner is a
// Rigidbody, for which the cast gives null, and Renew leaves triggers out of its compound.
bool IsTriggerOnly(const btCollisionObject& object)
{
    const auto* collider = dynamic_cast<const Collider*>(&OwnerOf(object));
    return collider && collider->GetIsTrigger();
}

/// Looks at layers and triggers whenever two things come close, so both can change at any time.
class Dispatcher final : public btCollisionDispatcher
{
public:
    using btCollisionDispatcher::btCollisionDispatcher;

    bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override
    {
        return btCollisionDispatcher::needsCollision(a, b) && MayTouch(*a, *b);
    }
    bool needsResponse(const btCollisionObject* a, const btCollisionObject* b) override
    {
        return btCollisionDispatcher::needsResponse(a, b) && MayTouch(*a, *b);
    }

    // Two of company 7 pass through each other; 7 and 9 may touch, and so may two of company 0,
    // which is also what a collider without a body has. Layers and triggers can still forbid it.
    static bool MayTouch(const btCollisionObject& a, const btCollisionObject& b)
    {
        const auto layerOf = [](const btCollisionObject& object) { return OwnerOf(object).GetSceneObject().GetLayer(); };
        const auto companyOf = [](const btCollisionObject& object) {
            const auto* body = dynamic_cast<const Rigidbody*>(&OwnerOf(object));
            return body ? body->GetCompanyId() : 0;
        };
        return (companyOf(a) == 0 || companyOf(a) != companyOf(b)) && Physics::DoLayersCollide(layerOf(a), layerOf(b)) &&
               !IsTriggerOnly(a) && !IsTriggerOnly(b);
    }
};

bool IsFinite(const btVector3& v)
{
    return std::isfinite(v.length2());
}

bool IsFinite(const btTransform& pose)
{
    return IsFinite(pose.getOrigin()) && std::isfinite(pose.getBasis().determinant());
}

bool IsNearlySame(const btTransform& a, const btTransform& b)
{
    // A quaternion and its negative are the same turn, hence the absolute value. The dot product
    // is the cosine of half the angle between them, so turns of less than about 0.0028 radians
    // count as none.
    return (a.getOrigin() - b.getOrigin()).length2() < smallestMove * smallestMove &&
           std::abs(a.getRotation().dot(b.getRotation())) > 1 - smallestMove * smallestMove;
}

int DepthOf(const Rigidbody& body)
{
    int depth = 0;
    // An object without a parent has depth 1, its child 2. MoveObjects sorts by this.
    for (const Transform* at = &body.GetTransform(); at; at = at->GetParent())
        ++depth;
    return depth;
}

} // namespace

btTransform PoseOf(const Transform& transform)
{
    // Scale isn't part of the pose; it goes into the shape when that is made.
    return btTransform(ToBullet(Normalize(transform.GetRotation())), ToBullet(transform.GetPosition()));
}

const std::shared_ptr<Simulation>& Simulation::Get()
{
    if (!*current)
        current = std::make_shared<Simulation>();
    return *current;
}

Simulation* Simulation::Find()
{
    return current->get();
}

// Keeps quick bodies from passing through thin things. Bullet moves all bodies first; then a small
// sphere is swept along the way of each quick one, and a body whose sphere hit something is put
// back to that place. Its speed stays, so that the ordinary contacts of the next step can deal
// with it.
void BodyWorld::integrateTransforms(btScalar seconds)
{
    struct Way final : ClosestConvexResultCallback {
        Way(btRigidBody& body) : ClosestConvexResultCallback(body.getWorldTransform().getOrigin(), {}), body(body) {}
        // This replaces the library's test by filter groups: the body itself, pairs that Bullet
        // was told to ignore and those that MayTouch forbids don't stop the sweep.
        bool needsCollision(btBroadphaseProxy* proxy) const override
        {
            const auto& other = *static_cast<const btCollisionObject*>(proxy->m_clientObject);
            return &other != &body && body.checkCollideWith(&other) && Dispatcher::MayTouch(body, other);
        }
        btScalar addSingleResult(LocalConvexResult& result, bool isNormalInWorld) override
        {
            // What it touches already and leaves behind is the business of ordinary contacts.
            const btVector3 normal = isNormalInWorld
                                         ? result.m_hitNormalLocal
                                         : result.m_hitCollisionObject->getWorldTransform().getBasis() * result.m_hitNormalLocal;
            // The normal points towards the moving sphere, so a way that doesn't run against it
            // leads off or along the surface. Returning the fraction found so far lets the sweep
            // go on as if this hit hadn't been.
            if (normal.dot(m_convexToWorld - m_convexFromWorld) >= 0)
                return m_closestHitFraction;
            return ClosestConvexResultCallback::addSingleResult(result, isNormalInWorld);
        }
        btRigidBody& body;
    };
    // The starts have to be noted before Bullet moves the bodies, as afterwards only the ends are
    // known.
    std::vector<Way> ways;
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i)
        if (btRigidBody& body = *m_nonStaticRigidBodies[i]; body.getCcdMotionThreshold() > 0 && body.isActive())
            ways.emplace_back(body);
    btDiscreteDynamicsWorld::integrateTransforms(seconds);
    for (Way& way : ways) {
        btRigidBody& body = way.body;
        way.m_convexToWorld = body.getWorldTransform().getOrigin();
        // On so short a way the body can't have jumped over anything that the ordinary contacts
        // wouldn't notice.
        if ((way.m_convexToWorld - way.m_convexFromWorld).length2() < body.getCcdSquareMotionThreshold())
            continue;
        const btSphereShape core(body.getCcdSweptSphereRadius());
        convexSweepTest(&core, btTransform(btQuaternion::getIdentity(), way.m_convexFromWorld),
                        btTransform(btQuaternion::getIdentity(), way.m_convexToWorld), way);
        if (!way.hasHit())
            continue;
        btTransform stopped = body.getWorldTransform();
        // On a way of 4 metres a fraction of 0.25 stops the body after 1. It keeps the rotation it
        // has at the end of the step.
        stopped.setOrigin(way.m_convexFromWorld.lerp(way.m_convexToWorld, way.m_closestHitFraction));
        body.proceedToTransform(stopped);
    }
}

void BodyWorld::solveConstraints(btContactSolverInfo& info)
{
    const auto getLimit = [](const btCollisionObject* object) {
        const auto* body = dynamic_cast<const Rigidbody*>(&OwnerOf(*object));
        return body ? body->GetMaximumDepenetrationVelocity() : std::numeric_limits<float>::infinity();
    };
    for (int i = 0; i < m_dispatcher1->getNumManifolds(); ++i) {
        btPersistentManifold& manifold = *m_dispatcher1->getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0)
            continue;
        // The stricter of the two bodies decides. Landscape has no limit of its own.
        const float limit = std::min(getLimit(manifold.getBody0()), getLimit(manifold.getBody1()));
        if (std::isinf(limit))
            continue;
        // Bullet pushes apart at depth * erp2 / step, and this is solved for the depth. For a
        // limit of 1 metre a second, a step of 0.02 seconds and an erp2 of 0.2 it is 0.1 metres,
        // so a point 0.5 deep is shown to the solver as 0.1 deep.
        const float deepest = limit * info.m_timeStep / info.m_erp2; // Each step makes up for a share of the depth.
        for (int k = 0; k < manifold.getNumContacts(); ++k) {
            btManifoldPoint& point = manifold.getContactPoint(k);
            point.setDistance(std::max(point.getDistance(), -deepest));
        }
    }
    btDiscreteDynamicsWorld::solveConstraints(info);
}

Simulation::Simulation()
    : dispatcher(std::make_unique<Dispatcher>(&configuration)), world(dispatcher.get(), &broadphase, &solver, &configuration)
{
}

Simulation::~Simulation() = default;

void Simulation::MarkCollidersStale(const Rigidbody& body)
{
    // This takes in colliders of bodies further down too. To whom each belongs is found when it is
    // renewed.
    for (Collider* collider : body.GetSceneObject().GetComponentsInChildren<Collider>(true))
        if (collider->form)
            MarkStale(*collider);
}

// Bullet's contacts are the only record of who touches the object, so this must run while it is
// still in the world.
void Simulation::WakeNeighbours(const btCollisionObject& object)
{
    for (int i = 0; i < dispatcher->getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher->getManifoldByIndexInternal(i);
        if (manifold.getBody0() == &object)
            manifold.getBody1()->activate();
        else if (manifold.getBody1() == &object)
            manifold.getBody0()->activate();
    }
}

void Simulation::ListMoved()
{
    std::vector<Ref<Transform>> transforms = Transform::TakeMoved();
    for (const Ref<Transform>& transform : transforms) {
        bool isFollowed = false; // Its next move is of no interest before.
        for (Component* component : transform->GetSceneObject().GetComponents()) {
            if (auto* collider = CastTo<Collider>(component); collider && collider->form) {
                isFollowed = true;
                // The flag says that it is in the list already, so that several moves before the
                // next refresh add it once.
                if (!std::exchange(collider->form->hasMoved, true))
                    movedColliders.emplace_back(collider);
            } else if (auto* body = CastTo<Rigidbody>(component); body && body->form) {
                isFollowed = true;
                if (!std::exchange(body->form->hasMoved, true))
                    movedBodies.emplace_back(body);
            }
        }
        if (!isFollowed)
            transform->GetLocalToWorld();
    }
    ReturnMoved(std::move(transforms));
}

void Simulation::FollowMoved(std::uint32_t layers)
{
    std::erase_if(movedColliders, [&](const Ref<Collider>& collider) {
        if (!collider || !collider->form)
            return true;
        // For layer 2 and a mask of 4, 4 >> 2 & 1 is 1, and the collider is followed. Others stay
        // in the list with their flag set, until someone asks for their layer.
        if (!(layers >> collider->GetSceneObject().GetLayer() & 1))
            return false;
        collider->form->hasMoved = false;
        collider->GetTransform().GetLocalToWorld();
        Follow(*collider);
        return true;
    });
}

void Simulation::RefreshLayers(std::uint32_t layers)
{
    if (HasStale())
        return Refresh();
    ListMoved();
    FollowMoved(layers);
    if (HasStale()) // Some have another size now.
        Refresh();
}

// The collider must have a form. Others that are stale or have moved stay so, which makes this
// cheaper than a full refresh.
void Simulation::RefreshOnly(Collider& collider)
{
    ListMoved();
    if (collider.form->hasMoved) // It stays in the list, as taking it out would take longer than following it twice.
        Follow(collider);
    if (std::erase(staleColliders, &collider) > 0)
        Renew(collider);
}

// Stale things force a full refresh, as this body may be among them. Otherwise only its own pose
// is brought over. It stays in movedBodies, where following it again finds the pose unchanged and
// ends at once.
void Simulation::RefreshOnly(Rigidbody& body)
{
    if (HasStale())
        return Refresh();
    ListMoved();
    if (body.form->hasMoved)
        Follow(body);
}

void Simulation::Refresh()
{
    // Moves come first, because following a collider can reveal another scale or body and so call
    // for a new shape. New shapes then mark their bodies stale, and a body whose centre shifts
    // breaks its joints, which are built last.
    ListMoved();
    FollowMoved(~0u);
    for (const Ref<Rigidbody>& body : movedBodies) {
        if (!body || !body->form)
            continue;
        body->form->hasMoved = false;
        body->GetTransform().GetLocalToWorld();
        Follow(*body);
    }
    movedBodies.clear();
    MakeShapes();
    // The list is taken out before the loop, since a body whose pose isn't finite marks itself
    // stale again. It then waits for the next refresh instead of changing the list that is being
    // walked.
    for (const Ref<Rigidbody>& body : std::exchange(staleBodies, {}))
        if (body && body->form)
            Renew(*body);
    if (std::exchange(jointsAreStale, false))
        for (CharacterJoint* joint : joints)
            if (!joint->form->constraint)
                joint->form->Build();
}

void Simulation::MakeShapes()
{
    for (const Ref<Collider>& collider : std::exchange(staleColliders, {}))
        if (collider && collider->form)
            Renew(*collider);
}

Rigidbody* Simulation::FindBody(const Collider& collider)
{
    Rigidbody* body = collider.GetAttachedRigidbody();
    // A disabled body has no form and counts as none, so its colliders become part of the
    // landscape.
    return body && body->form ? body : nullptr;
}

void Simulation::Renew(Collider& collider)
{
    Collider::Form& form = *collider.form;
    form.Leave();
    Rigidbody* body = FindBody(collider);
    // Both the body it had and the one it has now must be rebuilt: one loses a shape, the other
    // gains one.
    for (const Ref<Rigidbody>& affected : {form.body, Ref(body)})
        if (affected && affected->form)
            MarkStale(*affected);
    form.body = body;
    form.scale = collider.GetTransform().GetWorldScale();
    // The last argument is true where nothing but its object moves the collider: without a body,
    // or with a kinematic one.
    form.shape = collider.MakeShape(form.scale, !body || body->GetIsKinematic());
    if (btVector3 low, high; form.shape) {
        form.shape->getAabb(btTransform::getIdentity(), low, high);
        // A shape of infinite or undefined size would spoil the trees it is put in. Without a
        // shape the collider is passed over by Follow and by its body.
        if (!IsFinite(high - low))
            form.shape.reset();
    }
    form.object.setCollisionShape(form.shape.get());
    Follow(collider);
    if (form.shape && !body) {
        // Pieces of landscape don't look for each other. Kinematic bodies are in the static group
        // as well, so they find no landscape either.
        world.addCollisionObject(&form.object, btBroadphaseProxy::StaticFilter,
                                 btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
        form.isLandscape = true;
    }
}

void Simulation::Follow(Collider& collider) const
{
    Collider::Form& form = *collider.form;
    const Transform& transform = collider.GetTransform();
    if (!form.shape)
        return;
    // Looking for the body again is only worthwhile if the hierarchy has changed since this
    // collider was last followed.
    const bool isElsewhere = std::exchange(form.hierarchy, hierarchyChanges) != hierarchyChanges;
    const Vector3 scale = transform.GetWorldScale();
    // Another body or size can't be reached by moving. The collider asks for a new shape instead,
    // and the refresh goes on from there.
    if ((isElsewhere && FindBody(collider) != form.body) || (scale != form.scale && !IsNear(scale, form.scale)))
        return collider.ChangeShape();
    btTransform pose = PoseOf(transform);
    pose.setOrigin(ToBullet(transform.TransformPoint(collider.GetShapeCenter())));
    btVector3 low, high;
    form.shape->getAabb(pose, low, high);
    if (!IsFinite(high - low)) // Its object is nowhere. It stays where it was.
        return;
    form.object.setWorldTransform(pose);
    btDbvtVolume volume = btDbvtVolume::FromMM(low, high);
    auto& colliders = const_cast<btDbvt&>(tree);
    // The leaf is made at the first successful call and moved from then on. It is there for
    // colliders of bodies too, not only for landscape.
    if (form.leaf)
        colliders.update(form.leaf, volume, treeMargin);
    else
        form.leaf = colliders.insert(volume, &collider);

    if (form.isLandscape)
        const_cast<BodyWorld&>(world).updateSingleAabb(&form.object);
    // On the body's own object it has a fixed place in it, until its shape changes, which makes both anew.
    if (!form.body || !form.body->form || &form.body->GetSceneObject() == &collider.GetSceneObject())
        return;
    Rigidbody::Form& body = *form.body->form;
    const auto part = std::ranges::find(body.parts, &collider, [](const Rigidbody::Form::Part& p) { return p.collider.Get(); });
    // The body hasn't taken it up, for instance because it is a trigger or because the body is yet
    // to be rebuilt.
    if (part == body.parts.end())
        return;
    // Parts and child shapes of the compound are in the same order, so one number serves for both.
    const int index = static_cast<int>(part - body.parts.begin());
    // The compound's origin is the centre of mass, so the collider's place is its pose in the
    // world as seen from the object's pose times that centre.
    const btTransform place = (PoseOf(form.body->GetTransform()) * body.center).inverse() * pose;
    if (!IsNearlySame(place, body.compound->getChildTransform(index)))
        body.compound->updateChildTransform(index, place);
}

void Simulation::Renew(Rigidbody& body)
{
    Rigidbody::Form& form = *body.form;
    const btTransform pose = PoseOf(body.GetTransform());
    if (!IsFinite(pose)) // Not before its object is somewhere.
        return MarkStale(body);

    // Its colliders may have other shapes and places now, and with them it has another centre of mass.
    auto compound = std::make_unique<btCompoundShape>();
    std::vector<Rigidbody::Form::Part> parts;
    std::vector<float> masses;
    float allMass = 0;
    for (Collider* collider : body.GetSceneObject().GetComponentsInChildren<Collider>(true)) {
        // Colliders below a nearer body have that one in their form and are left to it.
        if (!collider->form || collider->form->body != &body || !collider->form->shape || collider->GetIsTrigger())
            continue;
        Collider::Form& solid = *collider->form;
        compound->addChildShape(pose.inverse() * solid.object.getWorldTransform(), solid.shape.get());
        // The compound holds bare pointers to its shapes. The part shares ownership, so that a
        // shape lives on when the collider gets another before the body is rebuilt.
        parts.push_back({collider, solid.shape});
        btVector3 low, high;
        solid.shape->getAabb(btTransform::getIdentity(), low, high);
        const btVector3 size = high - low;
        // The mass is shared out by the volume of the bounding boxes. The lower bound keeps flat
        // shapes from making the sum zero, by which it is divided below.
        masses.push_back(std::max(size.x() * size.y() * size.z(), 1e-9f));
        allMass += masses.back();
    }
    btTransform center = btTransform::getIdentity();
    btVector3 inertia(0.1f, 0.1f, 0.1f); // Of a ball of a kilogram and a metre, for a body without colliders.
    if (!parts.empty()) {
        // Boxes of 1 and 3 cubic metres get 0.25 and 0.75. As the shares add up to one, the
        // inertia that comes out is that of a kilogram, and it is multiplied by the real mass
        // later.
        for (float& mass : masses)
            mass /= allMass;
        compound->calculatePrincipalAxisTransform(masses.data(), center, inertia);
        // Bullet takes a body's origin for its centre of mass, so the shapes are shifted to lie
        // around it. The bounds are computed once after the loop rather than for each shape.
        for (int i = 0; i < compound->getNumChildShapes(); ++i)
            compound->updateChildTransform(i, center.inverse() * compound->getChildTransform(i), false);
        compound->recalculateLocalAabb();
    }

    const bool centerMoved = !IsNearlySame(center, form.center);
    const bool isKinematic = body.isKinematic;
    // Bullet takes up filter, gravity and static state when a body is added, so it goes out before
    // they change and in again at the end. Those that rest on it are woken while their contacts
    // are still known.
    if (form.isInWorld) {
        WakeNeighbours(form.body);
        world.removeRigidBody(&form.body);
    }
    form.compound = std::move(compound);
    form.parts = std::move(parts);
    form.center = center;
    btRigidBody& moved = form.body;
    moved.setCollisionShape(form.compound.get());
    // To Bullet a mass of zero means immovable, so a body that should move gets at least a trace.
    const float mass = isKinematic ? 0 : std::max(body.mass, 1e-6f);
    moved.setMassProps(mass, inertia * mass);
    // This has to follow setMassProps, which marks a body without mass as static. A kinematic one
    // must carry its own flag instead, or Bullet wouldn't derive a speed from its moves.
    int flags = moved.getCollisionFlags() & ~(btCollisionObject::CF_KINEMATIC_OBJECT | btCollisionObject::CF_STATIC_OBJECT);
    moved.setCollisionFlags(isKinematic ? flags | btCollisionObject::CF_KINEMATIC_OBJECT : flags);
    moved.setFlags(body.useGravity ? 0 : BT_DISABLE_WORLD_GRAVITY);
    // Clears the pull from before. Adding the body to the world gives it the world's gravity
    // again, unless the flag above forbids it.
    moved.setGravity({0, 0, 0});
    // What is left of the speed after a second is e to the power of -drag.
    moved.setDamping(1 - std::exp(-std::max(body.drag, 0.f)), 1 - std::exp(-std::max(body.angularDrag, 0.f)));
    const float turns = body.freezeRotation ? 0 : 1;
    moved.setAngularFactor({turns, turns, turns});
    if (body.freezeRotation)
        moved.setAngularVelocity({0, 0, 0});
    btVector3 low, high;
    form.compound->getAabb(btTransform::getIdentity(), low, high);
    const btVector3 size = high - low;
    const float thickness = form.parts.empty() ? 0 : std::min({size.x(), size.y(), size.z()});
    const bool isQuick = body.collisionDetectionMode != CollisionDetectionMode::Discrete && !isKinematic;
    moved.setSleepingThresholds(0.15f, 0.3f); // Else a slow swing stops in the air.
    // A body whose thinnest side is 0.2 metres is swept once it moves 0.1 in a step, with a sphere
    // of radius 0.05. Zero keeps it out of the sweep.
    moved.setCcdMotionThreshold(isQuick ? thickness / 2 : 0);
    moved.setCcdSweptSphereRadius(isQuick ? thickness / 4 : 0);

    moved.setWorldTransform(pose * center);
    // Bullet takes a kinematic body's speed from the difference between these two poses. Equal
    // ones keep a rebuild from looking like a push.
    moved.setInterpolationWorldTransform(moved.getWorldTransform());
    moved.updateInertiaTensor();
    // The object's pose as Bullet now knows it. Follow compares with it to see whether someone
    // else has moved the object.
    form.position = body.GetTransform().GetPosition();
    form.rotation = body.GetTransform().GetRotation();
    const bool isStill = isKinematic || !body.detectCollisions;
    const int filter = isKinematic ? btBroadphaseProxy::StaticFilter : btBroadphaseProxy::DefaultFilter;
    world.addRigidBody(&moved, filter,
                       !body.detectCollisions ? 0
                       : isStill              ? btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter
                                              : btBroadphaseProxy::AllFilter);
    form.isInWorld = true;
    form.stepsAtRest = 0;
    moved.activate(true);
    // A joint's anchors are given relative to the centre of mass and would be wrong after it has
    // shifted. Refresh builds the broken joints again after the bodies.
    if (centerMoved)
        form.BreakJoints();
}

void Simulation::Follow(Rigidbody& body) const
{
    Rigidbody::Form& form = *body.form;
    const Transform& transform = body.GetTransform();
    // Until the body is in the world, Renew sets its pose. An equal pose means that the move was
    // the one MoveObjects wrote itself, or was taken back.
    if (!form.isInWorld || (transform.GetPosition() == form.position && transform.GetRotation() == form.rotation))
        return;
    const btTransform pose = PoseOf(transform);
    if (!IsFinite(pose))
        return;
    // Only a kinematic body on a short way keeps its old interpolation pose, from which Bullet
    // gets its speed: 0.1 metres in a step of 0.02 seconds push others at 5 metres a second. After
    // a jump of 3 metres it has none.
    const bool isPut = !body.isKinematic || Distance(transform.GetPosition(), form.position) > largestMove;
    form.position = transform.GetPosition();
    form.rotation = transform.GetRotation();
    form.body.setWorldTransform(pose * form.center);
    form.stepsAtRest = 0;
    form.body.forceActivationState(ACTIVE_TAG);
    if (isPut)
        form.body.setInterpolationWorldTransform(form.body.getWorldTransform());
}

void Simulation::Step(float seconds)
{
    Refresh();
    // Even without bodies, touches from the last step still have to be reported as ended.
    if (bodies.empty() && touches.empty())
        return;
    // Kept from before the step, because the impact itself changes it. GatherContacts needs the
    // speed at which things met.
    for (const Rigidbody* body : bodies)
        body->form->velocity = body->GetVelocity();
    if (const btVector3 gravity = ToBullet(*Physics::gravity); IsFinite(gravity))
        world.setGravity(gravity);
    // With zero substeps Bullet computes one step of just this length, and saves no remainder for
    // later.
    world.stepSimulation(seconds, 0);
    MoveObjects();
    TellContacts();
}

void Simulation::MoveObjects()
{
    std::vector<std::pair<int, Rigidbody*>> moving;
    for (Rigidbody* body : bodies) {
        Rigidbody::Form& form = *body->form;
        if (!body->isKinematic)
            moving.emplace_back(DepthOf(*body), body);
        else if (form.body.isActive() && ++form.stepsAtRest > 1) // Its speed is known to be zero now.
            form.body.forceActivationState(ISLAND_SLEEPING);
    }
    // Who moves a parent moves its children, so these come later.
    std::ranges::stable_sort(moving, {}, &std::pair<int, Rigidbody*>::first);
    for (const auto& [depth, body] : moving) {
        Rigidbody::Form& form = *body->form;
        Transform& transform = body->GetTransform();
        // Takes the centre of mass out again, as the object's pose is wanted here.
        const btTransform pose = form.body.getWorldTransform() * form.center.inverse();
        if (form.body.getActivationState() == DISABLE_SIMULATION || !IsFinite(pose) || !IsFinite(form.body.getLinearVelocity()) ||
            !IsFinite(form.body.getAngularVelocity())) {
            // The library has given it up, or it would spoil all that it touches. It begins anew where its object is.
            form.body.setLinearVelocity({0, 0, 0});
            form.body.setAngularVelocity({0, 0, 0});
            form.BreakJoints();
            MarkStale(*body);
            continue;
        }
        // A sleeper is skipped only if its object is where it was left. If a parent has just
        // carried the object along, the pose is written all the same, so that the body keeps its
        // place in the world.
        if (!form.body.isActive() && transform.GetPosition() == form.position && transform.GetRotation() == form.rotation)
            continue;
        transform.SetPosition(FromBullet(pose.getOrigin()));
        transform.SetRotation(FromBullet(pose.getRotation()));
    }
    for (const auto& [depth, body] : moving) {
        // Read back rather than copied from Bullet, since the way through the parents' coordinates
        // can round. Follow compares exactly and would take the difference for a move by someone
        // else.
        body->form->position = body->GetTransform().GetPosition();
        body->form->rotation = body->GetTransform().GetRotation();
    }
}

void Simulation::GatherContacts()
{
    for (int i = 0; i < dispatcher->getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher->getManifoldByIndexInternal(i);
        const btCollisionObject& first = *manifold.getBody0();
        const btCollisionObject& second = *manifold.getBody1();
        // Contacts can outlast a change of layer or company, so the question is asked once more.
        if (manifold.getNumContacts() == 0 || !Dispatcher::MayTouch(first, second))
            continue;
        // A body's colliders are numbered; the landscape's own themselves.
        const auto colliderOf = [](const btCollisionObject& object, int part) -> Collider* {
            const Component& owner = OwnerOf(object);
            if (const auto* body = dynamic_cast<const Rigidbody*>(&owner))
                return part >= 0 && part < static_cast<int>(body->form->parts.size()) ? body->form->parts[part].collider.Get() : nullptr;
            return const_cast<Collider*>(static_cast<const Collider*>(&owner));
        };
        for (int k = 0; k < manifold.getNumContacts(); ++k) {
            const btManifoldPoint& point = manifold.getContactPoint(k);
            Collider* a = colliderOf(first, point.m_index0);
            Collider* b = colliderOf(second, point.m_index1);
            // Bullet also lists points where things are merely near. Those beyond the larger of
            // the two offsets don't count as touching.
            if (!a || !b || point.getDistance() > std::max(a->GetContactOffset(), b->GetContactOffset()))
                continue;
            // Bullet may name a pair in either order. With the smaller id first, 12 and 5 are
            // found under (5, 12) both times, and the normal is reversed to match.
            const bool isTurned = a->GetInstanceId() > b->GetInstanceId();
            if (isTurned)
                std::swap(a, b);
            Touch& touch = touches[{a->GetInstanceId(), b->GetInstanceId()}];
            Contact& contact = touch.seenFromFirst;
            // The first point of this pair in this step starts the contact anew. Further points,
            // from other manifolds as well, are added to it.
            if (!touch.isPresent) {
                touch.isPresent = true;
                touch.isAwake = first.isActive() || second.isActive();
                contact.points.clear(); // Their memory serves again.
                contact = {.thisCollider = a,
                           .collider = b,
                           .body = b->form->body,
                           .points = std::move(contact.points),
                           .impulse = {},
                           .relativeVelocity = {}};
                const auto velocityOf = [](const Collider& collider) {
                    const Rigidbody* body = collider.form->body;
                    // A kinematic body's speed is only worked out during the step, so it is read
                    // afterwards. For a freely moving one the speed from before the impact counts.
                    return !body ? Vector3() : body->isKinematic ? body->GetVelocity() : body->form->velocity;
                };
                contact.relativeVelocity = velocityOf(*b) - velocityOf(*a);
            }
            // Bullet's normal points from its second object to its first. After the sign is
            // applied it points from b to a, whichever way round they came.
            const Vector3 normal = FromBullet(point.m_normalWorldOnB) * (isTurned ? -1.f : 1.f);
            contact.points.push_back({.point = FromBullet(point.getPositionWorldOnB()),
                                      .normal = normal,
                                      .separation = point.getDistance(),
                                      .thisCollider = a,
                                      .otherCollider = b});
            contact.impulse += normal * point.getAppliedImpulse();
        }
    }
}

void Simulation::TellContacts()
{
    // GatherContacts sets the flag again for pairs that still touch, so those without it
    // afterwards have ended.
    for (auto& [ids, touch] : touches)
        touch.isPresent = false;
    GatherContacts();

    struct Call {
        Ref<Component> component;
        ComponentCall call;
        void (Component::*function)(const Contact&);
        std::shared_ptr<const Contact> contact;
    };
    std::vector<Call> calls;
    const auto callAll = [&](const Contact& contact, const Touch& touch) {
        const auto [call, function] = !touch.isPresent ? std::pair(ComponentCall::ContactEnds, &Component::WhenContactEnds)
                                      : touch.isNew    ? std::pair(ComponentCall::ContactBegins, &Component::WhenContactBegins)
                                                       : std::pair(ComponentCall::ContactLasts, &Component::WhenContactLasts);
        // A touch outlives its step, so when it ends one of its colliders may be gone, and there
        // is nobody to tell on that side.
        if (!contact.thisCollider)
            return;
        std::shared_ptr<const Contact> shared;
        const auto callObject = [&](const SceneObject& object) {
            for (Component* component : object.GetComponents()) {
                if (!ComponentCalls::Overrides(*component, call) || !component->IsActiveAndEnabled())
                    continue;
                // The copy is made only once a listener is found, and all listeners on this side
                // share it. It also stays valid when the touch is erased below.
                if (!shared)
                    shared = std::make_shared<const Contact>(contact);
                calls.push_back({component, call, function, shared});
            }
        };
        const SceneObject& object = contact.thisCollider->GetSceneObject();
        callObject(object);
        // The body's object hears of contacts of colliders further down. If both are on the same
        // object, it isn't told twice.
        if (const Rigidbody* body = contact.thisCollider->GetAttachedRigidbody(); body && &body->GetSceneObject() != &object)
            callObject(body->GetSceneObject());
    };
    for (auto& [ids, touch] : touches) {
        // A lasting contact between two sleepers isn't told in every step. Its beginning and its
        // end are.
        if (touch.isPresent && !touch.isNew && !touch.isAwake)
            continue;
        if (!touch.isPresent)
            touch.seenFromFirst.points.clear();
        const Contact& contact = touch.seenFromFirst;
        callAll(contact, touch);
        // The same contact from the other side: colliders change places, and normals, impulse and
        // speed change sign.
        Contact other{.thisCollider = contact.collider,
                      .collider = contact.thisCollider,
                      .body = contact.thisCollider ? contact.thisCollider->GetAttachedRigidbody() : nullptr,
                      .points = contact.points,
                      .impulse = -contact.impulse,
                      .relativeVelocity = -contact.relativeVelocity};
        for (ContactPoint& point : other.points) {
            point.normal = -point.normal;
            std::swap(point.thisCollider, point.otherCollider);
        }
        callAll(other, touch);
        touch.isNew = false;
    }
    // Ended touches go only now, after both sides have had their calls prepared.
    std::erase_if(touches, [](const auto& entry) { return !entry.second.isPresent; });

    // Who is called may change or end anything.
    for (const Call& call : calls)
        if (call.component && call.component->IsActiveAndEnabled())
            ComponentCalls::Make(call.call, call.function, *call.component, std::cref(*call.contact));
}
