// LibPack.h: whole buffers, packed in one of several ways.
#pragma once

#include <string>
#include <string_view>

class DecompressStream;

/// The numbers stand in the headers of content packs.
enum class CompressionTypes {
    None = 0,     ///< four bytes with the length, the lowest first, then the data
    ZSTD = 1,     ///< Zstandard frames
    LZMA2 = 2,    ///< LZMA2 chunks without a file format around them
    LZ4 = 3,      ///< a frame of LZ4Ash
    Brotli = 4,   ///< not in use
    ZSTDStr = 5,  ///< those that end in Str are unpacked while they arrive: see DecompressStream
    ZSTDStr2 = 6, ///< not in use
    LZMA2Str = 7,
    LZ4Str = 8,
};

/// The results go into a text of the caller's, so that one buffer can serve many calls. After a failure its content is open.
class LibPack
{
public:
    /// As None, LZMA2, LZ4, LZMA2Str or LZ4Str; false for the other types.
    static bool Compress(std::string_view data, CompressionTypes type, std::string& packed);

    /// From None, ZSTD, LZMA2 or LZ4. False for the other types, for damaged data and for more than `most` bytes of it. `most` may
    /// come from outside: no more memory is taken than the packed data bears out.
    static bool Decompress(std::string_view packed, CompressionTypes type, std::size_t most, std::string& data);
    /// The same by a stream that the caller keeps: to make one for each of many small packs would take most of the time.
    static bool Decompress(std::string_view packed, DecompressStream& stream, std::size_t most, std::string& data);
};
