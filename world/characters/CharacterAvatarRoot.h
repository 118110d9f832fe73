// CharacterAvatarRoot.h: finds the bones of a figure by their names.
#pragma once

#include <string_view>
#include <unordered_map>

#include "engine/Component.h"
#include "engine/Map.h"

class Animator;
class CharacterColliderSetup;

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
    /// Whether it has got any.
    bool ValidColliderSet() const { return validColliderSet; }
    /// The bones that have these, by their names. Null if there are no sets.
    const Map<std::string, Ref<SceneObject>>* GetColliderBoneMap();
    /// For good: the figure can't fall any more.
    void ReleaseRagDoll();
    /// Hangs each object that has a MoveObjectToRig, here or beside the rig, on its bone.
    void ReparentObjects();

private:
    /// Null without one.
    const CharacterColliderSetup* GetCollidersHigh() const;

    STORED bool validColliderSet = false;
    Map<std::string, Ref<SceneObject>> colliderBones;      ///< empty until somebody asks
    std::unordered_map<std::string, Ref<Transform>> bones; ///< empty until somebody asks
};

/// On an object that belongs to a bone, but is part of something else. It stays where it is in the world.
class MoveObjectToRig final : public Component
{
    REFLECTED_OBJECT(MoveObjectToRig)

public:
    std::string targetBoneName;
};
