/*
 * Makes a puddle and runs its controller whenever the last one is gone, which current shows by
 * being null.
 */
#include "exhibits/effects/Leak.h"

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "vfx/look/PuddleShaderController.h"

void Leak::EachFrame()
{
    if (current || !puddle)
        return;
    current = &World::Instantiate(*puddle, &GetTransform());
    current->RequireComponent<PuddleShaderController>().RunController();
}

#include "exhibits/effects/Leak.described.h"
