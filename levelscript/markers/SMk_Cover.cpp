#include "levelscript/markers/SMk_Cover.h"

bool SMk_Cover::BlendToCover() const
{
    return false;
}

bool SMk_Cover::BlendToFacing() const
{
    return false;
}

bool SMk_Cover::FaceTargetDirection() const
{
    return false;
}

bool SMk_Cover::IsFlagSet(int /*flags*/) const
{
    return false;
}

std::shared_ptr<SMk_Cover> SMk_Cover::GetNextPathCover()
{
    return nullptr;
}

void SMk_Cover::PrepFromLoad() {}

void SMk_Cover::PostScenarioSetup() {}

#include "levelscript/markers/SMk_Cover.described.h"
