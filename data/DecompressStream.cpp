#include "data/DecompressStream.h"

#include <lz4.h>
#include <lzma.h>
#include <zstd.h>

#include "data/LibPack.h"
#include "data/LittleEndian.h"
#include "engine/Log.h"

namespace
{

class ZstdDecompressStream final : public DecompressStream
{
public:
    bool Decompress(std::string_view input, std::span<char> output, std::size_t amount) override
    {
        // A frame that is there whole would be unpacked at once, straight to the output, which may run into what is still to be read. Its
        // first byte, given alone, keeps the library from that.
        const std::span<char> room = output.first(FindEnd(output, amount));
        return (isFrameBegun || Step(input.substr(0, inputPosition + 1), room)) && Step(input, room);
    }

private:
    bool Step(std::string_view input, std::span<char> output)
    {
        ZSTD_inBuffer in{input.data(), input.size(), inputPosition};
        ZSTD_outBuffer out{output.data(), output.size(), outputPosition};
        const std::size_t result = ZSTD_decompressStream(context.get(), &out, &in);
        // The library takes many calls in vain for an error, and the first for the beginning of another frame.
        if (in.pos == inputPosition && out.pos == outputPosition && (in.pos == in.size || out.pos == out.size))
            return true;
        inputPosition = in.pos;
        outputPosition = out.pos;
        isFrameBegun = result != 0;
        ended = !isFrameBegun && in.pos == in.size; // Another frame may follow.
        if (!ZSTD_isError(result))
            return true;
        Log::Error(fmt::format("Zstandard: {}", ZSTD_getErrorName(result)));
        return false;
    }

    void Restart() override
    {
        ZSTD_DCtx_reset(context.get(), ZSTD_reset_session_only);
        isFrameBegun = false;
    }

    struct Free {
        void operator()(ZSTD_DStream* stream) const { ZSTD_freeDStream(stream); }
    };
    std::unique_ptr<ZSTD_DStream, Free> context{ZSTD_createDStream()};
    bool isFrameBegun = false;
};

class LzmaDecompressStream final : public DecompressStream
{
public:
    LzmaDecompressStream() { LzmaDecompressStream::Restart(); }
    ~LzmaDecompressStream() override { lzma_end(&stream); }

    bool Decompress(std::string_view input, std::span<char> output, std::size_t amount) override
    {
        stream.next_in = reinterpret_cast<const std::uint8_t*>(input.data()) + inputPosition;
        stream.avail_in = input.size() - inputPosition;
        stream.next_out = reinterpret_cast<std::uint8_t*>(output.data()) + outputPosition;
        stream.avail_out = FindEnd(output, amount) - outputPosition;
        const lzma_ret result = lzma_code(&stream, LZMA_RUN);
        inputPosition = stream.total_in;
        outputPosition = stream.total_out;
        ended = result == LZMA_STREAM_END;
        return result == LZMA_OK || result == LZMA_STREAM_END || result == LZMA_BUF_ERROR;
    }

private:
    void Restart() override
    {
        // Bare chunks don't tell how far back they refer. Memory is only used as far as the data reaches.
        lzma_options_lzma options{};
        options.dict_size = 64 << 20;
        const lzma_filter filters[] = {{LZMA_FILTER_LZMA2, &options}, {LZMA_VLI_UNKNOWN, nullptr}};
        if (lzma_raw_decoder(&stream, filters) != LZMA_OK)
            throw std::bad_alloc();
    }

    lzma_stream stream = LZMA_STREAM_INIT;
};

/// Blocks, each after its length in four bytes. A block may repeat what those before it unpacked to.
class Lz4DecompressStream final : public DecompressStream
{
public:
    bool Decompress(std::string_view input, std::span<char> output, std::size_t amount) override
    {
        constexpr std::size_t headerSize = 4;
        const std::size_t end = FindEnd(output, amount);
        while (outputPosition < end && input.size() - inputPosition >= headerSize) {
            const std::size_t size = ReadUint32(input.data() + inputPosition);
            const std::size_t room = std::min<std::size_t>(output.size() - outputPosition, LZ4_MAX_INPUT_SIZE);
            if (size == 0 || size > static_cast<std::size_t>(LZ4_compressBound(static_cast<int>(room))))
                return false; // Waiting for so much would never end.
            const std::string_view block = input.substr(inputPosition + headerSize, size);
            if (block.size() < size)
                break;
            const int written = DecompressBlock(block, output.data() + outputPosition, room);
            if (written < 1)
                return false;
            inputPosition += headerSize + size;
            outputPosition += written;
        }
        return true;
    }

private:
    int DecompressBlock(std::string_view block, char* to, std::size_t room) const
    {
        const std::size_t history = std::min<std::size_t>(outputPosition, 64 << 10);
        return LZ4_decompress_safe_usingDict(block.data(), to, static_cast<int>(block.size()), static_cast<int>(room), to - history,
                                             static_cast<int>(history));
    }
};

} // namespace

std::unique_ptr<DecompressStream> DecompressStream::Create(CompressionTypes type)
{
    switch (type) {
    case CompressionTypes::ZSTDStr:
        return std::make_unique<ZstdDecompressStream>();
    case CompressionTypes::LZMA2Str:
        return std::make_unique<LzmaDecompressStream>();
    case CompressionTypes::LZ4Str:
        return std::make_unique<Lz4DecompressStream>();
    default:
        return nullptr;
    }
}
