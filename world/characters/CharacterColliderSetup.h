// CharacterColliderSetup.h: colliders, bodies and joints that are made once, and that all figures of a rig get on their bones.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Map.h"

class Collider;

struct ColliderPart {
    REFLECTED(ColliderPart)

    Ref<Collider> collider; ///< its object also has the body and the joint, if there are any
    std::string boneName;
    std::string jointParentRigidBodyName; ///< the bone whose body the joint hangs on
};

/// On the top of a template, which has an object below it for each collider.
class CharacterColliderSetup final : public Component
{
    REFLECTED_OBJECT(CharacterColliderSetup)

public:
    Ref<SceneObject> sourceCharacter; ///< a figure outside this template, whose colliders the build copies into it. Null keeps the parts
    std::vector<ColliderPart> colliders;

    CALLABLE void OnWillSaveScene() { ProcessSourceCharacter(); }
    void ProcessSourceCharacter();

    // Bones that the figure lacks are left out, and so are those of its ragdoll. What a bone has already is changed.

    void CopyCollisionComponentsToCharacter(SceneObject& figure) const;
    /// They follow the animation.
    void CopyRigidBodyComponentsToCharacter(SceneObject& figure) const;
    /// After the bodies.
    void CopyCharacterJointComponentsToCharacter(SceneObject& figure) const;
    /// Those that get a collider, by their names.
    Map<std::string, Ref<SceneObject>> BuildColliderBoneMap(SceneObject& figure) const;
};

/// On a figure, or on its rig.
class CharacterColliderSets final : public Component
{
    REFLECTED_OBJECT(CharacterColliderSets)

public:
    Ref<CharacterColliderSetup> collidersHigh;

    /// Puts the colliders back to what the template says.
    void RecreateColliderSets();
};
