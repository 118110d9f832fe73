/*
 * Unpacks streams whose input arrives bit by bit, and checks output, positions and errors. Each
 * call gets the input from its beginning, the whole output and a limit for the bytes to add; the
 * stream itself remembers how far it has come, until DecompressInit starts it over. Missing input
 * is no error, but damaged input is. LZ4Str differs from the others in that it may exceed the
 * limit and does not report an end.
 */
#include "data/DecompressStream.h"

#include <random>
#include <ranges>

#include <zstd.h>

#include "data/LibPack.h"
#include "engine/Log.h"

using namespace std::string_literals;

namespace
{

// 56 bytes. The LZ4 blocks below make 13 of them from literals, then 31 by repeating and 12 from
// literals again.
const std::string text = "to be or not to be or not to be or not to be, that is it";

// Made with zstd and python's lzma module; the LZ4 blocks by hand. The second repeats 31 bytes from 13 back, out of the first.
const std::map<CompressionTypes, std::string> streams = {
    {CompressionTypes::ZSTDStr, "(\xB5/\xFD$8\xFD\0\0\xC8to be or not , that is it\1\0\xD0\xCC/\xB1\x31\xD9H"s},
    {CompressionTypes::LZMA2Str,
     "\xE0\0\x37\0 ]\0:\x1B\xC0\5!\xE5\nM\x8C\x92\x8B^\xC3\x66U\x87\b\xA7m\xA7\xEC\x8D\xBC\xD9\xE1\xFD\x81\xE6 \x17\x65\0\0"s},
    {CompressionTypes::LZ4Str, "\x0E\0\0\0\xD0to be or not \x11\0\0\0\x0F\x0D\0\x0C\xC0, that is it"s},
};

} // namespace

TEST(DecompressStreamTest, UnpacksWhatHasArrived)
{
    for (const auto& [type, packed] : streams) {
        SCOPED_TRACE(static_cast<int>(type));
        const auto stream = DecompressStream::Create(type);
        std::string output(text.size(), '?');
        stream->Decompress(std::string_view(packed).substr(0, packed.size() / 2), output, 1000);
        stream->DecompressInit(); // It forgets the half.
        output.assign(text.size(), '?');
        // Starts with no input at all and adds one byte per round. Twenty calls of 3 bytes have
        // room for 60, more than the text needs, so the last round could even unpack everything.
        for (std::size_t arrived = 0; arrived <= packed.size(); arrived++)
            for (int call = 0; call < 20; call++) {
                const std::size_t before = stream->GetOutputPosition();
                ASSERT_TRUE(stream->Decompress(std::string_view(packed).substr(0, arrived), output, 3));
                // The first LZ4 block alone makes 13 bytes, which is more than the limit of 3.
                if (type != CompressionTypes::LZ4Str)
                    ASSERT_LE(stream->GetOutputPosition(), before + 3);
            }
        EXPECT_EQ(output, text);
        EXPECT_EQ(stream->GetInputPosition(), packed.size());
        EXPECT_EQ(stream->GetOutputPosition(), text.size());
        // A row of LZ4 blocks has no end mark, so another one could still follow.
        EXPECT_EQ(stream->HasEnded(), type != CompressionTypes::LZ4Str);
    }
    // The types for whole packs have no stream, as this one shows.
    EXPECT_EQ(DecompressStream::Create(CompressionTypes::ZSTD), nullptr);
}

TEST(DecompressStreamTest, DamageIsReported)
{
    const LogCapture log;
    std::string output(1000, '\0');
    for (const auto& [type, packed] : streams) {
        std::string damaged = packed;
        // The first LZ4 block takes 4 + 14 = 18 bytes, so byte 20 belongs to the length of the
        // second, which grows from 17 to 8,323,089. In the other formats the first byte is enough
        // to make the beginning invalid.
        damaged[type == CompressionTypes::LZ4Str ? 20 : 0] = '\x7F';
        EXPECT_FALSE(DecompressStream::Create(type)->Decompress(damaged, output, 1000)) << static_cast<int>(type);
    }
    EXPECT_TRUE(log.Has("Unknown frame descriptor", LogLevel::Error)) << "the library's own word for it";
    const auto stream = DecompressStream::Create(CompressionTypes::LZ4Str);
    // The four length bytes have to be refused by themselves, because a stream that waited for the
    // rest would wait forever.
    EXPECT_FALSE(stream->Decompress("\xFF\xFF\xFF\x7F"s, output, 1000)) << "waits for a block that is longer than all output";
}

TEST(DecompressStreamTest, ReadsWhatLibPackWrites)
{
    std::string data;
    for (int i = 0; data.size() < 131'073; i++)
        data += std::to_string(i % 10'000); // Repeats itself from 39,000 bytes back.
    // Two times 65,536 and one more, so the data does not divide evenly into pieces of 64 KiB.
    data.resize(131'073);
    for (const CompressionTypes type : {CompressionTypes::LZMA2Str, CompressionTypes::LZ4Str}) {
        std::string packed, output(data.size(), '\0');
        ASSERT_TRUE(LibPack::Compress(data, type, packed));
        EXPECT_LT(packed.size(), data.size() / 2) << "blocks don't repeat earlier ones";

        const auto stream = DecompressStream::Create(type);
        EXPECT_TRUE(stream->Decompress(packed, output, output.size()));
        EXPECT_EQ(output, data);

        // The packed data lies at the end of a buffer that is 2048 bytes longer than the unpacked
        // data, which is written from the front. Output may thus overwrite input that has been
        // read, but must not catch up with the rest.
        std::string both(data.size() + 2048 - packed.size(), '\0');
        both += packed;
        // Taken after the appending, which may move the buffer.
        const std::string_view input = std::string_view(both).substr(data.size() + 2048 - packed.size());
        stream->DecompressInit();
        // 200 steps of 1000 bytes are more than the 131,073 that are needed.
        for (int step = 0; step < 200; step++)
            ASSERT_TRUE(stream->Decompress(input, std::span(both).first(data.size()), 1000));
        EXPECT_TRUE(both.starts_with(data)) << "in one buffer";
    }
}

TEST(DecompressStreamTest, UnpacksAWholeFrameInItsOwnBuffer)
{
    std::string data(20'000, 'a');
    // Random bytes hardly pack, while the 15,000 equal ones after them take almost no input. The
    // generator has its default seed, so each run gets the same data.
    std::ranges::generate(data | std::views::take(5000), std::mt19937());
    std::string packed(ZSTD_compressBound(data.size()), '\0');
    packed.resize(ZSTD_compress(packed.data(), packed.size(), data.data(), data.size(), 3));
    std::string both(data.size() + 2048 - packed.size(), '\0');
    both += packed;
    const std::string_view input = std::string_view(both).substr(data.size() + 2048 - packed.size());
    const auto stream = DecompressStream::Create(CompressionTypes::ZSTDStr);
    // One call has to do it all, with input and output overlapping as above.
    ASSERT_TRUE(stream->Decompress(input, std::span(both).first(data.size()), data.size()));
    EXPECT_TRUE(stream->HasEnded());
    EXPECT_TRUE(both.starts_with(data));
}
