/*
 * Keeps an index of a rig's bones and works with the physics parts that the CharacterColliderSets
 * on the same object describe. The index is filled by the first FindBone and also serves
 * ReparentObjects, which hangs loose objects on the rig.
 */
#include "world/characters/CharacterAvatarRoot.h"

#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "world/characters/CharacterColliderSetup.h"
#include "world/characters/FigureObjects.h"
#include "world/characters/death/RagdollDeath2.h"

Transform* CharacterAvatarRoot::FindBone(std::string_view name)
{
    // Assigning overwrites, so the last bone of a name stays.
    if (bones.empty())
        FigureObjects::VisitBones(GetSceneObject(), [&](const SceneObject& object) { bones[object.GetName()] = &object.GetTransform(); });
    const auto found = bones.find(std::string(name));
    return found == bones.end() ? nullptr : found->second.Get();
}

const CharacterColliderSetup* CharacterAvatarRoot::GetCollidersHigh() const
{
    const auto* sets = GetSceneObject().GetComponent<CharacterColliderSets>();
    return sets ? sets->collidersHigh.Get() : nullptr;
}

void CharacterAvatarRoot::SetupColliders()
{
    const CharacterColliderSetup* setup = GetCollidersHigh();
    if (!setup)
        return;
    setup->CopyCollisionComponentsToCharacter(GetSceneObject());
    setup->CopyRigidBodyComponentsToCharacter(GetSceneObject());
    // Joints link bodies, so they come after those.
    setup->CopyCharacterJointComponentsToCharacter(GetSceneObject());
    validColliderSet = true;
}

const Map<std::string, Ref<SceneObject>>* CharacterAvatarRoot::GetColliderBoneMap()
{
    const CharacterColliderSetup* setup = GetCollidersHigh();
    if (!setup)
        return nullptr;
    // An empty map counts as not yet built, so the next call tries again.
    if (colliderBones.empty())
        colliderBones = setup->BuildColliderBoneMap(GetSceneObject());
    return &colliderBones;
}

void CharacterAvatarRoot::ReleaseRagDoll()
{
    auto* death = GetSceneObject().GetComponent<RagdollDeath2>();
    if (!death)
        return;
    // The reference is cleared first, so the component no longer points to the puppet when its own
    // turn comes.
    if (const auto puppet = std::exchange(death->ragwalker, nullptr))
        World::Destroy(&puppet->GetSceneObject());
    World::Destroy(death);
}

void CharacterAvatarRoot::ReparentObjects()
{
    // The search starts one level up to reach objects beside the rig; a rig without a parent is
    // searched alone. Objects whose bone isn't found stay where they are.
    const Transform* figure = GetTransform().GetParent();
    for (const auto* object : (figure ? figure : &GetTransform())->GetSceneObject().GetComponentsInChildren<MoveObjectToRig>(true))
        if (Transform* bone = FindBone(object->targetBoneName))
            object->GetTransform().SetParent(bone);
}

#include "world/characters/CharacterAvatarRoot.described.h"
