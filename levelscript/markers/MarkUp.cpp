#include "levelscript/markers/MarkUp.h"

#include "engine/SceneObject.h"
#include "levelscript/markers/SMk_Base.h"

bool MarkUpOwner::ClaimMarkup(MarkUp& /*marker*/)
{
    return false;
}

void MarkUpOwner::ReleaseMarkups() {}

#include "levelscript/markers/MarkUp.described.h"
