/*
 * Checks AES with a 16-byte and a 32-byte key against fixed texts in both directions. Damaged
 * input gives no value, while a key or vector of the wrong size throws.
 */
#include "data/Cipher.h"

#include "data/Hex.h"

using namespace std::string_literals;

namespace
{

// The expected texts are from `openssl enc -nopad` with these keys and the padding added by hand.
const std::string vector = FromHex("101112131415161718191a1b1c1d1e1f").value();
// Objects of one file are initialised in the order of their definition, so the vector must stay
// above the keys.
const CipherKey shortKey{FromHex("000102030405060708090a0b0c0d0e0f").value(), vector};
const CipherKey longKey{shortKey.key + vector, vector};

} // namespace

TEST(CipherTest, KnownTexts)
{
    // Padding is added even to whole blocks: 15 bytes fill one block, but 16 bytes take two.
    const std::tuple<CipherKey, std::string, std::string> cases[] = {
        {longKey, "fifteen bytes..", "303957026c8842623e557cb22948fe6c"},
        {longKey, "sixteen bytes...", "a129d1027cfda6c0c6e3875b58db99c1cac63864a694b0b71ab614098cd66495"},
        {shortKey, "card", "8489932382389204ba86f04034af2981"},
    };
    for (const auto& [key, plain, enciphered] : cases) {
        EXPECT_EQ(EncryptAes(plain, key), FromHex(enciphered)) << plain;
        EXPECT_EQ(DecryptAes(FromHex(enciphered).value(), key), plain);
    }
    // Empty text gets no padding block, and its result can't be decrypted again, as the test below
    // shows.
    EXPECT_EQ(EncryptAes("", longKey), "");
}

TEST(CipherTest, DamageIsReported)
{
    const std::pair<std::string, std::string> cases[] = {
        {"", "nothing"},
        {"8489932382389204ba86f04034af29", "no whole block"},
        {"cbd4ae4c044171ca3a623135668f8996", "0 bytes of padding"},
        {"a14f2247a42d4d6e898480a71ec010d1", "17 bytes of padding"},
        {"906e21d72e26fd7ceb162aab5931aa91", "padding that isn't zero"},
    };
    for (const auto& [enciphered, reason] : cases)
        EXPECT_EQ(DecryptAes(FromHex(enciphered).value(), shortKey), std::nullopt) << reason;

    EXPECT_THROW(EncryptAes("card", {"too short", vector}), std::invalid_argument);
    // The input is one whole block, so only the empty vector can be the reason for the exception.
    EXPECT_THROW(DecryptAes(std::string(16, 'x'), {shortKey.key, ""}), std::invalid_argument);
}
