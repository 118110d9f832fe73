/*
 * Turns bytes into digits of base 85 and back, in groups of four bytes and five digits, with a
 * shorter group at the end. Encode fills its buffer with pads first and writes digits over them.
 * Decode counts the pads to learn the size of the last group, then lets DecodeGroup convert each
 * group and report whether it was valid. Base85 adds only the exception.
 */
#include "data/Base85.h"

#include <array>
#include <cstdint>
#include <stdexcept>

namespace
{

constexpr std::string_view digits = "!$()*,-./0123456789:=?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[<]^_`abcdefghijklmnopqrstuvwxyz{|}~";
constexpr char pad = '>';

/// The value of what is no digit makes every number that it is part of longer than four bytes.
constexpr auto values = [] {
    std::array<std::uint64_t, 256> result;
    // Too large for four bytes even as the lowest digit, yet small enough that five of them in one
    // group stay below 2^64, so the sum can't wrap around and look valid.
    result.fill(1ull << 33);
    for (std::size_t i = 0; i < digits.size(); i++)
        result[static_cast<unsigned char>(digits[i])] = i;
    return result;
}();

std::uint32_t ReadBytes(const char* from, std::size_t size)
{
    std::uint32_t number = 0;
    for (std::size_t i = 0; i < size; i++)
        number = number << 8 | static_cast<unsigned char>(from[i]);
    return number;
}

/// False if the digits stand for more than that many bytes can hold.
bool DecodeGroup(const char* from, std::size_t digitCount, char* to, std::size_t size)
{
    // Goes backwards, as the lowest digit stands first: "$$!!!" is 1 + 1 * 85 = 86.
    std::uint64_t number = 0;
    for (std::size_t i = digitCount; i-- > 0;)
        number = 85 * number + values[static_cast<unsigned char>(from[i])];
    for (std::size_t i = 0; i < size; i++)
        to[i] = static_cast<char>(number >> 8 * (size - 1 - i));
    // Also true for no digits and no bytes, which is the last group of a text without a tail.
    return number >> 8 * size == 0;
}

} // namespace

std::string Base85V2::Encode(std::string_view bytes)
{
    // The last five characters are for the tail: three bytes need at most four digits and one pad,
    // one byte two digits and three pads.
    std::string text(bytes.size() / 4 * 5 + 5, pad);
    char* to = text.data();
    const char* from = bytes.data();
    const char* const tail = from + bytes.size() / 4 * 4;
    for (; from != tail; from += 4) {
        std::uint32_t number = ReadBytes(from, 4);
        for (int i = 0; i < 5; i++, number /= 85)
            *to++ = digits[number % 85];
    }
    if (const std::size_t size = bytes.size() % 4; size > 0) {
        std::uint32_t number = ReadBytes(tail, size);
        // Writes a digit even for 0. A single zero byte becomes "!>>>", as Decode refuses pads
        // without digits.
        do
            *to++ = digits[number % 85];
        while (number /= 85);
        to += 4 - size; // The pads stand there already.
    }
    text.resize(to - text.data());
    return text;
}

std::optional<std::string> Base85V2::Decode(std::string_view text)
{
    std::size_t padCount = 0;
    // A fourth pad would stay among the digits and make its group invalid.
    while (padCount < 3 && text.ends_with(pad)) {
        text.remove_suffix(1);
        padCount++;
    }
    const std::size_t tailDigits = text.size() % 5;
    const std::size_t tailSize = padCount > 0 ? 4 - padCount : 0;
    // Pads and leftover digits come only together. "$>>>" has one digit and 4 - 3 = 1 byte, whose
    // value is 1.
    if ((tailDigits > 0) != (tailSize > 0))
        return std::nullopt;

    std::string bytes(text.size() / 5 * 4 + tailSize, '\0');
    char* to = bytes.data();
    const char* from = text.data();
    const char* const tail = from + text.size() - tailDigits;
    bool valid = true;
    for (; from != tail; from += 5, to += 4)
        valid &= DecodeGroup(from, 5, to, 4);
    valid &= DecodeGroup(tail, tailDigits, to, tailSize);
    return valid ? std::optional(std::move(bytes)) : std::nullopt;
}

std::string Base85::Decode(std::string_view text)
{
    if (std::optional<std::string> bytes = Base85V2::Decode(text))
        return *std::move(bytes);
    throw std::invalid_argument("this is no Base85 text");
}
