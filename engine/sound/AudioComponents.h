// AudioComponents.h: scene objects that hear and sound.
#pragma once

#include <memory>

#include "engine/Component.h"

class AudioClip;
class Voice;

/// The player's ears. There should be one.
class AudioListener final : public Component
{
    REFLECTED_OBJECT(AudioListener)

public:
    /// After everything has moved.
    static constexpr int frameOrder = 1000;
    void EachFrameLate() override;
};

/// Plays one clip, for timelines. Everything else is a sound by name, which the mixer reaches.
class AudioSource final : public Component
{
    REFLECTED_OBJECT(AudioSource)

public:
    AudioSource();
    ~AudioSource() override;

    /// From the time that was set, or from the beginning.
    void Play();
    /// The next playing begins at the beginning.
    void Stop();
    bool IsPlaying() const;
    /// In seconds of the clip.
    float GetTime() const;
    void SetTime(float newTime);

    void EachFrameLate() override;
    void WhenDisabled() override { Stop(); }

    Ref<AudioClip> clip;
    float volume = 1;
    float pitch = 1;
    TRANSIENT float speed = 1; ///< of the time that it follows, which also changes how high it sounds. At 0 it pauses
    bool looping = false;
    float range = 0; ///< in metres; 0 is heard everywhere

private:
    float startTime = 0;
    std::unique_ptr<Voice> voice;
};

/// Plays a sound while it is enabled.
class SoundTrigger final : public Component
{
    REFLECTED_OBJECT(SoundTrigger)

public:
    void WhenEnabled() override;
    void WhenDisabled() override;

    std::string sound;
};
