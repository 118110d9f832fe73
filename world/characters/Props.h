// Props.h: things that figures carry without being part of them, such as shields.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class Animator;

/// Tells the prop's own animator whether it is in use.
class PropAnimController : public Component
{
    REFLECTED_OBJECT(PropAnimController)

public:
    Ref<Animator> anim;
    TRANSIENT bool propActive = false;

    void Activate() { SetActive(true); }
    void Deactivate() { SetActive(false); }
    /// Only one that is active.
    void DestroyProp();

private:
    void SetActive(bool active);
};

/// Follows a bone without hanging on it.
class PropBoneTracker final : public Component
{
    REFLECTED_OBJECT(PropBoneTracker)

public:
    Ref<Transform> trackerTransform; ///< the bone
    Ref<Transform> rotTransform;     ///< turns the offset; the bone, if it's null
    bool track = true;
    bool keepUpright = false; ///< doesn't turn
    Vector3 vOffset;

    void StopTracking() { track = false; }

    void EachFrameLate() override;
};

/// Hides parts of a prop at times.
class PropVisibility final : public Component
{
    REFLECTED_OBJECT(PropVisibility)

public:
    // Whose props these rules are for. Those of others are shown
    bool affectPlayerVisibility = false;
    bool affectNonPlayerVisibility = false;

    bool visibleInGame = true;
    bool visibleInCutscenes = true;
    bool visibleInDeathCam = true; ///< while the kill camera follows a shot
    std::vector<Ref<SceneObject>> hideshowList;
    TRANSIENT bool isPlayer = false; ///< its owner
    TRANSIENT bool isVisible = true;

    void Initialise(bool ownerIsPlayer);
    /// Touches the list only when something changes, so that others may switch its objects in between.
    void UpdateVisibility();

    void EachFrame() override { UpdateVisibility(); }

private:
    bool IsWanted() const;
};

/// A skinned prop bends with the bones of a figure.
class RemapPropToRig final : public Component
{
    REFLECTED_OBJECT(RemapPropToRig)

public:
    Ref<SceneObject> targetRigMesh; ///< has a renderer with these bones

    void DoRemap();

    void WhenStarted() override { DoRemap(); }
};
