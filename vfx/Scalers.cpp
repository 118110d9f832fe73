/*
 * Sets sizes from other sizes, as the inverse of another object's or on a way from one to another
 * over time, and switches objects off at or below a limit.
 */
#include "vfx/Scalers.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"

void InverseScaler::EachFrameLate()
{
    const float scale = inverseTransform ? inverseTransform->GetLocalScale().x : 0;
    // Only x counts, so 4 there gives 0.25 here on all axes. At 0, or with no object, the size
    // stays as it was.
    if (scale != 0)
        GetTransform().SetLocalScale(Vector3::one / scale);
}

void ScaleOverSingleFrame::WhenEnabled()
{
    lerpvalue = 0;
    Apply();
}

void ScaleOverSingleFrame::EachFrame()
{
    if (IsNear(scalevalue, maxscalevalue))
        return;
    lerpvalue += lerpSpeed * Time::delta;
    Apply();
}

void ScaleOverSingleFrame::Apply()
{
    scalevalue = Lerp(minscalevalue, maxscalevalue, lerpvalue);
    if (scaledObject)
        scaledObject->SetLocalScale(scalevalue);
}

void DisableObjectScaled::WhenEnabled()
{
    const bool isLarge = GetTransform().GetWorldScale().x > minimumscale;
    for (SceneObject* control : uicontrols)
        if (control)
            control->SetActive(isLarge);
}

#include "vfx/Scalers.described.h"
