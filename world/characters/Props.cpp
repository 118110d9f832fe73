/*
 * Components for carried things. One passes an in-use flag to an animator, one copies a bone's
 * place, one switches objects by cutscene and camera, and one hands its skinned mesh to
 * CharacterManager with the figure's renderer as the source of bones. They work on their own and
 * don't call each other.
 */
#include "world/characters/Props.h"

#include "engine/SceneObject.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "world/characters/CharacterManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/cameras/CameraManager.h"

void PropAnimController::SetActive(bool active)
{
    if (!anim || propActive == active)
        return;
    anim->SetFlag(AnimationConstants::animVAR_propActivae, active);
    propActive = active;
}

void PropAnimController::DestroyProp()
{
    if (!anim || !propActive)
        return;
    // Clearing propActive makes a second call do nothing and lets a later Activate pass the check
    // in SetActive.
    anim->SetFlag(AnimationConstants::animTR_propDestroy);
    propActive = false;
}

void PropBoneTracker::EachFrameLate()
{
    if (!track || !trackerTransform)
        return;
    const Quaternion turn = (rotTransform ? rotTransform : trackerTransform)->GetRotation();
    // The offset counts in the axes of the turning transform, so it swings round with it even when
    // keepUpright holds the prop itself still.
    GetTransform().SetPosition(trackerTransform->GetPosition() + turn * vOffset);
    GetTransform().SetRotation(keepUpright ? Quaternion::identity : trackerTransform->GetRotation());
}

void PropVisibility::Initialise(bool ownerIsPlayer)
{
    isPlayer = ownerIsPlayer;
    UpdateVisibility();
}

bool PropVisibility::IsWanted() const
{
    if (!(isPlayer ? affectPlayerVisibility : affectNonPlayerVisibility))
        return true;
    if (CutsceneManager::IsPlaying())
        return visibleInCutscenes;
    CameraManager* cameras = CameraManager::Instance();
    return cameras && cameras->CameraShowing(CameraManager::cameraProjectile) ? visibleInDeathCam : visibleInGame;
}

void PropVisibility::UpdateVisibility()
{
    // isVisible starts as true, so a first call that wants the prop shown leaves the list alone.
    if (const bool wanted = IsWanted(); wanted != isVisible) {
        isVisible = wanted;
        for (const Ref<SceneObject>& object : hideshowList)
            if (object)
                object->SetActive(wanted);
    }
}

void RemapPropToRig::DoRemap()
{
    auto* target = targetRigMesh ? targetRigMesh->GetComponent<SkinnedMeshRenderer>() : nullptr;
    auto* own = GetSceneObject().GetComponent<SkinnedMeshRenderer>();
    if (!target || !own)
        return;
    own->updateWhenOffscreen = true;
    CharacterManager::RemapSkinParts(*own, {target});
}

#include "world/characters/Props.described.h"
