/*
 * Unpacks and packs frames, which are four bytes with the length of the data, lowest byte first,
 * and then one LZ4 block. Unpack must refuse a frame whose block does not give exactly that
 * length, or whose length exceeds the optional limit.
 */
#include "data/LZ4Ash.h"

using namespace std::string_literals;

namespace
{

// The block is from the lz4 program.
const std::string frame = "\x38\0\0\0\xDFto be or not \x0D\0\x0C\xC0, that is it"s;
const std::string text = "to be or not to be or not to be or not to be, that is it";

} // namespace

TEST(LZ4AshTest, UnpacksWholeFramesOnly)
{
    std::string data;
    ASSERT_TRUE(LZ4Ash::Unpack(frame, data, text.size()));
    EXPECT_EQ(data, text);
    EXPECT_FALSE(LZ4Ash::Unpack(frame, data, text.size() - 1));

    // In the last case the block copies from 5 bytes back when there is 1 byte of output. The cut
    // to 18 bytes leaves 4 of length, a token and 13 literals: valid so far, but 13 bytes are not
    // 56.
    const std::pair<std::string, std::string> cases[] = {
        {"", "nothing"},
        {frame.substr(0, 4), "no block"},
        {"\0\0\0\0\0"s, "no data"},
        {"\x39" + frame.substr(1), "the length is too high"},
        {"\x37" + frame.substr(1), "the length is too low"},
        {"\x38\0\0\x7E" + frame.substr(4), "the length is far too high"},
        {frame.substr(0, 18), "cut off after whole literals"},
        {"\x0A\0\0\0\x11x\x05\0\x40last"s, "a match from before the beginning"},
    };
    for (const auto& [damaged, reason] : cases)
        EXPECT_FALSE(LZ4Ash::Unpack(damaged, data)) << reason;
}

TEST(LZ4AshTest, PacksWhatItUnpacks)
{
    std::string buffer, unpacked;
    for (const std::string& data : {std::string(100'000, 'a'), text, "x"s}) { // The buffers are longer than needed from the second on.
        ASSERT_TRUE(LZ4Ash::Unpack(LZ4Ash::Pack(data, buffer), unpacked));
        EXPECT_EQ(unpacked, data);
    }
    // A length of 0 and an empty block. Unpack refuses these same bytes above, so empty data does
    // not make the round trip.
    EXPECT_EQ(LZ4Ash::Pack("", buffer), "\0\0\0\0\0"s);
}
