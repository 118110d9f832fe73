// SoundRecording.h: writes down what a player would hear, for those who have no loudspeakers or want to measure it.
#pragma once

#include <fstream>
#include <string>

/// From its beginning on, all sounds play into a WAV file and no longer to the player's device. The file is whole after each frame. Its
/// samples are floating-point numbers, so that one sees by how much something is too loud: what is above 1 would be distorted.
class SoundRecording
{
public:
    /// Throws std::runtime_error if the file can't be written.
    explicit SoundRecording(const std::string& path);

    /// Once a frame, after Sound::Update, with the time that the frame takes.
    void Update(float seconds);
    /// In seconds.
    double GetLength() const;

private:
    void WriteHeader();

    std::ofstream file;
    std::uint32_t written = 0; ///< in samples of both channels together
    double wanted = 0;         ///< in seconds
};
