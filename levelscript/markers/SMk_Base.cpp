/*
 * Ties a scenario's record to its marker in the level, and copies the marker's place back into the
 * record.
 */
#include "levelscript/markers/SMk_Base.h"

#include "engine/SceneObject.h"
#include "levelscript/markers/MarkUp.h"

MarkUp* SMk_Base::MarkUpVal() const
{
    return markUpVal;
}

void SMk_Base::SetMarkUpVal(MarkUp* marker)
{
    markUpVal = marker;
    // The record must already belong to a shared_ptr, or shared_from_this throws. A null marker
    // leaves the former one's smkOwner as it was.
    if (marker)
        marker->smkOwner = shared_from_this();
}

void SMk_Base::UpdateMarkupTransforms()
{
    if (!markUpVal)
        return;
    markUpPos = markUpVal->GetTransform().GetPosition();
    markupRot = markUpVal->GetTransform().GetRotation().GetEuler();
}

void SMk_Base::PrepFromLoad()
{
    if (markUpVal && !startActive)
        markUpVal->GetSceneObject().SetActive(false);
}

void SMk_Base::PostScenarioSetup() {}

#include "levelscript/markers/SMk_Base.described.h"
