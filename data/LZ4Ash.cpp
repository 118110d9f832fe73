/*
 * Puts a length before one LZ4 block, and on the way back checks that length before it makes room
 * for the data.
 */
#include "data/LZ4Ash.h"

#include <lz4.h>

#include "data/LittleEndian.h"

namespace
{

constexpr std::size_t headerSize = 4;
/// No LZ4 block unpacks to more than this many times its size.
constexpr std::size_t largestRatio = 255;

} // namespace

std::string_view LZ4Ash::Pack(std::string_view data, std::string& buffer)
{
    if (data.size() > MaxInputSize)
        throw std::length_error("too much data for one frame");
    // Enough for data that doesn't shrink at all, so packing can't run out of room.
    const int room = LZ4_compressBound(static_cast<int>(data.size()));
    if (buffer.size() < headerSize + room)
        buffer.resize(headerSize + room);
    WriteUint32(buffer.data(), static_cast<std::uint32_t>(data.size()));
    const int size = LZ4_compress_default(data.data(), buffer.data() + headerSize, static_cast<int>(data.size()), room);
    // The view holds only until the buffer is changed.
    return std::string_view(buffer).substr(0, headerSize + size);
}

bool LZ4Ash::Unpack(std::string_view frame, std::string& data, std::size_t most)
{
    if (frame.size() <= headerSize || frame.size() > MaxInputSize)
        return false;
    const std::size_t length = ReadUint32(frame.data());
    frame.remove_prefix(headerSize);
    // Keeps a false length from claiming much memory: a frame of 14 bytes has a block of 10, so it
    // can state 2550 at most.
    if (length == 0 || length > std::min({most, std::size_t{MaxInputSize}, largestRatio * frame.size()}))
        return false;
    data.resize(length);
    const int written = LZ4_decompress_safe(frame.data(), data.data(), static_cast<int>(frame.size()), static_cast<int>(length));
    // Damaged blocks give a negative number, and blocks shorter than stated a smaller one.
    return written == static_cast<int>(length);
}
