/*
 * Carries what a text says about a figure over to its brain, in two steps. InitialiseAction fills
 * the overrides and the brain's plain fields; PostCharacterSetup then does what touches the figure
 * itself: status, materials, scale, HUD mark and animator. Both begin with AlertWithAll, so that
 * an alert raised between the two still counts.
 */
#include "ai/character/AIAction_SetBrainProperties.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/character/BrainMarker.h"
#include "ai/character/BrainOverrides.h"
#include "core/ScratchList.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/physics/Collider.h"
#include "levelscript/BeaconManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"

static const AIActionRegistration<AIAction_SetBrainProperties> brainProperties("brain");

void AIAction_SetBrainProperties::AlertWithAll()
{
    // Without a manager the status stays as the text gave it. An empty status is turned into
    // "Alert" too, so PostCharacterSetup then has one to set.
    BeaconManager* beacons = BeaconManager::NullableInstance();
    if (beacons && beacons->AllBrainsAlerted() && status != "Asleep")
        status = "Alert";
}

void AIAction_SetBrainProperties::InitialiseAction()
{
    AlertWithAll();
    removeMeFromBrain = true;
    AIBrain& brain = OwnerBrain();
    *brain.overrides = {.weaponID = weaponID,
                        .weaponKey = weaponKey,
                        .weaponType = weaponType,
                        .weaponSkinID = weaponSkinID,
                        .bulletSkinID = bulletSkinID,
                        .tagID = tagID,
                        .animSet = animSet,
                        .weaponEX = weaponEx,
                        .canWeaponSwitch = canWeaponSwitch,
                        .friendlyWarning = friendlyWarning,
                        .aimDirection = aimDirection,
                        .aimClamp = aimClamp};
    brain.marker->canTag = canTag;
    // SetLayerHint keeps the first hint it gets, so this one has no effect where the brain already
    // holds another.
    brain.SetLayerHint(layer);
    brain.isEnemy = isEnemy;
    brain.brainActive = brainActive;
    brain.stairSpeedMult = stairSpeed;
    brain.hasPathBrainHint = hasPathBrain;
    brain.remapBrainAudio = audio.empty() ? remapBrainAudio : audio;
}

void AIAction_SetBrainProperties::PostCharacterSetup()
{
    AlertWithAll();
    AIBrain& brain = OwnerBrain();
    // An empty status leaves the brain's present state alone.
    if (AIBrainStatus* brainStatus = status.empty() ? nullptr : brain.BrainStatus()) {
        // Whatever state it was in, the change to the named one starts from Unset.
        brainStatus->currentState = AIStatus::Unset;
        brainStatus->NotifyStatusChange(status);
    }
    if (cutscene)
        SetupCutsceneMaterials();
    brain.GetTransform().SetLocalScale(Vector3::one * scale);
    if (hud)
        AttachHUD();
    // Goes before the parameters below, as they are meant for the controller that is in place
    // afterwards.
    brain.SetAnimController();
    // 0 is a valid animation; only numbers below it mean none.
    Animator* animator = spawnAnim >= 0 ? brain.OwnerAnim() : nullptr;
    if (animator) {
        animator->SetNumber(Animator::HashOf("spawnType"), static_cast<float>(spawnAnim));
        animator->SetFlag(Animator::HashOf("trSpawn"));
        // Moves the animator on by this frame's time, so that the trigger just set is worked on
        // now.
        animator->Advance(Time::delta);
    }
}

void AIAction_SetBrainProperties::AttachHUD()
{
    constexpr float highest = 0.2f; // Above the middle of the head, in metres.
    AIBrain& brain = OwnerBrain();
    CharController* figure = brain.OwnerChar();
    Transform* head = figure ? figure->GetAnimBone(AnimBoneID::Head) : nullptr;
    const auto* collider = head ? head->GetSceneObject().GetComponent<Collider>() : nullptr;
    // Half the collider's height, but no more than the limit: extents of 0.12 give 0.12, extents
    // of 0.3 give 0.2. With a hudYOffset of 0.1 the mark then sits at 0.22 or 0.3. Without a head
    // or collider only the offset counts.
    const float height = collider ? std::min(collider->GetBounds().extents.y, highest) : 0;
    GameHUDManager::Instance()->AttachEnemyHUD(brain, head ? *head : brain.GetTransform(), {0, height + hudYOffset, 0});
}

void AIAction_SetBrainProperties::SetupCutsceneMaterials()
{
    for (Renderer* renderer : GetComponentsInChildren<Renderer>(OwnerBrain().GetSceneObject(), true))
        for (std::size_t part = 0; part < renderer->materials.size(); ++part)
            if (Material* material = renderer->GetOwnMaterial(part))
                material->SetKeyword("CUTSCENE_ON", true);
}

#include "ai/character/AIAction_SetBrainProperties.described.h"
