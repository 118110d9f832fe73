/*
 * Connects sounds to objects in the scene. An AudioSource owns at most one voice and passes its
 * settings on late in each frame, when the listener also reports its place; a SoundTrigger plays
 * while it is enabled.
 */
#include "engine/sound/AudioComponents.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioOutput.h"
#include "engine/sound/Sound.h"
#include "engine/sound/Voice.h"

void AudioListener::EachFrameLate()
{
    AudioOutput::SetListener(GetTransform().GetPosition(), GetTransform().GetRotation());
}

AudioSource::AudioSource() = default;
// Defined here, where Voice is complete, as unique_ptr needs to delete it.
AudioSource::~AudioSource() = default;

void AudioSource::Play()
{
    // The start time counts for one Play only. Without a clip, or while inactive, the former voice
    // is left as it is.
    if (clip && IsActiveAndEnabled())
        voice = std::make_unique<Voice>(*clip, looping, std::exchange(startTime, 0));
}

void AudioSource::Stop()
{
    voice = nullptr;
    startTime = 0;
}

bool AudioSource::IsPlaying() const
{
    return voice && !voice->IsOver();
}

float AudioSource::GetTime() const
{
    return voice ? voice->GetTime() : startTime;
}

void AudioSource::SetTime(float newTime)
{
    if (IsPlaying())
        voice->SetTime(newTime);
    else
        startTime = newTime;
}

void AudioSource::EachFrameLate()
{
    if (!voice)
        return;
    VoiceMix mix{.volume = volume, .pitch = pitch * speed, .paused = speed <= 0};
    // Without a range the mix gets no position.
    if (range > 0) {
        mix.position = GetTransform().GetPosition();
        mix.range = range;
    }
    voice->Update(mix, Time::unscaledDelta);
}

void SoundTrigger::WhenEnabled()
{
    Sound::Play(sound, &GetSceneObject());
}

void SoundTrigger::WhenDisabled()
{
    Sound::Stop(sound, &GetSceneObject());
}

#include "engine/sound/AudioComponents.described.h"
