/*
 * Plays its sound at this object when a timeline fires the event.
 */
#include "program/range/Gate.h"

#include "engine/SceneObject.h"
#include "engine/sound/Sound.h"

void SoundAtEvent::FireEvent(const TimelineEventCallbackData& /*data*/)
{
    Sound::Play(sound, &GetSceneObject());
}

#include "program/range/Gate.described.h"
