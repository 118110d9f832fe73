/*
 * Holds the text and data hashes to fixed numbers, so a change in one of these results shows at
 * once.
 */
#include "core/Hashes.h"

// The expected numbers come from a separate model of the hashes.

TEST(HashesTest, TextsHashByTheirUtf16Units)
{
    // The first hash multiplies by 31 and adds the next unit: abc gives (97 * 31 + 98) * 31 + 99 =
    // 96354. A character beyond U+FFFF counts as two units.
    struct {
        std::string_view text;
        std::int32_t hash;
        std::uint32_t murmur;
    } const cases[] = {
        {"", 0, 0xAA23443B},
        {"a", 97, 0x5E81C5B7},
        {"abc", 96354, 0x5D244D7A},
        {"abcd", 2987074, 0x5974A454},
        {"assets/\u00E9\u20AC.prefab", -922593949, 0xCAFBEF08},
        {"\U0001F44D\U0001F3FD", 1705111281, 0xC033AA24},
        {"x\U0001F44D\U0001F3FD", 1815933801, 0x94E036C3},
        {"\xED\xA0\xBD", 55357, 0x94FD41D8}, // Half a surrogate pair.
    };
    for (const auto& [text, hash, murmur] : cases) {
        EXPECT_EQ(StringHelper::GetHashCode(text), hash) << text;
        EXPECT_EQ(static_cast<std::uint32_t>(StringHelper::GetHashCodeMM3Method(text)), murmur) << text;
    }
}

TEST(HashesTest, DataHashes)
{
    EXPECT_EQ(MM3GenerateHash32({}, 0), 0);
    // The first letter is in the lowest byte.
    const std::uint32_t letters[] = {0x64636261}; // "abcd", of which others give the same hash.
    EXPECT_EQ(MM3GenerateHash32(letters, 0), 0x43ED676A);
    const std::uint32_t words[] = {1, 2, 3};
    EXPECT_EQ(MM3GenerateHash32(words, 0x9747B28C), 0x73298486);

    const std::int32_t numbers[] = {1, 2, -3};
    // The hash covers the twelve bytes as they lie in memory.
    EXPECT_EQ(MD5GenerateHash(std::as_bytes(std::span(numbers))), 823352707);
    EXPECT_EQ(MD5Digits("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(xxh32(std::as_bytes(std::span("to be or not to be, that is it", 30)), 0), 0x486343D2);
}
