#include "engine/sound/AudioOutput.h"

#include <al.h>
#include <alc.h>

#include "engine/GlobalState.h"
#include "engine/Log.h"

namespace
{

ALCdevice* openDevice = nullptr;
ALCcontext* context = nullptr;
Global<Vector3> listenerPosition;

} // namespace

void AudioOutput::Open()
{
    if (ALCdevice* device = alcOpenDevice(nullptr))
        Open(device, nullptr);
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
