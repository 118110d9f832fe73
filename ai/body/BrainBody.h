// BrainBody.h: what a brain knows of its figure, and of that one's animations, aim and burden. It ends with each life.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Map.h"
#include "engine/Math.h"
#include "engine/Ref.h"

class AIPathBrain;
class Animator;
class AnimatorController;
class BrainTargetPositions;
class CharController;
class CharacterSkinInstance;
class DeathAnimatorController;
class RagdollDeath2;
class Rigidbody;
class SceneObject;
class Transform;

struct BrainBody {
    REFLECTED(BrainBody)

    struct BoneRotation {
        REFLECTED(BoneRotation)

        Ref<Transform> bone;
        Quaternion rotation;
    };

    /// Of an object that has left the figure.
    struct Place {
        REFLECTED(Place)

        Ref<Transform> parent;
        Vector3 position;
        Quaternion rotation;
    };

    Ref<CharController> figure; ///< once it was asked for, like the next
    Ref<AIPathBrain> pathBrain;
    std::optional<int> layerHint;

    Ref<CharacterSkinInstance> skin;
    Ref<RagdollDeath2> ragdollDeath; ///< null if it has none, as the next one
    Ref<DeathAnimatorController> deathAnimator;
    Ref<Rigidbody> mapCollisionBody; ///< of its rig; null until that is to fall
    Ref<Animator> animator;
    Ref<AnimatorController> firstController; ///< that the animator had before this life
    Ref<AnimatorController> animController;  ///< null until this life has got one
    Ref<AnimatorController> requestedAnimController;
    Ref<AnimatorController> previousAnimController;
    std::vector<std::int32_t> animParameters; ///< that the controller has
    // By Animator::HashOf: the clips that the controller plays in place of others, and the names of all these.
    Map<std::int32_t, std::int32_t> stopAnimRemaps;
    Map<std::int32_t, std::string> stopAnimHashToName;

    Vector3 vAnimMovement; ///< in this frame, in metres
    Quaternion qAnimRotation;
    float animMovementSpeed = 0; ///< the length of vAnimMovement
    float animMovementScale = 1;

    bool isRendering = true;
    std::optional<std::string> enemyTypeID; ///< once it was asked for, like the next
    std::optional<std::string> enemyAudioSuffix;

    std::vector<BoneRotation> ikPassBoneRotations;
    Vector3 lookAtPosition;
    float lookAtWeight = 0;
    bool lookAtSet = false; ///< for the next pose

    Ref<BrainTargetPositions> targetPositions; ///< null if it has none
    int targetPositionIndex = 0;               ///< whose turn it is

    std::vector<Ref<SceneObject>> propObjects;
    Ref<Animator> unparentedAnimator; ///< null while it moves with the figure
    Place unparentedFrom;
};
