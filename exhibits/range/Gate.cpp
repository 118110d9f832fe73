/*
 * Plays the component's sound at its own object when a timeline event fires.
 */
#include "exhibits/range/Gate.h"

#include "engine/SceneObject.h"
#include "engine/sound/Sound.h"

void SoundAtEvent::FireEvent(const TimelineEventCallbackData& /*data*/)
{
    Sound::Play(sound, &GetSceneObject());
}

#include "exhibits/range/Gate.described.h"
