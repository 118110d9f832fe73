/*
 * Ties a component to its Bullet body, the Form, which exists from WhenEnabled to WhenDisabled.
 * Setters of lasting properties store the value and mark the body stale, so that several changes
 * cost one rebuild at the next refresh of the Simulation. Speeds and forces go to Bullet directly,
 * after FindBody or FindBodyToMove has caught up with earlier changes. Position and rotation are
 * those of the object's Transform, which the simulation follows and writes.
 */
#include "engine/physics/Rigidbody.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/physics/Simulation.h"

Rigidbody::Form::Form(Rigidbody& body)
    : simulation(Simulation::Get()), compound(std::make_unique<btCompoundShape>()),
      body(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, compound.get())), center(btTransform::getIdentity())
{
    // A void pointer must be cast back to the type it was made from, so it is stored as a
    // Component here and read as one wherever Bullet hands back the object.
    this->body.setUserPointer(static_cast<Component*>(&body));
    simulation->bodies.push_back(&body);
}

Rigidbody::Form::~Form()
{
    BreakJoints();
    if (isInWorld) {
        // This must come before the removal, which takes the contacts with it: what slept on this
        // body would otherwise hang in the air.
        simulation->WakeNeighbours(body);
        simulation->world.removeRigidBody(&body);
    }
    std::erase(simulation->bodies, static_cast<Component*>(body.getUserPointer()));
}

void Rigidbody::Form::BreakJoints()
{
    // From the end, so that the numbers still to come stay valid if a joint takes itself out of
    // the list.
    for (int i = body.getNumConstraintRefs(); i > 0; --i)
        static_cast<CharacterJoint::Form*>(body.getConstraintRef(i - 1)->getUserConstraintPtr())->Break();
    simulation->MarkJointsStale();
}

Rigidbody::Rigidbody() = default;
Rigidbody::~Rigidbody() = default;

void Rigidbody::WhenEnabled()
{
    GetTransform().ListMoves();
    form = std::make_unique<Form>(*this);
    // Colliders that belonged to an outer body or to the landscape may be this one's now. The form
    // must exist by the time they are renewed, as a body without one doesn't count.
    form->simulation->MarkCollidersStale(*this);
    form->simulation->MarkStale(*this);
    form->simulation->MarkJointsStale();
}

void Rigidbody::WhenDisabled()
{
    // The form holds a share of the simulation and gives it up in the reset, but the simulation is
    // needed once more after it.
    const std::shared_ptr<Simulation> simulation = form->simulation;
    form.reset();
    simulation->MarkCollidersStale(*this);
}

void Rigidbody::Change()
{
    if (form)
        form->simulation->MarkStale(*this);
}

btRigidBody* Rigidbody::FindBody() const
{
    if (!form)
        return nullptr;
    form->simulation->Refresh();
    return &form->body;
}

btRigidBody* Rigidbody::FindBodyToMove()
{
    if (!form)
        return nullptr;
    form->simulation->RefreshOnly(*this);
    return &form->body;
}

bool Rigidbody::Accepts(Vector3 value, const char* what) const
{
    // One number tells of all three parts, as infinity and NaN survive the sum of squares. Finite
    // values whose square overflows a float, such as 1e20, are refused too.
    if (std::isfinite(SquaredLength(value)))
        return true;
    Log::Error(fmt::format("The {} given to the body \"{}\" is no number.", what, GetName()));
    return false;
}

void Rigidbody::SetMass(float newMass)
{
    if (!Accepts({newMass, 0, 0}, "mass"))
        return;
    mass = newMass;
    Change();
}

void Rigidbody::SetDrag(float newDrag)
{
    if (!Accepts({newDrag, 0, 0}, "drag"))
        return;
    drag = newDrag;
    Change();
}

void Rigidbody::SetAngularDrag(float newDrag)
{
    if (!Accepts({newDrag, 0, 0}, "angular drag"))
        return;
    angularDrag = newDrag;
    Change();
}

void Rigidbody::SetUseGravity(bool use)
{
    useGravity = use;
    Change();
}

void Rigidbody::SetIsKinematic(bool kinematic)
{
    // The value is stored even without a form, and WhenEnabled lets it take effect later.
    if (std::exchange(isKinematic, kinematic) == kinematic || !form)
        return;
    form->simulation->MarkCollidersStale(*this); // Hollow ones can't move.
    Change();
}

void Rigidbody::SetFreezeRotation(bool freeze)
{
    freezeRotation = freeze;
    Change();
}

void Rigidbody::SetDetectCollisions(bool detect)
{
    detectCollisions = detect;
    Change();
}

void Rigidbody::SetCollisionDetectionMode(CollisionDetectionMode mode)
{
    if (std::exchange(collisionDetectionMode, mode) != mode)
        Change();
}

Vector3 Rigidbody::GetPosition() const
{
    return GetTransform().GetPosition();
}

void Rigidbody::SetPosition(Vector3 position)
{
    if (Accepts(position, "position"))
        GetTransform().SetPosition(position);
}

Quaternion Rigidbody::GetRotation() const
{
    return GetTransform().GetRotation();
}

void Rigidbody::SetRotation(Quaternion rotation)
{
    // Four parts go into three places: z + w isn't finite if either of them isn't.
    if (Accepts({rotation.x, rotation.y, rotation.z + rotation.w}, "rotation"))
        GetTransform().SetRotation(rotation);
}

Vector3 Rigidbody::GetVelocity() const
{
    return form ? FromBullet(form->body.getLinearVelocity()) : Vector3();
}

void Rigidbody::SetVelocity(Vector3 velocity)
{
    // A kinematic body gets its speed from the moves of its object, so one given here has no
    // meaning.
    if (!Accepts(velocity, "velocity") || isKinematic)
        return;
    if (btRigidBody* body = FindBodyToMove()) {
        body->setLinearVelocity(ToBullet(velocity));
        body->activate();
    }
}

Vector3 Rigidbody::GetAngularVelocity() const
{
    return form ? FromBullet(form->body.getAngularVelocity()) : Vector3();
}

void Rigidbody::SetAngularVelocity(Vector3 velocity)
{
    if (!Accepts(velocity, "angular velocity") || isKinematic)
        return;
    if (btRigidBody* body = FindBodyToMove()) {
        // The factor is zero while rotation is frozen. Bullet applies it to torques but not to a
        // speed that is set directly.
        body->setAngularVelocity(ToBullet(velocity) * body->getAngularFactor());
        body->activate();
    }
}

Vector3 Rigidbody::GetWorldCenterOfMass() const
{
    const btRigidBody* body = FindBody();
    return body ? FromBullet(body->getWorldTransform().getOrigin()) : GetPosition();
}

void Rigidbody::AddForce(Vector3 force, ForceMode mode)
{
    // At the centre of mass the lever is zero, so the force moves the body without turning it.
    AddForceAtPosition(force, GetWorldCenterOfMass(), mode);
}

void Rigidbody::AddForceAtPosition(Vector3 force, Vector3 position, ForceMode mode)
{
    if (!Accepts(force, "force") || !Accepts(position, "place of a force") || isKinematic)
        return;
    btRigidBody* body = FindBody();
    if (!body)
        return;
    const btVector3 lever = ToBullet(position) - body->getWorldTransform().getOrigin();
    switch (mode) {
    case ForceMode::Force:
        body->applyForce(ToBullet(force), lever);
        break;
    case ForceMode::Acceleration:
        // Bullet wants newtons: 2 metres a second, each second, for a body of 3 kilograms are a
        // force of 6.
        body->applyForce(ToBullet(force * mass), lever);
        break;
    case ForceMode::Impulse:
        body->applyImpulse(ToBullet(force), lever);
        break;
    case ForceMode::VelocityChange:
        body->applyImpulse(ToBullet(force * mass), lever);
        break;
    }
    body->activate();
}

void Rigidbody::AddTorque(Vector3 torque, ForceMode mode)
{
    if (!Accepts(torque, "torque") || isKinematic)
        return;
    btRigidBody* body = FindBody();
    if (!body)
        return;
    // Turns a change of angular speed into the torque for it, by the inertia tensor in the world.
    // Bullet keeps only the inverse of that, so it is inverted back.
    const auto times = [&](Vector3 change) { return body->getInvInertiaTensorWorld().inverse() * ToBullet(change); };
    switch (mode) {
    case ForceMode::Force:
        body->applyTorque(ToBullet(torque));
        break;
    case ForceMode::Acceleration:
        body->applyTorque(times(torque));
        break;
    case ForceMode::Impulse:
        body->applyTorqueImpulse(ToBullet(torque));
        break;
    case ForceMode::VelocityChange:
        body->applyTorqueImpulse(times(torque));
        break;
    }
    body->activate();
}

bool Rigidbody::IsSleeping() const
{
    return !form || !form->body.isActive();
}

void Rigidbody::Sleep()
{
    // Pending changes are worked off first, because a rebuild wakes the body and would undo the
    // sleep if it came later.
    btRigidBody* body = FindBody();
    if (!body || isKinematic)
        return;
    body->setLinearVelocity({0, 0, 0});
    body->setAngularVelocity({0, 0, 0});
    body->clearForces();
    body->forceActivationState(ISLAND_SLEEPING);
}

void Rigidbody::WakeUp()
{
    if (btRigidBody* body = FindBody(); body && !isKinematic)
        body->activate(true);
}

#include "engine/physics/Rigidbody.described.h"
