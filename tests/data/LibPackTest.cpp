/*
 * Packs and unpacks whole buffers in one call per type. Decompress gets the highest length that
 * the result may have, not the exact one, and must fail if the data is longer or the pack is cut
 * short. Compress supports fewer types than Decompress.
 */
#include "data/LibPack.h"

using namespace std::string_literals;

namespace
{

const std::string text = "to be or not to be or not to be or not to be, that is it";

// Made with zstd, python's lzma module and lz4.
const std::map<CompressionTypes, std::string> packs = {
    {CompressionTypes::None, "\x38\0\0\0"s + text},
    {CompressionTypes::ZSTD, "(\xB5/\xFD$8\xFD\0\0\xC8to be or not , that is it\1\0\xD0\xCC/\xB1\x31\xD9H"s},
    {CompressionTypes::LZMA2,
     "\xE0\0\x37\0 ]\0:\x1B\xC0\5!\xE5\nM\x8C\x92\x8B^\xC3\x66U\x87\b\xA7m\xA7\xEC\x8D\xBC\xD9\xE1\xFD\x81\xE6 \x17\x65\0\0"s},
    {CompressionTypes::LZ4, "\x38\0\0\0\xDFto be or not \x0D\0\x0C\xC0, that is it"s},
};

} // namespace

TEST(LibPackTest, UnpacksWholePacksOnly)
{
    for (const auto& [type, packed] : packs) {
        SCOPED_TRACE(static_cast<int>(type));
        std::string data;
        EXPECT_TRUE(LibPack::Decompress(packed, type, text.size(), data));
        EXPECT_EQ(data, text);
        // The limit must not be taken as the size to allocate.
        EXPECT_TRUE(LibPack::Decompress(packed, type, SIZE_MAX, data)) << "a length that is far too high costs nothing";
        EXPECT_EQ(data, text);
        EXPECT_FALSE(LibPack::Decompress(packed, type, text.size() - 1, data));
        // Begins with an empty pack and ends one byte short. LZMA2 closes with a zero byte, so
        // there even a pack that holds the whole text is refused without it.
        for (std::size_t size = 0; size < packed.size(); size++)
            EXPECT_FALSE(LibPack::Decompress(packed.substr(0, size), type, text.size(), data)) << "cut to " << size;
    }
}

TEST(LibPackTest, PacksWhatItUnpacks)
{
    std::string data, packed, unpacked;
    for (int i = 0; i < 50'000; i++)
        data += std::to_string(i * i);
    for (const CompressionTypes type : {CompressionTypes::None, CompressionTypes::LZMA2, CompressionTypes::LZ4}) {
        ASSERT_TRUE(LibPack::Compress(data, type, packed));
        ASSERT_TRUE(LibPack::Decompress(packed, type, data.size(), unpacked));
        EXPECT_EQ(unpacked, data) << static_cast<int>(type);
    }
    // ZSTD can be unpacked but not packed.
    EXPECT_FALSE(LibPack::Compress(data, CompressionTypes::ZSTD, packed));
    EXPECT_FALSE(LibPack::Decompress(packed, CompressionTypes::Brotli, data.size(), unpacked));
}

TEST(LibPackTest, RoomGrowsWithHighlyPackedData)
{
    // LZMA2 does not store the total length, and one of its chunks holds at most 2 MiB, so these
    // 3,000,000 bytes take at least two. With more than 300 bytes from each packed one, a first
    // guess at the room from the packed size is likely too small.
    const std::string data(3'000'000, 'a');
    std::string packed, unpacked;
    ASSERT_TRUE(LibPack::Compress(data, CompressionTypes::LZMA2, packed));
    ASSERT_LT(packed.size(), 10'000);
    EXPECT_TRUE(LibPack::Decompress(packed, CompressionTypes::LZMA2, SIZE_MAX, unpacked));
    EXPECT_EQ(unpacked, data);
}
