/*
 * Ties the body on a joint's object to another body, or to the world, with one six-axis constraint
 * of Bullet. Enabling the joint makes a form that records how both sides stand at that moment and
 * marks the joints stale. The constraint itself comes from Build, which needs the bodies to be in
 * the world already, and it can be broken and built again without a new form.
 */
#include "engine/physics/CharacterJoint.h"

#include "engine/SceneObject.h"
#include "engine/physics/Simulation.h"

CharacterJoint::Form::Form(CharacterJoint& owner) : simulation(Simulation::Get()), joint(owner)
{
    const Transform& transform = joint.GetTransform();
    const Quaternion rotation = transform.GetRotation();
    const auto direction = [&](Vector3 local, Vector3 otherwise) {
        return rotation * (SquaredLength(local) > 1e-10f ? Normalize(local) : otherwise);
    };
    const Vector3 twist = direction(joint.axis, Vector3::right);
    Vector3 swing = direction(joint.swingAxis, Vector3::up);
    // Keeps only the part of the swing axis at right angles to the twist axis: (1, 1, 0) beside
    // (1, 0, 0) becomes (0, 1, 0). Parallel axes leave nothing, so another direction is picked
    // below.
    swing = Normalize(swing - Project(swing, twist));
    if (SquaredLength(swing) == 0)
        swing = Normalize(Cross(std::abs(twist.y) < 0.9f ? Vector3::up : Vector3::right, twist));
    const Vector3 other = Cross(twist, swing);
    const btTransform frame(btMatrix3x3(twist.x, swing.x, other.x, twist.y, swing.y, other.y, twist.z, swing.z, other.z),
                            ToBullet(transform.TransformPoint(joint.anchor)));
    frameInThis = PoseOf(transform).inverse() * frame;
    frameInOther = frame;
    if (const Rigidbody* connected = joint.connectedBody) {
        const btTransform pose = PoseOf(connected->GetTransform());
        if (!joint.autoConfigureConnectedAnchor)
            frameInOther.setOrigin(ToBullet(connected->GetTransform().TransformPoint(joint.connectedAnchor)));
        else
            joint.connectedAnchor = connected->GetTransform().InverseTransformPoint(FromBullet(frame.getOrigin()));
        frameInOther = pose.inverse() * frameInOther;
    }
    simulation->joints.push_back(&joint);
    simulation->MarkJointsStale();
}

CharacterJoint::Form::~Form()
{
    Break();
    std::erase(simulation->joints, &joint);
}

void CharacterJoint::Form::Break()
{
    if (!constraint)
        return;
    // The world holds a bare pointer, so it must let go of the constraint before that is deleted.
    simulation->world.removeConstraint(constraint.get());
    constraint.reset();
}

void CharacterJoint::Form::Build()
{
    const Rigidbody* body = joint.GetSceneObject().GetComponent<Rigidbody>();
    const Rigidbody* connected = joint.connectedBody;
    const auto isReady = [](const Rigidbody* one) { return one && one->form && one->form->isInWorld; };
    if (!isReady(body) || (connected && !isReady(connected)) || body == connected)
        return;
    btRigidBody& moved = body->form->body;
    // The library measures from the centre of mass, the recorded frames from the pose of the
    // object.
    const btTransform inThis = body->form->center.inverse() * frameInThis;
    constraint = connected ? std::make_unique<btGeneric6DofSpring2Constraint>(connected->form->body, moved,
                                                                              connected->form->center.inverse() * frameInOther, inThis)
                           : std::make_unique<btGeneric6DofSpring2Constraint>(moved, inThis);
    // The library counts angles the other way round. That around the second axis can't pass a quarter turn.
    const auto hold = [&](int number, float low, float high, float most) {
        // Turning the sign swaps the ends: a twist from -20 to 70 degrees is passed as -70 to 20.
        // Sorting them matters, as a low end above the high one would mean "free".
        constraint->setLimit(3 + number, -std::clamp(std::max(low, high), -most, most) * DegreesToRadians,
                             -std::clamp(std::min(low, high), -most, most) * DegreesToRadians);
    };
    if (joint.hasLimits) {
        hold(0, joint.lowTwistLimit.limit, joint.highTwistLimit.limit, 179);
        hold(1, -joint.swing1Limit.limit, joint.swing1Limit.limit, 89);
        hold(2, -joint.swing2Limit.limit, joint.swing2Limit.limit, 179);
    }
    for (int i = 0; i < 3 && !joint.hasLimits; ++i)
        constraint->setLimit(3 + i, 1, -1); // That is how the library says "free".
    constraint->setUserConstraintPtr(this);
    simulation->world.addConstraint(constraint.get(), true);
}

CharacterJoint::CharacterJoint() = default;
CharacterJoint::~CharacterJoint() = default;

void CharacterJoint::WhenEnabled()
{
    form = std::make_unique<Form>(*this);
}

void CharacterJoint::WhenDisabled()
{
    form.reset();
}

void CharacterJoint::SetHasLimits(bool has)
{
    if (std::exchange(hasLimits, has) == has || !form)
        return;
    form->Break();
    form->simulation->MarkJointsStale();
}

void CharacterJoint::Rebuild()
{
    if (!form)
        return;
    // The old form must go first. Its destructor erases every entry of this joint from the list,
    // so it would also take the one that the new form adds.
    form.reset();
    form = std::make_unique<Form>(*this);
}

#include "engine/physics/CharacterJoint.described.h"
