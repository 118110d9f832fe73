/*
 * Uses the scene object's instance id as the number of the health carrier.
 */
#include "world/weapons/DestructionBase.h"

#include "engine/SceneObject.h"

int DestructionBase::GetID() const
{
    return GetSceneObject().GetInstanceId();
}

#include "world/weapons/DestructionBase.described.h"
