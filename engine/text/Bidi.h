// Bidi.h: which parts of a text run from right to left.
#pragma once

#include <cstdint>
#include <span>

/// How a paragraph runs. A weak direction is that of a paragraph in which no letter says otherwise.
enum class ParagraphDirection {
    WeakLeftToRight = 0x20,
    WeakRightToLeft = 0x21,
    Neutral = 0x40, ///< as its first letter has it
    LeftToRight = 0x110,
    RightToLeft = 0x111
};

/// Its spans are valid until the next call of Bidi.
struct BidiText {
    ParagraphDirection direction = ParagraphDirection::Neutral; ///< never neutral, unless there was nothing to find out
    std::span<const std::uint8_t> levels = {};                  ///< for each code point; odd ones run from right to left
    std::span<const std::uint8_t> joinsRight = {};              ///< 1 for Arabic letters that are joined to the one on their right
};

class Bidi
{
public:
    /// Bits of CharType.
    static std::uint16_t GetCharType(char32_t codePoint);
    /// The bracket or sign that shows it where text runs from right to left.
    static char32_t Mirror(char32_t codePoint);

    static ParagraphDirection GetDirection(std::span<const char32_t> codePoints);
    /// With mirror, code points that run from right to left become their mirrored ones.
    static BidiText Resolve(std::span<char32_t> codePoints, ParagraphDirection direction, bool mirror);

    /// Puts Arabic letters into the form in which they are joined, for fonts that can't do it themselves. Of two that become one letter,
    /// the first is U+FEFF then, which shows nothing. Reordered, the text stands as it is read from left to right, with mirrored signs.
    static BidiText ShapeArabic(std::span<char32_t> codePoints, ParagraphDirection direction, bool reorder);
};
