// Sound.h: the game's sounds, by name.
#pragma once

#include <string_view>

#include "engine/Callback.h"

class SceneObject;
class SoundBank;
struct VoiceMix;

/// Names are those of a sound or of a group, which stands for all sounds below it. What nobody has defined is silently left out, since
/// the sounds come with the content. Time is real time, so that pausing the game pauses no sound.
class Sound
{
public:
    /// Replaces all sounds. What played before stops. How sounds of the same name were set stays.
    static void Load(const SoundBank& bank);
    static bool IsLoaded();

    /// A sound with a range is heard from where the object is. If that is destroyed or deactivated, the sound stays where it was, and a
    /// looping one ends. Equal sounds that begin in the same frame are together no louder than two.
    static void Play(std::string_view name, SceneObject* object = nullptr);
    /// Sounds of the object and all below it stay where they were, and looping ones end: it is about to become something else.
    static void LeaveObjects(const SceneObject& top);
    /// With an object: only what was played for it.
    static void Stop(std::string_view name, const SceneObject* object = nullptr);
    static bool IsActive(std::string_view name, const SceneObject* object = nullptr);
    static void StopEverything(float fadeTime);

    /// These last until they are set again, and change what plays already, too.
    static void SetPaused(std::string_view name, bool paused);
    static bool IsPaused(std::string_view name);
    static void SetVolume(std::string_view name, float volume);
    static void SetPitch(std::string_view name, float pitch);
    /// Frequencies are in hertz and change within that time. 22000 and 0 filter nothing.
    static void SetLowPass(std::string_view name, float frequency, float fadeTime = 0);
    static void SetHighPass(std::string_view name, float frequency, float fadeTime = 0);

    /// Moves what plays now to that second.
    static void SetTime(std::string_view name, float time);

    /// From 0 to 1, for all sounds that know the parameter, or only for what plays now by that name and object.
    static void SetParameter(std::string_view parameter, float value);
    static void SetParameter(std::string_view name, const SceneObject* object, std::string_view parameter, float value);
    static void SetSwitch(std::string_view name, std::string_view value);

    static void AddPreset(std::string_view preset);
    static void RemovePreset(std::string_view preset);
    static bool IsPresetActive(std::string_view preset);

    /// Once a frame.
    static void Update();

    /// For developers who listen: the name of a sound, what happens to it ("begins", "ends", "is unknown"), and how it is heard just then.
    static inline Callback<void(std::string_view name, std::string_view event, const VoiceMix& mix)> observer;
};
