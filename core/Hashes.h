// Hashes.h: the hashes that stored data and other machines know. They never change, and they see a text as its UTF-16 units.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/Utf8.h"

namespace StringHelper
{

/// Each unit is added to 31 times the hash of those before it. This is the hash of asset paths, fonts, translations and stats.
constexpr std::int32_t GetHashCode(std::string_view text)
{
    std::uint32_t hash = 0;
    ForEachUtf16Unit(text, [&](char16_t unit) { hash = hash * 31 + unit; });
    return static_cast<std::int32_t>(hash);
}

/// MurmurHash3 over pairs of units: the hash of characters that consist of several code points.
std::int32_t GetHashCodeMM3Method(std::string_view text);

} // namespace StringHelper

/// The 32-bit MurmurHash3 in steps: add each word to a state that began as the seed, then finish with the length in bytes.
void MM3AddHash(std::uint32_t word, std::uint32_t& state);
std::uint32_t MM3Finalization(std::uint32_t state, std::uint32_t length);
std::uint32_t MM3GenerateHash32(std::span<const std::uint32_t> words, std::uint32_t seed);

/// The first four bytes of the MD5 digest; 1 in place of 0, which callers use for "not computed yet".
std::int32_t MD5GenerateHash(std::span<const std::byte> data);

/// The whole digest, as 32 lower-case digits.
std::string MD5Digits(std::string_view bytes);

/// The 32-bit xxHash.
std::uint32_t xxh32(std::span<const std::byte> data, std::uint32_t seed);
