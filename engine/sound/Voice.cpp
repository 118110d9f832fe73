#include "engine/sound/Voice.h"

#define AL_ALEXT_PROTOTYPES
#include <al.h>
#include <alc.h>
#include <alext.h>
#include <efx.h>

#include "engine/GlobalState.h"
#include "engine/World.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioOutput.h"

namespace
{

/// In metres: what is nearer comes from no side, such as the player's own gun.
constexpr float ownRadius = 1.5f;

} // namespace

struct Voice::Source {
    const int device = AudioOutput::GetDeviceNumber();
    std::shared_ptr<ALuint> buffer;
    ALuint id = 0;
    std::optional<float> silentFor; ///< in seconds; null while it is heard
    float lowPass = VoiceMix{}.lowPass;
    float highPass = VoiceMix{}.highPass;

    ~Source()
    {
        if (!IsLost())
            alDeleteSources(1, &id);
    }

    /// Its device is gone, and its number may be another source's by now.
    bool IsLost() const { return device != AudioOutput::GetDeviceNumber(); }

    ALint Get(ALenum property) const
    {
        ALint value = 0;
        alGetSourcei(id, property, &value);
        return value;
    }

    /// A wave that is cut off clicks, so this comes first. Returns whether the device has had the time to fade it away.
    bool Silence(float seconds)
    {
        alSourcef(id, AL_GAIN, 0);
        silentFor = silentFor ? *silentFor + seconds : 0; // The first of these times passed before.
        return silentFor >= 0.05f;
    }

    /// Of voices that ended while they were heard. Never destructed, as voices may end after main().
    static std::vector<std::shared_ptr<Source>>& GetEnded()
    {
        static auto& ended = *new Global<std::vector<std::shared_ptr<Source>>>;
        return ended;
    }

    void Filter(float newLowPass, float newHighPass)
    {
        if (newLowPass == lowPass && newHighPass == highPass)
            return;
        lowPass = newLowPass;
        highPass = newHighPass;
        if (lowPass >= VoiceMix{}.lowPass && highPass <= 0) {
            alSourcei(id, AL_DIRECT_FILTER, AL_FILTER_NULL);
            return;
        }
        // The device wants to know how loud 5000 and 250 Hz are left: here, as after a filter of 6 dB an octave.
        ALuint filter = 0;
        alGenFilters(1, &filter);
        alFilteri(filter, AL_FILTER_TYPE, AL_FILTER_BANDPASS);
        alFilterf(filter, AL_BANDPASS_GAINHF, 1 / std::hypot(1.f, 5000 / std::max(lowPass, 1.f)));
        alFilterf(filter, AL_BANDPASS_GAINLF, 1 / std::hypot(1.f, highPass / 250));
        alSourcei(id, AL_DIRECT_FILTER, static_cast<ALint>(filter));
        alDeleteFilters(1, &filter);
    }
};

float VoiceMix::GetNearness() const
{
    if (!position)
        return 1;
    const float distance = Length(*position - AudioOutput::GetListenerPosition());
    return distance < range ? 1 - distance / range : 0;
}

Voice::Voice(AudioClip& clip, bool looping, float startTime) : clip(&clip), length(clip.GetLength()), looping(looping)
{
    SetTime(startTime);
}

Voice::~Voice()
{
    LeaveSource();
}

void Voice::TakeSource(bool hasPlace)
{
    if (!AudioOutput::IsOpen() || !clip)
        return;
    source = std::make_unique<Source>();
    alGenSources(1, &source->id);
    if (source->id == 0) { // All are taken. It asks again in the next frame.
        source = nullptr;
        return;
    }
    source->buffer = clip->GetBuffer(hasPlace);
    alSourcei(source->id, AL_BUFFER, static_cast<ALint>(*source->buffer));
    alSourcei(source->id, AL_LOOPING, looping);
    SetTime(time);
}

void Voice::LeaveSource()
{
    if (IsHeard() && !World::IsResetting())
        Source::GetEnded().push_back(std::move(source));
    source = nullptr;
}

void Voice::FadeEnded(float seconds)
{
    std::erase_if(Source::GetEnded(), [=](const auto& source) { return source->IsLost() || source->Silence(seconds); });
}

void Voice::Update(const VoiceMix& mix, float seconds)
{
    if (!std::exchange(fresh, false) && !mix.paused)
        time += seconds * mix.pitch;
    if (looping && length > 0)
        time = std::fmod(time, length);
    if (source && source->IsLost())
        source = nullptr;
    if (mix.GetNearness() == 0)
        LeaveSource();
    else if (!source && !mix.paused && !IsOver())
        TakeSource(mix.position.has_value());
    if (!source)
        return;

    alSourcef(source->id, AL_PITCH, mix.pitch);
    source->Filter(mix.lowPass, mix.highPass);
    const Vector3 position = mix.position.value_or(Vector3{});
    alSourcei(source->id, AL_SOURCE_RELATIVE, !mix.position);
    alSource3f(source->id, AL_POSITION, position.x, position.y, -position.z);
    alSourcef(source->id, AL_MAX_DISTANCE, mix.range);
    alSourcef(source->id, AL_SOURCE_RADIUS, mix.position ? ownRadius : 0);

    const ALint state = source->Get(AL_SOURCE_STATE);
    if (mix.paused) {
        if (source->Silence(seconds) && state == AL_PLAYING)
            alSourcePause(source->id);
        return;
    }
    if (std::exchange(source->silentFor, std::nullopt))
        SetTime(time); // The device went on for a moment, in silence.
    alSourcef(source->id, AL_GAIN, mix.volume);
    if (state == AL_PLAYING)
        return;
    if (IsOver())
        source = nullptr; // Others need it.
    else if (state != AL_STOPPED)
        alSourcePlay(source->id);
}

void Voice::SetTime(float newTime)
{
    time = std::clamp(newTime, 0.f, length);
    if (source && !source->IsLost())
        alSourcef(source->id, AL_SEC_OFFSET, time);
}

bool Voice::IsHeard() const
{
    return source && !source->IsLost() && source->Get(AL_SOURCE_STATE) != AL_STOPPED;
}
