// TextFormat.h: how a part of a text looks, as its markup says.
#pragma once

#include "ui/render/text/UIFont.h"

/// What a format has, and what a tag changes.
namespace FormatFlags
{

inline constexpr std::uint8_t Bold = 0x1;
inline constexpr std::uint8_t Italic = 0x2;
inline constexpr std::uint8_t NoBreak = 0x4;      ///< no line ends within it
inline constexpr std::uint8_t Encapsulates = 0x8; ///< an image lies behind it
inline constexpr std::uint8_t Inherited = 0xF;    ///< the formats within have them, too

inline constexpr std::uint8_t Color = 0x10;
inline constexpr std::uint8_t Size = 0x20;
inline constexpr std::uint8_t Font = 0x40;

} // namespace FormatFlags

struct TextFormat {
    std::uint8_t formatFlags = 0;
    std::uint8_t changeFlags = 0; ///< what the tag changed that began it
    float scale = 1;              ///< of its letters, whatever is around it
    float maxNoBr = 10000;        ///< a part without line breaks is squeezed into that width, in scaled units
    Color color = Color::white;
    Ref<UIFontStyle> fontStyle;
};
