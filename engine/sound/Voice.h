// Voice.h: one playing of a clip.
#pragma once

#include <memory>
#include <optional>

#include "engine/Math.h"
#include "engine/Ref.h"

class AudioClip;

/// How a voice sounds just now.
struct VoiceMix {
    float volume = 1;
    float pitch = 1;       ///< 2 is an octave higher and twice as fast
    float lowPass = 22000; ///< sounds above this many hertz fade away
    float highPass = 0;    ///< and those below this
    bool paused = false;
    std::optional<Vector3> position = {}; ///< without one it is heard everywhere
    float range = 100;                    ///< in metres; nobody hears it from further away

    /// How much of the volume reaches the player's ears, from 0 to 1.
    float GetNearness() const;
};

/// It has its own clock, so that its time is true even where nothing can be heard. The device plays a limited number at once, so a voice
/// asks for a place there only while it is within earshot.
class Voice
{
public:
    Voice(AudioClip& clip, bool looping, float startTime = 0);
    ~Voice();
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    /// Once a frame, with the real time that has passed.
    void Update(const VoiceMix& mix, float seconds);

    /// In seconds of the clip.
    float GetTime() const { return time; }
    void SetTime(float newTime);
    bool IsOver() const { return !looping && time >= length; }
    /// The device is a little behind the clock. A voice that ends while it is heard is cut off.
    bool IsHeard() const;
    /// Whether it has had its first frame.
    bool HasBegun() const { return !fresh; }

    /// Once a frame: those that ended while they were heard fade away.
    static void FadeEnded(float seconds);

private:
    struct Source;

    void TakeSource(bool hasPlace);
    void LeaveSource();

    const Ref<AudioClip> clip;
    const float length;
    const bool looping;
    float time = 0;
    bool fresh = true;              ///< until its first frame, whose time passed before it began
    std::unique_ptr<Source> source; ///< null while it can't be heard
};
