// LZ4Ash.h: the frame around packed data in the server's replies and in cached files.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Four bytes with the length of the data, the lowest first, then the data as one LZ4 block. The callers' buffers can serve many calls.
class LZ4Ash
{
public:
    static constexpr std::uint32_t MaxInputSize = 0x7E00'0000;

    /// The frame, which lies at the beginning of `buffer`: that grows as needed and never shrinks. Throws std::length_error for more
    /// than MaxInputSize bytes.
    static std::string_view Pack(std::string_view data, std::string& buffer);

    /// False for anything but a whole frame of 1 to `most` bytes; the content of `data` is then open.
    static bool Unpack(std::string_view frame, std::string& data, std::size_t most = MaxInputSize);
};
