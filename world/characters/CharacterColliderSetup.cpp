/*
 * Keeps a template of colliders, bodies and joints below one object and copies them onto figures
 * by bone name. ProcessSourceCharacter fills the template from a source figure and notes a bone
 * name for each part. The copying methods then pair those names with a figure's own bones through
 * VisitParts, so figures needn't share objects with the template. Bodies have to be on a figure
 * before its joints, as a joint connects to a body that is already there. Components of the same
 * type are reused, so that copying twice changes values and doesn't add a second set.
 */
#include "world/characters/CharacterColliderSetup.h"

#include <unordered_map>

#include "core/Helper.h"
#include "engine/World.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/Collider.h"
#include "world/characters/FigureObjects.h"

namespace
{

using Bones = std::unordered_map<std::string, SceneObject*>;

/// The first of each name, inactive ones included.
void AddBones(SceneObject& object, Bones& bones)
{
    // The object goes in before its children, and try_emplace keeps what is there. Of two bones
    // with one name the one met first, going down branch by branch, wins.
    bones.try_emplace(object.GetName(), &object);
    // The check is on the children, not on the object that the walk starts with. A ragdoll below a
    // figure is cut off with its whole branch, so that its bones can't take the names of the real
    // ones.
    for (const Transform* child : object.GetTransform().GetChildren())
        if (!child->GetSceneObject().GetComponent<PuppetController>())
            AddBones(child->GetSceneObject(), bones);
}

SceneObject* FindBone(const Bones& bones, const std::string& name)
{
    const auto found = bones.find(name);
    return found == bones.end() ? nullptr : found->second;
}

/// Calls the function with each part whose bone the figure has.
template<class Function>
void VisitParts(const std::vector<ColliderPart>& parts, SceneObject& figure, const Function& function)
{
    // Made anew for each call, as the bones may have changed since the last one. The function gets
    // the map too, since joints have to look up a second bone.
    Bones bones;
    AddBones(figure, bones);
    for (const ColliderPart& part : parts)
        if (SceneObject* bone = part.collider ? FindBone(bones, part.boneName) : nullptr)
            function(part, *bone, bones);
}

// Puts a collider of the same kind on the other object. Sphere, capsule and box are tried in turn,
// and what is left is taken for a mesh collider without a check, so a further kind needs its own
// branch before that.
Collider& CopyCollider(Collider& from, SceneObject& to)
{
    // The return type is written out because the branches return different classes, from which
    // none could be deduced.
    const auto copy = [&]() -> Collider& {
        if (const auto* sphere = CastTo<SphereCollider>(&from)) {
            auto& made = Helper::GetOrAddComponent<SphereCollider>(to);
            made.SetCenter(sphere->GetCenter());
            made.SetRadius(sphere->GetRadius());
            return made;
        }
        if (const auto* capsule = CastTo<CapsuleCollider>(&from)) {
            auto& made = Helper::GetOrAddComponent<CapsuleCollider>(to);
            made.SetCenter(capsule->GetCenter());
            made.SetDirection(capsule->GetDirection());
            made.SetHeight(capsule->GetHeight());
            made.SetRadius(capsule->GetRadius());
            return made;
        }
        if (const auto* box = CastTo<BoxCollider>(&from)) {
            auto& made = Helper::GetOrAddComponent<BoxCollider>(to);
            made.SetCenter(box->GetCenter());
            made.SetSize(box->GetSize());
            return made;
        }
        auto& made = Helper::GetOrAddComponent<MeshCollider>(to);
        made.SetSharedMesh(static_cast<MeshCollider&>(from).GetSharedMesh());
        made.SetConvex(static_cast<MeshCollider&>(from).GetConvex());
        return made;
    };
    Collider& made = copy();
    // Common to all kinds, and so set once after the branches.
    made.SetIsTrigger(from.GetIsTrigger());
    return made;
}

// Takes over mass and both drags. The body is returned so that the caller can go on to set what
// differs on a figure.
Rigidbody& CopyRigidBody(const Rigidbody& from, SceneObject& to)
{
    auto& made = Helper::GetOrAddComponent<Rigidbody>(to);
    made.SetMass(from.GetMass());
    made.SetDrag(from.GetDrag());
    made.SetAngularDrag(from.GetAngularDrag());
    return made;
}

// The connected body is passed in, as the one in the source belongs to another figure or is
// missing in the template.
void CopyCharacterJoint(const CharacterJoint& from, SceneObject& to, Rigidbody* connectedBody)
{
    auto& made = Helper::GetOrAddComponent<CharacterJoint>(to);
    made.anchor = from.anchor;
    made.connectedAnchor = from.connectedAnchor;
    made.autoConfigureConnectedAnchor = from.autoConfigureConnectedAnchor;
    made.axis = from.axis;
    made.swingAxis = from.swingAxis;
    made.lowTwistLimit = from.lowTwistLimit;
    made.highTwistLimit = from.highTwistLimit;
    made.swing1Limit = from.swing1Limit;
    made.swing2Limit = from.swing2Limit;
    made.connectedBody = connectedBody;
    // Comes last, when the limits, axes and connected body are set.
    made.Rebuild();
}

} // namespace

void CharacterColliderSetup::ProcessSourceCharacter()
{
    if (!sourceCharacter)
        return;
    // The parts refer to colliders on the children, so the list is emptied before those go. The
    // source is read after that, which is why it mustn't stand below this object.
    colliders.clear();
    // The loop ends only because the children go at once. A delayed destruction would leave the
    // same first child there forever.
    while (!GetTransform().GetChildren().empty())
        World::DestroyImmediate(&GetTransform().GetChildren().front()->GetSceneObject());

    for (Collider* source : FigureObjects::FindShown<Collider>(*sourceCharacter)) {
        const SceneObject& bone = source->GetSceneObject();
        // The objects lie side by side right below the template, whatever the order of the bones
        // in the source. Later copying needs their names, not their hierarchy.
        SceneObject& object = SceneObject::Create(bone.GetName(), &GetTransform());
        // The reference holds until the next part is added, which is not before the next round.
        ColliderPart& part = colliders.emplace_back();
        part.collider = &CopyCollider(*source, object);
        part.boneName = bone.GetName();
        if (const auto* body = bone.GetComponent<Rigidbody>())
            CopyRigidBody(*body, object);
        if (const auto* joint = bone.GetComponent<CharacterJoint>()) {
            // Without a body, as the bone it hangs on may not have been copied yet. The name is
            // kept instead: a joint on L_Arm that hangs on Spine stores "Spine", and each figure
            // later finds its own Spine by it.
            CopyCharacterJoint(*joint, object, nullptr);
            if (joint->connectedBody)
                part.jointParentRigidBodyName = joint->connectedBody->GetName();
        }
    }
}

void CharacterColliderSetup::CopyCollisionComponentsToCharacter(SceneObject& figure) const
{
    VisitParts(colliders, figure, [](const ColliderPart& part, SceneObject& bone, const Bones& /*bones*/) { //
        CopyCollider(*part.collider, bone);
    });
}

// Goes by the template's bodies, so a bone whose part has none is passed over. Kinematic bodies
// are moved by their transforms and not by forces.
void CharacterColliderSetup::CopyRigidBodyComponentsToCharacter(SceneObject& figure) const
{
    VisitParts(colliders, figure, [](const ColliderPart& part, SceneObject& bone, const Bones& /*bones*/) {
        if (const auto* body = part.collider->GetSceneObject().GetComponent<Rigidbody>())
            CopyRigidBody(*body, bone).SetIsKinematic(true);
    });
}

// The parent is looked up among the figure's bones and needn't have a collider part itself. If the
// bone or its body is missing, no joint is made and nothing is reported.
void CharacterColliderSetup::CopyCharacterJointComponentsToCharacter(SceneObject& figure) const
{
    VisitParts(colliders, figure, [](const ColliderPart& part, SceneObject& bone, const Bones& bones) {
        const auto* joint = part.collider->GetSceneObject().GetComponent<CharacterJoint>();
        const SceneObject* parent = joint ? FindBone(bones, part.jointParentRigidBodyName) : nullptr;
        if (auto* body = parent ? parent->GetComponent<Rigidbody>() : nullptr)
            CopyCharacterJoint(*joint, bone, body);
    });
}

// Changes nothing on the figure. Several parts on one bone give a single entry, as the name is the
// key.
Map<std::string, Ref<SceneObject>> CharacterColliderSetup::BuildColliderBoneMap(SceneObject& figure) const
{
    Map<std::string, Ref<SceneObject>> found;
    VisitParts(colliders, figure,
               [&](const ColliderPart& part, SceneObject& bone, const Bones& /*bones*/) { found[part.boneName] = &bone; });
    return found;
}

// Writes the template's values over the colliders on this object and below. Bodies and joints stay
// as they are, and colliders on bones without a part aren't touched.
void CharacterColliderSets::RecreateColliderSets()
{
    if (collidersHigh)
        collidersHigh->CopyCollisionComponentsToCharacter(GetSceneObject());
}

#include "world/characters/CharacterColliderSetup.described.h"
