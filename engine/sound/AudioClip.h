// AudioClip.h: recorded sound.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/Object.h"

/// 16-bit samples, of one channel or of two in turn. Only one channel can come from a place in the world.
class AudioClip final : public Object
{
    REFLECTED_OBJECT(AudioClip)

public:
    AudioClip() = default;
    AudioClip(std::string name, std::vector<std::int16_t> samples, int channels, int samplesPerSecond);
    /// Reads a WAV file of 16-bit PCM. Throws std::runtime_error if it is another or damaged.
    static AudioClip& Read(std::string name, std::string_view wav);

    /// In seconds.
    float GetLength() const;

    /// The number of the device's own copy, which is made when first needed. Null without a device. What is to come from a place has one
    /// channel, so two are mixed.
    std::shared_ptr<std::uint32_t> GetBuffer(bool hasPlace);

private:
    std::vector<std::int16_t> MixChannels() const;

    std::vector<std::int16_t> samples;
    int channels = 1;
    int samplesPerSecond = 44100;
    std::array<std::shared_ptr<std::uint32_t>, 2> buffers; ///< as recorded, and mixed to one channel
    int deviceNumber = 0;                                  ///< of the device that has them
};
