#include "levelscript/markers/SMk_Base.h"

#include "levelscript/markers/MarkUp.h"

MarkUp* SMk_Base::MarkUpVal() const
{
    return markUpVal;
}

void SMk_Base::SetMarkUpVal(MarkUp* marker)
{
    markUpVal = marker;
    if (marker)
        marker->smkOwner = shared_from_this();
}

void SMk_Base::UpdateMarkupTransforms() {}

void SMk_Base::PrepFromLoad() {}

void SMk_Base::PostScenarioSetup() {}

#include "levelscript/markers/SMk_Base.described.h"
