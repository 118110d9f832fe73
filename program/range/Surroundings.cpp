/*
 * Starts loading the scenes listed in the SceneCollection on the same object.
 */
#include "program/range/Surroundings.h"

#include "engine/SceneObject.h"
#include "sceneio/scenes/SceneCollection.h"

void Surroundings::WhenStarted()
{
    GetSceneObject().RequireComponent<SceneCollection>().LoadAsync(true);
}

#include "program/range/Surroundings.described.h"
