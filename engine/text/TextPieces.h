// TextPieces.h: where a text may be cut, by the rules of its scripts.
#pragma once

#include <string_view>
#include <vector>

class TextPieces
{
public:
    /// What readers see as one sign each: a letter with its accents, a flag, a family.
    static std::vector<std::string_view> Signs(std::string_view text);
    /// Between these a line can end. Blanks and line ends belong to the piece before them.
    static std::vector<std::string_view> Lines(std::string_view text);
};
