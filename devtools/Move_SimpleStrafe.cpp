/*
 * Turns the arrow keys into a direction in each frame, eases towards it and hands it to the
 * animator that WhenStarted has found.
 */
#include "devtools/Move_SimpleStrafe.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

/// The first counts if both are held.
float GetDirection(KeyCode positive, KeyCode negative)
{
    return Input::IsHeld(positive) ? 1.f : Input::IsHeld(negative) ? -1.f : 0.f;
}

} // namespace

void Move_SimpleStrafe::WhenStarted()
{
    anim = &GetSceneObject().RequireComponent<Animator>();
}

void Move_SimpleStrafe::EachFrame()
{
    // Left and up together give (1, 1), which isn't shortened to length 1.
    const Vector2 targetMove{GetDirection(KeyCode::LeftArrow, KeyCode::RightArrow), GetDirection(KeyCode::UpArrow, KeyCode::DownArrow)};
    // velMove has to last from frame to frame, as SmoothDamp goes on from the speed that it left
    // there.
    currentMove = smoothTime > 0 ? SmoothDamp(currentMove, targetMove, velMove, smoothTime, Time::delta) : targetMove;
    anim->SetNumber(AnimationConstants::animVAR_DirLR, currentMove.x);
    anim->SetNumber(AnimationConstants::animVAR_DirFB, currentMove.y);
}

#include "devtools/Move_SimpleStrafe.described.h"
