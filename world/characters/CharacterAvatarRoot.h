// CharacterAvatarRoot.h: finds the bones of a figure by their names.
#pragma once

#include <string_view>
#include <unordered_map>

#include "engine/Component.h"

class Animator;

/// On the top object of a rig.
class CharacterAvatarRoot final : public Component
{
    REFLECTED_OBJECT(CharacterAvatarRoot)

public:
    Ref<Animator> avatarAnimator; ///< null if the first one below is meant

    /// Null if there is none. Bones that are added after the first call aren't found. Of several the last one counts; those of the ragdoll
    /// don't.
    Transform* FindBone(std::string_view name);
    /// Gives the bones the colliders, bodies and joints of the CharacterColliderSets beside it, if there are any.
    void SetupColliders();
    /// Hangs each object that has a MoveObjectToRig, here or beside the rig, on its bone.
    void ReparentObjects();

private:
    std::unordered_map<std::string, Ref<Transform>> bones; ///< empty until somebody asks
};

/// On an object that belongs to a bone, but is part of something else. It stays where it is in the world.
class MoveObjectToRig final : public Component
{
    REFLECTED_OBJECT(MoveObjectToRig)

public:
    std::string targetBoneName;
};
