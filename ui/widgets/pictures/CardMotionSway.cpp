/*
 * Turns the card anew in each late frame by a sine about x and a cosine about y, both computed
 * from a phase plus the unscaled time since it was enabled.
 */
#include "ui/widgets/pictures/CardMotionSway.h"

#include "core/Rand.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"

void CardMotionSway::WhenEnabled()
{
    time = 0;
    if (smallrotate)
        GetTransform().SetLocalRotation(Quaternion::identity);
    // 0 means not chosen, so a phase once set survives being enabled again.
    if (random == 0)
        random = smallrotate ? Rand::RandomFloat(5) : float(Rand::RandomInt(90));
}

void CardMotionSway::EachFrameLate()
{
    time += Time::unscaledDelta;
    GetTransform().SetLocalRotation(
        Quaternion::Euler({std::sin(random + time * timeScaleX) * valueScaleX, std::cos(random + time * timeScaleY) * valueScaleY, 0}));
}

void CardMotionSway::SetForLoadout()
{
    valueScaleX = 0.5f;
    GetTransform().SetLocalRotation(Quaternion::identity);
}

#include "ui/widgets/pictures/CardMotionSway.described.h"
