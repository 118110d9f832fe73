/*
 * Makes a ragdoll of a skeleton: it gives the bones colliders, then rigidbodies, then joints to
 * the bones above them. The order is binding, as a joint needs the bodies at both its ends and
 * reads the collider to learn which way its bone runs. Sizes and axes are taken from the pose at
 * the time of the call and from the creator's own forward, so the figure must face that way when
 * Create runs. Bones that aren't set are passed over, and lengths that depend on them are
 * estimated.
 */
#include "engine/physics/BipedRagdollCreator.h"

#include "engine/SceneObject.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"

// One row of the table in Create. The references point to the creator's own fields, so a row must
// not outlive the call.
struct BipedRagdollCreator::Part {
    const Ref<Transform>& bone;
    const Ref<Transform>& above;
    float mass; ///< as a part of the whole
    /// To where it bends furthest: 1 forwards, -1 backwards. How far it bends there and the other way, and to the sides, in degrees.
    float direction;
    float bend;
    float stretch;
    float sideways;
};

namespace
{

Vector3 Absolute(Vector3 v)
{
    return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}

/// Where the bone ends, if nothing is below it: it goes on as the one above, for that part of its length.
Vector3 Extend(const Transform& bone, const Transform* above, float part)
{
    // A head at height 1.5 above a chest at 1.2 ends at 1.74 with a part of 0.8. With nothing
    // above, the end is the bone itself and the length is zero.
    return bone.GetPosition() + (above ? (bone.GetPosition() - above->GetPosition()) * part : Vector3());
}

} // namespace

void BipedRagdollCreator::Create(float mass)
{
    if (!pelvis)
        return;
    // The masses add up to 1, so at 80 the pelvis weighs 12 and a hand 0.56. Bones that aren't set
    // take their share with them, and the whole gets lighter. Knees have the direction -1, as they
    // bend backwards: 130 degrees that way, none forwards.
    const Part parts[] = {
        {pelvis, nullptr, 0.15f, 1, 0, 0, 0},
        {spine, pelvis, 0.13f, 1, 30, 15, 15},
        {chest, spine ? spine : pelvis, 0.2f, 1, 30, 15, 15},
        {head, chest, 0.08f, 1, 40, 40, 30},
        {leftUpperLeg, pelvis, 0.105f, 1, 90, 20, 30},
        {rightUpperLeg, pelvis, 0.105f, 1, 90, 20, 30},
        {leftLowerLeg, leftUpperLeg, 0.045f, -1, 130, 0, 2},
        {rightLowerLeg, rightUpperLeg, 0.045f, -1, 130, 0, 2},
        {leftFoot, leftLowerLeg, 0.015f, 1, 25, 30, 10},
        {rightFoot, rightLowerLeg, 0.015f, 1, 25, 30, 10},
        {leftUpperArm, chest, 0.03f, 1, 100, 40, 70},
        {rightUpperArm, chest, 0.03f, 1, 100, 40, 70},
        {leftLowerArm, leftUpperArm, 0.018f, 1, 130, 0, 2},
        {rightLowerArm, rightUpperArm, 0.018f, 1, 130, 0, 2},
        {leftHand, leftLowerArm, 0.007f, 1, 50, 50, 20},
        {rightHand, rightLowerArm, 0.007f, 1, 50, 50, 20},
    };

    // Shoulders 0.4 apart give a width of 0.32.
    const float width = leftUpperArm && rightUpperArm ? Distance(leftUpperArm->GetPosition(), rightUpperArm->GetPosition()) * 0.8f : 0.3f;
    std::vector<Transform*> torso{pelvis, spine, chest, head};
    // Closing the gaps lets a box reach to the next bone there is: without a spine, the pelvis's
    // reaches to the chest.
    std::erase(torso, nullptr);
    for (std::size_t i = 0; i < torso.size(); ++i) {
        // The head is in the list just to mark the top of the bone below it. Its own shape is a
        // capsule.
        if (torso[i] != head)
            AddTorso(*torso[i], i + 1 < torso.size() ? torso[i + 1]->GetPosition() : Extend(*torso[i], torso[i]->GetParent(), 1), width);
    }
    if (head)
        AddLimb(*head, Extend(*head, chest, 0.8f));
    const std::pair<Transform*, const Transform*> limbs[] = {
        {leftUpperLeg, leftLowerLeg}, {leftLowerLeg, leftFoot}, {rightUpperLeg, rightLowerLeg}, {rightLowerLeg, rightFoot},
        {leftUpperArm, leftLowerArm}, {leftLowerArm, leftHand}, {rightUpperArm, rightLowerArm}, {rightLowerArm, rightHand}};
    // A limb ends where the next bone starts or, without one, goes on for as long as the way from
    // its parent.
    for (const auto& [bone, next] : limbs) {
        if (bone)
            AddLimb(*bone, next ? next->GetPosition() : Extend(*bone, bone->GetParent(), 1));
    }
    // Feet don't continue the leg but point to the creator's front, by half the lower leg's
    // length: 0.2 for one of 0.4.
    for (const auto& [foot, leg] : {std::pair(leftFoot, leftLowerLeg), std::pair(rightFoot, rightLowerLeg)})
        if (foot)
            AddLimb(*foot, foot->GetPosition() +
                               GetTransform().GetForward() * (leg ? Distance(foot->GetPosition(), leg->GetPosition()) / 2 : 0.2f));
    for (const auto& [hand, arm] : {std::pair(leftHand, leftLowerArm), std::pair(rightHand, rightLowerArm)})
        if (hand)
            AddLimb(*hand, Extend(*hand, arm, 0.6f));

    // A loop of its own, so that all bodies exist before the first joint looks for the one above.
    for (const Part& part : parts)
        if (part.bone)
            part.bone->GetSceneObject().AddComponent<Rigidbody>().SetMass(mass * part.mass);
    for (const Part& part : parts) {
        // The pelvis has nothing above it and stays the free root, without a joint.
        Rigidbody* above = part.above ? part.above->GetSceneObject().GetComponent<Rigidbody>() : nullptr;
        if (!part.bone || !above)
            continue;
        auto& joint = part.bone->GetSceneObject().AddComponent<CharacterJoint>();
        const Collider& shape = part.bone->GetSceneObject().RequireComponent<Collider>();
        // The collider reaches from the bone to its end, so its middle shows which way the bone
        // runs in the world.
        const Vector3 along = Normalize(shape.GetBounds().center - part.bone->GetPosition());
        // The joint's axes are in the bone's own space. For a leg that hangs down and a forward of
        // z, the cross product is -x, about which a positive turn swings the leg forwards. A
        // direction of -1 reverses this for the knee.
        const Quaternion toLocal = Inverse(part.bone->GetRotation());
        // Around this axis, it turns to the front or the back.
        joint.axis = toLocal * Normalize(Cross(along, GetTransform().GetForward() * part.direction));
        joint.swingAxis = toLocal * GetTransform().GetForward();
        joint.connectedBody = above;
        // Positive twist is the bend and negative the stretch, so the limits of a knee are 0 and
        // 130.
        joint.lowTwistLimit.limit = -part.stretch;
        joint.highTwistLimit.limit = part.bend;
        joint.swing1Limit.limit = joint.swing2Limit.limit = part.sideways;
        joint.Rebuild();
    }
}

Vector3 BipedRagdollCreator::ToLocal(const Transform& bone, Vector3 size) const
{
    // Turns a size from the creator's axes into the bone's, where a side may come out negative,
    // hence Absolute. If the bone lies a quarter turn about z, width and height change places. The
    // bone's axes are presumed to lie near the creator's, in whatever order.
    return Absolute(Inverse(bone.GetRotation()) * (GetTransform().GetRotation() * size));
}

void BipedRagdollCreator::AddTorso(Transform& bone, Vector3 top, float width) const
{
    const float height = Distance(top, bone.GetPosition());
    auto& box = bone.GetSceneObject().AddComponent<BoxCollider>();
    box.SetCenter(bone.InverseTransformPoint((bone.GetPosition() + top) / 2));
    // The size is in world units, but the collider is scaled with its bone: at a scale of 2, a
    // width of 0.32 becomes 0.16. The scale along x stands for all three, and the max avoids
    // dividing by zero.
    box.SetSize(ToLocal(bone, {width, height, width * 0.6f}) / std::max(bone.GetWorldScale().x, 1e-3f));
}

void BipedRagdollCreator::AddLimb(Transform& bone, Vector3 end)
{
    // In the bone's own space, so its scale is already accounted for and, unlike in AddTorso,
    // needs no division.
    const Vector3 way = bone.InverseTransformPoint(end);
    const Vector3 size = Absolute(way);
    const float length = Length(way);
    auto& capsule = bone.GetSceneObject().AddComponent<CapsuleCollider>();
    capsule.SetCenter(way / 2);
    capsule.SetHeight(length);
    capsule.SetRadius(length * 0.2f);
    // A capsule lies along one axis: 0 is x, 1 is y and 2 is z. The longest part of the way
    // decides, so (0.02, -0.4, 0.05) gives 1, and ties go to the earlier axis.
    capsule.SetDirection(size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2);
}

#include "engine/physics/BipedRagdollCreator.described.h"
