#include "world/characters/CharacterAvatarRoot.h"

#include "engine/animation/Animator.h"
#include "world/characters/CharacterColliderSetup.h"
#include "world/characters/FigureObjects.h"

Transform* CharacterAvatarRoot::FindBone(std::string_view name)
{
    if (bones.empty())
        FigureObjects::VisitBones(GetSceneObject(), [&](const SceneObject& object) { bones[object.GetName()] = &object.GetTransform(); });
    const auto found = bones.find(std::string(name));
    return found == bones.end() ? nullptr : found->second.Get();
}

void CharacterAvatarRoot::SetupColliders()
{
    const auto* sets = GetSceneObject().GetComponent<CharacterColliderSets>();
    if (!sets || !sets->collidersHigh)
        return;
    sets->collidersHigh->CopyCollisionComponentsToCharacter(GetSceneObject());
    sets->collidersHigh->CopyRigidBodyComponentsToCharacter(GetSceneObject());
    sets->collidersHigh->CopyCharacterJointComponentsToCharacter(GetSceneObject());
}

void CharacterAvatarRoot::ReparentObjects()
{
    const Transform* figure = GetTransform().GetParent();
    for (const auto* object : (figure ? figure : &GetTransform())->GetSceneObject().GetComponentsInChildren<MoveObjectToRig>(true))
        if (Transform* bone = FindBone(object->targetBoneName))
            object->GetTransform().SetParent(bone);
}

#include "world/characters/CharacterAvatarRoot.described.h"
