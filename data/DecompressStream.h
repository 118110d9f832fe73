// DecompressStream.h: unpacking content packs while they arrive.
#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <string_view>

enum class CompressionTypes;

/// One stream, from its first byte on. Input and output keep their places while it lasts: what arrives is appended to the one, and
/// what was unpacked stays in the other, for later data may repeat it. Both may lie in one buffer, the input at its end, if the pack was
/// made so that the output never reaches what is still to be read.
class DecompressStream
{
public:
    /// For ZSTDStr, LZMA2Str and LZ4Str; null for the other types.
    static std::unique_ptr<DecompressStream> Create(CompressionTypes type);
    virtual ~DecompressStream() = default;

    /// Begins another stream, after any end of the last one.
    void DecompressInit()
    {
        Restart();
        inputPosition = 0;
        outputPosition = 0;
        ended = false;
    }

    /// Goes on from both positions until `amount` more bytes are unpacked, or the input or the room ends. Zstandard and LZMA2 stop at
    /// the amount, LZ4 after the block that reaches it. False for damaged data, which ends the stream.
    virtual bool Decompress(std::string_view input, std::span<char> output, std::size_t amount) = 0;

    /// How many bytes of the input were used, and of the output filled.
    std::size_t GetInputPosition() const { return inputPosition; }
    std::size_t GetOutputPosition() const { return outputPosition; }
    /// Whether the input so far is whole. LZ4 streams don't tell.
    bool HasEnded() const { return ended; }

protected:
    virtual void Restart() {}

    /// The output position at which this call stops.
    std::size_t FindEnd(std::span<char> output, std::size_t amount) const
    {
        return outputPosition + std::min(amount, output.size() - outputPosition);
    }

    std::size_t inputPosition = 0;
    std::size_t outputPosition = 0;
    bool ended = false;
};
