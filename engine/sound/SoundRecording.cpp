/*
 * Renders the sounds into a WAV file instead of to loudspeakers. The first recording opens a
 * loopback device, which plays nothing by itself, and hands it to AudioOutput; later ones use it
 * again. Each Update fetches as many samples as the time that has passed needs, appends them and
 * rewrites the header with the new length.
 */
#include "engine/sound/SoundRecording.h"

#include <cmath>
#include <stdexcept>
#include <vector>

#define AL_ALEXT_PROTOTYPES
#include <alc.h>
#include <alext.h>

#include "engine/sound/AudioOutput.h"

namespace
{

constexpr std::uint32_t samplesPerSecond = 44100;

/// Stays open, as sounds hold sources of it.
ALCdevice* device = nullptr;

} // namespace

SoundRecording::SoundRecording(const std::string& path) : file(path, std::ios::binary)
{
    if (!device) {
        if (AudioOutput::IsOpen())
            throw std::runtime_error("The sounds already play to loudspeakers");
        const int attributes[] = {
            ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, samplesPerSecond, 0};
        device = alcLoopbackOpenDeviceSOFT(nullptr);
        AudioOutput::Open(device, attributes);
    }
    WriteHeader();
    if (!file)
        throw std::runtime_error("Can't write " + path);
}

void SoundRecording::WriteHeader()
{
    constexpr std::uint16_t floats = 3, channels = 2, bitsPerSample = 32;
    constexpr std::uint32_t bytesPerFrame = channels * sizeof(float), formatLength = 16;
    const std::uint32_t dataLength = written * sizeof(float);
    // Copies the bytes as they lie in memory, so each value must have exactly the width of its
    // field.
    const auto write = [this](const auto& value) { file.write(reinterpret_cast<const char*>(&value), sizeof value); };
    file.seekp(0);
    file << "RIFF";
    // Counts what follows this field: 36 more bytes of header, then the samples.
    write(std::uint32_t{36 + dataLength});
    file << "WAVEfmt ";
    write(formatLength);
    write(floats);
    write(channels);
    write(samplesPerSecond);
    write(std::uint32_t{samplesPerSecond * bytesPerFrame});
    write(std::uint16_t{bytesPerFrame});
    write(bitsPerSample);
    file << "data";
    write(dataLength);
}

void SoundRecording::Update(float seconds)
{
    wanted += seconds;
    // Measured against the whole length, so that rounding doesn't add up: 16 frames of 1/64 s need
    // 689.0625 samples each and give 11025 per channel, not 11024.
    const auto count = static_cast<int>(std::lround((wanted - GetLength()) * samplesPerSecond));
    if (count <= 0)
        return;
    std::vector<float> samples(2 * static_cast<std::size_t>(count));
    alcRenderSamplesSOFT(device, samples.data(), count);
    // Writing the header has left the position near the beginning.
    file.seekp(0, std::ios::end);
    file.write(reinterpret_cast<const char*>(samples.data()), static_cast<std::streamsize>(samples.size() * sizeof(float)));
    written += static_cast<std::uint32_t>(samples.size());
    WriteHeader();
    file.flush();
}

double SoundRecording::GetLength() const
{
    // Two samples, left and right, make one moment.
    return written / 2 / double(samplesPerSecond);
}
