// CharType.h: what is known of a character, as bits that are set together.
#pragma once

#include <cstdint>

namespace CharType
{

inline constexpr std::uint16_t RightToLeft = 0x1; ///< it makes text around it run so
inline constexpr std::uint16_t WhiteSpace = 0x2;
inline constexpr std::uint16_t Digit = 0x4; ///< 0 to 9, and their raised forms
inline constexpr std::uint16_t Mark = 0x8;  ///< stands on the letter before it

// The others are set while a text is read.
inline constexpr std::uint16_t Cluster = 0x10; ///< several code points as one glyph, or an inline image
inline constexpr std::uint16_t Emoji = 0x20;
inline constexpr std::uint16_t Shaped = 0x40; ///< a glyph of the font, by its number
inline constexpr std::uint16_t LineFeed = 0x80;
inline constexpr std::uint16_t KeepsAspect = 0x100;   ///< never made narrower, as boxes and arrows
inline constexpr std::uint16_t CommonScript = 0x200;  ///< it has the script of the text before it
inline constexpr std::uint16_t FallbackFont = 0x1000; ///< from the font that its script has
inline constexpr std::uint16_t JoinsRight = 0x2000;   ///< an Arabic letter that is joined to the one on its right

} // namespace CharType
