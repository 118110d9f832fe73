#include "engine/sound/AudioOutput.h"

#include <array>

#include <al.h>
#include <alc.h>
#include <alext.h>

#include "engine/GlobalState.h"
#include "engine/Log.h"

namespace
{

ALCdevice* openDevice = nullptr;
ALCcontext* context = nullptr;
Global<Vector3> listenerPosition;
Global<Quaternion> listenerRotation;

} // namespace

void AudioOutput::Open()
{
    if (ALCdevice* device = alcOpenDevice(nullptr))
        Open(device, std::array{ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0}.data()); // What is too loud gets softer in place of distorted.
    else
        Log::Info("There is no device to play sounds on.");
}

void AudioOutput::Open(ALCdevice* device, const int* attributes)
{
    Close();
    openDevice = device;
    context = alcCreateContext(device, attributes);
    alcMakeContextCurrent(context);
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
}

void AudioOutput::Close()
{
    if (!IsOpen())
        return;
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(std::exchange(context, nullptr));
    alcCloseDevice(std::exchange(openDevice, nullptr));
}

bool AudioOutput::IsOpen()
{
    return context;
}

void AudioOutput::SetListener(Vector3 position, Quaternion rotation)
{
    listenerPosition = position;
    listenerRotation = rotation;
    if (!IsOpen())
        return;
    // OpenAL is right-handed: its z points backwards.
    const Vector3 forward = rotation * Vector3::forward;
    const Vector3 up = rotation * Vector3::up;
    const float orientation[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListener3f(AL_POSITION, position.x, position.y, -position.z);
    alListenerfv(AL_ORIENTATION, orientation);
}

Vector3 AudioOutput::GetListenerPosition()
{
    return *listenerPosition;
}

Quaternion AudioOutput::GetListenerRotation()
{
    return *listenerRotation;
}
