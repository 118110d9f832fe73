/*
 * Keeps scene objects in trees and works out where they stand in the world. Setters write the
 * local pose and mark the transform and all below it as moved; the world matrix is worked out
 * again when somebody next reads it. Marking and reading both rely on this rule: below a marked
 * transform everything is marked. MoveTo changes the place in the tree through Detach and Attach.
 * Transforms that asked for it are gathered in a list when they move, which TakeMoved hands out.
 */
#include "engine/Transform.h"

#include "engine/GlobalState.h"
#include "engine/HierarchyChanges.h"
#include "engine/Log.h"
#include "engine/MovedTransforms.h"
#include "engine/ObjectTable.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"

namespace
{

// Attach and SetSiblingIndex clear this. Detach alone needn't, as the numbers of those that stay
// still grow along the walk.
bool hierarchyIsCounted = false;
Global<std::vector<Ref<Transform>>> movedTransforms;
Global<std::vector<Ref<Transform>>> returnedList; ///< empty, with memory for the next one

} // namespace

Quaternion Transform::GetRotation() const
{
    return parent ? parent->GetRotation() * localRotation : localRotation;
}

Vector3 Transform::GetWorldScale() const
{
    return parent ? Scale(parent->GetWorldScale(), localScale) : localScale;
}

void Transform::SetPosition(Vector3 position)
{
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quaternion rotation)
{
    SetLocalRotation(parent ? Inverse(parent->GetRotation()) * rotation : rotation);
}

Vector3 Transform::GetRight() const
{
    return GetRotation() * Vector3::right;
}

Vector3 Transform::GetUp() const
{
    return GetRotation() * Vector3::up;
}

Vector3 Transform::GetForward() const
{
    return GetRotation() * Vector3::forward;
}

void Transform::UpdateLocalToWorld() const
{
    if (!parent) {
        localToWorld = Matrix4x4::FromPose(localPosition, localRotation, localScale);
    } else {
        // A parent that isn't marked has no marked ancestor, so looking one level up is enough.
        if (parent->moved)
            parent->UpdateLocalToWorld();
        localToWorld = parent->localToWorld.TransformPose(localPosition, localRotation, localScale);
    }
    moved = false;
}

Matrix4x4 Transform::GetWorldToLocal() const
{
    return Inverse(GetLocalToWorld());
}

Vector3 Transform::TransformPoint(Vector3 local) const
{
    return GetLocalToWorld().TransformPoint(local);
}

Vector3 Transform::InverseTransformPoint(Vector3 world) const
{
    return GetWorldToLocal().TransformPoint(world);
}

Vector3 Transform::TransformDirection(Vector3 local) const
{
    return GetRotation() * local;
}

Vector3 Transform::InverseTransformDirection(Vector3 world) const
{
    return Inverse(GetRotation()) * world;
}

void Transform::LookAt(Vector3 target, Vector3 up)
{
    SetRotation(Quaternion::LookRotation(target - GetPosition(), up));
}

void Transform::SetParent(Transform* newParent, bool keepWorldPose)
{
    if (newParent != parent)
        MoveTo(newParent, newParent ? nullptr : GetSceneObject().GetScene(), keepWorldPose);
}

void Transform::MoveTo(Transform* newParent, Scene* newScene, bool keepWorldPose)
{
    SceneObject& object = GetSceneObject();
    if (newParent && !ObjectTable::IsLiving(*newParent))
        throw std::logic_error(fmt::format("\"{}\" can't be moved below an object that was destroyed.", object.GetName()));
    // IsChildOf is also true for the transform itself, so that is refused too. In a ring, the
    // recursions up the parents would never end.
    if (newParent && newParent->IsChildOf(this))
        throw std::invalid_argument(fmt::format("\"{}\" can't be moved below itself.", object.GetName()));
    if (object.ending) {
        Log::Error(fmt::format("\"{}\" is being destroyed and can't be moved.", object.GetName()));
        return;
    }

    // From root to root the local pose is the world pose and needs no work. Otherwise it has to be
    // read before Attach, which changes the parent it is worked out from.
    keepWorldPose = keepWorldPose && (parent || newParent);
    const Vector3 position = keepWorldPose ? GetPosition() : Vector3();
    const Quaternion rotation = keepWorldPose ? GetRotation() : Quaternion();
    const Vector3 scale = keepWorldPose ? GetWorldScale() : Vector3();
    Attach(newParent, newScene);
    if (keepWorldPose) {
        // World scale 6 below a parent of scale 2 gives local scale 3. Below a scale of 0 the
        // result is 0 instead of a division by zero.
        const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
        const Vector3 outer = parent ? parent->GetWorldScale() : Vector3::one;
        localScale = {divide(scale.x, outer.x), divide(scale.y, outer.y), divide(scale.z, outer.z)};
        SetRotation(rotation);
        SetPosition(position);
    }
    // Needed even if no local value was written: the new parent alone changes the matrix.
    MarkMoved();
    SceneObject::UpdateActive({{&object}});
}

void Transform::Attach(Transform* newParent, Scene* newScene)
{
    // Must come first, since GetSiblings finds the old list by the parent and scene that are
    // overwritten next.
    Detach();
    parent = newParent;
    GetSceneObject().scene = newScene;
    if (Siblings* siblings = GetSiblings())
        siblings->Add(*this);
    hierarchyIsCounted = false;
}

Siblings* Transform::GetSiblings() const
{
    if (parent)
        return &parent->children;
    Scene* scene = GetSceneObject().scene;
    return scene ? &scene->roots : nullptr;
}

void Transform::Detach()
{
    ++hierarchyChanges;
    if (Siblings* siblings = GetSiblings())
        siblings->Remove(*this);
    parent = nullptr;
    GetSceneObject().scene = nullptr;
}

int Transform::GetSiblingIndex() const
{
    const Siblings* siblings = GetSiblings();
    return siblings ? static_cast<int>(std::ranges::find(siblings->Get(), this) - siblings->Get().begin()) : 0;
}

void Transform::SetSiblingIndex(int index)
{
    Siblings* siblings = GetSiblings();
    if (!siblings)
        return;
    // Out of the list first, so the index counts the others: among three siblings, 9 is clamped to
    // 2, the last place.
    siblings->Remove(*this);
    siblings->Insert(static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(siblings->Get().size()))), *this);
    hierarchyIsCounted = false;
}

bool Transform::IsChildOf(const Transform* other) const
{
    return this == other || (parent && parent->IsChildOf(other));
}

int Transform::GetHierarchyOrder() const
{
    if (!hierarchyIsCounted) {
        int count = 0;
        for (const Scene* scene : Scene::GetAll())
            CountThrough(scene->GetRoots(), count);
        hierarchyIsCounted = true;
    }
    return hierarchyOrder;
}

void Transform::CountThrough(std::span<Transform* const> transforms, int& count)
{
    for (Transform* transform : transforms) {
        // Counted before its children: the first root gets 1, its first child 2, that one's child
        // 3 and the root's second child 4.
        transform->hierarchyOrder = ++count;
        CountThrough(transform->children.Get(), count);
    }
}

void Transform::TellOfMove()
{
    moved = true;
    if (listing == Listing::Due) {
        listing = Listing::Done;
        movedTransforms->emplace_back(this);
    }
    // A child already marked stops the walk there, so many moves between two reads cost one walk.
    for (Transform* child : children.Get())
        child->MarkMoved();
}

void Transform::ListMoves()
{
    if (listing == Listing::No)
        listing = Listing::Due;
    // A mark still set would swallow the next move, so reading the matrix clears it here and in
    // the ancestors.
    GetLocalToWorld();
}

std::vector<Ref<Transform>> Transform::TakeMoved()
{
    // Two lists trade places: the one given back to ReturnMoved becomes the new, empty
    // movedTransforms, and its memory is used again.
    std::vector<Ref<Transform>> taken = std::exchange(*movedTransforms, std::exchange(*returnedList, {}));
    for (const Ref<Transform>& transform : taken)
        if (transform)
            transform->listing = Listing::Due;
    std::erase(taken, nullptr);
    return taken;
}

void ReturnMoved(std::vector<Ref<Transform>> list)
{
    list.clear();
    returnedList = std::move(list);
}

void Transform::LetGo()
{
    parent = nullptr;
    children.Clear();
}

#include "engine/Transform.described.h"
