#include "levelscript/markers/SMk_Interact.h"

#include "engine/SceneObject.h"
#include "timeline/TimelineController.h"

Transform* SMk_Interact::InteractPoint() const
{
    return nullptr;
}

void SMk_Interact::PrepFromLoad() {}

void SMk_Dressing::PrepFromLoad() {}

#include "levelscript/markers/SMk_Interact.described.h"
