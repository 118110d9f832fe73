/*
 * Turns a mouse drag into a stick position and lets the flight animation of a figure follow it.
 * Each physics step reads the pointer into vOffset, moves vCOffset a share of the way there, and
 * hands that to the animator and to the root's rotation. WhenPosed then corrects bones on top of
 * the pose, either towards an object or after the root's pitch.
 */
#include "devtools/TestJetpackAnims.h"

#include "engine/SceneObject.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "world/characters/animation/AnimationConstants.h"

void TestJetpackAnims::WhenStarted()
{
    constexpr float fullWay = 0.125f; // Of the screen.
    vScale = {1 / (static_cast<float>(Screen::width) * fullWay), 1 / (static_cast<float>(Screen::height) * fullWay)};
}

void TestJetpackAnims::EachPhysicsStep()
{
    ReadPointer();
    vCOffset = slerp ? Slerp(vCOffset, vOffset, lerpRate) : Lerp(vCOffset, vOffset, lerpRate);
    if (anim) {
        anim->SetNumber(AnimationConstants::animVAR_DirLR, vCOffset.x);
        anim->SetNumber(AnimationConstants::animVAR_DirFB, vCOffset.y);
    }
    // The pitch is 0 with the stick in the middle and grows towards one orientation or the other:
    // y = 0.5 gives half of orientation2.x. The roll is a blend instead, so x = 0 gives the mean
    // of both z.
    if (adjustPitchAndBank && rootTransform)
        rootTransform->SetRotation(
            Quaternion::Euler(std::max(-vCOffset.y, 0.f) * orientation1.x + std::max(vCOffset.y, 0.f) * orientation2.x, orientation1.y,
                              Lerp(orientation1.z, orientation2.z, (vCOffset.x + 1) / 2)));
}

void TestJetpackAnims::ReadPointer()
{
    const Vector2 pointer = Input::GetMousePosition();
    const bool isHeld = Input::IsHeld(KeyCode::Mouse0);
    // The exchange runs only while the button is held, so the first held step just marks where the
    // drag begins. On release the flag is cleared below, and the stick goes back to the middle.
    if (isHeld && !std::exchange(isDragging, isHeld)) {
        vDownPos = pointer;
        return;
    }
    isDragging = isHeld;
    const Vector2 way = isHeld ? pointer - vDownPos : Vector2();
    vOffset = {std::clamp(way.x * vScale.x, -1.f, 1.f), std::clamp(way.y * vScale.y, -1.f, 1.f), 0};
}

void TestJetpackAnims::WhenPosed(int layer)
{
    if (!anim)
        return;
    const HumanBones& bones = anim->bones;
    if (testLookAt) {
        if (lookAtObject && useVantorIKLookAt)
            bones.LookAt(lookAtObject->GetPosition(), 1, 1, 0);
        else if (lookAtObject)
            LookAtObject();
    } else if (layer == 0) {
        constexpr float level = 90;
        for (const Ref<Transform>& bone : correctPitchBones)
            if (bone)
                bone->SetRotation(Quaternion::Euler(level, 0, 0));
        if (bones.chest && rootTransform)
            bones.chest->SetLocalRotation(Quaternion::Euler(rootTransform->GetRotation().GetEuler().x, 0, 0));
    }
}

void TestJetpackAnims::LookAtObject() const
{
    const HumanBones& bones = anim->bones;
    if (!bones.head || !bones.chest)
        return;
    // Measured from the head, though it is the chest that turns.
    const Vector3 direction = Normalize(lookAtObject->GetPosition() - bones.head->GetPosition());
    const Quaternion look = Quaternion::LookRotation(direction, Cross(direction, GetTransform().GetRight()));
    bones.chest->SetLocalRotation(Inverse(GetTransform().GetRotation()) * look);
}

#include "devtools/TestJetpackAnims.described.h"
