/*
 * Keeps the one device and context that all sounds play through, and the place of the listener.
 * Opening and closing change the device number, by which the holder of a source notices that it is
 * lost. Update looks at the device at intervals, closes one that has vanished and then tries to
 * open another until it succeeds. The listener's position is kept here as well as in OpenAL, so it
 * can be asked for without a device.
 */
#include "engine/sound/AudioOutput.h"

#include <array>

#include <al.h>
#include <alc.h>
#include <alext.h>

#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/Time.h"

namespace
{

ALCdevice* openDevice = nullptr;
ALCcontext* context = nullptr;
int deviceNumber = 0;
bool hasVanished = false;
Global<double> nextLook = 0; ///< for a device that has vanished, in seconds of real time
Global<Vector3> listenerPosition;
Global<Quaternion> listenerRotation;

bool IsConnected()
{
    // Stays true if the device can't answer the question, so it then counts as connected.
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(openDevice, ALC_CONNECTED, 1, &isConnected);
    return isConnected;
}

bool OpenPlayersDevice()
{
    ALCdevice* const device = alcOpenDevice(nullptr);
    // Only a device that did open replaces the present state; otherwise hasVanished stays set and
    // Update tries again.
    if (device)
        AudioOutput::Open(device, std::array{ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0}.data()); // What is too loud gets softer, not distorted.
    return device;
}

} // namespace

void AudioOutput::Open()
{
    if (!OpenPlayersDevice())
        Log::Info("There is no device to play sounds on.");
}

void AudioOutput::Open(ALCdevice* device, const int* attributes)
{
    Close();
    hasVanished = false;
    openDevice = device;
    ++deviceNumber;
    context = alcCreateContext(device, attributes);
    alcMakeContextCurrent(context);
    // The model belongs to the context, so each new one needs it set.
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
}

void AudioOutput::Close()
{
    // Comes before the early return, so that closing also ends the search for another device.
    hasVanished = false;
    if (!IsOpen())
        return;
    ++deviceNumber;
    // A context is released before it is destroyed, and destroyed before its device is closed.
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(std::exchange(context, nullptr));
    alcCloseDevice(std::exchange(openDevice, nullptr));
}

bool AudioOutput::IsOpen()
{
    return context;
}

int AudioOutput::GetDeviceNumber()
{
    return deviceNumber;
}

void AudioOutput::Update()
{
    if (Time::unscaledTime < *nextLook)
        return;
    nextLook = Time::unscaledTime + 1;
    if (IsOpen() && !IsConnected()) {
        Log::Info("The device that played the sounds has vanished.");
        Close();
        // Close clears this, so it is set afterwards.
        hasVanished = true;
        nextLook = Time::unscaledTime + 3; // Whoever opens the one that has just gone may wait for it, and the game with him.
    } else if (hasVanished && OpenPlayersDevice()) {
        Log::Info("Sounds play on another device now.");
    }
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
