/*
 * Packs and unpacks whole buffers in the format that the type names. ZSTD and LZMA2 are unpacked
 * through a DecompressStream into room that grows with the data, while None and LZ4 state their
 * length in front. The directions cover different types: ZSTD is only unpacked here, LZMA2Str and
 * LZ4Str are only packed. The source must not lie in the target string, which is resized before or
 * while the source is read.
 */
#include "data/LibPack.h"

#include <lz4.h>
#include <lzma.h>

#include "data/DecompressStream.h"
#include "data/LZ4Ash.h"
#include "data/LittleEndian.h"

namespace
{

constexpr std::size_t headerSize = 4;

bool PackLzma2(std::string_view data, std::string& packed)
{
    lzma_options_lzma options;
    lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
    // References needn't reach further back than the data is long: 1 MiB of data gets a dictionary
    // of 1 MiB. The upper limit must stay within the 64 MiB that LzmaDecompressStream allows for.
    options.dict_size = std::clamp<std::size_t>(data.size(), LZMA_DICT_SIZE_MIN, 16 << 20);
    options.nice_len = 128;
    // Data that can't be packed grows a little, and the fixed part covers tiny input. If encoding
    // fails, nothing counts as written and the target ends up empty.
    packed.resize(2 * data.size() + 8192);
    std::size_t written = 0;
    const lzma_filter filters[] = {{LZMA_FILTER_LZMA2, &options}, {LZMA_VLI_UNKNOWN, nullptr}};
    const lzma_ret result = lzma_raw_buffer_encode(filters, nullptr, reinterpret_cast<const std::uint8_t*>(data.data()), data.size(),
                                                   reinterpret_cast<std::uint8_t*>(packed.data()), &written, packed.size());
    packed.resize(written);
    return result == LZMA_OK;
}

void PackLz4Stream(std::string_view data, std::string& packed)
{
    // 150000 bytes become blocks of 65536, 65536 and 18928. Each may refer to the 64 KiB before
    // it, which works because the whole source stays in place, and because Lz4DecompressStream
    // offers as much history.
    constexpr std::size_t blockSize = 64 << 10;
    const std::unique_ptr<LZ4_stream_t, int (*)(LZ4_stream_t*)> stream(LZ4_createStream(), &LZ4_freeStream);
    std::array<char, headerSize + LZ4_COMPRESSBOUND(blockSize)> record;
    packed.clear();
    for (std::size_t start = 0; start < data.size(); start += blockSize) {
        const std::string_view block = data.substr(start, blockSize);
        const int size = LZ4_compress_fast_continue(stream.get(), block.data(), record.data() + headerSize, static_cast<int>(block.size()),
                                                    record.size() - headerSize, 1);
        WriteUint32(record.data(), size);
        packed.append(record.data(), headerSize + size);
    }
}

/// Begins with the room that usual data needs and makes more only for what really comes.
bool Unpack(CompressionTypes streamType, std::string_view packed, std::size_t most, std::string& data)
{
    // Must be a type for which Create makes a stream that tells its end; LZ4Str would not.
    const std::unique_ptr<DecompressStream> stream = DecompressStream::Create(streamType);
    // A pack of 1000 bytes starts with room for 16000, or for `most` if that is less.
    data.resize(std::min(most, 16 * packed.size()));
    while (!stream->HasEnded()) {
        const std::size_t consumed = stream->GetInputPosition(), written = stream->GetOutputPosition();
        if (!stream->Decompress(packed, data, data.size()))
            return false;
        // Any progress earns another round, so only a call that moved neither position decides
        // between failure and more room.
        if (stream->HasEnded() || stream->GetInputPosition() > consumed || stream->GetOutputPosition() > written)
            continue;
        if (written < data.size() || written == most)
            return false;                             // The pack is cut off, or holds too much.
        // 16000 becomes 64000, then 256000, up to `most`.
        data.resize(std::min(most, 4 * data.size())); // It may move: neither type looks back into it.
    }
    data.resize(stream->GetOutputPosition());
    return true;
}

} // namespace

bool LibPack::Compress(std::string_view data, CompressionTypes type, std::string& packed)
{
    switch (type) {
    case CompressionTypes::None:
        // The length has only four bytes to go in.
        if (data.size() > UINT32_MAX)
            return false;
        packed.resize(headerSize);
        WriteUint32(packed.data(), static_cast<std::uint32_t>(data.size()));
        packed += data;
        return true;
    case CompressionTypes::LZMA2:
    case CompressionTypes::LZMA2Str:
        return PackLzma2(data, packed);
    case CompressionTypes::LZ4:
        // Pack leaves a larger buffer as it is, so the rest behind the frame is cut off here.
        packed.resize(LZ4Ash::Pack(data, packed).size());
        return true;
    case CompressionTypes::LZ4Str:
        PackLz4Stream(data, packed);
        return true;
    default:
        return false;
    }
}

bool LibPack::Decompress(std::string_view packed, CompressionTypes type, std::size_t most, std::string& data)
{
    // An empty pack would start Unpack with no room, and four times nothing is still nothing: its
    // loop would not end.
    if (packed.empty())
        return false;
    switch (type) {
    case CompressionTypes::None:
        // The size is tested first, as the length can't be read from fewer than four bytes. Bytes
        // beyond the stated length are ignored: 10 bytes that state 5 give 5.
        if (packed.size() < headerSize || ReadUint32(packed.data()) > std::min(most, packed.size() - headerSize))
            return false;
        data = packed.substr(headerSize, ReadUint32(packed.data()));
        return true;
    case CompressionTypes::ZSTD:
        return Unpack(CompressionTypes::ZSTDStr, packed, most, data);
    case CompressionTypes::LZMA2:
        return Unpack(CompressionTypes::LZMA2Str, packed, most, data);
    case CompressionTypes::LZ4:
        return LZ4Ash::Unpack(packed, data, most);
    default:
        return false;
    }
}
