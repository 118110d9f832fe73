// SoundBank.h: what the names of sounds stand for.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Object.h"

class AudioClip;

/// How a parameter from 0 to 1 changes a sound: evenly between the two values.
struct SoundParameter {
    REFLECTED(SoundParameter)

    std::string name;
    float volumeAt0 = 1;
    float volumeAt1 = 1;
    float pitchAt0 = 1;
    float pitchAt1 = 1;
};

/// A sound, or a group of sounds: one without clips. Whatever happens to a group happens to all below it.
struct SoundDefinition {
    REFLECTED(SoundDefinition)

    std::string name;
    std::string group;                 ///< empty for the topmost
    std::vector<Ref<AudioClip>> clips; ///< played in turn
    std::string switchName;            ///< of a switch that chooses other clips
    std::map<std::string, std::vector<Ref<AudioClip>>> clipsBySwitch;
    std::vector<SoundParameter> parameters;
    float volume = 1;
    float pitch = 1;
    bool looping = false;
    float shortestInterval = 0; ///< in seconds: what comes sooner after the last one of this name is left out
    float range = 0;            ///< in metres, for sounds that have a place in the world
};

/// While it is on, the sounds and groups named are that many times as loud.
struct SoundPreset {
    REFLECTED(SoundPreset)

    std::string name;
    float fadeTime = 0; ///< in seconds, for both on and off
    std::map<std::string, float> volumes;
};

/// An asset, which the content holds as JSON.
class SoundBank final : public Object
{
    REFLECTED_OBJECT(SoundBank)

public:
    std::vector<SoundDefinition> sounds;
    std::vector<SoundPreset> presets;
};
