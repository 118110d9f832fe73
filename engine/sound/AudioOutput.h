// AudioOutput.h: the device that sounds come out of.
#pragma once

#include "engine/Math.h"

struct ALCdevice_struct;

/// Without a device all sounds take their time as usual, in silence.
class AudioOutput
{
public:
    /// Opens the player's device. Without one, a line in the log says so.
    static void Open();
    /// Opens a device that the caller has made, with its attributes for alcCreateContext, and owns it from now on.
    static void Open(ALCdevice_struct* device, const int* attributes);
    static void Close();
    static bool IsOpen();
    /// Sources and buffers end with their device, and their numbers may stand for others on the next one. This one is another then.
    static int GetDeviceNumber();
    /// Once a frame. If the player's device has vanished, such as a headset that was unplugged, it soon looks for another one.
    static void Update();

    /// Where the player's ears are.
    static void SetListener(Vector3 position, Quaternion rotation);
    static Vector3 GetListenerPosition();
    static Quaternion GetListenerRotation();
};
