/*
 * Turns WAV data into a clip of 16-bit samples and hands these to OpenAL when a sound is first
 * needed. A clip keeps up to two buffers, one as recorded and one mixed to a single channel,
 * because OpenAL places only sounds of one channel. The buffers belong to one opening of the
 * device, told by its number; when that changes, GetBuffer drops them and makes new ones from the
 * samples, which stay in memory for this.
 */
#include "engine/sound/AudioClip.h"

#include <cstring>

#include <al.h>

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/sound/AudioOutput.h"

AudioClip::AudioClip(std::string name, std::vector<std::int16_t> samples, int channels, int samplesPerSecond)
    : samples(std::move(samples)), channels(channels), samplesPerSecond(samplesPerSecond)
{
    SetName(std::move(name));
}

AudioClip& AudioClip::Read(std::string name, std::string_view wav)
{
    // Laid out like the first 16 bytes of a "fmt " chunk, without gaps, so it can be copied in one
    // go. Order and sizes must stay.
    struct {
        std::uint16_t encoding, channels;
        std::uint32_t samplesPerSecond, bytesPerSecond;
        std::uint16_t bytesPerFrame, bitsPerSample;
    } format{};
    // The min keeps substr from throwing on data shorter than 8 bytes. Whatever passes has at
    // least 12, which the next substr needs.
    if (!wav.starts_with("RIFF") || wav.substr(std::min<std::size_t>(8, wav.size()), 4) != "WAVE")
        throw std::runtime_error(fmt::format("{} is no WAV file", name));

    for (std::string_view rest = wav.substr(12); rest.size() >= 8;) {
        const std::string_view chunk = rest.substr(0, 4);
        std::uint32_t length;
        std::memcpy(&length, rest.data() + 4, sizeof length);
        // substr stops at the end of the data, so content shorter than its length means that the
        // file is cut off.
        const std::string_view content = rest.substr(8, length);
        if (content.size() < length)
            throw std::runtime_error(fmt::format("{} is cut off", name));
        if (chunk == "fmt " && length >= sizeof format)
            std::memcpy(&format, content.data(), sizeof format);
        if (chunk == "data" && length >= sizeof(std::int16_t)) {
            // The format is checked only here, so its chunk must come before the samples. Without
            // it the encoding is still 0 and is refused.
            if (format.encoding != 1 || format.bitsPerSample != 16 || format.channels < 1 || format.channels > 2 ||
                format.samplesPerSecond < 1 || format.samplesPerSecond > 384'000)
                throw std::runtime_error(fmt::format("{} has samples of an unknown kind", name));
            std::vector<std::int16_t> samples(length / sizeof(std::int16_t));
            std::memcpy(samples.data(), content.data(), samples.size() * sizeof(std::int16_t));
            return World::CreateAsset<AudioClip>(std::move(name), std::move(samples), format.channels, format.samplesPerSecond);
        }
        // Chunks begin at even places: one of 5 bytes takes 8 + 5 + 1 = 14. The min allows for a
        // last chunk whose filling byte is missing.
        rest.remove_prefix(std::min(rest.size(), std::size_t{8} + length + length % 2));
    }
    throw std::runtime_error(fmt::format("{} has no samples", name));
}

float AudioClip::GetLength() const
{
    // The samples of both channels are counted: 88200 of them in two channels at 44100 a second
    // last 1 second.
    return static_cast<float>(samples.size()) / static_cast<float>(channels * samplesPerSecond);
}

std::vector<std::int16_t> AudioClip::MixChannels() const
{
    Log::Warning(fmt::format("The sound {} has two channels, which are mixed: only one can come from a place.", GetName()));
    std::vector<std::int16_t> mixed(samples.size() / 2);
    // The sum is an int and can't overflow: 30000 + 30000 = 60000 wouldn't fit 16 bits, but its
    // half does.
    for (std::size_t i = 0; i < mixed.size(); ++i)
        mixed[i] = static_cast<std::int16_t>((samples[2 * i] + samples[2 * i + 1]) / 2);
    return mixed;
}

std::shared_ptr<std::uint32_t> AudioClip::GetBuffer(bool hasPlace)
{
    const int device = AudioOutput::GetDeviceNumber();
    if (std::exchange(deviceNumber, device) != device)
        buffers = {};
    const bool isMixed = hasPlace && channels == 2;
    // A clip of one channel uses the first buffer whether it has a place or not.
    std::shared_ptr<std::uint32_t>& buffer = buffers[isMixed];
    if (!buffer && AudioOutput::IsOpen()) {
        const std::vector<std::int16_t> mixed = isMixed ? MixChannels() : std::vector<std::int16_t>();
        const std::vector<std::int16_t>& content = isMixed ? mixed : samples;
        ALuint number = 0;
        alGenBuffers(1, &number);
        alBufferData(number, channels == 2 && !isMixed ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, content.data(),
                     static_cast<ALsizei>(content.size() * sizeof content[0]), samplesPerSecond);
        // Whoever shares the pointer keeps the buffer alive. After a change of device its number
        // may mean another buffer, so then only the memory for the number is freed.
        buffer = {new ALuint(number), [device](ALuint* ended) {
                      if (device == AudioOutput::GetDeviceNumber())
                          alDeleteBuffers(1, ended);
                      delete ended;
                  }};
    }
    return buffer;
}

#include "engine/sound/AudioClip.described.h"
