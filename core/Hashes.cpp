/*
 * Computes MurmurHash3 in its own code, and MD5 and xxHash through libraries. The Murmur functions
 * pass one state along: MM3AddHash mixes in word after word, and MM3Finalization closes it once,
 * after the last. The text hash packs two UTF-16 units into each word, the first one in the lower
 * half.
 */
#include "core/Hashes.h"

#include <bit>
#include <cstring>

#include <fmt/ranges.h>
#include <openssl/evp.h>
#include <xxhash.h>

namespace
{

using MD5Digest = std::array<std::uint8_t, 16>;

MD5Digest ComputeMD5(const void* data, std::size_t size)
{
    MD5Digest digest;
    if (!EVP_Digest(data, size, digest.data(), nullptr, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 is not available.");
    return digest;
}

} // namespace

std::int32_t StringHelper::GetHashCodeMM3Method(std::string_view text)
{
    std::uint32_t state = 0x15051505;
    std::uint32_t length = 0;
    // "AB" gives the word 0x00420041, just as the slower path below would. The loop stops before
    // the first pair with a byte outside ASCII, so the length stays even and no character is
    // split.
    for (; length + 1 < text.size() && ((text[length] | text[length + 1]) & 0x80) == 0; length += 2) // Pairs of ASCII, the usual case.
        MM3AddHash(text[length] | text[length + 1] << 16, state);
    std::uint32_t first = 0;
    ForEachUtf16Unit(text.substr(length), [&](char16_t unit) {
        if (length++ % 2 == 0)
            first = unit;
        else
            MM3AddHash(first | std::uint32_t{unit} << 16, state);
    });
    // An odd unit at the end is hashed alone, with zeros in the upper half.
    if (length % 2 != 0)
        MM3AddHash(first, state);
    return static_cast<std::int32_t>(MM3Finalization(state, length));
}

void MM3AddHash(std::uint32_t word, std::uint32_t& state)
{
    // The products are meant to wrap at 32 bits, which unsigned arithmetic guarantees.
    state ^= std::rotl(word * 0xCC9E2D51, 15) * 0x1B873593;
    state = std::rotl(state, 13) * 5 + 0xE6546B64;
}

std::uint32_t MM3Finalization(std::uint32_t state, std::uint32_t length)
{
    state ^= length;
    state = (state ^ state >> 16) * 0x85EBCA6B;
    state = (state ^ state >> 13) * 0xC2B2AE35;
    return state ^ state >> 16;
}

std::uint32_t MM3GenerateHash32(std::span<const std::uint32_t> words, std::uint32_t seed)
{
    for (const std::uint32_t word : words)
        MM3AddHash(word, seed);
    return MM3Finalization(seed, static_cast<std::uint32_t>(words.size_bytes()));
}

std::int32_t MD5GenerateHash(std::span<const std::byte> data)
{
    const MD5Digest digest = ComputeMD5(data.data(), data.size());
    std::int32_t hash;
    // The bytes are taken in the machine's own order: 01 00 00 00 gives 1 on a little-endian one.
    std::memcpy(&hash, digest.data(), sizeof hash);
    return hash == 0 ? 1 : hash;
}

std::string MD5Digits(std::string_view bytes)
{
    // Two digits for each byte keep leading zeros, so 10 becomes "0a".
    return fmt::format("{:02x}", fmt::join(ComputeMD5(bytes.data(), bytes.size()), ""));
}

std::uint32_t xxh32(std::span<const std::byte> data, std::uint32_t seed)
{
    return XXH32(data.data(), data.size(), seed);
}
